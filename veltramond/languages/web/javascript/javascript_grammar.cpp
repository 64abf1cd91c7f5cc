/*
 * Describes the syntax of JavaScript as rules that check the tokens and build the tree. Rules are
 * fields that exist empty from the start; the Add methods then give them their bodies, so that
 * rules can refer to each other in circles. Many choices are made before the grammar sees a token:
 * the reader gives it a role, such as the start of an arrow function, and the rules match the
 * role. Where that is not enough, the grammar callbacks decide, and after a mistake they move the
 * reader on. AddRoots last picks which rule covers the whole text.
 */
#include "veltramond/languages/web/javascript/javascript_grammar.h"

#include "veltramond/base/value.h"
#include "veltramond/languages/web/javascript/grammar_callbacks.h"
#include "veltramond/languages/web/javascript/javascript_token_reader.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/languages/web/javascript/tree_construction.h"
#include "veltramond/languages/web/string_resources.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/list_notation.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

#include <map>

namespace veltramond::languages::javascript {
namespace {

using namespace text::parsing;
using Id = JavaScriptTokenId;
using Role = ScriptRole;
using Texts = web::SR;
using Name = web::SRName;

// The order of the fields matters. `inBrackets` calls T while the object is being built, and T
// looks into `terminals`, so the map has to stand in front of it.
class JavaScriptGrammar final : public Grammar {
public:
    explicit JavaScriptGrammar(JavaScriptGrammarRootNonTerminal root);

private:
    void AddRoots(JavaScriptGrammarRootNonTerminal root);
    void AddNames();
    void AddLiterals();
    void AddFunctions();
    void AddObjects();
    void AddOperands();
    void AddOperations();
    void AddVariables();
    void AddStatements();
    void AddLoops();
    void AddJumps();
    void AddModules();

    /// A token, by what it means in its place.
    Terminal& T(int32_t role);
    // The alias is the readable name for messages, as in "statement expected". Rules without one
    // are inner steps.
    NonTerminal& Rule(std::u16string key, Name alias) { return Make<NonTerminal>(std::move(key), Texts::GetString(alias)); }
    NonTerminal& Rule(std::u16string key) { return Make<NonTerminal>(std::move(key)); }

    /// What stands in the parentheses behind `if` and the like.
    EbnfTerm& Condition(const char16_t* label);
    // These three recover in the same way: if the bracket is missing, the reader skips to the end
    // of the pair that the given id opens. The id of the opening bracket has to fit the closing
    // one, or the reader looks for the wrong end.
    EbnfTerm& CloseParenthesis() { return T(Id::CloseParenthesis).OnError(SkipThroughEnd<Id::OpenParenthesis>); }
    EbnfTerm& CloseSquareBrace() { return T(Id::CloseSquareBrace).OnError(SkipThroughEnd<Id::OpenSquareBrace>); }
    EbnfTerm& CloseCurlyBrace() { return T(Id::CloseCurlyBrace).OnError(SkipThroughEnd<Id::OpenCurlyBrace>); }
    /// `( parameters ) { body }`
    EbnfTerm& Signature() {
        return T(Id::OpenParenthesis).OnErrorContinue() + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis();
    }

    // One terminal for each id or role, made by T when it is first asked for.
    std::map<int32_t, Terminal*> terminals;
    // For lists between brackets: items are parted by commas, IsInList tells when to stop,
    // SkipItem recovers inside a broken item, and a comma may also stand behind the last one, as
    // in `f(a, b,)`.
    const EnclosedList inBrackets{T(Id::Comma), IsInList, SkipItem, ListSeparators::AlsoAtEnd};

    NonTerminal& statement = Rule(u"Statement", Name::JavaScriptStatementErrorAlias);
    NonTerminal& sourceElement = Rule(u"SourceElement");
    NonTerminal& expression = Rule(u"Expression", Name::JavaScriptExpressionErrorAlias);
    NonTerminal& assignment = Rule(u"AssignmentExpression", Name::JavaScriptExpressionErrorAlias);
    NonTerminal& operation = Rule(u"BinaryExpression");
    NonTerminal& unary = Rule(u"UnaryExpression", Name::JavaScriptExpressionErrorAlias);
    NonTerminal& postfix = Rule(u"PostfixExpression");
    NonTerminal& primary = Rule(u"PrimaryExpression", Name::JavaScriptExpressionErrorAlias);
    NonTerminal& creation = Rule(u"NewExpression");

    NonTerminal& simpleName = Rule(u"SimpleName", Name::JavaScriptIdentifierErrorAlias);
    NonTerminal& target = Rule(u"BindingTarget", Name::JavaScriptIdentifierErrorAlias);
    NonTerminal& literal = Rule(u"Literal");
    NonTerminal& string = Rule(u"StringLiteral", Name::JavaScriptStringErrorAlias);
    NonTerminal& instance = Rule(u"ThisAccess");
    NonTerminal& templateText = Rule(u"Template");
    NonTerminal& array = Rule(u"ArrayLiteral");
    NonTerminal& object = Rule(u"ObjectLiteral");
    NonTerminal& propertyName = Rule(u"PropertyName", Name::JavaScriptPropertyNameErrorAlias);
    NonTerminal& parenthesized = Rule(u"ParenthesizedExpression");
    NonTerminal& arguments = Rule(u"Arguments");
    NonTerminal& argument = Rule(u"Argument", Name::JavaScriptExpressionErrorAlias);

    NonTerminal& parameter = Rule(u"FormalParameter", Name::JavaScriptIdentifierErrorAlias);
    NonTerminal& functionBody = Rule(u"FunctionBody");
    NonTerminal& functionDeclaration = Rule(u"FunctionDeclaration");
    NonTerminal& functionExpression = Rule(u"FunctionExpression");
    NonTerminal& arrowFunction = Rule(u"ArrowFunction");
    NonTerminal& classDeclaration = Rule(u"ClassDeclaration");
    NonTerminal& classExpression = Rule(u"ClassExpression");

