#pragma once

#include "app/ui/editor_page_view_model.h"
#include "app/ui/side_bar.h"
#include "text/lexing/search/search_result.h"
#include "ui/shared/input/key_binding.h"

namespace veltramond::platform {
class Button;
}

namespace veltramond::app {

class CommandPalette;

/// The page on which the user works: the title bar, the text, the side bars, the status bar, and the palette above it all.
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
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void BindEditor();
    void AddSideBars();
    void MakeKeyBindings();
    void UpdateTheme();
    void UpdateAccentColor();
    void UpdateEditor();
    void UpdateStatusBar();
    void ShowSideBar(SideBarKind kind);
    /// With the keys.
    void GoToSideBar(SideBarKind kind);
    /// With the word at the caret, or what is selected.
    void ShowSearch(bool isReplacing);
    void MarkMatches();
    void ShowNewDocumentFlyout();
    void ShowEditingMenu();
    /// What the last search came to, for the status bar.
    void TellSearchResult(const text::SearchResultSet& resultSet);

    ApplicationViewModel& application;
    base::Ref<editor::Corvanta> editor;
    base::Ref<EditorPageViewModel> viewModel;
    std::vector<ui::KeyBinding> keyBindings;
    base::Ref<platform::SolidColorBrush> accentBrush;
    base::Ref<CommandPalette> palette;
    base::Ref<SideBar> sideBar;
    base::Ref<platform::Button> editingButton;
    base::Ref<platform::FrameworkElement> statusBar;
    std::vector<base::Subscription> subscriptions;
    base::Subscription sideBarChanged;
    base::Subscription editingClicked;
    base::Subscription typeChosen;
};

}  // namespace veltramond::app
