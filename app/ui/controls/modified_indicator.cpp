/*
 * Shows a flag as a visual state, with transitions when the flag changes.
 */
#include "app/ui/controls/modified_indicator.h"

#include "veltramond/platform/markup/visual_state.h"

namespace veltramond::app {

DEFINE_PROPERTY(ModifiedIndicator, IsModified, false, platform::Affects::Nothing, &ModifiedIndicator::OnIsModifiedChanged)

void ModifiedIndicator::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The flag may have been set before the template came, so its state is entered here.
    UpdateState(false);
}

void ModifiedIndicator::UpdateState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, IsModified() ? u"Modified" : u"Unchanged", useTransitions);
}

}  // namespace veltramond::app
