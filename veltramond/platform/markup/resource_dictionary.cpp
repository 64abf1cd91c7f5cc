/*
 * Keeps resources by key and makes the lazy ones at their first lookup, when the value replaces
 * its maker in the map. A lookup for an element climbs the visual parents and ends at Theme::Find.
 * A change in the application's dictionary, or in one of its theme dictionaries, raises the theme
 * version, which tells styles to resolve their colours again.
 */
#include "veltramond/platform/markup/resource_dictionary.h"

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/windows/application.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {
namespace {

std::u16string Describe(const Value& key) {
    if (const auto* type = key.TryGet<const Type*>()) return std::u16string((*type)->Name());
    Value text = ConvertTo(base::TypeOf<std::u16string>(), key);
    return text.Is<std::u16string>() ? text.As<std::u16string>() : u"";
}

}  // namespace

bool ResourceDictionary::Contains(const Value& key) const {
    return entries.contains(key);
}

Value ResourceDictionary::operator[](const Value& key) const {
    if (auto value = Find(key)) return *value;
    throw base::KeyNotFoundException(u"There is no resource \"" + Describe(key) + u"\".");
}

std::optional<Value> ResourceDictionary::Find(const Value& key) const {
    auto place = entries.find(key);
    if (place == entries.end()) return std::nullopt;
    if (const auto* value = std::get_if<Value>(&place->second)) return *value;
    // Found only while the maker of this key is still running: when A looks up B and B looks up A,
    // the second lookup of A ends here instead of recursing without end.
    if (std::holds_alternative<Making>(place->second)) {
        throw base::InvalidOperationException(u"The resource \"" + Describe(key) + u"\" needs itself.");
    }
    // Making one resource may look up and add others, so that the place in the map does not last.
    auto make = std::get<Maker>(std::exchange(place->second, Making()));
    try {
        Value made = make();
        // OnChanged is not called, since the key meant this value before it was made, and what
        // styles have resolved stays valid.
        entries[key] = made;
        return made;
    } catch (...) {
        // With the maker back in place a later lookup can try again. If Making stayed, it would
        // wrongly report that the resource needs itself.
        entries[key] = std::move(make);
        throw;
    }
}

std::optional<Value> ResourceDictionary::Find(const Value& key, ElementTheme theme) const {
    // What holds in all themes wins over an entry for one theme under the same key.
    if (auto value = Find(key)) return value;
    auto themed = themes.find(static_cast<int>(theme));
    return themed == themes.end() ? std::nullopt : themed->second->Find(key);
}

std::vector<Value> ResourceDictionary::Keys() const {
    std::vector<Value> keys;
    // Lazy entries are listed without being made.
    for (const auto& [key, entry] : entries) keys.push_back(key);
    return keys;
}

void ResourceDictionary::Insert(Value key, Value value) {
    entries.insert_or_assign(std::move(key), std::move(value));
    OnChanged();
}

void ResourceDictionary::InsertLazy(Value key, Maker make) {
    entries.insert_or_assign(std::move(key), std::move(make));
    OnChanged();
}

void ResourceDictionary::Remove(const Value& key) {
    entries.erase(key);
    OnChanged();
}

void ResourceDictionary::OnChanged() const {
    const auto& shared = Application::Current().Resources();
    auto isThis = [&](const auto& themed) { return themed.second.get() == this; };
    if (shared && (shared.get() == this || std::ranges::any_of(shared->themes, isThis))) {
        Theme::OnApplicationResourcesChanged();
    }
}

ResourceDictionary& ResourceDictionary::ThemeDictionary(ElementTheme theme) {
    auto& themed = themes[static_cast<int>(theme)];
    if (!themed) themed = Make<ResourceDictionary>();
    return *themed;
}

std::optional<Value> ResourceDictionary::FindFor(const FrameworkElement& element, const Value& key) {
    // The theme of the asking element counts all the way up, even below a parent that has another
    // one.
    ElementTheme theme = element.ActualTheme();
    for (const UIElement* place = &element; place; place = place->VisualParent()) {
        const auto* holder = dynamic_cast<const FrameworkElement*>(place);
        auto resources = holder ? holder->Resources() : nullptr;
        if (!resources) continue;
        if (auto value = resources->Find(key, theme)) return value;
    }
    return Theme::Find(key, theme);
}

}  // namespace veltramond::platform
