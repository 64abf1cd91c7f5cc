#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

/// "4.0.0.0", with two to four parts.
struct AssemblyVersion {
    /// -1 for each part that is missing.
    std::array<int32_t, 4> parts = {0, 0, -1, -1};

    /// None when the text is no version.
    static std::optional<AssemblyVersion> Parse(std::u16string_view text);
    std::u16string ToText() const;

    auto operator<=>(const AssemblyVersion&) const = default;
};

struct AssemblyName {
    std::u16string name;
    std::optional<AssemblyVersion> version;

    /// Reads "Orders, Version=1.2.3.4, Culture=neutral", of which name and version remain. An ArgumentException when there
    /// is no name, a FormatException when the version is none.
    static AssemblyName ParseFullName(std::u16string_view fullName);
    /// "Orders, Version=1.2.3.4"
    std::u16string FullName() const;

    bool operator==(const AssemblyName&) const = default;
};

}  // namespace veltramond::languages::dotnet
