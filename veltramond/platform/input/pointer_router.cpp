/*
 * Turns pointer input into events for elements, with one contact per pointer id that remembers the
 * last input, the entered elements, the captor and the taps. Process finds what lies below, brings
 * entering and leaving up to date, then sends the event to the captor or else to the element
 * below, and feeds taps and manipulations. Captures that end are queued and told later, once the
 * handlers of the current input are through. Refresh repeats the entering and leaving without new
 * input.
 */
#include "veltramond/platform/input/pointer_router.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace veltramond::platform {

// Modifiers are read when the event is described, not when the input came; without a current view
// there are none.
Ref<PointerRoutedEventArgs> PointerRouter::Describe(const Contact& contact, const Ref<UIElement>& source) {
    auto* view = ViewContext::Current();
    return Make<PointerRoutedEventArgs>(source, contact.last.pointer, contact.last.position, contact.last.properties,
                                        view ? view->CoreWindow().KeyModifiers() : VirtualKeyModifiers::None);
}

/// What lies below, or what holds it when that is disabled.
Ref<UIElement> PointerRouter::FindTarget(Point position) const {
    auto hit = view.HitTest(position);
    if (!hit) return nullptr;
    auto elements = EventRoute::OfPointer(*hit).Elements();
    auto isDisabled = [](const Ref<UIElement>& element) {
        const auto* control = dynamic_cast<const Control*>(element.get());
        return control && !control->IsEnabled();
    };
    // Elements run from the hit outwards. With a text in a disabled button in a panel, the search
    // from the outer end stops at the button, and base() of a reverse iterator lies one step
    // further out: the panel is the target. If the outermost element is disabled, there is no
    // target.
    auto outermost = std::ranges::find_if(elements | std::views::reverse, isDisabled);
    if (outermost == elements.rend()) return hit;
    return outermost.base() == elements.end() ? nullptr : *outermost.base();
}

void PointerRouter::Process(const PointerInput& input) {
    // An open composition ends before the press reaches any element.
    if (input.kind == PointerInput::Kind::Pressed) view.CoreWindow().EndComposition();
    {
        base::Temporarily deeper(running, running + 1);
        Contact& contact = contacts[input.pointer.pointerId];
        // Describe reads from here, so the input is stored before any event is raised.
        contact.last = input;
        // One that has only moved within the tree still has the pointer.
        if (auto captor = contact.captor.lock(); captor && captor->View() != &view) EndCapture(contact);
        view.CoreWindow().SetPointerPosition(input.position);

        bool isAway = input.kind == PointerInput::Kind::Left || input.kind == PointerInput::Kind::Canceled;
        // A pointer that is away lies over nothing, so UpdateEntered makes it leave what it had
        // entered; under a capture, only the captor is told.
        auto below = isAway ? nullptr : FindTarget(input.position);
        UpdateEntered(contact, below);
        auto captor = contact.captor.lock();
        auto target = captor ? captor : below;

        switch (input.kind) {
            case PointerInput::Kind::Moved:
                contact.taps.OnMoved(input);
                if (target) EventRoute::OfPointer(*target).Raise(RoutedEvents::PointerMoved, *Describe(contact, target));
                manipulations.OnMoved(input);
                break;
            case PointerInput::Kind::Pressed:
                Press(contact, below);
                break;
            case PointerInput::Kind::Released:
                Lift(contact, below);
                break;
            case PointerInput::Kind::Wheel:
                Wheel(contact, target);
                break;
            case PointerInput::Kind::Left:
                break;
            case PointerInput::Kind::Canceled:
                contact.taps.Cancel();
                manipulations.OnReleased(input);
                EndCapture(contact);
                break;
        }
    }
    // The block above has restored the count by now. It is zero only in the outermost call, so a
    // Process started by a handler leaves its lost captures to the one around it.
    if (running == 0) TellLostCaptures();
}

