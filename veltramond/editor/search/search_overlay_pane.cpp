/*
 * Connects a search box with the view behind it: changed options start a search there, and the
 * view's events come back as the sign for missing results and as a note that the scope is out of
 * date. Open has to come before Activate, because the scope is fixed only while the pane is open,
 * and Close takes back what both have set up in the view. The view is held weakly and looked up at
 * each use, so it may be gone by then.
 */
#include "veltramond/editor/search/search_overlay_pane.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/editing/search_actions.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/keyboard.h"

#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

DEFINE_PROPERTY(SearchOverlayPane, ControlKeyDownOpacity, 0.25)

SearchOverlayPane::SearchOverlayPane(EditorView& view)
    : view(std::static_pointer_cast<EditorView>(view.shared_from_this())) {}

void SearchOverlayPane::OnConstructed() {
    SearchViewBase::OnConstructed();
    SetValue(CloseCommandProperty(),
             Ref<platform::ICommand>(Make<ui::DelegateCommand>(RefTo(this), [this](auto&) { Close(); })));
    if (auto options = TargetView()->Corvanta().SearchOptions()) SetSearchOptions(options);
}

const std::u16string& SearchOverlayPane::Key() const {
    // The caller gets a reference, so the string has to outlive the call.
    static const std::u16string key(OverlayPaneKeys::Search);
    return key;
}

void SearchOverlayPane::Open() {
    auto target = TargetView();
    // The target is tested first, so a pane without a view does not count as open. A second call
    // does nothing.
    if (!target || std::exchange(isOpen, true)) return;
    isScopeOutdated = false;
    // The flag gathers: once the user has selected something, a later change made by a search,
    // which brings false, does not clear it.
    viewEvents.push_back(target->SelectionChanged().Subscribe(
        [this](auto&, const auto& arguments) { isScopeOutdated |= arguments.CanResetSearchStartOffset(); }));
    viewEvents.push_back(target->Corvanta().ViewSearch().Subscribe([this](auto&, const auto& arguments) {
        // The event belongs to the control, so searches in its other views arrive here too.
        if (&arguments.view == TargetView().get())
            ChangeValue(HasNoSearchResultsProperty(), arguments.resultSet.results.IsEmpty());
    }));
    viewEvents.push_back(target->Corvanta().DocumentIsReadOnlyChanged().Subscribe(
        [this](auto&, auto&) { RaiseCanExecuteChangedForCommands(); }));
    // This comes before the marking, since Stop removes the highlighting only while it still holds
    // the incremental search's own options.
    target->Corvanta().IncrementalSearch().Stop();
    MarkMatches();
}

void SearchOverlayPane::MarkMatches() {
    auto target = TargetView();
    if (target->Corvanta().IsSearchResultHighlightingEnabled()) target->SetHighlightedResultSearchOptions(SearchOptions());
}

void SearchOverlayPane::OnPropertyChanged(const platform::PropertyChange& change) {
    SearchViewBase::OnPropertyChanged(change);
    // Close recognises the pane's highlighting by its current options object. If a replaced object
    // stayed in the view, its marks would remain after closing.
    if (isOpen && change.property == SearchOptionsProperty() && TargetView()) MarkMatches();
}

void SearchOverlayPane::Activate() {
    // Fixing the scope first also clears the flag, so the focus that follows does not fix it a
    // second time.
    FixScope();
    FocusFindWhatTextBox();
}

void SearchOverlayPane::FixScope() {
    isScopeOutdated = false;
    auto target = TargetView();
    if (target && isOpen) target->Searcher().FixScope();
}

void SearchOverlayPane::Close() {
    // The flag falls before anything else happens, so a Close called from a listener returns at
    // once.
    if (!std::exchange(isOpen, false)) return;
    viewEvents.clear();
    if (auto target = TargetView()) {
        target->Searcher().Cancel();
        target->Searcher().ReleaseScope();
        // Another search may have set its own options meanwhile, and those stay. The closed event
        // below is raised even when the view is gone.
        if (target->HighlightedResultSearchOptions() == SearchOptions()) target->SetHighlightedResultSearchOptions(nullptr);
    }
    closed.Raise(*this, nullptr);
}

// Finding while one types

void SearchOverlayPane::OnFindSearchOptionsChanged() {
    // Only changes made while the focus is in the pane count as typing. Options set from elsewhere
    // start no search.
    if (isOpen && ui::VisualTreeHelperExtended::IsFocusWithin(*this)) FindWhileTyping().Forget();
}

base::Task<> SearchOverlayPane::FindWhileTyping() {
    // The pane may be closed and released while the search is awaited, yet its property is still
    // set afterwards.
    auto keep = RefTo(this);
    auto target = TargetView();
    if (!target) co_return;
    if (SearchOptions()->FindText().empty()) ChangeValue(HasNoSearchResultsProperty(), false);
    try {
        co_await typedSearch.Find(*target, *SearchOptions());
    } catch (const base::Exception&) {
        // An expression that is only half there finds nothing.
        ChangeValue(HasNoSearchResultsProperty(), true);
    }
}

// Input

void SearchOverlayPane::OnGotFocus(platform::RoutedEventArgs& arguments) {
    SearchViewBase::OnGotFocus(arguments);
    // Moving the focus without a new selection by the user keeps the old scope. By then the
    // selection may be just the last match, and fixing it would narrow the search to that.
    if (isScopeOutdated) FixScope();
}

void SearchOverlayPane::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    SearchViewBase::OnPointerPressed(arguments);
    // The text below must not take it.
    arguments.SetHandled(true);
}

void SearchOverlayPane::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    SearchViewBase::OnKeyDown(arguments);
    if (!arguments.Handled()) arguments.SetHandled(ProcessKey(arguments.Key()));
}

bool SearchOverlayPane::ProcessKey(VirtualKey key) {
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isPlain = modifiers == VirtualKeyModifiers::None || modifiers == VirtualKeyModifiers::Shift;
    // With Ctrl or another modifier, Tab is not taken here but looked up among the key bindings
    // like other keys.
    if (isPlain && key == VirtualKey::Tab) {
        return platform::FocusManager::TryMoveFocus(modifiers == VirtualKeyModifiers::Shift
                                                        ? platform::FocusNavigationDirection::Previous
                                                        : platform::FocusNavigationDirection::Next);
    }
    auto target = TargetView();
    if (isPlain && key == VirtualKey::Escape) {
        Close();
        return true;
    }

    // The keys of the editor are for the text behind the pane, except for those that search.
    auto command = target ? target->Corvanta().FindCommandFromKeyBinding(modifiers, key) : nullptr;
    // A bound key counts as handled even when its command does not search: it is not run, and the
    // key goes no further. A key without a binding gives null and stays unhandled.
    if (auto action = base::As<SearchActionBase>(command)) target->ExecuteEditAction(*action);
    return command != nullptr;
}

}  // namespace veltramond::editor
