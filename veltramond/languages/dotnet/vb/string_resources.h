/*
 * Keeps the wording of the VB parser's messages in one list of pairs, a name and its text, written
 * as an X-macro: VB_STRINGS applies whatever macro it is given to each pair. Texts whose names end
 * in `ErrorAlias` name something that can be missing, and the tests show them in front of
 * "expected", as in `Member expected`. The others are messages in themselves. Numbers in braces
 * are places for arguments. A change of wording here needs one in vb_parser_test.cpp too, which
 * compares messages letter by letter.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// What errors call the parts of VB, and what they say.
#define VB_STRINGS(STRING)                                                                          \
    STRING(VBTokenErrorAlias, u"\"{0}\"")                                                           \
    STRING(VBIdentifierErrorAlias, u"Name")                                                         \
    STRING(VBLineTerminatorErrorAlias, u"End of the line")                                          \
    STRING(VBExpressionErrorAlias, u"Value")                                                        \
    STRING(VBTypeNameErrorAlias, u"Type")                                                           \
    STRING(VBStatementErrorAlias, u"Statement")                                                     \
    STRING(VBLiteralStringErrorAlias, u"Text in quotes")                                            \
    STRING(VBCompilationUnitContentErrorAlias, u"Type or namespace")                                \
    STRING(VBClassMemberDeclarationErrorAlias, u"Member")                                           \
    STRING(VBAccessorErrorAlias, u"Accessor")                                                       \
    STRING(VBContinueKindErrorAlias, u"\"Do\", \"For\" or \"While\"")                               \
    STRING(VBExitKindErrorAlias, u"What to leave")                                                  \
    STRING(VBErrorClauseErrorAlias, u"\"GoTo\" or \"Resume Next\"")                                 \
    STRING(VBOverloadableOperatorErrorAlias, u"Operator")                                           \
    STRING(VBInterfaceMemberSpecifierErrorAlias, u"Member of an interface")                         \
    STRING(VBParseErrorClosesNothing, u"This closes nothing")                                       \
    STRING(VBParseErrorOpenText, u"The closing quote is missing")                                   \
    STRING(VBParseErrorOpenXml, u"The end of the XML is missing")                                   \
    STRING(VBParseErrorAttributeArgumentOrder, u"Arguments without a name come first")              \
    STRING(VBParseErrorCharSetInvalid, u"\"Ansi\", \"Auto\" or \"Unicode\" expected")               \
    STRING(VBParseErrorGlobalAttributeOrder, u"Attributes of an assembly come before all types")    \
    STRING(VBParseErrorImportsStatementOrder, u"\"Imports\" comes before all types and attributes") \
    STRING(VBParseErrorMemberWithoutType, u"This belongs in a type")                                \
    STRING(VBParseErrorModifierInvalid, u"\"{0}\" is not possible here")                            \
    STRING(VBParseErrorOptionNameInvalid, u"There is no such option")                               \
    STRING(VBParseErrorOptionStatementOrder, u"\"Option\" comes first")                             \
    STRING(VBParseErrorOptionValueInvalid, u"\"Option {0}\" is \"{1}\" or \"{2}\"")

namespace veltramond::languages::vb {

// Hands over the list by its name and inside the namespace, so that what DECLARE_STRINGS makes of
// it belongs to VB. The list itself is a macro and knows no namespace: its name is visible to
// whatever includes this header.
DECLARE_STRINGS(VB_STRINGS)

}  // namespace veltramond::languages::vb
