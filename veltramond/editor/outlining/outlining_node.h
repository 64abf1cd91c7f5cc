#pragma once

#include "veltramond/editor/outlining/outlining_node_definition.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <optional>

namespace veltramond::editor {

class OutliningManager;
class OutliningTreeNode;

/// A region of a document that may be folded, for everybody outside: it follows the text, and any thread may ask it. Once an
/// edit has removed the region, it has no range, no parent and nothing inside.
class OutliningNode {
public:
    OutliningNode(Ref<OutliningManager> manager, Ref<OutliningTreeNode> node);

    const OutliningNodeDefinition& Definition() const;
    /// In the latest text that the outlining knows.
    text::TextSnapshotRange SnapshotRange() const;
    bool IsCollapsed() const;
    /// Does nothing to the root.
    void SetIsCollapsed(bool value) const;
    /// Whether the region ends with the one around it.
    bool IsOpen() const;
    /// The root stands for the whole text.
    bool IsRoot() const;

    std::optional<OutliningNode> ParentNode() const;
    // The regions right inside this one
    int Count() const;
    std::optional<OutliningNode> operator[](int index) const;
    /// The innermost region in this one that holds an offset.
    std::optional<OutliningNode> FindNodeRecursive(int32_t offset) const;

    friend bool operator==(const OutliningNode& left, const OutliningNode& right) { return left.node == right.node; }

private:
    Ref<OutliningManager> manager;
    Ref<OutliningTreeNode> node;
};

}  // namespace veltramond::editor
