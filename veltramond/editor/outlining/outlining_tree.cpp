/*
 * Keeps nested regions in step with the text and offers a walker to search and change them. Each
 * node stores its start and end relative to the start of its parent, so an edit moves only the
 * nodes beside the path to the edited place, not those inside them. An open node has no end of its
 * own: it ends with its parent and is therefore the last child. Changes go through the walker,
 * which restores that order with TakeInFollowing and notes in the tree which folded text is
 * affected and which folds were lost.
 */
#include "veltramond/editor/outlining/outlining_tree.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/invariant.h"
#include "veltramond/text/model/text_change_operation.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextRange;
using Nodes = std::vector<Ref<OutliningTreeNode>>;

static Ref<const OutliningNodeDefinition> RootDefinition() {
    static const Ref<const OutliningNodeDefinition> definition = [] {
        auto root = Make<OutliningNodeDefinition>(u"(root)");
        root->SetIsCollapsible(false);
        return root;
    }();
    return definition;
}

// The root is open, so its end is the length of the text and needs no care during edits.
OutliningTree::OutliningTree(int32_t length) : root(Make<OutliningTreeNode>(RootDefinition())), length(length) {
    root->Open();
}

OutliningTree::~OutliningTree() {
    Leave(*root);
}

/// Somebody may still hold a node: it must not look for its parent any more.
void OutliningTree::Leave(OutliningTreeNode& node) {
    // A list instead of recursion. Every node below loses its parent too, which is why Contains
    // need not climb to the root.
    std::vector<OutliningTreeNode*> leaving{&node};
    while (!leaving.empty()) {
        OutliningTreeNode* each = leaving.back();
        leaving.pop_back();
        each->parent = nullptr;
        for (const auto& child : each->children) leaving.push_back(child.get());
    }
}

bool OutliningTree::Contains(const OutliningTreeNode& node) const {
    return &node == root.get() || node.parent;
}

TextRange OutliningTree::RangeOf(const OutliningTreeNode& node) const {
    if (!Contains(node)) return TextRange::Deleted;
    int32_t start = 0;
    int32_t end = length;
    std::vector<const OutliningTreeNode*> way;
    // Collects the way up, then goes down from the root. An open node takes over the end found so
    // far: one that starts 5 behind the start of a closed node from 10 to 50 gives 15 to 50.
    for (const auto* each = &node; each; each = each->parent) way.push_back(each);
    for (; !way.empty(); way.pop_back()) {
        if (!way.back()->IsOpen()) end = start + way.back()->end;
        start += way.back()->start;
    }
    return {start, end};
}

void OutliningTree::NoteChange(const OutliningTreeNode& node, const TextRange& textRange) {
    changes.hasOtherRegions = true;
    if (node.isCollapsed) changes.collapsedText = TextRange::Union(changes.collapsedText, textRange);
}

void OutliningTree::NoteNewEnd(const OutliningTreeNode& node) {
    // Follows the open last children, since all of them end where this node does and have got a
    // new end with it.
    for (const auto* each = &node;; each = each->children.back().get()) {
        if (each->isCollapsed) NoteChange(*each, RangeOf(*each));
        if (each->children.empty() || !each->children.back()->IsOpen()) return;
    }
}

void OutliningTree::NoteLostFolds(const OutliningTreeNode& node, int32_t start, int32_t end, bool keepsChildren) {
    if (node.isCollapsed) {
        lostFolds.push_back({{start, end}, node.definition});
        changes.collapsedText = TextRange::Union(changes.collapsedText, TextRange(start, end));
    }
    if (keepsChildren) return;
    for (const auto& child : node.children) {
        // Start and end are offsets in the text here, while those of the child are relative to its
        // parent.
        NoteLostFolds(*child, start + child->start, child->IsOpen() ? end : start + child->end, false);
    }
}

void OutliningTree::SetIsCollapsed(OutliningTreeNode& node, bool value, const TextRange& textRange) {
    // The root and nodes that have left the tree have no parent and cannot be folded.
    if (node.isCollapsed == value || !node.parent) return;
    node.isCollapsed = value;
    node.isFoldedByDefault = false;
    changes.collapsedText = TextRange::Union(changes.collapsedText, textRange);
    changes.hasOtherRegions = true;
}

// Edits

using Starts = std::vector<std::pair<Ref<OutliningTreeNode>, int32_t>>;

