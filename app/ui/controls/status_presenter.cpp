/*
 * Turns the message into a visual state: an empty one makes the presenter ready, while any other
 * is kept as the custom message.
 */
#include "app/ui/controls/status_presenter.h"

#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/markup/visual_state.h"

namespace veltramond::app {

DEFINE_PROPERTY(StatusPresenter, Message, {}, platform::Affects::Nothing, &StatusPresenter::OnMessageChanged)
DEFINE_PROPERTY(StatusPresenter, ReadyMessage, u"Ready")
DEFINE_READ_ONLY_PROPERTY(StatusPresenter, IsReady, true, platform::Affects::Nothing, &StatusPresenter::OnIsReadyChanged)
DEFINE_READ_ONLY_PROPERTY(StatusPresenter, CustomMessage, {})

void StatusPresenter::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    UpdateState(false);
}

void StatusPresenter::OnMessageChanged() {
    auto message = Message();
    // The text is set before IsReady, so it is in place when the state changes. An empty message
    // leaves the old text, which is still there during the transition to "Ready".
    if (!message.empty()) SetValue(CustomMessageProperty(), message);
    SetValue(IsReadyProperty(), message.empty());
    platform::Announce(*this, message);
}

void StatusPresenter::UpdateState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, IsReady() ? u"Ready" : u"Custom", useTransitions);
}

}  // namespace veltramond::app
