/*
 * Builds the parser grammar for whole Python files and hands out one shared grammar for each pair
 * of version and root. The rules are C++ expressions: `+` puts terms in sequence, `|` separates
 * alternatives, and what stands behind `>` makes the tree node from the labelled parts. Rules that
 * several functions need are members, made before the constructor body runs, so one function can
 * mention a rule that a later one fills. Kinds of statements meet in `statement`, which blocks and
 * the document repeat, while expressions come from the base class. Where version 2 and 3 differ
 * here, the choice falls while the grammar is built.
 */
#include "veltramond/languages/python/syntax/python_grammar.h"

#include "veltramond/base/value.h"
#include "veltramond/languages/python/syntax/expression_grammar.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

#include <map>
#include <mutex>
#include <utility>

namespace veltramond::languages::python {
namespace {

using namespace text::parsing;

/// Whole files: the statements.
class PythonGrammar final : public ExpressionGrammar {
public:
    explicit PythonGrammar(PythonVersion version);

private:
    void AddDeclarations();
    void AddSimpleStatements();
    void AddAssignments();
    void AddImports();
    void AddStatementsOfVersion2();
    void AddBlocks();
    void AddCompoundStatements();
    void AddMatch();

    // Decorators, simple lines and the head of a `match` share this, so all three recover through
    // SkipLine when something else stands where the line should end.
    EbnfTerm& EndOfLine() { return T(Id::LineTerminator).OnError(SkipLine); }

    // These references are bound in member initializers, after the base class is built and before
    // the constructor body. A rule is therefore a valid target from the start, even while it has
    // no content: `function` refers to `suite`, which AddBlocks fills only later. A rule used by
    // more than one Add function belongs here; the others are local to their function.
    NonTerminal& function = Rule(u"FuncDef");
    NonTerminal& classDeclaration = Rule(u"ClassDef");
    NonTerminal& decorated = Rule(u"Decorated");

    NonTerminal& statement = Rule(u"Statement", Name::PythonStatementErrorAlias);
    NonTerminal& statementInBlock = Rule(u"StatementInBlock");
    NonTerminal& line = Rule(u"StmtList", Name::PythonStatementErrorAlias);
    NonTerminal& simpleStatement = Rule(u"SimpleStmt", Name::PythonStatementErrorAlias);
    NonTerminal& block = Rule(u"Block", Name::PythonStatementErrorAlias);
    NonTerminal& suite = Rule(u"ColonSuite");
    NonTerminal& otherwise = Rule(u"Else");

    NonTerminal& expressionStatement = Rule(u"ExpressionStmt");
    NonTerminal& typeStatement = Rule(u"TypeStmt");
    NonTerminal& assertStatement = Rule(u"AssertStmt");
    NonTerminal& deleteStatement = Rule(u"DelStmt");
    NonTerminal& passStatement = Rule(u"PassStmt");
    NonTerminal& breakStatement = Rule(u"BreakStmt");
    NonTerminal& continueStatement = Rule(u"ContinueStmt");
    NonTerminal& returnStatement = Rule(u"ReturnStmt");
    NonTerminal& raiseStatement = Rule(u"RaiseStmt");
    NonTerminal& globalStatement = Rule(u"GlobalStmt");
    NonTerminal& nonLocalStatement = Rule(u"NonLocalStmt");
    NonTerminal& importStatement = Rule(u"ImportStmt");
    NonTerminal& fromImportStatement = Rule(u"FromImportStmt");
    NonTerminal& printStatement = Rule(u"PrintStmt");
    NonTerminal& executeStatement = Rule(u"ExecStmt");

