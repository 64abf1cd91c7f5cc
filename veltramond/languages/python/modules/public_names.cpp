/*
 * Works out the contents of a module's `__all__` from its statements, without running them. Read
 * picks out assignments to it and calls of its append and extend, and Add walks the expressions,
 * following names to lists seen earlier. An expression that cannot be followed is marked by "*",
 * and the `__all__` of an imported module is kept as a reference. Statements have to come in
 * source order, because a plain assignment drops what was gathered before it.
 */
#include "veltramond/languages/python/modules/public_names.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

bool IsName(const Expression* expression, std::u16string_view name) {
    return expression && expression->Id() == PythonAstNodeId::SimpleName &&
           static_cast<const SimpleName*>(expression)->text == name;
}

/// A text without its prefix and quotes.
std::u16string Unquote(const std::u16string& text) {
    // Without a quote, find_first_of gives npos, for which substr would throw; the size gives an
    // empty rest instead.
    size_t start = std::min(text.find_first_of(u"'\""), text.size());
    std::u16string_view rest = std::u16string_view(text).substr(start);
    // The long quotes come first, or `"""a"""` would lose only one quote at each end. For
    // `u'run'`, start is 1 and `run` remains.
    for (std::u16string_view quotes : {u"\"\"\"", u"'''", u"\"", u"'"}) {
        if (!rest.starts_with(quotes)) continue;
        rest.remove_prefix(quotes.size());
        // An unfinished literal has no closing quotes and keeps all of its text.
        if (rest.ends_with(quotes)) rest.remove_suffix(quotes.size());
        break;
    }
    return std::u16string(rest);
}

}  // namespace

bool IsPlainString(LiteralExpressionKind kind) {
    return kind == LiteralExpressionKind::DoubleQuoteLongString || kind == LiteralExpressionKind::DoubleQuoteString ||
           kind == LiteralExpressionKind::SingleQuoteLongString || kind == LiteralExpressionKind::SingleQuoteString;
}

void PublicNames::AddComputed() {
    if (std::ranges::find(names, u"*") == names.end()) names.push_back(u"*");
}

// Two limits, as depth alone is not enough: where each list names the next one twice, the work
// doubles with each level. The step count is never reset, so it holds for all statements together.
// Beyond a limit, entries are left out without a "*".
void PublicNames::Add(const Expression* expression, const DefinitionList<ImportDefinition>& imports, int depth) {
    // Lists may name each other, and themselves.
    if (!expression || depth > 50 || ++stepCount > 100'000) return;
    auto addAll = [&](const auto& items) {
        for (const auto* item : items) Add(item, imports, depth + 1);
    };
    switch (expression->Id()) {
        case PythonAstNodeId::LiteralExpression: {
            const auto& literal = static_cast<const LiteralExpression&>(*expression);
            // Other literals, such as numbers, give an empty name and add nothing.
            std::u16string name = IsPlainString(literal.kind) ? Unquote(literal.StringValue()) : std::u16string();
            if (!name.empty()) names.push_back(std::move(name));
            return;
        }
        case PythonAstNodeId::SimpleName: {
            auto list = lists.find(static_cast<const SimpleName&>(*expression).text);
            // Only lists that Read has met by now are known; another name counts as computed.
            return list == lists.end() ? AddComputed() : Add(list->second, imports, depth + 1);
        }
        case PythonAstNodeId::ListExpression:
            return addAll(static_cast<const ListExpression&>(*expression).items);
        case PythonAstNodeId::TupleExpression:
            return addAll(static_cast<const TupleExpression&>(*expression).items);
        case PythonAstNodeId::ParenthesizedExpression:
            return Add(static_cast<const ParenthesizedExpression&>(*expression).childExpression, imports, depth + 1);
        case PythonAstNodeId::BinaryOperatorExpression: {
            const auto& sum = static_cast<const BinaryOperatorExpression&>(*expression);
            // Both sides of a sum are read, left before right, so the names keep their order.
            if (sum.operatorKind != OperatorKind::Addition) return AddComputed();
            Add(sum.leftExpression, imports, depth + 1);
            return Add(sum.rightExpression, imports, depth + 1);
        }
        case PythonAstNodeId::InvocationExpression: {
            const auto& call = static_cast<const InvocationExpression&>(*expression);
            // `list(x)` and `tuple(x)` have the entries of x, so the arguments are read as if they
            // stood here alone.
            if (!IsName(call.targetExpression, u"list") && !IsName(call.targetExpression, u"tuple")) return AddComputed();
            for (const auto* argument : call.arguments)
                if (argument) Add(argument->expression, imports, depth + 1);
            return;
        }
        case PythonAstNodeId::AttributeReferenceExpression: {
            const auto& reference = static_cast<const AttributeReferenceExpression&>(*expression);
            if (!IsName(reference.name, u"__all__")) return AddComputed();
            auto isSource = [&](const ImportDefinition* import) {
                return IsName(reference.targetExpression, import->source.BoundName());
            };
            auto import = std::ranges::find_if(imports, isSource);
            // What is kept is the text of the import's source, not the name it was matched by. A
            // target that no import binds adds nothing.
            if (import != imports.end()) externalReferences.emplace_back((*import)->source.text);
            return;
        }
        default:
            return AddComputed();
    }
}

void PublicNames::Read(const Statement& statement, const DefinitionList<ImportDefinition>& imports) {
    if (statement.Id() == PythonAstNodeId::AssignmentStatement) {
        const auto& assignment = static_cast<const AssignmentStatement&>(statement);
        const auto *target = assignment.leftExpression, *value = assignment.rightExpression;
        bool isList =
            value && (value->Id() == PythonAstNodeId::ListExpression || value->Id() == PythonAstNodeId::TupleExpression);
        // Keys and values point into the syntax tree, which must live as long as this object is
        // read into. `__all__` is remembered too: after `__all__ = ["a"]`, the statement `__all__
        // = __all__ + ["b"]` clears the names, finds the first list again and gives a and b.
        if (isList && target && target->Id() == PythonAstNodeId::SimpleName)
            lists[static_cast<const SimpleName*>(target)->text] = value;
        if (!IsName(target, u"__all__")) return;
        // `+=` adds to what is there; any other assignment starts over.
        if (assignment.operatorKind != OperatorKind::Addition) {
            names.clear();
            externalReferences.clear();
        }
        // Set even for `__all__ = []`, which is not the same as having no `__all__`.
        isSpecified = true;
        return Add(assignment.rightExpression, imports);
    }
    if (statement.Id() != PythonAstNodeId::ExpressionStatement) return;
    const auto* expression = static_cast<const ExpressionStatement&>(statement).expression;
    if (!expression || expression->Id() != PythonAstNodeId::InvocationExpression) return;
    const auto& call = static_cast<const InvocationExpression&>(*expression);
    if (!call.targetExpression || call.targetExpression->Id() != PythonAstNodeId::AttributeReferenceExpression) return;
    const auto& target = static_cast<const AttributeReferenceExpression&>(*call.targetExpression);
    // Both can be treated alike, because Add takes a single string as well as a list of them.
    bool isAddition = IsName(target.name, u"append") || IsName(target.name, u"extend");
    if (!isAddition || !IsName(target.targetExpression, u"__all__") || call.arguments.empty()) return;
    isSpecified = true;
    for (const auto* argument : call.arguments)
        if (argument) Add(argument->expression, imports);
}

}  // namespace veltramond::languages::python
