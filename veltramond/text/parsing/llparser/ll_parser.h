#pragma once

#include "veltramond/text/parsing/llparser/ll_parse_data.h"
#include "veltramond/text/parsing/llparser/parser_state.h"
#include "veltramond/text/parsing/parser.h"

#include <memory>

namespace veltramond::text::parsing {

/// Parses a language by its grammar. A language derives its parser from this and supplies the token reader. One parser may
/// run any number of parses at once: it keeps nothing of them.
class LLParserBase : public ParserBase {
    CLASS(LLParserBase, ParserBase)
public:
    text::parsing::Grammar& Grammar() const { return *grammar; }

    base::Ref<IParseData> Parse(ParseRequest& request) override;

protected:
    /// Compiles the grammar unless another parser has done so.
    explicit LLParserBase(base::Ref<text::parsing::Grammar> grammar);

    virtual std::unique_ptr<TokenReaderBase> CreateTokenReader(ITextBufferReader& reader) = 0;
    /// Prepares the parse, before the first rule is tried.
    virtual void InitializeParserState(ParserState&, ParseRequest&) {}
    /// A language with parse data of its own makes them here and hands them to InitializeParseData.
    virtual base::Ref<IParseData> CreateParseData(ParseRequest& request, ParserState& state);
    /// Moves the tree and the errors into the parse data.
    virtual void InitializeParseData(LLParseData& parseData, ParserState& state) const;

private:
    friend class Debugger;

    std::unique_ptr<TokenReaderBase> OpenTokenReader(ParseRequest& request);

    base::Ref<text::parsing::Grammar> grammar;
};

}  // namespace veltramond::text::parsing
