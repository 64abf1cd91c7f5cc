/*
 * Sets up the rules for C# expressions, from prefix operators and casts up to assignments, lambdas
 * and anonymous methods. Operators are read as a flat chain: a first operand, then parts that hold
 * an operator and what stands to its right. The left side is still open in such a part and is
 * filled in when the chain is put together by MakeOperation or ChainConstruction. The layers build
 * on each other, from `unary` through `operation` and `expression` to `value`, and lead back to
 * themselves through lambdas and branches.
 */
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

namespace veltramond::languages::csharp {

// The local rules and helpers are shared between the layers, for instance the tight operators by
// `operation` and shiftOperation.
void CSharpGrammar::AddOperations() {
    using Kind = OperatorKind;
    // Before an operand
    auto& prefix = Rule(u"PrefixExpression");
    auto& prefixes = Make<EbnfAlternation>();
    // Some kinds also serve operators with two operands: `-x` and `a - b` both have Subtraction.
    // Code that reads the tree must therefore look at the type of the node as well.
    constexpr std::pair<int32_t, Kind> Prefixes[] = {
        {Id::OperatorNegation, Kind::Negation},
        {Id::OperatorSubtraction, Kind::Subtraction},
        {Id::OperatorAddition, Kind::Addition},
        {Id::OperatorIncrement, Kind::PreIncrement},
        {Id::OperatorDecrement, Kind::PreDecrement},
        {Id::OperatorOnesComplement, Kind::OnesComplement},
        {Id::OperatorMultiplication, Kind::PointerIndirection},
        {Id::OperatorBitwiseAnd, Kind::AddressOf},
        {Id::OperatorExclusiveOr, Kind::ExclusiveOr},
    };
    for (auto [id, kind] : Prefixes) {
        // The operand is again a `unary`, so `-!x` nests, while in `-a * b` the minus covers just
        // `a`.
        prefixes.Append(T(id) + unary[u"value"].OnErrorContinue() >
                        Ast<UnaryOperatorExpression>()
                            .SetProperty(&UnaryOperatorExpression::operatorKind, kind)
                            .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value")));
    }
    // Serves both `..b` and `a..b`. The left side is not set here; without an operand in front it
    // stays open.
    auto range = [&]() -> AstConstruction<BinaryOperatorExpression> {
        return Ast<BinaryOperatorExpression>()
            .SetProperty(&BinaryOperatorExpression::operatorKind, Kind::Range)
            .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value"));
    };
    // The operand is optional because `..` may stand alone, as in `x[..]`.
    prefixes.Append(T(Id::OperatorRange) + unary[u"value"].Optional() > range());
    prefixes.Append(T(Id::ContextualKeywordAwait) + unary[u"value"].OnErrorContinue() >
                    Ast<AwaitExpression>().SetProperty(&AwaitExpression::childExpression, AstFrom(u"value")));
    prefix = prefixes;
    auto& cast = Rule(u"CastExpression");
    // `(a)` can be a cast or an operand in parentheses, which only the tokens further on can tell.
    cast.SetCanMatchCallback(IsAhead<IsCast>);
    // The cast binds to a `unary`, so `(int)a + b` converts `a` and not the sum.
    cast = T(Id::OpenParenthesis) + type[u"type"] + CloseParenthesis() + unary[u"value"].OnErrorContinue() >
           Ast<CastExpression>()
               .SetProperty(&CastExpression::type, AstFrom(u"type"))
               .SetProperty(&CastExpression::childExpression, AstFrom(u"value"));
    // `cast` must be tried before `primary`, since an expression in parentheses begins with the
    // same token.
    unary = OneOf(cast, primary, prefix);

    // Between two operands
    auto binary = [&](EbnfOperand& sign, Kind kind) -> EbnfTerm& {
        // The right operand stops before the next operator. `a + b * c` thus gives the parts `+ b`
        // and `* c`, and the precedence between them is not settled by this rule.
        return sign + unary[u"value"].OnErrorContinue() >
               Ast<BinaryOperatorExpression>()
                   .SetProperty(&BinaryOperatorExpression::operatorKind, kind)
                   .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value"));
    };
    auto& shift = Rule(u"RightShift");
    // A shift arrives as separate `>` tokens, which lets nested type arguments close one by one.
    // `>>>=` comes as `>`, `>`, `>=`, so the third token has to be checked; `>>=` comes as `>`,
    // `>=` and already fails at the second.
    shift.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        bool isAssignment = reader.IdAt(reader.Place() + 2) == Id::OperatorGreaterThanOrEqual;
        return !isAssignment && AreNext<Id::OperatorGreaterThan, Id::OperatorGreaterThan>(state);
    });
    // The third `>` is optional and not recorded, so `>>` and `>>>` both become RightShift.
    shift = T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan).Optional() > nullptr;
    auto& tightSigns = Make<EbnfAlternation>();
    // These operators may also continue a constant within a pattern. In `x is 1 + 2 && y` the
    // pattern takes `+ 2` but leaves `&&` to the expression around it, so adding a loose operator
    // here would change where patterns end.
    constexpr std::pair<int32_t, Kind> TightOperators[] = {
        {Id::OperatorAddition, Kind::Addition},
        {Id::OperatorSubtraction, Kind::Subtraction},
        {Id::OperatorMultiplication, Kind::Multiplication},
        {Id::OperatorDivision, Kind::Division},
        {Id::OperatorModulus, Kind::Modulus},
        {Id::OperatorLeftShift, Kind::LeftShift},
        {Id::OperatorBitwiseOr, Kind::BitwiseOr},
    };
    for (auto [id, kind] : TightOperators) tightSigns.Append(binary(T(id), kind));
    auto& tightPart = Rule(u"TightOperation");
    tightPart = tightSigns;
    auto& shiftPart = Rule(u"RightShiftOperation");
    shiftPart = binary(shift, Kind::RightShift);
    auto& partInPattern = Rule(u"OperationInPattern");
    partInPattern = OneOf(tightPart, shiftPart);
    // Of patterns: everything else would be a part of them.
    shiftOperation = unary[u"exp"] + partInPattern.ZeroOrMore()[u"rest"] > Custom(MakeOperation);

    auto& greater = Rule(u"GreaterThan");
    // A single `>` is a comparison only if it does not begin a longer operator. For `a >>= 2` the
    // next token is `>=`, so the chain ends here and the assignment can take over.
    greater.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        int32_t next = reader.IdAt(reader.Place() + 1);
        return NextId(state) == Id::OperatorGreaterThan && next != Id::OperatorGreaterThan &&
               next != Id::OperatorGreaterThanOrEqual;
    });
    greater = T(Id::OperatorGreaterThan) > nullptr;
    auto& greaterPart = Rule(u"GreaterThanOperation");
    greaterPart = binary(greater, Kind::GreaterThan);
    auto& looseSigns = Make<EbnfAlternation>();
    constexpr std::pair<int32_t, Kind> LooseOperators[] = {
        {Id::OperatorEquality, Kind::ValueEquality},
        {Id::OperatorInequality, Kind::ValueInequality},
        {Id::OperatorConditionalAnd, Kind::ConditionalAnd},
        {Id::OperatorConditionalOr, Kind::ConditionalOr},
        {Id::OperatorLessThan, Kind::LessThan},
        {Id::OperatorLessThanOrEqual, Kind::LessThanOrEqual},
        {Id::OperatorGreaterThanOrEqual, Kind::GreaterThanOrEqual},
        {Id::OperatorBitwiseAnd, Kind::BitwiseAnd},
        {Id::OperatorExclusiveOr, Kind::ExclusiveOr},
    };
    for (auto [id, kind] : LooseOperators) looseSigns.Append(binary(T(id), kind));
    auto& coalesced = Rule(u"ThrowExpressionOrUnaryExpression", Alias::CSharpExpressionErrorAlias);
    coalesced = OneOf(throwExpression, unary);
    looseSigns.Append(T(Id::OperatorNullCoalescing) + coalesced[u"value"].OnErrorContinue() >
                      Ast<BinaryOperatorExpression>()
                          .SetProperty(&BinaryOperatorExpression::operatorKind, Kind::NullCoalescing)
                          .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"value")));
    // The right side may be missing, as in `x[1..]`.
    looseSigns.Append(T(Id::OperatorRange) + unary[u"value"].Optional() > range());
    // Uses the type for expressions, so that the question mark in `a as T ? b : c` can still begin
    // a choice.
    looseSigns.Append(T(Id::KeywordAs) + typeInExpression[u"type"].OnErrorContinue() >
                      Ast<TryCastExpression>().SetProperty(&TryCastExpression::type, AstFrom(u"type")));
    // A `with` expression reuses the node for object creation, with an initializer but no type
    // set.
    looseSigns.Append(
        T(Id::ContextualKeywordWith) + initializer[u"initializer"].OnErrorContinue() >
        Ast<ObjectCreationExpression>().SetProperty(&ObjectCreationExpression::initializer, AstFrom(u"initializer")));
    auto& loosePart = Rule(u"LooseOperation");
    loosePart = looseSigns;
    auto& typeTest = Rule(u"IsTypeOfExpression");
    // Starts looking behind the `is`, to tell a mere type as in `x is string` from a pattern such
    // as `x is string s`.
    typeTest.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::KeywordIs && IsTypeTest(reader, reader.Place() + 1);
    });
    typeTest = T(Id::KeywordIs) + typeInExpression[u"type"] >
               Ast<IsTypeOfExpression>().SetProperty(&IsTypeOfExpression::type, AstFrom(u"type"));
    auto& patternTest = Rule(u"IsPatternExpression");
    patternTest = T(Id::KeywordIs) + pattern[u"pattern"].OnErrorContinue() >
                  Ast<IsPatternExpression>().SetProperty(&IsPatternExpression::pattern, AstFrom(u"pattern"));
    auto& part = Rule(u"Operation");
    // typeTest has to stand before patternTest: both begin with `is`, and patternTest has no
    // lookahead that would turn down a plain type.
    part = OneOf(tightPart, loosePart, typeTest, patternTest, switchExpression, greaterPart, shiftPart);
    // With no operator behind it, the first operand goes to MakeOperation with an empty rest.
    operation = unary[u"exp"] + part.ZeroOrMore()[u"rest"] > Custom(MakeOperation);

    // Choices and assignments
    auto& condition = Rule(u"ConditionalExpression");
    // Begins at the question mark; the condition has been read before. As the branches are full
    // values, `a ? b : c ? d : e` nests in its last branch, and a branch may also be a `throw`.
    condition = T(Id::QuestionMark) + value[u"true"].OnErrorContinue() + T(Id::Colon).OnErrorContinue() +
                    value[u"false"].OnErrorContinue() >
                Ast<ConditionalExpression>()
                    .SetProperty(&ConditionalExpression::trueExpression, AstFrom(u"true"))
                    .SetProperty(&ConditionalExpression::falseExpression, AstFrom(u"false"));
    auto store = [&](EbnfOperand& sign, Kind kind) -> EbnfTerm& {
        // The right side is a whole `value`, so `a = b = c` becomes `a = (b = c)`.
        return sign + value[u"value"].OnErrorContinue() >
               Ast<AssignmentExpression>()
                   .SetProperty(&AssignmentExpression::operatorKind, kind)
                   .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value"));
    };
    auto& stores = Make<EbnfAlternation>();
    // A compound assignment has the kind of its operator, and `None` marks the plain `=`.
    constexpr std::pair<int32_t, Kind> Assignments[] = {
        {Id::OperatorAssignment, Kind::None},
        {Id::OperatorAdditionAssignment, Kind::Addition},
        {Id::OperatorSubtractionAssignment, Kind::Subtraction},
        {Id::OperatorMultiplicationAssignment, Kind::Multiplication},
        {Id::OperatorDivisionAssignment, Kind::Division},
        {Id::OperatorModulusAssignment, Kind::Modulus},
        {Id::OperatorBitwiseAndAssignment, Kind::BitwiseAnd},
        {Id::OperatorBitwiseOrAssignment, Kind::BitwiseOr},
        {Id::OperatorExclusiveOrAssignment, Kind::ExclusiveOr},
        {Id::OperatorLeftShiftAssignment, Kind::LeftShift},
        {Id::OperatorNullCoalescingAssignment, Kind::NullCoalescing},
    };
    for (auto [id, kind] : Assignments) stores.Append(store(T(id), kind));
    // `>>=` is read as `>`, `>=` and `>>>=` as `>`, `>`, `>=`. Both get the kind RightShift.
    stores.Append(
        store(T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan).Optional() + T(Id::OperatorGreaterThanOrEqual),
              Kind::RightShift));
    auto& assignmentCore = Rule(u"AssignmentOperation");
    assignmentCore = stores;
    auto& assignment = Rule(u"Assignment");
    assignment.SetCanMatchCallback(IsAssignment);
    assignment = assignmentCore[u"assignment"] > AstFrom(u"assignment");
    auto& afterOperation = Rule(u"AssignmentOrCondition");
    afterOperation = OneOf(condition, assignment);
    auto& plainExpression = Rule(u"NonAssignmentExpression");
    // The operation is read first and then placed into what follows: as the left side of an
    // assignment, or as the condition of a choice. In `a + b ? c : d` the whole sum becomes the
    // condition.
    plainExpression = operation[u"exp"] + afterOperation[u"rest"].Optional() >
                      Make<ChainConstruction>(AstFrom(u"exp"), AstFrom(u"rest"), &AssignmentExpression::leftExpression,
                                              &ConditionalExpression::conditionExpression);
    // `lambda` and `query` come first because they can begin with a word that plainExpression
    // would accept as a name.
    expression = OneOf(lambda, query, plainExpression);

    auto& reference = Rule(u"RefExpression");
    reference = T(Id::KeywordRef) + expression[u"value"].OnErrorContinue() >
                Ast<RefExpression>().SetProperty(&RefExpression::childExpression, AstFrom(u"value"));
    throwExpression = T(Id::KeywordThrow) + expression[u"value"].Optional() >
                      Ast<ThrowExpression>().SetProperty(&ThrowExpression::childExpression, AstFrom(u"value"));
    // Wider than `expression`: it adds `throw` and `ref`, which are allowed in branches,
    // assignments and lambda results but not as arguments of attributes.
    value = OneOf(expression, throwExpression, reference);
}

