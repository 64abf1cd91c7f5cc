/*
 * Clicks repeatedly from a timer that runs while the button is pressed.
 */
#include "veltramond/platform/controls/repeat_button.h"

namespace veltramond::platform {

using std::chrono::milliseconds;

DEFINE_PROPERTY(RepeatButton, Delay, 250)
DEFINE_PROPERTY(RepeatButton, Interval, 50)

void RepeatButton::OnConstructed() {
    ButtonBase::OnConstructed();
    tick = timer.Tick().Subscribe([this](auto&, auto) { Repeat(); });
}

void RepeatButton::OnPressedChanged() {
    timer.Stop();
    if (!IsPressed()) return;
    // The first tick waits for Delay; Repeat then switches to Interval.
    timer.SetInterval(milliseconds(Delay()));
    timer.Start();
}

void RepeatButton::Repeat() {
    timer.SetInterval(milliseconds(Interval()));
    // Away from the button the timer keeps running, but does not click.
    if (IsUnderItsPointer()) OnClick();
}

}  // namespace veltramond::platform