static Starts FindStarts(OutliningTree& tree) {
    Starts starts;
    // The references keep removed nodes alive, so that Follow can still ask about them afterwards.
    for (OutliningTreeWalker walker(tree); walker.AdvanceToNextNode(false);)
        starts.emplace_back(OutliningTreeNode::RefOf(walker.Node()), walker.StartOffset());
    return starts;
}

TextRange OutliningTree::Follow(const text::TextChangeRangedOperation& operation, bool opensCutNodes) {
    Starts formerStarts;
    if constexpr (base::ChecksInvariants) formerStarts = FindStarts(*this);
    TextRange changed = FollowText(operation, opensCutNodes);
    // When 3 characters are inserted at 10, a region that starts at 10 must be at 13 afterwards,
    // and one that starts at 9 must not have moved.
    for (const auto& [node, start] : formerStarts) {
        // A region stays with its first character.
        int32_t newStart = start < operation.StartOffset() ? start : start + operation.LengthDelta();
        bool isFirstGone = start >= operation.StartOffset() && start < operation.DeletionEndOffset();
        INVARIANT(!Contains(*node) || (!isFirstGone && RangeOf(*node).startOffset == newStart));
    }
    return changed;
}

TextRange OutliningTree::FollowText(const text::TextChangeRangedOperation& operation, bool opensCutNodes) {
    int32_t offset = operation.StartOffset();
    TextRange changed(offset, offset);
    // A replacement is a deletion followed by an insertion at the same offset. The range from the
    // deletion is told in the text without the new characters, so their length is added
    // afterwards.
    if (operation.HasDeletion()) changed = FollowDeletion(offset, operation.DeletionLength(), opensCutNodes);
    if (operation.HasInsertion()) FollowInsertion(offset, operation.InsertionLength());
    changed.endOffset += operation.InsertionLength();
    // Their text has changed.
    lostFolds.clear();
    // What was noted so far is told in the text before the operation.
    if (!changes.collapsedText.IsDeleted()) {
        TextRange::AdjustForTextChangeOperation(changes.collapsedText, operation,
                                                text::TextRangeTrackingModes::ExpandBothEdges);
    }
    return changed;
}

void OutliningTree::FollowInsertion(int32_t offset, int32_t insertionLength) {
    OutliningTreeWalker walker(*this);
    walker.MoveTo(offset);
    for (bool isInside = false;;) {
        // Goes from the innermost node to the root. With 3 characters inserted at 10, a node from
        // 10 to 20 moves to 13 to 23; inserted at 11, they make it reach from 10 to 23.
        OutliningTreeNode& node = walker.Node();
        // Text in front of the first character is in front of the region.
        bool isBefore = !isInside && walker.StartsAt(offset);
        if (isBefore) {
            node.Move(insertionLength);
        } else {
            isInside = true;
            // Text that is put into a folded region unfolds it, and the folded ones around it.
            if (node.isCollapsed) SetIsCollapsed(node, false);
            // After Pop, nextChild is the one behind the child just left, so the path itself is
            // not moved twice.
            for (size_t i = walker.nextChild; i < node.children.size(); ++i) node.children[i]->Move(insertionLength);
            if (!node.IsOpen()) node.end += insertionLength;
        }
        if (walker.IsAtRoot()) break;
        walker.Pop();
    }
    // Comes last, because the walker's search and the ends of open nodes depend on the old length.
    length += insertionLength;
}

