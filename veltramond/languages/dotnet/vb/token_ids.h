#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

#include <string_view>

// clang-format off
/// The words that are words in some places only, and those of the language. Without their prefix, they are written as it
/// likes to see them.
#define VB_CONTEXTUAL_KEYWORDS(ID) \
    ID(ContextualKeywordAggregate) ID(ContextualKeywordAscending) ID(ContextualKeywordAsync) ID(ContextualKeywordAwait) \
    ID(ContextualKeywordBy) ID(ContextualKeywordCompare) ID(ContextualKeywordCustom) ID(ContextualKeywordDescending) \
    ID(ContextualKeywordDistinct) ID(ContextualKeywordEquals) ID(ContextualKeywordExplicit) ID(ContextualKeywordFrom) \
    ID(ContextualKeywordGroup) ID(ContextualKeywordIIf) ID(ContextualKeywordInfer) ID(ContextualKeywordInto) \
    ID(ContextualKeywordIsFalse) ID(ContextualKeywordIsTrue) ID(ContextualKeywordIterator) ID(ContextualKeywordJoin) \
    ID(ContextualKeywordMid) ID(ContextualKeywordOff) ID(ContextualKeywordOrder) ID(ContextualKeywordOut) \
    ID(ContextualKeywordSkip) ID(ContextualKeywordStrict) ID(ContextualKeywordTake) ID(ContextualKeywordWhere) \
    ID(ContextualKeywordYield)
#define VB_KEYWORDS(ID) \
    ID(KeywordAddHandler) ID(KeywordAddressOf) ID(KeywordAlias) ID(KeywordAnd) ID(KeywordAndAlso) ID(KeywordAs) \
    ID(KeywordBoolean) ID(KeywordByRef) ID(KeywordByte) ID(KeywordByVal) ID(KeywordCall) ID(KeywordCase) \
    ID(KeywordCatch) ID(KeywordCBool) ID(KeywordCByte) ID(KeywordCChar) ID(KeywordCDate) ID(KeywordCDbl) ID(KeywordCDec) \
    ID(KeywordChar) ID(KeywordCInt) ID(KeywordClass) ID(KeywordCLng) ID(KeywordCObj) ID(KeywordConst) \
    ID(KeywordContinue) ID(KeywordCSByte) ID(KeywordCShort) ID(KeywordCSng) ID(KeywordCStr) ID(KeywordCType) \
    ID(KeywordCUInt) ID(KeywordCULng) ID(KeywordCUShort) ID(KeywordDate) ID(KeywordDecimal) ID(KeywordDeclare) \
    ID(KeywordDefault) ID(KeywordDelegate) ID(KeywordDim) ID(KeywordDirectCast) ID(KeywordDo) ID(KeywordDouble) \
    ID(KeywordEach) ID(KeywordElse) ID(KeywordElseIf) ID(KeywordEnd) ID(KeywordEndIf) ID(KeywordEnum) ID(KeywordErase) \
    ID(KeywordError) ID(KeywordEvent) ID(KeywordExit) ID(KeywordFalse) ID(KeywordFinally) ID(KeywordFor) \
    ID(KeywordFriend) ID(KeywordFunction) ID(KeywordGet) ID(KeywordGetType) ID(KeywordGetXmlNamespace) ID(KeywordGlobal) \
    ID(KeywordGoSub) ID(KeywordGoTo) ID(KeywordHandles) ID(KeywordIf) ID(KeywordImplements) ID(KeywordImports) \
    ID(KeywordIn) ID(KeywordInherits) ID(KeywordInteger) ID(KeywordInterface) ID(KeywordIs) ID(KeywordIsNot) \
    ID(KeywordLet) ID(KeywordLib) ID(KeywordLike) ID(KeywordLong) ID(KeywordLoop) ID(KeywordMe) ID(KeywordMod) \
    ID(KeywordModule) ID(KeywordMustInherit) ID(KeywordMustOverride) ID(KeywordMyBase) ID(KeywordMyClass) \
    ID(KeywordNameOf) ID(KeywordNamespace) ID(KeywordNarrowing) ID(KeywordNew) ID(KeywordNext) ID(KeywordNot) \
    ID(KeywordNothing) ID(KeywordNotInheritable) ID(KeywordNotOverridable) ID(KeywordObject) ID(KeywordOf) ID(KeywordOn) \
    ID(KeywordOperator) ID(KeywordOption) ID(KeywordOptional) ID(KeywordOr) ID(KeywordOrElse) ID(KeywordOverloads) \
    ID(KeywordOverridable) ID(KeywordOverrides) ID(KeywordParamArray) ID(KeywordPartial) ID(KeywordPrivate) \
    ID(KeywordProperty) ID(KeywordProtected) ID(KeywordPublic) ID(KeywordRaiseEvent) ID(KeywordReadOnly) \
    ID(KeywordReDim) ID(KeywordREM) ID(KeywordRemoveHandler) ID(KeywordResume) ID(KeywordReturn) ID(KeywordSByte) \
    ID(KeywordSelect) ID(KeywordSet) ID(KeywordShadows) ID(KeywordShared) ID(KeywordShort) ID(KeywordSingle) \
    ID(KeywordStatic) ID(KeywordStep) ID(KeywordStop) ID(KeywordString) ID(KeywordStructure) ID(KeywordSub) \
    ID(KeywordSyncLock) ID(KeywordThen) ID(KeywordThrow) ID(KeywordTo) ID(KeywordTrue) ID(KeywordTry) ID(KeywordTryCast) \
    ID(KeywordTypeOf) ID(KeywordUInteger) ID(KeywordULong) ID(KeywordUntil) ID(KeywordUShort) ID(KeywordUsing) \
    ID(KeywordVariant) ID(KeywordWend) ID(KeywordWhen) ID(KeywordWhile) ID(KeywordWidening) ID(KeywordWith) \
    ID(KeywordWithEvents) ID(KeywordWriteOnly) ID(KeywordXor)

