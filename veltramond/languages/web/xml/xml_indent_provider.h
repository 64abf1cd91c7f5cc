#pragma once

#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/editor_event_sinks.h"

namespace veltramond::languages::xml {

/// Indents a new line like the last tag, and one level deeper behind a start tag. Enter between a start tag and its end tag
/// opens a line between them.
class XmlIndentProvider final : public base::Object,
                                public editor::IIndentProvider,
                                public editor::IEditorDocumentTextChangeEventSink {
    CLASS(XmlIndentProvider, base::Object)
public:
    editor::IndentMode Mode() const override { return editor::IndentMode::Smart; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) override;
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;
};

}  // namespace veltramond::languages::xml
