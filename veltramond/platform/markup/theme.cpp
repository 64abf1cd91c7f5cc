/*
 * Reads the libraries' theme files into one shared dictionary, and answers lookups from the
 * application's resources first and from that dictionary second. Default styles are searched from
 * a class up through its bases, with the application's style laid over the one of the themes. A
 * ThemeResource holds a key until a theme is given, then asks the dictionaries around it before
 * Theme::Find.
 */
#include "veltramond/platform/markup/theme.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/application.h"

#include <algorithm>

namespace veltramond::platform {

void Theme::ReadLibrary(std::string_view library, ResourceDictionary& into) {
    for (auto name : base::ResourceNames(library, "themes/")) {
        Markup::ReadResources(*base::Resource(library, name), base::FromUtf8(name), into);
    }
}

ResourceDictionary& Theme::Resources() {
    static const auto resources = Make<ResourceDictionary>();
    return *resources;
}

std::optional<Value> Theme::Find(const Value& key, ElementTheme theme) {
    if (const auto& own = Application::Current().Resources()) {
        if (auto value = own->Find(key, theme)) return value;
    }
    return Resources().Find(key, theme);
}

/// All that one style says, and below it another one.
static Ref<const Style> LayOver(const Ref<const Style>& upper, const Ref<const Style>& lower) {
    struct Pair {
        Ref<const Style> upper, lower, both;
    };
    // The same two styles give the same object each time, and with it the variants that In has
    // already resolved. The references held here also keep an address from being reused by another
    // style, which would make the comparison match wrongly.
    static std::vector<Pair> known;
    auto place = std::ranges::find_if(known, [&](const Pair& each) { return each.upper == upper && each.lower == lower; });
    if (place != known.end()) return place->both;
    std::vector<Setter> setters;
    // Properties also covers what upper inherits, so nothing is lost when the new style is based
    // on lower instead.
    for (const auto* property : upper->Properties()) setters.push_back({*property, *upper->Find(*property)});
    return known.emplace_back(upper, lower, Make<Style>(upper->TargetType(), std::move(setters), lower)).both;
}

Ref<const Style> Theme::FindDefaultStyle(const Type& type, ElementTheme theme) {
    LinkedLibrary::RegisterAll();  // a control may be made before the first window
    const auto& ofApplication = Application::Current().Resources();
    Ref<const Style> own;
    // The first style in the themes ends the search, while one from the application is only
    // remembered until then. If the application styles a base class and the themes the class
    // itself, the themes' style is returned alone.
    for (const Type* key = &type; key; key = key->BaseType()) {
        auto upper = ofApplication && !own ? ofApplication->Find(key, theme) : std::nullopt;
        if (upper) own = upper->As<Ref<const Style>>();
        if (auto found = Resources().Find(key, theme)) {
            auto style = found->As<Ref<const Style>>();
            // Resolved only after the two are joined, so that theme resources in both are looked
            // up in the same theme.
            return (own ? LayOver(own, style) : style)->In(theme);
        }
    }
    return own ? own->In(theme) : nullptr;
}

ThemeResource::ThemeResource(std::u16string key, const Type& valueType, std::vector<WeakRef<ResourceDictionary>> given)
    : key(std::move(key)), valueType(valueType), around(std::move(given)) {
    // In the themes' own files, the application's resources come first.
    auto themes = Theme::Resources().shared_from_this();
    // When neither owner comes before the other, both are the same object. This needs no lock on
    // the weak references.
    std::erase_if(around, [&](const auto& each) { return !each.owner_before(themes) && !themes.owner_before(each); });
}

Value ThemeResource::In(ElementTheme theme) const {
    for (auto place = around.rbegin(); place != around.rend(); ++place) {
        // A dictionary that no longer exists is passed over.
        auto dictionary = place->lock();
        auto value = dictionary ? dictionary->Find(key, theme) : std::nullopt;
        if (value) return ConvertTo(valueType, *value);
    }
    if (auto value = Theme::Find(key, theme)) return ConvertTo(valueType, *value);
    throw base::KeyNotFoundException(u"The theme has no resource \"" + key + u"\".");
}

// The target type is ignored: In converts to the valueType given at construction.
Value ThemeResource::Convert(const Value& theme, const Type&, const Value&, std::u16string_view) {
    return In(theme.As<ElementTheme>());
}

Value ThemeResource::ConvertBack(const Value&, const Type&, const Value&, std::u16string_view) {
    throw base::NotSupportedException(u"A theme cannot be told from its colours.");
}

}  // namespace veltramond::platform
