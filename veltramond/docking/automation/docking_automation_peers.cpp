/*
 * Answers UI automation clients about the parts of a docking layout, reading ids, names, children
 * and orientation from the owner element at each request. Where nobody has set an automation id,
 * several peers build one from the ids of their ancestors and their place among siblings, so that
 * two parts of the same kind can still be told apart. A container walks up the tree for this; an
 * auto-hidden tab starts from the id of its group, which starts from that of the dock host. Window
 * and tab peers can also be invoked, which activates the window behind them. Each peer casts its
 * owner to the type that its constructor has taken.
 */
#include "veltramond/docking/automation/docking_automation_peers.h"

#include "veltramond/base/unicode.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/window_container_base.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"

#include <algorithm>
#include <limits>
#include <string>

namespace veltramond::docking {

using platform::AutomationControlType;
using platform::AutomationOrientation;
using platform::AutomationPeer;
using platform::FrameworkElement;

// --- Ids: names from the tree, where nobody has given one

static std::u16string IdOrClassName(const AutomationPeer& peer) {
    // An id that was given wins; the class name only fills the gap.
    auto id = peer.GetAutomationId();
    return id.empty() ? peer.GetClassName() : id;
}

// The name "Group" and the index 2 give "Group[2]". The digits are ASCII, so that the way through
// UTF-8 changes nothing in them.
static std::u16string Indexed(std::u16string_view name, size_t index) {
    return std::u16string(name) + u"[" + base::FromUtf8(std::to_string(index)) + u"]";
}

/// What the peer stands for; null when that is something else.
template <class T>
static Ref<T> OwnerAs(const Ref<AutomationPeer>& peer) {
    // Two things can go wrong here, and both end in null: the peer may stand for something that is
    // no framework element, or its owner may be of another type than T.
    auto element = base::As<platform::FrameworkElementAutomationPeer>(peer);
    return element ? base::As<T>(element->Owner()) : nullptr;
}

static AutomationOrientation OrientationAt(Side placement) {
    // The tabs run across the axis of their side, hence the swap: a side for which OrientationOf
    // answers Horizontal gives Vertical here.
    bool isUpright = OrientationOf(placement) == platform::Orientation::Horizontal;
    return isUpright ? AutomationOrientation::Vertical : AutomationOrientation::Horizontal;
}

Point LayoutAutomationPeer::GetClickablePointCore() const {
    // Not-a-number coordinates say that there is no clickable point. Zeros would name a real place
    // on the screen.
    constexpr double nowhere = std::numeric_limits<double>::quiet_NaN();
    return {nowhere, nowhere};
}

// --- Dock host

DockHostAutomationPeer::DockHostAutomationPeer(DockHost& owner)
    : LayoutAutomationPeer(owner, AutomationControlType::Group, u"dock host") {}

std::u16string DockHostAutomationPeer::GetAutomationIdCore() const {
    // Only a parent that is a dock site puts its name in front: the site "Main" and the own id
    // "Host" give "Main.Host". Below another parent the id stays as it is.
    auto id = LayoutAutomationPeer::GetAutomationIdCore();
    auto parent = GetParent();
    return OwnerAs<DockSite>(parent) ? IdOrClassName(*parent) + u"." + id : id;
}

std::vector<Ref<AutomationPeer>> DockHostAutomationPeer::GetChildrenCore() const {
    auto& dockHost = static_cast<DockHost&>(*Owner());
    std::vector<Ref<platform::UIElement>> elements;
    // The strips themselves are left out, and their item containers become direct children of the
    // dock host. The id of a tab group relies on this, as it expects a dock host for its parent.
    for (const auto& strip : dockHost.AllAutoHideTabStrips()) {
        for (int i = 0; i < strip->Items().Count(); ++i) elements.push_back(strip->ContainerFromIndex(i));
    }
    elements.push_back(dockHost.Child());
    // The panel counts as a child only while it is open, so clients do not find it after it has
    // closed.
    if (dockHost.IsAutoHidePopupOpen()) elements.push_back(dockHost.AutoHidePopupPanel());
    return PeersOf(elements);
}

// --- Split container

SplitContainerAutomationPeer::SplitContainerAutomationPeer(SplitContainer& owner)
    : LayoutAutomationPeer(owner, AutomationControlType::Group, u"split container") {}

AutomationOrientation SplitContainerAutomationPeer::GetOrientationCore() const {
    bool isVertical = static_cast<SplitContainer&>(*Owner()).Orientation() == platform::Orientation::Vertical;
    return isVertical ? AutomationOrientation::Vertical : AutomationOrientation::Horizontal;
}

// --- Window

DockingWindowAutomationPeer::DockingWindowAutomationPeer(DockingWindow& owner, std::u16string_view localizedControlType)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Pane), localizedControlType(localizedControlType) {}

void DockingWindowAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    // GetNameCore takes the name from the title, so a change of the title has to count as a change
    // of the name.
    Watch(DockingWindow::TitleProperty(), platform::AutomationProperty::Name);
}

std::u16string DockingWindowAutomationPeer::GetNameCore() const {
    // A title that is not set and an empty one are treated alike: both lead to the name from the
    // base class.
    auto title = static_cast<DockingWindow&>(*Owner()).Title().value_or(u"");
    return title.empty() ? FrameworkElementAutomationPeer::GetNameCore() : title;
}

void DockingWindowAutomationPeer::Invoke() {
    auto& window = static_cast<DockingWindow&>(*Owner());
    // A window outside any dock site is not activated, but the event below is raised in both
    // cases.
    if (window.GetDockSite()) window.Activate(true);
    RaiseAutomationEvent(platform::AutomationEvents::Invoked);
}

// --- Container

DockingWindowContainerAutomationPeer::DockingWindowContainerAutomationPeer(DockingWindowContainerBase& owner,
                                                                           std::u16string_view localizedControlType)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Tab), localizedControlType(localizedControlType) {}

std::vector<Ref<AutomationPeer>> DockingWindowContainerAutomationPeer::GetChildrenCore() const {
    auto& container = static_cast<DockingWindowContainerBase&>(*Owner());
    auto tabs = container.GetVisibleTabs();
    // One visible tab is enough for the tabs to be the children; tabs and windows are never mixed
    // in one answer.
    if (!tabs.empty()) return PeersOf({tabs.begin(), tabs.end()});
    auto windows = container.GetWindows();
    return PeersOf({windows.begin(), windows.end()});
}

std::u16string DockingWindowContainerAutomationPeer::GetAutomationIdCore() const {
    auto id = FrameworkElementAutomationPeer::GetAutomationIdCore();
    if (!id.empty()) return id;
    // The path grows from its end to its front. Take a container of class C as second child of a
    // split container of class S without an id, in a dock host whose id is "Main". The id starts
    // as "C", becomes "S[1]__C" and then "Main__S[1]__C", where the walk ends because the dock
    // host has an id.
    id = GetClassName();
    Ref<const AutomationPeer> peer = RefTo(this);
    while (auto parent = peer->GetParent()) {
        bool isSplit = OwnerAs<SplitContainer>(parent) != nullptr;
        bool isDockSite = OwnerAs<DockSite>(parent) != nullptr;
        // An ancestor of another kind ends the walk and adds no step. The path so far is still the
        // answer.
        if (!isSplit && !isDockSite && !OwnerAs<Workspace>(parent) && !OwnerAs<DockHost>(parent)) break;
        auto step = IdOrClassName(*parent);
        if (isSplit) {
            // Containers side by side in a split would otherwise get equal paths, so the step
            // carries the zero-based place of the child from which the walk came. If the parent
            // does not list that child, the step goes without an index.
            auto siblings = parent->GetChildren();
            auto place = std::ranges::find(siblings, peer);
            if (place != siblings.end()) step = Indexed(step, place - siblings.begin());
        }
        id = step + u"__" + id;
        // The walk ends at a dock site even if that has no id. It also ends at the first ancestor
        // with an id: that of a dock host begins with its dock site already, and going on would
        // repeat it.
        if (isDockSite || !parent->GetAutomationId().empty()) break;
        peer = parent;
    }
    return id;
}

