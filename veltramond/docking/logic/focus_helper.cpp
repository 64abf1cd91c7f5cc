/*
 * Moves the focus into an element, a docking window or a dock host, and remembers one target that
 * could not take it yet. FocusWithin drops the remembered target, unwraps frames and presenters,
 * and picks a FocusInto overload by what it finds. The one for windows may call FocusWithin again,
 * for the last focused element or for the content. An element that refuses the focus while it is
 * not loaded goes to pendingFocus, whose Loaded handler tries again.
 */
#include "veltramond/docking/logic/focus_helper.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/window_control.h"
#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Control;
using platform::FrameworkElement;
using platform::UIElement;

namespace {

/// The last element that was to get the focus and did not stand in a window yet. There is one at most.
class PendingFocus {
public:
    void WaitFor(const Ref<FrameworkElement>& newTarget, const Ref<FrameworkElement>& newFallback) {
        target = newTarget;
        fallback = newFallback;
        // OnLoaded compares the focus with this one to see whether it has moved in between.
        formerFocus = FocusHelper::GetFocusedElement();
        loaded = newTarget->Loaded().Subscribe([this](auto&, auto) { OnLoaded(); });
    }
    void Cancel() { loaded.End(); }
    // A target that was destroyed before it loaded no longer counts, though the subscription is
    // still active.
    bool IsWaiting() const { return loaded.IsActive() && !target.expired(); }

private:
    void OnLoaded();

    WeakRef<FrameworkElement> target;
    WeakRef<FrameworkElement> fallback;
    WeakRef<UIElement> formerFocus;
    Subscription loaded;
};

PendingFocus pendingFocus;

/// The element itself, or the first tab stop inside it.
bool FocusElementOrTabStop(UIElement& element) {
    auto* control = dynamic_cast<Control*>(&element);
    // A tab stop that refuses the focus does not end the attempt: the search goes on among its
    // descendants.
    if (control && control->IsTabStop() && FocusHelper::TryFocusElement(control)) return true;
    auto isTabStop = [](const Control& inner) { return inner.IsTabStop(); };
    auto inner = ui::VisualTreeHelperExtended::GetDescendant<Control>(element, isTabStop);
    return inner && FocusHelper::TryFocusElement(inner.get());
}

void PendingFocus::OnLoaded() {
    // One attempt is all: a later Loaded of the same element must not pull the focus back.
    loaded.End();
    auto element = target.lock();
    auto focused = FocusHelper::GetFocusedElement();
    // The focus counts as unmoved if it rests on nothing, on this dock host, or where it was at
    // WaitFor. If A had it then, the target gets it while A still has it, but not once B has.
    auto* dockHost = element ? platform::VisualTreeHelper::GetAncestor<DockHost>(*element) : nullptr;
    // Whoever has moved the focus meanwhile keeps it.
    if (!element || (focused && focused.get() != dockHost && !base::IsSame(formerFocus, focused))) return;
    if (FocusElementOrTabStop(*element)) return;
    auto second = fallback.lock();
    // The dock host may be null here, and TryFocusElement then answers false.
    if (!second || !FocusElementOrTabStop(*second)) FocusHelper::TryFocusElement(dockHost);
}

/// Frames and presenters stand for what they show.
UIElement& Unwrap(UIElement& element) {
    Ref<Object> content;
    if (auto* frame = dynamic_cast<WindowControl*>(&element)) content = frame->Content().Object();
    if (auto* presenter = dynamic_cast<platform::ContentPresenter*>(&element)) content = presenter->Content().Object();
    // Content that is null or no element leaves the frame or presenter itself as the result.
    auto* shown = dynamic_cast<UIElement*>(content.get());
    return shown ? *shown : element;
}

/// The row of a list that selects another one by now gives way to the list.
Ref<UIElement> WhatHasTheFocusNow(const Ref<UIElement>& last) {
    auto* list = platform::ItemsControl::ItemsControlFromItemContainer(*last);
    auto* selector = dynamic_cast<platform::Selector*>(list);
    // What is no row of a selector, or is the row still selected, stays the answer.
    if (!selector || selector->IsSelected(selector->IndexFromContainer(*last))) return last;
    return RefOf(static_cast<UIElement*>(selector));
}

bool FocusInto(UIElement& element, FrameworkElement* fallbackElement) {
    // Focus that is already inside stays where it is and does not jump to the first tab stop.
    if (FocusHelper::IsFocusWithin(element) || FocusElementOrTabStop(element)) return true;
    auto* target = dynamic_cast<FrameworkElement*>(&element);
    if (!target) return false;
    // One that is on its way to another place has not been told yet that it left.
    if (!target->IsLoaded() || !target->View()) pendingFocus.WaitFor(RefOf(target), RefOf(fallbackElement));
    // Waiting counts as failure, so FocusInto for a window lets the dock host hold the focus
    // meanwhile. OnLoaded accepts that and moves it on to the target.
    return false;
}

bool FocusWhatTakesIt(DockingWindow& window) {
    auto last = window.LastFocusedElement();
    // The window itself is ruled out, as FocusWithin would lead from it straight back to here.
    if (last && last.get() != &window && ui::VisualTreeHelperExtended::IsAncestorOf(window, *last)) {
        auto element = WhatHasTheFocusNow(last);
        if (element->Visibility() == platform::Visibility::Visible) return FocusHelper::FocusWithin(*element, &window);
    }
    auto content = base::As<UIElement>(window.Content().Object());
    return content ? FocusHelper::FocusWithin(*content, &window) : FocusInto(window, nullptr);
}

bool FocusInto(DockingWindow& window) {
    if (FocusWhatTakesIt(window)) return true;
    auto container = window.ParentActiveContainer();
    auto* dockHost = container ? container->GetDockHost() : nullptr;
    if (!dockHost || !window.GetDockSite()) return false;
    // IsInUse reads the active window to learn which container the dock host holds the focus for,
    // so the window has to become active.
    window.GetDockSite()->ChangeValue(DockSite::ActiveWindowProperty(), RefOf(&window));
    return FocusHelper::TryFocusElement(dockHost);
}

/// Into its latest window.
bool FocusInto(const DockHost& dockHost) {
    if (FocusHelper::IsFocusWithin(dockHost)) return true;
    auto windows = HierarchyHelper::FindAll<DockingWindow>(dockHost);
    // Among equal times the first window wins. Without windows this is the end, and the answer is
    // false.
    auto latest = std::ranges::max_element(windows, {}, [](const auto& window) { return window->LastActiveDateTime(); });
    return latest != windows.end() && FocusInto(**latest);
}

}  // namespace

