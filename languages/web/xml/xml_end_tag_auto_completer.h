#pragma once

#include "editor/view/editor_event_sinks.h"
#include "text/model/text_snapshot.h"

namespace veltramond::languages::xml {

/// Closes elements while they are typed: ">" brings the end tag that is missing, and "/" the end of an empty element.
class XmlEndTagAutoCompleter final : public base::Object, public editor::IEditorDocumentTextChangeEventSink {
    CLASS(XmlEndTagAutoCompleter, base::Object)
public:
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    /// The text in which the last empty element has got its ">". Who types that as well does not want two.
    base::WeakRef<text::TextSnapshot> completed;
};

}  // namespace veltramond::languages::xml
