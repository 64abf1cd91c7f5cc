#pragma once

#include "veltramond/grids/names.h"

#include <functional>

namespace veltramond::grids {

/// Walks through the tree of a list from item to item. Each move answers whether there was anywhere to go.
class TreeNodeNavigator {
public:
    explicit TreeNodeNavigator(Ref<TreeNode> node);

    const Ref<TreeNode>& CurrentNode() const { return currentNode; }
    const Value& CurrentItem() const;
    /// 0 for the top level, and for a hidden root item above it.
    int Depth() const;

    bool GoToParent();
    bool GoToFirstChild();
    bool GoToNextSibling() { return GoToSibling(1); }
    bool GoToPreviousSibling() { return GoToSibling(-1); }
    /// To the deepest item above both.
    bool GoToCommonAncestor(const Value& otherItem);

    // From row to row
    bool GoToFirstVisible();
    bool GoToLastVisible();
    bool GoToNextVisible();
    bool GoToPreviousVisible();
    /// To the next row that fits, beginning anew at the top; never to the row itself.
    bool GoToNextVisibleWithWrap(const std::function<bool(TreeNode&)>& predicate);

    /// To the next item in reading order, whether it is shown or not.
    bool GoToNext(bool includeChildren, bool canUpdateItemsSource);

private:
    bool GoToSibling(int distance);
    bool GoToRow(int row);
    int Row() const;

    Ref<TreeNode> currentNode;
};

}  // namespace veltramond::grids
