/*
 * Helps to show titles and other data in tabs: it shortens titles, keeps elements out of places
 * meant for data, and turns thicknesses to the side of the strip.
 */
#include "veltramond/docking/tabs/value_converters.h"

#include <algorithm>

namespace veltramond::docking {

Value TitleConverter::ToTarget(const Value& value, const Context&) const {
    if (!value.Is<std::u16string>()) return {};
    auto title = value.As<std::u16string>();
    size_t start = static_cast<size_t>(std::max(0, prefix));
    size_t end = static_cast<size_t>(std::max(0, suffix));
    // With 20 and 15 kept, 35 units pass whole, and 36 become the first 20, the patch and the last
    // 15.
    if (title.size() <= start + end) return value;
    // Characters outside the basic plane stay whole.
    auto isSecondHalf = [&](size_t index) { return index < title.size() && (title[index] & 0xFC00) == 0xDC00; };
    // A cut inside a surrogate pair moves outwards, and the pair goes with the middle.
    if (isSecondHalf(start)) --start;
    if (isSecondHalf(title.size() - end)) --end;
    return title.substr(0, start) + patch + title.substr(title.size() - end);
}

Value NonUIElementConverter::ToTarget(const Value& value, const Context&) const {
    return base::As<platform::UIElement>(value.Object()) ? Value() : value;
}

Ref<platform::DataTemplate> NonUIElementTemplateSelector::SelectTemplate(const Value& item, platform::DependencyObject&) {
    return item.IsNull() || base::As<platform::UIElement>(item.Object()) ? nullptr : dataTemplate;
}

platform::Thickness Rotate(const platform::Thickness& thickness, Side tabStripPlacement) {
    const auto& [left, top, right, bottom] = thickness;
    switch (tabStripPlacement) {
        case Side::Left:
            // A quarter turn, not a mirror image: 1,2,3,4 becomes 2,3,4,1.
            return {top, right, bottom, left};
        case Side::Right:
            return {bottom, left, top, right};
        case Side::Bottom:
            return {right, bottom, left, top};
        default:
            return thickness;
    }
}

}  // namespace veltramond::docking
