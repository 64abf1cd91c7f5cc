/*
 * Represents a set of characters as unit intervals, category masks and surrogate pairs, with a
 * flag that inverts the answer last. Add keeps the intervals sorted and apart, and the binary
 * searches in Add and HoldsBeforeNegation depend on that. The named classes are put together from
 * these parts, AddRange unites two classes, and GetNegation rewrites an inverted content without
 * the flag so that it can be merged.
 */
#include "veltramond/text/lexing/regex/char_class.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/regex/regex_parser.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <array>

namespace veltramond::text {
namespace {

using base::UnicodeCategory;

// The index of a name is the bit of its category in a mask. ToString and GetUnicodeCategories both
// count on this order.
constexpr std::array<std::u16string_view, 30> CategoryNames = {
    u"Lu", u"Ll", u"Lt", u"Lm", u"Lo", u"Mn", u"Mc", u"Me", u"Nd", u"Nl", u"No", u"Zs", u"Zl", u"Zp", u"Cc",
    u"Cf", u"Cs", u"Co", u"Pc", u"Pd", u"Ps", u"Pe", u"Pi", u"Pf", u"Po", u"Sm", u"Sc", u"Sk", u"So", u"Cn"};

constexpr CategoryMask LetterCategories = MaskOf(UnicodeCategory::UppercaseLetter) |
                                          MaskOf(UnicodeCategory::LowercaseLetter) |
                                          MaskOf(UnicodeCategory::TitlecaseLetter) |
                                          MaskOf(UnicodeCategory::ModifierLetter) | MaskOf(UnicodeCategory::OtherLetter);

std::u16string PatternText(char16_t unit) {
    // Inside brackets a bare hyphen would read as a range, so it is escaped like the special
    // characters.
    if (RegexHelper::IsPatternSpecialChar(unit) || unit == u'-') return {u'\\', unit};
    if (unit >= 0x15 && unit <= 0x7E) return {unit};
    std::u16string result = u"\\u";
    for (int shift = 12; shift >= 0; shift -= 4) result += u"0123456789ABCDEF"[unit >> shift & 15];
    return result;
}

}  // namespace

std::u16string CharInterval::ToString() const {
    return start == end ? PatternText(start) : PatternText(start) + u"-" + PatternText(end);
}

CharClass::CharClass(std::u16string_view units) {
    for (char16_t unit : units) Add(unit);
}

CharClass::CharClass(std::initializer_list<CharInterval> intervals) {
    for (const CharInterval& interval : intervals) Add(interval);
}

CharClass CharClass::OfCategories(CategoryMask categories) {
    CharClass result;
    result.positiveCategories = categories;
    return result;
}

CharClass CharClass::All() {
    return CharClass(u'\0', u'\uFFFF');
}
CharClass CharClass::None() {
    return CharClass();
}
CharClass CharClass::Alpha() {
    return OfCategories(LetterCategories);
}
// Holds the decimal digits of all scripts, while HexDigit has only ASCII ones.
CharClass CharClass::Digit() {
    return OfCategories(MaskOf(UnicodeCategory::DecimalDigitNumber));
}
CharClass CharClass::HexDigit() {
    return {{u'0', u'9'}, {u'A', u'F'}, {u'a', u'f'}};
}
CharClass CharClass::Word() {
    return OfCategories(LetterCategories | MaskOf(UnicodeCategory::DecimalDigitNumber) |
                        MaskOf(UnicodeCategory::ConnectorPunctuation));
}
CharClass CharClass::LetterPart() {
    CharClass result = OfCategories(MaskOf(UnicodeCategory::NonSpacingMark) | MaskOf(UnicodeCategory::SpacingCombiningMark) |
                                    MaskOf(UnicodeCategory::EnclosingMark));
    // These two units are no marks, so the categories above do not bring them in.
    result.Add(0x200C, 0x200D);
    return result;
}
CharClass CharClass::WholeWord() {
    CharClass result = Word();
    result.AddRange(LetterPart());
    return result;
}
// Line terminators are left out on purpose of the split: LineTerminatorWhitespace joins both sets.
CharClass CharClass::Whitespace() {
    return {{u'\t', u'\t'},   {u'\v', u'\f'},   {u' ', u' '},     {0x0085, 0x0085}, {0x00A0, 0x00A0},
            {0x1680, 0x1680}, {0x2000, 0x2009}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000}};
}
CharClass CharClass::LineTerminator() {
    return {{u'\n', u'\n'}, {u'\r', u'\r'}, {0x2028, 0x2029}};
}
CharClass CharClass::LineTerminatorWhitespace() {
    CharClass result = Whitespace();
    result.AddRange(LineTerminator());
    return result;
}

