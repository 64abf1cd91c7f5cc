/*
 * Lays out the slots of a split container one after the other, with a splitter in each gap. A
 * change of slotElements makes ShowSlotElements bring the children and the splitters into line and
 * ask for a new measure. Measure and arrange each work out the lengths afresh in
 * UpdateSlotLengths, which stores them in the attached SlotLength property. From there the
 * splitters are placed and the docked sizes of the slots are renewed, which are what the next
 * layout starts from. Slots with neither docking windows nor the workspace stay among the children
 * but get no length.
 */
#include "veltramond/docking/panels/split_container_panel.h"

#include "veltramond/base/rounding.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/panels/splitters.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

using platform::UIElement;

DEFINE_READABLE_PROPERTY(Ordinary, SplitContainerPanel, Orientation, platform::Orientation::Horizontal,
                         platform::Affects::Measure, &SplitContainerPanel::OnOrientationChanged)
DEFINE_ATTACHED_PROPERTY(SplitContainerPanel, SlotLength, DefaultDockedSize.width)

void SplitContainerPanel::SetOrientation(platform::Orientation value) {
    SetValue(OrientationProperty(), value);
}

void SplitContainerPanel::OnConstructed() {
    Panel::OnConstructed();
    slotElementsChanged = slotElements.CollectionChanged().Subscribe([this](auto&, auto&) { ShowSlotElements(); });
}

void SplitContainerPanel::OnOrientationChanged() {
    for (const auto& splitter : splitters) splitter->SetOrientation(Orientation());
}

/// The splitters lie above the slots.
void SplitContainerPanel::ShowSlotElements() {
    auto children = Children();
    auto isSlot = [this](const auto& child) { return slotElements.Contains(child); };
    // Runs backwards, because each removal shifts the children behind it.
    for (int i = children.Count() - 1; i >= 0; --i) {
        if (!isSlot(children[i]) && !base::As<SplitContainerSplitter>(children[i])) children.RemoveAt(i);
    }
    // After step i the first i + 1 children are the first slots in order. With children A, B,
    // splitter and slots B, C, A has gone above, B stays at 0 and C goes in at 1, before the
    // splitter. Moving a child rather than adding it anew keeps it in the tree.
    for (int i = 0; i < slotElements.Count(); ++i) {
        const auto& element = slotElements[i];
        int former = children.IndexOf(*element);
        if (former >= 0) {
            children.Move(former, i);
        } else {
            children.Insert(i, element);
        }
    }

    // Without the lower limit an empty collection would give -1, a huge number as size_t, and the
    // loop below would go on adding splitters.
    auto needed = static_cast<size_t>(std::max(0, slotElements.Count() - 1));
    while (splitters.size() > needed) {
        children.Remove(*splitters.back());
        splitters.pop_back();
    }
    while (splitters.size() < needed) {
        auto splitter = Make<SplitContainerSplitter>();
        splitter->SetOrientation(Orientation());
        splitters.push_back(splitter);
        children.Add(splitter);
    }
    InvalidateMeasure();
}

static IHierarchyContainer& NodeOf(const Ref<UIElement>& element) {
    // Throws if the element is no IHierarchyContainer. Callers pass elements from
    // GetVisibleSlotElements, which has left such elements out.
    return dynamic_cast<IHierarchyContainer&>(*element);
}

std::vector<Ref<UIElement>> SplitContainerPanel::GetVisibleSlotElements() const {
    std::vector<Ref<UIElement>> visible;
    // Keeps the order of the slots, so neighbours in the result are neighbours on the screen, with
    // one splitter between them.
    std::ranges::copy_if(slotElements, std::back_inserter(visible), [](const auto& element) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(element.get());
        return node && (node->ContainsDockingWindows() || node->ContainsWorkspace());
    });
    return visible;
}

docking::DockSite* SplitContainerPanel::GetDockSite() const {
    auto* container = platform::VisualTreeHelper::GetAncestor<SplitContainer>(*this);
    return container ? container->GetDockSite() : nullptr;
}

double SplitContainerPanel::GetSplitterExtent() const {
    return SplitterBase::ExtentIn(GetDockSite());
}

