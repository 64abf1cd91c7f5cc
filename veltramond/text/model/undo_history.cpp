/*
 * Keeps the undo and redo steps, and with them the save point and the line marks. Undo and Redo
 * only hand the top step to the document; steps change stacks in Record, which treats an applied
 * change as undone, redone or new. The save point is in at most one place, the origin, the undo
 * stack or the redo stack, so whatever moves a step must carry it along. A reading of the file
 * becomes a save point too, and is remembered so that undo and redo can tell when they leave it or
 * return to it.
 */
#include "veltramond/text/model/undo_history.h"

#include "veltramond/base/invariant.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_snapshot_event_args.h"

#include <algorithm>

namespace veltramond::text {

/// A file that is written anew all day must not fill the memory with a single step.
static bool MayGrow(const UndoableTextChange& step) {
    constexpr int64_t MaxReplacedLength = 10'000'000;
    int64_t replacedLength = 0;
    for (const auto& operation : step.Operations()) replacedLength += operation.DeletionLength();
    return replacedLength < MaxReplacedLength;
}

bool UndoHistory::Undo() {
    return CanUndo() && document.ApplyUndoableChange(undoStack.GetTextChange(0), true);
}

bool UndoHistory::Redo() {
    return CanRedo() && document.ApplyUndoableChange(redoStack.GetTextChange(0), false);
}

void UndoHistory::Clear() {
    isOriginSaved = false;
    undoStack.Clear(false);
    redoStack.Clear(false);
    TellOfStacks();
    cleared.Raise(*this, {});
}

void UndoHistory::Record(const TextSnapshotChangedEventArgs& arguments) {
    // A handler may have cleared the history while the change was pending.
    if (arguments.textChange->IsUndo() && CanUndo()) {
        RecordUndo();
    } else if (arguments.textChange->IsRedo() && CanRedo()) {
        RecordRedo();
    } else {
        // An undo or redo whose stack is empty by now ends up here as well and is recorded as a
        // new change.
        RecordNewChange(arguments);
    }
    if constexpr (base::ChecksInvariants) Check();
}

void UndoHistory::TellOfStacks() {
    undoStack.stackChanged.Raise(undoStack, {});
    redoStack.stackChanged.Raise(redoStack, {});
}

void UndoHistory::RecordNewChange(const TextSnapshotChangedEventArgs& arguments) {
    const auto& operations = arguments.textChange->Operations();
    // Without such a replacement this is 0 and the history stays. Otherwise it starts anew behind
    // the replacement: with 5 operations and the last replacement at index 2, only the 2 from
    // index 3 on get line marks.
    int32_t first = arguments.textChange->LastProgrammaticTextReplacementIndex() + 1;
    if (first > 0) {
        isOriginSaved = true;
        undoStack.Clear(true);
        redoStack.Clear(false);
        lineMarks.Reset();
    }
    if (first == static_cast<int32_t>(operations.size())) return;
    lineMarks.BeginChange();
    std::vector<LineMarks> formerLineMarks;
    formerLineMarks.reserve(operations.size() - first);
    for (auto operation = operations.begin() + first; operation != operations.end(); ++operation) {
        formerLineMarks.push_back(lineMarks.Mark(*operation));
    }
    Add(arguments, std::move(formerLineMarks));
    if (arguments.textChange->Type() != TextChangeTypes::ReloadFile) return;
    MarkAsSavePoint();
    // Must come after MarkAsSavePoint, which forgets both. wayBack is the redo step that Add has
    // led back over this reading, if it was kept.
    lastReading = CanUndo() ? undoStack.GetTextChange(0) : nullptr;
    wayBack = CanRedo() ? redoStack.GetTextChange(0) : nullptr;
}

void UndoHistory::Add(const TextSnapshotChangedEventArgs& arguments, std::vector<LineMarks> formerLineMarks) {
    const TextChange& textChange = *arguments.textChange;
    // What was saved stays a step of its own, unless the change asks to be merged.
    bool isRedoKept = textChange.Type() == TextChangeTypes::ReloadFile && CanRedo() && MayGrow(*redoStack.GetTextChange(0));
    isRedoKept ? LeadRedoOverReloading(arguments, formerLineMarks) : redoStack.Clear(false);
    bool canMerge = CanUndo() && (textChange.CanMergeIntoPreviousChange() || !undoStack.IsAtSavePoint());
    if (canMerge && undoStack.GetTextChange(0)->Merge(arguments, formerLineMarks)) {
        undoStack.Push(undoStack.Pop());
    } else {
        undoStack.Push(base::Make<UndoableTextChange>(textChange, std::move(formerLineMarks)));
    }
}

// Puts the undoing of the reading in front of the next redo step, so that one redo first restores
// the text from before the reading and then does its own change. If the reading replaced "ab" at 5
// with "xyz", the step now begins by replacing "xyz" at 5 with "ab". Parts, operations and line
// marks must grow together, as Check demands.
void UndoHistory::LeadRedoOverReloading(const TextSnapshotChangedEventArgs& arguments,
                                        std::vector<LineMarks> formerLineMarks) {
    UndoableTextChange& next = *redoStack.GetTextChange(0);
    const auto& read = arguments.textChange->Operations();
    std::vector<TextChangeOperation> wayBack;
    wayBack.reserve(read.size());
    for (auto operation = read.rbegin(); operation != read.rend(); ++operation) {
        wayBack.emplace_back(operation->StartOffset(), operation->StartPosition(), operation->InsertedTextData(),
                             operation->DeletedTextData(), TextChangeOperation::Flags());
    }
    for (auto& marks : formerLineMarks) LineChangeMarks::MarkChangeAsSaved(marks);
    // The operations now run from last to first, and marks and operations are matched by index.
    std::ranges::reverse(formerLineMarks);
    next.parts.insert(next.parts.begin(), {static_cast<int32_t>(wayBack.size()), {}});
    next.operations.insert(next.operations.begin(), wayBack.begin(), wayBack.end());
    next.formerLineMarks.insert(next.formerLineMarks.begin(), formerLineMarks.begin(), formerLineMarks.end());
    // The step now starts from the new text, so its selection has to be moved there.
    if (!next.preSelection) return;
    next.preSelection = arguments.newSnapshot->TranslatePositionRanges(*next.preSelection, *arguments.oldSnapshot,
                                                                       TextRangeTrackingModes::Default);
}

bool UndoHistory::CanJoinReloading() const {
    return CanUndo() && undoStack.GetTextChange(0)->Type() == TextChangeTypes::ReloadFile &&
           MayGrow(*undoStack.GetTextChange(0));
}

void UndoHistory::RecordUndo() {
    bool wasAtSavePoint = undoStack.IsAtSavePoint();
    auto entry = undoStack.Pop();
    redoStack.Push(entry);
    // What was read is left by undoing the reading or by redoing the way back, and the opposite of
    // either returns to it. Other steps don't change the flag.
    if (entry == lastReading || entry == wayBack) hasLeftReading = entry == lastReading;
    // The saved state now lies one redo ahead.
    if (wasAtSavePoint) redoStack.savePointIndex = 0;
    // From last to first, the reverse of how they were applied. The marks of each operation are
    // swapped for what lineMarks hands back, which RecordRedo later gives to Redo.
    for (size_t index = entry->operations.size(); index-- > 0;) {
        auto& marks = entry->formerLineMarks[index];
        marks = lineMarks.Undo(entry->operations[index], marks);
    }
}

void UndoHistory::RecordRedo() {
    bool wasAtSavePoint = redoStack.IsAtSavePoint();
    auto entry = redoStack.Pop();
    for (size_t index = 0; index < entry->operations.size(); ++index) {
        auto& marks = entry->formerLineMarks[index];
        marks = lineMarks.Redo(entry->operations[index], marks);
    }
    undoStack.Push(entry);
    if (entry == lastReading || entry == wayBack) hasLeftReading = entry == wayBack;
    if (wasAtSavePoint) undoStack.savePointIndex = 0;
}

void UndoHistory::ForgetReading() {
    hasLeftReading = false;
    lastReading = wayBack = nullptr;
}

void UndoHistory::MarkAsSavePoint() {
    ForgetReading();
    redoStack.savePointIndex = -1;
    // With nothing to undo and the origin still known, the origin itself is saved and no index
    // marks it. Otherwise the index is 0, the top of the undo stack, even if that stack is empty.
    isOriginSaved = !CanUndo() && undoStack.ContainsOrigin();
    if (isOriginSaved) {
        undoStack.savePointIndex = -1;
        lineMarks.Reset();
    } else {
        undoStack.savePointIndex = 0;
        lineMarks.MarkSaved();
        MarkEntriesAsSaved();
    }
}

void UndoHistory::ForgetSavePoint() {
    ForgetReading();
    isOriginSaved = false;
    undoStack.savePointIndex = -1;
    redoStack.savePointIndex = -1;
    lineMarks.ForgetSaved();
    MarkEntriesAsSaved();
}

// RecordUndo hands the marks kept in the entries back to lineMarks, so a save has to reach them
// too, or undoing would work with marks from before it.
void UndoHistory::MarkEntriesAsSaved() {
    for (const auto& entry : undoStack)
        for (auto& marks : entry->formerLineMarks) LineChangeMarks::MarkChangeAsSaved(marks);
}

void UndoHistory::Check() const {
    INVARIANT(undoStack.savePointIndex <= undoStack.Count() && redoStack.savePointIndex <= redoStack.Count());
    INVARIANT(isOriginSaved + undoStack.ContainsSavePoint() + redoStack.ContainsSavePoint() <= 1);
    auto snapshot = document.CurrentSnapshot();
    auto stands = [&](const StringTree& text, int32_t offset) {
        constexpr int32_t MostToCompare = 1000;
        int32_t end = offset + text.Length();
        if (end > snapshot->Length()) return false;
        // Long texts are checked only for fitting into the snapshot, which spares comparing them
        // after each change.
        return text.Length() > MostToCompare || snapshot->TextData().ToString(offset, end) == text.ToString();
    };
    auto checkParts = [](const UndoableTextChange& step) {
        size_t operationCount = 0;
        for (const TextChangePart& part : step.parts) operationCount += part.operationCount;
        INVARIANT(step.operations.size() == operationCount && step.operations.size() == step.formerLineMarks.size());
    };
    if (CanUndo()) {
        const UndoableTextChange& step = *undoStack.GetTextChange(0);
        const TextChangeOperation& last = step.operations.back();
        checkParts(step);
        // The last operation is the one that undo takes back first, so its inserted text must
        // stand in the document as it is. Redo likewise needs the text that its first operation
        // deletes.
        INVARIANT(stands(last.InsertedTextData(), last.StartOffset()));
    }
    if (CanRedo()) {
        const UndoableTextChange& step = *redoStack.GetTextChange(0);
        const TextChangeOperation& first = step.operations.front();
        checkParts(step);
        INVARIANT(stands(first.DeletedTextData(), first.StartOffset()));
    }
}

bool UndoHistory::IsAtSavePoint() const {
    return undoStack.IsAtSavePoint() || (isOriginSaved && !CanUndo() && undoStack.ContainsOrigin());
}

}  // namespace veltramond::text
