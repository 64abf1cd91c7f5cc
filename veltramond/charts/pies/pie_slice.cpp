/*
 * Takes the data and the outline of a slice into read-only properties through Show, then paints
 * and hit-tests that outline. With a template, both are left to the template.
 */
#include "veltramond/charts/pies/pie_slice.h"

#include "veltramond/charts/pies/pie_rings.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"

namespace veltramond::charts {

DEFINE_READ_ONLY_PROPERTY(PieSlice, Title, {})
DEFINE_READ_ONLY_PROPERTY(PieSlice, Percentage, 0.0)
DEFINE_READ_ONLY_PROPERTY(PieSlice, OriginalItems, nullptr)
DEFINE_READ_ONLY_PROPERTY(PieSlice, Values, nullptr)
DEFINE_READ_ONLY_PROPERTY(PieSlice, PathData, nullptr, platform::Affects::Render)

void PieSlice::Show(const PieSliceInfo& slice, Ref<platform::Geometry> outline) {
    SetValue(TitleProperty(), slice.title);
    SetValue(PercentageProperty(), slice.percentage);
    // Each call makes new lists instead of refilling those that a click handler may still hold.
    SetValue(OriginalItemsProperty(), Make<ValueList>(slice.originalItems));
    SetValue(ValuesProperty(), Make<ValueList>(slice.values));
    SetValue(PathDataProperty(), std::move(outline));
}

void PieSlice::OnRender(platform::DrawingSession& session) {
    auto outline = PathData();
    // Until the first Show there is no outline, and nothing to draw or to hit.
    if (Template() || !outline) return;
    session.FillGeometry(outline->Outline(), {}, Background());
    // The outline is drawn with a single thickness, so the left side counts for all four.
    double thickness = BorderThickness().left;
    if (thickness > 0) session.DrawGeometry(outline->Outline(), {}, BorderBrush(), thickness);
}

bool PieSlice::HitsOwnContent(Point point) const {
    auto outline = PathData();
    // Tests the filled shape, so points in its bounding rectangle but outside the ring piece miss.
    return !Template() && outline && outline->Outline().FillContains(point);
}

void PieSlice::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Other controls leave these to their templates.
    const auto& property = change.property;
    if (property == BackgroundProperty() || property == BorderBrushProperty() || property == BorderThicknessProperty()) {
        InvalidateRender();
    }
}

}  // namespace veltramond::charts
