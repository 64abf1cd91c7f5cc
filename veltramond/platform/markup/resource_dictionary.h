#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <functional>
#include <optional>
#include <unordered_map>
#include <variant>
#include <vector>

namespace veltramond::platform {

class FrameworkElement;
enum class ElementTheme;

/// Objects under keys of any kind, often texts or types. What markup describes is made when it is first looked up, and stays
/// the same from then on. Subclasses may fill themselves in OnConstructed.
class ResourceDictionary : public Object {
    CLASS(ResourceDictionary, Object)
public:
    using Maker = std::function<Value()>;

    bool Contains(const Value& key) const;
    /// A KeyNotFoundException when there is none.
    Value operator[](const Value& key) const;
    std::optional<Value> Find(const Value& key) const;
    /// Looks through what holds in this theme only, too.
    std::optional<Value> Find(const Value& key, ElementTheme theme) const;
    /// Everything except what holds in one theme only, in no order.
    std::vector<Value> Keys() const;

    void Insert(Value key, Value value);
    void InsertLazy(Value key, Maker make);
    void Remove(const Value& key);

    /// What holds in one theme only.
    ResourceDictionary& ThemeDictionary(ElementTheme theme);

    /// For an element: from its own resources up to those of the application and of the themes.
    static std::optional<Value> FindFor(const FrameworkElement& element, const Value& key);

private:
    void OnChanged() const;

    struct Making {};
    using Entry = std::variant<Value, Maker, Making>;

    mutable std::unordered_map<Value, Entry> entries;
    std::unordered_map<int, Ref<ResourceDictionary>> themes;
};

}  // namespace veltramond::platform
