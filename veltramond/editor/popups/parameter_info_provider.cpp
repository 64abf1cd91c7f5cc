/*
 * Opens, updates and closes the parameter tip as the user types and moves the caret. Typed text
 * can open a session or replace it; a move of the caret marks the current parameter anew, or
 * closes the tip when the caret is in another call or in none. Nothing is remembered between
 * events: the call is found afresh with FindCall, and the session is looked up in the manager.
 */
#include "veltramond/editor/popups/parameter_info_provider.h"

#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"

namespace veltramond::editor {

static Ref<ParameterInfoSession> FindSession(EditorView& view) {
    auto session =
        base::As<ParameterInfoSession>(view.Corvanta().Vessimar().Sessions().Find(VessimarSessionTypes::ParameterInfo));
    // An open tip that belongs to another view counts as none.
    return session && session->IsOpen() && session->View().get() == &view ? session : nullptr;
}

static void MarkParameters(ParameterInfoSession& session, const CallAtCaret& call) {
    session.MarkParameters([&](const SignatureItem& signature) { return call.FindParameter(signature); });
}

bool CaretParameterInfoProvider::RequestSession(EditorView& view) {
    auto call = FindCall(view);
    if (!call) return false;
    auto session = Make<ParameterInfoSession>();
    for (auto& signature : call->FindSignatures(view)) session->Items().Add(std::move(signature));
    if (session->Items().Count() == 0) return false;
    // Marked before opening, so that the content built in OnOpened already shows the right
    // parameter.
    MarkParameters(*session, *call);
    view.Scroller().ScrollToCaret();
    session->Open(view, call->TextRange());
    return session->IsOpen();
}

bool CaretParameterInfoProvider::BeginsArgument(EditorView&, char16_t typed) const {
    return typed == u'(' || typed == u',';
}

void CaretParameterInfoProvider::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    // The closing parenthesis may have come with the opening one.
    auto typed = !arguments.handled && arguments.IsTypedIn(corvanta) ? arguments.TypedText() : std::nullopt;
    if (!typed || typed->size() != 1) return;
    auto& view = *corvanta.ActiveView();
    if (!BeginsArgument(view, typed->front())) return;
    // An opening parenthesis behind an open tip requests nothing here. If the caret gets into an
    // inner call by it, NotifySelectionChanged replaces the tip.
    auto session = FindSession(view);
    // With one more argument, another signature may fit better. One that the user has chosen stays.
    if (!session || (*typed == u"," && !session->HasSelectionChanged())) RequestSession(view);
}

void CaretParameterInfoProvider::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    auto session = FindSession(view);
    if (!session) return;
    auto call = FindCall(view);
    // With a tip on a call that starts at 10, a move to its second argument still finds 10, and
    // only the mark changes. An inner call that starts at 14 gets a tip of its own.
    bool isSameCall = call && call->TextRange().startOffset == session->SnapshotRange().StartOffset();
    if (isSameCall) return MarkParameters(*session, *call);
    session->Close(true);
    if (call) RequestSession(view);
}

}  // namespace veltramond::editor
