/*
 * Reduces a Python expression to a short text that tells the type of its value. Write is the way
 * in and guards depth and length; WriteAny then chooses by the kind of node, and the helpers come
 * back through Write for the parts, so the limits hold at each level. An empty text means that
 * nothing is known; it is passed outwards, dropped, or replaced by `None` where a position has to
 * be kept. Between the calls, `locals` holds names to be replaced, `hasStar` reports a star met
 * further down, and `isAnnotation` changes how strings are read.
 */
#include "veltramond/languages/python/modules/type_text.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/modules/binding_visitor.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::languages::python {
namespace {

/// Whoever nests deeper, or writes more, gets no help with that value.
constexpr int DeepestExpression = 50;
// Write checks this on the way out of each level, so a part that grows too long becomes unknown
// while what surrounds it is still written.
constexpr size_t LongestText = 300;
// The cap for the items of a tuple and for the right operands of a chain such as `a + b + c`.
constexpr size_t MostItems = 8;

// An unknown text stays unknown. Without the check, a missing type would come out as a bare `()`
// and look like something known.
std::u16string Join(std::u16string_view opening, const std::u16string& text, std::u16string_view closing) {
    return text.empty() ? std::u16string() : std::u16string(opening).append(text).append(closing);
}

/// The text between the quotes.
std::u16string Unquote(std::u16string text) {
    // A prefix such as `r` stands before the first quote and is skipped with it. For `'Order'`,
    // `start` is 0 and `end` is 5; `start` then moves on to 1, and five characters are taken.
    // Triple quotes fall away in the same way, and a text of nothing but quotes gives an empty
    // result.
    size_t start = text.find_first_of(u"'\"");
    if (start == text.npos) return {};
    size_t end = text.find_last_not_of(text[start]);
    start = text.find_first_not_of(text[start], start);
    return start == text.npos || end == text.npos || end < start ? std::u16string() : text.substr(start, end + 1 - start);
}

}  // namespace

// Equal texts are merged, so `'a' if b else 'c'` stays `''`. Different ones get brackets, which
// keeps `(a|b)` in one piece when a member or a call is appended.
std::u16string EitherType(const std::u16string& first, const std::u16string& second) {
    if (first.empty() || first == second) return second;
    return second.empty() ? first : u"(" + first + u"|" + second + u")";
}

// The depth is taken back after the call, so it counts how far parts are nested and not how many
// there are. Null is allowed and is unknown, which lets callers pass on the missing parts of
// unfinished code.
std::u16string TypeWriter::Write(const Expression* value) {
    if (!value || depth >= DeepestExpression) return {};
    ++depth;
    std::u16string text = WriteAny(*value);
    --depth;
    return text.size() > LongestText ? std::u16string() : text;
}

std::u16string TypeWriter::WriteItem(const Expression* value) {
    // In the tree, the star of `*a.b` belongs to `a`.
    bool hadStar = std::exchange(hasStar, false);
    // A StarExpression anywhere below raises the flag, and the brackets then go around the whole
    // item: `*a.b` becomes `(*a.b)`. The flag of the item outside is put back afterwards, so
    // nested items don't disturb each other.
    std::u16string text = Write(value);
    return std::exchange(hasStar, hadStar) ? Join(u"(*", text, u")") : text;
}

// While the flag is set, WriteLiteral reads a string as the name of a type.
std::u16string TypeWriter::WriteType(const Expression* annotation) {
    base::Temporarily scope(isAnnotation, true);
    return Write(annotation);
}

// A value of a type looks like a call of that type: the annotation `Order` gives `Order()`.
std::u16string TypeWriter::WriteAnnotated(const Expression* annotation) {
    return Join(u"", WriteType(annotation), u"()");
}

// A bare `except` has no condition and catches everything that derives from BaseException.
std::u16string TypeWriter::WriteCaught(const Expression* condition) {
    if (!condition) return u"BaseException()";
    // The brackets may hold one type or a tuple, and in unfinished code nothing, so the condition
    // can be null after the loop.
    while (condition && condition->Id() == PythonAstNodeId::ParenthesizedExpression)
        condition = static_cast<const ParenthesizedExpression*>(condition)->childExpression;
    if (!condition || condition->Id() != PythonAstNodeId::TupleExpression) return Join(u"", Write(condition), u"()");
    std::u16string types;
    // The types are folded from the left: `(KeyError, ValueError)` gives `(KeyError|ValueError)`,
    // and the call brackets are added once for both.
    for (const auto* each : static_cast<const TupleExpression*>(condition)->items) types = EitherType(types, Write(each));
    return Join(u"", types, u"()");
}

