/*
 * Opens quick info tips where the pointer rests, and closes them when it moves to something else
 * or leaves. The handlers compare the context below the pointer with that of the open session.
 * They share canTrackPointerInput: a request by key clears it, so that the pointer leaves that tip
 * alone, and it is set again when no quick info session is found.
 */
#include "veltramond/editor/popups/quick_info_provider.h"

#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/ui/input/input_event_args.h"

namespace veltramond::editor {

Value QuickInfoProviderBase::GetContext(const HitTestResult& hitTestResult) {
    // Anywhere but over a character the context is null, which the handlers take as nothing to
    // explain.
    bool isOverText = hitTestResult.Type() == HitTestResultType::ViewTextAreaOverCharacter && hitTestResult.View();
    return isOverText ? GetContext(*hitTestResult.View(), hitTestResult.Offset()) : Value();
}

bool QuickInfoProviderBase::RequestSession(EditorView& view, const Value& context, bool canTrackPointer) {
    canTrackPointerInput = canTrackPointer;
    // A tip asked for by key takes the place of the parameter tip; one that follows the pointer
    // lets it stay.
    if (!canTrackPointer) view.Corvanta().Vessimar().CloseSessions(VessimarSessionTypes::ParameterInfo);
    return RequestSession(view, context);
}

Value QuickInfoProviderBase::FindOpenContext(EditorView& view) {
    auto session = base::As<QuickInfoSession>(view.Corvanta().Vessimar().Sessions().Find(VessimarSessionTypes::QuickInfo));
    // A tip asked for by key can be closed elsewhere, with Escape for instance, and tracking
    // resumes here. That is why the handlers call this before they test the flag.
    if (!session) canTrackPointerInput = true;
    return session ? session->Context() : Value();
}

void QuickInfoProviderBase::CloseSession(EditorView& view, const Value& context) {
    // Tips on contexts of other providers stay open.
    if (!IsOwnContext(context)) return;
    canTrackPointerInput = true;
    view.Corvanta().Vessimar().CloseSessions(VessimarSessionTypes::QuickInfo);
}

static HitTestResult HitTest(EditorView& view, const ui::InputPointerEventArgs& arguments) {
    return {view.Corvanta(), arguments.GetPosition(&view.Corvanta())};
}

void QuickInfoProviderBase::NotifyPointerHovered(EditorView& view, const ui::InputPointerEventArgs& arguments) {
    if (arguments.Handled()) return;
    Value openContext = FindOpenContext(view);
    if (!canTrackPointerInput || arguments.WrappedEventArgs().GetCurrentPoint(nullptr).properties.IsAnyButtonPressed())
        return;
    Value context = GetContext(HitTest(view, arguments));
    if (context.IsNull()) return CloseSession(view, openContext);
    // The same context keeps its tip without a new request. If no tip opens, the event stays
    // unhandled, and another provider can still answer it.
    arguments.SetHandled(context == openContext || RequestSession(view, context));
}

void QuickInfoProviderBase::NotifyPointerMoved(EditorView& view, const ui::InputPointerEventArgs& arguments) {
    Value openContext = FindOpenContext(view);
    // Moving only closes a tip; opening waits for a hover. The hit test is spared unless the open
    // tip is this provider's.
    if (!canTrackPointerInput || !IsOwnContext(openContext)) return;
    if (GetContext(HitTest(view, arguments)) != openContext) CloseSession(view, openContext);
}

void QuickInfoProviderBase::NotifyPointerExited(EditorView& view, const ui::InputPointerEventArgs&) {
    Value openContext = FindOpenContext(view);
    if (canTrackPointerInput) CloseSession(view, openContext);
}

}  // namespace veltramond::editor
