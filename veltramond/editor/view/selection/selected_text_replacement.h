#pragma once

#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/text/model/text_snapshot.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class EditorViewSelection;

/// One change of a document that puts a text in the place of what a view has selected: at each caret and range, or in each
/// row of a block. It goes through the document from top to bottom.
class SelectedTextReplacement {
public:
    /// The text has line feeds alone.
    SelectedTextReplacement(EditorView& view, const text::TextChangeType& type, std::u16string text,
                            const EditorViewTextChangeOptions& options);

    /// Answers false when there is nothing to do or the document refuses the change.
    bool Apply();

private:
    /// What is to become of one row of a block.
    struct Row {
        text::TextRange range;
        /// Where the new text starts, perhaps in virtual space.
        text::TextPosition position;
        double x;
        std::u16string_view text;
    };

    // Carets and ranges
    bool ReplaceRanges();
    std::vector<text::TextPositionRange> FindRanges() const;
    int32_t FindEndOfBlanks(int32_t offset) const;
    /// What a new line begins with that is made at an offset. None for other changes.
    std::u16string GetIndentText(int32_t offset) const;
    void CenterCaret() const;

    // Blocks
    bool ReplaceRows();
    std::vector<Row> FindRows() const;
    /// Whether all rows of the selected block get the same text.
    bool IsForEachRow() const;
    /// Where the new text of a row starts behind what fills its gap: tabs are fewer characters than virtual space has.
    text::TextPosition FindStart(const Row& row, std::u16string_view fill) const;
    bool ApplyToBlock(const text::TextPosition& first, const text::TextPosition& last);

    /// Queues one replacement, and answers where the new text will be.
    text::TextRange Replace(text::TextRange range, std::u16string_view newText);
    /// What leads to a range in virtual space from the text, or from what this change has put there already.
    std::u16string FillUpTo(const text::TextPositionRange& range);
    std::u16string GetBlanks(int column, int width) const;

    EditorView& view;
    EditorViewSelection& selection;
    std::u16string text;
    const EditorViewTextChangeOptions& options;
    Ref<text::TextSnapshot> snapshot;
    Ref<text::TextChange> change;
    bool isBlockSelected;
    // How far the change has come
    int32_t lengthDelta = 0;
    int32_t replacedUpTo = 0;
    text::TextPosition filledUpTo;
};

}  // namespace veltramond::editor
