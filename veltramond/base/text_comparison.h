#pragma once

#include "veltramond/base/type.h"

#include <optional>
#include <string_view>

namespace veltramond::base {

/// What makes two texts the same: equal UTF-16 units, or letters that people of a culture take for equal.
enum class StringComparison {
    CurrentCulture,
    CurrentCultureIgnoreCase,
    InvariantCulture,
    InvariantCultureIgnoreCase,
    Ordinal,
    OrdinalIgnoreCase,
};

/// Negative, zero or positive, as the culture sorts. Any thread may ask.
int CompareText(std::u16string_view left, std::u16string_view right, StringComparison comparison);

/// A part of a text. Its length may differ from that of the text that was looked for: one letter can equal two.
struct TextMatch {
    int index = 0;
    int length = 0;
    bool operator==(const TextMatch&) const = default;
};

// Searches. Everything contains the empty text. Letters that a language sorts as one are still found one by one, so that a
// match does not vanish while somebody types it.
bool EqualsText(std::u16string_view left, std::u16string_view right, StringComparison comparison);
std::optional<TextMatch> FindText(std::u16string_view text, std::u16string_view part, StringComparison comparison);
std::optional<TextMatch> FindPrefix(std::u16string_view text, std::u16string_view part, StringComparison comparison);
std::optional<TextMatch> FindSuffix(std::u16string_view text, std::u16string_view part, StringComparison comparison);

}  // namespace veltramond::base

ENUMERATION(veltramond::base::StringComparison, u"StringComparison", {u"CurrentCulture", 0},
            {u"CurrentCultureIgnoreCase", 1}, {u"InvariantCulture", 2}, {u"InvariantCultureIgnoreCase", 3}, {u"Ordinal", 4},
            {u"OrdinalIgnoreCase", 5})
