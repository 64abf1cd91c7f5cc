#pragma once

#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

namespace veltramond::docking {

class SplitContainerSplitter;

/// Lays out the slots of a split container, with a splitter between each two that can be seen. The workspace takes what the
/// others leave; without one they share all of it.
class SplitContainerPanel : public platform::Panel, public ui::IOrientedElement {
    CLASS(SplitContainerPanel, platform::Panel)
public:
    static const platform::DependencyProperty& OrientationProperty();
    platform::Orientation Orientation() const override;
    void SetOrientation(platform::Orientation value);
    /// Along the panel, without splitters. Each layout works it out anew.
    ATTACHED_PROPERTY(double, SlotLength)
    /// The container keeps them equal to its children.
    ui::DeferrableObservableCollection<Ref<platform::UIElement>>& SlotElements() { return slotElements; }

    /// Those with windows or the workspace in them.
    std::vector<Ref<platform::UIElement>> GetVisibleSlotElements() const;
    docking::DockSite* GetDockSite() const;
    double GetSplitterExtent() const;
    Size GetTotalDockedSize() const;
    Size GetTotalMinimumSize() const;
    Size GetTotalMaximumSize() const;
    /// Lets the nodes of the layout remember the sizes that they have now.
    void UpdateContainerDockedSizesRecursively();
    /// The nodes take the sizes that they would have in a panel of this length.
    void ShareOut(double extent);

    /// Those of one dock host look anew at how small and how large an element in them may be.
    static void InvalidateAllAround(const platform::UIElement& element);

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void OnOrientationChanged();
    void ShowSlotElements();
    void UpdateSlotLengths(const std::vector<Ref<platform::UIElement>>& visible, double extent);
    void PlaceSplitters(const std::vector<Ref<platform::UIElement>>& visible);
    /// At a distance from the start, over the whole panel across.
    Rect SlotAt(double offset, double length, double ascent) const;

    Subscription slotElementsChanged;
    ui::DeferrableObservableCollection<Ref<platform::UIElement>> slotElements;
    std::vector<Ref<SplitContainerSplitter>> splitters;
};

}  // namespace veltramond::docking
