#pragma once

#include "veltramond/text/parsing/llparser/parser_callbacks.h"

#include <cstdint>

/// What the rules of JavaScript ask and do beyond matching tokens.
namespace veltramond::languages::javascript {

using text::parsing::ParserErrorResult;
using text::parsing::ParserState;

int32_t NextId(ParserState& state);

// What can come next, where one token does not tell

template <int32_t id>
bool IsNext(ParserState& state) {
    return NextId(state) == id;
}
bool IsFunctionNext(ParserState& state);
bool IsPostfixNext(ParserState& state);
bool IsInBlock(ParserState& state);
bool IsInSwitchSection(ParserState& state);
bool IsInList(ParserState& state);
bool IsOnSameLine(ParserState& state);
bool IsBehindParenthesis(text::parsing::ParserState& state);
bool IsStaticBlock(ParserState& state);
/// Right behind `export`, or `export default`.
bool IsExportedHere(ParserState& state);
bool IsNameList(ParserState& state);
/// A line, a brace or the text may end a statement as well as a semicolon does.
bool NeedsSemicolon(ParserState& state);

// What to do where something is missing

ParserErrorResult SkipStatement(ParserState& state);
/// Goes on to the next comma, or to the end of the list.
ParserErrorResult SkipItem(ParserState& state);
ParserErrorResult SkipThroughEndOf(ParserState& state, int32_t openingId);
template <int32_t openingId>
ParserErrorResult SkipThroughEnd(ParserState& state) {
    return SkipThroughEndOf(state, openingId);
}

// What a rule does not see: these look at the labels `exp` and `first`

void ValidateAssignment(ParserState& state);
void ValidateLoop(ParserState& state);

}  // namespace veltramond::languages::javascript
