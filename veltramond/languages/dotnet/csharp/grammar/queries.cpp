/*
 * Fills the rules for query expressions: a from clause and then a list of further clauses, each
 * made into a query operator node. Small helpers at the top build the variable declarations, so
 * the clauses differ in what they read and where they attach it. The parts come together in
 * `query`, which keeps the clauses in source order.
 */
#include "veltramond/languages/dotnet/syntax/queries.h"

#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"

namespace veltramond::languages::csharp {

void CSharpGrammar::AddQueries() {
    // Each variable, and each value that a clause answers, is a declaration of its own.
    using Variable = AstConstruction<RangeVariableDeclarator>;
    auto variableOf = [&]() -> Variable { return Ast<RangeVariableDeclarator>(); };
    // This helper and the next look up fixed labels, so a rule that uses them must label its parts
    // name and source.
    auto named = [&](Variable declarator) {
        return declarator.SetProperty(&RangeVariableDeclarator::name, AstFrom(u"name"));
    };
    auto sourced = [&](Variable declarator) {
        return declarator.SetProperty(&RangeVariableDeclarator::source, AstFrom(u"source"));
    };
    // Wraps one variable in a declaration, the form in which let, select, group and `into` store
    // theirs. The variable of a from or join clause is stored as a bare declarator.
    auto declarationOf = [&](TreeConstructionNodeBase& variable) -> AstConstruction<RangeVariableDeclaration> {
        return Ast<RangeVariableDeclaration>().AddToCollectionProperty(&RangeVariableDeclaration::declarators, variable);
    };

    auto& variableType = Rule(u"CollectionRangeVariableDeclaratorType");
    // The type is optional, and two tokens decide: in `from x in xs` the `in` comes right after x,
    // so x is the name. In `from T x in xs` it does not, and T is read as the type.
    variableType.SetCanMatchCallback(+[](ParserState& state) { return !AreNext<Id::Identifier, Id::KeywordIn>(state); });
    variableType = type[u"type"] > AstFrom(u"type");
    auto& variable = Rule(u"CollectionRangeVariableDeclarator", Alias::CSharpIdentifierErrorAlias);
    // Shared by from and join. It goes on past a missing name, `in` or source, so a half-typed
    // clause can still give a declarator.
    variable = variableType[u"type"].Optional() + name[u"name"].OnErrorContinue() + T(Id::KeywordIn).OnErrorContinue() +
                   expression[u"source"].OnErrorContinue() >
               sourced(named(variableOf())).SetProperty(&RangeVariableDeclarator::type, AstFrom(u"type"));
    auto& from = Rule(u"FromClause");
    from = T(Id::ContextualKeywordFrom) + variable[u"variable"].OnErrorContinue() >
           Ast<FromQueryOperator>().AddToCollectionProperty(&FromQueryOperator::declarators, AstFrom(u"variable"));

    auto& let = Rule(u"LetClause");
    auto& letVariable = Rule(u"LetVariable", Alias::CSharpIdentifierErrorAlias);
    letVariable = name[u"name"] + T(Id::OperatorAssignment).OnErrorContinue() + expression[u"source"].OnErrorContinue() >
                  sourced(named(variableOf()));
    let = T(Id::ContextualKeywordLet) + letVariable[u"variable"].OnErrorContinue() >
          Ast<LetQueryOperator>().SetProperty(&LetQueryOperator::projection, declarationOf(AstFrom(u"variable")));
    auto& where = Rule(u"WhereClause");
    where = T(Id::ContextualKeywordWhere) + expression[u"condition"].OnErrorContinue() >
            Ast<WhereQueryOperator>().SetProperty(&WhereQueryOperator::conditionExpression, AstFrom(u"condition"));

    // Where the result goes
    auto& resultName = Rule(u"QueryContinuation");
    auto& namedResult = Rule(u"QueryContinuationVariable");
    namedResult = name[u"name"] > named(variableOf());
    // `into g` gives a declaration whose single variable has a name but no source. Join and group
    // share it.
    resultName =
        T(Id::ContextualKeywordInto) + namedResult[u"variable"].OnErrorContinue() > declarationOf(AstFrom(u"variable"));

    auto& join = Rule(u"JoinClause");
    // For `join b in bs on a.Id equals b.Key into g`, the declarator is b with source bs, the left
    // key a.Id, the right key b.Key and the projection g. Without `into` the projection stays
    // unset.
    join = T(Id::ContextualKeywordJoin) + variable[u"variable"].OnErrorContinue() +
               T(Id::ContextualKeywordOn).OnErrorContinue() + expression[u"left"].OnErrorContinue() +
               T(Id::ContextualKeywordEquals).OnErrorContinue() + expression[u"right"].OnErrorContinue() +
               resultName[u"into"].Optional() >
           Ast<JoinQueryOperator>()
               .SetProperty(&JoinQueryOperator::declarator, AstFrom(u"variable"))
               .SetProperty(&JoinQueryOperator::leftKeyExpression, AstFrom(u"left"))
               .SetProperty(&JoinQueryOperator::rightKeyExpression, AstFrom(u"right"))
               .SetProperty(&JoinQueryOperator::projection, AstFrom(u"into"));

    auto& direction = Rule(u"OrderingDirection");
    direction =
        T(Id::ContextualKeywordAscending) > Ast(u"Ascending") | T(Id::ContextualKeywordDescending) > Ast(u"Descending");
    auto& ordering = Rule(u"Ordering", Alias::CSharpExpressionErrorAlias);
    // With neither word the direction stays unset; it is not filled in as ascending.
    ordering = expression[u"value"] + direction[u"direction"].Optional() >
               Ast<Ordering>()
                   .SetProperty(&Ordering::expression, AstFrom(u"value"))
                   .SetProperty(&Ordering::direction, AstFrom(u"direction"));
    auto& orderBy = Rule(u"OrderByClause");
    orderBy =
        T(Id::ContextualKeywordOrderBy) + ListOf(ordering, T(Id::Comma))[u"orderings"] >
        Ast<OrderByQueryOperator>().AddToCollectionProperty(&OrderByQueryOperator::orderings, AstChildrenFrom(u"orderings"));

    auto& select = Rule(u"SelectClause");
    auto& selected = Rule(u"SelectedValue", Alias::CSharpExpressionErrorAlias);
    // Unlike in group, the name behind `into` joins the value in one declarator: `select a.B into
    // c` gives c with the source a.B.
    selected = expression[u"source"] + (T(Id::ContextualKeywordInto) + name[u"name"].OnErrorContinue()).Optional() >
               sourced(named(variableOf()));
    select = T(Id::ContextualKeywordSelect) + selected[u"variable"].OnErrorContinue() >
             Ast<SelectQueryOperator>().SetProperty(&SelectQueryOperator::projection, declarationOf(AstFrom(u"variable")));
    auto& group = Rule(u"GroupClause");
    auto& grouped = Rule(u"GroupedValue", Alias::CSharpExpressionErrorAlias);
    // Used for the value and the key alike, so both are variables with a source and no name.
    grouped = expression[u"source"] > sourced(variableOf());
    group = T(Id::ContextualKeywordGroup) + grouped[u"value"].OnErrorContinue() +
                T(Id::ContextualKeywordBy).OnErrorContinue() + grouped[u"key"].OnErrorContinue() +
                resultName[u"into"].Optional() >
            Ast<GroupQueryOperator>()
                .SetProperty(&GroupQueryOperator::source, declarationOf(AstFrom(u"value")))
                .SetProperty(&GroupQueryOperator::key, declarationOf(AstFrom(u"key")))
                .SetProperty(&GroupQueryOperator::projection, AstFrom(u"into"));

    auto& clause = Rule(u"QueryClause");
    // Select and group may stand anywhere in the list, because `into` lets a query go on behind
    // them. This rule does not settle which clause comes last; CheckQueryEnd runs when the list
    // has matched.
    clause = OneOf(from, let, where, join, orderBy, select, group);
    query = from[u"from"] + clause.ZeroOrMore().OnSuccess(CheckQueryEnd)[u"clauses"] >
            Ast<QueryExpression>().AddToCollectionProperty(&QueryExpression::queryOperators, AstFrom(u"from"),
                                                           AstChildrenFrom(u"clauses"));
}

}  // namespace veltramond::languages::csharp
