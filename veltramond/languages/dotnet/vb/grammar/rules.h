/*
 * Declares the VB grammar as one class whose fields are its rules. Each field registers an empty
 * rule under a key through the base class, and the private Add methods then give the rules their
 * patterns. As fields are set up before the body of a constructor runs, patterns can refer to one
 * another in any order, even in circles. Small helpers supply the terms that many patterns share,
 * along with what happens when a bracket or a line end is missing.
 */
#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_grammar.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/vb/grammar/grammar_callbacks.h"
#include "veltramond/languages/dotnet/vb/grammar/tree_construction.h"
#include "veltramond/languages/dotnet/vb/string_resources.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/list_notation.h"

/// The rules of VB. Each group of them has a file.
namespace veltramond::languages::vb {

using namespace dotnet;
using namespace text::parsing;
using Id = VBTokenId;
using Texts = vb::SR;
using Alias = vb::SRName;

// The rules are references, and a reference can't be pointed elsewhere. An assignment such as
// typeName = ... in an Add method therefore fills the rule that other patterns already refer to,
// and does not replace it.
class VBGrammar final : public DotNetGrammarBase {
public:
    explicit VBGrammar(DotNetGrammarRootNonTerminal root);

private:
    // Each method fills one group of the fields below and also makes local rules that no other
    // group needs. A field that several groups use should be filled in just one of them, since a
    // further assignment would act on the same rule.
    void AddNames();
    void AddTypes();
    void AddAttributes();
    void AddParameters();
    void AddVariables();
    void AddLiterals();
    void AddOperands();
    void AddAccess();
    void AddConversions();
    void AddCreation();
    void AddOperations();
    void AddLambdas();
    void AddQueries();
    void AddStatements();
    void AddJumps();
    void AddChoices();
    void AddLoops();
    void AddBlocks();
    void AddFile();
    void AddTypeDeclarations();
    void AddMembers();
    void AddMethods();
    void AddProperties();

    using DotNetGrammarBase::Rule;
    // The text found for the alias goes to the base class along with the key. The using line above
    // is needed because this overload would otherwise hide those of the base, including the one
    // called here.
    NonTerminal& Rule(std::u16string key, Alias alias) { return Rule(std::move(key), Texts::GetString(alias)); }

