/*
 * Places one tool window container and a splitter over the content of a dock host and slides them
 * in and out. The container's AutoHideSize, held within the selected window's limits and the
 * host's room, becomes the panel's own width or height, while the alignments pin it to its side.
 * Measure and arrange divide that length between the container and the splitter. Opening and
 * closing animate opacity and a translation along the same axis. A close ends in a call back to
 * the dock host, and the subscription waiting for it also marks that a close is under way.
 */
#include "veltramond/docking/panels/auto_hide_popup_panel.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/logic/animation_helper.h"
#include "veltramond/docking/panels/splitters.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/transform.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

AutoHidePopupPanel::AutoHidePopupPanel(DockHost& dockHost) : dockHost(dockHost) {}

void AutoHidePopupPanel::OnConstructed() {
    Panel::OnConstructed();
    splitter = Make<AutoHideContainerSplitter>();
    // Keeps the splitter above the container where the two would overlap.
    platform::Canvas::SetZIndex(*splitter, 1);
    Children().Add(splitter);
    // Animate addresses this transform by property path, so it must be there before the first
    // animation.
    SetRenderTransform(Make<platform::TranslateTransform>());
}

Ref<platform::AutomationPeer> AutoHidePopupPanel::OnCreateAutomationPeer() {
    return Make<LayoutAutomationPeer>(*this, platform::AutomationControlType::Pane, u"auto-hide popup panel");
}

void AutoHidePopupPanel::SetToolWindowContainer(const Ref<docking::ToolWindowContainer>& value) {
    // Setting the same container again must not take it out of the tree and put it back.
    if (value == container) return;
    if (container) Children().Remove(*container);
    container = value;
    // Without a container the panel keeps its last size; only the splitter is left in it.
    if (!container) return;
    Children().Insert(0, container);
    NotifyContainerResized();
}

void AutoHidePopupPanel::SetSide(docking::Side value) {
    // Comes first, because Orientation() is derived from it, and so is the sizing below.
    side = value;
    splitter->SetOrientation(Orientation());
    NotifyContainerResized();
    InvalidateMeasure();
}

// --- Layout

void AutoHidePopupPanel::NotifyContainerResized() {
    auto selected = container ? container->SelectedWindow() : nullptr;
    // With no selected window, dock site or content host there is nothing to reckon with, and the
    // former size stays.
    if (!selected || !dockHost.GetDockSite() || !dockHost.ContentHost()) return;
    double least = GetSizeExtent(selected->ContainerMinSizeResolved());
    double most = GetSizeExtent(selected->ContainerMaxSizeResolved());
    // The minimum wins over the maximum if the two contradict each other.
    double wanted = std::max(least, std::min(most, GetSizeExtent(container->AutoHideSize())));
    double room = GetSizeExtent(dockHost.ContentHost()->RenderSize()) - AutoHideDragPadding;
    double splitterExtent = SplitterBase::ExtentIn(dockHost.GetDockSite());
    // With a wanted width of 200, a splitter of 5 and a host of 500, the room is 485 and the panel
    // gets 205. In a host of 150 it gets 135. In a host of 10 the room is negative, and the
    // splitter's 5 remain.
    double extent = std::max(splitterExtent, std::min(wanted + splitterExtent, room));

    using platform::HorizontalAlignment;
    using platform::VerticalAlignment;
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    // The length across goes back to Auto, since a fixed one left from another side would keep
    // Stretch from filling the host.
    SetWidth(isHorizontal ? extent : platform::Auto);
    SetHeight(isHorizontal ? platform::Auto : extent);
    SetHorizontalAlignment(!isHorizontal     ? HorizontalAlignment::Stretch
                           : IsLeading(side) ? HorizontalAlignment::Left
                                             : HorizontalAlignment::Right);
    SetVerticalAlignment(isHorizontal      ? VerticalAlignment::Stretch
                         : IsLeading(side) ? VerticalAlignment::Top
                                           : VerticalAlignment::Bottom);
}

Size AutoHidePopupPanel::MeasureOverride(Size available) {
    double splitterExtent = SplitterBase::ExtentIn(dockHost.GetDockSite());
    double extent = std::floor(GetSizeExtent(available));
    double ascent = std::floor(GetSizeAscent(available));
    double wanted = splitterExtent;
    if (container) {
        container->Measure(CreateSize(std::max(0.0, extent - splitterExtent), ascent));
        wanted += GetSizeExtent(container->DesiredSize());
    }
    splitter->Measure(CreateSize(splitterExtent, ascent));
    // A desired size must be finite, so an unbounded length across falls back to what the
    // container wants.
    return CreateSize(wanted, std::isinf(ascent) ? GetSizeAscent(container ? container->DesiredSize() : Size()) : ascent);
}

