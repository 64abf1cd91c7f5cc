#pragma once

#include "veltramond/languages/dotnet/syntax/syntax_nodes.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

struct QualifiedName;

/// An identifier with its type arguments, `List<int>`: an expression, and a part of a qualified name.
struct SimpleName final : Expression {
    AST_NODE(SimpleName, Expression, DotNetAstNodeId::SimpleName, text, typeArguments)
    std::u16string_view text;
    AstList<QualifiedName*> typeArguments;

    /// A name that was read from no text.
    static SimpleName& Make(AstArena& arena, std::u16string_view text);

    std::u16string ToText() const;
    std::optional<std::u16string> Value() const override;
};

/// The name of a type or a namespace, in trees and wherever else types are named. It holds on to nothing but its arena: who
/// keeps names longer than their tree clones them into an arena of his own.
struct QualifiedName final : AstNodeBase {
    AST_NODE(QualifiedName, AstNodeBase, DotNetAstNodeId::QualifiedName, alias, elementName, identifiers,
             arrayRankSpecifiers, pointerLevel, isGlobal, isDynamic)
    /// What stands before "::".
    std::u16string_view alias;
    /// Of a type in a tuple: that of the element.
    std::u16string_view elementName;
    AstList<SimpleName*> identifiers;
    /// The rank of each array suffix, as they are written: of `int[][,]` 1, 2.
    AstList<int32_t> arrayRankSpecifiers;
    int32_t pointerLevel = 0;
    /// The first identifier stands in the global namespace.
    bool isGlobal = false;
    /// It is `dynamic` that stands there for System.Object.
    bool isDynamic = false;

    /// A name that was read from no text, such as "System.Collections"; an empty one has no identifier.
    static QualifiedName& Make(AstArena& arena, std::u16string_view fullName);
    static QualifiedName& MakeDynamic(AstArena& arena);
    /// A copy with the same offsets.
    QualifiedName& Clone(AstArena& arena) const;

    /// As C# writes it: "count: global::System.Collections.Generic.List<int*>[,]".
    std::u16string ToText() const;
    std::optional<std::u16string> Value() const override;
    /// The same for equal names. Case counts in both.
    size_t Hash() const;
};

/// Names are equal that are written alike, whether their places and `dynamic` differ or not.
bool operator==(const QualifiedName& left, const QualifiedName& right);

}  // namespace veltramond::languages::dotnet
