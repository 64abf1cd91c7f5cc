/*
 * Supplies what code completion needs to know about Visual Basic, as one constant table of words
 * and predicates. The word lists come in two kinds: keyword groups, sorted by the place where a
 * word can stand, and shorter lists of common words for places such as a type body or the start of
 * a statement. The predicates work on token ids and judge what comes before the place of
 * completion: whether a known name, a number or a base type is expected. None of them keeps state,
 * and the table at the end is the only thing visible outside.
 */
#include "veltramond/languages/dotnet/completion/completion_table.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_language.h"
#include "veltramond/languages/dotnet/vb/vb_lexer.h"

namespace veltramond::languages::dotnet {
namespace {

using Id = vb::VBTokenId;

// clang-format off
constexpr std::u16string_view TypeWords[] = {
    u"Boolean", u"Byte", u"Char", u"Date", u"Decimal", u"Double", u"Global", u"Integer", u"Long", u"New", u"Object",
    u"SByte", u"Short", u"Single", u"String", u"UInteger", u"ULong", u"UShort",
};
// `Me` and `MyBase` are also in EventSourceWords, so a change to either word concerns both groups.
constexpr std::u16string_view ExpressionWords[] = {
    u"AddressOf", u"Aggregate", u"Async", u"Await", u"CBool", u"CByte", u"CChar", u"CDate", u"CDbl", u"CDec", u"CInt",
    u"CLng", u"CObj", u"CSByte", u"CShort", u"CSng", u"CStr", u"CType", u"CUInt", u"CULng", u"CUShort", u"DirectCast",
    u"Each", u"End", u"False", u"From", u"Function", u"GetType", u"GetXmlNamespace", u"If", u"IIf", u"Me", u"MyBase",
    u"MyClass", u"NameOf", u"Not", u"Nothing", u"REM", u"Sub", u"True", u"TryCast", u"TypeOf",
};
// The word that may follow `Select`, in a group of its own so that it can be offered there without
// the other statement words.
constexpr std::u16string_view CaseWords[] = {u"Case"};
// What can stand before the dot in `Handles Me.Load` or `Handles MyBase.Load`. Other expression
// words, such as `Not`, make no sense there.
constexpr std::u16string_view EventSourceWords[] = {u"Me", u"MyBase"};
// The remainder: no word in it belongs to one of the groups above.
constexpr std::u16string_view OtherWords[] = {
    u"AddHandler", u"Alias", u"And", u"AndAlso", u"As", u"ByRef", u"ByVal", u"Call", u"Catch", u"Class", u"Const",
    u"Continue", u"Custom", u"Declare", u"Default", u"Delegate", u"Dim", u"Do", u"Else", u"ElseIf", u"Enum", u"Erase",
    u"Error", u"Event", u"Exit", u"Finally", u"For", u"Friend", u"Get", u"GoTo", u"Handles", u"Implements",
    u"Imports", u"In", u"Inherits", u"Interface", u"Is", u"IsNot", u"Iterator", u"Let", u"Lib", u"Like", u"Loop",
    u"Mid", u"Mod", u"Module", u"MustInherit", u"MustOverride", u"Namespace", u"Narrowing", u"Next",
    u"NotInheritable", u"NotOverridable", u"Of", u"On", u"Operator", u"Option", u"Optional", u"Or", u"OrElse", u"Out",
    u"Overloads", u"Overridable", u"Overrides", u"ParamArray", u"Partial", u"Private", u"Property", u"Protected",
    u"Public", u"RaiseEvent", u"ReadOnly", u"ReDim", u"RemoveHandler", u"Resume", u"Return", u"Select", u"Set",
    u"Shadows", u"Shared", u"Static", u"Step", u"Stop", u"Structure", u"SyncLock", u"Then", u"Throw", u"To", u"Try",
    u"Until", u"Using", u"When", u"While", u"Widening", u"With", u"WithEvents", u"WriteOnly", u"Xor", u"Yield",
};

// From here on the lists overlap with each other and with the groups above on purpose: a group
// tells where a word can stand, these tell which words are common in one place.
constexpr std::u16string_view WordsInFile[] = {
    u"Imports", u"Public", u"Class", u"Module", u"Namespace", u"End", u"Structure", u"Enum", u"Interface", u"Friend",
    u"Partial", u"Option",
};
constexpr std::u16string_view WordsInType[] = {
    u"Public", u"Private", u"Sub", u"Function", u"End", u"Property", u"String", u"Integer", u"Boolean", u"As", u"Shared",
    u"Overrides", u"ReadOnly", u"Protected", u"Friend", u"New", u"Dim", u"Inherits", u"Implements", u"Class", u"Const",
    u"Get", u"Set", u"Event", u"Of", u"ByVal", u"ByRef", u"Optional", u"Overridable", u"Object", u"Decimal", u"Double",
    u"Date", u"Handles", u"Enum", u"Structure", u"Async", u"Long",
};
constexpr std::u16string_view WordsBehindModifier[] = {
    u"Sub", u"Function", u"Property", u"Class", u"Overrides", u"ReadOnly", u"Shared", u"Event", u"Const", u"Async",
    u"Structure", u"Enum", u"Module", u"Interface", u"Overridable", u"MustInherit", u"MustOverride", u"Delegate",
};
// `Of` is among them because type parameters stand in parentheses too, as in `Sub Swap(Of T)(ByRef
// a As T)`.
constexpr std::u16string_view WordsOfParameters[] = {u"ByVal", u"ByRef", u"Optional", u"ParamArray", u"Of"};
// Words that begin a statement, while WordsInCode also has those from its middle. Neither list
// contains the other: `Then` and `To` are only there, `ReDim` and `Yield` only here.
constexpr std::u16string_view WordsOfStatement[] = {
    u"Dim", u"If", u"Return", u"For", u"End", u"Next", u"Else", u"Select", u"While", u"With", u"Try", u"Throw", u"Using",
    u"Case", u"Catch", u"Me", u"Exit", u"ElseIf", u"Do", u"Loop", u"Finally", u"Await", u"RaiseEvent",
    u"AddHandler", u"MyBase", u"RemoveHandler", u"ReDim", u"SyncLock", u"Yield", u"Static",
};
constexpr std::u16string_view WordsInCode[] = {
    u"Dim", u"End", u"If", u"Return", u"For", u"Next", u"Then", u"Else", u"Each", u"Select", u"As", u"In", u"New",
    u"Nothing", u"Me", u"True", u"False", u"String", u"Integer", u"Boolean", u"Case", u"While", u"With", u"Try", u"Catch",
    u"Using", u"Throw", u"Not", u"And", u"AndAlso", u"Or", u"OrElse", u"Is", u"IsNot", u"To", u"Of", u"Function", u"Sub",
    u"ElseIf", u"Exit", u"Await", u"Object", u"Decimal", u"Double", u"Date", u"Do", u"Loop", u"Finally",
    u"From", u"Where", u"CInt", u"CStr", u"MyBase", u"AddHandler", u"AddressOf", u"Long", u"Until",
};
// Second halves of `End If`, `End Sub` and the like. `For` and `Do` are absent because `Next` and
// `Loop` close them.
constexpr std::u16string_view WordsBehindEnd[] = {
    u"If", u"Sub", u"Function", u"Class", u"Select", u"Try", u"Property", u"With", u"Module", u"Namespace", u"Using",
    u"While", u"Get", u"Set", u"Structure", u"Enum", u"Interface", u"SyncLock", u"Operator", u"Event",
};
// clang-format on
constexpr KeywordGroup Keywords[] = {
    {KeywordPlace::Type, TypeWords},       {KeywordPlace::Expression, ExpressionWords},
    {KeywordPlace::Case, CaseWords},       {KeywordPlace::EventSource, EventSourceWords},
    {KeywordPlace::Elsewhere, OtherWords},
};

// Whether something already declared can be named behind this token, as behind `As` in `Dim a As`.
// `Dim` itself has no case, since a new name follows it.
bool IsBeforeKnownName(int32_t id) {
    switch (id) {
        // A statement begins behind a line end, and a value or argument behind the next four, such
        // as `:=` in `F(size:=count)`.
        case Id::LineTerminator:
        case Id::OpenParenthesis:
        case Id::OpenCurlyBrace:
        case Id::ColonEquals:
        case Id::InterpolatedCodeStart:
        case Id::ContextualKeywordAsync:
        case Id::ContextualKeywordAwait:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordIterator:
        case Id::ContextualKeywordSkip:
        case Id::ContextualKeywordTake:
        case Id::ContextualKeywordWhere:
        case Id::KeywordAddHandler:
        case Id::KeywordAddressOf:
        case Id::KeywordAnd:
        case Id::KeywordAndAlso:
        case Id::KeywordAs:
        case Id::KeywordCall:
        case Id::KeywordCase:
        case Id::KeywordEach:
        case Id::KeywordElse:
        case Id::KeywordElseIf:
        case Id::KeywordEnd:
        case Id::KeywordErase:
        case Id::KeywordError:
        case Id::KeywordExit:
        case Id::KeywordFor:
        case Id::KeywordFriend:
        case Id::KeywordHandles:
        case Id::KeywordIf:
        case Id::KeywordImplements:
        case Id::KeywordImports:
        case Id::KeywordIn:
        case Id::KeywordInherits:
        case Id::KeywordIs:
        case Id::KeywordIsNot:
        case Id::KeywordLike:
        case Id::KeywordMod:
        case Id::KeywordMustInherit:
        case Id::KeywordMustOverride:
        case Id::KeywordNew:
        case Id::KeywordNext:
        case Id::KeywordNot:
        case Id::KeywordNotInheritable:
        case Id::KeywordNotOverridable:
        case Id::KeywordOf:
        case Id::KeywordOr:
        case Id::KeywordOrElse:
        case Id::KeywordOverloads:
        case Id::KeywordOverridable:
        case Id::KeywordOverrides:
        case Id::KeywordPartial:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordRaiseEvent:
        case Id::KeywordReadOnly:
        case Id::KeywordReDim:
        case Id::KeywordRemoveHandler:
        case Id::KeywordReturn:
        case Id::KeywordSelect:
        case Id::KeywordShared:
        case Id::KeywordSyncLock:
        case Id::KeywordThen:
        case Id::KeywordThrow:
        case Id::KeywordTo:
        case Id::KeywordTypeOf:
        case Id::KeywordUntil:
        case Id::KeywordWhen:
        case Id::KeywordWhile:
        case Id::KeywordWith:
        case Id::KeywordWriteOnly:
        case Id::KeywordXor:
            return true;
        default:
            // Operators are followed by an operand. Any id without a case ends up here, so a
            // keyword that comes before names needs a case of its own.
            return Id::IsOperatorClassificationType(id);
    }
}

// `&` joins strings, but also begins `&HFF`, `&O17` and `&B101`. While only the `&` is there, its
// token is the operator, and the letter decides: `H` is found at 0 and gives true, `x` is not
// found and gives false. The comparison with npos matters, because 0 is a hit. Visual Basic
// ignores case, hence both forms of each letter.
bool BeginsNumber(int32_t id, char16_t letter) {
    return id == Id::OperatorStringConcatenation && std::u16string_view(u"HhOoBb").find(letter) != std::u16string_view::npos;
}

// Walks back over names, dots and commas until a keyword explains them. From the end of
// `Implements IA, B.IC` it passes a name, a dot, a name, a comma and a name, then meets
// `Implements`: true. Behind `Class A` it meets `Class` after one name: false.
bool IsInBaseList(text::BackwardSteps steps) {
    // Limits the work in long lists. Fifty plain names with 49 commas make 99 tokens, so the
    // keyword is still met in the last step.
    constexpr int MostSteps = 100;
    for (int count = 0; count < MostSteps; ++count) {
        auto step = steps.Next();
        // When no step is left, DocumentEnd stands in for the token. It has no case, so the answer
        // is false.
        switch (step ? step->id : int32_t(Id::DocumentEnd)) {
            case Id::Identifier:
            case Id::Comma:
            case Id::Dot:
            case Id::CloseParenthesis:
                // Leaves the switch only; the loop goes on with the token before.
                break;
            case Id::KeywordImplements:
            case Id::KeywordInherits:
                return true;
            default:
                return false;
        }
    }
    return false;
}

}  // namespace

// Designated initializers have to keep the order in which the fields are declared. The lists in
// commonWords are told apart by position alone and have the same element type, so swapping two
// would offer the wrong words without an error. Brackets make a name of a keyword, as in `[End]`,
// which is why needsBrackets asks the lexer. Indexes are written `a(0)`, so hasSquareIndexes is
// false.
const CompletionTable VBCompletion = {
    .languageKey = u"Visual Basic",
    .contexts = VBContexts,
    .notation = VBNotation,
    .genericMark = u"(Of ...)",
    .keywords = Keywords,
    .commonWords = {WordsInFile, WordsInType, WordsBehindModifier, WordsOfParameters, WordsOfStatement, WordsInCode,
                    WordsBehindEnd},
    .isBeforeKnownName = IsBeforeKnownName,
    .beginsNumber = BeginsNumber,
    .isBeforeNewName = Id::IsModifier,
    .isInBaseList = IsInBaseList,
    .needsBrackets = vb::VBLexer::IsKeyword,
    .commentDelimiter = u"'''",
    .commentDelimiterTokenId = Id::DocumentationCommentDelimiter,
    .commentTagTokenId = Id::DocumentationCommentTag,
    .hasSquareIndexes = false,
    .getLexingLanguage = GetLexingLanguage<vb::VBSyntaxLanguage>,
};

}  // namespace veltramond::languages::dotnet
