#include "veltramond/languages/python/modules/python_parameter_info_provider.h"

#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

namespace veltramond::languages::python {
namespace {

std::optional<PythonContext> FindCall(editor::EditorView& view) {
    return CreateContext({view.CurrentSnapshot(), view.Selection().EndOffset()}, PythonContextKind::ContainingInvocation);
}

void MarkParameters(editor::ParameterInfoSession& session, const PythonContext& call) {
    session.MarkParameters([&](const editor::SignatureItem& item) {
        return base::As<ResultContent>(item.ContentProvider())->FindParameter(call);
    });
}

}  // namespace

bool PythonParameterInfoProvider::RequestSession(editor::EditorView& view) {
    auto call = FindCall(view);
    if (!call || call->target.empty()) return false;
    auto set = Resolve(*call, project);
    if (set->Results().empty()) return false;
    editor::TipMarkup markup(view.ReadableStyles(), view.DefaultFont().family);
    auto session = base::Make<editor::ParameterInfoSession>();
    for (const auto& result : set->Results()) {
        auto content = base::Make<ResultContent>(set, result, markup, docstrings);
        session->Items().Add(base::Make<editor::SignatureItem>(std::move(content)));
    }
    MarkParameters(*session, *call);
    view.Scroller().ScrollToCaret();
    session->Open(view, call->initializationRange.TextRange());
    return session->IsOpen();
}

void PythonParameterInfoProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                            editor::EditorSnapshotChangedEventArgs& arguments) {
    bool isTypedHere =
        !arguments.handled && arguments.textChange && arguments.textChange->Source() == base::Value(corvanta.ActiveView());
    if (!isTypedHere) return;
    // The closing parenthesis may have come with it.
    auto typed = arguments.TypedText();
    bool isOpen = corvanta.Vessimar().Sessions().Contains(editor::VessimarSessionTypes::ParameterInfo);
    if (typed == u"," || (typed == u"(" && !isOpen)) RequestSession(*corvanta.ActiveView());
}

void PythonParameterInfoProvider::NotifySelectionChanged(editor::EditorView& view,
                                                         const editor::EditorViewSelectionEventArgs&) {
    auto session = base::As<editor::ParameterInfoSession>(
        view.Corvanta().Vessimar().Sessions().Find(editor::VessimarSessionTypes::ParameterInfo));
    if (!session || !session->IsOpen() || session->View().get() != &view) return;
    auto call = FindCall(view);
    bool isInCall = call && !call->target.empty();
    if (isInCall && call->initializationRange.StartOffset() == session->SnapshotRange().StartOffset())
        return MarkParameters(*session, *call);
    session->Close(true);
    if (isInCall) RequestSession(view);
}

}  // namespace veltramond::languages::python
