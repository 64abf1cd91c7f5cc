/*
 * Runs the docking guides while one dock host is dragged over another. OnConstructed builds two
 * previews, the cross and, for most layouts, four outer guides, all of them invisible at first.
 * From then on HitTest drives everything: it looks for a guide under the point, and when there is
 * none it takes the container there, moves the cross to it and checks for tabs. Either way the
 * outcome goes to SetTargetResult, which marks the guide and renews the preview. targetContainer
 * and targetResult remember the last outcome, so a pointer that stays in one place changes
 * nothing.
 */
#include "veltramond/docking/guides/dock_guide_panel.h"

#include "veltramond/base/rounding.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/logic/animation_helper.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::docking {

using enum DockGuideKinds;
using platform::FrameworkElement;
using platform::Visibility;
using platform::VisualTreeHelper;

DockGuidePanel::DockGuidePanel(Drag drag) : drag(std::move(drag)) {
    // The parameter hides the member and has been moved from, so the checks read the member. Later
    // methods use both hosts without another test.
    if (!this->drag.draggedDockHost) throw base::ArgumentNullException(u"draggedDockHost");
    if (!this->drag.targetDockHost) throw base::ArgumentNullException(u"targetDockHost");
}

/// What fades in later.
static void Prepare(platform::Control& control) {
    // FindGuide passes over guides with opacity 0, so this also keeps a guide from being hit
    // before Animate has shown it.
    control.SetOpacity(0);
    control.SetRenderTransform(Make<platform::ScaleTransform>());
    control.SetRenderTransformOrigin({0.5, 0.5});
}

void DockGuidePanel::OnConstructed() {
    Grid::OnConstructed();
    // Null when the dragged host has no virtual child or one that takes no drops. FindContainer
    // then leaves out nothing.
    ignoredTarget = std::dynamic_pointer_cast<IDragDockTarget>(drag.draggedDockHost->VirtualChild());
    canvas = Make<platform::Canvas>();
    // Later children are drawn above earlier ones: the outer guides lie over the canvas, and in
    // the canvas the cross lies over both previews.
    Children().Add(canvas);
    preview = Make<DockPreview>();
    fadingPreview = Make<DockPreview>();
    for (const auto& shape : {preview, fadingPreview}) {
        Prepare(*shape);
        shape->SetIsHitTestVisible(false);
        canvas->Children().Add(shape);
    }
    cross = Make<DockGuideCross>();
    Prepare(*cross);
    canvas->Children().Add(cross);

    // outerGuides stays empty here, so KeepCrossClear has nothing to avoid.
    if (drag.targetDockHost->LayoutKind() == DockHostLayoutKind::SingleToolWindowContainer) return;
    outerGuides = {Make<DockGuideOuterLeft>(), Make<DockGuideOuterTop>(), Make<DockGuideOuterRight>(),
                   Make<DockGuideOuterBottom>()};
    for (const auto& guide : outerGuides) {
        // With the dock host itself as target, FindPreview measures the drop against the whole
        // host and not against a container in it.
        guide->SetTarget(drag.targetDockHost);
        Prepare(*guide);
        guide->SetVisibility(Visibility::Collapsed);
        Children().Add(guide);
    }
    loaded = Loaded().Subscribe([this](auto&, auto) { ShowOuterGuides(); });
}

void DockGuidePanel::Animate(platform::Control& control, const Fade& fade) const {
    constexpr double prePopScale = 0.92;
    auto* dockSite = drag.targetDockHost->GetDockSite();
    bool isAnimated = dockSite && dockSite->IsDockGuideAnimationEnabled();
    // A duration of 0 stands for no animation, as when the target host has no dock site or the
    // site has switched it off. Otherwise the default is 0.2 seconds.
    AnimationHelper::AnimatePopup(control, {.duration = isAnimated ? fade.seconds : 0,
                                            .canScale = fade.scales,
                                            .isClosing = fade.isClosing,
                                            .hiddenScale = prePopScale});
}

DockGuideKinds DockGuidePanel::AskDockSite(const Ref<IDragDockTarget>& target, DockGuideKinds supported) const {
    auto* dockSite = target->GetDockSite();
    // What the event answers is used as it comes, in place of what was supported. Without a dock
    // site nobody is asked and all that is supported stays.
    return dockSite ? dockSite->RaiseWindowsDragOverEvent(drag.draggedDockHost, target, supported) : supported;
}

// --- At the edges, for tool windows

