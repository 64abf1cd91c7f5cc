/*
 * Builds the grammar of Python's expressions, together with the tree nodes that its rules make.
 * The constructor runs the Add methods, which fill rules that are members; a rule may be used
 * before it is defined, and that is how `expression`, `item` and `unary` can contain each other.
 * Operators and things that follow an operand are parsed as flat rows, and chain and operation
 * constructions then nest them. Most of what follows the first token of a construct may be
 * missing, so unfinished code still gives nodes. `isVersion3` chooses between the forms of the two
 * versions while the rules are being built.
 */
#include "veltramond/languages/python/syntax/expression_grammar.h"

#include "veltramond/base/value.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

#include <initializer_list>

namespace veltramond::languages::python {

using namespace text::parsing;

// Makes the terminal of an id on first use and hands out the same one afterwards. Its alias is the
// wording for error messages; an id that fits none of the cases below keeps an empty one.
text::parsing::Terminal& ExpressionGrammar::T(int32_t id) {
    if (auto known = terminals.find(id); known != terminals.end()) return *known->second;
    // Two ids share the sign `}`, because the end of code in a formatted string is a token of its
    // own.
    static const std::map<int32_t, std::u16string_view> signs = {
        {Id::OpenParenthesis, u"("},
        {Id::CloseParenthesis, u")"},
        {Id::OpenSquareBrace, u"["},
        {Id::CloseSquareBrace, u"]"},
        {Id::OpenCurlyBrace, u"{"},
        {Id::CloseCurlyBrace, u"}"},
        {Id::FormattedCodeEnd, u"}"},
        {Id::Comma, u","},
        {Id::Colon, u":"},
        {Id::OperatorAssignment, u"="},
        {Id::ReverseQuote, u"`"},
    };
    Id ids;
    std::u16string alias;
    if (auto sign = signs.find(id); sign != signs.end()) {
        alias = SR::GetString(Name::PythonPunctuationErrorAlias, {sign->second});
    } else if (Id::IsKeywordClassificationType(id)) {
        alias = SR::GetString(Name::PythonKeywordErrorAlias, {ids.GetDescription(id)});
    } else if (id == Id::LineTerminator) {
        alias = SR::GetString(Name::PythonNewlineErrorAlias);
    } else if (id == Id::Indent) {
        // Where an indent is missing, the message asks for a statement, which says more to a
        // reader than the token would.
        alias = SR::GetString(Name::PythonStatementErrorAlias);
    } else if (id == Id::Identifier) {
        alias = SR::GetString(Name::PythonIdentifierErrorAlias);
    }
    return *(terminals[id] = &Make<Terminal>(id, ids, alias));
}

// The version has to be set before the Add methods run, since they ask for it while they build the
// rules.
ExpressionGrammar::ExpressionGrammar(PythonVersion version)
    : Grammar(u"Python"), isVersion3(version == PythonVersion::Version3) {
    simpleName = T(Id::Identifier)[u"name"] > Ast<SimpleName>().SetProperty(&SimpleName::text, AstFrom(u"name"));
    AddLiterals();
    AddBrackets();
    AddComprehensions();
    AddMembers();
    AddOperations();
    AddParameters();

    auto& document = Rule(u"ExpressionRoot");
    // The root accepts whatever token comes first, so parsing starts even where no expression
    // does.
    document.SetCanMatchCallback(CanAlwaysMatch);
    SetRoot(document);
    document = expression[u"root"] > AstFrom(u"root");
}

EbnfTerm& ExpressionGrammar::Comma() {
    // Reports the gap in `a,,b` as soon as the first comma is read. A comma at the end, as in
    // `(a,)`, is no error, since no second one follows.
    return T(Id::Comma).OnSuccess([this](ParserState& state) {
        if (T(Id::Comma).CanMatch(state)) state.ReportExpectedError(expression);
    });
}

// The item after a comma is optional. That allows the last comma of `a, b,`, and in `a,,b` the
// next round simply goes on with the second comma after the gap was reported.
void ExpressionGrammar::DefineList(NonTerminal& list, NonTerminal& listItem) {
    auto& next = Rule(list.Key() + u"Continuation");
    next = Comma() + listItem[u"item"].Optional() > AstFrom(u"item");
    list = listItem[u"first"] + next.ZeroOrMore()[u"more"] > Custom(MakeList);
}

// Operands

void ExpressionGrammar::AddLiterals() {
    using Kind = LiteralExpressionKind;
    // One token makes one literal node, which keeps the kind, so that later code needn't look at
    // the spelling.
    auto literalOf = [&](int32_t id, Kind kind) -> EbnfTerm& {
        return T(id) > Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, kind);
    };
    number = literalOf(Id::LiteralDecimalInteger, Kind::DecimalInteger) | literalOf(Id::LiteralReal, Kind::Real) |
             literalOf(Id::LiteralHexadecimalInteger, Kind::HexadecimalInteger) |
             literalOf(Id::LiteralOctalInteger, Kind::OctalInteger) |
             literalOf(Id::LiteralBinaryInteger, Kind::BinaryInteger) | literalOf(Id::LiteralImaginary, Kind::Imaginary);

