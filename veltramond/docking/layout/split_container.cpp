/*
 * Lines up children along one direction with splitters between them, and divides the room when
 * something comes in. A change of the children leads to OnChildrenChanged, which passes on holder
 * and dock host and mirrors the children into the template's panel, if there is one. InsertChild
 * first calls MakeRoom, which has SharesBeside work out what each neighbour gives; FindSlotBeside
 * uses the same shares to foretell a place without changing anything. The last part searches a
 * dock host from above for the container around a control, and lists what comes before or after
 * it.
 */
#include "veltramond/docking/layout/split_container.h"

#include "veltramond/base/unicode.h"
#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/string_resources.h"

#include <cmath>
#include <numeric>

namespace veltramond::docking {

using platform::FrameworkElement;

DEFINE_READABLE_PROPERTY(Ordinary, SplitContainer, Orientation, platform::Orientation::Horizontal)

void SplitContainer::SetOrientation(platform::Orientation value) {
    SetValue(OrientationProperty(), value);
}

// Children have to leave one by one: OnChildrenChanged takes dock host and holder from those it is
// told of as removed.
void SplitContainer::ChildCollection::ClearItems() {
    throw base::InvalidOperationException(SR::GetString(SRName::ExSplitContainerChildrenCollectionReset));
}

void SplitContainer::OnConstructed() {
    Control::OnConstructed();
    childrenChanged = children.CollectionChanged().Subscribe(
        [this](auto&, const base::CollectionChangedEventArgs& change) { OnChildrenChanged(change); });
}

SplitContainer::~SplitContainer() {
    // Children may outlive the container, and nobody here would clear their plain pointers to the
    // dock host any more.
    SetDockHost(nullptr);
}

docking::DockSite* SplitContainer::GetDockSite() const {
    return dockHost ? dockHost->GetDockSite() : nullptr;
}

std::u16string SplitContainer::ToString() const {
    auto orientation = base::TypeOf<platform::Orientation>().FormatMember(static_cast<int>(Orientation()));
    auto count = base::FromUtf8(std::to_string(children.Count()));
    return base::FormatText(u"{0}[Orientation={1}, Children={2}]", {GetType().Name(), orientation, count});
}

Ref<platform::AutomationPeer> SplitContainer::OnCreateAutomationPeer() {
    return Make<SplitContainerAutomationPeer>(*this);
}

// --- The children and the panel that shows them

static std::vector<Ref<FrameworkElement>> ElementsOf(const std::vector<Value>& items) {
    std::vector<Ref<FrameworkElement>> elements;
    for (const auto& item : items) elements.push_back(item.As<Ref<FrameworkElement>>());
    return elements;
}

void SplitContainer::OnChildrenChanged(const base::CollectionChangedEventArgs& change) {
    auto removed = ElementsOf(change.oldItems);
    auto added = ElementsOf(change.newItems);
    if (change.action != base::CollectionChange::Move) {
        for (const auto& child : removed) {
            // Set by KeepDockHostOfChildren: the child also keeps this container as its holder
            // until another one holds it.
            if (ignoresChildDockHostClearing) continue;
            if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) node->SetDockHost(nullptr);
            Release(child);
        }
        for (const auto& child : added) {
            Hold(child);
            if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) node->SetDockHost(dockHost);
        }
    }
    if (!panel) return;
    auto& slots = panel->SlotElements();
    ui::UpdateBatch batch(slots);
    for (const auto& child : removed) slots.Remove(child);
    // Counted after the removals. The clamp also makes an index below zero usable.
    int index = std::clamp(change.newStartingIndex, 0, slots.Count());
    for (const auto& child : added) slots.Insert(index++, child);
}

void SplitContainer::OnApplyTemplate() {
    Control::OnApplyTemplate();
    SetPanel(GetTemplateChild<SplitContainerPanel>(u"PART_Panel"));
}

void SplitContainer::SetPanel(const Ref<SplitContainerPanel>& value) {
    if (panel) panel->SlotElements().Clear();
    panel = value;
    if (!panel) return;
    ui::UpdateBatch batch(panel->SlotElements());
    panel->SlotElements().AddRange(children);
}

void SplitContainer::SetDockHost(docking::DockHost* value) {
    dockHost = value;
    for (const auto& child : std::vector(children.begin(), children.end())) {
        if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) node->SetDockHost(value);
    }
}

// --- Room

