/*
 * Fills the rules for query expressions. A query is a From or Aggregate clause followed by any
 * number of clauses, and they all end up in one list in the order of the text. The clauses share a
 * few building blocks: range variables with a source, lists of values with optional names, and the
 * Into part. Joins and aggregates contain clauses of their own kind, so their rules are created
 * first and get their content after the rules that mention them. Where two clauses start with the
 * same word, such as Group or Take, a callback looks at what follows.
 */
#include "veltramond/languages/dotnet/syntax/queries.h"

#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {

void VBGrammar::AddQueries() {
    // Variables
    auto variableOf = [&]() -> AstConstruction<RangeVariableDeclarator> {
        // Shared by two patterns, which therefore have to use the labels type, name and source. If
        // no type is written, that label has nothing to offer.
        return Ast<RangeVariableDeclarator>()
            .SetProperty(&RangeVariableDeclarator::type, AstFrom(u"type"))
            .SetProperty(&RangeVariableDeclarator::name, AstFrom(u"name"))
            .SetProperty(&RangeVariableDeclarator::source, AstFrom(u"source"));
    };
    // A function rather than a variable, so that each pattern gets a term of its own.
    auto typed = [&]() -> EbnfTerm& { return (T(Id::KeywordAs) + type[u"type"].OnErrorContinue()).Optional(); };
    auto& variable = Rule(u"CollectionRangeVariableDeclaration", Alias::VBIdentifierErrorAlias);
    variable = name[u"name"] + typed() + T(Id::KeywordIn).OnErrorContinue() + expression[u"source"].OnErrorContinue() >
               variableOf();
    auto& named = Rule(u"ExpressionRangeVariableDeclarationAssignment");
    // An expression can start the same way, since n = 1 is also a comparison. Here a lone
    // identifier before the sign is taken as a new name, so Select n = c.Price names a value,
    // while Select c.Price = 1 goes to the unnamed form and compares.
    named.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::Identifier, Id::OperatorEquality>(state) || AreNext<Id::Identifier, Id::KeywordAs>(state);
    });
    named = name[u"name"] + typed() + T(Id::OperatorEquality).OnErrorContinue() + expression[u"source"].OnErrorContinue() >
            variableOf();
    auto& unnamed = Rule(u"ExpressionRangeVariable");
    unnamed = expression[u"source"] >
              Ast<RangeVariableDeclarator>().SetProperty(&RangeVariableDeclarator::source, AstFrom(u"source"));
    auto& value = Rule(u"ExpressionRangeVariableDeclaration", Alias::VBExpressionErrorAlias);
    value = OneOf(named, unnamed);
    auto& values = Rule(u"ExpressionRangeVariableDeclarationList", Alias::VBExpressionErrorAlias);
    // Wraps the list in one declaration node, so a clause stores its values as a single property
    // however many there are.
    values = ListOf(value, T(Id::Comma))[u"variables"] >
             Ast<RangeVariableDeclaration>().AddToCollectionProperty(&RangeVariableDeclaration::declarators,
                                                                     AstChildrenFrom(u"variables"));

    // Clauses
    auto& from = Rule(u"FromQueryOperator");
    // From a In x, b In y is one operator with two declarators, not two operators.
    from = T(Id::ContextualKeywordFrom) + ListOf(variable, T(Id::Comma))[u"variables"] >
           Ast<FromQueryOperator>().AddToCollectionProperty(&FromQueryOperator::declarators, AstChildrenFrom(u"variables"));
    auto& select = Rule(u"SelectQueryOperator");
    select = T(Id::KeywordSelect) + values[u"values"].OnErrorContinue() >
             Ast<SelectQueryOperator>().SetProperty(&SelectQueryOperator::projection, AstFrom(u"values"));
    auto& let = Rule(u"LetQueryOperator");
    let = T(Id::KeywordLet) + values[u"values"].OnErrorContinue() >
          Ast<LetQueryOperator>().SetProperty(&LetQueryOperator::projection, AstFrom(u"values"));
    auto& distinct = Rule(u"DistinctQueryOperator");
    distinct = T(Id::ContextualKeywordDistinct) > Ast<DistinctQueryOperator>();
    auto& where = Rule(u"WhereQueryOperator");
    where = T(Id::ContextualKeywordWhere) + expression[u"condition"].OnErrorContinue() >
            Ast<WhereQueryOperator>().SetProperty(&WhereQueryOperator::conditionExpression, AstFrom(u"condition"));

    // Builds the rules for Take or Skip, each with and without While. The type_identity arguments
    // carry no data; they let the node types be deduced, as a lambda can't conveniently be given
    // them by hand.
    auto part = [&]<class TWhile, class TCount>(int32_t word, std::type_identity<TWhile>, std::type_identity<TCount>) {
        auto &whileRule = Rule(std::u16string(TWhile::NodeName)), &countRule = Rule(std::u16string(TCount::NodeName));
        // Take While x < 3 and Take 3 share their first word, so the second decides. The word is
        // captured by value because the callback runs during parsing, long after this call has
        // returned.
        whileRule.SetCanMatchCallback(
            [word](ParserState& state) { return NextId(state) == word && IsBefore<Id::KeywordWhile>(state); });
        whileRule = T(word) + T(Id::KeywordWhile) + expression[u"value"].OnErrorContinue() >
                    Ast<TWhile>().SetProperty(&TWhile::conditionExpression, AstFrom(u"value"));
        countRule = T(word) + expression[u"value"].OnErrorContinue() >
                    Ast<TCount>().SetProperty(&TCount::countExpression, AstFrom(u"value"));
        auto& either = Rule(std::u16string(TCount::NodeName) + u"OrWhile");
        either = OneOf(whileRule, countRule);
        // The address is returned because a plain return of the reference would give a copy of the
        // rule.
        return &either;
    };
    auto& take = *part(Id::ContextualKeywordTake, std::type_identity<TakeWhileQueryOperator>(),
                       std::type_identity<TakeQueryOperator>());
    auto& skip = *part(Id::ContextualKeywordSkip, std::type_identity<SkipWhileQueryOperator>(),
                       std::type_identity<SkipQueryOperator>());

    auto& direction = Rule(u"OrderingDirection");
    direction =
        T(Id::ContextualKeywordAscending) > Ast(u"Ascending") | T(Id::ContextualKeywordDescending) > Ast(u"Descending");
    auto& ordering = Rule(u"OrderExpression", Alias::VBExpressionErrorAlias);
    // The direction belongs to each ordering, not to the clause: Order By a Descending, b has two
    // orderings, and only the first has a direction.
    ordering = expression[u"value"] + direction[u"direction"].Optional() >
               Ast<Ordering>()
                   .SetProperty(&Ordering::expression, AstFrom(u"value"))
                   .SetProperty(&Ordering::direction, AstFrom(u"direction"));
    auto& orderBy = Rule(u"OrderByQueryOperator");
    orderBy =
        T(Id::ContextualKeywordOrder) + T(Id::ContextualKeywordBy).OnErrorContinue() +
            ListOf(ordering, T(Id::Comma))[u"orderings"] >
        Ast<OrderByQueryOperator>().AddToCollectionProperty(&OrderByQueryOperator::orderings, AstChildrenFrom(u"orderings"));

    // Into is required by the clauses that use this, so its absence is an error that parsing
    // passes over, not an alternative.
    auto into = [&]() -> EbnfTerm& {
        return T(Id::ContextualKeywordInto).OnErrorContinue() + values[u"into"].OnErrorContinue();
    };
    auto& source = Rule(u"GroupByQueryOperatorSource");
    // What is grouped may be left out. In Group By c.City Into Count() the word By comes at once,
    // and the source has to step aside.
    source.SetCanMatchCallback(+[](ParserState& state) { return NextId(state) != Id::ContextualKeywordBy; });
    source = values[u"values"] > AstFrom(u"values");
    auto& groupBy = Rule(u"GroupByQueryOperator");
    // For Group c By c.City Into Count(), c is the source, c.City the key and Count() the
    // projection.
    groupBy = T(Id::ContextualKeywordGroup) + source[u"source"].Optional() + T(Id::ContextualKeywordBy).OnErrorContinue() +
                  values[u"key"].OnErrorContinue() + into() >
              Ast<GroupQueryOperator>()
                  .SetProperty(&GroupQueryOperator::source, AstFrom(u"source"))
                  .SetProperty(&GroupQueryOperator::key, AstFrom(u"key"))
                  .SetProperty(&GroupQueryOperator::projection, AstFrom(u"into"));

    // `a.X Equals b.Y` is an equality until the join takes it apart.
    auto& condition = Rule(u"JoinCondition", Alias::VBExpressionErrorAlias);
    // The operator is fixed, since Equals is the only word allowed between two keys.
    condition = joinKey[u"left"] + T(Id::ContextualKeywordEquals).OnErrorContinue() + joinKey[u"right"].OnErrorContinue() >
                Ast<BinaryOperatorExpression>()
                    .SetProperty(&BinaryOperatorExpression::leftExpression, AstFrom(u"left"))
                    .SetProperty(&BinaryOperatorExpression::operatorKind, OperatorKind::ValueEquality)
                    .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"right"));
    // The two rules call each other, so both must exist before either gets content.
    auto& joined = Rule(u"JoinedVariable");
    auto& join = Rule(u"JoinQueryOperator");
    // A nested join comes before the outer On and brings its own: in Join b In y Join c In z On p
    // Equals q On r Equals s, the first On closes the inner join and the second the outer one.
    joined = T(Id::ContextualKeywordJoin) + variable[u"variable"].OnErrorContinue() + join[u"child"].Optional() >
             Ast<JoinQueryOperator>()
                 .SetProperty(&JoinQueryOperator::declarator, AstFrom(u"variable"))
                 .SetProperty(&JoinQueryOperator::childJoin, AstFrom(u"child"));
    // And separates conditions here and is no operator, which works because the keys on both sides
    // stop in front of it.
    join = joined[u"join"] + T(Id::KeywordOn).OnErrorContinue() + ListOf(condition, T(Id::KeywordAnd))[u"conditions"] >
           Custom(MakeJoin);
    auto& groupJoin = Rule(u"GroupJoinQueryOperator");
    // Group By begins with the same word; the Join behind it settles the matter.
    groupJoin.SetCanMatchCallback(AreNext<Id::ContextualKeywordGroup, Id::ContextualKeywordJoin>);
    // Reuses the node of the join and adds the projection, so a group join is a join whose
    // projection is set.
    groupJoin = T(Id::ContextualKeywordGroup) + join[u"join"] + into() >
                AstFrom<JoinQueryOperator>(u"join").SetProperty(&JoinQueryOperator::projection, AstFrom(u"into"));

    auto& aggregate = Rule(u"AggregateQueryOperator");
    auto& clause = Rule(u"QueryOperator");
    // The clauses between the variable and Into belong to the aggregate, not to the query around
    // it. They may include another aggregate.
    aggregate = T(Id::ContextualKeywordAggregate) + variable[u"variable"].OnErrorContinue() +
                    clause.ZeroOrMore()[u"clauses"] + into() >
                Ast<AggregateQueryOperator>()
                    .SetProperty(&AggregateQueryOperator::declarator, AstFrom(u"variable"))
                    .AddToCollectionProperty(&AggregateQueryOperator::childQueryOperators, AstChildrenFrom(u"clauses"))
                    .SetProperty(&AggregateQueryOperator::projection, AstFrom(u"into"));
    clause = OneOf(from, where, select, orderBy, let, join, groupJoin, groupBy, take, skip, distinct, aggregate);
    auto& first = Rule(u"FirstQueryOperator");
    // Narrower than the list of clauses: words such as Where or Select can continue a query but
    // not begin one.
    first = OneOf(from, aggregate);
    // The first clause is added ahead of the others to the same collection, so later steps see one
    // sequence and need no special case for the start.
    query = first[u"first"] + clause.ZeroOrMore()[u"clauses"] >
            Ast<QueryExpression>().AddToCollectionProperty(&QueryExpression::queryOperators, AstFrom(u"first"),
                                                           AstChildrenFrom(u"clauses"));
}

}  // namespace veltramond::languages::vb
