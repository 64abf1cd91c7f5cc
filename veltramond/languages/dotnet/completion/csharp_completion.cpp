/*
 * Supplies what the completion of C# needs to know of the language: its keywords by place, the
 * frequent words by surroundings, and the tests that judge a token in front of a word. The shared
 * code reads all of it through the table at the end. The keyword lists decide what is offered,
 * while the lists of frequent words are for the ranking, so a word that stands just in the latter
 * never appears.
 */
#include "veltramond/languages/dotnet/completion/completion_table.h"
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"

namespace veltramond::languages::dotnet {
namespace {

using Id = csharp::CSharpTokenId;

// Offered wherever a type can stand, at the start of an expression too. `global`, `not` and `null`
// are no types, but begin `global::System` or follow `is`.
constexpr std::u16string_view TypeWords[] = {u"bool",   u"byte", u"char",  u"decimal", u"double", u"dynamic", u"float",
                                             u"int",    u"long", u"nint",  u"nuint",   u"object", u"sbyte",   u"short",
                                             u"string", u"uint", u"ulong", u"ushort",  u"global", u"not",     u"null"};
// Offered at the start of an expression, and where the location is not known.
constexpr std::u16string_view ExpressionWords[] = {
    u"async", u"await",  u"base",       u"checked", u"default", u"delegate", u"false", u"from",   u"nameof",
    u"new",   u"sizeof", u"stackalloc", u"static",  u"this",    u"throw",    u"true",  u"typeof", u"unchecked",
};
// Kept apart from the types because `var` fits a local variable, but not a parameter or a field.
constexpr std::u16string_view ImplicitTypeWords[] = {u"var"};
// Kept apart because `void` fits a return type, but not a local variable.
constexpr std::u16string_view VoidWords[] = {u"void"};
// These need a location of None, the one case whose bits include Elsewhere.
constexpr std::u16string_view OtherWords[] = {
    u"abstract", u"add",      u"and",       u"as",       u"ascending",  u"break",    u"by",        u"case",    u"catch",
    u"class",    u"closed",   u"const",     u"continue", u"descending", u"do",       u"else",      u"enum",    u"equals",
    u"event",    u"explicit", u"extension", u"extern",   u"field",      u"file",     u"finally",   u"fixed",   u"for",
    u"foreach",  u"get",      u"goto",      u"group",    u"if",         u"implicit", u"in",        u"init",    u"interface",
    u"internal", u"into",     u"is",        u"join",     u"let",        u"lock",     u"namespace", u"notnull", u"on",
    u"operator", u"or",       u"orderby",   u"out",      u"override",   u"params",   u"partial",   u"private", u"protected",
    u"public",   u"readonly", u"record",    u"ref",      u"remove",     u"required", u"return",    u"scoped",  u"sealed",
    u"select",   u"set",      u"struct",    u"switch",   u"try",        u"union",    u"unmanaged", u"unsafe",  u"using",
    u"virtual",  u"volatile", u"when",      u"where",    u"while",      u"with",     u"yield",
};
// No group has the place Case or EventSource, so at those locations C# lists no keywords.
constexpr KeywordGroup Keywords[] = {
    {KeywordPlace::Type, TypeWords},
    {KeywordPlace::Expression, ExpressionWords},
    {KeywordPlace::ImplicitType, ImplicitTypeWords},
    {KeywordPlace::Void, VoidWords},
    {KeywordPlace::Elsewhere, OtherWords},
};

// Words of statements are here as well, since a C# file may contain statements outside any type.
constexpr std::u16string_view WordsInFile[] = {
    u"using",  u"public", u"class",    u"namespace", u"static",  u"interface", u"internal", u"enum",
    u"struct", u"record", u"abstract", u"sealed",    u"partial", u"delegate",  u"var",      u"readonly",
    u"if",     u"for",    u"foreach",  u"return",    u"while",   u"await",     u"int",      u"string",
};
// Contains `get`, `set` and `init` too, which begin accessors.
constexpr std::u16string_view WordsInType[] = {
    u"public",   u"private",  u"static", u"string",  u"int",   u"void",      u"bool",     u"override", u"protected",
    u"readonly", u"internal", u"class",  u"const",   u"async", u"virtual",   u"abstract", u"get",      u"set",
    u"object",   u"decimal",  u"double", u"event",   u"enum",  u"long",      u"required", u"struct",   u"record",
    u"sealed",   u"init",     u"float",  u"partial", u"byte",  u"interface", u"delegate",
};
// Leaves out `public`, `private`, `protected` and `internal`, one of which has often just been
// written.
constexpr std::u16string_view WordsBehindModifier[] = {
    u"static", u"string", u"int",    u"void",    u"bool",     u"override",  u"class",    u"readonly", u"async",
    u"const",  u"object", u"event",  u"double",  u"abstract", u"virtual",   u"decimal",  u"enum",     u"long",
    u"sealed", u"struct", u"record", u"partial", u"required", u"interface", u"delegate",
};
// Besides types these are the modifiers of parameters, with `this` for extension methods.
constexpr std::u16string_view WordsOfParameters[] = {
    u"string", u"int",   u"bool", u"object", u"out",  u"ref", u"params", u"this",  u"decimal", u"double",
    u"long",   u"float", u"byte", u"char",   u"uint", u"in",  u"short",  u"ulong", u"dynamic",
};
// Leaves out `new`, `null`, `true` and `false`, which rarely begin a statement.
constexpr std::u16string_view WordsOfStatement[] = {
    u"return", u"var",     u"if",      u"foreach",  u"string", u"int",     u"for",   u"throw", u"else",
    u"this",   u"await",   u"try",     u"switch",   u"case",   u"while",   u"using", u"bool",  u"break",
    u"catch",  u"default", u"finally", u"continue", u"double", u"decimal", u"do",    u"base",  u"long",
    u"lock",   u"yield",   u"const",   u"object",   u"char",   u"static",  u"goto",
};
// Adds words from the middle of an expression, such as `is`, `as` and `in`.
constexpr std::u16string_view WordsInCode[] = {
    u"return", u"var",    u"if",      u"foreach", u"string", u"int",   u"new",      u"null", u"for",
    u"this",   u"else",   u"true",    u"false",   u"await",  u"throw", u"case",     u"bool", u"break",
    u"while",  u"switch", u"using",   u"try",     u"catch",  u"in",    u"continue", u"out",  u"base",
    u"is",     u"as",     u"nameof",  u"typeof",  u"async",  u"ref",   u"object",   u"char", u"decimal",
    u"double", u"long",   u"default", u"finally", u"static", u"yield", u"lock",     u"do",   u"const",
};

// Receives the token in front of the typed letter, after the caller has dealt with dots, commas
// and question marks. Names are not listed, because in `Point p` the second word is new, and
// neither is `class`, which a new name follows.
bool IsBeforeKnownName(int32_t id) {
    switch (id) {
        case Id::OpenParenthesis:
        case Id::OpenCurlyBrace:
        case Id::CloseCurlyBrace:
        case Id::OpenSquareBrace:
        case Id::CloseParenthesis:
        case Id::SemiColon:
        case Id::Colon:
        case Id::Lambda:
        case Id::InterpolatedCodeStart:
        case Id::KeywordAbstract:
        case Id::KeywordAs:
        case Id::KeywordCase:
        case Id::KeywordConst:
        case Id::KeywordDelegate:
        case Id::KeywordElse:
        case Id::KeywordEvent:
        case Id::KeywordFixed:
        case Id::KeywordIn:
        case Id::KeywordInternal:
        case Id::KeywordIs:
        case Id::KeywordNew:
        case Id::KeywordOperator:
        case Id::KeywordOut:
        case Id::KeywordOverride:
        case Id::KeywordParams:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordReadOnly:
        case Id::KeywordRef:
        case Id::KeywordReturn:
        case Id::KeywordSealed:
        case Id::KeywordStackAlloc:
        case Id::KeywordStatic:
        case Id::KeywordThrow:
        case Id::KeywordUsing:
        case Id::KeywordVirtual:
        case Id::ContextualKeywordAnd:
        case Id::ContextualKeywordAsync:
        case Id::ContextualKeywordAwait:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordEquals:
        case Id::ContextualKeywordClosed:
        case Id::ContextualKeywordGroup:
        case Id::ContextualKeywordNot:
        case Id::ContextualKeywordOn:
        case Id::ContextualKeywordOr:
        case Id::ContextualKeywordOrderBy:
        case Id::ContextualKeywordPartial:
        case Id::ContextualKeywordRequired:
        case Id::ContextualKeywordSelect:
        case Id::ContextualKeywordWhen:
        case Id::ContextualKeywordWhere:
        case Id::ContextualKeywordYield:
            return true;
        // Has to be answered before the default, which goes by operators in general: `int* p`
        // declares a name.
        case Id::OperatorMultiplication:
        case Id::OperatorPointerDereference:
            // These also stand behind the type of a new name.
            return false;
        default:
            // Behind an operator such as `+` or `=` an operand follows, and that is mostly a known
            // name.
            return Id::IsOperatorClassificationType(id);
    }
}

// Walks back over tokens that can occur in a list of types until it meets the word that declares
// the type. For `class Cache<T> : Store<T>, IDis` it passes the colon and then finds `class`,
// which gives true. For `class Cac` no colon was passed, which gives false.
bool IsInBaseList(text::BackwardSteps steps) {
    // Bounds the work of one call. A list that is longer than this counts as none.
    constexpr int MostSteps = 100;
    bool isBehindColon = false;
    for (int count = 0; count < MostSteps; ++count) {
        auto step = steps.Next();
        // At the beginning of the document there is no step, and the end token stands in for it,
        // so the default returns false.
        switch (step ? step->id : int32_t(Id::DocumentEnd)) {
            case Id::Colon:
                isBehindColon = true;
                break;
            case Id::Identifier:
            case Id::Comma:
            case Id::Dot:
            case Id::NamespaceAliasQualifier:
            case Id::OperatorLessThan:
            case Id::OperatorGreaterThan:
            case Id::CloseParenthesis:
                break;
            case Id::KeywordClass:
            case Id::KeywordInterface:
            case Id::KeywordStruct:
            case Id::ContextualKeywordRecord:
            case Id::ContextualKeywordUnion:
                return isBehindColon;
            default:
                // Lets words such as `int` pass, as in `IComparable<int>`. Anything else ends the
                // search, so the colon in `where T : IFo` or in `a ? b : c` does not count.
                if (!Id::IsNativeType(step ? step->id : int32_t(Id::DocumentEnd))) return false;
                break;
        }
    }
    return false;
}

}  // namespace

// The frequent words are given by position and have to follow the order of the fields in
// CommonWords. The last list is empty, so ListCode never treats a place as the end of a block. As
// isBeforeNewName is false for each token, its reduced list for new names is not used either, and
// IsKnownNameLikely alone keeps the list away from them. A null beginsNumber skips the test for
// numbers that begin with a letter.
const CompletionTable CSharpCompletion = {
    .languageKey = u"C#",
    .contexts = CSharpContexts,
    .notation = CSharpNotation,
    .genericMark = u"<>",
    .keywords = Keywords,
    .commonWords = {WordsInFile, WordsInType, WordsBehindModifier, WordsOfParameters, WordsOfStatement, WordsInCode, {}},
    .isBeforeKnownName = IsBeforeKnownName,
    .beginsNumber = nullptr,
    .isBeforeNewName = [](int32_t) { return false; },
    .isInBaseList = IsInBaseList,
    .needsBrackets = [](std::u16string_view) { return false; },
    .commentDelimiter = u"///",
    .commentDelimiterTokenId = Id::DocumentationCommentDelimiter,
    .commentTagTokenId = Id::DocumentationCommentTag,
    .hasSquareIndexes = true,
    .getLexingLanguage = GetLexingLanguage<csharp::CSharpSyntaxLanguage>,
};

}  // namespace veltramond::languages::dotnet