    NonTerminal& ifStatement = Rule(u"IfStmt");
    NonTerminal& matchStatement = Rule(u"MatchStmt");
    NonTerminal& caseClause = Rule(u"CaseClause");
    NonTerminal& strayCase = Rule(u"StrayCase");
    NonTerminal& whileStatement = Rule(u"WhileStmt");
    NonTerminal& forStatement = Rule(u"ForStmt");
    NonTerminal& tryStatement = Rule(u"TryStmt");
    NonTerminal& withStatement = Rule(u"WithStmt");
    NonTerminal& strayBlock = Rule(u"StrayBlock");
};

PythonGrammar::PythonGrammar(PythonVersion version) : ExpressionGrammar(version) {
    // The order of these calls is loose, because they connect rules by reference. What counts is
    // that each member rule has its content by the time the constructor ends, since the grammar is
    // handed out right after that.
    AddDeclarations();
    AddSimpleStatements();
    AddAssignments();
    AddImports();
    AddStatementsOfVersion2();
    AddBlocks();
    AddCompoundStatements();
    AddMatch();

    auto& document = Rule(u"FileInput");
    // A file may be empty, and then there is no first token by which the root could be chosen. The
    // callback lets the root match regardless, and the loop below then yields no statements.
    document.SetCanMatchCallback(CanAlwaysMatch);
    SetRoot(document);
    document = statementInBlock.ZeroOrMore()[u"statements"] >
               Ast<CompilationUnit>().AddToCollectionProperty(&CompilationUnit::statements, AstChildrenFrom(u"statements"));
}

void PythonGrammar::AddDeclarations() {
    auto& typeParameters = Rule(u"TypeParameters");
    // The `TypeParameters` node is only a carrier: functions and classes take its children into
    // their own collections and drop the node itself.
    typeParameters = T(Id::OpenSquareBrace) + ListOf(parameter, inBrackets)[u"parameters"] + CloseSquareBrace() >
                     Ast(u"TypeParameters", AstChildrenFrom(u"parameters"));
    auto& result = Rule(u"ReturnAnnotation");
    result = T(Id::RightArrow) + expression[u"type"].OnErrorContinue() > AstFrom(u"type");
    // For `def f[T](a, b) -> int:` the name is `f`, the type parameters hold `T`, the parameters
    // hold `a` and `b`, and the return annotation is `int` itself, without a node for the arrow.
    // Most parts continue on error, so a half-typed head still gives a declaration. Only a missing
    // parenthesis skips ahead, as the parameters can't be found without it.
    function = T(Id::KeywordDef) + simpleName[u"name"].OnErrorContinue() + typeParameters[u"types"].Optional() +
                   T(Id::OpenParenthesis).OnError(SkipThroughOpenParenthesis) +
                   ListOf(parameter, inParameters)[u"parameters"] + CloseParenthesis() + result[u"result"].Optional() +
                   suite[u"body"].OnErrorContinue() >
               Ast<FunctionDeclaration>()
                   .SetProperty(&FunctionDeclaration::name, AstFrom(u"name"))
                   .AddToCollectionProperty(&FunctionDeclaration::typeParameters, AstChildrenFrom(u"types"))
                   .AddToCollectionProperty(&FunctionDeclaration::parameters, AstChildrenFrom(u"parameters"))
                   .SetProperty(&FunctionDeclaration::returnAnnotationExpression, AstFrom(u"result"))
                   .SetProperty(&FunctionDeclaration::body, AstFrom(u"body"));

    auto& baseClass = Rule(u"BaseClass", Name::PythonExpressionErrorAlias);
    baseClass = argument[u"argument"] > Custom(MakeBaseClass);
    auto& inheritance = Rule(u"Inheritance");
    inheritance = T(Id::OpenParenthesis) + ListOf(baseClass, inBrackets)[u"classes"] + CloseParenthesis() >
                  Ast(u"Inheritance", AstChildrenFrom(u"classes"));
    // ValidateMethods hangs on the body term, so it runs when the body is complete, and not for
    // the name or the bases.
    classDeclaration = T(Id::KeywordClass) + simpleName[u"name"].OnErrorContinue() + typeParameters[u"types"].Optional() +
                           inheritance[u"bases"].Optional() + suite[u"body"].OnErrorContinue().OnComplete(ValidateMethods) >
                       Ast<ClassDeclaration>()
                           .SetProperty(&ClassDeclaration::name, AstFrom(u"name"))
                           .AddToCollectionProperty(&ClassDeclaration::typeParameters, AstChildrenFrom(u"types"))
                           .AddToCollectionProperty(&ClassDeclaration::inheritance, AstChildrenFrom(u"bases"))
                           .SetProperty(&ClassDeclaration::body, AstFrom(u"body"));

    auto& decorator = Rule(u"Decorator");
    // The end of the line is part of the decorator. That is why several of them can simply be
    // repeated, and why the declaration has to start on a line of its own.
    decorator = T(Id::DecoratorDelimiter) + expression[u"value"].OnErrorContinue() + EndOfLine() > Custom(MakeDecorator);
    auto& declaration = Rule(u"ClassOrFuncDef", Name::PythonStatementErrorAlias);
    declaration = OneOf(function, classDeclaration);
    // No node of its own arises for the decorated form. The construction takes the function or
    // class that `declaration` made and adds the decorators to it, so whoever walks the tree meets
    // the same node types with or without decorators.
    decorated = decorator.OneOrMore()[u"decorators"] + declaration[u"declaration"].OnErrorContinue() >
                AstFrom<DeclarationBase>(u"declaration")
                    .AddToCollectionProperty(&DeclarationBase::decorators, AstChildrenFrom(u"decorators"));
}

// Statements on one line

void PythonGrammar::AddSimpleStatements() {
    auto& message = Rule(u"AssertMessage");
    // Passes on the bare expression, so the comma leaves no trace in the tree. For `assert x, "m"`
    // the statement gets `x` as condition and `"m"` as message.
    message = T(Id::Comma) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    assertStatement = T(Id::KeywordAssert) + expression[u"condition"].OnErrorContinue() + message[u"message"].Optional() >
                      Ast<AssertStatement>()
                          .SetProperty(&AssertStatement::conditionExpression, AstFrom(u"condition"))
                          .SetProperty(&AssertStatement::messageExpression, AstFrom(u"message"));
    deleteStatement = T(Id::KeywordDel) + targets[u"targets"].OnErrorContinue() >
                      Ast<DeleteStatement>().SetProperty(&DeleteStatement::expression, AstFrom(u"targets"));
    passStatement = T(Id::KeywordPass) > Ast<PassStatement>();
    breakStatement = T(Id::KeywordBreak) > Ast<BreakStatement>();
    continueStatement = T(Id::KeywordContinue) > Ast<ContinueStatement>();
    // A bare `return` is complete: the value is optional, and the expression then stays unset.
    returnStatement = T(Id::KeywordReturn) + expressions[u"value"].Optional() >
                      Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));
    globalStatement = T(Id::KeywordGlobal) + ListOf(simpleName, T(Id::Comma))[u"names"] >
                      Ast<GlobalStatement>().AddToCollectionProperty(&GlobalStatement::names, AstChildrenFrom(u"names"));
    nonLocalStatement =
        T(Id::KeywordNonLocal) + ListOf(simpleName, T(Id::Comma))[u"names"] >
        Ast<NonLocalStatement>().AddToCollectionProperty(&NonLocalStatement::names, AstChildrenFrom(u"names"));

