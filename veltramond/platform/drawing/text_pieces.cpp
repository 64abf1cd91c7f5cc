/*
 * Divides a paragraph into pieces that can be measured and drawn in one way each. DivideParagraph
 * takes the runs of one direction, sets objects and tabs apart, and limits the rest by font.
 * FindPart then decides how far the text can stand on the font's grid, where a width is a mere
 * multiplication, and what must be shaped. The pieces follow each other in the order of the text
 * without gaps. Their Offset, GroupStart and GroupEnd hide the difference between the kinds and
 * take indices of the whole text.
 */
#include "veltramond/platform/drawing/text_pieces.h"

#include "veltramond/base/character_boundaries.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <tuple>
#include <unicode/ubidi.h>
#include <unicode/utf16.h>

namespace veltramond::platform {

namespace {

// Ends at an index of the whole text. An odd level runs to the left.
struct DirectionRun {
    int end;
    uint8_t level;
};

// A wrong yes only costs time, since ICU then takes a full look. A wrong no would leave the text
// in the wrong order.
bool MayRunToTheLeft(std::u16string_view text) {
    // Nothing below Hebrew does; surrogates may.
    return std::ranges::any_of(text, [](char16_t character) {
        return character >= 0x590 && (character < 0x900 || (character >= 0x200E && character <= 0x202E) ||
                                      (character >= 0x2066 && character <= 0x2069) || base::IsHighSurrogate(character) ||
                                      (character >= 0xFB1D && character < 0xFF00));
    });
}

std::vector<DirectionRun> FindDirections(std::u16string_view text, int start, int end, bool isRightToLeft) {
    auto paragraph = text.substr(static_cast<size_t>(start), static_cast<size_t>(end - start));
    if (!isRightToLeft && !MayRunToTheLeft(paragraph)) return {{end, 0}};

    // One object serves all paragraphs. The next call overwrites its result, so the runs are
    // copied out before returning.
    static const std::unique_ptr<UBiDi, decltype(&ubidi_close)> directions(ubidi_open(), &ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(directions.get(), paragraph.data(), end - start, isRightToLeft ? 1 : 0, nullptr, &error);
    std::vector<DirectionRun> runs;
    // ICU writes the end of the run back into the position, which moves the loop on. After an
    // error it does not run at all.
    for (int position = 0; U_SUCCESS(error) && position < end - start;) {
        UBiDiLevel level = 0;
        ubidi_getLogicalRun(directions.get(), position, &position, &level);
        runs.push_back({start + position, level});
    }
    // An error leaves the whole paragraph as one run in its main direction.
    if (runs.empty()) runs.push_back({end, static_cast<uint8_t>(isRightToLeft)});
    return runs;
}

// Belongs to the character in front of it.
bool IsAttached(char16_t character) {
    auto category = base::CategoryOf(character);
    return category == base::UnicodeCategory::NonSpacingMark || category == base::UnicodeCategory::EnclosingMark ||
           category == base::UnicodeCategory::SpacingCombiningMark || character == 0x200D || base::IsLowSurrogate(character);
}

/// Whether distances between the letters may keep the text on its grid.
bool MayBeSpaced(std::u16string_view text) {
    // Letters of these scripts touch each other: words would be torn apart.
    auto isJoined = [](char16_t character) {
        return (character >= 0x600 && character < 0x900) || (character >= 0x1800 && character < 0x18B0) ||
               (character >= 0xFB50 && character < 0xFE00) || (character >= 0xFE70 && character < 0xFEFF);
    };
    // Invisible characters have no width, and what follows them stays on the grid only if they get none.
    auto isVisible = [](char16_t character) {
        return !IsAttached(character) && base::CategoryOf(character) != base::UnicodeCategory::Format;
    };
    return std::ranges::none_of(text, isJoined) && std::ranges::any_of(text, isVisible);
}

// Long texts are shaped in parts, since the time grows with the square of the length. A blank or an ideograph does not
// change with what stands in front of it.
bool CanPartBefore(char16_t character) {
    return character == u' ' || (character >= 0x3000 && character < 0xA000);
}
constexpr int LongPart = 128;
// No word is as long, and no letter has as many marks: anything may be parted there.
constexpr int LongestPart = 512;

/// Whether a character begins there that has colours of its own.
bool IsEmoji(std::u16string_view text, int index) {
    constexpr char16_t Joiner = 0x200D;
    bool isPossible = text[static_cast<size_t>(index)] >= 0x2600;  // most text is not even asked
    // Behind a joiner the character is part of the emoji before it, and must not begin a new one.
    if (!isPossible || (index > 0 && text[static_cast<size_t>(index) - 1] == Joiner)) return false;
    UChar32 character;
    // Reads the whole character, also when it takes two units.
    U16_GET(text.data(), 0, index, static_cast<int>(text.size()), character);
    return u_hasBinaryProperty(character, UCHAR_EMOJI_PRESENTATION) && !u_hasBinaryProperty(character, UCHAR_EMOJI_MODIFIER);
}

/// To tell its width, the font decodes its picture each time. So the last ones are kept.
std::shared_ptr<const ShapedText> ShapeEmoji(std::u16string_view text, const QFont& font, bool isRightToLeft) {
    // The key holds the font's address, so the font must stay in place and unchanged while its
    // entries are in use.
    constexpr size_t Capacity = 1000;
    using Key = std::tuple<const QFont*, bool, std::u16string>;
    static auto& known = *new std::map<Key, std::shared_ptr<const ShapedText>>;
    // Happens before the lookup, since clearing afterwards would destroy the entry that the
    // reference names. Pieces that still use an emoji share its ownership and keep it.
    if (known.size() == Capacity) known.clear();
    auto& shaped = known[{&font, isRightToLeft, std::u16string(text)}];
    if (!shaped) shaped = std::make_shared<ShapedText>(text, font, isRightToLeft);
    return shaped;
}

struct TextPart {
    int end;
    bool isOnGrid;
    bool isEmoji = false;
};

// Returns the longest stretch on the grid, or one emoji, or else text to be shaped, up to where
// one of the others begins. The start must lie before the end; then the part has at least one
// unit.
TextPart FindPart(std::u16string_view text, int start, int end, const FontFace& font, bool mayUseGrid) {
    auto at = [&](int index) { return text[static_cast<size_t>(index)]; };
    // A letter with a mark behind it is not on the grid even if the font has it. An "e" followed
    // by U+0301 must be shaped together with its mark.
    auto standsOnGrid = [&](int index) {
        return mayUseGrid && font.GridGlyph(at(index)) != 0 && (index + 1 == end || !IsAttached(at(index + 1)));
    };

    int position = start;
    while (position < end && standsOnGrid(position)) ++position;
    if (position > start) return {position, true};
    if (IsEmoji(text, start)) {
        auto rest = text.substr(static_cast<size_t>(start), static_cast<size_t>(end - start));
        return {start + base::NextCharacter(rest, 0), false, true};
    }
    // The first unit is taken without a question, since it is neither on the grid nor an emoji.
    for (++position; position < end; ++position) {
        // Comes before the check for marks, so that an endless row of them is parted too, though
        // not between the two halves of a character.
        if (position - start >= LongestPart && !base::IsLowSurrogate(at(position))) break;
        if (IsAttached(at(position))) continue;
        // Ideographs that are not on the grid are thus shaped 128 at a time.
        if (standsOnGrid(position) || IsEmoji(text, position) ||
            (position - start >= LongPart && CanPartBefore(at(position))))
            break;
    }
    return {position, false};
}

}  // namespace

// A tab or an object has one character: 0 in front of it, the whole width behind it. The real
// width of a tab is found only on its line, by TextFragment.
double TextPiece::Offset(int index) const {
    switch (kind) {
        case Kind::Grid:
            return (index - start) * font->GridWidth();
        case Kind::Shaped:
            return shaped->Offset(index - start);
        default:
            return index > start ? object.size.width : 0;
    }
}

// Outside shaped text each unit is a group of its own.
int TextPiece::GroupStart(int index) const {
    if (kind == Kind::Shaped) {
        while (index > start && !shaped->IsGroupStart(index - start)) --index;
    }
    return index;
}

// Takes an index inside the group and returns the one behind it, so the result is greater than the
// index.
int TextPiece::GroupEnd(int index) const {
    ++index;
    if (kind == Kind::Shaped) {
        while (index < end && !shaped->IsGroupStart(index - start)) ++index;
    }
    return index;
}

// With one font that has all letters on its grid and no ligatures, "ab\tc" becomes a grid piece
// from 0 to 2, a tab from 2 to 3 and a grid piece from 3 to 4. An empty paragraph gives no pieces.
std::vector<TextPiece> DivideParagraph(std::u16string_view text, int start, int end, const TextShape& shape,
                                       bool isRightToLeft) {
    std::vector<TextPiece> pieces;
    int position = start;
    for (const DirectionRun& direction : FindDirections(text, start, end, isRightToLeft)) {
        while (position < direction.end) {
            const FontFace* font = shape.fonts.At(position);
            if (auto object = shape.objects.find(position); object != shape.objects.end()) {
                pieces.push_back(
                    {TextPiece::Kind::Object, direction.level, position, position + 1, font, nullptr, object->second});
                ++position;
                continue;
            }
            if (text[static_cast<size_t>(position)] == u'\t') {
                pieces.push_back({TextPiece::Kind::Tab, direction.level, position, position + 1, font, nullptr, {}});
                ++position;
                continue;
            }

            int limit = shape.fonts.RunEnd(position, direction.end);
            // A character that takes several units has the font of the first.
            while (limit < direction.end && IsAttached(text[static_cast<size_t>(limit)])) ++limit;
            // An object at the position itself was handled above, so only later ones can limit the
            // text.
            if (auto object = shape.objects.upper_bound(position); object != shape.objects.end()) {
                limit = std::min(limit, object->first);
            }
            // Searches no further than the limit. The view begins at 0, so that the result is an
            // index of the whole text.
            auto tab = text.substr(0, static_cast<size_t>(limit)).find(u'\t', static_cast<size_t>(position));
            if (tab != text.npos) limit = static_cast<int>(tab);

            bool isRunningLeft = direction.level & 1;
            // Text that runs to the left is kept off the grid, because places on it are counted
            // from the left.
            TextPart part = FindPart(text, position, limit, *font, !isRunningLeft);
            TextPiece piece{TextPiece::Kind::Grid, direction.level, position, part.end, font, nullptr, {}};
            // Ligatures depend on neighbours, so such a font is shaped even where each letter has
            // a place on the grid.
            if (!part.isOnGrid || font->HasLigatures()) {
                auto partText = text.substr(static_cast<size_t>(position), static_cast<size_t>(part.end - position));
                piece.kind = TextPiece::Kind::Shaped;
                const auto& shapingFont = font->ShapingFont(MayBeSpaced(partText));
                piece.shaped = part.isEmoji ? ShapeEmoji(partText, shapingFont, isRunningLeft)
                                            : std::make_shared<ShapedText>(partText, shapingFont, isRunningLeft);
            }
            pieces.push_back(std::move(piece));
            position = part.end;
        }
    }
    return pieces;
}

}  // namespace veltramond::platform