std::u16string TypeWriter::WriteAny(const Expression& value) {
    switch (value.Id()) {
        case PythonAstNodeId::SimpleName:
            return WriteName(static_cast<const SimpleName&>(value).text);
        case PythonAstNodeId::LiteralExpression:
            return WriteLiteral(static_cast<const LiteralExpression&>(value));
        // Backquotes give the representation of a value, a string whatever stands between them.
        case PythonAstNodeId::StringConversionExpression:
            return u"''";
        case PythonAstNodeId::ParenthesizedExpression:
            return Write(static_cast<const ParenthesizedExpression&>(value).childExpression);
        case PythonAstNodeId::NamedExpression:
            return Write(static_cast<const NamedExpression&>(value).valueExpression);
        // The star leaves no trace in the text here. It is WriteItem further out that adds `(*`
        // and `)`.
        case PythonAstNodeId::StarExpression:
            hasStar = true;
            return Write(static_cast<const StarExpression&>(value).childExpression);
        case PythonAstNodeId::UnaryOperatorExpression: {
            const auto& operation = static_cast<const UnaryOperatorExpression&>(value);
            // `not a` is a truth value whatever `a` is; the other signs are taken to keep the type
            // of their operand.
            return operation.operatorKind == OperatorKind::Negation ? u"True" : Write(operation.childExpression);
        }
        case PythonAstNodeId::BinaryOperatorExpression:
            return WriteOperation(static_cast<const BinaryOperatorExpression&>(value));
        // The condition has no influence on the type. As None is unknown, `a if b else None` is
        // simply `a`.
        case PythonAstNodeId::ConditionalExpression: {
            const auto& conditional = static_cast<const ConditionalExpression&>(value);
            return EitherType(Write(conditional.trueExpression), Write(conditional.falseExpression));
        }
        case PythonAstNodeId::AttributeReferenceExpression: {
            const auto& member = static_cast<const AttributeReferenceExpression&>(value);
            // While somebody is typing `a.`, the name is still missing.
            if (!member.name || member.name->text.empty()) return {};
            return Join(u"", Write(member.targetExpression), std::u16string(u".").append(member.name->text));
        }
        case PythonAstNodeId::InvocationExpression:
            return WriteCall(static_cast<const InvocationExpression&>(value));
        case PythonAstNodeId::SubscriptionExpression: {
            const auto& item = static_cast<const SubscriptionExpression&>(value);
            std::u16string target = Write(item.targetExpression);
            if (target.empty()) return {};
            const auto* index = item.indexExpression;
            // The items of a tuple go straight into the square brackets, without the round ones:
            // `dict[str, int]` becomes `dict[str,int]`.
            bool isTuple = index && index->Id() == PythonAstNodeId::TupleExpression;
            std::u16string arguments =
                isTuple ? WriteItems(static_cast<const TupleExpression*>(index)->items) : Write(index);
            return target + u"[" + (arguments.empty() ? u"None" : arguments) + u"]";
        }
        // A part of a sequence is of the same type as the whole, so the bounds are dropped.
        case PythonAstNodeId::SliceExpression:
            return Write(static_cast<const SliceExpression&>(value).targetExpression);
        // The closing comma tells a tuple from mere brackets: `(a, b)` becomes `(a,b,)`.
        case PythonAstNodeId::TupleExpression:
            return u"(" + WriteItems(static_cast<const TupleExpression&>(value).items) + u",)";
        // The first item speaks for all of them: `[1, 'a']` becomes `[1]`.
        case PythonAstNodeId::ListExpression: {
            const auto& items = static_cast<const ListExpression&>(value).items;
            return u"[" + (items.empty() ? std::u16string() : WriteItem(items.front())) + u"]";
        }
        case PythonAstNodeId::SetExpression: {
            const auto& items = static_cast<const SetExpression&>(value).items;
            std::u16string item = items.empty() ? std::u16string() : WriteItem(items.front());
            return u"{" + (item.empty() ? u"None" : item) + u"}";
        }
        case PythonAstNodeId::DictionaryExpression: {
            const auto& items = static_cast<const DictionaryExpression&>(value).items;
            const Expression* first = items.empty() ? nullptr : items.front();
            if (first && first->Id() == PythonAstNodeId::ComprehensionExpression) {
                // `{**a for a in b}` is like each `a`, and no star is left.
                base::Temporarily star(hasStar, false);
                // WriteComprehension puts the curly braces around a pair itself, so none are added
                // here.
                return WriteComprehension(static_cast<const ComprehensionExpression&>(*first));
            }
            // An empty dictionary, or one that starts with `**a`, is still known to be a
            // dictionary, with nothing known of its keys and values.
            if (!first || first->Id() != PythonAstNodeId::KeyValueExpression) return u"{:}";
            return u"{" + Write(first) + u"}";
        }
        case PythonAstNodeId::KeyValueExpression: {
            const auto& item = static_cast<const KeyValueExpression&>(value);
            // Either side may be empty: `{'a': None}` becomes `{'':}`.
            return WriteItem(item.keyExpression) + u":" + Write(item.valueExpression);
        }
        case PythonAstNodeId::ComprehensionExpression:
            return WriteComprehension(static_cast<const ComprehensionExpression&>(value));
        case PythonAstNodeId::GeneratorExpression:
            return u"<" + WriteItem(static_cast<const GeneratorExpression&>(value).childExpression) + u">";
        // Lambdas, `yield` and other kinds without a case of their own are unknown.
        default:
            return {};
    }
}