#define VB_OPERATORS(ID) \
    ID(OperatorStringConcatenation) ID(OperatorMultiplication) ID(OperatorAddition) ID(OperatorSubtraction) \
    ID(OperatorFloatingPointDivision) ID(OperatorIntegerDivision) ID(OperatorExponentiation) ID(OperatorLessThan) \
    ID(OperatorEquality) ID(OperatorGreaterThan) ID(OperatorLessThanOrEqual) ID(OperatorGreaterThanOrEqual) \
    ID(OperatorInequality) ID(OperatorLeftShift) ID(OperatorRightShift) ID(OperatorStringConcatenationAssignment) \
    ID(OperatorMultiplicationAssignment) ID(OperatorAdditionAssignment) ID(OperatorSubtractionAssignment) \
    ID(OperatorFloatingPointDivisionAssignment) ID(OperatorIntegerDivisionAssignment) \
    ID(OperatorExponentiationAssignment) ID(OperatorLeftShiftAssignment) ID(OperatorRightShiftAssignment)

#define VB_DIRECTIVES(ID) \
    ID(PreprocessorDirectiveKeywordConst) ID(PreprocessorDirectiveKeywordDisableWarning) \
    ID(PreprocessorDirectiveKeywordEnableWarning) ID(PreprocessorDirectiveKeywordIf) \
    ID(PreprocessorDirectiveKeywordElseIf) ID(PreprocessorDirectiveKeywordElse) ID(PreprocessorDirectiveKeywordEndIf) \
    ID(PreprocessorDirectiveKeywordExternalSource) ID(PreprocessorDirectiveKeywordEndExternalSource) \
    ID(PreprocessorDirectiveKeywordRegion) ID(PreprocessorDirectiveKeywordEndRegion) \
    ID(PreprocessorDirectiveKeywordExternalChecksum)

/// Texts with code in them.
#define VB_LATER_TOKENS(ID) \
    ID(InterpolatedStringStart) ID(InterpolatedStringText) ID(InterpolatedStringEnd) ID(InterpolatedStringFormat) \
    ID(InterpolatedCodeStart) ID(InterpolatedCodeEnd)

