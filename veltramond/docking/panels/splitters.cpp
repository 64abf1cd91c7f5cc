/*
 * Turns pointer input on a bar into calls on a split-drag processor. A press asks the derived
 * class for a processor and captures the pointer, moves are passed on as positions, and a release,
 * a lost capture or Escape ends the drag. The processor pointer doubles as the sign that a drag is
 * running, so each way of ending empties it before calling Stop or Cancel. The derived kinds find
 * what they divide through their visual parent and choose whether the split is live.
 */
#include "veltramond/docking/panels/splitters.h"

#include "veltramond/base/rounding.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"

#include <algorithm>

namespace veltramond::docking {

using platform::UIElement;

DEFINE_READABLE_PROPERTY(Ordinary, SplitterBase, IsHighlighted, false, platform::Affects::Nothing,
                         &SplitterBase::UpdateVisualState)
DEFINE_READABLE_PROPERTY(Ordinary, SplitterBase, Orientation, platform::Orientation::Horizontal, platform::Affects::Nothing,
                         &SplitterBase::OnOrientationChanged)

void SplitterBase::SetIsHighlighted(bool value) {
    SetValue(IsHighlightedProperty(), value);
}

void SplitterBase::SetOrientation(platform::Orientation value) {
    SetValue(OrientationProperty(), value);
}

// The lower bound comes before the rounding, so the answer is at least 1: a size of 0.4 gives 1,
// 2.5 gives 2 and 3.5 gives 4. Without a dock site the default size goes through the same steps.
double SplitterBase::ExtentIn(const DockSite* dockSite) {
    return base::RoundHalfToEven(std::max(1.0, dockSite ? dockSite->SplitterSize() : SplitContainer::DefaultSplitterSize));
}

void SplitterBase::OnConstructed() {
    Control::OnConstructed();
    // Gives the starting orientation its cursor and states, without waiting for the property to
    // change.
    OnOrientationChanged();
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    auto end = [this](auto&, const ui::InputPointerEventArgs& arguments) { EndDrag(arguments); };
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, const auto& press) { OnPressed(press); }));
    subscriptions.push_back(adapter->PointerMoved().Subscribe([this](auto&, const auto& move) { OnMoved(move); }));
    // EndDrag has emptied the processor by the time the capture is released, so a capture loss
    // that follows finds no drag and does not stop it twice. A release without a drag stays
    // unhandled.
    subscriptions.push_back(adapter->PointerReleased().Subscribe([this](auto&, const auto& release) {
        if (!EndDrag(release)) return;
        release.SetHandled(true);
        adapter->ReleasePointerCaptures();
    }));
    subscriptions.push_back(adapter->PointerCaptureLost().Subscribe(end));
    subscriptions.push_back(adapter->PointerEntered().Subscribe([this](auto&, auto&) { OnPointerOver(true); }));
    subscriptions.push_back(adapter->PointerExited().Subscribe([this](auto&, auto&) { OnPointerOver(false); }));
    using enum ui::InputAdapterEventKinds;
    adapter->SetAttachedEventKinds(PointerPressed | PointerMoved | PointerReleased | PointerCaptureLost | PointerEntered |
                                   PointerExited);
}

// States are looked up in the template, so a new one has to be told the current ones.
void SplitterBase::OnApplyTemplate() {
    Control::OnApplyTemplate();
    UpdateVisualState();
}

// The cursor shows the way the bar moves, not the way it stands: in a horizontal line the bar is
// upright and goes left and right.
void SplitterBase::OnOrientationChanged() {
    UpdateVisualState();
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    ui::CursorBehavior::SetCursor(*this, isHorizontal ? ui::Cursors::SizeWE() : ui::Cursors::SizeNS());
}

void SplitterBase::OnPointerOver(bool value) {
    isPointerOver = value;
    UpdateVisualState();
}

void SplitterBase::UpdateVisualState() {
    using platform::VisualStateManager;
    VisualStateManager::GoToState(*this, IsHighlighted() || isPointerOver ? u"Highlighted" : u"Normal", false);
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    VisualStateManager::GoToState(*this, isHorizontal ? u"Horizontal" : u"Vertical", false);
}

// The translation of a running drag is not counted in. With an offset of 120 and a size of 6 by
// 400, a horizontal line gives a rectangle at (120, 0), a vertical one at (0, 120).
Rect SplitterBase::GetBounds() const {
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    return {isHorizontal ? Point(offset, 0) : Point(0, offset), RenderSize()};
}

