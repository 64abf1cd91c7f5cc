#pragma once

#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/text/parsing/llparser/parser_callbacks.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

/// What the rules of VB ask and do beyond matching tokens.
namespace veltramond::languages::vb {

using text::parsing::ParserErrorResult;
using text::parsing::ParserState;

inline VBTokenReader& ReaderOf(ParserState& state) {
    return static_cast<VBTokenReader&>(state.TokenReader());
}
inline int32_t NextId(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id();
}

// What can come next, where one token does not tell

/// Whether these tokens come next.
template <int32_t... ids>
bool AreNext(ParserState& state) {
    const auto& reader = ReaderOf(state);
    int32_t place = reader.Place();
    return ((reader.IdAt(place++) == ids) && ...);
}
/// Whether one of these tokens comes behind the next one.
template <int32_t... ids>
bool IsBefore(ParserState& state) {
    int32_t second = ReaderOf(state).IdAt(ReaderOf(state).Place() + 1);
    return ((second == ids) || ...);
}
/// Whether the next word begins a block with an end of its own.
inline bool OpensBlock(ParserState& state) {
    return ReaderOf(state).OpensBlock(ReaderOf(state).Place());
}

/// Whether a list in brackets goes on. Where nobody has closed them, it ends with its line.
bool IsInList(ParserState& state);
bool IsAtComma(ParserState& state);
/// Whether a statement follows, and not the end of the block or of one of its parts.
bool IsInBlock(ParserState& state);
bool IsInType(ParserState& state);
/// The same for the accessors of a property or an event.
bool IsInMember(ParserState& state);
bool IsInFile(ParserState& state);
/// `New Integer(5) {`
bool IsArrayCreation(ParserState& state);

// What to do where something is missing

/// Goes on to the next comma, or to the end of the list.
ParserErrorResult SkipItem(ParserState& state);
/// Go on to the end of the line, which is still there.
ParserErrorResult SkipStatement(ParserState& state);
ParserErrorResult SkipMember(ParserState& state);
ParserErrorResult SkipAccessor(ParserState& state);
/// Goes on behind the line.
ParserErrorResult SkipInFile(ParserState& state);
/// Goes on behind attributes that cannot be read.
ParserErrorResult SkipAttributes(ParserState& state);
/// Where a line should have ended: goes on behind its end.
ParserErrorResult EndLine(ParserState& state);

/// Goes on behind a closing bracket, if the line has one.
template <int32_t closingId>
ParserErrorResult SkipThrough(ParserState& state) {
    while (IsInList(state) && ReaderOf(state).SkipPart()) {
    }
    if (NextId(state) == closingId) ReaderOf(state).Advance();
    return ParserErrorResult::Continue;
}

}  // namespace veltramond::languages::vb