std::u16string TypeWriter::WriteName(std::u16string_view name) {
    if (name == u"None") return {};
    if (name == u"True" || name == u"False") return u"True";
    // An entry counts even when its text is empty. Otherwise a comprehension's variable of unknown
    // type would be taken for a name outside of the same spelling.
    auto local = locals.find(name);
    if (local != locals.end()) return local->second;
    return std::u16string(name);
}

std::u16string TypeWriter::WriteLiteral(const LiteralExpression& literal) {
    switch (literal.kind) {
        case LiteralExpressionKind::None:
            return {};
        case LiteralExpressionKind::Bytes:
            return u"b''";
        case LiteralExpressionKind::Real:
            return u"0.";
        case LiteralExpressionKind::Imaginary:
            return u"0j";
        // Longer numbers lose their value but not their type: `12` stays `12`, and `120` becomes
        // `0`.
        case LiteralExpressionKind::DecimalInteger: {
            std::u16string text = literal.StringValue();
            return text.size() <= 2 ? text : u"0";  // it may be an index
        }
        case LiteralExpressionKind::BinaryInteger:
        case LiteralExpressionKind::HexadecimalInteger:
        case LiteralExpressionKind::OctalInteger:
            return u"0";
        case LiteralExpressionKind::ConcatenatedString: {
            std::u16string text = literal.StringValue();
            // Looks at the prefix in front of the first quote only: `t"{a}"` is a template, while
            // `f"{a}"` is a string, whatever letters follow the quote.
            bool isTemplate = text.substr(0, text.find_first_of(u"'\"")).find_first_of(u"tT") != text.npos;
            return isTemplate ? u"@string.templatelib:Template()" : u"''";
        }
        // In an annotation, `'A | B'` becomes `(A | B)`, and the brackets keep it whole when
        // WriteAnnotated appends `()`.
        default:
            // An annotation may name what stands further below.
            return isAnnotation ? Join(u"(", Unquote(literal.StringValue()), u")") : u"''";
    }
}