void DockGuidePanel::ShowOuterGuides() {
    // Ended first, so that loading the panel again does not ask the dock site and start the fade a
    // second time.
    loaded.End();
    if (!drag.canDock || !drag.draggedDockHost->HoldsToolWindowsOnly()) return;
    auto kinds = AskDockSite(drag.targetDockHost, Outer);
    for (const auto& guide : outerGuides) {
        if ((kinds & guide->Kind()) == None) continue;
        guide->SetVisibility(Visibility::Visible);
        Animate(*guide, {});
    }
    // The cross may already have been placed before these guides became visible.
    KeepCrossClear();
}

// --- Over the container under the pointer

void DockGuidePanel::SetTargetContainer(const Ref<IDragDockTarget>& value) {
    if (value == targetContainer) return;
    // There is one cross for all containers, so it must vanish at once when it is needed
    // elsewhere. It fades for 0.1 seconds when no container follows.
    if (targetContainer) Animate(*cross, {.isClosing = true, .seconds = value ? 0 : 0.1});
    targetContainer = value;
    auto element = std::dynamic_pointer_cast<FrameworkElement>(value);
    // UpdateCross stands first because it has to run for null too: it then takes all targets from
    // the cross.
    if (!UpdateCross() || !element) return;
    auto half = [](double length) { return base::RoundHalfToEven(length / 2); };
    // The center is in coordinates of the dock host but serves as a place in the canvas, so the
    // panel has to lie exactly over the host. With a container 401 wide at 0 and a cross 101 wide,
    // the halves 200.5 and 50.5 round to 200 and 50, and the cross starts at 150.
    auto center = ui::VisualTreeHelperExtended::TransformTo(*element, *drag.targetDockHost)
                      .Transform({half(element->ActualWidth()), half(element->ActualHeight())});
    // UpdateCross may have shown or collapsed guides, so the desired size is taken anew before it
    // is used for centering.
    cross->Measure({1000, 1000});
    platform::Canvas::SetLeft(*cross, center.x - half(cross->DesiredSize().width));
    platform::Canvas::SetTop(*cross, center.y - half(cross->DesiredSize().height));
    KeepCrossClear();
    Animate(*cross, {});
}

/// In a narrow container at an edge, the cross makes room for the guide there.
void DockGuidePanel::KeepCrossClear() {
    constexpr double gap = 4;
    auto boundsOf = [this](const DockGuideBase& guide) {
        return ui::VisualTreeHelperExtended::TransformTo(guide, *this).TransformBounds(Rect({}, guide.RenderSize()));
    };
    // The positions set just before reach the transforms and render sizes only with a layout pass.
    UpdateLayout();
    Point shift;
    for (const auto& edge : outerGuides) {
        if (edge->Visibility() != Visibility::Visible) continue;
        // What only touches it is moved by nothing.
        auto taken = boundsOf(*edge).Inflate(gap, gap);
        for (const auto& guide : cross->Guides()) {
            auto bounds = boundsOf(*guide);
            if (guide->Visibility() != Visibility::Visible || !taken.IntersectsWith(bounds)) continue;
            // An outer guide has a side in each case, so the value can be taken. The shift grows
            // to the largest overlap: a left guide from 4 to 40 takes 0 to 44 with the gap, and a
            // cross guide that starts at 30 moves by 14.
            switch (*edge->Side()) {
                case Side::Left:
                    shift.x = std::max(shift.x, taken.Right() - bounds.x);
                    break;
                case Side::Right:
                    shift.x = std::min(shift.x, taken.x - bounds.Right());
                    break;
                case Side::Top:
                    shift.y = std::max(shift.y, taken.Bottom() - bounds.y);
                    break;
                case Side::Bottom:
                    shift.y = std::min(shift.y, taken.y - bounds.Bottom());
                    break;
            }
        }
    }
    platform::Canvas::SetLeft(*cross, platform::Canvas::GetLeft(*cross) + shift.x);
    platform::Canvas::SetTop(*cross, platform::Canvas::GetTop(*cross) + shift.y);
}

