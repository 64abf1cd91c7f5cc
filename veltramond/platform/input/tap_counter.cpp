/*
 * Decides whether a tap continues a row of quick taps at one place.
 */
#include "veltramond/platform/input/tap_counter.h"

#include <cmath>
#include <utility>

namespace veltramond::platform {

bool TapCounter::IsDouble(const Tap& first, const Tap& second, PointerDeviceType device) {
    double reach = device == PointerDeviceType::Touch ? 10 : 3;
    return second.time - first.time <= std::chrono::milliseconds(DoubleTapTime) &&
           std::abs(second.position.x - first.position.x) <= reach &&
           std::abs(second.position.y - first.position.y) <= reach;
}

int TapCounter::Add(Point position, PointerDeviceType device) {
    auto former = std::exchange(last, {position, base::Clock::Current().SteadyNow()});
    // Each tap is measured against the one just before, so a row of three may take longer than 500
    // ms in all. After Clear, the stale former tap is not compared.
    count = count > 0 && IsDouble(former, last, device) ? count + 1 : 1;
    return count;
}

}  // namespace veltramond::platform