// Works in two passes: the first removes nodes that lose their first character, while all offsets
// are still the old ones; the second moves what is left. Nodes that lose only their end are
// gathered and opened or removed at the very end, when every position is right again. The result
// covers all text whose regions may have changed, in the text after the deletion.
TextRange OutliningTree::FollowDeletion(int32_t offset, int32_t deletionLength, bool opensCutNodes) {
    const int32_t deletionEnd = offset + deletionLength;
    int32_t changedEnd = deletionEnd;
    OutliningTreeWalker walker(*this);
    walker.MoveTo(offset);

    // Regions that lose their first character go. Those inside stay if they can.
    auto remove = [&] {
        int32_t end = walker.EndOffset();
        changedEnd = std::max(changedEnd, end);
        // Children are kept only if the node reached beyond the deletion. If one of them was open,
        // it now reaches to the end of the parent, and the changed range grows with it.
        if (walker.RemoveNode(end > deletionEnd)) changedEnd = std::max(changedEnd, walker.EndOffset());
    };
    while (walker.StartsAt(offset)) remove();
    // Stays valid during the first pass: nodes on the path keep their first character, and
    // removals happen only at nextChild or behind it.
    OutliningTreeWalker innermost = walker;
    for (;; walker.Pop()) {
        for (;;) {
            // All that lie in the deleted text go at once.
            Nodes& children = walker.Node().children;
            int32_t start = walker.StartOffset();
            auto first = children.begin() + static_cast<std::ptrdiff_t>(walker.nextChild);
            auto last = std::find_if(first, children.end(),
                                     [&](const auto& child) { return child->IsOpen() || start + child->end > deletionEnd; });
            for (auto each = first; each != last; ++each) {
                NoteChange(**each, TextRange(offset, deletionEnd));
                Leave(**each);
            }
            last = children.erase(first, last);
            // A child that begins behind the deletion is whole. Otherwise its first character is
            // gone: it is removed, and the children that took its place are looked at in the next
            // round.
            if (last == children.end() || start + (*last)->start >= deletionEnd) break;
            walker.Push(walker.nextChild);
            remove();
        }
        if (walker.IsAtRoot()) break;
    }

    // What lies behind the deleted text moves. What ends in it has lost its end.
    std::vector<OutliningTreeNode*> cutNodes;
    for (walker = innermost;; walker.Pop()) {
        OutliningTreeNode& node = walker.Node();
        if (node.isCollapsed) SetIsCollapsed(node, false);
        // Whatever is left at nextChild and behind it begins after the deletion.
        for (size_t i = walker.nextChild; i < node.children.size(); ++i) node.children[i]->Move(-deletionLength);
        if (!node.IsOpen()) {
            int32_t end = walker.parentStart + node.end;
            if (end <= deletionEnd) cutNodes.push_back(&node);
            // For a node from 10 to 30, deleting 12 to 15 gives the end 27. Deleting 25 to 35
            // takes its last character, and the end becomes 25 rather than 20.
            node.end = std::max(end - deletionLength, offset) - walker.parentStart;
        }
        if (walker.IsAtRoot()) break;
    }
    length -= deletionLength;
    changedEnd -= deletionLength;
    for (const OutliningTreeNode* cut : cutNodes) {
        // The nodes cut before may have changed places in the tree, so each one is looked up from
        // the root.
        OutliningTreeWalker place(*this, *cut);
        if (opensCutNodes) {
            // Something else may end it, further down.
            place.OpenNode();
            changedEnd = std::max(changedEnd, place.EndOffset());
        } else {
            place.RemoveNode(true);
        }
    }
    return {offset, std::min(length, changedEnd)};
}

// Moving

OutliningTreeWalker::OutliningTreeWalker(OutliningTree& tree, const OutliningTreeNode& target) : OutliningTreeWalker(tree) {
    std::vector<const OutliningTreeNode*> way;
    // A node that has left the tree has no parent, which leaves the walker at the root.
    for (const auto* each = &target; each->parent; each = each->parent) way.push_back(each);
    for (; !way.empty(); way.pop_back()) {
        auto place =
            std::ranges::lower_bound(node->children, way.back()->start, {}, [](const auto& child) { return child->start; });
        // The search by start only finds where to begin; the node itself decides.
        place = std::find_if(place, node->children.end(), [&](const auto& child) { return child.get() == way.back(); });
        Push(static_cast<size_t>(place - node->children.begin()));
    }
}

int32_t OutliningTreeWalker::EndOffset() const {
    int32_t start = parentStart;
    // Climbs to the nearest closed node. For an open one at 5 in a node from 10 to 50, start goes
    // from 10 to 0, and 0 + 50 is the end.
    for (const auto* each = node; each->parent; each = each->parent) {
        if (!each->IsOpen()) return start + each->end;
        start -= each->parent->start;
    }
    return tree->length;
}

void OutliningTreeWalker::Push(size_t childIndex) {
    parentStart += node->start;
    node = node->children[childIndex].get();
    childIndices.push_back(childIndex);
    // Nothing inside has been gone through yet. Pop, in contrast, goes on behind the child that it
    // leaves.
    nextChild = 0;
}

void OutliningTreeWalker::Pop() {
    if (IsAtRoot()) return;
    node = node->parent;
    parentStart -= node->start;
    nextChild = childIndices.back() + 1;
    childIndices.pop_back();
}

