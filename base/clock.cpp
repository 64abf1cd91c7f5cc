#include "base/clock.h"

#include <atomic>

namespace veltramond::base {
namespace {

// Never destroyed: a worker may still ask while the process ends.
const Clock& systemClock = *new Clock;
std::atomic<const Clock*> currentClock = &systemClock;

}  // namespace

Clock::Steady Clock::SteadyNow() const {
    return std::chrono::steady_clock::now();
}
Clock::Wall Clock::UtcNow() const {
    return std::chrono::system_clock::now();
}
const Clock& Clock::Current() {
    return *currentClock;
}

ManualClock::ManualClock(Wall start)
    // Far from zero, so that a time before the start can be told.
    : steady(std::chrono::hours(24)), wall(start), former(currentClock.exchange(this)) {}

ManualClock::~ManualClock() {
    const Clock* self = this;
    if (currentClock.compare_exchange_strong(self, former)) return;
    // One that was put in place later must not go back to this one.
    const auto* later = dynamic_cast<const ManualClock*>(currentClock.load());
    while (later && later->former != this) later = dynamic_cast<const ManualClock*>(later->former);
    if (later) const_cast<ManualClock*>(later)->former = former;
}

void ManualClock::Advance(std::chrono::steady_clock::duration time) {
    std::lock_guard guard(lock);
    steady += time;
    wall += std::chrono::duration_cast<Wall::duration>(time);
}

Clock::Steady ManualClock::SteadyNow() const {
    std::lock_guard guard(lock);
    return steady;
}

Clock::Wall ManualClock::UtcNow() const {
    std::lock_guard guard(lock);
    return wall;
}

}  // namespace veltramond::base
