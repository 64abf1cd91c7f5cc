/*
 * Builds the page around one editor and keeps it in step with the view model, the options and the
 * dock site. Construction makes the editor, the view model and the subscriptions; the template
 * brings the parts later, so what needs a part does nothing until then. Options reach the editor
 * by bindings, and requests of the view model open flyouts and side bars. Whether the side bars
 * are docked passes both ways between options and dock site, and two flags keep the page's own
 * changes apart from the user's.
 */
#include "app/ui/editor_page.h"

#include "app/core/languages/color_preview.h"
#include "app/ui/controls/code_editor.h"
#include "app/ui/flyouts/document_menu.h"
#include "app/ui/flyouts/flyout_commands_view.h"
#include "app/ui/flyouts/flyout_editing_view.h"
#include "app/ui/flyouts/flyout_new_document_view.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "app/ui/side_bars/side_bar_button.h"
#include "app/ui/side_bars/side_bar_explorer_view.h"
#include "app/ui/side_bars/side_bar_help_view.h"
#include "app/ui/side_bars/side_bar_search_view.h"
#include "app/ui/side_bars/side_bar_settings_view.h"
#include "app/ui/side_bars/side_bar_windows.h"
#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/windows/document_window.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::app {

using base::Make;
using base::Ref;
using docking::DockingWindowState;
using editor::Corvanta;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

EditorPage::EditorPage(ApplicationViewModel& application) : application(application) {}

EditorPage::~EditorPage() = default;

void EditorPage::OnConstructed() {
    Control::OnConstructed();
    auto codeEditor = Make<CodeEditor>();
    editor = codeEditor;
    // One brush serves all documents: UpdateAccentColor changes its colour in place, and the
    // status bar that uses it follows.
    accentBrush = Make<platform::SolidColorBrush>();
    // The order matters here: the view model refers to the editor, and BindEditor binds to
    // properties of the view model.
    viewModel = Make<EditorPageViewModel>(application, *editor);
    SetDataContext(viewModel);
    BindEditor();
    SetAllowDrop(true);
    // Files dropped on the editor arrive by this event, those dropped on the page itself by
    // OnDrop; both end in Open.
    subscriptions.push_back(codeEditor->FilesDropped().Subscribe([this](auto&, const auto& files) { Open(files); }));
    // The keys are bound to the content of the current window, so this waits until the page is
    // loaded.
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { MakeKeyBindings(); }));
    documentWindow = Make<docking::DocumentWindow>();
    documentWindow->SetCanClose(false);  // it shows one document after the other
    documentWindow->SetContent(editor);
    documentWindow->SetBinding(docking::DockingWindow::TitleProperty(),
                               Make<platform::Binding>(platform::Binding::Settings{
                                   .path = platform::PropertyPath(u"DocumentName"), .source = viewModel}));
    // A document may be shown before the editor is there to take the keys.
    subscriptions.push_back(editor->Loaded().Subscribe([this](auto&, auto) { viewModel->FocusEditor(); }));
    // A zoom level of 1.25 is told as 125%.
    subscriptions.push_back(codeEditor->ZoomLevelChanged().Subscribe([this](auto&, auto) {
        application.Status().ReportStatus(
            base::FormatComposite(u"Zoom level: {0}%", {base::Value(editor->ZoomLevel() * 100)}, base::Culture::Current()));
    }));
    subscriptions.push_back(
        application.EditorOptions()->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
            if (change.property == EditorOptions::ThemeProperty()) UpdateTheme();
            if (change.property == EditorOptions::IsStatusBarVisibleProperty()) UpdateStatusBar();
        }));
    subscriptions.push_back(application.GeneralOptions()->Changed().Subscribe([this](auto&, auto&) {
        bool isWanted = application.GeneralOptions()->IsSideBarDocked();
        // When the user no longer wants the bars docked, their return is off too, and
        // MakeRoomForText must not bring them back.
        hasSideBarGivenWay = hasSideBarGivenWay && isWanted;
        // Bars that only gave way to the text still count as docked. Wanted, hidden and given way
        // compares true with true, and nothing happens; not wanted but docked compares false with
        // true, and the bars are toggled away.
        if (dockSite && isWanted != (AreSideBarsDocked() || hasSideBarGivenWay)) ToggleSideBars();
    }));
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, auto&) { MakeRoomForText(); }));
    subscriptions.push_back(viewModel->PropertyChanged().Subscribe([this](auto&, auto& arguments) {
        // An empty name stands for all properties at once, as is usual for such events, so the
        // accent colour and the document host are both brought up to date.
        if (arguments.propertyName.empty() || arguments.propertyName == u"AccentColor") UpdateAccentColor();
        if (arguments.propertyName.empty()) UpdateDocumentHost();
    }));
    subscriptions.push_back(viewModel->PaletteRequested().Subscribe([this](auto&, AutoCompleteMode mode) {
        if (flyoutAnchor) FlyoutCommandsView::Show(*flyoutAnchor, *viewModel, mode);
    }));
    subscriptions.push_back(viewModel->NewDocumentRequested().Subscribe([this](auto&, auto) {
        if (flyoutAnchor) FlyoutNewDocumentView::Show(*flyoutAnchor, *viewModel->SideBarExplorer());
    }));
    subscriptions.push_back(
        viewModel->SideBarRequested().Subscribe([this](auto&, SideBarRequest request) { GoToSideBar(request); }));
    subscriptions.push_back(viewModel->ToggleSideBarRequested().Subscribe([this](auto&, auto) { ToggleSideBars(); }));
    // The subscriptions tell only of later changes, so the first values are fetched by hand.
    UpdateTheme();
    UpdateAccentColor();
}

