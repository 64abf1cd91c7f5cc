#pragma once

#include "veltramond/editor/names.h"

#include <functional>
#include <string>
#include <vector>

namespace veltramond::text {
class TextDocument;
class TextSnapshot;
}  // namespace veltramond::text

namespace veltramond::editor {

class EditorView;

/// What the signs that somebody typed have brought along: a closing bracket, an end tag, another indentation, a jump of the
/// caret. A backspace right behind such a sign takes all of that back, unless the text around it has changed or the caret
/// has been elsewhere. Undoing and doing it again is no change. Belongs to its view, and doesn't know it.
class TypedSigns final : public Object {
    CLASS(TypedSigns, Object)
public:
    static Ref<TypedSigns> Of(EditorView& view);

    /// Types something, and notes what services of the language add to it meanwhile.
    void Record(EditorView& view, const std::function<void()>& type);
    /// Such a service may have something of its own to bring back with the text.
    void WhenTakenBack(std::function<void()> restore);
    /// Whether the line of the sign that is being typed, or was typed last, stands where somebody has put it, and not where
    /// Enter did.
    bool IsColumnChosen() const { return isColumnChosen; }
    /// Answers false when the sign before the caret came alone.
    bool TakeBack(EditorView& view);

    /// Forgets the signs when the caret goes elsewhere.
    void NotifySelectionChanged(EditorView& view);

private:
    /// A stretch of text around all that has changed. The carets are told from its start.
    struct Sign {
        WeakRef<text::TextDocument> document;
        int32_t start;
        std::u16string text, formerText;
        int32_t caret, formerCaret;
        std::vector<std::function<void()>> restorers;
    };

    /// Whether everything is as it was when the sign had been typed.
    static bool IsThere(const Sign& sign, EditorView& view);

    std::vector<Sign> signs;
    std::vector<std::function<void()>> restorers;  // of the sign that is being typed
    bool isRecording = false;
    bool isColumnChosen = false;
    WeakRef<text::TextSnapshot> seenText;  // when the caret moved last
};

}  // namespace veltramond::editor
