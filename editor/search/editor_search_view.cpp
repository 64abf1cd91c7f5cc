/*
 * Keeps a search view in step with the editor it is bound to: a change of the editor renews the
 * subscriptions, which clear or set the no-results flag and refresh the commands.
 */
#include "editor/search/editor_search_view.h"

#include "editor/search/editor_view_searcher.h"
#include "editor/view/corvanta.h"

namespace veltramond::editor {

DEFINE_PROPERTY(EditorSearchView, Corvanta, nullptr, platform::Affects::Nothing, &EditorSearchView::OnCorvantaChanged)

Ref<EditorView> EditorSearchView::TargetView() const {
    return Corvanta() ? Corvanta()->ActiveView() : nullptr;
}

void EditorSearchView::OnCorvantaChanged() {
    // Drops the subscriptions to the former editor first, so that its events no longer change this
    // view.
    editorEvents.clear();
    if (auto corvanta = Corvanta()) {
        editorEvents.push_back(
            corvanta->DocumentIsReadOnlyChanged().Subscribe([this](auto&, auto&) { RaiseCanExecuteChangedForCommands(); }));
        editorEvents.push_back(corvanta->ViewSearch().Subscribe(
            [this](auto&, const auto& arguments) { SetHasNoSearchResults(arguments.resultSet.results.IsEmpty()); }));
        // Nobody has looked into the new one yet.
        editorEvents.push_back(
            corvanta->DocumentChanged().Subscribe([this](auto&, auto&) { SetHasNoSearchResults(false); }));
    }
    // Stands outside the condition, since commands must also be asked again when the editor
    // becomes null.
    RaiseCanExecuteChangedForCommands();
}

}  // namespace veltramond::editor
