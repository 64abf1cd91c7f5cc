/*
 * Keeps one number per line and tells the state of a line by comparing it with savedChange. Mark,
 * Undo and Redo replace the marks of the touched lines and answer the former ones, which the
 * caller needs to go the other way.
 */
#include "veltramond/text/model/line_change_marks.h"

#include "veltramond/text/model/text_change_operation.h"

#include <limits>
#include <utility>

namespace veltramond::text {

LineMarks LineChangeMarks::Exchange(int32_t firstLine, int32_t lineCount, const LineMarks& newMarks) {
    LineMarks formerMarks = marks.Get(firstLine, lineCount);
    marks.Replace(firstLine, lineCount, newMarks);
    return formerMarks;
}

void LineChangeMarks::BeginChange() {
    // Stops at the largest number instead of overflowing.
    if (currentChange < std::numeric_limits<int32_t>::max()) ++currentChange;
}

// Deleting two line breaks and inserting none turns three lines into one.
LineMarks LineChangeMarks::Mark(const TextChangeRangedOperation& operation) {
    return Exchange(operation.StartPosition().line, operation.LinesDeleted() + 1,
                    {{operation.LinesInserted() + 1, currentChange}});
}

LineMarks LineChangeMarks::Undo(const TextChangeRangedOperation& operation, const LineMarks& formerMarks) {
    return Exchange(operation.StartPosition().line, operation.LinesInserted() + 1, formerMarks);
}

LineMarks LineChangeMarks::Redo(const TextChangeRangedOperation& operation, const LineMarks& formerMarks) {
    return Exchange(operation.StartPosition().line, operation.LinesDeleted() + 1, formerMarks);
}

void LineChangeMarks::MarkSaved() {
    // Takes a fresh number first, so that none of the marks from before counts as saved by chance.
    ForgetSaved();
    marks.ChangeEach([this](int32_t mark) { return mark == Untouched ? Untouched : savedChange; });
}

void LineChangeMarks::ForgetSaved() {
    BeginChange();
    // Both numbers are equal now, so BeginChange must come before the next Mark, or its lines
    // would count as saved.
    savedChange = currentChange;
}

void LineChangeMarks::MarkChangeAsSaved(LineMarks& formerMarks) {
    for (auto& run : formerMarks) {
        if (run.value == Untouched) run.value = BackAtOrigin;
    }
}

void LineChangeMarks::Reset() {
    marks = {};
    savedChange = BackAtOrigin;
}

SavePointChangeType LineChangeMarks::GetChangeType(int32_t startLineIndex, int32_t endLineIndex) const {
    auto result = SavePointChangeType::None;
    for (const auto& run : marks.Get(startLineIndex, endLineIndex - startLineIndex + 1)) {
        if (run.value == Untouched) continue;
        if (run.value == BackAtOrigin) {
            // After Reset the original text is the saved one, and such lines are unchanged.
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
