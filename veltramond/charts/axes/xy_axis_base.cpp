/*
 * Registers the properties of axes and ranges with their defaults and gathers their changes into
 * one event. A range raises its own Refreshed, which the axis subscribes to and passes on, so
 * whoever listens to the axis need not know its ranges. The ranges also become children of a panel
 * in the template.
 */
#include "veltramond/charts/axes/xy_axis_base.h"

#include "veltramond/charts/axes/axis_plotter.h"
#include "veltramond/charts/logical_children.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::charts {

DEFINE_PROPERTY(XYRange, Minimum, nullptr)
DEFINE_PROPERTY(XYRange, Maximum, nullptr)
DEFINE_PROPERTY(XYRange, Orientation, platform::Orientation::Horizontal)

DEFINE_PROPERTY(XYAxisBase, Position, AxisPosition::NearEdge)
DEFINE_PROPERTY(XYAxisBase, Title, nullptr)
DEFINE_PROPERTY(XYAxisBase, TitleStyle, nullptr)
DEFINE_PROPERTY(XYAxisBase, AreLabelsVisible, true)
DEFINE_PROPERTY(XYAxisBase, LabelAngle, 0.0)
DEFINE_PROPERTY(XYAxisBase, LabelFormat, {})
DEFINE_PROPERTY(XYAxisBase, LabelStyle, nullptr)
DEFINE_PROPERTY(XYAxisBase, AreMajorTicksVisible, true)
DEFINE_PROPERTY(XYAxisBase, AreMinorTicksVisible, true)
DEFINE_PROPERTY(XYAxisBase, TickMajorStyle, nullptr)
DEFINE_PROPERTY(XYAxisBase, TickMinorStyle, nullptr)
DEFINE_PROPERTY(XYAxisBase, BarSpacing, ui::Unit::Pixel(1))
DEFINE_PROPERTY(XYAxisBase, BarGroupSpacing, ui::Unit::Percentage(35))
DEFINE_PROPERTY(XYAxisBase, UseDisplayOptimizations, true)

void XYRange::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    const auto& property = change.property;
    // These are inherited, yet change how the range looks; changes to other inherited properties
    // raise nothing.
    bool isLook = property == BackgroundProperty() || property == BorderBrushProperty() ||
                  property == BorderThicknessProperty() || property == VisibilityProperty();
    if (isLook || property.OwnerType() == StaticType()) refreshed.Raise(*this, {});
}

XYAxisBase::~XYAxisBase() = default;

void XYAxisBase::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Also those of subclasses.
    if (StaticType().IsAssignableFrom(change.property.OwnerType())) refreshed.Raise(*this, {});
}

void XYAxisBase::OnApplyTemplate() {
    Control::OnApplyTemplate();
    logicalGrid = GetTemplateChild<platform::Panel>(u"PART_LogicalGrid");
    // Ranges may be there before the template is. ShowRanges did nothing with them then, as it had
    // no panel, so it runs again.
    ShowRanges();
}

void XYAxisBase::ShowRanges() {
    if (logicalGrid) SetLogicalChildren(*logicalGrid, {ranges.begin(), ranges.end()});
}

void XYAxisBase::OnRangesChanged() {
    // Built anew at each change, so that the list holds one subscription for each range now in the
    // collection.
    rangesRefreshed.clear();
    for (const auto& range : ranges) {
        rangesRefreshed.push_back(range->Refreshed().Subscribe([this](auto&, const auto&) { refreshed.Raise(*this, {}); }));
    }
    // The panel gets the new ranges before listeners hear of them.
    ShowRanges();
    refreshed.Raise(*this, {});
}

}  // namespace veltramond::charts
