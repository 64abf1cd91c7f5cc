/*
 * Declares the peers through which UI automation clients see a docking layout. Parts that merely
 * arrange others share a base that gives them a localized control type and no clickable point.
 * Windows, their containers and auto-hidden tabs derive from the framework element peer directly,
 * and two of these also implement the invoke pattern. The overrides compute their answers from the
 * owner, so that a change in the layout shows at the next request. Control type texts are kept as
 * views and have to outlive the peers.
 */
#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

#include <string_view>

namespace veltramond::docking {

class AutoHideTabGroup;
class AutoHideTabItem;

/// A part of the layout that is there and cannot be clicked: a dock site, a workspace, a panel.
class LayoutAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(LayoutAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    LayoutAutomationPeer(platform::FrameworkElement& owner, platform::AutomationControlType controlType,
                         std::u16string_view localizedControlType)
        : FrameworkElementAutomationPeer(owner, controlType), localizedControlType(localizedControlType) {}

protected:
    // Clients get a string of their own, made from the view at each call.
    std::u16string GetLocalizedControlTypeCore() const override { return std::u16string(localizedControlType); }
    Point GetClickablePointCore() const override;

private:
    // A view and no copy: the text given to the constructor must live longer than the peer. A
    // string literal does; a temporary string would leave the view dangling.
    std::u16string_view localizedControlType;
};

/// Its children: the auto-hidden tabs of each side, the layout, and what has slid in.
class DockHostAutomationPeer : public LayoutAutomationPeer {
    CLASS(DockHostAutomationPeer, LayoutAutomationPeer)
public:
    explicit DockHostAutomationPeer(DockHost& owner);

protected:
    // Qualified by the name of the dock site when that is the parent, so that dock hosts of two
    // sites with different ids do not share one.
    std::u16string GetAutomationIdCore() const override;
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;
};

// Passes on the orientation of the split container unchanged, whereas the peers of auto-hidden
// tabs derive theirs from the side at which they stand.
class SplitContainerAutomationPeer : public LayoutAutomationPeer {
    CLASS(SplitContainerAutomationPeer, LayoutAutomationPeer)
public:
    explicit SplitContainerAutomationPeer(SplitContainer& owner);

protected:
    platform::AutomationOrientation GetOrientationCore() const override;
};

/// Invoking a window activates it.
class DockingWindowAutomationPeer : public platform::FrameworkElementAutomationPeer, public platform::IInvokeProvider {
    CLASS(DockingWindowAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    // Whoever creates the peer supplies the control type text, so one class can serve several
    // kinds of windows.
    DockingWindowAutomationPeer(DockingWindow& owner, std::u16string_view localizedControlType);
    void Invoke() override;

protected:
    // Begins to watch the title, from which the name comes.
    void OnConstructed() override;
    std::u16string GetNameCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override { return std::u16string(localizedControlType); }

private:
    // Not owned, as in LayoutAutomationPeer: the text must outlive the peer.
    std::u16string_view localizedControlType;
};

/// Its children are its tabs, or its windows when it shows none.
class DockingWindowContainerAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(DockingWindowContainerAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    DockingWindowContainerAutomationPeer(DockingWindowContainerBase& owner, std::u16string_view localizedControlType);

protected:
    std::u16string GetLocalizedControlTypeCore() const override { return std::u16string(localizedControlType); }
    /// Without one of its own, the way down from the nearest ancestor that has one.
    std::u16string GetAutomationIdCore() const override;
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;

private:
    // Not owned here either; the creator of the peer has to pass text that stays.
    std::u16string_view localizedControlType;
};

class AutoHideTabGroupAutomationPeer : public LayoutAutomationPeer {
    CLASS(AutoHideTabGroupAutomationPeer, LayoutAutomationPeer)
public:
    explicit AutoHideTabGroupAutomationPeer(AutoHideTabGroup& owner);

protected:
    // Without an id of its own, the group is named by its side and its index in the strip. Such an
    // id belongs to the place and not to the group: it changes when a group before it comes or
    // goes.
    std::u16string GetAutomationIdCore() const override;
    platform::AutomationOrientation GetOrientationCore() const override;
};

/// Invoking the tab lets its window slide in.
class AutoHideTabItemAutomationPeer : public platform::FrameworkElementAutomationPeer, public platform::IInvokeProvider {
    CLASS(AutoHideTabItemAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit AutoHideTabItemAutomationPeer(AutoHideTabItem& owner);
    void Invoke() override;

protected:
    std::u16string GetNameCore() const override;
    // The title again, as for the name, with the help text of the base class in reserve.
    std::u16string GetHelpTextCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override { return u"auto-hide tab item"; }
    // Continues the id of the group, and so changes with the place of the group as well as with
    // that of the tab.
    std::u16string GetAutomationIdCore() const override;
    platform::AutomationOrientation GetOrientationCore() const override;

private:
    // Null when the content of the tab is not a docking window.
    Ref<DockingWindow> Window() const;
};

}  // namespace veltramond::docking
