#pragma once

#include "veltramond/editor/view/lines/view_line.h"
#include "veltramond/platform/drawing/thickness.h"

#include <optional>
#include <string>

namespace veltramond::ui {
class CanvasDrawContext;
}

namespace veltramond::editor {

class HighlightingStyle;
class TextLayout;

/// A stretch of text whose style has a background or a border.
struct TextLayoutBackgroundBorderRun {
    text::TextRange textRange;
    Ref<HighlightingStyle> style;

    bool operator==(const TextLayoutBackgroundBorderRun&) const = default;
};

/// A line of the document on the screen. It shares its layout with the other rows of the same document line.
///
/// The view's line manager makes it, gives it its place and takes it along when the text changes.
class TextViewLine final : public ITextViewLine {
public:
    TextViewLine(TextView& view, Ref<TextLayout> layout, int layoutLineIndex, const platform::Thickness& margin);
    ~TextViewLine() override;

    TextView& View() const override { return view; }
    const Ref<text::TextSnapshot>& Snapshot() const override;

    int32_t StartOffset() const override { return startOffset; }
    int32_t EndOffset() const override { return endOffset - (hasHardLineBreak ? 1 : 0); }
    int32_t EndOffsetIncludingLineTerminator() const override { return endOffset; }
    std::vector<text::TextSnapshotRange> VisibleSnapshotRanges() const override;
    text::TextPosition StartPosition() const override;
    text::TextPosition EndPosition() const override;
    text::TextPosition VisibleStartPosition() const override;

    bool HasHardLineBreak() const override { return hasHardLineBreak; }
    bool IsWrapped() const override { return isWrapped; }

    Rect Bounds() const override;
    Rect TextBounds() const override;
    double Baseline() const override;
    TextViewLineVisibility Visibility() const override { return visibility; }
    TextViewLineChange Change() const override { return change; }
    double TranslationY() const override { return translationY; }

    int CharacterCount() const override;
    int OffsetToCharacterIndex(int32_t offset) const override;
    int32_t CharacterIndexToOffset(int characterIndex) const override;
    int PositionToCharacterIndex(const text::TextPosition& position) const override;
    text::TextPosition CharacterIndexToPosition(int characterIndex) const override;
    bool IsVirtualCharacter(int characterIndex, bool isLineTerminatorVirtual) const override;

    editor::TextBounds GetCharacterBounds(int32_t offset) const override;
    editor::TextBounds GetCharacterBounds(const text::TextPosition& position) const override;
    int GetCharacterColumn(int32_t offset) const override;
    int GetCharacterColumn(const text::TextPosition& position) const override;
    std::vector<editor::TextBounds> GetTextBounds(const text::TextRange& textRange) const override;
    std::vector<editor::TextBounds> GetTextBounds(const text::TextPositionRange& positionRange) const override;

    int LocationToCharacterIndex(double x, LocationToPositionAlgorithm algorithm) const override;
    text::TextPosition LocationToPosition(double x, LocationToPositionAlgorithm algorithm,
                                          bool forceVirtualSpace = false) const override;

    std::vector<IntraTextSpacer> IntraTextSpacers() const override;
    std::vector<IntraLineSpacer> IntraLineSpacers() const override { return intraLineSpacers; }
    IntraTextSpacer GetIntraTextSpacerTag(int characterIndex) const override;
    editor::TextBounds GetIntraTextSpacerBounds(const Value& tagKey) const override;

    int FirstNonWhitespaceCharacterIndex() const override;

    // Drawing
    /// Draws the text, as far as it lies in the context's clip. The location is that of TextBounds.
    void DrawText(ui::CanvasDrawContext& context, Point location) const;
    /// Of the whole document line, as far as they touch this row.
    std::vector<TextLayoutBackgroundBorderRun> GetBackgroundBorderRuns() const;

private:
    friend class LayoutPass;
    friend class TextViewLineCache;
    friend class TextViewLineManager;

    /// Positions are counted anew when the snapshot is another one.
    struct Positions {
        text::TextPosition start;
        text::TextPosition end;
    };
    const Positions& GetPositions() const;
    int VirtualCharactersBefore(const text::TextPosition& position) const;
    editor::TextBounds Place(const Rect& bounds, bool isRightToLeft) const;
    editor::TextBounds BoundsOf(int characterIndex) const;
    std::vector<editor::TextBounds> BoundsOf(int firstCharacterIndex, int lastCharacterIndex) const;
    void OpenGaps();

    void SetY(double value) { y = value; }
    /// Listeners are about to hear of it.
    void SetChange(TextViewLineChange value);
    /// Text in front of the line has become longer by so much. Its layout is told by the cache.
    void TranslateOffsets(int32_t delta);
    void ForgetPositions() { positions.reset(); }

    TextView& view;
    Ref<TextLayout> layout;
    int layoutLineIndex;
    int32_t startOffset;
    int32_t endOffset;  // with the line break
    bool hasHardLineBreak;
    bool isWrapped;
    /// Left and right are the view's, top and bottom are the gaps.
    platform::Thickness margin;
    std::vector<IntraLineSpacer> intraLineSpacers;

    double y = 0;
    double toldY = 0;  // where listeners know it
    double translationY = 0;
    TextViewLineVisibility visibility = TextViewLineVisibility::Hidden;
    TextViewLineChange change = TextViewLineChange::None;
    mutable std::optional<Positions> positions;
    mutable std::optional<int> firstNonWhitespaceCharacterIndex;
};

}  // namespace veltramond::editor
