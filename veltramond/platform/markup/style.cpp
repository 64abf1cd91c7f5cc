/*
 * Merges a style's setters with those of its base into two parallel arrays, so that Find is one
 * binary search and not a walk along the chain of bases. If theme resources occur in the style or
 * its base, In makes a resolved copy for a theme and keeps it until the theme version changes.
 */
#include "veltramond/platform/markup/style.h"

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/theme.h"

#include <algorithm>
#include <map>
#include <utility>

namespace veltramond::platform {
namespace {

bool IsThemeResource(const Value& value) {
    return As<ThemeResource>(value.Object()) != nullptr;
}

void Check(const Setter& setter) {
    // A theme resource passes unchecked because its value depends on the theme. In builds a new
    // Style from the resolved values, and that constructor checks them.
    if (setter.property.Accepts(setter.value) || IsThemeResource(setter.value)) return;
    throw base::ArgumentException(u"setters", std::u16string(setter.property.Name()) + u" must be of type " +
                                                  std::u16string(setter.property.PropertyType().Name()) + u".");
}

}  // namespace

Style::Style(const Type& targetType, std::vector<Setter> givenSetters, Ref<const Style> givenBase)
    : targetType(targetType), setters(std::move(givenSetters)), basedOn(std::move(givenBase)) {
    std::map<const DependencyProperty*, const Value*> all;
    if (basedOn) {
        isThemed = basedOn->isThemed;
        // Only pointers are taken: basedOn keeps the base's values alive.
        for (const auto* property : basedOn->Properties()) all[property] = basedOn->Find(*property);
    }
    for (const auto& setter : setters) {
        Check(setter);
        isThemed |= IsThemeResource(setter.value);
        // Later entries replace earlier ones: a base with 12 and own setters with 14 and then 16
        // leave 16.
        all[&setter.property] = &setter.value;
    }
    // The map runs in the order of addresses, which the binary search in Find relies on.
    for (const auto& [property, value] : all) {
        properties.push_back(property);
        values.push_back(value);
    }
}

const Value* Style::Find(const DependencyProperty& property) const {
    auto place = std::lower_bound(properties.begin(), properties.end(), &property);
    return place != properties.end() && *place == &property ? values[place - properties.begin()] : nullptr;
}

Ref<const Style> Style::In(ElementTheme theme) const {
    if (!isThemed) return RefTo(this);
    if (std::exchange(variantsVersion, Theme::Version()) != Theme::Version()) variants = {};
    auto& variant = variants[theme == ElementTheme::Dark];
    if (!variant) {
        std::vector<Setter> resolved;
        for (const auto& [property, value] : setters) {
            auto resource = As<ThemeResource>(value.Object());
            resolved.push_back({property, resource ? resource->In(theme) : value});
        }
        variant = Make<Style>(targetType, std::move(resolved), basedOn ? basedOn->In(theme) : nullptr);
    }
    return variant;
}

}  // namespace veltramond::platform