void PointerRouter::Press(Contact& contact, const Ref<UIElement>& below) {
    // A press that closes a popup is used up: no PointerPressed, tap or manipulation comes of it.
    if (DismissPopup(below)) return;
    auto captor = contact.captor.lock();
    auto target = captor ? captor : below;
    if (!target) return;
    ToolTipService::Dismiss();
    // Taps and manipulations begin at what lies below, even when the event itself goes to a
    // captor.
    contact.taps.OnPressed(contact.last, below);
    EventRoute::OfPointer(*target).Raise(RoutedEvents::PointerPressed, *Describe(contact, target));
    manipulations.OnPressed(contact.last, below);
}

void PointerRouter::Lift(Contact& contact, const Ref<UIElement>& below) {
    // A finger that has rested is a secondary button.
    if (contact.taps.IsHeld()) contact.last.properties.pointerUpdateKind = PointerUpdateKind::RightButtonReleased;
    auto captor = contact.captor.lock();
    if (auto target = captor ? captor : below) {
        EventRoute::OfPointer(*target).Raise(RoutedEvents::PointerReleased, *Describe(contact, target));
    }
    // Only the last button ends the capture: with left and right down, letting go of one keeps it.
    // The captor has heard of the release by now.
    if (!contact.last.properties.IsAnyButtonPressed()) EndCapture(contact);
    manipulations.OnReleased(contact.last);
    contact.taps.OnReleased(contact.last, below, tapCounter);
    if (contact.last.pointer.pointerDeviceType != PointerDeviceType::Touch) return;
    // A lifted finger hovers nowhere, unlike a mouse, so it leaves what it had entered.
    UpdateEntered(contact, nullptr);
    // The contact is gone after this, so nothing may use the reference any more.
    contacts.erase(contact.last.pointer.pointerId);
}

void PointerRouter::Wheel(Contact& contact, const Ref<UIElement>& target) {
    if (!target || contact.last.properties.mouseWheelDelta == 0) return;
    EventRoute::OfPointer(*target).Raise(RoutedEvents::PointerWheelChanged, *Describe(contact, target));
}

bool PointerRouter::DismissPopup(const Ref<UIElement>& below) {
    const auto& popups = view.OpenPopups();
    // Searched from the end of the list, passing over popups without light dismissal.
    auto topmost = std::ranges::find_if(popups | std::views::reverse, &Popup::IsLightDismissEnabled);
    if (topmost == popups.rend()) return false;
    if (below) {
        auto elements = EventRoute::OfKeys(*below).Elements();
        // A press inside the popup goes on as usual; one over nothing at all counts as outside.
        if (std::ranges::find(elements, (*topmost)->Child()) != elements.end()) return false;
    }
    (*topmost)->ChangeValue(Popup::IsOpenProperty(), false);
    return true;
}

// --- Entering and leaving

void PointerRouter::UpdateEntered(Contact& contact, const Ref<UIElement>& below) {
    std::vector<Ref<UIElement>> before;
    for (const auto& link : contact.entered) {
        // Elements that have been destroyed since drop out here and get no PointerExited.
        if (auto element = link.lock()) before.push_back(std::move(element));
    }
    std::vector<Ref<UIElement>> now;
    if (auto captor = contact.captor.lock()) {
        // While somebody has captured the pointer, only that element hears of its own bounds.
        now = before;
        // The others stay as they were until the capture ends. With a captured button in a panel,
        // moving off both leaves the panel in the list and tells only the button; the next update
        // after the capture tells the panel.
        std::erase(now, captor);
        auto under = below ? EventRoute::OfPointer(*below).Elements() : std::vector<Ref<UIElement>>();
        if (std::ranges::find(under, captor) != under.end()) now.insert(now.begin(), captor);
    } else if (below) {
        now = EventRoute::OfPointer(*below).Elements();
    }

    // Stored before any event is raised, so that a handler that leads back here compares with the
    // new list and does not repeat the same change.
    contact.entered.assign(now.begin(), now.end());
    auto isIn = [](const auto& list, const Ref<UIElement>& element) {
        return std::ranges::find(list, element) != list.end();
    };
    // Leaving goes from the inside out, entering from the outside in. Each event is raised on one
    // element alone, since its parents stand in the list themselves.
    for (const auto& element : before) {
        if (!isIn(now, element)) EventRoute::Only(*element).Raise(RoutedEvents::PointerExited, *Describe(contact, element));
    }
    for (const auto& element : now | std::views::reverse) {
        if (!isIn(before, element))
            EventRoute::Only(*element).Raise(RoutedEvents::PointerEntered, *Describe(contact, below));
    }
}

