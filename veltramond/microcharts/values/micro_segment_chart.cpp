/*
 * Shows a value out of a total as highlighted segments, and offers commands that step the value
 * down and up. Refresh is the centre: it fits the list of segments to the total, highlights the
 * first ones and has both commands checked again. It runs on each change of Value or Total and
 * whenever a template is applied. All of this works with the resolved numbers, not with the raw
 * properties.
 */
#include "veltramond/microcharts/values/micro_segment_chart.h"

#include "veltramond/microcharts/primitives/micro_chart_automation_peer.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroSegmentChartItem, IsHighlighted, false, Affects::Nothing, &MicroSegmentChartItem::UpdateVisualState)
DEFINE_PROPERTY(MicroSegmentChartItem, HighlightedBackground, nullptr)
DEFINE_PROPERTY(MicroSegmentChart, Value, 0, Affects::Nothing, &MicroSegmentChart::Refresh)
DEFINE_PROPERTY(MicroSegmentChart, Total, 10, Affects::Nothing, &MicroSegmentChart::Refresh)
DEFINE_PROPERTY(MicroSegmentChart, ItemContainerStyle, nullptr)
DEFINE_PROPERTY(MicroSegmentChart, ItemsPanel, nullptr)

void MicroSegmentChartItem::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The states belong to the template, so a new one has to be put into the current state.
    UpdateVisualState();
}

void MicroSegmentChartItem::UpdateVisualState() {
    platform::VisualStateManager::GoToState(*this, IsHighlighted() ? u"Highlighted" : u"Unhighlighted", true);
}

void MicroSegmentChart::OnConstructed() {
    Control::OnConstructed();
    auto self = RefTo(this);
    // Both commands must exist before Refresh runs, since it calls them without a null check. They
    // step from the resolved value: with a Value of 15 and a Total of 10, one decrease gives 9.
    decreaseCommand = Make<ui::DelegateCommand>(
        self, [this](auto&) { ChangeValue(ValueProperty(), ResolvedValue() - 1); },
        [this](auto&) { return ResolvedValue() > 0; });
    increaseCommand = Make<ui::DelegateCommand>(
        self, [this](auto&) { ChangeValue(ValueProperty(), ResolvedValue() + 1); },
        [this](auto&) { return ResolvedValue() < ResolvedTotal(); });
}

void MicroSegmentChart::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The former control gives up its segments before a new collection takes their place.
    if (itemsControl) itemsControl->SetItemsSource(nullptr);
    itemsControl = GetTemplateChild<platform::ItemsControl>(u"PART_ItemsControl");
    items = itemsControl ? Make<ItemCollection>() : nullptr;
    // The collection is filled before the control gets to see it. Without the template part there
    // are no segments, but the commands are still brought up to date.
    Refresh();
    if (itemsControl) itemsControl->SetItemsSource(items);
}

int MicroSegmentChart::ResolvedTotal() const {
    // A negative total becomes 0. This also keeps the bounds of std::clamp in ResolvedValue in
    // order, which it requires.
    return std::max(0, Total());
}

int MicroSegmentChart::ResolvedValue() const {
    return std::clamp(Value(), 0, ResolvedTotal());
}

void MicroSegmentChart::Refresh() {
    // More than any screen has room for. A total that is no count must not stop the window.
    constexpr int MostSegments = 1000;
    if (items) {
        ui::UpdateBatch batch(*items);
        // Segments are added and removed at the end, so those that stay keep their numbers. Going
        // from 3 to 5 adds the numbers 4 and 5.
        int count = std::min(ResolvedTotal(), MostSegments);
        while (items->Count() > count) items->RemoveAt(items->Count() - 1);
        while (items->Count() < count) {
            auto item = Make<MicroSegmentChartItem>();
            item->SetDataContext(items->Count() + 1);
            items->Add(item);
        }
        // A value of 3 highlights the indexes 0 to 2.
        for (int i = 0; i < items->Count(); ++i) (*items)[i]->SetIsHighlighted(i < ResolvedValue());
    }
    decreaseCommand->RaiseCanExecuteChanged();
    increaseCommand->RaiseCanExecuteChanged();
}

Ref<platform::AutomationPeer> MicroSegmentChart::OnCreateAutomationPeer() {
    return Make<MicroChartAutomationPeer>(*this);
}

}  // namespace veltramond::microcharts
