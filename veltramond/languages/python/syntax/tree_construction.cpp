/*
 * Builds the nodes whose class or shape depends on what a production has matched, such as a tuple
 * or a mere value. The functions fetch parts by their labels, make nodes through the same matches,
 * and return one node, or in some cases null. A part that is missing or of another class comes
 * back as null, so that unfinished code still gives a tree with gaps. Two more functions rank
 * binary operators, so that chains of them can be nested.
 */
#include "veltramond/languages/python/syntax/tree_construction.h"

#include "veltramond/languages/python/syntax/syntax_tree.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::python {
namespace {

using text::parsing::AstNodeMatch;
using text::parsing::AstNodeMatchCollection;
using text::parsing::IAstNode;
using Id = PythonAstNodeId;

/// The node, if it is of that class; what is missing has none, or one without a class.
template <class T>
T* As(IAstNode* node) {
    // A cast of null gives null, so callers need not test the node first.
    return dynamic_cast<T*>(node);
}

template <class T>
T* Find(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    return match ? As<T>(&match->Node()) : nullptr;
}

template <class T>
void AddItems(text::parsing::AstList<T*>& list, const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    if (!match) return;
    // Children of other classes are left out. The callback returns true to go on to the next
    // child.
    match->ForEachChild([&](IAstNode& node) {
        if (auto* item = As<T>(&node)) list.Add(matches.Arena(), item);
        return true;
    });
}

/// Whether a repeated term has matched anything, of which the tree may keep nothing.
bool HasText(const AstNodeMatch* match) {
    return match && match->EndOffset().value_or(0) > match->StartOffset().value_or(0);
}

// Null and values other than comprehensions pass through unchanged, so callers can hand over
// whatever they have found.
Expression* ToGenerator(const AstNodeMatchCollection& matches, Expression* value, bool isInParentheses) {
    if (!value || value->Id() != Id::ComprehensionExpression) return value;
    auto& generator = matches.Make<GeneratorExpression>();
    generator.childExpression = value;
    // In `f(x for x in y)` the parentheses belong to the call, so the generator covers just its
    // comprehension.
    if (!isInParentheses) {
        generator.SetStartOffset(value->StartOffset());
        generator.SetEndOffset(value->EndOffset());
    }
    return &generator;
}

/// "a.b.c" of a chain of names; nothing for other expressions.
std::u16string FindDottedName(const Expression* expression) {
    // The chain is walked from its end: `a.b.c` collects `c`, then `b`, and stops at the name `a`.
    // Taking the names from the back afterwards puts them in written order.
    std::vector<std::u16string_view> names;
    while (expression && expression->Id() == Id::AttributeReferenceExpression) {
        const auto& member = static_cast<const AttributeReferenceExpression&>(*expression);
        names.push_back(member.name ? member.name->text : std::u16string_view());
        expression = member.targetExpression;
    }
    if (!expression || expression->Id() != Id::SimpleName) return {};
    std::u16string result(static_cast<const SimpleName&>(*expression).text);
    for (; !names.empty(); names.pop_back()) result.append(u".").append(names.back());
    return result;
}

}  // namespace

// A higher number binds tighter: in `a + b * c` the 9 of the product beats the 8 of the sum. Power
// alone has the flag set, since Python reads `a ** b ** c` as `a ** (b ** c)`.
text::parsing::OperatorPrecedence PrecedenceOf(const BinaryOperatorExpression& operation) {
    switch (operation.operatorKind) {
        case OperatorKind::ConditionalOr:
            return {1};
        case OperatorKind::ConditionalAnd:
            return {2};
        case OperatorKind::BitwiseOr:
            return {4};
        case OperatorKind::ExclusiveOr:
            return {5};
        case OperatorKind::BitwiseAnd:
            return {6};
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
            return {7};
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
            return {8};
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
        case OperatorKind::FloorDivision:
        case OperatorKind::Modulus:
        case OperatorKind::MatrixMultiplication:
            return {9};
        case OperatorKind::Power:
            return {10, true};
        // Kinds not listed share the level between `and` with 2 and `|` with 4, which is where
        // Python has its comparisons.
        default:
            return {3};
    }
}