#define VB_TOKENS(ID) \
    ID(Whitespace) ID(LineTerminator) ID(LineContinuation) ID(OpenParenthesis) ID(CloseParenthesis) ID(OpenCurlyBrace) \
    ID(CloseCurlyBrace) ID(OpenSquareBrace) ID(CloseSquareBrace) ID(Comma) ID(Dot) ID(Colon) ID(ColonEquals) \
    ID(ExclamationPoint) ID(QuestionMark) ID(DotAt) ID(TripleDot) ID(CommentSingleLine) ID(CommentRem) \
    ID(DocumentationCommentDelimiter) ID(DocumentationCommentTag) ID(DocumentationCommentText) ID(LiteralBinaryInteger) \
    ID(LiteralDecimalInteger) ID(LiteralHexadecimalInteger) ID(LiteralOctalInteger) ID(LiteralFloatingPoint) \
    ID(LiteralCharacter) ID(LiteralString) ID(LiteralInterpolatedString) ID(LiteralDate) ID(LiteralXml) ID(XmlAttribute) \
    ID(Identifier) VB_CONTEXTUAL_KEYWORDS(ID) VB_KEYWORDS(ID) VB_OPERATORS(ID) VB_DIRECTIVES(ID) \
    ID(PreprocessorDirectiveText) VB_LATER_TOKENS(ID)
// clang-format on

namespace veltramond::languages::vb {

/// The tokens of VB. A word is a contextual keyword only where it means one: everywhere else the lexer calls it an
/// Identifier.
class VBTokenId final : public text::TokenIdProviderBase {
    CLASS(VBTokenId, text::TokenIdProviderBase)
public:
    ID_TABLE(11000, VB_TOKENS)
    /// Of a keyword or a directive, how it is written: "AddHandler", "#End If".
    std::u16string_view GetDescription(int32_t id) const override;

    static bool IsKeywordClassificationType(int32_t id) { return id >= ContextualKeywordAggregate && id <= KeywordXor; }
    static bool IsContextualKeyword(int32_t id) { return id >= ContextualKeywordAggregate && id <= ContextualKeywordYield; }
    /// Whether the word stands for a type of the core library.
    static bool IsNativeType(int32_t id);
    static bool IsOperatorClassificationType(int32_t id) {
        return id >= OperatorStringConcatenation && id <= OperatorRightShiftAssignment;
    }
    static bool IsNumberClassificationType(int32_t id) { return id >= LiteralBinaryInteger && id <= LiteralFloatingPoint; }
    /// Also the parts of a text around the code in it.
    static bool IsStringClassificationType(int32_t id) {
        return (id >= LiteralCharacter && id <= LiteralInterpolatedString) ||
               (id >= InterpolatedStringStart && id <= InterpolatedStringFormat);
    }
    static bool IsLiteral(int32_t id) {
        return IsNumberClassificationType(id) || IsStringClassificationType(id) || id == LiteralDate || id == LiteralXml;
    }
    static bool IsCommentClassificationType(int32_t id) { return id == CommentSingleLine || id == CommentRem; }
    static bool IsDocumentationComment(int32_t id) {
        return id >= DocumentationCommentDelimiter && id <= DocumentationCommentText;
    }
    static bool IsPreprocessorKeywordClassificationType(int32_t id) {
        return id >= PreprocessorDirectiveKeywordConst && id <= PreprocessorDirectiveKeywordExternalChecksum;
    }

    /// Words before a declaration. Some begin a function without a name, too.
    static bool IsModifier(int32_t id);
    /// Words that begin a line, be it a statement, a declaration or the end of a block. No value begins with them, but for
    /// `If`, `Sub` and `Function`.
    static bool BeginsLine(int32_t id);
    /// Whether the word ends a block when it stands behind `End`.
    static bool EndsBlock(int32_t id);
    /// Words that stand between two values.
    static bool IsBetweenValues(int32_t id);

    /// The word for a member of Modifiers: "Final" is `NotInheritable` for a type, and `NotOverridable` for its members.
    static std::u16string_view GetKeywordForModifier(std::u16string_view modifierName, bool isType);
};
static_assert(VBTokenId::Identifier == 11033 && VBTokenId::PreprocessorDirectiveText == 11253);

/// Where the lexer may be. The states of texts with code in them have the ids from AfterLast on.
class VBLexicalStateId final : public text::LexicalStateIdProviderBase {
    CLASS(VBLexicalStateId, text::LexicalStateIdProviderBase)
public:
#define VB_LEXICAL_STATES(ID) \
    ID(Default) ID(ImportsStatement) ID(XmlNamespaceImportsClause) ID(DocumentationComment) ID(PreprocessorDirective)
    ID_TABLE(11000, VB_LEXICAL_STATES)
    std::u16string_view GetDescription(int32_t id) const override;
};

}  // namespace veltramond::languages::vb