double SplitterBase::TranslationOffset() const {
    auto translation = base::As<platform::TranslateTransform>(RenderTransform());
    if (!translation) return 0;
    return Orientation() == platform::Orientation::Horizontal ? translation->X() : translation->Y();
}

void SplitterBase::SetTranslationOffset(double value) {
    auto translation = base::As<platform::TranslateTransform>(RenderTransform());
    // A transform of another kind is replaced here, not combined with the translation.
    if (!translation) {
        translation = Make<platform::TranslateTransform>();
        SetRenderTransform(translation);
    }
    // The other axis is set to 0, so that no shift stays behind when the orientation has changed.
    bool isHorizontal = Orientation() == platform::Orientation::Horizontal;
    translation->SetX(isHorizontal ? value : 0);
    translation->SetY(isHorizontal ? 0 : value);
}

// --- Dragging

void SplitterBase::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (arguments.Handled() || processor) return;
    auto created = CreateSplitDragProcessor();
    // Both must succeed before anything is stored. If the capture fails, the new processor is
    // dropped unstarted and the press stays unhandled.
    if (!created || !adapter->CapturePointer(arguments)) return;
    processor = std::move(created);
    // Start, Adjust and Stop all get positions relative to the processor's target element, so they
    // can be compared with each other.
    processor->Start(arguments.GetPosition(&processor->TargetElement()));
    arguments.SetHandled(true);
    // Wherever the focus is.
    keys = platform::VisualTreeHelper::GetRoot(*this).PreviewKeyDown().Subscribe([this](auto&, auto& key) {
        if (key.Key() != platform::VirtualKey::Escape) return;
        key.SetHandled(true);
        // Emptied before the capture is released below; otherwise the capture loss would reach
        // EndDrag and Stop a drag that was just cancelled.
        if (auto ending = std::exchange(processor, nullptr)) ending->Cancel();
        keys.End();
        adapter->ReleasePointerCaptures();
    });
}

void SplitterBase::OnMoved(const ui::InputPointerEventArgs& arguments) {
    if (processor) processor->Adjust(arguments.GetPosition(&processor->TargetElement()));
}

/// What was dragged so far stays, also when something else takes the pointer.
bool SplitterBase::EndDrag(const ui::InputPointerEventArgs& arguments) {
    // A moved-from unique_ptr is null, so a second ending event returns false on the next line.
    auto ending = std::move(processor);
    if (!ending) return false;
    keys.End();
    ending->Stop(arguments.GetPosition(&ending->TargetElement()));
    return true;
}

// --- The two kinds

void SplitContainerSplitter::Place(double newOffset, const Ref<UIElement>& before, const Ref<UIElement>& after) {
    // The neighbours are held weakly: ElementBefore and ElementAfter answer null once theirs is
    // gone.
    SetOffset(newOffset);
    elementBefore = before;
    elementAfter = after;
}

// Outside a SplitContainerPanel there is no processor, and OnPressed then ignores the press.
// Without a dock site to ask, the split is live.
std::unique_ptr<ISplitDragProcessor> SplitContainerSplitter::CreateSplitDragProcessor() {
    auto panel = RefOf(dynamic_cast<SplitContainerPanel*>(VisualParent()));
    if (!panel) return nullptr;
    auto* dockSite = panel->GetDockSite();
    return MakeSplitContainerSplitDragProcessor(panel, *this, !dockSite || dockSite->IsLiveSplittingEnabled());
}

// Looked up at each call, so it follows the panel's current container. ElementAfter answers the
// same element, as this bar has a container on one side only.
Ref<UIElement> AutoHideContainerSplitter::ElementBefore() const {
    auto* panel = dynamic_cast<const AutoHidePopupPanel*>(VisualParent());
    return panel ? panel->ToolWindowContainer() : nullptr;
}

std::unique_ptr<ISplitDragProcessor> AutoHideContainerSplitter::CreateSplitDragProcessor() {
    auto* panel = dynamic_cast<const AutoHidePopupPanel*>(VisualParent());
    if (!panel) return nullptr;
    auto* dockSite = panel->GetDockHost().GetDockSite();
    return MakeAutoHideContainerSplitDragProcessor(RefOf(&panel->GetDockHost()), *this, panel->Side(),
                                                   !dockSite || dockSite->IsLiveSplittingEnabled());
}

}  // namespace veltramond::docking
