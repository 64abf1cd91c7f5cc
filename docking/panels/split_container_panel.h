#pragma once

#include "docking/layout/hierarchy.h"
#include "platform/elements/panel.h"
#include "ui/shared/deferrable_observable_collection.h"

namespace veltramond::docking {

/// Lays out the slots of a split container, with a splitter between each two that can be seen.
class SplitContainerPanel : public platform::Panel, public ui::IOrientedElement {
    CLASS(SplitContainerPanel, platform::Panel)
public:
    static const platform::DependencyProperty& OrientationProperty();
    platform::Orientation Orientation() const override;
    void SetOrientation(platform::Orientation value);
    /// Along the panel, without splitters.
    ATTACHED_PROPERTY(double, SlotLength)
    /// The container keeps them equal to its children.
    ui::DeferrableObservableCollection<Ref<platform::UIElement>>& SlotElements() { return slotElements; }

    std::vector<Ref<platform::UIElement>> GetVisibleSlotElements() const;
    double GetSplitterExtent() const;
    Size GetTotalDockedSize() const;
    Size GetTotalMinimumSize() const;
    Size GetTotalMaximumSize() const;
    /// Lets the nodes of the layout remember the sizes that they have now.
    void UpdateContainerDockedSizesRecursively();

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    ui::DeferrableObservableCollection<Ref<platform::UIElement>> slotElements;
};

}  // namespace veltramond::docking
