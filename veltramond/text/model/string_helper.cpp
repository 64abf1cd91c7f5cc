/*
 * Stateless helpers for UTF-16 text: they split and join lines, measure and build indents, and put
 * spaces between the words of an identifier. ConvertTextToLines lets the first line end decide for
 * the whole text, while GetTextPositionDelta judges each line end by itself.
 */
#include "veltramond/text/model/string_helper.h"

#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::text {

namespace {

/// Whether the line break at the index is a carriage return with a line feed behind it.
bool IsPairAt(std::u16string_view text, size_t index) {
    // substr stops at the end of the text, so a break on the last character is simply no pair.
    return text.substr(index, 2) == u"\r\n";
}

}  // namespace

LineTerminator StringHelper::GetLineTerminator(std::u16string_view text) {
    size_t index = text.find_first_of(u"\r\n");
    if (index == text.npos || IsPairAt(text, index)) return LineTerminator::CarriageReturnNewline;
    return text[index] == u'\n' ? LineTerminator::Newline : LineTerminator::CarriageReturn;
}

// Unless the first line end is a lone carriage return, only line feeds split and carriage returns
// are dropped. There is at least one line, even for empty text, and a final line end adds an empty
// one.
std::vector<std::u16string> StringHelper::ConvertTextToLines(std::u16string_view text) {
    bool endsAtCarriageReturns = GetLineTerminator(text) == LineTerminator::CarriageReturn;
    std::vector<std::u16string> lines(1);
    for (char16_t character : text) {
        if (character == u'\n' || (character == u'\r' && endsAtCarriageReturns))
            lines.emplace_back();
        else if (character != u'\r')
            lines.back() += character;
    }
    return lines;
}

std::u16string StringHelper::ConvertLinesToText(const std::vector<std::u16string>& lines, LineTerminator lineTerminator) {
    std::u16string text;
    for (const auto& line : lines) {
        // Comparing addresses finds the first line even when others have the same text, so
        // terminators stand only between lines.
        if (&line != &lines.front()) text += CharactersOf(lineTerminator);
        text += line;
    }
    return text;
}

// Gives the number of line ends and the characters after the last one: "ab\r\ncd" gives 1 and 2.
TextPosition StringHelper::GetTextPositionDelta(std::u16string_view text) {
    int32_t lineCount = 0;
    size_t lineStart = 0;
    for (size_t index; (index = text.find_first_of(u"\r\n", lineStart)) != text.npos; ++lineCount)
        lineStart = index + (IsPairAt(text, index) ? 2 : 1);
    return {lineCount, static_cast<int32_t>(text.size() - lineStart)};
}

bool StringHelper::TrimTrailingWhitespace(std::u16string& text) {
    auto lines = ConvertTextToLines(text);
    bool isChanged = false;
    for (auto& line : lines) {
        if (line.empty() || !base::IsWhiteSpace(line.back())) continue;
        // In a line of blanks only, find_last_not_of gives npos, and adding 1 wraps to 0, so the
        // whole line is erased.
        line.erase(line.find_last_not_of(u" \t") + 1);
        isChanged = true;
    }
    // Changed text comes back with line feeds only; unchanged text keeps its own line ends.
    if (isChanged) text = ConvertLinesToText(lines, LineTerminator::Newline);
    return isChanged;
}

int32_t StringHelper::GetIndentAmount(std::u16string_view text, int32_t tabSize) {
    int32_t amount = 0;
    for (char16_t character : text) {
        if (character == u' ')
            ++amount;
        else if (character == u'\t')
            amount += tabSize - amount % tabSize;
        else
            break;
    }
    return amount;
}

std::u16string StringHelper::GetIndentText(bool convertTabsToSpaces, int32_t tabSize, int32_t indentAmount) {
    if (indentAmount < 1) return {};
    if (convertTabsToSpaces) return std::u16string(indentAmount, u' ');
    tabSize = std::max(tabSize, 1);
    // An amount of 10 with size 4 becomes two tabs and two spaces.
    return std::u16string(indentAmount / tabSize, u'\t') + std::u16string(indentAmount % tabSize, u' ');
}

std::u16string StringHelper::CreateDescription(std::u16string_view identifier) {
    auto is = [identifier](size_t index, base::UnicodeCategory category) {
        // The bounds check also covers index - 1 at 0, which wraps to a huge number and so counts
        // as no capital.
        return index < identifier.size() && base::CategoryOf(identifier[index]) == category;
    };
    using enum base::UnicodeCategory;
    std::u16string description;
    for (size_t index = 0; index < identifier.size(); ++index) {
        // The last capital of a run begins the next word.
        bool startsWord = is(index, UppercaseLetter) && (is(index + 1, LowercaseLetter) || !is(index - 1, UppercaseLetter));
        // In "XMLReader" only the R gets a space, as a lowercase letter follows it: "XML Reader".
        // A space that is already there is not doubled.
        if (startsWord && index > 0 && description.back() != u' ') description += u' ';
        description += identifier[index];
    }
    return description;
}

std::vector<int32_t> StringHelper::GetLineFeedIndices(std::u16string_view text) {
    std::vector<int32_t> indices;
    for (size_t index = 0; (index = text.find(u'\n', index)) != text.npos; ++index)
        indices.push_back(static_cast<int32_t>(index));
    return indices;
}

}  // namespace veltramond::text
