#include "veltramond/platform/windows/popup.h"

#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(Popup, IsOpen, false, Affects::Nothing, &Popup::OnIsOpenChanged)
DEFINE_PROPERTY(Popup, HorizontalOffset, 0.0, Affects::Nothing, &Popup::FollowPlace)
DEFINE_PROPERTY(Popup, VerticalOffset, 0.0, Affects::Nothing, &Popup::FollowPlace)
DEFINE_PROPERTY(Popup, IsLightDismissEnabled, false)

Popup::~Popup() {
    if (child) child->parent = nullptr;
}

Popup* Popup::Around(const UIElement& element) {
    const UIElement* root = &element;
    while (root->VisualParent()) root = root->VisualParent();
    return root->isPopupRoot ? static_cast<Popup*>(root->parent) : nullptr;
}

void Popup::SetChild(Ref<UIElement> value) {
    if (value == child) return;
    if (value && value->parent) throw base::InvalidOperationException(u"The element already has a parent.");
    auto* shownIn = openIn;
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
        SetDataContext(element->DataContext());
        SetRequestedTheme(element->ActualTheme());
    }
    SetIsOpen(true);
}

void Popup::Open() {
    auto* view = View();
    auto openedFor = owner.lock();
    if (!view && openedFor) view = openedFor->View();
    if (!view) view = ViewContext::Current();
    if (!view || openIn) return;
    ViewContext::Scope scope(*view);
    focusedBefore = view->Focus().FocusedElement();
    Show(*view);
    opened.Raise(*this, nullptr);
}

void Popup::Close() {
    if (!openIn) return;
    ViewContext::Scope scope(*openIn);
    Hide();
    closed.Raise(*this, nullptr);
}

void Popup::Show(ViewContext& view) {
    openIn = &view;
    view.Add(RefTo(this));
    if (!child) return;
    if (View()) UpdateLayout();  // the child lies next to the popup's own place
    child->SetView(&view);
    child->InvalidateMeasure();
    view.LayOut(*child);
}

void Popup::Hide() {
    auto& view = *std::exchange(openIn, nullptr);
    if (child) {
        auto before = std::exchange(focusedBefore, {}).lock();
        if (HasFocusInside(view) && before) before->Focus(FocusState::Programmatic);
        view.Focus().Leave(*child);
        child->SetView(nullptr);
        view.Dispatcher().ReleaseLater(child);
    }
    view.Remove(*this);
}

bool Popup::HasFocusInside(ViewContext& view) const {
    auto focused = view.Focus().FocusedElement();
    if (!focused) return false;
    auto elements = EventRoute::OfKeys(*focused).Elements();
    return std::ranges::find(elements, child) != elements.end();
}

// --- Place

Rect Popup::FindSlot(Size desired) const {
    Point corner = View() ? TransformToVisual(nullptr).Transform({}) : Point();
    return Rect(corner + Point{HorizontalOffset(), VerticalOffset()}, desired);
}

void Popup::FollowPlace() {
    if (openIn && child && FindSlot(child->DesiredSize()) != child->lastSlot) child->InvalidateArrange();
}

}  // namespace veltramond::platform
