#pragma once

#include "veltramond/base/value.h"

#include <mutex>
#include <optional>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace veltramond::text {

/// What components attach to a document or a view without it knowing them. Any thread may call; the lock is held for one
/// step at a time and never while foreign code runs. An object in here must not keep the owner of the dictionary alive.
class PropertyDictionary {
public:
    /// A key that is there already is an ArgumentException.
    void Add(const base::Value& key, base::Value value);
    /// Adds or replaces.
    void Set(const base::Value& key, base::Value value);
    bool Remove(const base::Value& key);
    /// Removes every entry with this very object.
    void RemoveObject(const base::Object& object);

    bool ContainsKey(const base::Value& key) const;
    /// The keys of this moment.
    std::vector<base::Value> Keys() const;
    /// The stored value; a missing key is a KeyNotFoundException.
    base::Value Get(const base::Value& key) const;
    std::optional<base::Value> TryGetValue(const base::Value& key) const;

    /// The stored value, or nothing when the key is missing. A value of another type is an InvalidCastException.
    template <class T>
    std::optional<T> TryGetValue(const base::Value& key) const {
        auto value = TryGetValue(key);
        return value ? std::optional<T>(value->As<T>()) : std::nullopt;
    }

    /// The stored object, else the one that the creator makes, which is stored. When two threads ask at once, both get the
    /// object that was stored first. A null object is not stored.
    template <class Creator>
    auto GetOrCreateSingleton(const base::Value& key, const Creator& creator) -> std::invoke_result_t<Creator> {
        using T = std::invoke_result_t<Creator>;
        if (auto stored = TryGetValue<T>(key)) return *stored;
        T made = creator();
        return made ? AddOrGet(key, base::Value(made)).template As<T>() : made;
    }

private:
    /// Stores the value unless the key is there already; answers what is stored.
    base::Value AddOrGet(const base::Value& key, base::Value value);

    mutable std::mutex lock;
    std::unordered_map<base::Value, base::Value> values;
};

}  // namespace veltramond::text
