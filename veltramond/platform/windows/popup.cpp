/*
 * Shows a child as a root of its own in a view while IsOpen is true. Open picks the view, notes
 * the focus and calls Show, which adds the popup to the view and lays the child out; Close undoes
 * this through Hide, which gives the focus back. openIn tells whether the popup is really shown,
 * as IsOpen may be true before there is a view to show it in.
 */
#include "veltramond/platform/windows/popup.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(Popup, IsOpen, false, Affects::Nothing, &Popup::OnIsOpenChanged)
DEFINE_PROPERTY(Popup, HorizontalOffset, 0.0, Affects::Nothing, &Popup::FollowPlace)
DEFINE_PROPERTY(Popup, VerticalOffset, 0.0, Affects::Nothing, &Popup::FollowPlace)
DEFINE_PROPERTY(Popup, IsLightDismissEnabled, false)

Popup::~Popup() {
    // Others may still hold the child, and its parent is a plain pointer.
    if (child) child->parent = nullptr;
}

Popup* Popup::Around(const UIElement& element) {
    const UIElement* root = &element;
    while (root->VisualParent()) root = root->VisualParent();
    // The cast holds because SetChild sets the flag and makes the popup the parent together.
    return root->isPopupRoot ? static_cast<Popup*>(root->parent) : nullptr;
}

void Popup::SetChild(Ref<UIElement> value) {
    if (value == child) return;
    if (value && value->parent) throw base::InvalidOperationException(u"The element already has a parent.");
    auto* shownIn = openIn;
    // An open popup changes its child while IsOpen stays true: Hide and Show run without Opened or
    // Closed being raised.
    if (shownIn) Hide();
    if (child) {
        child->SetParent(nullptr);
        child->isPopupRoot = false;
    }
    base::ReleaseLater(std::exchange(child, std::move(value)));
    if (child) {
        child->isPopupRoot = true;
        child->SetParent(this);
    }
    if (shownIn) Show(*shownIn);
}

void Popup::PassOn(const PropertyChange& change) {
    if (child) child->OnInheritedChange(change);
}

// --- Opening and closing

void Popup::OnIsOpenChanged() {
    if (IsOpen()) {
        Open();
    } else {
        Close();
    }
}

void Popup::OnViewChanged() {
    // A popup that a template opens waits for the window; one that leaves its window closes.
    if (IsOpen() && !openIn) Open();
    if (openIn && openIn != View()) ChangeValue(IsOpenProperty(), false);
}

void Popup::OpenFor(FrameworkElement* element) {
    if (element) {
        owner = WeakRefTo(element);
        FollowSurroundingsOf(*element);
    }
    SetIsOpen(true);
}

void Popup::FollowSurroundingsOf(FrameworkElement& element) {
    auto follow = [&](const DependencyProperty& own, const DependencyProperty& source) {
        SetBinding(own, Make<Binding>(Binding::Settings{.path = source, .source = RefTo(&element)}));
    };
    follow(DataContextProperty(), DataContextProperty());
    follow(RequestedThemeProperty(), ActualThemeProperty());
}

void Popup::SetPlacement(Placement value) {
    placement = std::move(value);
    FollowPlace();
}

void Popup::Open() {
    auto* view = View();
    auto openedFor = owner.lock();
    if (!view && openedFor) view = openedFor->View();
    if (!view) view = ViewContext::Current();
    // With no view to go to, IsOpen stays true and OnViewChanged tries again.
    if (!view || view->IsClosing() || openIn) return;
    ViewContext::Scope scope(*view);
    focusedBefore = view->Focus().FocusedElement();
    wasOwnerInSight = IsOwnerInSight();
    Show(*view);
    opened.Raise(*this, nullptr);
}

void Popup::Close() {
    // Hiding moves the focus, and a handler may close the popup again; without isHiding it would
    // be taken out of the view twice.
    if (!openIn || isHiding) return;
    ViewContext::Scope scope(*openIn);
    Hide();
    closed.Raise(*this, nullptr);
    // While Hide ran, openIn was still set, so an Open asked for then did nothing.
    if (IsOpen()) Open();  // whoever got the focus back has asked for it
}

void Popup::Show(ViewContext& view) {
    openIn = &view;
    // Comes before the layout, as LayOut looks for the child among the view's popups to find its
    // slot.
    view.Add(RefTo(this));
    if (!child) return;
    if (View()) UpdateLayout();  // the child lies next to the popup's own place
    child->SetView(&view);
    child->InvalidateMeasure();
    view.LayOut(*child);
}

void Popup::Hide() {
    base::Temporarily hiding(isHiding, true);
    auto& view = *openIn;
    if (child) {
        CloseInnerPopups();
        auto before = std::exchange(focusedBefore, {}).lock();
        // The focus returns only if it was inside; had the user moved it elsewhere, it stays
        // there. This needs the child still in the view.
        if (HasFocusInside(view) && before) before->Focus(FocusState::Programmatic);
        view.Focus().Leave(*child);
        child->SetView(nullptr);
        view.Dispatcher().ReleaseLater(child);
    }
    openIn = nullptr;
    view.Remove(*this);
}

void Popup::CloseInnerPopups() {
    // The loop runs over a copy, since closing takes popups out of the list. One opened from
    // inside an inner popup is closed by that popup's own Hide.
    for (const auto& other : std::vector(openIn->OpenPopups())) {
        auto element = other->owner.lock();
        if (!element || Around(*element) != this) continue;
        Application::Current().Guard(u"Popup", [&] { other->ChangeValue(IsOpenProperty(), false); });
    }
}

bool Popup::HasFocusInside(ViewContext& view) const {
    auto focused = view.Focus().FocusedElement();
    if (!focused) return false;
    auto elements = EventRoute::OfKeys(*focused).Elements();
    return std::ranges::find(elements, child) != elements.end();
}

// --- Place

Rect Popup::FindSlot(Size desired) {
    Point corner;
    if (placement) {
        Attempt(PlaceDirt, [&] { corner = placement(desired); });
    } else if (View()) {
        corner = TransformToVisual(nullptr).Transform({});
    }
    // A popup at (100, 40) with a vertical offset of 24 and a child of 200 by 80 gives the slot
    // (100, 64), 200 by 80.
    return Rect(corner + Point{HorizontalOffset(), VerticalOffset()}, desired);
}

void Popup::FollowPlace() {
    // Compared first, because the view calls this in each layout round: invalidating regardless
    // would keep Settle from coming to rest.
    if (openIn && child && FindSlot(child->DesiredSize()) != child->lastSlot) child->InvalidateArrange();
}

bool Popup::IsOwnerInSight() const {
    auto openedFor = owner.lock();
    return openedFor ? VisualTreeHelper::IsVisible(*openedFor) : VisualTreeHelper::IsVisible(*this);
}

void Popup::CloseWithOwner() {
    if (wasOwnerInSight && !IsOwnerInSight()) ChangeValue(IsOpenProperty(), false);
}

}  // namespace veltramond::platform
