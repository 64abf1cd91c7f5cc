#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace veltramond::base {

/// 0.5 becomes 0, 1.5 becomes 2.
inline double RoundHalfToEven(double value) {
    return std::nearbyint(value);
}

/// 0.5 becomes 1, -0.5 becomes -1.
inline double RoundHalfAwayFromZero(double value) {
    return std::round(value);
}

/// Truncates towards zero; what lies outside becomes the nearest integer, NaN becomes 0.
inline int32_t ToInt32(double value) {
    if (std::isnan(value)) return 0;
    if (value >= std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
    if (value <= std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
    return static_cast<int32_t>(value);
}

}  // namespace veltramond::base
