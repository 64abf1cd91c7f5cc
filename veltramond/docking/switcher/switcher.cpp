/*
 * Runs the life of a switcher from the opening key to the activation of the chosen window.
 * ProcessKeyDown sets the dock site, Open takes a snapshot of its windows and selects the active
 * one, and OnOpened shows the popup and takes the focus. Further keys move SelectedWindow through
 * the lists, and Close hides the popup and activates the choice. IsOpen guards these steps: Close
 * clears it before anything else can call back, so nested calls return at once.
 */
#include "veltramond/docking/switcher/switcher.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/logic/animation_helper.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::docking {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

DEFINE_READ_ONLY_PROPERTY(SwitcherBase, IsOpen, false)
DEFINE_PROPERTY(SwitcherBase, SelectedWindow, nullptr, platform::Affects::Nothing, &SwitcherBase::SelectedWindowHasChanged)

void SwitcherBase::SelectedWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    OnSelectedWindowChanged(oldValue, newValue);
}

// --- Keys

namespace {

// Ties a key, with its exact modifiers, to the selection method that it runs.
struct KeyGesture {
    VirtualKey key;
    VirtualKeyModifiers modifiers;
    // Calls through this pointer are virtual, so an override in a derived switcher also answers
    // the key.
    void (SwitcherBase::*action)();
};

const KeyGesture* FindGesture(const platform::KeyRoutedEventArgs& arguments) {
    using enum VirtualKeyModifiers;
    static const KeyGesture gestures[] = {
        {VirtualKey::Tab, Control, &SwitcherBase::SelectNextDocument},
        {VirtualKey::F7, Menu, &SwitcherBase::SelectNextToolWindow},
        {VirtualKey::Tab, Control | Shift, &SwitcherBase::SelectPreviousDocument},
        {VirtualKey::F7, Menu | Shift, &SwitcherBase::SelectPreviousToolWindow},
    };
    // Read from the keyboard, not from the event. They must match exactly: Ctrl+Alt+Tab finds
    // nothing, and Shift leads to the entries that go backwards.
    auto modifiers = ui::Keyboard::ModifierKeys();
    auto found = std::ranges::find_if(
        gestures, [&](const auto& gesture) { return gesture.key == arguments.Key() && gesture.modifiers == modifiers; });
    return found == std::end(gestures) ? nullptr : &*found;
}

}  // namespace

bool SwitcherBase::IsActivationKey(const platform::KeyRoutedEventArgs& arguments) const {
    return FindGesture(arguments) != nullptr;
}

void SwitcherBase::ProcessKeyDown(docking::DockSite& site, platform::KeyRoutedEventArgs& arguments) {
    // A key from another dock site first finishes the switching in the old one, then may open the
    // switcher in the new one.
    if (IsOpen() && GetDockSite().get() != &site) Close();
    if (!IsOpen()) {
        if (!IsActivationKey(arguments)) return;
        // Has to be set before Open, which reads the site from here and does nothing without one.
        dockSite = std::static_pointer_cast<docking::DockSite>(site.shared_from_this());
        Open();
    }
    // The key that opened the switcher also moves the selection. With the active document first in
    // the list, the first Ctrl+Tab therefore lands on the second.
    OnKeyDown(arguments);
    // While the switcher is open, even keys without a meaning here are kept from going further.
    arguments.SetHandled(true);
}

void SwitcherBase::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // A derived class that has already used the key marks it as handled, and then no gesture runs
    // for it.
    if (auto* gesture = arguments.Handled() ? nullptr : FindGesture(arguments)) {
        (this->*gesture->action)();
        arguments.SetHandled(true);
    }
    Control::OnKeyDown(arguments);
}

void SwitcherBase::OnKeyUp(platform::KeyRoutedEventArgs& arguments) {
    Control::OnKeyUp(arguments);
    // What counts is which modifiers are still held, not which key went up.
    bool isHeld = Has(ui::Keyboard::ModifierKeys(), VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    if (!isHeld) Close();
}

void SwitcherBase::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    // Focus that moves between parts of the switcher keeps it open. While closing, IsOpen is
    // already false and this does nothing.
    if (IsOpen() && popup && !FocusHelper::IsFocusWithin(*this)) Close();
}

