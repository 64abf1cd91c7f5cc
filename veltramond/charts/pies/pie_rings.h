#pragma once

#include "veltramond/charts/pies/pie_series.h"

#include <vector>

namespace veltramond::charts {

/// One slice, before anybody draws it.
struct PieSliceInfo {
    std::u16string title;
    Value value;
    /// Of all those that are too small for slices of their own.
    bool isOther = false;
    // One of each, or of each of the others
    std::vector<Value> originalItems = {};
    std::vector<Value> values = {};
    double amount = 0;
    double percentage = 0;  // of the whole pie, from 0 to 1
    double start = 0;       // the same, from the top on
    int index = 0;
    int parentIndex = -1;  // of the slice that this one belongs to

    double End() const { return start + percentage; }
    double Middle() const { return start + percentage / 2; }
};

/// The slices of a series, or those inside its slices.
struct PieRing {
    const PieSeries* series;
    bool isOfChildren;
    double length;
    std::vector<PieSliceInfo> slices;

    // As the series has it for these slices
    bool AreLabelsVisible() const { return isOfChildren ? series->AreChildLabelsVisible() : series->AreLabelsVisible(); }
    PieSliceLabelPosition LabelPosition() const {
        return isOfChildren ? series->ChildLabelPosition() : series->LabelPosition();
    }
    bool IsVisibleInLegend() const {
        return isOfChildren ? series->AreChildrenVisibleInLegend() : series->IsVisibleInLegend();
    }
    Ref<platform::Brush> LabelBrush() const;
    Ref<const platform::Style> LabelStyle() const;
    std::u16string LabelOf(const PieSliceInfo& slice) const;
    /// Empty for none.
    std::u16string ToolTipOf(const PieSliceInfo& slice) const;
    Ref<const platform::Style> StyleOf(const PieSliceInfo& slice, int parentCount) const;
};

/// Reads the items of a series: one ring, or two with the items inside them. The inner one comes first.
std::vector<PieRing> CreatePieRings(const PieSeries& series);

}  // namespace veltramond::charts
