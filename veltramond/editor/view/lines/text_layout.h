#pragma once

#include "veltramond/editor/view/lines/layout_text.h"
#include "veltramond/editor/view/lines/text_view_line.h"
#include "veltramond/ui/drawing/text_layout_line.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

namespace veltramond::ui {
class TextLayout;
}

namespace veltramond::editor {

/// What a document line looks like: its text in the styles of its tags, broken into rows. Lines that collapsed regions join
/// are one. The rows on the screen share it, and it ends with the last of them.
///
/// Whoever only asks where characters stand may get that without their styles. A very long line is made of pieces that are
/// laid out when they come into view; until then their widths are estimated. Fonts with equal characters leave nothing to
/// estimate.
class TextLayout {
public:
    /// Longer stretches are cut into pieces of about this many characters.
    static constexpr int PieceLength = 4096;
    /// Where a text is best cut, at a character or a little before it: between words, but never within a character.
    static int FindCut(const LayoutText& text, int characterIndex);
    static std::vector<text::TextRange> FindHiddenRanges(TextView& view, const text::TextSnapshotRange& snapshotRange);

    TextLayout(TextView& view, const text::TextSnapshotRange& snapshotRange, double wrappingWidth, bool needsStyles = false);
    ~TextLayout();

    const LayoutText& Text() const { return text; }
    double SpaceWidth() const { return spaceWidth; }

    // Rows. Character indices are those of the whole text, places are relative to the row's top left corner.
    struct Row {
        int characterIndex;
        /// With the line break.
        int characterCount;
        bool hasHardLineBreak;
        double width;
        double height;
        double baseline;

        int TextEndIndex() const { return characterIndex + characterCount - (hasHardLineBreak ? 1 : 0); }
    };
    int RowCount() const;
    Row GetRow(int rowIndex) const;

    /// None beyond the text, unless the place is less than a blank behind it.
    std::optional<int> HitTest(int rowIndex, double x) const;
    ui::TextBounds GetCharacterBounds(int rowIndex, int characterIndex) const;
    std::vector<ui::TextBounds> GetTextBounds(int rowIndex, int characterIndex, int characterCount) const;
    /// Draws as much of a row as the context's clip shows.
    void DrawRow(int rowIndex, ui::CanvasDrawContext& context, Point location) const;
    /// The first character of a row that is neither space nor tab, or the end of its text.
    int FindFirstNonWhitespace(int rowIndex) const;

    /// Somebody is about to see the line.
    void ApplyStyles() const { ApplyStyles(pieces.front()); }
    bool HasStyles() const { return std::ranges::any_of(pieces, &Piece::hasStyles); }
    const std::vector<TextLayoutBackgroundBorderRun>& BackgroundBorderRuns() const { return backgroundBorderRuns; }
    const std::vector<ITextViewLine::IntraLineSpacer>& IntraLineSpacers() const { return intraLineSpacers; }

    /// Follows the document: text in front of this one has become longer by so much.
    void MoveTo(const Ref<text::TextSnapshot>& newSnapshot, int32_t offsetDelta);

private:
    struct Piece {
        int characterIndex;
        int characterCount;
        double x;
        double width;
        std::shared_ptr<ui::TextLayout> layout;  // null until it is needed
        bool isShared = false;
        bool hasStyles = false;

        int EndIndex() const { return characterIndex + characterCount; }
    };

    void DivideIntoPieces();
    size_t PieceIndexOf(int characterIndex) const;
    /// A row of a piece, laid out now if it was not before.
    const ui::TextLayoutLine& LineOf(size_t pieceIndex, int rowIndex) const;
    void LayOut(size_t pieceIndex, bool needsStyles = false) const;
    std::u16string GetText(const Piece& piece, std::vector<ui::TextSpacer>& gaps) const;
    std::shared_ptr<ui::TextLayout> MakeLayout(std::u16string pieceText, std::vector<ui::TextSpacer> gaps) const;
    void ApplyStyles(Piece& piece) const;
    void ApplyTags(const Piece& piece) const;
    void ApplyStyle(const Piece& piece, const text::TextRange& visibleRange, const text::TextRange& tagRange,
                    const Ref<HighlightingStyle>& style) const;

    TextView& view;
    LayoutText text;
    bool endsInLineBreak;
    bool isWrapping;
    double wrappingWidth;
    double spaceWidth = 0;
    mutable std::vector<Piece> pieces;
    mutable std::vector<TextLayoutBackgroundBorderRun> backgroundBorderRuns;
    std::vector<ITextViewLine::IntraLineSpacer> intraLineSpacers;
};

}  // namespace veltramond::editor
