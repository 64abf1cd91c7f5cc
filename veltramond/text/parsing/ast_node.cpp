/*
 * Answers questions about the nodes of a syntax tree: where they lie, what they contain and how
 * they read as text. All ways down go through the visiting of children, while the way up follows
 * the parent links. SetParentOfDescendants sets those links below a node and notes whether
 * children are in order, which FindChildNode then relies on, so it has to run again after children
 * change. It and ToTreeString keep their own stack, so a deep tree does not exhaust that of the
 * thread.
 */
#include "veltramond/text/parsing/ast_node.h"

#include "veltramond/base/number_text.h"
#include "veltramond/text/parsing/ast_arena.h"

namespace veltramond::text::parsing {

using base::ToText;

namespace {

constexpr int DeepestIndentLevel = 1'000'000;

std::u16string Abbreviate(std::u16string_view text, size_t limit) {
    size_t end = text.find_first_of(u"\r\n");
    if (end == text.npos) end = std::min(text.size(), limit);
    return std::u16string(text.substr(0, end)) + (end < text.size() ? u"..." : u"");
}

}  // namespace

IAstNode& IAstNode::Root() {
    IAstNode* node = this;
    while (node->parent) node = node->parent;
    return *node;
}

int32_t IAstNode::Length() const {
    // A node without a start or with an unknown end counts as empty, and so does one that ends
    // before it starts.
    return startOffset < 0 || endOffset == Unknown ? 0 : std::max(0, int32_t(endOffset) - startOffset);
}

std::u16string IAstNode::SourceText() const {
    return AstArena::Of(*this).GetSourceText(std::max(startOffset, 0), Length());
}

bool IAstNode::Contains(int32_t offset) const {
    // The end is exclusive: a node from 3 to 7 contains 6 but not 7. While the end is unknown,
    // everything from the start on belongs to it.
    return startOffset >= 0 && offset >= startOffset && (endOffset == Unknown || offset < int32_t(endOffset));
}

std::vector<IAstNode*> IAstNode::Children() const {
    std::vector<IAstNode*> children;
    ForEachChild([&](IAstNode& child) {
        children.push_back(&child);
        return true;
    });
    return children;
}

bool IAstNode::HasChildren() const {
    bool hasChildren = false;
    ForEachChild([&](IAstNode&) {
        hasChildren = true;
        // One child is enough, so the visit stops here.
        return false;
    });
    return hasChildren;
}

IAstNode* IAstNode::FindChildNode(int32_t offset) const {
    struct Finder final : AstChildVisitor {
        Finder(int32_t offset, bool isSorted)
            : AstChildVisitor(isSorted ? std::optional(offset) : std::nullopt), offset(offset) {}
        bool OnChild(IAstNode& child) override {
            if (child.Contains(offset)) found = &child;
            return !found;
        }
        int32_t offset;
        IAstNode* found = nullptr;
    } finder(offset, areChildrenSorted);
    VisitChildren(finder);
    return finder.found;
}

IAstNode* IAstNode::FindDescendantNode(int32_t offset) const {
    IAstNode* found = nullptr;
    // Each round goes one level down, and the last match is the deepest. The result is null if no
    // child holds the offset, even when this node does.
    for (IAstNode* next = FindChildNode(offset); next; next = next->FindChildNode(offset)) found = next;
    return found;
}

bool IAstNode::SetParentOfDescendants() {
    struct Link {
        IAstNode* child;
        IAstNode* parent;
    };
    struct Collector final : AstChildVisitor {
        Collector(IAstNode& parent, std::vector<Link>& links) : parent(parent), links(links) {}
        bool OnChild(IAstNode& child) override {
            // Children at 0-4 and 4-9 are in order, those at 0-5 and 4-9 are not. A child without
            // a start or with an unknown end also breaks the order.
            isSorted = isSorted && child.startOffset >= lastEnd && child.endOffset != Unknown;
            lastEnd = int32_t(child.endOffset);
            links.push_back({&child, &parent});
            return true;
        }
        IAstNode& parent;
        std::vector<Link>& links;
        int32_t lastEnd = 0;
        bool isSorted = true;
    };

    // Depth first and in document order: a node with two parents keeps the later one.
    std::vector<Link> links{{this, parent}};
    const auto& arena = AstArena::Of(*this);
    bool isInOneArena = true;
    while (!links.empty()) {
        // This has to be a copy, since the entry is removed and the visit below adds to the same
        // vector.
        auto [node, nodeParent] = links.back();
        links.pop_back();
        node->parent = nodeParent;
        // A node from another arena does not end the walk: its parent is set all the same, and
        // only the answer changes.
        isInOneArena = isInOneArena && &AstArena::Of(*node) == &arena;
        size_t firstChild = links.size();
        Collector collector(*node, links);
        node->VisitChildren(collector);
        node->areChildrenSorted = collector.isSorted;
        // The last link is taken first, so the children are turned round for the first one to come
        // next.
        std::reverse(links.begin() + ptrdiff_t(firstChild), links.end());
    }
    return isInOneArena;
}

std::u16string IAstNode::ToString() const {
    size_t childCount = Children().size();
    std::u16string text;
    if (auto value = Value()) {
        text = childCount ? Abbreviate(*value, 50) : u"\"" + Abbreviate(*value, 30) + u"\"";
    }
    if (childCount) text += u"[" + ToText(int64_t(childCount)) + (childCount == 1 ? u" child]" : u" children]");
    if (startOffset >= 0) {
        text += u" (" + ToText(startOffset);
        if (endOffset != Unknown) text += u"-" + ToText(endOffset);
        text += u")";
    }
    return text;
}

std::u16string IAstNode::ToTreeString(int indentLevel) const {
    struct Line {
        /// Null for the bracket that closes the children of a node.
        const IAstNode* node;
        int indentLevel;
    };
    std::u16string text;
    std::vector<Line> lines{{this, indentLevel}};
    while (!lines.empty()) {
        auto [node, level] = lines.back();
        lines.pop_back();
        text.append(size_t(level), u'\t');
        if (!node) {
            text += u"]\r\n";
            continue;
        }
        auto children = node->Children();
        auto value = node->Value().value_or(u"");
        text += children.empty() && node->IsValueQuoted() ? u"\"" + value + u"\"" : value;
        text += children.empty() ? u"\r\n" : u"[\r\n";
        if (children.empty()) continue;
        // The closing bracket goes onto the stack before the children and therefore comes out
        // after them.
        lines.push_back({nullptr, level});
        // Limiting the level before adding one keeps it from overflowing.
        int childLevel = std::min(level, DeepestIndentLevel) + 1;
        for (auto child = children.rbegin(); child != children.rend(); ++child) lines.push_back({*child, childLevel});
    }
    return text;
}

std::u16string_view AstNodeBase::NameAt(std::u16string_view names, int index) {
    // For index 1 of "A, B, C" this leaves " B, C", and the lines below cut it to "B". An index
    // past the end gives the last name, because npos + 1 is 0 and nothing more is removed.
    for (; index > 0; --index) names.remove_prefix(names.find(u',') + 1);
    names.remove_prefix(names.find_first_not_of(u' '));
    return names.substr(0, names.find(u','));
}

}  // namespace veltramond::text::parsing
