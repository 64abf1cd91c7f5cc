#pragma once

#include "app/ui/controls/file_drop.h"
#include "app/ui/controls/key_binding_watcher.h"
#include "app/ui/editor_page_view_model.h"

#include <optional>

namespace veltramond::docking {
class DocumentWindow;
struct DockingMenuEventArgs;
}  // namespace veltramond::docking

namespace veltramond::app {

class MvvmDockSite;
class SideBarButton;

/// The page on which the user works: the title bar, the text beside the side bars, the status bar, and the flyouts above it
/// all. Template parts: "PART_TitleBar", "PART_DocumentName", "PART_DockSite", "PART_DocumentHost", "PART_StatusBar",
/// "PART_EditingButton", "PART_FlyoutAnchor".
class EditorPage : public platform::Control {
    CLASS(EditorPage, platform::Control)
public:
    /// The application outlives the page.
    explicit EditorPage(ApplicationViewModel& application);
    ~EditorPage() override;

    EditorPageViewModel& ViewModel() { return *viewModel; }
    editor::Corvanta& Editor() { return *editor; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnDragEnter(platform::DragEventArgs& arguments) override;
    void OnDragOver(platform::DragEventArgs& arguments) override;
    void OnDrop(platform::DragEventArgs& arguments) override;

private:
    void BindEditor();
    void Open(std::vector<std::filesystem::path> files);
    void MakeKeyBindings();
    base::Ref<platform::MenuFlyout> MakeSaveMenu();
    /// For a right click on the document's name in the title bar.
    void OpenDocumentMenu(platform::TappedRoutedEventArgs& arguments);
    void UpdateTheme();
    void UpdateAccentColor();
    /// Without a document, nobody would keep what is typed.
    void UpdateDocumentHost();
    void UpdateStatusBar();

    // Side bars
    void FollowDockSite();
    void ShowSideBars();
    /// Beside the text, or hidden at the edge.
    bool AreSideBarsDocked() const;
    void ToggleSideBars();
    void OnWindowsStateChanged();
    /// In a narrow window, the side bar hides at the edge. It comes back with the room.
    void MakeRoomForText();
    static void OnMenuOpening(docking::DockingMenuEventArgs& arguments);
    /// With the keys.
    void GoToSideBar(SideBarRequest request);
    base::Ref<platform::FrameworkElement> MakeSideBarView(SideBarKind kind);

    ApplicationViewModel& application;
    base::Ref<editor::Corvanta> editor;
    base::Ref<EditorPageViewModel> viewModel;
    std::optional<KeyBindingWatcher> keyBindings;
    FileDrop fileDrop;
    base::Ref<platform::SolidColorBrush> accentBrush;
    bool hasShownDocument = false;
    base::Ref<docking::DocumentWindow> documentWindow;
    base::Ref<platform::FrameworkElement> flyoutAnchor;
    base::Ref<MvvmDockSite> dockSite;
    base::Ref<platform::FrameworkElement> documentHost;
    base::Ref<SideBarButton> editingButton;
    base::Ref<platform::FrameworkElement> statusBar;
    bool isMakingRoom = false;
    bool hasSideBarGivenWay = false;
    std::vector<base::Subscription> subscriptions;
    std::vector<base::Subscription> dockSiteEvents;
    base::Subscription titleBarTapped;
};

}  // namespace veltramond::app
