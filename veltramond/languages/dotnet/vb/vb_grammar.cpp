/*
 * Builds the VB grammar from groups of rules and words its errors about missing tokens. The
 * constructor hands DescribeToken to the base class, runs each Add step once, and then sets the
 * root. GetVBGrammar is the way in for callers and passes their choice of root along.
 */
#include "veltramond/languages/dotnet/vb/vb_grammar.h"

#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {
namespace {

/// What errors call a token that they miss.
std::u16string DescribeToken(int32_t id) {
    // Needed because the keys of these tokens are names, not the signs a user types.
    constexpr std::pair<int32_t, std::u16string_view> Signs[] = {
        {Id::OpenCurlyBrace, u"{"},
        {Id::CloseCurlyBrace, u"}"},
        {Id::OpenParenthesis, u"("},
        {Id::CloseParenthesis, u")"},
        {Id::Dot, u"."},
        {Id::Comma, u","},
        {Id::Colon, u":"},
        {Id::ColonEquals, u":="},
        {Id::OperatorEquality, u"="},
        {Id::OperatorGreaterThan, u">"},
        {Id::InterpolatedCodeEnd, u"}"},
        {Id::InterpolatedStringEnd, u"\""},
    };
    auto quote = [](std::u16string_view text) { return Texts::GetString(Alias::VBTokenErrorAlias, {text}); };
    for (auto [sign, text] : Signs)
        if (sign == id) return quote(text);
    if (id == Id::Identifier) return Texts::GetString(Alias::VBIdentifierErrorAlias);
    if (id == Id::LineTerminator) return Texts::GetString(Alias::VBLineTerminatorErrorAlias);
    if (id == Id::LiteralString) return Texts::GetString(Alias::VBLiteralStringErrorAlias);
    // Keywords are quoted as written, so KeywordEnd gives "End". Whatever is left, such as
    // OperatorAddition or a directive, gives an empty string.
    return Id::IsKeywordClassificationType(id) ? quote(Id().GetDescription(id)) : std::u16string();
}

}  // namespace

VBGrammar::VBGrammar(DotNetGrammarRootNonTerminal root)
    : DotNetGrammarBase(u"Visual Basic", base::Make<Id>(), DescribeToken) {
    AddNames();
    AddTypes();
    AddAttributes();
    AddParameters();
    AddVariables();
    AddLiterals();
    AddOperands();
    AddAccess();
    AddConversions();
    AddCreation();
    AddOperations();
    AddLambdas();
    AddQueries();
    AddStatements();
    AddJumps();
    AddChoices();
    AddLoops();
    AddBlocks();
    AddMembers();
    AddMethods();
    AddProperties();
    AddTypeDeclarations();
    AddFile();
    // Comes after the Add steps, since it takes the rules that may serve as root.
    SetRootTo(root, {file, statement, statementInBlock, expression, query}, Id::LineTerminator);
}

base::Ref<Grammar> GetVBGrammar(DotNetGrammarRootNonTerminal root) {
    return GetSharedGrammar<VBGrammar>(root);
}

}  // namespace veltramond::languages::vb