    auto& next = Rule(u"RaiseStmtRest");
    // One rule serves both versions, with `from` or a comma in front of the value. In version 3,
    // `raise E from c` puts `c` into tracebackExpression, so that property holds the cause there
    // and not a traceback.
    next = T(isVersion3 ? Id::KeywordFrom : Id::Comma) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    auto raise = [&]() -> EbnfTerm& { return T(Id::KeywordRaise) + expression[u"type"].Optional(); };
    auto raiseOf = [&]() -> AstConstruction<RaiseStatement> {
        return Ast<RaiseStatement>()
            .SetProperty(&RaiseStatement::exceptionTypeExpression, AstFrom(u"type"))
            .SetProperty(&RaiseStatement::tracebackExpression, AstFrom(u"traceback"));
    };
    if (isVersion3) {
        raiseStatement = raise() + next[u"traceback"].Optional() > raiseOf();
    } else {
        // The same rule stands here twice, and the position decides the meaning. `raise E, v, t`
        // gives type `E`, value `v` and traceback `t`; `raise E, v` fills the value and leaves the
        // traceback unset, as the first place takes what comes first.
        raiseStatement = raise() + next[u"value"].Optional() + next[u"traceback"].Optional() >
                         raiseOf().SetProperty(&RaiseStatement::valueExpression, AstFrom(u"value"));
    }
}

