/*
 * Turns a dispatcher timer into one that fires once per start.
 */
#include "veltramond/editor/view/timer.h"

namespace veltramond::editor {

Timer::Timer(std::function<void()> tick) : tick(std::move(tick)) {
    ticked = timer.Tick().Subscribe([this](platform::DispatcherTimer&, std::nullptr_t) {
        // Stops before the call, so a Start made inside tick stays in force.
        timer.Stop();
        this->tick();
    });
}

void Timer::Start(int milliseconds) {
    timer.SetInterval(std::chrono::milliseconds(milliseconds));
    timer.Start();
}

}  // namespace veltramond::editor
