/*
 * Moves text between the document and the clipboard. All cut and copy actions run through CutCopy,
 * which decides what to take, builds a data store, shows it to listeners and deletes only after
 * the clipboard has accepted it. The kind stored with the text steers a later paste: whole lines
 * go above the caret's line, blocks go down in rows, and other text replaces the selection.
 * Pasting shows its text to listeners before and after, and uses what they have left of it.
 */
#include "veltramond/editor/editing/clipboard_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/text/model/stored_text.h"
#include "veltramond/text/model/string_helper.h"

#include <algorithm>
#include <string>
#include <vector>

namespace veltramond::editor {

using text::TextChangeTypes;

// Cut and copy

namespace {

/// What is to leave the document. No ranges are nothing.
struct Taken {
    // Goes to the clipboard with the text and picks the branch in Paste.
    DataStoreTextKind kind = DataStoreTextKind::Default;
    std::vector<text::TextRange> ranges;
};

Taken TakeSelection(EditorView& view) {
    bool isBlock = view.Selection().Mode() == SelectionModes::Block;
    Taken taken{.kind = isBlock ? DataStoreTextKind::Block : DataStoreTextKind::Default, .ranges = {}};
    for (const text::TextRange& range : view.Selection().GetTextRanges()) {
        // Rows of a block that are too short are empty lines.
        if (!range.IsZeroLength() || isBlock) taken.ranges.push_back(range.NormalizedTextRange());
    }
    return taken;
}

/// The lines of the document from the selection's first row to its last one.
Taken TakeLines(EditorView& view) {
    const auto& selection = view.Selection();
    // Nothing is taken if either end lies below the document; CutCopy then returns before it
    // touches the clipboard.
    if (view.IsVirtualLine(selection.FirstPosition()) || view.IsVirtualLine(selection.LastPosition())) return {};
    auto lines = view.CurrentSnapshot()->Lines();
    // Goes from the row to its document line, so a line that is wrapped into several rows is taken
    // whole, whichever row the selection is in.
    auto first = lines[view.GetViewLine(selection.FirstPosition())->StartPosition().line];
    auto last = lines[view.GetViewLine(selection.LastPosition())->EndPosition().line];
    // PasteLines puts full lines in front of another line and counts on their terminator to keep
    // the two apart. The last line of the document has none, so its text is marked as plain.
    return {.kind = last.IsLastLine() ? DataStoreTextKind::Default : DataStoreTextKind::FullLine,
            .ranges = {{first.StartOffset(), last.EndOffsetIncludingLineTerminator()}}};
}

/// The ranges, one below the other.
text::StringTree TextOf(const text::StringTree& whole, const std::vector<text::TextRange>& ranges) {
    // A single one may be long: it is shared, not copied.
    if (ranges.size() == 1) return whole.Substring(ranges[0].startOffset, ranges[0].endOffset);
    text::StringTreeBuilder builder;
    for (const text::TextRange& range : ranges) {
        // Compares addresses, not values, so equal ranges are still separated. Block rows "ab", an
        // empty one and "cd" give "ab\n\ncd".
        if (&range != &ranges.front()) builder.Append(u"\n");
        builder.Append(whole.ToString(range.startOffset, range.endOffset));
    }
    return builder.Build();
}

void DeleteLines(EditorView& view, const text::TextSnapshotRange& lines) {
    // An empty last line has neither text nor terminator to delete.
    if (lines.IsZeroLength()) return;
    // Made from the snapshot that the offsets belong to, not from the view's current one, which
    // listeners may have replaced since.
    auto change = lines.Snapshot()->CreateTextChange(TextChangeTypes::Cut,
                                                     {.checkReadOnly = true, .source = Value(view.shared_from_this())});
    change->DeleteText(lines.TextRange());
    change->Apply();
}

void DeleteSelection(EditorView& view) {
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.canApplyToMultipleSelections = true;
    options.virtualCharacterFill = false;
    view.TextChangeActions().DeleteSelectedText(TextChangeTypes::Cut, options);
}

std::u16string GetClipboardText() {
    // No data store and no text both count as empty, so appending then works as a plain copy or
    // cut.
    auto dataStore = ClipboardAccessor::GetDataStore();
    return dataStore ? dataStore->GetText().value_or(std::u16string()) : std::u16string();
}

struct CutCopyOptions {
    bool cuts = false;
    /// The text comes behind what is on the clipboard already.
    bool appends = false;
    bool takesWholeLines = false;
};

void CutCopy(EditorView& view, const CutCopyOptions& options) {
    auto& corvanta = view.Corvanta();
    auto& selection = view.Selection();
    // Several carets without selected text do not count as one. Outside a block, TakeSelection
    // finds nothing for them and the clipboard is left as it is.
    bool isLoneCaret = selection.Ranges().Count() == 1 && selection.IsZeroLength();
    bool takesLines = options.takesWholeLines || isLoneCaret;
    // Listeners may edit the text meanwhile.
    auto snapshot = view.CurrentSnapshot();
    Taken taken = takesLines ? TakeLines(view) : TakeSelection(view);
    if (taken.ranges.empty()) return;
    auto text = TextOf(snapshot->TextData(), taken.ranges);

    // Applies just where a caret stands for its line; an explicit cut of whole lines takes blank
    // ones as well. The text includes the terminator, which Trim has to remove before the test.
    bool isBlankLine = takesLines && !options.takesWholeLines && base::Trim(text.ToString()).empty();
    if (isBlankLine && !corvanta.CanCutCopyBlankLineWhenNoSelection()) {
        // The setting keeps blank text off the clipboard, but a cut still removes the line.
        if (options.cuts) DeleteLines(view, {snapshot, taken.ranges.front()});
        return;
    }

    std::u16string former = options.appends ? GetClipboardText() : std::u16string();
    // Must be read and joined before SetDataStore replaces the clipboard. Behind "x", a single
    // range "a" gives "xa", while the ranges "a" and "b" give "x\na\nb". The kind is that of the
    // new part.
    if (!former.empty()) text = text::ToStoredText(taken.ranges.size() > 1 ? former + u"\n" : former) + text;
    auto dataStore = Make<DataStore>();
    dataStore->SetText(text, taken.kind);
    dataStore->ApplyTextExporters(corvanta, snapshot, taken.ranges);
    CutCopyDragEventArgs arguments{options.cuts ? CutCopyDragAction::Cut : CutCopyDragAction::Copy, *dataStore};
    // Comes after the exporters and before the clipboard, so listeners get the finished store
    // while it has not been handed over yet.
    corvanta.OnCutCopyDrag(arguments);
    // If the clipboard refuses the data, the text stays in the document and the selection as it
    // was.
    if (!ClipboardAccessor::SetDataStore(*dataStore)) return;

    if (options.cuts) {
        takesLines ? DeleteLines(view, {snapshot, taken.ranges.front()}) : DeleteSelection(view);
    } else if (corvanta.SelectionCollapsesOnCopy()) {
        selection.Collapse();
    }
}

}  // namespace

void CopyToClipboardAction::Execute(EditorView& view) {
    CutCopy(view, {});
}

void CutToClipboardAction::Execute(EditorView& view) {
    CutCopy(view, {.cuts = true});
}

void CutLineToClipboardAction::Execute(EditorView& view) {
    CutCopy(view, {.cuts = true, .takesWholeLines = true});
}

void CopyAndAppendToClipboardAction::Execute(EditorView& view) {
    CutCopy(view, {.appends = true});
}

void CutAndAppendToClipboardAction::Execute(EditorView& view) {
    CutCopy(view, {.cuts = true, .appends = true});
}

// Paste

namespace {

/// Above the lines of the carets, and once for all carets in one line. A block has one in each row.
void PasteLines(EditorView& view, std::u16string_view text) {
    auto change = CreateEdit(view, TextChangeTypes::Paste);
    std::vector<text::TextRange> carets;
    text::TextPosition filledUpTo;
    // Matches no line, so the first range always inserts.
    int32_t formerLine = -1;
    auto getLineOfRow = [&](const text::TextPosition& position) {
        return view.IsVirtualLine(position) ? position.line : GetShownLines(view, text::TextPositionRange(position)).min;
    };
    for (const auto& range : view.Selection().GetPositionRanges()) {
        text::TextRange selected = GetTextRange(view, range.NormalizedTextPositionRange());
        int32_t line = getLineOfRow(range.FirstPosition());
        if (line != formerLine) {
            auto fill = FillUpTo(view, {line, 0}, filledUpTo);
            change->InsertText(view.PositionToOffset({line, 0}), fill.append(text));
        }
        // Selected text goes as well, although the lines are not put in its place but above it.
        if (!selected.IsZeroLength()) change->DeleteText(selected);
        formerLine = getLineOfRow(range.LastPosition());
        carets.emplace_back(selected.startOffset);
    }
    change->Apply(carets, view.Selection().Ranges().PrimaryIndex(), text::TextRangeTrackingModes::Default);
}

/// One line in the place of each range.
void PasteLineForEachRange(EditorView& view, const std::vector<std::u16string>& lines) {
    auto change = CreateEdit(view, TextChangeTypes::Paste);
    const auto& ranges = view.Selection().Ranges();
    text::TextPosition filledUpTo;
    std::vector<text::TextRange> carets;
    for (const auto& range : ranges) {
        text::TextRange selected = GetTextRange(view, range.NormalizedTextPositionRange());
        auto fill = FillUpTo(view, range.FirstPosition(), filledUpTo);
        // The number of carets collected so far is the index of the line, so the caret must be
        // added after this step: the third range finds two and takes lines[2]. Paste has checked
        // that there are as many lines as ranges.
        change->ReplaceText(selected, fill + lines[carets.size()]);
        carets.emplace_back(selected.endOffset);
    }
    change->Apply(carets, ranges.PrimaryIndex(), text::TextRangeTrackingModes::Default);
}

void PasteBlock(EditorView& view, std::u16string_view text) {
    // A final terminator would count as one more, empty row: "a\nb\n" is pasted as "a\nb". A lone
    // "\n" is kept.
    if (text.size() > 1 && text.ends_with(u'\n')) text.remove_suffix(text.ends_with(u"\r\n") ? 2 : 1);
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.isBlock = true;
    view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::Paste, text, options);
}

void PasteText(EditorView& view, std::u16string_view text) {
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.canApplyToBlockEdit = true;
    options.canApplyToMultipleSelections = true;
    if (view.Corvanta().IsOverwriteModeActive()) {
        // In overwrite mode, an empty range takes in the next character: 4 to 4 becomes 4 to 5.
        // Ranges with a length stay the same.
        options.blockEditRangeAdjustFunc = [](const ITextViewLine&, const text::Range& range) {
            return range.Length() == 0 ? text::Range{range.min, range.max + 1} : range;
        };
    }
    view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::Paste, text, options);
}