// Both kinds of anonymous function end in a plain list of statements, however the body was
// written.
void CSharpGrammar::AddLambdas() {
    auto& functionModifier = Rule(u"AnonymousFunctionModifier");
    functionModifier = T(Id::ContextualKeywordAsync) > Ast(u"Async") | T(Id::KeywordStatic) > Ast(u"Static");
    auto& result = Rule(u"LambdaReturnType");
    // A parenthesis is taken as the start of the parameters and `x =>` as a sole parameter. In
    // `int (x) => x` neither applies, so `int` is read as the return type, which is not kept in
    // the tree.
    result.SetCanMatchCallback(+[](ParserState& state) {
        return NextId(state) != Id::OpenParenthesis && !AreNext<Id::Identifier, Id::Lambda>(state);
    });
    result = returnType > nullptr;
    auto& onlyParameter = Rule(u"OnlyParameter");
    onlyParameter = name[u"name"] > Ast<ParameterDeclaration>().SetProperty(&ParameterDeclaration::name, AstFrom(u"name"));
    auto& parameters = Rule(u"AnonymousFunctionParameterList");
    // Both forms end in a `Parameters` node, so `x => x` and `(x) => x` can be handled alike by
    // `lambda`.
    parameters = T(Id::OpenParenthesis) + ListOf(lambdaParameter, inBrackets)[u"parameters"] + CloseParenthesis() >
                     Ast(u"Parameters", AstChildrenFrom(u"parameters")) |
                 onlyParameter[u"parameter"] > Ast(u"Parameters", AstFrom(u"parameter"));
    auto& resultStatement = Rule(u"LambdaResult");
    // Wraps a result in a statement, so that `x => x + 1` fills the same list as a body in braces.
    resultStatement =
        value[u"value"] > Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));
    auto& body = Rule(u"LambdaBody", Alias::CSharpExpressionErrorAlias);
    body = statements[u"statements"] > Ast(u"Statements", AstChildrenFrom(u"statements")) |
           resultStatement[u"statement"] > Ast(u"Statements", AstFrom(u"statement"));
    lambda.SetCanMatchCallback(IsAhead<IsLambda>);
    // Attributes are read without a label and so do not reach the node. The arrow and the body may
    // be missing, as the lookahead has already settled that this is a lambda.
    lambda = attributeSection.ZeroOrMore() + functionModifier.ZeroOrMore()[u"modifiers"] + result.Optional() +
                 parameters[u"parameters"] + T(Id::Lambda).OnErrorContinue() + body[u"body"].OnErrorContinue() >
             Ast<LambdaExpression>()
                 .SetProperty(&LambdaExpression::modifiers, AstChildrenFrom(u"modifiers"))
                 .AddToCollectionProperty(&LambdaExpression::parameters, AstChildrenFrom(u"parameters"))
                 .AddToCollectionProperty(&LambdaExpression::statements, AstChildrenFrom(u"body"));

    // The list in parentheses is optional. `delegate { }` and `delegate() { }` both leave the
    // parameters empty, so the node does not show which one was written.
    anonymousMethod =
        functionModifier.ZeroOrMore()[u"modifiers"] + T(Id::KeywordDelegate) +
            (T(Id::OpenParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis()).Optional() +
            statements[u"statements"].OnErrorContinue() >
        Ast<AnonymousMethodExpression>()
            .SetProperty(&AnonymousMethodExpression::modifiers, AstChildrenFrom(u"modifiers"))
            .AddToCollectionProperty(&AnonymousMethodExpression::parameters, AstChildrenFrom(u"parameters"))
            .AddToCollectionProperty(&AnonymousMethodExpression::statements, AstChildrenFrom(u"statements"));
}

}  // namespace veltramond::languages::csharp
