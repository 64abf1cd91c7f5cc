/*
 * Describes a row that has a line number and endless columns but no text, and so nothing to lay
 * out. Offsets all fall together at the end of the snapshot, so only positions and character
 * indices can tell columns apart. The answers that would need text are constants; the rest go
 * through PositionToCharacterIndex and BoundsOf.
 */
#pragma once

#include "veltramond/editor/view/lines/view_line.h"

namespace veltramond::editor {

/// A line below the end of the document, where a caret may stand in virtual space. It also stands in for a line that could
/// not be laid out. It has characters without end, and no place.
class VirtualTextViewLine final : public ITextViewLine {
public:
    // The snapshot is taken from the view here and not replaced later, so the line keeps to the
    // text of that moment.
    VirtualTextViewLine(TextView& view, const text::TextPosition& startPosition);

    TextView& View() const override { return view; }
    const Ref<text::TextSnapshot>& Snapshot() const override { return snapshot; }

    int32_t StartOffset() const override;
    int32_t EndOffset() const override { return StartOffset(); }
    int32_t EndOffsetIncludingLineTerminator() const override { return StartOffset(); }
    // One range of zero length, not an empty list.
    std::vector<text::TextSnapshotRange> VisibleSnapshotRanges() const override { return {SnapshotRange()}; }
    text::TextPosition StartPosition() const override { return startPosition; }
    text::TextPosition EndPosition() const override { return startPosition; }

    // Together with an end offset equal to the snapshot's length, this makes IsLastLine true, and
    // MaxPosition then reaches as far as virtual space does.
    bool HasHardLineBreak() const override { return false; }
    // Also keeps IsFirstLine false in an empty document, where the start offset is 0 as well.
    bool IsVirtualLine() const override { return true; }

    Rect Bounds() const override { return Rect::Empty; }
    Rect TextBounds() const override { return Rect::Empty; }
    double Baseline() const override { return 0; }
    TextViewLineVisibility Visibility() const override { return TextViewLineVisibility::Hidden; }
    TextViewLineChange Change() const override { return TextViewLineChange::None; }
    double TranslationY() const override { return 0; }

    // Indices from the count on lie in virtual space, so with a count of 0 this holds from the
    // first one.
    int CharacterCount() const override { return 0; }
    int OffsetToCharacterIndex(int32_t) const override { return 0; }
    // The column is lost here: going from an index to an offset and back gives 0.
    int32_t CharacterIndexToOffset(int) const override { return StartOffset(); }
    int PositionToCharacterIndex(const text::TextPosition& position) const override;
    text::TextPosition CharacterIndexToPosition(int characterIndex) const override;
    bool IsVirtualCharacter(int, bool) const override { return true; }

    // An offset cannot name a column, so it gets the first cell. The overload for positions finds
    // the right one.
    editor::TextBounds GetCharacterBounds(int32_t) const override { return BoundsOf(0); }
    editor::TextBounds GetCharacterBounds(const text::TextPosition& position) const override {
        return BoundsOf(PositionToCharacterIndex(position));
    }
    int GetCharacterColumn(int32_t) const override { return 0; }
    // There are no tabs to expand, so column and index are equal.
    int GetCharacterColumn(const text::TextPosition& position) const override { return PositionToCharacterIndex(position); }
    std::vector<editor::TextBounds> GetTextBounds(const text::TextRange&) const override { return {}; }
    std::vector<editor::TextBounds> GetTextBounds(const text::TextPositionRange&) const override { return {}; }

    int LocationToCharacterIndex(double x, LocationToPositionAlgorithm algorithm) const override;
    text::TextPosition LocationToPosition(double x, LocationToPositionAlgorithm algorithm,
                                          bool forceVirtualSpace) const override;

    // Equal to the character count, so the line passes as pure whitespace with an indent of 0.
    int FirstNonWhitespaceCharacterIndex() const override { return 0; }

private:
    editor::TextBounds BoundsOf(int characterIndex) const;

    // Not owned: the view has to outlive the line.
    TextView& view;
    Ref<text::TextSnapshot> snapshot;
    text::TextPosition startPosition;
};

}  // namespace veltramond::editor
