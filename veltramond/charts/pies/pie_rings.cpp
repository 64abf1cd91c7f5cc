/*
 * Turns the items of a series into rings of slices that know their share of the pie and where it
 * starts. CreatePieRings reads the amounts, shares out the full turn, merges the small slices and
 * then divides the turn of each remaining slice among the items inside it. Shares and starts are
 * fractions of the whole pie, for children as well. The methods of PieRing choose between the
 * settings of the series for its slices and those for their children.
 */
#include "veltramond/charts/pies/pie_rings.h"

#include "veltramond/charts/percentage_text.h"
#include "veltramond/charts/string_resources.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/xy_data_points.h"

#include <algorithm>

namespace veltramond::charts {
namespace {

/// The slices of a list, which share a part of the pie. What is no amount has none.
std::vector<PieSliceInfo> ReadSlices(const Value& source, const std::optional<std::u16string>& valuePath,
                                     const std::optional<std::u16string>& titlePath) {
    // Titles are read as x and amounts as y.
    plotting::XYDataPointCollectionView points(source, {.xPath = titlePath, .yPath = valuePath});
    std::vector<PieSliceInfo> slices;
    for (const auto& point : points) {
        // Written as a negation so that NaN is left out as well as zero and negative amounts;
        // ShareOut can then divide by the largest.
        if (!(point.yValue > 0)) continue;
        Value title = titlePath ? points.XValue(point) : Value();
        Value value = points.YValue(point);
        slices.push_back({.title = FormatPercentage(u"{0}", {title}),
                          .value = value,
                          .originalItems = {points.OriginalValue(point)},
                          .values = {value},
                          .amount = point.yValue});
    }
    return slices;
}

void ShareOut(std::vector<PieSliceInfo>& slices, double start, double whole) {
    // Parts of the largest, since the sum of huge amounts is no number.
    double largest = 0;
    for (const auto& slice : slices) largest = std::max(largest, slice.amount);
    double sum = 0;
    for (const auto& slice : slices) sum += slice.amount / largest;
    int index = 0;
    for (auto& slice : slices) {
        // Amounts of 30 and 10 that share 0.25 from 0.5 on are parts of 1 and 1/3. They get 0.1875
        // and 0.0625, and start at 0.5 and 0.6875. An empty list is never divided by anything, as
        // no loop runs.
        slice.percentage = slice.amount / largest / sum * whole;
        slice.start = start;
        slice.index = index++;
        start += slice.percentage;
    }
}

/// One slice for all that are too small to be told apart.
void MergeOthers(const PieSeries& series, std::vector<PieSliceInfo>& slices) {
    double threshold = series.OtherThreshold();
    if (threshold <= 0) return;
    PieSliceInfo others{.isOther = true};
    // The condition also collects what it removes, which works because it is asked exactly once
    // for each slice. It reads percentages, so ShareOut has to come before.
    std::erase_if(slices, [&](const PieSliceInfo& slice) {
        // A percentage here is a fraction: a threshold of 0.05 stands for 5%. A slice that just
        // equals the threshold is merged, too.
        double size = series.IsOtherThresholdPercent() ? slice.percentage : slice.amount;
        if (size > threshold) return false;
        others.amount += slice.amount;
        others.originalItems.push_back(slice.originalItems.front());
        others.values.push_back(slice.value);
        return true;
    });
    // Amounts are greater than 0, so a sum of 0 means that nothing was merged.
    if (others.amount == 0) return;
    others.title = SR::GetString(SRName::UIOtherPieSliceLabel);
    others.value = others.amount;
    slices.push_back(std::move(others));
    // Removing slices left gaps in the starts and indices. The merged slice comes last, however
    // large it is.
    ShareOut(slices, 0, 1);
}

std::u16string TextOf(const PieSliceInfo& slice, const Ref<const PieSeries::LabelFunction>& function,
                      const std::u16string& format) {
    // A function wins over the format. Both get the share, the value and the title, in this order.
    if (function) return (*function)(slice.percentage, slice.value, slice.title);
    return FormatPercentage(format, {slice.percentage, slice.value, slice.title});
}

}  // namespace

std::vector<PieRing> CreatePieRings(const PieSeries& series) {
    // A negative length would take breadth from the other rings, so it counts as 0.
    PieRing ring{&series, false, std::max(0.0, series.Length()), {}};
    PieRing children{&series, true, std::max(0.0, series.ChildrenLength()), {}};
    ring.slices = ReadSlices(series.ItemsSource(), series.SliceValuePath(), series.SliceTitlePath());
    ShareOut(ring.slices, 0, 1);
    MergeOthers(series, ring.slices);
    for (const auto& slice : ring.slices) {
        // A merged slice stands for several items, so there is no single one to read children
        // from. The others have exactly one original item.
        if (!series.ChildrenPath() || slice.isOther) continue;
        Value inner = plotting::PropertyPathParser(series.ChildrenPath()).GetValue(slice.originalItems.front());
        auto innerSlices = ReadSlices(inner, series.ChildSliceValuePath(), series.ChildSliceTitlePath());
        // Children fill the turn of their parent, whatever their amounts add up to. Two equal ones
        // in a parent from 0.25 to 0.75 get 0.25 each, and their indices begin at 0 again in the
        // next parent.
        ShareOut(innerSlices, slice.start, slice.percentage);
        for (auto& child : innerSlices) {
            child.parentIndex = slice.index;
            children.slices.push_back(std::move(child));
        }
    }
    std::vector<PieRing> rings = {std::move(ring)};
    // An empty ring would still take its length from the radius.
    if (!children.slices.empty()) {
        bool isInside = series.ChildrenPosition() == PieSeriesChildPosition::Inside;
        rings.insert(isInside ? rings.begin() : rings.end(), std::move(children));
    }
    return rings;
}

Ref<platform::Brush> PieRing::LabelBrush() const {
    // Without a brush of their own, the children take that of the series. The style below works
    // the same way, but formats and functions have no such fallback.
    auto own = isOfChildren ? series->ChildLabelBrush() : nullptr;
    return own ? own : series->LabelBrush();
}

Ref<const platform::Style> PieRing::LabelStyle() const {
    auto own = isOfChildren ? series->ChildLabelStyle() : nullptr;
    return own ? own : series->LabelStyle();
}

std::u16string PieRing::LabelOf(const PieSliceInfo& slice) const {
    // Without a format the label is the share in whole percent: 0.25 gives 25%.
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
    // The index of a child counts within its parent, so the number that goes with it is that of
    // its siblings, not of the whole ring.
    auto count = std::ranges::count(slices, slice.parentIndex, &PieSliceInfo::parentIndex);
    return selector->SelectChildPieSliceStyle(slice.index, static_cast<int>(count), slice.parentIndex, parentCount, nullptr);
}

}  // namespace veltramond::charts
