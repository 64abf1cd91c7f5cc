#pragma once

#include "platform/elements/control.h"

namespace veltramond::platform {
class MenuFlyout;
}

namespace veltramond::app {

class DocumentList;
class EditorPageViewModel;

/// The open documents, and how to come to more. Template parts: "PART_Documents", "PART_RecentButton".
class SideBarExplorerView : public platform::Control {
    CLASS(SideBarExplorerView, platform::Control)
public:
    /// The page outlives its view.
    explicit SideBarExplorerView(EditorPageViewModel* page = nullptr) : page(page) {}

    /// That of the shown document; null when there is none.
    base::Ref<platform::UIElement> ShownRow() const;

protected:
    void OnApplyTemplate() override;

private:
    base::Ref<platform::MenuFlyout> MakeRecentDocumentsMenu() const;
    void UpdateSelectedDocument();

    EditorPageViewModel* page;
    base::Ref<DocumentList> documents;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
