/*
 * Decides which element of a view gets the keys, and moves that focus on request, by Tab order or
 * when the window is activated. Focus and Move choose a target and pass it to MoveTo, which ends
 * the composition, settles bindings, and then raises LostFocus and GotFocus in that order. The
 * focused element is held weakly and handlers may move it again, so the code looks it up anew
 * after calling them. While the window is inactive nothing is focused; focusedWhenActive and
 * stateWhenActive keep what to restore.
 */
#include "veltramond/platform/input/focus_manager.h"

#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

Ref<UIElement> FocusManager::GetFocusedElement() {
    auto* view = ViewContext::Current();
    return view ? view->Focus().FocusedElement() : nullptr;
}

bool FocusManager::TryMoveFocus(FocusNavigationDirection direction) {
    auto* view = ViewContext::Current();
    return view && view->Focus().Move(direction);
}

// --- Who can take it

bool FocusManager::CanFocus(const UIElement& element) {
    const auto* control = dynamic_cast<const Control*>(&element);
    if (!control || !control->IsTabStop() || !element.View()) return false;
    // One collapsed element or disabled control further out is enough to rule out everything
    // inside it.
    for (const UIElement* around = &element; around; around = around->VisualParent()) {
        if (around->Visibility() == Visibility::Collapsed) return false;
        const auto* outer = dynamic_cast<const Control*>(around);
        if (outer && !outer->IsEnabled()) return false;
    }
    return true;
}

namespace {

/// Lists the tab stops of a tree: in each control those of the lowest tab index first, then in the order of the tree.
class TabStopCollector {
public:
    explicit TabStopCollector(bool (*canFocus)(const UIElement&)) : canFocus(canFocus) {}

    void Add(UIElement& element) {
        if (element.Visibility() == Visibility::Collapsed) return;
        size_t before = stops.size();
        if (canFocus(element)) stops.push_back(RefOf(element));
        std::vector<Control*> controls;
        FindControls(element, controls);
        // Indexes compete only among the controls found at this level. If A has index 2 and holds
        // a control of index 1, and B has index 1, the order is B, A, then the one in A. The sort
        // is stable, so equal indexes keep the order of the tree.
        std::ranges::stable_sort(controls, {}, [](const Control* control) { return control->TabIndex(); });
        for (auto* control : controls) Add(*control);
        const auto* around = dynamic_cast<const Control*>(&element);
        // Everything from before onwards was added by this element and its content, so stops of
        // its neighbours stay untouched.
        if (around && around->TabNavigation() == KeyboardNavigationMode::Once) KeepOne(before);
    }

    std::vector<Ref<UIElement>> stops;

private:
    /// Of all that a list holds, the Tab key stops at one: where the focus is, or else at what is selected.
    void KeepOne(size_t start) {
        if (stops.size() <= start + 1) return;
        auto first = stops.begin() + static_cast<ptrdiff_t>(start);
        auto isFocused = [](const Ref<UIElement>& stop) { return stop->FocusState() != FocusState::Unfocused; };
        // The cast holds because CanFocus accepts nothing but controls.
        auto isEntry = [](const Ref<UIElement>& stop) { return static_cast<const Control&>(*stop).IsTabEntry(); };
        auto kept = std::find_if(first, stops.end(), isFocused);
        if (kept == stops.end()) kept = std::find_if(first, stops.end(), isEntry);
        // With start 3 and eight stops, the chosen one moves to place 3 and places 4 to 7 go. If
        // none is focused or an entry, the first one stays.
        if (kept != stops.end()) std::iter_swap(first, kept);
        stops.erase(first + 1, stops.end());
    }

    static void FindControls(const UIElement& element, std::vector<Control*>& controls) {
        for (const auto& child : element.VisualChildren()) {
            if (auto* control = dynamic_cast<Control*>(child.get())) {
                // Does not look inside: Add does that later, so that the inner controls are sorted
                // among themselves.
                controls.push_back(control);
            } else if (child->Visibility() == Visibility::Visible) {
                FindControls(*child, controls);
            }
        }
    }

    bool (*canFocus)(const UIElement&);
};

}  // namespace

std::vector<Ref<UIElement>> FocusManager::TabStops(UIElement& subtree) {
    TabStopCollector collector(&CanFocus);
    collector.Add(subtree);
    return std::move(collector.stops);
}

Ref<UIElement> FocusManager::FindFirstFocusableElement(UIElement& subtree) {
    auto stops = TabStops(subtree);
    return stops.empty() ? nullptr : stops.front();
}

Ref<UIElement> FocusManager::FindLastFocusableElement(UIElement& subtree) {
    auto stops = TabStops(subtree);
    return stops.empty() ? nullptr : stops.back();
}

// --- Moving it

bool FocusManager::Focus(UIElement& element, platform::FocusState nextState) {
    if (nextState == platform::FocusState::Unfocused) throw base::ArgumentException(u"state");
    // An element that cannot take the focus, like a panel, passes it to the first tab stop inside.
    auto target = CanFocus(element) ? RefOf(element) : FindFirstFocusableElement(element);
    if (!target) return false;
    MoveTo(target, nextState);
    // A handler may have sent the focus elsewhere, and then the answer is false.
    return focused.lock() == target;
}

static void TellAssistants(UIElement& focused) {
    auto peer = AutomationPeer::ListenerExists() ? focused.GetOrCreateAutomationPeer() : nullptr;
    if (peer) peer->RaiseAutomationEvent(AutomationEvents::FocusChanged);
}

