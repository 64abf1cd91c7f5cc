/*
 * Keeps a selectable container's visual states in step with its selection and passes each change
 * on to the list that holds it, if there is one.
 */
#include "veltramond/platform/controls/selector_item.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::platform {

DEFINE_PROPERTY(SelectorItem, IsSelected, false, Affects::Nothing, &SelectorItem::OnIsSelectedChanged)

Selector* SelectorItem::Owner() const {
    return As<Selector>(ItemsControl::ItemsControlFromItemContainer(*this));
}

std::u16string SelectorItem::CommonState() const {
    return (IsSelected() ? u"Selected" : u"") + Interactive::CommonState();
}

void SelectorItem::OnIsSelectedChanged() {
    UpdateStates(true);
    // Outside a Selector there is no owner, and only the looks change.
    if (auto* owner = Owner()) owner->OnContainerChanged(*this);
}

Ref<AutomationPeer> SelectorItem::OnCreateAutomationPeer() {
    return Make<SelectorItemAutomationPeer>(*this);
}

}  // namespace veltramond::platform
