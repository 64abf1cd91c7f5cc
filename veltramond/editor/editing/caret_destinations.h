#pragma once

#include "veltramond/editor/view/lines/view_line.h"
#include "veltramond/text/model/text_position.h"

#include <optional>
#include <vector>

namespace veltramond::editor {

class EditorView;

/// Where the carets of a view would go, one for each selected range. Caret movements go there, and selections reach there.
class CaretDestinations {
public:
    using Positions = std::vector<text::TextPosition>;

    static Positions FindCharacter(EditorView& view, int characterDelta, bool forceVirtualSpace = false);
    /// Rows of the screen, at the locations where the carets want to be.
    static Positions FindLine(EditorView& view, int lineDelta, bool forceVirtualSpace = false);

    static Positions FindNextWord(EditorView& view);
    static Positions FindPreviousWord(EditorView& view);

    /// The start of a row's text, or that of the row for a caret that is there already.
    static Positions FindLineStart(EditorView& view);
    static Positions FindLineStartAfterIndentation(EditorView& view);
    static Positions FindLineEnd(EditorView& view);

    /// The start of the text in the row of a position.
    static text::TextPosition GetTextStart(EditorView& view, const text::TextPosition& position);
    /// In the first or the last row that is wholly in view, where the primary caret wants to be. None in a tiny view.
    static std::optional<text::TextPosition> FindVisibleTop(EditorView& view);
    static std::optional<text::TextPosition> FindVisibleBottom(EditorView& view);
};

/// The first or the last row that is wholly in view; null for none.
Ref<ITextViewLine> FindFirstFullyVisibleLine(EditorView& view);
Ref<ITextViewLine> FindLastFullyVisibleLine(EditorView& view);

}  // namespace veltramond::editor
