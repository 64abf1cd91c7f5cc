#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"

namespace veltramond::languages::xml {

/// The quotes that an attribute from the list brings along, at each caret. Who types them all the same gets no others, and a
/// backspace between them takes both away.
class XmlQuotes final : public base::Object,
                        public editor::IEditorViewTextInputEventSink,
                        public editor::IEditorDocumentTextChangeEventSink {
    CLASS(XmlQuotes, base::Object)
public:
    /// The carets stand between them. Behind a "=" that somebody has typed, the first one is typed as well, as a rule.
    static void Add(editor::EditorView& view, bool isBehindTypedSign);

    void NotifyTextInput(editor::EditorView& view, editor::TextCompositionEventArgs& arguments) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    class Pairs;
};

}  // namespace veltramond::languages::xml