void SplitContainerPanel::InvalidateAllAround(const UIElement& element) {
    for (auto* around = element.VisualParent(); around; around = around->VisualParent()) {
        // Stops at the nearest dock host, so panels outside it are not measured again on account
        // of this element.
        if (dynamic_cast<DockHost*>(around)) return;
        if (auto* panel = dynamic_cast<SplitContainerPanel*>(around)) panel->InvalidateMeasure();
    }
}

// --- Lengths

namespace {

// The state of one slot while lengths are worked out. `wanted` stays as it was and serves as the
// weight in Distribute, while `length` changes. The pointer does not own the element; the caller's
// list keeps it alive.
struct SlotRoom {
    UIElement* element;
    double minimum;
    double maximum;
    double wanted;
    double length;
};

/// Takes the same from each slot, as long as it has more than its minimum.
void ShrinkEvenly(std::vector<SlotRoom>& slots, double overflow) {
    while (overflow > 0) {
        auto count = std::ranges::count_if(slots, [](const SlotRoom& slot) { return slot.length > slot.minimum; });
        // All slots are at their minimum; going on would divide by zero.
        if (count == 0) return;
        double share = std::ceil(overflow / static_cast<double>(count));
        for (auto& slot : slots) {
            // With lengths 100 and 50, minimums 20 and 40 and an overflow of 40, the share is 20.
            // The first goes to 80, the second can give only 10, and the next round takes the last
            // 10 from the first: 70 and 40.
            double cut = std::min({std::max(0.0, slot.length - slot.minimum), share, overflow});
            slot.length -= cut;
            overflow -= cut;
        }
    }
}

/// Shares out room by what the slots want, within their limits. What nobody can take stays empty.
void Distribute(std::vector<SlotRoom>& slots, double amount, bool grows) {
    auto room = [grows](const SlotRoom& slot) { return grows ? slot.maximum - slot.length : slot.length - slot.minimum; };
    SlotRoom* last = nullptr;
    while (amount > 0) {
        double total = 0;
        // Counts only slots that can still move, so each round shares the rest among those. With
        // wants of 200 and 100 and 90 to add, they get 60 and 30. If the first can take only 20,
        // the second gets 30 now and the other 40 in the next round.
        for (const auto& slot : slots) total += room(slot) > 0 ? slot.wanted : 0;
        double moved = 0;
        for (auto& slot : slots) {
            if (room(slot) <= 0 || (!grows && moved >= amount)) continue;
            // At least one pixel, or small amounts would round to nothing and the loop would give
            // up too early.
            double share = std::max(1.0, base::RoundHalfToEven(slot.wanted / total * amount));
            share = std::min(share, room(slot));
            slot.length += grows ? share : -share;
            moved += share;
            last = &slot;
        }
        // All slots are at their limits, so the rest cannot be placed.
        if (moved == 0) return;
        amount -= moved;
    }
    // Each share is a whole pixel at least, which may have been too much.
    if (last && amount < 0) last->length = std::max(0.0, last->length + (grows ? amount : -amount));
}

}  // namespace