    NonTerminal& block = Rule(u"Block");
    NonTerminal& variables = Rule(u"VariableStatement");
    NonTerminal& variableList = Rule(u"VariableDeclarationExpression");
    NonTerminal& expressionStatement = Rule(u"ExpressionStatement");
    NonTerminal& ifStatement = Rule(u"IfStatement");
    NonTerminal& doStatement = Rule(u"DoStatement");
    NonTerminal& whileStatement = Rule(u"WhileStatement");
    NonTerminal& forStatement = Rule(u"ForStatement");
    NonTerminal& continueStatement = Rule(u"ContinueStatement");
    NonTerminal& breakStatement = Rule(u"BreakStatement");
    NonTerminal& returnStatement = Rule(u"ReturnStatement");
    NonTerminal& throwStatement = Rule(u"ThrowStatement");
    NonTerminal& withStatement = Rule(u"WithStatement");
    NonTerminal& switchStatement = Rule(u"SwitchStatement");
    NonTerminal& labeledStatement = Rule(u"LabeledStatement");
    NonTerminal& tryStatement = Rule(u"TryStatement");
    NonTerminal& debuggerStatement = Rule(u"DebuggerStatement");
    NonTerminal& importStatement = Rule(u"ImportStatement");
    NonTerminal& exportStatement = Rule(u"ExportStatement");
    NonTerminal& emptyStatement = Rule(u"EmptyStatement");
    NonTerminal& semicolon = Rule(u"ImplicitSemiColon");
};

// Takes token ids as well as roles, as both are numbers of one range of values. The first call for
// a number makes the terminal, and later calls return the same one, so that all rules share it.
Terminal& JavaScriptGrammar::T(int32_t role) {
    if (auto known = terminals.find(role); known != terminals.end()) return *known->second;
    static const std::map<int32_t, std::u16string_view> signs = {
        {Id::OpenCurlyBrace, u"{"},
        {Id::CloseCurlyBrace, u"}"},
        {Id::OpenSquareBrace, u"["},
        {Id::CloseSquareBrace, u"]"},
        {Id::OpenParenthesis, u"("},
        {Id::CloseParenthesis, u")"},
        {Id::Comma, u","},
        {Id::Colon, u":"},
        {Id::SemiColon, u";"},
        {Id::OperatorArrow, u"=>"},
        {Id::OperatorAssignment, u"="},
        {Role::TemplateEnd, u"`"},
        {Id::TemplateCodeEnd, u"}"},
        {Id::KeywordWhile, u"while"},
        {Id::KeywordFrom, u"from"},
        {Id::KeywordAs, u"as"},
        {Id::KeywordFunction, u"function"},
    };
    auto sign = signs.find(role);
    Name kind = Id::IsKeywordClassificationType(role)    ? Name::JavaScriptKeywordErrorAlias
                : Id::IsOperatorClassificationType(role) ? Name::JavaScriptOperatorErrorAlias
                                                         : Name::JavaScriptPunctuationErrorAlias;
    // Only signs in the table get a readable name. For others the alias stays empty, so a terminal
    // whose absence should be reported by name needs an entry above.
    auto alias = sign == signs.end() ? std::u16string() : Texts::GetString(kind, {sign->second});
    std::u16string key(Id().GetKey(role));
    // Roles have no key of their own, so one is made from the distance to `Role::Label`: that role
    // itself gives `RoleA`, the one two further on gives `RoleC`. This expects the roles without a
    // key to be numbered from `Role::Label` upward.
    if (key.empty()) key = u"Role" + std::u16string(1, char16_t(u'A' + role - Role::Label));
    return *(terminals[role] = &Make<Terminal>(role, key, alias));
}

// Each part may be missing without ending the rule around it. While somebody types `if (`, the
// statement still gets its node, and the mistakes are reported on the way. The label is the
// caller's, who picks the expression up by it.
EbnfTerm& JavaScriptGrammar::Condition(const char16_t* label) {
    return T(Id::OpenParenthesis).OnErrorContinue() + expression[label].OnErrorContinue() + CloseParenthesis();
}

// Rules are used before they have a body: AddFunctions refers to `assignment`, which AddOperations
// fills in later. This works because the rules refer to the fields and not to their content at
// that time.
JavaScriptGrammar::JavaScriptGrammar(JavaScriptGrammarRootNonTerminal root) : Grammar(u"JavaScript") {
    AddNames();
    AddLiterals();
    AddFunctions();
    AddObjects();
    AddOperands();
    AddOperations();
    AddVariables();
    AddStatements();
    AddLoops();
    AddJumps();
    AddModules();
    AddRoots(root);
}

void JavaScriptGrammar::AddRoots(JavaScriptGrammarRootNonTerminal root) {
    auto& document = Rule(u"Document");
    // An empty text has no token that a statement could begin with, but it has to be accepted as
    // well.
    document.SetCanMatchCallback(CanAlwaysMatch);
    SetRoot(document);
    // No brace ends a text.
    auto& element = Rule(u"SourceElementInDocument");
    // `sourceElement` stops at a closing brace, which is right inside a block. At the outermost
    // level that would leave the rest of the text unread. This rule takes on every token, so a
    // stray `}` fails as a statement, and SkipStatement reports it and goes on behind it.
    element.SetCanMatchCallback(CanAlwaysMatch);
    element = statement[u"statement"].OnError(SkipStatement) > AstFrom(u"statement");
    switch (root) {
        case JavaScriptGrammarRootNonTerminal::StatementList:
            document =
                element.ZeroOrMore()[u"statements"] > Ast<BlockStatement>().AddToCollectionProperty(
                                                          &BlockStatement::childStatements, AstChildrenFrom(u"statements"));
            break;
        // These two roots take exactly one statement or expression, without the element around it
        // that skips over mistakes.
        case JavaScriptGrammarRootNonTerminal::Statement:
            document = statement[u"root"] > AstFrom(u"root");
            break;
        case JavaScriptGrammarRootNonTerminal::Expression:
            document = expression[u"root"] > AstFrom(u"root");
            break;
        // A whole program. It differs from the list of statements only in the kind of its root
        // node.
        default:
            document =
                element.ZeroOrMore()[u"statements"] > Ast<CompilationUnit>().AddToCollectionProperty(
                                                          &CompilationUnit::sourceElements, AstChildrenFrom(u"statements"));
    }
}

void JavaScriptGrammar::AddNames() {
    // A private name such as `#a` gives the same kind of node as a plain one.
    simpleName = T(Id::Identifier) > Ast<SimpleName>() | T(Id::PrivateName) > Ast<SimpleName>();
    // A name that stands for a value, or an object or array that takes one apart.
    target = OneOf(simpleName, object, array);
    // The three share a node kind that carries nothing else. What is meant has to be read from the
    // text in the node's range.
    instance = T(Id::KeywordThis) > Ast<InstanceExpression>() | T(Id::ReservedKeywordSuper) > Ast<InstanceExpression>() |
               T(Role::MetaObject) > Ast<InstanceExpression>();
}

void JavaScriptGrammar::AddLiterals() {
    // The kind comes from the token's id and is fixed when the rule is made; the value itself is
    // not stored by this construction.
    auto literalOf = [&](int32_t id, LiteralExpressionKind kind) -> EbnfTerm& {
        return T(id) > Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, kind);
    };
    using Kind = LiteralExpressionKind;
    // Kept apart from `literal` for places that allow a string but no number, such as the module
    // behind `from`.
    string = literalOf(Id::LiteralSingleQuoteString, Kind::SingleQuoteString) |
             literalOf(Id::LiteralDoubleQuoteString, Kind::DoubleQuoteString);
    literal = literalOf(Id::LiteralSingleQuoteString, Kind::SingleQuoteString) |
              literalOf(Id::LiteralDoubleQuoteString, Kind::DoubleQuoteString) |
              literalOf(Id::LiteralDecimalInteger, Kind::DecimalInteger) | literalOf(Id::LiteralReal, Kind::Real) |
              literalOf(Id::KeywordNull, Kind::Null) | literalOf(Id::KeywordTrue, Kind::Boolean) |
              literalOf(Id::KeywordFalse, Kind::Boolean) |
              literalOf(Id::LiteralHexadecimalInteger, Kind::HexadecimalInteger) |
              literalOf(Id::LiteralRegularExpression, Kind::RegularExpression);