    auto& code = Rule(u"FormattedCode");
    auto& format = Rule(u"FormattedCodeFormat");
    // A format may contain code again, as in `f"{a:{width}}"`, so this rule and the next refer to
    // each other.
    format = T(Id::FormattedCodeFormat) > nullptr | code[u"code"] > AstFrom(u"code");
    // Takes `{value!r:>10}` and `{value=}`: the value, an optional sign and conversion, then any
    // pieces of format. The value may be missing, as it is right after the brace was typed.
    code = T(Id::FormattedCodeStart) + expressions[u"value"].OnErrorContinue() + T(Id::OperatorAssignment).Optional() +
               T(Id::FormattedCodeConversion).Optional() + format.ZeroOrMore()[u"formats"] +
               T(Id::FormattedCodeEnd).OnError(SkipThroughEnd<Id::FormattedCodeStart>) >
           Ast(u"Code", AstFrom(u"value"), AstChildrenFrom(u"formats", 1));
    auto& part = Rule(u"FormattedStringPart");
    // Plain text gives no node, so that the code between the braces is all that reaches the tree.
    part = T(Id::FormattedStringText) > nullptr | code[u"code"] > AstFrom(u"code");
    auto& formatted = Rule(u"FormattedString");
    // `f"{a} and {b}"` becomes one literal with two children. Its kind is what
    // TypeWriter::WriteLiteral goes by when it looks for the prefix of a template.
    formatted =
        T(Id::FormattedStringStart) + part.ZeroOrMore()[u"parts"] + T(Id::FormattedStringEnd).OnError(ReportOpenString) >
        Ast<LiteralExpression>()
            .SetProperty(&LiteralExpression::kind, Kind::ConcatenatedString)
            .AddToCollectionProperty(&LiteralExpression::childExpressions, AstChildrenFrom(u"parts", 1));

    // Texts that stand side by side become additions: `'a' 'b'` has the same tree as `'a' + 'b'`.
    // A long row therefore becomes a deep tree, with one level for each piece.
    auto defineTexts = [&](NonTerminal& texts, NonTerminal& text) {
        auto& next = Rule(text.Key() + u"Continuation");
        next = text[u"text"] > Ast<BinaryOperatorExpression>()
                                   .SetProperty(&BinaryOperatorExpression::operatorKind, OperatorKind::Addition)
                                   .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"text"));
        texts = text[u"first"] + next.ZeroOrMore()[u"more"] >
                Make<BinaryOperationConstruction>(AstFrom(u"first"), AstChildrenFrom(u"more"),
                                                  &BinaryOperatorExpression::leftExpression,
                                                  &BinaryOperatorExpression::rightExpression, PrecedenceOfTexts);
    };
    auto& string = Rule(u"StringLiteral");
    string = literalOf(Id::LiteralSingleQuoteString, Kind::SingleQuoteString) |
             literalOf(Id::LiteralDoubleQuoteString, Kind::DoubleQuoteString) |
             literalOf(Id::LiteralDoubleQuoteLongString, Kind::DoubleQuoteLongString) |
             literalOf(Id::LiteralSingleQuoteLongString, Kind::SingleQuoteLongString) |
             formatted[u"text"] > AstFrom(u"text");
    defineTexts(strings, string);
    auto& bytesLiteral = Rule(u"BytesLiteral");
    bytesLiteral = literalOf(Id::LiteralBytes, Kind::Bytes);
    // Strings and bytes get separate rows, so a row can't mix the two.
    defineTexts(bytes, bytesLiteral);
    // The first dot is enough for the node; the others are reported when they are missing.
    ellipsis = T(Id::Dot) + T(Id::Dot).OnErrorContinue() + T(Id::Dot).OnErrorContinue() > Ast<Ellipsis>();
}

