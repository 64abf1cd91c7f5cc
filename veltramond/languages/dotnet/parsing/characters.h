#pragma once

#include <string_view>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::languages::dotnet {

/// Files that somebody has joined have it in their middle, where it is a blank.
constexpr char16_t ByteOrderMark = u'\uFEFF';

using DigitTest = bool (*)(char16_t character);

inline bool IsDecimalDigit(char16_t character) {
    return character >= u'0' && character <= u'9';
}
inline bool IsBinaryDigit(char16_t character) {
    return character == u'0' || character == u'1';
}
inline bool IsOctalDigit(char16_t character) {
    return character >= u'0' && character <= u'7';
}
inline bool IsHexDigit(char16_t character) {
    char16_t lower = character | 0x20;
    return IsDecimalDigit(character) || (lower >= u'a' && lower <= u'f');
}

// The letters of names, which both languages take alike
bool IsIdentifierStartCharacter(char16_t character);
bool IsIdentifierPartCharacter(char16_t character);

/// Whether a text whose quotes are doubled ends with one that closes it. Signs may stand before its first quote.
bool IsClosedText(std::u16string_view token);

/// Reads digits, with underscores between them. Whether one may come first, the character before the reader tells.
void ReadDigits(text::ITextBufferReader& reader, char16_t previousCharacter, DigitTest isDigit);

}  // namespace veltramond::languages::dotnet
