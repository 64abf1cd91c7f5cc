/*
 * Deletes blank lines and runs of blanks. Each action reads the current snapshot, gathers its
 * deletions in one change and applies that at the end, so offsets found on the way stay those of
 * the unchanged text. The actions for blank lines and for blanks between words also remember how
 * far they have come, which keeps neighbouring carets or selections from deleting the same text
 * twice.
 */
#include "veltramond/editor/editing/whitespace_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>
#include <vector>

namespace veltramond::editor {

using text::StringTreeWalker;
using text::TextChangeTypes;
using text::TextRange;

// A line break is no blank here, so a run of blanks never reaches into the next line.
static bool IsBlank(char16_t character) {
    return character != u'\n' && base::IsWhiteSpace(character);
}

// Blank lines

static bool IsBlankLine(EditorView& view, int32_t line) {
    auto reader =
        view.CurrentSnapshot()->GetBufferReader(view.CurrentSnapshot()->Lines().GetLineTextRange(line).startOffset);
    return reader.IsWhitespaceOnlyAfterOnLine();
}

/// The blank lines that a caret on a line means. The last line of the document stays.
static text::Range FindBlankLines(EditorView& view, int32_t line) {
    int32_t lastLine = view.CurrentSnapshot()->Lines().Count() - 1;
    text::Range found{line, line};
    if (IsBlankLine(view, line)) {
        while (found.max + 1 < lastLine && IsBlankLine(view, found.max + 1)) ++found.max;
        return found;
    }
    --found.max;
    while (found.min > 0 && IsBlankLine(view, found.min - 1)) --found.min;
    return found;
}

void DeleteBlankLinesAction::Execute(EditorView& view) {
    auto lines = view.CurrentSnapshot()->Lines();
    auto change = CreateEdit(view, TextChangeTypes::Delete);
    int32_t nextLine = 0;
    for (const auto& range : view.Selection().Ranges()) {
        text::Range selected = GetEditedLines(view, range);
        if (view.Selection().IsLoneCaret()) selected = FindBlankLines(view, selected.min);
        // Two ranges may share a line; starting at nextLine passes over what an earlier one has
        // dealt with.
        for (int32_t line = std::max(nextLine, selected.min); line <= selected.max; ++line) {
            TextRange text = lines[line].TextRangeIncludingLineTerminator();
            // An empty last line has no terminator either, which leaves nothing to delete.
            if (!text.IsZeroLength() && IsBlankLine(view, line)) change->DeleteText(text);
        }
        nextLine = selected.max + 1;
    }
    ApplyEdit(view, *change);
}

// Blanks in lines

/// Calls a function with each run of blanks in a range.
template <class Function>
static void ForEachBlankRun(StringTreeWalker& reader, const TextRange& range, const Function& function) {
    int32_t end = range.LastOffset();
    for (reader.SetOffset(range.FirstOffset()); reader.Offset() < end;) {
        if (!IsBlank(reader.Read())) continue;
        TextRange run(reader.Offset() - 1, reader.Offset());
        while (reader.Offset() < end && IsBlank(reader.Peek())) reader.Read();
        // The reader stands right behind the run when the function is called. TrimRanges counts on
        // that to see what follows the blanks.
        run.endOffset = reader.Offset();
        function(run);
    }
}

// The start and the end of the document count as edges too. They are compared first, which keeps
// both index accesses within the text.
static bool IsAtLineEdge(const text::TextSnapshot& snapshot, const TextRange& run) {
    return run.startOffset == 0 || snapshot[run.startOffset - 1] == u'\n' || run.endOffset == snapshot.Length() ||
           snapshot[run.endOffset] == u'\n';
}

static TextRange GetBlanksAround(EditorView& view, int32_t offset) {
    auto reader = view.CurrentSnapshot()->GetBufferReader(offset);
    TextRange blanks(offset);
    // A hidden blank ends the search on its side, so that text nobody sees is not deleted.
    auto isHidden = [&](int32_t place) { return HasHiddenText(view, {place, place + 1}); };
    while (IsBlank(reader.PeekReverse()) && !isHidden(reader.Offset() - 1)) reader.ReadReverse();
    blanks.startOffset = reader.Offset();
    while (IsBlank(reader.Peek()) && !isHidden(reader.Offset())) reader.Read();
    blanks.endOffset = reader.Offset();
    return blanks;
}

void DeleteHorizontalWhitespaceAction::Execute(EditorView& view) {
    const text::TextSnapshot& snapshot = *view.CurrentSnapshot();
    auto change = CreateEdit(view, TextChangeTypes::Delete);
    int32_t deletedUpTo = 0;
    auto deleteAround = [&](int32_t caret) {
        TextRange blanks = GetBlanksAround(view, caret);
        // Between words the first blank stays: a run from 4 to 7 is deleted from 5 to 7, and a
        // single blank from 4 to 5 leaves nothing to delete.
        if (!IsAtLineEdge(snapshot, blanks)) ++blanks.startOffset;
        // A second caret in the same run finds the same blanks again, and is cut down to nothing
        // here.
        blanks.startOffset = std::max(blanks.startOffset, deletedUpTo);
        if (blanks.Length() <= 0) return;
        change->DeleteText(blanks);
        deletedUpTo = blanks.endOffset;
    };

    auto reader = snapshot.GetBufferReader();
    auto ranges = view.Selection().GetTextRanges();
    // All ranges are searched before anything is deleted, because a single long run decides for
    // all of them. If there is one, runs between words shrink to one blank; if there is none, the
    // single blanks go as well.
    bool hasLongRuns = false;
    for (const TextRange& range : ranges) {
        ForEachBlankRun(reader, range, [&](const TextRange& run) { hasLongRuns |= run.Length() > 1; });
    }
    for (const TextRange& range : ranges) {
        if (range.IsZeroLength()) {
            deleteAround(range.startOffset);
            continue;
        }
        ForEachBlankRun(reader, range, [&](TextRange run) {
            run.startOffset = std::max(run.startOffset, deletedUpTo);
            if (run.Length() <= 0) return;
            deletedUpTo = run.endOffset;
            bool isAtEdge =
                run.startOffset == range.FirstOffset() || run.endOffset == range.LastOffset() || IsAtLineEdge(snapshot, run);
            if (!hasLongRuns || isAtEdge) {
                change->DeleteText(run);
            } else if (run.Length() > 1) {
                change->ReplaceText(run, u" ");
            }
        });
    }
    ApplyEdit(view, *change);
}

// The ends of lines

static void TrimRanges(EditorView& view, const std::vector<TextRange>& ranges) {
    auto change = CreateEdit(view, TextChangeTypes::TrimTrailingWhitespace);
    auto reader = view.CurrentSnapshot()->GetBufferReader();
    for (const TextRange& range : ranges) {
        // A selection may end within a line: blanks in front of other text stay.
        ForEachBlankRun(reader, range, [&](const TextRange& run) {
            if (reader.IsAtEnd() || reader.Peek() == u'\n') change->DeleteText(run);
        });
    }
    ApplyEdit(view, *change);
}

void TrimTrailingWhitespaceAction::Execute(EditorView& view) {
    TrimRanges(view, GetSelectedTextOrLines(view));
}

void TrimAllTrailingWhitespaceAction::Execute(EditorView& view) {
    // One range over everything is enough, as each line's blanks form runs of their own.
    TrimRanges(view, {view.CurrentSnapshot()->TextRange()});
}

}  // namespace veltramond::editor
