#pragma once

#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/text/parsing/llparser/parser_callbacks.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

/// What the rules of C# ask and do beyond matching tokens.
namespace veltramond::languages::csharp {

using text::parsing::ParserErrorResult;
using text::parsing::ParserState;

inline CSharpTokenReader& ReaderOf(ParserState& state) {
    return static_cast<CSharpTokenReader&>(state.TokenReader());
}
inline int32_t NextId(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id();
}

// What can come next, where one token does not tell

/// Asks the tokens from the next one on.
template <auto question, auto... arguments>
bool IsAhead(ParserState& state) {
    const auto& reader = ReaderOf(state);
    return question(reader, reader.Place(), arguments...);
}
/// Whether these tokens come next.
template <int32_t... ids>
bool AreNext(ParserState& state) {
    const auto& reader = ReaderOf(state);
    int32_t place = reader.Place();
    return ((reader.IdAt(place++) == ids) && ...);
}

/// Whether a list in braces goes on.
bool IsInList(ParserState& state);
/// The same for parentheses and square brackets. Where nobody has closed them, the list ends with its line.
bool IsInBrackets(ParserState& state);
bool IsInBlock(ParserState& state);
bool IsInSwitchSection(ParserState& state);
bool IsInBody(ParserState& state);
bool IsInNamespace(ParserState& state);
/// Whether what stands before the next token may be assigned to. It looks at the first thing that the rule has matched.
bool IsAssignment(ParserState& state);

bool IsAtComma(ParserState& state);
/// `>>=`, `>>>=`
bool IsShiftAssignment(ParserState& state);

// What to do where something is missing

/// Where something else stands behind the head of a type.
void ReportMissingBody(ParserState& state);
/// In front of braces that belong to nothing.
void ReportMissingHead(ParserState& state);

/// Goes on to the next comma, or to the end of the list.
template <bool (*isInList)(ParserState& state)>
ParserErrorResult SkipItem(ParserState& state) {
    while (isInList(state) && !IsAtComma(state) && ReaderOf(state).SkipPart()) {
    }
    return ParserErrorResult::Continue;
}
/// Go on to where the next one may begin.
ParserErrorResult SkipStatement(ParserState& state);
ParserErrorResult SkipMember(ParserState& state);
/// The same for the names in an enumeration.
ParserErrorResult SkipConstant(ParserState& state);
ParserErrorResult SkipAccessor(ParserState& state);
ParserErrorResult SkipInFile(ParserState& state);
/// What stands behind attributes and modifiers is not skipped: the next member may begin there.
ParserErrorResult EndMember(ParserState& state);

/// Goes on behind the innermost brackets, if a token with this id has opened them.
template <int32_t openingId>
ParserErrorResult SkipThroughEnd(ParserState& state) {
    ReaderOf(state).SkipThroughEndOf(openingId);
    return ParserErrorResult::Continue;
}

}  // namespace veltramond::languages::csharp
