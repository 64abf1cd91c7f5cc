/*
 * Holds the texts that users read in errors and popups for JavaScript, JSON and XML. They form one
 * macro list in which each entry pairs a name with its wording, and the list is handed to a
 * declaring macro at the end. Other code asks for a text by name, as the JSON parser does with
 * SR::GetString and a value of SRName, and may pass arguments for placeholders such as {0}.
 * Several entries are not whole messages but names for what was expected, which the parser puts
 * into a message of its own.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// What errors call the parts of a text.
#define WEB_STRINGS(STRING)                                                                           \
    STRING(JavaScriptExpressionErrorAlias, u"Value")                                                  \
    STRING(JavaScriptIdentifierErrorAlias, u"Name")                                                   \
    STRING(JavaScriptStatementErrorAlias, u"Statement")                                               \
    STRING(JavaScriptParseErrorInvalidAssignmentExpressionTarget, u"Nothing can be assigned to this") \
    STRING(JavaScriptParseErrorInvalidForInElementExpression, u"A loop needs one variable here")      \
    STRING(JavaScriptParseErrorClosesNothing, u"This closes nothing")                                 \
    STRING(JavaScriptParseErrorOpenText, u"The end is missing")                                       \
    STRING(JavaScriptStringErrorAlias, u"Text in quotes")                                             \
    STRING(JavaScriptForStatementCoreErrorAlias, u"\";\", \"in\" or \"of\"")                          \
    STRING(JavaScriptKeywordErrorAlias, u"\"{0}\"")                                                   \
    STRING(JavaScriptLiteralDoubleQuoteStringErrorAlias, u"Name in double quotes")                    \
    STRING(JavaScriptOperatorErrorAlias, u"\"{0}\"")                                                  \
    STRING(JavaScriptPropertyNameErrorAlias, u"Name")                                                 \
    STRING(JavaScriptPunctuationErrorAlias, u"\"{0}\"")                                               \
    STRING(JsonParseErrorOpenText, u"The closing quote is missing")                                   \
    STRING(JsonParseErrorWrongEscape, u"A backslash means nothing here")                              \
    STRING(XmlParseErrorAttributeTwice, u"This element has such an attribute already")                \
    STRING(XmlParseErrorExpectingEndTag, u"</{0}> expected")                                          \
    STRING(XmlParseErrorMisplacedDocType, u"The document type belongs in front of the first element") \
    STRING(XmlParseErrorMultipleRootElements, u"There is a root element already")                     \
    STRING(XmlParseErrorNoRootElement, u"The root element is missing")                                \
    STRING(XmlParseErrorNotExpectingEndTag, u"</{0}> closes nothing")                                 \
    STRING(XmlParseErrorOpenEntity, u"An entity ends with \";\". Write &amp; for the sign alone.")    \
    STRING(XmlParseErrorTagNotClosed, u"The end tag is missing")                                      \
    STRING(XmlParseErrorTextOutsideRoot, u"Text belongs into the root element")                       \
    STRING(XmlParseErrorDocTypeTooLarge, u"The document type is too large to check the document")     \
    STRING(XmlSchemaErrorTooLarge, u"The schema is nested or repeated too much to be read")           \
    STRING(XmlTerminalStartTagAttributeNameErrorAlias, u"Name of an attribute")                       \
    STRING(XmlTerminalStartTagAttributeValueEndDelimiterErrorAlias, u"Closing quote")                 \
    STRING(XmlTerminalStartTagAttributeValueStartDelimiterErrorAlias, u"Value in quotes")             \
    STRING(XmlTerminalStartTagNameErrorAlias, u"Name of an element")                                  \
    STRING(VessimarPopupContentAncestorElementHierarchy, u"Inside")                                   \
    STRING(VessimarPopupContentAttribute, u"Attribute")                                               \
    STRING(VessimarPopupContentCDataSection, u"Text as it is, without tags and entities")             \
    STRING(VessimarPopupContentComment, u"Comment")                                                   \
    STRING(VessimarPopupContentElement, u"Element")                                                   \
    STRING(VessimarPopupContentFacet, u"Value")                                                       \
    STRING(VessimarPopupContentNamespace, u"Namespace")                                               \
    STRING(VessimarPopupContentParentElement, u"Of element")

namespace veltramond::languages::web {

// Makes SR and SRName in this namespace from the list above, so a new text needs one more entry
// there and nothing here. Each line of the list but the last must end with a backslash, or the
// macro stops short; a // comment inside would swallow the entries behind it. A placeholder is
// filled by the caller: JavaScriptPunctuationErrorAlias given a colon yields ":" with its quotes,
// which becomes part of an error like ":" expected. The parser tests compare whole messages, so a
// new wording, say for JavaScriptParseErrorClosesNothing, has to be changed there as well.
DECLARE_STRINGS(WEB_STRINGS)

}  // namespace veltramond::languages::web
