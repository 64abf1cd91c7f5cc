/*
 * Keeps a text as a balanced binary tree of immutable leaves, so that an edit makes new nodes
 * along one or two paths and shares all others with the former text. Every node carries its
 * length, line feed count and depth, which lets offsets and lines be found by walking down a
 * single path. An edit is first tried inside one leaf; if that fails, the tree is cut at both ends
 * of the range and the pieces are concatenated. Join and Balance keep the depths in order
 * throughout. An empty text has no node at all: its root is null. The builder gathers long texts
 * into full leaves and builds the tree at the end.
 */
#include "veltramond/text/model/string_tree.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/invariant.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <span>
#include <utility>

namespace veltramond::text {

/// A piece of the text. Nodes never change. Those of depth 0 are leaves, all others are branches with two children whose
/// depths differ by at most 1.
class StringTreeNode {
public:
    // The three sums are set by the constructors of Leaf and Branch and are read-only afterwards,
    // since nodes are held as const. Lengths count UTF-16 units.
    int32_t length = 0;
    int32_t lineFeedCount = 0;
    int32_t depth = 0;
};

namespace {

using Node = base::Ref<const StringTreeNode>;

/// Edits cut longer leaves around their place, so that the next edits there copy little.
constexpr int32_t MaxEditedLeafLength = 2000;
// Leaves store the places of their line feeds in 16 bits, so a leaf must not grow beyond what such
// an index can reach.
static_assert(StringTree::MaxLeafCreationLength <= std::numeric_limits<uint16_t>::max());

/// The indices of all line feeds. Every typed character comes by here with its leaf, so four characters are looked at at
/// once.
std::vector<uint16_t> FindLineFeeds(std::u16string_view text) {
    // A one in each of the four 16-bit lanes. Multiplied by a character it repeats that character
    // four times.
    constexpr uint64_t Each = 0x0001'0001'0001'0001;
    std::vector<uint16_t> indices;
    auto check = [&](size_t index) {
        if (text[index] == u'\n') indices.push_back(static_cast<uint16_t>(index));
    };
    size_t index = 0;
    // Adding to the index instead of subtracting from the size keeps the unsigned comparison right
    // for texts shorter than four characters.
    for (; index + 4 <= text.size(); index += 4) {
        uint64_t four;
        // The text is aligned for char16_t only, so the eight bytes are copied rather than read
        // through a cast pointer.
        std::memcpy(&four, text.data() + index, sizeof four);
        // A lane that held a line feed becomes zero, all others become non-zero.
        four ^= Each * u'\n';
        // Tests whether some lane is zero. A zero lane minus one is 0xFFFF, and its top bit
        // survives the mask. For 'a' the lane is 0x61 ^ 0x0A = 0x6B, and 0x6A & ~0x6B is 0. A
        // borrow out of a zero lane can mark its neighbour too, so the result does not tell which
        // lane it was, and all four are checked one by one.
        bool mayHoldLineFeed = (four - Each) & ~four & (Each << 15);
        if (!mayHoldLineFeed) continue;
        for (size_t offset = 0; offset < 4; ++offset) check(index + offset);
    }
    // The last one to three characters, which do not fill a group of four.
    for (; index < text.size(); ++index) check(index);
    // The indices live as long as the leaf, which many trees may share, so spare capacity is given
    // back.
    indices.shrink_to_fit();
    return indices;
}

struct Leaf : StringTreeNode {
    // The line feeds are searched in the member, not in the parameter, which has been moved from.
    // This needs text to be declared before lineFeedIndices, because members are initialized in
    // the order of their declaration.
    explicit Leaf(std::u16string content) : text(std::move(content)), lineFeedIndices(FindLineFeeds(text)) {
        // Empty leaves do not exist; MakeLeaf gives null instead. Code that walks down to a leaf
        // can thus count on at least one character.
        INVARIANT(!text.empty() && text.size() <= std::numeric_limits<uint16_t>::max());
        length = static_cast<int32_t>(text.size());
        lineFeedCount = static_cast<int32_t>(lineFeedIndices.size());
    }

