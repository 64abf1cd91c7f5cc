/*
 * Defines the node types of the syntax tree, together with the kinds of literals and operators
 * that they store. Expressions and statements are separate branches below a common node base, and
 * lists and typed pointers lead from a parent to its children. Each struct names its fields twice,
 * once as members and once in its AST_NODE line, in the same order, so a new field belongs in both
 * places. Pointers start as null, and code that walks the tree has to expect that wherever the
 * language lets a part be left out.
 */
#pragma once

#include "veltramond/base/type.h"
#include "veltramond/languages/web/javascript/ast_node_ids.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/ast_node.h"

#include <string>

/// The nodes that the trees of JavaScript and JSON are made of. Names and values are read from the text when somebody asks.
namespace veltramond::languages::javascript {

// The three kinds of numbers follow the way they are written, as in `15`, `0xF` and `1.5`. Text in
// back quotes has no kind here, for it is a node type of its own.
enum class LiteralExpressionKind : uint8_t {
    None,
    Null,
    Boolean,
    DecimalInteger,
    HexadecimalInteger,
    Real,
    SingleQuoteString,
    DoubleQuoteString,
    RegularExpression,
};

// Shared by unary, binary and assignment nodes, so a kind alone does not tell which node holds it.
// Increment and decrement have separate kinds for before and after the operand, because the unary
// node has no other field for the side. Spread, `await` and `yield` are operators too and need no
// node types of their own.
enum class OperatorKind : uint8_t {
    None,
    Addition,
    Subtraction,
    Multiplication,
    Division,
    Modulus,
    BitwiseAnd,
    BitwiseOr,
    ExclusiveOr,
    Negation,
    OnesComplement,
    LessThan,
    GreaterThan,
    PreIncrement,
    PreDecrement,
    PostIncrement,
    PostDecrement,
    LeftShift,
    RightShift,
    ZeroFillRightShift,
    ValueEquality,
    ValueInequality,
    StrictValueEquality,
    StrictValueInequality,
    LessThanOrEqual,
    GreaterThanOrEqual,
    ConditionalOr,
    ConditionalAnd,
    InstanceOf,
    In,
    Delete,
    Void,
    TypeOf,
    Exponentiation,
    NullCoalescing,
    Spread,
    Await,
    Yield,
};

}  // namespace veltramond::languages::javascript

// These numbers are written by hand and have to match the order of the enumerators above. An
// enumerator put in the middle shifts all that follow: one new kind before Yield would turn its 37
// into 38. The namespace is closed around these lines, so the types are named in full.
ENUMERATION(veltramond::languages::javascript::LiteralExpressionKind, u"LiteralExpressionKind", {u"None", 0}, {u"Null", 1},
            {u"Boolean", 2}, {u"DecimalInteger", 3}, {u"HexadecimalInteger", 4}, {u"Real", 5}, {u"SingleQuoteString", 6},
            {u"DoubleQuoteString", 7}, {u"RegularExpression", 8})
ENUMERATION(veltramond::languages::javascript::OperatorKind, u"OperatorKind", {u"None", 0}, {u"Addition", 1},
            {u"Subtraction", 2}, {u"Multiplication", 3}, {u"Division", 4}, {u"Modulus", 5}, {u"BitwiseAnd", 6},
            {u"BitwiseOr", 7}, {u"ExclusiveOr", 8}, {u"Negation", 9}, {u"OnesComplement", 10}, {u"LessThan", 11},
            {u"GreaterThan", 12}, {u"PreIncrement", 13}, {u"PreDecrement", 14}, {u"PostIncrement", 15},
            {u"PostDecrement", 16}, {u"LeftShift", 17}, {u"RightShift", 18}, {u"ZeroFillRightShift", 19},
            {u"ValueEquality", 20}, {u"ValueInequality", 21}, {u"StrictValueEquality", 22}, {u"StrictValueInequality", 23},
            {u"LessThanOrEqual", 24}, {u"GreaterThanOrEqual", 25}, {u"ConditionalOr", 26}, {u"ConditionalAnd", 27},
            {u"InstanceOf", 28}, {u"In", 29}, {u"Delete", 30}, {u"Void", 31}, {u"TypeOf", 32}, {u"Exponentiation", 33},
            {u"NullCoalescing", 34}, {u"Spread", 35}, {u"Await", 36}, {u"Yield", 37})

