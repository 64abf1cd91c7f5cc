#pragma once

#include "veltramond/text/parsing/llparser/parser_callbacks.h"

#include <cstdint>

/// What the rules of Python ask and do beyond matching tokens.
namespace veltramond::languages::python {

using text::parsing::ParserErrorResult;
using text::parsing::ParserState;

// What can come next, where one token does not tell

/// Everything in a block is taken for statements, readable or not.
bool IsInBlock(ParserState& state);
bool IsInList(ParserState& state);
/// The parameters of a lambda have no brackets, and those of a function may have none yet.
bool IsInParameters(ParserState& state);
/// `is not` is one operator.
bool IsNotNext(ParserState& state);
/// Behind the block of a `try`, when nothing follows that handles its errors.
bool NeedsHandler(ParserState& state);

// What to do where something is missing

/// Goes on to the next line.
ParserErrorResult SkipLine(ParserState& state);
/// Goes on to the next comma, or to the end of the list.
ParserErrorResult SkipItem(ParserState& state);
/// Goes on behind the colon that ends the head of a statement, if its line has one.
ParserErrorResult SkipThroughColon(ParserState& state);
/// Goes on to the parameters of a function, if its line has some.
ParserErrorResult SkipThroughOpenParenthesis(ParserState& state);
ParserErrorResult SkipThroughEndOf(ParserState& state, int32_t openingId);
template <int32_t openingId>
ParserErrorResult SkipThroughEnd(ParserState& state) {
    return SkipThroughEndOf(state, openingId);
}
/// A text with code in it has no closing quotes.
ParserErrorResult ReportOpenString(ParserState& state);

// What a rule does not see

/// Marks a block that belongs to no statement, unless the line before was a mistake already.
void ReportUnexpectedIndent(ParserState& state);
/// Looks at the `body` of a class: its functions get the object, or the class, as their first argument. Python allows
/// others, so this is a warning.
void ValidateMethods(ParserState& state);

}  // namespace veltramond::languages::python