void ExpressionGrammar::AddBrackets() {
    auto& next = Rule(u"ItemContinuation");
    next = Comma() + item[u"item"].Optional() > AstFrom(u"item");
    // `()`, `(a)`, `(a, b)` and `(a for b in c)` look alike until after the first item, so one
    // rule reads them all and MakeParentheses chooses the node at the end.
    parentheses = T(Id::OpenParenthesis) + (item[u"first"] + next.ZeroOrMore()[u"more"]).Optional() + CloseParenthesis() >
                  Custom(MakeParentheses);
    // An item can carry a comprehension, so `[a for b in c]` is a list with a single item, the
    // comprehension.
    squareBraces = T(Id::OpenSquareBrace) + ListOf(item, inBrackets)[u"items"] + CloseSquareBrace() >
                   Ast<ListExpression>().AddToCollectionProperty(&ListExpression::items, AstChildrenFrom(u"items"));

    // `a`, `a for b in c`, `a as b`
    auto& bound = Rule(u"ItemTarget");
    // The node starts with its target alone. The value in front of `as` has been read already and
    // is filled in by the chain of `item`.
    bound = T(Id::KeywordAs) + target[u"target"].OnErrorContinue() >
            Ast<NamedExpression>().SetProperty(&NamedExpression::targetExpression, AstFrom(u"target"));
    auto& restOfItem = Rule(u"RestOfItem");
    restOfItem = OneOf(comprehension, bound);
    // The chain hands what was read so far to the next node: in `a for b in c`, the value `a`
    // becomes the child of the comprehension.
    item = expression[u"value"] + restOfItem.ZeroOrMore()[u"rest"] >
           Make<ChainConstruction>(AstFrom(u"value"), AstChildrenFrom(u"rest"), &ComprehensionExpression::childExpression,
                                   &NamedExpression::valueExpression);

    // `*a`, `*a for b in c`
    auto starred = [&](int32_t sign, NonTerminal& value) -> NonTerminal& {
        // The key of the value is part of both rule names. The two calls pass `expression` and
        // `calculation`, which keeps their names apart.
        auto& star = Rule(u"Star" + value.Key());
        star = T(sign) + value[u"value"].OnErrorContinue() >
               Ast<StarExpression>().SetProperty(&StarExpression::childExpression, AstFrom(u"value"));
        auto& starredItem = Rule(u"Starred" + value.Key());
        starredItem =
            star[u"value"] + comprehension[u"rest"].Optional() >
            Make<ChainConstruction>(AstFrom(u"value"), AstFrom(u"rest"), &ComprehensionExpression::childExpression);
        return starredItem;
    };
    starredArgument = starred(Id::OperatorMultiplication, expression)[u"value"] > Custom(MakeStarredArgument);

    auto& valueOfKey = Rule(u"ValueOfKey", Name::PythonExpressionErrorAlias);
    // No comprehension is allowed here: in `{a: b for b in c}` it belongs to the whole pair and
    // not to `b`.
    valueOfKey = expression[u"value"] + bound[u"rest"].Optional() >
                 Make<ChainConstruction>(AstFrom(u"value"), AstFrom(u"rest"), &NamedExpression::valueExpression);
    auto& keyed = Rule(u"RestOfKeyDatum");
    keyed = T(Id::Colon) + valueOfKey[u"value"].OnErrorContinue() >
            Ast<KeyValueExpression>().SetProperty(&KeyValueExpression::valueExpression, AstFrom(u"value"));
    auto& restOfPair = Rule(u"RestOfPair");
    restOfPair = OneOf(keyed, comprehension);
    auto& pair = Rule(u"KeyDatum", Name::PythonExpressionErrorAlias);
    // Serves sets and dictionaries alike. For `{a: b for b in c}`, the chain first makes a pair of
    // `a` and `b`, and then a comprehension with that pair as its child. In `{a}` there is no
    // rest, and the plain expression remains.
    pair = expression[u"key"] + restOfPair.ZeroOrMore()[u"rest"] >
               Make<ChainConstruction>(AstFrom(u"key"), AstChildrenFrom(u"rest"), &KeyValueExpression::keyExpression,
                                       &ComprehensionExpression::childExpression) |
           starred(Id::OperatorPower, calculation)[u"item"] > AstFrom(u"item");
    // Since keys are optional in the rule, `{a: 1, b}` gets through it. The items are looked at
    // together when the closing brace is due, as one alone doesn't tell whether its colon is
    // missing.
    auto reportMissingColon = [this](ParserState& state) {
        const auto* item = FindItemWithoutKey(state.AstNodeBuilder().Matches());
        if (!item) return;
        // The error is put on the one character behind the item, where the colon belongs.
        auto end = state.TokenReader().OffsetToPosition(*item->EndOffset());
        state.ReportExpectedError(T(Id::Colon), text::TextPositionRange(end, {end.line, end.character + 1}));
    };
    curlyBraces =
        T(Id::OpenCurlyBrace) + ListOf(pair, inBrackets)[u"items"] + CloseCurlyBrace().OnInitialize(reportMissingColon) >
        Custom(MakeBraces);
    // Only the operands of version 2 include this rule.
    conversion =
        T(Id::ReverseQuote) + expressions[u"value"].OnErrorContinue() + T(Id::ReverseQuote).OnErrorContinue() >
        Ast<StringConversionExpression>().SetProperty(&StringConversionExpression::childExpression, AstFrom(u"value"));
}

