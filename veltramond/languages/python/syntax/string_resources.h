/*
 * Lists the texts that users of the language see, each next to the name by which code asks for it.
 * PYTHON_STRINGS holds no declarations itself: it applies the macro that it is given to each pair,
 * so that names and texts are written down only once. `{0}` keeps a place for a value. Each line
 * but the last needs its backslash, and a `//` comment between the entries would swallow all that
 * follow it.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// What mistakes call the parts of a text, and what the lists and tips of the language say.
#define PYTHON_STRINGS(STRING)                                                           \
    STRING(ParseErrorMissingClosingQuote, u"The closing quote is missing")               \
    STRING(ParseErrorMissingMethodParameter, u"The first parameter is missing: \"{0}\"") \
    STRING(ParseErrorClosesNothing, u"This closes nothing")                              \
    STRING(ParseErrorUnexpectedIndent, u"The indentation fits nothing above this line")  \
    STRING(PythonExpressionErrorAlias, u"Value")                                         \
    STRING(PythonIdentifierErrorAlias, u"Name")                                          \
    STRING(PythonKeywordErrorAlias, u"\"{0}\"")                                          \
    STRING(PythonNewlineErrorAlias, u"End of the line")                                  \
    STRING(PythonPunctuationErrorAlias, u"\"{0}\"")                                      \
    STRING(PythonStatementErrorAlias, u"Statement")                                      \
    STRING(PythonTryStatementEndErrorAlias, u"\"except\" or \"finally\"")                \
    STRING(VessimarCompletionFilterButtonClassesToolTip, u"Classes")                     \
    STRING(VessimarCompletionFilterButtonFunctionsToolTip, u"Functions")                 \
    STRING(VessimarCompletionFilterButtonKeywordsToolTip, u"Keywords")                   \
    STRING(VessimarCompletionFilterButtonModulesToolTip, u"Modules")                     \
    STRING(VessimarCompletionFilterButtonPackagesToolTip, u"Packages")                   \
    STRING(VessimarCompletionFilterButtonVariablesToolTip, u"Variables")                 \
    STRING(VessimarCompletionFilterTabAllText, u"All")                                   \
    STRING(VessimarCompletionFilterTabPublicText, u"Public")                             \
    STRING(VessimarPopupContentConstantPrefix, u"constant")                              \
    STRING(VessimarPopupContentParameterPrefix, u"parameter")                            \
    STRING(VessimarPopupContentVariablePrefix, u"variable")

namespace veltramond::languages::python {

// Only the name of the list is passed, without parentheses, so the preprocessor does not expand it
// here. DECLARE_STRINGS can then apply it to a macro of its own choice.
DECLARE_STRINGS(PYTHON_STRINGS)

}  // namespace veltramond::languages::python