namespace veltramond::languages::javascript {

// What everything else derives from

struct Expression : text::parsing::AstNodeBase {
    // Adds no fields. A pointer of this type takes whatever kind of expression the source has in
    // that place.
    AST_NODE(Expression, AstNodeBase, JavaScriptAstNodeId::Expression)
};

// What the lists of a program and of a function body hold. Expressions do not derive from it, so
// they need an ExpressionStatement around them to stand in such a list.
struct SourceElement : text::parsing::AstNodeBase {
    AST_NODE(SourceElement, AstNodeBase, JavaScriptAstNodeId::SourceElement)
};

// Narrower than SourceElement: blocks, loops and branches take only this type as their children.
struct Statement : SourceElement {
    AST_NODE(Statement, SourceElement, JavaScriptAstNodeId::Statement)
};

// Names and literals

struct LiteralExpression final : Expression {
    // Only the kind is stored. The value of a number or a text has to be worked out from the
    // source.
    AST_NODE(LiteralExpression, Expression, JavaScriptAstNodeId::LiteralExpression, kind, isJsonText)
    LiteralExpressionKind kind = LiteralExpressionKind::None;
    // Decides in StringValue whether quotes and escapes are resolved. The five characters `"a\n"`
    // become two with the flag, an `a` and a line feed, and stay five without it.
    bool isJsonText = false;

