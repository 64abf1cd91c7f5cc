/*
 * Writes a path as named values and reads it back, preferring the exact bytes to the readable
 * text.
 */
#include "app/core/services/stored_path.h"

#include "veltramond/base/files.h"

#include <algorithm>

namespace veltramond::app {

static constexpr std::u16string_view PathKey = u"Path";
static constexpr std::u16string_view BytesKey = u"PathBytes";

void StorePath(const std::filesystem::path& path, base::CompositeValue& values) {
    std::u16string text = base::FromPath(path);
    // The way there and back decides: the bytes are added when the text leads to another path.
    if (base::ToPath(text) != path) values.push_back({std::u16string(BytesKey), base::EscapePath(path)});
    values.push_back({std::u16string(PathKey), std::move(text)});
}

std::filesystem::path ReadPath(const base::CompositeValue& values) {
    auto find = [&](std::u16string_view key) {
        auto place = std::ranges::find(values, key, &base::NamedValue::name);
        const auto* text = place == values.end() ? nullptr : place->value.TryGet<std::u16string>();
        return text ? *text : std::u16string();
    };
    auto bytes = find(BytesKey);
    // A missing value, or one that is no text, counts as empty.
    return bytes.empty() ? base::ToPath(find(PathKey)) : base::UnescapePath(bytes);
}

}  // namespace veltramond::app
