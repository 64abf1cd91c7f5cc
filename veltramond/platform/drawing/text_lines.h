#pragma once

#include "veltramond/platform/drawing/text_pieces.h"

#include <span>
#include <string_view>
#include <vector>

namespace veltramond::platform {

/// What of one piece stands on one line.
struct TextFragment {
    const TextPiece* piece;
    int start;
    int end;
    double x = 0;
    double width = 0;

    /// The left edge of the characters from one index up to another.
    double LeftOf(int first, int last) const;
    double WidthOf(int first, int last) const;
};

/// A text broken into lines: where every character stands. Never changes.
class TextLines {
public:
    struct Settings {
        double requestedWidth;
        bool isWrapping;
        bool isRightToLeft;
        double tabStop;
    };
    TextLines(std::u16string_view text, const TextShape& shape, const Settings& settings);

    const std::vector<CanvasLineMetrics>& Metrics() const { return metrics; }
    /// In the order of the text, whatever their places.
    std::span<const TextFragment> FragmentsOf(int line) const;

    std::vector<CanvasTextRegion> FindRegions(int start, int end) const;
    Point FindCaret(int index, bool isTrailingSide) const;
    CanvasTextHit HitTest(Point point) const;
    int LineOf(int index) const;

private:
    class Breaks;

    void AddParagraph(std::u16string_view text, int start, int end, const TextShape& shape);
    void AddLine(std::u16string_view text, std::span<const TextPiece> pieces, int start, int end, const FontFace& font);
    int FindLineEnd(std::u16string_view text, std::span<const TextPiece> pieces, int start, int end, Breaks& breaks) const;
    void PlaceFragments(size_t first);
    double TabWidth(double x) const;
    double EndOfLine(const CanvasLineMetrics& line) const;

    Settings settings;
    std::vector<std::vector<TextPiece>> paragraphs;
    std::vector<TextFragment> fragments;
    std::vector<size_t> firstFragments;  // one for each line, and the end of the last
    std::vector<CanvasLineMetrics> metrics;
};

}  // namespace veltramond::platform
