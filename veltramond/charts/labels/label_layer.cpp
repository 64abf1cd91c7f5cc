/*
 * Measures labels, places them and shows them with reusable controls. SetLabels finds sizes and
 * first positions, Show settles collisions and fills the controls, and OnRender draws the lines
 * from the same list. Sizes are remembered by style and text, because measuring a control is the
 * costly step.
 */
#include "veltramond/charts/labels/label_layer.h"

#include "veltramond/charts/ground.h"
#include "veltramond/charts/labels/data_point_label.h"
#include "veltramond/charts/measure_anew.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/transform.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

DEFINE_PROPERTY(DataPointLabel, Text, {})
DEFINE_PROPERTY(DataPointLabel, SeriesDefaultBrush, nullptr)

void LabelLayer::OnPropertyChanged(const platform::PropertyChange& change) {
    // Inherited values are not part of the keys, so sizes measured under the old ones would be
    // found again. Labels already set keep their size until the next SetLabels.
    Canvas::OnPropertyChanged(change);
    // The font, the theme and the like.
    if (!change.property.Affects(platform::Affects::Descendants)) return;
    sizes.clear();
    areDigitsEven.clear();
}

void LabelLayer::SetLabels(const std::vector<const PointLabel*>& infos) {
    labels.clear();
    for (const auto* info : infos) labels.push_back({.info = info, .size = SizeOf(*info)});
    LabelPlacer::Place(labels);
}

Size LabelLayer::SizeOf(const PointLabel& info) {
    // When a point is added, all others have their labels again.
    constexpr size_t MostSizes = 20'000;
    // Whether digits are even is kept, as it depends on the style and not on these entries.
    if (sizes.size() > MostSizes) sizes.clear();
    auto sizeOf = [&](const std::u16string& text) {
        auto [entry, isNew] = sizes.try_emplace({info.style, text});
        if (isNew) entry->second = MeasureText(text, info.style);
        return entry->second;
    };
    // In most fonts all digits are equally wide, and so are most numbers.
    auto isDigit = [](char16_t character) { return character >= u'0' && character <= u'9'; };
    auto [areEven, isNewStyle] = areDigitsEven.try_emplace(info.style);
    if (isNewStyle) {
        // Each digit is measured doubled, "11" against "00", and the first that differs settles it
        // for the style.
        auto isLikeZero = [&](char16_t digit) { return sizeOf(std::u16string(2, digit)) == sizeOf(u"00"); };
        areEven->second = std::ranges::all_of(std::u16string_view(u"123456789"), isLikeZero);
    }
    std::u16string text = info.text;
    // "1,234" and "5,678" both become "0,000" and share one measurement. The label itself still
    // shows its own text.
    if (areEven->second) std::ranges::replace_if(text, isDigit, u'0');
    return sizeOf(text);
}

// The ruler is a child so that it inherits the same font as the labels. It is visible only while
// it is measured.
Size LabelLayer::MeasureText(const std::u16string& text, const Ref<const platform::Style>& style) {
    if (!ruler) {
        ruler = Make<DataPointLabel>();
        Children().Add(ruler);
    }
    ruler->SetVisibility(platform::Visibility::Visible);
    ruler->SetStyle(style);
    ruler->SetText(text);
    Size size = MeasureAnew(*ruler);
    ruler->SetVisibility(platform::Visibility::Collapsed);
    return size;
}

// The number may be at most one past the last control, so callers count up from 0 without gaps.
DataPointLabel& LabelLayer::GetControl(size_t number) {
    if (number == controls.size()) {
        controls.push_back(Make<DataPointLabel>());
        Children().Add(controls.back());
    }
    return *controls[number];
}

// This moves and hides the entries of the list itself, so Labels() then tells the final places. If
// labels are not kept apart, the area and the others play no part.
void LabelLayer::Show(const Rect& area, bool areKeptApart, std::span<const PlacedLabel> others) {
    if (areKeptApart) LabelPlacer::FixCollisions(labels, others, area);
    // Of thousands, only some have room.
    size_t count = 0;
    Ref<platform::SolidColorBrush> brush;
    for (const PlacedLabel& label : labels) {
        if (label.isHidden) continue;
        DataPointLabel& control = GetControl(count++);
        // Neighbours of one colour share a brush: red, red, blue makes two.
        if (!brush || brush->Color() != label.info->color) brush = Make<platform::SolidColorBrush>(label.info->color);
        control.SetVisibility(platform::Visibility::Visible);
        control.SetStyle(label.info->style);
        control.SetText(label.info->text);
        ShowGround(control, DataPointLabel::BackgroundProperty(), label.info->style, ground);
        control.SetSeriesDefaultBrush(brush);
        // An anchor at (100, 50) that lies at (20, 8) within the label puts the corner at (80,
        // 42). Rounding sets it on whole units.
        Point corner = label.anchor - label.anchorInLabel;
        SetLeft(control, std::round(corner.x));
        SetTop(control, std::round(corner.y));
        // Stays null for an upright label, which takes away the turn a reused control had before.
        // Turning about the anchor keeps that point in place, as the placer assumed for the
        // bounds.
        Ref<platform::RotateTransform> turn;
        if (label.info->angle != 0) {
            turn = Make<platform::RotateTransform>();
            turn->SetAngle(label.info->angle);
            turn->SetCenterX(label.anchorInLabel.x);
            turn->SetCenterY(label.anchorInLabel.y);
        }
        control.SetRenderTransform(turn);
    }
    for (size_t i = count; i < controls.size(); ++i) controls[i]->SetVisibility(platform::Visibility::Collapsed);
    // The lines depend on the list, whose changes the platform does not notice by itself.
    InvalidateRender();
}

void LabelLayer::OnRender(platform::DrawingSession& session) {
    Canvas::OnRender(session);
    // Both 12.0 and 12.7 become 12.5, so that a thin upright or level line fills one row of pixels
    // instead of blurring over two.
    auto middleOfPixel = [](Point point) { return Point{std::floor(point.x) + 0.5, std::floor(point.y) + 0.5}; };
    for (const auto& label : labels) {
        if (label.isHidden || label.info->IsInside()) continue;
        session.DrawLine(middleOfPixel(label.info->labelOrigin), middleOfPixel(label.anchor), label.info->color);
    }
}

}  // namespace veltramond::charts
