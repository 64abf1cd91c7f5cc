#include "app/ui/editor_page.h"

#include "app/ui/command_palette.h"
#include "app/ui/file_type_picker.h"
#include "app/ui/side_bar_explorer_view.h"
#include "app/ui/side_bar_settings_view.h"
#include "base/composite_format.h"
#include "base/culture.h"
#include "base/unicode.h"
#include "editor/editing/editor_commands.h"
#include "editor/editing/search_actions.h"
#include "editor/outlining/outlining_source.h"
#include "editor/search/editor_search_view.h"
#include "editor/search/editor_view_searcher.h"
#include "editor/view/editor_view.h"
#include "editor/view/selection/editor_view_selection.h"
#include "platform/animation/storyboard.h"
#include "platform/controls/button.h"
#include "platform/controls/flyout.h"
#include "platform/controls/menu_flyout.h"
#include "platform/drawing/brush.h"
#include "platform/elements/border.h"
#include "platform/input/focus_manager.h"
#include "platform/input/key_events.h"
#include "platform/properties/binding.h"
#include "platform/windows/window.h"

#include <algorithm>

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
    // A document may be shown before the editor is there to take the keys.
    subscriptions.push_back(editor->Loaded().Subscribe([this](auto&, auto) { viewModel->FocusEditor(); }));
    subscriptions.push_back(
        application.EditorOptions()->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
            if (change.property == EditorOptions::ThemeProperty()) UpdateTheme();
            if (change.property == EditorOptions::IsStatusBarVisibleProperty()) UpdateStatusBar();
            if (change.property == EditorOptions::IsSearchMatchHighlightingEnabledProperty()) MarkMatches();
        }));
    subscriptions.push_back(application.GeneralOptions()->Changed().Subscribe([this](auto&, auto&) {
        if (sideBar) sideBar->SetIsPaneOpen(application.GeneralOptions()->IsSideBarDocked());
    }));
    subscriptions.push_back(viewModel->PropertyChanged().Subscribe([this](auto&, auto& arguments) {
        if (arguments.propertyName.empty() || arguments.propertyName == u"AccentColor") UpdateAccentColor();
        if (arguments.propertyName.empty()) UpdateEditor();
    }));
    subscriptions.push_back(viewModel->PaletteRequested().Subscribe([this](auto&, PaletteMode mode) {
        if (palette) palette->Open(*viewModel, mode);
    }));
    subscriptions.push_back(viewModel->NewDocumentRequested().Subscribe([this](auto&, auto) { ShowNewDocumentFlyout(); }));
    subscriptions.push_back(viewModel->SideBarRequested().Subscribe([this](auto&, SideBarRequest request) {
        request.kind == SideBarKind::Search ? ShowSearch(request.isReplacing) : GoToSideBar(request.kind);
    }));
    subscriptions.push_back(viewModel->ToggleSideBarRequested().Subscribe([this](auto&, auto) {
        auto& options = *application.GeneralOptions();
        options.SetIsSideBarDocked(!options.IsSideBarDocked());
    }));
    subscriptions.push_back(editor->ViewSearch().Subscribe(
        [this](auto&, const editor::EditorViewSearchEventArgs& arguments) { TellSearchResult(arguments.resultSet); }));
    // Where nothing folds, nothing is to be seen beside the text.
    auto updateOutliningMargin = [this](auto&, auto&) {
        auto language = editor->Document()->Language();
        editor->SetIsOutliningMarginVisible(language->GetService<veltramond::editor::IOutliner>() != nullptr);
    };
    subscriptions.push_back(editor->DocumentChanged().Subscribe(updateOutliningMargin));
    subscriptions.push_back(editor->DocumentLanguageChanged().Subscribe(updateOutliningMargin));
    UpdateTheme();
    UpdateAccentColor();
    UpdateEditor();
}

