/*
 * Numbers the tokens and lexical states of C# and sorts token ids into classes. The macro lists
 * are joined into one table, and an id follows from the position in it. Most of the class checks
 * compare an id with the first and last entry of a run, so the order of the lists is part of their
 * logic. An entry that is moved, or added outside its run, changes the answers of these checks
 * without any error at the place where they are made.
 */
#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

#include <string>
#include <string_view>

// clang-format off
/// The words of the language, and those that are words in some places only.
#define CSHARP_KEYWORDS(ID) \
    ID(KeywordAbstract) ID(KeywordAs) ID(KeywordBase) ID(KeywordBool) ID(KeywordBreak) ID(KeywordByte) ID(KeywordCase) \
    ID(KeywordCatch) ID(KeywordChar) ID(KeywordChecked) ID(KeywordClass) ID(KeywordConst) ID(KeywordContinue) \
    ID(KeywordDecimal) ID(KeywordDefault) ID(KeywordDelegate) ID(KeywordDo) ID(KeywordDouble) ID(KeywordDynamic) \
    ID(KeywordElse) ID(KeywordEnum) ID(KeywordEvent) ID(KeywordExplicit) ID(KeywordExtern) ID(KeywordFalse) \
    ID(KeywordFinally) ID(KeywordFixed) ID(KeywordFloat) ID(KeywordFor) ID(KeywordForEach) ID(KeywordGoto) ID(KeywordIf) \
    ID(KeywordImplicit) ID(KeywordIn) ID(KeywordInt) ID(KeywordInterface) ID(KeywordInternal) ID(KeywordIs) \
    ID(KeywordLock) ID(KeywordLong) ID(KeywordNamespace) ID(KeywordNew) ID(KeywordNull) ID(KeywordObject) \
    ID(KeywordOperator) ID(KeywordOut) ID(KeywordOverride) ID(KeywordParams) ID(KeywordPrivate) ID(KeywordProtected) \
    ID(KeywordPublic) ID(KeywordReadOnly) ID(KeywordRef) ID(KeywordReturn) ID(KeywordSByte) ID(KeywordSealed) \
    ID(KeywordShort) ID(KeywordSizeOf) ID(KeywordStackAlloc) ID(KeywordStatic) ID(KeywordString) ID(KeywordStruct) \
    ID(KeywordSwitch) ID(KeywordThis) ID(KeywordThrow) ID(KeywordTrue) ID(KeywordTry) ID(KeywordTypeOf) ID(KeywordUInt) \
    ID(KeywordULong) ID(KeywordUnchecked) ID(KeywordUnsafe) ID(KeywordUShort) ID(KeywordUsing) ID(KeywordVirtual) \
    ID(KeywordVoid) ID(KeywordVolatile) ID(KeywordWhile)
// `IsContextualKeyword` takes the first and the last entry as its bounds, so a word added here
// belongs between them. It would also move all ids behind it, which the assertion below the class
// catches.
#define CSHARP_CONTEXTUAL_KEYWORDS(ID) \
    ID(ContextualKeywordAscending) ID(ContextualKeywordAdd) ID(ContextualKeywordAsync) ID(ContextualKeywordAwait) \
    ID(ContextualKeywordBy) ID(ContextualKeywordDescending) ID(ContextualKeywordEquals) ID(ContextualKeywordFrom) \
    ID(ContextualKeywordGet) ID(ContextualKeywordGroup) ID(ContextualKeywordInto) ID(ContextualKeywordJoin) \
    ID(ContextualKeywordLet) ID(ContextualKeywordNameOf) ID(ContextualKeywordOn) ID(ContextualKeywordOrderBy) \
    ID(ContextualKeywordPartial) ID(ContextualKeywordRemove) ID(ContextualKeywordSelect) ID(ContextualKeywordSet) \
    ID(ContextualKeywordWhen) ID(ContextualKeywordWhere) ID(ContextualKeywordVar) ID(ContextualKeywordYield)

