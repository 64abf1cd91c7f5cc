#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/ui/data/unit.h"

#include <memory>
#include <string>

namespace veltramond::platform {
class Panel;
}

namespace veltramond::charts {

class XYAxisPlotterBase;

/// Below the plot or left of it, and on the other side.
enum class AxisPosition { NearEdge = 0, FarEdge = 1 };

/// A stretch of an axis that the chart marks across the whole plot. The axis grows to show it.
class XYRange : public platform::Control {
    CLASS(XYRange, platform::Control)
public:
    /// Whatever the axis can show: numbers, dates, or their text.
    PROPERTY(Value, Minimum)
    PROPERTY(Value, Maximum)
    /// Pages name it, but the axis decides: a range of the X axis stands upright.
    PROPERTY(platform::Orientation, Orientation)

    Event<XYRange&, const base::EventArgs&>& Refreshed() { return refreshed; }

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    Event<XYRange&, const base::EventArgs&> refreshed;
};

/// The settings of one axis. Its subclasses say what it can show. Template part: "PART_LogicalGrid", a panel without a size
/// that holds the ranges.
class XYAxisBase : public platform::Control {
    CLASS(XYAxisBase, platform::Control)
public:
    ~XYAxisBase() override;

    PROPERTY(AxisPosition, Position)
    PROPERTY(Value, Title)
    PROPERTY(Ref<const platform::Style>, TitleStyle)

    // Labels
    PROPERTY(bool, AreLabelsVisible)
    PROPERTY(double, LabelAngle)
    /// For the value of a tick, or for the first and the last value of a slot: {1} and {2}.
    PROPERTY(std::u16string, LabelFormat)
    PROPERTY(Ref<const platform::Style>, LabelStyle)

    // Ticks
    PROPERTY(bool, AreMajorTicksVisible)
    PROPERTY(bool, AreMinorTicksVisible)
    PROPERTY(Ref<const platform::Style>, TickMajorStyle)
    PROPERTY(Ref<const platform::Style>, TickMinorStyle)

    // Bars that stand on the axis. Percentages are those of a slot.
    PROPERTY(ui::Unit, BarSpacing)
    PROPERTY(ui::Unit, BarGroupSpacing)

    /// Whatever is plotted falls on whole pixels.
    PROPERTY(bool, UseDisplayOptimizations)

    using RangeCollection = platform::OwnedCollection<XYRange>;
    RangeCollection& Ranges() { return ranges; }
    const RangeCollection& Ranges() const { return ranges; }

    /// After each change of the axis or its ranges.
    Event<XYAxisBase&, const base::EventArgs&>& Refreshed() { return refreshed; }

    /// Whether it has a place for values of a type (DataTypeHelper::AxisTypeOf).
    virtual bool CanShow(const Type& valueType) const = 0;
    virtual std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const = 0;

protected:
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void OnRangesChanged();
    void ShowRanges();

    RangeCollection ranges{[this] { OnRangesChanged(); }};
    std::vector<Subscription> rangesRefreshed;
    Ref<platform::Panel> logicalGrid;
    Event<XYAxisBase&, const base::EventArgs&> refreshed;
};

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::AxisPosition, u"AxisPosition", {u"NearEdge", 0}, {u"FarEdge", 1})