bool OutliningTreeWalker::ChildContains(size_t index, int32_t offset) const {
    if (index >= node->children.size()) return false;
    const OutliningTreeNode& child = *node->children[index];
    int32_t start = StartOffset();
    if (offset < start + child.start) return false;
    // An open child reaches as far as this node does.
    return offset < (child.IsOpen() ? EndOffset() : start + child.end);
}

std::pair<size_t, bool> OutliningTreeWalker::FindChild(int32_t offset) const {
    const Nodes& children = node->children;
    auto behind =
        std::ranges::upper_bound(children, offset - StartOffset(), {}, [](const auto& child) { return child->start; });
    // With children from 2 to 5 and from 8 to 12, offset 9 finds the second one, while 6 gives its
    // index without being in it: the place where something at 6 would be put.
    auto index = static_cast<size_t>(behind - children.begin());
    if (index > 0 && ChildContains(index - 1, offset)) return {index - 1, true};
    return {index, false};
}

void OutliningTreeWalker::MoveTo(int32_t offset) {
    *this = OutliningTreeWalker(*tree);
    // No character is there, but open nodes at the end of the text still take in what is appended.
    if (offset >= tree->length) {
        while (!node->children.empty() && node->children.back()->IsOpen()) Push(node->children.size() - 1);
        nextChild = node->children.size();
        return;
    }
    for (auto found = FindChild(offset);; found = FindChild(offset)) {
        nextChild = found.first;
        if (!found.second) return;
        Push(found.first);
    }
}

// Moves forward only, and returns the next offset at which the tree has something: the start of
// the next child, or the last character of the present node. It enters one child per call, so a
// caller that goes beyond the returned offset without having removed what lies between would miss
// deeper nodes.
int32_t OutliningTreeWalker::AdvanceTo(int32_t offset) {
    if (offset < tree->length) {
        while (!IsAtRoot() && offset >= EndOffset()) Pop();
        // Nodes before the offset were gone through, unless the text begins behind them.
        while (nextChild < node->children.size() && !ChildContains(nextChild, offset) &&
               StartOffset() + node->children[nextChild]->start < offset) {
            ++nextChild;
        }
        if (ChildContains(nextChild, offset)) Push(nextChild);
    }
    if (nextChild < node->children.size()) return StartOffset() + node->children[nextChild]->start;
    return EndOffset() - 1;
}

// A node comes before its children, and these before its next sibling. At the end the walker is
// back at the root.
bool OutliningTreeWalker::AdvanceToNextNode(bool skipsCollapsedChildren) {
    for (;;) {
        bool canEnter = !node->isCollapsed || !skipsCollapsedChildren;
        if (canEnter && nextChild < node->children.size()) {
            Push(nextChild);
            return true;
        }
        if (IsAtRoot()) return false;
        Pop();
    }
}

void OutliningTreeWalker::MoveToOutermostCollapsedNode() {
    size_t depth = NestingDepth();
    size_t target = depth;
    for (const auto* each = node; each; each = each->parent, --depth) {
        // Nodes further out overwrite the target, so the outermost folded one wins. Without any,
        // the walker stays where it is.
        if (each->isCollapsed) target = depth;
    }
    while (NestingDepth() > target) Pop();
}

// Changing the tree

void OutliningTreeWalker::AddOpenNode(Ref<const OutliningNodeDefinition> definition, int32_t offset) {
    // The walker must be in the innermost node around the offset, with nextChild at the first
    // child behind it; AdvanceTo and MoveTo leave it so.
    auto added = Make<OutliningTreeNode>(std::move(definition));
    added->parent = node;
    // Closed and empty at first, because OpenNode would pass over a node that is already open, and
    // the siblings behind would not be taken in.
    added->start = added->end = offset - StartOffset();
    size_t index = nextChild;
    node->children.insert(node->children.begin() + static_cast<std::ptrdiff_t>(index), std::move(added));
    Push(index);
    OpenNode();
}

void OutliningTreeWalker::OpenNode() {
    if (IsAtRoot() || node->IsOpen()) return;
    node->Open();
    // The node now reaches to the end of its parent, so the siblings behind it lie inside it.
    TakeInFollowing(node->parent->children, childIndices.back());
    tree->changes.hasOtherRegions = true;
    tree->NoteNewEnd(*node);
}

