#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"

namespace veltramond::languages::xml {

/// The quotes around a caret that came in one change, as with an attribute from the list. Who types them all the same gets
/// those that were typed and no others, and a backspace between them takes both away. They are forgotten when the caret
/// leaves them.
class XmlQuotes final : public base::Object,
                        public editor::IEditorViewTextInputEventSink,
                        public editor::IEditorDocumentTextChangeEventSink,
                        public editor::IEditorViewSelectionChangeEventSink {
    CLASS(XmlQuotes, base::Object)
public:
    /// Behind a "=" that somebody has typed, the first one is typed as well, as a rule.
    static void SetIsFirstExpected(editor::EditorView& view, bool value);

    void NotifyTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(editor::EditorView& view, const editor::EditorViewSelectionEventArgs& arguments) override;

private:
    class Pairs;
    class ReplaceAction;
};

}  // namespace veltramond::languages::xml
