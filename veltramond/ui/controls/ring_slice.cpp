/*
 * Draws an arc as a stroked path, whose geometry is built anew when an angle, the radius, the
 * stroke thickness or the full-circle switch changes. A new radius also sets width and height to
 * the diameter before that. Measure and arrange answer the same diameter, whatever room they are
 * given.
 */
#include "veltramond/ui/controls/ring_slice.h"

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>

namespace veltramond::ui {

using platform::Affects;

DEFINE_PROPERTY(RingSlice, StartAngle, 0.0, Affects::Nothing, &RingSlice::UpdatePathData)
DEFINE_PROPERTY(RingSlice, EndAngle, 360.0, Affects::Nothing, &RingSlice::UpdatePathData)
DEFINE_PROPERTY(RingSlice, Radius, 40.0, Affects::Measure, &RingSlice::UpdateSize)
DEFINE_PROPERTY(RingSlice, IsRenderedWhenFullCircle, true, Affects::Nothing, &RingSlice::UpdatePathData)

void RingSlice::OnConstructed() {
    Path::OnConstructed();
    SetStrokeThickness(20);
}

void RingSlice::OnPropertyChanged(const platform::PropertyChange& change) {
    Path::OnPropertyChanged(change);
    // The thickness belongs to the base class, so its change is caught here. The arc's own radius
    // depends on it.
    if (change.property == StrokeThicknessProperty()) UpdatePathData();
}

void RingSlice::UpdateSize() {
    double size = 2 * std::max(0.0, Radius());
    SetWidth(size);
    SetHeight(size);
    UpdatePathData();
}

double RingSlice::ResolvedEndAngle() const {
    double end = DoubleExtensions::GetNormalizedDegreeAngle(EndAngle());
    // The raw angles must differ: 0 to 360 is a whole turn, but 0 to 0 is an empty arc.
    bool isWholeTurn = EndAngle() != StartAngle() && end == DoubleExtensions::GetNormalizedDegreeAngle(StartAngle());
    // An arc that ends where it begins would be empty.
    constexpr double Gap = 0.00001;
    // For 0 to 360 the end becomes 359.99999, just short of the start. Adding 360 first keeps an
    // end of 0 from going negative.
    return isWholeTurn && IsRenderedWhenFullCircle() ? DoubleExtensions::GetNormalizedDegreeAngle(end + 360 - Gap) : end;
}

void RingSlice::UpdatePathData() {
    double radius = std::max(0.0, Radius());
    // Half the stroke lies outside its path, so the path runs that much further in: a radius of 40
    // with a thickness of 20 gives 30.
    double strokeRadius = std::max(0.0, radius - std::max(0.0, StrokeThickness()) / 2);
    double start = DoubleExtensions::GetNormalizedDegreeAngle(StartAngle());
    double end = ResolvedEndAngle();
    auto pointAt = [&](double angle) {
        return PointExtensions::GetRadiusPointAtRotation({radius, radius}, angle, strokeRadius);
    };
    auto arcTo = [&](double angle) {
        return platform::ArcSegment{.point = pointAt(angle),
                                    .size = {strokeRadius, strokeRadius},
                                    .sweepDirection = platform::SweepDirection::Clockwise};
    };

    auto figure = Make<platform::PathFigure>(pointAt(start));
    // In two halves, since the ends of a nearly full ring do not tell which way it goes.
    if (DoubleExtensions::GetNormalizedDegreeAngle(end - start) >= 180) figure->AddSegment(arcTo(start + 180));
    // From 0 to 270, the arc above stops at 180 and this one covers the last 90. Below a half
    // turn, this is the only one.
    figure->AddSegment(arcTo(end));
    auto geometry = Make<platform::PathGeometry>();
    geometry->AddFigure(figure);
    SetData(geometry);
}

Size RingSlice::MeasureOverride(Size) {
    double size = 2 * std::max(0.0, Radius());
    return {size, size};
}

Size RingSlice::ArrangeOverride(Size finalSize) {
    Path::ArrangeOverride(finalSize);
    return MeasureOverride(finalSize);
}

}  // namespace veltramond::ui
