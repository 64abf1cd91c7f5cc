/*
 * Turns the pointer positions of a splitter drag into new sizes for what lies beside the splitter.
 * The base class measures the distance from the starting point, limits it to the room found at the
 * start, and decides when it is applied; the two derived classes know how to find that room and
 * how to apply a distance. One shares a fixed total between two neighbours in a split container,
 * the other resizes a single auto-hide container. Start has to come first, as the room is zero
 * until then and every distance would be clamped to 0.
 */
#include "veltramond/docking/logic/split_drag_processor.h"

#include "veltramond/base/rounding.h"
#include "veltramond/docking/layout/dock_host.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/split_container_panel.h"

#include <algorithm>

namespace veltramond::docking {
namespace {

/// How far a splitter may go.
struct Room {
    // Both are distances of zero or more from the starting place, backward being the one towards
    // smaller coordinates.
    double backward = 0;
    double forward = 0;
};

/// Applies each step at once, or shows where the splitter will go and applies the last one.
class SplitDragProcessorBase : public ISplitDragProcessor {
public:
    // The splitter is held by plain reference and has to outlive the drag.
    SplitDragProcessorBase(ISplitter& splitter, bool useLiveSplitting)
        : splitter(splitter), useLiveSplitting(useLiveSplitting) {}

    void Start(Point location) final {
        start = splitter.GetLocationExtent(location);
        // Asked for here and not in the constructor, where a virtual call wouldn't reach the
        // derived class.
        room = FindRoom();
        splitter.SetIsHighlighted(!useLiveSplitting);
    }
    void Adjust(Point location) final {
        double delta = DeltaTo(location);
        // Rounding and clamping let many pointer moves end in the same delta, and these need no
        // new layout.
        if (delta == lastDelta) return;
        lastDelta = delta;
        if (useLiveSplitting) {
            ApplySplitChange(delta);
        } else {
            splitter.SetTranslationOffset(delta);
        }
    }
    void Stop(Point location) final { StopAt(DeltaTo(location)); }
    // Distances count from the start and don't add up, so 0 also undoes the steps of live
    // splitting.
    void Cancel() final { StopAt(0); }

protected:
    // The result becomes the limits of std::clamp, so neither number may be negative.
    virtual Room FindRoom() const = 0;
    /// From the sizes at the start.
    virtual void ApplySplitChange(double delta) = 0;

    ISplitter& splitter;

private:
    void StopAt(double delta) {
        splitter.SetIsHighlighted(false);
        splitter.SetTranslationOffset(0);
        // Applied without a look at lastDelta, because with a preview no step has reached the
        // sizes yet.
        ApplySplitChange(delta);
    }
    double DeltaTo(Point location) const {
        // With a start of 200 and 30 of room forward, a pointer at 250.4 gives 50, which is cut to
        // 30. The limits aren't rounded, so at either end the delta can be fractional.
        double delta = base::RoundHalfToEven(splitter.GetLocationExtent(location) - start);
        return std::clamp(delta, -room.backward, room.forward);
    }

    bool useLiveSplitting;
    double start = 0;
    double lastDelta = 0;
    Room room;
};

class SplitContainerSplitDragProcessor final : public SplitDragProcessorBase {
public:
    SplitContainerSplitDragProcessor(const Ref<SplitContainerPanel>& panel, ISplitter& splitter, bool useLiveSplitting)
        : SplitDragProcessorBase(splitter, useLiveSplitting),
          panel(panel),
          before(splitter.ElementBefore()),
          after(splitter.ElementAfter()) {
        // Kept unchanged for the whole drag, as each step is computed from these lengths.
        if (before) lengthBefore = SplitContainerPanel::GetSlotLength(*before);
        if (after) lengthAfter = SplitContainerPanel::GetSlotLength(*after);
    }

