/*
 * Steps through a pattern with one index and resolves escapes. Read also tells how a character was
 * written, so that \x2A stays distinct from a plain *, and \d comes out as an escaped d for the
 * caller to interpret. A malformed hexadecimal code ends in an InvalidRegexPatternException.
 */
#include "veltramond/text/lexing/regex/pattern_reader.h"

#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>

namespace veltramond::text {
namespace {

int HexadecimalValue(char16_t unit) {
    if (unit >= u'0' && unit <= u'9') return unit - u'0';
    if (unit >= u'A' && unit <= u'F') return unit - u'A' + 10;
    if (unit >= u'a' && unit <= u'f') return unit - u'a' + 10;
    throw InvalidRegexPatternException(SR::GetString(SRName::ExInvalidEncodedCharacter));
}

}  // namespace

bool PatternReader::Accept(char16_t unit) {
    if (IsAtEnd() || pattern[position] != unit) return false;
    ++position;
    return true;
}

// Must not be called at the end, since Pop does not look. A lone backslash that ends the pattern
// is a plain character.
PatternReader::Character PatternReader::Read() {
    char16_t unit = Pop();
    if (unit != u'\\' || IsAtEnd()) return {unit, Spelling::Plain};
    // Exactly three octal digits make a code: \101 is 1 * 64 + 0 * 8 + 1 = 65, the letter A. In
    // \12, the 1 comes out escaped and the 2 is read next as a plain character.
    if (IsOctalCode()) {
        int code = 0;
        for (int digit = 0; digit < 3; ++digit) code = code * 8 + (Pop() - u'0');
        return {static_cast<char16_t>(code), Spelling::Code};
    }
    switch (unit = Pop()) {
        case u'a':
            return {u'\a', Spelling::Code};
        case u'e':
            return {u'\x1B', Spelling::Code};
        case u'f':
            return {u'\f', Spelling::Code};
        case u'n':
            return {u'\n', Spelling::Code};
        case u'r':
            return {u'\r', Spelling::Code};
        case u't':
            return {u'\t', Spelling::Code};
        case u'v':
            return {u'\v', Spelling::Code};
        case u'x':
            return {ReadHexadecimal(2), Spelling::Code};
        case u'u':
            return {ReadHexadecimal(4), Spelling::Code};
        default:
            return {unit, Spelling::Escaped};
    }
}

bool PatternReader::IsOctalCode() const {
    std::u16string_view digits = pattern.substr(position, 3);
    return digits.size() == 3 &&
           std::all_of(digits.begin(), digits.end(), [](char16_t unit) { return unit >= u'0' && unit <= u'7'; });
}

char16_t PatternReader::ReadHexadecimal(size_t digits) {
    int code = 0;
    // At the end U+0000 takes the place of the digit and HexadecimalValue rejects it, so a pattern
    // that ends in \x4 throws instead of being read past its end.
    for (size_t digit = 0; digit < digits; ++digit) code = code * 16 + HexadecimalValue(IsAtEnd() ? u'\0' : Pop());
    return static_cast<char16_t>(code);
}

}  // namespace veltramond::text