    /// As it is written; of a text in JSON, the characters that it stands for.
    std::u16string StringValue() const;
};

struct SimpleName final : Expression {
    // Needs no flag for JSON: a name in JavaScript cannot begin with a double quote, so Text can
    // tell a quoted name by its first character.
    AST_NODE(SimpleName, Expression, JavaScriptAstNodeId::SimpleName)
    /// As it is written; of a text in JSON, without quotes and escapes.
    std::u16string Text() const;
};

/// `this`, and words that stand for an object in the same way: `super`, `new.target`, `import.meta`.
struct InstanceExpression final : Expression {
    AST_NODE(InstanceExpression, Expression, JavaScriptAstNodeId::InstanceExpression)
};

/// A text in back quotes, with the code in it.
struct TemplateExpression final : Expression {
    // Only the pieces of code are children. The plain text between them has no nodes.
    AST_NODE(TemplateExpression, Expression, JavaScriptAstNodeId::TemplateExpression, childExpressions)
    text::parsing::AstList<Expression*> childExpressions;
};

// Functions

struct FunctionBody final : text::parsing::AstNodeBase {
    // Used by functions and by members alike, so code that handles a body need not know its owner.
    AST_NODE(FunctionBody, AstNodeBase, JavaScriptAstNodeId::FunctionBody, sourceElements)
    text::parsing::AstList<SourceElement*> sourceElements;
};

struct ParameterDeclaration final : text::parsing::AstNodeBase {
    AST_NODE(ParameterDeclaration, AstNodeBase, JavaScriptAstNodeId::ParameterDeclaration, name, initializer)
    /// A name, or an object or array whose items are taken apart.
    Expression* name = nullptr;
    // The default value, as the 2 in `(a = 2)`. Null if there is none.
    Expression* initializer = nullptr;
};

// The form that stands as a statement. FunctionExpression repeats its fields because the two have
// different bases and one type could not serve in both places.
struct FunctionDeclaration final : Statement {
    AST_NODE(FunctionDeclaration, Statement, JavaScriptAstNodeId::FunctionDeclaration, name, parameters, body)
    SimpleName* name = nullptr;
    text::parsing::AstList<ParameterDeclaration*> parameters;
    FunctionBody* body = nullptr;
};

// A function used as a value. Its name is often missing, as in `x = function () {}` and in every
// arrow function.
struct FunctionExpression final : Expression {
    AST_NODE(FunctionExpression, Expression, JavaScriptAstNodeId::FunctionExpression, name, parameters, body, result)
    SimpleName* name = nullptr;
    text::parsing::AstList<ParameterDeclaration*> parameters;
    // Null where `result` is used: `x => x + 1` has a result, `x => { return x + 1; }` has a body.
    // Whoever looks for the code of a function has to check both.
    FunctionBody* body = nullptr;
    /// Of an arrow function without a body: the value that it returns.
    Expression* result = nullptr;
};

// Objects, arrays and classes

struct ArrayInitializerExpression final : Expression {
    AST_NODE(ArrayInitializerExpression, Expression, JavaScriptAstNodeId::ArrayInitializerExpression, initializers)
    text::parsing::AstList<Expression*> initializers;
};

/// A member of an object or a class: a value, or a function with parameters and a body.
struct PropertyDeclaration final : text::parsing::AstNodeBase {
    // The name is an expression because it can be more than a word: a text, a number, or something
    // computed as in `[key]: 1`.
    AST_NODE(PropertyDeclaration, AstNodeBase, JavaScriptAstNodeId::PropertyDeclaration, name, parameters, initializer, body)
    Expression* name = nullptr;
    // An empty list does not mean that the member is a value, for `f() {}` has no parameters
    // either. The body tells them apart.
    text::parsing::AstList<ParameterDeclaration*> parameters;
    Expression* initializer = nullptr;
    FunctionBody* body = nullptr;
};

// Has the same type of members as a class, so both can be handled by the same code.
struct ObjectInitializerExpression final : Expression {
    AST_NODE(ObjectInitializerExpression, Expression, JavaScriptAstNodeId::ObjectInitializerExpression, members)
    text::parsing::AstList<PropertyDeclaration*> members;
};

// Kept apart from ClassExpression for the same reason as the two kinds of functions: one is a
// statement, the other a value.
struct ClassDeclaration final : Statement {
    AST_NODE(ClassDeclaration, Statement, JavaScriptAstNodeId::ClassDeclaration, name, baseClass, members)
    SimpleName* name = nullptr;
    // An expression and not just a name, since `extends` also accepts a call, as in `extends
    // Mixin(Base)`. Null without `extends`.
    Expression* baseClass = nullptr;
    text::parsing::AstList<PropertyDeclaration*> members;
};

struct ClassExpression final : Expression {
    AST_NODE(ClassExpression, Expression, JavaScriptAstNodeId::ClassExpression, name, baseClass, members)
    SimpleName* name = nullptr;
    Expression* baseClass = nullptr;
    text::parsing::AstList<PropertyDeclaration*> members;
};

// Operations

/// With an operator, the one that is applied before the value is stored.
struct AssignmentExpression final : Expression {
    AST_NODE(AssignmentExpression, Expression, JavaScriptAstNodeId::AssignmentExpression, leftExpression, operatorKind,
             rightExpression)
    Expression* leftExpression = nullptr;
    // Stays None for `x = 2`, and is Addition for `x += 2`.
    OperatorKind operatorKind = OperatorKind::None;
    Expression* rightExpression = nullptr;
};

// Precedence shows only in the nesting. For `a + b * c` the outer node is the Addition, and its
// right side is the Multiplication.
struct BinaryOperatorExpression final : Expression {
    AST_NODE(BinaryOperatorExpression, Expression, JavaScriptAstNodeId::BinaryOperatorExpression, leftExpression,
             operatorKind, rightExpression)
    Expression* leftExpression = nullptr;
    OperatorKind operatorKind = OperatorKind::None;
    Expression* rightExpression = nullptr;
};

// Whether the operator stands before or behind its operand follows from the kind alone.
struct UnaryOperatorExpression final : Expression {
    AST_NODE(UnaryOperatorExpression, Expression, JavaScriptAstNodeId::UnaryOperatorExpression, operatorKind,
             childExpression)
    OperatorKind operatorKind = OperatorKind::None;
    Expression* childExpression = nullptr;
};

struct ConditionalExpression final : Expression {
    AST_NODE(ConditionalExpression, Expression, JavaScriptAstNodeId::ConditionalExpression, conditionExpression,
             trueExpression, falseExpression)
    Expression* conditionExpression = nullptr;
    Expression* trueExpression = nullptr;
    Expression* falseExpression = nullptr;
};

// One flat list: `a, b, c` has three children and not two nested pairs. The value of the whole is
// that of the last.
struct SequenceExpression final : Expression {
    AST_NODE(SequenceExpression, Expression, JavaScriptAstNodeId::SequenceExpression, childExpressions)
    text::parsing::AstList<Expression*> childExpressions;
};

// Parentheses stay in the tree. Code that tests for a certain type of expression has to look
// through this node first, or `(a)` will not be taken for a name.
struct ParenthesizedExpression final : Expression {
    AST_NODE(ParenthesizedExpression, Expression, JavaScriptAstNodeId::ParenthesizedExpression, childExpression)
    Expression* childExpression = nullptr;
};

// A wrapper and no Expression itself, so a walk from a call to a value takes one more step.
struct Argument final : text::parsing::AstNodeBase {
    AST_NODE(Argument, AstNodeBase, JavaScriptAstNodeId::Argument, expression)
    Expression* expression = nullptr;
};

/// Also a text in back quotes behind a function: that is its argument.
struct InvocationExpression final : Expression {
    // Calls nest through the target: in `a.b(c)` it is the MemberAccess for `a.b`, and in
    // `f(1)(2)` it is the call `f(1)`.
    AST_NODE(InvocationExpression, Expression, JavaScriptAstNodeId::InvocationExpression, targetExpression, arguments)
    Expression* targetExpression = nullptr;
    text::parsing::AstList<Argument*> arguments;
};

struct MemberAccess final : Expression {
    AST_NODE(MemberAccess, Expression, JavaScriptAstNodeId::MemberAccess, targetExpression, name)
    Expression* targetExpression = nullptr;
    // Typed as Expression, so check that it is a SimpleName before asking for its Text.
    Expression* name = nullptr;
};

struct ObjectCreationExpression final : Expression {
    AST_NODE(ObjectCreationExpression, Expression, JavaScriptAstNodeId::ObjectCreationExpression, type, arguments)
    Expression* type = nullptr;
    // Empty for `new Date` as well as for `new Date()`. The tree does not tell the two apart.
    text::parsing::AstList<Argument*> arguments;
};

// Variables

struct VariableDeclaration final : text::parsing::AstNodeBase {
    AST_NODE(VariableDeclaration, AstNodeBase, JavaScriptAstNodeId::VariableDeclaration, name, initializer)
    /// A name, or an object or array whose items are taken apart.
    Expression* name = nullptr;
    // Null for a variable without a value, as in `let a;`.
    Expression* initializer = nullptr;
};

// Lets variables be declared where only an expression fits: the start of a ForStatement is an
// Expression pointer, and `let i = 0` has to go there.
struct VariableDeclarationExpression final : Expression {
    AST_NODE(VariableDeclarationExpression, Expression, JavaScriptAstNodeId::VariableDeclarationExpression, declarations)
    text::parsing::AstList<VariableDeclaration*> declarations;
};

// Neither this nor the expression form stores whether `var`, `let` or `const` was written. That
// has to be read from the text.
struct VariableStatement final : Statement {
    AST_NODE(VariableStatement, Statement, JavaScriptAstNodeId::VariableStatement, declarations)
    text::parsing::AstList<VariableDeclaration*> declarations;
};

// Statements

struct CompilationUnit final : text::parsing::AstNodeBase {
    AST_NODE(CompilationUnit, AstNodeBase, JavaScriptAstNodeId::CompilationUnit, sourceElements)
    text::parsing::AstList<SourceElement*> sourceElements;
};

// The list has another element type than that of a FunctionBody, so code for both cannot simply
// pass one in place of the other.
struct BlockStatement final : Statement {
    AST_NODE(BlockStatement, Statement, JavaScriptAstNodeId::BlockStatement, childStatements)
    text::parsing::AstList<Statement*> childStatements;
};

struct ExpressionStatement final : Statement {
    AST_NODE(ExpressionStatement, Statement, JavaScriptAstNodeId::ExpressionStatement, expression)
    Expression* expression = nullptr;
};

struct IfStatement final : Statement {
    AST_NODE(IfStatement, Statement, JavaScriptAstNodeId::IfStatement, conditionExpression, trueStatement, falseStatement)
    Expression* conditionExpression = nullptr;
    Statement* trueStatement = nullptr;
    // Null without `else`. An `else if` has no form of its own: it is another IfStatement in this
    // place.
    Statement* falseStatement = nullptr;
};

// The fields follow the text, so the body comes before the condition here and after it in
// WhileStatement.
struct DoStatement final : Statement {
    AST_NODE(DoStatement, Statement, JavaScriptAstNodeId::DoStatement, childStatement, conditionExpression)
    Statement* childStatement = nullptr;
    Expression* conditionExpression = nullptr;
};

struct WhileStatement final : Statement {
    AST_NODE(WhileStatement, Statement, JavaScriptAstNodeId::WhileStatement, conditionExpression, childStatement)
    Expression* conditionExpression = nullptr;
    Statement* childStatement = nullptr;
};

// Each of the three parts in the parentheses may be missing: in `for (;;)` there is none. A
// missing condition counts as true.
struct ForStatement final : Statement {
    AST_NODE(ForStatement, Statement, JavaScriptAstNodeId::ForStatement, initializerExpression, conditionExpression,
             iteratorExpression, childStatement)
    Expression* initializerExpression = nullptr;
    Expression* conditionExpression = nullptr;
    Expression* iteratorExpression = nullptr;
    Statement* childStatement = nullptr;
};

/// `for (element in object)`, and `for (element of items)`.
struct ForEachStatement final : Statement {
    AST_NODE(ForEachStatement, Statement, JavaScriptAstNodeId::ForEachStatement, elementExpression, enumerableExpression,
             childStatement)
    Expression* elementExpression = nullptr;
    // No field tells `in` from `of`, though the first gives keys and the second values. Code that
    // cares has to look at the text.
    Expression* enumerableExpression = nullptr;
    Statement* childStatement = nullptr;
};

// Without a label it leaves the nearest loop or switch. With one, only the name is stored here and
// no link to the LabeledStatement, which has to be searched among the parents.
struct BreakStatement final : Statement {
    AST_NODE(BreakStatement, Statement, JavaScriptAstNodeId::BreakStatement, label)
    SimpleName* label = nullptr;
};

// Unlike `break`, it passes over an enclosing switch and goes on with a loop.
struct ContinueStatement final : Statement {
    AST_NODE(ContinueStatement, Statement, JavaScriptAstNodeId::ContinueStatement, label)
    SimpleName* label = nullptr;
};

struct ReturnStatement final : Statement {
    // Null for a plain `return;`, which gives back undefined.
    AST_NODE(ReturnStatement, Statement, JavaScriptAstNodeId::ReturnStatement, expression)
    Expression* expression = nullptr;
};

struct ThrowStatement final : Statement {
    AST_NODE(ThrowStatement, Statement, JavaScriptAstNodeId::ThrowStatement, expression)
    Expression* expression = nullptr;
};

// Names in the child statement may mean members of the object, so the scopes around them do not
// settle what they refer to.
struct WithStatement final : Statement {
    AST_NODE(WithStatement, Statement, JavaScriptAstNodeId::WithStatement, expression, childStatement)
    Expression* expression = nullptr;
    Statement* childStatement = nullptr;
};

/// The label of `default` is no expression.
struct SwitchSection final : text::parsing::AstNodeBase {
    // Labels without code between them can share a section, as in `case 1: case 2: f();`. A
    // `default` adds nothing to this list, so counting labels does not show whether one is there.
    AST_NODE(SwitchSection, AstNodeBase, JavaScriptAstNodeId::SwitchSection, labels, statements)
    text::parsing::AstList<Expression*> labels;
    // Without a `break` at the end, control runs on into the next section.
    text::parsing::AstList<Statement*> statements;
};

struct SwitchStatement final : Statement {
    AST_NODE(SwitchStatement, Statement, JavaScriptAstNodeId::SwitchStatement, expression, sections)
    Expression* expression = nullptr;
    text::parsing::AstList<SwitchSection*> sections;
};

// Labels can be stacked: in `a: b: while (x) {}` the child of `a` is the LabeledStatement of `b`.
struct LabeledStatement final : Statement {
    AST_NODE(LabeledStatement, Statement, JavaScriptAstNodeId::LabeledStatement, label, childStatement)
    SimpleName* label = nullptr;
    Statement* childStatement = nullptr;
};

struct CatchClause final : text::parsing::AstNodeBase {
    // Null for `catch {`. The type is shared with variables because the caught value can be taken
    // apart too, as in `catch ({ message })`.
    AST_NODE(CatchClause, AstNodeBase, JavaScriptAstNodeId::CatchClause, variableDeclaration, catchBlock)
    VariableDeclaration* variableDeclaration = nullptr;
    BlockStatement* catchBlock = nullptr;
};

struct TryStatement final : Statement {
    AST_NODE(TryStatement, Statement, JavaScriptAstNodeId::TryStatement, tryBlock, catchClauses, finallyBlock)
    BlockStatement* tryBlock = nullptr;
    // The language allows one clause at most, although this is a list. If it is empty, a complete
    // statement has a `finally`.
    text::parsing::AstList<CatchClause*> catchClauses;
    BlockStatement* finallyBlock = nullptr;
};

struct DebuggerStatement final : Statement {
    AST_NODE(DebuggerStatement, Statement, JavaScriptAstNodeId::DebuggerStatement)
};

// Modules

/// A name that crosses the border of a module, and the one that it has on the other side.
struct ModuleName final : text::parsing::AstNodeBase {
    // Both are expressions, for a module may also use a text as a name, as in `import { "a-b" as c
    // }`.
    AST_NODE(ModuleName, AstNodeBase, JavaScriptAstNodeId::ModuleName, name, alias)
    Expression* name = nullptr;
    Expression* alias = nullptr;
};

// `import "m"` only runs the module: it has no names, so an empty list is no sign of a broken
// statement.
struct ImportStatement final : Statement {
    AST_NODE(ImportStatement, Statement, JavaScriptAstNodeId::ImportStatement, names, module, attributes)
    text::parsing::AstList<ModuleName*> names;
    Expression* module = nullptr;
    // The object behind `with`, as in `with { type: "json" }`.
    Expression* attributes = nullptr;
};

/// What is exported stands here or is listed by name; with a module, it comes from there.
struct ExportStatement final : Statement {
    // The fields tell the forms apart. `export const a = 1` has a declaration, `export { a }` has
    // names, and `export { a } from "m"` has names and a module; in the last, `a` need not exist
    // in this text.
    AST_NODE(ExportStatement, Statement, JavaScriptAstNodeId::ExportStatement, declaration, names, module, attributes)
    Statement* declaration = nullptr;
    text::parsing::AstList<ModuleName*> names;
    Expression* module = nullptr;
    Expression* attributes = nullptr;
};

/// What a JSON text in double quotes stands for. Escapes that are none are dropped.
std::u16string UnescapeString(std::u16string_view text);

}  // namespace veltramond::languages::javascript
