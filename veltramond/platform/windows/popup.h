#pragma once

#include "veltramond/platform/elements/framework_element.h"

#include <functional>

namespace veltramond::platform {

/// Shows an element above everything else in the window, without taking the focus. The element is a root of its own: its
/// pointer events end there, while keys go on to the popup and the control around it.
class Popup : public FrameworkElement {
    CLASS(Popup, FrameworkElement)
public:
    ~Popup() override;

    Ref<UIElement> Child() const { return child; }
    void SetChild(Ref<UIElement> value);

    /// Opening and closing are complete when the call returns, with Opened and Closed raised.
    PROPERTY(bool, IsOpen)
    /// For a popup that stands in no panel: opens it in the window of the element that it belongs to, with that element's
    /// data and theme. Without one, or where that stands in no window, the current window counts. A popup whose element, or
    /// place, was in sight closes when it no longer is.
    void OpenFor(FrameworkElement* element);
    /// From now on the popup has the element's data and theme.
    void FollowSurroundingsOf(FrameworkElement& element);
    /// Says where the child goes in the window, by its size. Asked at each layout, so that it stays beside what moves.
    using Placement = std::function<Point(Size)>;
    void SetPlacement(Placement value);
    /// From the popup's own place, or from the window's corner when it stands in no panel.
    PROPERTY(double, HorizontalOffset)
    PROPERTY(double, VerticalOffset)
    /// A press outside closes the topmost such popup, and does nothing else.
    PROPERTY(bool, IsLightDismissEnabled)

    Event<Popup&, std::nullptr_t>& Opened() { return opened; }
    Event<Popup&, std::nullptr_t>& Closed() { return closed; }

    /// The popup that shows an element, or null.
    static Popup* Around(const UIElement& element);

    // For the view that shows the popup: where its child lies in the window.
    Rect FindSlot(Size desired);
    void FollowPlace();
    void CloseWithOwner();
    /// For a popup that has taken the keys while nothing had them, since another window was active.
    void GiveFocusBackTo(const Ref<UIElement>& element) {
        if (focusedBefore.expired()) focusedBefore = element;
    }

protected:
    void PassOn(const PropertyChange& change) override;
    void OnViewChanged() override;

private:
    void OnIsOpenChanged();
    void Open();
    void Close();
    void Show(ViewContext& view);
    void Hide();
    bool HasFocusInside(ViewContext& view) const;
    bool IsOwnerInSight() const;
    /// Those that were opened for something in this one.
    void CloseInnerPopups();

    Ref<UIElement> child;
    WeakRef<UIElement> owner;          // what it was opened for
    WeakRef<UIElement> focusedBefore;  // gets the focus back
    ViewContext* openIn = nullptr;
    bool isHiding = false;
    bool wasOwnerInSight = false;
    Placement placement;
    Event<Popup&, std::nullptr_t> opened;
    Event<Popup&, std::nullptr_t> closed;
};

}  // namespace veltramond::platform