void OutliningTreeWalker::TakeInFollowing(Nodes& siblings, size_t first) {
    // Only a last child may be open. Each round looks for the first open node that still has
    // siblings behind it and moves them inside.
    for (Nodes* nodes = &siblings;;) {
        auto open = std::find_if(nodes->begin() + static_cast<std::ptrdiff_t>(first), nodes->end(),
                                 [](const auto& each) { return each->IsOpen(); });
        if (open == nodes->end() || open + 1 == nodes->end()) return;
        // They belong to the innermost node that is open there.
        OutliningTreeNode* receiver = open->get();
        // Turns starts relative to the common parent into starts relative to the receiver. A
        // sibling at 30 behind an open node at 10, which has an open child at 4, gets the start
        // 16.
        int32_t delta = -receiver->start;
        while (!receiver->children.empty() && receiver->children.back()->IsOpen()) {
            receiver = receiver->children.back().get();
            delta -= receiver->start;
        }
        for (auto each = open + 1; each != nodes->end(); ++each) {
            (*each)->Move(delta);
            (*each)->parent = receiver;
        }
        first = receiver->children.size();
        receiver->children.insert(receiver->children.end(), open + 1, nodes->end());
        nodes->erase(open + 1, nodes->end());
        // Among those just moved there may be an open node with siblings behind it, so the search
        // goes on from them.
        nodes = &receiver->children;
    }
}

// The offset is the one behind the last character. Children that lie behind it become siblings of
// the node, and the walker ends at the parent.
void OutliningTreeWalker::CloseNode(int32_t offset) {
    if (IsAtRoot()) return;
    if (offset <= StartOffset()) {
        throw base::ArgumentOutOfRangeException(
            u"offset", u"The node cannot be closed at an end offset that occurs before the node's start offset.");
    }
    // Needs the old end, so it is taken before the node gets its new one.
    TextRange moved(offset, EndOffset());
    node->end = offset - parentStart;

    // Down to the innermost node that reaches beyond the end: what lies behind it there leaves.
    struct Level {
        OutliningTreeNode* node;
        int32_t start;
        size_t firstBehind;
    };
    std::vector<Level> levels;
    int32_t start = StartOffset();
    for (OutliningTreeNode* each = node;;) {
        // Looks for the last character, not for the end: a child that starts right on it has to
        // leave too.
        auto behind =
            std::ranges::lower_bound(each->children, offset - 1 - start, {}, [](const auto& child) { return child->start; });
        auto index = static_cast<size_t>(behind - each->children.begin());
        levels.push_back({each, start, index});
        tree->NoteChange(*each, moved.NormalizedTextRange());
        if (index == 0) break;
        OutliningTreeNode& last = *each->children[index - 1];
        bool isBeforeEnd = !last.IsOpen() && start + last.end < offset;
        if (isBeforeEnd) break;
        // No two nodes end at one character: the inner one is open.
        last.Open();
        start += last.start;
        each = &last;
    }

    Nodes leaving;
    bool isAnyOpen = false;
    auto leave = [&](const Ref<OutliningTreeNode>& child, int32_t delta) {
        isAnyOpen |= child->IsOpen();
        child->Move(delta);
        child->parent = node->parent;
        leaving.push_back(child);
    };
    // The innermost level first: what it gives up lies before what the outer ones do, so the nodes
    // leave in the order of the text.
    for (auto level = levels.rbegin(); level != levels.rend(); ++level) {
        auto& children = level->node->children;
        for (size_t i = level->firstBehind; i < children.size(); ++i) {
            int32_t childStart = level->start + children[i]->start;
            // With the parent at 10 and the level at 25, a child at 7 gets the start 22, and stays
            // at 32 in the text.
            int32_t delta = level->start - parentStart;
            if (childStart == offset - 1) {
                // Nothing starts where another node ends.
                Ref<OutliningTreeNode> removed = children[i];
                tree->NoteLostFolds(*removed, childStart, offset, true);
                // Its children were relative to it, so its own start is added to the distance.
                for (const auto& child : removed->children) leave(child, removed->start + delta);
                tree->NoteChange(*removed, moved.NormalizedTextRange());
                removed->children.clear();
                removed->parent = nullptr;
            } else {
                leave(children[i], delta);
            }
        }
        children.resize(level->firstBehind);
    }
    size_t index = childIndices.back();
    Pop();
    node->children.insert(node->children.begin() + static_cast<std::ptrdiff_t>(index) + 1, leaving.begin(), leaving.end());
    // An open node that left has a new end, that of the outer parent, and may have siblings behind
    // it there.
    if (!isAnyOpen) return;
    TakeInFollowing(node->children, index + 1);
    tree->NoteNewEnd(*node->children.back());
}

