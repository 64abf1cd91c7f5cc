#include "app/ui/flyouts/flyout_new_document_view.h"

#include "app/core/application_view_model.h"
#include "app/ui/controls/file_type_items_control.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "app/ui/side_bars/side_bar_view_models.h"
#include "veltramond/platform/windows/popup.h"

namespace veltramond::app {

using base::As;

void FlyoutNewDocumentView::Show(platform::FrameworkElement& anchor, SideBarExplorerViewModel& explorer) {
    Show(anchor, explorer, nullptr);
}

void FlyoutNewDocumentView::ShowBelow(platform::FrameworkElement& button, SideBarExplorerViewModel& explorer) {
    Show(button, explorer, RefTo(&button));
}

void FlyoutNewDocumentView::Show(platform::FrameworkElement& anchor, SideBarExplorerViewModel& explorer,
                                 const base::Ref<platform::FrameworkElement>& target) {
    auto view = base::Make<FlyoutNewDocumentView>();
    auto flyout = base::Make<VerticalFlyout>(RefTo(&explorer));
    flyout->SetContent(view);
    flyout->SetCanClearDataContextOnClose(true);
    flyout->SetPlacementTarget(target);
    flyout->ShowAt(anchor);
    view->FocusLastFileType();
}

void FlyoutNewDocumentView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    auto explorer = As<SideBarExplorerViewModel>(DataContext().Object());
    auto types = GetTemplateChild<FileTypeItemsControl>(u"PART_FileTypes");
    if (!explorer || !types) return;
    types->SetItemCommand(base::Make<ui::DelegateCommand>(RefTo(this), [this, explorer](const base::Value& type) {
        if (auto* popup = platform::Popup::Around(*this)) popup->SetIsOpen(false);
        explorer->NewDocumentCommand()->Execute(type);
    }));
    auto enabled = explorer->Application().KnownFileTypes().Enabled();
    types->SetItemsSource(base::Make<base::ObservableCollection<base::Ref<FileType>>>(std::move(enabled)));
}

void FlyoutNewDocumentView::FocusLastFileType() {
    auto explorer = As<SideBarExplorerViewModel>(DataContext().Object());
    auto types = GetTemplateChild<FileTypeItemsControl>(u"PART_FileTypes");
    if (!explorer || !types) return;
    auto button = As<platform::Control>(types->ContainerFromItem(explorer->LastNewDocumentFileType()));
    // One that the user has hidden meanwhile has no button.
    if (!button) button = As<platform::Control>(types->ContainerFromIndex(0));
    if (button) button->Focus(platform::FocusState::Keyboard);
}

}  // namespace veltramond::app
