#pragma once

#include <cstdint>
#include <string>

namespace veltramond::text {

/// A plain pair of integers, such as the first and the last character index of a block selection on one line.
struct Range {
    static const Range Empty;

    int32_t min = 0;
    int32_t max = 0;

    constexpr int32_t Length() const { return max - min; }
    constexpr bool IsNormalized() const { return max >= min; }
    constexpr bool IsEmpty() const { return *this == Empty; }
    std::u16string ToString() const;
    friend constexpr bool operator==(const Range&, const Range&) = default;
};

inline constexpr Range Range::Empty{-1, -1};

}  // namespace veltramond::text
