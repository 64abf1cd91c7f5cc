#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/range.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_change_types.h"
#include "veltramond/text/model/text_position.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class EditorView;

// What actions need that edit the text themselves, and not the selected text alone.

/// An empty change of the text by the user of a view, refused where that is read-only. It is filled from top to bottom, with
/// the offsets of the present text.
Ref<text::TextChange> CreateEdit(EditorView& view, const text::TextChangeType& type);
/// Applies a change, if there is anything in it, and lets the selection follow the text.
bool ApplyEdit(EditorView& view, text::TextChange& change,
               text::TextRangeTrackingModes trackingModes = text::TextRangeTrackingModes::Default);

/// The text between two positions. Below the document there is none.
text::TextRange GetTextRange(EditorView& view, const text::TextPositionRange& positionRange);
/// The line breaks and blanks that bring the text up to a position in virtual space, ahead of what an edit puts there.
/// Positions come from top to bottom; filledUpTo, empty at first, remembers what those before have brought already.
std::u16string FillUpTo(EditorView& view, const text::TextPosition& position, text::TextPosition& filledUpTo);
/// The first and the last document line that show a range of positions. Lines that hidden text joins belong together.
text::Range GetShownLines(EditorView& view, const text::TextPositionRange& positionRange);
/// The same, but without a last line where nothing but the line break before it is selected.
text::Range GetSelectedLines(EditorView& view, const text::TextPositionRange& positionRange);
/// The lines that change with a range. A caret, or a range within a line, means one alone, and hidden lines stay.
text::Range GetEditedLines(EditorView& view, const text::TextPositionRange& positionRange);
/// The selected text, and for a caret without any its whole line. In order, without overlaps.
std::vector<text::TextRange> GetSelectedTextOrLines(EditorView& view);
/// Whether a collapsed region hides text of a range.
bool HasHiddenText(EditorView& view, const text::TextRange& textRange);

}  // namespace veltramond::editor
