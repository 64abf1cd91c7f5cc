#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/plotting/xy_data_points.h"

#include <vector>

namespace veltramond::microcharts {

class MicroXYRange;
class MicroXYSeriesBase;

/// Says where the values of one type lie in a plot, across or up. Nobody sees it. It lives for one plot: first it learns
/// from the chart's limits, the series and the ranges what there is to show, then the plot gives it a place.
///
/// It reckons with numbers, as plotting::DataTypeHelper makes them of values.
class MicroXYAxis {
public:
    /// Null limits are found among the values. One that the type cannot hold counts as null. The scale is that of the
    /// screen.
    MicroXYAxis(const Type& type, bool isXAxis, const Value& minimum, const Value& maximum, const Value& baseline,
                double scale);

    void AddSeries(const MicroXYSeriesBase& series);
    void AddRange(const MicroXYRange& range);
    /// For series whose values along this axis are shares: the wholes that they are taken of.
    void AddPercentageStack(const plotting::XYStack& stack);

    const Type& ValueType() const { return *type; }
    double Baseline() const { return baseline; }
    double Minimum() const { return extent.minimum; }
    double Maximum() const { return extent.maximum; }

    /// Bars need slots of equal width: one for each whole number, or closer where the categories are. Months have one each,
    /// however long they are.
    double SlotCount() const;
    /// As much of a length as gives every slot the same number of whole pixels; all of it when there are more slots.
    double GetOptimalSize(double length) const;
    /// The largest length of whole pixels of the screen that is not longer.
    double FloorToPixel(double length) const;

    // In the plot
    void SetPlace(double newOffset, double newSize);
    double Start() const { return offset; }
    double End() const { return offset + size; }
    double SlotSize() const { return size / SlotCount(); }
    /// The first pixel of the slot of a category.
    double GetSlotStart(double category) const;
    /// In whole pixels, and beyond the ends for what the limits leave out. Equal values lie in the middle.
    double GetPosition(double number) const;
    /// Of a number in a stack of shares.
    double GetPercentagePosition(double category, double number) const;
    /// What a pixel stands for.
    double GetValue(double position) const;

private:
    using Extent = plotting::XYDataPointCollectionView::Extent;

    void Include(const Extent& values);
    void FindSlotStep(const MicroXYSeriesBase& series);
    double Length() const;
    /// From 0 to 1 between the ends.
    double GetPart(double number) const;
    /// Slots from the smallest category on, and back.
    double GetSlot(double number) const;
    double GetNumberAt(double slot) const;
    double GetSlotPart(double number) const;
    double HalfSlot() const;

    const Type* type;
    bool isXAxis;
    bool isMinimumSet;
    bool isMaximumSet;
    Extent extent;
    double baseline;
    bool hasSlots = false;
    bool hasBars = false;  // that grow along this axis
    double slotStep;
    struct Category {
        double number;
        double slot;
    };
    std::vector<Category> categories;  // of the bars, in their order
    double scale;
    const plotting::XYStack* percentageStack = nullptr;
    double offset = 0;
    double size = 0;
};

}  // namespace veltramond::microcharts
