#pragma once

#include "veltramond/editor/outlining/outlining_node_definition.h"
#include "veltramond/text/model/text_range.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace veltramond::text {
struct TextChangeRangedOperation;
}

namespace veltramond::editor {

/// A region of a tree. Places are told from the start of the region around it, so that an edit moves whole subtrees at once.
class OutliningTreeNode final : public Object {
    CLASS(OutliningTreeNode, Object)
public:
    explicit OutliningTreeNode(Ref<const OutliningNodeDefinition> definition) : definition(std::move(definition)) {}

    static Ref<OutliningTreeNode> RefOf(OutliningTreeNode& node) { return RefTo(&node); }

    /// An open region ends where the one around it does.
    bool IsOpen() const { return end == NoEnd; }
    void Open() { end = NoEnd; }
    void Move(int32_t delta) {
        start += delta;
        if (!IsOpen()) end += delta;
    }

    Ref<const OutliningNodeDefinition> definition;
    std::vector<Ref<OutliningTreeNode>> children;  // in order, without overlaps
    /// Null for the root, and for a region that has left the tree.
    OutliningTreeNode* parent = nullptr;
    int32_t start = 0;
    int32_t end = 0;  // exclusive
    bool isCollapsed = false;
    /// Nobody has folded it but the first folding of its document.
    bool isFoldedByDefault = false;

private:
    static constexpr int32_t NoEnd = -1;
};

/// A folded region that the tree has lost, while its text is still there.
struct LostFold {
    text::TextRange textRange;
    Ref<const OutliningNodeDefinition> definition;
};

/// The nested regions of a text, and which of them are folded. Follows edits; what a language says about the new text is
/// worked in by an OutliningScan. At most one region starts at a character, and at most one ends. Its owner guards it.
class OutliningTree {
public:
    /// Regions deeper than this are left out.
    static constexpr size_t MaximumDepth = 51;

    explicit OutliningTree(int32_t length);
    OutliningTree(const OutliningTree&) = delete;
    ~OutliningTree();

    const Ref<OutliningTreeNode>& Root() const { return root; }
    bool IsEmpty() const { return root->children.empty(); }
    /// Of the text.
    int32_t Length() const { return length; }
    /// Whether the node is still part of the tree.
    bool Contains(const OutliningTreeNode& node) const;
    text::TextRange RangeOf(const OutliningTreeNode& node) const;

    /// Moves the regions along with an edit, and unfolds those that it touches. A region that loses its end becomes open if
    /// that is wanted, else it goes. Answers the part of the new text where regions went.
    text::TextRange Follow(const text::TextChangeRangedOperation& operation, bool opensCutNodes);

    void SetIsCollapsed(OutliningTreeNode& node, bool value) { SetIsCollapsed(node, value, RangeOf(node)); }
    /// The same for somebody who knows the node's range.
    void SetIsCollapsed(OutliningTreeNode& node, bool value, const text::TextRange& textRange);

    /// Where folded text came or went, and where any region did, since this was asked last.
    struct Changes {
        text::TextRange collapsedText = text::TextRange::Deleted;
        bool hasOtherRegions = false;
    };
    Changes TakeChanges() { return std::exchange(changes, {}); }
    /// What a scan has found to be no regions any more, since this was asked last.
    std::vector<LostFold> TakeLostFolds() { return std::exchange(lostFolds, {}); }
    /// The tree takes the place of another one.
    void NoteReplacement() { changes = {{0, length}, true}; }

private:
    friend class OutliningTreeWalker;

    text::TextRange FollowText(const text::TextChangeRangedOperation& operation, bool opensCutNodes);
    void FollowInsertion(int32_t offset, int32_t insertionLength);
    text::TextRange FollowDeletion(int32_t offset, int32_t deletionLength, bool opensCutNodes);
    /// The node covers this text now, or no longer.
    void NoteChange(const OutliningTreeNode& node, const text::TextRange& textRange);
    /// The same for all nodes that end with an open one.
    void NoteNewEnd(const OutliningTreeNode& node);
    static void Leave(OutliningTreeNode& node);
    /// The node goes, and those in it as well if they do not take its place.
    void NoteLostFolds(const OutliningTreeNode& node, int32_t start, int32_t end, bool keepsChildren);

    Ref<OutliningTreeNode> root;
    int32_t length;
    Changes changes;
    std::vector<LostFold> lostFolds;
};

/// A place in a tree: a node, and one of its children or the gap before it. Moving is cheap, and copies move on their own;
/// after a change, only the walker that made it knows where it is, and those further up.
class OutliningTreeWalker {
public:
    explicit OutliningTreeWalker(OutliningTree& tree) : tree(&tree), node(tree.Root().get()) {}
    OutliningTreeWalker(OutliningTree& tree, const OutliningTreeNode& node);

    OutliningTreeNode& Node() const { return *node; }
    bool IsAtRoot() const { return childIndices.empty(); }
    size_t NestingDepth() const { return childIndices.size(); }
    int32_t StartOffset() const { return parentStart + node->start; }
    int32_t EndOffset() const;
    text::TextRange Range() const { return {StartOffset(), EndOffset()}; }
    bool StartsAt(int32_t offset) const { return !IsAtRoot() && StartOffset() == offset; }
    /// Whether the last character is at the offset.
    bool EndsAt(int32_t offset) const { return !IsAtRoot() && EndOffset() == offset + 1; }

    // Moving
    void Push(size_t childIndex);
    /// To the node around this one, behind this one.
    void Pop();
    /// To the innermost node that holds the offset; at the end of the text, the innermost open one.
    void MoveTo(int32_t offset);
    /// The same for an offset further on, one level at a time. Answers where the next node starts, or this one ends.
    int32_t AdvanceTo(int32_t offset);
    /// To the next node in the order of the text, a node before those in it. Answers false behind the last one.
    bool AdvanceToNextNode(bool skipsCollapsedChildren);
    void MoveToOutermostCollapsedNode();

    // Changing the tree
    /// Adds an open node. What follows in the same node is inside it from then on. The walker enters it.
    void AddOpenNode(Ref<const OutliningNodeDefinition> definition, int32_t offset);
    /// Adds a node with both ends, and removes those that it would cut. The walker ends on it.
    void AddNode(Ref<const OutliningNodeDefinition> definition, const text::TextRange& textRange);
    /// The node ends with the one around it, and takes in what follows up to there.
    void OpenNode();
    /// Gives the node an end; what lies behind that leaves it. The walker moves behind it. An end that is not behind the
    /// start is an ArgumentOutOfRangeException.
    void CloseNode(int32_t offset);
    /// The nodes inside can take its place. Answers whether an open one does, and reaches further now.
    bool RemoveNode(bool keepsChildren);
    /// Removes the node with all that is in it, and its following siblings, as far as they end before the offset. Answers
    /// where the last of them did; without any, where the node starts.
    int32_t RemoveNodesBefore(int32_t offset);

private:
    friend class OutliningTree;

    /// The first child that does not lie before the offset, and whether it holds it.
    std::pair<size_t, bool> FindChild(int32_t offset) const;
    bool ChildContains(size_t index, int32_t offset) const;
    /// Nothing follows an open node: it takes in what does.
    void TakeInFollowing(std::vector<Ref<OutliningTreeNode>>& siblings, size_t first);

    OutliningTree* tree;
    OutliningTreeNode* node;
    int32_t parentStart = 0;
    size_t nextChild = 0;
    std::vector<size_t> childIndices;  // the way down from the root
};

}  // namespace veltramond::editor
