#pragma once

#include "veltramond/base/type.h"
#include "veltramond/languages/python/syntax/ast_node_ids.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/ast_node.h"

#include <optional>
#include <string>
#include <string_view>

/// The nodes that the trees of Python are made of. Unfinished code leaves fields empty. Children come in the order of the
/// fields, which is not always that of the text.
namespace veltramond::languages::python {

enum class ArgumentKind : uint8_t {
    Normal,
    /// `*items`
    Tuple,
    /// `**names`
    Dictionary,
};

enum class ParameterKind : uint8_t {
    Normal,
    /// `*rest`, or a lone star
    Tuple,
    /// `**names`
    Dictionary,
};

enum class OperatorKind : uint8_t {
    None,
    Addition,
    Subtraction,
    Multiplication,
    Power,
    Division,
    FloorDivision,
    Modulus,
    BitwiseAnd,
    BitwiseOr,
    ExclusiveOr,
    Negation,
    OnesComplement,
    LessThan,
    GreaterThan,
    LeftShift,
    RightShift,
    ValueEquality,
    ValueInequality,
    ReferenceEquality,
    ReferenceInequality,
    LessThanOrEqual,
    GreaterThanOrEqual,
    ConditionalOr,
    ConditionalAnd,
    In,
    NotIn,
    MatrixMultiplication,
};

enum class LiteralExpressionKind : uint8_t {
    None,
    BinaryInteger,
    Bytes,
    /// A text with code in it.
    ConcatenatedString,
    DecimalInteger,
    DoubleQuoteLongString,
    DoubleQuoteString,
    HexadecimalInteger,
    Imaginary,
    OctalInteger,
    Real,
    SingleQuoteLongString,
    SingleQuoteString,
};

}  // namespace veltramond::languages::python

ENUMERATION(veltramond::languages::python::ArgumentKind, u"ArgumentKind", {u"Normal", 0}, {u"Tuple", 1}, {u"Dictionary", 2})
ENUMERATION(veltramond::languages::python::ParameterKind, u"ParameterKind", {u"Normal", 0}, {u"Tuple", 1},
            {u"Dictionary", 2})
ENUMERATION(veltramond::languages::python::OperatorKind, u"OperatorKind", {u"None", 0}, {u"Addition", 1},
            {u"Subtraction", 2}, {u"Multiplication", 3}, {u"Power", 4}, {u"Division", 5}, {u"FloorDivision", 6},
            {u"Modulus", 7}, {u"BitwiseAnd", 8}, {u"BitwiseOr", 9}, {u"ExclusiveOr", 10}, {u"Negation", 11},
            {u"OnesComplement", 12}, {u"LessThan", 13}, {u"GreaterThan", 14}, {u"LeftShift", 15}, {u"RightShift", 16},
            {u"ValueEquality", 17}, {u"ValueInequality", 18}, {u"ReferenceEquality", 19}, {u"ReferenceInequality", 20},
            {u"LessThanOrEqual", 21}, {u"GreaterThanOrEqual", 22}, {u"ConditionalOr", 23}, {u"ConditionalAnd", 24},
            {u"In", 25}, {u"NotIn", 26}, {u"MatrixMultiplication", 27})
ENUMERATION(veltramond::languages::python::LiteralExpressionKind, u"LiteralExpressionKind", {u"None", 0},
            {u"BinaryInteger", 1}, {u"Bytes", 2}, {u"ConcatenatedString", 3}, {u"DecimalInteger", 4},
            {u"DoubleQuoteLongString", 5}, {u"DoubleQuoteString", 6}, {u"HexadecimalInteger", 7}, {u"Imaginary", 8},
            {u"OctalInteger", 9}, {u"Real", 10}, {u"SingleQuoteLongString", 11}, {u"SingleQuoteString", 12})

namespace veltramond::languages::python {

// What everything else derives from

struct Expression : text::parsing::AstNodeBase {
    AST_NODE(Expression, AstNodeBase, PythonAstNodeId::Expression)
};

struct Statement : text::parsing::AstNodeBase {
    AST_NODE(Statement, AstNodeBase, PythonAstNodeId::Statement)
};

// Names and literals

struct SimpleName final : Expression {
    AST_NODE(SimpleName, Expression, PythonAstNodeId::SimpleName, text)
    std::u16string_view text;

