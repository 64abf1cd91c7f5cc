#pragma once

#include "veltramond/base/sr_base.h"

/// Every text of the parser framework, by key. `Ex` texts are messages of exceptions, `ParseError` texts are shown.
#define PARSING_STRINGS(STRING)                                                                               \
    STRING(ExDuplicateLabel, u"{0} uses the label \"{1}\" twice in {2}")                                      \
    STRING(ExEbnfAlternationMultipleTerminalReferences,                                                       \
           u"{0} has several alternatives that can start with {1}. The later one is {2}")                     \
    STRING(ExEbnfAlternationNoProductions, u"{0} has a choice without alternatives.")                         \
    STRING(ExEbnfConcatenationLabelNotSupported, u"A sequence cannot have a label. Label its parts.")         \
    STRING(ExEbnfConcatenationNoTerms, u"{0} has a sequence without terms.")                                  \
    STRING(ExEbnfProductionNoTreeConstructorList, u"{0} builds a list where one node is needed.")             \
    STRING(ExGrammarNodeAlreadyCompiled, u"{0} belongs to another grammar.")                                  \
    STRING(ExGrammarNodeCannotSetPropertyWhenCompiled, u"A grammar cannot be changed once a parser uses it.") \
    STRING(ExGrammarNodeMultipleUse, u"{0} stands in two places of the grammar.")                             \
    STRING(ExGrammarNoRootNonTerminal, u"The grammar has no root.")                                           \
    STRING(ExILLParserNoTokenReader, u"The parser has no token reader.")                                      \
    STRING(ExKeyedGrammarNodeNoPropertyValue, u"The {0} {1} has no {2}.")                                     \
    STRING(ExLabelNotFound, u"{0} refers to the label \"{1}\", which is not in {2}")                          \
    STRING(ExNonTerminalAllowsLeftRecursion, u"{0} can begin with itself:{1}")                                \
    STRING(ExOperationConstructionNoOperandField, u"No field is named for the operand of {0}.")               \
    STRING(ExParserDebuggerIsRunning, u"The debugger is in the middle of another parse.")                     \
    STRING(ExParserInvalidOpCode, u"The parser program holds the unknown instruction {0}.")                   \
    STRING(ExPropertyConstructionNodeInvalidNode, u"The field {0} cannot hold the node {1}.")                 \
    STRING(ParseErrorCompletedParsingBeforeEof, u"Unexpected text")                                           \
    STRING(ParseErrorNonTerminalExpected, u"{0} expected")                                                    \
    STRING(ParseErrorTerminalExpected, u"{0} expected")

namespace veltramond::text::parsing {

DECLARE_STRINGS(PARSING_STRINGS)

}  // namespace veltramond::text::parsing