Ref<UIElement> FocusHelper::GetFocusedElement() {
    return platform::FocusManager::GetFocusedElement();
}

bool FocusHelper::IsFocusWithin(const UIElement& targetElement) {
    return ui::VisualTreeHelperExtended::IsFocusWithin(targetElement);
}

// Null, or an element that is no control, gives false.
bool FocusHelper::TryFocusElement(UIElement* element) {
    auto* control = dynamic_cast<Control*>(element);
    return control && control->Focus(platform::FocusState::Programmatic);
}

bool FocusHelper::IsInUse(const IActiveContainer& container) {
    auto* element = dynamic_cast<const UIElement*>(&container);
    if (element && IsFocusWithin(*element)) return true;
    auto dockHost = base::As<DockHost>(GetFocusedElement());
    auto active = dockHost && dockHost->GetDockSite() ? dockHost->GetDockSite()->ActiveWindow() : nullptr;
    return active && active->ParentActiveContainer().get() == &container;
}

bool FocusHelper::IsFocusFree() {
    return !GetFocusedElement() && !pendingFocus.IsWaiting();
}

bool FocusHelper::FocusWithin(UIElement& targetElement) {
    return FocusWithin(targetElement, nullptr);
}

bool FocusHelper::FocusWithin(UIElement& targetElement, FrameworkElement* fallbackElement) {
    // A nested call for the last focused element or the content passes here before it sets its own
    // wait, so that wait survives.
    pendingFocus.Cancel();
    auto& element = Unwrap(targetElement);
    auto* window = dynamic_cast<DockingWindow*>(&element);
    auto* dockHost = dynamic_cast<DockHost*>(&element);
    bool isFocused = window ? FocusInto(*window) : dockHost ? FocusInto(*dockHost) : FocusInto(element, fallbackElement);
    // When the content refuses, the frame or presenter around it is tried.
    return isFocused || (&element != &targetElement && TryFocusElement(&targetElement));
}

}  // namespace veltramond::docking
