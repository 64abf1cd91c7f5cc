/*
 * Declares the spot in a dock host's tree that is kept for documents and has at most one child
 * node. Its answers about docking are fixed: it is in the docked state, and windows can go to its
 * outer sides but can neither attach to it nor dock inside it. What it contains and how small or
 * large it may become depends on its current content.
 */
#pragma once

#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/docking/layout/layout_part.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::docking {

/// The place for documents in a dock host. Its content is an MDI host, or anything else when there are no documents.
class Workspace : public LayoutControl<platform::ContentControl>,
                  public virtual IHierarchyContainer,
                  public virtual IDragDockTarget {
    CLASS(Workspace, platform::ContentControl)
public:
    docking::DockHost* GetDockHost() const override { return dockHost; }
    docking::DockSite* GetDockSite() const override;

    // For the rest of the library
    Ref<IMdiHost> MdiHost() const;
    void SetMdiHost(const Ref<IMdiHost>& value);
    void SetDockHost(docking::DockHost* value) override;

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override;
    bool ContainsDockingWindows() const override;
    // True even without documents, whereas ContainsDockingWindows needs an MDI host that has some.
    bool ContainsWorkspace() const override { return true; }
    Size DockedSize() const override { return dockedSize; }
    void SetDockedSize(Size value) override;
    Size MinSize() const override;
    Size MaxSize() const override;
    int GetVisibleToolWindowContainerCount() const override { return 0; }
    // The side makes no difference, as a workspace is neither floating nor hidden at an edge.
    DockingWindowState GetState(std::optional<Side>) const override { return DockingWindowState::Docked; }
    bool HasDockGuides() const override;
    bool SupportsAttach(const docking::DockHost*) const override { return false; }
    bool SupportsInnerSideDock(const docking::DockHost*) const override { return false; }
    bool SupportsOuterSideDock(const docking::DockHost*) const override { return true; }

protected:
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnContentChanged(const Value& oldContent, const Value& newContent) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    IHierarchyContainer* ContentNode() const;

    // Not owning, and null outside of a dock host. The dock site is read through it and not
    // stored, so the two cannot disagree.
    docking::DockHost* dockHost = nullptr;
    // Kept here as well as passed to the content, so there is an answer when the content is no
    // node.
    Size dockedSize = DefaultDockedSize;
};

}  // namespace veltramond::docking
