#pragma once

#include "veltramond/text/model/line_terminator.h"
#include "veltramond/text/model/text_position.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// What the framework does with plain strings: lines, line terminators and indentation.
class StringHelper {
public:
    /// The kind of the first line break; CarriageReturnNewline when there is none.
    static LineTerminator GetLineTerminator(std::u16string_view text);
    /// The lines without terminators. The first break decides what ends a line in the whole text.
    static std::vector<std::u16string> ConvertTextToLines(std::u16string_view text);
    /// The lines with the terminator between them.
    static std::u16string ConvertLinesToText(const std::vector<std::u16string>& lines, LineTerminator lineTerminator);
    /// How far the text moves a position: its line breaks, and the characters after the last one.
    static TextPosition GetTextPositionDelta(std::u16string_view text);
    /// Removes the blanks at the ends of lines. Answers whether anything changed; the text then has line feeds only.
    static bool TrimTrailingWhitespace(std::u16string& text);

    /// The width of the leading spaces and tabs.
    static int32_t GetIndentAmount(std::u16string_view text, int32_t tabSize);
    /// The tabs and spaces, or the spaces alone, that indent by the amount.
    static std::u16string GetIndentText(bool convertTabsToSpaces, int32_t tabSize, int32_t indentAmount);

    /// An identifier with spaces between its words: "PreprocessorKeyword" gives "Preprocessor Keyword".
    static std::u16string CreateDescription(std::u16string_view identifier);
    /// The offsets of all line feeds.
    static std::vector<int32_t> GetLineFeedIndices(std::u16string_view text);
};

}  // namespace veltramond::text
