/*
 * Describes a tree list and its rows to assistive programs. The list's peer reports the selection;
 * a row's peer lets a client expand, collapse and select that row. Both keep a control type text
 * given at construction and return it when asked, so that a derived control can announce itself
 * differently without overriding a method.
 */
#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/platform/automation/control_automation_peers.h"

namespace veltramond::grids {

// How tree lists present themselves to assistive programs.

class TreeListBoxAutomationPeer : public platform::ItemsControlAutomationPeer, public platform::ISelectionProvider {
    CLASS(TreeListBoxAutomationPeer, platform::ItemsControlAutomationPeer)
public:
    explicit TreeListBoxAutomationPeer(TreeListBox& owner, std::u16string controlType = u"tree list box");
    bool CanSelectMultiple() const override;
    // An empty selection is a valid state, so a client may take the last selected row out without
    // choosing another.
    bool IsSelectionRequired() const override { return false; }
    /// Of the rows that are there.
    std::vector<Ref<platform::AutomationPeer>> GetSelection() const override;

protected:
    std::u16string GetLocalizedControlTypeCore() const override { return controlType; }

private:
    std::u16string controlType;
};

class TreeListBoxItemAutomationPeer : public platform::LabelAutomationPeer,
                                      public platform::IExpandCollapseProvider,
                                      public platform::ISelectionItemProvider {
    CLASS(TreeListBoxItemAutomationPeer, platform::LabelAutomationPeer)
public:
    // The text defaults to the plain row's wording; a special kind of row passes its own here.
    explicit TreeListBoxItemAutomationPeer(TreeListBoxItem& owner, std::u16string controlType = u"tree list box item");
    void Expand() override;
    void Collapse() override;
    platform::ExpandCollapseState ExpandCollapseState() const override;

    bool IsSelected() const override;
    void Select() override;
    void AddToSelection() override;
    void RemoveFromSelection() override;
    Ref<platform::AutomationPeer> SelectionContainer() const override;

protected:
    void OnConstructed() override;
    std::u16string GetLocalizedControlTypeCore() const override { return controlType; }
    TreeListBoxItem& Row() const;

private:
    std::u16string controlType;
};

}  // namespace veltramond::grids
