/*
 * Rewrites the letters of the selection through the Change method of the concrete action. Execute
 * collects all ranges in one text change; an empty range first steps over the next character,
 * which is then what gets changed. ChangeText queues an operation just where the text really
 * differs, and Execute uses that to tell whether there is anything to apply or merely carets to
 * move. Block selections go row by row through ChangeBlock.
 */
#include "veltramond/editor/editing/casing_actions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"

#include <vector>

namespace veltramond::editor {

using text::TextPositionRange;
using text::TextRange;

void ChangeCharacterCasingAction::ChangeText(text::TextChange& change, const TextRange& range) const {
    const text::TextSnapshot& snapshot = *change.Snapshot();
    std::u16string former = snapshot.GetSubstring(range.NormalizedTextRange(), text::LineTerminator::Newline);
    std::u16string changed = former;
    // The character before the range counts too. Capitalizing "llo wo" in "hello world" gives "llo
    // Wo", since the first l follows a letter.
    bool isWordStart = range.FirstOffset() == 0 || !base::IsLetter(snapshot[range.FirstOffset() - 1]);
    for (char16_t& character : changed) {
        bool isLetter = base::IsLetter(character);
        if (isLetter) character = Change(character, isWordStart);
        isWordStart = !isLetter;
    }
    // Former and changed text have the same newline form, so line ends alone make no difference
    // here. Execute depends on nothing being queued for equal text.
    if (changed != former) change.ReplaceText(range, changed);
}

void ChangeCharacterCasingAction::ChangeBlock(EditorView& view) const {
    auto change = CreateEdit(view, text::TextChangeTypes::ChangeCase);
    for (const TextRange& row : view.Selection().GetTextRanges()) ChangeText(*change, row);
    ApplyEdit(view, *change);
}

/// Moves a caret over the character behind it, and answers where that is. Hidden text is crossed as a whole, and stays.
static TextRange StepOverCharacter(EditorView& view, TextPositionRange& caret) {
    const text::TextSnapshot& snapshot = *view.CurrentSnapshot();
    int32_t offset = view.PositionToOffset(caret.endPosition);
    // At the end of the document there is nothing to cross, and the caret stays.
    if (offset == snapshot.Length()) return TextRange(offset);
    int32_t visible = view.CollapsedRegionManager()->GetVisibleOffset(offset, true);
    bool isHidden = visible > offset;
    // With 5 to 20 hidden, a caret at 5 goes to 20, and the empty range returned at 5 makes
    // ChangeText do nothing.
    int32_t next = isHidden ? visible : snapshot.GetCharacterTextRange(offset + 1).endOffset;
    caret = TextPositionRange(view.OffsetToPosition(next));
    return isHidden ? TextRange(offset) : TextRange(offset, next);
}

void ChangeCharacterCasingAction::Execute(EditorView& view) {
    auto& selection = view.Selection();
    if (selection.Mode() == SelectionModes::Block) return ChangeBlock(view);

    auto change = CreateEdit(view, text::TextChangeTypes::ChangeCase);
    // A copy, because StepOverCharacter writes the new caret into it while the selection itself
    // stays unchanged.
    std::vector<TextPositionRange> newRanges(selection.Ranges().begin(), selection.Ranges().end());
    for (auto& range : newRanges) {
        ChangeText(*change, range.IsZeroLength() ? StepOverCharacter(view, range) : GetTextRange(view, range));
    }
    // Digits, or letters that are right already, leave no change to carry the new selection, yet
    // the carets must still go on.
    if (change->Operations().empty()) return selection.SelectRanges(std::move(newRanges));
    // Each letter is replaced by a single char16_t, so positions found in the old text still fit
    // the new one.
    change->SetPostSelectionPositionRanges(
        TextPositionRange::CreateCollection(newRanges, selection.Ranges().PrimaryIndex()));
    change->Apply();
}

char16_t CapitalizeAction::Change(char16_t letter, bool isWordStart) const {
    // Other letters keep their case: "heLLo" becomes "HeLLo".
    return isWordStart ? base::ToUpper(letter) : letter;
}

char16_t MakeLowercaseAction::Change(char16_t letter, bool) const {
    return base::ToLower(letter);
}

char16_t MakeUppercaseAction::Change(char16_t letter, bool) const {
    return base::ToUpper(letter);
}

char16_t ToggleCharacterCasingAction::Change(char16_t letter, bool) const {
    char16_t upper = base::ToUpper(letter);
    // 'a' differs from its uppercase form and becomes 'A'; 'A' equals it and becomes 'a'.
    return letter == upper ? base::ToLower(letter) : upper;
}

}  // namespace veltramond::editor