std::vector<Ref<platform::UIElement>> SplitContainer::VisibleChildren() const {
    if (panel) return panel->GetVisibleSlotElements();
    std::vector<Ref<platform::UIElement>> visible;
    std::ranges::copy_if(children, std::back_inserter(visible), [](const auto& child) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
        return node && (node->ContainsDockingWindows() || node->ContainsWorkspace());
    });
    return visible;
}

static void SetExtent(const ui::IOrientedElement& along, IHierarchyContainer& node, double extent) {
    // Along the container the extent is replaced, across it the size stays: in a row, 250 for a
    // child of 200 by 300 gives 250 by 300.
    node.SetDockedSize(along.CreateSize(extent, along.GetSizeAscent(node.DockedSize())));
}

double SplitContainer::SplitterExtent() const {
    return GetDockSite() ? GetDockSite()->SplitterSize() : DefaultSplitterSize;
}

/// Half of all the room at most. The workspace gives first, then the others, each by what it can spare.
std::vector<SplitContainer::Share> SplitContainer::SharesBeside(const std::vector<Ref<platform::UIElement>>& neighbours,
                                                                double wanted) const {
    constexpr double leastExtent = 30;
    std::vector<Share> shares;
    // One splitter fewer than there are neighbours. Without neighbours this falls below zero,
    // which the lower bound of needed makes up for.
    double total = SplitterExtent() * (static_cast<double>(neighbours.size()) - 1);
    for (const auto& child : neighbours) {
        auto* node = dynamic_cast<IHierarchyContainer*>(child.get());
        if (!node) continue;
        double extent = GetSizeExtent(child->RenderSize());
        total += extent;
        // Nobody shrinks below 30 or its own minimum, whichever is more: 200 with a minimum of 50
        // can spare 150, and 20 can spare nothing.
        shares.push_back({node, extent, std::max(0.0, extent - std::max(leastExtent, GetSizeExtent(node->MinSize())))});
    }
    // With 800 of room in all, a wish for 500 is cut to 400.
    double needed = std::max(0.0, std::min(total / 2, wanted));
    auto give = [&](Share& share, double length) {
        double given = std::min(share.spare, length);
        share.extent -= given;
        share.spare -= given;
        share.given += given;
        return given;
    };
    auto workspace = std::ranges::find_if(shares, [](const Share& share) { return share.node->ContainsWorkspace(); });
    if (workspace != shares.end()) needed -= give(*workspace, needed);
    double spare = 0;
    for (const auto& share : shares) spare += share.spare;
    if (spare <= 0 || needed <= 0) return shares;
    // By proportion: of 200 needed, those who can spare 100 and 300 give 50 and 150. If there is
    // less to spare than is needed, each gives what it has.
    for (auto& share : shares) give(share, share.spare / spare * needed);
    return shares;
}

// To be called before the children go in, as it goes by the sizes at which the neighbours were
// last rendered.
void SplitContainer::MakeRoom(const std::vector<Ref<FrameworkElement>>& inserting) {
    if (inserting.empty()) return;
    auto neighbours = VisibleChildren();
    std::erase_if(neighbours, [&](const auto& child) { return std::ranges::find(inserting, child) != inserting.end(); });
    double wanted = SplitterExtent() * static_cast<double>(inserting.size());
    for (const auto& child : inserting) {
        auto* node = dynamic_cast<IHierarchyContainer*>(child.get());
        wanted += GetSizeExtent(node ? node->DockedSize() : DefaultDockedSize);
    }
    auto shares = SharesBeside(neighbours, wanted);
    bool hasWorkspace = std::ranges::any_of(shares, [](const Share& share) { return share.node->ContainsWorkspace(); });
    for (const auto& share : shares) {
        // Beside the workspace, those who give nothing may want more than there is at the moment.
        if (share.given > 0 || !hasWorkspace) SetExtent(*this, *share.node, share.extent);
    }
}