    /// `SimpleName: "x"`
    std::optional<std::u16string> Value() const override;
};

/// The name of a module, or of something in it, and the one that it gets here.
struct BoundName final : Expression {
    AST_NODE(BoundName, Expression, PythonAstNodeId::BoundName, original, binding)
    /// As it is written, without blanks: "os.path", "..shapes".
    std::u16string_view original;
    /// What stands behind `as`.
    std::u16string_view binding;

    /// The name up to the first dot.
    std::u16string_view ResolvedFirstName() const { return original.substr(0, original.find(u'.')); }
    /// The name that the code below knows: `import os.path` binds "os".
    std::u16string_view ResolvedBinding() const { return binding.empty() ? ResolvedFirstName() : binding; }
    /// `BoundName: "os.path as p"`
    std::optional<std::u16string> Value() const override;
};

struct LiteralExpression final : Expression {
    AST_NODE(LiteralExpression, Expression, PythonAstNodeId::LiteralExpression, kind, childExpressions)
    LiteralExpressionKind kind = LiteralExpressionKind::None;
    /// The code in a text.
    text::parsing::AstList<Expression*> childExpressions;

    /// As it is written, with prefix and quotes.
    std::u16string StringValue() const { return SourceText(); }
};

struct Ellipsis final : Expression {
    AST_NODE(Ellipsis, Expression, PythonAstNodeId::Ellipsis)
};

// Operations

struct BinaryOperatorExpression final : Expression {
    AST_NODE(BinaryOperatorExpression, Expression, PythonAstNodeId::BinaryOperatorExpression, leftExpression, operatorKind,
             rightExpression)
    Expression* leftExpression = nullptr;
    /// Texts that stand side by side are an addition.
    OperatorKind operatorKind = OperatorKind::None;
    Expression* rightExpression = nullptr;
};

struct UnaryOperatorExpression final : Expression {
    AST_NODE(UnaryOperatorExpression, Expression, PythonAstNodeId::UnaryOperatorExpression, operatorKind, childExpression)
    OperatorKind operatorKind = OperatorKind::None;
    Expression* childExpression = nullptr;
};

struct ConditionalExpression final : Expression {
    AST_NODE(ConditionalExpression, Expression, PythonAstNodeId::ConditionalExpression, conditionExpression, trueExpression,
             falseExpression)
    Expression* conditionExpression = nullptr;
    Expression* trueExpression = nullptr;
    Expression* falseExpression = nullptr;
};

/// A value that gets a name where it stands: `target := value` and, in brackets, `value as target`.
struct NamedExpression final : Expression {
    AST_NODE(NamedExpression, Expression, PythonAstNodeId::NamedExpression, targetExpression, valueExpression)
    Expression* targetExpression = nullptr;
    Expression* valueExpression = nullptr;
};

/// `*items`
struct StarExpression final : Expression {
    AST_NODE(StarExpression, Expression, PythonAstNodeId::StarExpression, childExpression)
    Expression* childExpression = nullptr;
};

struct YieldExpression final : Expression {
    AST_NODE(YieldExpression, Expression, PythonAstNodeId::YieldExpression, childExpression, useSubiterator)
    Expression* childExpression = nullptr;
    /// `yield from`
    bool useSubiterator = false;
};

/// Version 2 has back quotes for the text of a value.
struct StringConversionExpression final : Expression {
    AST_NODE(StringConversionExpression, Expression, PythonAstNodeId::StringConversionExpression, childExpression)
    Expression* childExpression = nullptr;
};

// Brackets

struct ParenthesizedExpression final : Expression {
    AST_NODE(ParenthesizedExpression, Expression, PythonAstNodeId::ParenthesizedExpression, childExpression)
    Expression* childExpression = nullptr;
};

/// With or without parentheses.
struct TupleExpression final : Expression {
    AST_NODE(TupleExpression, Expression, PythonAstNodeId::TupleExpression, items)
    text::parsing::AstList<Expression*> items;
};

struct ListExpression final : Expression {
    AST_NODE(ListExpression, Expression, PythonAstNodeId::ListExpression, items)
    text::parsing::AstList<Expression*> items;
};

struct SetExpression final : Expression {
    AST_NODE(SetExpression, Expression, PythonAstNodeId::SetExpression, items)
    text::parsing::AstList<Expression*> items;
};

struct KeyValueExpression final : Expression {
    AST_NODE(KeyValueExpression, Expression, PythonAstNodeId::KeyValueExpression, keyExpression, valueExpression)
    Expression* keyExpression = nullptr;
    Expression* valueExpression = nullptr;
};

/// Holds keys with values, and whole dictionaries as star expressions.
struct DictionaryExpression final : Expression {
    AST_NODE(DictionaryExpression, Expression, PythonAstNodeId::DictionaryExpression, items)
    text::parsing::AstList<Expression*> items;
};

// Comprehensions

/// A clause holds the one behind it.
struct ComprehensionClauseBase : text::parsing::AstNodeBase {
    AST_NODE(ComprehensionClauseBase, AstNodeBase, PythonAstNodeId::ComprehensionClauseBase, nextClause)
    ComprehensionClauseBase* nextClause = nullptr;
};

struct ComprehensionFor final : ComprehensionClauseBase {
    AST_NODE(ComprehensionFor, ComprehensionClauseBase, PythonAstNodeId::ComprehensionFor, elementExpression,
             enumerableExpression)
    Expression* elementExpression = nullptr;
    Expression* enumerableExpression = nullptr;
};

struct ComprehensionIf final : ComprehensionClauseBase {
    AST_NODE(ComprehensionIf, ComprehensionClauseBase, PythonAstNodeId::ComprehensionIf, conditionExpression)
    Expression* conditionExpression = nullptr;
};

/// The only item of the list, set or dictionary that it makes.
struct ComprehensionExpression final : Expression {
    AST_NODE(ComprehensionExpression, Expression, PythonAstNodeId::ComprehensionExpression, childExpression, clause)
    Expression* childExpression = nullptr;
    ComprehensionClauseBase* clause = nullptr;
};

/// A comprehension in parentheses, or one that is an argument.
struct GeneratorExpression final : Expression {
    AST_NODE(GeneratorExpression, Expression, PythonAstNodeId::GeneratorExpression, childExpression)
    Expression* childExpression = nullptr;
};

// Members, calls and indices

struct AttributeReferenceExpression final : Expression {
    AST_NODE(AttributeReferenceExpression, Expression, PythonAstNodeId::AttributeReferenceExpression, targetExpression, name)
    Expression* targetExpression = nullptr;
    SimpleName* name = nullptr;
};

struct Argument final : text::parsing::AstNodeBase {
    AST_NODE(Argument, AstNodeBase, PythonAstNodeId::Argument, name, expression, kind)
    SimpleName* name = nullptr;
    Expression* expression = nullptr;
    ArgumentKind kind = ArgumentKind::Normal;
};

struct InvocationExpression final : Expression {
    AST_NODE(InvocationExpression, Expression, PythonAstNodeId::InvocationExpression, targetExpression, arguments)
    Expression* targetExpression = nullptr;
    text::parsing::AstList<Argument*> arguments;
};

/// `items[index]`; several indices are a tuple.
struct SubscriptionExpression final : Expression {
    AST_NODE(SubscriptionExpression, Expression, PythonAstNodeId::SubscriptionExpression, targetExpression, indexExpression)
    Expression* targetExpression = nullptr;
    Expression* indexExpression = nullptr;
};

struct SliceItem final : text::parsing::AstNodeBase {
    AST_NODE(SliceItem, AstNodeBase, PythonAstNodeId::SliceItem, lowerBoundExpression, upperBoundExpression,
             strideExpression, hasFirstColon, hasSecondColon)
    Expression* lowerBoundExpression = nullptr;
    Expression* upperBoundExpression = nullptr;
    Expression* strideExpression = nullptr;
    bool hasFirstColon = false;
    bool hasSecondColon = false;
};

/// `items[first:last]`
struct SliceExpression final : Expression {
    AST_NODE(SliceExpression, Expression, PythonAstNodeId::SliceExpression, targetExpression, items)
    Expression* targetExpression = nullptr;
    text::parsing::AstList<SliceItem*> items;
};

// Functions and classes

struct Parameter final : text::parsing::AstNodeBase {
    AST_NODE(Parameter, AstNodeBase, PythonAstNodeId::Parameter, name, childParameters, initializerExpression,
             annotationExpression, kind)
    SimpleName* name = nullptr;
    /// Version 2 takes tuples apart: `def f(a, (b, c))`.
    text::parsing::AstList<Parameter*> childParameters;
    Expression* initializerExpression = nullptr;
    Expression* annotationExpression = nullptr;
    ParameterKind kind = ParameterKind::Normal;
};

struct LambdaExpression final : Expression {
    AST_NODE(LambdaExpression, Expression, PythonAstNodeId::LambdaExpression, parameters, childExpression)
    text::parsing::AstList<Parameter*> parameters;
    Expression* childExpression = nullptr;
};

struct BlockStatement final : Statement {
    AST_NODE(BlockStatement, Statement, PythonAstNodeId::BlockStatement, childStatements)
    text::parsing::AstList<Statement*> childStatements;
};

/// Calls and plain names have a name here, with its dots, and arguments. Other decorators are just there.
struct Decorator final : text::parsing::AstNodeBase {
    AST_NODE(Decorator, AstNodeBase, PythonAstNodeId::Decorator, name, arguments)
    SimpleName* name = nullptr;
    text::parsing::AstList<Argument*> arguments;
};

struct DeclarationBase : Statement {
    AST_NODE(DeclarationBase, Statement, PythonAstNodeId::DeclarationBase, name, decorators, typeParameters, body)
    SimpleName* name = nullptr;
    text::parsing::AstList<Decorator*> decorators;
    text::parsing::AstList<Parameter*> typeParameters;
    /// Begins behind the colon.
    BlockStatement* body = nullptr;

