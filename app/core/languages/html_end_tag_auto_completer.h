#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/model/text_snapshot.h"

#include <string_view>

namespace veltramond::app {

/// Closes the elements of a page while they are typed: the ">" of a start tag brings the end tag that is missing, and "</"
/// the rest of the end tag that belongs there. Enter between the two tags makes a line for the content.
class HtmlEndTagAutoCompleter final : public base::Object, public editor::IEditorDocumentTextChangeEventSink {
    CLASS(HtmlEndTagAutoCompleter, base::Object)
public:
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

    /// Whether the element may have an end tag.
    static bool IsElementContentAllowed(std::u16string_view elementName);

private:
    static void AddEndTag(editor::EditorView& view, const text::TextSnapshotOffset& caret);
    static void CompleteEndTag(editor::EditorView& view, const text::TextSnapshotOffset& caret);
    static void OpenElement(editor::EditorView& view, const text::TextSnapshotOffset& caret);
    static void ReadTypedName(editor::EditorView& view, const text::TextSnapshotOffset& caret);
};

}  // namespace veltramond::app
