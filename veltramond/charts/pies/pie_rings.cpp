#include "veltramond/charts/pies/pie_rings.h"

#include "veltramond/charts/percentage_text.h"
#include "veltramond/charts/string_resources.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/xy_data_points.h"

#include <algorithm>

namespace veltramond::charts {
namespace {

struct Item {
    PieSliceInfo slice;
    Value item;
};

/// The slices of a list, which share a part of the pie. What is no amount has none.
std::vector<Item> ReadSlices(const Value& source, const std::optional<std::u16string>& valuePath,
                             const std::optional<std::u16string>& titlePath) {
    plotting::XYDataPointCollectionView points(source, {.xPath = titlePath, .yPath = valuePath});
    std::vector<Item> items;
    for (const auto& point : points) {
        if (!(point.yValue > 0)) continue;
        Value title = titlePath ? points.XValue(point) : Value();
        items.push_back({{.title = FormatPercentage(u"{0}", {title}), .value = points.YValue(point), .amount = point.yValue},
                         points.OriginalValue(point)});
    }
    return items;
}

void ShareOut(std::vector<Item>& items, double start, double whole) {
    // Parts of the largest, since the sum of huge amounts is no number.
    double largest = 0;
    for (const Item& item : items) largest = std::max(largest, item.slice.amount);
    double sum = 0;
    for (const Item& item : items) sum += item.slice.amount / largest;
    int index = 0;
    for (Item& item : items) {
        item.slice.percentage = item.slice.amount / largest / sum * whole;
        item.slice.start = start;
        item.slice.index = index++;
        start += item.slice.percentage;
    }
}

/// One slice for all that are too small to be told apart.
void MergeOthers(const PieSeries& series, std::vector<Item>& items) {
    double threshold = series.OtherThreshold();
    if (threshold <= 0) return;
    Item others;
    std::erase_if(items, [&](const Item& item) {
        double size = series.IsOtherThresholdPercent() ? item.slice.percentage : item.slice.amount;
        if (size <= threshold) others.slice.amount += item.slice.amount;
        return size <= threshold;
    });
    if (others.slice.amount == 0) return;
    others.slice.title = SR::GetString(SRName::UIOtherPieSliceLabel);
    others.slice.value = others.slice.amount;
    items.push_back(std::move(others));
    ShareOut(items, 0, 1);
}

std::u16string TextOf(const PieSliceInfo& slice, const Ref<const PieSeries::LabelFunction>& function,
                      const std::u16string& format) {
    if (function) return (*function)(slice.percentage, slice.value, slice.title);
    return FormatPercentage(format, {slice.percentage, slice.value, slice.title});
}

}  // namespace

std::vector<PieRing> CreatePieRings(const PieSeries& series) {
    auto items = ReadSlices(series.ItemsSource(), series.SliceValuePath(), series.SliceTitlePath());
    ShareOut(items, 0, 1);
    MergeOthers(series, items);
    PieRing ring{&series, false, std::max(0.0, series.Length()), {}};
    PieRing children{&series, true, std::max(0.0, series.ChildrenLength()), {}};
    for (const Item& item : items) {
        ring.slices.push_back(item.slice);
        if (!series.ChildrenPath() || item.item.IsNull()) continue;
        Value inner = plotting::PropertyPathParser(series.ChildrenPath()).GetValue(item.item);
        auto innerItems = ReadSlices(inner, series.ChildSliceValuePath(), series.ChildSliceTitlePath());
        ShareOut(innerItems, item.slice.start, item.slice.percentage);
        for (Item& child : innerItems) {
            child.slice.parentIndex = item.slice.index;
            children.slices.push_back(std::move(child.slice));
        }
    }
    std::vector<PieRing> rings = {std::move(ring)};
    if (!children.slices.empty()) {
        bool isInside = series.ChildrenPosition() == PieSeriesChildPosition::Inside;
        rings.insert(isInside ? rings.begin() : rings.end(), std::move(children));
    }
    return rings;
}

Ref<platform::Brush> PieRing::LabelBrush() const {
    auto own = isOfChildren ? series->ChildLabelBrush() : nullptr;
    return own ? own : series->LabelBrush();
}

Ref<const platform::Style> PieRing::LabelStyle() const {
    auto own = isOfChildren ? series->ChildLabelStyle() : nullptr;
    return own ? own : series->LabelStyle();
}

std::u16string PieRing::LabelOf(const PieSliceInfo& slice) const {
    auto format = isOfChildren ? series->ChildSliceLabelFormat() : series->SliceLabelFormat();
    return TextOf(slice, isOfChildren ? series->ChildSliceLabelFunc() : series->SliceLabelFunc(),
                  format.empty() ? u"{0:P0}" : format);
}

std::u16string PieRing::ToolTipOf(const PieSliceInfo& slice) const {
    return TextOf(slice, isOfChildren ? series->ChildSliceToolTipFunc() : series->SliceToolTipFunc(),
                  isOfChildren ? series->ChildSliceToolTipFormat() : series->SliceToolTipFormat());
}

Ref<const platform::Style> PieRing::StyleOf(const PieSliceInfo& slice, int parentCount) const {
    auto selector = series->SliceStyleSelector();
    if (!selector) return nullptr;
    if (!isOfChildren) return selector->SelectPieSliceStyle(slice.index, static_cast<int>(slices.size()), nullptr);
    auto count = std::ranges::count(slices, slice.parentIndex, &PieSliceInfo::parentIndex);
    return selector->SelectChildPieSliceStyle(slice.index, static_cast<int>(count), slice.parentIndex, parentCount, nullptr);
}

}  // namespace veltramond::charts
