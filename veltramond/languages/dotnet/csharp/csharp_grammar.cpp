/*
 * Puts the C# grammar together and hands it out by root. The constructor gives the base class
 * DescribeToken as its source of names for missing tokens, runs the Add methods for one part of
 * the language after another, and lets the root choose among five non-terminals at the end.
 * GetCSharpGrammar gets its grammar from GetSharedGrammar instead of constructing one itself.
 */
#include "veltramond/languages/dotnet/csharp/csharp_grammar.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"

namespace veltramond::languages::csharp {
namespace {

/// What errors call a token that they miss.
std::u16string DescribeToken(int32_t id) {
    // Different ids may share a text: CloseCurlyBrace and InterpolatedCodeEnd both read as `}`.
    // The ids have to differ, since the loop below stops at the first match.
    constexpr std::pair<int32_t, std::u16string_view> Signs[] = {
        {Id::OpenCurlyBrace, u"{"},
        {Id::CloseCurlyBrace, u"}"},
        {Id::OpenSquareBrace, u"["},
        {Id::CloseSquareBrace, u"]"},
        {Id::OpenParenthesis, u"("},
        {Id::CloseParenthesis, u")"},
        {Id::Dot, u"."},
        {Id::Comma, u","},
        {Id::Colon, u":"},
        {Id::SemiColon, u";"},
        {Id::Lambda, u"=>"},
        {Id::OperatorAssignment, u"="},
        {Id::OperatorMultiplication, u"*"},
        {Id::OperatorLessThan, u"<"},
        {Id::OperatorGreaterThan, u">"},
        {Id::InterpolatedCodeEnd, u"}"},
        {Id::InterpolatedStringEnd, u"\""},
    };
    auto quote = [](std::u16string_view text) { return Texts::GetString(Alias::CSharpTokenErrorAlias, {text}); };
    for (auto [sign, text] : Signs)
        if (sign == id) return quote(text);
    if (id == Id::Identifier) return Texts::GetString(Alias::CSharpIdentifierErrorAlias);
    // Keywords need no entry in the table, because their description in lower case serves as the
    // text. Any other id yields an empty string.
    return Id::IsKeywordClassificationType(id) ? quote(base::ToLower(Id().GetDescription(id))) : std::u16string();
}

}  // namespace

CSharpGrammar::CSharpGrammar(DotNetGrammarRootNonTerminal root) : DotNetGrammarBase(u"C#", base::Make<Id>(), DescribeToken) {
    AddNames();
    AddTypes();
    AddAttributes();
    AddParameters();
    AddLiterals();
    AddOperands();
    AddCreation();
    AddOperations();
    AddLambdas();
    AddQueries();
    AddPatterns();
    AddSwitches();
    AddStatements();
    AddVariables();
    AddLoops();
    AddBlocks();
    AddMembers();
    AddAccessors();
    AddOperators();
    AddTypeDeclarations();
    AddFile();
    // Whatever the root, all the rules are added first; it only decides where parsing starts.
    SetRootTo(root, {file, statement, statementInBlock, expression, query});
}

base::Ref<Grammar> GetCSharpGrammar(DotNetGrammarRootNonTerminal root) {
    return GetSharedGrammar<CSharpGrammar>(root);
}

}  // namespace veltramond::languages::csharp