void EditorPage::BindEditor() {
    editor->SetHorizontalScrollBarVisibility(platform::ScrollBarVisibility::Auto);
    editor->SetBorderThickness({});
    // Browsers and mail programs read colours from HTML only.
    editor->SetCanCutCopyDragWithHtml(true);
    // What somebody reads stays in view.
    editor->SetScrollToCaretOnSelectAll(false);
    editor->SetSearchOptions(application.SearchOptions());
    struct Setting {
        const platform::DependencyProperty& property;
        std::u16string_view option;
    };
    // Each row ties an editor property to an option. The names agree except for search
    // highlighting, where "IsSearchResultHighlightingEnabled" takes its value from
    // "IsSearchMatchHighlightingEnabled". Options are found by their text, so renaming one needs a
    // change here that the compiler won't ask for.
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
        {Corvanta::IsSoftKeyboardEnabledProperty(), u"IsSoftKeyboardEnabled"},
        {Corvanta::IsWhitespaceVisibleProperty(), u"IsWhitespaceVisible"},
        {Corvanta::WordWrapModeProperty(), u"WordWrapMode"},
        {ColorPreviewAdornmentManager::IsColorPreviewEnabledProperty(), u"IsColorPreviewEnabled"},
    };
    for (const auto& setting : settings) {
        editor->SetBinding(setting.property,
                           Make<platform::Binding>(platform::Binding::Settings{
                               .path = platform::PropertyPath(setting.option), .source = application.EditorOptions()}));
    }
    editor->SetBinding(platform::AutomationProperties::NameProperty(),
                       Make<platform::Binding>(platform::Binding::Settings{.path = platform::PropertyPath(u"DocumentName"),
                                                                           .source = viewModel}));
    editor->SetBinding(Corvanta::IsOutliningMarginVisibleProperty(),
                       Make<platform::Binding>(platform::Binding::Settings{
                           .path = platform::PropertyPath(u"IsOutliningMarginVisible"), .source = viewModel}));
}

