/*
 * Puts the C# grammar together and hands out a shared instance for each root. The constructor adds
 * the rules group by group, from names and types up to the file, and then AddRoots chooses where
 * parsing starts: at a file, a list of statements, or a single statement, expression or query.
 * DescribeToken supplies the texts with which errors name a missing token. GetCSharpGrammar makes
 * a grammar when it is first asked for and keeps it for later calls.
 */
#include "languages/dotnet/csharp/csharp_grammar.h"

#include "base/unicode.h"
#include "languages/dotnet/csharp/grammar/rules.h"
#include "languages/dotnet/syntax/statements.h"

#include <array>

namespace veltramond::languages::csharp {
namespace {

/// What errors call a token that they miss.
std::u16string DescribeToken(int32_t id) {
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
    // Keywords are quoted in lower case, as they are written in code. A token that is neither a
    // sign, an identifier nor a keyword gives an empty text.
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
    AddRoots(root);
}

void CSharpGrammar::AddRoots(DotNetGrammarRootNonTerminal root) {
    // Wraps a rule in a root with a key of its own, the old key with `Root` behind it. The root
    // passes on the node of the content, so the tree gets no extra level.
    auto rootOf = [this](NonTerminal& content) {
        auto& whole = Rule(content.Key() + u"Root");
        whole = content[u"root"] > AstFrom(u"root");
        SetRoot(whole);
    };
    switch (root) {
        case DotNetGrammarRootNonTerminal::StatementList: {
            auto& list = Rule(u"StatementListRoot");
            list = statementInBlock.ZeroOrMore()[u"statements"] >
                   Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements,
                                                                 AstChildrenFrom(u"statements"));
            SetRoot(list);
            break;
        }
        case DotNetGrammarRootNonTerminal::Statement:
            return rootOf(statement);
        case DotNetGrammarRootNonTerminal::Expression:
            return rootOf(expression);
        case DotNetGrammarRootNonTerminal::QueryExpression:
            return rootOf(query);
        default:
            SetRoot(file);
    }
}

base::Ref<Grammar> GetCSharpGrammar(DotNetGrammarRootNonTerminal root) {
    // The value of the enum is the index, and `at` throws for a value of 5 or more instead of
    // reading past the array.
    static std::array<base::Ref<Grammar>, 5> grammars;
    static std::mutex making;
    // Held while a grammar is built too, so that two threads asking for the same root get one
    // instance. The mutex is not recursive: building a grammar must not call this function.
    std::lock_guard guard(making);
    auto& grammar = grammars.at(size_t(root));
    if (!grammar) grammar = base::Make<CSharpGrammar>(root);
    return grammar;
}

}  // namespace veltramond::languages::csharp
