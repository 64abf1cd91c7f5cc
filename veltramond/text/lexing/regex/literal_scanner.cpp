/*
 * Looks for places where a word may begin by comparing its first and its last letter, which lie a
 * fixed distance apart. The constructor collects their spellings, and Find picks a loop that
 * compares enough of them. FindWith tests 16 places at a time, then goes one by one through the
 * block with a hit or the rest of the text.
 */
#include "veltramond/text/lexing/regex/literal_scanner.h"

#include "veltramond/text/lexing/regex/case_variants.h"

#include <algorithm>

namespace veltramond::text {
namespace {

/// A number of places that the compiler turns into a few vector instructions.
constexpr size_t BlockSize = 16;

template <size_t Variants>
inline bool IsOneOf(char16_t unit, const std::array<char16_t, 4>& letter) {
    bool result = unit == letter[0];
    for (size_t variant = 1; variant < Variants; ++variant) result |= unit == letter[variant];
    return result;
}

}  // namespace

LiteralScanner::LiteralScanner(const RegexText& word) {
    if (word.characters.empty()) return;
    distance = word.characters.size() - 1;
    auto spell = [&](char16_t unit, Letter& letter) {
        std::u16string spellings =
            word.caseSensitivity == CaseSensitivity::Sensitive ? std::u16string(1, unit) : CaseVariants(unit);
        // Unused entries repeat the first spelling and so add no hits when a letter with fewer
        // spellings goes through FindWith<4>.
        letter.fill(spellings[0]);
        std::copy_n(spellings.begin(), std::min(spellings.size(), MostVariants), letter.begin());
        variants = std::max(variants, spellings.size());
    };
    spell(word.characters.front(), first);
    spell(word.characters.back(), last);
    // More spellings than fit would make the scanner miss matches, so it turns itself off.
    if (variants > MostVariants) distance = None;
}

// To be called only on a scanner that converts to true, as the distance None would make the sums
// in FindWith wrap around.
size_t LiteralScanner::Find(std::u16string_view text, size_t from) const {
    if (variants == 1) return FindWith<1>(text, from);
    if (variants == 2) return FindWith<2>(text, from);
    return FindWith<MostVariants>(text, from);
}

template <size_t Variants>
size_t LiteralScanner::FindWith(std::u16string_view text, size_t from) const {
    const Letter firstLetter = first;
    const Letter lastLetter = last;
    auto mayBegin = [&](const char16_t* place) {
        bool isFirst = IsOneOf<Variants>(place[0], firstLetter);
        bool isLast = IsOneOf<Variants>(place[distance], lastLetter);
        return isFirst & isLast;  // without a jump, so that a whole block is compared at once
    };
    size_t index = from;
    // The farthest unit read is index + 15 + distance: for "cat", with distance 2, a block needs
    // 18 units.
    while (index + distance + BlockSize <= text.size()) {
        const char16_t* block = text.data() + index;
        char16_t isFound = 0;
        for (size_t place = 0; place < BlockSize; ++place) isFound |= mayBegin(block + place);
        if (isFound) break;
        index += BlockSize;
    }
    for (; index + distance < text.size(); ++index) {
        if (mayBegin(text.data() + index)) return index;
    }
    while (index < text.size() && !IsOneOf<Variants>(text[index], firstLetter)) ++index;
    return index;
}

}  // namespace veltramond::text
