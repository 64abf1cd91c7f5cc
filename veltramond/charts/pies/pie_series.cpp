/*
 * Gives each property of a pie series its default value and turns whatever may change the look of
 * the ring into one event, refresh. It is raised for a change of the series' own properties or its
 * visibility, for a change inside the list that it shows, and for a change inside its style
 * selector. The last two arrive through subscriptions, which are replaced when the property that
 * holds the list or the selector gets another value.
 */
#include "veltramond/charts/pies/pie_series.h"

#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::charts {

/// All series that say nothing share one.
static Ref<PieSliceStyleSelector> DefaultStyleSelector() {
    // Allocated at the first call and never deleted, so the shared selector is still there for
    // series that are destroyed while the program ends.
    static auto& selector = *new Ref<PieSliceStyleSelector>(Make<PieSlicePaletteStyleSelector>());
    return selector;
}

DEFINE_PROPERTY(PieSeries, ItemsSource, nullptr, platform::Affects::Nothing, &PieSeries::FollowItems)
DEFINE_PROPERTY(PieSeries, SliceValuePath, std::nullopt)
DEFINE_PROPERTY(PieSeries, SliceTitlePath, std::nullopt)
DEFINE_PROPERTY(PieSeries, SliceStyleSelector, DefaultStyleSelector(), platform::Affects::Nothing,
                &PieSeries::FollowSelector)
DEFINE_PROPERTY(PieSeries, Length, 1.0)
DEFINE_PROPERTY(PieSeries, OtherThreshold, 0.0)
DEFINE_PROPERTY(PieSeries, IsOtherThresholdPercent, true)
DEFINE_PROPERTY(PieSeries, AreLabelsVisible, false)
DEFINE_PROPERTY(PieSeries, LabelPosition, PieSliceLabelPosition::Inside)
DEFINE_PROPERTY(PieSeries, LabelInsideFitMode, PieSliceLabelInsideFitMode::Hide)
DEFINE_PROPERTY(PieSeries, SliceLabelFormat, {})
DEFINE_PROPERTY(PieSeries, SliceLabelFunc, nullptr)
DEFINE_PROPERTY(PieSeries, LabelBrush, nullptr)
DEFINE_PROPERTY(PieSeries, LabelStyle, nullptr)
DEFINE_PROPERTY(PieSeries, SliceToolTipFormat, {})
DEFINE_PROPERTY(PieSeries, SliceToolTipFunc, nullptr)
DEFINE_PROPERTY(PieSeries, IsVisibleInLegend, true)
DEFINE_PROPERTY(PieSeries, ChildrenPath, std::nullopt)
DEFINE_PROPERTY(PieSeries, ChildrenPosition, PieSeriesChildPosition::Outside)
DEFINE_PROPERTY(PieSeries, ChildrenLength, 1.0)
DEFINE_PROPERTY(PieSeries, ChildSliceValuePath, std::nullopt)
DEFINE_PROPERTY(PieSeries, ChildSliceTitlePath, std::nullopt)
DEFINE_PROPERTY(PieSeries, AreChildLabelsVisible, false)
DEFINE_PROPERTY(PieSeries, ChildLabelPosition, PieSliceLabelPosition::Inside)
DEFINE_PROPERTY(PieSeries, ChildSliceLabelFormat, {})
DEFINE_PROPERTY(PieSeries, ChildSliceLabelFunc, nullptr)
DEFINE_PROPERTY(PieSeries, ChildLabelBrush, nullptr)
DEFINE_PROPERTY(PieSeries, ChildLabelStyle, nullptr)
DEFINE_PROPERTY(PieSeries, ChildSliceToolTipFormat, {})
DEFINE_PROPERTY(PieSeries, ChildSliceToolTipFunc, nullptr)
DEFINE_PROPERTY(PieSeries, AreChildrenVisibleInLegend, false)

void PieSeries::OnConstructed() {
    Control::OnConstructed();
    // Subscribes to the selector that the series starts with. ItemsSource is null by default, so
    // there is no list to follow yet.
    FollowSelector();
}

void PieSeries::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    const auto& property = change.property;
    // Visibility is inherited, so it is named beside the test for the owner. Other inherited
    // properties raise nothing here.
    if (property == VisibilityProperty() || property.OwnerType() == StaticType()) refresh.Raise(*this, {});
}

void PieSeries::FollowItems() {
    // The former list is let go first. Null, text or a list that does not tell of changes then
    // leaves no subscription behind.
    itemsChanged.End();
    if (auto list = base::As<base::INotifyCollectionChanged>(ItemsSource().Object())) {
        itemsChanged = list->CollectionChanged().Subscribe([this](auto&, const auto&) { refresh.Raise(*this, {}); });
    }
}

void PieSeries::FollowSelector() {
    selectorChanged.End();
    if (auto selector = SliceStyleSelector()) {
        selectorChanged = selector->Changed().Subscribe([this](auto&, const auto&) { refresh.Raise(*this, {}); });
    }
}

}  // namespace veltramond::charts
