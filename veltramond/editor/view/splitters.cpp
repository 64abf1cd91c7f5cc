/*
 * Turns pointer input into the dragging and double tapping of split views. The bar between two
 * views captures the pointer and raises events for its listeners, while the grip on the scroll bar
 * passes a press on to the view host or the control above it in the visual tree. Both start
 * listening once constructed and keep their subscriptions as long as they live.
 */
#include "veltramond/editor/view/splitters.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"

#include <utility>

namespace veltramond::editor {

using ui::InputAdapterEventKinds;
using ui::VisualTreeHelperExtended;

DEFINE_PROPERTY(ScrollBarTray, Orientation, platform::Orientation::Horizontal)

// The bar between two views

EditorViewSplitter::EditorViewSplitter() = default;

void EditorViewSplitter::OnConstructed() {
    Control::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, ui::Cursors::SizeNS());
    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    // Drops the sender and keeps the subscription, so each handler below needs only the arguments.
    auto listen = [this](auto& event, auto function) {
        inputEvents.push_back(event.Subscribe([function](auto&, const auto& arguments) { function(arguments); }));
    };
    listen(input->PointerPressed(), [this](const auto& arguments) { OnPressed(arguments); });
    listen(input->PointerMoved(), [this](const auto& arguments) {
        // Moves also arrive when the pointer merely passes over the bar, and those are no drag.
        if (isDragging) dragDelta.Raise(*this, arguments);
    });
    listen(input->PointerReleased(), [this](const auto& arguments) {
        // The drag ends before the capture is released. Should the release report a lost capture,
        // the second call finds the flag cleared and raises nothing.
        EndDrag(arguments);
        input->ReleasePointerCaptures();
    });
    listen(input->PointerCaptureLost(), [this](const auto& arguments) { EndDrag(arguments); });
    input->SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed | InputAdapterEventKinds::PointerMoved |
                                 InputAdapterEventKinds::PointerReleased | InputAdapterEventKinds::PointerCaptureLost);
}

void EditorViewSplitter::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    // Counted before the check for handled input, so presses that others have handled count
    // towards a double tap, too.
    bool isDoubleTap = presses.Add(arguments.WrappedEventArgs(), this) > 1;
    if (arguments.Handled()) return;
    if (!isDoubleTap) return StartDrag(arguments);
    arguments.SetHandled(true);
    toggled.Raise(*this, {});
}

void EditorViewSplitter::StartDrag(const ui::InputPointerEventArgs& arguments) {
    arguments.SetHandled(true);
    // Without a capture there is no drag: moves are then ignored and no completion is raised,
    // though the press stays handled.
    isDragging = input->CapturePointer(arguments);
}

void EditorViewSplitter::EndDrag(const ui::InputPointerEventArgs& arguments) {
    // Clears the flag before listeners hear of the end, so they no longer see a drag going on.
    if (std::exchange(isDragging, false)) dragCompleted.Raise(*this, arguments);
}

// The grip that opens a split

ScrollBarSplitter::ScrollBarSplitter() = default;

void ScrollBarSplitter::OnConstructed() {
    Control::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, ui::Cursors::SizeNS());
    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    inputEvents.push_back(input->PointerEntered().Subscribe([this](auto&, auto&) { SetIsPointerOver(true); }));
    inputEvents.push_back(input->PointerExited().Subscribe([this](auto&, auto&) { SetIsPointerOver(false); }));
    inputEvents.push_back(input->PointerPressed().Subscribe(
        [this](auto&, const ui::InputPointerButtonEventArgs& arguments) { OnPressed(arguments); }));
    input->SetAttachedEventKinds(InputAdapterEventKinds::PointerEntered | InputAdapterEventKinds::PointerExited |
                                 InputAdapterEventKinds::PointerPressed);
}

void ScrollBarSplitter::OnApplyTemplate() {
    // A new template knows nothing of the pointer, so the remembered state is applied at once,
    // without a transition.
    platform::VisualStateManager::GoToState(*this, isPointerOver ? u"PointerOver" : u"Normal", false);
}

void ScrollBarSplitter::SetIsPointerOver(bool value) {
    isPointerOver = value;
    platform::VisualStateManager::GoToState(*this, value ? u"PointerOver" : u"Normal", true);
}

void ScrollBarSplitter::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    bool isDoubleTap = presses.Add(arguments.WrappedEventArgs(), this) > 1;
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    // The first press of a double tap has already started a drag at the host; the second then
    // turns the split on. If no such ancestor is found, the press is handled without effect.
    if (!isDoubleTap) {
        if (auto* host = VisualTreeHelperExtended::GetAncestor<EditorViewHost>(*this))
            host->StartHorizontalSplitterDrag(arguments);
    } else if (auto* corvanta = VisualTreeHelperExtended::GetAncestor<Corvanta>(*this)) {
        corvanta->ChangeValue(Corvanta::HasHorizontalSplitProperty(), true);
    }
}

}  // namespace veltramond::editor