    platform::FrameworkElement& TargetElement() const override { return *panel; }

protected:
    Room FindRoom() const override {
        auto* nodeBefore = dynamic_cast<const IHierarchyContainer*>(before.get());
        auto* nodeAfter = dynamic_cast<const IHierarchyContainer*>(after.get());
        // The cast of a null neighbour is null too, so a splitter at the edge gets no room and
        // stays where it is.
        if (!nodeBefore || !nodeAfter) return {};
        auto shrink = [this](const IHierarchyContainer& node, double length) {
            return std::max(0.0, length - splitter.GetSizeExtent(node.MinSize()));
        };
        auto grow = [this](const IHierarchyContainer& node, double length) {
            return std::max(0.0, splitter.GetSizeExtent(node.MaxSize()) - length);
        };
        // A move takes from one side what it gives to the other, so the tighter limit counts. With
        // 200 before (least 50) and 300 after (most 400), backward is min(150, 100) = 100.
        return {std::min(shrink(*nodeBefore, lengthBefore), grow(*nodeAfter, lengthAfter)),
                std::min(shrink(*nodeAfter, lengthAfter), grow(*nodeBefore, lengthBefore))};
    }
    void ApplySplitChange(double delta) override {
        if (!before || !after) return;
        // What one slot gains the other loses, so their sum stays the same.
        SplitContainerPanel::SetSlotLength(*before, lengthBefore + delta);
        SplitContainerPanel::SetSlotLength(*after, lengthAfter - delta);
        panel->UpdateContainerDockedSizesRecursively();
        panel->InvalidateMeasure();
        panel->InvalidateArrange();
    }

private:
    Ref<SplitContainerPanel> panel;
    Ref<platform::UIElement> before;
    Ref<platform::UIElement> after;
    double lengthBefore = 0;
    double lengthAfter = 0;
};

class AutoHideContainerSplitDragProcessor final : public SplitDragProcessorBase {
public:
    AutoHideContainerSplitDragProcessor(const Ref<DockHost>& dockHost, ISplitter& splitter, Side side, bool useLiveSplitting)
        : SplitDragProcessorBase(splitter, useLiveSplitting),
          dockHost(dockHost),
          container(base::As<ToolWindowContainer>(splitter.ElementBefore())),
          side(side) {
        if (container) length = splitter.GetSizeExtent(container->RenderSize());
    }

    platform::FrameworkElement& TargetElement() const override {
        // The same element serves for the pointer locations and, in FindRoom, for the space
        // available.
        if (dockHost->ContentHost()) return *dockHost->ContentHost();
        return *dockHost;
    }

protected:
    Room FindRoom() const override {
        auto selected = container ? container->SelectedWindow() : nullptr;
        if (!selected) return {};
        double most = splitter.GetSizeExtent(TargetElement().RenderSize()) - AutoHidePopupPanel::AutoHideDragPadding -
                      splitter.GetSizeExtent(splitter.GetBounds());
        // Caps a size limit at the space that the host can offer, and at 0 if the host is too
        // small for the padding and the splitter.
        auto limited = [&](Size size) { return std::max(0.0, std::min(most, splitter.GetSizeExtent(size))); };
        double shrink = std::max(0.0, length - limited(selected->ContainerMinSizeResolved()));
        double grow = std::max(0.0, limited(selected->ContainerMaxSizeResolved()) - length);
        // On a leading side a move forward makes the container larger, on the others smaller, so
        // the two swap. With a length of 300 and limits of 100 and 700, a leading side gets {200,
        // 400} and the others {400, 200}.
        return IsLeading(side) ? Room{shrink, grow} : Room{grow, shrink};
    }
    void ApplySplitChange(double delta) override {
        if (!container) return;
        double extent = std::max(0.0, length + (IsLeading(side) ? delta : -delta));
        // Only the extent along the drag changes; the other dimension of the stored size is passed
        // through.
        container->SetAutoHideSize(splitter.CreateSize(extent, splitter.GetSizeAscent(container->AutoHideSize())));
        dockHost->AutoHidePopupPanel()->NotifyContainerResized();
    }

private:
    Ref<DockHost> dockHost;
    Ref<ToolWindowContainer> container;
    Side side;
    double length = 0;
};

}  // namespace

std::unique_ptr<ISplitDragProcessor> MakeSplitContainerSplitDragProcessor(const Ref<SplitContainerPanel>& panel,
                                                                          ISplitter& splitter, bool useLiveSplitting) {
    return std::make_unique<SplitContainerSplitDragProcessor>(panel, splitter, useLiveSplitting);
}

std::unique_ptr<ISplitDragProcessor> MakeAutoHideContainerSplitDragProcessor(const Ref<DockHost>& dockHost,
                                                                             ISplitter& splitter, Side side,
                                                                             bool useLiveSplitting) {
    return std::make_unique<AutoHideContainerSplitDragProcessor>(dockHost, splitter, side, useLiveSplitting);
}

}  // namespace veltramond::docking