void SplitContainerPanel::UpdateSlotLengths(const std::vector<Ref<UIElement>>& visible, double extent) {
    if (visible.empty()) return;
    auto count = static_cast<double>(visible.size());
    // What is left for the slots: an extent of 610 with three slots and splitters of 5 gives 600.
    double available = std::max(0.0, extent - (count - 1) * GetSplitterExtent());
    double wanted = 0;
    double minimum = 0;
    Ref<UIElement> workspace;
    std::vector<SlotRoom> slots;
    for (const auto& element : visible) {
        const auto& node = NodeOf(element);
        double least = std::ceil(GetSizeExtent(node.MinSize()));
        // The workspace stays out of `slots`, because it takes what the others leave over instead
        // of having a docked size of its own.
        if (node.ContainsWorkspace()) {
            workspace = element;
            continue;
        }
        double most = std::ceil(GetSizeExtent(node.MaxSize()));
        // The minimum wins over the maximum, and a slot is never narrower than one pixel, which
        // also gives it a weight in Distribute.
        double length = std::ceil(std::max({1.0, least, std::min(most, GetSizeExtent(node.DockedSize()))}));
        slots.push_back({element.get(), least, most, length, length});
        wanted += length;
        minimum += least;
    }

    if (workspace) {
        double least = std::ceil(GetSizeExtent(NodeOf(workspace).MinSize()));
        double room = available - least;
        double length = least;
        // With 600 available, a workspace minimum of 100 and wants of 200 and 150, the workspace
        // gets 250. With wants of 300 and 300 the room is 500, so 100 has to be cut: 250 each, and
        // the workspace keeps its 100.
        if (room >= wanted) {
            length = available - wanted;
        } else if (room >= minimum) {
            ShrinkEvenly(slots, std::ceil(wanted - room));
        } else {
            // Not even the minimums fit, so they are given up and all slots get the same. The
            // workspace takes the remainder of the rounding: 100 among three gives 33, 33 and 34.
            double share = std::floor(available / count);
            for (auto& slot : slots) slot.length = share;
            length = available - share * static_cast<double>(slots.size());
        }
        SetSlotLength(*workspace, length);
    } else if (available < minimum) {
        double share = std::floor(available / count);
        for (auto& slot : slots) slot.length = share;
        // Here the last slot takes the remainder. There is one, as `visible` is not empty and
        // holds no workspace.
        slots.back().length = available - share * (count - 1);
    } else {
        // Without a workspace the slots themselves have to fill the extent, so they grow or shrink
        // from what they want.
        Distribute(slots, std::ceil(std::abs(wanted - available)), available > wanted);
    }
    for (const auto& slot : slots) SetSlotLength(*slot.element, slot.length);
}

Size SplitContainerPanel::MeasureOverride(Size available) {
    double extent = std::floor(GetSizeExtent(available));
    double ascent = std::floor(GetSizeAscent(available));
    // Only a container with a panel knows how large it may be.
    for (const auto& element : slotElements) {
        auto* container = dynamic_cast<SplitContainer*>(element.get());
        if (container) container->ApplyTemplate();
    }
    auto visible = GetVisibleSlotElements();
    UpdateSlotLengths(visible, extent);

    double splitterExtent = GetSplitterExtent();
    // The empty case is kept apart because size() - 1 is unsigned and would wrap around.
    double wantedExtent = visible.empty() ? 0 : static_cast<double>(visible.size() - 1) * splitterExtent;
    double wantedAscent = 0;
    for (const auto& element : visible) {
        element->Measure(CreateSize(GetSlotLength(*element), ascent));
        // Adds up what the slots ask for within their lengths, not the lengths themselves.
        wantedExtent += GetSizeExtent(element->DesiredSize());
        wantedAscent = std::max(wantedAscent, GetSizeAscent(element->DesiredSize()));
    }
    for (const auto& splitter : splitters) splitter->Measure(CreateSize(splitterExtent, ascent));
    return CreateSize(wantedExtent, wantedAscent);
}

Rect SplitContainerPanel::SlotAt(double offset, double length, double ascent) const {
    Point position = Orientation() == platform::Orientation::Horizontal ? Point(offset, 0) : Point(0, offset);
    return {position, CreateSize(length, ascent)};
}

Size SplitContainerPanel::ArrangeOverride(Size finalSize) {
    double ascent = std::floor(GetSizeAscent(finalSize));
    auto visible = GetVisibleSlotElements();
    // Worked out again, because the final size may differ from the one that was measured.
    UpdateSlotLengths(visible, std::floor(GetSizeExtent(finalSize)));
    // Must come before the splitters are arranged below, which depends on the offsets and the hit
    // test flags set here.
    PlaceSplitters(visible);

    double splitterExtent = GetSplitterExtent();
    double offset = 0;
    for (const auto& element : visible) {
        double length = GetSlotLength(*element);
        element->Arrange(SlotAt(offset, length, ascent));
        offset += length + splitterExtent;
    }
    for (const auto& splitter : splitters) {
        // The hit test flag also tells whether a splitter is in use; an unused one gets an empty
        // rectangle.
        splitter->Arrange(splitter->IsHitTestVisible() ? SlotAt(splitter->Offset(), splitterExtent, ascent) : Rect());
    }
    return finalSize;
}

