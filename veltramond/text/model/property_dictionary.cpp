/*
 * One mutex guards the map, and each operation holds it for its own map step only. What leaves the
 * map is carried out in a variable that outlives the guard, so its destructor runs after
 * unlocking.
 */
#include "veltramond/text/model/property_dictionary.h"

namespace veltramond::text {

void PropertyDictionary::Add(const base::Value& key, base::Value value) {
    std::lock_guard guard(lock);
    // A value that is not stored ends with the caller, outside the lock.
    if (!values.try_emplace(key, std::move(value)).second)
        throw base::ArgumentException(u"key", u"The key is in the dictionary already.");
}

void PropertyDictionary::Set(const base::Value& key, base::Value value) {
    // The former value is released outside the lock: its destructor may call the dictionary.
    std::lock_guard guard(lock);
    // For a new key, operator[] first makes an empty value, which the swap then takes out. The
    // parameter outlives the guard.
    std::swap(values[key], value);
}

bool PropertyDictionary::Remove(const base::Value& key) {
    // Declared before the guard, so it is destroyed after it; swapping the two lines would release
    // the value under the lock.
    decltype(values)::node_type removed;
    std::lock_guard guard(lock);
    removed = values.extract(key);
    return !removed.empty();
}

void PropertyDictionary::RemoveObject(const base::Object& object) {
    std::vector<decltype(values)::node_type> removed;
    std::lock_guard guard(lock);
    for (auto entry = values.cbegin(); entry != values.cend();) {
        // The iterator moves on first, since extract invalidates the one to the extracted entry.
        // Objects are matched by address, not by equality.
        auto current = entry++;
        if (current->second.Object().get() == &object) removed.push_back(values.extract(current));
    }
}

bool PropertyDictionary::ContainsKey(const base::Value& key) const {
    std::lock_guard guard(lock);
    return values.contains(key);
}

std::vector<base::Value> PropertyDictionary::Keys() const {
    std::lock_guard guard(lock);
    std::vector<base::Value> keys;
    keys.reserve(values.size());
    for (const auto& entry : values) keys.push_back(entry.first);
    return keys;
}

base::Value PropertyDictionary::Get(const base::Value& key) const {
    auto value = TryGetValue(key);
    if (!value) throw base::KeyNotFoundException(u"The key is not in the dictionary.");
    return *std::move(value);
}

std::optional<base::Value> PropertyDictionary::TryGetValue(const base::Value& key) const {
    std::lock_guard guard(lock);
    auto entry = values.find(key);
    return entry == values.end() ? std::nullopt : std::optional(entry->second);
}

base::Value PropertyDictionary::AddOrGet(const base::Value& key, base::Value value) {
    std::lock_guard guard(lock);
    // When the key exists, try_emplace leaves the map unchanged and points to the stored entry,
    // which is copied before the lock is released.
    return values.try_emplace(key, std::move(value)).first->second;
}

}  // namespace veltramond::text
