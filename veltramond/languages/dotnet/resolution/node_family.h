#pragma once

#include "veltramond/languages/dotnet/syntax/type_declarations.h"

#include <array>
#include <atomic>

namespace veltramond::languages::dotnet {

/// What a node is, for those who walk up a tree and meet thousands of them.
enum class NodeFamily : uint8_t { Unknown, Type, Member, Statement, Expression, Clause, Other };

inline NodeFamily FamilyOf(const IAstNode& node) {
    // A class belongs to one family: asked once, known for ever.
    static std::array<std::atomic<NodeFamily>, 256> families;
    auto& known = families[size_t(node.Id()) % families.size()];
    NodeFamily family = known.load(std::memory_order_relaxed);
    if (family != NodeFamily::Unknown) return family;
    family = dynamic_cast<const TypeDeclaration*>(&node)         ? NodeFamily::Type
             : dynamic_cast<const TypeMemberDeclaration*>(&node) ? NodeFamily::Member
             : dynamic_cast<const Statement*>(&node)             ? NodeFamily::Statement
             : dynamic_cast<const Expression*>(&node)            ? NodeFamily::Expression
             : dynamic_cast<const QueryOperator*>(&node)         ? NodeFamily::Clause
                                                                 : NodeFamily::Other;
    known.store(family, std::memory_order_relaxed);
    return family;
}

}  // namespace veltramond::languages::dotnet