void ExpressionGrammar::AddComprehensions() {
    auto& first = Rule(u"CompFor");
    auto& condition = Rule(u"CompIf");
    auto& next = Rule(u"CompIter");
    // Clauses form a linked list: in `for a in b if c`, the node of `if` is the next clause of the
    // one of `for`. The rules refer to each other, so any number can follow in any order.
    next = OneOf(first, condition);
    // Version 2 goes through a list without brackets, too, and through functions whose value ends before an `if`.
    auto& value = isVersion3 ? operation : Rule(u"OldExpression", Name::PythonExpressionErrorAlias);
    // A plain operation stops before `if`. With `expression`, the `b if c` of `for a in b if c`
    // would be read as the start of a conditional, and `else` would be missing.
    auto& items = isVersion3 ? operation : Rule(u"OldExpressionList", Name::PythonExpressionErrorAlias);
    if (!isVersion3) {
        auto& shortLambda = Rule(u"LambdaExprNoCond");
        DefineLambda(shortLambda, value);
        auto& other = Rule(u"OrTestNoLambda");
        // An operation may begin with a lambda as well. Refusing it here leaves each lambda to the
        // short form, whose value ends before an `if`.
        other.SetCanMatchCallback(
            [this](ParserState& state) { return !lambda.CanMatch(state) && operation.CanMatch(state); });
        other = operation[u"value"] > AstFrom(u"value");
        value = OneOf(shortLambda, other);
        DefineList(items, value);
    }
    // The variables are targets and not expressions, because an expression would take `a in b` for
    // a comparison and swallow the `in` that is needed here.
    first = T(Id::KeywordFor) + targets[u"element"].OnErrorContinue() + T(Id::KeywordIn).OnErrorContinue() +
                items[u"items"].OnErrorContinue() + next[u"next"].Optional() >
            Ast<ComprehensionFor>()
                .SetProperty(&ComprehensionFor::elementExpression, AstFrom(u"element"))
                .SetProperty(&ComprehensionFor::enumerableExpression, AstFrom(u"items"))
                .SetProperty(&ComprehensionFor::nextClause, AstFrom(u"next"));
    condition = T(Id::KeywordIf) + value[u"condition"].OnErrorContinue() + next[u"next"].Optional() >
                Ast<ComprehensionIf>()
                    .SetProperty(&ComprehensionIf::conditionExpression, AstFrom(u"condition"))
                    .SetProperty(&ComprehensionIf::nextClause, AstFrom(u"next"));
    // The child stands in front of the clause and is filled in by the chain that contains the
    // comprehension.
    comprehension =
        first[u"clause"] > Ast<ComprehensionExpression>().SetProperty(&ComprehensionExpression::clause, AstFrom(u"clause"));
}

