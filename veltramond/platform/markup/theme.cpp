#include "veltramond/platform/markup/theme.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/application.h"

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

Ref<const Style> Theme::FindDefaultStyle(const Type& type, ElementTheme theme) {
    LinkedLibrary::RegisterAll();  // a control may be made before the first window
    for (const Type* key = &type; key; key = key->BaseType()) {
        if (auto style = Find(key, theme)) return style->As<Ref<const Style>>()->In(theme);
    }
    return nullptr;
}

Value ThemeResource::In(ElementTheme theme) const {
    if (auto value = Theme::Find(key, theme)) return ConvertTo(valueType, *value);
    throw base::KeyNotFoundException(u"The theme has no resource \"" + key + u"\".");
}

Value ThemeResource::Convert(const Value& theme, const Type&, const Value&, std::u16string_view) {
    return In(theme.As<ElementTheme>());
}

Value ThemeResource::ConvertBack(const Value&, const Type&, const Value&, std::u16string_view) {
    throw base::NotSupportedException(u"A theme cannot be told from its colours.");
}

}  // namespace veltramond::platform