std::u16string TypeWriter::WriteOperation(const BinaryOperatorExpression& operation) {
    switch (operation.operatorKind) {
        // `orders or {}` becomes `(orders|{:})`, and so do the alternatives in an annotation such
        // as `int | str`.
        case OperatorKind::ConditionalOr:
        case OperatorKind::BitwiseOr:
            return EitherType(Write(operation.leftExpression), Write(operation.rightExpression));
        case OperatorKind::ConditionalAnd:
            return Write(operation.rightExpression);
        // Equal sides are not merged here, since a difference may have a type of its own, as that
        // of two dates has. If one side is unknown, the other stands alone.
        case OperatorKind::Subtraction: {
            std::u16string left = Write(operation.leftExpression), right = Write(operation.rightExpression);
            return left.empty() || right.empty() ? left + right : u"(" + left + u"-" + right + u")";
        }
        case OperatorKind::Addition:
        case OperatorKind::Multiplication:
        case OperatorKind::Power:
        case OperatorKind::Division:
        case OperatorKind::FloorDivision:
        case OperatorKind::Modulus:
        case OperatorKind::BitwiseAnd:
        case OperatorKind::ExclusiveOr:
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
        case OperatorKind::MatrixMultiplication:
            break;
        default:
            return u"True";
    }
    // Long texts are put together from hundreds of pieces: no recursion along the left side.
    std::vector<std::u16string> operands;
    // `a + b + c` hangs together as `(a + b) + c`, so the loop meets `c`, then `b`, and stops at
    // `a`. Once eight operands are known, it writes no more of them but still walks on to the
    // leftmost.
    const Expression* left = &operation;
    while (left && left->Id() == PythonAstNodeId::BinaryOperatorExpression) {
        const auto& inner = static_cast<const BinaryOperatorExpression&>(*left);
        std::u16string right = operands.size() < MostItems ? Write(inner.rightExpression) : std::u16string();
        // Who divides by a text has a path.
        if (inner.operatorKind == OperatorKind::Division && right == u"''") right.clear();
        if (!right.empty()) operands.push_back(std::move(right));
        left = inner.leftExpression;
    }
    std::u16string text = Write(left);
    // The operands were gathered from right to left and are joined backwards to restore their
    // order. `'a' + 'b' + 'c'` stays `''`, since an operand equal to the text so far adds nothing.
    for (size_t i = operands.size(); i-- > 0;) {
        if (operands[i].empty() || operands[i] == text) continue;
        text = text.empty() ? operands[i] : u"(" + text + u"+" + operands[i] + u")";
    }
    return text;
}

// `f(a, 'x')` becomes `f(a,'')`. Nothing is written for a call whose target is unknown.
std::u16string TypeWriter::WriteCall(const InvocationExpression& call) {
    std::u16string target = Write(call.targetExpression);
    if (target.empty()) return {};
    std::u16string arguments;
    for (size_t i = 0; i < std::min<size_t>(call.arguments.size(), 2); ++i) {
        const auto* argument = call.arguments[i];
        // Named and starred arguments end the list instead of being skipped, so that what is
        // written keeps its position.
        if (!argument || argument->name || argument->kind != ArgumentKind::Normal) break;
        std::u16string text = WriteItem(argument->expression);
        arguments += (i > 0 ? u"," : u"") + (text.empty() ? u"None" : text);
    }
    // What a call gives rarely depends on long arguments.
    if (arguments.size() > 150 || arguments == u"None") arguments.clear();
    return target + u"(" + arguments + u")";
}

// Unknown items become `None` to hold their places: an index into the tuple still finds the right
// one.
std::u16string TypeWriter::WriteItems(const text::parsing::AstList<Expression*>& items) {
    std::u16string text;
    for (size_t i = 0; i < std::min(items.size(), MostItems); ++i) {
        std::u16string item = WriteItem(items[i]);
        text += (i > 0 ? u"," : u"") + (item.empty() ? u"None" : item);
    }
    return text;
}

// The variables are known inside the comprehension only, so the former `locals` are put back at
// the end.
std::u16string TypeWriter::WriteComprehension(const ComprehensionExpression& comprehension) {
    auto outerLocals = locals;
    struct Variables final : BindingVisitor {
        explicit Variables(TypeWriter& writer) : BindingVisitor(writer) {}
        // The text is made at once, while the names of the clauses before it are already in
        // `locals`.
        void OnVariable(const SimpleName& name, const TypeText& type) override { writer.locals[name.text] = type(); }
    } variables(*this);
    // This has to come before the child is written, because WriteName looks the variables up.
    variables.VisitClauses(comprehension.clause);
    std::u16string text = Write(comprehension.childExpression);
    locals = std::move(outerLocals);
    const auto* child = comprehension.childExpression;
    // A pair makes a dictionary, so `{k: v for k in a}` gets its braces here. Any other child is
    // returned bare, and the expression around it adds its own brackets.
    return child && child->Id() == PythonAstNodeId::KeyValueExpression ? u"{" + text + u"}" : text;
}

}  // namespace veltramond::languages::python
