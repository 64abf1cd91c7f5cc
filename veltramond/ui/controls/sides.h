/*
 * Names the sides and corners of a box, as single choices and as sets of bits, and registers the
 * names and numbers with the type system at the end. A side's single number is not its bit in a
 * set: Right is 2 in one and 4 in the other.
 */
#pragma once

#include "veltramond/base/type.h"

namespace veltramond::ui {

/// One of the four sides of a box.
enum class Side { Left = 0, Top = 1, Right = 2, Bottom = 3 };

/// Any of them.
enum class Sides { None = 0, Left = 1, Top = 2, Right = 4, Bottom = 8, All = 15 };

/// Any of its four corners.
enum class Corners {
    None = 0,
    TopLeft = 1,
    TopRight = 2,
    BottomRight = 4,
    BottomLeft = 8,
    // Each side is the sum of its two corners: TopLeft 1 and TopRight 2 make 3.
    Top = 3,
    Right = 6,
    Left = 9,
    Bottom = 12,
    All = 15,
};

// One shared bit is enough; None on either side gives false.
constexpr bool Has(Sides set, Sides any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}
constexpr bool Has(Corners set, Corners any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

}  // namespace veltramond::ui

// These lists repeat the values above and must change with them.
ENUMERATION(veltramond::ui::Side, u"Side", {u"Left", 0}, {u"Top", 1}, {u"Right", 2}, {u"Bottom", 3})
FLAGS(veltramond::ui::Sides, u"Sides", {u"None", 0}, {u"Left", 1}, {u"Top", 2}, {u"Right", 4}, {u"Bottom", 8}, {u"All", 15})
FLAGS(veltramond::ui::Corners, u"Corners", {u"None", 0}, {u"TopLeft", 1}, {u"TopRight", 2}, {u"BottomRight", 4},
      {u"BottomLeft", 8}, {u"Top", 3}, {u"Right", 6}, {u"Left", 9}, {u"Bottom", 12}, {u"All", 15})
