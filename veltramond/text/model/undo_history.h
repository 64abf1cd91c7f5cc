#pragma once

#include "veltramond/base/event.h"
#include "veltramond/text/model/line_change_marks.h"
#include "veltramond/text/model/undoable_text_change_stack.h"

#include <cstdint>

namespace veltramond::text {

class TextDocument;
struct TextSnapshotChangedEventArgs;

/// What a document's user did, and can undo. It is a part of its document, which tells it of every change before anybody
/// else hears of it. It also knows which state of the text was saved.
class UndoHistory {
public:
    using PlainEvent = base::Event<UndoHistory&, const base::EventArgs&>;

    explicit UndoHistory(TextDocument& document) : document(document) {}
    UndoHistory(const UndoHistory&) = delete;

    bool CanUndo() const { return undoStack.Count() > 0; }
    bool CanRedo() const { return redoStack.Count() > 0; }
    /// Each goes one step. They answer false when there is none, or when the document refuses the change.
    bool Undo();
    bool Redo();
    UndoableTextChangeStack& UndoStack() { return undoStack; }
    UndoableTextChangeStack& RedoStack() { return redoStack; }

    /// Forgets all steps. The text stays.
    void Clear();
    PlainEvent& Cleared() { return cleared; }

    /// Whether the text lacks what the file held when it was read again: saving would lose what others have written.
    bool HasLeftReading() const { return hasLeftReading; }

    /// What has happened to a range of lines since the document was saved.
    SavePointChangeType GetChangeTypeForLineRange(int32_t startLineIndex, int32_t endLineIndex) const {
        return lineMarks.GetChangeType(startLineIndex, endLineIndex);
    }

private:
    friend class TextDocument;

    /// Takes note of a change that has become the document's text.
    void Record(const TextSnapshotChangedEventArgs& arguments);
    /// Comes when everybody has heard of the change.
    void TellOfStacks();
    void RecordNewChange(const TextSnapshotChangedEventArgs& arguments);
    void RecordUndo();
    void RecordRedo();
    void Add(const TextSnapshotChangedEventArgs& arguments, std::vector<LineMarks> formerLineMarks);
    /// Whether the last step has read the file again, and another such reading may become a part of it.
    bool CanJoinReloading() const;
    /// The file was read again while steps could be redone: the next one first goes back to the text that it belongs to.
    void LeadRedoOverReloading(const TextSnapshotChangedEventArgs& arguments, std::vector<LineMarks> formerLineMarks);

    void ForgetReading();

    /// The text as it is now was saved.
    void MarkAsSavePoint();
    /// What was saved is no text that undo or redo would lead to.
    void ForgetSavePoint();
    bool IsAtSavePoint() const;
    /// Ends the program when the history no longer fits itself or the text.
    void Check() const;
    /// Undoing what was done so far leads away from the text in the file, also when the save point is lost later.
    void MarkEntriesAsSaved();

    TextDocument& document;
    UndoableTextChangeStack undoStack{true};
    UndoableTextChangeStack redoStack{false};
    /// Whether the text that the document started with is the saved one. Otherwise one of the stacks knows the place.
    bool isOriginSaved = true;
    LineChangeMarks lineMarks;
    // Since the document was saved
    bool hasLeftReading = false;
    /// The step that has read the file again, and the one that leads back from there when it is redone.
    base::Ref<UndoableTextChange> lastReading, wayBack;
    PlainEvent cleared;
};

}  // namespace veltramond::text
