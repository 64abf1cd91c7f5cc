#pragma once

#include "veltramond/charts/function.h"
#include "veltramond/charts/palettes/pie_slice_style_selector.h"
#include "veltramond/platform/elements/control.h"

#include <optional>
#include <string>

namespace veltramond::charts {

/// Beside the pie, with a line to the slice, or in the slice itself.
enum class PieSliceLabelPosition { Inside = 0, Sides = 1 };
/// What becomes of a label that is larger than its slice.
enum class PieSliceLabelInsideFitMode { None = 0, Hide = 1 };
enum class PieSeriesChildPosition { Inside = 0, Outside = 1 };

/// One ring of a pie: where its slices come from, and what is written on them. Its items may have items of their own, which
/// make another ring.
class PieSeries : public platform::Control {
    CLASS(PieSeries, platform::Control)
public:
    /// Any list, followed if it tells of its changes, or text such as "1;2;3.5". What is no number above 0 has no slice.
    PROPERTY(Value, ItemsSource)
    PROPERTY(std::optional<std::u16string>, SliceValuePath)
    PROPERTY(std::optional<std::u16string>, SliceTitlePath)
    PROPERTY(Ref<PieSliceStyleSelector>, SliceStyleSelector)
    /// The width of the ring, compared with the others.
    PROPERTY(double, Length)

    /// Slices of this share or less (of this value, if it is no percentage) become one. 0 keeps all.
    PROPERTY(double, OtherThreshold)
    PROPERTY(bool, IsOtherThresholdPercent)

    // Labels. Formats and functions get the share, the value and the title.
    using LabelFunction = Function<std::u16string(double percentage, const Value& value, const std::u16string& title)>;
    PROPERTY(bool, AreLabelsVisible)
    PROPERTY(PieSliceLabelPosition, LabelPosition)
    PROPERTY(PieSliceLabelInsideFitMode, LabelInsideFitMode)
    PROPERTY(std::u16string, SliceLabelFormat)
    PROPERTY(Ref<const LabelFunction>, SliceLabelFunc)
    PROPERTY(Ref<platform::Brush>, LabelBrush)
    /// For a TextBlock.
    PROPERTY(Ref<const platform::Style>, LabelStyle)
    // Without either there is no tool tip.
    PROPERTY(std::u16string, SliceToolTipFormat)
    PROPERTY(Ref<const LabelFunction>, SliceToolTipFunc)
    PROPERTY(bool, IsVisibleInLegend)

    // The items inside the items
    PROPERTY(std::optional<std::u16string>, ChildrenPath)
    PROPERTY(PieSeriesChildPosition, ChildrenPosition)
    PROPERTY(double, ChildrenLength)
    PROPERTY(std::optional<std::u16string>, ChildSliceValuePath)
    PROPERTY(std::optional<std::u16string>, ChildSliceTitlePath)
    PROPERTY(bool, AreChildLabelsVisible)
    PROPERTY(PieSliceLabelPosition, ChildLabelPosition)
    PROPERTY(std::u16string, ChildSliceLabelFormat)
    PROPERTY(Ref<const LabelFunction>, ChildSliceLabelFunc)
    // Null for those of the slices around them.
    PROPERTY(Ref<platform::Brush>, ChildLabelBrush)
    PROPERTY(Ref<const platform::Style>, ChildLabelStyle)
    PROPERTY(std::u16string, ChildSliceToolTipFormat)
    PROPERTY(Ref<const LabelFunction>, ChildSliceToolTipFunc)
    PROPERTY(bool, AreChildrenVisibleInLegend)

    /// After each change of the series or its items.
    Event<PieSeries&, const base::EventArgs&>& Refresh() { return refresh; }

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void FollowItems();
    void FollowSelector();

    Subscription itemsChanged;
    Subscription selectorChanged;
    Event<PieSeries&, const base::EventArgs&> refresh;
};

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::PieSliceLabelPosition, u"PieSliceLabelPosition", {u"Inside", 0}, {u"Sides", 1})
ENUMERATION(veltramond::charts::PieSliceLabelInsideFitMode, u"PieSliceLabelInsideFitMode", {u"None", 0}, {u"Hide", 1})
ENUMERATION(veltramond::charts::PieSeriesChildPosition, u"PieSeriesChildPosition", {u"Inside", 0}, {u"Outside", 1})
