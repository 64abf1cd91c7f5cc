/*
 * Tests and reads the characters of names, quoted texts and numbers in .NET languages. The name
 * tests settle ASCII by comparison and turn to Unicode categories only beyond it.
 */
#include "veltramond/languages/dotnet/parsing/characters.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::dotnet {

bool IsIdentifierStartCharacter(char16_t character) {
    // Setting bit 0x20 turns `A` (0x41) into `a` (0x61). An underscore would become 0x7F, so it is
    // compared as it is.
    if (character < 128) return ((character | 0x20) >= u'a' && (character | 0x20) <= u'z') || character == u'_';
    return base::IsLetter(character) || base::CategoryOf(character) == base::UnicodeCategory::LetterNumber;
}

bool IsIdentifierPartCharacter(char16_t character) {
    if (IsIdentifierStartCharacter(character)) return true;
    if (character < 128) return IsDecimalDigit(character);
    switch (base::CategoryOf(character)) {
        case base::UnicodeCategory::NonSpacingMark:
        case base::UnicodeCategory::SpacingCombiningMark:
        case base::UnicodeCategory::DecimalDigitNumber:
        case base::UnicodeCategory::Format:
        case base::UnicodeCategory::ConnectorPunctuation:
            return true;
        default:
            return false;
    }
}

bool IsClosedText(std::u16string_view token) {
    size_t opening = token.find(u'"');
    if (opening == token.npos) return false;
    size_t last = token.find_last_not_of(u'"');
    // Counts the quotes at the end, without the opening one. `"a"` has 1 and is closed; `"a""` has
    // 2, a doubled quote, and is still open. For `""` and `$"` the opening quote is the limit,
    // which gives 1 and 0.
    size_t count = token.size() - 1 - (last == token.npos || last < opening ? opening : last);
    return count % 2 != 0;
}

void ReadDigits(text::ITextBufferReader& reader, char16_t previousCharacter, DigitTest isDigit) {
    for (bool isBehindDigit = isDigit(previousCharacter);; isBehindDigit = true) {
        int32_t start = reader.Offset();
        while (isBehindDigit && reader.Peek() == u'_') reader.Read();
        // Underscores count only if a digit follows, so the reader goes back in front of them
        // otherwise. Behind a `1`, `__2_` is read up to the `2`.
        if (!isDigit(reader.Peek())) {
            reader.SetOffset(start);
            return;
        }
        reader.Read();
    }
}

}  // namespace veltramond::languages::dotnet
