/*
 * Turns names and literals, as they are written, into the characters they stand for. A flag or a
 * leading quote decides whether a node's text goes through the shared decoder, which reads it once
 * from left to right.
 */
#include "veltramond/languages/web/javascript/syntax_tree.h"

namespace veltramond::languages::javascript {
namespace {

int32_t DigitOf(char16_t character) {
    if (character >= u'0' && character <= u'9') return character - u'0';
    // Setting this bit makes a capital letter small: `B` (0x42) becomes `b` (0x62), which gives
    // 11.
    char16_t letter = character | 0x20;
    return letter >= u'a' && letter <= u'f' ? letter - u'a' + 10 : -1;
}

}  // namespace

std::u16string LiteralExpression::StringValue() const {
    std::u16string value = SourceText();
    return isJsonText ? UnescapeString(value) : value;
}

std::u16string SimpleName::Text() const {
    std::u16string name = SourceText();
    return name.starts_with(u'"') ? UnescapeString(name) : name;
}

std::u16string UnescapeString(std::u16string_view text) {
    if (text.starts_with(u'"')) {
        text.remove_prefix(1);
        if (text.ends_with(u'"')) text.remove_suffix(1);
    }
    std::u16string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != u'\\') {
            result += text[i];
            continue;
        }
        // A backslash at the very end has nothing to escape and is dropped.
        if (++i == text.size()) break;
        constexpr std::u16string_view Letters = u"bfnrt", Meanings = u"\b\f\n\r\t";
        size_t place = Letters.find(text[i]);
        if (place != Letters.npos) {
            result += Meanings[place];
        } else if (text[i] != u'u') {
            // A quote, a slash or a backslash stands for itself. Of an unknown escape only the
            // backslash is lost.
            result += text[i];
        } else if (text.size() - i > 4) {
            int32_t unit = 0;
            bool isNumber = true;
            for (int digit = 0; digit < 4; ++digit) {
                int32_t value = DigitOf(text[++i]);
                isNumber &= value >= 0;
                unit = unit * 16 + value;
            }
            // With a wrong digit nothing is added, yet all four characters are used up.
            if (isNumber) result += static_cast<char16_t>(unit);
        }
    }
    return result;
}

}  // namespace veltramond::languages::javascript
