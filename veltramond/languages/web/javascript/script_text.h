#pragma once

#include "veltramond/languages/web/javascript/script_tokens.h"

#include <utility>
#include <vector>

namespace veltramond::languages::javascript {

/// Reads the tokens of a text as they stand there, but for white space, and finds its lines on the way. What a token means
/// in its place is left to the caller.
class ScriptText {
public:
    explicit ScriptText(text::ITextBufferReader& reader) : reader(reader) {}

    /// At last, and from then on, the end of the document. Between back quotes, only code has tokens of its own.
    ScriptToken Read(bool isInTemplate);
    /// The slash that was read last begins a regular expression.
    void ReadRestOfExpression(ScriptToken& slash);
    std::vector<int32_t> TakeLines() { return std::move(lines); }

private:
    void FindLines(const ScriptToken& token);
    bool IsClosed(const ScriptToken& token);

    text::ITextBufferReader& reader;
    std::vector<int32_t> lines = {0};
    /// Since the last token that is no comment.
    bool hasNewLine = true;
};

}  // namespace veltramond::languages::javascript
