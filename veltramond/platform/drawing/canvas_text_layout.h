#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/drawing/rect.h"

#include <memory>
#include <string>
#include <vector>

namespace veltramond::platform {

struct TextContent;

enum class CanvasWordWrapping {
    NoWrap,
    /// Between words, and inside a word that is wider than the layout.
    Wrap,
};

/// What a text looks like before any range is set.
struct CanvasTextFormat {
    platform::Font font;
    CanvasWordWrapping wordWrapping = CanvasWordWrapping::NoWrap;
    /// The direction of the paragraph: which side its first word stands on. Lines always start at 0.
    bool isRightToLeft = false;
    /// The distance of tab stops; 0 makes it eight blanks.
    double incrementalTabStop = 0;
};

/// One line. Blanks at its end and the line break belong to it.
struct CanvasLineMetrics {
    int characterIndex = 0;
    int characterCount = 0;
    int trailingWhitespaceCount = 0;
    bool hasHardLineBreak = false;
    double top = 0;
    double height = 0;
    /// From the top of the line.
    double baseline = 0;
    double width = 0;
    double widthIncludingTrailingWhitespace = 0;
};

/// The box of some characters that stand side by side and run in one direction.
struct CanvasTextRegion {
    int characterIndex = 0;
    int characterCount = 0;
    Rect bounds;
    bool isRightToLeft = false;
};

/// The character at or nearest to a point.
struct CanvasTextHit {
    CanvasTextRegion region;
    bool isInside = false;
    /// Whether the point lies nearer to the character's end than to its start.
    bool isTrailingHalf = false;
};

/// An empty box that stands for a character. The line grows to hold it.
struct CanvasInlineObject {
    platform::Size size;
    double baseline = 0;
};

/// A text broken into lines that can be measured, hit and drawn. Positions count UTF-16 units; one inside a character that
/// takes several means the whole character. "\n", "\r" and "\r\n" break lines. An empty text has one line, and so has the
/// nothing behind a final line break.
///
/// Belongs to whoever draws it. Lines are made when they are first asked for; colours and decorations don't undo that.
class CanvasTextLayout {
public:
    CanvasTextLayout(std::u16string text, const CanvasTextFormat& format, double requestedWidth);
    CanvasTextLayout(CanvasTextLayout&&) noexcept;
    CanvasTextLayout& operator=(CanvasTextLayout&&) noexcept;
    ~CanvasTextLayout();

    const std::u16string& Text() const;
    const CanvasTextFormat& Format() const;

    // Looks of a range; what is set later wins. A range that leaves the text is an ArgumentOutOfRangeException.
    void SetFontFamily(int characterIndex, int characterCount, const FontFamily& family);
    void SetFontSize(int characterIndex, int characterCount, double size);
    void SetFontStyle(int characterIndex, int characterCount, FontStyle style);
    void SetFontWeight(int characterIndex, int characterCount, FontWeight weight);
    void SetBrush(int characterIndex, int characterCount, Ref<Brush> brush);
    void SetUnderline(int characterIndex, int characterCount, bool hasUnderline);
    void SetStrikethrough(int characterIndex, int characterCount, bool hasStrikethrough);
    void SetInlineObject(int characterIndex, const CanvasInlineObject& object);

    // Looks of the whole
    void SetWordWrapping(CanvasWordWrapping wordWrapping);
    void SetIncrementalTabStop(double distance);
    void SetRequestedWidth(double width);

    // Lines
    int LineCount() const;
    const std::vector<CanvasLineMetrics>& LineMetrics() const;
    /// The line that holds the character.
    int LineOf(int characterIndex) const;
    /// From the top left corner of the first line; blanks at the ends of lines count only in the second.
    Rect LayoutBounds() const;
    Rect LayoutBoundsIncludingTrailingWhitespace() const;

    // Places
    /// One box per line and direction, in the order of the text. A line break has one without width.
    std::vector<CanvasTextRegion> GetCharacterRegions(int characterIndex, int characterCount) const;
    /// The top of the caret at the character's leading edge, or behind it. The edge is the right one where text runs to the
    /// left.
    Point GetCaretPosition(int characterIndex, bool isTrailingSide = false) const;
    CanvasTextHit HitTest(Point point) const;
    /// Null where none was set.
    Ref<Brush> GetBrush(int characterIndex) const;
    /// The last change inside any of the brushes that were set; 0 when there is none.
    DrawnResource::ChangeNumber LastBrushChange() const;

private:
    friend class DrawingSession;
    std::unique_ptr<TextContent> content;
};

/// What a line of text in this font measures, whatever stands in it.
struct FontMetrics {
    double height = 0;
    /// From the top of the line.
    double baseline = 0;
    double spaceWidth = 0;
};
FontMetrics MeasureFont(const Font& font);
/// The width of one line of text, blanks at its end included.
double MeasureTextWidth(std::u16string text, const Font& font);

}  // namespace veltramond::platform