text::parsing::OperatorPrecedence PrecedenceOfTexts(const BinaryOperatorExpression&) {
    return {1, true};
}

// Brackets and lists

IAstNode* MakeList(const AstNodeMatchCollection& matches) {
    auto* first = Find<Expression>(matches, u"first");
    // `a,` leaves a comma but no further value in `more`. The length of the match therefore
    // decides, not the number of its children, and the result is a tuple of one.
    if (!HasText(matches.Find(u"more"))) return first;
    auto& tuple = matches.Make<TupleExpression>();
    if (first) tuple.items.Add(matches.Arena(), first);
    AddItems(tuple.items, matches, u"more");
    return &tuple;
}

IAstNode* MakeParentheses(const AstNodeMatchCollection& matches) {
    auto* first = Find<Expression>(matches, u"first");
    // `(a)` keeps its parentheses as a node, and `(x for x in y)` becomes a generator. What
    // remains, `()` and `(a,)`, goes on to the tuple below.
    if (first && !HasText(matches.Find(u"more"))) {
        if (first->Id() == Id::ComprehensionExpression) return ToGenerator(matches, first, true);
        auto& parentheses = matches.Make<ParenthesizedExpression>();
        parentheses.childExpression = first;
        return &parentheses;
    }
    auto& tuple = matches.Make<TupleExpression>();
    if (first) tuple.items.Add(matches.Arena(), first);
    AddItems(tuple.items, matches, u"more");
    return &tuple;
}

/// `a: b` or `**a`, also with a comprehension.
static bool HasKey(const Expression* item) {
    // For `{k: v for k in y}` the part in front of `for` decides, and that may be missing.
    if (item->Id() == Id::ComprehensionExpression) item = static_cast<const ComprehensionExpression*>(item)->childExpression;
    if (!item) return false;
    // `*a` and `**a` are both a StarExpression, so the source text has to tell them apart: `{*a}`
    // is a set and `{**a}` a dictionary.
    bool isDictionary = item->Id() == Id::StarExpression && item->SourceText().starts_with(u"**");
    return isDictionary || item->Id() == Id::KeyValueExpression;
}

IAstNode* MakeBraces(const AstNodeMatchCollection& matches) {
    text::parsing::AstList<Expression*> items;
    AddItems(items, matches, u"items");
    auto make = [&]<class T>(std::type_identity<T>) -> IAstNode* {
        auto& node = matches.Make<T>();
        for (auto* item : items) node.items.Add(matches.Arena(), item);
        return &node;
    };
    // Empty braces are a dictionary in Python. One item with a key is enough for the rest: `{1: 2,
    // 3}` stays a dictionary that also holds the 3, which FindItemWithoutKey can point out.
    bool isDictionary = items.empty() || std::ranges::any_of(items, HasKey);
    return isDictionary ? make(std::type_identity<DictionaryExpression>()) : make(std::type_identity<SetExpression>());
}

// Uses the same test as MakeBraces, so both agree on what a dictionary is. In `{a, b: c}` the `a`
// is remembered before the key turns up, and in `{a, b}` no key does, so the result is null.
const Expression* FindItemWithoutKey(const AstNodeMatchCollection& matches) {
    const Expression* withoutKey = nullptr;
    bool isDictionary = false;
    if (auto* match = matches.Find(u"items")) {
        match->ForEachChild([&](IAstNode& node) {
            auto* item = As<Expression>(&node);
            if (item && HasKey(item))
                isDictionary = true;
            else if (item && !withoutKey)
                withoutKey = item;
            // Goes on until both a key and a value without one are found, as later items cannot
            // change the answer.
            return !isDictionary || !withoutKey;
        });
    }
    return isDictionary ? withoutKey : nullptr;
}