// The run from the first to the last entry is what counts as an operator. `=>` and `::` are not in
// it: they are Lambda and NamespaceAliasQualifier in the general list. There is no entry for a
// right shift.
#define CSHARP_OPERATORS(ID) \
    ID(OperatorAddition) ID(OperatorSubtraction) ID(OperatorMultiplication) ID(OperatorDivision) ID(OperatorModulus) \
    ID(OperatorBitwiseAnd) ID(OperatorBitwiseOr) ID(OperatorExclusiveOr) ID(OperatorNegation) ID(OperatorOnesComplement) \
    ID(OperatorAssignment) ID(OperatorLessThan) ID(OperatorGreaterThan) ID(OperatorIncrement) ID(OperatorDecrement) \
    ID(OperatorConditionalAnd) ID(OperatorConditionalOr) ID(OperatorLeftShift) ID(OperatorEquality) \
    ID(OperatorInequality) ID(OperatorLessThanOrEqual) ID(OperatorGreaterThanOrEqual) ID(OperatorAdditionAssignment) \
    ID(OperatorSubtractionAssignment) ID(OperatorMultiplicationAssignment) ID(OperatorDivisionAssignment) \
    ID(OperatorModulusAssignment) ID(OperatorBitwiseAndAssignment) ID(OperatorBitwiseOrAssignment) \
    ID(OperatorExclusiveOrAssignment) ID(OperatorLeftShiftAssignment) ID(OperatorPointerDereference) \
    ID(OperatorNullCoalescing)

// These stay apart from the keywords of the same spelling: `#if` and `if` have different ids. The
// first and last entries are bounds of a check too.
#define CSHARP_DIRECTIVES(ID) \
    ID(PreprocessorDirectiveKeywordIf) ID(PreprocessorDirectiveKeywordElse) ID(PreprocessorDirectiveKeywordElIf) \
    ID(PreprocessorDirectiveKeywordEndIf) ID(PreprocessorDirectiveKeywordDefine) ID(PreprocessorDirectiveKeywordUndef) \
    ID(PreprocessorDirectiveKeywordWarning) ID(PreprocessorDirectiveKeywordError) ID(PreprocessorDirectiveKeywordLine) \
    ID(PreprocessorDirectiveKeywordRegion) ID(PreprocessorDirectiveKeywordEndRegion) \
    ID(PreprocessorDirectiveKeywordPragma)

/// What came after the others: words that are names nearly everywhere, texts with code in them, new signs.
#define CSHARP_LATER_TOKENS(ID) \
    ID(ContextualKeywordAllows) ID(ContextualKeywordAnd) ID(ContextualKeywordClosed) ID(ContextualKeywordExtension) \
    ID(ContextualKeywordField) ID(ContextualKeywordFile) ID(ContextualKeywordGlobal) ID(ContextualKeywordInit) \
    ID(ContextualKeywordManaged) ID(ContextualKeywordNInt) ID(ContextualKeywordNot) ID(ContextualKeywordNotNull) \
    ID(ContextualKeywordNUInt) ID(ContextualKeywordOr) ID(ContextualKeywordRecord) ID(ContextualKeywordRequired) \
    ID(ContextualKeywordScoped) ID(ContextualKeywordUnion) ID(ContextualKeywordUnmanaged) ID(ContextualKeywordWith) \
    ID(InterpolatedStringStart) ID(InterpolatedStringText) ID(InterpolatedStringEnd) \
    ID(InterpolatedStringFormat) ID(InterpolatedCodeStart) ID(InterpolatedCodeEnd) ID(OperatorRange) \
    ID(OperatorNullCoalescingAssignment)

// Whitespace gets 10000 and Identifier, the thirtieth entry, 10029. The later tokens stand at the
// very end, so that adding to them leaves the ids before them as they are. That is why keywords,
// operators and strings each have a second group far from the first.
#define CSHARP_TOKENS(ID) \
    ID(Whitespace) ID(LineTerminator) ID(OpenCurlyBrace) ID(CloseCurlyBrace) ID(OpenSquareBrace) ID(CloseSquareBrace) \
    ID(OpenParenthesis) ID(CloseParenthesis) ID(Dot) ID(Comma) ID(Colon) ID(SemiColon) ID(QuestionMark) \
    ID(NamespaceAliasQualifier) ID(Lambda) ID(CommentSingleLine) ID(CommentMultiLine) ID(DocumentationCommentDelimiter) \
    ID(DocumentationCommentTag) ID(DocumentationCommentText) ID(LiteralBinaryInteger) ID(LiteralDecimalInteger) \
    ID(LiteralHexadecimalInteger) ID(LiteralReal) ID(LiteralCharacter) ID(LiteralString) ID(LiteralInterpolatedString) \
    ID(LiteralVerbatimString) ID(LiteralInterpolatedVerbatimString) ID(Identifier) CSHARP_KEYWORDS(ID) \
    CSHARP_CONTEXTUAL_KEYWORDS(ID) CSHARP_OPERATORS(ID) CSHARP_DIRECTIVES(ID) ID(PreprocessorDirectiveText) \
    CSHARP_LATER_TOKENS(ID)
