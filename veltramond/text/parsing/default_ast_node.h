#pragma once

#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/ast_node.h"

#include <span>

namespace veltramond::text::parsing {

/// A node without a class of its own: a token, a list, or whatever a grammar builds without naming a class for it. All that
/// it holds lies in the arena of its tree.
class DefaultAstNode final : public IAstNode {
public:
    explicit DefaultAstNode(AstArena& arena) : arena(&arena) {}

    std::optional<std::u16string> Value() const override { return value ? std::optional(value.ToString()) : std::nullopt; }
    const AstText& Text() const { return value; }
    void SetValue(const AstText& text) { value = text; }
    void SetValue(std::u16string_view text) { value = arena->MakeText(text); }

    std::span<IAstNode* const> Nodes() const { return {nodes, size_t(nodeCount)}; }
    void AddChild(IAstNode& child);
    void AddChildren(std::span<IAstNode* const> children);

protected:
    void VisitChildren(AstChildVisitor& visitor) const override { visitor(Nodes()); }

private:
    bool IsValueQuoted() const override { return true; }
    void Reserve(int32_t count);

    AstArena* arena;
    AstText value;
    IAstNode** nodes = nullptr;
    int32_t nodeCount = 0;
    int32_t nodeCapacity = 0;
};

}  // namespace veltramond::text::parsing
