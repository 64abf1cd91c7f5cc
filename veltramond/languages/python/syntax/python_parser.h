#pragma once

#include "veltramond/languages/python/syntax/python_grammar.h"
#include "veltramond/languages/python/syntax/python_lexer.h"
#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"

#include <string_view>

namespace veltramond::languages::python {

/// Parsed Python: a CompilationUnit or, of a piece of text, an expression; its errors; and what can be folded.
class PythonParseData final : public OutlinedParseData {
    CLASS(PythonParseData, OutlinedParseData)
};

/// Makes the syntax tree of a text, and finds its errors. It reads on behind each of them: whatever somebody types, the
/// declarations below stay where they are.
class PythonParser final : public text::parsing::LLParserBase {
    CLASS(PythonParser, text::parsing::LLParserBase)
public:
    explicit PythonParser(PythonVersion version = PythonVersion::Version3,
                          PythonGrammarRootNonTerminal root = PythonGrammarRootNonTerminal::CompilationUnit);

    PythonVersion Version() const { return lexer->Version(); }

    /// For texts without a document. The offsets in the tree are those in the text.
    static base::Ref<PythonParseData> Parse(
        PythonVersion version, std::u16string_view text,
        PythonGrammarRootNonTerminal root = PythonGrammarRootNonTerminal::CompilationUnit);
    using LLParserBase::Parse;

private:
    std::unique_ptr<text::parsing::TokenReaderBase> CreateTokenReader(text::ITextBufferReader& reader) override;
    void InitializeParserState(text::parsing::ParserState& state, text::parsing::ParseRequest& request) override;
    base::Ref<text::parsing::IParseData> CreateParseData(text::parsing::ParseRequest& request,
                                                         text::parsing::ParserState& state) override;

    PythonGrammarRootNonTerminal root;
    base::Ref<PythonLexer> lexer;
};

}  // namespace veltramond::languages::python
