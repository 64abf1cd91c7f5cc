#pragma once

#include "veltramond/base/type.h"

namespace veltramond::platform {

enum class GridUnitType { Auto = 0, Pixel = 1, Star = 2 };

/// How wide a column is: as its content, a fixed width, or a share of what the others leave. A negative, infinite or missing
/// value is an ArgumentException.
class GridLength {
public:
    GridLength() = default;
    GridLength(double value, GridUnitType type = GridUnitType::Pixel);

    static GridLength Auto() { return {0, GridUnitType::Auto}; }
    static GridLength Star(double weight = 1) { return {weight, GridUnitType::Star}; }

    double Value() const { return value; }
    GridUnitType Type() const { return type; }
    bool IsAuto() const { return type == GridUnitType::Auto; }
    bool IsAbsolute() const { return type == GridUnitType::Pixel; }
    bool IsStar() const { return type == GridUnitType::Star; }

    bool operator==(const GridLength&) const = default;

private:
    double value = 1;
    GridUnitType type = GridUnitType::Star;
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::GridLength, u"GridLength")
ENUMERATION(veltramond::platform::GridUnitType, u"GridUnitType", {u"Auto", 0}, {u"Pixel", 1}, {u"Star", 2})