void ExpressionGrammar::AddMembers() {
    auto& atom = Rule(u"Atom", Name::PythonExpressionErrorAlias);
    // Bytes literals are operands of their own in version 3 only, and values in backquotes in
    // version 2 only.
    if (isVersion3) {
        atom = OneOf(simpleName, strings, number, parentheses, squareBraces, curlyBraces, bytes, ellipsis);
    } else {
        atom = OneOf(simpleName, strings, number, parentheses, squareBraces, curlyBraces, conversion, ellipsis);
    }

    auto& member = Rule(u"AttributeRef");
    // `a.` gives a node without a name, so whoever reads the tree has to expect null there.
    member = T(Id::Dot) + simpleName[u"name"].OnErrorContinue() >
             Ast<AttributeReferenceExpression>().SetProperty(&AttributeReferenceExpression::name, AstFrom(u"name"));

    auto& plain = Rule(u"PositionalArgument");
    // The whole value belongs to a star here, and not only what binds tighter than a comparison.
    plain.SetCanMatchCallback(
        [this](ParserState& state) { return !T(Id::OperatorMultiplication).CanMatch(state) && item.CanMatch(state); });
    // `a` in `f(a=1)` looks like any value until the sign is read. It is therefore parsed as an
    // item first, and MakeArgument decides what it was.
    plain = item[u"value"] + (T(Id::OperatorAssignment)[u"sign"] + item[u"named"].OnErrorContinue()).Optional() >
            Custom(MakeArgument);
    // The first token tells the three forms apart: `*`, `**` or anything else that can start an
    // item.
    argument = starredArgument[u"argument"] > AstFrom(u"argument") |
               T(Id::OperatorPower) + expression[u"value"].OnErrorContinue() >
                   Ast<Argument>()
                       .SetProperty(&Argument::kind, ArgumentKind::Dictionary)
                       .SetProperty(&Argument::expression, AstFrom(u"value")) |
               plain[u"argument"] > AstFrom(u"argument");
    auto& call = Rule(u"Call");
    call =
        T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis() >
        Ast<InvocationExpression>().AddToCollectionProperty(&InvocationExpression::arguments, AstChildrenFrom(u"arguments"));

    auto& sliceItem = Rule(u"SliceItem", Name::PythonExpressionErrorAlias);
    // Builds new terms at each call, because the bounds stand in both alternatives of the slice
    // item.
    auto bounds = [&]() -> EbnfTerm& {
        return T(Id::Colon)[u"colon1"] + expression[u"upper"].Optional() +
               (T(Id::Colon)[u"colon2"] + expression[u"stride"].Optional()).Optional();
    };
    // There are two alternatives because one with nothing but optional parts would match an empty
    // place. The first takes `a`, `a:` and `a:b:c`, the second `:b` and `::c`. The labels of the
    // colons show which bounds were meant.
    sliceItem = expression[u"lower"] + bounds().Optional() > Custom(MakeSliceItem) | bounds() > Custom(MakeSliceItem);
    auto& subscript = Rule(u"Slicing");
    // An empty list is fine for `[]` but not for `a[]`, and the list rule accepts both. So the
    // closing bracket is looked for right after the opening one.
    auto reportNoItem = [this](ParserState& state) {
        if (T(Id::CloseSquareBrace).CanMatch(state)) state.ReportExpectedError(expression);
    };
    subscript =
        T(Id::OpenSquareBrace).OnSuccess(reportNoItem) + ListOf(sliceItem, inBrackets)[u"items"] + CloseSquareBrace() >
        Custom(MakeSubscript);

    auto& rest = Rule(u"PrimaryRest");
    rest = OneOf(member, call, subscript);
    // `a.b(c)[0]` is read as `a` and a row of three. The chain makes each the target of the next,
    // so the subscription ends up outermost with the call inside it.
    primary =
        atom[u"first"] + rest.ZeroOrMore()[u"rest"] >
        Make<ChainConstruction>(AstFrom(u"first"), AstChildrenFrom(u"rest"), &AttributeReferenceExpression::targetExpression,
                                &InvocationExpression::targetExpression, &SubscriptionExpression::targetExpression,
                                &SliceExpression::targetExpression);

    // A star among the targets, as in `*a, b = c`, belongs to version 3.
    if (isVersion3) {
        auto& star = Rule(u"StarTarget");
        star = T(Id::OperatorMultiplication) + primary[u"value"].OnErrorContinue() >
               Ast<StarExpression>().SetProperty(&StarExpression::childExpression, AstFrom(u"value"));
        target = OneOf(primary, star);
    } else {
        target = OneOf(primary);
    }
    DefineList(targets, target);
}

