#pragma once

#include "veltramond/base/unicode.h"

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// The characters from one to another, both included.
struct CharInterval {
    char16_t start = 0;
    char16_t end = 0;

    int Count() const { return end - start + 1; }
    std::u16string ToString() const;
    friend bool operator==(const CharInterval&, const CharInterval&) = default;
};

/// Characters from one to another that take two UTF-16 units each.
struct PairInterval {
    char32_t start = 0;
    char32_t end = 0;

    friend bool operator==(const PairInterval&, const PairInterval&) = default;
};

/// One bit per general category, in the order of base::UnicodeCategory.
using CategoryMask = uint32_t;
constexpr CategoryMask AllCategories = (CategoryMask(1) << 30) - 1;
constexpr CategoryMask MaskOf(base::UnicodeCategory category) {
    return CategoryMask(1) << static_cast<int>(category);
}

/// A set of UTF-16 units as people write it: [a-z\p{Lu}\P{N}]. It holds the units of its intervals, those of its positive
/// categories and, when it has negative ones, every unit that is in none of these; a negated class holds the others.
/// Searches also ask it for characters that take two units.
class CharClass {
public:
    CharClass() = default;
    explicit CharClass(char16_t unit) : CharClass(unit, unit) {}
    CharClass(char16_t start, char16_t end) { Add(start, end); }
    explicit CharClass(std::u16string_view units);
    CharClass(std::initializer_list<CharInterval> intervals);
    static CharClass OfCategories(CategoryMask categories);

    // The usual sets.
    static CharClass All();
    static CharClass None();
    static CharClass Alpha();
    static CharClass Digit();
    static CharClass HexDigit();
    static CharClass Word();
    static CharClass Whitespace();
    static CharClass LineTerminator();
    static CharClass LineTerminatorWhitespace();
    /// What belongs to the letter before it: accents, vowel signs, joiners.
    static CharClass LetterPart();
    /// Letters with all their parts, digits and the underscore, as somebody sees words who searches.
    static CharClass WholeWord();
    static CharClass NonAlpha() { return Alpha().Complement(); }
    static CharClass NonDigit() { return Digit().Complement(); }
    static CharClass NonHexDigit() { return HexDigit().Complement(); }
    static CharClass NonWord() { return Word().Complement(); }
    static CharClass NonWhitespace() { return Whitespace().Complement(); }
    static CharClass NonLineTerminator() { return LineTerminator().Complement(); }
    static CharClass NonLineTerminatorWhitespace() { return LineTerminatorWhitespace().Complement(); }

    bool Contains(char16_t unit) const;
    bool Contains(const CharInterval& interval) const;
    /// The same for a character that takes two units. An interval across all surrogates holds every such character.
    bool ContainsPair(char32_t codePoint) const;

    void Add(char16_t unit) { Add(unit, unit); }
    void Add(char16_t start, char16_t end);
    void Add(const CharInterval& interval) { Add(interval.start, interval.end); }
    void AddPairs(char32_t start, char32_t end) { pairs.push_back({start, end}); }
    /// Adds every unit of the other class.
    void AddRange(const CharClass& other);
    void AddCategories(CategoryMask categories, bool isNegated);
    /// Adds a category by its name, such as "Lu" or "L".
    void AddCategory(std::u16string_view name, bool isNegated) { AddCategories(GetUnicodeCategories(name), isNegated); }
    /// Removes an interval that the class holds as such; intervals are never split.
    bool Remove(const CharInterval& interval);
    /// Removes all units; a negated class stays negated.
    void Clear();

    /// Sorted; they neither overlap nor touch.
    const std::vector<CharInterval>& Intervals() const { return intervals; }
    CategoryMask PositiveCategories() const { return positiveCategories; }
    CategoryMask NegativeCategories() const { return negativeCategories; }
    bool HasCategorySpecification() const { return (positiveCategories | negativeCategories) != 0; }
    /// The units in the intervals.
    int CharacterCount() const;
    bool IsSingleCharacter() const;
    bool HasPairs() const { return !pairs.empty(); }
    bool IsNegated() const { return isNegated; }
    void SetIsNegated(bool value) { isNegated = value; }

    /// The same class, negated.
    CharClass Complement() const;
    /// Every unit (not pair) that is in none of the intervals and categories, as a class that is not negated: of [a] and of
    /// [^a], everything but a.
    CharClass GetNegation() const;

    /// As the class stands in a pattern.
    std::u16string ToString() const;
    friend bool operator==(const CharClass&, const CharClass&) = default;

    /// The categories with a name: one for "Lu", five for "L". An unknown name is an ArgumentException.
    static CategoryMask GetUnicodeCategories(std::u16string_view name);

private:
    bool HasCategory(CategoryMask category) const;
    bool HoldsBeforeNegation(char16_t unit) const;

    std::vector<CharInterval> intervals;
    std::vector<PairInterval> pairs;
    CategoryMask positiveCategories = 0;
    CategoryMask negativeCategories = 0;
    bool isNegated = false;
};

}  // namespace veltramond::text