void PythonGrammar::AddAssignments() {
    using Kind = OperatorKind;
    auto& assignment = Rule(u"AssignmentStmt");
    auto& choice = Make<EbnfAlternation>();
    // A plain `=` has the kind None, as no calculation goes with it. The others carry the operator
    // that is applied before the value is stored. A new augmented assignment needs no more than a
    // line here.
    constexpr std::pair<int32_t, Kind> Assignments[] = {
        {Id::OperatorAssignment, Kind::None},
        {Id::OperatorAdditionAssignment, Kind::Addition},
        {Id::OperatorSubtractionAssignment, Kind::Subtraction},
        {Id::OperatorMultiplicationAssignment, Kind::Multiplication},
        {Id::OperatorDivisionAssignment, Kind::Division},
        {Id::OperatorFloorDivisionAssignment, Kind::FloorDivision},
        {Id::OperatorModulusAssignment, Kind::Modulus},
        {Id::OperatorPowerAssignment, Kind::Power},
        {Id::OperatorRightShiftAssignment, Kind::RightShift},
        {Id::OperatorLeftShiftAssignment, Kind::LeftShift},
        {Id::OperatorBitwiseAndAssignment, Kind::BitwiseAnd},
        {Id::OperatorExclusiveOrAssignment, Kind::ExclusiveOr},
        {Id::OperatorBitwiseOrAssignment, Kind::BitwiseOr},
        {Id::OperatorMatrixMultiplicationAssignment, Kind::MatrixMultiplication},
    };
    for (auto [id, kind] : Assignments) {
        // This node knows its operator and its right side only. The left side has been read before
        // this rule begins, so MakeExpressionStatement has to bring the two together.
        choice.Append(T(id) + expressions[u"value"].OnErrorContinue() >
                      Ast<AssignmentStatement>()
                          .SetProperty(&AssignmentStatement::operatorKind, kind)
                          .SetProperty(&AssignmentStatement::rightExpression, AstFrom(u"value")));
    }
    if (isVersion3) {
        // An annotation is treated as one more kind of assignment. `x: int = 5` gives `int` as
        // annotation and `5` as right side, while `x: int` leaves the right side unset, so a
        // missing value is normal here.
        choice.Append(T(Id::Colon) + expression[u"type"].OnErrorContinue() +
                          (T(Id::OperatorAssignment) + expressions[u"value"].OnErrorContinue()).Optional() >
                      Ast<AssignmentStatement>()
                          .SetProperty(&AssignmentStatement::annotationExpression, AstFrom(u"type"))
                          .SetProperty(&AssignmentStatement::rightExpression, AstFrom(u"value")));
    }
    assignment = choice;
    // Expressions and assignments start alike, so the rule reads the left side first and then sees
    // what follows. In `a = b = c`, `left` is `a` and `right` has two entries, `= b` and `= c`. In
    // `f(x)` alone, `right` is empty. The repetition also accepts mixtures such as `a += b = c`,
    // which the language doesn't allow.
    expressionStatement = expressions[u"left"] + assignment.ZeroOrMore()[u"right"] > Custom(MakeExpressionStatement);

    // An alias becomes an ordinary assignment: `type X[T] = list[T]` has `X` on the left and
    // `list[T]` on the right. The parameters in the brackets have no label, so they are read but
    // don't reach the node.
    typeStatement = T(Id::KeywordType) + simpleName[u"name"].OnErrorContinue() +
                        (T(Id::OpenSquareBrace) + ListOf(parameter, inBrackets) + CloseSquareBrace()).Optional() +
                        T(Id::OperatorAssignment).OnErrorContinue() + expression[u"type"].OnErrorContinue() >
                    Ast<AssignmentStatement>()
                        .SetProperty(&AssignmentStatement::leftExpression, AstFrom(u"name"))
                        .SetProperty(&AssignmentStatement::rightExpression, AstFrom(u"type"));
}

void PythonGrammar::AddImports() {
    auto& part = Rule(u"ModuleContinuation");
    // Keeps the dot together with the name behind it, so that the full dotted name can be put
    // together again, dots included.
    part =
        T(Id::Dot)[u"dot"] + T(Id::Identifier)[u"name"].OnErrorContinue() > Ast(u"More", AstFrom(u"dot"), AstFrom(u"name"));

    auto& module = Rule(u"ModuleBoundName", Name::PythonIdentifierErrorAlias);
    // For `import a.b.c as d`, `first` is `a` and `more` has two `More` nodes. The 1 reaches into
    // those nodes instead of taking them whole, so the original name is made of `a`, `.`, `b`, `.`
    // and `c`, and the binding is `d`.
    module = T(Id::Identifier)[u"first"] + part.ZeroOrMore()[u"more"] +
                 (T(Id::KeywordAs) + T(Id::Identifier)[u"binding"].OnErrorContinue()).Optional() >
             Ast<BoundName>()
                 .SetProperty(&BoundName::original, AstFrom(u"first"), AstChildrenFrom(u"more", 1))
                 .SetProperty(&BoundName::binding, AstFrom(u"binding"));
    importStatement =
        T(Id::KeywordImport) + ListOf(module, T(Id::Comma))[u"modules"] >
        Ast<ImportStatement>().AddToCollectionProperty(&ImportStatement::moduleNames, AstChildrenFrom(u"modules"));

    auto& source = Rule(u"RelativeModule", Name::PythonIdentifierErrorAlias);
    // In C++ `+` binds tighter than `>`, and `>` tighter than `|`, so each alternative keeps its
    // own construction without parentheses. The first alternative begins with a dot, the second
    // with a name, so one token decides. Behind the dots the name is optional, for `from . import
    // x`; with `..a.b` the dots come first in the original name.
    source = T(Id::Dot).OneOrMore()[u"dots"] + (T(Id::Identifier)[u"first"] + part.ZeroOrMore()[u"more"]).Optional() >
                 Ast<BoundName>().SetProperty(&BoundName::original, AstChildrenFrom(u"dots"), AstFrom(u"first"),
                                              AstChildrenFrom(u"more", 1)) |
             T(Id::Identifier)[u"first"] + part.ZeroOrMore()[u"more"] >
                 Ast<BoundName>().SetProperty(&BoundName::original, AstFrom(u"first"), AstChildrenFrom(u"more", 1));
    auto& name = Rule(u"ImportedIdentifier", Name::PythonIdentifierErrorAlias);
    name = T(Id::Identifier)[u"name"] + (T(Id::KeywordAs) + T(Id::Identifier)[u"binding"].OnErrorContinue()).Optional() >
           Ast<BoundName>()
               .SetProperty(&BoundName::original, AstFrom(u"name"))
               .SetProperty(&BoundName::binding, AstFrom(u"binding"));
    auto importOf = [&]() -> AstConstruction<FromImportStatement> {
        // Both lists of names, with and without parentheses, need the same construction, so each
        // gets one from here.
        return Ast<FromImportStatement>().AddToCollectionProperty(&FromImportStatement::identifiers,
                                                                  AstChildrenFrom(u"names"));
    };
    auto& names = Rule(u"ImportStmtTrailer", Name::PythonIdentifierErrorAlias);
    // The first token tells the three forms apart: a name, a parenthesis or a star. With the star,
    // no identifiers are collected and importsAll is the only sign of it.
    names = ListOf(name, T(Id::Comma))[u"names"] > importOf() |
            T(Id::OpenParenthesis) + ListOf(name, inBrackets)[u"names"] + CloseParenthesis() > importOf() |
            T(Id::OperatorMultiplication) > Ast<FromImportStatement>().SetProperty(&FromImportStatement::importsAll, true);
    // The statement node is made by the trailer, at the end of the line, and this rule only adds
    // the module name to it. All alternatives of `names` must therefore go on making a
    // FromImportStatement.
    fromImportStatement =
        T(Id::KeywordFrom) + source[u"module"].OnErrorContinue() + T(Id::KeywordImport).OnErrorContinue() +
            names[u"names"].OnErrorContinue() >
        AstFrom<FromImportStatement>(u"names").SetProperty(&FromImportStatement::moduleName, AstFrom(u"module"));
}