void EditorPage::BindEditor() {
    editor->SetHorizontalScrollBarVisibility(platform::ScrollBarVisibility::Auto);
    editor->SetBorderThickness({});
    // Browsers and mail programs read colours from HTML only.
    editor->SetCanCutCopyDragWithHtml(true);
    // The side bar has a better place for it.
    editor->SetHasSearchOverlayPaneKeyBindings(false);
    editor->SetSearchOptions(application.SearchOptions());
    struct Setting {
        const platform::DependencyProperty& property;
        std::u16string_view option;
    };
    const Setting settings[] = {
        {FontFamilyProperty(), u"FontFamily"},
        {FontSizeProperty(), u"FontSize"},
        {Corvanta::AreIndentationGuidesVisibleProperty(), u"AreIndentationGuidesVisible"},
        {Corvanta::IsAutoCorrectEnabledProperty(), u"IsAutoCorrectEnabled"},
        {Corvanta::IsDelimiterAutoCompleteEnabledProperty(), u"IsDelimiterAutoCompleteEnabled"},
        {Corvanta::IsCurrentLineHighlightingEnabledProperty(), u"IsCurrentLineHighlightingEnabled"},
        {Corvanta::IsDelimiterHighlightingEnabledProperty(), u"IsDelimiterHighlightingEnabled"},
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
    auto& page = *viewModel;
    const auto& commands = application.Commands();
    auto edit = [&](const Ref<editor::EditActionBase>& action) { return page.CreateEditActionCommandWrapper(action); };
    auto findAgain = [&](const Ref<editor::EditActionBase>& action) {
        return Make<ui::DelegateCommand>([this, find = edit(action)](auto&) {
            application.SearchOptions()->FindText().empty() ? ShowSearch(false) : find->Execute();
        });
    };
    auto showEditingMenu = Make<ui::DelegateCommand>([this](auto&) { ShowEditingMenu(); });
    keyBindings = {
        {showEditingMenu, VirtualKey::G, Control | Shift},
        {page.ActivateExplorerSideBarCommand, VirtualKey::E, Control | Shift},
        {page.ActivateSearchSideBarWithFindCommand, VirtualKey::F, Control},
        {page.ActivateSearchSideBarWithReplaceCommand, VirtualKey::H, Control},
        {findAgain(editor::EditorCommands::FindNext()), VirtualKey::F3, VirtualKeyModifiers::None},
        {edit(editor::EditorCommands::FindNextSelected()), VirtualKey::F3, Control},
        {findAgain(editor::EditorCommands::FindPrevious()), VirtualKey::F3, Shift},
        {edit(editor::EditorCommands::Duplicate()), VirtualKey::D, Control},
        {page.ToggleSideBarCommand, VirtualKey::B, Control},
        {page.OpenGoToLineFlyoutCommand, VirtualKey::G, Control},
        {page.OpenNewDocumentFlyoutCommand, VirtualKey::N, Control},
        {commands.NewFromClipboard, VirtualKey::N, Control | Alt | Shift},
        {commands.BrowseToOpen, VirtualKey::O, Control},
        {page.OpenGoToFileFlyoutCommand, VirtualKey::P, Control},
        {page.OpenCommandsFlyoutCommand, VirtualKey::P, Control | Shift},
        {page.PrintCommand, VirtualKey::P, Control | Alt},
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
    // From wherever the keys are, back to the text.
    if (arguments.Handled() || arguments.Key() != VirtualKey::Escape || editor->ActiveView()->HasFocus()) return;
    arguments.SetHandled(true);
    viewModel->FocusEditor();
}

void EditorPage::OnApplyTemplate() {
    Control::OnApplyTemplate();
    if (auto host = GetTemplateChild<platform::Border>(u"PART_EditorHost")) host->SetChild(editor);
    if (auto bar = GetTemplateChild<platform::Border>(u"PART_StatusBar")) bar->SetBackground(accentBrush);
    statusBar = GetTemplateChild<platform::FrameworkElement>(u"PART_StatusBar");
    UpdateStatusBar();
    if (palette) palette->Close();
    palette = GetTemplateChild<CommandPalette>(u"PART_Palette");
    editingClicked = {};
    editingButton = GetTemplateChild<platform::Button>(u"PART_EditingButton");
    if (editingButton) editingClicked = editingButton->Click().Subscribe([this](auto&, auto) { ShowEditingMenu(); });
    if (auto button = GetTemplateChild<platform::Button>(u"PART_PrintButton")) button->SetCommand(viewModel->PrintCommand);
    sideBar = GetTemplateChild<SideBar>(u"PART_SideBar");
    sideBarChanged = {};
    if (!sideBar) return;
    AddSideBars();
    sideBar->SetIsPaneOpen(application.GeneralOptions()->IsSideBarDocked());
    sideBarChanged = sideBar->Changed().Subscribe([this](auto&, auto) {
        application.GeneralOptions()->SetIsSideBarDocked(sideBar->IsPaneOpen());
        MarkMatches();
    });
}

void EditorPage::UpdateTheme() {
    SetRequestedTheme(application.EditorOptions()->Theme() == ThemeName::Light ? platform::ElementTheme::Light
                                                                               : platform::ElementTheme::Dark);
}

void EditorPage::UpdateEditor() {
    // Without a document, nobody would keep what is typed.
    auto next = viewModel->HasDocument() ? platform::Visibility::Visible : platform::Visibility::Collapsed;
    if (editor->Visibility() == next) return;
    editor->SetVisibility(next);
    UpdateLayout();  // so that it can take the keys
}

void EditorPage::UpdateAccentColor() {
    auto former = accentBrush->Color();
    auto next = viewModel->AccentColor();
    accentBrush->SetColor(next);
    if (!statusBar || former == next) return;
    // Over the new value, which comes out when the time is over.
    auto animation = Make<platform::ColorAnimation>();
    animation->SetFrom(former);
    animation->SetTo(next);
    animation->SetDuration(std::chrono::milliseconds(200));
    animation->SetFillBehavior(platform::FillBehavior::Stop);
    animation->SetEasingFunction(Make<platform::QuadraticEase>());
    platform::Storyboard::SetTarget(*animation, accentBrush);
    platform::Storyboard::SetTargetProperty(*animation, u"Color");
    auto storyboard = Make<platform::Storyboard>();
    storyboard->SetFillBehavior(platform::FillBehavior::Stop);
    storyboard->Children().Add(animation);
    storyboard->Begin();
}

void EditorPage::UpdateStatusBar() {
    if (!statusBar) return;
    bool isVisible = application.EditorOptions()->IsStatusBarVisible();
    statusBar->SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

// --- Side bars

void EditorPage::AddSideBars() {
    sideBar->Add({.kind = SideBarKind::Explorer,
                  .title = u"EXPLORER",
                  .toolTip = u"Explorer (Ctrl+Shift+E)",
                  .icon = u"M3.5 5.5h3l3 3v4a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1zM5.5 3.5a1 1 0 0 1 1-1h3.5l3.5 "
                          u"3.5v4.5a1 1 0 0 1-1 1h-.5",
                  .makeView = [this] { return Make<SideBarExplorerView>(viewModel.get()); }});
    sideBar->Add({.kind = SideBarKind::Search,
                  .title = u"SEARCH",
                  .toolTip = u"Search (Ctrl+F or Ctrl+H)",
                  .icon = u"M11.5 7a4.5 4.5 0 1 1-9 0 4.5 4.5 0 0 1 9 0zM10.25 10.25l3.25 3.25",
                  .makeView = [this] {
                      auto view = Make<editor::EditorSearchView>();
                      view->SetCorvanta(editor);
                      view->SetPadding({12, 4, 12, 12});
                      view->SetSearchOptions(application.SearchOptions());
                      return view;
                  }});
    sideBar->Add({.kind = SideBarKind::Settings,
                  .title = u"SETTINGS",
                  .toolTip = u"Settings",
                  .icon = u"M2.5 4.5h5M10.5 4.5h3M2.5 11.5h3M8.5 11.5h5M10.5 4.5a1.5 1.5 0 1 1-3 0 1.5 1.5 0 0 1 3 0zM8.5 "
                          u"11.5a1.5 1.5 0 1 1-3 0 1.5 1.5 0 0 1 3 0z",
                  .isSecondary = true,
                  .makeView = [this] { return Make<SideBarSettingsView>(&application); }});
    sideBar->SetKind(SideBarKind::Explorer);
}

void EditorPage::ShowSideBar(SideBarKind kind) {
    if (!sideBar) return;
    sideBar->SetKind(kind);
    sideBar->SetIsPaneOpen(true);
}

void EditorPage::GoToSideBar(SideBarKind kind) {
    ShowSideBar(kind);
    auto view = sideBar ? sideBar->ViewOf(kind) : nullptr;
    if (!view) return;
    UpdateLayout();
    auto explorer = base::As<SideBarExplorerView>(view);
    auto first = explorer ? explorer->ShownRow() : nullptr;
    if (!first) first = platform::FocusManager::FindFirstFocusableElement(*view);
    if (first) first->Focus(platform::FocusState::Keyboard);
}

void EditorPage::ShowSearch(bool isReplacing) {
    auto& textView = *editor->ActiveView();
    // A caret beside a semicolon is no reason to forget the last search.
    bool isTextMeant =
        !textView.Selection().IsZeroLength() || std::ranges::any_of(textView.GetCurrentWordText(), base::IsLetterOrDigit);
    if (textView.HasFocus() && isTextMeant) editor::SearchActionBase::TakeFindText(textView);
    ShowSideBar(SideBarKind::Search);
    auto view = sideBar ? base::As<editor::EditorSearchView>(sideBar->ViewOf(SideBarKind::Search)) : nullptr;
    if (!view) return;
    view->SetIsReplaceVisible(isReplacing);
    view->FocusFindWhatTextBox();
}

void EditorPage::MarkMatches() {
    bool isSearching = sideBar && sideBar->IsPaneOpen() && sideBar->Kind() == SideBarKind::Search &&
                       application.EditorOptions()->IsSearchMatchHighlightingEnabled();
    editor->ActiveView()->SetHighlightedResultSearchOptions(isSearching ? application.SearchOptions() : nullptr);
}

void EditorPage::TellSearchResult(const text::SearchResultSet& resultSet) {
    auto count = resultSet.results.Count();
    bool isIncremental = resultSet.operationType == text::SearchOperationType::FindNextIncremental;
    if (count == 0) {
        if (!isIncremental || !resultSet.options->FindText().empty())
            application.Status().ReportStatus(u"Find text not found");
    } else if (resultSet.operationType == text::SearchOperationType::ReplaceAll) {
        application.Status().ReportStatus(base::FormatComposite(
            u"{0:N0} replacement{1} made", {base::Value(count), base::Value(std::u16string(count == 1 ? u"" : u"s"))},
            base::Culture::Current()));
    }
}

// --- Editing

void EditorPage::ShowEditingMenu() {
    using editor::EditorCommands;
    struct Row {
        std::u16string_view text;
        std::u16string_view key;
        const Ref<editor::EditActionBase>& (*action)();
    };
    // Rows without a text part the groups.
    static const Row rows[] = {
        {u"Comment selection", u"C", &EditorCommands::CommentLines},
        {u"Uncomment selection", u"Y", &EditorCommands::UncommentLines},
        {},
        {u"Format document", u"D", &EditorCommands::FormatDocument},
        {u"Format selection", u"F", &EditorCommands::FormatSelection},
        {},
        {u"Capitalize", u"Z", &EditorCommands::Capitalize},
        {u"Toggle character casing", u"G", &EditorCommands::ToggleCharacterCasing},
        {},
        {u"Tabify selection", u"T", &EditorCommands::TabifySelectedLines},
        {u"Untabify selection", u"B", &EditorCommands::UntabifySelectedLines},
        {u"Trim white space", u"W", &EditorCommands::TrimAllTrailingWhitespace},
    };
    if (!editingButton || !viewModel->HasDocument()) return;
    viewModel->FocusEditor();
    auto menu = Make<platform::MenuFlyout>();
    menu->SetPlacement(platform::PlacementMode::Left);
    for (const auto& row : rows) {
        if (row.text.empty()) {
            menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
            continue;
        }
        auto item = Make<platform::MenuFlyoutItem>();
        item->SetText(std::u16string(row.text));
        item->SetAccessKey(std::u16string(row.key));
        item->SetCommand(viewModel->CreateEditActionCommandWrapper(row.action()));
        menu->Items().Add(item);
    }
    menu->ShowAt(*editingButton);
}

// --- New documents

void EditorPage::ShowNewDocumentFlyout() {
    auto types = Make<base::ObservableCollection<Ref<FileType>>>();
    for (const auto& type : application.KnownFileTypes().Enabled()) types->Add(type);
    auto picker = Make<FileTypePicker>();
    picker->SetItemsSource(types);
    auto last = application.KnownFileTypes().GetFileTypeByName(application.GeneralOptions()->LastNewDocumentFileTypeName());
    picker->SetSelectedItem(last);
    auto flyout = Make<platform::Flyout>();
    flyout->SetContent(picker);
    typeChosen = picker->Chosen().Subscribe([this, flyout](auto&, const Ref<FileType>& type) {
        flyout->Hide();
        application.Commands().New->Execute(type);
    });
    flyout->ShowAt(*this, {(ActualWidth() - picker->Width()) / 2, 56});
    picker->FocusSelectedItem();
}

}  // namespace veltramond::app
