#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_range.h"
#include "veltramond/text/model/text_run_source.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

class StringTreeNode;

/// A text that never changes, in a balanced tree of leaves. An edit makes a new tree that shares all leaves it did not touch
/// with the old one, so a copy is cheap, and so is each step of a long history. Lines end at line feeds alone. Any thread
/// may read it.
class StringTree {
public:
    /// No leaf is longer.
    static constexpr int32_t MaxLeafCreationLength = 10000;
    /// Neighbouring leaves that have fewer characters together are joined.
    static constexpr int32_t MergeThresholdLength = 500;

    /// The empty text.
    StringTree() = default;
    explicit StringTree(std::u16string_view text);

    int32_t Length() const { return length; }
    int32_t LineFeedCount() const;
    /// 0 for a single leaf.
    int32_t Depth() const;

    // Reading. Offsets outside the text are an ArgumentOutOfRangeException, where it is not said otherwise.
    char16_t operator[](int32_t index) const;
    /// The leaf that holds the character at an offset, from 0 to Length() - 1. It stays valid as long as the tree.
    TextRun RunAt(int32_t offset) const;
    std::u16string ToString() const { return ToString(0, length); }
    std::u16string ToString(int32_t startOffset, int32_t endOffset) const;
    void CopyTo(int32_t sourceIndex, char16_t* destination, int32_t count) const;

    /// The line that holds an offset; a line feed belongs to the line that it ends. Offsets outside the text are clamped.
    int32_t GetLineIndex(int32_t offset) const;
    /// The line without its line feed.
    TextRange GetLineTextRange(int32_t lineIndex) const;

    // Editing: each gives a new tree.
    StringTree Replace(int32_t startOffset, int32_t endOffset, const StringTree& text) const;
    StringTree Substring(int32_t startOffset, int32_t endOffset) const;
    friend StringTree operator+(const StringTree& left, const StringTree& right);

private:
    friend class StringTreeBuilder;
    using Node = base::Ref<const StringTreeNode>;
    explicit StringTree(Node root);

    Node root;
    int32_t length = 0;
};

/// Makes a tree of a long text that arrives in pieces, without ever holding it in one.
class StringTreeBuilder {
public:
    StringTreeBuilder();
    ~StringTreeBuilder();
    StringTreeBuilder(const StringTreeBuilder&) = delete;

    void Append(std::u16string_view text);
    int32_t Length() const { return length; }
    /// The tree of all that was appended. The builder is empty afterwards.
    StringTree Build();

private:
    void EndLeaf();

    std::u16string leaf;
    std::vector<StringTree::Node> leaves;
    int32_t length = 0;
};

}  // namespace veltramond::text
