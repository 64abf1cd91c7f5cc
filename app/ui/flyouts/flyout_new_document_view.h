#pragma once

#include "app/ui/controls/view_user_control.h"

namespace veltramond::app {

class SideBarExplorerViewModel;

/// The file types as tiles, to choose the one of a new document. Its data context is the explorer. Template part:
/// "PART_FileTypes".
class FlyoutNewDocumentView : public ViewUserControl {
    CLASS(FlyoutNewDocumentView, ViewUserControl)
public:
    /// Above an element that shows the page, with the keys on the type that was used last.
    static void Show(platform::FrameworkElement& anchor, SideBarExplorerViewModel& explorer);
    /// The same below a button, to which it points.
    static void ShowBelow(platform::FrameworkElement& button, SideBarExplorerViewModel& explorer);

protected:
    void OnApplyTemplate() override;

private:
    static void Show(platform::FrameworkElement& anchor, SideBarExplorerViewModel& explorer,
                     const base::Ref<platform::FrameworkElement>& target);
    void FocusLastFileType();
};

}  // namespace veltramond::app
