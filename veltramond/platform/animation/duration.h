/*
 * Holds a length of time together with its kind, so that automatic and endless durations need no
 * special time values.
 */
#pragma once

#include "veltramond/base/date_time.h"

namespace veltramond::platform {

using base::TimeSpan;

/// How long something lasts: a time, as long as its parts, or for ever.
class Duration {
public:
    constexpr Duration() = default;
    // Converts implicitly from any chrono duration; what is finer than a TimeSpan is cut off.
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
    // Zero unless the kind is Time, so HasTimeSpan must be asked first. A zero time still differs
    // from Automatic, as the kinds are compared too.
    constexpr platform::TimeSpan TimeSpan() const { return time; }
    bool operator==(const Duration&) const = default;

private:
    enum class Kind : uint8_t { Automatic, Time, Forever };
    Kind kind = Kind::Automatic;
    platform::TimeSpan time{};
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::Duration, u"Duration")
