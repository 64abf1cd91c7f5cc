#pragma once

#include "veltramond/charts/labels/label_placer.h"
#include "veltramond/platform/elements/canvas.h"

namespace veltramond::charts {

class DataPointLabel;

/// Labels that are shown together, each with a line to its point.
class LabelLayer : public platform::Canvas {
    CLASS(LabelLayer, platform::Canvas)
public:
    /// Measures them, and puts each beside its point. The descriptions must stay.
    void SetLabels(const std::vector<const ui::LabelInfo*>& infos);
    const std::vector<PlacedLabel>& Labels() const { return labels; }
    /// Shows what has room in the area, beside the labels of another layer.
    void Show(const Rect& area, bool areKeptApart, std::span<const PlacedLabel> others = {});

protected:
    void OnRender(platform::DrawingSession& session) override;

private:
    std::vector<PlacedLabel> labels;
    std::vector<Ref<DataPointLabel>> controls;  // as many as were ever needed
};

}  // namespace veltramond::charts