// Runs for both versions, but only the version 2 branch in AddBlocks puts these two rules among
// the simple statements. In a version 3 grammar they are defined and never reached.
void PythonGrammar::AddStatementsOfVersion2() {
    auto& output = Rule(u"PrintStmtOutput");
    output = T(Id::Comma) + expressions[u"value"].OnErrorContinue() > AstFrom(u"value");
    // The output comes from one of two places. `print a, b` fills `values`, whereas `print >>f, a`
    // has no values in front, takes `f` as target and finds `a` in `output`. Both labels feed the
    // same property.
    printStatement =
        T(Id::KeywordPrint) + expressions[u"values"].Optional() +
            (T(Id::OperatorRightShift) + expression[u"target"].OnErrorContinue() + output[u"output"].Optional()).Optional() >
        Ast<PrintStatement>()
            .SetProperty(&PrintStatement::targetExpression, AstFrom(u"target"))
            .SetProperty(&PrintStatement::outputExpression, AstFrom(u"values"), AstFrom(u"output"));
    auto& locals = Rule(u"ExecStmtLocals");
    locals = T(Id::Comma) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    // The code is a calculation and not a full expression, because an expression would take the
    // `in` for a membership test. In `exec c in g, l` the word must be left over to introduce the
    // globals `g` and the locals `l`.
    executeStatement =
        T(Id::KeywordExec) + calculation[u"code"].OnErrorContinue() +
            (T(Id::KeywordIn) + expression[u"globals"].OnErrorContinue() + locals[u"locals"].Optional()).Optional() >
        Ast<ExecuteStatement>()
            .SetProperty(&ExecuteStatement::codeExpression, AstFrom(u"code"))
            .SetProperty(&ExecuteStatement::globalsExpression, AstFrom(u"globals"))
            .SetProperty(&ExecuteStatement::localsExpression, AstFrom(u"locals"));
}

// Blocks, and the statements that have some

