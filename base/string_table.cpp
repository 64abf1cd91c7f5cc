/*
 * Looks up texts by key and fills in their arguments. A custom string wins over a built-in one,
 * and GetString falls back to the key itself. The lock guards the custom strings alone; the
 * built-in ones are filled in the constructor and read without it.
 */
#include "base/string_table.h"

#include "base/errors.h"

namespace veltramond::base {

StringTable::StringTable(std::span<const StringEntry> entries) {
    for (const auto& entry : entries) builtIn.emplace(entry.key, entry.text);
}

std::u16string StringTable::GetString(std::u16string_view key) const {
    return Find(key).value_or(std::u16string(key));
}

std::u16string StringTable::GetString(std::u16string_view key, std::initializer_list<std::u16string_view> arguments) const {
    // A key without a text is itself taken as the format, so braces in it count.
    return FormatText(GetString(key), arguments);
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
    // Returns a copy made under the lock, since another thread may replace or remove the entry
    // right after.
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

// Replaces {0}, {1} and so on by the arguments. Doubled braces stand for one: "{{0}}" gives "{0}".
// A single brace that belongs to no placeholder throws.
std::u16string FormatText(std::u16string_view format, std::span<const std::u16string_view> arguments) {
    std::u16string text;
    for (size_t i = 0; i < format.size(); ++i) {
        char16_t unit = format[i];
        bool isBrace = unit == u'{' || unit == u'}';
        if (!isBrace) {
            text += unit;
        } else if (i + 1 < format.size() && format[i + 1] == unit) {
            text += unit;
            ++i;
        } else {
            size_t index = 0;
            size_t digit = i + 1;
            // Stopping once index reaches the argument count keeps long numbers from overflowing.
            // With two arguments "{99}" stops after the first 9; the next unit is no closing
            // brace, so it throws.
            while (digit < format.size() && format[digit] >= u'0' && format[digit] <= u'9' && index < arguments.size()) {
                index = index * 10 + (format[digit++] - u'0');
            }
            bool isPlaceholder = unit == u'{' && digit > i + 1 && digit < format.size() && format[digit] == u'}';
            if (!isPlaceholder || index >= arguments.size()) {
                throw FormatException(u"The format \"" + std::u16string(format) + u"\" does not fit its arguments.");
            }
            text += arguments[index];
            // Now at the closing brace, which the loop's own step passes.
            i = digit;
        }
    }
    return text;
}

std::u16string FormatText(std::u16string_view format, std::initializer_list<std::u16string_view> arguments) {
    return FormatText(format, std::span(arguments.begin(), arguments.size()));
}

}  // namespace veltramond::base