void Paste(EditorView& view, std::u16string_view text, DataStoreTextKind kind) {
    // Declared out here because text is only a view, and points into this string after trimming.
    std::u16string trimmed;
    if (Has(view.Corvanta().Document()->WhitespaceTrimModes(), WhitespaceTrimModes::TrailingOnPaste)) {
        trimmed = text;
        text::StringHelper::TrimTrailingWhitespace(trimmed);
        text = trimmed;
    }
    auto batch = view.Selection().CreateBatch();
    const auto& ranges = view.Selection().Ranges();
    // Comes before the choice by kind, so matching counts win over it. Three carets share three
    // lines, one each; with two lines, the kind decides. Full lines are left out, as they go above
    // the carets' lines.
    if (kind != DataStoreTextKind::FullLine && ranges.Count() > 1) {
        auto lines = text::StringHelper::ConvertTextToLines(text);
        if (static_cast<int32_t>(lines.size()) == ranges.Count()) return PasteLineForEachRange(view, lines);
    }
    switch (kind) {
        case DataStoreTextKind::Default:
            return PasteText(view, text);
        case DataStoreTextKind::Block:
            return PasteBlock(view, text);
        case DataStoreTextKind::FullLine:
            // Below the document there is no line to go above.
            if (view.Selection().IsLoneCaret() && view.IsVirtualLine(view.Selection().CaretPosition()))
                return PasteText(view, text);
            return PasteLines(view, text);
    }
}

}  // namespace

