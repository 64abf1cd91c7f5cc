/*
 * Answers questions about a text change: whether it came from a control's active view, what was
 * typed, and whether that began a word. The typing questions share one filter, which turns down
 * undo, redo and changes with several operations.
 */
#include "veltramond/editor/view/editor_event_args.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::editor {

bool IsMadeIn(const Corvanta& corvanta, const text::TextChange* textChange) {
    return textChange && !textChange->IsUndo() && !textChange->IsRedo() &&
           textChange->Source() == Value(corvanta.ActiveView());
}

/// The one operation of a change that typed something, else null.
static const text::TextChangeOperation* GetTypingOperation(const text::TextChange* textChange) {
    bool isTyping = textChange && !textChange->IsUndo() && !textChange->IsRedo() &&
                    textChange->Type() == text::TextChangeTypes::Typing && textChange->Operations().size() == 1;
    return isTyping && textChange->Operations()[0].HasInsertion() ? &textChange->Operations()[0] : nullptr;
}

std::optional<std::u16string> TypedTextOf(const text::TextChange* textChange) {
    const auto* operation = GetTypingOperation(textChange);
    return operation ? std::optional(operation->InsertedText()) : std::nullopt;
}

bool StartsTypedWord(const Ref<text::TextSnapshot>& newSnapshot, const text::TextChange* textChange) {
    const auto* operation = GetTypingOperation(textChange);
    // A length of exactly one also keeps the index below within the inserted text.
    if (!newSnapshot || !operation || operation->InsertionLength() != 1) return false;
    int32_t offset = operation->StartOffset();
    // An "a" typed at offset 5 between spaces gives the word 5 to 6 and passes. A "b" typed after
    // it gives 5 to 7, which differs from 6 to 7.
    return base::IsLetter((*newSnapshot)[offset]) &&
           newSnapshot->GetWordTextRange(offset) == text::TextRange(offset, offset + 1);
}

text::TextSnapshotRange EditorSnapshotChangedEventArgs::ChangedSnapshotRange() const {
    // Without a change there is nothing to compare, as after a switch of documents.
    if (!textChange) return text::TextSnapshotRange::Deleted;
    return text::TextSnapshotChangedEventArgs{oldSnapshot, newSnapshot, textChange}.ChangedSnapshotRange();
}

}  // namespace veltramond::editor
