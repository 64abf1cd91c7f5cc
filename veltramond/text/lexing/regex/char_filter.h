#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/char_class.h"

#include <array>
#include <cstdint>

namespace veltramond::text {

/// A quick first test: a set of UTF-16 units that is exact for ASCII and goes by Unicode category for the rest. It may hold
/// more units than were put in, never fewer.
class CharFilter {
public:
    CharFilter() = default;
    explicit CharFilter(const CharClass& characters);
    static CharFilter All();
    /// What the characters of a class begin with, those that take two units included.
    static CharFilter OfFirstUnits(const CharClass& characters);

    bool Contains(char16_t unit) const {
        if (unit < 0x80) return (ascii[unit >> 6] >> (unit & 63) & 1) != 0;
        return (MaskOf(base::CategoryOf(unit)) & otherCategories) != 0;
    }
    bool Intersects(const CharFilter& other) const {
        return ((ascii[0] & other.ascii[0]) | (ascii[1] & other.ascii[1]) | (otherCategories & other.otherCategories)) != 0;
    }

    CharFilter& operator|=(const CharFilter& other);
    CharFilter& operator&=(const CharFilter& other);
    friend bool operator==(const CharFilter&, const CharFilter&) = default;

private:
    std::array<uint64_t, 2> ascii{};
    CategoryMask otherCategories = 0;
};

}  // namespace veltramond::text
