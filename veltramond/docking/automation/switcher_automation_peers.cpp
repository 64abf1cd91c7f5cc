/*
 * Presents the window switcher to UI automation as a list with one selected item. The list peer
 * turns the controls of the switcher into peers and announces changes of the selection. The item
 * peers answer from the window behind their item, and lead a selection back into the switcher
 * through its property, so that the switcher stays the only holder of that state.
 */
#include "veltramond/docking/automation/switcher_automation_peers.h"

namespace veltramond::docking {

using platform::AutomationControlType;
using platform::AutomationEvents;
using platform::AutomationPeer;

// --- Switcher

StandardSwitcherAutomationPeer::StandardSwitcherAutomationPeer(StandardSwitcher& owner)
    : LayoutAutomationPeer(owner, AutomationControlType::List, u"standard switcher") {}

StandardSwitcher& StandardSwitcherAutomationPeer::Switcher() const {
    return static_cast<StandardSwitcher&>(*Owner());
}

std::vector<Ref<AutomationPeer>> StandardSwitcherAutomationPeer::GetChildrenCore() const {
    auto items = Switcher().GetItems();
    return PeersOf({items.begin(), items.end()});
}

std::vector<Ref<AutomationPeer>> StandardSwitcherAutomationPeer::GetSelection() const {
    // A list of one, in keeping with CanSelectMultiple.
    return PeersOf({Switcher().GetSelectedControl()});
}

void StandardSwitcherAutomationPeer::RaiseSelectionEvents() {
    // The list as a whole reports first that its selection is out of date; then the peer of the
    // selected item reports itself, which tells clients what the new selection is.
    RaiseAutomationEvent(AutomationEvents::SelectionInvalidated);
    for (const auto& selected : GetSelection()) selected->RaiseAutomationEvent(AutomationEvents::ElementSelected);
}

// --- Item

StandardSwitcherItemAutomationPeer::StandardSwitcherItemAutomationPeer(StandardSwitcherItem& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::ListItem) {}

StandardSwitcherItem& StandardSwitcherItemAutomationPeer::Item() const {
    return static_cast<StandardSwitcherItem&>(*Owner());
}

std::u16string StandardSwitcherItemAutomationPeer::GetNameCore() const {
    auto window = Item().DockingWindow();
    // The name of the base class serves only items without a window. A window without a title
    // gives an empty name.
    return window ? window->Title().value_or(u"") : FrameworkElementAutomationPeer::GetNameCore();
}

void StandardSwitcherItemAutomationPeer::Invoke() {
    // An item without a window activates nothing, yet the event is raised.
    if (auto window = Item().DockingWindow()) window->Activate(true);
    RaiseAutomationEvent(AutomationEvents::Invoked);
}

bool StandardSwitcherItemAutomationPeer::IsSelected() const {
    return Item().IsSelected();
}

Ref<AutomationPeer> StandardSwitcherItemAutomationPeer::SelectionContainer() const {
    // Null when the parent in the automation tree is not the list.
    return base::As<StandardSwitcherAutomationPeer>(GetParent());
}

void StandardSwitcherItemAutomationPeer::Select() {
    // The item does not mark itself: it sets the selected window of the switcher that owns the
    // list. Without that list or without a window, nothing happens.
    auto list = base::As<StandardSwitcherAutomationPeer>(GetParent());
    auto window = Item().DockingWindow();
    if (list && window)
        base::As<StandardSwitcher>(list->Owner())->ChangeValue(SwitcherBase::SelectedWindowProperty(), window);
}

}  // namespace veltramond::docking