static void SettleBindings(const EventRoute& left, const EventRoute& entered) {
    for (const auto& element : left.Elements()) {
        // Both routes run outwards, so from the first shared element on the focus is still inside.
        // From box, form, page to button, form, page, only the box is settled.
        if (std::ranges::find(entered.Elements(), element) != entered.Elements().end()) return;
        element->SettleBindings();
    }
}

void FocusManager::MoveTo(const Ref<UIElement>& next, platform::FocusState nextState) {
    // The composed text must be typed while the former element still has the focus. Its listeners
    // may move the focus, which is why former is read only afterwards.
    if (next != focused.lock()) view.CoreWindow().EndComposition();
    auto former = focused.lock();
    // Set even if the element stays the same: a change from pointer to keyboard raises no event.
    state = nextState;
    if (next == former) return;
    focused = next;
    // Whoever fails on it, the keys go to the next one.
    auto tell = [](const auto& raise) { Application::Current().Guard(u"Focus", raise); };
    if (former) {
        auto left = EventRoute::OfKeys(*former);
        // Comes before LostFocus, so that its handlers find the bindings settled.
        SettleBindings(left, next ? EventRoute::OfKeys(*next) : EventRoute());
        RoutedEventArgs arguments(former);
        tell([&] { left.Raise(RoutedEvents::LostFocus, arguments); });
    }
    // Somebody who lost the focus may have sent it elsewhere.
    if (next && focused.lock() == next) {
        RoutedEventArgs arguments(next);
        tell([&] { EventRoute::OfKeys(*next).Raise(RoutedEvents::GotFocus, arguments); });
        TellAssistants(*next);
    }
}

/// What the Tab key goes round in: the nearest cycle, or all that the window or popup holds.
static Ref<UIElement> FindTabRoot(UIElement& element) {
    // The pointer's route ends at a popup's content, which keeps Tab inside the popup; the route
    // for keys would lead out of it.
    auto route = EventRoute::OfPointer(element);
    for (const auto& around : route.Elements()) {
        const auto* control = dynamic_cast<const Control*>(around.get());
        if (control && control->TabNavigation() == KeyboardNavigationMode::Cycle) return around;
    }
    return route.Elements().back();
}

bool FocusManager::Move(FocusNavigationDirection direction) {
    auto current = FocusedElement();
    auto root = current ? FindTabRoot(*current) : view.Content();
    if (!root) return false;

    auto stops = TabStops(*root);
    if (stops.empty()) return false;
    // A list that keeps one stop keeps the focused one, so the focus is found here and the next
    // step leaves the list.
    auto place = std::ranges::find(stops, current);
    size_t count = stops.size();
    bool isNext = direction == FocusNavigationDirection::Next;
    size_t index = isNext ? 0 : count - 1;
    // Going back adds count - 1 instead of subtracting, as the index is unsigned: with four stops,
    // place 0 leads to 3, and forward from 3 leads to 0. Without a known place, it starts at the
    // first or the last stop.
    if (place != stops.end()) index = (place - stops.begin() + (isNext ? 1 : count - 1)) % count;
    if (stops[index] == current) return false;
    MoveTo(stops[index], platform::FocusState::Keyboard);
    return true;
}

// Call it while the subtree still has its parent, or the list around it cannot be found.
void FocusManager::Leave(const UIElement& subtree) {
    auto isInside = [&](const Ref<UIElement>& former) {
        auto isSubtree = [&](const Ref<UIElement>& element) { return element.get() == &subtree; };
        return former && std::ranges::any_of(EventRoute::OfKeys(*former).Elements(), isSubtree);
    };
    if (isInside(focusedWhenActive.lock())) {
        // In a list, another row will take it.
        auto around = EventRoute::OfKeys(const_cast<UIElement&>(subtree)).Elements();
        auto isList = [&](const Ref<UIElement>& element) { return element.get() != &subtree && As<ItemsControl>(element); };
        auto list = std::ranges::find_if(around, isList);
        // If the list itself takes no focus, Focus will later pick a tab stop inside it.
        focusedWhenActive = list == around.end() ? nullptr : *list;
    }
    if (isInside(focused.lock())) Clear();
}

// Takes the focus away and gives it back, so that bindings settle and handlers hear of it. Without
// a focused element it must stop here: in an inactive window, the second call would restore the
// focus too early.
void FocusManager::EndEdits() {
    if (!FocusedElement()) return;
    OnActivated(false);
    OnActivated(true);
}

void FocusManager::OnActivated(bool isActive) {
    if (!isActive) {
        // A repeated report of deactivation must not overwrite what is remembered.
        if (!FocusedElement()) return;
        focusedWhenActive = focused;
        stateWhenActive = state;
        Clear();
        return;
    }
    // Forgotten at once, so it is restored only once; an element that has died since is skipped.
    auto former = std::exchange(focusedWhenActive, {}).lock();
    if (!former) return;
    auto current = FocusedElement();
    // Focus that was set meanwhile stays where it is; a popup around it only learns where to
    // return it.
    if (!current) {
        Focus(*former, stateWhenActive);
    } else if (auto* popup = Popup::Around(*current)) {
        popup->GiveFocusBackTo(former);  // it has opened meanwhile
    }
}

}  // namespace veltramond::platform
