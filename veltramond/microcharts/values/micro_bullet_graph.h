#pragma once

#include "veltramond/microcharts/primitives/plotted_control.h"
#include "veltramond/microcharts/values/plot_scale.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/ui/data/unit.h"

namespace veltramond::microcharts {

class MicroBulletGraph;

/// A band behind the measures of a bullet graph: "poor", "fair", "good". Its background counts; without one the graph shades
/// it.
class MicroQualitativeRange : public platform::Control {
    CLASS(MicroQualitativeRange, platform::Control)
public:
    using DependencyObject::SetValue;
    /// Where it ends. NaN reaches to the end of the scale.
    PROPERTY(double, Value)

    /// Null while it belongs to none.
    MicroBulletGraph* Chart() const { return chart; }
    void SetChart(MicroBulletGraph* value) { chart = value; }

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    MicroBulletGraph* chart = nullptr;  // owns the range
};

using MicroQualitativeRangeCollection = platform::OwnedCollection<MicroQualitativeRange>;

/// One measure as a bar, beside another one to compare it with, before bands that say how good it is. On a scale that does
/// not begin at zero a bar would mislead, so that a dot stands there. Template part: "PART_Canvas".
class MicroBulletGraph : public PlottedControl {
    CLASS(MicroBulletGraph, PlottedControl)
public:
    ~MicroBulletGraph() override;

    PROPERTY(platform::Orientation, Orientation)
    /// NaN takes in all measures and ranges, and zero.
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    MicroQualitativeRangeCollection& QualitativeRanges() { return qualitativeRanges; }

    // Ascents are sizes across the scale, extents along it. Of the last two measures, NaN shows none.
    PROPERTY(double, FeaturedMeasureValue)
    PROPERTY(ui::Unit, FeaturedMeasureAscent)
    PROPERTY(Ref<platform::Brush>, FeaturedMeasureBrush)
    PROPERTY(double, ProjectedMeasureValue)
    PROPERTY(Ref<platform::Brush>, ProjectedMeasureBrush)
    PROPERTY(double, ComparativeMeasureValue)
    PROPERTY(ui::Unit, ComparativeMeasureAscent)
    PROPERTY(ui::Unit, ComparativeMeasureExtent)
    PROPERTY(Ref<platform::Brush>, ComparativeMeasureBrush)
    /// What has no brush takes a shade of this.
    PROPERTY(Color, ThemeBaseColor)

    /// Of the tip: the featured, projected and comparative measure, the ends of the scale, and five ranges.
    PROPERTY(std::u16string, LegendStringFormat)

protected:
    void Plot(Size room) override;
    void UpdateToolTip() override;

private:
    enum Layer { RangeLayer, ProjectedLayer, ComparativeLayer, FeaturedLayer };

    void OnRangesChanged();
    std::pair<double, double> FindEnds() const;
    double ValueOf(const MicroQualitativeRange& range, double maximum) const;
    Ref<platform::Brush> GetOrCreateBrush(Ref<platform::Brush> brush, double lightness) const;
    void PlotRanges(const PlotScale& scale);
    void PlotMeasure(const PlotScale& scale, double value, const Ref<platform::Brush>& brush, Layer layer);
    void PlotComparativeMeasure(const PlotScale& scale);

    std::vector<Ref<MicroQualitativeRange>> attachedRanges;
    MicroQualitativeRangeCollection qualitativeRanges{[this] { OnRangesChanged(); }};
};

}  // namespace veltramond::microcharts
