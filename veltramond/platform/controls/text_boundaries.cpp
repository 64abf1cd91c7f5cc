/*
 * Finds where a caret may stop in a UTF-16 text and where words begin and end. Characters are left
 * to the base library; words are runs of units of one kind, measured with RunEnd and RunStart.
 */
#include "veltramond/platform/controls/text_boundaries.h"

#include "veltramond/base/character_boundaries.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <unicode/ubidi.h>

namespace veltramond::platform {
namespace {

enum class Kind { Blank, Word, Sign };

// Both halves of a surrogate pair count as Word, so no run ends between them.
Kind KindOf(char16_t unit) {
    if (base::IsWhiteSpace(unit)) return Kind::Blank;
    using Category = base::UnicodeCategory;
    auto category = base::CategoryOf(unit);
    bool isPartOfWord = base::IsLetterOrDigit(unit) || unit == u'_' || category == Category::NonSpacingMark ||
                        category == Category::SpacingCombiningMark || category == Category::Surrogate;
    return isPartOfWord ? Kind::Word : Kind::Sign;
}

int RunEnd(std::u16string_view text, int place) {
    int end = place;
    while (end < static_cast<int>(text.size()) && KindOf(text[end]) == KindOf(text[place])) ++end;
    return end;
}

// Judges by the unit before the place, so from behind a word it finds that word's start.
int RunStart(std::u16string_view text, int place) {
    int start = place;
    while (start > 0 && KindOf(text[start - 1]) == KindOf(text[place - 1])) --start;
    return start;
}

}  // namespace

int NextCharacter(std::u16string_view text, int place) {
    return base::NextCharacter(text, place);
}

int PreviousCharacter(std::u16string_view text, int place) {
    return base::PreviousCharacter(text, place);
}

int CharacterStart(std::u16string_view text, int place) {
    return base::CharacterStart(text, place);
}

int NextWord(std::u16string_view text, int place) {
    int length = static_cast<int>(text.size());
    // In "ab  cd", 0 goes to 2 behind the word, then to 4 behind the blanks.
    if (place < length) place = RunEnd(text, place);
    return place < length && KindOf(text[place]) == Kind::Blank ? RunEnd(text, place) : place;
}

int PreviousWord(std::u16string_view text, int place) {
    if (place > 0 && KindOf(text[place - 1]) == Kind::Blank) place = RunStart(text, place);
    return place > 0 ? RunStart(text, place) : 0;
}

TextSpan WordAt(std::u16string_view text, int place) {
    int length = static_cast<int>(text.size());
    if (length == 0) return {0, 0};
    // A place at the end takes the last run. RunStart gets place + 1 because it looks one unit
    // back.
    place = std::clamp(place, 0, length - 1);
    return {RunStart(text, place + 1), RunEnd(text, place)};
}

bool BeginsRightToLeft(std::u16string_view text) {
    return ubidi_getBaseDirection(text.data(), static_cast<int32_t>(text.size())) == UBIDI_RTL;
}

}  // namespace veltramond::platform