    /// `property` is meant by `@property` and by `@abc.property`.
    bool HasDecoratorLike(std::u16string_view ending) const;
};

struct ClassDeclaration final : DeclarationBase {
    AST_NODE(ClassDeclaration, DeclarationBase, PythonAstNodeId::ClassDeclaration, inheritance)
    /// The base classes.
    text::parsing::AstList<Expression*> inheritance;
};

struct FunctionDeclaration final : DeclarationBase {
    AST_NODE(FunctionDeclaration, DeclarationBase, PythonAstNodeId::FunctionDeclaration, parameters,
             returnAnnotationExpression)
    text::parsing::AstList<Parameter*> parameters;
    Expression* returnAnnotationExpression = nullptr;

    /// The class in whose body the function stands; null for one that stands deeper, such as behind an `if`.
    ClassDeclaration* DeclaringClass() const;
    bool IsMethod() const { return DeclaringClass() != nullptr; }
    bool IsClassMethod() const { return HasDecorator(u"classmethod"); }
    bool IsStaticMethod() const { return HasDecorator(u"staticmethod"); }

private:
    bool HasDecorator(std::u16string_view decoratorName) const;
};

// Simple statements

struct CompilationUnit final : text::parsing::AstNodeBase {
    AST_NODE(CompilationUnit, AstNodeBase, PythonAstNodeId::CompilationUnit, statements)
    text::parsing::AstList<Statement*> statements;
};

struct ExpressionStatement final : Statement {
    AST_NODE(ExpressionStatement, Statement, PythonAstNodeId::ExpressionStatement, expression)
    Expression* expression = nullptr;
};

/// With an operator, the one that is applied before the value is stored. An annotated name may have no value.
struct AssignmentStatement final : Statement {
    AST_NODE(AssignmentStatement, Statement, PythonAstNodeId::AssignmentStatement, leftExpression, annotationExpression,
             rightExpression, operatorKind, hasSeveralTargets)
    Expression* leftExpression = nullptr;
    Expression* annotationExpression = nullptr;
    Expression* rightExpression = nullptr;
    OperatorKind operatorKind = OperatorKind::None;
    /// In `a = b = value`, the left side is a tuple of targets, and each of them gets the whole value.
    bool hasSeveralTargets = false;
};

struct AssertStatement final : Statement {
    AST_NODE(AssertStatement, Statement, PythonAstNodeId::AssertStatement, conditionExpression, messageExpression)
    Expression* conditionExpression = nullptr;
    Expression* messageExpression = nullptr;
};

struct DeleteStatement final : Statement {
    AST_NODE(DeleteStatement, Statement, PythonAstNodeId::DeleteStatement, expression)
    Expression* expression = nullptr;
};

struct PassStatement final : Statement {
    AST_NODE(PassStatement, Statement, PythonAstNodeId::PassStatement)
};

struct BreakStatement final : Statement {
    AST_NODE(BreakStatement, Statement, PythonAstNodeId::BreakStatement)
};

struct ContinueStatement final : Statement {
    AST_NODE(ContinueStatement, Statement, PythonAstNodeId::ContinueStatement)
};

struct ReturnStatement final : Statement {
    AST_NODE(ReturnStatement, Statement, PythonAstNodeId::ReturnStatement, expression)
    Expression* expression = nullptr;
};

struct RaiseStatement final : Statement {
    AST_NODE(RaiseStatement, Statement, PythonAstNodeId::RaiseStatement, valueExpression, exceptionTypeExpression,
             tracebackExpression)
    /// Version 2 writes type, value and traceback with commas.
    Expression* valueExpression = nullptr;
    Expression* exceptionTypeExpression = nullptr;
    /// In version 3, what stands behind `from`.
    Expression* tracebackExpression = nullptr;
};

struct PrintStatement final : Statement {
    AST_NODE(PrintStatement, Statement, PythonAstNodeId::PrintStatement, targetExpression, outputExpression)
    /// Behind `>>`
    Expression* targetExpression = nullptr;
    Expression* outputExpression = nullptr;
};

struct ExecuteStatement final : Statement {
    AST_NODE(ExecuteStatement, Statement, PythonAstNodeId::ExecuteStatement, codeExpression, globalsExpression,
             localsExpression)
    Expression* codeExpression = nullptr;
    Expression* globalsExpression = nullptr;
    Expression* localsExpression = nullptr;
};

struct GlobalStatement final : Statement {
    AST_NODE(GlobalStatement, Statement, PythonAstNodeId::GlobalStatement, names)
    text::parsing::AstList<SimpleName*> names;
};

struct NonLocalStatement final : Statement {
    AST_NODE(NonLocalStatement, Statement, PythonAstNodeId::NonLocalStatement, names)
    text::parsing::AstList<SimpleName*> names;
};

struct ImportStatement final : Statement {
    AST_NODE(ImportStatement, Statement, PythonAstNodeId::ImportStatement, moduleNames)
    text::parsing::AstList<BoundName*> moduleNames;
};

struct FromImportStatement final : Statement {
    AST_NODE(FromImportStatement, Statement, PythonAstNodeId::FromImportStatement, moduleName, identifiers, importsAll)
    BoundName* moduleName = nullptr;
    text::parsing::AstList<BoundName*> identifiers;
    /// `import *`
    bool importsAll = false;
};

// Statements with others in them. Each suite is a block.

/// One `if` or `elif`. A `match` is an `if`, too: its first condition holds the value and no statement, and each `case`
/// follows with its pattern and, as the condition, its guard.
struct IfStatementCondition final : text::parsing::AstNodeBase {
    AST_NODE(IfStatementCondition, AstNodeBase, PythonAstNodeId::IfStatementCondition, patternExpression,
             conditionExpression, statement)
    Expression* patternExpression = nullptr;
    Expression* conditionExpression = nullptr;
    Statement* statement = nullptr;
};

struct IfStatement final : Statement {
    AST_NODE(IfStatement, Statement, PythonAstNodeId::IfStatement, conditions, elseStatement)
    text::parsing::AstList<IfStatementCondition*> conditions;
    Statement* elseStatement = nullptr;
};

struct WhileStatement final : Statement {
    AST_NODE(WhileStatement, Statement, PythonAstNodeId::WhileStatement, conditionExpression, loopStatement, elseStatement)
    Expression* conditionExpression = nullptr;
    Statement* loopStatement = nullptr;
    Statement* elseStatement = nullptr;
};

struct ForStatement final : Statement {
    AST_NODE(ForStatement, Statement, PythonAstNodeId::ForStatement, elementExpression, enumerableExpression, loopStatement,
             elseStatement)
    Expression* elementExpression = nullptr;
    Expression* enumerableExpression = nullptr;
    Statement* loopStatement = nullptr;
    Statement* elseStatement = nullptr;
};

struct TryStatementExceptClause final : text::parsing::AstNodeBase {
    AST_NODE(TryStatementExceptClause, AstNodeBase, PythonAstNodeId::TryStatementExceptClause, conditionExpression,
             targetExpression, statement)
    Expression* conditionExpression = nullptr;
    Expression* targetExpression = nullptr;
    Statement* statement = nullptr;
};

struct TryStatement final : Statement {
    AST_NODE(TryStatement, Statement, PythonAstNodeId::TryStatement, executedStatement, exceptClauses, elseStatement,
             finallyStatement)
    Statement* executedStatement = nullptr;
    text::parsing::AstList<TryStatementExceptClause*> exceptClauses;
    Statement* elseStatement = nullptr;
    Statement* finallyStatement = nullptr;
};

/// Of several items, each holds the next one as its statement.
struct WithStatement final : Statement {
    AST_NODE(WithStatement, Statement, PythonAstNodeId::WithStatement, contextExpression, targetExpression, childStatement)
    Expression* contextExpression = nullptr;
    Expression* targetExpression = nullptr;
    Statement* childStatement = nullptr;
};

}  // namespace veltramond::languages::python