IAstNode* MakeSliceItem(const AstNodeMatchCollection& matches) {
    auto* lower = Find<Expression>(matches, u"lower");
    // The index in `a[1]` comes back as it is. `a[::2]` gets an item without bounds, with a stride
    // of 2 and both colons set.
    if (!matches.Find(u"colon1")) return lower;
    auto& item = matches.Make<SliceItem>();
    item.lowerBoundExpression = lower;
    item.upperBoundExpression = Find<Expression>(matches, u"upper");
    item.strideExpression = Find<Expression>(matches, u"stride");
    item.hasFirstColon = true;
    item.hasSecondColon = matches.Find(u"colon2") != nullptr;
    return &item;
}

IAstNode* MakeSubscript(const AstNodeMatchCollection& matches) {
    std::vector<IAstNode*> items;
    if (auto* match = matches.Find(u"items")) {
        match->ForEachChild([&](IAstNode& item) {
            items.push_back(&item);
            return true;
        });
    }
    // One item with a colon makes a slice of the whole subscript. In `a[1:2, 3]` the 3 is wrapped
    // in an item too, with the 3 as its lower bound and without setting the flags for colons.
    bool isSlice = std::ranges::any_of(items, [](const IAstNode* item) { return item->Id() == Id::SliceItem; });
    if (isSlice) {
        auto& slice = matches.Make<SliceExpression>();
        for (auto* node : items) {
            auto* item = As<SliceItem>(node);
            if (!item) {
                item = &matches.Make<SliceItem>();
                item->lowerBoundExpression = As<Expression>(node);
                // The wrapper gets the range of the value in it.
                item->SetStartOffset(node->StartOffset());
                item->SetEndOffset(node->EndOffset());
            }
            slice.items.Add(matches.Arena(), item);
        }
        return &slice;
    }
    auto& subscription = matches.Make<SubscriptionExpression>();
    // With no item at all the index stays null.
    if (items.size() == 1) subscription.indexExpression = As<Expression>(items.front());
    if (items.size() > 1) {
        auto& tuple = matches.Make<TupleExpression>();
        for (auto* node : items)
            if (auto* item = As<Expression>(node)) tuple.items.Add(matches.Arena(), item);
        // The tuple of `a[1, 2]` has no brackets of its own, so it reaches from the 1 to the end
        // of the 2.
        tuple.SetStartOffset(items.front()->StartOffset());
        tuple.SetEndOffset(items.back()->EndOffset());
        subscription.indexExpression = &tuple;
    }
    return &subscription;
}

IAstNode* MakeArgument(const AstNodeMatchCollection& matches) {
    auto& argument = matches.Make<Argument>();
    auto* value = Find<Expression>(matches, u"value");
    // In `f(a=1)` the `value` is the name and `named` holds the 1. If something other than a
    // simple name precedes the sign, the argument has no name.
    if (matches.Find(u"sign")) {
        argument.name = As<SimpleName>(value);
        argument.expression = Find<Expression>(matches, u"named");
    } else {
        argument.expression = ToGenerator(matches, value, false);
    }
    return &argument;
}

IAstNode* MakeStarredArgument(const AstNodeMatchCollection& matches) {
    auto& argument = matches.Make<Argument>();
    auto* value = Find<Expression>(matches, u"value");
    // `*a` loses its star node, and the kind of the argument records it instead. In `*x for x in
    // y` the comprehension is outermost, so there the star stays inside the generator.
    if (auto* star = As<StarExpression>(value)) {
        argument.kind = ArgumentKind::Tuple;
        argument.expression = star->childExpression;
    } else {
        argument.expression = ToGenerator(matches, value, false);
    }
    return &argument;
}

IAstNode* MakeBaseClass(const AstNodeMatchCollection& matches) {
    auto* argument = Find<Argument>(matches, u"argument");
    // In `class A(B, metaclass=M)` this gives `B` for the first argument and null for the second,
    // which has a name.
    return argument && !argument->name && argument->kind == ArgumentKind::Normal ? argument->expression : nullptr;
}

// Statements

