#pragma once

#include "veltramond/grids/tree/tree_list_box_item.h"

namespace veltramond::grids {

class TreeListViewItemRowPanel;

/// A row with one cell for each column. Its template holds a TreeListViewItemRowPanel.
class TreeListViewItem : public TreeListBoxItem {
    CLASS(TreeListViewItem, TreeListBoxItem)
public:
    const Ref<TreeListViewItemRowPanel>& RowPanel() const { return rowPanel; }

protected:
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnIndentAmountChanged() override;
    /// Behind the last column.
    bool IsLocationOverBackground(Point location) const override;

private:
    Ref<TreeListViewItemRowPanel> rowPanel;
};

}  // namespace veltramond::grids