// Operations

template <class... Rules>
void ExpressionGrammar::DefineOperation(NonTerminal& rule, Rules&... operators) {
    // One flat row takes the place of a rule for each level of precedence. `a + b * c` is read as
    // `a`, `+ b`, `* c`, and the construction then nests the product inside the sum.
    auto& next = Rule(rule.Key() + u"Continuation");
    next = OneOf(operators...);
    rule = unary[u"first"] + next.ZeroOrMore()[u"rest"] >
           Make<BinaryOperationConstruction>(AstFrom(u"first"), AstChildrenFrom(u"rest"),
                                             &BinaryOperatorExpression::leftExpression,
                                             &BinaryOperatorExpression::rightExpression, PrecedenceOf);
}

void ExpressionGrammar::AddOperations() {
    using Kind = OperatorKind;
    // The sign brings its right operand along. The left one is known only when the row is put
    // together, so it isn't set here.
    auto operationOf = [&](EbnfTerm& sign, Kind kind) -> EbnfTerm& {
        return sign + unary[u"right"].OnErrorContinue() >
               Ast<BinaryOperatorExpression>()
                   .SetProperty(&BinaryOperatorExpression::operatorKind, kind)
                   .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"right"));
    };
    // Turns a table of tokens and kinds into one choice; the operators in it needn't be in order
    // of precedence, because PrecedenceOf is asked later.
    auto defineOperators = [&](NonTerminal& rule, std::initializer_list<std::pair<int32_t, Kind>> operators) {
        auto& choice = Make<EbnfAlternation>();
        for (auto [id, kind] : operators) choice.Append(operationOf(T(id).ToTerm(), kind));
        rule = choice;
    };
    auto& powerOperator = Rule(u"PowerOperation");
    defineOperators(powerOperator, {{Id::OperatorPower, Kind::Power}});
    auto& calculationOperator = Rule(u"Calculation");
    defineOperators(calculationOperator, {{Id::OperatorAddition, Kind::Addition},
                                          {Id::OperatorSubtraction, Kind::Subtraction},
                                          {Id::OperatorMultiplication, Kind::Multiplication},
                                          {Id::OperatorModulus, Kind::Modulus},
                                          {Id::OperatorDivision, Kind::Division},
                                          {Id::OperatorFloorDivision, Kind::FloorDivision},
                                          {Id::OperatorBitwiseOr, Kind::BitwiseOr},
                                          {Id::OperatorBitwiseAnd, Kind::BitwiseAnd},
                                          {Id::OperatorExclusiveOr, Kind::ExclusiveOr},
                                          {Id::OperatorLeftShift, Kind::LeftShift},
                                          {Id::OperatorRightShift, Kind::RightShift},
                                          {Id::DecoratorDelimiter, Kind::MatrixMultiplication}});
    auto& isNotOperator = Rule(u"CompOperatorIsNot");
    // `is` alone starts a comparison too, so this one looks at the token behind it. Otherwise `a
    // is not b` would be read as `a is (not b)`.
    isNotOperator.SetCanMatchCallback(IsNotNext);
    isNotOperator = operationOf(T(Id::KeywordIs) + T(Id::KeywordNot), Kind::ReferenceInequality);
    auto& notInOperator = Rule(u"CompOperatorNotIn");
    // Where an operator is expected, `not` can only begin `not in`, so the rule needs no look
    // ahead and `in` may still be missing.
    notInOperator = operationOf(T(Id::KeywordNot) + T(Id::KeywordIn).OnErrorContinue(), Kind::NotIn);
    auto& comparisonOperator = Rule(u"CompOperator");
    defineOperators(comparisonOperator, {{Id::OperatorEquality, Kind::ValueEquality},
                                         {Id::KeywordIs, Kind::ReferenceEquality},
                                         {Id::KeywordIn, Kind::In},
                                         {Id::OperatorInequality, Kind::ValueInequality},
                                         {Id::OperatorLessThan, Kind::LessThan},
                                         {Id::OperatorGreaterThan, Kind::GreaterThan},
                                         {Id::OperatorLessThanOrEqual, Kind::LessThanOrEqual},
                                         {Id::OperatorGreaterThanOrEqual, Kind::GreaterThanOrEqual}});
    auto& logicalOperator = Rule(u"LogicalOperation");
    defineOperators(logicalOperator, {{Id::KeywordAnd, Kind::ConditionalAnd}, {Id::KeywordOr, Kind::ConditionalOr}});

    // What a sign in front of a value takes with it depends on the sign.
    DefineOperation(power, powerOperator);
    // Each of these rules takes all operators of the one before and adds looser ones, so the rule
    // that is chosen for an operand decides where it ends.
    DefineOperation(calculation, powerOperator, calculationOperator);
    DefineOperation(comparison, powerOperator, calculationOperator, isNotOperator, comparisonOperator, notInOperator);
    // `isNotOperator` stands before `comparisonOperator`, so that it is asked first when the next
    // token is `is`.
    DefineOperation(operation, powerOperator, calculationOperator, isNotOperator, comparisonOperator, notInOperator,
                    logicalOperator);
    auto signOf = [&](int32_t id, NonTerminal& value, Kind kind) -> EbnfTerm& {
        return T(id) + value[u"value"].OnErrorContinue() >
               Ast<UnaryOperatorExpression>()
                   .SetProperty(&UnaryOperatorExpression::operatorKind, kind)
                   .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value"));
    };
    auto& prefix = Rule(u"PrefixExpr");
    // A minus takes a power with it: `-a ** b` is `-(a ** b)`, but `-a + b` is `(-a) + b`. `not`
    // takes a whole comparison and stops at `and`. `await` leaves no node of its own; its value
    // stands in its place.
    prefix = signOf(Id::OperatorSubtraction, power, Kind::Subtraction) | signOf(Id::KeywordNot, comparison, Kind::Negation) |
             signOf(Id::OperatorAddition, power, Kind::Addition) |
             signOf(Id::OperatorOnesComplement, power, Kind::OnesComplement) |
             T(Id::KeywordAwait) + primary[u"value"].OnErrorContinue() > AstFrom(u"value");
    auto& star = Rule(u"StarExpression");
    star = T(Id::OperatorMultiplication) + calculation[u"value"].OnErrorContinue() >
           Ast<StarExpression>().SetProperty(&StarExpression::childExpression, AstFrom(u"value"));
    // Version 2 knows no star in front of an ordinary operand; there it is left to the arguments.
    if (isVersion3) {
        unary = OneOf(primary, prefix, lambda, yield, star);
    } else {
        unary = OneOf(primary, prefix, lambda, yield);
    }

    // The value is a full expression, so the conditional in `lambda: a if b else c` belongs to the
    // lambda.
    DefineLambda(lambda, expression);
    auto& delegated = Rule(u"YieldFrom");
    // The node only marks that `from` was there; it becomes the flag of the `yield` node.
    delegated = T(Id::KeywordFrom) > Ast(u"True");
    // Both parts are optional, as `yield` may stand alone.
    yield = T(Id::KeywordYield) + delegated[u"from"].Optional() + expressions[u"value"].Optional() >
            Ast<YieldExpression>()
                .SetProperty(&YieldExpression::useSubiterator, AstFrom(u"from"))
                .SetProperty(&YieldExpression::childExpression, AstFrom(u"value"));

    auto& rest = Rule(u"ExpressionRest");
    // The condition is an operation, but the part after `else` is an expression again. So `a if b
    // else c if d else e` groups to the right, with `c if d else e` as the false part.
    rest = T(Id::KeywordIf) + operation[u"condition"].OnErrorContinue() + T(Id::KeywordElse).OnErrorContinue() +
                   expression[u"false"].OnErrorContinue() >
               Ast<ConditionalExpression>()
                   .SetProperty(&ConditionalExpression::conditionExpression, AstFrom(u"condition"))
                   .SetProperty(&ConditionalExpression::falseExpression, AstFrom(u"false")) |
           T(Id::OperatorNamedAssignment) + expression[u"value"].OnErrorContinue() >
               Ast<NamedExpression>().SetProperty(&NamedExpression::valueExpression, AstFrom(u"value"));
    // What was read first becomes the true part of a conditional, or the target of `:=`. Without a
    // rest it is passed on as it is.
    expression = operation[u"first"] + rest[u"rest"].Optional() >
                 Make<ChainConstruction>(AstFrom(u"first"), AstFrom(u"rest"), &ConditionalExpression::trueExpression,
                                         &NamedExpression::targetExpression);
    DefineList(expressions, expression);
}