// Leaves the walker at the parent, with nextChild at the place of the removed node, so that kept
// children come next. Answers whether an open child has got a new end by this.
bool OutliningTreeWalker::RemoveNode(bool keepsChildren) {
    if (IsAtRoot()) return false;
    // Both notes need the node's offsets, which can be told only while it is in the tree.
    tree->NoteChange(*node, Range());
    tree->NoteLostFolds(*node, StartOffset(), EndOffset(), keepsChildren);
    size_t index = childIndices.back();
    Pop();
    nextChild = index;
    auto place = node->children.begin() + static_cast<std::ptrdiff_t>(index);
    Ref<OutliningTreeNode> removed = std::move(*place);
    place = node->children.erase(place);
    if (!keepsChildren) {
        OutliningTree::Leave(*removed);
        return false;
    }
    for (const auto& child : removed->children) {
        child->Move(removed->start);
        child->parent = node;
    }
    // If the removed node was open itself, it ended with the parent, and so do its open children:
    // nothing changes for them.
    bool isAnyOpen = !removed->IsOpen() && !removed->children.empty() && removed->children.back()->IsOpen();
    node->children.insert(place, removed->children.begin(), removed->children.end());
    removed->children.clear();
    removed->parent = nullptr;
    if (!isAnyOpen) return false;
    TakeInFollowing(node->children, index);
    tree->NoteNewEnd(*node->children.back());
    return true;
}

// Removes the walker's node and the closed siblings behind it, with all inside them, as long as
// they end at the offset or before. For siblings from 10 to 20, 22 to 30 and 35 to 50 and the
// offset 40, two go and the result is 30; if none goes, it is the start of the node.
int32_t OutliningTreeWalker::RemoveNodesBefore(int32_t offset) {
    int32_t end = StartOffset();
    if (IsAtRoot() || node->IsOpen() || EndOffset() > offset) return end;
    size_t index = childIndices.back();
    Pop();
    nextChild = index;
    int32_t start = StartOffset();
    auto first = node->children.begin() + static_cast<std::ptrdiff_t>(index);
    auto last = first;
    for (; last != node->children.end() && !(*last)->IsOpen() && start + (*last)->end <= offset; ++last) {
        end = start + (*last)->end;
        tree->NoteChange(**last, {start + (*last)->start, end});
        tree->NoteLostFolds(**last, start + (*last)->start, end, false);
        OutliningTree::Leave(**last);
    }
    // Erased in one go, so that many siblings do not shift the rest of the list again and again.
    node->children.erase(first, last);
    return end;
}

void OutliningTreeWalker::AddNode(Ref<const OutliningNodeDefinition> definition, const TextRange& textRange) {
    auto clear = [&](int32_t offset, auto isInTheWay) {
        // Each removal changes the tree around the offset, so the innermost node there is looked
        // for again. Children of a removed node are kept and may be the next in the way.
        for (MoveTo(offset); !IsAtRoot() && isInTheWay();) {
            RemoveNode(true);
            MoveTo(offset);
        }
    };
    auto [start, end] = textRange;
    clear(start, [&, start = start, end = end] { return StartsAt(start) || EndsAt(start) || EndOffset() <= end; });
    clear(end - 1, [&, start = start, end = end] { return StartsAt(end) || EndsAt(end) || StartOffset() >= start; });
    MoveTo(start);

    auto added = Make<OutliningTreeNode>(std::move(definition));
    added->parent = node;
    added->start = start - StartOffset();
    added->end = end - StartOffset();
    Nodes& children = node->children;
    auto first = children.begin() + static_cast<std::ptrdiff_t>(nextChild);
    // The children between the new start and the new end go into the node, and their starts become
    // relative to it.
    auto last = std::find_if(first, children.end(), [&](const auto& child) { return child->start >= added->end; });
    for (auto each = first; each != last; ++each) {
        (*each)->Move(-added->start);
        (*each)->parent = added.get();
    }
    added->children.assign(first, last);
    tree->NoteChange(*added, textRange);
    children.insert(children.erase(first, last), std::move(added));
    // The new node has taken the place of the first child that it took in, so the walker ends at
    // it.
    Push(nextChild);
}

}  // namespace veltramond::editor
