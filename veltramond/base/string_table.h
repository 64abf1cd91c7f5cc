#pragma once

#include <initializer_list>
#include <map>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::base {

struct StringEntry {
    std::u16string_view key;
    std::u16string_view text;
};

/// The texts of one library, by key. A program may replace single ones; a key without any text answers with itself.
/// Any thread may ask.
class StringTable {
public:
    explicit StringTable(std::span<const StringEntry> entries);

    /// Lets files name the texts of a library. The table must live as long as the program.
    static void Register(std::u16string_view library, const StringTable& table);
    /// Null when none is registered.
    static const StringTable* Of(std::u16string_view library);

    std::u16string GetString(std::u16string_view key) const;
    /// The text with {0}, {1}, ... replaced by the arguments; without any, the text as it stands.
    std::u16string GetString(std::u16string_view key, std::initializer_list<std::u16string_view> arguments) const;
    /// The text that GetString would give, or none where it would answer with the key itself.
    std::optional<std::u16string> Find(std::u16string_view key) const;

    void SetCustomString(std::u16string_view key, std::u16string text);
    std::optional<std::u16string> CustomString(std::u16string_view key) const;
    void RemoveCustomString(std::u16string_view key);
    void ClearCustomStrings();

private:
    std::map<std::u16string_view, std::u16string_view> builtIn;
    mutable std::mutex lock;
    std::map<std::u16string, std::u16string, std::less<>> custom;
};

/// Replaces {0}, {1}, ... by the arguments, {{ and }} by single braces. A placeholder without an argument is a
/// FormatException.
std::u16string FormatText(std::u16string_view format, std::span<const std::u16string_view> arguments);
std::u16string FormatText(std::u16string_view format, std::initializer_list<std::u16string_view> arguments);

}  // namespace veltramond::base