    auto& part = Rule(u"TemplatePart");
    // The text between the code parts gives no node. In `a${b}c`, written between backticks, three
    // parts are read, and only `b` has an expression to add. An unfinished `${` still counts as a
    // part, because the expression and its brace may be missing.
    part = T(Id::LiteralTemplateText) > nullptr |
           T(Id::TemplateCodeStart) + expression[u"code"].OnErrorContinue() + T(Id::TemplateCodeEnd).OnErrorContinue() >
               AstFrom(u"code");
    templateText =
        T(Role::TemplateStart) + part.ZeroOrMore()[u"parts"] + T(Role::TemplateEnd).OnErrorContinue() >
        Ast<TemplateExpression>().AddToCollectionProperty(&TemplateExpression::childExpressions, AstChildrenFrom(u"parts"));
}

void JavaScriptGrammar::AddFunctions() {
    // The spread sign is accepted but leaves nothing in the node. As the name is a target, `{ a, b
    // } = {}` is one parameter, with an object for its name and another as the initializer.
    parameter = T(Id::OperatorSpread).Optional() + target[u"name"] +
                    (T(Id::OperatorAssignment) + assignment[u"initializer"].OnErrorContinue()).Optional() >
                Ast<ParameterDeclaration>()
                    .SetProperty(&ParameterDeclaration::name, AstFrom(u"name"))
                    .SetProperty(&ParameterDeclaration::initializer, AstFrom(u"initializer"));
    // Only a brace can begin a body. This also settles arrow functions, where a brace behind the
    // arrow opens a body and not an object.
    functionBody.SetCanMatchCallback(IsNext<Id::OpenCurlyBrace>);
    functionBody =
        T(Id::OpenCurlyBrace) + sourceElement.ZeroOrMore()[u"statements"] + CloseCurlyBrace() >
        Ast<FunctionBody>().AddToCollectionProperty(&FunctionBody::sourceElements, AstChildrenFrom(u"statements"));

    // The lambda's type parameter is also called T and hides the method T, so terminals are
    // fetched through `this->T` in here. Declaration and expression get the same rule but
    // different nodes.
    auto makeFunction = [&]<class T>(NonTerminal& function, std::type_identity<T>) {
        function = this->T(Role::AsyncFunction).Optional() + this->T(Id::KeywordFunction) +
                       this->T(Id::OperatorMultiplication).Optional() + simpleName[u"name"].Optional() + Signature() +
                       functionBody[u"body"].OnErrorContinue() >
                   Ast<T>()
                       .SetProperty(&T::name, AstFrom(u"name"))
                       .AddToCollectionProperty(&T::parameters, AstChildrenFrom(u"parameters"))
                       .SetProperty(&T::body, AstFrom(u"body"));
    };
    makeFunction(functionDeclaration, std::type_identity<FunctionDeclaration>());
    makeFunction(functionExpression, std::type_identity<FunctionExpression>());
    // The callback lets a declaration begin with `function`, or with an `async` that the reader
    // has marked as belonging to a function. The name stays optional here too, which `export
    // default function () {}` needs.
    functionDeclaration.SetCanMatchCallback(IsFunctionNext);

    auto& parameterName = Rule(u"ArrowParameterName");
    // In `a => b` the reader has marked `a` already, as it looks like any other name until the
    // arrow comes. So one token is enough to tell this from an expression.
    parameterName = T(Role::ArrowParameter) > Ast<SimpleName>();
    auto& onlyParameter = Rule(u"ArrowParameter");
    // Wraps the bare name in a parameter node, so that `a => b` and `(a) => b` both lead to
    // parameters of the same kind.
    onlyParameter =
        parameterName[u"name"] > Ast<ParameterDeclaration>().SetProperty(&ParameterDeclaration::name, AstFrom(u"name"));
    auto& body = Rule(u"ArrowBody", Name::JavaScriptExpressionErrorAlias);
    body = OneOf(functionBody, assignment);
    // Both forms of parameters are optional in the rule, though a function has one of them. The
    // roles decide: `a => a` begins with ArrowParameter, `(a, b) => a` with ArrowParenthesis, and
    // an ordinary name or parenthesis has neither role and starts no arrow function. If the arrow
    // or the body is missing, the function still reaches its construction.
    arrowFunction =
        T(Role::AsyncArrow).Optional() + onlyParameter[u"parameter"].Optional() +
            (T(Role::ArrowParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis()).Optional() +
            T(Id::OperatorArrow).OnErrorContinue() + body[u"body"].OnErrorContinue() >
        Make<ArrowFunctionConstruction>();
}

void JavaScriptGrammar::AddObjects() {
    auto& spread = Rule(u"SpreadElement");
    // Treated as an operator with one operand, so that `...a` can stand where an expression node
    // is expected, in arrays, arguments and objects.
    spread = T(Id::OperatorSpread) + assignment[u"value"].OnErrorContinue() >
             Ast<UnaryOperatorExpression>()
                 .SetProperty(&UnaryOperatorExpression::operatorKind, OperatorKind::Spread)
                 .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value"));

    auto& computedName = Rule(u"ComputedName");
    // Takes an assignment and no full expression, so a comma inside the brackets is a mistake. The
    // brackets leave no node: the name is the expression itself.
    computedName = T(Id::OpenSquareBrace) + assignment[u"name"].OnErrorContinue() + CloseSquareBrace() > AstFrom(u"name");
    propertyName = OneOf(simpleName, literal, computedName);

    auto& spreadMember = Rule(u"SpreadMember");
    // `{ ...a }` becomes a property without a name, whose initializer is the spread. Code that
    // walks over properties has to expect that missing name.
    spreadMember =
        spread[u"value"] > Ast<PropertyDeclaration>().SetProperty(&PropertyDeclaration::initializer, AstFrom(u"value"));
    // With all that can follow a name, in objects and in classes.
    auto member = [&](EbnfTerm& value) -> EbnfTerm& {
        // Reads modifiers, a star, the name and, for a method, parameters with a body; the caller
        // adds what may follow as `value`. `a: 1` has no parameters, and `a() {}` has no value, so
        // both fit one rule. Modifiers and the star are read without a label, and the node does
        // not hold them.
        return T(Role::Modifier).ZeroOrMore() + T(Id::OperatorMultiplication).Optional() + propertyName[u"name"] +
               (T(Id::OpenParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis() +
                functionBody[u"body"].OnErrorContinue())
                   .Optional() +
               value;
    };
    // Makes a new construction on each call, because the rules for objects and for classes each
    // need their own. The labels have to be the ones that `member` sets, and `value` the one used
    // by the callers.
    auto declaration = [&]() -> AstConstruction<PropertyDeclaration> {
        return Ast<PropertyDeclaration>()
            .SetProperty(&PropertyDeclaration::name, AstFrom(u"name"))
            .AddToCollectionProperty(&PropertyDeclaration::parameters, AstChildrenFrom(u"parameters"))
            .SetProperty(&PropertyDeclaration::initializer, AstFrom(u"value"))
            .SetProperty(&PropertyDeclaration::body, AstFrom(u"body"));
    };
    auto& valueSign = Rule(u"ValueSign");
    // The colon gives a property its value. The equals sign gives a default where the object takes
    // another one apart, as in `{ a = 1 } = b`. Both uses share the object rule, so both signs are
    // allowed in each.
    valueSign = T(Id::Colon) > nullptr | T(Id::OperatorAssignment) > nullptr;
    auto& property = Rule(u"PropertyAssignment");
    // The value is optional for the short form `{ a }` and for methods.
    property = member((valueSign + assignment[u"value"].OnErrorContinue()).Optional()) > declaration();
    auto& objectMember = Rule(u"ObjectMember", Name::JavaScriptPropertyNameErrorAlias);
    objectMember = OneOf(property, spreadMember);
    object = T(Id::OpenCurlyBrace) + ListOf(objectMember, inBrackets)[u"members"] + CloseCurlyBrace() >
             Ast<ObjectInitializerExpression>().AddToCollectionProperty(&ObjectInitializerExpression::members,
                                                                        AstChildrenFrom(u"members"));

    auto& element = Rule(u"ArrayElement", Name::JavaScriptExpressionErrorAlias);
    element = OneOf(assignment, spread);
    // Arrays may leave items out: `[a, , b]` and `[, a]` are valid. So separators may stand
    // anywhere here, while `inBrackets` allows an extra one only at the end.
    const EnclosedList withHoles{T(Id::Comma), IsInList, SkipItem, ListSeparators::Anywhere};
    array = T(Id::OpenSquareBrace) + ListOf(element, withHoles)[u"items"] + CloseSquareBrace() >
            Ast<ArrayInitializerExpression>().AddToCollectionProperty(&ArrayInitializerExpression::initializers,
                                                                      AstChildrenFrom(u"items"));

    // Uses the array's element, so `f(...a)` works, but lists of arguments go through `inBrackets`
    // and allow no holes.
    argument = element[u"value"] > Ast<Argument>().SetProperty(&Argument::expression, AstFrom(u"value"));

    auto& staticBlock = Rule(u"StaticBlock");
    // A field can begin with a modifier as well. The callback therefore looks for the brace right
    // behind it before this rule is taken.
    staticBlock.SetCanMatchCallback(IsStaticBlock);
    staticBlock = T(Role::Modifier) + functionBody[u"body"] >
                  Ast<PropertyDeclaration>().SetProperty(&PropertyDeclaration::body, AstFrom(u"body"));
    auto& field = Rule(u"ClassField");
    // Methods pass through here, too, and then meet the semicolon rule. Their body ends with a
    // brace, after which NeedsSemicolon demands nothing. `a = 1 b = 2` on one line is reported, as
    // two fields need a line or a semicolon between them.
    field =
        member((T(Id::OperatorAssignment) + assignment[u"value"].OnErrorContinue()).Optional()) + semicolon > declaration();
    auto& classMember = Rule(u"ClassMember", Name::JavaScriptIdentifierErrorAlias);
    // The empty statement takes the semicolons that may stand between members.
    classMember = OneOf(staticBlock, field, emptyStatement);
    auto& memberInClass = Rule(u"ClassMemberInList");
    // Ends the list of members at the closing brace or at the end of the text. All else is tried
    // as a member, and SkipStatement passes over what is none.
    memberInClass.SetCanMatchCallback(IsInBlock);
    memberInClass = classMember[u"member"].OnError(SkipStatement) > AstFrom(u"member");
    auto makeClass = [&]<class T>(NonTerminal& rule, std::type_identity<T>) {
        // The base class is a postfix expression, so `extends mixin(a) {` works. It ends in front
        // of the brace, because a brace is not among the tokens that IsPostfixNext accepts. The
        // name is optional for expressions and for `export default class {}`.
        rule = this->T(Id::ReservedKeywordClass) + simpleName[u"name"].Optional() +
                   (this->T(Id::ReservedKeywordExtends) + postfix[u"base"].OnErrorContinue()).Optional() +
                   this->T(Id::OpenCurlyBrace) + memberInClass.ZeroOrMore()[u"members"] + CloseCurlyBrace() >
               Ast<T>()
                   .SetProperty(&T::name, AstFrom(u"name"))
                   .SetProperty(&T::baseClass, AstFrom(u"base"))
                   .AddToCollectionProperty(&T::members, AstChildrenFrom(u"members"));
    };
    makeClass(classDeclaration, std::type_identity<ClassDeclaration>());
    makeClass(classExpression, std::type_identity<ClassExpression>());
    classDeclaration.SetCanMatchCallback(IsNext<Id::ReservedKeywordClass>);
}

void JavaScriptGrammar::AddOperands() {
    parenthesized = T(Id::OpenParenthesis) + expression[u"value"].OnErrorContinue() + CloseParenthesis() >
                    Ast<ParenthesizedExpression>().SetProperty(&ParenthesizedExpression::childExpression, AstFrom(u"value"));
    primary = OneOf(simpleName, literal, instance, parenthesized, functionExpression, object, array, templateText, creation,
                    classExpression);

    // A call without its target. The rule sees only the parentheses; what is called stands before
    // them and is put in by the ChainConstruction of `postfix`.
    arguments =
        T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis() >
        Ast<InvocationExpression>().AddToCollectionProperty(&InvocationExpression::arguments, AstChildrenFrom(u"arguments"));
    auto& templateArgument = Rule(u"TemplateArgument");
    // A template behind an expression is a call with the template as its only argument. The
    // wrapping gives it the same shape as an argument in parentheses.
    templateArgument = templateText[u"value"] > Ast<Argument>().SetProperty(&Argument::expression, AstFrom(u"value"));
    auto& taggedTemplate = Rule(u"TaggedTemplate");
    taggedTemplate = templateArgument[u"argument"] > Ast<InvocationExpression>().AddToCollectionProperty(
                                                         &InvocationExpression::arguments, AstFrom(u"argument"));
    auto& member = Rule(u"MemberAccess");
    // `a.b` and `a[b]` make the same node. They differ in the name: behind the dot it is a simple
    // name, in brackets any expression. The target is filled in later, as for calls.
    member = T(Id::Dot) + simpleName[u"name"].OnErrorContinue() >
                 Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name")) |
             T(Id::OpenSquareBrace) + expression[u"name"].OnErrorContinue() + CloseSquareBrace() >
                 Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name"));
    auto& index = Rule(u"OptionalIndex");
    index = T(Id::OpenSquareBrace) + expression[u"name"].OnErrorContinue() + CloseSquareBrace() >
            Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name"));
    auto& optionalName = Rule(u"OptionalName");
    // The name without a dot, since `?.` has been read in its place.
    optionalName = simpleName[u"name"] > Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name"));
    auto& afterQuestion = Rule(u"OptionalPart", Name::JavaScriptIdentifierErrorAlias);
    afterQuestion = OneOf(optionalName, index, arguments);
    auto& optionalMember = Rule(u"OptionalMember");
    // Hands on the inner node unchanged, so `a?.b` has the same shape in the tree as `a.b`.
    // Nothing in the node tells of the question mark.
    optionalMember = T(Id::OperatorOptionalChaining) + afterQuestion[u"part"].OnErrorContinue() > AstFrom(u"part");
    auto& increment = Rule(u"Increment");
    auto incrementOf = [&](int32_t role, OperatorKind kind) -> EbnfTerm& {
        return T(role) > Ast<UnaryOperatorExpression>().SetProperty(&UnaryOperatorExpression::operatorKind, kind);
    };
    increment = incrementOf(Role::PostIncrement, OperatorKind::PostIncrement) |
                incrementOf(Role::PostDecrement, OperatorKind::PostDecrement);

    auto& rest = Rule(u"PostfixOperation");
    // Without the callback, the `(` or `[` that begins a line behind `a++` would be read as a
    // further part of that expression.
    rest.SetCanMatchCallback(IsPostfixNext);
    rest = OneOf(member, arguments, optionalMember, increment, taggedTemplate);
    // Reads a flat list and lets the construction nest it from the left. For `a.b(c)` the list is
    // a member access to `b` and a call with `c`; `a` becomes the target of the access, and the
    // access the target of the call. The three fields passed in are where each kind of part keeps
    // what stands before it. A new kind of part needs its field here.
    postfix = primary[u"exp"] + rest.ZeroOrMore()[u"rest"] >
              Make<ChainConstruction>(AstFrom(u"exp"), AstChildrenFrom(u"rest"), &MemberAccess::targetExpression,
                                      &InvocationExpression::targetExpression, &UnaryOperatorExpression::childExpression);

    // The first arguments belong to `new`.
    auto& memberOfType = Rule(u"MemberOfType");
    // Calls are left out on purpose of this list. In `new a.b(c).d` the type is `a.b`, the
    // parentheses then belong to the creation, and `.d` is read by `postfix` with the whole
    // creation as its target.
    memberOfType = OneOf(member, taggedTemplate);
    auto& type = Rule(u"LeftHandSideExpressionNoCall", Name::JavaScriptExpressionErrorAlias);
    type = primary[u"exp"] + memberOfType.ZeroOrMore()[u"rest"] >
           Make<ChainConstruction>(AstFrom(u"exp"), AstChildrenFrom(u"rest"), &MemberAccess::targetExpression,
                                   &InvocationExpression::targetExpression);
    // The arguments may be missing, as in `new A`. In `new new A(1)(2)` the type is itself a
    // creation, which takes `(1)`, and the outer one gets `(2)`.
    creation = T(Id::KeywordNew) + type[u"type"].OnErrorContinue() +
                   (T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis()).Optional() >
               Ast<ObjectCreationExpression>()
                   .SetProperty(&ObjectCreationExpression::type, AstFrom(u"type"))
                   .AddToCollectionProperty(&ObjectCreationExpression::arguments, AstChildrenFrom(u"arguments"));
}

void JavaScriptGrammar::AddOperations() {
    using Kind = OperatorKind;
    auto& prefix = Rule(u"PrefixExpression");
    // The operand is again a unary expression, so signs nest from the right: `!-a` is a negation
    // around a subtraction with one operand.
    auto prefixOf = [&](int32_t role, Kind kind) -> EbnfTerm& {
        return T(role) + unary[u"value"].OnErrorContinue() >
               Ast<UnaryOperatorExpression>()
                   .SetProperty(&UnaryOperatorExpression::operatorKind, kind)
                   .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value"));
    };
    prefix = prefixOf(Id::OperatorNegation, Kind::Negation) | prefixOf(Id::OperatorSubtraction, Kind::Subtraction) |
             prefixOf(Id::KeywordTypeOf, Kind::TypeOf) | prefixOf(Id::KeywordAwait, Kind::Await) |
             prefixOf(Id::OperatorAddition, Kind::Addition) | prefixOf(Id::KeywordVoid, Kind::Void) |
             prefixOf(Id::KeywordDelete, Kind::Delete) | prefixOf(Id::OperatorIncrement, Kind::PreIncrement) |
             prefixOf(Id::OperatorDecrement, Kind::PreDecrement) |
             prefixOf(Id::OperatorOnesComplement, Kind::OnesComplement);
    unary = OneOf(postfix, prefix);

    auto& right = Rule(u"BinaryOperation");
    // An alternation filled in a loop, one branch for each row of the table.
    auto& choice = Make<EbnfAlternation>();
    constexpr std::pair<int32_t, Kind> Operators[] = {
        {Id::OperatorAddition, Kind::Addition},
        {Id::OperatorConditionalAnd, Kind::ConditionalAnd},
        {Id::OperatorConditionalOr, Kind::ConditionalOr},
        {Id::OperatorStrictEquality, Kind::StrictValueEquality},
        {Id::OperatorStrictInequality, Kind::StrictValueInequality},
        {Id::OperatorSubtraction, Kind::Subtraction},
        {Id::OperatorMultiplication, Kind::Multiplication},
        {Id::OperatorLessThan, Kind::LessThan},
        {Id::OperatorGreaterThan, Kind::GreaterThan},
        {Id::OperatorEquality, Kind::ValueEquality},
        {Id::OperatorInequality, Kind::ValueInequality},
        {Id::OperatorDivision, Kind::Division},
        {Id::OperatorModulus, Kind::Modulus},
        {Id::OperatorBitwiseAnd, Kind::BitwiseAnd},
        {Id::OperatorBitwiseOr, Kind::BitwiseOr},
        {Id::OperatorExclusiveOr, Kind::ExclusiveOr},
        {Id::OperatorLessThanOrEqual, Kind::LessThanOrEqual},
        {Id::OperatorGreaterThanOrEqual, Kind::GreaterThanOrEqual},
        {Id::KeywordInstanceOf, Kind::InstanceOf},
        {Id::KeywordIn, Kind::In},
        {Id::OperatorLeftShift, Kind::LeftShift},
        {Id::OperatorRightShift, Kind::RightShift},
        {Id::OperatorZeroFillRightShift, Kind::ZeroFillRightShift},
        {Id::OperatorNullCoalescing, Kind::NullCoalescing},
        {Id::OperatorExponentiation, Kind::Exponentiation},
    };
    for (auto [role, kind] : Operators) {
        // Each branch makes a node with its operator and right side only. The left side is not
        // known yet, as this rule begins at the operator.
        choice.Append(T(role) + unary[u"value"].OnErrorContinue() >
                      Ast<BinaryOperatorExpression>()
                          .SetProperty(&BinaryOperatorExpression::operatorKind, kind)
                          .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value")));
    }
    right = choice;
    // The grammar has no level for each precedence. `a + b * c` arrives as `a` and the list `+ b`,
    // `* c`, and the construction arranges it by PrecedenceOf. An operator added to the table
    // above therefore has to be known to PrecedenceOf as well.
    operation = unary[u"exp"] + right.ZeroOrMore()[u"rest"] >
                Make<BinaryOperationConstruction>(AstFrom(u"exp"), AstChildrenFrom(u"rest"),
                                                  &BinaryOperatorExpression::leftExpression,
                                                  &BinaryOperatorExpression::rightExpression, PrecedenceOf);

    auto& afterOperation = Rule(u"AssignmentOrCondition");
    auto& stores = Make<EbnfAlternation>();
    // The second value is the operation done before storing: `+=` has Addition, and the plain `=`
    // has None. The node kind, not the operator, tells `a += b` from `a + b`.
    constexpr std::pair<int32_t, Kind> Assignments[] = {
        {Id::OperatorAssignment, Kind::None},
        {Id::OperatorAdditionAssignment, Kind::Addition},
        {Id::OperatorSubtractionAssignment, Kind::Subtraction},
        {Id::OperatorMultiplicationAssignment, Kind::Multiplication},
        {Id::OperatorDivisionAssignment, Kind::Division},
        {Id::OperatorModulusAssignment, Kind::Modulus},
        {Id::OperatorLeftShiftAssignment, Kind::LeftShift},
        {Id::OperatorRightShiftAssignment, Kind::RightShift},
        {Id::OperatorZeroFillRightShiftAssignment, Kind::ZeroFillRightShift},
        {Id::OperatorBitwiseAndAssignment, Kind::BitwiseAnd},
        {Id::OperatorBitwiseOrAssignment, Kind::BitwiseOr},
        {Id::OperatorExclusiveOrAssignment, Kind::ExclusiveOr},
        {Id::OperatorExponentiationAssignment, Kind::Exponentiation},
        {Id::OperatorConditionalAndAssignment, Kind::ConditionalAnd},
        {Id::OperatorConditionalOrAssignment, Kind::ConditionalOr},
        {Id::OperatorNullCoalescingAssignment, Kind::NullCoalescing},
    };
    for (auto [role, kind] : Assignments) {
        // The right side is again an assignment, so `a = b = c` stores `b = c` in `a`.
        stores.Append(T(role) + assignment[u"value"].OnErrorContinue() >
                      Ast<AssignmentExpression>()
                          .SetProperty(&AssignmentExpression::operatorKind, kind)
                          .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value")));
    }
    // The condition shares the alternation with the assignments, because both follow an operation
    // and only one of them can. Both branches are assignments, so `a ? b : c ? d : e` nests in its
    // last part.
    stores.Append(T(Id::QuestionMark) + assignment[u"true"].OnErrorContinue() + T(Id::Colon).OnErrorContinue() +
                      assignment[u"false"].OnErrorContinue() >
                  Ast<ConditionalExpression>()
                      .SetProperty(&ConditionalExpression::trueExpression, AstFrom(u"true"))
                      .SetProperty(&ConditionalExpression::falseExpression, AstFrom(u"false")));
    afterOperation = stores;
    auto& value = Rule(u"ConditionalExpression");
    // Any operation is accepted on the left at first, since the sign comes only after it.
    // ValidateAssignment then looks at the left side. It finds it by the label `exp`, so that name
    // must not change here alone.
    value = operation[u"exp"] + afterOperation.OnSuccess(ValidateAssignment)[u"rest"].Optional() >
            Make<ChainConstruction>(AstFrom(u"exp"), AstFrom(u"rest"), &AssignmentExpression::leftExpression,
                                    &ConditionalExpression::conditionExpression);

    auto& yield = Rule(u"YieldExpression");
    auto yieldOf = [&]() -> AstConstruction<UnaryOperatorExpression> {
        return Ast<UnaryOperatorExpression>().SetProperty(&UnaryOperatorExpression::operatorKind, Kind::Yield);
    };
    // Whether a value follows is decided by the reader, which gives `yield` the role YieldValue in
    // that case. The star of `yield* a` is read but not stored.
    yield = T(Id::ReservedKeywordYield) > yieldOf() |
            T(Role::YieldValue) + T(Id::OperatorMultiplication).Optional() + assignment[u"value"].OnErrorContinue() >
                yieldOf().SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value"));
    // The starts do not collide: arrow functions and `yield` have roles or keywords of their own,
    // so a plain name or parenthesis leads to the first choice.
    assignment = OneOf(value, arrowFunction, yield);

    auto& next = Rule(u"NextExpression");
    next = T(Id::Comma) + assignment[u"value"].OnErrorContinue() > AstFrom(u"value");
    // Only a comma makes a sequence: `a, b` gives a SequenceExpression with both, while `a` alone
    // is passed on without a node around it. Places where a comma parts items, such as arguments,
    // use `assignment` instead.
    expression =
        assignment[u"first"] + next.ZeroOrMore()[u"more"] >
        AstConditional<SequenceExpression>(AstFrom(u"first"), AstChildrenFrom(u"more"))
            .AddToCollectionProperty(&SequenceExpression::childExpressions, AstFrom(u"first"), AstChildrenFrom(u"more"));
}

void JavaScriptGrammar::AddVariables() {
    auto& keyword = Rule(u"VariableKeyword");
    // The keyword is read without leaving a node, so the tree does not tell `var` from `let` or
    // `const`.
    keyword = T(Id::KeywordVar) > nullptr | T(Id::ReservedKeywordConst) > nullptr | T(Id::ReservedKeywordLet) > nullptr |
              T(Role::AwaitUsing).Optional() + T(Id::KeywordUsing) > nullptr;
    auto& variable = Rule(u"VariableDeclaration", Name::JavaScriptIdentifierErrorAlias);
    variable = target[u"name"] + (T(Id::OperatorAssignment) + assignment[u"initializer"].OnErrorContinue()).Optional() >
               Ast<VariableDeclaration>()
                   .SetProperty(&VariableDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&VariableDeclaration::initializer, AstFrom(u"initializer"));
    // The list has no closing bracket to stop at, so it is bound by its commas alone, and a comma
    // at the end calls for another variable.
    variables =
        keyword + ListOf(variable, T(Id::Comma))[u"variables"] + semicolon >
        Ast<VariableStatement>().AddToCollectionProperty(&VariableStatement::declarations, AstChildrenFrom(u"variables"));
    // The same without a semicolon, for the head of a loop. In `for (let i = 0; ...)` that
    // semicolon belongs to the loop's own rule.
    variableList = keyword + ListOf(variable, T(Id::Comma))[u"variables"] >
                   Ast<VariableDeclarationExpression>().AddToCollectionProperty(&VariableDeclarationExpression::declarations,
                                                                                AstChildrenFrom(u"variables"));
}

void JavaScriptGrammar::AddStatements() {
    // A brace, `function` and `class` could each begin an expression, too. Block, function and
    // class stand before the expression statement and have callbacks, so that a statement
    // beginning with one of these is read as what it looks like. A label needs no such care, as
    // the reader gives it its own role.
    statement = OneOf(block, functionDeclaration, classDeclaration, expressionStatement, variables, ifStatement,
                      returnStatement, forStatement, whileStatement, doStatement, continueStatement, breakStatement,
                      throwStatement, tryStatement, switchStatement, labeledStatement, emptyStatement, importStatement,
                      exportStatement, withStatement, debuggerStatement);
    // Everything up to the closing brace is taken on as a statement. What is none fails there, and
    // SkipStatement passes over it, so one mistake does not end the block.
    sourceElement.SetCanMatchCallback(IsInBlock);
    sourceElement = statement[u"statement"].OnError(SkipStatement) > AstFrom(u"statement");

    auto& neededSemicolon = Rule(u"SemiColon");
    // Two steps make a semicolon that may be left out. The callback says whether one is there or
    // has to be; if not, the optional rule below is passed over in silence. If it has to be and is
    // missing, the terminal reports that and the statement still ends well.
    neededSemicolon.SetCanMatchCallback(NeedsSemicolon);
    neededSemicolon = T(Id::SemiColon).OnErrorContinue() > nullptr;
    semicolon = neededSemicolon.Optional() > nullptr;
    emptyStatement = T(Id::SemiColon) > nullptr;

    block.SetCanMatchCallback(IsNext<Id::OpenCurlyBrace>);
    block = T(Id::OpenCurlyBrace) + sourceElement.ZeroOrMore()[u"statements"] + CloseCurlyBrace() >
            Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));
    expressionStatement = expression[u"value"] + semicolon >
                          Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));

    // An `else` goes to the nearest `if`: in `if (a) if (b) c; else d` the inner statement reads
    // it first. The statement behind the condition may be missing, so that an `if` being typed
    // keeps its node.
    ifStatement = T(Id::KeywordIf) + Condition(u"condition") + statement[u"true"].OnErrorContinue() +
                      (T(Id::KeywordElse) + statement[u"false"].OnErrorContinue()).Optional() >
                  Ast<IfStatement>()
                      .SetProperty(&IfStatement::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&IfStatement::trueStatement, AstFrom(u"true"))
                      .SetProperty(&IfStatement::falseStatement, AstFrom(u"false"));

    auto& label = Rule(u"SwitchLabel");
    // `default` gives no expression to store, so the labels of a section hold the values of its
    // cases only.
    label =
        T(Id::KeywordCase) + expression[u"value"].OnErrorContinue() + T(Id::Colon).OnErrorContinue() > AstFrom(u"value") |
        T(Id::KeywordDefault) + T(Id::Colon).OnErrorContinue() > nullptr;
    auto& inSection = Rule(u"StatementInSwitch");
    // Besides the brace, the next `case` or `default` ends the statements. Otherwise it would be
    // tried as a statement and skipped.
    inSection.SetCanMatchCallback(IsInSwitchSection);
    inSection = statement[u"statement"].OnError(SkipStatement) > AstFrom(u"statement");
    auto& section = Rule(u"SwitchSection");
    // Labels that follow each other share one section: `case 1: case 2: a;` is a single one with
    // two labels. As at least one label is needed, statements in front of the first `case` belong
    // to no section, and the closing brace's recovery skips them.
    section = label.OneOrMore()[u"labels"] + inSection.ZeroOrMore()[u"statements"] >
              Ast<SwitchSection>()
                  .AddToCollectionProperty(&SwitchSection::labels, AstChildrenFrom(u"labels"))
                  .AddToCollectionProperty(&SwitchSection::statements, AstChildrenFrom(u"statements"));
    switchStatement = T(Id::KeywordSwitch) + Condition(u"value") + T(Id::OpenCurlyBrace).OnErrorContinue() +
                          section.ZeroOrMore()[u"sections"] + CloseCurlyBrace() >
                      Ast<SwitchStatement>()
                          .SetProperty(&SwitchStatement::expression, AstFrom(u"value"))
                          .AddToCollectionProperty(&SwitchStatement::sections, AstChildrenFrom(u"sections"));

    auto& labelName = Rule(u"LabelName");
    // The reader has looked ahead to the colon. Without its role, `a: b` would begin like an
    // expression.
    labelName = T(Role::Label) > Ast<SimpleName>();
    labeledStatement = labelName[u"label"] + T(Id::Colon) + statement[u"statement"].OnErrorContinue() >
                       Ast<LabeledStatement>()
                           .SetProperty(&LabeledStatement::label, AstFrom(u"label"))
                           .SetProperty(&LabeledStatement::childStatement, AstFrom(u"statement"));

    auto& caught = Rule(u"CatchParameter");
    // The caught value becomes a variable without an initializer. It is a target, so `catch ({
    // message })` works; the whole part is optional, as in `catch {`.
    caught = T(Id::OpenParenthesis) + target[u"name"].OnErrorContinue() + CloseParenthesis() >
             Ast<VariableDeclaration>().SetProperty(&VariableDeclaration::name, AstFrom(u"name"));
    auto& catchClause = Rule(u"CatchClause");
    catchClause = T(Id::KeywordCatch) + caught[u"caught"].Optional() + block[u"block"].OnErrorContinue() >
                  Ast<CatchClause>()
                      .SetProperty(&CatchClause::variableDeclaration, AstFrom(u"caught"))
                      .SetProperty(&CatchClause::catchBlock, AstFrom(u"block"));
    tryStatement = T(Id::KeywordTry) + block[u"try"].OnErrorContinue() + catchClause.ZeroOrMore()[u"catches"] +
                       (T(Id::KeywordFinally) + block[u"finally"].OnErrorContinue()).Optional() >
                   Ast<TryStatement>()
                       .SetProperty(&TryStatement::tryBlock, AstFrom(u"try"))
                       .AddToCollectionProperty(&TryStatement::catchClauses, AstChildrenFrom(u"catches"))
                       .SetProperty(&TryStatement::finallyBlock, AstFrom(u"finally"));
    withStatement = T(Id::KeywordWith) + Condition(u"value") + statement[u"statement"].OnErrorContinue() >
                    Ast<WithStatement>()
                        .SetProperty(&WithStatement::expression, AstFrom(u"value"))
                        .SetProperty(&WithStatement::childStatement, AstFrom(u"statement"));
    debuggerStatement = T(Id::KeywordDebugger) + semicolon > Ast<DebuggerStatement>();
}

void JavaScriptGrammar::AddLoops() {
    // Behind this one, a semicolon may always be missing.
    doStatement = T(Id::KeywordDo) + statement[u"statement"].OnErrorContinue() + T(Id::KeywordWhile).OnErrorContinue() +
                      Condition(u"condition") + T(Id::SemiColon).Optional() >
                  Ast<DoStatement>()
                      .SetProperty(&DoStatement::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&DoStatement::childStatement, AstFrom(u"statement"));
    whileStatement = T(Id::KeywordWhile) + Condition(u"condition") + statement[u"statement"].OnErrorContinue() >
                     Ast<WhileStatement>()
                         .SetProperty(&WhileStatement::conditionExpression, AstFrom(u"condition"))
                         .SetProperty(&WhileStatement::childStatement, AstFrom(u"statement"));

    auto& first = Rule(u"ForStatementInitializer");
    first = OneOf(variableList, expression);
    // While the parenthesis is missing, what follows is the next statement.
    first.SetCanMatchCallback([this](ParserState& state) {
        // The callback stands in for the rule's own test, so it also has to ask whether one of the
        // two alternatives can begin here. It captures the grammar, to which both rules belong.
        return IsBehindParenthesis(state) && (variableList.CanMatch(state) || expression.CanMatch(state));
    });
    auto& loop = Rule(u"ForStatementCore", Name::JavaScriptForStatementCoreErrorAlias);
    auto eachOf = [&]() -> AstConstruction<ForEachStatement> {
        return Ast<ForEachStatement>().SetProperty(&ForEachStatement::enumerableExpression, AstFrom(u"items"));
    };
    // The first part is read already when this rule begins, so the token here decides the kind: a
    // semicolon, LoopIn or LoopOf. For `i = 0; i < 3; i++` it starts at the first semicolon, with
    // `i < 3` as the condition and `i++` as the iterator. `in` has a role of its own in a loop's
    // head; with the ordinary one, `a in b` would be read as an operation before this rule is
    // reached.
    loop = T(Id::SemiColon) + expression[u"condition"].Optional() + T(Id::SemiColon).OnErrorContinue() +
                   expression[u"iterator"].Optional() >
               Ast<ForStatement>()
                   .SetProperty(&ForStatement::conditionExpression, AstFrom(u"condition"))
                   .SetProperty(&ForStatement::iteratorExpression, AstFrom(u"iterator")) |
           T(Role::LoopIn) + expression[u"items"].OnErrorContinue() > eachOf() |
           T(Role::LoopOf) + expression[u"items"].OnErrorContinue() > eachOf();
    // The initializer and the statement lie outside the inner rule, so its node comes without
    // them, and LoopConstruction gets the matches of both. ValidateLoop runs as soon as the head
    // is read and finds the first part by the label `first`, which therefore has to keep its name.
    forStatement = T(Id::KeywordFor) + T(Id::KeywordAwait).Optional() + T(Id::OpenParenthesis).OnErrorContinue() +
                       first[u"first"].Optional() + loop.OnSuccess(ValidateLoop)[u"loop"].OnErrorContinue() +
                       CloseParenthesis() + statement[u"statement"].OnErrorContinue() >
                   Make<LoopConstruction>();
}

void JavaScriptGrammar::AddJumps() {
    auto& label = Rule(u"SimpleNameOnSameLine");
    // A line break ends the statement: in `break` with `a` on the next line, `a` is no label but a
    // statement. The plus turns the lambda into a plain function pointer, which is possible
    // because it captures nothing.
    label.SetCanMatchCallback(+[](ParserState& state) { return IsOnSameLine(state) && NextId(state) == Id::Identifier; });
    label = simpleName[u"name"] > AstFrom(u"name");
    auto& value = Rule(u"ExpressionOnSameLine");
    // The same for values: `return` with `a + b` on the next line returns nothing, and the sum is
    // a statement of its own. NeedsSemicolon agrees, as it asks for none before a new line.
    value.SetCanMatchCallback([this](ParserState& state) { return IsOnSameLine(state) && expression.CanMatch(state); });
    value = expression[u"value"] > AstFrom(u"value");

    breakStatement = T(Id::KeywordBreak) + label[u"label"].Optional() + semicolon >
                     Ast<BreakStatement>().SetProperty(&BreakStatement::label, AstFrom(u"label"));
    continueStatement = T(Id::KeywordContinue) + label[u"label"].Optional() + semicolon >
                        Ast<ContinueStatement>().SetProperty(&ContinueStatement::label, AstFrom(u"label"));
    returnStatement = T(Id::KeywordReturn) + value[u"value"].Optional() + semicolon >
                      Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));
    throwStatement = T(Id::KeywordThrow) + value[u"value"].Optional() + semicolon >
                     Ast<ThrowStatement>().SetProperty(&ThrowStatement::expression, AstFrom(u"value"));
}

