/*
 * Classifies and maps single UTF-16 units, and converts text between UTF-8 and UTF-16. ICU
 * supplies the facts, but for units they are copied into tables of 65536 entries at first use, so
 * later questions cost one array read. The predicates go through CategoryOf and compare against
 * ranges of the enumeration, so they depend on the order of its members. Case mapping and white
 * space answer for ASCII without a table.
 */
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <array>
#include <unicode/uchar.h>
#include <unicode/ustring.h>

namespace veltramond::base {
namespace {

// Our order of categories, by ICU's number.
constexpr std::array<UnicodeCategory, U_CHAR_CATEGORY_COUNT> CategoryByIcu = [] {
    // Entries start as zero, which is UppercaseLetter, so an ICU category without a line here
    // would pass for a capital letter.
    std::array<UnicodeCategory, U_CHAR_CATEGORY_COUNT> map{};
    map[U_UNASSIGNED] = UnicodeCategory::OtherNotAssigned;
    map[U_UPPERCASE_LETTER] = UnicodeCategory::UppercaseLetter;
    map[U_LOWERCASE_LETTER] = UnicodeCategory::LowercaseLetter;
    map[U_TITLECASE_LETTER] = UnicodeCategory::TitlecaseLetter;
    map[U_MODIFIER_LETTER] = UnicodeCategory::ModifierLetter;
    map[U_OTHER_LETTER] = UnicodeCategory::OtherLetter;
    map[U_NON_SPACING_MARK] = UnicodeCategory::NonSpacingMark;
    map[U_ENCLOSING_MARK] = UnicodeCategory::EnclosingMark;
    map[U_COMBINING_SPACING_MARK] = UnicodeCategory::SpacingCombiningMark;
    map[U_DECIMAL_DIGIT_NUMBER] = UnicodeCategory::DecimalDigitNumber;
    map[U_LETTER_NUMBER] = UnicodeCategory::LetterNumber;
    map[U_OTHER_NUMBER] = UnicodeCategory::OtherNumber;
    map[U_SPACE_SEPARATOR] = UnicodeCategory::SpaceSeparator;
    map[U_LINE_SEPARATOR] = UnicodeCategory::LineSeparator;
    map[U_PARAGRAPH_SEPARATOR] = UnicodeCategory::ParagraphSeparator;
    map[U_CONTROL_CHAR] = UnicodeCategory::Control;
    map[U_FORMAT_CHAR] = UnicodeCategory::Format;
    map[U_PRIVATE_USE_CHAR] = UnicodeCategory::PrivateUse;
    map[U_SURROGATE] = UnicodeCategory::Surrogate;
    map[U_DASH_PUNCTUATION] = UnicodeCategory::DashPunctuation;
    map[U_START_PUNCTUATION] = UnicodeCategory::OpenPunctuation;
    map[U_END_PUNCTUATION] = UnicodeCategory::ClosePunctuation;
    map[U_CONNECTOR_PUNCTUATION] = UnicodeCategory::ConnectorPunctuation;
    map[U_OTHER_PUNCTUATION] = UnicodeCategory::OtherPunctuation;
    map[U_MATH_SYMBOL] = UnicodeCategory::MathSymbol;
    map[U_CURRENCY_SYMBOL] = UnicodeCategory::CurrencySymbol;
    map[U_MODIFIER_SYMBOL] = UnicodeCategory::ModifierSymbol;
    map[U_OTHER_SYMBOL] = UnicodeCategory::OtherSymbol;
    map[U_INITIAL_PUNCTUATION] = UnicodeCategory::InitialQuotePunctuation;
    map[U_FINAL_PUNCTUATION] = UnicodeCategory::FinalQuotePunctuation;
    return map;
}();

// One byte for each unit. Halves of surrogate pairs are looked up alone and get the category
// Surrogate.
struct Categories {
    std::array<UnicodeCategory, 0x10000> of;

    Categories() {
        for (UChar32 unit = 0; unit < 0x10000; ++unit) of[unit] = CategoryByIcu[u_charType(unit)];
    }
};

struct Cases {
    std::array<char16_t, 0x10000> upper;
    std::array<char16_t, 0x10000> lower;

