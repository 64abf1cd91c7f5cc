#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/plotting/names.h"

namespace veltramond::plotting {

enum class ChartMarkerShapeKind {
    Diamond = 0,
    Ellipse = 1,
    Hexagon = 2,
    Pentagon = 3,
    Octagon = 4,
    Rectangle = 5,
    Star4Points = 6,
    Star5Points = 7,
    Star6Points = 8,
    Star8Points = 9,
    Triangle = 10,
};

/// A small shape at a data point or in a legend. Template part: "PART_Path", which gets the outline. Without a template the
/// marker draws it itself, which is quicker for thousands of them.
class ChartMarkerBase : public platform::Control {
    CLASS(ChartMarkerBase, platform::Control)
public:
    PROPERTY(ChartMarkerShapeKind, ShapeKind)

protected:
    void OnApplyTemplate() override;
    void OnRender(platform::DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void UpdatePath();
    void Draw(platform::DrawingSession& session) const;
    platform::CanvasGeometry Outline() const;

    Ref<platform::Path> path;
};

}  // namespace veltramond::plotting

ENUMERATION(veltramond::plotting::ChartMarkerShapeKind, u"ChartMarkerShapeKind", {u"Diamond", 0}, {u"Ellipse", 1},
            {u"Hexagon", 2}, {u"Pentagon", 3}, {u"Octagon", 4}, {u"Rectangle", 5}, {u"Star4Points", 6}, {u"Star5Points", 7},
            {u"Star6Points", 8}, {u"Star8Points", 9}, {u"Triangle", 10})
