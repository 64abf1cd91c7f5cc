#pragma once

#include "veltramond/text/model/line_runs.h"

#include <cstdint>
#include <vector>

namespace veltramond::text {

struct TextChangeRangedOperation;

/// What has happened to lines since the document was saved.
enum class SavePointChangeType {
    None = 0,
    SavedChanges = 1,
    UnsavedChanges = 2,
    /// Back at the text that the document started with, while another one was saved.
    RevertedChanges = 3,
};

/// The marks of some neighbouring lines.
using LineMarks = std::vector<LineRuns<int32_t>::Run>;

/// Remembers for each line of a document which change touched it last, and follows the lines as text comes and goes.
class LineChangeMarks {
public:
    /// The next operations belong to a new change.
    void BeginChange();
    /// Marks the lines that an operation has touched. Answers the marks that were in their place before.
    LineMarks Mark(const TextChangeRangedOperation& operation);

    // Going back over an operation, and forward again: the lines get the given marks back. Both answer the marks that were
    // in their place.
    LineMarks Undo(const TextChangeRangedOperation& operation, const LineMarks& formerMarks);
    LineMarks Redo(const TextChangeRangedOperation& operation, const LineMarks& formerMarks);

    /// The text was saved.
    void MarkSaved();
    /// Nobody knows any more which lines are those of the saved text.
    void ForgetSaved();
    /// The marks were in place before a change that is part of the saved text: lines that get them back differ from it.
    static void MarkChangeAsSaved(LineMarks& formerMarks);
    /// The text is the one that the document started with, and that is the saved one.
    void Reset();

    SavePointChangeType GetChangeType(int32_t startLineIndex, int32_t endLineIndex) const;

private:
    LineMarks Exchange(int32_t firstLine, int32_t lineCount, const LineMarks& newMarks);

    // A mark is the number of the change that touched the line last, or one of these two.
    static constexpr int32_t Untouched = 0;
    static constexpr int32_t BackAtOrigin = 1;

    LineRuns<int32_t> marks;
    int32_t currentChange = BackAtOrigin + 1;
    /// All lines with this mark are saved.
    int32_t savedChange = BackAtOrigin;
};

}  // namespace veltramond::text
