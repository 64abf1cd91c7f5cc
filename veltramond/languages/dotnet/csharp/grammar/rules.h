/*
 * Declares the grammar class through which the groups of C# rules share their parts. Its rule
 * members are references, created with a key and sometimes an error alias while the object is
 * built, and the Add methods give them content. Since the rules exist before that starts, a group
 * can refer to rules that another one fills. Small helpers produce closing brackets, conditions,
 * parameter lists and bodies, so that these recover from errors in the same way wherever they are
 * used.
 */
#pragma once

#include "veltramond/languages/dotnet/csharp/grammar/grammar_callbacks.h"
#include "veltramond/languages/dotnet/csharp/grammar/tree_construction.h"
#include "veltramond/languages/dotnet/csharp/string_resources.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/parsing/dotnet_grammar.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/list_notation.h"

/// The rules of C#. Each group of them has a file.
namespace veltramond::languages::csharp {

using namespace dotnet;
using namespace text::parsing;
using Id = CSharpTokenId;
using Texts = csharp::SR;
using Alias = csharp::SRName;

// Members are initialized in the order they stand, after the base class, whose Rule they call.
// With reference and const members an object can't be assigned.
class CSharpGrammar final : public DotNetGrammarBase {
public:
    explicit CSharpGrammar(DotNetGrammarRootNonTerminal root);

private:
    // These take and return nothing: they work by assigning to rule members. Rules needed only
    // inside one group can be locals of its method instead, as in AddPatterns.
    void AddNames();
    void AddTypes();
    void AddAttributes();
    void AddParameters();
    void AddLiterals();
    void AddOperands();
    void AddCreation();
    void AddOperations();
    void AddLambdas();
    void AddQueries();
    void AddPatterns();
    void AddSwitches();
    void AddStatements();
    void AddVariables();
    void AddLoops();
    void AddBlocks();
    void AddFile();
    void AddTypeDeclarations();
    void AddMembers();
    void AddAccessors();
    void AddOperators();

    using DotNetGrammarBase::Rule;
    // Declaring Rule here would hide the overloads of the base, which is why the using declaration
    // is needed. This one uses no member of the class, so the members below can call it while they
    // are being initialized.
    NonTerminal& Rule(std::u16string key, Alias alias) { return Rule(std::move(key), Texts::GetString(alias)); }

    // On a missing bracket these three skip ahead instead of just going on. The template argument
    // names the opening bracket of the pair, not the closing one that was expected.
    EbnfTerm& CloseParenthesis() { return T(Id::CloseParenthesis).OnError(SkipThroughEnd<Id::OpenParenthesis>); }
    EbnfTerm& CloseSquareBrace() { return T(Id::CloseSquareBrace).OnError(SkipThroughEnd<Id::OpenSquareBrace>); }
    EbnfTerm& CloseCurlyBrace() { return T(Id::CloseCurlyBrace).OnError(SkipThroughEnd<Id::OpenCurlyBrace>); }
    // Goes on without skipping anything, so the tokens behind a missing semicolon are left for the
    // next rule.
    EbnfTerm& SemiColon() { return T(Id::SemiColon).OnErrorContinue(); }
    /// What stands in the parentheses behind `if` and the like.
    EbnfTerm& Condition(const char16_t* label) {
        // The caller picks the label and must use it again to fetch the value, as SwitchValue does
        // with `value`. A missing opening parenthesis or expression doesn't stop the rule; a
        // missing closing one makes it skip.
        return T(Id::OpenParenthesis).OnErrorContinue() + expression[label].OnErrorContinue() + CloseParenthesis();
    }
    /// `( parameters )`
    EbnfTerm& Parameters() {
        // The label is fixed, so the rule around this must fetch the children of `parameters`.
        return T(Id::OpenParenthesis).OnErrorContinue() + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis();
    }
    /// A body of statements, a value behind an arrow, or none.
    template <class TBody>
    void AddBody(NonTerminal& rule) {
        // TBody needs a collection named statements. `{ }` gives a body with an empty one, `=> x`
        // a body with a single statement, and `;` no node at all, so an empty body can be told
        // from an absent one.
        rule = statements[u"statements"] >
                   Ast<TBody>().AddToCollectionProperty(&TBody::statements, AstChildrenFrom(u"statements")) |
               arrowBody[u"statement"] > Ast<TBody>().AddToCollectionProperty(&TBody::statements, AstFrom(u"statement")) |
               T(Id::SemiColon) > nullptr;
    }

