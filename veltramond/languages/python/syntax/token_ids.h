#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

// clang-format off
#define PYTHON_OPERATORS(ID) \
    ID(OperatorAddition) ID(OperatorSubtraction) ID(OperatorMultiplication) ID(OperatorPower) ID(OperatorDivision) \
    ID(OperatorFloorDivision) ID(OperatorModulus) ID(OperatorLeftShift) ID(OperatorRightShift) ID(OperatorBitwiseAnd) \
    ID(OperatorBitwiseOr) ID(OperatorExclusiveOr) ID(OperatorOnesComplement) ID(OperatorLessThan) \
    ID(OperatorGreaterThan) ID(OperatorLessThanOrEqual) ID(OperatorGreaterThanOrEqual) ID(OperatorEquality) \
    ID(OperatorInequality) ID(OperatorAssignment) ID(OperatorAdditionAssignment) ID(OperatorSubtractionAssignment) \
    ID(OperatorMultiplicationAssignment) ID(OperatorPowerAssignment) ID(OperatorDivisionAssignment) \
    ID(OperatorFloorDivisionAssignment) ID(OperatorModulusAssignment) ID(OperatorBitwiseAndAssignment) \
    ID(OperatorBitwiseOrAssignment) ID(OperatorExclusiveOrAssignment) ID(OperatorLeftShiftAssignment) \
    ID(OperatorRightShiftAssignment)

#define PYTHON_KEYWORDS(ID) \
    ID(KeywordAnd) ID(KeywordAs) ID(KeywordAssert) ID(KeywordBreak) ID(KeywordClass) ID(KeywordContinue) ID(KeywordDef) \
    ID(KeywordDel) ID(KeywordElIf) ID(KeywordElse) ID(KeywordExcept) ID(KeywordExec) ID(KeywordFalse) ID(KeywordFinally) \
    ID(KeywordFor) ID(KeywordFrom) ID(KeywordGlobal) ID(KeywordIf) ID(KeywordImport) ID(KeywordIn) ID(KeywordIs) \
    ID(KeywordLambda) ID(KeywordNonLocal) ID(KeywordNone) ID(KeywordNot) ID(KeywordOr) ID(KeywordPass) ID(KeywordPrint) \
    ID(KeywordRaise) ID(KeywordReturn) ID(KeywordTrue) ID(KeywordTry) ID(KeywordWhile) ID(KeywordWith) ID(KeywordYield)

/// What came after the others: words of newer versions, of which most mean something in some places only, texts with code in
/// them, new signs.
#define PYTHON_LATER_TOKENS(ID) \
    ID(KeywordAsync) ID(KeywordAwait) ID(KeywordCase) ID(KeywordLazy) ID(KeywordMatch) ID(KeywordType) \
    ID(FormattedStringStart) ID(FormattedStringText) ID(FormattedStringEnd) ID(FormattedCodeStart) ID(FormattedCodeEnd) \
    ID(FormattedCodeConversion) ID(FormattedCodeFormat) ID(OperatorNamedAssignment) ID(OperatorMatrixMultiplicationAssignment)

#define PYTHON_TOKENS(ID) \
    ID(Whitespace) ID(LineTerminator) ID(LineContinuation) ID(OpenParenthesis) ID(CloseParenthesis) ID(OpenSquareBrace) \
    ID(CloseSquareBrace) ID(OpenCurlyBrace) ID(CloseCurlyBrace) ID(Comma) ID(Colon) ID(Dot) ID(SemiColon) \
    ID(DecoratorDelimiter) ID(ReverseQuote) ID(RightArrow) ID(CommentSingleLine) PYTHON_OPERATORS(ID) ID(LiteralBytes) \
    ID(LiteralBinaryInteger) ID(LiteralDecimalInteger) ID(LiteralDoubleQuoteString) ID(LiteralDoubleQuoteLongString) \
    ID(LiteralHexadecimalInteger) ID(LiteralImaginary) ID(LiteralOctalInteger) ID(LiteralReal) \
    ID(LiteralSingleQuoteString) ID(LiteralSingleQuoteLongString) ID(Identifier) ID(SystemIdentifier) PYTHON_KEYWORDS(ID) \
    ID(Indent) ID(Dedent) PYTHON_LATER_TOKENS(ID)
// clang-format on

namespace veltramond::languages::python {

/// The tokens of both versions. A lexer makes all but `Indent` and `Dedent`, which the parser finds between the lines.
class PythonTokenId final : public text::TokenIdProviderBase {
    CLASS(PythonTokenId, text::TokenIdProviderBase)
public:
    ID_TABLE(14000, PYTHON_TOKENS)
    /// Of a keyword, the word as it is written.
    std::u16string_view GetDescription(int32_t id) const override;

    static bool IsKeywordClassificationType(int32_t id) {
        return (id >= KeywordAnd && id <= KeywordYield) || (id >= KeywordAsync && id <= KeywordType);
    }
    static bool IsNumberClassificationType(int32_t id) {
        return id == LiteralBinaryInteger || id == LiteralDecimalInteger ||
               (id >= LiteralHexadecimalInteger && id <= LiteralReal);
    }
    static bool IsStringClassificationType(int32_t id) {
        return IsString(id) || id == LiteralBytes || (id >= FormattedStringStart && id <= FormattedCodeFormat);
    }
    /// One whole text in quotes, without code in it.
    static bool IsString(int32_t id) {
        return id == LiteralDoubleQuoteString || id == LiteralDoubleQuoteLongString || id == LiteralSingleQuoteString ||
               id == LiteralSingleQuoteLongString;
    }
    static bool IsName(int32_t id) { return id == Identifier || id == SystemIdentifier; }
    /// Words that stand in no expression. Where a line begins with one, brackets that are still open will not be closed.
    static bool BeginsStatement(int32_t id);
};
static_assert(PythonTokenId::Identifier == 14060 && PythonTokenId::Dedent == 14098);

}  // namespace veltramond::languages::python