IAstNode* MakeSuite(const AstNodeMatchCollection& matches) {
    auto* body = Find<BlockStatement>(matches, u"body");
    auto* colon = matches.Find(u"colon");
    // The block starts right behind the colon rather than at its first statement, so that places
    // in between belong to it as well. Without a colon it starts where the match does.
    auto start = colon ? colon->EndOffset() : matches.StartOffset();
    // A missing body becomes a block of no length, which starts and ends at the same offset.
    if (!body) {
        body = &matches.Make<BlockStatement>();
        body->SetEndOffset(start);
    }
    body->SetStartOffset(start);
    return body;
}

IAstNode* MakeExpressionStatement(const AstNodeMatchCollection& matches) {
    auto* left = Find<Expression>(matches, u"left");
    auto* right = matches.Find(u"right");
    if (!right || !right->HasChildren()) {
        auto& statement = matches.Make<ExpressionStatement>();
        statement.expression = left;
        return &statement;
    }
    AssignmentStatement* assignment = nullptr;
    TupleExpression* targets = nullptr;
    // For `a = b = 1` the first assignment gets `a` on its left and `b` on its right. The second
    // shows that `b` was a target as well: the targets become the tuple `a, b`, and the 1 moves to
    // the right side.
    right->ForEachChild([&](IAstNode& node) {
        auto* next = As<AssignmentStatement>(&node);
        if (!next) return true;
        if (!assignment) {
            assignment = next;
            assignment->leftExpression = left;
            return true;
        }
        // `a = b = value`
        if (!targets) {
            targets = &matches.Make<TupleExpression>();
            if (left) targets->items.Add(matches.Arena(), left);
            assignment->leftExpression = targets;
            assignment->hasSeveralTargets = true;
        }
        if (auto* target = assignment->rightExpression) {
            targets->items.Add(matches.Arena(), target);
            targets->SetEndOffset(target->EndOffset());
        }
        assignment->rightExpression = next->rightExpression;
        return true;
    });
    // The node was made for the part from the first sign on, so its range must grow to take in the
    // left side and the later values.
    assignment->SetStartOffset(matches.StartOffset());
    assignment->SetEndOffset(matches.EndOffset());
    return assignment;
}

IAstNode* MakeWithStatement(const AstNodeMatchCollection& matches) {
    text::parsing::AstList<WithStatement*> items;
    AddItems(items, matches, u"items");
    // Without any item one empty statement still holds the body, and the loop below has something
    // to return.
    if (items.empty()) items.Add(matches.Arena(), &matches.Make<WithStatement>());
    Statement* child = Find<Statement>(matches, u"body");
    // `with a, b:` is nested like two statements. Going backwards, `b` gets the body, then `a`
    // gets `b`, and `child` ends up as the outermost one.
    for (size_t i = items.size(); i-- > 0; child = items[i]) {
        items[i]->childStatement = child;
        items[i]->SetEndOffset(matches.EndOffset());
    }
    // The outermost statement starts with the whole match; the inner ones keep the start of their
    // own item.
    child->SetStartOffset(matches.StartOffset());
    return child;
}

IAstNode* MakeDecorator(const AstNodeMatchCollection& matches) {
    auto& decorator = matches.Make<Decorator>();
    auto* value = Find<Expression>(matches, u"value");
    auto* call = As<InvocationExpression>(value);
    auto* target = call ? call->targetExpression : value;
    // `@a.b(1)` gives the name `a.b` and the argument 1. For `@x[0]` there is no dotted name, and
    // the decorator stays without name and arguments.
    auto name = FindDottedName(target);
    if (name.empty()) return &decorator;
    decorator.name = &matches.Make<SimpleName>();
    decorator.name->text = matches.Arena().MakeName(name);
    decorator.name->SetStartOffset(target->StartOffset());
    decorator.name->SetEndOffset(target->EndOffset());
    if (call)
        for (auto* argument : call->arguments) decorator.arguments.Add(matches.Arena(), argument);
    return &decorator;
}

}  // namespace veltramond::languages::python
