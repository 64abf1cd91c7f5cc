#pragma once

#include "veltramond/base/type.h"

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

/// A unique id of 128 random bits; all zero is the empty one.
class Guid {
public:
    Guid() = default;
    static Guid NewGuid();
    /// Reads 32 digits, with or without hyphens, braces or parentheses around them, in either case.
    static std::optional<Guid> Parse(std::u16string_view text);

    bool IsEmpty() const { return *this == Guid(); }
    /// Format N: digits only; D: 8-4-4-4-12; B: the same in braces; P: in parentheses.
    std::u16string ToString(char format = 'D') const;

    auto operator<=>(const Guid&) const = default;

private:
    std::array<uint8_t, 16> bytes{};
};

}  // namespace veltramond::base

VALUE_TYPE(veltramond::base::Guid, u"Guid")
