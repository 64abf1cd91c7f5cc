#pragma once

#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/model/text_snapshot.h"

#include <string>
#include <vector>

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
    /// Those that begin their lines stand below their start tags. The places are behind slashes.
    static void IndentEndTags(editor::Corvanta& corvanta, const base::Ref<text::TextSnapshot>& snapshot,
                              std::vector<int32_t> places);
    bool SkipKnownCharacter(text::CodeDocument& document, const text::TextSnapshotOffset& caret,
                            const std::u16string& taken);

    /// A place where the next character may be typed although it is there. The text around it tells it from others, so that
    /// undo and redo lead back to it.
    struct KnownPlace {
        int32_t offset;
        std::u16string surroundings;
        /// What was taken away for characters that were typed, so that it can come back.
        std::u16string taken;
    };
    void Remember(text::CodeDocument& document, int32_t offset, std::u16string taken);
    /// Null for any other place. Those that came later are forgotten.
    const KnownPlace* Find(const text::TextSnapshot& snapshot, int32_t offset);

    /// One for each character of an end tag, the last one at the end.
    std::vector<KnownPlace> knownPlaces;
};

}  // namespace veltramond::languages::xml