void EditorPage::MakeKeyBindings() {
    constexpr auto Control = VirtualKeyModifiers::Control;
    constexpr auto Shift = VirtualKeyModifiers::Shift;
    constexpr auto Alt = VirtualKeyModifiers::Menu;
    auto& page = *viewModel;
    const auto& commands = application.Commands();
    // Who has searched for nothing yet is asked what to find.
    auto findAgain = [&](const EditorPageViewModel::Command& find) {
        // Whether the search can go on is asked at each key press and not here, so F3 changes its
        // meaning as soon as there is something to find. The command is captured by value because
        // the lambda outlives this call.
        return Make<ui::DelegateCommand>(
            [&page, find](auto&) { (find->CanExecute() ? find : page.ActivateSearchSideBarWithFindCommand)->Execute(); });
    };
    // Looks for the button at the key press, as the template may bring it later or leave it out;
    // without it the keys do nothing.
    auto pressEditingButton = Make<ui::DelegateCommand>([this](auto&) {
        if (editingButton) editingButton->ClickCommand()->Execute();
    });
    // From wherever the keys are, back to the text.
    auto goToText = Make<ui::DelegateCommand>([&page](auto&) { page.FocusEditor(); },
                                              [this](auto&) { return !editor->ActiveView()->HasFocus(); });
    // Where nothing has the focus, keys go to the content of the window and no further.
    const auto& content = platform::Window::Current()->Content();
    // A page that is loaded again replaces its former bindings here instead of adding a second
    // set. Escape has a command that can execute only while the text is without the focus.
    keyBindings.emplace(*content,
                        std::vector<KeyBindingWatcher::KeyBinding>{
                            {page.ToggleSideBarCommand, VirtualKey::B, Control},
                            {page.DuplicateCommand, VirtualKey::D, Control},
                            {page.ActivateExplorerSideBarCommand, VirtualKey::E, Control | Shift},
                            {page.ActivateSearchSideBarWithFindCommand, VirtualKey::F, Control},
                            {page.OpenGoToLineFlyoutCommand, VirtualKey::G, Control},
                            {pressEditingButton, VirtualKey::G, Control | Shift},
                            {page.ActivateSearchSideBarWithReplaceCommand, VirtualKey::H, Control},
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
                            {application.Navigation().DocumentViewerPage, VirtualKey::F1, VirtualKeyModifiers::None},
                            {findAgain(page.FindNextCommand), VirtualKey::F3, VirtualKeyModifiers::None},
                            {page.FindNextSelectedCommand, VirtualKey::F3, Control},
                            {findAgain(page.FindPreviousCommand), VirtualKey::F3, Shift},
                            {goToText, VirtualKey::Escape, VirtualKeyModifiers::None},
                        });
}

void EditorPage::OnApplyTemplate() {
    Control::OnApplyTemplate();
    if (auto bar = GetTemplateChild<platform::Border>(u"PART_StatusBar")) bar->SetBackground(accentBrush);
    statusBar = GetTemplateChild<platform::FrameworkElement>(u"PART_StatusBar");
    // A new template brings a new status bar with a visibility of its own, so the option is
    // applied again.
    UpdateStatusBar();
    if (auto button = GetTemplateChild<platform::Button>(u"PART_SaveButton")) button->SetFlyout(MakeSaveMenu());
    if (auto titleBar = GetTemplateChild<platform::FrameworkElement>(u"PART_TitleBar")) {
        // The assignment ends the subscription to a former template's title bar.
        titleBarTapped = titleBar->RightTapped().Subscribe([this](auto&, auto& arguments) { OpenDocumentMenu(arguments); });
    }
    flyoutAnchor = GetTemplateChild<platform::FrameworkElement>(u"PART_FlyoutAnchor");
    editingButton = GetTemplateChild<SideBarButton>(u"PART_EditingButton");
    if (editingButton) editingButton->SetFlyout(Make<FlyoutEditingView>(*viewModel));
    documentHost = GetTemplateChild<platform::FrameworkElement>(u"PART_DocumentHost");
    // The part is kept as a plain element for its visibility; only a StandardMdiHost can take in
    // the document window.
    if (auto host = base::As<docking::StandardMdiHost>(documentHost)) host->Windows().Add(documentWindow);
    // The document may have come before the template, when there was no host to show or hide.
    UpdateDocumentHost();
    dockSite = GetTemplateChild<MvvmDockSite>(u"PART_DockSite");
    // Runs for a template without a dock site as well, to drop the events of the former one.
    FollowDockSite();
}

