/*
 * Runs a compiled grammar over a text and packs the outcome into parse data. A parse opens a token
 * reader, builds a state around it, lets the language prepare that state, runs the program and
 * then moves the results out. Reader and state are local to the call, and the parser itself holds
 * only the grammar.
 */
#include "veltramond/text/parsing/llparser/ll_parser.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/parser_interpreter.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/parse_request.h"

namespace veltramond::text::parsing {

LLParserBase::LLParserBase(base::Ref<text::parsing::Grammar> grammar)
    : ParserBase(grammar ? grammar->Key() : u"LLParser"), grammar(std::move(grammar)) {
    // The base class is initialized before this test can run, which is why the initializer above
    // has to cope with a null grammar. The parameter has been moved from by now, hence the member.
    if (!this->grammar) throw base::ArgumentNullException(u"grammar");
    this->grammar->Compile();
}

std::unique_ptr<TokenReaderBase> LLParserBase::OpenTokenReader(ParseRequest& request) {
    auto tokenReader = CreateTokenReader(request.TextBufferReader());
    if (!tokenReader) throw base::InvalidOperationException(SR::GetString(SRName::ExILLParserNoTokenReader));
    // The request is set before Initialize, which can thus already rely on it.
    tokenReader->request = &request;
    tokenReader->Initialize();
    return tokenReader;
}

std::shared_ptr<const void> LLParseData::TakeTree() {
    ast = nullptr;
    // The shared pointer hides the type but still destroys the arenas properly. The root is
    // cleared because the parse data no longer owns the nodes behind it.
    return std::make_shared<decltype(nodes)>(std::move(nodes));
}

base::Ref<IParseData> LLParserBase::Parse(ParseRequest& request) {
    auto tokenReader = OpenTokenReader(request);
    ParserState state(*this, *tokenReader, request.Snapshot());
    InitializeParserState(state, request);
    // Text that the grammar does not allow has a tree, too, and errors.
    ParserInterpreter(grammar->CompiledData().Code(), state).Run();
    return CreateParseData(request, state);
}

base::Ref<IParseData> LLParserBase::CreateParseData(ParseRequest&, ParserState& state) {
    auto parseData = base::Make<LLParseData>();
    InitializeParseData(*parseData, state);
    return parseData;
}

void LLParserBase::InitializeParseData(LLParseData& parseData, ParserState& state) const {
    // The root is read while the builder still has its arenas. Moving them hands over ownership
    // and leaves the nodes where they are.
    parseData.ast = state.AstNodeBuilder().RootNode();
    parseData.nodes = state.AstNodeBuilder().TakeArenas();
    parseData.errors = state.TakeParseErrors();
    parseData.snapshot = state.Snapshot();
    parseData.grammar = grammar;
}

}  // namespace veltramond::text::parsing
