/*
 * Moves a reader past the digits of a number and the underscores between them.
 */
#include "languages/dotnet/services/digits.h"

#include "text/model/text_buffer_reader.h"

namespace veltramond::languages::dotnet {

void ReadDigits(text::ITextBufferReader& reader, char16_t previousCharacter, DigitTest isDigit) {
    for (bool isBehindDigit = isDigit(previousCharacter);; isBehindDigit = true) {
        int32_t start = reader.Offset();
        while (isBehindDigit && reader.Peek() == u'_') reader.Read();
        if (!isDigit(reader.Peek())) {
            // Underscores count only between digits: behind the 1 of `1__` the reader returns to
            // the first underscore.
            reader.SetOffset(start);
            return;
        }
        reader.Read();
    }
}

}  // namespace veltramond::languages::dotnet