// Foretells the place that a new child would get. Two neighbours of 330 with small minimums,
// splitters of 10 and no workspace, asked for 90, must give 100, so 50 each: after the first, the
// slot starts at 280 + 10 = 290 and is 90 long.
SplitContainer::Slot SplitContainer::FindSlotBeside(const platform::Control& neighbour, bool isBefore, double length) const {
    auto neighbours = VisibleChildren();
    double room = 0;
    double left = 0;
    double start = 0;
    auto shares = SharesBeside(neighbours, length + SplitterExtent());
    for (const auto& share : shares) left += share.extent;
    for (const auto& child : neighbours) room += GetSizeExtent(child->RenderSize());
    for (size_t i = 0; i < shares.size(); ++i) {
        bool isNeighbour = neighbours[i].get() == &neighbour;
        if (isNeighbour && isBefore) break;
        start += shares[i].extent + SplitterExtent();
        if (isNeighbour) break;
    }
    // What the neighbours gave up, less the new splitter, and no more than was asked for; zero
    // when they cannot even free the splitter's extent.
    return {start, std::max(0.0, std::min(length, room - left - SplitterExtent()))};
}

void SplitContainer::InsertChild(int index, const Ref<FrameworkElement>& child) {
    if (!child) return;
    index = std::clamp(index, 0, children.Count());
    auto split = base::As<SplitContainer>(child);
    // A container of the other direction goes in whole; one of the same direction is taken apart
    // below, so that no row is put directly into a row.
    if (!split || split->Orientation() != Orientation()) {
        MakeRoom({child});
        children.Insert(index, child);
        return;
    }
    // Its children stand beside ours, and share the room that it has.
    if (split->panel) split->panel->ShareOut(GetSizeExtent(split->DockedSize()));
    // All at once, while they still stand in the old container, so that the neighbours shrink a
    // single time.
    MakeRoom({split->children.begin(), split->children.end()});
    // From the last one on, at the same index each time: A, B, C go in as C, B, A, each before the
    // one that came last, and end up as A, B, C.
    while (split->children.Count() > 0) {
        auto last = split->children[split->children.Count() - 1];
        split->children.Remove(last);
        children.Insert(index, last);
    }
}

void SplitContainer::SwapChild(int index, const Ref<FrameworkElement>& newChild) {
    if (!newChild) return;
    auto oldChild = children[index];
    SplitContainerPanel::SetSlotLength(*newChild, SplitContainerPanel::GetSlotLength(*oldChild));
    auto* oldNode = dynamic_cast<IHierarchyContainer*>(oldChild.get());
    auto* newNode = dynamic_cast<IHierarchyContainer*>(newChild.get());
    if (oldNode && newNode) newNode->SetDockedSize(oldNode->DockedSize());
    {
        // RemoveAt then leaves the old child's dock host and holder alone; whoever calls has to
        // find it another place or clear them.
        KeepDockHostOfChildren keep(*this);
        children.RemoveAt(index);
    }
    children.Insert(index, newChild);
}

void SplitContainer::ResizeSlots(std::span<const double> desiredRatios) {
    if (!panel) return;
    auto visible = panel->GetVisibleSlotElements();
    if (visible.empty()) return;
    std::vector<double> ratios(desiredRatios.begin(), desiredRatios.end());
    // Written as not greater, so that NaN is refused too. A single ratio is not checked, since its
    // value makes no difference below.
    if (ratios.size() > 1 && std::ranges::any_of(ratios, [](double ratio) { return !(ratio > 0); })) {
        throw base::ArgumentOutOfRangeException(u"desiredRatios",
                                                SR::GetString(SRName::ExSplitContainerSlotResizeRatioMustBeGreaterThanZero));
    }
    if (ratios.size() <= 1) ratios = {1};
    // Missing ones are like the last one.
    if (ratios.size() < visible.size()) ratios.resize(visible.size(), ratios.back());

    double count = static_cast<double>(visible.size());
    double room = std::max(0.0, GetSizeExtent(panel->RenderSize()) - (count - 1) * panel->GetSplitterExtent());
    double left = room;
    double sum = std::accumulate(ratios.begin(), ratios.end(), 0.0);
    for (size_t i = 0; i < visible.size(); ++i) {
        // Whole units but for the last slot, which gets the rest, so that nothing is lost: 100 in
        // three equal parts is 33, 33 and 34.
        double extent = i + 1 < visible.size() ? std::floor(ratios[i] / sum * room) : left;
        left -= extent;
        if (auto* node = dynamic_cast<IHierarchyContainer*>(visible[i].get())) SetExtent(*this, *node, extent);
    }
    panel->InvalidateMeasure();
}

Size SplitContainer::DockedSize() const {
    // Worked out at the first call and then kept until SetDockedSize replaces it.
    if (!dockedSize) dockedSize = panel ? panel->GetTotalDockedSize() : DefaultDockedSize;
    return *dockedSize;
}

void SplitContainer::SetDockedSize(Size value) {
    dockedSize = value;
}