void PasteFromClipboardAction::Execute(EditorView& view) {
    auto dataStore = forcedClipboardData ? forcedClipboardData : ClipboardAccessor::GetDataStore();
    auto text = dataStore ? dataStore->GetText() : std::nullopt;
    // A program that does not answer gives an empty text. What is selected does not go for that.
    if (!text || text->empty()) return;
    auto& corvanta = view.Corvanta();
    // Without a line end, find_first_of gives npos and the min keeps the full size; "ab\ncd" is
    // cut to "ab".
    if (!corvanta.IsMultiLine()) text->resize(std::min(text->find_first_of(u"\r\n"), text->size()));
    PasteDragDropEventArgs arguments{PasteDragDropAction::Paste, *dataStore, std::move(text)};
    corvanta.OnPasteDragDrop(arguments);
    // Listeners can cancel by clearing the text, and no completion is announced then. From here
    // on, the text in the arguments is the one that counts, as the local one has been moved from.
    if (!arguments.text) return;
    if (!view.Selection().IsReadOnly()) {
        // In a single line there is no line above, and no block.
        Paste(view, *arguments.text, corvanta.IsMultiLine() ? dataStore->TextKind() : DataStoreTextKind::Default);
    }
    // The same arguments go out again, so listeners see the text as they left it.
    arguments.action = PasteDragDropAction::PasteComplete;
    corvanta.OnPasteDragDrop(arguments);
}

}  // namespace veltramond::editor
