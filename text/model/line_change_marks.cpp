/*
 * Keeps a number for the lines of a text that tells in which change they were last touched, and
 * compares it with the number of the last save to tell saved, unsaved and reverted lines apart.
 * Mark, Undo and Redo swap marks through Exchange and return the former ones, which the opposite
 * step takes.
 */
#include "text/model/line_change_marks.h"

#include "text/model/text_change_operation.h"

#include <limits>
#include <utility>

namespace veltramond::text {

LineMarks LineChangeMarks::Exchange(int32_t firstLine, int32_t lineCount, const LineMarks& newMarks) {
    LineMarks formerMarks = marks.Get(firstLine, lineCount);
    marks.Replace(firstLine, lineCount, newMarks);
    return formerMarks;
}

void LineChangeMarks::BeginChange() {
    if (currentChange < std::numeric_limits<int32_t>::max()) ++currentChange;
}

LineMarks LineChangeMarks::Mark(const TextChangeRangedOperation& operation) {
    // Deleting 2 line ends and inserting none turns 3 old lines into a run of 1.
    return Exchange(operation.StartPosition().line, operation.LinesDeleted() + 1,
                    {{operation.LinesInserted() + 1, currentChange}});
}

LineMarks LineChangeMarks::Undo(const TextChangeRangedOperation& operation, LineMarks formerMarks, bool isSavedTextAhead) {
    for (auto& run : formerMarks) {
        // The saved text has the change, so lines that get their first content back differ from
        // the file.
        if (run.value == Untouched && isSavedTextAhead) run.value = BackAtOrigin;
    }
    return Exchange(operation.StartPosition().line, operation.LinesInserted() + 1, formerMarks);
}

LineMarks LineChangeMarks::Redo(const TextChangeRangedOperation& operation, LineMarks formerMarks, bool isSavedTextBehind) {
    for (auto& run : formerMarks) {
        // Differs from savedChange, so GetChangeType reports the lines as unsaved.
        if (run.value != Untouched && isSavedTextBehind) run.value = savedChange + 1;
    }
    return Exchange(operation.StartPosition().line, operation.LinesDeleted() + 1, formerMarks);
}

void LineChangeMarks::MarkSaved() {
    savedChange = currentChange;
    // Later marks must differ from savedChange.
    BeginChange();
    marks.ChangeEach([this](int32_t mark) { return mark == Untouched ? Untouched : savedChange; });
}

void LineChangeMarks::Reset() {
    *this = LineChangeMarks();
}

SavePointChangeType LineChangeMarks::GetChangeType(int32_t startLineIndex, int32_t endLineIndex) const {
    auto result = SavePointChangeType::None;
    for (const auto& run : marks.Get(startLineIndex, endLineIndex - startLineIndex + 1)) {
        if (run.value == Untouched) continue;
        if (run.value == BackAtOrigin) {
            // An unsaved or reverted run decides at once, a saved one only if neither follows.
            if (savedChange != BackAtOrigin) return SavePointChangeType::RevertedChanges;
        } else if (run.value == savedChange) {
            result = SavePointChangeType::SavedChanges;
        } else {
            return SavePointChangeType::UnsavedChanges;
        }
    }
    return result;
}

}  // namespace veltramond::text
