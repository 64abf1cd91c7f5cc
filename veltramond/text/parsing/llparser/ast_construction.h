#pragma once

#include "veltramond/base/arena.h"
#include "veltramond/text/parsing/llparser/typed_tree_construction_nodes.h"

#include <concepts>
#include <memory>
#include <type_traits>

namespace veltramond::text::parsing {

template <class T>
concept TreeConstructor = std::convertible_to<T, TreeConstructionNodeBase&>;

template <TreeConstructor... Nodes>
TreeConstructionNodes ToPointers(Nodes&&... nodes) {
    return {&static_cast<TreeConstructionNodeBase&>(nodes)...};
}

/// Says how to fill the fields of a node, in the notation of grammars:
///
///     Ast<IfStatement>().SetProperty(&IfStatement::condition, AstFrom(u"condition"))
///                       .AddToCollectionProperty(&IfStatement::statements, AstChildrenFrom(u"statements"))
template <class TNode>
class AstConstruction {
public:
    AstConstruction(base::Arena& arena, TypedTreeConstructionNodeBase& node) : arena(arena), node(node) {}

    operator TreeConstructionNodeBase&() const { return node; }

    /// Takes the value from what other nodes build: texts are joined, numbers added, flags combined; of nodes and plain
    /// enumerations, the first counts. The field stays as it was when there is none.
    template <class TOwner, class TValue, TreeConstructor... Nodes>
    AstConstruction SetProperty(TValue TOwner::*field, Nodes&&... nodes) const {
        return Add<SetPropertyConstructionNode>(SetPropertyConstructionNode::Operation::Set, FieldOf<TNode>(field),
                                                ToPointers(nodes...));
    }
    /// Always sets the same value.
    template <class TOwner, class TValue>
    AstConstruction SetProperty(TValue TOwner::*field, std::type_identity_t<TValue> value) const {
        return Add<SetPropertyExplicitlyConstructionNode>(FieldOf<TNode>(field), Box(std::move(value)));
    }
    /// Adds to the value that the field has.
    template <class TOwner, class TValue, TreeConstructor... Nodes>
    AstConstruction AppendToProperty(TValue TOwner::*field, Nodes&&... nodes) const {
        static_assert(!std::is_pointer_v<TValue>, "There is no sum of nodes.");
        if constexpr (std::is_enum_v<TValue>)
            static_assert(base::EnumerationOf<TValue>::IsFlags, "Only flags can be combined.");
        return Add<SetPropertyConstructionNode>(SetPropertyConstructionNode::Operation::Append, FieldOf<TNode>(field),
                                                ToPointers(nodes...));
    }
    /// Adds each of the nodes, or of their texts, to a list.
    template <class TOwner, class TItem, TreeConstructor... Nodes>
    AstConstruction AddToCollectionProperty(AstList<TItem> TOwner::*field, Nodes&&... nodes) const {
        return Add<SetPropertyConstructionNode>(SetPropertyConstructionNode::Operation::Add, FieldOf<TNode>(field),
                                                ToPointers(nodes...));
    }

    /// Sets a field of every node that a list holds so far.
    template <class TOwner, class TItem, class TItemOwner, class TValue, TreeConstructor... Nodes>
    AstConstruction SetCollectionItemProperties(AstList<TItem*> TOwner::*collection, TValue TItemOwner::*field,
                                                Nodes&&... nodes) const {
        auto& itemProperty = arena.Make<SetPropertyConstructionNode>(SetPropertyConstructionNode::Operation::Set,
                                                                     FieldOf<TItem>(field), ToPointers(nodes...), false);
        return Add<SetCollectionItemPropertiesConstructionNode>(FieldOf<TNode>(collection), itemProperty);
    }
    template <class TOwner, class TItem, class TItemOwner, class TValue>
    AstConstruction SetCollectionItemProperties(AstList<TItem*> TOwner::*collection, TValue TItemOwner::*field,
                                                std::type_identity_t<TValue> value) const {
        auto& itemProperty = arena.Make<SetPropertyExplicitlyConstructionNode>(FieldOf<TItem>(field), Box(std::move(value)));
        return Add<SetCollectionItemPropertiesConstructionNode>(FieldOf<TNode>(collection), itemProperty);
    }

private:
    template <class T, class... Arguments>
    AstConstruction Add(Arguments&&... arguments) const {
        node.AddProperty(arena.Make<T>(std::forward<Arguments>(arguments)...));
        return *this;
    }

    /// The field as one of the class itself, also when a base has it.
    template <class TClass, class TOwner, class TField>
    static std::unique_ptr<const AstNodeField> FieldOf(TField TOwner::*field) {
        return std::make_unique<AstNodeFieldOf<TClass, TField>>(field);
    }

    template <class TValue>
    static AstFieldValue Box(TValue value) {
        if constexpr (std::is_enum_v<TValue> || std::is_same_v<TValue, bool>) {
            return static_cast<int32_t>(value);
        } else if constexpr (std::is_same_v<TValue, std::optional<std::u16string>>) {
            return std::move(value).value_or(u"");
        } else if constexpr (std::is_same_v<TValue, std::u16string_view>) {
            return std::u16string(value);
        } else {
            return value;
        }
    }

    base::Arena& arena;
    TypedTreeConstructionNodeBase& node;
};

}  // namespace veltramond::text::parsing