// --- Opening and closing

template <class Collection, class Windows>
static void Fill(Collection& list, Windows windows, bool isSorted) {
    // Lives to the end of the function, so that it spans both the clearing and the refilling.
    ui::UpdateBatch batch(list);
    if (isSorted) {
        // Sorts a copy, so the dock site keeps its own order. Windows with equal times stay in
        // that order because the sort is stable.
        std::ranges::stable_sort(windows, std::greater(), [](const auto& window) { return window->LastActiveDateTime(); });
    }
    list.Clear();
    list.AddRange(windows);
}

void SwitcherBase::FillLists() {
    auto site = GetDockSite();
    const auto& open = site->Documents();
    Fill(documents, std::vector(open.begin(), open.end()), canSortByLastActivation);
    std::vector<Ref<ToolWindow>> tools;
    std::ranges::copy_if(site->ToolWindows(), std::back_inserter(tools), [](const auto& window) {
        // A tool window that is shown as a document is left out of the tool list.
        return window->IsCurrentlyOpen() && window->CurrentState() != DockingWindowState::Document;
    });
    Fill(toolWindows, std::move(tools), canSortByLastActivation);
}

void SwitcherBase::Open() {
    auto site = GetDockSite();
    if (IsOpen() || !site) return;
    FillLists();
    // With nothing to choose, IsOpen stays false and no popup appears. Past this point at least
    // one list has a first element, which the fallbacks below rely on.
    if (documents.Count() == 0 && toolWindows.Count() == 0) return;
    auto active = site->ActiveWindow();
    bool isListed = documents.Contains(active) || toolWindows.Contains(base::As<ToolWindow>(active));
    if (!isListed && documents.Count() > 0) {
        active = documents[0];
    } else if (!isListed) {
        active = toolWindows[0];
    }
    // Selected before OnOpened, so the popup starts with a marked window.
    ChangeValue(SelectedWindowProperty(), active);
    windowsClosed = site->WindowsClosed().Subscribe([this](auto&, auto& closed) { LeaveOut(closed.windows); });
    SetValue(IsOpenProperty(), true);
    OnOpened();
}

void SwitcherBase::LeaveOut(const std::vector<Ref<DockingWindow>>& windows) {
    bool isSelected = std::ranges::find(windows, SelectedWindow()) != windows.end();
    // Cleared while the lists are still complete. If nothing else is selected afterwards, closing
    // activates no window.
    if (isSelected) ChangeValue(SelectedWindowProperty(), nullptr);
    for (const auto& window : windows) {
        documents.Remove(window);
        toolWindows.Remove(base::As<ToolWindow>(window));
    }
    OnWindowsChanged();
}

void SwitcherBase::Close() {
    if (!IsOpen()) return;
    // OnClosed takes the switcher out of the popup's grid, which may hold the last reference to
    // it; this one keeps it alive to the end of the method.
    auto self = RefTo(this);
    windowsClosed.End();
    // Hiding the popup and moving the focus both lead back to Close, which must find the switcher
    // closed already.
    SetValue(IsOpenProperty(), false);
    OnClosed();
    // The site and the lists go after OnClosed, so overrides can still read them there.
    dockSite.reset();
    documents.Clear();
    toolWindows.Clear();
    ChangeValue(SelectedWindowProperty(), nullptr);
}

Ref<platform::Popup> SwitcherBase::CreatePopup() {
    // The grid is later given the size of the window, which puts the centred switcher in its
    // middle.
    auto whole = Make<platform::Grid>();
    SetHorizontalAlignment(platform::HorizontalAlignment::Center);
    SetVerticalAlignment(platform::VerticalAlignment::Center);
    whole->Children().Add(RefTo(this));
    auto created = Make<platform::Popup>();
    created->SetChild(whole);
    return created;
}

