#pragma once

#include <cstdint>

namespace veltramond::text {

/// A plain pair of integers, such as the first and the last character index of a block selection on one line.
struct Range {
    int32_t min = 0;
    int32_t max = 0;

    constexpr int32_t Length() const { return max - min; }
    constexpr bool IsNormalized() const { return max >= min; }
    friend constexpr bool operator==(const Range&, const Range&) = default;
};

}  // namespace veltramond::text