bool CharClass::Contains(char16_t unit) const {
    return HoldsBeforeNegation(unit) != isNegated;
}

bool CharClass::Contains(const CharInterval& interval) const {
    // An int counter gets past an end of 0xFFFF without wrapping. An interval whose start lies
    // behind its end counts as contained.
    for (int unit = interval.start; unit <= interval.end; ++unit) {
        if (!Contains(static_cast<char16_t>(unit))) return false;
    }
    return true;
}

bool CharClass::ContainsPair(char32_t codePoint) const {
    auto holdsIt = [codePoint](const PairInterval& pair) { return pair.start <= codePoint && codePoint <= pair.end; };
    // Unit intervals speak for pairs only when one of them covers the whole surrogate range, as in
    // All(). A class such as [a-z] holds no pair, and its complement holds them all.
    auto holdsSurrogates = [](const CharInterval& interval) { return interval.start <= 0xD800 && interval.end >= 0xDFFF; };
    bool holds = HasCategory(MaskOf(base::CategoryOfCodePoint(codePoint))) || std::ranges::any_of(pairs, holdsIt) ||
                 std::ranges::any_of(intervals, holdsSurrogates);
    return holds != isNegated;
}

// Negated categories exclude together: with Lu and Ll negated, a digit is held but the letter a is
// not. A mask of zero means that nothing was negated, not that everything is held.
bool CharClass::HasCategory(CategoryMask category) const {
    return (positiveCategories & category) != 0 || (negativeCategories != 0 && !(negativeCategories & category));
}

bool CharClass::HoldsBeforeNegation(char16_t unit) const {
    if (HasCategorySpecification() && HasCategory(MaskOf(base::CategoryOf(unit)))) return true;
    // Finds the first interval that does not end before the unit. As the intervals are sorted and
    // apart, no other one can hold it.
    auto next = std::partition_point(intervals.begin(), intervals.end(),
                                     [unit](const CharInterval& interval) { return interval.end < unit; });
    return next != intervals.end() && next->start <= unit;
}

void CharClass::Add(char16_t start, char16_t end) {
    if (start > end) return;
    // All intervals that overlap or touch the new one merge with it.
    auto first = std::partition_point(intervals.begin(), intervals.end(),
                                      [start](const CharInterval& interval) { return interval.end + 1 < start; });
    // From `first` up to `last` lie the intervals to merge. With a-c present, adding d-f touches
    // it, since c + 1 is d, and gives a-f. The sums are ints, so 0xFFFF + 1 does not wrap.
    auto last = first;
    while (last != intervals.end() && last->start <= end + 1) ++last;
    if (first == last) {
        // Nothing touches the new interval, and `first` is the place that keeps the order.
        intervals.insert(first, {start, end});
        return;
    }
    first->start = std::min(first->start, start);
    // The last merged interval reaches furthest of the old ones, so its end is read before the
    // erase below.
    first->end = std::max(std::prev(last)->end, end);
    intervals.erase(std::next(first), last);
}

void CharClass::AddRange(const CharClass& other) {
    // The parts of a negated class cannot be added one by one, so its content is first turned into
    // an equal class without the flag. The flag of this class is not consulted: the parts join its
    // content before negation.
    if (other.isNegated) return AddRange(other.GetNegation());
    for (const CharInterval& interval : other.intervals) Add(interval);
    pairs.insert(pairs.end(), other.pairs.begin(), other.pairs.end());
    positiveCategories |= other.positiveCategories;
    if (!other.negativeCategories) return;
    // A unit is missing from the union only when both sides exclude its category.
    bool hadNegatives = negativeCategories != 0;
    // Excluding Lu and Ll here and Ll and Nd there leaves only Ll excluded.
    negativeCategories = hadNegatives ? negativeCategories & other.negativeCategories : other.negativeCategories;
    // Excluding Lu on one side and Ll on the other leaves no common category, so the union holds
    // every unit. The empty mask alone would add nothing, hence the full interval.
    if (!negativeCategories) Add(u'\0', u'\uFFFF');
}