void PythonGrammar::AddBlocks() {
    // What differs is that version 3 has `nonlocal` and the `type` statement, and version 2 has
    // `print` and `exec`. A new simple statement must be added to the branch of each version that
    // knows it.
    if (isVersion3) {
        simpleStatement = OneOf(expressionStatement, returnStatement, raiseStatement, importStatement, fromImportStatement,
                                passStatement, assertStatement, deleteStatement, breakStatement, continueStatement,
                                globalStatement, nonLocalStatement, typeStatement);
    } else {
        simpleStatement = OneOf(expressionStatement, returnStatement, raiseStatement, importStatement, fromImportStatement,
                                passStatement, assertStatement, deleteStatement, breakStatement, continueStatement,
                                globalStatement, printStatement, executeStatement);
    }
    auto& next = Rule(u"SimpleStmtContinuation");
    // The statement behind the semicolon is optional, since a line may end with one. In `a; b;`
    // the first continuation gives `b` and the second gives nothing.
    next = T(Id::SemiColon) + simpleStatement[u"statement"].Optional() > AstFrom(u"statement");
    line = simpleStatement[u"first"] + next.ZeroOrMore()[u"more"] + EndOfLine() >
           AstConditional<BlockStatement>(AstFrom(u"first"), AstChildrenFrom(u"more"))
               .AddToCollectionProperty(&BlockStatement::childStatements, AstFrom(u"first"), AstChildrenFrom(u"more"));

    // The last two are statements only by mistake: a `case` outside of a `match`, and an indented
    // block that no head announces. Taking them in here keeps their content in the tree.
    statement = OneOf(line, ifStatement, function, decorated, classDeclaration, forStatement, withStatement, tryStatement,
                      whileStatement, matchStatement, strayCase, strayBlock);
    // IsInBlock decides whether the loops around this rule go on, not the tokens that a statement
    // can begin with. A line that it lets in but no statement can read fails inside, where
    // SkipLine deals with it, and the loop can continue behind it.
    statementInBlock.SetCanMatchCallback(IsInBlock);
    statementInBlock = statement[u"statement"].OnError(SkipLine) > AstFrom(u"statement");

    block = T(Id::Indent) + statementInBlock.ZeroOrMore()[u"statements"] + T(Id::Dedent) >
            Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));
    // Reads the very same block as a proper suite does, but reports the indent before it begins.
    strayBlock = block.OnInitialize(ReportUnexpectedIndent)[u"block"] > AstFrom(u"block");
    auto& body = Rule(u"Suite", Name::PythonStatementErrorAlias);
    // Covers both forms of a body: a new line with an indented block, or statements behind the
    // colon as in `if x: a; b`. The second wraps its line in a BlockStatement, so that either way
    // the body is a block.
    body = T(Id::LineTerminator) + block[u"block"].OnErrorContinue() > AstFrom(u"block") |
           line[u"line"] > Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstFrom(u"line"));
    // The colon has a label, unlike other punctuation in these rules, because MakeSuite makes the
    // node from the labelled parts.
    suite = T(Id::Colon).OnError(SkipThroughColon)[u"colon"] + body[u"body"].OnErrorContinue() > Custom(MakeSuite);
    otherwise = T(Id::KeywordElse) + suite[u"body"].OnErrorContinue() > AstFrom(u"body");
}

