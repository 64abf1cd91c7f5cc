/*
 * Walks the reader forward one token at a time, drops white space, and notes on the way where
 * lines start and whether one ended before the token. Checks on a token move the same reader about
 * and put it back at the token's end, where the next read begins. A slash that begins a regular
 * expression must be read on before the next token.
 */
#include "veltramond/languages/web/javascript/script_text.h"

#include "veltramond/languages/web/javascript/scanner.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::javascript {

using Id = JavaScriptTokenId;

ScriptToken ScriptText::Read(bool isInTemplate) {
    while (!reader.IsAtEnd()) {
        int32_t start = reader.Offset();
        int32_t id = isInTemplate ? ReadTemplatePart(reader) : ReadToken(reader);
        if (id == Id::Whitespace) {
            // These end a line for the language, and none of the document.
            constexpr char16_t LineSeparator = 0x2028, ParagraphSeparator = 0x2029;
            hasNewLine |= reader.PeekReverse() == LineSeparator || reader.PeekReverse() == ParagraphSeparator;
            continue;
        }
        if (id == Id::LineTerminator) {
            hasNewLine = true;
            lines.push_back(reader.Offset());
            continue;
        }
        ScriptToken token{.startOffset = start, .length = reader.Offset() - start, .id = id, .role = id};
        // Taken before the flag is cleared. A comment leaves it set, so the token behind a comment
        // at the start of a line counts as standing behind a line end too.
        token.isAfterNewLine = hasNewLine;
        if (!token.IsComment()) hasNewLine = false;
        if (isInTemplate && token.length == 1 && reader.PeekReverse() == u'`') token.role = ScriptRole::TemplateEnd;
        token.isClosed = IsClosed(token);
        FindLines(token);
        return token;
    }
    ScriptToken end{.startOffset = reader.Offset(), .length = 0, .id = Id::DocumentEnd, .role = Id::DocumentEnd};
    end.isAfterNewLine = hasNewLine;
    return end;
}

void ScriptText::ReadRestOfExpression(ScriptToken& slash) {
    // Back to one character behind the slash, so that the `=` of a `/=` becomes part of the
    // expression.
    reader.SetOffset(slash.startOffset + 1);
    slash.id = slash.role = ReadRegularExpression(reader);
    slash.length = reader.Offset() - slash.startOffset;
    slash.isClosed = IsClosed(slash);
}

void ScriptText::FindLines(const ScriptToken& token) {
    // Tokens over several lines are rare.
    bool mayHaveLines = token.id == Id::CommentMultiLine || token.id == Id::LiteralTemplateText ||
                        token.id == Id::LineContinuation || token.id == Id::LiteralDoubleQuoteString ||
                        token.id == Id::LiteralSingleQuoteString;
    if (!mayHaveLines || token.length < 2) return;
    reader.SetOffset(token.startOffset);
    while (reader.ReadThrough(u'\n', token.EndOffset())) {
        lines.push_back(reader.Offset());
        hasNewLine |= token.IsComment();
    }
    reader.SetOffset(token.EndOffset());
}

bool ScriptText::IsClosed(const ScriptToken& token) {
    bool isComment = token.id == Id::CommentMultiLine;
    bool isText = Id::IsStringClassificationType(token.id) && token.id != Id::LiteralTemplateText;
    if (!isComment && !isText) return true;
    // Steps back over the flags: in `/a/gi` the end moves to behind the second slash.
    if (token.id == Id::LiteralRegularExpression) {
        while (IsIdentifierPartCharacter(reader.PeekReverse())) reader.ReadReverse();
    }
    int32_t end = reader.Offset();
    reader.SetOffset(token.startOffset);
    char16_t quote = reader.Peek();
    reader.SetOffset(end);
    bool isClosed = end > token.startOffset + (isComment ? 3 : 1) && reader.ReadReverse() == quote;
    if (isClosed && isComment) isClosed = reader.PeekReverse() == u'*';
    // Each backslash before the quote flips the answer: one escapes the quote, two leave it
    // closing.
    if (isClosed && isText) {
        while (reader.Offset() > token.startOffset + 1 && reader.ReadReverse() == u'\\') isClosed = !isClosed;
    }
    reader.SetOffset(token.EndOffset());
    return isClosed;
}

}  // namespace veltramond::languages::javascript
