#pragma once

#include "app/ui/controls/view_user_control.h"

namespace veltramond::app {

class ExplorerTree;
class SideBarExplorerViewModel;

/// The open documents, and how to come to more. Template parts: "PART_Tree", "PART_NewButton", "PART_BrowseButton",
/// "PART_RecentButton".
class SideBarExplorerView : public ViewUserControl {
    CLASS(SideBarExplorerView, ViewUserControl)
public:
    bool FocusFirst() override;

protected:
    void OnApplyTemplate() override;

private:
    void OnSelectionChanged();
    /// The tree shows which document is shown.
    void UpdateSelectedItem();

    base::Ref<SideBarExplorerViewModel> viewModel;
    base::Ref<ExplorerTree> tree;
    bool isUpdating = false;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
