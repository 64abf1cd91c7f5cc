#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::microcharts {

class MicroChartMarker;

/// The colours of a heat map from its lowest to its highest value. In markup it stands between its tags:
///
///     <microcharts:GradientStopCollection><GradientStop Color="White"/>…</microcharts:GradientStopCollection>
class GradientStopCollection : public platform::GradientStopCollection {
    CLASS(GradientStopCollection, platform::GradientStopCollection)
public:
    GradientStopCollection() : platform::GradientStopCollection([] {}) {}
};

/// One cell of a heat map: its background tells a value by its colour, and the marker in its template perhaps another one by
/// its size. Template part: "PART_Marker".
class MicroHeatMapPresenter : public platform::ContentControl {
    CLASS(MicroHeatMapPresenter, platform::ContentControl)
public:
    PROPERTY(double, ColorValue)
    PROPERTY(double, ColorMinimum)
    PROPERTY(double, ColorMaximum)
    PROPERTY(Ref<GradientStopCollection>, GradientStops)

    PROPERTY(bool, IsSizingEnabled)
    PROPERTY(double, SizeValue)
    PROPERTY(double, SizeMinimum)
    PROPERTY(double, SizeMaximum)
    /// For the template.
    PROPERTY(Ref<const platform::Style>, MarkerStyle)

    /// Of the tip: the value, minimum and maximum of the colour, then those of the size.
    PROPERTY(std::u16string, LegendStringFormat)

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size finalSize) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnColorChanged();
    void OnSizeChanged();
    void UpdateMarkerSize();
    void UpdateToolTip();
    Color CalculateColor() const;

    Ref<MicroChartMarker> marker;
};

}  // namespace veltramond::microcharts