    // A missing opening bracket is simply passed over, while the closing ones below search for
    // their token. Patterns that use the bracket to decide whether a part is present at all take
    // the bare token instead.
    EbnfTerm& OpenParenthesis() { return T(Id::OpenParenthesis).OnErrorContinue(); }
    // By the time this is reached the bracket has been opened, so on an error it makes sense to
    // look for its partner and go on behind it.
    EbnfTerm& CloseParenthesis() { return T(Id::CloseParenthesis).OnError(SkipThrough<Id::CloseParenthesis>); }
    EbnfTerm& CloseCurlyBrace() { return T(Id::CloseCurlyBrace).OnError(SkipThrough<Id::CloseCurlyBrace>); }
    EbnfTerm& EndOfLine() { return T(Id::LineTerminator).OnError(EndLine); }
    /// `End Sub`. Where it is missing, the reader knows.
    EbnfTerm& End(int32_t word) { return T(Id::KeywordEnd).OnErrorContinue() + T(word).OnErrorContinue(); }
    /// `( parameters )`, which may be missing.
    EbnfTerm& Parameters() {
        // The brackets and the list are optional together: Sub Main without them is complete, but
        // once the opening one is read the rest is expected. Callers pick up the result by the
        // label parameters.
        return (T(Id::OpenParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis()).Optional();
    }
    /// The lines of a body.
    template <class TBody>
    void AddBody(NonTerminal& rule) {
        // The rule is entered whatever token comes next. A missing line end is then met inside it,
        // where EndOfLine has a handler for it, and the statements behind it can still be read.
        rule.SetCanMatchCallback(CanAlwaysMatch);
        // Any node type will do as long as it has a collection called statements.
        rule = EndOfLine() + statementInBlock.ZeroOrMore()[u"statements"] >
               Ast<TBody>().AddToCollectionProperty(&TBody::statements, AstChildrenFrom(u"statements"));
    }

    // For lists inside brackets, which can tell from IsInList whether they go on and use SkipItem
    // to get past a faulty item.
    const EnclosedList inBrackets{T(Id::Comma), IsInList, SkipItem};
    // Differs from the one above only in where separators may stand, as VB lets an argument be
    // left out between commas, as in f(, 2).
    const EnclosedList ofArguments{T(Id::Comma), IsInList, SkipItem, ListSeparators::Anywhere};

    // Names and types

    NonTerminal& name = Rule(u"SimpleNameWithoutTypeArguments", Alias::VBIdentifierErrorAlias);
    // Where a generic type is used. It covers both (Of Integer) and the form without types, (Of
    // ,).
    NonTerminal& typeArguments = Rule(u"TypeArguments");
    NonTerminal& typeName = Rule(u"QualifiedTypeName", Alias::VBTypeNameErrorAlias);
    // Takes what typeName takes, and also Global with nothing behind it.
    NonTerminal& namespaceName = Rule(u"NamespaceName", Alias::VBIdentifierErrorAlias);
    /// What a word such as `Integer` stands for.
    NonTerminal& nativeType = Rule(u"BuiltInTypeName");
    /// Neither an array nor nullable.
    NonTerminal& elementType = Rule(u"SimpleTypeName", Alias::VBTypeNameErrorAlias);
    /// That of a new object or array.
    NonTerminal& createdType = Rule(u"CreatedTypeName", Alias::VBTypeNameErrorAlias);
    // One pair of brackets without sizes. Its value is the number of dimensions, not a node for
    // the text.
    NonTerminal& rankSpecifier = Rule(u"ArrayTypeModifier");
    // An element type with question marks and ranks behind it, in any mixture.
    NonTerminal& type = Rule(u"TypeName", Alias::VBTypeNameErrorAlias);
    // One pair of angle brackets with one or more attributes. Several may follow each other, so
    // the patterns that use it repeat it.
    NonTerminal& attributeSection = Rule(u"AttributeBlock");
    // Where a generic type or method is declared, with variance and constraints; typeArguments is
    // the counterpart where it is used.
    NonTerminal& typeParameters = Rule(u"TypeParameterList");
    NonTerminal& parameter = Rule(u"Parameter", Alias::VBIdentifierErrorAlias);
    /// `As Integer` behind a function or a property.
    NonTerminal& returnType = Rule(u"ReturnType");
    /// What stands behind a name and belongs to its type: `a(5)`, `b?`.
    NonTerminal& nameModifier = Rule(u"IdentifierModifier");

    // Expressions

    NonTerminal& expression = Rule(u"Expression", Alias::VBExpressionErrorAlias);
    // One operand with its prefixes. It never takes in a binary operator, which is what keeps the
    // rows in expression flat.
    NonTerminal& unary = Rule(u"UnaryExpression", Alias::VBExpressionErrorAlias);
    NonTerminal& primary = Rule(u"PrimaryExpression", Alias::VBExpressionErrorAlias);
    NonTerminal& simpleName = Rule(u"SimpleNameExpression", Alias::VBIdentifierErrorAlias);
    NonTerminal& literal = Rule(u"Literal");
    NonTerminal& textWithCode = Rule(u"InterpolatedString");
    NonTerminal& tuple = Rule(u"TupleLiteral");
    NonTerminal& instance = Rule(u"MeExpression");
    NonTerminal& typeAccess = Rule(u"MemberAccessExpression");
    NonTerminal& withTarget = Rule(u"WithTargetExpression");
    NonTerminal& wordWithOperand = Rule(u"GetTypeExpression");
    NonTerminal& typeTest = Rule(u"TypeOfIsExpression");
    NonTerminal& conversion = Rule(u"CastExpression");
    NonTerminal& conditional = Rule(u"ConditionalExpression");
    // Serves for the sizes of an array behind a variable name too, so a change here also reaches
    // declarations such as Dim a(5).
    NonTerminal& argument = Rule(u"Argument", Alias::VBExpressionErrorAlias);
    NonTerminal& collection = Rule(u"CollectionInitializer", Alias::VBExpressionErrorAlias);
    NonTerminal& objectInitializer = Rule(u"ObjectCreationExpressionInitializer");
    // Also read directly behind As in a variable declaration, where it supplies type and value in
    // one.
    NonTerminal& creation = Rule(u"NewExpression");
    NonTerminal& collectionLiteral = Rule(u"CollectionLiteral");
    NonTerminal& lambda = Rule(u"LambdaExpression");
    NonTerminal& query = Rule(u"QueryExpression");
    /// Without comparisons and all that binds looser.
    NonTerminal& joinKey = Rule(u"JoinKey", Alias::VBExpressionErrorAlias);

    // Statements

    /// Without the end of its line.
    NonTerminal& statement = Rule(u"LineStatement", Alias::VBStatementErrorAlias);
    // Repeated by the bodies and by lambdas over several lines, so it has to leave the End that
    // closes them unread.
    NonTerminal& statementInBlock = Rule(u"BlockContent");
    /// Those up to the end of a block, or of one of its parts.
    NonTerminal& block = Rule(u"Block");
    // Holds names, types and values without the word in front of them, and yields one node with
    // the variables of all groups.
    NonTerminal& variables = Rule(u"VariableDeclarators", Alias::VBIdentifierErrorAlias);
    NonTerminal& labeledStatement = Rule(u"LabelDeclarationStatement");
    NonTerminal& localVariables = Rule(u"LocalDeclarationStatement");
    NonTerminal& expressionStatement = Rule(u"ExpressionStatement");
    NonTerminal& midStatement = Rule(u"MidAssignmentStatement");
    NonTerminal& callStatement = Rule(u"InvocationStatement");
    NonTerminal& handlerStatement = Rule(u"AddHandlerStatement");
    NonTerminal& raiseStatement = Rule(u"RaiseEventStatement");
    NonTerminal& reallocateStatement = Rule(u"RedimStatement");
    NonTerminal& eraseStatement = Rule(u"EraseStatement");
    NonTerminal& throwStatement = Rule(u"ThrowStatement");
    NonTerminal& errorStatement = Rule(u"ErrorStatement");
    NonTerminal& onErrorStatement = Rule(u"OnErrorStatement");
    NonTerminal& resumeStatement = Rule(u"ResumeStatement");
    NonTerminal& goToStatement = Rule(u"GotoStatement");
    NonTerminal& exitStatement = Rule(u"ExitStatement");
    NonTerminal& continueStatement = Rule(u"ContinueStatement");
    NonTerminal& stopStatement = Rule(u"StopStatement");
    // The word End alone is a statement in VB that stops the program. It starts like End Sub and
    // its kin, so the two must be kept apart by what follows.
    NonTerminal& endStatement = Rule(u"EndStatement");
    NonTerminal& returnStatement = Rule(u"ReturnStatement");
    NonTerminal& yieldStatement = Rule(u"YieldStatement");
    // Both forms of If start alike in VB. A line end behind Then makes it a block that needs End
    // If, and a statement on the same line makes it the short form.
    NonTerminal& blockIf = Rule(u"BlockIfStatement");
    NonTerminal& lineIf = Rule(u"LineIfThenStatement");
    NonTerminal& selectStatement = Rule(u"SelectStatement");
    NonTerminal& whileStatement = Rule(u"WhileStatement");
    NonTerminal& doStatement = Rule(u"DoLoopStatement");
    // Shares its first word with For Each, so the second word has to decide between the two.
    NonTerminal& forStatement = Rule(u"ForStatement");
    NonTerminal& forEachStatement = Rule(u"ForEachStatement");
    NonTerminal& tryStatement = Rule(u"TryStatement");
    NonTerminal& withStatement = Rule(u"WithStatement");
    NonTerminal& lockStatement = Rule(u"SyncLockStatement");
    NonTerminal& usingStatement = Rule(u"UsingStatement");

    // Declarations

    NonTerminal& file = Rule(u"CompilationUnit");
    NonTerminal& modifier = Rule(u"Modifier");
    /// Without attributes and modifiers.
    NonTerminal& typeDeclarationCore = Rule(u"TypeDeclarationCore");
    NonTerminal& typeDeclaration = Rule(u"TypeDeclaration");
    NonTerminal& member = Rule(u"ClassMemberDeclaration");
    NonTerminal& memberInType = Rule(u"ClassDeclarationContent");
    NonTerminal& memberInInterface = Rule(u"InterfaceDeclarationContent");
    /// `Sub` or `Function`.
    NonTerminal& methodWord = Rule(u"MethodWord", Texts::GetString(Alias::VBTokenErrorAlias, {u"Sub"}));
    NonTerminal& implementsClause = Rule(u"ImplementsClause");
    // In VB this stands at the end of the line that declares a method, as in Handles
    // Button1.Click.
    NonTerminal& handlesClause = Rule(u"HandlesClause");
    NonTerminal& field = Rule(u"VariableMemberDeclaration");
    NonTerminal& constants = Rule(u"ConstantMemberDeclaration");
    NonTerminal& constructor = Rule(u"ConstructorMemberDeclaration");
    NonTerminal& method = Rule(u"MethodDeclaration");
    NonTerminal& methodWithoutBody = Rule(u"MethodDeclarationWithoutBody");
    NonTerminal& externalMethod = Rule(u"ExternalMethodDeclaration");
    NonTerminal& operatorDeclaration = Rule(u"OperatorDeclaration");
    NonTerminal& property = Rule(u"PropertyMemberDeclaration");
    NonTerminal& event = Rule(u"RegularEventMemberDeclaration");
    /// Instead of a type.
    NonTerminal& eventParameters = Rule(u"EventParameters");
    // In VB a custom event has a body that says how handlers are added, removed and raised, which
    // a regular one lacks, hence the separate rule.
    NonTerminal& customEvent = Rule(u"CustomEventMemberDeclaration");
};

}  // namespace veltramond::languages::vb