Size SplitContainer::MinSize() const {
    return panel ? panel->GetTotalMinimumSize() : Size();
}

Size SplitContainer::MaxSize() const {
    return panel ? panel->GetTotalMaximumSize() : Size(platform::Infinity, platform::Infinity);
}

// --- What is below

std::vector<Ref<IHierarchyNode>> SplitContainer::ChildNodes() const {
    std::vector<Ref<IHierarchyNode>> nodes;
    for (const auto& child : children) nodes.push_back(std::dynamic_pointer_cast<IHierarchyNode>(child));
    return nodes;
}

bool SplitContainer::ContainsDockingWindows() const {
    // All children are asked, not just the visible ones, since VisibleChildren itself goes by
    // their answers when there is no panel.
    return std::ranges::any_of(children, [](const auto& child) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
        return node && node->ContainsDockingWindows();
    });
}

bool SplitContainer::ContainsWorkspace() const {
    return std::ranges::any_of(children, [](const auto& child) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
        return node && node->ContainsWorkspace();
    });
}

int SplitContainer::GetVisibleToolWindowContainerCount() const {
    int count = 0;
    for (const auto& child : children) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
        if (node) count += node->GetVisibleToolWindowContainerCount();
    }
    return count;
}

// --- What is around

/// All of a dock host, and of the documents in it.
static std::vector<Ref<SplitContainer>> SplitContainersOf(const DockHost& dockHost) {
    std::vector<Ref<SplitContainer>> splits;
    auto add = [&](const Ref<FrameworkElement>& element) {
        if (auto split = base::As<SplitContainer>(element)) splits.push_back(split);
    };
    add(dockHost.Child());
    if (auto mdiHost = base::As<TabbedMdiHost>(dockHost.MdiHost())) add(mdiHost->Child());
    // By index, as add lets the list grow during the loop; outer containers come before those
    // inside them.
    for (size_t i = 0; i < splits.size(); ++i) {
        auto split = splits[i];
        for (const auto& child : split->Children()) add(child);
    }
    return splits;
}

std::optional<SplitContainer::Place> SplitContainer::GetParentSplitContainerData(const platform::Control& control) {
    auto* node = dynamic_cast<const IHierarchyContainer*>(&control);
    auto* host = node ? node->GetDockHost() : nullptr;
    if (!host) return std::nullopt;
    for (const auto& split : SplitContainersOf(*host)) {
        for (const auto& child : split->children) {
            if (child.get() == &control) return Place{split, std::static_pointer_cast<Control>(child)};
        }
    }
    // An MDI host stands in the workspace, not in a split container itself; the place is then the
    // workspace's, and its child is the workspace instead of the control that was asked for.
    auto workspace = host->Workspace();
    if (!workspace || host->MdiHost().get() != &control) return std::nullopt;
    return GetParentSplitContainerData(*workspace);
}

std::vector<Ref<FrameworkElement>> SplitContainer::NodesAfter(const platform::Control& control, bool forward) {
    auto place = GetParentSplitContainerData(control);
    if (!place) return {};
    // The climb goes to the outermost container. From a container of documents it ends at the root
    // of their tree, so tool windows are not reached from there.
    auto outermost = place->container;
    while (auto around = GetParentSplitContainerData(*outermost)) outermost = around->container;

    // In the order of the screen, the next one last.
    std::vector<Ref<FrameworkElement>> nodes;
    std::vector<Ref<FrameworkElement>> waiting{outermost};
    while (!waiting.empty()) {
        auto next = std::move(waiting.back());
        waiting.pop_back();
        if (auto split = base::As<SplitContainer>(next)) {
            waiting.insert(waiting.end(), split->children.begin(), split->children.end());
            // Just those added now are turned round, so that the first child is taken next. A,
            // then a container of B and C, then D come out as A, B, C, D.
            std::reverse(waiting.end() - split->children.Count(), waiting.end());
        } else {
            nodes.push_back(std::move(next));
        }
    }
    // From C in that row, forward leaves D, and backward leaves B, then A: the list starts with
    // the nearest one.
    if (!forward) std::ranges::reverse(nodes);
    // For an MDI host this is its workspace, which stands in the list as a whole.
    auto self = std::ranges::find(nodes, place->child);
    if (self != nodes.end()) nodes.erase(nodes.begin(), self + 1);
    return nodes;
}

}  // namespace veltramond::docking
