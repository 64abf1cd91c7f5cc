#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace veltramond::platform {

/// A value in braces, such as "{Binding Title, Mode=TwoWay}": a name, an argument without a name, and named ones. What has
/// no name behind a named one belongs to it: "ConverterParameter=Left,Right".
struct MarkupExtension {
    std::u16string name;
    std::u16string argument;
    std::vector<std::pair<std::u16string, std::u16string>> named;

    /// None when the text is an ordinary value. One that only looks like an extension begins with "{}". A FormatException
    /// when the braces hold something else.
    static std::optional<MarkupExtension> Parse(std::u16string_view text);
};

}  // namespace veltramond::platform
