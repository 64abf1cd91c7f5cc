/*
 * Syntax tree nodes for the clauses of query expressions in C# and VB. The clauses derive from
 * QueryOperator, while range variables and orderings are helper nodes inside them. Variables and
 * projections share RangeVariableDeclarator, either directly or in a RangeVariableDeclaration that
 * groups several.
 */
#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"

namespace veltramond::languages::dotnet {

// Variables of a query

struct RangeVariableDeclarator final : AstNodeBase {
    // In `from int x in items` the type is `int`, the name `x` and the source `items`. Type and
    // name can be missing from the source text, as in `select x.Name`, so check them for null.
    AST_NODE(RangeVariableDeclarator, AstNodeBase, DotNetAstNodeId::RangeVariableDeclarator, type, name, source)
    QualifiedName* type = nullptr;
    SimpleName* name = nullptr;
    Expression* source = nullptr;
};

// Groups declarators where a clause has one slot for them: VB writes `Select a = x.A, b = x.B`,
// which makes two.
struct RangeVariableDeclaration final : AstNodeBase {
    AST_NODE(RangeVariableDeclaration, AstNodeBase, DotNetAstNodeId::RangeVariableDeclaration, declarators)
    AstList<RangeVariableDeclarator*> declarators;
};

// Clauses

struct FromQueryOperator final : QueryOperator {
    // A list because VB allows several sources in one clause: `From a In first, b In second`.
    AST_NODE(FromQueryOperator, QueryOperator, DotNetAstNodeId::FromQueryOperator, declarators)
    AstList<RangeVariableDeclarator*> declarators;
};

struct LetQueryOperator final : QueryOperator {
    AST_NODE(LetQueryOperator, QueryOperator, DotNetAstNodeId::LetQueryOperator, projection)
    RangeVariableDeclaration* projection = nullptr;
};

struct WhereQueryOperator final : QueryOperator {
    AST_NODE(WhereQueryOperator, QueryOperator, DotNetAstNodeId::WhereQueryOperator, conditionExpression)
    Expression* conditionExpression = nullptr;
};

struct SelectQueryOperator final : QueryOperator {
    AST_NODE(SelectQueryOperator, QueryOperator, DotNetAstNodeId::SelectQueryOperator, projection)
    RangeVariableDeclaration* projection = nullptr;
};

struct GroupQueryOperator final : QueryOperator {
    // In `group x by x.Key`, `x` is the source and `x.Key` the key. The projection is for what VB
    // writes after `Into`.
    AST_NODE(GroupQueryOperator, QueryOperator, DotNetAstNodeId::GroupQueryOperator, source, key, projection)
    RangeVariableDeclaration* source = nullptr;
    RangeVariableDeclaration* key = nullptr;
    RangeVariableDeclaration* projection = nullptr;
};

struct JoinQueryOperator final : QueryOperator {
    // The keys are the two sides of `on a.Id equals b.Id`, with `a.Id` on the left. Their order
    // matters, since the left one belongs to the outer sequence.
    AST_NODE(JoinQueryOperator, QueryOperator, DotNetAstNodeId::JoinQueryOperator, declarator, childJoin, leftKeyExpression,
             rightKeyExpression, projection)
    RangeVariableDeclarator* declarator = nullptr;
    // VB can nest one join in another. Nested joins form a chain that ends at null, and code that
    // visits joins has to follow it.
    JoinQueryOperator* childJoin = nullptr;
    Expression* leftKeyExpression = nullptr;
    Expression* rightKeyExpression = nullptr;
    RangeVariableDeclaration* projection = nullptr;
};

struct Ordering final : AstNodeBase {
    AST_NODE(Ordering, AstNodeBase, DotNetAstNodeId::Ordering, expression, direction)
    Expression* expression = nullptr;
    // Ascending unless set, as in both languages when no direction is written: `orderby a, b
    // descending` has an ascending and a descending ordering.
    OrderingDirection direction = OrderingDirection::Ascending;
};

struct OrderByQueryOperator final : QueryOperator {
    AST_NODE(OrderByQueryOperator, QueryOperator, DotNetAstNodeId::OrderByQueryOperator, orderings)
    AstList<Ordering*> orderings;
};

// Clauses of VB

struct AggregateQueryOperator final : QueryOperator {
    // In `Aggregate x In items Where x > 0 Into Sum(x)` the declarator is `x In items`, the child
    // operators hold the Where clause, and the projection holds `Sum(x)`. The children may include
    // a further aggregate, so clauses can nest.
    AST_NODE(AggregateQueryOperator, QueryOperator, DotNetAstNodeId::AggregateQueryOperator, declarator, childQueryOperators,
             projection)
    RangeVariableDeclarator* declarator = nullptr;
    AstList<QueryOperator*> childQueryOperators;
    RangeVariableDeclaration* projection = nullptr;
};

struct DistinctQueryOperator final : QueryOperator {
    AST_NODE(DistinctQueryOperator, QueryOperator, DotNetAstNodeId::DistinctQueryOperator)
};

// Takes a number of elements to pass over, whereas SkipWhileQueryOperator takes a condition tested
// against the elements.
struct SkipQueryOperator final : QueryOperator {
    AST_NODE(SkipQueryOperator, QueryOperator, DotNetAstNodeId::SkipQueryOperator, countExpression)
    Expression* countExpression = nullptr;
};

struct SkipWhileQueryOperator final : QueryOperator {
    AST_NODE(SkipWhileQueryOperator, QueryOperator, DotNetAstNodeId::SkipWhileQueryOperator, conditionExpression)
    Expression* conditionExpression = nullptr;
};

struct TakeQueryOperator final : QueryOperator {
    AST_NODE(TakeQueryOperator, QueryOperator, DotNetAstNodeId::TakeQueryOperator, countExpression)
    Expression* countExpression = nullptr;
};

// Ends the sequence at the first element that fails the condition, unlike Where, which goes on to
// later ones.
struct TakeWhileQueryOperator final : QueryOperator {
    AST_NODE(TakeWhileQueryOperator, QueryOperator, DotNetAstNodeId::TakeWhileQueryOperator, conditionExpression)
    Expression* conditionExpression = nullptr;
};

}  // namespace veltramond::languages::dotnet
