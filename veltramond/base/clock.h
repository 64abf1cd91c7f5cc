#pragma once

#include <chrono>
#include <mutex>

namespace veltramond::base {

/// Where everything gets its time from: intervals from the steady side, dates from the wall side. A test puts a
/// ManualClock in place and moves it.
class Clock {
public:
    using Steady = std::chrono::steady_clock::time_point;
    using Wall = std::chrono::system_clock::time_point;

    virtual ~Clock() = default;
    virtual Steady SteadyNow() const;
    virtual Wall UtcNow() const;

    static const Clock& Current();
};

/// A clock that stands still until it is advanced, and the current one as long as it lives.
class ManualClock final : public Clock {
public:
    explicit ManualClock(Wall start = Wall(std::chrono::hours(24 * 365 * 50)));
    ~ManualClock() override;
    ManualClock(const ManualClock&) = delete;

    void Advance(std::chrono::steady_clock::duration time);
    Steady SteadyNow() const override;
    Wall UtcNow() const override;

private:
    mutable std::mutex lock;
    Steady steady;
    Wall wall;
    const Clock* former;
};

}  // namespace veltramond::base
