#pragma once

#include "veltramond/platform/drawing/rect.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <random>

namespace veltramond::editor {

/// How large each line of a document is on the screen, as far as it was ever laid out; all others count as high as they are
/// estimated. It answers for millions of lines as for few: it is a balanced tree of runs of lines that are equal.
class LineSizes {
public:
    explicit LineSizes(int32_t lineCount);
    ~LineSizes();

    /// Nothing is known of any line.
    void Reset(int32_t newLineCount);
    int32_t LineCount() const;

    /// Nothing is known of the new lines in the place of old ones.
    void Replace(int32_t firstLine, int32_t oldCount, int32_t newCount);
    /// Each of them has this size.
    void Set(int32_t firstLine, int32_t count, platform::Size size);

    /// What a line counts that was not laid out.
    void SetEstimatedHeight(double value) { estimatedHeight = value; }
    /// From the top of the first line to that of another.
    double HeightBefore(int32_t line) const;
    double TotalHeight() const { return HeightBefore(LineCount()); }
    struct Place {
        int32_t line;
        /// From the top of the line.
        double distance;
        double lineHeight;
    };
    /// The line at a height; the first or the last one beyond the ends.
    Place Find(double height) const;

    /// Of all known lines.
    double MaxWidth() const;
    /// The first line that was not laid out.
    std::optional<int32_t> FindUnknown() const;

private:
    struct Node;
    using Tree = std::unique_ptr<Node>;

    /// Lines before, and from the given one on.
    std::pair<Tree, Tree> Split(Tree tree, int32_t line);
    static Tree Join(Tree left, Tree right);
    Tree MakeRun(int32_t count, std::optional<platform::Size> size);
    /// The quick way for lines that are a run of their own, as edited ones mostly are. Answers whether these are.
    static bool SetRun(Node* tree, int32_t firstLine, int32_t count, std::optional<platform::Size> size);
    void Exchange(int32_t firstLine, int32_t oldCount, Tree run);
    double HeightOf(const Node* tree) const;

    Tree root;
    double estimatedHeight = 0;
    std::minstd_rand random;
};

}  // namespace veltramond::editor
