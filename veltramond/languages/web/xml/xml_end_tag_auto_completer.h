#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::text {
class CodeDocument;
}

namespace veltramond::languages::xml {

struct XmlContext;

/// The name of the innermost element around a place between tags, if its end tag is missing.
std::u16string FindMissingEndTag(const XmlContext& context, const text::TextSnapshotOffset& snapshotOffset);

/// Closes elements while they are typed: ">" brings the end tag that is missing, and "/" the end of an empty element. Who
/// types what is there already gets no second one.
class XmlEndTagAutoCompleter final : public base::Object, public editor::IEditorDocumentTextChangeEventSink {
    CLASS(XmlEndTagAutoCompleter, base::Object)
public:
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override;

private:
    void AddEndTag(text::CodeDocument& document, const text::TextSnapshotOffset& caret);
    /// Answers whether the slash ends an empty element.
    bool EndTag(text::CodeDocument& document, const text::TextSnapshotOffset& caret);
    void SkipKnownEndTag(editor::Corvanta& corvanta, const text::TextSnapshotOffset& caret);
    /// One that begins its line stands below its start tag.
    static void IndentEndTag(editor::Corvanta& corvanta, const text::TextSnapshotOffset& caret);
    bool SkipKnownCharacter(text::CodeDocument& document, const text::TextSnapshotOffset& caret,
                            const std::u16string& taken);
    void Remember(text::CodeDocument& document, int32_t offset, std::u16string taken);

    /// The text, and the place in it, where the next character may be typed although it is there.
    base::WeakRef<text::TextSnapshot> completed;
    int32_t completedOffset = 0;
    /// What was taken away for characters that were typed, so that it can come back.
    std::u16string skipped;
};

}  // namespace veltramond::languages::xml
