/*
 * Builds the nodes of a pattern tree and keeps them flat and within bounds. The factories simplify
 * as they join: nested concatenations are flattened, neighbouring texts merge where their case
 * rules allow it, and a single child stands for itself. Nodes with children come from Parent,
 * which reckons height and size from the children and throws once a limit is passed. Complete and
 * IsComplete walk a finished tree by recursion, which the height limit keeps shallow.
 */
#include "veltramond/text/lexing/regex/regex_node.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>

namespace veltramond::text {
namespace {

constexpr int32_t LargestTree = 100'000;

bool HasCase(std::u16string_view text) {
    return std::any_of(text.begin(), text.end(),
                       [](char16_t unit) { return base::ToUpper(unit) != unit || base::ToLower(unit) != unit; });
}

}  // namespace

RegexNode RegexNode::Text(std::u16string text, CaseSensitivity caseSensitivity) {
    RegexNode node(text.empty() ? Kind::Empty : Kind::Text);
    // Text without letters is marked sensitive whatever was asked for, as both rules compare it
    // alike.
    node.caseSensitivity = HasCase(text) ? caseSensitivity : CaseSensitivity::Sensitive;
    node.text = std::move(text);
    return node;
}

RegexNode RegexNode::Concatenation(std::vector<RegexNode> items) {
    std::vector<RegexNode> children;
    children.reserve(items.size());
    auto append = [&children](RegexNode&& item) {
        if (item.kind == Kind::Text && !children.empty() && children.back().AppendText(item)) return;
        children.push_back(std::move(item));
    };
    for (RegexNode& item : items) {
        if (item.kind == Kind::Concatenation) {
            // One level is enough: a concatenation was flattened when it was made, so none of its
            // children is one.
            for (RegexNode& child : item.children) append(std::move(child));
        } else if (item.kind != Kind::Empty) {
            append(std::move(item));
        }
    }
    if (children.empty()) return RegexNode();
    return children.size() == 1 ? std::move(children.front()) : Parent(Kind::Concatenation, std::move(children));
}

bool RegexNode::AppendText(const RegexNode& next) {
    if (kind != Kind::Text) return false;
    // Text without letters goes with any case rule.
    if (caseSensitivity != next.caseSensitivity) {
        // Insensitive "ab" takes in "12" and stays insensitive; "12" followed by insensitive "ab"
        // becomes insensitive "12ab". Sensitive "a" and insensitive "b" stay two nodes.
        if (!HasCase(text)) {
            caseSensitivity = next.caseSensitivity;
        } else if (HasCase(next.text)) {
            return false;
        }
    }
    text += next.text;
    return true;
}

RegexNode RegexNode::Alternation(std::vector<RegexNode> alternatives) {
    return alternatives.size() == 1 ? std::move(alternatives.front()) : Parent(Kind::Alternation, std::move(alternatives));
}

RegexNode RegexNode::CapturingGroup(RegexNode content, int32_t number) {
    RegexNode node = Parent(Kind::CapturingGroup, std::move(content));
    // The number shares the field of the lowest count, where GroupNumber reads it.
    node.minimum = number;
    return node;
}

RegexNode RegexNode::LookAhead(RegexNode content, bool isNegative) {
    return Parent(isNegative ? Kind::NegativeLookAhead : Kind::PositiveLookAhead, std::move(content));
}

RegexNode RegexNode::LookBehind(RegexNode content, bool isNegative) {
    return Parent(isNegative ? Kind::NegativeLookBehind : Kind::PositiveLookBehind, std::move(content));
}

RegexNode RegexNode::Quantify(RegexNode content, int32_t minimum, int32_t maximum) {
    // Of counts in the wrong order the second one holds.
    if (maximum < minimum) minimum = maximum = std::max(maximum, 1);
    // Counts of 3 and 2 have become 2 and 2 by now; 3 and 0 have become 1 and 1, which needs no
    // node.
    if (minimum == 1 && maximum == 1) return content;
    RegexNode node = Parent(Kind::Quantifier, std::move(content));
    node.minimum = minimum;
    node.maximum = maximum;
    return node;
}

RegexNode RegexNode::Complete(const std::u16string& remembered) const {
    if (kind == Kind::Remembered) return Text(remembered, CaseSensitivity::Sensitive);
    RegexNode result = *this;
    // The copied height and size stay right, since a Remembered node and the leaf put in its place
    // both count as one.
    for (RegexNode& child : result.children) child = child.Complete(remembered);
    return result;
}

bool RegexNode::IsComplete() const {
    return kind != Kind::Remembered && std::ranges::all_of(children, &RegexNode::IsComplete);
}

RegexNode RegexNode::Parent(Kind kind, RegexNode child) {
    std::vector<RegexNode> children;
    // Moved in, because an initializer list would copy the child with all that is below it.
    children.push_back(std::move(child));
    return Parent(kind, std::move(children));
}

RegexNode RegexNode::Parent(Kind kind, std::vector<RegexNode> children) {
    RegexNode node(kind);
    for (const RegexNode& child : children) {
        node.height = std::max(node.height, child.height + 1);
        node.size += child.size;
        // Checked after each child, so the sum never passes twice LargestTree and cannot overflow.
        if (node.height > HighestTree || node.size > LargestTree)
            throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexPatternTooLarge));
    }
    node.children = std::move(children);
    return node;
}

}  // namespace veltramond::text
