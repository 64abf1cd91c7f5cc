/*
 * Holds a length of time in ticks of 100 nanoseconds, or one of two special lengths that have no
 * number. The kind tells them apart, and both types are registered as value types under their
 * names.
 */
#pragma once

#include "base/type.h"

#include <chrono>

namespace veltramond::platform {

using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

/// How long something lasts: a time, as long as its parts, or for ever.
class Duration {
public:
    constexpr Duration() = default;
    // Converts without a cast. Parts of a tick are cut off: 250 nanoseconds become 2 ticks.
    template <class Rep, class Period>
    constexpr Duration(std::chrono::duration<Rep, Period> time)
        : kind(Kind::Time), time(std::chrono::duration_cast<platform::TimeSpan>(time)) {}
    static constexpr Duration Automatic() { return {}; }
    static constexpr Duration Forever() {
        Duration duration;
        duration.kind = Kind::Forever;
        return duration;
    }

    constexpr bool HasTimeSpan() const { return kind == Kind::Time; }
    // Zero for the special kinds, so ask HasTimeSpan first.
    constexpr platform::TimeSpan TimeSpan() const { return time; }
    bool operator==(const Duration&) const = default;

private:
    enum class Kind : uint8_t { Automatic, Time, Forever };
    Kind kind = Kind::Automatic;
    platform::TimeSpan time{};
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::TimeSpan, u"TimeSpan")
VALUE_TYPE(veltramond::platform::Duration, u"Duration")
