/*
 * Connects the content of a workspace to the docking tree. The content may be an MDI host, some
 * other node or no node at all, so the methods cast it anew each time they need it. A new dock
 * host is handed down to the content, and a new content is reported to the dock site through
 * LayoutChangeProcessor. Size limits come from the content where it is a node.
 */
#include "veltramond/docking/layout/workspace.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/split_container_panel.h"

#include <algorithm>

namespace veltramond::docking {

docking::DockSite* Workspace::GetDockSite() const {
    return dockHost ? dockHost->GetDockSite() : nullptr;
}

Ref<IMdiHost> Workspace::MdiHost() const {
    return std::dynamic_pointer_cast<IMdiHost>(Content().Object());
}

void Workspace::SetMdiHost(const Ref<IMdiHost>& value) {
    SetContent(Value(value));
}

// Borrowed from the content and valid only while that content stays; null when it is not a
// container node.
IHierarchyContainer* Workspace::ContentNode() const {
    return dynamic_cast<IHierarchyContainer*>(Content().Object().get());
}

void Workspace::SetDockHost(docking::DockHost* value) {
    if (value == dockHost) return;
    auto self = RefOf(this);
    // The field changes before any call goes out. If a dock host calls back with the same value,
    // the comparison above ends the recursion.
    auto* former = std::exchange(dockHost, value);
    // One that a template has just made takes over when it stands in its dock site: else floating documents would have no
    // place in between.
    bool isBeingMade = value && !value->GetDockSite();
    // A former dock host that already has another workspace keeps it; only one that still points
    // here is cleared.
    if (former && former->Workspace() == self && !isBeingMade) former->SetWorkspace(nullptr);
    if (value) value->SetWorkspace(self);
    if (auto* node = ContentNode()) node->SetDockHost(value);
}

void Workspace::OnContentChanged(const Value& oldContent, const Value& newContent) {
    ContentControl::OnContentChanged(oldContent, newContent);
    // The new content is held first and the old one released last, so the layout change in between
    // runs before the old content is let go.
    Hold(newContent.Object());
    SplitContainerPanel::InvalidateAllAround(*this);
    if (auto* dockSite = GetDockSite()) {
        auto asMdiHost = [](const Value& content) { return std::dynamic_pointer_cast<IMdiHost>(content.Object()); };
        LayoutChangeProcessor(*dockSite).ChangeMdiHost(RefOf(dockHost), asMdiHost(oldContent), asMdiHost(newContent));
        dockSite->CheckForPrimaryMdiHostChange();
    }
    Release(oldContent.Object());
}

void Workspace::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    // Focus in the workspace means that the user has left the auto-hide popup, so it starts to
    // close.
    if (dockHost && dockHost->IsAutoHidePopupOpen()) dockHost->AutoHidePopupPanel()->StartCloseAnimation();
}

Ref<platform::AutomationPeer> Workspace::OnCreateAutomationPeer() {
    return Make<LayoutAutomationPeer>(*this, platform::AutomationControlType::Pane, u"workspace");
}

std::vector<Ref<IHierarchyNode>> Workspace::ChildNodes() const {
    auto node = std::dynamic_pointer_cast<IHierarchyNode>(Content().Object());
    if (!node) return {};
    return {node};
}

bool Workspace::ContainsDockingWindows() const {
    auto mdiHost = MdiHost();
    return mdiHost && mdiHost->ContainsDockingWindows();
}

bool Workspace::HasDockGuides() const {
    // An MDI host as content turns the guides off here; any other content, or none, leaves them
    // on.
    return !MdiHost();
}

void Workspace::SetDockedSize(Size value) {
    dockedSize = value;
    if (auto* node = ContentNode()) node->SetDockedSize(value);
}

Size Workspace::MinSize() const {
    auto* node = ContentNode();
    auto ofContent = node ? node->MinSize() : Size();
    // The larger value wins in each direction: a MinWidth of 100 stays 100 over content that needs
    // 30, but becomes 240 when the content needs 240.
    return {std::max(MinWidth(), ofContent.width), std::max(MinHeight(), ofContent.height)};
}

Size Workspace::MaxSize() const {
    auto* node = ContentNode();
    return node ? node->MaxSize() : Size(platform::Infinity, platform::Infinity);
}

}  // namespace veltramond::docking
