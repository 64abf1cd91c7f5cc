/*
 * Keeps a quick info tip open while the text it explains exists and the caret stays with it.
 * Opening copies the session's range to validSnapshotRange; each text change carries that range to
 * the new snapshot, and each selection change is checked against it. Escape closes the tip as
 * well.
 */
#include "veltramond/editor/popups/quick_info_session.h"

#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/input/keyboard.h"

namespace veltramond::editor {

Ref<platform::AutomationPeer> VessimarQuickInfo::OnCreateAutomationPeer() {
    return Make<PartAutomationPeer>(*this, platform::AutomationControlType::Pane, u"vessimar quick info");
}

void QuickInfoSession::OnConstructed() {
    TipSessionBase::OnConstructed();
    auto self = RefTo(this);
    RegisterService<IEditorDocumentTextChangeEventSink>(self);
    RegisterService<IEditorViewKeyInputEventSink>(self);
    RegisterService<IEditorViewSelectionChangeEventSink>(self);
}

void QuickInfoSession::SetContext(Value value) {
    // An equal context raises no change notification.
    if (context == value) return;
    context = std::move(value);
    OnPropertyChanged(u"Context");
}

Ref<platform::ContentControl> QuickInfoSession::CreatePopupContent() {
    return Make<VessimarQuickInfo>();
}

void QuickInfoSession::OnOpened() {
    // Set before the base opens, so that no handler called meanwhile works with the range of an
    // earlier opening.
    validSnapshotRange = SnapshotRange();
    TipSessionBase::OnOpened();
}

void QuickInfoSession::NotifyDocumentTextChanged(Corvanta&, EditorSnapshotChangedEventArgs& arguments) {
    if (!IsOpen() || validSnapshotRange.IsDeleted()) return;
    // A range that was empty from the start must not close the tip. One from 10 to 15 whose five
    // characters are deleted becomes 10 to 10, and closes it; one opened at 10 to 10 stays.
    bool wasEmpty = validSnapshotRange.IsZeroLength();
    validSnapshotRange =
        validSnapshotRange.TranslateTo(arguments.newSnapshot, text::TextRangeTrackingModes::ExpandBothEdges);
    if (validSnapshotRange.IsDeleted() || (validSnapshotRange.IsZeroLength() && !wasEmpty)) Close(true);
}

void QuickInfoSession::NotifyKeyDown(EditorView&, platform::KeyRoutedEventArgs& arguments) {
    bool isPlain = ui::Keyboard::ModifierKeys() == platform::VirtualKeyModifiers::None;
    if (!IsOpen() || !isPlain || arguments.Key() != platform::VirtualKey::Escape) return;
    Close(true);
    arguments.SetHandled(true);
}

void QuickInfoSession::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    if (!IsOpen() || View().get() != &view || validSnapshotRange.IsDeleted()) return;
    // Offsets can only be compared within one snapshot, so the range is translated to the view's
    // current one first. The stored range stays as it is.
    auto range =
        validSnapshotRange.TranslateTo(view.CurrentSnapshot(), text::TextRangeTrackingModes::ExpandBothEdges).TextRange();
    if (!range.IntersectsWith(view.Selection().EndOffset())) Close(true);
}

}  // namespace veltramond::editor