void JavaScriptGrammar::AddModules() {
    auto& outerName = Rule(u"ModuleExportName", Name::JavaScriptIdentifierErrorAlias);
    // Names seen from outside a module may be strings, as in `export { a as "b c" }`.
    outerName = OneOf(simpleName, string);
    auto& name = Rule(u"ModuleName", Name::JavaScriptIdentifierErrorAlias);
    name = outerName[u"name"] + (T(Id::KeywordAs) + outerName[u"alias"].OnErrorContinue()).Optional() >
           Ast<ModuleName>()
               .SetProperty(&ModuleName::name, AstFrom(u"name"))
               .SetProperty(&ModuleName::alias, AstFrom(u"alias"));
    auto& names = Rule(u"ModuleNames");
    // A brace is not always a list of names. The callback refuses it behind `default`, so that
    // `export default { a: 1 }` leaves the brace to the declaration and is read as an object.
    names.SetCanMatchCallback(IsNameList);
    // This node only carries the names to the statement, which takes its children and not the node
    // itself.
    names = T(Id::OpenCurlyBrace) + ListOf(name, inBrackets)[u"names"] + CloseCurlyBrace() >
            Ast(u"ModuleNames", AstChildrenFrom(u"names"));
    auto& allNames = Rule(u"AllModuleNames");
    // Has an alias but no name: `* as a` sets the alias, and a bare `*` sets neither.
    allNames = T(Id::OperatorMultiplication) + (T(Id::KeywordAs) + outerName[u"alias"].OnErrorContinue()).Optional() >
               Ast<ModuleName>().SetProperty(&ModuleName::alias, AstFrom(u"alias"));
    auto& defaultName = Rule(u"DefaultModuleName");
    // `import a from` also fills only the alias, so in the tree it has the same fields set as `*
    // as a`.
    defaultName = simpleName[u"alias"] > Ast<ModuleName>().SetProperty(&ModuleName::alias, AstFrom(u"alias"));

    // All parts in front of the module are optional but keep this order, so one rule covers
    // `import "a"`, `import a, { b } from "c"` and `import * as a from "b"`. The names go into one
    // collection: the default one first, then the star, then the list.
    importStatement = T(Id::ReservedKeywordImport) + defaultName[u"default"].Optional() + T(Id::Comma).Optional() +
                          allNames[u"all"].Optional() + names[u"names"].Optional() + T(Id::KeywordFrom).Optional() +
                          string[u"module"].OnErrorContinue() + (T(Id::KeywordWith) + object[u"attributes"]).Optional() +
                          semicolon >
                      Ast<ImportStatement>()
                          .AddToCollectionProperty(&ImportStatement::names, AstFrom(u"default"), AstFrom(u"all"),
                                                   AstChildrenFrom(u"names"))
                          .SetProperty(&ImportStatement::module, AstFrom(u"module"))
                          .SetProperty(&ImportStatement::attributes, AstFrom(u"attributes"));

    auto& declaration = Rule(u"ExportedDeclaration", Name::JavaScriptStatementErrorAlias);
    // A declaration is tried only right behind `export` or `default`. After `export { a }` the
    // last token is the brace, so a statement that follows is not drawn into the export.
    declaration.SetCanMatchCallback(IsExportedHere);
    declaration = OneOf(functionDeclaration, classDeclaration, variables, expressionStatement);
    // The parts exclude each other by what they begin with and by the callbacks, not by the rule's
    // form. A variable or expression reads its own semicolon; NeedsSemicolon then sees it as the
    // last token and does not ask for a second one at the end.
    exportStatement = T(Id::ReservedKeywordExport) + T(Id::KeywordDefault).Optional() + allNames[u"all"].Optional() +
                          names[u"names"].Optional() +
                          (T(Id::KeywordFrom) + string[u"module"].OnErrorContinue() +
                           (T(Id::KeywordWith) + object[u"attributes"]).Optional())
                              .Optional() +
                          declaration[u"declaration"].Optional() + semicolon >
                      Ast<ExportStatement>()
                          .SetProperty(&ExportStatement::declaration, AstFrom(u"declaration"))
                          .AddToCollectionProperty(&ExportStatement::names, AstFrom(u"all"), AstChildrenFrom(u"names"))
                          .SetProperty(&ExportStatement::module, AstFrom(u"module"))
                          .SetProperty(&ExportStatement::attributes, AstFrom(u"attributes"));
}

}  // namespace

// Builds a whole new grammar on each call, with all its rules, whichever root is chosen.
base::Ref<Grammar> MakeJavaScriptGrammar(JavaScriptGrammarRootNonTerminal root) {
    return base::Make<JavaScriptGrammar>(root);
}

}  // namespace veltramond::languages::javascript
