/*
 * Keeps the texts for C# errors in one list, in which each entry pairs a name with a UTF-16 text.
 * Names that end in ErrorAlias stand for parts of the language, such as a type or a statement;
 * those that begin with CSharpParseError are whole messages. The list is a macro that takes
 * another macro and applies it to each entry, so names and texts are written down once, whatever
 * is made of them. Some texts have the placeholder `{0}`, and whoever shows them has to supply a
 * value for it.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// What errors call the parts of C#, and what they say.
#define CSHARP_STRINGS(STRING)                                                                                  \
    STRING(CSharpTokenErrorAlias, u"\"{0}\"")                                                                   \
    STRING(CSharpIdentifierErrorAlias, u"Name")                                                                 \
    STRING(CSharpExpressionErrorAlias, u"Value")                                                                \
    STRING(CSharpTypeErrorAlias, u"Type")                                                                       \
    STRING(CSharpStatementErrorAlias, u"Statement")                                                             \
    STRING(CSharpPatternErrorAlias, u"Pattern")                                                                 \
    STRING(CSharpCompilationUnitContentErrorAlias, u"Type or namespace")                                        \
    STRING(CSharpClassMemberDeclarationCoreErrorAlias, u"Member")                                               \
    STRING(CSharpAccessorErrorAlias, u"Accessor")                                                               \
    STRING(CSharpMemberBodyErrorAlias, u"Body or \";\"")                                                        \
    STRING(CSharpQueryBodyErrorAlias, u"\"select\" or \"group\"")                                               \
    STRING(CSharpParseErrorClosesNothing, u"This closes nothing")                                               \
    STRING(CSharpParseErrorOpenText, u"The closing quote is missing")                                           \
    STRING(CSharpParseErrorAccessorAlreadyDefined, u"There is such an accessor already")                        \
    STRING(CSharpParseErrorAccessorRequired, u"An accessor is missing")                                         \
    STRING(CSharpParseErrorAttributeArgumentOrder, u"Arguments without a name come first")                      \
    STRING(CSharpParseErrorAttributeTarget, u"\"{0}\" is no target here")                                       \
    STRING(CSharpParseErrorConstructorConstraintOrder, u"\"new()\" comes last")                                 \
    STRING(CSharpParseErrorConstructorNameInvalid, u"A method needs a type, and a constructor the type's name") \
    STRING(CSharpParseErrorEventAccessorsRequired, u"An event needs \"add\" and \"remove\"")                    \
    STRING(CSharpParseErrorExtensionParameterModifierOrder, u"Only the first parameter can have \"this\"")      \
    STRING(CSharpParseErrorExternAliasDirectiveOrder, u"External aliases come first")                           \
    STRING(CSharpParseErrorFieldVoidTypeInvalid, u"A field needs a type")                                       \
    STRING(CSharpParseErrorGlobalAttributeOrder, u"Attributes of an assembly come before all types")            \
    STRING(CSharpParseErrorLoopVariableWithoutType, u"The variable of a loop needs a type")                     \
    STRING(CSharpParseErrorMemberDeclaratorInvalid, u"This member needs a name")                                \
    STRING(CSharpParseErrorMemberWithoutType, u"This belongs in a type")                                        \
    STRING(CSharpParseErrorModifierInvalid, u"\"{0}\" is not possible here")                                    \
    STRING(CSharpParseErrorOperatorVoidTypeInvalid, u"An operator needs a type")                                \
    STRING(CSharpParseErrorParameterArrayOrder, u"\"params\" is possible for the last parameter only")          \
    STRING(CSharpParseErrorPointerTypeExpected, u"Pointer expected")                                            \
    STRING(CSharpParseErrorPropertyVoidTypeInvalid, u"A property needs a type")                                 \
    STRING(CSharpParseErrorStatementExpressionInvalid, u"This does nothing: call, assign, await or create")     \
    STRING(CSharpParseErrorUnaryOperatorDeclarationParameterCount, u"This operator has one parameter")          \
    STRING(CSharpParseErrorUsingDirectiveOrder, u"\"using\" comes before all types")

namespace veltramond::languages::csharp {

// Expands the list within this namespace, so what comes out of it belongs to C# alone. A new text
// needs only a new entry above, with a name that no other entry has. Each line of the list except
// the last must end in a backslash, or the macro stops there and the rest is read as code. A
// comment with two slashes cannot stand between entries: lines are joined before comments are
// removed, so it would swallow all entries after it. Quotes within a text need a backslash of
// their own.
DECLARE_STRINGS(CSHARP_STRINGS)

}  // namespace veltramond::languages::csharp
