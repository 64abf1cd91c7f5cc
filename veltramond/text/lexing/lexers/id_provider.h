#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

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

// The ids of a provider and their keys, from one list such as
//
//     #define SCRIPT_TOKENS(ID) ID(Whitespace) ID(Comma) ID(Identifier)
//
// Inside the class, ID_TABLE(13000, SCRIPT_TOKENS) numbers them from 13000 on, and answers for their keys.
#define ID_TABLE(FirstId, IDS)                                                                          \
public:                                                                                                 \
    enum Id : int32_t { BeforeFirst = (FirstId)-1, IDS(ID_TABLE_ID) AfterLast };                        \
    int32_t MinId() const override {                                                                    \
        return BeforeFirst + 1;                                                                         \
    }                                                                                                   \
    int32_t MaxId() const override {                                                                    \
        return AfterLast - 1;                                                                           \
    }                                                                                                   \
    std::u16string_view GetKey(int32_t id) const override {                                             \
        static constexpr std::u16string_view Keys[] = {IDS(ID_TABLE_KEY)};                              \
        return id > BeforeFirst && id < AfterLast ? Keys[id - BeforeFirst - 1] : std::u16string_view(); \
    }
#define ID_TABLE_ID(name) name,
#define ID_TABLE_KEY(name) u"" #name,