    // A list pairs its separator with a test for whether it goes on and a way to skip a bad item.
    // Both are built on the same callback, so they agree on where the list ends.
    const EnclosedList inBrackets{T(Id::Comma), IsInBrackets, SkipItem<IsInBrackets>};
    // Differs from inBrackets only in that a comma may stand at the end: `[1, 2, ]`.
    const EnclosedList inSquareBraces{T(Id::Comma), IsInBrackets, SkipItem<IsInBrackets>, ListSeparators::AlsoAtEnd};
    // Goes by IsInList instead of IsInBrackets, and also takes a last comma, as behind the arms of
    // a switch expression.
    const EnclosedList inCurlyBraces{T(Id::Comma), IsInList, SkipItem<IsInList>, ListSeparators::AlsoAtEnd};

    // Names and types

    NonTerminal& name = Rule(u"SimpleNameWithoutTypeArguments", Alias::CSharpIdentifierErrorAlias);
    NonTerminal& typeArguments = Rule(u"TypeArgumentList");
    /// `alias::`
    NonTerminal& qualifiedAlias = Rule(u"QualifiedAlias");
    // The rules for types share one alias, so an error asks for a type in the same words whichever
    // of them failed.
    NonTerminal& typeName = Rule(u"TypeName", Alias::CSharpTypeErrorAlias);
    NonTerminal& namespaceName = Rule(u"NamespaceName", Alias::CSharpIdentifierErrorAlias);
    NonTerminal& elementType = Rule(u"NonArrayType", Alias::CSharpTypeErrorAlias);
    NonTerminal& rankSpecifier = Rule(u"RankSpecifier");
    NonTerminal& type = Rule(u"Type", Alias::CSharpTypeErrorAlias);
    /// Where a question mark may begin a choice.
    NonTerminal& typeInExpression = Rule(u"TypeContextual", Alias::CSharpTypeErrorAlias);
    NonTerminal& returnType = Rule(u"ReturnType", Alias::CSharpTypeErrorAlias);
    NonTerminal& localType = Rule(u"LocalVariableType", Alias::CSharpTypeErrorAlias);
    NonTerminal& attributeSection = Rule(u"AttributeSection");
    NonTerminal& typeParameters = Rule(u"TypeParameterList");
    NonTerminal& constraints = Rule(u"TypeParameterConstraintsClause");
    NonTerminal& parameter = Rule(u"FormalParameter", Alias::CSharpTypeErrorAlias);
    /// Of a lambda, which may have modifiers without a type.
    NonTerminal& lambdaParameter = Rule(u"LambdaParameter", Alias::CSharpTypeErrorAlias);
    /// The type that is extended or taken, mostly without a name.
    NonTerminal& receiver = Rule(u"Receiver", Alias::CSharpTypeErrorAlias);

    // Expressions

    NonTerminal& expression = Rule(u"Expression", Alias::CSharpExpressionErrorAlias);
    /// Also `ref` and `throw`.
    NonTerminal& value = Rule(u"ThrowExpressionOrExpression", Alias::CSharpExpressionErrorAlias);
    NonTerminal& throwExpression = Rule(u"ThrowExpression");
    // Switch guards use this level and not `expression`, which keeps the arrow of an arm out of
    // the guard.
    NonTerminal& operation = Rule(u"NullCoalescingExpression", Alias::CSharpExpressionErrorAlias);
    NonTerminal& unary = Rule(u"UnaryExpression", Alias::CSharpExpressionErrorAlias);
    NonTerminal& primary = Rule(u"PrimaryExpression", Alias::CSharpExpressionErrorAlias);
    NonTerminal& simpleName = Rule(u"SimpleName", Alias::CSharpIdentifierErrorAlias);
    NonTerminal& literal = Rule(u"Literal");
    NonTerminal& textWithCode = Rule(u"InterpolatedString");
    // Also read as the value of a switch statement, parentheses included.
    NonTerminal& tuple = Rule(u"TupleLiteral");
    NonTerminal& argument = Rule(u"Argument", Alias::CSharpExpressionErrorAlias);
    NonTerminal& initializer = Rule(u"ObjectOrCollectionInitializer");
    NonTerminal& creation = Rule(u"CreationExpression");
    NonTerminal& stackAllocation = Rule(u"StackAllocInitializer");
    NonTerminal& anonymousMethod = Rule(u"AnonymousMethodExpression");
    NonTerminal& lambda = Rule(u"LambdaExpression");
    NonTerminal& query = Rule(u"QueryExpression");
    NonTerminal& variableExpression = Rule(u"VariableDeclarationExpression");
    NonTerminal& shiftOperation = Rule(u"ShiftOperation");
    // Begins at the word `switch`, so a rule that uses it must already have read the value in
    // front.
    NonTerminal& switchExpression = Rule(u"SwitchExpression");
    // The loosest level, with `or`. Subpatterns and list items come back to it, so patterns can
    // nest.
    NonTerminal& pattern = Rule(u"Pattern", Alias::CSharpPatternErrorAlias);

