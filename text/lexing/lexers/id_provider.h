#pragma once

#include "base/object.h"
#include "base/type.h"

#include <cstdint>
#include <string_view>

namespace veltramond::text {

/// Names the numbers that a language gives to its tokens or states. Keys and descriptions are constants of the language; an
/// id without one answers with an empty text.
class IIdProvider {
    INTERFACE(IIdProvider)
public:
    virtual ~IIdProvider() = default;
    virtual std::u16string_view GetDescription(int32_t id) const = 0;
    virtual std::u16string_view GetKey(int32_t id) const = 0;
    virtual int32_t MaxId() const = 0;
    virtual int32_t MinId() const = 0;
};

class ITokenIdProvider : public IIdProvider {
    INTERFACE(ITokenIdProvider)
};
class ILexicalStateIdProvider : public IIdProvider {
    INTERFACE(ILexicalStateIdProvider)
};

/// Base of a language's token ids.
class TokenIdProviderBase : public base::Object, public ITokenIdProvider {
    CLASS(TokenIdProviderBase, base::Object)
public:
    /// The token of no length at the end of every text.
    static constexpr int32_t DocumentEnd = -1;
    /// What stands where there is no token.
    static constexpr int32_t Invalid = -2;
};

/// Base of a language's lexical state ids.
class LexicalStateIdProviderBase : public base::Object, public ILexicalStateIdProvider {
    CLASS(LexicalStateIdProviderBase, base::Object)
};

}  // namespace veltramond::text
