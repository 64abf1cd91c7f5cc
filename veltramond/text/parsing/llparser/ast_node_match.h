#pragma once

#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/ast_node.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::text::parsing {

class AstNodeBuilder;
class TreeConstructionNodeBase;

/// Something that a production has matched: a token, the items of a repeated term, the place of a term that is missing, or
/// the node of an inner production. Most tokens and lists never become nodes: the node is made when somebody asks for it.
class AstNodeMatch {
public:
    /// The label that the grammar gave to the term; empty for none.
    std::u16string_view Label() const { return label; }
    void SetLabel(std::u16string_view value);

    IAstNode& Node();
    void SetNode(IAstNode& value);

    // What the node would answer, without making it.
    std::optional<int32_t> StartOffset() const { return node ? node->StartOffset() : startOffset; }
    std::optional<int32_t> EndOffset() const { return node ? node->EndOffset() : endOffset; }
    std::optional<std::u16string> Value();
    /// The value as a text of the tree, which need not be read yet.
    AstText Text();
    bool HasChildren();
    template <class Function>
    void ForEachChild(Function function) {
        if (node) {
            Node().ForEachChild(function);
        } else {
            for (auto* item : Items())
                if (!function(*item)) return;
        }
    }

    /// The node as this constructor left it when it put off finishing it; null in all other cases.
    IAstNode* UnfinishedNode(const TreeConstructionNodeBase& constructor) const {
        return finisher == &constructor ? node : nullptr;
    }
    /// Lets the constructor have the node as it is: it will finish it later, together with the one that it is building.
    void SkipFinishing() { finisher = nullptr; }

private:
    friend class AstNodeBuilder;
    friend class AstNodeMatchCollection;
    enum class Kind : uint8_t { Token, List, Missing, Node };

    AstNodeMatch(AstNodeBuilder& builder, Kind kind, std::u16string_view label, int32_t startOffset, int32_t endOffset)
        : builder(&builder), label(label), startOffset(startOffset), endOffset(endOffset), kind(kind) {}

    std::span<IAstNode* const> Items() const;
    AstText SourceText() const;

    AstNodeBuilder* builder;
    std::u16string_view label;
    IAstNode* node = nullptr;
    /// Has still to finish the node before anybody sees it.
    const TreeConstructionNodeBase* finisher = nullptr;
    int32_t startOffset;
    int32_t endOffset;
    /// The items of a list, on the builder's stack.
    int32_t firstItem = 0;
    int32_t itemCount = 0;
    Kind kind;
};

}  // namespace veltramond::text::parsing
