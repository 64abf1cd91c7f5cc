#pragma once

#include "veltramond/platform/controls/placement_mode.h"
#include "veltramond/platform/elements/framework_element.h"

#include <optional>

namespace veltramond::platform {

class Popup;

/// Something that opens above the window's content, beside an element or at a point of it, and takes the focus. It closes
/// when somebody presses the mouse elsewhere or the Escape key; the focus then returns to where it was.
class FlyoutBase : public DependencyObject {
    CLASS(FlyoutBase, DependencyObject)
public:
    FlyoutBase();
    ~FlyoutBase() override;

    PROPERTY(PlacementMode, Placement)
    bool IsOpen() const;
    /// What it was last opened at; null when that is gone.
    Ref<FrameworkElement> Target() const { return target.lock(); }

    /// Does nothing for an element that stands in no window.
    void ShowAt(FrameworkElement& newTarget) { Show(newTarget, std::nullopt); }
    /// At a point of the element.
    void ShowAt(FrameworkElement& newTarget, Point position) { Show(newTarget, position); }
    void Hide();

    Event<FlyoutBase&, std::nullptr_t>& Opening() { return opening; }
    /// The content has its place.
    Event<FlyoutBase&, std::nullptr_t>& Opened() { return opened; }
    Event<FlyoutBase&, std::nullptr_t>& Closed() { return closed; }

protected:
    /// What to show this time; null for nothing.
    virtual Ref<FrameworkElement> CreatePresenter() = 0;

private:
    void Show(FrameworkElement& newTarget, std::optional<Point> position);
    /// None when there is nothing to stand beside any more.
    std::optional<Point> FindPlace(Size size, std::optional<Point> position) const;

    WeakRef<FrameworkElement> target;
    WeakRef<Popup> popup;  // the window holds it while it is open
    Subscription popupClosed;
    Subscription keyDown;
    Event<FlyoutBase&, std::nullptr_t> opening;
    Event<FlyoutBase&, std::nullptr_t> opened;
    Event<FlyoutBase&, std::nullptr_t> closed;
};

}  // namespace veltramond::platform
