/*
 * Typing is a single replacement of the selected text, run inside TypedSigns so that whatever
 * services add meanwhile can be taken back with it. For overwriting, two callbacks widen empty
 * ranges over the character that the new text displaces: one for ordinary carets, one for the
 * lines of a block selection. Switching the mode flips a property of Corvanta, while a typing
 * action goes by the flag it was made with.
 */
#include "veltramond/editor/editing/typing_action.h"

#include "veltramond/base/character_boundaries.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"

#include <algorithm>

namespace veltramond::editor {

/// Whether a text becomes a part of the character in front of it, as an accent does.
static bool JoinsFormerCharacter(const text::TextSnapshot& snapshot, int32_t offset, std::u16string_view typedText) {
    constexpr int32_t LongestCharacter = 64;
    int32_t start = std::max(0, offset - LongestCharacter);
    std::u16string text = snapshot.GetSubstring(start, offset - start, text::LineTerminator::Newline).append(typedText);
    // With "e" at offset 9 and a combining accent typed at 10, the character starts at 9 and not
    // at the seam, so the answer is true.
    return base::CharacterStart(text, offset - start) != offset - start;
}

void TypingAction::Execute(EditorView& view) {
    EditorViewTextChangeOptions options;
    options.canApplyToBlockEdit = true;
    options.canApplyToMultipleSelections = true;
    options.checkReadOnly = true;
    if (isOverwrite) {
        // Behind the end of a line there is nothing to overwrite, and hidden text stays.
        auto lengthAt = [this, &view](int32_t offset) {
            const auto& snapshot = *view.CurrentSnapshot();
            // Such a text changes the character in front of the caret, so the one behind it must
            // not be replaced as well.
            if (JoinsFormerCharacter(snapshot, offset, typedText)) return 0;
            return snapshot.GetCharacterTextRange(offset + 1).endOffset - offset;
        };
        options.zeroLengthEditRangeAdjustFunc = [&view, lengthAt](const text::TextPosition& caret) {
            int32_t offset = view.PositionToOffset(caret);
            if (HasHiddenText(view, {offset, offset + 1})) return text::TextPositionRange(caret);
            return text::TextPositionRange(caret, {caret.line, caret.character + lengthAt(offset)});
        };
        options.blockEditRangeAdjustFunc = [lengthAt](const ITextViewLine& line, const text::Range& range) {
            if (range.Length() > 0) return range;
            bool isBehindLine = range.min >= line.CharacterCount();
            return text::Range{range.min, range.max + (isBehindLine ? 1 : lengthAt(line.CharacterIndexToOffset(range.min)))};
        };
    }
    TypedSigns::Of(view)->Record(view, [&] {
        // Lives until the lambda ends, and so spans the whole replacement.
        auto batch = view.Selection().CreateBatch();
        view.TextChangeActions().ReplaceSelectedText(text::TextChangeTypes::Typing, typedText, options);
    });
}

void ToggleOverwriteModeAction::Execute(EditorView& view) {
    view.Corvanta().ChangeValue(Corvanta::IsOverwriteModeActiveProperty(), !view.Corvanta().IsOverwriteModeActive());
}

}  // namespace veltramond::editor
