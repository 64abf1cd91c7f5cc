/*
 * Opens a presenter in a popup beside its target and closes it again. Show hides what is open,
 * raises Opening, asks the subclass for a presenter, and then fills, places and opens the popup
 * before it raises Opened. The popup holds the flyout strongly while the flyout knows the popup
 * weakly, so the two do not keep each other alive.
 */
#include "veltramond/platform/controls/flyout_base.h"

#include "veltramond/platform/controls/popup_placement.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(FlyoutBase, Placement, PlacementMode::Bottom)

/// Keeps its flyout while it is open: whoever showed it need not.
class FlyoutPopup : public Popup {
    CLASS(FlyoutPopup, Popup)
public:
    explicit FlyoutPopup(Ref<FlyoutBase> flyout) : flyout(std::move(flyout)) {}

    /// What it stood beside is somewhere else then, and the window may end before it.
    void CloseWithResize(platform::Window& window) {
        resized = window.SizeChanged().Subscribe([this](auto&, auto&) {
            // Closing can drop the other references to this popup while its own handler still
            // runs.
            base::ReleaseLater(RefTo(this));
            SetIsOpen(false);
        });
    }

private:
    Ref<FlyoutBase> flyout;
    Subscription resized;
};

FlyoutBase::FlyoutBase() = default;
FlyoutBase::~FlyoutBase() = default;

bool FlyoutBase::IsOpen() const {
    auto shown = popup.lock();
    return shown && shown->IsOpen();
}

void FlyoutBase::Show(FrameworkElement& newTarget, std::optional<Point> position) {
    if (!newTarget.View()) return;
    ViewContext::Scope window(*newTarget.View());
    auto keep = RefTo(this);
    Hide();
    target = RefTo(&newTarget);
    // Raised before the presenter is asked for, so a handler can still set the content.
    opening.Raise(*this, nullptr);
    auto presenter = CreatePresenter();
    if (!presenter) return;

    auto shown = Make<FlyoutPopup>(keep);
    popup = shown;
    shown->SetIsLightDismissEnabled(true);
    shown->SetChild(presenter);
    popupClosed = shown->Closed().Subscribe([this](auto&, auto) {
        // The closing popup may hold the last other reference to the flyout, which has to outlast
        // its handlers.
        auto keep = RefTo(this);
        closed.Raise(*this, nullptr);
    });
    keyDown = presenter->KeyDown().Subscribe([this](auto&, KeyRoutedEventArgs& key) {
        if (key.Key() != VirtualKey::Escape) return;
        key.SetHandled(true);
        Hide();
    });
    presenter->SetMaxHeight(std::min(presenter->MaxHeight(), newTarget.View()->Window().Bounds().height));
    // Once the target has left its window FindPlace gives none, and the popup stays at its last
    // place.
    shown->SetPlacement(
        [this, position, last = Point()](Size size) mutable { return last = FindPlace(size, position).value_or(last); });
    shown->OpenFor(&newTarget);
    shown->CloseWithResize(newTarget.View()->Window());
    presenter->Focus(FocusState::Programmatic);
    opened.Raise(*this, nullptr);
}

std::optional<Point> FlyoutBase::FindPlace(Size size, std::optional<Point> position) const {
    auto around = Target();
    if (!around || !around->View()) return std::nullopt;
    auto toWindow = around->TransformToVisual(nullptr);
    // A given point becomes a rectangle without size, so both cases are placed by the same rules.
    Rect beside =
        position ? Rect(toWindow.Transform(*position), Size()) : toWindow.TransformBounds(Rect({}, around->RenderSize()));
    return PlaceBeside(beside, size, Placement(), around->View()->Window().Bounds());
}

void FlyoutBase::Hide() {
    if (auto shown = popup.lock()) shown->SetIsOpen(false);
}

}  // namespace veltramond::platform