void PythonGrammar::AddCompoundStatements() {
    // `if` and `elif` differ in nothing but the keyword, so both rules are built from this one and
    // give the same node.
    auto conditionOf = [&](int32_t id) -> EbnfTerm& {
        return T(id) + expression[u"condition"].OnErrorContinue() + suite[u"body"].OnErrorContinue() >
               Ast<IfStatementCondition>()
                   .SetProperty(&IfStatementCondition::conditionExpression, AstFrom(u"condition"))
                   .SetProperty(&IfStatementCondition::statement, AstFrom(u"body"));
    };
    auto& first = Rule(u"IfStmtIfCondition");
    first = conditionOf(Id::KeywordIf);
    auto& next = Rule(u"IfStmtElIfCondition");
    next = conditionOf(Id::KeywordElIf);
    // `if` and `elif` parts end up in one list, in the order of the text: `if a: … elif b: … else:
    // …` gives two conditions, and the `else` has its own property.
    ifStatement = first[u"first"] + next.ZeroOrMore()[u"more"] + otherwise[u"else"].Optional() >
                  Ast<IfStatement>()
                      .AddToCollectionProperty(&IfStatement::conditions, AstFrom(u"first"), AstChildrenFrom(u"more"))
                      .SetProperty(&IfStatement::elseStatement, AstFrom(u"else"));

    whileStatement = T(Id::KeywordWhile) + expression[u"condition"].OnErrorContinue() + suite[u"body"].OnErrorContinue() +
                         otherwise[u"else"].Optional() >
                     Ast<WhileStatement>()
                         .SetProperty(&WhileStatement::conditionExpression, AstFrom(u"condition"))
                         .SetProperty(&WhileStatement::loopStatement, AstFrom(u"body"))
                         .SetProperty(&WhileStatement::elseStatement, AstFrom(u"else"));
    // The loop variable is read as targets, which have to stop in front of `in`; the keyword
    // belongs to the statement itself.
    forStatement = T(Id::KeywordFor) + targets[u"element"].OnErrorContinue() + T(Id::KeywordIn).OnErrorContinue() +
                       expressions[u"items"].OnErrorContinue() + suite[u"body"].OnErrorContinue() +
                       otherwise[u"else"].Optional() >
                   Ast<ForStatement>()
                       .SetProperty(&ForStatement::elementExpression, AstFrom(u"element"))
                       .SetProperty(&ForStatement::enumerableExpression, AstFrom(u"items"))
                       .SetProperty(&ForStatement::loopStatement, AstFrom(u"body"))
                       .SetProperty(&ForStatement::elseStatement, AstFrom(u"else"));

    auto errorTargetOf = [&](int32_t sign) -> EbnfTerm& {
        return T(sign) + target[u"target"].OnErrorContinue() > AstFrom(u"target");
    };
    auto& errorTarget = Rule(u"ExceptTarget");
    // `|` binds tighter than `?:`, so the choice is between `as` alone for version 3 and both
    // signs, `as` or a comma, for version 2.
    errorTarget = isVersion3 ? errorTargetOf(Id::KeywordAs) : errorTargetOf(Id::KeywordAs) | errorTargetOf(Id::Comma);
    auto& handler = Rule(u"ExceptClause");
    // Decides who owns a comma. In `except A, B:` version 3 reads both names as the caught types.
    // Version 2 takes one expression, `A`, and leaves the comma to `errorTarget`, which makes `B`
    // the target. Widening it for version 2 would swallow the target.
    auto& caught = isVersion3 ? expressions : expression;
    handler = T(Id::KeywordExcept) + caught[u"type"].Optional() + errorTarget[u"target"].Optional() +
                  suite[u"body"].OnErrorContinue() >
              Ast<TryStatementExceptClause>()
                  .SetProperty(&TryStatementExceptClause::conditionExpression, AstFrom(u"type"))
                  .SetProperty(&TryStatementExceptClause::targetExpression, AstFrom(u"target"))
                  .SetProperty(&TryStatementExceptClause::statement, AstFrom(u"body"));
    auto& end = Rule(u"TryStatementEnd", Name::PythonTryStatementEndErrorAlias);
    end = T(Id::KeywordExcept) > nullptr | T(Id::KeywordFinally) > nullptr;
    auto& missingHandler = Rule(u"MissingHandler");
    // Handlers and `finally` are both optional below, so a lone `try` would otherwise pass without
    // an error. When NeedsHandler lets this rule in, `end` fails on purpose and the error comes
    // from its alias. It may only say yes if neither keyword follows, since `end` would consume an
    // `except` that the handler needs.
    missingHandler.SetCanMatchCallback(NeedsHandler);
    missingHandler = end.OnErrorContinue() > nullptr;
    auto& lastly = Rule(u"Finally");
    lastly = T(Id::KeywordFinally) + suite[u"body"].OnErrorContinue() > AstFrom(u"body");
    tryStatement = T(Id::KeywordTry) + suite[u"body"].OnErrorContinue() + missingHandler.Optional() +
                       handler.ZeroOrMore()[u"handlers"] + otherwise[u"else"].Optional() + lastly[u"finally"].Optional() >
                   Ast<TryStatement>()
                       .SetProperty(&TryStatement::executedStatement, AstFrom(u"body"))
                       .AddToCollectionProperty(&TryStatement::exceptClauses, AstChildrenFrom(u"handlers"))
                       .SetProperty(&TryStatement::elseStatement, AstFrom(u"else"))
                       .SetProperty(&TryStatement::finallyStatement, AstFrom(u"finally"));

    auto& resource = Rule(u"WithItem", Name::PythonExpressionErrorAlias);
    // Each item makes a WithStatement without a body. In `with a as x, b as y:` there are two of
    // them, and MakeWithStatement gets both together with the one body.
    resource = expression[u"value"] + (T(Id::KeywordAs) + target[u"target"].OnErrorContinue()).Optional() >
               Ast<WithStatement>()
                   .SetProperty(&WithStatement::contextExpression, AstFrom(u"value"))
                   .SetProperty(&WithStatement::targetExpression, AstFrom(u"target"));
    withStatement = T(Id::KeywordWith) + ListOf(resource, T(Id::Comma))[u"items"] + suite[u"body"].OnErrorContinue() >
                    Custom(MakeWithStatement);
}