Ref<platform::MenuFlyout> EditorPage::MakeSaveMenu() {
    auto menu = Make<platform::MenuFlyout>();
    menu->SetPlacement(platform::PlacementMode::Bottom);
    // The keys are given as text here and bound in MakeKeyBindings, so a change in one place needs
    // the same change in the other.
    auto add = [&](std::u16string text, std::u16string keys, const DocumentCommands::Command& command) {
        auto item = Make<KeyBindingMenuFlyoutItem>();
        item->SetText(std::move(text));
        item->SetKeyboardShortcut(std::move(keys));
        item->SetCommand(command);
        menu->Items().Add(item);
    };
    add(u"Save", u"Ctrl+S", application.Commands().Save);
    add(u"Save As...", u"Ctrl+Shift+S", application.Commands().SaveAs);
    add(u"Save All", u"Ctrl+Alt+S", application.Commands().SaveAll);
    return menu;
}

void EditorPage::OpenDocumentMenu(platform::TappedRoutedEventArgs& arguments) {
    auto name = GetTemplateChild<platform::FrameworkElement>(u"PART_DocumentName");
    if (!name || !viewModel->HasDocument()) return;
    auto point = arguments.GetPosition(name.get());
    // The point is relative to the name, so its area starts at 0, 0. In a name 120 wide and 20
    // high, (50, 10) opens the menu, while (130, 10) is beside it and leaves the event unhandled.
    if (!platform::Rect(0, 0, name->ActualWidth(), name->ActualHeight()).Contains(point)) return;
    arguments.SetHandled(true);
    MakeDocumentMenu(application.Commands(), viewModel->ShownDocument())->ShowAt(*name, point);
}

// --- Dropped files

void EditorPage::Open(std::vector<std::filesystem::path> files) {
    // An empty list opens nothing. No caller waits for the opening, so the task is let go.
    if (!files.empty()) application.DocumentManager().OpenMultipleAsync(std::move(files)).Forget();
}

void EditorPage::OnDragEnter(platform::DragEventArgs& arguments) {
    Control::OnDragEnter(arguments);
    // Enter, over and drop all go to the same helper, which answers the drop with the list of
    // files.
    fileDrop.OnDragEnter(arguments);
}

void EditorPage::OnDragOver(platform::DragEventArgs& arguments) {
    Control::OnDragOver(arguments);
    fileDrop.OnDragOver(arguments);
}

void EditorPage::OnDrop(platform::DragEventArgs& arguments) {
    Control::OnDrop(arguments);
    Open(fileDrop.OnDrop(arguments));
}

// --- Looks

void EditorPage::UpdateTheme() {
    // Any theme other than Light counts as dark.
    SetRequestedTheme(application.EditorOptions()->Theme() == ThemeName::Light ? platform::ElementTheme::Light
                                                                               : platform::ElementTheme::Dark);
}

void EditorPage::UpdateDocumentHost() {
    auto next = viewModel->HasDocument() ? platform::Visibility::Visible : platform::Visibility::Collapsed;
    // An unchanged visibility ends here and saves the layout pass below.
    if (!documentHost || documentHost->Visibility() == next) return;
    documentHost->SetVisibility(next);
    UpdateLayout();  // so that the editor can take the keys
}

