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

protected:
    void OnApplyTemplate() override;

private:
    void FocusLastFileType();
};

}  // namespace veltramond::app
