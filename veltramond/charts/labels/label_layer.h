#pragma once

#include "veltramond/charts/labels/label_placer.h"
#include "veltramond/platform/elements/canvas.h"

#include <map>

namespace veltramond::charts {

class DataPointLabel;

/// Labels that are shown together, each with a line to its point.
class LabelLayer : public platform::Canvas {
    CLASS(LabelLayer, platform::Canvas)
public:
    void SetGround(const Ref<platform::Brush>& value) { ground = value; }
    /// Measures them, and puts each beside its point. The descriptions must stay.
    void SetLabels(const std::vector<const PointLabel*>& infos);
    const std::vector<PlacedLabel>& Labels() const { return labels; }
    /// Shows what has room in the area, beside the labels of another layer.
    void Show(const Rect& area, bool areKeptApart, std::span<const PlacedLabel> others = {});

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnRender(platform::DrawingSession& session) override;

private:
    Size SizeOf(const PointLabel& info);
    Size MeasureText(const std::u16string& text, const Ref<const platform::Style>& style);
    DataPointLabel& GetControl(size_t number);

    std::vector<PlacedLabel> labels;
    std::vector<Ref<DataPointLabel>> controls;  // as many as were ever seen
    Ref<DataPointLabel> ruler;
    Ref<platform::Brush> ground;
    std::map<std::pair<Ref<const platform::Style>, std::u16string>, Size> sizes;
    std::map<Ref<const platform::Style>, bool> areDigitsEven;
};

}  // namespace veltramond::charts
