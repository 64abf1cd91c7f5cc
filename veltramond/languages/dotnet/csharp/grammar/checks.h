#pragma once

#include "veltramond/text/parsing/llparser/parser_state.h"

/// What rules read that the language does not allow, and what is understood without being written. Each function looks at
/// what its rule has built last.
namespace veltramond::languages::csharp {

using text::parsing::ParserState;

// Expressions and statements

void CheckMembersOfAnonymousObject(ParserState& state);
void CheckQueryEnd(ParserState& state);
void CheckStatementExpression(ParserState& state);
void CheckLoopVariables(ParserState& state);
void CheckPointerType(ParserState& state);

// Declarations

/// A type or a member behind its `modifiers`.
void CheckDeclaration(ParserState& state);
void CheckConstraintOrder(ParserState& state);
void CheckAttributeTarget(ParserState& state);
void CheckAttributeArgumentOrder(ParserState& state);
void CheckContentOrder(ParserState& state);

void FinishTypeInNamespace(ParserState& state);
/// A member that stands in no type.
void FinishStrayMember(ParserState& state);

}  // namespace veltramond::languages::csharp