    std::u16string text;
    std::vector<uint16_t> lineFeedIndices;
};

struct Branch : StringTreeNode {
    // Both children must be there. The depth is at least 1, which is what tells a branch from a
    // leaf.
    Branch(Node leftNode, Node rightNode) : left(std::move(leftNode)), right(std::move(rightNode)) {
        INVARIANT(std::abs(left->depth - right->depth) <= 1);
        length = left->length + right->length;
        lineFeedCount = left->lineFeedCount + right->lineFeedCount;
        depth = std::max(left->depth, right->depth) + 1;
    }

    Node left;
    Node right;
};

bool IsLeaf(const Node& node) {
    return node->depth == 0;
}
// The cast is unchecked, here and in AsBranch: the caller must know the kind of the node from its
// depth.
const Leaf& AsLeaf(const StringTreeNode& node) {
    return static_cast<const Leaf&>(node);
}
const Branch& AsBranch(const StringTreeNode& node) {
    return static_cast<const Branch&>(node);
}

/// The length of two texts together. Offsets are 32-bit: a longer text is refused.
int32_t AddLengths(int32_t length, size_t added) {
    // The room left is compared instead of the sum, so nothing overflows. The largest total let
    // through is one below the maximum of int32_t.
    if (added >= size_t(std::numeric_limits<int32_t>::max() - length)) {
        throw base::ArgumentOutOfRangeException(u"text", u"The text is too long.");
    }
    return length + static_cast<int32_t>(added);
}

Node MakeLeaf(std::u16string text) {
    return text.empty() ? nullptr : std::make_shared<const Leaf>(std::move(text));
}
Node MakeBranch(const Node& left, const Node& right) {
    return std::make_shared<const Branch>(left, right);
}

/// A branch of two nodes whose depths differ by at most 2.
Node Balance(const Node& left, const Node& right) {
    // Rotates when the left side is too deep, keeping the text in order. With depths 3 and 1 and
    // an outer child of depth 2, the inner child and the right node form a new branch, and the
    // outer child goes beside it. If only the inner child has depth 2, that shape would stay
    // lopsided, so the inner child is split and its halves go to the two sides.
    if (left->depth > right->depth + 1) {
        const Branch& deep = AsBranch(*left);
        if (deep.left->depth >= deep.right->depth) return MakeBranch(deep.left, MakeBranch(deep.right, right));
        const Branch& inner = AsBranch(*deep.right);
        return MakeBranch(MakeBranch(deep.left, inner.left), MakeBranch(inner.right, right));
    }
    // The mirror image for a right side that is too deep.
    if (right->depth > left->depth + 1) {
        const Branch& deep = AsBranch(*right);
        if (deep.right->depth >= deep.left->depth) return MakeBranch(MakeBranch(left, deep.left), deep.right);
        const Branch& inner = AsBranch(*deep.left);
        return MakeBranch(MakeBranch(left, inner.left), MakeBranch(inner.right, deep.right));
    }
    return MakeBranch(left, right);
}

/// Hangs the lower tree into the edge of the higher one. Either may be null.
Node Join(const Node& left, const Node& right) {
    if (!left) return right;
    if (!right) return left;
    // Goes down the right edge of the higher tree until the depths differ by at most 1, makes a
    // branch there, and balances on the way back up. Joining adds at most one level to the higher
    // tree, so Balance meets differences of at most 2. The cost depends on the difference in
    // depth, not on the length of the text.
    if (left->depth > right->depth + 1) return Balance(AsBranch(*left).left, Join(AsBranch(*left).right, right));
    if (right->depth > left->depth + 1) return Balance(Join(left, AsBranch(*right).left), AsBranch(*right).right);
    return MakeBranch(left, right);
}

Node SubstringOf(const Node& node, int32_t start, int32_t end) {
    // The offsets are relative to the node and must lie inside it. An empty range gives null,
    // which Join and Concatenate accept.
    if (start >= end) return nullptr;
    // A node that is wanted whole is shared, not copied. Only leaves cut by the ends of the range
    // are copied.
    if (end - start == node->length) return node;
    if (IsLeaf(node)) return MakeLeaf(AsLeaf(*node).text.substr(start, end - start));
    const Branch& branch = AsBranch(*node);
    int32_t middle = branch.left->length;
    if (end <= middle) return SubstringOf(branch.left, start, end);
    if (start >= middle) return SubstringOf(branch.right, start - middle, end - middle);
    // The range spans both children. With 5 characters on the left, the range 3 to 8 takes 3 to 5
    // of the left child and 0 to 3 of the right one.
    return Join(SubstringOf(branch.left, start, middle), SubstringOf(branch.right, 0, end - middle));
}

/// Joins two texts, and the leaves where they meet if those are small: edits leave no trail of tiny leaves.
Node Concatenate(const Node& left, const Node& right) {
    if (!left) return right;
    if (!right) return left;
    // Called for its exception only; the sum is not needed here.
    AddLengths(left->length, right->length);
    // Finds the two leaves that meet at the seam. The plain pointers stay valid because left and
    // right hold the trees.
    const StringTreeNode* last = left.get();
    while (last->depth > 0) last = AsBranch(*last).right.get();
    const StringTreeNode* first = right.get();
    while (first->depth > 0) first = AsBranch(*first).left.get();
    if (last->length + first->length >= StringTree::MergeThresholdLength) return Join(left, right);
    Node merged = MakeLeaf(AsLeaf(*last).text + AsLeaf(*first).text);
    // Both trees lose the leaf at the seam, and the merged one goes between them. A tree that was
    // just that leaf becomes null, which Join passes over.
    return Join(Join(SubstringOf(left, 0, left->length - last->length), merged),
                SubstringOf(right, first->length, right->length));
}

Node ReplaceInLeaf(const std::u16string& text, int32_t start, int32_t end, std::u16string_view inserted) {
    constexpr int32_t Margin = StringTree::MergeThresholdLength;
    int32_t length = static_cast<int32_t>(text.size());
    int32_t cutBefore = 0;
    int32_t cutAfter = length;
    // A long leaf is divided so that the edited piece keeps a margin on either side. A cut is made
    // only if at least two margins lie on that side, so the piece cut off is itself at least one
    // margin long. With the edit three margins behind the start, the first cut falls at two
    // margins.
    if (length > MaxEditedLeafLength) {
        if (start >= 2 * Margin) cutBefore = start - Margin;
        if (length - end >= 2 * Margin) cutAfter = end + Margin;
    }
    std::u16string edited;
    edited.reserve(cutAfter - cutBefore - (end - start) + inserted.size());
    edited.append(text, cutBefore, start - cutBefore).append(inserted).append(text, end, cutAfter - end);
    // A side that was not cut gives an empty text and so a null leaf, which leaves one to three
    // leaves.
    return Join(Join(MakeLeaf(text.substr(0, cutBefore)), MakeLeaf(std::move(edited))), MakeLeaf(text.substr(cutAfter)));
}

/// The quick way for typing: an edit inside one leaf copies that leaf and the path to it. Answers null when the edit reaches
/// beyond a leaf, or would leave a tiny one.
Node ReplaceWithinLeaf(const Node& node, int32_t start, int32_t end, std::u16string_view inserted) {
    if (IsLeaf(node)) {
        int32_t newLength = node->length - (end - start) + static_cast<int32_t>(inserted.size());
        // A leaf that is already small may stay as it is or grow, so typing into a leaf of 3
        // characters works. A deletion that makes a leaf tiny is refused here, and the slow way
        // then merges the remainder with its neighbours where it can.
        if (newLength < std::min(node->length, StringTree::MergeThresholdLength / 2)) return nullptr;
        return ReplaceInLeaf(AsLeaf(*node).text, start, end, inserted);
    }
    const Branch& branch = AsBranch(*node);
    int32_t middle = branch.left->length;
    // An insertion exactly between the children goes to the end of the left one.
    if (end <= middle) {
        Node left = ReplaceWithinLeaf(branch.left, start, end, inserted);
        // The edited child may have come back as several leaves and thus be deeper than before, so
        // a plain branch could break the balance. A null from below is passed up to make the
        // caller take the slow way.
        return left ? Join(left, branch.right) : nullptr;
    }
    if (start >= middle) {
        Node right = ReplaceWithinLeaf(branch.right, start - middle, end - middle, inserted);
        return right ? Join(branch.left, right) : nullptr;
    }
    return nullptr;
}

// Start and end are relative to the node, and exactly end - start characters are written, without
// a terminator.
void CopyText(const StringTreeNode& node, int32_t start, int32_t end, char16_t* destination) {
    if (node.depth == 0) {
        AsLeaf(node).text.copy(destination, end - start, start);
        return;
    }
    const Branch& branch = AsBranch(node);
    int32_t middle = branch.left->length;
    if (start < middle) CopyText(*branch.left, start, std::min(end, middle), destination);
    if (end > middle) {
        // The right child's share begins behind what the left one wrote. With 5 characters on the
        // left, copying 3 to 8 writes 2 characters first and then 0 to 3 of the right child at
        // destination + 2.
        CopyText(*branch.right, std::max(start - middle, 0), end - middle, destination + std::max(middle - start, 0));
    }
}

/// The offset of a line feed by its number.
int32_t FindLineFeed(const StringTreeNode* node, int32_t index) {
    // The number counts from 0 and must be below the node's line feed count. Going right skips the
    // left child: if that holds 2 line feeds in 10 characters, number 3 becomes number 1 behind
    // offset 10.
    int32_t offset = 0;
    while (node->depth > 0) {
        const Branch& branch = AsBranch(*node);
        if (index < branch.left->lineFeedCount) {
            node = branch.left.get();
        } else {
            index -= branch.left->lineFeedCount;
            offset += branch.left->length;
            node = branch.right.get();
        }
    }
    return offset + AsLeaf(*node).lineFeedIndices[index];
}

Node BuildBalanced(std::span<const Node> leaves) {
    if (leaves.empty()) return nullptr;
    if (leaves.size() == 1) return leaves.front();
    // The halves differ by at most one leaf, so their depths differ by at most 1, as Branch
    // demands. Five leaves are split into 2 and 3, with depths 1 and 2.
    size_t half = leaves.size() / 2;
    return MakeBranch(BuildBalanced(leaves.first(half)), BuildBalanced(leaves.subspan(half)));
}

void CheckRange(int32_t startOffset, int32_t endOffset, int32_t length) {
    // Once this line has passed, the end is not negative either, so the next one need only test
    // the upper bound.
    if (startOffset < 0 || startOffset > endOffset) throw base::ArgumentOutOfRangeException(u"startOffset");
    if (endOffset > length) throw base::ArgumentOutOfRangeException(u"endOffset");
}

Node ReplaceInTree(const Node& root, int32_t start, int32_t end, const Node& inserted) {
    // Only a deletion or a single small leaf takes the quick way, as the inserted text is copied
    // into the leaf there. Longer insertions keep their nodes and are shared.
    bool isShort = !inserted || (IsLeaf(inserted) && inserted->length <= StringTree::MergeThresholdLength);
    if (root && isShort) {
        std::u16string_view text = inserted ? AsLeaf(*inserted).text : std::u16string_view();
        if (Node edited = ReplaceWithinLeaf(root, start, end, text)) return edited;
    }
    if (!root) return inserted;
    // Concatenate looks at both seams, so small leaves left by the cuts are merged with what they
    // now touch.
    return Concatenate(Concatenate(SubstringOf(root, 0, start), inserted), SubstringOf(root, end, root->length));
}

/// What an edit must have left alone, and what it must have brought. Nodes never change, and are checked when they are made.
void CheckEdit(const StringTree& former, int32_t start, int32_t end, const StringTree& inserted, const StringTree& edited) {
    constexpr int32_t ShortText = 1000;
    int32_t insertedEnd = start + inserted.Length();
    // The line index of an offset is the number of line feeds before it, so the difference is the
    // number inside the deleted range.
    int32_t deletedLineFeeds = former.GetLineIndex(end) - former.GetLineIndex(start);
    INVARIANT(edited.Length() == former.Length() - (end - start) + inserted.Length());
    INVARIANT(edited.LineFeedCount() == former.LineFeedCount() - deletedLineFeeds + inserted.LineFeedCount());
    // In a long text only the characters right beside the edit are compared, which keeps the check
    // cheap. Texts up to ShortText are compared in full below.
    INVARIANT(start == 0 || edited[start - 1] == former[start - 1]);
    INVARIANT(end == former.Length() || edited[insertedEnd] == former[end]);
    if (inserted.Length() <= ShortText) INVARIANT(edited.ToString(start, insertedEnd) == inserted.ToString());
    if (former.Length() > ShortText) return;
    INVARIANT(edited.ToString(0, start) == former.ToString(0, start));
    INVARIANT(edited.ToString(insertedEnd, edited.Length()) == former.ToString(end, former.Length()));
}

}  // namespace

// In the initializers the bare name means the parameter, which has been moved from; the length is
// therefore read through this->root.
StringTree::StringTree(Node root) : root(std::move(root)), length(this->root ? this->root->length : 0) {}

StringTree::StringTree(std::u16string_view text) {
    if (text.size() <= size_t(MaxLeafCreationLength)) {
        *this = StringTree(MakeLeaf(std::u16string(text)));
    } else {
        StringTreeBuilder builder;
        builder.Append(text);
        *this = builder.Build();
    }
}

int32_t StringTree::LineFeedCount() const {
    return root ? root->lineFeedCount : 0;
}

int32_t StringTree::Depth() const {
    return root ? root->depth : 0;
}

char16_t StringTree::operator[](int32_t index) const {
    if (index < 0 || index >= length) throw base::IndexOutOfRangeException(u"The index lies outside the text.");
    // The run knows where it starts, so it is indexed with the offset in the whole text.
    return RunAt(index)[index];
}

// The text must not be empty, as there is no leaf to answer with. An offset between two leaves
// belongs to the right one, and the offset at the very end gives the last leaf.
TextRun StringTree::RunAt(int32_t offset) const {
    const StringTreeNode* node = root.get();
    int32_t start = 0;
    while (node->depth > 0) {
        const Branch& branch = AsBranch(*node);
        if (offset - start < branch.left->length) {
            node = branch.left.get();
        } else {
            start += branch.left->length;
            node = branch.right.get();
        }
    }
    return {AsLeaf(*node).text, start};
}

std::u16string StringTree::ToString(int32_t startOffset, int32_t endOffset) const {
    CheckRange(startOffset, endOffset, length);
    std::u16string text(endOffset - startOffset, u'\0');
    // An empty text has a null root, so nothing may be copied from it.
    if (!text.empty()) CopyText(*root, startOffset, endOffset, text.data());
    return text;
}

void StringTree::CopyTo(int32_t sourceIndex, char16_t* destination, int32_t count) const {
    // A negative count puts the end before the start and is refused as well.
    CheckRange(sourceIndex, sourceIndex + count, length);
    if (count > 0) CopyText(*root, sourceIndex, sourceIndex + count, destination);
}

int32_t StringTree::GetLineIndex(int32_t offset) const {
    if (!root) return 0;
    // Offsets outside the text are not refused: they count as its beginning or its end.
    offset = std::clamp(offset, 0, length);
    int32_t line = 0;
    const StringTreeNode* node = root.get();
    while (node->depth > 0) {
        const Branch& branch = AsBranch(*node);
        if (offset <= branch.left->length) {
            node = branch.left.get();
        } else {
            offset -= branch.left->length;
            line += branch.left->lineFeedCount;
            node = branch.right.get();
        }
    }
    const auto& indices = AsLeaf(*node).lineFeedIndices;
    return line + static_cast<int32_t>(std::lower_bound(indices.begin(), indices.end(), offset) - indices.begin());
}

TextRange StringTree::GetLineTextRange(int32_t lineIndex) const {
    if (lineIndex < 0 || lineIndex > LineFeedCount()) throw base::ArgumentOutOfRangeException(u"lineIndex");
    return {lineIndex == 0 ? 0 : FindLineFeed(root.get(), lineIndex - 1) + 1,
            lineIndex == LineFeedCount() ? length : FindLineFeed(root.get(), lineIndex)};
}

StringTree StringTree::Replace(int32_t startOffset, int32_t endOffset, const StringTree& text) const {
    CheckRange(startOffset, endOffset, length);
    // Refuses a result that is too long before any node is made. The quick way inside a leaf
    // relies on this, as it does not check the total itself.
    AddLengths(length - (endOffset - startOffset), text.length);
    if (startOffset == endOffset && text.length == 0) return *this;
    StringTree edited(ReplaceInTree(root, startOffset, endOffset, text.root));
    if constexpr (base::ChecksInvariants) CheckEdit(*this, startOffset, endOffset, text, edited);
    return edited;
}

StringTree StringTree::Substring(int32_t startOffset, int32_t endOffset) const {
    CheckRange(startOffset, endOffset, length);
    // The qualified name picks the function on nodes above. The whole range gives a tree that
    // shares this root.
    return root ? StringTree(text::SubstringOf(root, startOffset, endOffset)) : *this;
}

StringTree operator+(const StringTree& left, const StringTree& right) {
    return StringTree(Concatenate(left.root, right.root));
}

StringTreeBuilder::StringTreeBuilder() = default;
StringTreeBuilder::~StringTreeBuilder() = default;

void StringTreeBuilder::Append(std::u16string_view text) {
    constexpr size_t LeafLength = StringTree::MaxLeafCreationLength;
    // Comes first, so a text that is refused leaves the builder as it was.
    length = AddLengths(length, text.size());
    while (!text.empty()) {
        size_t count = std::min(text.size(), LeafLength - leaf.size());
        // Takes the room of a full leaf at once instead of growing in steps over many small
        // appends.
        if (leaf.capacity() < leaf.size() + count) leaf.reserve(LeafLength);
        leaf.append(text.substr(0, count));
        text.remove_prefix(count);
        // A full leaf is put away immediately, so there is room for at least one character
        // whenever the loop starts again. With 3 characters of room, a text of 10 is divided into
        // 3 and 7.
        if (leaf.size() == LeafLength) EndLeaf();
    }
}

void StringTreeBuilder::EndLeaf() {
    // An empty leaf would be null, and BuildBalanced needs real nodes.
    if (!leaf.empty()) leaves.push_back(MakeLeaf(std::move(leaf)));
    // A string that was moved from has no certain content, so it is set to empty for the next
    // leaf.
    leaf = {};
}

StringTree StringTreeBuilder::Build() {
    // The last leaf is rarely full; the room reserved for it is given back before the tree keeps
    // it.
    leaf.shrink_to_fit();
    EndLeaf();
    length = 0;
    // The exchange empties the builder, which can then be used for another text. The leaves taken
    // out live until the tree is built, and without any the tree is the empty text.
    return StringTree(BuildBalanced(std::exchange(leaves, {})));
}

}  // namespace veltramond::text
