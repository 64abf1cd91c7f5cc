#pragma once

#include "veltramond/platform/elements/content_control.h"

namespace veltramond::app {

/// What the status bar says: the last message, or that the program is ready. Visual states: "Ready", "Custom".
class StatusPresenter : public platform::ContentControl {
    CLASS(StatusPresenter, platform::ContentControl)
public:
    /// An empty one means that there is nothing to say.
    PROPERTY(std::u16string, Message)
    PROPERTY(std::u16string, ReadyMessage)
    READ_ONLY_PROPERTY(bool, IsReady)
    /// The last message that was not empty.
    READ_ONLY_PROPERTY(std::u16string, CustomMessage)

protected:
    void OnApplyTemplate() override;

private:
    void OnMessageChanged();
    void UpdateState(bool useTransitions);
    void OnIsReadyChanged() { UpdateState(true); }
};

}  // namespace veltramond::app