void SwitcherBase::OnOpened() {
    auto site = GetDockSite();
    // OnClosed drops the popup, so each opening normally makes a new one.
    if (!popup) {
        popup = CreatePopup();
        popupClosed = popup->Closed().Subscribe([this](auto&, auto) { Close(); });
    }
    // In the middle of the window.
    auto whole = base::As<platform::FrameworkElement>(popup->Child());
    if (whole && site->View()) {
        auto size = site->View()->Window().Bounds().Size();
        whole->SetWidth(size.width);
        whole->SetHeight(size.height);
    }
    popup->OpenFor(site.get());
    AnimationHelper::AnimatePopup(*this, {.duration = site->IsDockGuideAnimationEnabled() ? 0.2 : 0, .canScale = false});
    // Key releases and the loss of focus reach the switcher only once it has the focus.
    Focus(platform::FocusState::Programmatic);
}

void SwitcherBase::OnClosed() {
    // The member is emptied first, so whatever runs while the popup closes no longer finds one.
    if (auto closed = std::exchange(popup, nullptr)) {
        closed->SetIsOpen(false);
        // It holds the switcher, and its event may be running.
        if (auto whole = base::As<platform::Panel>(closed->Child())) whole->Children().Clear();
        base::ReleaseLater(closed);
    }
    // Remembered before the selection is cleared, and activated last, when the popup is gone. A
    // window that no longer belongs to a dock site, or already has the focus, is left alone.
    auto chosen = SelectedWindow();
    ChangeValue(SelectedWindowProperty(), nullptr);
    if (chosen && chosen->GetDockSite() && !FocusHelper::IsFocusWithin(*chosen)) chosen->Activate(true);
}

// --- Choosing

/// Around the ends; a window that is not in the list stands before the first one.
template <class Collection>
static Ref<DockingWindow> Neighbour(const Collection& list, int index, int direction) {
    // In a list of 4, 3 + 1 wraps to 0 and 0 - 1 gives 3. From -1, forward gives the first and
    // backward the last. The list must not be empty, or the remainder would divide by zero.
    int next = index + direction;
    return list[next < 0 ? list.Count() - 1 : next % list.Count()];
}

void SwitcherBase::SelectDocument(int direction) {
    if (documents.Count() > 0) {
        ChangeValue(SelectedWindowProperty(), Neighbour(documents, documents.IndexOf(SelectedWindow()), direction));
    } else if (toolWindows.Count() > 0) {
        // Without documents the keys go through the tool windows instead. The check for a filled
        // list keeps the two methods from calling each other forever.
        direction > 0 ? SelectNextToolWindow() : SelectPreviousToolWindow();
    }
}

void SwitcherBase::SelectToolWindow(int direction) {
    if (toolWindows.Count() > 0) {
        // Coming from a document the index is negative, so the first press forward chooses the
        // first tool window.
        int index = toolWindows.IndexOf(base::As<ToolWindow>(SelectedWindow()));
        ChangeValue(SelectedWindowProperty(), Neighbour(toolWindows, index, direction));
    } else if (documents.Count() > 0) {
        direction > 0 ? SelectNextDocument() : SelectPreviousDocument();
    }
}

void SwitcherBase::SelectNextDocument() {
    SelectDocument(1);
}

void SwitcherBase::SelectNextToolWindow() {
    SelectToolWindow(1);
}

void SwitcherBase::SelectPreviousDocument() {
    SelectDocument(-1);
}

void SwitcherBase::SelectPreviousToolWindow() {
    SelectToolWindow(-1);
}

void SimpleSwitcher::OnSelectedWindowChanged(const Ref<DockingWindow>&, const Ref<DockingWindow>& newValue) {
    // Open first selects the active window, which is not activated again if it has the focus. Null
    // arrives when the selection is cleared.
    if (newValue && !FocusHelper::IsFocusWithin(*newValue)) newValue->Activate(true);
}

}  // namespace veltramond::docking
