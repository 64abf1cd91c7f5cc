/*
 * Turns the text of an outline into a PathGeometry in one pass from left to right. Parse takes a
 * letter, Read consumes the numbers that belong to it, and the same command is repeated while more
 * numbers follow. Segments gather in a pending figure, which goes to the geometry when a move, a
 * close or the end of the text finishes it. The text is held as UTF-8, so place counts bytes.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/geometry.h"

#include <charconv>

namespace veltramond::platform {

namespace {

/// Reads the letters and numbers that describe an outline.
class GeometryParser {
public:
    explicit GeometryParser(std::u16string_view text) : text(base::ToUtf8(text)) {}

    Ref<PathGeometry> Parse() {
        for (char letter = NextLetter(); letter; letter = NextLetter()) {
            // In "M 0,0 4,4 8,0" the move takes the first pair; the letter then becomes L, and the
            // other two pairs are read as lines.
            Read(letter);
            // One letter may stand in front of several groups of numbers. Behind a move, they are lines.
            if (letter == 'M') letter = 'L';
            if (letter == 'm') letter = 'l';
            while (letter != 'Z' && letter != 'z' && HasNumber()) Read(letter);
        }
        FinishFigure(false);
        return std::move(geometry);
    }

private:
    void Read(char letter) {
        // Small letters come after the capitals in ASCII. With the current point at 10,10, "l 4,4"
        // ends at 14,14, while "L 4,4" ends at 4,4.
        bool isRelative = letter >= 'a';
        Point origin = isRelative ? current : Point();
        switch (isRelative ? letter - 'a' + 'A' : letter) {
            case 'F':
                geometry->SetFillRule(ReadNumber() == 0 ? FillRule::EvenOdd : FillRule::Nonzero);
                break;
            case 'M':
                FinishFigure(false);
                // The origin was taken before FinishFigure set the current point back to the
                // start, so a small m counts from the end of the last segment.
                start = current = origin + ReadPoint();
                break;
            case 'L':
                AddLine(origin + ReadPoint());
                break;
            case 'H':
                AddLine({origin.x + ReadNumber(), current.y});
                break;
            case 'V':
                AddLine({current.x, origin.y + ReadNumber()});
                break;
            case 'C': {
                // All three points count from where the curve begins, not from one another; origin
                // is a copy and stays put when current changes.
                Point point1 = origin + ReadPoint();
                Point point2 = origin + ReadPoint();
                current = origin + ReadPoint();
                Add(BezierSegment{point1, point2, current});
                break;
            }
            case 'A': {
                ArcSegment arc;
                // The order in the text is width, height, angle, large-arc flag, sweep flag, end
                // point. Only the end point can be relative.
                arc.size.width = ReadNumber();
                arc.size.height = ReadNumber();
                arc.rotationAngle = ReadNumber();
                arc.isLargeArc = ReadNumber() != 0;
                arc.sweepDirection = ReadNumber() != 0 ? SweepDirection::Clockwise : SweepDirection::Counterclockwise;
                arc.point = current = origin + ReadPoint();
                Add(arc);
                break;
            }
            case 'Z':
                FinishFigure(true);
                break;
            default:
                Fail("a command such as M, L or Z");
        }
    }

    void AddLine(Point end) {
        current = end;
        Add(LineSegment{end});
    }
    void Add(const PathSegment& segment) {
        // The figure is made with its first segment. A move without one adds nothing, and a line
        // right after Z opens a new figure at the old start.
        if (!figure) figure = Make<PathFigure>(start);
        figure->AddSegment(segment);
    }
    void FinishFigure(bool isClosed) {
        if (!figure) return;
        figure->SetIsClosed(isClosed);
        geometry->AddFigure(std::move(figure));
        figure = nullptr;
        current = start;
    }

    // At the end of the text the search gives npos; the smaller value keeps place a valid end
    // position.
    void SkipSeparators() { place = std::min(text.find_first_not_of(" ,\t\r\n", place), text.size()); }
    char NextLetter() {
        SkipSeparators();
        return place < text.size() ? text[place++] : '\0';
    }
    bool HasNumber() {
        SkipSeparators();
        // This only looks ahead. A lone sign passes here and is refused by ReadNumber.
        return place < text.size() && std::string_view("+-.0123456789").find(text[place]) != std::string_view::npos;
    }
    double ReadNumber() {
        if (!HasNumber()) Fail("a number");
        // std::from_chars takes a minus sign but no plus sign.
        if (text[place] == '+') ++place;
        double number = 0;
        auto [end, error] = std::from_chars(text.data() + place, text.data() + text.size(), number);
        if (error != std::errc()) Fail("a number");
        place = static_cast<size_t>(end - text.data());
        return number;
    }
    Point ReadPoint() {
        double x = ReadNumber();
        return {x, ReadNumber()};
    }
    [[noreturn]] void Fail(std::string_view expected) const {
        throw base::FormatException(base::FromUtf8("The outline \"" + text + "\" has something other than " +
                                                   std::string(expected) + " at position " + std::to_string(place) + "."));
    }

    std::string text;
    size_t place = 0;
    Ref<PathGeometry> geometry = Make<PathGeometry>();
    Ref<PathFigure> figure;  // null between figures
    Point start;
    Point current;
};

}  // namespace

Ref<Geometry> Geometry::Parse(std::u16string_view text) {
    return GeometryParser(text).Parse();
}

}  // namespace veltramond::platform
