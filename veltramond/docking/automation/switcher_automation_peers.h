/*
 * Declares the list and item peers of the window switcher, with the selection patterns of UI
 * automation. The list allows exactly one selected item, and the item peers follow from that:
 * adding to the selection replaces it, and removing from it does nothing. The selection itself is
 * read from the switcher and its items, and not stored in the peers.
 */
#pragma once

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/switcher/standard_switcher.h"

namespace veltramond::docking {

/// The list of windows.
class StandardSwitcherAutomationPeer : public LayoutAutomationPeer, public platform::ISelectionProvider {
    CLASS(StandardSwitcherAutomationPeer, LayoutAutomationPeer)
public:
    explicit StandardSwitcherAutomationPeer(StandardSwitcher& owner);

    bool CanSelectMultiple() const override { return false; }
    bool IsSelectionRequired() const override { return true; }
    std::vector<Ref<platform::AutomationPeer>> GetSelection() const override;
    // Only tells clients about the selection; it changes nothing, so the switcher must hold the
    // new selection before this is called.
    void RaiseSelectionEvents();

protected:
    std::u16string GetNameCore() const override { return u"Switcher"; }
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;

private:
    StandardSwitcher& Switcher() const;
};

/// Invoking an item activates its window.
class StandardSwitcherItemAutomationPeer : public platform::FrameworkElementAutomationPeer,
                                           public platform::IInvokeProvider,
                                           public platform::ISelectionItemProvider {
    CLASS(StandardSwitcherItemAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit StandardSwitcherItemAutomationPeer(StandardSwitcherItem& owner);

    void Invoke() override;
    bool IsSelected() const override;
    void Select() override;
    // With a single selection, adding an item comes to the same as selecting it.
    void AddToSelection() override { Select(); }
    // Deliberately empty: the list says that a selection is required, so an item cannot simply be
    // taken out.
    void RemoveFromSelection() override {}
    Ref<platform::AutomationPeer> SelectionContainer() const override;

protected:
    std::u16string GetNameCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override { return u"standard switcher item"; }
    // The item is a leaf. What it is built from stays out of the automation tree.
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override { return {}; }

private:
    StandardSwitcherItem& Item() const;
};

}  // namespace veltramond::docking
