#pragma once

#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"

#include <cstdint>
#include <optional>

namespace veltramond::text {
class IWordBreakFinder;
class TextSnapshot;
class TextSnapshotOffset;
}  // namespace veltramond::text

namespace veltramond::editor {

class EditorView;
class ITextViewLine;

/// Finds where carets go from a position of a view. A collapsed region is one step, as is a letter with its accents;
/// gaps between characters are none. At the ends of the document the way ends. Part of its view, and without any state.
class TextPositionFinder {
public:
    explicit TextPositionFinder(EditorView& view) : view(view) {}

    /// Unless it wraps, the way ends with the line. Virtual space has no end to the right, and never wraps.
    text::TextPosition GetPositionForCharacterDelta(const text::TextPosition& position, int characterDelta,
                                                    bool wrapsAtLineTerminators, bool forceVirtualSpace = false) const;
    /// Up or down by rows of the screen, at the given horizontal location or that of the position.
    text::TextPosition GetPositionForLineDelta(const text::TextPosition& position, int lineDelta,
                                               std::optional<double> preferredHorizontalLocation = {},
                                               bool forceVirtualSpace = false) const;
    text::TextPosition GetPositionForLineStart(const text::TextPosition& position) const;
    text::TextPosition GetPositionForLineEnd(const text::TextPosition& position) const;

    // Words, as the document's language sees them. From the caret, or from an offset.
    int32_t FindCurrentWordStart() const;
    int32_t FindCurrentWordEnd() const;
    int32_t FindNextWordStart() const;
    int32_t FindPreviousWordStart() const;
    int32_t FindNextWordStart(int32_t offset) const;
    int32_t FindPreviousWordStart(int32_t offset) const;

    /// Whether an offset lies between the two units of one character, where no caret may stand.
    static bool IsWithinCharacter(const text::TextSnapshot& snapshot, int32_t offset);

private:
    using FindWord = int32_t (text::IWordBreakFinder::*)(const text::TextSnapshotOffset&) const;
    int32_t Find(FindWord findWord, int32_t offset) const;

    // One step along a line. They answer false at its ends.
    bool StepLeft(const ITextViewLine& line, int& characterIndex) const;
    bool StepRight(const ITextViewLine& line, int& characterIndex) const;
    /// Whether there is something to cross here, and not only a gap.
    bool IsStep(const ITextViewLine& line, int characterIndex) const;

    EditorView& view;
};

}  // namespace veltramond::editor
