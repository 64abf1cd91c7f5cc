/*
 * Answers the questions that the Python grammar asks during parsing, and recovers when a rule
 * fails. The predicates look at coming tokens without consuming them. The skip functions move the
 * reader to a place where the calling rule can go on, and their result is Continue, or Ignore
 * where a message of their own has been reported. The last two functions add messages about code
 * that fits the rules but is still doubtful or misplaced.
 */
#include "veltramond/languages/python/syntax/grammar_callbacks.h"

#include "veltramond/languages/python/syntax/python_token_reader.h"
#include "veltramond/languages/python/syntax/string_resources.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

namespace veltramond::languages::python {

using namespace text::parsing;
using Id = PythonTokenId;
using Texts = python::SR;
using Name = python::SRName;

namespace {

// The cast is unchecked: each parser state that reaches these callbacks must have been created
// with a PythonTokenReader, or the behaviour is undefined.
PythonTokenReader& ReaderOf(ParserState& state) {
    return static_cast<PythonTokenReader&>(state.TokenReader());
}

int32_t NextId(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id();
}

/// One that closes nothing has no id any more.
bool IsStrayBracket(ParserState& state) {
    // Other unreadable text can have the id Invalid as well, so the text of the token has to
    // decide. The id is tested first, which spares fetching the text for ordinary tokens.
    if (NextId(state) != Id::Invalid) return false;
    const auto& reader = state.TokenReader();
    auto text = reader.GetTokenText(reader.LookAheadToken());
    return text == u")" || text == u"]" || text == u"}";
}

}  // namespace

// What can come next, where one token does not tell

bool IsInBlock(ParserState& state) {
    // DocumentEnd is tested beside Dedent so that a block also ends where the text does.
    return NextId(state) != Id::Dedent && NextId(state) != Id::DocumentEnd;
}

bool IsInList(ParserState& state) {
    // A closing bracket of whichever kind ends the list, even one that does not match: in `(a, b]`
    // the answer turns false at `]`. The end of the line or document ends a list without a closing
    // bracket, and also bounds the loop in SkipItem.
    switch (NextId(state)) {
        case Id::CloseParenthesis:
        case Id::CloseSquareBrace:
        case Id::CloseCurlyBrace:
        case Id::FormattedCodeEnd:
        case Id::LineTerminator:
        case Id::DocumentEnd:
            return false;
    }
    return true;
}

bool IsInParameters(ParserState& state) {
    return IsInList(state) && NextId(state) != Id::Colon && NextId(state) != Id::RightArrow;
}

bool IsNotNext(ParserState& state) {
    // The longer look ahead happens only behind an `is`: `a is b` gives false, `a is not b` gives
    // true.
    return NextId(state) == Id::KeywordIs && state.TokenReader().AreNext({Id::KeywordIs, Id::KeywordNot});
}

bool NeedsHandler(ParserState& state) {
    // Everything but `except` and `finally` gives true, so an `else` directly behind the block, or
    // the end of the document, counts as a lacking handler too.
    return NextId(state) != Id::KeywordExcept && NextId(state) != Id::KeywordFinally;
}

// What to do where something is missing

ParserErrorResult SkipLine(ParserState& state) {
    // Has to be asked before the line is skipped, because afterwards the bracket is no longer the
    // look-ahead token. It also picks the result: Ignore when the bracket got its own message,
    // Continue otherwise.
    bool isBracket = IsStrayBracket(state);
    if (isBracket)
        state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::ParseErrorClosesNothing),
                          state.TokenReader().LookAheadToken());
    ReaderOf(state).SkipLine();
    return isBracket ? ParserErrorResult::Ignore : ParserErrorResult::Continue;
}

ParserErrorResult SkipItem(ParserState& state) {
    // The comma itself is left unread, so the list can take it as its separator. A false from
    // SkipPart ends the loop as well, which keeps it from running on without progress.
    while (IsInList(state) && NextId(state) != Id::Comma && ReaderOf(state).SkipPart()) {
    }
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipThroughColon(ParserState& state) {
    auto& reader = ReaderOf(state);
    // Searches by place first and leaves the reader where it is. If the line ends before a colon
    // turns up, nothing is consumed and the following lines stay intact.
    int32_t place = reader.Place();
    while (reader.IdAt(place) != Id::Colon && reader.IdAt(place) != Id::LineTerminator &&
           reader.IdAt(place) != Id::DocumentEnd)
        place = reader.Behind(place);
    if (reader.IdAt(place) == Id::Colon && reader.SkipTo({Id::Colon})) reader.Advance();
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipThroughOpenParenthesis(ParserState& state) {
    auto& reader = ReaderOf(state);
    // The colon and the line end are stops so that a parenthesis further on is not mistaken for
    // the start of the parameters. In `def 1(a):` the reader ends up behind `(`; in `def 1:` it
    // stays before the colon, which the rule can still read.
    if (reader.SkipTo({Id::OpenParenthesis, Id::Colon, Id::LineTerminator}) && NextId(state) == Id::OpenParenthesis)
        reader.Advance();
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipThroughEndOf(ParserState& state, int32_t openingId) {
    ReaderOf(state).SkipThroughEndOf(openingId);
    return ParserErrorResult::Continue;
}

ParserErrorResult ReportOpenString(ParserState& state) {
    state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::ParseErrorMissingClosingQuote));
    return ParserErrorResult::Ignore;
}

// What a rule does not see

void ReportUnexpectedIndent(ParserState& state) {
    auto& reader = ReaderOf(state);
    // The message goes to the token one place beyond the reader's current place.
    if (!reader.IsBehindSkippedLine())
        state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::ParseErrorUnexpectedIndent),
                          reader.TokenAt(reader.Place() + 1));
}

void ValidateMethods(ParserState& state) {
    // Relies on the class rule labelling its block `body`; without that label, or with something
    // other than a block there, nothing is checked. Only direct statements of the block are
    // visited, so a function nested in an `if` is passed over.
    auto* match = state.AstNodeBuilder().Matches().FindLast(u"body");
    if (!match || match->Node().Id() != PythonAstNodeId::BlockStatement) return;
    const auto& reader = state.TokenReader();
    for (const auto* statement : static_cast<BlockStatement&>(match->Node()).childStatements) {
        if (statement->Id() != PythonAstNodeId::FunctionDeclaration) continue;
        const auto& function = static_cast<const FunctionDeclaration&>(*statement);
        // The name is needed below to place the warning. One parameter is enough, whatever it is
        // called: `def f(x)` passes.
        if (!function.name || !function.parameters.empty() || function.IsStaticMethod()) continue;
        std::u16string_view parameter = function.IsClassMethod() ? u"cls" : u"self";
        auto start = reader.OffsetToPosition(*function.name->EndOffset());
        // Marks the one character behind the name. For `def run():` indented by four spaces, the
        // name covers characters 8 to 10, so the range is 11 to 12, the opening parenthesis.
        state.ReportError(ParseError(ParseErrorLevel::Warning,
                                     Texts::GetString(Name::ParseErrorMissingMethodParameter, {parameter}),
                                     {start, {start.line, start.character + 1}}));
    }
}

}  // namespace veltramond::languages::python
