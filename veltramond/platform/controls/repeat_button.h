#pragma once

#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

/// A button that clicks when it is pressed, and again and again while it is held.
class RepeatButton : public ButtonBase {
    CLASS(RepeatButton, ButtonBase)
public:
    /// In milliseconds: before the first repetition, and between two of them.
    PROPERTY(int, Delay)
    PROPERTY(int, Interval)

protected:
    void OnConstructed() override;
    bool ClicksWhenPressed() const override { return true; }
    void OnPressedChanged() override;

private:
    void Repeat();

    DispatcherTimer timer;
    Subscription tick;
};

}  // namespace veltramond::platform
