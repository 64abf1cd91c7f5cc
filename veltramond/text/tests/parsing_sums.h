/*
 * Supplies a grammar for sums and products, with the node types its trees are made of. Sum and
 * product are both defined by `DefineLevel`, the operand of a sum being a product and that of a
 * product a factor, so that times binds tighter than plus and minus. A factor is an operand or a
 * sum in parentheses, which closes the circle. The rules recurse on the right, and the tree
 * construction then regroups operations of one level from the left.
 */
#pragma once

#include "veltramond/text/tests/parsing_fixture.h"

/// Sums and products of single digits and letters, with operations that group from the left.
namespace veltramond::text::parsing::sample {

// The order matters: `Operation::Value` uses the number as an index into `+-*`, and the
// ENUMERATION entries below repeat it.
enum class Operator { Plus, Minus, Times };

struct Expression : AstNodeBase {
    AST_NODE(Expression, AstNodeBase, 1)
};

struct Operand final : Expression {
    AST_NODE(Operand, Expression, 2, text)
    AstText text;
    std::optional<std::u16string> Value() const override { return text.ToString(); }
};

struct Operation final : Expression {
    AST_NODE(Operation, Expression, 3, left, operation, right)
    Expression* left = nullptr;
    Operator operation = Operator::Plus;
    Expression* right = nullptr;
    std::optional<std::u16string> Value() const override { return std::u16string(1, u"+-*"[int(operation)]); }
};

struct Parentheses final : Expression {
    AST_NODE(Parentheses, Expression, 4, inner)
    Expression* inner = nullptr;
};

class SumGrammar final : public OpenGrammar {
public:
    /// The callback runs behind every right operand.
    explicit SumGrammar(ParserCallback onRightOperand = {});

private:
    /// `operand [ operator level ]`: the rule goes on with itself, and the tree turns round.
    void DefineLevel(NonTerminal& level, NonTerminal& operand, EbnfOperand& operators, bool (*isOfLevel)(Operator));

    // Read by `DefineLevel` once for each of the two levels, so it must be set before the
    // constructor's body runs and must not be moved from there.
    ParserCallback onRightOperand;
};

}  // namespace veltramond::text::parsing::sample

ENUMERATION(veltramond::text::parsing::sample::Operator, u"Operator", {u"Plus", 0}, {u"Minus", 1}, {u"Times", 2})

namespace veltramond::text::parsing::sample {

inline SumGrammar::SumGrammar(ParserCallback onRightOperand) : onRightOperand(std::move(onRightOperand)) {
    auto& sum = Rule(u"Sum");
    auto& product = Rule(u"Product");
    auto& factor = Rule(u"Factor", u"Expression");
    auto& operand = Rule(u"Operand");
    auto& parentheses = Rule(u"Parentheses");
    SetRoot(sum);

    DefineLevel(sum, product, Token(u'+') > Ast(u"Plus") | Token(u'-') > Ast(u"Minus"),
                [](Operator each) { return each != Operator::Times; });
    DefineLevel(product, factor, Token(u'*') > Ast(u"Times"), [](Operator each) { return each == Operator::Times; });
    // Parentheses get a node of their own. In `a-(b+c)` the right operand is therefore no
    // Operation, and the regrouping leaves it alone.
    factor = OneOf(operand, parentheses);
    operand = (Token(u'a') | Token(u'b') | Token(u'c') | Token(u'd') | Token(u'1'))[u"text"] >
              Ast<Operand>().SetProperty(&Operand::text, AstChildFrom(u"text"));
    parentheses = Token(u'(') + sum[u"inner"].OnErrorContinue() + Token(u')').OnErrorContinue() >
                  Ast<Parentheses>().SetProperty(&Parentheses::inner, AstFrom(u"inner"));
}

inline void SumGrammar::DefineLevel(NonTerminal& level, NonTerminal& operand, EbnfOperand& operators,
                                    bool (*isOfLevel)(Operator)) {
    // A lone operand such as `a` leaves the label `right` without a node, which is why the
    // operation is conditional on both sides.
    auto operation = AstConditional<Operation>(AstFrom(u"left"), AstFrom(u"right"))
                         .SetProperty(&Operation::operation, AstFrom(u"operator"))
                         .SetProperty(&Operation::left, AstFrom(u"left"))
                         .SetProperty(&Operation::right, AstFrom(u"right"));
    auto& right = level[u"right"].OnErrorContinue().OnSuccess(onRightOperand);
    // `a-b+c` is read as a-(b+c) and turned into (a-b)+c, as both operators belong to the level.
    // In `a-b*c` the right operation is of another level, so it stays where it is. The function
    // pointer is captured by value because the lambda outlives this call.
    level = operand[u"left"] + (operators[u"operator"] + right).Optional() >
            AstLeftAssociativity(operation, &Operation::left, &Operation::right,
                                 [isOfLevel](const Operation& left, const Operation& right) {
                                     return isOfLevel(left.operation) && isOfLevel(right.operation);
                                 });
}

}  // namespace veltramond::text::parsing::sample
