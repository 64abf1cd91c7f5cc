/*
 * Keeps the sizes of a document's lines in a binary tree of runs, ordered by line; a run holds
 * neighbouring lines of one size, or without a known one. A node stores no line number: it follows
 * from the counts to its left, so an edit need not renumber the lines behind it. Changes go
 * through Split and Join, or through SetRun when a run fits exactly. Queries walk down from the
 * root and use the sums in the nodes, with estimatedHeight for unknown lines.
 */
#include "veltramond/editor/view/lines/line_sizes.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

/// A run of equal lines, and what there is in the whole subtree. A random weight that no child exceeds keeps the tree flat.
struct LineSizes::Node {
    int32_t count;
    std::optional<platform::Size> size;
    uint32_t weight;
    Tree left;
    Tree right;

    int32_t allLines = 0;
    int32_t unknownLines = 0;
    double knownHeight = 0;
    double maxWidth = 0;

    // Needed after each change to the run or a child, from the bottom up. Unknown lines are
    // counted apart from the known height, so HeightOf can apply the current estimate without
    // visiting them.
    void Summarize() {
        allLines = count;
        unknownLines = size ? 0 : count;
        knownHeight = size ? count * size->height : 0;
        maxWidth = size ? size->width : 0;
        for (const Tree* child : {&left, &right}) {
            if (!*child) continue;
            allLines += (*child)->allLines;
            unknownLines += (*child)->unknownLines;
            knownHeight += (*child)->knownHeight;
            maxWidth = std::max(maxWidth, (*child)->maxWidth);
        }
    }
};

LineSizes::LineSizes(int32_t lineCount) {
    Reset(lineCount);
}

// Stands where Node is complete, since deleting the tree needs that.
LineSizes::~LineSizes() = default;

LineSizes::Tree LineSizes::MakeRun(int32_t count, std::optional<platform::Size> size) {
    if (count <= 0) return nullptr;
    auto run = std::make_unique<Node>(Node{count, size, static_cast<uint32_t>(random()), nullptr, nullptr});
    run->Summarize();
    return run;
}

// The first tree gets that many lines, the second the rest. A cut at the edge of a run leaves it
// whole; a cut at 4 in a run of 10 leaves 4 in the node and makes a new run of 6.
std::pair<LineSizes::Tree, LineSizes::Tree> LineSizes::Split(Tree tree, int32_t line) {
    if (!tree) return {};
    int32_t leftLines = tree->left ? tree->left->allLines : 0;
    if (line <= leftLines) {
        auto [before, rest] = Split(std::move(tree->left), line);
        tree->left = std::move(rest);
        tree->Summarize();
        return {std::move(before), std::move(tree)};
    }
    if (line >= leftLines + tree->count) {
        auto [rest, behind] = Split(std::move(tree->right), line - leftLines - tree->count);
        tree->right = std::move(rest);
        tree->Summarize();
        return {std::move(tree), std::move(behind)};
    }
    Tree behind = Join(MakeRun(leftLines + tree->count - line, tree->size), std::move(tree->right));
    tree->count = line - leftLines;
    tree->Summarize();
    return {std::move(tree), std::move(behind)};
}

// All of left comes before all of right. The heavier root stays on top, which keeps the order of
// weights.
LineSizes::Tree LineSizes::Join(Tree left, Tree right) {
    if (!left || !right) return left ? std::move(left) : std::move(right);
    if (left->weight >= right->weight) {
        left->right = Join(std::move(left->right), std::move(right));
        left->Summarize();
        return left;
    }
    right->left = Join(std::move(left), std::move(right->left));
    right->Summarize();
    return right;
}

void LineSizes::Reset(int32_t newLineCount) {
    root = MakeRun(newLineCount, std::nullopt);
}

int32_t LineSizes::LineCount() const {
    return root ? root->allLines : 0;
}

