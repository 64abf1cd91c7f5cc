/*
 * Converts sizes, points, rectangles and types to text and back for subclasses that store them.
 * The geometry methods share two helpers, Join to write and Split to read, so both directions
 * agree on separator and culture. Failure is passed on as an empty optional or a null type instead
 * of an exception.
 */
#include "veltramond/ui/data/xml_object_base.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/description.h"
#include "veltramond/base/number_text.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace veltramond::ui {
namespace {

constexpr std::u16string_view NumericFormat = u"F0";
constexpr char16_t PartSeparator = u',';

// Fractions are lost here: 10.2 and 20 become "10,20", so a stored value comes back rounded.
std::u16string Join(std::initializer_list<double> parts) {
    std::u16string text;
    for (double part : parts) {
        if (!text.empty()) text += PartSeparator;
        text += base::FormatNumber(part, NumericFormat, base::Culture::Invariant());
    }
    return text;
}

// Cuts one part after another off the front of the text. The last part takes all that is left, so
// in "1,2,3" read as two parts the second is "2,3" and has to parse as one number.
template <size_t Count>
std::optional<std::array<double, Count>> Split(std::u16string_view text) {
    std::array<double, Count> parts;
    for (size_t i = 0; i < Count; ++i) {
        bool isLast = i + 1 == Count;
        size_t end = isLast ? text.size() : text.find(PartSeparator);
        if (end == text.npos) return std::nullopt;
        auto part = base::ParseDouble(text.substr(0, end), base::NumberStyles::Float, base::Culture::Invariant());
        // Infinity has to be stopped here, as it would pass the callers' checks for negative
        // sizes.
        if (!part || !std::isfinite(*part)) return std::nullopt;
        parts[i] = *part;
        text.remove_prefix(isLast ? end : end + 1);
    }
    return parts;
}

}  // namespace

XmlObjectBase::Text XmlObjectBase::SizeToString(const std::optional<Size>& size) {
    return size ? Text(Join({size->width, size->height})) : std::nullopt;
}

XmlObjectBase::Text XmlObjectBase::PointToString(const std::optional<Point>& point) {
    return point ? Text(Join({point->x, point->y})) : std::nullopt;
}

XmlObjectBase::Text XmlObjectBase::RectToString(const std::optional<Rect>& rectangle) {
    if (!rectangle) return std::nullopt;
    return Join({rectangle->x, rectangle->y, rectangle->width, rectangle->height});
}

std::optional<Size> XmlObjectBase::StringToSize(std::u16string_view text) {
    auto parts = Split<2>(text);
    if (!parts) return std::nullopt;
    auto [width, height] = *parts;
    return width >= 0 && height >= 0 ? std::optional(Size(width, height)) : std::nullopt;
}

// Unlike a size, a point may have negative coordinates.
std::optional<Point> XmlObjectBase::StringToPoint(std::u16string_view text) {
    auto parts = Split<2>(text);
    return parts ? std::optional(Point{(*parts)[0], (*parts)[1]}) : std::nullopt;
}

std::optional<Rect> XmlObjectBase::StringToRect(std::u16string_view text) {
    auto parts = Split<4>(text);
    if (!parts) return std::nullopt;
    auto [x, y, width, height] = *parts;
    return width >= 0 && height >= 0 ? std::optional(Rect(x, y, width, height)) : std::nullopt;
}

XmlObjectBase::Text XmlObjectBase::TypeToString(const Type* type) {
    auto library = type ? base::FindLibrary(*type) : std::nullopt;
    return library ? Text(std::u16string(type->Name()) + u", " + *library) : std::nullopt;
}

const Type* XmlObjectBase::StringToType(std::u16string_view text) {
    // Without a comma find gives npos, which min turns into the text's length: "ToolWindow" is
    // then all name. In "ToolWindow, docking" the comma is at 10 and Trim removes the space after
    // it. A trailing comma still counts as one, so the default library does not apply.
    size_t comma = std::min(text.find(u','), text.size());
    auto library = comma == text.size() ? u"docking" : base::Trim(text.substr(comma + 1));
    return base::FindType(library, base::Trim(text.substr(0, comma)));
}

}  // namespace veltramond::ui
