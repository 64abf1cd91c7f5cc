#pragma once

#include "veltramond/languages/web/javascript/script_tokens.h"
#include "veltramond/text/parsing/llparser/token_reader.h"

#include <vector>

namespace veltramond::languages::javascript {

/// Gives the parser the tokens of a script by their roles, without comments. All of them are read at once, so that callbacks
/// know what lies ahead. What lies far behind is forgotten.
class JavaScriptTokenReader final : public text::parsing::TokenReaderBase {
public:
    explicit JavaScriptTokenReader(text::ITextBufferReader& reader) : TokenReaderBase(reader), script(ReadScript(reader)) {}

    const javascript::Script& Script() const { return script; }
    const ScriptTokenList& Tokens() const { return script.tokens; }
    /// The next token, with what is known of it.
    const ScriptToken& Next() const { return script.tokens[nextIndex]; }

    /// Goes on behind the bracket that closes the innermost one around the next token, if that was opened by a token with
    /// this id. Answers whether it was.
    bool SkipThroughEndOf(int32_t openingId);
    /// Goes on behind the next token, or behind the brackets that it opens.
    void SkipNext();
    /// Goes on to where a statement may begin.
    void SkipStatement();

private:
    text::Token GetNextToken() override;
    void Push() override;
    void Pop() override;

    javascript::Script script;
    /// Of the next token, and of the one to be read after it.
    size_t nextIndex = 0, index = 0;
    /// Of the token that was read last.
    int32_t line = 0;
    std::vector<std::pair<size_t, size_t>> savedIndices;
    /// Where SkipThroughEndOf has looked last: brackets that nobody closes all ask there.
    size_t hopelessIndex = SIZE_MAX;
    int32_t hopelessId = 0;
};

}  // namespace veltramond::languages::javascript
