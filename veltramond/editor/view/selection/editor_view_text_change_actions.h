#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/range.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_change_types.h"
#include "veltramond/text/model/text_position.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class EditorView;
class ITextViewLine;

/// How a text takes the place of the selection.
struct EditorViewTextChangeOptions : text::TextChangeOptions {
    /// What is replaced for a caret without selected text, such as the character behind it.
    std::function<text::TextPositionRange(const text::TextPosition&)> zeroLengthEditRangeAdjustFunc;
    /// The same for one row of a block, in character indices.
    std::function<text::Range(const ITextViewLine&, const text::Range&)> blockEditRangeAdjustFunc;
    /// A text of one line goes into every row of a selected block.
    bool canApplyToBlockEdit = false;
    /// The text takes the place of every selected range, and not of the primary one alone.
    bool canApplyToMultipleSelections = false;
    /// The lines of the text are rows of a block.
    bool isBlock = false;
    bool selectInsertedText = false;
    /// The gap between the end of a line and a caret in virtual space is filled with blanks.
    bool virtualCharacterFill = true;
};

/// Changes the selected text of a view. Whatever the user edits ends here, as one change of the document with the selection
/// before and after it. Part of its view, and without any state.
class EditorViewTextChangeActions {
public:
    using Options = EditorViewTextChangeOptions;

    explicit EditorViewTextChangeActions(EditorView& view) : view(view) {}

    /// Answers false when there is nothing to do or the document refuses the change.
    bool ReplaceSelectedText(const text::TextChangeType& type, std::u16string_view text, const Options& options = {});
    bool DeleteSelectedText(const text::TextChangeType& type, const Options& options = {}) {
        return ReplaceSelectedText(type, u"", options);
    }
    /// Puts texts before and behind the selected one, which may stay selected.
    bool InsertSurroundingText(const text::TextChangeType& type, std::u16string_view preText, std::u16string_view postText,
                               bool reselects = false);

    /// As if it was typed.
    void PerformTyping(std::u16string_view typedText);

    /// What a block has of a row: character indices, in virtual space as well.
    struct BlockRow {
        Ref<ITextViewLine> line;
        text::Range columns;
    };
    /// At least so many.
    std::vector<BlockRow> GetBlockRows(const text::TextPositionRange& positionRange, int minimumLines = 0) const;

private:
    EditorView& view;
};

}  // namespace veltramond::editor
