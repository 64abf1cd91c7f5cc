/*
 * Answers a key with the program's own text if one is set, else with the built-in one, else with
 * the key itself. The built-in texts do not change after construction and are read without the
 * lock, which guards the custom ones. A second index finds whole tables by library name.
 */
#include "veltramond/base/string_table.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

#include <vector>

namespace veltramond::base {

/// Filled while the program starts.
static std::map<std::u16string, const StringTable*, std::less<>>& Tables() {
    static std::map<std::u16string, const StringTable*, std::less<>> tables;
    return tables;
}

void StringTable::Register(std::u16string_view library, const StringTable& table) {
    // Stores the address, not a copy; a second table under the same name replaces the first.
    Tables()[std::u16string(library)] = &table;
}

const StringTable* StringTable::Of(std::u16string_view library) {
    auto entry = Tables().find(library);
    return entry == Tables().end() ? nullptr : entry->second;
}

StringTable::StringTable(std::span<const StringEntry> entries) {
    // Keys and texts are kept as views, so the characters behind the entries must outlive the
    // table. Of two equal keys the first counts.
    for (const auto& entry : entries) builtIn.emplace(entry.key, entry.text);
}

std::u16string StringTable::GetString(std::u16string_view key) const {
    return Find(key).value_or(std::u16string(key));
}

std::u16string StringTable::GetString(std::u16string_view key, std::initializer_list<std::u16string_view> arguments) const {
    // Without arguments nothing is formatted, so "{{" stays two braces.
    return arguments.size() == 0 ? GetString(key) : FormatText(GetString(key), arguments);
}

std::optional<std::u16string> StringTable::Find(std::u16string_view key) const {
    if (auto text = CustomString(key)) return text;
    auto entry = builtIn.find(key);
    if (entry == builtIn.end()) return std::nullopt;
    return std::u16string(entry->second);
}

void StringTable::SetCustomString(std::u16string_view key, std::u16string text) {
    std::lock_guard guard(lock);
    custom.insert_or_assign(std::u16string(key), std::move(text));
}

std::optional<std::u16string> StringTable::CustomString(std::u16string_view key) const {
    std::lock_guard guard(lock);
    auto entry = custom.find(key);
    if (entry == custom.end()) return std::nullopt;
    // Returns a copy made under the lock, since another thread may replace the text right
    // afterwards.
    return entry->second;
}

void StringTable::RemoveCustomString(std::u16string_view key) {
    std::lock_guard guard(lock);
    if (auto entry = custom.find(key); entry != custom.end()) custom.erase(entry);
}

void StringTable::ClearCustomStrings() {
    std::lock_guard guard(lock);
    custom.clear();
}

std::u16string FormatText(std::u16string_view format, std::span<const std::u16string_view> arguments) {
    return FormatComposite(format, std::vector<Value>(arguments.begin(), arguments.end()), Culture::Invariant());
}

std::u16string FormatText(std::u16string_view format, std::initializer_list<std::u16string_view> arguments) {
    return FormatText(format, std::span(arguments.begin(), arguments.size()));
}

}  // namespace veltramond::base
