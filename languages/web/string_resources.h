/*
 * Lists the strings by name and text in one macro. The declarations here and the definitions in
 * the source file expand the same list, so a new string is added in one place.
 */
#pragma once

#include "base/sr_base.h"

/// What errors call the parts of a text.
#define WEB_STRINGS(STRING)                                                        \
    STRING(JavaScriptExpressionErrorAlias, u"Value")                               \
    STRING(JavaScriptLiteralDoubleQuoteStringErrorAlias, u"Text in double quotes") \
    STRING(JavaScriptPropertyNameErrorAlias, u"Name in double quotes")             \
    STRING(JavaScriptPunctuationErrorAlias, u"\"{0}\"")                            \
    STRING(JsonParseErrorOpenText, u"The closing quote is missing")

namespace veltramond::languages {

DECLARE_STRINGS(WEB_STRINGS)

}  // namespace veltramond::languages