// Compares the last known places with the tree as it is now, for when elements move below a
// resting pointer. Pointers that have left or were canceled are passed over, since their last
// position no longer counts.
void PointerRouter::Refresh() {
    ToolTipService::Rest rest;
    for (auto& [id, contact] : contacts) {
        bool isAway = contact.last.kind == PointerInput::Kind::Left || contact.last.kind == PointerInput::Kind::Canceled;
        if (!isAway) UpdateEntered(contact, FindTarget(contact.last.position));
    }
}

// --- Capture

bool PointerRouter::Capture(const Pointer& pointer, UIElement& element) {
    auto contact = contacts.find(pointer.pointerId);
    // A pointer without a contact, such as a finger that has lifted, cannot be captured.
    if (contact == contacts.end()) return false;
    if (contact->second.captor.lock().get() == &element) return true;
    // The former captor loses the pointer and is told later; asking again as the present captor
    // never gets this far.
    EndCapture(contact->second);
    contact->second.captor = RefOf(element);
    return true;
}

// An element can give up only its own capture; for a pointer that another one holds, nothing
// happens.
void PointerRouter::Release(const Pointer& pointer, const UIElement& element) {
    auto contact = contacts.find(pointer.pointerId);
    if (contact != contacts.end() && contact->second.captor.lock().get() == &element) EndCapture(contact->second);
}

void PointerRouter::ReleaseAll(const UIElement& element) {
    for (auto& [id, contact] : contacts) {
        if (contact.captor.lock().get() == &element) EndCapture(contact);
    }
}

std::vector<Pointer> PointerRouter::CapturesOf(const UIElement& element) const {
    std::vector<Pointer> pointers;
    for (const auto& [id, contact] : contacts) {
        if (contact.captor.lock().get() == &element) pointers.push_back(contact.last.pointer);
    }
    return pointers;
}

// Clears the captor at once but only queues the news. During input the outermost Process tells it,
// otherwise the dispatcher does. A captor that no longer exists needs no telling.
void PointerRouter::EndCapture(Contact& contact) {
    if (contact.captor.expired()) return;
    lostCaptures.push_back({std::exchange(contact.captor, {}), contact.last.pointer});
    if (running > 0) return;
    // The window may be gone when this runs, so the router is touched only while the window still
    // exists.
    auto tell = [this, window = view.Window().weak_from_this()] {
        if (!window.expired()) TellLostCaptures();
    };
    view.Dispatcher().RunAsync(CoreDispatcherPriority::High, tell).Forget();
}

void PointerRouter::TellLostCaptures() {
    // The queue is emptied before the first handler runs, so captures lost in handlers start a new
    // one.
    for (const auto& [link, pointer] : std::exchange(lostCaptures, {})) {
        auto element = link.lock();
        auto contact = contacts.find(pointer.pointerId);
        // Whoever lost the pointer and took it back in the meantime hears nothing.
        bool hasItAgain = element && contact != contacts.end() && contact->second.captor.lock() == element;
        if (!element || hasItAgain) continue;
        // For a finger whose contact is already erased, the event is put together from the saved
        // pointer and the window's pointer position, with no button down.
        Contact gone{.last = {.pointer = pointer, .position = view.CoreWindow().PointerPosition()}};
        const Contact& described = contact == contacts.end() ? gone : contact->second;
        EventRoute::Only(*element).Raise(RoutedEvents::PointerCaptureLost, *Describe(described, element));
    }
}

}  // namespace veltramond::platform
