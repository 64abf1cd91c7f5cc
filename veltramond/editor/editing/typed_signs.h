#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/text_version_range.h"

#include <functional>
#include <string>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// What the signs that somebody typed have brought along: a closing bracket, an end tag, another indentation, a jump of the
/// caret. A backspace right behind such a sign takes all of that back, unless the text around it has changed or the caret
/// has been elsewhere. Belongs to its view, and doesn't know it.
class TypedSigns final : public Object {
    CLASS(TypedSigns, Object)
public:
    static Ref<TypedSigns> Of(EditorView& view);

    /// Types something, and notes what services of the language add to it meanwhile.
    void Record(EditorView& view, const std::function<void()>& type);
    /// Such a service may have something of its own to bring back with the text.
    void WhenTakenBack(std::function<void()> restore);
    /// Answers false when the sign before the caret came alone.
    bool TakeBack(EditorView& view);

    /// Forgets the signs that the caret has left.
    void NotifySelectionChanged(EditorView& view);

private:
    /// A stretch of text around all that has changed. Places in it are told from its start.
    struct Sign {
        text::TextVersionRange range;
        std::u16string text, formerText;
        int32_t caret, formerCaret;
        int32_t sameBefore, sameBehind;
        std::vector<std::function<void()>> restorers;
    };

    /// Where the stretch is, if everything there is as it was when the sign had been typed; else Deleted.
    static text::TextRange Find(Sign& sign, EditorView& view);

    std::vector<Sign> signs;
    std::vector<std::function<void()>> restorers;  // of the sign that is being typed
    bool isRecording = false;
};

}  // namespace veltramond::editor
