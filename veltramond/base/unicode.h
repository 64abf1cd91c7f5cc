#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace veltramond::base {

/// The general categories, in the order in which pattern syntax and stored tables number them.
enum class UnicodeCategory : uint8_t {
    UppercaseLetter,
    LowercaseLetter,
    TitlecaseLetter,
    ModifierLetter,
    OtherLetter,
    NonSpacingMark,
    SpacingCombiningMark,
    EnclosingMark,
    DecimalDigitNumber,
    LetterNumber,
    OtherNumber,
    SpaceSeparator,
    LineSeparator,
    ParagraphSeparator,
    Control,
    Format,
    Surrogate,
    PrivateUse,
    ConnectorPunctuation,
    DashPunctuation,
    OpenPunctuation,
    ClosePunctuation,
    InitialQuotePunctuation,
    FinalQuotePunctuation,
    OtherPunctuation,
    MathSymbol,
    CurrencySymbol,
    ModifierSymbol,
    OtherSymbol,
    OtherNotAssigned,
};

/// Facts about single UTF-16 units, independent of any culture. Case maps one unit to one unit, so that the length of a
/// text never changes; a lone surrogate is a character of its own kind.
UnicodeCategory CategoryOf(char16_t unit);
UnicodeCategory CategoryOfCodePoint(char32_t codePoint);
char16_t ToUpper(char16_t unit);
char16_t ToLower(char16_t unit);
std::u16string ToUpper(std::u16string_view text);
std::u16string ToLower(std::u16string_view text);

bool IsLetter(char16_t unit);
bool IsDigit(char16_t unit);
inline bool IsLetterOrDigit(char16_t unit) {
    return IsLetter(unit) || IsDigit(unit);
}
bool IsSymbol(char16_t unit);
bool IsPunctuation(char16_t unit);
bool IsControl(char16_t unit);
bool IsWhiteSpace(char16_t unit);

constexpr bool IsHighSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xD800;
}
constexpr bool IsLowSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xDC00;
}
/// The character that a surrogate pair stands for.
constexpr char32_t CodePointOf(char16_t high, char16_t low) {
    return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
}

bool EqualsIgnoreCase(std::u16string_view left, std::u16string_view right);
/// Without the white space at both ends.
std::u16string_view Trim(std::u16string_view text);

/// One unit, or a surrogate pair.
void AppendCodePoint(std::u16string& text, char32_t codePoint);

/// Invalid input becomes U+FFFD.
std::u16string FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

}  // namespace veltramond::base
