/*
 * Creates the grammar objects for Python values and parameters and opens the central ones to
 * derived grammars. Member initializers build the list forms and rules through T, Rule and Make
 * before the constructor body runs, so a definition can name a rule whose own definition comes
 * later, as recursive expressions need. Errors go to callbacks: closing brackets and lists are
 * bound to functions that move the token reader on to a place where parsing can continue. The
 * order of the members matters, because C++ initializes them in declaration order.
 */
#pragma once

#include "veltramond/languages/python/syntax/grammar_callbacks.h"
#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/languages/python/syntax/string_resources.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/languages/python/syntax/tree_construction.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/list_notation.h"

#include <map>
#include <string>
#include <utility>

namespace veltramond::languages::python {

/// The rules for values and parameters. Its own text is one value; the grammar of whole files builds on it.
class ExpressionGrammar : public text::parsing::Grammar {
public:
    explicit ExpressionGrammar(PythonVersion version);

protected:
    using Id = PythonTokenId;
    using Name = SRName;
    using EbnfTerm = text::parsing::EbnfTerm;
    using EnclosedList = text::parsing::EnclosedList;
    using ListSeparators = text::parsing::ListSeparators;
    using NonTerminal = text::parsing::NonTerminal;
    using Terminal = text::parsing::Terminal;

    Terminal& T(int32_t id);
    // The alias text is looked up once, when the rule is created, so the rule gets the wording
    // that SR gives at that moment.
    NonTerminal& Rule(std::u16string key, Name alias) { return Make<NonTerminal>(std::move(key), SR::GetString(alias)); }
    NonTerminal& Rule(std::u16string key) { return Make<NonTerminal>(std::move(key)); }
    text::parsing::TreeConstructionNodeBase& Custom(CustomConstruction::Function function) {
        return Make<CustomConstruction>(function);
    }

    // SkipThroughEnd takes the id of the opening bracket, not of the closing one that is missing;
    // the same holds for the two below. As a template argument the id becomes part of the
    // function, so the callback needs no parameter besides the ParserState.
    EbnfTerm& CloseParenthesis() { return T(Id::CloseParenthesis).OnError(SkipThroughEnd<Id::OpenParenthesis>); }
    EbnfTerm& CloseSquareBrace() { return T(Id::CloseSquareBrace).OnError(SkipThroughEnd<Id::OpenSquareBrace>); }
    EbnfTerm& CloseCurlyBrace() { return T(Id::CloseCurlyBrace).OnError(SkipThroughEnd<Id::OpenCurlyBrace>); }
    /// Something must stand between two of them.
    EbnfTerm& Comma();
    /// Values with commas between them, and maybe one at the end. More than one are a tuple.
    void DefineList(NonTerminal& list, NonTerminal& item);

private:
    void AddLiterals();
    void AddBrackets();
    void AddComprehensions();
    void AddMembers();
    void AddOperations();
    void AddParameters();
    void DefineLambda(NonTerminal& rule, NonTerminal& value);
    /// Operands with the operators that one of these rules reads.
    template <class... Rules>
    void DefineOperation(NonTerminal& operation, Rules&... operators);

    // Stands ahead of inBrackets and inParameters, whose initializers call T, so the map already
    // exists at that time. Keep it above them.
    std::map<int32_t, Terminal*> terminals;

protected:
    // Const, so a grammar stays with one version for its whole life; another version needs another
    // grammar object.
    const bool isVersion3;
    // IsInList tells whether the list goes on, and SkipItem leaves an item that cannot be read. In
    // `(a, b,)` the list ends at `)`, and the comma before it is allowed.
    const EnclosedList inBrackets{T(Id::Comma), IsInList, SkipItem, ListSeparators::AlsoAtEnd};
    // Differs from inBrackets in where it ends: `:` and `->` stop it too. In `lambda a, b: a` the
    // colon behind `b` ends the parameters, where IsInList alone would go on into the body.
    const EnclosedList inParameters{T(Id::Comma), IsInParameters, SkipItem, ListSeparators::AlsoAtEnd};

    NonTerminal& simpleName = Rule(u"SimpleName", Name::PythonIdentifierErrorAlias);
    NonTerminal& expression = Rule(u"Expression", Name::PythonExpressionErrorAlias);
    NonTerminal& expressions = Rule(u"ExpressionList", Name::PythonExpressionErrorAlias);
    /// Without comparisons and what binds looser than they do.
    NonTerminal& calculation = Rule(u"OrExpr", Name::PythonExpressionErrorAlias);
    NonTerminal& argument = Rule(u"Argument", Name::PythonExpressionErrorAlias);
    /// What a value can be assigned to.
    NonTerminal& target = Rule(u"Target", Name::PythonExpressionErrorAlias);
    NonTerminal& targets = Rule(u"TargetList", Name::PythonExpressionErrorAlias);
    NonTerminal& parameter = Rule(u"Parameter", Name::PythonIdentifierErrorAlias);

private:
    /// With all that may stand around a value in brackets.
    NonTerminal& item = Rule(u"Item", Name::PythonExpressionErrorAlias);
    NonTerminal& operation = Rule(u"OrTest", Name::PythonExpressionErrorAlias);
    NonTerminal& comparison = Rule(u"Comparison", Name::PythonExpressionErrorAlias);
    NonTerminal& power = Rule(u"Power", Name::PythonExpressionErrorAlias);
    NonTerminal& unary = Rule(u"UnaryExpr", Name::PythonExpressionErrorAlias);
    NonTerminal& primary = Rule(u"Primary", Name::PythonExpressionErrorAlias);
    NonTerminal& lambda = Rule(u"LambdaExpr");
    NonTerminal& plainParameter = Rule(u"ParameterNoAnnotation", Name::PythonIdentifierErrorAlias);
    NonTerminal& yield = Rule(u"YieldExpression");
    NonTerminal& strings = Rule(u"StringLiteralConcatenation");
    NonTerminal& bytes = Rule(u"BytesLiteralConcatenation");
    NonTerminal& number = Rule(u"NumberLiteral");
    NonTerminal& ellipsis = Rule(u"Ellipsis");
    NonTerminal& parentheses = Rule(u"ParenthForm");
    NonTerminal& squareBraces = Rule(u"ListDisplay");
    NonTerminal& curlyBraces = Rule(u"DictOrSetDisplay");
    NonTerminal& conversion = Rule(u"StringConversion");
    NonTerminal& comprehension = Rule(u"Comprehension");
    NonTerminal& starredArgument = Rule(u"StarredArgument", Name::PythonExpressionErrorAlias);
};

}  // namespace veltramond::languages::python
