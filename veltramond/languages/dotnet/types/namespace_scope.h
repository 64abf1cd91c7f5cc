#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"

#include <span>
#include <string_view>

namespace veltramond::languages::dotnet {

/// What a using directive brings in: `using System;`, `using static System.Math;`, `using Text = System.String;`
struct Import {
    const QualifiedName* name = nullptr;
    /// Empty when there is none.
    std::u16string_view alias;
    /// The members of a type.
    bool isStatic = false;
};

/// A part of a file that lies in one namespace, with the directives that stand there. `namespace A.B { }` makes two of them,
/// one inside the other.
struct NamespaceScope {
    /// Both are empty for the file itself.
    std::u16string_view name;
    std::u16string_view fullName;
    /// Null for the file itself.
    const NamespaceScope* parent = nullptr;
    std::span<const Import> imports;
    std::span<const Import> aliasedImports;
    /// Of `extern alias`.
    std::span<const std::u16string_view> externalAliases;
};

}  // namespace veltramond::languages::dotnet
