#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/automation/control_automation_peers.h"

namespace veltramond::docking {

/// Inside a container of windows, its id begins with that of the container.
class AdvancedTabControlAutomationPeer : public platform::ItemsControlAutomationPeer, public platform::ISelectionProvider {
    CLASS(AdvancedTabControlAutomationPeer, platform::ItemsControlAutomationPeer)
public:
    explicit AdvancedTabControlAutomationPeer(AdvancedTabControl& owner);

    bool CanSelectMultiple() const override { return false; }
    bool IsSelectionRequired() const override { return true; }
    std::vector<Ref<platform::AutomationPeer>> GetSelection() const override;

protected:
    std::u16string GetAutomationIdCore() const override;
};

/// A tab is called by its header, and has its buttons as children.
class AdvancedTabItemAutomationPeer : public platform::LabelAutomationPeer, public platform::ISelectionItemProvider {
    CLASS(AdvancedTabItemAutomationPeer, platform::LabelAutomationPeer)
public:
    explicit AdvancedTabItemAutomationPeer(AdvancedTabItem& owner);

    bool IsSelected() const override;
    void Select() override;
    void AddToSelection() override { Select(); }
    /// One tab is always selected.
    void RemoveFromSelection() override {}
    Ref<platform::AutomationPeer> SelectionContainer() const override;

protected:
    void OnConstructed() override;
    std::u16string GetNameCore() const override;
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;
    AdvancedTabItem& Tab() const;
};

/// The tab of a window. It carries the window's peer, which stands nowhere else.
class DockingWindowContainerTabItemAutomationPeer : public AdvancedTabItemAutomationPeer {
    CLASS(DockingWindowContainerTabItemAutomationPeer, AdvancedTabItemAutomationPeer)
public:
    using AdvancedTabItemAutomationPeer::AdvancedTabItemAutomationPeer;

protected:
    std::u16string GetAutomationIdCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override { return u"docking window container tab"; }
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;

private:
    Ref<platform::AutomationPeer> WindowPeer() const;
};

}  // namespace veltramond::docking
