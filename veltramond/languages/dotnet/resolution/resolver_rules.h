#pragma once

#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"

#include <string_view>

namespace veltramond::languages::dotnet {

/// Where C# and VB differ in what names and values mean.
struct ResolverRules {
    const NativeTypes& nativeTypes;
    bool isCaseSensitive;
    /// An imported namespace opens those inside it, and an imported type its members. Modules need no qualification.
    bool hasWideImports;
    /// The name of a method calls it, and so does the name of a default property.
    bool canCallWithoutParentheses;
    /// In an accessor, `field` is what the property keeps its value in.
    bool hasFieldKeyword;
    /// The parts of a switch know each other's variables.
    bool hasSharedSwitchVariables;
    /// `1 / 2` is 0.5, and not 0.
    bool hasRealDivision;
    /// A query without Select gives back all its variables.
    bool hasImplicitProjections;
    /// The keyword that a constructor is called by; empty when there is none.
    std::u16string_view constructorName;
    /// What behind a number tells its type. The first that fits counts, and case does not.
    struct Suffix {
        std::u16string_view text;
        std::u16string_view typeName;
    };
    std::span<const Suffix> integerSuffixes;
    std::span<const Suffix> realSuffixes;

    /// The type of System that a literal has. Empty when it has none of its own, as `null` has.
    std::u16string_view GetLiteralType(LiteralExpressionKind kind, std::u16string_view text) const;
};

extern const ResolverRules CSharpResolverRules;
extern const ResolverRules VBResolverRules;

}  // namespace veltramond::languages::dotnet