// clang-format on

namespace veltramond::languages::csharp {

/// The tokens of C#. A word is a keyword only where it means one: everywhere else the lexer calls it an Identifier.
class CSharpTokenId final : public text::TokenIdProviderBase {
    CLASS(CSharpTokenId, text::TokenIdProviderBase)
public:
    ID_TABLE(10000, CSHARP_TOKENS)
    /// Of a keyword, the word alone: "ForEach".
    std::u16string_view GetDescription(int32_t id) const override;

    // The plain keywords run from 10030 to 10107. Identifier, at 10029, lies just outside.
    static bool IsKeywordClassificationType(int32_t id) {
        return (id >= KeywordAbstract && id <= KeywordWhile) || IsContextualKeyword(id);
    }
    // Two runs, 10108 to 10131 and 10178 to 10197, because the later words were put at the end of
    // the table. A check for the first run alone would miss `record` or `nint`.
    static bool IsContextualKeyword(int32_t id) {
        return (id >= ContextualKeywordAscending && id <= ContextualKeywordYield) ||
               (id >= ContextualKeywordAllows && id <= ContextualKeywordWith);
    }
    /// Whether the word stands for a type of the core library.
    static bool IsNativeType(int32_t id);
    static bool IsOperatorClassificationType(int32_t id) {
        return (id >= OperatorAddition && id <= OperatorNullCoalescing) || id == OperatorRange ||
               id == OperatorNullCoalescingAssignment;
    }
    // Relies on binary, decimal, hexadecimal and real literals being neighbours, 10020 to 10023.
    static bool IsNumberClassificationType(int32_t id) { return id >= LiteralBinaryInteger && id <= LiteralReal; }
    /// Also the parts of a text around the code in it.
    static bool IsStringClassificationType(int32_t id) {
        // The second run ends with InterpolatedStringFormat, so the signs that open and close the
        // code in a text, which come right behind it, are not strings. Verbatim literals follow
        // the first run and have their own check.
        return (id >= LiteralCharacter && id <= LiteralInterpolatedString) ||
               (id >= InterpolatedStringStart && id <= InterpolatedStringFormat);
    }
    static bool IsVerbatimStringClassificationType(int32_t id) {
        return id == LiteralVerbatimString || id == LiteralInterpolatedVerbatimString;
    }
    // True also for the pieces of an interpolated text, since the string check includes them:
    // InterpolatedStringStart is a literal here, although the text has only begun.
    static bool IsLiteral(int32_t id) {
        return IsNumberClassificationType(id) || IsStringClassificationType(id) || IsVerbatimStringClassificationType(id);
    }
    // Documentation comments are left out and have the next check to themselves. Who wants every
    // comment must ask both.
    static bool IsCommentClassificationType(int32_t id) { return id == CommentSingleLine || id == CommentMultiLine; }
    static bool IsDocumentationComment(int32_t id) {
        return id >= DocumentationCommentDelimiter && id <= DocumentationCommentText;
    }
    // Covers the word of a directive only. PreprocessorDirectiveText, the id right behind the run,
    // is not part of it.
    static bool IsPreprocessorKeywordClassificationType(int32_t id) {
        return id >= PreprocessorDirectiveKeywordIf && id <= PreprocessorDirectiveKeywordPragma;
    }

    /// The word for a member of Modifiers: "Final" is `sealed`.
    static std::u16string GetKeywordForModifier(std::u16string_view modifierName);
};
// Up to Identifier there are 30 entries. 78 keywords, 24 contextual ones, 33 operators and 12
// directives follow, and 10030 + 147 is 10177. An entry added or removed before one of the two ids
// stops the build. Changes behind PreprocessorDirectiveText go unnoticed here.
static_assert(CSharpTokenId::Identifier == 10029 && CSharpTokenId::PreprocessorDirectiveText == 10177);

/// Where the lexer may be. The states of texts with code in them have the ids from AfterLast on.
class CSharpLexicalStateId final : public text::LexicalStateIdProviderBase {
    CLASS(CSharpLexicalStateId, text::LexicalStateIdProviderBase)
public:
// The numbers start at 10000 like those of the tokens, so a state id and a token id may be equal.
// Compare each only with its own kind.
#define CSHARP_LEXICAL_STATES(ID) ID(Default) ID(DocumentationComment) ID(PreprocessorDirective)
    ID_TABLE(10000, CSHARP_LEXICAL_STATES)
    std::u16string_view GetDescription(int32_t id) const override;
};

}  // namespace veltramond::languages::csharp