void PythonGrammar::AddMatch() {
    // Of what looks like a condition in a pattern, the `if` belongs to the guard.
    auto& pattern = Rule(u"Pattern", Name::PythonExpressionErrorAlias);
    auto& bound = Rule(u"PatternTarget");
    // Makes a named expression that has a target but no value yet, as the value stands in front of
    // the `as`.
    bound = T(Id::KeywordAs) + simpleName[u"target"].OnErrorContinue() >
            Ast<NamedExpression>().SetProperty(&NamedExpression::targetExpression, AstFrom(u"target"));
    // The value is put into the node that `bound` began. For `case f() as p` the target is `p` and
    // valueExpression is `f()`; without an `as` there is no rest to put it into.
    pattern = calculation[u"value"] + bound[u"rest"].Optional() >
              Make<ChainConstruction>(AstFrom(u"value"), AstFrom(u"rest"), &NamedExpression::valueExpression);
    auto& patterns = Rule(u"Patterns", Name::PythonExpressionErrorAlias);
    DefineList(patterns, pattern);
    // Uses the same node as an `if` part, with patternExpression in addition. In `case n if n >
    // 0:` the pattern is `n` and the condition is `n > 0`; without a guard the condition is unset.
    caseClause = T(Id::KeywordCase) + patterns[u"patterns"].OnErrorContinue() +
                     (T(Id::KeywordIf) + expression[u"condition"].OnErrorContinue()).Optional() +
                     suite[u"body"].OnErrorContinue() >
                 Ast<IfStatementCondition>()
                     .SetProperty(&IfStatementCondition::patternExpression, AstFrom(u"patterns"))
                     .SetProperty(&IfStatementCondition::conditionExpression, AstFrom(u"condition"))
                     .SetProperty(&IfStatementCondition::statement, AstFrom(u"body"));

    auto& value = Rule(u"MatchedValue", Name::PythonExpressionErrorAlias);
    // The matched value travels as a condition of its own, with neither pattern nor statement, so
    // that it fits into the list of the IfStatement.
    value = expressions[u"value"] >
            Ast<IfStatementCondition>().SetProperty(&IfStatementCondition::conditionExpression, AstFrom(u"value"));
    // While somebody types, other statements stand there, too.
    auto& otherStatement = Rule(u"StatementInMatch");
    // Steps aside wherever a `case` can start. `statement` accepts one too, through `strayCase`,
    // so without this check both alternatives of `readable` would claim the same token. Capturing
    // `this` holds as long as the grammar lives, and the map below keeps it alive.
    otherStatement.SetCanMatchCallback(
        [this](ParserState& state) { return !caseClause.CanMatch(state) && statement.CanMatch(state); });
    otherStatement = statement[u"statement"] >
                     Ast<IfStatementCondition>().SetProperty(&IfStatementCondition::statement, AstFrom(u"statement"));
    auto& clause = Rule(u"CaseInMatch");
    clause.SetCanMatchCallback(IsInBlock);
    auto& readable = Rule(u"CaseOrStatement", Name::PythonStatementErrorAlias);
    readable = OneOf(caseClause, otherStatement);
    // Recovers like StatementInBlock does: one unreadable line is skipped, and the clauses behind
    // it are still read.
    clause = readable[u"case"].OnError(SkipLine) > AstFrom(u"case");
    auto& clauses = Rule(u"CaseClauses", Name::PythonStatementErrorAlias);
    clauses = T(Id::Indent) + clause.ZeroOrMore()[u"clauses"] + T(Id::Dedent) > Ast(u"Clauses", AstChildrenFrom(u"clauses"));
    // Unlike a suite, a `match` has no form on one line: the line must end behind the colon. In
    // the resulting IfStatement the first condition is the matched value and the clauses follow,
    // so code that walks the conditions must not take that first one for a branch.
    matchStatement =
        T(Id::KeywordMatch) + value[u"value"].OnErrorContinue() + T(Id::Colon).OnError(SkipThroughColon) + EndOfLine() +
            clauses[u"clauses"].OnErrorContinue() >
        Ast<IfStatement>().AddToCollectionProperty(&IfStatement::conditions, AstFrom(u"value"), AstChildrenFrom(u"clauses"));
    // With no matched value at hand, the list holds just the clause, so here the first condition
    // is already a branch.
    strayCase = caseClause[u"case"] > Ast<IfStatement>().AddToCollectionProperty(&IfStatement::conditions, AstFrom(u"case"));
}

}  // namespace

base::Ref<Grammar> GetPythonGrammar(PythonVersion version, PythonGrammarRootNonTerminal root) {
    // The lock is held while a grammar is being built, so threads that ask for the same one wait
    // and then share it. It isn't recursive: a grammar's constructor must not call this function.
    // It guards the map only, not the use of a grammar that has been handed out.
    static std::mutex lock;
    static std::map<std::pair<PythonVersion, PythonGrammarRootNonTerminal>, base::Ref<Grammar>> grammars;
    std::lock_guard guard(lock);
    // Looking up a new pair inserts an empty reference, which the code below fills in place.
    // Should the construction throw, the entry stays empty and the next call tries again.
    auto& grammar = grammars[{version, root}];
    if (grammar) return grammar;
    if (root == PythonGrammarRootNonTerminal::Expression) {
        // For a single expression the base class is enough, without any of the statement rules.
        grammar = base::Make<ExpressionGrammar>(version);
    } else {
        grammar = base::Make<PythonGrammar>(version);
    }
    return grammar;
}

}  // namespace veltramond::languages::python
