#pragma once

#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/parsing/llparser/token_reader.h"

namespace veltramond::text::parsing {

/// Reads the tokens of a language's lexer and of the languages inside its text. A language derives its reader from this one
/// and leaves out white space and comments in its GetNextToken.
class MergableTokenReader : public TokenReaderBase {
public:
    MergableTokenReader(ITextBufferReader& reader, base::Ref<IMergableLexer> rootLexer)
        : TokenReaderBase(reader), coordinator(reader, std::move(rootLexer)) {}

protected:
    text::Token GetNextToken() override { return coordinator.GetNextToken(); }
    void Push() override;
    void Pop() override;

private:
    MergableLexerCoordinator coordinator;
};

}  // namespace veltramond::text::parsing
