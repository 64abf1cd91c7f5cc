/*
 * Gives each category a slot of its own. MakeSlots has to run first: it gathers the distinct
 * values of all series into groups and sorts them if there is a function for it. After that,
 * places and ticks are only looked up, and the functions for grouping and sorting are not asked
 * again.
 */
#include "veltramond/charts/axes/grouped_axis.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/charts/axes/axis_plotter.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <unordered_map>

namespace veltramond::charts {

DEFINE_PROPERTY(XYGroupedAxis, GroupingFunc, nullptr)
DEFINE_PROPERTY(XYGroupedAxis, LabelFunc, nullptr)
DEFINE_PROPERTY(XYGroupedAxis, SortingFunc, nullptr)

namespace {

class GroupedPlotter : public XYAxisPlotterBase {
public:
    GroupedPlotter(const XYGroupedAxis& axis, bool isXAxis) : XYAxisPlotterBase(axis, isXAxis), axis(axis) {}

    void MakeSlots(std::span<const Points* const> series, std::span<const Points* const>) override {
        for (const auto* points : series) {
            for (const auto& point : *points) Add(ValueOf(*points, point));
        }
        if (auto compare = axis.SortingFunc()) Sort(*compare);
    }
    int SlotCount() const override { return static_cast<int>(groups.size()); }
    int FindSlot(const Points& points, const plotting::XYDataPoint& point) const override {
        return SlotOf(ValueOf(points, point));
    }
    bool IsGrouped() const override { return true; }
    /// As the axis of the values it has a group for each that it is told of.
    void Include(const Points::Extent&) override {}

    double GetPositionForValue(double number) const override { return GetPositionForValue(Value(number)); }
    double GetPositionForValue(const Value& value) const override {
        int slot = SlotOf(value);
        return slot < 0 ? Missing : GetSlotPosition(slot);
    }
    // Null is never among the slots, so its position is missing and GetBaselinePosition falls back
    // to an edge: 0 for the x axis, Length() for the other.
    Value Baseline() const override { return nullptr; }

    std::vector<AxisTick> TickMajorPositions() const override { return MakeSlotTicks(); }

protected:
    AxisTick GetTickForSlot(int slot) const override { return {GetSlotPosition(slot), LabelOf(groups[slot])}; }
    // With 12, NextRound thins out labels to every 2nd, 3rd, 4th, 6th and 12th, then every 24th,
    // 60th and 120th.
    int TicksInWhole() const override { return 12; }
    /// Reads like a list: the first group stands at the top.
    bool RunsUp() const override { return false; }

private:
    std::u16string LabelOf(const Value& group) const {
        if (auto label = axis.LabelFunc()) return (*label)(group);
        auto format = axis.LabelFormat();
        const auto& culture = base::Culture::Current();
        return format.empty() ? base::FormatValue(group, u"", culture)
                              : base::FormatComposite(format, {group, group, group}, culture);
    }
    Value ValueOf(const Points& points, const plotting::XYDataPoint& point) const {
        return IsXAxis() ? points.XValue(point) : points.YValue(point);
    }

    void Add(const Value& value) {
        // A value keeps the slot it first got, and null gets none. If apple begins a group and
        // avocado belongs to it, both map to slot 0 while groups holds apple alone; banana then
        // opens slot 1.
        if (value.IsNull() || slots.contains(value)) return;
        int slot = FindGroup(value);
        if (slot == SlotCount()) groups.push_back(value);
        slots[value] = slot;
    }
    int FindGroup(const Value& value) const {
        // A result of SlotCount() means that no group fits, and it is also the index that the new
        // one gets. Without a function every value is new here, as Add has already turned away
        // those it knows.
        auto isGrouped = axis.GroupingFunc();
        if (!isGrouped) return SlotCount();
        auto belongs = [&](const Value& group) { return (*isGrouped)(group, value); };
        return static_cast<int>(std::ranges::find_if(groups, belongs) - groups.begin());
    }
    int SlotOf(const Value& value) const {
        auto entry = slots.find(value);
        return entry == slots.end() ? -1 : entry->second;
    }

    void Sort(const XYGroupedAxis::SortingFunction& compare) {
        // By hand: a function that contradicts itself must not lead astray.
        std::vector<int> order;
        // Each group moves up past those that compare greater, so equal ones stay in the order in
        // which they came.
        for (int slot = 0; slot < SlotCount(); ++slot) {
            auto place = order.end();
            while (place != order.begin() && compare(groups[*(place - 1)], groups[slot]) > 0) --place;
            order.insert(place, slot);
        }
        std::vector<Value> sorted;
        // The reverse of order, so that the entries in slots can follow their groups. For c, a, b
        // the order is 1, 2, 0 and the new slots are 2, 0, 1.
        std::vector<int> newSlots(order.size());
        for (int slot : order) {
            newSlots[slot] = static_cast<int>(sorted.size());
            sorted.push_back(groups[slot]);
        }
        groups = std::move(sorted);
        for (auto& [value, slot] : slots) slot = newSlots[slot];
    }

    const XYGroupedAxis& axis;
    std::vector<Value> groups;
    std::unordered_map<Value, int> slots;
};

}  // namespace

std::unique_ptr<XYAxisPlotterBase> XYGroupedAxis::CreatePlotter(bool isXAxis) const {
    return std::make_unique<GroupedPlotter>(*this, isXAxis);
}

}  // namespace veltramond::charts