void EditorPage::UpdateAccentColor() {
    // Has to be read before the new colour is set, or the animation would have no start.
    auto former = accentBrush->Color();
    auto next = viewModel->AccentColor();
    accentBrush->SetColor(next);
    // Only what somebody has seen goes over into something else.
    bool wasSeen = std::exchange(hasShownDocument, hasShownDocument || viewModel->HasDocument());
    // The flag counts with its old value. The first document sets it but finds false here, so its
    // colour appears at once; a later change of colour finds true and blends.
    if (!statusBar || former == next || !wasSeen) return;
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
    // Animation and storyboard both stop instead of holding their end. A held value would go on
    // covering the brush's own colour, and the next one set would not be seen.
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

void EditorPage::FollowDockSite() {
    // Former subscriptions go first, so that nothing more is heard from the dock site of an
    // earlier template.
    dockSiteEvents.clear();
    if (!dockSite) return;
    dockSite->SetCommands(&application.Commands());
    auto& usage = *application.UsageData();
    // Without a positive width from earlier use, the dock site keeps its own. It is set before the
    // width is followed below, so it isn't written straight back.
    if (usage.SideBarWidth() > 0) dockSite->SetSideBarWidth(usage.SideBarWidth());
    // Comes before the subscriptions below: OnWindowsStateChanged would otherwise take the states
    // set in here for a decision of the user and store them.
    ShowSideBars();
    dockSiteEvents.push_back(dockSite->SideBarWidthChanged().Subscribe(
        [this](auto&, auto) { application.UsageData()->SetSideBarWidth(static_cast<int>(dockSite->SideBarWidth())); }));
    dockSiteEvents.push_back(
        dockSite->WindowActivated().Subscribe([this](auto&, const docking::DockingWindowEventArgs& arguments) {
            // The event may carry no window, and a window's data context need not be a side bar.
            // In both cases the view model gets null.
            auto sideBar = arguments.window ? arguments.window->DataContext().Object() : nullptr;
            viewModel->UpdateCurrentSideBarKind(dynamic_cast<const SideBarViewModelBase*>(sideBar.get()));
        }));
    dockSiteEvents.push_back(dockSite->WindowAutoHidePopupClosed().Subscribe([this](auto&, auto&) {
        // One popup may close because another opens; then a side bar is still current.
        if (dockSite->AutoHidePopupToolWindow()) return;
        viewModel->SetCurrentSideBarKind(SideBarKind::None);
        // The text gets the keys only if nothing else has them by now, such as something the user
        // went to in closing the popup.
        if (View() && !View()->Focus().FocusedElement()) viewModel->FocusEditor();
    }));
    dockSiteEvents.push_back(dockSite->WindowsStateChanged().Subscribe([this](auto&, auto&) { OnWindowsStateChanged(); }));
    dockSiteEvents.push_back(dockSite->MenuOpening().Subscribe([](auto&, auto& arguments) { OnMenuOpening(arguments); }));
}

void EditorPage::ShowSideBars() {
    auto state = application.GeneralOptions()->IsSideBarDocked() ? DockingWindowState::Docked : DockingWindowState::AutoHide;
    // The states are set before the dock site gets the view models as its items, so its windows
    // can start out docked or hidden as wanted.
    for (const auto& sideBar : *viewModel->SideBarViewModels()) sideBar->SetState(state);
    auto views = Make<SideBarToolItemTemplateSelector>();
    auto viewOf = [this](SideBarKind kind) {
        // The view is made when the template is used and not now. By then viewOf has returned,
        // which is why the kind is captured by value.
        return Make<platform::DataTemplate>([this, kind] { return MakeSideBarView(kind); });
    };
    views->SetExplorerTemplate(viewOf(SideBarKind::Explorer));
    views->SetSearchTemplate(viewOf(SideBarKind::Search));
    views->SetSettingsTemplate(viewOf(SideBarKind::Settings));
    views->SetHelpTemplate(viewOf(SideBarKind::Help));
    // Has to be in place before the items, whose windows get their views through it.
    dockSite->SetToolItemTemplateSelector(views);
    dockSite->SetToolItemsSource(viewModel->SideBarViewModels());
    // Somebody may have asked for one before there was a page.
    bool isWanted = std::ranges::any_of(*viewModel->SideBarViewModels(), [](const auto& each) { return each->IsActive(); });
    // Hidden bars are not opened unasked. Docked ones start with the explorer, unless one of them
    // is already active.
    if (!isWanted && state == DockingWindowState::Docked) viewModel->SideBarExplorer()->SetIsSelected(true);
    // WindowActivated is subscribed only after this method, so the current kind is brought up to
    // date by hand.
    viewModel->UpdateCurrentSideBarKind();
}

Ref<platform::FrameworkElement> EditorPage::MakeSideBarView(SideBarKind kind) {
    switch (kind) {
        case SideBarKind::Explorer:
            return Make<SideBarExplorerView>();
        case SideBarKind::Search:
            return Make<SideBarSearchView>();
        case SideBarKind::Settings:
            return Make<SideBarSettingsView>();
        case SideBarKind::Help:
            return Make<SideBarHelpView>();
        // A kind without a view, such as None, gets null.
        default:
            return nullptr;
    }
}

bool EditorPage::AreSideBarsDocked() const {
    // The explorer stands for all the side bars, which ShowSideBars puts into the same state.
    return viewModel->SideBarExplorer()->State() == DockingWindowState::Docked;
}

void EditorPage::ToggleSideBars() {
    if (!dockSite || dockSite->ToolWindows().Count() == 0) return;
    // The command belongs to the container, so the first window is enough to reach the bars that
    // share it.
    if (auto container = dockSite->ToolWindows()[0]->ParentToolWindowContainer()) {
        container->ToggleAutoHideCommand()->Execute();
    }
}

void EditorPage::MakeRoomForText() {
    if (!dockSite || dockSite->ToolWindows().Count() == 0) return;
    constexpr double NarrowestText = 280;
    // A side bar 300 wide needs a page of 580 plus the tab strip, or the text gets too narrow.
    bool hasRoom = ActualWidth() >= dockSite->SideBarWidth() + MvvmDockSite::TabStripWidth + NarrowestText;
    bool isDocked = AreSideBarsDocked();
    // Two cases go on: docked without room, which hides the bars, and room again for bars that
    // were hidden here, which brings them back. Bars the user has hidden stay so, because the flag
    // is false for them.
    if (hasRoom == isDocked || (hasRoom && !hasSideBarGivenWay)) return;
    // Must be set before the toggle, whose change of state reaches OnWindowsStateChanged. Without
    // it a narrow window would be stored as the user's wish.
    base::Temporarily making(isMakingRoom, true);
    hasSideBarGivenWay = !hasRoom;
    ToggleSideBars();
}

void EditorPage::OnWindowsStateChanged() {
    // The current kind follows each change of state, also those made by MakeRoomForText; what
    // comes after the test below is for the others only.
    viewModel->UpdateCurrentSideBarKind();
    if (isMakingRoom) return;
    hasSideBarGivenWay = false;  // the user has decided
    // A changed option sets off the handler made in OnConstructed. As the flag is already cleared,
    // that handler finds wish and state equal and toggles nothing back.
    application.GeneralOptions()->SetIsSideBarDocked(AreSideBarsDocked());
}

void EditorPage::OnMenuOpening(docking::DockingMenuEventArgs& arguments) {
    auto window = base::As<docking::ToolWindow>(arguments.window);
    // Menus of other windows, such as the document's, stay as they are.
    if (!window || !arguments.menu) return;
    // The items the menu came with give way to the two below.
    arguments.menu->Items().Clear();
    bool isHidden = window->State() == DockingWindowState::AutoHide;
    auto add = [&](std::u16string text, bool isChecked, const Ref<ui::DelegateCommand>& command) {
        auto item = Make<platform::ToggleMenuFlyoutItem>();
        item->SetText(std::move(text));
        item->SetIsChecked(isChecked);
        item->SetCommand(command);
        arguments.menu->Items().Add(item);
    };
    // One of the two items is checked at a time: any state other than AutoHide counts as docked.
    add(u"Dock", !isHidden, window->DockCommand());
    add(u"Auto Hide", isHidden, window->AutoHideCommand());
}

void EditorPage::GoToSideBar(SideBarRequest request) {
    if (!dockSite) return;
    UpdateLayout();  // its view may be new
    for (const auto& window : dockSite->ToolWindows()) {
        auto* sideBar = dynamic_cast<SideBarViewModelBase*>(window->DataContext().Object().get());
        // A window whose data context is no side bar is passed over, and so is a side bar of
        // another kind.
        if (!sideBar || sideBar->Kind() != request.kind) continue;
        // The search view has an entry of its own, its text box; other views choose in FocusFirst.
        // If neither is found in the window, the focus stays where it is.
        if (auto search = ui::VisualTreeHelperExtended::GetDescendant<SideBarSearchView>(*window)) {
            search->FocusFindWhatTextBox();
        } else if (auto view = ui::VisualTreeHelperExtended::GetDescendant<ViewUserControl>(*window)) {
            view->FocusFirst();
        }
    }
}

}  // namespace veltramond::app
