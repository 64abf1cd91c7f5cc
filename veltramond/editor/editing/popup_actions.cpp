/*
 * Opens completion, snippet, parameter info and quick info sessions through provider services. The
 * base template does the common work of checking, activating the view and walking through the
 * providers, and each action's Request only says how to ask one of them. A Request that answers
 * true ends the walk.
 */
#include "veltramond/editor/editing/popup_actions.h"

#include "veltramond/editor/popups/code_snippet_provider.h"
#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/service_manager.h"

#include <algorithm>

namespace veltramond::editor {

template <class Provider, bool NeedsWritableDocument>
bool RequestVessimarActionBase<Provider, NeedsWritableDocument>::CanExecute(EditorView& view) const {
    // A read-only document rules out only the actions whose template argument asks for a writable
    // one.
    if (NeedsWritableDocument && view.Corvanta().Document()->IsReadOnly()) return false;
    return !view.Corvanta().ServiceManager().template GetServices<Provider>().empty();
}

template <class Provider, bool NeedsWritableDocument>
void RequestVessimarActionBase<Provider, NeedsWritableDocument>::Execute(EditorView& view) {
    view.Activate();
    // What leads to an edit does so at the caret.
    if (NeedsWritableDocument) view.Scroller().ScrollToCaret();
    // The walk follows the order of this list: if the second of three providers answers true, the
    // third is not asked. An empty list opens nothing.
    auto providers = view.Corvanta().ServiceManager().template GetServices<Provider>();
    (void)std::ranges::any_of(providers, [&](const auto& provider) { return Request(view, *provider); });
}

bool RequestVessimarAutoCompleteAction::Request(EditorView& view, ICompletionProvider& provider) {
    // The flag is the only difference from the completion session action, which passes false.
    return provider.RequestSession(view, true);
}

bool RequestVessimarCompletionSessionAction::Request(EditorView& view, ICompletionProvider& provider) {
    return provider.RequestSession(view, false);
}

bool RequestVessimarInsertSnippetSessionAction::Request(EditorView& view, ICodeSnippetProvider& provider) {
    return provider.RequestSelectionSession(view, CodeSnippetTypes::Expansion);
}

bool RequestVessimarSurroundWithSessionAction::Request(EditorView& view, ICodeSnippetProvider& provider) {
    return provider.RequestSelectionSession(view, CodeSnippetTypes::SurroundsWith);
}

bool RequestVessimarParameterInfoSessionAction::Request(EditorView& view, IParameterInfoProvider& provider) {
    return provider.RequestSession(view);
}

bool RequestVessimarQuickInfoSessionAction::Request(EditorView& view, IQuickInfoProvider& provider) {
    // A target offset of 0 is still a target, as only an unset one falls back to the selection's
    // end.
    Value context = provider.GetContext(view, targetOffset.value_or(view.Selection().EndOffset()));
    // A null context counts as a refusal, so the next provider gets its turn.
    return !context.IsNull() && provider.RequestSession(view, context, false);
}

}  // namespace veltramond::editor
