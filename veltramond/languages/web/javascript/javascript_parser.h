#pragma once

#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/languages/web/javascript/javascript_grammar.h"
#include "veltramond/languages/web/javascript/symbol_table.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"

namespace veltramond::languages::javascript {

/// A parsed script: its tree, its errors, what can be folded, and the names in it.
class JavaScriptParseData final : public OutlinedParseData {
    CLASS(JavaScriptParseData, OutlinedParseData)
public:
    const std::vector<JavaScriptSymbol>& Symbols() const { return symbols; }

private:
    friend class JavaScriptParser;
    std::vector<JavaScriptSymbol> symbols;
    /// Until the parse ends: texts, comments and the like without an end.
    std::vector<text::TextRange> openTexts;
};

/// Makes the syntax tree of a script, and finds its errors. It reads on behind each of them.
class JavaScriptParser final : public text::parsing::LLParserBase {
    CLASS(JavaScriptParser, text::parsing::LLParserBase)
public:
    JavaScriptParser() : LLParserBase(MakeJavaScriptGrammar()) {}
    explicit JavaScriptParser(base::Ref<text::parsing::Grammar> grammar) : LLParserBase(std::move(grammar)) {}

private:
    std::unique_ptr<text::parsing::TokenReaderBase> CreateTokenReader(text::ITextBufferReader& reader) override;
    void InitializeParserState(text::parsing::ParserState& state, text::parsing::ParseRequest& request) override;
    base::Ref<text::parsing::IParseData> CreateParseData(text::parsing::ParseRequest& request,
                                                         text::parsing::ParserState& state) override;
};

}  // namespace veltramond::languages::javascript