// Functions

void ExpressionGrammar::DefineLambda(NonTerminal& rule, NonTerminal& value) {
    // The parameters are the plain ones: with annotations, the colon in `lambda a: b` would be
    // taken for the start of a type.
    rule = T(Id::KeywordLambda) + ListOf(plainParameter, inParameters)[u"parameters"] + T(Id::Colon).OnErrorContinue() +
               value[u"value"].OnErrorContinue() >
           Ast<LambdaExpression>()
               .AddToCollectionProperty(&LambdaExpression::parameters, AstChildrenFrom(u"parameters"))
               .SetProperty(&LambdaExpression::childExpression, AstFrom(u"value"));
}

void ExpressionGrammar::AddParameters() {
    // Runs once for each of the two parameter rules. The helper rules take the key of the rule
    // into their names, so that the two sets stay apart.
    auto define = [&](NonTerminal& rule, bool canHaveAnnotation) {
        auto declaration = [&](ParameterKind kind) -> AstConstruction<Parameter> {
            auto node = Ast<Parameter>()
                            .SetProperty(&Parameter::kind, kind)
                            .SetProperty(&Parameter::name, AstFrom(u"name"))
                            .SetProperty(&Parameter::initializerExpression, AstFrom(u"initializer"));
            // The label exists only in rules that allow an annotation, so the property is left out
            // for the others.
            if (canHaveAnnotation) node.SetProperty(&Parameter::annotationExpression, AstFrom(u"annotation"));
            return node;
        };
        auto& annotation = Rule(rule.Key() + u"Annotation");
        annotation = T(Id::Colon) + expression[u"type"].OnErrorContinue() > AstFrom(u"type");
        auto& initializer = Rule(rule.Key() + u"Initializer");
        initializer = T(Id::OperatorAssignment) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
        // Gives each alternative its own terms for what may follow a name.
        auto rest = [&]() -> EbnfTerm& {
            auto& value = initializer[u"initializer"].Optional();
            return canHaveAnnotation ? annotation[u"annotation"].Optional() + value : value;
        };
        auto& tuple = Rule(rule.Key() + u"Sublist");
        // Version 2 can unpack an argument in place, as in `def f(a, (b, c)=d)`. The list inside
        // uses the whole parameter rule again, so tuples may be nested.
        tuple = T(Id::OpenParenthesis) + ListOf(rule, inBrackets)[u"parameters"] + CloseParenthesis() +
                    initializer[u"initializer"].Optional() >
                Ast<Parameter>()
                    .AddToCollectionProperty(&Parameter::childParameters, AstChildrenFrom(u"parameters"))
                    .SetProperty(&Parameter::initializerExpression, AstFrom(u"initializer"));
        auto& choice = Make<EbnfAlternation>();
        choice.Append(simpleName[u"name"] + rest() > declaration(ParameterKind::Normal));
        // The name is optional, because a bare `*` marks that the parameters after it must be
        // passed by name.
        choice.Append(T(Id::OperatorMultiplication) + simpleName[u"name"].Optional() + rest() >
                      declaration(ParameterKind::Tuple));
        choice.Append(T(Id::OperatorPower) + simpleName[u"name"].OnErrorContinue() + rest() >
                      declaration(ParameterKind::Dictionary));
        if (isVersion3) {
            // The `/` that ends the positional parameters is accepted but gives no node.
            choice.Append(T(Id::OperatorDivision) > nullptr);
        } else {
            choice.Append(tuple[u"tuple"] > AstFrom(u"tuple"));
        }
        rule = choice;
    };
    // Annotations are read for functions of version 3; parameters of lambdas have none in either
    // version.
    define(parameter, isVersion3);
    define(plainParameter, false);
}

}  // namespace veltramond::languages::python