/// The splitter lies at the edge that faces the content.
Size AutoHidePopupPanel::ArrangeOverride(Size finalSize) {
    double splitterExtent = SplitterBase::ExtentIn(dockHost.GetDockSite());
    double ascent = GetSizeAscent(finalSize);
    // With a final width of 205 and a splitter of 5, a leading side puts the container at 0 and
    // the splitter at 200. The other side puts the splitter at 0 and the container at 5.
    double length = std::max(0.0, GetSizeExtent(finalSize) - splitterExtent);
    auto place = [&](double offset, double extent) {
        auto corner = CreateSize(offset, 0);
        return Rect({corner.width, corner.height}, CreateSize(extent, ascent));
    };
    if (container) container->Arrange(place(IsLeading(side) ? 0 : splitterExtent, length));
    splitter->Arrange(place(IsLeading(side) ? length : 0, splitterExtent));
    const auto& around = dockHost.ContentHost();
    double hostExtent = around ? GetSizeExtent(around->RenderSize()) : 0;
    // Counted from the start of the content host, not of the panel: a panel of 205 at the right of
    // a host of 800 has its splitter at 595.
    splitter->SetOffset(IsLeading(side) ? length : std::max(0.0, hostExtent - GetSizeExtent(finalSize)));
    return finalSize;
}

// --- The shadow falls on the content, not on the tabs beside it

static constexpr double BlurRadius = 12;

void AutoHidePopupPanel::OnRender(platform::DrawingSession& session) {
    session.DrawShadow(Rect({}, RenderSize()), 0, BlurRadius, Color::FromArgb(0x38000000));
    Panel::OnRender(session);
}

Rect AutoHidePopupPanel::RenderBounds() const {
    // Must take in the shadow, which OnRender paints beyond the panel's own size.
    return Rect({}, RenderSize()).Inflate(2 * BlurRadius, 2 * BlurRadius);
}

// --- Sliding

void AutoHidePopupPanel::Animate(bool isOpening, double milliseconds) {
    // A reopening in the middle of a close must not be undone by the completion of the old
    // animation.
    closed.End();
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    double extent = isHorizontal ? Width() : Height();
    // A length that is still Auto is NaN; then the panel only fades. A left panel of 205 slides
    // from -205 to 0, a right one from 205 to 0.
    double hidden = std::isnan(extent) ? 0 : IsLeading(side) ? -extent : extent;
    const char16_t* along = u"(UIElement.RenderTransform).(TranslateTransform.X)";
    const char16_t* across = u"(UIElement.RenderTransform).(TranslateTransform.Y)";
    // The second path runs from 0 to 0, which clears an offset left over from a side with the
    // other orientation.
    if (!isHorizontal) std::swap(along, across);
    animation = AnimationHelper::Animate(RefOf(this), std::max(0.0, milliseconds) / 1000,
                                         {{u"Opacity", isOpening ? 0.0 : 1.0, isOpening ? 1.0 : 0.0},
                                          {along, isOpening ? hidden : 0, isOpening ? 0 : hidden},
                                          {across, 0, 0}});
}

void AutoHidePopupPanel::PrepareForOpenAnimation() {
    auto* dockSite = dockHost.GetDockSite();
    bool isAnimated = dockSite && dockSite->AutoHidePopupOpenAnimationDuration() > 0;
    // If an animation will follow, this jumps to the hidden state, so StartOpenAnimation has no
    // visible panel to hide first. Otherwise it jumps straight to the open state.
    Animate(!isAnimated, 0);
}

void AutoHidePopupPanel::StartOpenAnimation() {
    if (auto* dockSite = dockHost.GetDockSite()) Animate(true, dockSite->AutoHidePopupOpenAnimationDuration());
}

void AutoHidePopupPanel::StartCloseAnimation() {
    auto* dockSite = dockHost.GetDockSite();
    if (!dockSite) return dockHost.CloseAutoHidePopup(true, false);
    // A second request lets the running close go on instead of starting it over.
    if (closed.IsActive()) return;
    Animate(false, dockSite->AutoHidePopupCloseAnimationDuration());
    // Subscribed after Animate, which ends the former subscription and replaces the storyboard.
    closed = animation->Completed().Subscribe([this](auto&, auto) { dockHost.CloseAutoHidePopup(true, false); });
}

}  // namespace veltramond::docking
