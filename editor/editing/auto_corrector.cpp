/*
 * Corrects typed text once the caret has left it. A change of the text either corrects the changed
 * lines at once or flags the document; a later move of the caret to another line clears the flag
 * and corrects the lines it came from. The flag lives in the properties of the document, so it is
 * shared by all that work on the same document. AutoCaseCorrector does the correcting, token by
 * token.
 */
#include "editor/editing/auto_corrector.h"

#include "editor/view/corvanta.h"
#include "editor/view/selection/editor_view_selection.h"
#include "text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextChangeTypes;
using text::TextSnapshotRange;

/// Whether a document has text that was typed and not corrected yet.
static Value RequiredKey() {
    return u"AutoCorrectRequired";
}

bool AutoCorrectorBase::IsAutoCorrectRequired(text::CodeDocument& document) {
    // The presence of the key is the flag; its value is not looked at. That is why clearing it
    // removes the key instead of storing false.
    return document.Properties().ContainsKey(RequiredKey());
}

void AutoCorrectorBase::FlagAutoCorrectRequired(text::CodeDocument& document, bool value) {
    value ? document.Properties().Set(RequiredKey(), true) : void(document.Properties().Remove(RequiredKey()));
}

// After a change

static bool IsEditInView(const text::TextChange* change, const Ref<EditorView>& view) {
    // Correcting after undo or redo would alter what the user just brought back, and correcting
    // after a correction would go round in circles.
    return change && !change->IsUndo() && !change->IsRedo() && change->Type() != TextChangeTypes::AutoCorrect &&
           change->Source() == Value(view);
}

/// From the start of the first changed line to the end of the last one.
static TextSnapshotRange GetChangedLines(const EditorSnapshotChangedEventArgs& arguments,
                                         const Ref<text::TextSnapshot>& snapshot) {
    const auto& operations = arguments.textChange->Operations();
    TextSnapshotRange changed =
        operations.size() == 1
            ? TextSnapshotRange(arguments.newSnapshot, operations[0].StartOffset(), operations[0].InsertionEndOffset())
            : arguments.ChangedSnapshotRange();
    // A deleted range has no lines to widen to, and the caller tests for it.
    if (changed.IsDeleted()) return changed;
    TextSnapshotRange lines(changed.Snapshot(), changed.StartLine().StartOffset(), changed.EndLine().EndOffset());
    // The caller compares these lines with that of the caret, so both have to be in the same
    // snapshot.
    return lines.TranslateTo(snapshot, text::TextRangeTrackingModes::Default);
}

void AutoCorrectorBase::NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) {
    auto view = corvanta.ActiveView();
    if (!corvanta.IsAutoCorrectEnabled() || !IsEditInView(arguments.textChange.get(), view)) return;
    auto& document = *corvanta.Document();
    const auto& operations = arguments.textChange->Operations();
    // Text that a program put in place of the old is not corrected, and what was typed before is
    // gone.
    if (!operations.empty() && operations.back().IsProgrammaticTextReplacement())
        return FlagAutoCorrectRequired(document, false);

    // Several carets type on several lines, and all of these words are unfinished.
    bool isTyping = arguments.textChange->Type() == TextChangeTypes::Typing && view->Selection().Ranges().Count() > 1;
    auto caretLine = view->CurrentSnapshotLine();
    TextSnapshotRange changed = GetChangedLines(arguments, caretLine.Snapshot());
    bool isOnCaretLine = caretLine.TextRange().Contains(changed.TextRange());
    // A paste of three lines that leaves the caret on the third is corrected at once, and nothing
    // remains to be done. A change within the line of the caret only sets the flag, as the word
    // may be unfinished.
    if (!isTyping && !changed.IsDeleted() && !isOnCaretLine) {
        AutoCorrect(changed);
        if (changed.TextRange().Contains(caretLine.TextRange())) return FlagAutoCorrectRequired(document, false);
    }
    FlagAutoCorrectRequired(document, true);
}

// After a move of the caret

void AutoCorrectorBase::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) {
    auto& corvanta = view.Corvanta();
    if (!corvanta.IsAutoCorrectEnabled() || !view.IsActive()) return;
    const auto& former = *arguments.previousSelectionRanges;
    // On the same line the user may still be at work on the word.
    if (view.Selection().CaretPosition().line == arguments.PreviousCaretPosition().line) return;
    auto& document = *corvanta.Document();
    if (!IsAutoCorrectRequired(document)) return;
    // Cleared before the correction, so that a notification caused by the correction itself finds
    // nothing left to do.
    FlagAutoCorrectRequired(document, false);
    for (int32_t i = 0; i < former.Count(); ++i) {
        // Fetched anew for each caret, since the correction before may have led to a new snapshot.
        auto lines = document.CurrentSnapshot()->Lines();
        int32_t line = former[i].endPosition.line;
        // The line may be gone by now if text was deleted.
        if (line < lines.Count()) AutoCorrect(lines[line].SnapshotRange());
    }
}

// Letter case

void AutoCaseCorrector::AutoCorrect(const TextSnapshotRange& snapshotRange) {
    const auto& snapshot = snapshotRange.Snapshot();
    text::TextSnapshotReader reader(snapshot, snapshotRange.StartOffset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Forward;
    // Meant to load the whole range in one go; an empty range still needs a length of at least 1.
    reader.Options().defaultTokenLoadBufferLength = std::max(snapshotRange.Length(), 1);
    Ref<text::TextChange> change;
    while (reader.Offset() < snapshotRange.EndOffset()) {
        if (auto token = reader.Token()) {
            std::u16string text = GetCaseCorrectText(*snapshot, *token);
            if (!text.empty() && text != snapshot->GetSubstring(token->TextRange(), text::LineTerminator::Newline)) {
                if (!change) {
                    // Made only when the first token needs it, so correct text causes no change at
                    // all. It may merge into the change before it, and keeps the selection where
                    // it is.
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

// An empty answer tells AutoCorrect to leave the token alone, as happens to each token without the
// loose match flag.
std::u16string AutoCaseCorrector::GetCaseCorrectText(const text::TextSnapshot&, const text::Token& token) const {
    return token.HasFlag(text::MergableLexerFlags::LooseMatch) ? std::u16string(token.AutoCaseCorrectText())
                                                               : std::u16string();
}

}  // namespace veltramond::editor