// Changes a run in place if it covers exactly these lines, and renews the sums on the way up.
// Otherwise it returns false and changes nothing.
bool LineSizes::SetRun(Node* tree, int32_t firstLine, int32_t count, std::optional<platform::Size> size) {
    if (!tree) return false;
    int32_t leftLines = tree->left ? tree->left->allLines : 0;
    if (firstLine + count <= leftLines) {
        if (!SetRun(tree->left.get(), firstLine, count, size)) return false;
    } else if (firstLine >= leftLines + tree->count) {
        if (!SetRun(tree->right.get(), firstLine - leftLines - tree->count, count, size)) return false;
    } else {
        if (firstLine != leftLines || count != tree->count) return false;
        tree->size = size;
    }
    tree->Summarize();
    return true;
}

// Cuts the tree in three, drops the old lines in the middle and joins the rest around the new run.
void LineSizes::Exchange(int32_t firstLine, int32_t oldCount, Tree run) {
    auto [before, rest] = Split(std::move(root), firstLine);
    Tree behind = Split(std::move(rest), oldCount).second;
    root = Join(Join(std::move(before), std::move(run)), std::move(behind));
}

void LineSizes::Replace(int32_t firstLine, int32_t oldCount, int32_t newCount) {
    if (oldCount == newCount && SetRun(root.get(), firstLine, newCount, std::nullopt)) return;
    Exchange(firstLine, oldCount, MakeRun(newCount, std::nullopt));
}

void LineSizes::Set(int32_t firstLine, int32_t count, platform::Size size) {
    if (count <= 0 || SetRun(root.get(), firstLine, count, size)) return;
    Exchange(firstLine, count, MakeRun(count, size));
}

double LineSizes::HeightOf(const Node* tree) const {
    return tree ? tree->knownHeight + tree->unknownLines * estimatedHeight : 0;
}

double LineSizes::HeightBefore(int32_t line) const {
    double height = 0;
    for (const Node* node = root.get(); node;) {
        int32_t leftLines = node->left ? node->left->allLines : 0;
        if (line <= leftLines) {
            node = node->left.get();
            continue;
        }
        line -= leftLines;
        height += HeightOf(node->left.get());
        height += std::min(line, node->count) * (node->size ? node->size->height : estimatedHeight);
        line -= node->count;
        node = line > 0 ? node->right.get() : nullptr;
    }
    return height;
}

LineSizes::Place LineSizes::Find(double height) const {
    int32_t line = 0;
    Place place{0, 0, estimatedHeight};
    for (const Node* node = root.get(); node;) {
        double leftHeight = HeightOf(node->left.get());
        if (node->left && height < leftHeight) {
            node = node->left.get();
            continue;
        }
        height -= leftHeight;
        line += node->left ? node->left->allLines : 0;
        double lineHeight = node->size ? node->size->height : estimatedHeight;
        int32_t lineInRun =
            lineHeight > 0 ? static_cast<int32_t>(std::clamp(height / lineHeight, 0.0, node->count - 1.0)) : 0;
        place = {line + lineInRun, height - lineInRun * lineHeight, lineHeight};
        if (height < node->count * lineHeight) break;
        height -= node->count * lineHeight;
        line += node->count;
        node = node->right.get();
    }
    return place;
}

double LineSizes::MaxWidth() const {
    return root ? root->maxWidth : 0;
}

// The first line without a size. The counts tell which side to take, so subtrees that are fully
// measured are passed over whole.
std::optional<int32_t> LineSizes::FindUnknown() const {
    int32_t line = 0;
    for (const Node* node = root.get(); node && node->unknownLines > 0;) {
        if (node->left && node->left->unknownLines > 0) {
            node = node->left.get();
            continue;
        }
        line += node->left ? node->left->allLines : 0;
        if (!node->size) return line;
        line += node->count;
        node = node->right.get();
    }
    return std::nullopt;
}

}  // namespace veltramond::editor