// --- Auto-hidden tabs

AutoHideTabGroupAutomationPeer::AutoHideTabGroupAutomationPeer(AutoHideTabGroup& owner)
    : LayoutAutomationPeer(owner, AutomationControlType::Group, u"auto-hide tab group") {}

AutomationOrientation AutoHideTabGroupAutomationPeer::GetOrientationCore() const {
    return OrientationAt(static_cast<AutoHideTabGroup&>(*Owner()).Placement());
}

std::u16string AutoHideTabGroupAutomationPeer::GetAutomationIdCore() const {
    auto id = LayoutAutomationPeer::GetAutomationIdCore();
    auto parent = GetParent();
    auto* strip = platform::ItemsControl::ItemsControlFromItemContainer(*Owner());
    // An id of its own is kept. Without a strip around it or a dock host above it there is no
    // place to name, and the empty id is returned.
    if (!id.empty() || !strip || !OwnerAs<DockHost>(parent)) return id;
    auto side = static_cast<AutoHideTabGroup&>(*Owner()).Placement();
    auto name = std::u16string(base::TypeOf<Side>().FormatMember(static_cast<int>(side))) + u"AutoHideTabGroup";
    // The index counts within one strip, so the side in the name keeps groups of different strips
    // apart. The first group at the side Left of the dock host "Main" becomes
    // "Main.LeftAutoHideTabGroup[0]".
    return IdOrClassName(*parent) + u"." + Indexed(name, strip->IndexFromContainer(*Owner()));
}

AutoHideTabItemAutomationPeer::AutoHideTabItemAutomationPeer(AutoHideTabItem& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Button) {}

Ref<DockingWindow> AutoHideTabItemAutomationPeer::Window() const {
    // The content of a tab can be any object. One that is no docking window gives null, which the
    // callers below check.
    return base::As<DockingWindow>(static_cast<AutoHideTabItem&>(*Owner()).Content().Object());
}

AutomationOrientation AutoHideTabItemAutomationPeer::GetOrientationCore() const {
    return OrientationAt(static_cast<AutoHideTabItem&>(*Owner()).Placement());
}

std::u16string AutoHideTabItemAutomationPeer::GetNameCore() const {
    auto window = Window();
    auto title = window ? window->Title().value_or(u"") : u"";
    return title.empty() ? FrameworkElementAutomationPeer::GetNameCore() : title;
}

std::u16string AutoHideTabItemAutomationPeer::GetHelpTextCore() const {
    auto window = Window();
    auto title = window ? window->Title().value_or(u"") : u"";
    return title.empty() ? FrameworkElementAutomationPeer::GetHelpTextCore() : title;
}

std::u16string AutoHideTabItemAutomationPeer::GetAutomationIdCore() const {
    auto id = FrameworkElementAutomationPeer::GetAutomationIdCore();
    auto group = GetParent();
    auto* items = platform::ItemsControl::ItemsControlFromItemContainer(*Owner());
    if (!id.empty() || !items || !OwnerAs<AutoHideTabGroup>(group)) return id;
    // The third tab of the group "Main.LeftAutoHideTabGroup[0]" becomes
    // "Main.LeftAutoHideTabGroup[0].AutoHideTabItem[2]". When the group has no id, the dot is
    // dropped as well.
    auto prefix = group->GetAutomationId();
    return (prefix.empty() ? prefix : prefix + u".") + Indexed(u"AutoHideTabItem", items->IndexFromContainer(*Owner()));
}

void AutoHideTabItemAutomationPeer::Invoke() {
    auto window = Window();
    // Both the window and its dock site are needed for activation; the event tells of the
    // invocation even when there was nothing to activate.
    if (window && window->GetDockSite()) window->Activate(true);
    RaiseAutomationEvent(platform::AutomationEvents::Invoked);
}

}  // namespace veltramond::docking
