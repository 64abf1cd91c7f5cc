#include "app/ui/editor_page.h"

#include "app/ui/document_list.h"
#include "platform/drawing/brush.h"
#include "platform/elements/border.h"
#include "platform/input/key_events.h"
#include "platform/properties/binding.h"
#include "platform/windows/window.h"

namespace veltramond::app {

using base::Make;
using base::Ref;
using editor::Corvanta;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

EditorPage::EditorPage(ApplicationViewModel& application) : application(application) {}

EditorPage::~EditorPage() = default;

void EditorPage::OnConstructed() {
    Control::OnConstructed();
    editor = Make<Corvanta>();
    accentBrush = Make<platform::SolidColorBrush>();
    viewModel = Make<EditorPageViewModel>(application, *editor);
    SetDataContext(viewModel);
    BindEditor();
    MakeKeyBindings();
    subscriptions.push_back(
        application.EditorOptions()->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
            if (change.property == EditorOptions::ThemeProperty()) UpdateTheme();
        }));
    subscriptions.push_back(application.GeneralOptions()->Changed().Subscribe([this](auto&, auto&) { UpdateSideBar(); }));
    subscriptions.push_back(viewModel->PropertyChanged().Subscribe([this](auto&, auto& arguments) {
        if (arguments.propertyName.empty() || arguments.propertyName == u"AccentColor") UpdateAccentColor();
        if (arguments.propertyName.empty()) UpdateSelectedDocument();
    }));
    subscriptions.push_back(viewModel->ToggleSideBarRequested().Subscribe([this](auto&, auto) {
        auto& options = *application.GeneralOptions();
        options.SetIsSideBarDocked(!options.IsSideBarDocked());
    }));
    UpdateTheme();
    UpdateAccentColor();
}

void EditorPage::BindEditor() {
    editor->SetHorizontalScrollBarVisibility(platform::ScrollBarVisibility::Auto);
    editor->SetBorderThickness({});
    // Browsers and mail programs read colours from HTML only.
    editor->SetCanCutCopyDragWithHtml(true);
    struct Setting {
        const platform::DependencyProperty& property;
        std::u16string_view option;
    };
    const Setting settings[] = {
        {FontFamilyProperty(), u"FontFamily"},
        {FontSizeProperty(), u"FontSize"},
        {Corvanta::IsAutoCorrectEnabledProperty(), u"IsAutoCorrectEnabled"},
        {Corvanta::IsCurrentLineHighlightingEnabledProperty(), u"IsCurrentLineHighlightingEnabled"},
        {Corvanta::IsLineNumberMarginVisibleProperty(), u"IsLineNumberMarginVisible"},
        {Corvanta::IsSearchResultHighlightingEnabledProperty(), u"IsSearchMatchHighlightingEnabled"},
        {Corvanta::IsWhitespaceVisibleProperty(), u"IsWhitespaceVisible"},
        {Corvanta::WordWrapModeProperty(), u"WordWrapMode"},
    };
    for (const auto& setting : settings) {
        editor->SetBinding(setting.property,
                           Make<platform::Binding>(platform::Binding::Settings{
                               .path = platform::PropertyPath(setting.option), .source = application.EditorOptions()}));
    }
}

void EditorPage::MakeKeyBindings() {
    constexpr auto Control = VirtualKeyModifiers::Control;
    constexpr auto Shift = VirtualKeyModifiers::Shift;
    constexpr auto Alt = VirtualKeyModifiers::Menu;
    const auto& page = *viewModel;
    const auto& commands = application.Commands();
    keyBindings = {
        {page.ToggleSideBarCommand, VirtualKey::B, Control},
        {page.OpenGoToLineFlyoutCommand, VirtualKey::G, Control},
        {commands.New, VirtualKey::N, Control},
        {commands.NewFromClipboard, VirtualKey::N, Control | Alt | Shift},
        {commands.BrowseToOpen, VirtualKey::O, Control},
        {page.OpenGoToFileFlyoutCommand, VirtualKey::P, Control},
        {page.OpenCommandsFlyoutCommand, VirtualKey::P, Control | Shift},
        {commands.Save, VirtualKey::S, Control},
        {commands.SaveAs, VirtualKey::S, Control | Shift},
        {commands.SaveAll, VirtualKey::S, Control | Alt},
        {commands.Close, VirtualKey::W, Control},
        {commands.SelectNextDocument, VirtualKey::Tab, Control},
        {commands.SelectPreviousDocument, VirtualKey::Tab, Control | Shift},
    };
}

void EditorPage::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    auto modifiers = platform::Window::Current()->CoreWindow().KeyModifiers();
    for (const auto& binding : keyBindings) {
        if (arguments.Handled() || binding.Key() != arguments.Key() || binding.Modifiers() != modifiers) continue;
        arguments.SetHandled(true);
        binding.Command()->Execute({});
    }
}

void EditorPage::OnApplyTemplate() {
    Control::OnApplyTemplate();
    if (auto host = GetTemplateChild<platform::Border>(u"PART_EditorHost")) host->SetChild(editor);
    if (auto bar = GetTemplateChild<platform::Border>(u"PART_StatusBar")) bar->SetBackground(accentBrush);
    sideBar = GetTemplateChild<platform::FrameworkElement>(u"PART_SideBar");
    documents = GetTemplateChild<DocumentList>(u"PART_Documents");
    documentChosen = {};
    if (documents) {
        documents->SetItemsSource(viewModel->OpenDocuments());
        documents->SetCloseCommand(application.Commands().Close);
        documentChosen = documents->SelectionChanged().Subscribe([this](auto&, auto&) {
            auto chosen = documents->SelectedItem();
            if (!chosen.IsNull()) application.Commands().SelectDocument->Execute(chosen);
        });
    }
    UpdateSideBar();
    UpdateSelectedDocument();
}

void EditorPage::UpdateTheme() {
    SetRequestedTheme(application.EditorOptions()->Theme() == ThemeName::Light ? platform::ElementTheme::Light
                                                                               : platform::ElementTheme::Dark);
}

void EditorPage::UpdateAccentColor() {
    accentBrush->SetColor(viewModel->AccentColor());
}

void EditorPage::UpdateSideBar() {
    if (!sideBar) return;
    bool isVisible = application.GeneralOptions()->IsSideBarDocked();
    sideBar->SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

void EditorPage::UpdateSelectedDocument() {
    if (documents) documents->SetSelectedItem(viewModel->ShownDocument());
}

}  // namespace veltramond::app
