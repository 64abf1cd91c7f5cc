#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/docking/layout/layout_part.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"

#include <algorithm>
#include <optional>
#include <span>

namespace veltramond::docking {

/// Lays out nodes side by side, with splitters between them. Its template part "PART_Panel" does the drawing.
class SplitContainer : public LayoutControl<platform::Control>,
                       public virtual IHierarchyContainer,
                       public ui::IOrientedElement {
    CLASS(SplitContainer, platform::Control)
public:
    static constexpr double DefaultSplitterSize = 5;

    /// Cannot be cleared at once: each child gives its room to the others.
    class ChildCollection : public base::ObservableCollection<Ref<platform::FrameworkElement>> {
        CLASS(ChildCollection, base::ObservableCollection<Ref<platform::FrameworkElement>>)
    protected:
        void ClearItems() override;
    };

    ~SplitContainer() override;

    static const platform::DependencyProperty& OrientationProperty();
    platform::Orientation Orientation() const override;
    void SetOrientation(platform::Orientation value);
    /// Each one an IHierarchyContainer.
    ChildCollection& Children() { return children; }
    docking::DockHost* GetDockHost() const override { return dockHost; }
    docking::DockSite* GetDockSite() const;
    /// Gives the room to the visible children by these parts. All must be above 0; missing ones count as 1.
    void ResizeSlots(std::span<const double> desiredRatios);
    std::u16string ToString() const;

    // For the rest of the library
    const Ref<SplitContainerPanel>& Panel() const { return panel; }
    /// Makes room for the child by taking from the others; from the workspace first.
    void InsertChild(int index, const Ref<platform::FrameworkElement>& child);
    struct Slot {
        double start;
        double length;
    };
    /// Where a new child next to a visible one will lie. It gets the length if there is room.
    Slot FindSlotBeside(const platform::Control& neighbour, bool isBefore, double length) const;
    /// The new child takes the old one's place and size.
    void SwapChild(int index, const Ref<platform::FrameworkElement>& newChild);
    /// While it is set, children that leave keep their dock host.
    bool IgnoresChildDockHostClearing() const { return ignoresChildDockHostClearing; }
    void SetIgnoresChildDockHostClearing(bool value) { ignoresChildDockHostClearing = value; }

    struct Place {
        Ref<SplitContainer> container;
        Ref<platform::Control> child;  // the node itself, or what it stands in
    };
    static std::optional<Place> GetParentSplitContainerData(const platform::Control& control);
    /// The next container of a kind in the whole tree of split containers around the control; null when there is none.
    template <class Container>
    static Ref<Container> FindNextContainer(const platform::Control& control, bool forward) {
        auto nodes = NodesAfter(control, forward);
        auto isWanted = [](const auto& node) {
            auto* container = dynamic_cast<const Container*>(node.get());
            return container && container->ContainsDockingWindows();
        };
        auto found = std::ranges::find_if(nodes, isWanted);
        return found == nodes.end() ? nullptr : std::dynamic_pointer_cast<Container>(*found);
    }

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    bool ContainsDockingWindows() const override;
    bool ContainsWorkspace() const override;
    Size DockedSize() const override;
    void SetDockedSize(Size value) override;
    Size MinSize() const override;
    Size MaxSize() const override;
    int GetVisibleToolWindowContainerCount() const override;
    void SetDockHost(docking::DockHost* value) override;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    /// What follows a node in the whole tree of split containers around it, or what precedes it, the nearest first.
    static std::vector<Ref<platform::FrameworkElement>> NodesAfter(const platform::Control& control, bool forward);
    void OnChildrenChanged(const base::CollectionChangedEventArgs& change);
    void SetPanel(const Ref<SplitContainerPanel>& value);
    std::vector<Ref<platform::UIElement>> VisibleChildren() const;
    double SplitterExtent() const;
    struct Share {
        IHierarchyContainer* node;
        double extent;
        double spare;
        double given = 0;
    };
    /// What is left to each of the visible children when others come.
    std::vector<Share> SharesBeside(const std::vector<Ref<platform::UIElement>>& neighbours, double wanted) const;
    void MakeRoom(const std::vector<Ref<platform::FrameworkElement>>& inserting);

    ChildCollection children;
    Subscription childrenChanged;
    docking::DockHost* dockHost = nullptr;
    Ref<SplitContainerPanel> panel;
    bool ignoresChildDockHostClearing = false;
    mutable std::optional<Size> dockedSize;
};

}  // namespace veltramond::docking
