/*
 * Numbers the tokens of JavaScript and JSON and sorts them into keywords, operators, numbers,
 * strings and comments. Each list is a macro that applies another macro, ID, to its names;
 * JAVASCRIPT_TOKENS joins the lists, and ID_TABLE makes ids of them, counting up from 13000. The
 * tests for keywords and operators compare an id with the ends of a run, so the order of the names
 * matters: a name put in the middle moves every id behind it.
 */
#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

// clang-format off
/// The words of the language, with the names of their tokens: first its own, then those that it reserves.
#define JAVASCRIPT_KEYWORDS(ID) \
    ID(KeywordBreak) ID(KeywordCase) ID(KeywordCatch) ID(KeywordContinue) ID(KeywordDebugger) ID(KeywordDefault) \
    ID(KeywordDelete) ID(KeywordDo) ID(KeywordElse) ID(KeywordFalse) ID(KeywordFinally) ID(KeywordFor) \
    ID(KeywordFunction) ID(KeywordIf) ID(KeywordIn) ID(KeywordInstanceOf) ID(KeywordNew) ID(KeywordNull) \
    ID(KeywordReturn) ID(KeywordSwitch) ID(KeywordThis) ID(KeywordThrow) ID(KeywordTrue) ID(KeywordTry) \
    ID(KeywordTypeOf) ID(KeywordVar) ID(KeywordVoid) ID(KeywordWhile) ID(KeywordWith) ID(ReservedKeywordClass) \
    ID(ReservedKeywordConst) ID(ReservedKeywordEnum) ID(ReservedKeywordExport) ID(ReservedKeywordExtends) \
    ID(ReservedKeywordImplements) ID(ReservedKeywordImport) ID(ReservedKeywordInterface) ID(ReservedKeywordLet) \
    ID(ReservedKeywordPackage) ID(ReservedKeywordPrivate) ID(ReservedKeywordProtected) ID(ReservedKeywordPublic) \
    ID(ReservedKeywordStatic) ID(ReservedKeywordSuper) ID(ReservedKeywordYield)

// One run without gaps, 13070 to 13106, of which IsOperatorClassificationType knows only the ends.
// A name put in between counts as an operator at once, but moves the last id and so breaks the
// assertion below the class; a name put behind the last is outside the test.
#define JAVASCRIPT_OPERATORS(ID) \
    ID(OperatorLessThan) ID(OperatorGreaterThan) ID(OperatorLessThanOrEqual) ID(OperatorGreaterThanOrEqual) \
    ID(OperatorEquality) ID(OperatorInequality) ID(OperatorStrictEquality) ID(OperatorStrictInequality) \
    ID(OperatorAddition) ID(OperatorSubtraction) ID(OperatorMultiplication) ID(OperatorDivision) ID(OperatorModulus) \
    ID(OperatorIncrement) ID(OperatorDecrement) ID(OperatorLeftShift) ID(OperatorRightShift) \
    ID(OperatorZeroFillRightShift) ID(OperatorBitwiseAnd) ID(OperatorBitwiseOr) ID(OperatorExclusiveOr) \
    ID(OperatorNegation) ID(OperatorOnesComplement) ID(OperatorConditionalAnd) ID(OperatorConditionalOr) \
    ID(OperatorAssignment) ID(OperatorAdditionAssignment) ID(OperatorSubtractionAssignment) \
    ID(OperatorMultiplicationAssignment) ID(OperatorDivisionAssignment) ID(OperatorModulusAssignment) \
    ID(OperatorLeftShiftAssignment) ID(OperatorRightShiftAssignment) ID(OperatorZeroFillRightShiftAssignment) \
    ID(OperatorBitwiseAndAssignment) ID(OperatorBitwiseOrAssignment) ID(OperatorExclusiveOrAssignment)

