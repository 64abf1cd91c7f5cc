#include "veltramond/editor/editing/auto_corrector.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <iterator>
#include <numeric>
#include <vector>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextSnapshotRange;

/// Whether a document has text that was typed and not corrected yet.
static Value RequiredKey() {
    return u"AutoCorrectRequired";
}

bool AutoCorrectorBase::IsAutoCorrectRequired(text::CodeDocument& document) {
    return document.Properties().ContainsKey(RequiredKey());
}

void AutoCorrectorBase::FlagAutoCorrectRequired(text::CodeDocument& document, bool value) {
    value ? document.Properties().Set(RequiredKey(), true) : void(document.Properties().Remove(RequiredKey()));
}

// After a change

/// Text that takes the place of all there was, such as a file that is read.
static bool IsNewText(const text::TextChange& change) {
    return !change.Operations().empty() && change.Operations().back().IsProgrammaticTextReplacement();
}

static bool IsEditInView(const text::TextChange* change, const Ref<EditorView>& view) {
    return change && !change->IsUndo() && !change->IsRedo() && !IsNewText(*change) &&
           change->Type() != TextChangeTypes::AutoCorrect && change->Source() == Value(view);
}

/// Whether the user is in the middle of words on several lines.
static bool IsTypingAtSeveralCarets(const text::TextChange& change, const EditorViewSelection& selection) {
    bool isTyping = change.Type() == TextChangeTypes::Typing || change.Type() == TextChangeTypes::Delete;
    return isTyping && (selection.Ranges().Count() > 1 || selection.Ranges().IsBlock());
}

/// From the start of the first changed line to the end of the last one.
static TextSnapshotRange GetChangedLines(const EditorSnapshotChangedEventArgs& arguments,
                                         const Ref<text::TextSnapshot>& snapshot) {
    const auto& operations = arguments.textChange->Operations();
    TextSnapshotRange changed =
        operations.size() == 1
            ? TextSnapshotRange(arguments.newSnapshot, operations[0].StartOffset(), operations[0].InsertionEndOffset())
            : arguments.ChangedSnapshotRange();
    if (changed.IsDeleted()) return changed;
    TextSnapshotRange lines(changed.Snapshot(), changed.StartLine().StartOffset(), changed.EndLine().EndOffset());
    return lines.TranslateTo(snapshot, text::TextRangeTrackingModes::Default);
}

void AutoCorrectorBase::NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) {
    // The caret may leave its line with the change. To correct text that comes back would end what can be redone.
    const text::TextChange& change = *arguments.textChange;
    if (change.IsUndo() || change.IsRedo() || IsNewText(change)) FlagAutoCorrectRequired(*corvanta.Document(), false);
}

void AutoCorrectorBase::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto view = corvanta.ActiveView();
    if (!corvanta.IsAutoCorrectEnabled() || !IsEditInView(arguments.textChange.get(), view)) return;
    auto& document = *corvanta.Document();
    auto caretLine = view->CurrentSnapshotLine();
    TextSnapshotRange changed = GetChangedLines(arguments, caretLine.Snapshot());
    bool isOnCaretLine = caretLine.TextRange().Contains(changed.TextRange());
    if (!changed.IsDeleted() && !isOnCaretLine && !IsTypingAtSeveralCarets(*arguments.textChange, view->Selection())) {
        AutoCorrect(changed);
        if (changed.TextRange().Contains(caretLine.TextRange())) return FlagAutoCorrectRequired(document, false);
    }
    FlagAutoCorrectRequired(document, true);
}

// After a move of the caret

/// The lines that typed text goes into, from the first to the last.
static std::vector<int32_t> GetCaretLines(const text::ITextPositionRangeCollection& ranges) {
    if (ranges.IsBlock()) {
        std::vector<int32_t> lines(static_cast<size_t>(ranges.Primary().Lines()));
        std::iota(lines.begin(), lines.end(), ranges.Primary().FirstPosition().line);
        return lines;
    }
    std::vector<int32_t> lines;
    for (int32_t i = 0; i < ranges.Count(); ++i) {
        int32_t line = ranges[i].endPosition.line;
        if (lines.empty() || lines.back() != line) lines.push_back(line);
    }
    return lines;
}

void AutoCorrectorBase::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) {
    auto& document = *view.Corvanta().Document();
    if (!view.Corvanta().IsAutoCorrectEnabled() || !view.IsActive() || !IsAutoCorrectRequired(document)) return;
    auto formerLines = GetCaretLines(*arguments.previousSelectionRanges);
    std::vector<int32_t> leftLines;
    std::ranges::set_difference(formerLines, GetCaretLines(view.Selection().Ranges()), std::back_inserter(leftLines));
    if (leftLines.size() == formerLines.size()) FlagAutoCorrectRequired(document, false);
    for (auto first = leftLines.begin(); first != leftLines.end();) {
        auto isGap = [](int32_t line, int32_t next) { return next != line + 1; };
        auto last = std::adjacent_find(first, leftLines.end(), isGap);
        if (last == leftLines.end()) --last;
        auto lines = document.CurrentSnapshot()->Lines();
        if (*last < lines.Count()) {
            AutoCorrect({document.CurrentSnapshot(), lines[*first].StartOffset(), lines[*last].EndOffset()});
        }
        first = last + 1;
    }
}

// Letter case

void AutoCaseCorrector::AutoCorrect(const TextSnapshotRange& snapshotRange) {
    const auto& snapshot = snapshotRange.Snapshot();
    text::TextSnapshotReader reader(snapshot, snapshotRange.StartOffset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Forward;
    reader.Options().defaultTokenLoadBufferLength = std::max(snapshotRange.Length(), 1);
    Ref<text::TextChange> change;
    while (reader.Offset() < snapshotRange.EndOffset()) {
        if (auto token = reader.Token()) {
            std::u16string text = GetCaseCorrectText(*snapshot, *token);
            if (!text.empty() && text != snapshot->GetSubstring(token->TextRange(), text::LineTerminator::Newline)) {
                if (!change) {
                    change = snapshot->CreateTextChange(TextChangeTypes::AutoCorrect,
                                                        {.canMergeIntoPreviousChange = true,
                                                         .checkReadOnly = true,
                                                         .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly,
                                                         .retainSelection = true});
                }
                change->ReplaceText(token->TextRange(), text);
            }
        }
        if (!reader.GoToNextToken()) break;
    }
    if (change) change->Apply();
}

std::u16string AutoCaseCorrector::GetCaseCorrectText(const text::TextSnapshot&, const text::Token& token) const {
    return token.HasFlag(text::MergableLexerFlags::LooseMatch) ? std::u16string(token.AutoCaseCorrectText())
                                                               : std::u16string();
}

}  // namespace veltramond::editor
