#pragma once

#include "veltramond/base/culture.h"
#include "veltramond/base/type.h"

#include <string>
#include <string_view>

namespace veltramond::ui {

enum class UnitType { Pixel = 1, Percentage = 2, Inch = 3, Centimeter = 4, Point = 5 };

/// A length as settings name it: "12px", "50%", "1.5in", "2cm", "10pt". May be empty, which is no length at all.
class Unit {
public:
    Unit() = default;
    explicit Unit(double value, UnitType type = UnitType::Pixel) : value(value), type(type) {}
    /// What has no unit, or one that nobody knows, counts in pixels. Text without a number is a FormatException, empty text
    /// an empty unit.
    explicit Unit(std::u16string_view text, const base::Culture& culture = base::Culture::Invariant());
    static Unit Pixel(double value) { return Unit(value); }
    static Unit Percentage(double value) { return Unit(value, UnitType::Percentage); }

    bool IsEmpty() const { return type == UnitType{}; }
    UnitType Type() const { return IsEmpty() ? UnitType::Pixel : type; }
    void SetType(UnitType newType) { type = newType; }
    double Value() const { return value; }
    void SetValue(double newValue) { value = newValue; }
    /// Percentages are those of the reference size.
    double GetPixels(double referenceSize) const;

    std::u16string ToString(const base::Culture& culture = base::Culture::Invariant()) const;
    bool operator==(const Unit&) const = default;

private:
    double value = 0;
    UnitType type{};  // 0 for an empty unit
};

}  // namespace veltramond::ui

VALUE_TYPE(veltramond::ui::Unit, u"Unit")
ENUMERATION(veltramond::ui::UnitType, u"UnitType", {u"Pixel", 1}, {u"Percentage", 2}, {u"Inch", 3}, {u"Centimeter", 4},
            {u"Point", 5})

template <>
struct std::hash<veltramond::ui::Unit> {
    size_t operator()(const veltramond::ui::Unit& unit) const {
        return static_cast<size_t>(unit.Type()) * 33 ^ std::hash<double>()(unit.Value());
    }
};
