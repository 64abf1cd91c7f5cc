#include "veltramond/base/clock.h"

#include <utility>

namespace veltramond::base {
namespace {

// Held while a clock is read: it must not end meanwhile.
std::mutex currentLock;
const Clock* currentClock = nullptr;  // null for the system's

/// Reads whichever clock is in place at that moment, so that workers may keep it.
class ChangingClock final : public Clock {
public:
    Steady SteadyNow() const override {
        std::lock_guard guard(currentLock);
        return currentClock ? currentClock->SteadyNow() : Clock::SteadyNow();
    }
    Wall UtcNow() const override {
        std::lock_guard guard(currentLock);
        return currentClock ? currentClock->UtcNow() : Clock::UtcNow();
    }
};

}  // namespace

Clock::Steady Clock::SteadyNow() const {
    return std::chrono::steady_clock::now();
}
Clock::Wall Clock::UtcNow() const {
    return std::chrono::system_clock::now();
}
const Clock& Clock::Current() {
    static const auto& clock = *new ChangingClock;  // never destroyed: a worker may still ask while the process ends
    return clock;
}

ManualClock::ManualClock(Wall start)
    // Far from zero, so that a time before the start can be told.
    : steady(std::chrono::hours(24)), wall(start) {
    std::lock_guard guard(currentLock);
    former = std::exchange(currentClock, this);
}

ManualClock::~ManualClock() {
    std::lock_guard guard(currentLock);
    if (currentClock == this) {
        currentClock = former;
        return;
    }
    // One that was put in place later must not go back to this one.
    const auto* later = static_cast<const ManualClock*>(currentClock);
    while (later->former != this) later = static_cast<const ManualClock*>(later->former);
    const_cast<ManualClock*>(later)->former = former;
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
