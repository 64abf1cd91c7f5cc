/*
 * Compares and searches texts, either unit by unit or by the rules of a culture through ICU. The
 * searches and EqualsText first ask ComparesUnits which way to go; ordinal comparisons and plain
 * ASCII on both sides take the short way, the rest goes to a collator. Collators are opened once
 * per culture name and case rule, and shared by all threads under a lock. Matches carry their own
 * length, since ICU may match a part of another length than the one looked for.
 */
#include "veltramond/base/text_comparison.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>
#include <unicode/ucol.h>
#include <unicode/usearch.h>

namespace veltramond::base {
namespace {

bool IsOrdinal(StringComparison comparison) {
    return comparison == StringComparison::Ordinal || comparison == StringComparison::OrdinalIgnoreCase;
}

bool IgnoresCase(StringComparison comparison) {
    return comparison == StringComparison::CurrentCultureIgnoreCase ||
           comparison == StringComparison::InvariantCultureIgnoreCase || comparison == StringComparison::OrdinalIgnoreCase;
}

/// Null where ICU has no data at all.
const UCollator* CollatorFor(StringComparison comparison) {
    bool isInvariant =
        comparison == StringComparison::InvariantCulture || comparison == StringComparison::InvariantCultureIgnoreCase;
    const Culture& culture = isInvariant ? Culture::Invariant() : Culture::Current();
    bool ignoresCase = IgnoresCase(comparison);

    // The lock guards only the map. The collator is used after it is released, which works because
    // entries are never removed and a map does not move its elements.
    static std::mutex lock;
    static std::map<std::pair<std::u16string, bool>, icu::LocalUCollatorPointer> known;
    std::lock_guard guard(lock);
    auto& collator = known[{culture.Name(), ignoresCase}];
    // A collator that could not be opened leaves its entry null, so the next call tries again.
    if (collator.isNull()) {
        UErrorCode status = U_ZERO_ERROR;
        std::string locale = culture.Name().empty() ? "root" : ToUtf8(culture.Name());
        collator.adoptInstead(ucol_open(locale.c_str(), &status));
        if (collator.isValid() && ignoresCase) ucol_setStrength(collator.getAlias(), UCOL_SECONDARY);
    }
    return collator.getAlias();
}

// Case is ignored unit by unit, so a text never equals one of another length here. The result may
// be any negative or positive number, not just -1 and 1.
int CompareUnits(std::u16string_view left, std::u16string_view right, bool ignoresCase) {
    if (!ignoresCase) return left.compare(right);
    auto compare = [](char16_t a, char16_t b) { return int(ToUpper(a)) <=> int(ToUpper(b)); };
    auto order = std::lexicographical_compare_three_way(left.begin(), left.end(), right.begin(), right.end(), compare);
    return order < 0 ? -1 : order > 0;
}

bool IsPlain(std::u16string_view text) {
    return std::ranges::all_of(text, [](char16_t unit) { return unit >= u' ' && unit < 0x7F; });
}

/// Where letters are compared one by one. Plain English letters always are, which is fast, and finds each letter of those
/// that a language sorts as one.
bool ComparesUnits(std::u16string_view text, std::u16string_view part, StringComparison comparison) {
    // Both texts must be plain: a single accented letter or control character in either sends the
    // pair to ICU.
    return IsOrdinal(comparison) || (IsPlain(text) && IsPlain(part));
}

enum class Place { First, Last };

// Nothing if there is no collator or ICU reports an error. The part must not be empty, which ICU
// refuses; both callers deal with that before.
std::optional<TextMatch> Search(std::u16string_view text, std::u16string_view part, StringComparison comparison,
                                Place place) {
    const UCollator* collator = CollatorFor(comparison);
    if (!collator || text.empty()) return std::nullopt;
    UErrorCode status = U_ZERO_ERROR;
    // ICU takes no constant collator, but a search changes nothing in it.
    icu::LocalUStringSearchPointer search(usearch_openFromCollator(part.data(), int32_t(part.size()), text.data(),
                                                                   int32_t(text.size()), const_cast<UCollator*>(collator),
                                                                   nullptr, &status));
    if (U_FAILURE(status)) return std::nullopt;
    int index = place == Place::First ? usearch_first(search.getAlias(), &status) : usearch_last(search.getAlias(), &status);
    if (U_FAILURE(status) || index == USEARCH_DONE) return std::nullopt;
    // The length comes from ICU, not from the part: a letter with a separate accent can match the
    // same letter in one unit.
    return TextMatch{index, usearch_getMatchedLength(search.getAlias())};
}

}  // namespace

int CompareText(std::u16string_view left, std::u16string_view right, StringComparison comparison) {
    // ComparesUnits is not asked here: plain letters are sorted by the culture too, as units would
    // put "Zebra" before "apple". Without a collator the order falls back to units.
    const UCollator* collator = IsOrdinal(comparison) ? nullptr : CollatorFor(comparison);
    if (!collator) return CompareUnits(left, right, IgnoresCase(comparison));
    return ucol_strcoll(collator, left.data(), int32_t(left.size()), right.data(), int32_t(right.size()));
}

bool EqualsText(std::u16string_view left, std::u16string_view right, StringComparison comparison) {
    if (!ComparesUnits(left, right, comparison)) return CompareText(left, right, comparison) == 0;
    // Different sizes settle it at once, which holds only for units; a collator can find texts of
    // different sizes equal.
    return left.size() == right.size() && CompareUnits(left, right, IgnoresCase(comparison)) == 0;
}

std::optional<TextMatch> FindText(std::u16string_view text, std::u16string_view part, StringComparison comparison) {
    if (part.empty()) return TextMatch{};
    if (!ComparesUnits(text, part, comparison)) return Search(text, part, comparison, Place::First);
    bool ignoresCase = IgnoresCase(comparison);
    auto found = std::search(text.begin(), text.end(), part.begin(), part.end(),
                             [&](char16_t a, char16_t b) { return a == b || (ignoresCase && ToUpper(a) == ToUpper(b)); });
    if (found == text.end()) return std::nullopt;
    return TextMatch{static_cast<int>(found - text.begin()), static_cast<int>(part.size())};
}

std::optional<TextMatch> FindPrefix(std::u16string_view text, std::u16string_view part, StringComparison comparison) {
    // With units, only the first part.size() units can match, so the search need not run through a
    // long text. With a collator the text stays whole, because the match may be longer than the
    // part.
    if (ComparesUnits(text, part, comparison)) text = text.substr(0, part.size());
    auto match = FindText(text, part, comparison);
    return match && match->index == 0 ? match : std::nullopt;
}

std::optional<TextMatch> FindSuffix(std::u16string_view text, std::u16string_view part, StringComparison comparison) {
    int length = static_cast<int>(text.size());
    int partLength = static_cast<int>(part.size());
    // The empty text is found at the very end, not at 0 as in FindText.
    if (part.empty()) return TextMatch{length, 0};
    if (ComparesUnits(text, part, comparison)) {
        // The sizes must be compared first: a negative start would become a huge one, and substr
        // would throw.
        if (partLength > length || !EqualsText(text.substr(length - partLength), part, comparison)) return std::nullopt;
        return TextMatch{length - partLength, partLength};
    }
    auto match = Search(text, part, comparison, Place::Last);
    // The last match counts only if it reaches the end of the text.
    return match && match->index + match->length == length ? match : std::nullopt;
}

}  // namespace veltramond::base