    // Statements

    NonTerminal& statement = Rule(u"Statement", Alias::CSharpStatementErrorAlias);
    NonTerminal& statementInBlock = Rule(u"BlockCore");
    /// Those in braces.
    NonTerminal& statements = Rule(u"Statements");
    NonTerminal& block = Rule(u"Block", Alias::CSharpStatementErrorAlias);
    // AddBody stores the node of this rule as the only statement of the body.
    NonTerminal& arrowBody = Rule(u"ArrowExpressionBody");
    NonTerminal& variables = Rule(u"LocalVariables");
    NonTerminal& localVariables = Rule(u"LocalVariableDeclaration");
    NonTerminal& localConstants = Rule(u"LocalConstantDeclaration");
    NonTerminal& localFunction = Rule(u"LocalFunctionDeclaration");
    NonTerminal& usingVariables = Rule(u"UsingVariableDeclaration");
    NonTerminal& labeledStatement = Rule(u"LabeledStatement");
    NonTerminal& emptyStatement = Rule(u"EmptyStatement");
    NonTerminal& expressionStatement = Rule(u"ExpressionStatement");
    NonTerminal& ifStatement = Rule(u"IfStatement");
    NonTerminal& switchStatement = Rule(u"SwitchStatement");
    NonTerminal& whileStatement = Rule(u"WhileStatement");
    NonTerminal& doStatement = Rule(u"DoStatement");
    NonTerminal& forStatement = Rule(u"ForStatement");
    NonTerminal& forEachStatement = Rule(u"ForEachStatement");
    NonTerminal& breakStatement = Rule(u"BreakStatement");
    NonTerminal& continueStatement = Rule(u"ContinueStatement");
    NonTerminal& goToStatement = Rule(u"GoToStatement");
    NonTerminal& returnStatement = Rule(u"ReturnStatement");
    NonTerminal& throwStatement = Rule(u"ThrowStatement");
    NonTerminal& yieldStatement = Rule(u"YieldStatement");
    NonTerminal& tryStatement = Rule(u"TryStatement");
    NonTerminal& checkedStatement = Rule(u"CheckedStatement");
    NonTerminal& uncheckedStatement = Rule(u"UncheckedStatement");
    NonTerminal& lockStatement = Rule(u"LockStatement");
    NonTerminal& usingStatement = Rule(u"UsingStatement");
    NonTerminal& unsafeStatement = Rule(u"UnsafeStatement");
    NonTerminal& fixedStatement = Rule(u"FixedStatement");

    // Declarations

    NonTerminal& file = Rule(u"CompilationUnit");
    NonTerminal& modifier = Rule(u"Modifier");
    NonTerminal& typeDeclaration = Rule(u"TypeDeclaration");
    /// Without attributes and modifiers.
    NonTerminal& typeDeclarationCore = Rule(u"TypeDeclarationCore");
    NonTerminal& member = Rule(u"MemberDeclaration");
    NonTerminal& memberInBody = Rule(u"MemberDeclarationInBody");
    /// Braces with members that belong to nothing.
    NonTerminal& typeWithoutHead = Rule(u"TypeWithoutHead");
    NonTerminal& enumerationWithoutHead = Rule(u"EnumWithoutHead");
    /// Members for another type, which stands in the parameters.
    NonTerminal& extensionBlock = Rule(u"ExtensionDeclaration");
    NonTerminal& constants = Rule(u"ConstantDeclaration");
    NonTerminal& constantList = Rule(u"ConstantList");
    // Has the alias for identifiers, so its errors ask for a name although the key speaks of a
    // declarator.
    NonTerminal& declarator = Rule(u"VariableDeclarator", Alias::CSharpIdentifierErrorAlias);
    NonTerminal& typedMember = Rule(u"TypeReturningMemberDeclaration");
    NonTerminal& interfaceName = Rule(u"MemberNameInterfaceType");
    NonTerminal& property = Rule(u"PropertyDeclaration");
    NonTerminal& indexer = Rule(u"IndexerDeclaration");
    NonTerminal& eventDeclaration = Rule(u"EventDeclaration");
    NonTerminal& accessorList = Rule(u"AccessorDeclarations");
    NonTerminal& operatorDeclaration = Rule(u"UnaryOrBinaryOperatorDeclaration");
    NonTerminal& conversion = Rule(u"ConversionOperatorDeclaration");
};

}  // namespace veltramond::languages::csharp
