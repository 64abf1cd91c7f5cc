#include "veltramond/editor/editing/tab_conversion_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

#include <algorithm>
#include <vector>

namespace veltramond::editor {

using text::TextRange;
using text::TextRangeTrackingModes;

// Conversion of one range. With the flag, it ends on each line at the first text.
using Convert = void (*)(text::TextChange& change, const TextRange& range, bool isLeadingOnly);

static void ConvertSpaces(text::TextChange& change, const TextRange& range, bool isLeadingOnly) {
    int32_t tabSize = change.Snapshot()->TabSize();
    auto reader = change.Snapshot()->GetBufferReader(range.FirstOffset());
    int32_t column = text::TextSnapshotOffset(change.Snapshot(), range.FirstOffset()).Column() % tabSize;
    int32_t spaces = 0;
    bool isBehindText = false;
    while (reader.Offset() < range.LastOffset()) {
        char16_t character = reader.Read();
        if (character == u'\n') {
            column = spaces = 0;
            isBehindText = false;
        } else if (character == u'\t') {
            // It reaches over the spaces in front of it.
            if (spaces > 0) change.DeleteText(reader.Offset() - 1 - spaces, spaces);
            column = spaces = 0;
        } else {
            isBehindText |= character != u' ';
            bool canConvert = character == u' ' && !(isLeadingOnly && isBehindText);
            spaces = canConvert ? spaces + 1 : 0;
            if (++column < tabSize) continue;
            if (spaces == tabSize) change.ReplaceText(reader.Offset() - tabSize, tabSize, u"\t");
            column = spaces = 0;
        }
    }
}

static void ConvertTabs(text::TextChange& change, const TextRange& range, bool isLeadingOnly) {
    int32_t tabSize = change.Snapshot()->TabSize();
    auto reader = change.Snapshot()->GetBufferReader(range.FirstOffset());
    int32_t column = text::TextSnapshotOffset(change.Snapshot(), range.FirstOffset()).Column() % tabSize;
    while (reader.Offset() < range.LastOffset()) {
        char16_t character = reader.Read();
        if (character == u'\t') {
            change.ReplaceText(reader.Offset() - 1, 1, std::u16string(static_cast<size_t>(tabSize - column), u' '));
            column = 0;
        } else if (character == u'\n') {
            column = 0;
        } else {
            column = (column + 1) % tabSize;
            if (!isLeadingOnly || base::IsWhiteSpace(character)) continue;
            reader.ReadThrough(u'\n', range.LastOffset());
            column = 0;
        }
    }
}

// Actions

/// The ranges are selected afterwards.
static void ConvertRanges(EditorView& view, const text::TextChangeType& type, Convert convert, bool isLeadingOnly,
                          const std::vector<TextRange>& ranges) {
    auto change = CreateEdit(view, type);
    for (const TextRange& range : ranges) convert(*change, range, isLeadingOnly);
    if (change->Operations().empty()) return;
    int32_t primaryIndex = std::min(view.Selection().Ranges().PrimaryIndex(), static_cast<int32_t>(ranges.size()) - 1);
    change->Apply(ranges, primaryIndex, TextRangeTrackingModes::ExpandBothEdges);
}

static void ConvertSelectedLines(EditorView& view, const text::TextChangeType& type, Convert convert) {
    auto lines = view.CurrentSnapshot()->Lines();
    std::vector<TextRange> ranges;
    int32_t nextLine = 0;
    for (const auto& range : view.Selection().Ranges()) {
        text::Range selected = GetShownLines(view, range);
        if (range.Lines() == 1) selected.max = selected.min;
        if (selected.max < nextLine) continue;
        ranges.emplace_back(lines.GetLineTextRange(std::max(nextLine, selected.min)).startOffset,
                            lines.GetLineTextRange(selected.max).endOffset);
        nextLine = selected.max + 1;
    }
    ConvertRanges(view, type, convert, true, ranges);
}

static void ConvertSelectedText(EditorView& view, const text::TextChangeType& type, Convert convert) {
    auto ranges = view.Selection().GetTextRanges();
    bool hasCaret = std::ranges::any_of(ranges, [](const TextRange& range) { return range.IsZeroLength(); });
    if (!hasCaret) return ConvertRanges(view, type, convert, false, ranges);
    auto change = CreateEdit(view, type);
    for (const TextRange& range : GetSelectedTextOrLines(view)) convert(*change, range, false);
    ApplyEdit(view, *change);
}

void TabifySelectedLinesAction::Execute(EditorView& view) {
    ConvertSelectedLines(view, text::TextChangeTypes::ConvertSpacesToTabs, ConvertSpaces);
}

void UntabifySelectedLinesAction::Execute(EditorView& view) {
    ConvertSelectedLines(view, text::TextChangeTypes::ConvertTabsToSpaces, ConvertTabs);
}

void ConvertSpacesToTabsAction::Execute(EditorView& view) {
    ConvertSelectedText(view, text::TextChangeTypes::ConvertSpacesToTabs, ConvertSpaces);
}

void ConvertTabsToSpacesAction::Execute(EditorView& view) {
    ConvertSelectedText(view, text::TextChangeTypes::ConvertTabsToSpaces, ConvertTabs);
}

}  // namespace veltramond::editor
