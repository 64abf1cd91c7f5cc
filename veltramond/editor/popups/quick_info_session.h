#pragma once

#include "veltramond/editor/popups/tip_session.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::editor {

/// A tip that explains the text under the pointer or at the caret. It closes when the caret leaves the text, when the text
/// is deleted, and with the Escape key.
///
///     auto session = Make<QuickInfoSession>();
///     session->SetContent(Value(HtmlContentProvider(markup).GetContent()));
///     session->Open(view, textRange);
class QuickInfoSession : public TipSessionBase,
                         public IEditorDocumentTextChangeEventSink,
                         public IEditorViewKeyInputEventSink,
                         public IEditorViewSelectionChangeEventSink {
    CLASS(QuickInfoSession, TipSessionBase)
public:
    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::QuickInfo; }

    /// What the tip is about, for its provider: as long as it is about the same, it stays.
    const Value& Context() const { return context; }
    void SetContext(Value value);

    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    void OnConstructed() override;
    Ref<platform::ContentControl> CreatePopupContent() override;
    void OnOpened() override;

private:
    Value context;
    /// Where the text is now; deleted for a tip that is not about text.
    text::TextSnapshotRange validSnapshotRange;
};

/// The control in the popup of a quick info session.
class VessimarQuickInfo final : public platform::ContentControl {
    CLASS(VessimarQuickInfo, platform::ContentControl)
protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
};

}  // namespace veltramond::editor
