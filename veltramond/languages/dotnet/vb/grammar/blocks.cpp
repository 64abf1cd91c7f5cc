/*
 * Fills the grammar rules for the statements that hold other statements: choices, loops, `Try`,
 * `With`, `SyncLock` and `Using`. In each rule, what stands before `>` is matched and what stands
 * behind it builds the node; a label in brackets carries a match over to the `AstFrom` of the same
 * name. A match without a label does not reach the tree. Where two rules begin with the same word,
 * a callback looks ahead and decides. `OnErrorContinue` lets a half-written statement go on, so
 * that its remaining parts still get a node.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {
namespace {

/// Whether the second part of a block `If` follows: `ElseIf`, or `Else If` with its code below it.
bool IsElseIf(ParserState& state) {
    // `Else If a Then b` on one line is an `Else` with a line `If` in it. Only when the `If`, one
    // place behind the `Else`, opens a block of its own does it count as a second part of this
    // one.
    const auto& reader = ReaderOf(state);
    return NextId(state) == Id::KeywordElseIf ||
           (AreNext<Id::KeywordElse, Id::KeywordIf>(state) && IsBlockIf(reader, reader.Place() + 1));
}

}  // namespace

void VBGrammar::AddChoices() {
    // Block and line form share this construction, so both must label their parts `condition`,
    // `true` and `false`.
    auto ifOf = [&]() -> AstConstruction<IfStatement> {
        return Ast<IfStatement>()
            .SetProperty(&IfStatement::conditionExpression, AstFrom(u"condition"))
            .SetProperty(&IfStatement::trueStatement, AstFrom(u"true"))
            .SetProperty(&IfStatement::falseStatement, AstFrom(u"false"));
    };
    // In the block form `Then` may be left out without an error; the line form below requires it.
    auto condition = [&]() -> EbnfTerm& {
        return expression[u"condition"].OnErrorContinue() + T(Id::KeywordThen).Optional();
    };
    auto& elseWord = Rule(u"ElseIfWord");
    // The words are matched for their order only: `nullptr` keeps them out of the tree.
    elseWord = T(Id::KeywordElseIf) > nullptr | T(Id::KeywordElse) + T(Id::KeywordIf) > nullptr;
    auto& elseIf = Rule(u"ElseIfStatement");
    // This test ends the repetition of `ElseIf` parts at a plain `Else`, which is then left for
    // the rule below.
    elseIf.SetCanMatchCallback(IsElseIf);
    // Code may stand behind `Then` and `Else`, too.
    elseIf = elseWord + condition() + T(Id::LineTerminator).Optional() + block[u"block"] >
             Ast<ElseIfSection>()
                 .SetProperty(&ElseIfSection::conditionExpression, AstFrom(u"condition"))
                 .SetProperty(&ElseIfSection::statement, AstFrom(u"block"));
    auto& otherwise = Rule(u"ElseStatement");
    otherwise = T(Id::KeywordElse) + T(Id::LineTerminator).Optional() + block[u"block"] > AstFrom(u"block");
    // The error text names both words, as the rule stands for either spelling and no single token
    // would describe it.
    auto& end = Rule(u"EndIf", Texts::GetString(Alias::VBTokenErrorAlias, {u"End If"}));
    end = T(Id::KeywordEnd) + T(Id::KeywordIf).OnErrorContinue() > nullptr | T(Id::KeywordEndIf) > nullptr;
    // `If` alone does not tell the two forms apart: this test also wants a block to open, while
    // that of `lineIf` holds for any `If`. A block must therefore be tried as `blockIf` first.
    blockIf.SetCanMatchCallback(+[](ParserState& state) { return NextId(state) == Id::KeywordIf && OpensBlock(state); });
    // `If a Then`, `x`, `ElseIf b Then`, `y`, `Else`, `z`, `End If` on lines of their own give the
    // condition a, the true part x, one section with b and y, and the false part z.
    blockIf = T(Id::KeywordIf) + condition() + EndOfLine() + block[u"true"] + elseIf.ZeroOrMore()[u"others"] +
                  otherwise[u"false"].Optional() + end.OnErrorContinue() >
              ifOf().AddToCollectionProperty(&IfStatement::elseIfSections, AstChildrenFrom(u"others"));

    // The statement behind a colon is optional, so a colon at the end of the line or two in a row
    // are accepted.
    auto& next = Rule(u"NextStatementOnLine");
    next = T(Id::Colon) + statement[u"statement"].Optional() > AstFrom(u"statement");
    // A single statement is wrapped in a block, too, so both parts of a line `If` have the same
    // shape. In `If a Then b : c Else d` the true block holds b and c, the false one d.
    auto& onLine = Rule(u"Statements");
    onLine = statement[u"first"] + next.ZeroOrMore()[u"more"] >
             Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstFrom(u"first"),
                                                           AstChildrenFrom(u"more"));
    lineIf.SetCanMatchCallback(AreNext<Id::KeywordIf>);
    // Either part may be empty: `If a Then Else b` has no true statement, only a false one.
    lineIf = T(Id::KeywordIf) + expression[u"condition"].OnErrorContinue() + T(Id::KeywordThen).OnErrorContinue() +
                 onLine[u"true"].Optional() + (T(Id::KeywordElse) + onLine[u"false"].Optional()).Optional() >
             ifOf();

    // Cases
    auto patternOf = [&](TreeConstructionNodeBase& value) -> AstConstruction<SwitchLabel> {
        // Single values, ranges and comparisons alike become the expression of a constant pattern,
        // so whoever reads a label must look at the kind of that expression.
        return Ast<SwitchLabel>().SetProperty(&SwitchLabel::pattern,
                                              Ast<ConstantPattern>().SetProperty(&ConstantPattern::expression, value));
    };
    // The value being tested is not written in a clause, so a comparison becomes a unary
    // expression with the right side as its child: `Case Is > 5` is GreaterThan over 5.
    constexpr std::pair<int32_t, OperatorKind> Comparisons[] = {
        {Id::OperatorEquality, OperatorKind::ValueEquality},
        {Id::OperatorInequality, OperatorKind::ValueInequality},
        {Id::OperatorLessThan, OperatorKind::LessThan},
        {Id::OperatorGreaterThan, OperatorKind::GreaterThan},
        {Id::OperatorLessThanOrEqual, OperatorKind::LessThanOrEqual},
        {Id::OperatorGreaterThanOrEqual, OperatorKind::GreaterThanOrEqual},
    };
    // Each pair of the table adds one alternative; a further sign needs only a further pair.
    auto& signs = Make<EbnfAlternation>();
    for (auto [id, kind] : Comparisons)
        signs.Append(T(id) + expression[u"value"].OnErrorContinue() >
                     Ast<UnaryOperatorExpression>()
                         .SetProperty(&UnaryOperatorExpression::operatorKind, kind)
                         .SetProperty(&UnaryOperatorExpression::childExpression, AstFrom(u"value")));
    // The wrapping rule gives the signs one error text of their own instead of a list of tokens.
    auto& compared = Rule(u"ComparisonOperator", Alias::VBOverloadableOperatorErrorAlias);
    compared = signs;
    auto& upTo = Rule(u"CaseRange");
    upTo = T(Id::KeywordTo) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    auto& clause = Rule(u"CaseClause", Alias::VBExpressionErrorAlias);
    // `Is` is optional before a sign, but once written it demands one. `Case 1 To 5` puts 1 at the
    // left and 5 at the right of a binary expression, on which no operator kind is set here.
    clause = T(Id::KeywordIs) + compared[u"value"].OnErrorContinue() > patternOf(AstFrom(u"value")) |
             compared[u"value"] > patternOf(AstFrom(u"value")) |
             expression[u"from"] + upTo[u"to"].Optional() >
                 patternOf(AstConditional<BinaryOperatorExpression>(AstFrom(u"from"), AstFrom(u"to"))
                               .SetProperty(&BinaryOperatorExpression::leftExpression, AstFrom(u"from"))
                               .SetProperty(&BinaryOperatorExpression::rightExpression, AstFrom(u"to")));
    auto& clauses = Rule(u"CaseClauses", Alias::VBExpressionErrorAlias);
    // `Case Else` is a label without a pattern. It is wrapped in the same list node as the
    // clauses, because the section takes the children of that node as its labels. `Case 1, 3 To 4`
    // gives two labels.
    clauses = T(Id::KeywordElse) > Ast(u"CaseClauses", Ast<SwitchLabel>()) |
              ListOf(clause, T(Id::Comma))[u"clauses"] > Ast(u"CaseClauses", AstChildrenFrom(u"clauses"));
    auto& section = Rule(u"CaseStatement");
    section = T(Id::KeywordCase) + clauses[u"clauses"].OnErrorContinue() + EndOfLine() +
                  statementInBlock.ZeroOrMore()[u"statements"] >
              Ast<SwitchSection>()
                  .AddToCollectionProperty(&SwitchSection::labels, AstChildrenFrom(u"clauses"))
                  .AddToCollectionProperty(&SwitchSection::statements, AstChildrenFrom(u"statements"));
    // Statements between the head and the first `Case` are matched, so that they do not stop the
    // parser, but they have no label and stay out of the tree.
    selectStatement = T(Id::KeywordSelect) + T(Id::KeywordCase).Optional() + expression[u"value"].OnErrorContinue() +
                          EndOfLine() + statementInBlock.ZeroOrMore() + section.ZeroOrMore()[u"sections"] +
                          End(Id::KeywordSelect) >
                      Ast<SwitchStatement>()
                          .SetProperty(&SwitchStatement::expression, AstFrom(u"value"))
                          .AddToCollectionProperty(&SwitchStatement::sections, AstChildrenFrom(u"sections"));
}

void VBGrammar::AddLoops() {
    auto& end = Rule(u"EndWhile", Texts::GetString(Alias::VBTokenErrorAlias, {u"End While"}));
    // `Wend` closes the loop as well as `End While` does.
    end = T(Id::KeywordEnd) + T(Id::KeywordWhile).OnErrorContinue() > nullptr | T(Id::KeywordWend) > nullptr;
    whileStatement = T(Id::KeywordWhile) + expression[u"condition"].OnErrorContinue() + EndOfLine() + block[u"block"] +
                         end.OnErrorContinue() >
                     Ast<WhileStatement>()
                         .SetProperty(&WhileStatement::conditionExpression, AstFrom(u"condition"))
                         .SetProperty(&WhileStatement::childStatement, AstFrom(u"block"));
    auto& condition = Rule(u"LoopCondition");
    // Both words yield the bare value, so the node does not say whether it was `While` or `Until`.
    condition = T(Id::KeywordWhile) + expression[u"value"].OnErrorContinue() > AstFrom(u"value") |
                T(Id::KeywordUntil) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    // The condition may stand at the top, as in `Do While a`, or at the bottom, as in `Loop Until
    // b`. Each place has its own label, and both feed the one condition of the node.
    doStatement = T(Id::KeywordDo) + condition[u"first"].Optional() + EndOfLine() + block[u"block"] +
                      T(Id::KeywordLoop).OnErrorContinue() + condition[u"last"].Optional() >
                  Ast<DoStatement>()
                      .SetProperty(&DoStatement::conditionExpression, AstFrom(u"first"), AstFrom(u"last"))
                      .SetProperty(&DoStatement::childStatement, AstFrom(u"block"));

    auto& declared = Rule(u"LoopControlVariableDeclaration");
    // Decides between a loop variable named here and an existing target. `i =`, `i As`, `i In`,
    // `i?` and `i()` are declarations; `a.b = 1` and `a(0) = 1` are not, and go to `primary`. The
    // end of the line counts as a declaration, since the rest may not be typed yet.
    declared.SetCanMatchCallback(+[](ParserState& state) {
        return NextId(state) == Id::Identifier &&
               (IsBefore<Id::OperatorEquality, Id::KeywordAs, Id::KeywordIn, Id::QuestionMark, Id::LineTerminator>(state) ||
                AreNext<Id::Identifier, Id::OpenParenthesis, Id::CloseParenthesis>(state));
    });
    declared = name[u"name"] + nameModifier[u"modifier"].Optional() +
                   (T(Id::KeywordAs) + type[u"type"].OnErrorContinue()).Optional() >
               Custom(MakeLoopVariable);
    auto& variable = Rule(u"LoopControlVariable", Alias::VBIdentifierErrorAlias);
    // A primary expression can begin with an identifier as well, so the test above makes the
    // choice here.
    variable = OneOf(declared, primary);
    auto& next = Rule(u"NextExpressionList");
    // Names behind `Next` are matched but leave nothing in the tree.
    next = T(Id::KeywordNext) + ListOf(primary, T(Id::Comma)).Optional() > nullptr;
    auto& first = Rule(u"ForInitializer", Alias::VBIdentifierErrorAlias);
    first = variable[u"variable"] + T(Id::OperatorEquality).OnErrorContinue() + expression[u"value"].OnErrorContinue() >
            Ast<AssignmentExpression>()
                .SetProperty(&AssignmentExpression::leftExpression, AstFrom(u"variable"))
                .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value"));
    // `For i = 1 To 10 Step 2` gives the initializer `i = 1`, the condition 10 and the iterator 2.
    // The last two are bare values, not a comparison and an assignment. Without `Step` no iterator
    // is matched.
    forStatement = T(Id::KeywordFor) + first[u"first"].OnErrorContinue() + T(Id::KeywordTo).OnErrorContinue() +
                       expression[u"last"].OnErrorContinue() +
                       (T(Id::KeywordStep) + expression[u"step"].OnErrorContinue()).Optional() + EndOfLine() +
                       block[u"block"] + next.OnErrorContinue() >
                   Ast<ForStatement>()
                       .AddToCollectionProperty(&ForStatement::initializerExpressions, AstFrom(u"first"))
                       .SetProperty(&ForStatement::conditionExpression, AstFrom(u"last"))
                       .AddToCollectionProperty(&ForStatement::iteratorExpressions, AstFrom(u"step"))
                       .SetProperty(&ForStatement::childStatement, AstFrom(u"block"));
    // `For` begins both loops; only the second word tells them apart.
    forEachStatement.SetCanMatchCallback(AreNext<Id::KeywordFor, Id::KeywordEach>);
    forEachStatement = T(Id::KeywordFor) + T(Id::KeywordEach) + variable[u"variable"].OnErrorContinue() +
                           T(Id::KeywordIn).OnErrorContinue() + expression[u"items"].OnErrorContinue() + EndOfLine() +
                           block[u"block"] + next.OnErrorContinue() >
                       Ast<ForEachStatement>()
                           .SetProperty(&ForEachStatement::elementExpression, AstFrom(u"variable"))
                           .SetProperty(&ForEachStatement::enumerableExpression, AstFrom(u"items"))
                           .SetProperty(&ForEachStatement::childStatement, AstFrom(u"block"));
}

void VBGrammar::AddBlocks() {
    auto& caught = Rule(u"CatchVariable");
    // The type is optional behind the name, and the whole variable is optional behind `Catch`:
    // `Catch`, `Catch ex` and `Catch ex As T When c` all match.
    caught = name[u"name"] + (T(Id::KeywordAs) + type[u"type"].OnErrorContinue()).Optional() >
             Ast<VariableDeclarator>()
                 .SetProperty(&VariableDeclarator::name, AstFrom(u"name"))
                 .SetProperty(&VariableDeclarator::type, AstFrom(u"type"));
    auto& catchClause = Rule(u"CatchStatement");
    catchClause = T(Id::KeywordCatch) + caught[u"caught"].Optional() +
                      (T(Id::KeywordWhen) + expression[u"condition"].OnErrorContinue()).Optional() + EndOfLine() +
                      block[u"block"] >
                  Ast<CatchClause>()
                      .SetProperty(&CatchClause::variableDeclarator, AstFrom(u"caught"))
                      .SetProperty(&CatchClause::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&CatchClause::catchBlock, AstFrom(u"block"));
    auto& finallyClause = Rule(u"FinallyStatement");
    // The bare block is passed on without a node for the clause, so it fits the property of the
    // `Try` directly.
    finallyClause = T(Id::KeywordFinally) + EndOfLine() + block[u"block"] > AstFrom(u"block");
    // A `Try` with neither `Catch` nor `Finally` is accepted by this rule.
    tryStatement = T(Id::KeywordTry) + EndOfLine() + block[u"try"] + catchClause.ZeroOrMore()[u"catches"] +
                       finallyClause[u"finally"].Optional() + End(Id::KeywordTry) >
                   Ast<TryStatement>()
                       .SetProperty(&TryStatement::tryBlock, AstFrom(u"try"))
                       .AddToCollectionProperty(&TryStatement::catchClauses, AstChildrenFrom(u"catches"))
                       .SetProperty(&TryStatement::finallyBlock, AstFrom(u"finally"));

    // For statements made of a word, a value, a block and `End` with the same word. The last
    // argument only carries the node type, which could not be deduced otherwise; that type needs
    // the members `expression` and `childStatement`.
    auto withValue = [&]<class TNode>(NonTerminal& rule, int32_t word, std::type_identity<TNode>) {
        rule = T(word) + expression[u"value"].OnErrorContinue() + EndOfLine() + block[u"block"] + End(word) >
               Ast<TNode>()
                   .SetProperty(&TNode::expression, AstFrom(u"value"))
                   .SetProperty(&TNode::childStatement, AstFrom(u"block"));
    };
    withValue(withStatement, Id::KeywordWith, std::type_identity<WithStatement>());
    withValue(lockStatement, Id::KeywordSyncLock, std::type_identity<LockStatement>());

    auto& declared = Rule(u"UsingStatementVariableDeclarationExpression");
    // `Using a As B`, `Using a = b` and `Using a, b As C` declare variables. With anything else
    // behind the name, as in `Using a.Open()`, the resource is an expression.
    declared.SetCanMatchCallback(+[](ParserState& state) {
        return NextId(state) == Id::Identifier && IsBefore<Id::KeywordAs, Id::OperatorEquality, Id::Comma>(state);
    });
    declared = variables[u"variables"] > Ast<VariableDeclarationExpression>().AddToCollectionProperty(
                                             &VariableDeclarationExpression::declarators, AstChildrenFrom(u"variables"));
    auto& resource = Rule(u"UsingResources", Alias::VBExpressionErrorAlias);
    resource = OneOf(declared, expression);
    usingStatement = T(Id::KeywordUsing) + resource[u"resource"].OnErrorContinue() + EndOfLine() + block[u"block"] +
                         End(Id::KeywordUsing) >
                     Ast<UsingStatement>()
                         .SetProperty(&UsingStatement::resourceAcquisition, AstFrom(u"resource"))
                         .SetProperty(&UsingStatement::childStatement, AstFrom(u"block"));
}

}  // namespace veltramond::languages::vb
