#pragma once

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/function.h"

namespace veltramond::charts {

/// An axis for categories: each gets a place of its own, in the order in which they come. The points of one category are
/// summed up.
class XYGroupedAxis : public XYAxisBase {
    CLASS(XYGroupedAxis, XYAxisBase)
public:
    using GroupingFunction = Function<bool(const Value& group, const Value& value)>;
    using LabelFunction = Function<std::u16string(const Value& group)>;
    using SortingFunction = Function<int(const Value& first, const Value& second)>;

    /// Whether a value belongs to a group that another one has begun. Null for equal ones.
    PROPERTY(Ref<const GroupingFunction>, GroupingFunc)
    /// Null for the value as text.
    PROPERTY(Ref<const LabelFunction>, LabelFunc)
    /// Negative when the first group comes before the second.
    PROPERTY(Ref<const SortingFunction>, SortingFunc)

    bool CanShow(const Type&) const override { return true; }
    std::unique_ptr<XYAxisPlotterBase> CreatePlotter(bool isXAxis) const override;
};

}  // namespace veltramond::charts