/// There are more splitters than gaps when some slots are hidden.
void SplitContainerPanel::PlaceSplitters(const std::vector<Ref<UIElement>>& visible) {
    double offset = 0;
    for (size_t i = 0; i < splitters.size(); ++i) {
        // Written as a sum, since visible.size() - 1 would wrap around with no visible slot.
        bool isUsed = i + 1 < visible.size();
        splitters[i]->SetIsHitTestVisible(isUsed);
        if (!isUsed) continue;
        offset += GetSlotLength(*visible[i]);
        // With slots of 200, 300 and 100 and splitters of 5, the splitters go to 200 and 505. Each
        // one gets its two visible neighbours, which need not be next to each other in
        // slotElements.
        splitters[i]->Place(offset, visible[i], visible[i + 1]);
        offset += GetSplitterExtent();
    }
}

// --- What the whole container wants

Size SplitContainerPanel::GetTotalDockedSize() const {
    auto visible = GetVisibleSlotElements();
    if (visible.empty()) return DefaultDockedSize;
    double extent = GetSplitterExtent() * (static_cast<double>(visible.size()) - 1);
    // The length across is at least this, even if the slots ask for less.
    double ascent = 30;
    for (const auto& element : visible) {
        auto size = NodeOf(element).DockedSize();
        extent += GetSizeExtent(size);
        ascent = std::max(ascent, GetSizeAscent(size));
    }
    return CreateSize(extent, ascent);
}

Size SplitContainerPanel::GetTotalMinimumSize() const {
    auto visible = GetVisibleSlotElements();
    if (visible.empty()) return {};
    double extent = GetSplitterExtent() * (static_cast<double>(visible.size()) - 1);
    double ascent = 0;
    for (const auto& element : visible) {
        auto size = NodeOf(element).MinSize();
        extent += GetSizeExtent(size);
        // The slots lie side by side, so across them the largest minimum holds for all.
        ascent = std::max(ascent, GetSizeAscent(size));
    }
    return CreateSize(extent, ascent);
}

Size SplitContainerPanel::GetTotalMaximumSize() const {
    auto visible = GetVisibleSlotElements();
    if (visible.empty()) return {platform::Infinity, platform::Infinity};
    double extent = GetSplitterExtent() * (static_cast<double>(visible.size()) - 1);
    double ascent = platform::Infinity;
    for (const auto& element : visible) {
        auto size = NodeOf(element).MaxSize();
        extent += GetSizeExtent(size);
        // Across the slots the smallest maximum is the limit. Along them the maximums add up, so
        // one unbounded slot makes the whole unbounded.
        ascent = std::min(ascent, GetSizeAscent(size));
    }
    return CreateSize(extent, ascent);
}

void SplitContainerPanel::ShareOut(double extent) {
    // Works out the lengths without waiting for a layout pass, then makes them the docked sizes at
    // once.
    UpdateSlotLengths(GetVisibleSlotElements(), std::floor(extent));
    UpdateContainerDockedSizesRecursively();
}

void SplitContainerPanel::UpdateContainerDockedSizesRecursively() {
    for (const auto& element : GetVisibleSlotElements()) {
        auto& node = NodeOf(element);
        double extent = GetSlotLength(*element);
        // Only the length along this panel changes; the one across is kept. UpdateSlotLengths
        // reads the new value as the wanted length next time.
        node.SetDockedSize(CreateSize(extent, GetSizeAscent(node.DockedSize())));
        // What stands across in there has got the same length.
        auto* inner = dynamic_cast<const SplitContainer*>(element.get());
        // Goes on only for a container that runs the other way: in a slot 300 wide, windows one
        // above the other are all 300 wide. In one that runs the same way the slots share the
        // length, so it cannot be given to each. Before its template is applied there is no panel
        // to ask.
        if (!inner || inner->Orientation() == Orientation() || !inner->Panel()) continue;
        for (const auto& innerElement : inner->Panel()->GetVisibleSlotElements()) {
            auto& innerNode = NodeOf(innerElement);
            innerNode.SetDockedSize(CreateSize(extent, GetSizeAscent(innerNode.DockedSize())));
        }
    }
}

}  // namespace veltramond::docking
