/*
 * Turns a class of characters into one bit for each ASCII unit and a mask of Unicode categories
 * for the units beyond. The constructor does the work, and OfFirstUnits adds what pairs begin
 * with. Where a category cannot tell units apart, the filter keeps too many rather than too few,
 * since a unit that it lacks counts as ruled out.
 */
#include "veltramond/text/lexing/regex/char_filter.h"

#include <algorithm>

namespace veltramond::text {
namespace {

// Looking up the categories of more units than this costs more than a coarser filter does.
constexpr int LongestIntervalToExamine = 512;

// [À-ß], for example, spans upper case, lower case and a mathematical sign (×), so the filter then
// lets through the units beyond ASCII of these three categories.
CategoryMask CategoriesBeyondAscii(const CharInterval& interval) {
    if (interval.end < 0x80) return 0;
    if (interval.Count() > LongestIntervalToExamine) return AllCategories;
    CategoryMask categories = 0;
    // An int, because a char16_t would wrap from 0xFFFF to 0 and never pass an interval that ends
    // there.
    for (int unit = std::max<int>(interval.start, 0x80); unit <= interval.end; ++unit)
        categories |= MaskOf(base::CategoryOf(static_cast<char16_t>(unit)));
    return categories;
}

}  // namespace

CharFilter::CharFilter(const CharClass& characters) {
    if (characters.HasCategorySpecification()) {
        for (char16_t unit = 0; unit < 0x80; ++unit) ascii[unit >> 6] |= uint64_t(characters.Contains(unit)) << (unit & 63);
    } else {
        // Compiling a pattern makes a filter for nearly every character of it.
        for (const CharInterval& interval : characters.Intervals()) {
            for (int unit = interval.start; unit <= std::min<int>(interval.end, 0x7F); ++unit)
                ascii[unit >> 6] |= uint64_t(1) << (unit & 63);
        }
        if (characters.IsNegated()) ascii = {~ascii[0], ~ascii[1]};
    }
    otherCategories = characters.PositiveCategories();
    if (characters.NegativeCategories()) otherCategories |= AllCategories & ~characters.NegativeCategories();
    // The intervals of a negated class take single units away, which a mask of categories cannot
    // express, so they are left out beyond ASCII.
    if (characters.IsNegated()) {
        otherCategories = AllCategories & ~otherCategories;
        return;
    }
    for (const CharInterval& interval : characters.Intervals()) otherCategories |= CategoriesBeyondAscii(interval);
}

CharFilter CharFilter::All() {
    CharFilter result;
    result.ascii = {~uint64_t(0), ~uint64_t(0)};
    result.otherCategories = AllCategories;
    return result;
}

CharFilter CharFilter::OfFirstUnits(const CharClass& characters) {
    CharFilter result(characters);
    bool mayHoldPairs = characters.HasPairs() || characters.HasCategorySpecification() || characters.IsNegated();
    // Both halves of a pair are surrogates, so this category lets its first unit through.
    if (mayHoldPairs) result.otherCategories |= MaskOf(base::UnicodeCategory::Surrogate);
    return result;
}

CharFilter& CharFilter::operator|=(const CharFilter& other) {
    for (size_t word = 0; word < ascii.size(); ++word) ascii[word] |= other.ascii[word];
    otherCategories |= other.otherCategories;
    return *this;
}

CharFilter& CharFilter::operator&=(const CharFilter& other) {
    for (size_t word = 0; word < ascii.size(); ++word) ascii[word] &= other.ascii[word];
    otherCategories &= other.otherCategories;
    return *this;
}

}  // namespace veltramond::text
