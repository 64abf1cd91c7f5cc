/*
 * Fills the rules for C# statements: each reads tokens, labels the parts it needs and builds a
 * syntax node from those labels. The rules are shared members that refer to one another, so
 * `statement` can contain itself through `block`, and AddLoops and AddBlocks use the `variables`
 * and `declarator` rules that AddVariables fills. Where several statements begin alike, a match
 * callback looks ahead without reading and decides which rule applies. Parts marked
 * OnErrorContinue may fail while the statement around them is still built, so half-written code
 * keeps its tree.
 */
#include "veltramond/languages/dotnet/syntax/statements.h"

#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"

namespace veltramond::languages::csharp {
namespace {

// The kind is a template argument, so each instance is a plain function that SetCanMatchCallback
// can take. It only compares what StatementAt finds at the current place and does not move the
// reader.
template <StatementKind kind>
bool IsStatement(ParserState& state) {
    const auto& reader = ReaderOf(state);
    return StatementAt(reader, reader.Place()) == kind;
}

// Tells `using var f = Open();` from `using (f) ...`. The check of usingStatement accepts both, so
// the parenthesis behind the keyword is what separates them. `place` is a local copy; stepping it
// over `await` leaves the reader where it was.
bool IsUsingVariable(ParserState& state) {
    const auto& reader = ReaderOf(state);
    int32_t place = reader.Place();
    if (reader.IdAt(place) == Id::ContextualKeywordAwait) ++place;
    return reader.IdAt(place) == Id::KeywordUsing && reader.IdAt(place + 1) != Id::OpenParenthesis;
}

// Accepts `foreach` as well as `await foreach`. The second form needs both tokens, because `await`
// alone also begins ordinary expressions such as `await task;`.
template <int32_t id>
bool IsNextOrAwaited(ParserState& state) {
    return NextId(state) == id || AreNext<Id::ContextualKeywordAwait, id>(state);
}

}  // namespace

void CSharpGrammar::AddStatements() {
    // Many of these can begin with the same token: an identifier may start a label, a local
    // function, a declaration or an expression. Those that need it carry a match callback, set
    // here or in the functions below. A new statement that shares its first token with another
    // needs such a callback too.
    statement = OneOf(labeledStatement, localFunction, localVariables, ifStatement, returnStatement, usingVariables,
                      usingStatement, forEachStatement, checkedStatement, uncheckedStatement, expressionStatement, block,
                      forStatement, whileStatement, switchStatement, tryStatement, throwStatement, breakStatement,
                      continueStatement, localConstants, yieldStatement, doStatement, lockStatement, goToStatement,
                      emptyStatement, fixedStatement, unsafeStatement);
    statementInBlock.SetCanMatchCallback(IsInBlock);
    // The error handler belongs to the single statement and not to the repetition, so one broken
    // statement goes to SkipStatement and need not end the list around it.
    statementInBlock = statement[u"statement"].OnError(SkipStatement) > AstFrom(u"statement");
    // Reads the same text as `block`, but gives a plain node named Statements instead of a
    // BlockStatement, so that its user can take the children into a collection of its own.
    statements = T(Id::OpenCurlyBrace) + statementInBlock.ZeroOrMore()[u"statements"] + CloseCurlyBrace() >
                 Ast(u"Statements", AstChildrenFrom(u"statements"));
    block = T(Id::OpenCurlyBrace) + statementInBlock.ZeroOrMore()[u"statements"] + CloseCurlyBrace() >
            Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));
    // `=> x;` becomes the same ReturnStatement as `return x;`, so later passes need no separate
    // case for it. The semicolon belongs to this rule; a user of it must not ask for another.
    arrowBody = T(Id::Lambda) + value[u"value"].OnErrorContinue() + SemiColon() >
                Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));

    // A lone semicolon is read but leaves no node, so a body such as that of `while (x);` has
    // nothing to hand to its loop.
    emptyStatement = T(Id::SemiColon) > nullptr;
    // C# allows only some expressions as statements, such as calls and assignments. The whole
    // expression is read first and CheckStatementExpression is run on the result, which keeps the
    // expression rules free of this distinction.
    expressionStatement = expression.OnSuccess(CheckStatementExpression)[u"value"] + SemiColon() >
                          Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));
    // Two tokens are needed, because an identifier alone could as well begin a declaration or a
    // call.
    labeledStatement.SetCanMatchCallback(AreNext<Id::Identifier, Id::Colon>);
    // The statement behind the colon becomes a child of the label, so `a: b: Run();` gives a label
    // within a label.
    labeledStatement = name[u"label"] + T(Id::Colon) + statement[u"statement"].OnErrorContinue() >
                       Ast<LabeledStatement>()
                           .SetProperty(&LabeledStatement::label, AstFrom(u"label"))
                           .SetProperty(&LabeledStatement::childStatement, AstFrom(u"statement"));

    // `else` goes to the nearest `if`: in `if (a) if (b) X(); else Y();` the inner statement is
    // read first and takes it. `else if` needs no rule of its own; it is an IfStatement in
    // falseStatement.
    ifStatement = T(Id::KeywordIf) + Condition(u"condition") + statement[u"true"].OnErrorContinue() +
                      (T(Id::KeywordElse) + statement[u"false"].OnErrorContinue()).Optional() >
                  Ast<IfStatement>()
                      .SetProperty(&IfStatement::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&IfStatement::trueStatement, AstFrom(u"true"))
                      .SetProperty(&IfStatement::falseStatement, AstFrom(u"false"));

    // Jumps
    auto& leftLoop = Rule(u"LeftLoop");
    // With `break` on one line and `count = 0;` on the next, `count` is first on its line, so it
    // is left for the statement that follows.
    leftLoop.SetCanMatchCallback(+[](ParserState& state) {
        // An unfinished line must not take the next one's name.
        return NextId(state) == Id::Identifier && !ReaderOf(state).IsFirstOnLine(ReaderOf(state).Place());
    });
    // The name is read but leaves nothing in the tree, so BreakStatement and ContinueStatement
    // carry no label.
    leftLoop = T(Id::Identifier) > nullptr;
    breakStatement = T(Id::KeywordBreak) + leftLoop.Optional() + SemiColon() > Ast<BreakStatement>();
    continueStatement = T(Id::KeywordContinue) + leftLoop.Optional() + SemiColon() > Ast<ContinueStatement>();
    // For a plain `return;` the label `value` matches nothing and the expression stays unset.
    returnStatement = T(Id::KeywordReturn) + value[u"value"].Optional() + SemiColon() >
                      Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));
    // There is no node of its own for a throw statement: `throw e;` is an ExpressionStatement
    // around the throw expression.
    throwStatement = throwExpression[u"value"] + SemiColon() >
                     Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));
    auto& target = Rule(u"GoToTarget", Alias::CSharpIdentifierErrorAlias);
    // The three forms share one property. `goto end;` stores the name, `goto case 1;` stores the
    // value 1, and `goto default;` stores nothing, so a missing label is what marks the jump to
    // the default section.
    target = name[u"label"] > AstFrom(u"label") |
             T(Id::KeywordCase) + expression[u"value"].OnErrorContinue() > AstFrom(u"value") |
             T(Id::KeywordDefault) > nullptr;
    goToStatement = T(Id::KeywordGoto) + target[u"label"].OnErrorContinue() + SemiColon() >
                    Ast<GoToStatement>().SetProperty(&GoToStatement::label, AstFrom(u"label"));
    auto& yielded = Rule(u"YieldStatementCore");
    // `yield return x;` passes on x and `yield break;` passes on nothing. A YieldStatement without
    // an expression therefore stands for the break.
    yielded =
        T(Id::KeywordReturn) + expression[u"value"].OnErrorContinue() > AstFrom(u"value") | T(Id::KeywordBreak) > nullptr;
    yieldStatement = T(Id::ContextualKeywordYield) + yielded[u"value"].OnErrorContinue() + SemiColon() >
                     Ast<YieldStatement>().SetProperty(&YieldStatement::expression, AstFrom(u"value"));
}

