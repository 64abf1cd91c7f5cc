/*
 * Keeps the texts of the edit box library in one macro list of names and UTF-16 literals, which
 * DECLARE_STRINGS turns into declarations. The registration code then files SR::Table() under the
 * name of the library. Numbered places such as {0} are filled in when a text is used, so a new
 * wording must keep the numbers that its callers supply. A brace that is to be shown is doubled:
 * "{{" in a literal stands for one "{".
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// The texts of the edit boxes. Those that begin with "Ex" tell what is wrong with the pattern of a mask.
#define EDIT_BOX_STRINGS(STRING)                                                                                  \
    STRING(ExIntervalsDoNotIntersect, u"The ranges of characters do not overlap.")                                \
    STRING(ExInvalidEncodedCharacter, u"\"{0}\" stands for no character.")                                        \
    STRING(ExInvalidRegexNodeType, u"The pattern has a part of an unknown kind: {0}.")                            \
    STRING(ExInvalidRegexOpCode, u"The pattern has an unknown instruction: {0}.")                                 \
    STRING(ExInvalidUnicodeCategoryName, u"There is no category of characters named \"{0}\".")                    \
    STRING(ExRegexParserEmptyQuotedString, u"Nothing stands between the quotation marks.")                        \
    STRING(ExRegexParserInvalidRangeCharacter, u"A range must begin and end with single characters.")             \
    STRING(ExRegexParserInvalidSubstitutionGroupNumber, u"There is no group with the number {0}.")                \
    STRING(ExRegexParserNoLeftExpressionForBarOperand, u"Something must stand before \"|\".")                     \
    STRING(ExRegexParserNoRangeMinimum, u"A count in braces must begin with a number.")                           \
    STRING(ExRegexParserNoRegularExpression, u"There is no pattern.")                                             \
    STRING(ExRegexParserOpenCurlyBraceExpected, u"A brace \"{{\" must follow here.")                              \
    STRING(ExRegexParserUnexpectedCharClassEnd, u"The set of characters has no end: a bracket \"]\" is missing.") \
    STRING(ExRegexParserUnexpectedGroupingConstructEnd, u"The group has no end: a parenthesis is missing.")       \
    STRING(ExRegexParserUnexpectedLookBehindConstructEnd, u"Looking back has no end: a parenthesis is missing.")  \
    STRING(ExRegexParserUnexpectedQuotedStringEnd, u"The quoted text has no end: a quotation mark is missing.")   \
    STRING(ExRegexParserUnknownGroupingConstruct, u"There is no such kind of group: \"(?{0}\".")                  \
    STRING(UIBrushPickerAddGradientStopButtonToolTip, u"Add a stop")                                              \
    STRING(UIBrushPickerRemoveGradientStopButtonToolTip, u"Remove the stop")                                      \
    STRING(UIBrushPickerReverseGradientStopsButtonToolTip, u"Reverse the stops")                                  \
    STRING(UICalculatorButtonAddText, u"+")                                                                       \
    STRING(UICalculatorButtonAddToMemoryText, u"M+")                                                              \
    STRING(UICalculatorButtonBackspaceText, u"\u232B")                                                            \
    STRING(UICalculatorButtonCalculateText, u"=")                                                                 \
    STRING(UICalculatorButtonClearText, u"C")                                                                     \
    STRING(UICalculatorButtonClearEntryText, u"CE")                                                               \
    STRING(UICalculatorButtonClearMemoryText, u"MC")                                                              \
    STRING(UICalculatorButtonDecimalSeparatorText, u".")                                                          \
    STRING(UICalculatorButtonDivideText, u"\u00F7")                                                               \
    STRING(UICalculatorButtonDigit0Text, u"0")                                                                    \
    STRING(UICalculatorButtonDigit1Text, u"1")                                                                    \
    STRING(UICalculatorButtonDigit2Text, u"2")                                                                    \
    STRING(UICalculatorButtonDigit3Text, u"3")                                                                    \
    STRING(UICalculatorButtonDigit4Text, u"4")                                                                    \
    STRING(UICalculatorButtonDigit5Text, u"5")                                                                    \
    STRING(UICalculatorButtonDigit6Text, u"6")                                                                    \
    STRING(UICalculatorButtonDigit7Text, u"7")                                                                    \
    STRING(UICalculatorButtonDigit8Text, u"8")                                                                    \
    STRING(UICalculatorButtonDigit9Text, u"9")                                                                    \
    STRING(UICalculatorButtonMultiplyText, u"\u00D7")                                                             \
    STRING(UICalculatorButtonPercentText, u"%")                                                                   \
    STRING(UICalculatorButtonRecallMemoryText, u"MR")                                                             \
    STRING(UICalculatorButtonReciprocalText, u"1/x")                                                              \
    STRING(UICalculatorButtonSetMemoryText, u"MS")                                                                \
    STRING(UICalculatorButtonSquareRootText, u"\u221A")                                                           \
    STRING(UICalculatorButtonSubtractText, u"\u2212")                                                             \
    STRING(UICalculatorButtonSubtractFromMemoryText, u"M\u2212")                                                  \
    STRING(UICalculatorButtonToggleSignText, u"\u00B1")                                                           \
    STRING(UICalendarClearButtonText, u"Clear")                                                                   \
    STRING(UICalendarTodayButtonText, u"Today: {0}")                                                              \
    STRING(UIGradientBrushText, u"Gradient")                                                                      \
    STRING(UINewGuidButtonToolTip, u"New random identifier")                                                      \
    STRING(UIPartEditBoxPlaceholderText, u"None")                                                                 \
    STRING(UISpinnerDecrementButtonToolTip, u"Decrease")                                                          \
    STRING(UISpinnerIncrementButtonToolTip, u"Increase")                                                          \
    STRING(ExRegexTooLarge, u"The pattern is too large.")

namespace veltramond::editboxes {

DECLARE_STRINGS(EDIT_BOX_STRINGS)

}  // namespace veltramond::editboxes
