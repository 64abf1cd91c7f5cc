#pragma once

#include "veltramond/docking/windows/window_collections.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/key_events.h"

namespace veltramond::platform {
class Popup;
}

namespace veltramond::docking {

/// Goes from window to window by keyboard: Ctrl+Tab opens it with the documents, Alt+F7 with the tool windows, and each
/// further press chooses the next one. When the keys go up, the chosen window gets the focus. Shift turns the direction.
class SwitcherBase : public platform::Control {
    CLASS(SwitcherBase, platform::Control)
public:
    READ_ONLY_PROPERTY(bool, IsOpen)
    PROPERTY(Ref<DockingWindow>, SelectedWindow)
    /// Where it is open; null while it is closed.
    Ref<docking::DockSite> GetDockSite() const { return dockSite.lock(); }
    // What can be chosen, in the order that was right when the switcher opened
    const DockingWindowCollection& Documents() const { return documents; }
    const ToolWindowCollection& ToolWindows() const { return toolWindows; }

    /// Activates the selected window.
    void Close();
    virtual void SelectNextDocument();
    virtual void SelectNextToolWindow();
    virtual void SelectPreviousDocument();
    virtual void SelectPreviousToolWindow();

    // For the dock site: a key that nobody in it wants. Marks those that it takes as handled.
    void ProcessKeyDown(docking::DockSite& site, platform::KeyRoutedEventArgs& arguments);
    /// Whether the key opens the switcher, with the modifiers that are held now.
    virtual bool IsActivationKey(const platform::KeyRoutedEventArgs& arguments) const;

protected:
    /// The latest window comes first, or else the dock site's order holds.
    explicit SwitcherBase(bool canSortByLastActivation) : canSortByLastActivation(canSortByLastActivation) {}

    virtual Ref<platform::Popup> CreatePopup();
    virtual void OnClosed();
    virtual void OnOpened();
    /// Some have closed while the switcher was open.
    virtual void OnWindowsChanged() {}
    virtual void OnSelectedWindowChanged(const Ref<DockingWindow>& /*oldValue*/, const Ref<DockingWindow>& /*newValue*/) {}
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnKeyUp(platform::KeyRoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

private:
    void Open();
    void FillLists();
    /// What the program closes meanwhile cannot be chosen any more.
    void LeaveOut(const std::vector<Ref<DockingWindow>>& windows);
    void SelectedWindowHasChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue);
    void SelectDocument(int direction);
    void SelectToolWindow(int direction);

    bool canSortByLastActivation;
    WeakRef<docking::DockSite> dockSite;
    DockingWindowCollection documents;
    ToolWindowCollection toolWindows;
    Ref<platform::Popup> popup;
    Subscription popupClosed;
    Subscription windowsClosed;
};

/// Shows no list: each press activates the next window at once.
class SimpleSwitcher : public SwitcherBase {
    CLASS(SimpleSwitcher, SwitcherBase)
public:
    SimpleSwitcher() : SwitcherBase(false) {}

protected:
    void OnSelectedWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) override;
};

}  // namespace veltramond::docking