void CSharpGrammar::AddVariables() {
    auto& declaratorValue = Rule(u"LocalVariableInitializer", Alias::CSharpExpressionErrorAlias);
    // A declarator may take more than a plain value behind the `=`, as in `int[] a = { 1, 2 };`,
    // hence the second alternative.
    declaratorValue = OneOf(value, initializer);
    declarator = name[u"name"] + (T(Id::OperatorAssignment) + declaratorValue[u"value"].OnErrorContinue()).Optional() >
                 Ast<VariableDeclarator>()
                     .SetProperty(&VariableDeclarator::name, AstFrom(u"name"))
                     .SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    // takenPart and takenParts refer to each other, so both must be created before either gets its
    // content. The recursion is what reads nested parentheses, as in `var (a, (b, c))`.
    auto& takenPart = Rule(u"DeconstructedVariable", Alias::CSharpIdentifierErrorAlias);
    auto& takenParts = Rule(u"DeconstructedVariableList");
    takenParts = T(Id::OpenParenthesis) + ListOf(takenPart, inBrackets)[u"names"] + CloseParenthesis() >
                 Ast(u"Variables", AstChildrenFrom(u"names"));
    takenPart = OneOf(name, takenParts);
    auto& taken = Rule(u"DeconstructedVariables");
    // `var` is only a contextual keyword and also starts `var x = 1;`, so the parenthesis is part
    // of the check.
    taken.SetCanMatchCallback(AreNext<Id::ContextualKeywordVar, Id::OpenParenthesis>);
    // The value is optional because `foreach (var (a, b) in pairs)` reaches this rule through
    // `variables` and has no `=`.
    taken = T(Id::ContextualKeywordVar) + takenParts[u"names"] +
                (T(Id::OperatorAssignment) + value[u"initializer"].OnErrorContinue()).Optional() >
            Custom(MakeDeconstruction);
    auto& passing = Rule(u"LocalVariableModifier");
    // The modifiers are read in any number and order but leave no node: `ref readonly int x` gives
    // the same declaration as `int x`.
    passing = T(Id::KeywordRef) > nullptr | T(Id::KeywordReadOnly) > nullptr | T(Id::ContextualKeywordScoped) > nullptr;
    auto& declared = Rule(u"DeclaredVariables");
    // The type is written once but belongs to each declarator: `int a = 1, b` gives two
    // declarators, a with an initializer and b without, and both get the type `int`.
    declared = passing.ZeroOrMore() + localType[u"type"] + ListOf(declarator, T(Id::Comma))[u"variables"] >
               Ast<LocalVariableDeclaration>()
                   .AddToCollectionProperty(&LocalVariableDeclaration::declarators, AstChildrenFrom(u"variables"))
                   .SetCollectionItemProperties(&LocalVariableDeclaration::declarators, &VariableDeclarator::type,
                                                AstFrom(u"type"));
    // `variables` checks for itself, although localVariables has the same callback, because it is
    // also used behind `using`, where the reader has already passed the keyword.
    variables.SetCanMatchCallback(IsStatement<StatementKind::Variables>);
    variables = OneOf(taken, declared);
    localVariables.SetCanMatchCallback(IsStatement<StatementKind::Variables>);
    localVariables = variables[u"variables"] + SemiColon() > AstFrom(u"variables");
    usingVariables.SetCanMatchCallback(IsUsingVariable);
    // Passes on the declaration unchanged. Neither `using` nor `await` leaves a mark, so the tree
    // is that of an ordinary local declaration.
    usingVariables = T(Id::ContextualKeywordAwait).Optional() + T(Id::KeywordUsing) +
                         variables[u"variables"].OnErrorContinue() + SemiColon() >
                     AstFrom(u"variables");

    auto& constant = Rule(u"ConstantDeclarator", Alias::CSharpIdentifierErrorAlias);
    // Unlike `declarator`, this one requires the `=` and the value; if either is missing, the
    // error is noted and the constant is still built. The kind is what tells the node from a
    // variable.
    constant = name[u"name"] + T(Id::OperatorAssignment).OnErrorContinue() + expression[u"value"].OnErrorContinue() >
               Ast<VariableDeclarator>()
                   .SetProperty(&VariableDeclarator::kind, VariableDeclaratorKind::Constant)
                   .SetProperty(&VariableDeclarator::name, AstFrom(u"name"))
                   .SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    constantList = ListOf(constant, T(Id::Comma))[u"constants"] > Ast(u"Constants", AstChildrenFrom(u"constants"));
    // As with variables, the single type is given to each constant: `const int a = 1, b = 2;`
    // gives two declarators of type `int`.
    localConstants =
        T(Id::KeywordConst) + type[u"type"].OnErrorContinue() + constantList[u"constants"].OnErrorContinue() + SemiColon() >
        Ast<LocalVariableDeclaration>()
            .AddToCollectionProperty(&LocalVariableDeclaration::declarators, AstChildrenFrom(u"constants"))
            .SetCollectionItemProperties(&LocalVariableDeclaration::declarators, &VariableDeclarator::type,
                                         AstFrom(u"type"));

    auto& functionModifier = Rule(u"LocalFunctionModifiers");
    // The nodes carry the names that the `modifiers` property expects, which are not always the C#
    // words: `extern` becomes External.
    functionModifier = T(Id::ContextualKeywordAsync) > Ast(u"Async") | T(Id::KeywordStatic) > Ast(u"Static") |
                       T(Id::KeywordUnsafe) > Ast(u"Unsafe") | T(Id::KeywordExtern) > Ast(u"External");
    auto& body = Rule(u"LocalFunctionBody", Alias::CSharpMemberBodyErrorAlias);
    AddBody<LocalFunctionStatementBody>(body);
    auto& answer = Rule(u"LocalFunctionReturnType", Alias::CSharpTypeErrorAlias);
    answer = returnType[u"type"] > Ast<ReturnTypeDeclaration>().SetProperty(&ReturnTypeDeclaration::type, AstFrom(u"type"));
    // A function and a variable both begin with a type and a name, so the first token cannot
    // decide between them and StatementAt is asked instead.
    localFunction.SetCanMatchCallback(IsStatement<StatementKind::Function>);
    // The attribute sections have no label: they are read but not kept. `constraints` seems unused
    // below, but TypeParametersConstruction looks it up by that label together with
    // `typeParameters`, so neither may be renamed here alone.
    localFunction = attributeSection.ZeroOrMore() + functionModifier.ZeroOrMore()[u"modifiers"] +
                        answer[u"type"].OnErrorContinue() + name[u"name"].OnErrorContinue() +
                        typeParameters[u"typeParameters"].Optional() + Parameters() +
                        constraints.ZeroOrMore()[u"constraints"] + body[u"body"].OnErrorContinue() >
                    Ast<LocalFunctionStatement>()
                        .SetProperty(&LocalFunctionStatement::modifiers, AstChildrenFrom(u"modifiers"))
                        .SetProperty(&LocalFunctionStatement::returnType, AstFrom(u"type"))
                        .SetProperty(&LocalFunctionStatement::name, AstFrom(u"name"))
                        .AddToCollectionProperty(&LocalFunctionStatement::typeParameters, Make<TypeParametersConstruction>())
                        .AddToCollectionProperty(&LocalFunctionStatement::parameters, AstChildrenFrom(u"parameters"))
                        .SetProperty(&LocalFunctionStatement::body, AstFrom(u"body"));
}

