#pragma once

#include "veltramond/charts/legend.h"
#include "veltramond/charts/pies/pie_labels.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/plotting/style_setters_cache.h"

#include <vector>

namespace veltramond::platform {
class Brush;
class Path;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::charts {

class PieChart;
class PieSlice;

/// Lays out a pie with its labels and its legend, as large as they let it be.
class PiePanel : public platform::Panel {
    CLASS(PiePanel, platform::Panel)
public:
    /// The chart whose template this stands in; null when it has another one now.
    void SetChart(PieChart* newChart);
    void SetLogicalParts(const std::vector<Ref<platform::UIElement>>& parts);

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(platform::DrawingSession& session) override;

private:
    void LayOut(Size size);
    void ReadSeries();
    void MakeSlices();
    /// As the chart has it, or else the theme, unless the slice's own style says more.
    void ShowEdge(PieSlice& slice) const;
    void MakeLabels();
    void MeasureLegend();
    void PlacePie(Size size);
    /// Those beside the pie, so that both columns together take no more than this.
    void ShortenLabels(double room);
    void ShowSlices();
    void ShowTethers();
    template <class T>
    static Ref<T> Reuse(std::vector<Ref<T>>& pool, size_t number, platform::Panel& layer);

    PieChart* chart = nullptr;
    Size laidOutSize;
    Ref<platform::Brush> ground;
    std::vector<PieRing> rings;
    std::vector<PieLabel> labels;
    PiePlace place;
    Rect legendPlace;

    Ref<platform::Panel> logicalGrid;
    // What comes and goes stands in layers, so that it never disturbs the panel's own layout.
    Ref<platform::Panel> sliceLayer;
    Ref<platform::Panel> labelLayer;
    Ref<platform::Path> tethers;
    Ref<Legend> legend;
    // As many as were ever needed
    std::vector<Ref<PieSlice>> slices;
    std::vector<Ref<platform::TextBlock>> texts;
    plotting::StyleSettersCache keyStyles;
};

}  // namespace veltramond::charts
