/*
 * Presents tab controls and their tabs to UI automation clients such as screen readers. The
 * control's peer reports the selected tab, and the tab's peer leads back to the control, so a
 * client can go both ways. Selection and names aren't stored here but asked of the elements on
 * each call. The peer of a window's tab builds its id and its children upon the window's own peer.
 */
#include "veltramond/docking/tabs/tab_automation_peers.h"

#include "veltramond/docking/layout/window_container_base.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/properties/value_conversion.h"

namespace veltramond::docking {

using platform::AutomationControlType;
using platform::AutomationPeer;

// --- Tab control

AdvancedTabControlAutomationPeer::AdvancedTabControlAutomationPeer(AdvancedTabControl& owner)
    : ItemsControlAutomationPeer(owner, AutomationControlType::Tab) {}

std::vector<Ref<AutomationPeer>> AdvancedTabControlAutomationPeer::GetSelection() const {
    auto owner = base::As<AdvancedTabControl>(Owner());
    auto tab = owner ? owner->SelectedTabItem() : nullptr;
    return tab ? PeersOf({tab}) : std::vector<Ref<AutomationPeer>>();
}

std::u16string AdvancedTabControlAutomationPeer::GetAutomationIdCore() const {
    auto id = ItemsControlAutomationPeer::GetAutomationIdCore();
    auto* container = platform::VisualTreeHelper::GetAncestor<DockingWindowContainerBase>(*Owner());
    auto peer = container ? container->GetOrCreateAutomationPeer() : nullptr;
    auto prefix = peer ? peer->GetAutomationId() : std::u16string();
    // A container "Docs" and an own id "Tabs" give "Docs.Tabs"; without a container, or if it has
    // no id, "Tabs" stays alone.
    return prefix.empty() ? id : prefix + u"." + id;
}

// --- Tab

AdvancedTabItemAutomationPeer::AdvancedTabItemAutomationPeer(AdvancedTabItem& owner)
    : LabelAutomationPeer(owner, AutomationControlType::TabItem) {}

void AdvancedTabItemAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    Watch(AdvancedTabItem::IsSelectedProperty(), platform::AutomationProperty::IsSelected);
    Watch(AdvancedTabItem::HeaderProperty(), platform::AutomationProperty::Name);
}

AdvancedTabItem& AdvancedTabItemAutomationPeer::Tab() const {
    // The constructor takes nothing but an AdvancedTabItem, so the cast needs no check of the
    // type.
    return static_cast<AdvancedTabItem&>(*Owner());
}

bool AdvancedTabItemAutomationPeer::IsSelected() const {
    return Tab().IsSelected();
}

void AdvancedTabItemAutomationPeer::Select() {
    Tab().ChangeValue(AdvancedTabItem::IsSelectedProperty(), true);
}

Ref<AutomationPeer> AdvancedTabItemAutomationPeer::SelectionContainer() const {
    auto* owner = Tab().OwnerTabControl();
    return owner ? owner->GetOrCreateAutomationPeer() : nullptr;
}

std::u16string AdvancedTabItemAutomationPeer::GetNameCore() const {
    // The header can be any value, so it is converted first; if that gives no string or an empty
    // one, the label's name is used.
    auto header = platform::ConvertTo(base::TypeOf<std::u16string>(), Tab().Header());
    const auto* text = header.TryGet<std::u16string>();
    // Data have no text of their own, but the template shows some.
    return text && !text->empty() ? *text : LabelAutomationPeer::GetNameCore();
}

std::vector<Ref<AutomationPeer>> AdvancedTabItemAutomationPeer::GetChildrenCore() const {
    auto children = FrameworkElementAutomationPeer::GetChildrenCore();
    std::erase_if(children,
                  [](const auto& child) { return child->GetAutomationControlType() != AutomationControlType::Button; });
    return children;
}

// --- Tab of a window

Ref<AutomationPeer> DockingWindowContainerTabItemAutomationPeer::WindowPeer() const {
    // Null when the content isn't a window; the callers then keep to what the base gives.
    auto window = base::As<DockingWindow>(Tab().Content().Object());
    return window ? window->GetOrCreateAutomationPeer() : nullptr;
}

std::u16string DockingWindowContainerTabItemAutomationPeer::GetAutomationIdCore() const {
    auto window = WindowPeer();
    auto id = window ? window->GetAutomationId() : std::u16string();
    // A window "Output" has the tab "OutputTab", so that the two differ though one is the parent
    // of the other.
    return id.empty() ? AdvancedTabItemAutomationPeer::GetAutomationIdCore() : id + u"Tab";
}

std::vector<Ref<AutomationPeer>> DockingWindowContainerTabItemAutomationPeer::GetChildrenCore() const {
    auto children = AdvancedTabItemAutomationPeer::GetChildrenCore();
    // Added after the base has filtered the children, since it keeps only peers whose control type
    // is Button.
    if (auto window = WindowPeer()) children.push_back(window);
    return children;
}

}  // namespace veltramond::docking