    Cases() {
        for (UChar32 unit = 0; unit < 0x10000; ++unit) {
            upper[unit] = OneUnit(u_toupper(unit), unit);
            lower[unit] = OneUnit(u_tolower(unit), unit);
        }
    }
    // A mapping that needs a surrogate pair does not fit one entry, so such a unit maps to itself.
    static char16_t OneUnit(UChar32 mapped, UChar32 unit) { return static_cast<char16_t>(mapped < 0x10000 ? mapped : unit); }
};

// Never freed: background work reads them to the end of the process.
const Cases& CaseTables() {
    static const Cases& tables = *new Cases;
    return tables;
}

// Writes each mapped unit over its source in the copy, which keeps the length and every index
// valid.
template <char16_t (*Map)(char16_t)>
std::u16string MapUnits(std::u16string_view text) {
    std::u16string result(text);
    std::transform(result.begin(), result.end(), result.begin(), Map);
    return result;
}

}  // namespace

UnicodeCategory CategoryOf(char16_t unit) {
    // Made once, by the first caller, while others wait; like the case tables it is never
    // destroyed, so calls during shutdown still find it.
    static const Categories& categories = *new Categories;
    return categories.of[unit];
}

// Asks ICU each time, since the table ends at 0xFFFF. CategoryOf sees only the halves of a
// character beyond that.
UnicodeCategory CategoryOfCodePoint(char32_t codePoint) {
    return CategoryByIcu[u_charType(static_cast<UChar32>(codePoint))];
}

// Most programs see no other letters than these, and never make the tables.
char16_t ToUpper(char16_t unit) {
    // ASCII letters differ by 0x20 between the cases: 'a' is 0x61 and becomes 0x41.
    if (unit < 0x80) return unit >= u'a' && unit <= u'z' ? unit - (u'a' - u'A') : unit;
    return CaseTables().upper[unit];
}
char16_t ToLower(char16_t unit) {
    if (unit < 0x80) return unit >= u'A' && unit <= u'Z' ? unit + (u'a' - u'A') : unit;
    return CaseTables().lower[unit];
}
std::u16string ToUpper(std::u16string_view text) {
    // The type of the template parameter picks the overload for a single unit here, not this
    // function itself.
    return MapUnits<ToUpper>(text);
}
std::u16string ToLower(std::u16string_view text) {
    return MapUnits<ToLower>(text);
}

bool IsLetter(char16_t unit) {
    // The five kinds of letters come first in the enumeration, so one comparison covers them all.
    return CategoryOf(unit) <= UnicodeCategory::OtherLetter;
}
bool IsDigit(char16_t unit) {
    return CategoryOf(unit) == UnicodeCategory::DecimalDigitNumber;
}

bool IsSymbol(char16_t unit) {
    auto category = CategoryOf(unit);
    // Holds as long as the four symbol categories stand side by side in the enumeration.
    return category >= UnicodeCategory::MathSymbol && category <= UnicodeCategory::OtherSymbol;
}

bool IsPunctuation(char16_t unit) {
    auto category = CategoryOf(unit);
    return category >= UnicodeCategory::ConnectorPunctuation && category <= UnicodeCategory::OtherPunctuation;
}

bool IsControl(char16_t unit) {
    return CategoryOf(unit) == UnicodeCategory::Control;
}

bool IsWhiteSpace(char16_t unit) {
    // The range covers tab, line feed, vertical tab, form feed and carriage return, 0x09 to 0x0D.
    if (unit < 0x80) return unit == u' ' || (unit >= u'\t' && unit <= u'\r');
    auto category = CategoryOf(unit);
    // 0x85, next line, is a control character by category and has to be named. The no-break space
    // 0xA0 comes in as a space separator.
    return unit == 0x85 || (category >= UnicodeCategory::SpaceSeparator && category <= UnicodeCategory::ParagraphSeparator);
}

// Compares unit by unit, so texts of different length are never equal, and a sharp s does not
// match "SS". Equal units skip the mapping.
bool EqualsIgnoreCase(std::u16string_view left, std::u16string_view right) {
    return std::equal(left.begin(), left.end(), right.begin(), right.end(),
                      [](char16_t a, char16_t b) { return a == b || ToUpper(a) == ToUpper(b); });
}

// The result points into the caller's text and is valid only as long as that is. Text of nothing
// but white space gives an empty view.
std::u16string_view Trim(std::u16string_view text) {
    while (!text.empty() && IsWhiteSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsWhiteSpace(text.back())) text.remove_suffix(1);
    return text;
}

void AppendCodePoint(std::u16string& text, char32_t codePoint) {
    if (codePoint >= 0x10000) {
        // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 in the same step. U+1F600 gives
        // 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
        text += static_cast<char16_t>(0xD7C0 + (codePoint >> 10));
        text += static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
    } else {
        text += static_cast<char16_t>(codePoint);
    }
}

std::u16string FromUtf8(std::string_view text) {
    // UTF-16 never has more units than UTF-8 has bytes.
    std::u16string result(text.size(), u'\0');
    int32_t length = 0;
    UErrorCode error = U_ZERO_ERROR;
    u_strFromUTF8WithSub(result.data(), static_cast<int32_t>(result.size()), &length, text.data(),
                         static_cast<int32_t>(text.size()), 0xFFFD, nullptr, &error);
    // Cuts the buffer to what ICU wrote: two bytes that make one character leave one unit.
    result.resize(length);
    return result;
}

std::string ToUtf8(std::u16string_view text) {
    // Three bytes per unit are the worst case: a single unit takes at most three, as does the
    // U+FFFD for a lone surrogate, and a pair takes four for its two units.
    std::string result(text.size() * 3, '\0');
    int32_t length = 0;
    UErrorCode error = U_ZERO_ERROR;
    u_strToUTF8WithSub(result.data(), static_cast<int32_t>(result.size()), &length, text.data(),
                       static_cast<int32_t>(text.size()), 0xFFFD, nullptr, &error);
    result.resize(length);
    return result;
}

}  // namespace veltramond::base
