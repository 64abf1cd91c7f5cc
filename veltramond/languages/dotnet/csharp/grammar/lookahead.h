#pragma once

#include <cstdint>

/// What the tokens from a place on are, where one token does not tell. Each question costs a few steps: brackets are one,
/// and whatever takes longer than any type or name is none.
namespace veltramond::languages::csharp {

class CSharpTokenReader;

/// Whether a question mark behind the type belongs to it, or may as well begin a choice: `x is T ? a : b`.
enum class TypeContext { Declaration, Expression };

int32_t BehindAttributes(const CSharpTokenReader& reader, int32_t place);
/// The place behind a type, or -1 if there is none.
int32_t BehindType(const CSharpTokenReader& reader, int32_t place, TypeContext context = TypeContext::Declaration);
/// Whether a question mark belongs to the type before it.
bool IsNullableMark(const CSharpTokenReader& reader, int32_t place);
/// `[]`, `[,]`, or an unfinished one in front of a name.
bool IsRank(const CSharpTokenReader& reader, int32_t place);
/// The name "_".
bool IsDiscard(const CSharpTokenReader& reader, int32_t place);
/// A type with a name behind it.
bool IsVariable(const CSharpTokenReader& reader, int32_t place);
/// The same among the parts of a tuple, where values stand as well: `(a ? b : c, d)`, `(a * b, c)`.
bool IsVariableInTuple(const CSharpTokenReader& reader, int32_t place);

// Expressions

/// `?.` and `?[`
bool IsConditionalAccess(const CSharpTokenReader& reader, int32_t place);
/// A name with type arguments, and no comparison.
bool IsGenericName(const CSharpTokenReader& reader, int32_t place);
bool IsLambda(const CSharpTokenReader& reader, int32_t place);
bool IsCast(const CSharpTokenReader& reader, int32_t place);
bool IsTuple(const CSharpTokenReader& reader, int32_t place);
/// Behind `is`: a type alone, and no other pattern.
bool IsTypeTest(const CSharpTokenReader& reader, int32_t place);

enum class PatternKind { Constant, Declaration, Type, Compound, List, Discard };
PatternKind PatternAt(const CSharpTokenReader& reader, int32_t place);

// Statements and declarations

enum class StatementKind { Other, Variables, Function };
StatementKind StatementAt(const CSharpTokenReader& reader, int32_t place);

/// `using` in front of a directive, or of a variable or a block that ends with its resource.
bool IsUsingDirective(const CSharpTokenReader& reader, int32_t place);
/// `[assembly: …]`
bool IsGlobalAttribute(const CSharpTokenReader& reader, int32_t place);
/// `clas` in front of a body with members.
bool IsUnfinishedTypeWord(const CSharpTokenReader& reader, int32_t place);
/// Words that belong to no head of a type, with the type's body behind them.
bool IsStrayInHead(const CSharpTokenReader& reader, int32_t place);
/// Behind attributes and modifiers.
bool IsTypeDeclaration(const CSharpTokenReader& reader, int32_t place);

/// A brace with members behind it, such as that of a class whose head is unfinished.
bool IsMemberBody(const CSharpTokenReader& reader, int32_t place);
/// The same with types.
bool IsNamespaceBody(const CSharpTokenReader& reader, int32_t place);

enum class MemberKind { None, Field, Method, Property, Indexer, Operator };
/// A member from its name on. That may begin with the name of an interface.
MemberKind MemberAt(const CSharpTokenReader& reader, int32_t place);
/// `int Read(`: nothing that is unfinished before it goes on there.
bool IsMethodHead(const CSharpTokenReader& reader, int32_t place);
/// The same, or `int Count {`.
bool IsMemberHead(const CSharpTokenReader& reader, int32_t place);
/// Whether an interface's name, or more of it, comes before the name of the member.
bool IsInterfaceOfMember(const CSharpTokenReader& reader, int32_t place);

}  // namespace veltramond::languages::csharp
