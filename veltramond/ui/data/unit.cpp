/*
 * Reads a length with its unit from a text, turns it into pixels and writes it back. One table of
 * suffixes and factors serves all three, so a new unit needs its row there. An empty unit has type
 * 0, which has no row.
 */
#include "veltramond/ui/data/unit.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/number_text.h"

#include <algorithm>

namespace veltramond::ui {
namespace {

struct UnitDescription {
    UnitType type;
    std::u16string_view suffix;
    double pixels;  // of one unit; percentages have none of their own
};

// An inch has 96 pixels, 2.54 centimeters or 72 points. The divisor is written 72.0 because 96 /
// 72 in whole numbers would be 1.
constexpr UnitDescription Units[] = {
    {UnitType::Pixel, u"px", 1},         {UnitType::Percentage, u"%", 0},
    {UnitType::Inch, u"in", 96},         {UnitType::Centimeter, u"cm", 96 / 2.54},
    {UnitType::Point, u"pt", 96 / 72.0},
};

// The type must have a row, since the result of the search is used unchecked. Callers rule out the
// 0 of an empty unit, through Type() or IsEmpty().
const UnitDescription& Describe(UnitType type) {
    return *std::ranges::find(Units, type, &UnitDescription::type);
}

}  // namespace

Unit::Unit(std::u16string_view text, const base::Culture& culture) {
    if (text.empty()) return;
    auto trimmed = base::Trim(text);
    // Splits at the first character that cannot belong to a number: "1.5in" gives "1.5" and "in".
    // For "12" nothing is found, the whole text is the number, and the empty suffix makes it
    // pixels. A text of blanks has no number and fails, unlike an empty one.
    auto number = trimmed.substr(0, trimmed.find_first_not_of(u"0123456789-.,"));
    auto fail = [&](std::u16string_view message) {
        throw base::FormatException(base::FormatComposite(
            message, {text, number, base::TypeOf<UnitType>().FormatMember(static_cast<int>(type))}, culture));
    };
    if (number.empty()) {
        fail(
            u"'{0}' cannot be parsed as a unit as there are no numeric values in it. Examples of valid unit strings are "
            u"'1px' and '50%'.");
    }
    auto suffix = base::Trim(trimmed.substr(number.size()));
    auto unit = std::ranges::find_if(Units, [&](const auto& each) { return base::EqualsIgnoreCase(each.suffix, suffix); });
    // Set before the number is parsed, because the message of a failure names the type.
    type = unit == std::end(Units) ? UnitType::Pixel : unit->type;

    // Without group separators, so that a decimal comma from another culture is told and not read over.
    auto parsed = base::ParseDouble(number, base::NumberStyles::Float, culture);
    if (!parsed) fail(u"The numeric part ('{1}') of '{0}' cannot be parsed as the value of a {2} unit.");
    value = *parsed;
}

double Unit::GetPixels(double referenceSize) const {
    // 50 percent of a reference size of 200 are 100 pixels. The other units ignore the reference
    // size.
    if (type == UnitType::Percentage) return value / 100 * referenceSize;
    return value * Describe(Type()).pixels;
}

std::u16string Unit::ToString(const base::Culture& culture) const {
    if (IsEmpty()) return {};
    return base::FormatNumber(value, u"", culture) + std::u16string(Describe(type).suffix);
}

}  // namespace veltramond::ui