/// What came after the others: words that mean something in some places only, texts with code in them, new signs.
#define JAVASCRIPT_LATER_TOKENS(ID) \
    ID(KeywordAs) ID(KeywordAsync) ID(KeywordAwait) ID(KeywordFrom) ID(KeywordGet) ID(KeywordOf) ID(KeywordSet) \
    ID(KeywordUsing) ID(PrivateName) ID(LiteralTemplateText) ID(TemplateCodeStart) ID(TemplateCodeEnd) ID(OperatorArrow) \
    ID(OperatorSpread) ID(OperatorOptionalChaining) ID(OperatorNullCoalescing) ID(OperatorExponentiation) \
    ID(OperatorExponentiationAssignment) ID(OperatorConditionalAndAssignment) ID(OperatorConditionalOrAssignment) \
    ID(OperatorNullCoalescingAssignment)

// The 25 names listed here take 13000 to 13024, the keywords 13025 to 13069, the operators 13070
// to 13106. The later tokens go on from 13107; standing last, they leave the ids before them
// alone.
#define JAVASCRIPT_TOKENS(ID) \
    ID(Whitespace) ID(LineTerminator) ID(LineContinuation) ID(OpenCurlyBrace) ID(CloseCurlyBrace) ID(OpenSquareBrace) \
    ID(CloseSquareBrace) ID(OpenParenthesis) ID(CloseParenthesis) ID(Dot) ID(Comma) ID(Colon) ID(SemiColon) \
    ID(QuestionMark) ID(Backslash) ID(CommentSingleLine) ID(CommentMultiLine) ID(JsonPropertyNameDoubleQuoteString) \
    ID(LiteralDecimalInteger) ID(LiteralDoubleQuoteString) ID(LiteralHexadecimalInteger) ID(LiteralReal) \
    ID(LiteralRegularExpression) ID(LiteralSingleQuoteString) ID(Identifier) JAVASCRIPT_KEYWORDS(ID) \
    JAVASCRIPT_OPERATORS(ID) JAVASCRIPT_LATER_TOKENS(ID)
// clang-format on

namespace veltramond::languages::javascript {

/// The tokens that JavaScript and JSON share.
class JavaScriptTokenId final : public text::TokenIdProviderBase {
    CLASS(JavaScriptTokenId, text::TokenIdProviderBase)
public:
    ID_TABLE(13000, JAVASCRIPT_TOKENS)
    /// Of a keyword, the word alone: "InstanceOf".
    std::u16string_view GetDescription(int32_t id) const override;

    // Two runs, because the contextual words stand behind the operators: 13025 to 13069 and 13107
    // to 13114. GetDescription needs "Keyword" in each name of both, for it cuts the key there.
    static bool IsKeywordClassificationType(int32_t id) {
        return (id >= KeywordBreak && id <= ReservedKeywordYield) || IsContextualKeyword(id);
    }
    /// Words that are names nearly everywhere.
    static bool IsContextualKeyword(int32_t id) { return id >= KeywordAs && id <= KeywordUsing; }
    // The second run starts at 13119. PrivateName and the three template tokens, 13115 to 13118,
    // lie before it and are neither keywords nor operators.
    static bool IsOperatorClassificationType(int32_t id) {
        return (id >= OperatorLessThan && id <= OperatorExclusiveOrAssignment) ||
               (id >= OperatorArrow && id <= OperatorNullCoalescingAssignment);
    }
    static bool IsNumberClassificationType(int32_t id) {
        return id == LiteralDecimalInteger || id == LiteralHexadecimalInteger || id == LiteralReal;
    }
    // A regular expression counts as a string. A JSON property name does not, though it has the
    // same quotes, so that it can have a colour of its own.
    static bool IsStringClassificationType(int32_t id) {
        return id == LiteralDoubleQuoteString || id == LiteralRegularExpression || id == LiteralSingleQuoteString ||
               id == LiteralTemplateText;
    }
    static bool IsCommentClassificationType(int32_t id) { return id == CommentSingleLine || id == CommentMultiLine; }
};
// Identifier is the 25th name from 13000; 45 keywords and 37 operators behind it end at 13024 + 82
// = 13106.
static_assert(JavaScriptTokenId::Identifier == 13024 && JavaScriptTokenId::OperatorExclusiveOrAssignment == 13106);

}  // namespace veltramond::languages::javascript
