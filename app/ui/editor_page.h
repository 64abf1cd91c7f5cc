#pragma once

#include "app/ui/editor_page_view_model.h"
#include "ui/shared/input/key_binding.h"

namespace veltramond::app {

class CommandPalette;
class DocumentList;

/// The page on which the user works: the text, the side bar with the open documents, the status bar, and the palette above
/// it all.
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
    void MakeKeyBindings();
    void UpdateTheme();
    void UpdateAccentColor();
    void UpdateSideBar();
    void UpdateSelectedDocument();

    ApplicationViewModel& application;
    base::Ref<editor::Corvanta> editor;
    base::Ref<EditorPageViewModel> viewModel;
    std::vector<ui::KeyBinding> keyBindings;
    base::Ref<platform::SolidColorBrush> accentBrush;
    base::Ref<platform::FrameworkElement> sideBar;
    base::Ref<DocumentList> documents;
    std::vector<base::Subscription> subscriptions;
    base::Subscription documentChosen;
};

}  // namespace veltramond::app
