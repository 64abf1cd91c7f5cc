/*
 * Computes where carets would go without moving them. The Find methods that return Positions run a
 * small function over the caret end of each selected range, and so answer in the order of the
 * ranges, which callers rely on to match the two. Virtual lines, below the document, are sorted
 * out before a view line is asked for. The searches for the top and bottom of the view serve the
 * primary caret alone and may find nothing.
 */
#include "veltramond/editor/editing/caret_destinations.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"

#include <algorithm>
#include <ranges>

namespace veltramond::editor {

using text::TextPosition;
using Positions = CaretDestinations::Positions;

// Calls find exactly once per range and in order, so a function may advance an iterator of its
// own, as FindLine does. The endPosition is the side of the range where the caret is, which need
// not be the later one.
template <class Function>
static Positions FromEachCaret(EditorView& view, const Function& find) {
    Positions positions;
    for (const auto& range : view.Selection().Ranges()) positions.push_back(find(range.endPosition));
    return positions;
}

/// At a soft line break, the start of a row is also the end of the one above.
static TextPosition AtRowStart(TextPosition position) {
    position.hasFarAffinity = true;
    return position;
}

// Characters and lines

Positions CaretDestinations::FindCharacter(EditorView& view, int characterDelta, bool forceVirtualSpace) {
    const Corvanta& corvanta = view.Corvanta();
    // The direction picks the setting: -1 may wrap at a line start, 1 at a line end.
    bool wraps =
        characterDelta < 0 ? corvanta.CanMoveCaretToPreviousLineAtLineStart() : corvanta.CanMoveCaretToNextLineAtLineEnd();
    return FromEachCaret(view, [&](const TextPosition& caret) {
        return view.PositionFinder().GetPositionForCharacterDelta(caret, characterDelta, wraps, forceVirtualSpace);
    });
}

Positions CaretDestinations::FindLine(EditorView& view, int lineDelta, bool forceVirtualSpace) {
    // There is one location per range, in the same order; the lambda takes the next one on each
    // call.
    auto locations = view.Selection().GetPreferredCaretHorizontalLocations();
    auto location = locations.begin();
    return FromEachCaret(view, [&](const TextPosition& caret) {
        return view.PositionFinder().GetPositionForLineDelta(caret, lineDelta, *location++, forceVirtualSpace);
    });
}

// Words

Positions CaretDestinations::FindNextWord(EditorView& view) {
    return FromEachCaret(view, [&](const TextPosition& caret) {
        int32_t offset = view.PositionToOffset(caret);
        int32_t word = view.PositionFinder().FindNextWordStart(offset);
        // A word start inside hidden text is moved to the front of that text. With 10 to 30
        // hidden, a caret at 10 and the next word at 14, this gives 10 again and the caret would
        // be stuck; the second look, to the other side, gives 30.
        int32_t visible = view.CollapsedRegionManager()->GetVisibleOffset(word, false);
        // A caret in front of hidden text goes behind it.
        if (visible == offset) visible = view.CollapsedRegionManager()->GetVisibleOffset(word, true);
        return AtRowStart(view.OffsetToPosition(visible));
    });
}

Positions CaretDestinations::FindPreviousWord(EditorView& view) {
    return FromEachCaret(view, [&](const TextPosition& caret) {
        int32_t word = view.PositionFinder().FindPreviousWordStart(view.PositionToOffset(caret));
        // One look is enough in this direction: the front of hidden text already lies before the
        // caret. With 10 to 30 hidden, a caret at 30 and a word at 14, it goes to 10.
        return AtRowStart(view.OffsetToPosition(view.CollapsedRegionManager()->GetVisibleOffset(word, false)));
    });
}

// The ends of lines

TextPosition CaretDestinations::GetTextStart(EditorView& view, const TextPosition& position) {
    // Must come before GetViewLine, as there is no row of text to look at here.
    if (view.IsVirtualLine(position)) return {position.line, 0};
    auto line = view.GetViewLine(position);
    return AtRowStart(line->CharacterIndexToPosition(line->FirstNonWhitespaceCharacterIndex()));
}

Positions CaretDestinations::FindLineStart(EditorView& view) {
    return FromEachCaret(view, [&](const TextPosition& caret) {
        TextPosition textStart = GetTextStart(view, caret);
        // This makes repeated calls alternate. In an unwrapped line with four blanks in front, a
        // caret at 9 goes to 4, then to 0, then to 4 again. A virtual line is excluded because
        // GetTextStart answers column 0 there, which a caret may equal, and the next step needs a
        // real row.
        bool isThere = caret == textStart && !view.IsVirtualLine(caret);
        return isThere ? AtRowStart(view.GetViewLine(caret)->StartPosition()) : textStart;
    });
}

Positions CaretDestinations::FindLineStartAfterIndentation(EditorView& view) {
    return FromEachCaret(view, [&](const TextPosition& caret) { return GetTextStart(view, caret); });
}

Positions CaretDestinations::FindLineEnd(EditorView& view) {
    return FromEachCaret(view, [&](const TextPosition& caret) {
        // Not passed through AtRowStart: at a soft break, that would show the caret at the start
        // of the row below.
        return view.IsVirtualLine(caret) ? TextPosition{caret.line, 0} : view.GetViewLine(caret)->EndPosition();
    });
}

// What is in view

static bool IsFullyVisible(const Ref<TextViewLine>& line) {
    return line->Visibility() == TextViewLineVisibility::FullyVisible;
}

Ref<ITextViewLine> FindFirstFullyVisibleLine(EditorView& view) {
    auto lines = view.VisibleViewLines();
    auto found = std::ranges::find_if(lines, IsFullyVisible);
    return found != lines.end() ? *found : nullptr;
}

Ref<ITextViewLine> FindLastFullyVisibleLine(EditorView& view) {
    auto lines = view.VisibleViewLines();
    // The reversed view may merely refer to lines, which is why that is a local that outlives the
    // search.
    auto upwards = std::views::reverse(lines);
    auto found = std::ranges::find_if(upwards, IsFullyVisible);
    return found != upwards.end() ? *found : nullptr;
}

static std::optional<TextPosition> FindInLine(EditorView& view, const Ref<ITextViewLine>& line) {
    if (!line) return {};
    auto& selection = view.Selection();
    // The locations are in the order of the ranges, so the primary range's index finds its own.
    double location =
        selection.GetPreferredCaretHorizontalLocations()[static_cast<size_t>(selection.Ranges().PrimaryIndex())];
    return line->LocationToPosition(location, LocationToPositionAlgorithm::BestFit);
}

std::optional<TextPosition> CaretDestinations::FindVisibleTop(EditorView& view) {
    return FindInLine(view, FindFirstFullyVisibleLine(view));
}

std::optional<TextPosition> CaretDestinations::FindVisibleBottom(EditorView& view) {
    return FindInLine(view, FindLastFullyVisibleLine(view));
}

}  // namespace veltramond::editor
