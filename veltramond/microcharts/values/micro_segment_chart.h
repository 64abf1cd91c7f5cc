#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

namespace veltramond::platform {
class ItemsControl;
class ItemsPanelTemplate;
}  // namespace veltramond::platform

namespace veltramond::ui {
class DelegateCommand;
}

namespace veltramond::microcharts {

/// One of the segments. Its data context is its number, from 1. Visual states: Highlighted, Unhighlighted.
class MicroSegmentChartItem : public platform::Control {
    CLASS(MicroSegmentChartItem, platform::Control)
public:
    PROPERTY(bool, IsHighlighted)
    /// For the template.
    PROPERTY(Ref<platform::Brush>, HighlightedBackground)

protected:
    void OnApplyTemplate() override;

private:
    void UpdateVisualState();
};

/// Some of a number of things, as a row of segments: 3 of 5. Template part: "PART_ItemsControl".
class MicroSegmentChart : public platform::Control {
    CLASS(MicroSegmentChart, platform::Control)
public:
    using DependencyObject::SetValue;
    /// Less than nothing counts as nothing, and more than the total as all.
    PROPERTY(int, Value)
    PROPERTY(int, Total)
    // For the template
    PROPERTY(Ref<const platform::Style>, ItemContainerStyle)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, ItemsPanel)

    Ref<ui::DelegateCommand> DecreaseCommand() const { return decreaseCommand; }
    Ref<ui::DelegateCommand> IncreaseCommand() const { return increaseCommand; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    int ResolvedTotal() const;
    int ResolvedValue() const;
    void Refresh();

    using ItemCollection = ui::DeferrableObservableCollection<Ref<MicroSegmentChartItem>>;
    Ref<ItemCollection> items;  // null without a template
    Ref<platform::ItemsControl> itemsControl;
    Ref<ui::DelegateCommand> decreaseCommand;
    Ref<ui::DelegateCommand> increaseCommand;
};

}  // namespace veltramond::microcharts
