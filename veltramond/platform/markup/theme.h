#pragma once

#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/properties/binding.h"

#include <string>
#include <string_view>

namespace veltramond::platform {

class Style;

/// The looks of all controls: what the files `themes/*.xaml` of the libraries say. There the default style of a control
/// stands under its class, and colours stand under their names, once for each theme.
class Theme {
public:
    /// Adds what a library's files say. Its RegisterTypes calls this once its types are known.
    static void AddLibrary(std::string_view library) { ReadLibrary(library, Resources()); }
    static void ReadLibrary(std::string_view library, ResourceDictionary& into);

    static ResourceDictionary& Resources();
    /// For markup: the application's own resources come before those of the themes.
    static std::optional<Value> Find(const Value& key, ElementTheme theme);

    /// The style of the class, or of its nearest base that has one; null when there is none. What the application says in
    /// its own resources lies above it.
    static Ref<const Style> FindDefaultStyle(const Type& type, ElementTheme theme);

    /// Grows with each change of the application's resources: what was looked up before may be another thing now.
    static int64_t Version() { return version; }
    static void OnApplicationResourcesChanged() { ++version; }

private:
    static inline int64_t version = 0;
};

/// Stands in a style for a value that is looked up anew in each theme. As a converter it turns a theme into that value.
class ThemeResource : public Object, public IValueConverter {
    CLASS(ThemeResource, Object)
public:
    /// The dictionaries around the place that asks for it come first, the last one before all others.
    ThemeResource(std::u16string key, const Type& valueType, std::vector<WeakRef<ResourceDictionary>> around = {});

    const std::u16string& Key() const { return key; }
    /// A KeyNotFoundException when the theme lacks it.
    Value In(ElementTheme theme) const;

    Value Convert(const Value& theme, const Type& targetType, const Value& parameter, std::u16string_view language) override;
    Value ConvertBack(const Value& value, const Type& targetType, const Value& parameter,
                      std::u16string_view language) override;

private:
    std::u16string key;
    const Type& valueType;
    std::vector<WeakRef<ResourceDictionary>> around;
};

}  // namespace veltramond::platform
