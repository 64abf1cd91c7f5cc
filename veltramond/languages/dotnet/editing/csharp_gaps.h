#pragma once

#include "veltramond/languages/dotnet/editing/token_layout.h"

namespace veltramond::languages::csharp {

/// Tells what belongs between two tokens of C# on one line. Where a sign may have several meanings, that is what stands
/// there.
class Gaps {
public:
    explicit Gaps(const dotnet::TokenLines& tokens) : tokens(tokens) {}

    /// Between the token at the place and the one before it. Asked in the order of the places.
    dotnet::TokenLayout::Gap Find(int32_t place);

private:
    enum class Sign : uint8_t { None, Prefix, Postfix, Binary, Unknown };

    Sign FindSign(int32_t place) const;
    /// Whether a value ends with the token before the place.
    bool IsBehindValue(int32_t place) const;
    bool IsBehindCast(int32_t place) const;
    bool IsBehindCondition(int32_t place) const;
    dotnet::TokenLayout::Gap FindBeforeBracket(int32_t place, int32_t lastId) const;

    const dotnet::TokenLines& tokens;
    /// Of the token before the one that is asked about, and of that one.
    Sign lastSign = Sign::None;
    Sign sign = Sign::None;
};

}  // namespace veltramond::languages::csharp
