/*
 * Connects a search box with an editor: the editor's active view is searched, and its events keep
 * the commands and the mark for missing results up to date.
 */
#include "veltramond/editor/search/editor_search_view.h"

#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/input/key_events.h"

namespace veltramond::editor {

DEFINE_PROPERTY(EditorSearchView, Corvanta, nullptr, platform::Affects::Nothing, &EditorSearchView::OnCorvantaChanged)

Ref<EditorView> EditorSearchView::TargetView() const {
    return Corvanta() ? Corvanta()->ActiveView() : nullptr;
}

void EditorSearchView::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // The base class goes first and may use Escape itself; only an unhandled key ends the search.
    SearchViewBase::OnKeyDown(arguments);
    bool endsSearch = !arguments.Handled() && arguments.Key() == platform::VirtualKey::Escape && TargetView();
    // Cancel returns false if nothing was running, so Escape then stays free for others.
    if (endsSearch) arguments.SetHandled(TargetView()->Searcher().Cancel());
}

void EditorSearchView::OnCorvantaChanged() {
    // Lets go of the former editor first, or its events would still change this box.
    editorEvents.clear();
    if (auto corvanta = Corvanta()) {
        editorEvents.push_back(
            corvanta->DocumentIsReadOnlyChanged().Subscribe([this](auto&, auto&) { RaiseCanExecuteChangedForCommands(); }));
        editorEvents.push_back(corvanta->ViewSearch().Subscribe([this](auto&, const auto& arguments) {
            ChangeValue(HasNoSearchResultsProperty(), arguments.resultSet.results.IsEmpty());
        }));
        // Nobody has looked into the new one yet.
        editorEvents.push_back(corvanta->DocumentChanged().Subscribe(
            [this](auto&, auto&) { ChangeValue(HasNoSearchResultsProperty(), false); }));
    }
    // Needed without an editor too, since TargetView is then null.
    RaiseCanExecuteChangedForCommands();
}

}  // namespace veltramond::editor
