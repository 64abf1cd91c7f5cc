#pragma once

#include "veltramond/text/parsing/llparser/parser_state.h"

/// What rules read that the language does not allow, and what is understood without being written. Each function looks at
/// what its rule has built last.
namespace veltramond::languages::vb {

using text::parsing::ParserState;

/// A type or a member behind its `modifiers`.
void CheckDeclaration(ParserState& state);
void CheckAttributeArgumentOrder(ParserState& state);
void CheckContentOrder(ParserState& state);
/// The name of an option, before its value.
void CheckOption(ParserState& state);
void CheckCharSet(ParserState& state);
void CheckInterfaceMember(ParserState& state);

void FinishTypeInNamespace(ParserState& state);
/// A member that stands in no type.
void FinishStrayMember(ParserState& state);

}  // namespace veltramond::languages::vb
