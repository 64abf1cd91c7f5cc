/*
 * Declares the tab container for documents, whose state is Document on whatever side it is asked
 * for. It keeps no pointer to its MDI host but looks it up through the dock host, and takes its
 * tab settings from there. BindToMdiHost renews that link whenever the stored subscription reports
 * another primary host.
 */
#pragma once

#include "veltramond/docking/layout/window_container_base.h"

namespace veltramond::docking {

/// Documents as tabs. A tabbed MDI host has one or more of them side by side.
class TabbedMdiContainer : public DockingWindowContainerBase, public virtual IMdiContainer {
    CLASS(TabbedMdiContainer, DockingWindowContainerBase)
public:
    // Bound to the MDI host while there is one.
    PROPERTY(bool, HasNewTabButton)
    PROPERTY(bool, HasTabCloseButtons)
    PROPERTY(bool, HasTabPinButtons)
    PROPERTY(bool, HasTabPromoteButtons)

    // For the rest of the library
    Ref<TabbedMdiHost> MdiHost() const;

    // A document in here has a real tab, whereas StandardMdiHost answers true as the container of
    // documents that have no frame yet.
    bool IsWrapper() const override { return false; }
    IMdiHost* GetMdiHost() const override;
    DockingWindowState GetState(std::optional<Side>) const override { return DockingWindowState::Document; }
    bool HasDockGuides() const override { return true; }
    bool SupportsAttach(const docking::DockHost* draggedDockHost) const override;
    bool SupportsInnerSideDock(const docking::DockHost* draggedDockHost) const override;
    bool SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const override;
    bool IsOverTitleBar(Point) const override { return false; }

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue) override;
    void OnSelectedWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) override;
    void OnTabControlMenuOpening(AdvancedTabControlMenuEventArgs& arguments) override;
    void OnWindowsChanged(const base::CollectionChangedEventArgs& change) override;
    void UpdateDockingWindowStates() override;

private:
    void BindToMdiHost();

    // Replaced in OnDockSiteChanged. Its handler captures this, so it must not outlive the
    // container.
    Subscription primaryMdiHostChanged;
};

}  // namespace veltramond::docking