// The parameter hides the member of the same name: it selects the mask and leaves the negation of
// the class alone.
void CharClass::AddCategories(CategoryMask categories, bool isNegated) {
    (isNegated ? negativeCategories : positiveCategories) |= categories;
}

// Removes only an interval with exactly these bounds. Taking b-c out of a-d changes nothing and
// returns false.
bool CharClass::Remove(const CharInterval& interval) {
    return std::erase(intervals, interval) != 0;
}

// The negation flag stays, so a negated class holds everything after this.
void CharClass::Clear() {
    intervals.clear();
    pairs.clear();
    positiveCategories = negativeCategories = 0;
}

// Counts the units of the intervals alone. Categories, pairs and negation do not enter into it.
int CharClass::CharacterCount() const {
    int count = 0;
    for (const CharInterval& interval : intervals) count += interval.Count();
    return count;
}

bool CharClass::IsSingleCharacter() const {
    return intervals.size() == 1 && intervals[0].start == intervals[0].end && !HasPairs() && !HasCategorySpecification();
}

// Flips the flag and keeps the content, which also inverts the answer for pairs and needs no scan
// of the units.
CharClass CharClass::Complement() const {
    CharClass result = *this;
    result.isNegated = !isNegated;
    return result;
}

CharClass CharClass::GetNegation() const {
    CharClass result;
    // With a single kind of category and no intervals, swapping the masks is enough: \p{Lu}
    // becomes \P{Lu}. With both kinds the swap would give a different set, so the units are
    // scanned.
    if (intervals.empty() && (positiveCategories != 0) != (negativeCategories != 0)) {
        result.positiveCategories = negativeCategories;
        result.negativeCategories = positiveCategories;
    } else {
        // Gathers runs of units that are not held. For b-y the first run ends at a, the held units
        // give empty runs, and the last run goes from z to 0xFFFF, where `unit` has reached
        // 0x10000.
        for (int unit = 0; unit <= 0xFFFF; ++unit) {
            int start = unit;
            while (unit <= 0xFFFF && !HoldsBeforeNegation(static_cast<char16_t>(unit))) ++unit;
            if (unit > start) result.Add(static_cast<char16_t>(start), static_cast<char16_t>(unit - 1));
        }
    }
    return result;
}

std::u16string CharClass::ToString() const {
    std::u16string result = isNegated ? u"[^" : u"[";
    for (size_t index = 0; index < CategoryNames.size(); ++index) {
        CategoryMask category = CategoryMask(1) << index;
        if (positiveCategories & category) result.append(u"\\p{").append(CategoryNames[index]).append(u"}");
        if (negativeCategories & category) result.append(u"\\P{").append(CategoryNames[index]).append(u"}");
    }
    for (const CharInterval& interval : intervals) result += interval.ToString();
    for (const PairInterval& pair : pairs) {
        base::AppendCodePoint(result, pair.start);
        if (pair.end == pair.start) continue;
        result += u'-';
        base::AppendCodePoint(result, pair.end);
    }
    return result + u"]";
}

CategoryMask CharClass::GetUnicodeCategories(std::u16string_view name) {
    CategoryMask result = 0;
    for (size_t index = 0; index < CategoryNames.size(); ++index) {
        // A single letter selects a whole group: L gives Lu, Ll, Lt, Lm and Lo, while Nd gives one
        // category. Case matters, and a name without a match throws.
        bool isMajorClass = name.size() == 1 && CategoryNames[index][0] == name[0];
        if (isMajorClass || CategoryNames[index] == name) result |= CategoryMask(1) << index;
    }
    if (!result) throw base::ArgumentException(u"categoryName", SR::GetString(SRName::ExInvalidUnicodeCategoryName, {name}));
    return result;
}

}  // namespace veltramond::text