void CSharpGrammar::AddLoops() {
    whileStatement = T(Id::KeywordWhile) + Condition(u"condition") + statement[u"statement"].OnErrorContinue() >
                     Ast<WhileStatement>()
                         .SetProperty(&WhileStatement::conditionExpression, AstFrom(u"condition"))
                         .SetProperty(&WhileStatement::childStatement, AstFrom(u"statement"));
    // The body comes before the condition in the text, but both are found by label, so the order
    // in which the properties are set does not matter.
    doStatement = T(Id::KeywordDo) + statement[u"statement"].OnErrorContinue() + T(Id::KeywordWhile).OnErrorContinue() +
                      Condition(u"condition") + SemiColon() >
                  Ast<DoStatement>()
                      .SetProperty(&DoStatement::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&DoStatement::childStatement, AstFrom(u"statement"));

    // Wraps the declarators in an expression node, because ForStatement keeps its initializers in
    // a list of expressions. The callback is repeated here so that `first` can choose between a
    // declaration and a list of expressions.
    auto& declared = Rule(u"ForVariables");
    declared.SetCanMatchCallback(IsStatement<StatementKind::Variables>);
    declared = variables[u"variables"] > Ast<VariableDeclarationExpression>().AddToCollectionProperty(
                                             &VariableDeclarationExpression::declarators, AstChildrenFrom(u"variables"));
    auto& step = Rule(u"StatementExpression", Alias::CSharpExpressionErrorAlias);
    step = expression.OnSuccess(CheckStatementExpression)[u"value"] > AstFrom(u"value");
    auto& steps = Rule(u"StatementExpressionList");
    steps = ListOf(step, T(Id::Comma))[u"steps"] > Ast(u"StatementExpressionList", AstChildrenFrom(u"steps"));
    auto& first = Rule(u"ForInitializer");
    // Both forms end in a node of the same name, so forStatement can take its children without
    // knowing which was written. `int i = 0, j = 1` gives one child that holds two declarators,
    // while `i = 0, j = 1` gives two.
    first = declared[u"variables"] > Ast(u"ForInitializer", AstFrom(u"variables")) |
            steps[u"steps"] > Ast(u"ForInitializer", AstChildrenFrom(u"steps"));
    // Each of the three parts may be missing, but both semicolons are required. For `for (;;)` the
    // condition stays unset and both lists stay empty.
    forStatement = T(Id::KeywordFor) + T(Id::OpenParenthesis).OnErrorContinue() + first[u"first"].Optional() + SemiColon() +
                       expression[u"condition"].Optional() + SemiColon() + steps[u"steps"].Optional() + CloseParenthesis() +
                       statement[u"statement"].OnErrorContinue() >
                   Ast<ForStatement>()
                       .AddToCollectionProperty(&ForStatement::initializerExpressions, AstChildrenFrom(u"first"))
                       .SetProperty(&ForStatement::conditionExpression, AstFrom(u"condition"))
                       .AddToCollectionProperty(&ForStatement::iteratorExpressions, AstChildrenFrom(u"steps"))
                       .SetProperty(&ForStatement::childStatement, AstFrom(u"statement"));

    auto& item = Rule(u"ForEachVariable", Alias::CSharpTypeErrorAlias);
    auto& items = Rule(u"ForEachVariables", Alias::CSharpTypeErrorAlias);
    // What is not a declaration, such as `(a, b)` in `foreach ((a, b) in pairs)`, is read as an
    // expression, and CheckLoopVariables then looks at it.
    items = expression.OnSuccess(CheckLoopVariables)[u"items"] > AstFrom(u"items");
    item = OneOf(declared, items);
    forEachStatement.SetCanMatchCallback(IsNextOrAwaited<Id::KeywordForEach>);
    // Take care with the labels: `item` is the loop variable and `items` the sequence. The
    // optional `await` has no label, so ForEachStatement does not show it.
    forEachStatement = T(Id::ContextualKeywordAwait).Optional() + T(Id::KeywordForEach) +
                           T(Id::OpenParenthesis).OnErrorContinue() + item[u"item"].OnErrorContinue() +
                           T(Id::KeywordIn).OnErrorContinue() + expression[u"items"].OnErrorContinue() + CloseParenthesis() +
                           statement[u"statement"].OnErrorContinue() >
                       Ast<ForEachStatement>()
                           .SetProperty(&ForEachStatement::elementExpression, AstFrom(u"item"))
                           .SetProperty(&ForEachStatement::enumerableExpression, AstFrom(u"items"))
                           .SetProperty(&ForEachStatement::childStatement, AstFrom(u"statement"));
}