/// Answers whether there is anything to choose.
bool DockGuidePanel::UpdateCross() {
    auto kinds = None;
    const auto* dragged = drag.draggedDockHost.get();
    const auto& target = targetContainer;
    auto* mdiContainer = dynamic_cast<IMdiContainer*>(target.get());
    if (target && target->HasDockGuides()) {
        bool isForDocuments = mdiContainer || dynamic_cast<IMdiHost*>(target.get());
        if (drag.canDock && target->SupportsOuterSideDock(dragged)) kinds = Outer;
        // Docking inside an MDI host or one of its containers also needs leave to become a
        // document. Outer docking does not.
        if (drag.canDock && target->SupportsInnerSideDock(dragged) && (!isForDocuments || drag.canBecomeDocument)) {
            kinds = kinds | Inner;
        }
        if (drag.canAttach && target->SupportsAttach(dragged)) kinds = kinds | Center;
        kinds = AskDockSite(target, kinds);
    }
    // One kind of a group is enough to give the whole group its target. With OuterLeft alone, all
    // outer guides get one, but the cross shows just the left.
    auto targetFor = [&](DockGuideKinds any) { return (kinds & any) != None ? target : nullptr; };
    auto outer = targetFor(Outer);
    if (outer && mdiContainer) {
        // Beside all documents.
        auto* mdiHost = dynamic_cast<MdiHostBase*>(mdiContainer->GetMdiHost());
        outer = mdiHost ? std::static_pointer_cast<MdiHostBase>(mdiHost->shared_from_this()) : nullptr;
    }
    // Also called when nothing is offered, to clear what the last container left in the cross.
    cross->SetDockGuideTargets({outer, targetFor(Inner), targetFor(Center), kinds});
    return kinds != None;
}

// --- What lies under the pointer

void DockGuidePanel::HitTest(Point location) {
    // Guides come before containers, so the cross stays where it is while the pointer is on one of
    // its guides, even where that guide reaches over a neighbor.
    if (auto guide = FindGuide(location))
        return SetTargetResult(DockGuideTargetResult{guide, guide->Target(), guide->Side()});
    auto container = FindContainer(location);
    SetTargetContainer(container);
    SetTargetResult(FindTabs(container, location));
}

Ref<DockGuideBase> DockGuidePanel::FindGuide(Point location) const {
    if (!View()) return nullptr;
    auto place = TransformToVisual(nullptr).Transform(location);
    auto& self = const_cast<DockGuidePanel&>(*this);
    for (const auto& element : VisualTreeHelper::FindElementsInHostCoordinates(place, self)) {
        auto guide = RefOf(VisualTreeHelper::GetAncestor<DockGuideBase>(*element));
        // The hit elements are mostly parts inside a guide's template, hence the search upward.
        if (!guide || !guide->Target() || guide->Opacity() == 0) continue;
        bool isOfCross = VisualTreeHelper::IsAncestorOf(*cross, *guide);
        // Guides in the cross keep their own opacity when the cross is hidden, so the cross has to
        // be asked as well.
        if (!isOfCross || cross->Opacity() > 0) return guide;
    }
    return nullptr;
}

Ref<IDragDockTarget> DockGuidePanel::FindContainer(Point location) const {
    auto target = HierarchyHelper::SearchHierarchyForDockTargetAtLocation(*drag.targetDockHost, location);
    if (!target || !ignoredTarget) return target;
    // Nor over the container that a lone window has not left yet.
    auto window = base::As<DockingWindow>(ignoredTarget);
    auto container = window ? window->ParentActiveContainer() : nullptr;
    // With a second window in the container something would stay behind, and it counts as a target
    // again.
    bool isAlone =
        container && container->GetWindows().size() == 1 && std::dynamic_pointer_cast<IActiveContainer>(target) == container;
    return target == ignoredTarget || isAlone ? nullptr : target;
}

/// Above tabs and title bars no guide is needed.
std::optional<DockGuideTargetResult> DockGuidePanel::FindTabs(const Ref<IDragDockTarget>& container, Point location) const {
    auto tabs = std::dynamic_pointer_cast<ITabbedDockTarget>(container);
    auto element = std::dynamic_pointer_cast<FrameworkElement>(container);
    if (!tabs || !element || !drag.canAttach || !tabs->HasDockGuides()) return std::nullopt;
    if (!tabs->SupportsAttach(drag.draggedDockHost.get())) return std::nullopt;
    // The tests for title bar and tab strip take a point of the container, while the location is
    // one of the dock host.
    auto place = ui::VisualTreeHelperExtended::TransformTo(*drag.targetDockHost, *element).Transform(location);
    if (!tabs->IsOverTitleBar(place) && !tabs->IsOverTabStrip(place)) return std::nullopt;
    // Asked last, so that the event is raised just over tabs or a title bar.
    if ((AskDockSite(container, Center) & Center) == None) return std::nullopt;
    return DockGuideTargetResult{nullptr, container, std::nullopt};
}

void DockGuidePanel::SetTargetResult(const std::optional<DockGuideTargetResult>& value) {
    if (value == targetResult) return;
    // The old guide is reached through targetResult, so it loses its mark before the result is
    // replaced. FindPreview reads the new result, so it comes after.
    if (targetResult && targetResult->dockGuide) targetResult->dockGuide->SetIsSelected(false);
    targetResult = value;
    if (targetResult && targetResult->dockGuide) targetResult->dockGuide->SetIsSelected(true);
    ShowPreview(FindPreview());
}

}  // namespace veltramond::docking
