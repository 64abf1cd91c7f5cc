/*
 * Reads operators and lambdas. An expression is read flat, as a first operand followed by pairs of
 * an operator and its right operand, and the patterns hold no precedence among the binary
 * operators; MakeOperation receives the whole row and returns one expression. Operators are split
 * into two groups so that join keys can use the tighter one alone. Lambdas are told apart by
 * whether a block opens, and both forms fill the same node with parameters and statements.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {

void VBGrammar::AddOperations() {
    using Kind = OperatorKind;
    auto& prefix = Rule(u"NegationExpression");
    // The operand of a prefix is again a unary expression, which lets prefixes stack, as in Not
    // -a. Binary operators are not part of it: Not a = b is first read as Not a with = b behind
    // it, and reaches MakeOperation that way.
    auto& prefixes = Make<EbnfAlternation>();
    constexpr std::pair<int32_t, Kind> Prefixes[] = {
        {Id::KeywordNot, Kind::Negation},
        {Id::OperatorSubtraction, Kind::Subtraction},
        {Id::OperatorAddition, Kind::Addition},
    };
    for (auto [id, kind] : Prefixes) {
        prefixes.Append(T(id) + unary[u"value"].OnErrorContinue() >
                        Ast<UnaryOperatorExpression>()
                            .SetProperty(&UnaryOperatorExpression::operatorKind, kind)
                            .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value")));
    }
    prefixes.Append(T(Id::ContextualKeywordAwait) + unary[u"value"].OnErrorContinue() >
                    Ast<AwaitExpression>().SetProperty(&AwaitExpression::childExpression, AstFrom(u"value")));
    prefix = prefixes;
    unary = OneOf(primary, prefix);

    // Each pair holds only the operator and what stands to its right. The left side stays unset
    // here, because it is known only when the row is put together: a + b * c arrives as a, then +
    // b, then * c.
    auto add = [&](EbnfAlternation& signs, std::initializer_list<std::pair<int32_t, Kind>> operators) {
        for (auto [id, kind] : operators)
            signs.Append(T(id) + unary[u"value"].OnErrorContinue() >
                         Ast<BinaryOperatorExpression>()
                             .SetProperty(&BinaryOperatorExpression::operatorKind, kind)
                             .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value")));
    };
    auto &tightSigns = Make<EbnfAlternation>(), &looseSigns = Make<EbnfAlternation>();
    add(tightSigns, {{Id::OperatorStringConcatenation, Kind::StringConcatenation},
                     {Id::OperatorAddition, Kind::Addition},
                     {Id::OperatorSubtraction, Kind::Subtraction},
                     {Id::OperatorMultiplication, Kind::Multiplication},
                     {Id::OperatorFloatingPointDivision, Kind::Division},
                     {Id::OperatorIntegerDivision, Kind::IntegerDivision},
                     {Id::KeywordMod, Kind::Modulus},
                     {Id::OperatorExponentiation, Kind::Exponentiation},
                     {Id::OperatorLeftShift, Kind::LeftShift},
                     {Id::OperatorRightShift, Kind::RightShift}});
    // The sign for "greater than" is missing from this table on purpose of the rule below, which
    // has to look at the next token first.
    add(looseSigns, {{Id::OperatorEquality, Kind::ValueEquality},
                     {Id::OperatorInequality, Kind::ValueInequality},
                     {Id::OperatorLessThan, Kind::LessThan},
                     {Id::OperatorLessThanOrEqual, Kind::LessThanOrEqual},
                     {Id::OperatorGreaterThanOrEqual, Kind::GreaterThanOrEqual},
                     {Id::KeywordIs, Kind::ReferenceEquality},
                     {Id::KeywordIsNot, Kind::ReferenceInequality},
                     {Id::KeywordLike, Kind::WildcardPatternMatch},
                     {Id::KeywordAnd, Kind::ConditionalAnd},
                     {Id::KeywordAndAlso, Kind::ConditionalAnd},
                     {Id::KeywordOr, Kind::ConditionalOr},
                     {Id::KeywordOrElse, Kind::ConditionalOr},
                     {Id::KeywordXor, Kind::ExclusiveOr}});
    // What ends attributes is no operator, though somebody may have left their brackets open.
    auto &greater = Rule(u"GreaterThan"), &greaterPart = Rule(u"GreaterThanOperation");
    // In a > b the token behind the sign is an identifier, so it is an operator. If a modifier
    // such as Public follows, no operand can begin there, and the sign is left for the attribute
    // section to close with.
    greater.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::OperatorGreaterThan && !Id::IsModifier(reader.IdAt(reader.Place() + 1));
    });
    // Yields no node. The token has a rule of its own so that the callback can guard it.
    greater = T(Id::OperatorGreaterThan) > nullptr;
    greaterPart = greater + unary[u"value"].OnErrorContinue() >
                  Ast<BinaryOperatorExpression>()
                      .SetProperty(&BinaryOperatorExpression::operatorKind, Kind::GreaterThan)
                      .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value"));
    auto &tightPart = Rule(u"ArithmeticOperation"), &loosePart = Rule(u"LogicalOperation"), &part = Rule(u"Operation");
    tightPart = tightSigns;
    loosePart = looseSigns;
    part = OneOf(tightPart, loosePart, greaterPart);
    // Stops in front of And, which separates the conditions of a join. With the full expression,
    // the right key of the first condition would swallow the And and the start of the next.
    joinKey = unary[u"exp"] + tightPart.ZeroOrMore()[u"rest"] > Custom(MakeOperation);
    expression = unary[u"exp"] + part.ZeroOrMore()[u"rest"] > Custom(MakeOperation);
}

void VBGrammar::AddLambdas() {
    auto& functionModifier = Rule(u"LambdaModifier");
    functionModifier = T(Id::ContextualKeywordAsync) > Ast(u"Async") | T(Id::ContextualKeywordIterator) > Ast(u"Iterator");
    // Needs a label named parameters in each pattern that uses it. The statements are passed in
    // because a block supplies many and a single line just one.
    auto lambdaOf = [&](TreeConstructionNodeBase& statements) -> AstConstruction<LambdaExpression> {
        return Ast<LambdaExpression>()
            .AddToCollectionProperty(&LambdaExpression::parameters, AstChildrenFrom(u"parameters"))
            .AddToCollectionProperty(&LambdaExpression::statements, statements);
    };
    auto& overLines = Rule(u"MultiLineLambda");
    // Both forms begin with Function or Sub, so the word alone is not enough; OpensBlock makes the
    // difference.
    overLines.SetCanMatchCallback(+[](ParserState& state) {
        return (NextId(state) == Id::KeywordFunction || NextId(state) == Id::KeywordSub) && OpensBlock(state);
    });
    // Its type is not kept.
    overLines = methodWord + Parameters() + returnType.Optional() + EndOfLine() +
                    statementInBlock.ZeroOrMore()[u"statements"] + T(Id::KeywordEnd).OnErrorContinue() +
                    methodWord.OnErrorContinue() >
                lambdaOf(AstChildrenFrom(u"statements"));
    auto& answer = Rule(u"FunctionStatementLambda", Alias::VBExpressionErrorAlias);
    // An expression as body is wrapped in a return, so Function(x) x + 1 has one statement, just
    // as if it had been written over several lines with Return x + 1.
    answer = expression[u"value"] > Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));
    auto& onLine = Rule(u"SingleLineLambda");
    // A Function on one line has a value as its body, a Sub has a statement. The line end stays
    // unread, since it belongs to the statement around the lambda.
    onLine = T(Id::KeywordFunction) + Parameters() + answer[u"body"].OnErrorContinue() > lambdaOf(AstFrom(u"body")) |
             T(Id::KeywordSub) + Parameters() + statement[u"body"].OnErrorContinue() > lambdaOf(AstFrom(u"body"));
    auto& core = Rule(u"LambdaExpressionCore");
    core = OneOf(overLines, onLine);
    // The modifiers stand in front of both forms, so they are read once here and set on the node
    // that the core has built.
    lambda = functionModifier.ZeroOrMore()[u"modifiers"] + core[u"lambda"] >
             AstFrom<LambdaExpression>(u"lambda").SetProperty(&LambdaExpression::modifiers, AstChildrenFrom(u"modifiers"));
}

}  // namespace veltramond::languages::vb