void CSharpGrammar::AddBlocks() {
    auto& caught = Rule(u"CatchVariable");
    // The name may be missing, as in `catch (IOException)`; the declarator then has a type only.
    caught = T(Id::OpenParenthesis) + type[u"type"].OnErrorContinue() + name[u"name"].Optional() + CloseParenthesis() >
             Ast<VariableDeclarator>()
                 .SetProperty(&VariableDeclarator::type, AstFrom(u"type"))
                 .SetProperty(&VariableDeclarator::name, AstFrom(u"name"));
    auto& catchClause = Rule(u"CatchClause");
    // The parentheses and the filter are independent of each other: `catch { }`, `catch (E e) { }`
    // and `catch when (ready) { }` all match. A clause that catches everything is one whose
    // variableDeclarator is unset.
    catchClause = T(Id::KeywordCatch) + caught[u"caught"].Optional() +
                      (T(Id::ContextualKeywordWhen) + Condition(u"condition")).Optional() +
                      block[u"block"].OnErrorContinue() >
                  Ast<CatchClause>()
                      .SetProperty(&CatchClause::variableDeclarator, AstFrom(u"caught"))
                      .SetProperty(&CatchClause::conditionExpression, AstFrom(u"condition"))
                      .SetProperty(&CatchClause::catchBlock, AstFrom(u"block"));
    tryStatement = T(Id::KeywordTry) + block[u"try"].OnErrorContinue() + catchClause.ZeroOrMore()[u"catches"] +
                       (T(Id::KeywordFinally) + block[u"finally"].OnErrorContinue()).Optional() >
                   Ast<TryStatement>()
                       .SetProperty(&TryStatement::tryBlock, AstFrom(u"try"))
                       .AddToCollectionProperty(&TryStatement::catchClauses, AstChildrenFrom(u"catches"))
                       .SetProperty(&TryStatement::finallyBlock, AstFrom(u"finally"));

    // The node type is passed as an empty std::type_identity value, because the template parameter
    // of a lambda is easier to deduce from an argument than to name in a call. It serves the
    // statements that are one keyword and a block.
    auto withBlock = [&]<class TNode>(NonTerminal& rule, int32_t word, std::type_identity<TNode>) {
        rule = T(word) + block[u"block"].OnErrorContinue() >
               Ast<TNode>().SetProperty(&TNode::childStatement, AstFrom(u"block"));
    };
    withBlock(unsafeStatement, Id::KeywordUnsafe, std::type_identity<UnsafeStatement>());
    // The brace is part of the check because `checked(a + b)` is an expression and must be left to
    // expressionStatement. The same holds for `unchecked` below.
    checkedStatement.SetCanMatchCallback(AreNext<Id::KeywordChecked, Id::OpenCurlyBrace>);
    withBlock(checkedStatement, Id::KeywordChecked, std::type_identity<CheckedStatement>());
    uncheckedStatement.SetCanMatchCallback(AreNext<Id::KeywordUnchecked, Id::OpenCurlyBrace>);
    withBlock(uncheckedStatement, Id::KeywordUnchecked, std::type_identity<UncheckedStatement>());
    lockStatement = T(Id::KeywordLock) + Condition(u"value") + statement[u"statement"].OnErrorContinue() >
                    Ast<LockStatement>()
                        .SetProperty(&LockStatement::expression, AstFrom(u"value"))
                        .SetProperty(&LockStatement::childStatement, AstFrom(u"statement"));

    // The same wrapping as in the `for` loop: the declarators move into an expression node, so
    // that UsingStatement has one property for `using (var f = Open())` and `using (f)`.
    auto& declared = Rule(u"ResourceVariables");
    declared.SetCanMatchCallback(IsStatement<StatementKind::Variables>);
    declared = variables[u"variables"] > Ast<VariableDeclarationExpression>().AddToCollectionProperty(
                                             &VariableDeclarationExpression::declarators, AstChildrenFrom(u"variables"));
    auto& resource = Rule(u"ResourceAcquisition", Alias::CSharpExpressionErrorAlias);
    resource = OneOf(declared, expression);
    usingStatement.SetCanMatchCallback(IsNextOrAwaited<Id::KeywordUsing>);
    // Here too `await` is read without a label and is not kept in the node.
    usingStatement = T(Id::ContextualKeywordAwait).Optional() + T(Id::KeywordUsing) +
                         T(Id::OpenParenthesis).OnErrorContinue() + resource[u"resource"].OnErrorContinue() +
                         CloseParenthesis() + statement[u"statement"].OnErrorContinue() >
                     Ast<UsingStatement>()
                         .SetProperty(&UsingStatement::resourceAcquisition, AstFrom(u"resource"))
                         .SetProperty(&UsingStatement::childStatement, AstFrom(u"statement"));

    auto& pointer = Rule(u"PointerType", Alias::CSharpTypeErrorAlias);
    // The type rule reads any type; CheckPointerType is run on the result, since `fixed` declares
    // pointers.
    pointer = type.OnSuccess(CheckPointerType)[u"type"] > AstFrom(u"type");
    // One type serves all declarators, so in `fixed (byte* p = a, q = b)` both p and q get
    // `byte*`.
    fixedStatement =
        T(Id::KeywordFixed) + T(Id::OpenParenthesis).OnErrorContinue() + pointer[u"type"].OnErrorContinue() +
            ListOf(declarator, T(Id::Comma))[u"variables"] + CloseParenthesis() + statement[u"statement"].OnErrorContinue() >
        Ast<FixedStatement>()
            .AddToCollectionProperty(&FixedStatement::variableDeclarators, AstChildrenFrom(u"variables"))
            .SetCollectionItemProperties(&FixedStatement::variableDeclarators, &VariableDeclarator::type, AstFrom(u"type"))
            .SetProperty(&FixedStatement::childStatement, AstFrom(u"statement"));
}

}  // namespace veltramond::languages::csharp
