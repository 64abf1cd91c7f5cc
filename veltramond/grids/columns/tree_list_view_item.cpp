/*
 * Ties a list row to the panel that lays out its cells. Applying the template finds the panel and
 * hands it the list; changes of indent and hit tests of the background then go through that panel.
 */
#include "veltramond/grids/columns/tree_list_view_item.h"

#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::grids {

void TreeListViewItem::OnApplyTemplate() {
    TreeListBoxItem::OnApplyTemplate();
    rowPanel = platform::VisualTreeHelper::GetDescendant<TreeListViewItemRowPanel>(*this);
    auto* list = base::As<TreeListView>(Owner());
    if (rowPanel && list) rowPanel->SetOwner(RefTo(list));
}

void TreeListViewItem::OnIndentAmountChanged() {
    // Without a panel, as before the template is applied, there is nothing to lay out.
    if (rowPanel) rowPanel->InvalidateMeasure();
}

bool TreeListViewItem::IsLocationOverBackground(Point location) const {
    return rowPanel && location.x > rowPanel->TotalVisibleColumnWidth();
}

Ref<platform::AutomationPeer> TreeListViewItem::OnCreateAutomationPeer() {
    return Make<TreeListBoxItemAutomationPeer>(*this, u"tree list view item");
}

}  // namespace veltramond::grids
