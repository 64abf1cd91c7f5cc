#include "veltramond/charts/labels/label_layer.h"

#include "veltramond/charts/labels/data_point_label.h"
#include "veltramond/charts/measure_anew.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/transform.h"

#include <cmath>

namespace veltramond::charts {

DEFINE_PROPERTY(DataPointLabel, Text, {})
DEFINE_PROPERTY(DataPointLabel, SeriesDefaultBrush, nullptr)

void LabelLayer::SetLabels(const std::vector<const ui::LabelInfo*>& infos) {
    labels.clear();
    Ref<platform::SolidColorBrush> brush;
    for (const auto* info : infos) {
        if (labels.size() == controls.size()) {
            controls.push_back(Make<DataPointLabel>());
            Children().Add(controls.back());
        }
        DataPointLabel& control = *controls[labels.size()];
        if (!brush || brush->Color() != info->color) brush = Make<platform::SolidColorBrush>(info->color);
        control.SetVisibility(platform::Visibility::Visible);
        control.SetStyle(info->style);
        control.SetText(info->text);
        control.SetSeriesDefaultBrush(brush);
        labels.push_back({.info = info, .size = MeasureAnew(control)});
    }
    LabelPlacer::Place(labels);
}

void LabelLayer::Show(const Rect& area, bool areKeptApart, std::span<const PlacedLabel> others) {
    if (areKeptApart) LabelPlacer::FixCollisions(labels, others, area);
    for (size_t i = 0; i < controls.size(); ++i) {
        DataPointLabel& control = *controls[i];
        if (i >= labels.size() || labels[i].isHidden) {
            control.SetVisibility(platform::Visibility::Collapsed);
            continue;
        }
        const PlacedLabel& label = labels[i];
        Point corner = label.anchor - label.anchorInLabel;
        SetLeft(control, std::round(corner.x));
        SetTop(control, std::round(corner.y));
        Ref<platform::RotateTransform> turn;
        if (label.info->angle != 0) {
            turn = Make<platform::RotateTransform>();
            turn->SetAngle(label.info->angle);
            turn->SetCenterX(label.anchorInLabel.x);
            turn->SetCenterY(label.anchorInLabel.y);
        }
        control.SetRenderTransform(turn);
    }
    InvalidateRender();
}

void LabelLayer::OnRender(platform::DrawingSession& session) {
    Canvas::OnRender(session);
    auto middleOfPixel = [](Point point) { return Point{std::floor(point.x) + 0.5, std::floor(point.y) + 0.5}; };
    for (const auto& label : labels) {
        if (label.isHidden) continue;
        session.DrawLine(middleOfPixel(label.info->labelOrigin), middleOfPixel(label.anchor), label.info->color);
    }
}

}  // namespace veltramond::charts
