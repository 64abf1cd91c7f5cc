#pragma once

#include "veltramond/text/parsing/llparser/ast_node_field.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

#include <memory>
#include <string>
#include <string_view>

namespace veltramond::text::parsing {

/// Fills one field of a node that a typed construction node builds.
class PropertyConstructionNodeBase : public GrammarNode {
public:
    virtual void UpdatePropertyValue(IAstNode& target, const AstNodeMatchCollection& matches) const = 0;

    const std::u16string& MemberName() const { return memberName; }
    /// Such as ".set(left, right => operands)".
    std::u16string ToEbnfString() const {
        return u"." + operation + u"(" + SourcesToEbnfString() + u" => " + memberName + u")";
    }
    std::u16string ToString() const override { return ToEbnfString(); }
    /// Where the values come from, in EBNF.
    virtual std::u16string SourcesToEbnfString() const = 0;

protected:
    PropertyConstructionNodeBase(std::u16string_view operation, std::u16string memberName)
        : operation(operation), memberName(std::move(memberName)) {}
    ~PropertyConstructionNodeBase() = default;

private:
    std::u16string operation;
    std::u16string memberName;
};

/// Fills a field from what other construction nodes build. Texts that do not fit the field are passed over; when nothing is
/// left, the field stays as it was. The target grows to cover all that was built.
class SetPropertyConstructionNode final : public PropertyConstructionNodeBase {
public:
    enum class Operation {
        /// Joins texts, adds numbers, combines flags and Booleans; of nodes and plain enumerations, takes the first.
        Set,
        /// The same, starting from what the field holds.
        Append,
        /// Adds each value to a list.
        Add,
    };

    SetPropertyConstructionNode(Operation operation, std::unique_ptr<const AstNodeField> field,
                                TreeConstructionNodes childNodes, bool canAdjustOffsets = true);

    void UpdatePropertyValue(IAstNode& target, const AstNodeMatchCollection& matches) const override;
    std::vector<GrammarNode*> Children() const override { return {childNodes.begin(), childNodes.end()}; }
    std::u16string SourcesToEbnfString() const override;

private:
    Operation operation;
    std::unique_ptr<const AstNodeField> field;
    TreeConstructionNodes childNodes;
    bool canAdjustOffsets;
};

/// Gives a field the same value always.
class SetPropertyExplicitlyConstructionNode final : public PropertyConstructionNodeBase {
public:
    SetPropertyExplicitlyConstructionNode(std::unique_ptr<const AstNodeField> field, AstFieldValue value);

    void UpdatePropertyValue(IAstNode& target, const AstNodeMatchCollection& matches) const override;
    std::u16string SourcesToEbnfString() const override { return u"explicitvalue"; }

private:
    std::unique_ptr<const AstNodeField> field;
    AstFieldValue value;
};

/// Fills a field of every node that a list holds by now.
class SetCollectionItemPropertiesConstructionNode final : public PropertyConstructionNodeBase {
public:
    SetCollectionItemPropertiesConstructionNode(std::unique_ptr<const AstNodeField> collection,
                                                PropertyConstructionNodeBase& itemProperty);

    void UpdatePropertyValue(IAstNode& target, const AstNodeMatchCollection& matches) const override;
    std::vector<GrammarNode*> Children() const override { return itemProperty.Children(); }
    std::u16string SourcesToEbnfString() const override { return itemProperty.SourcesToEbnfString(); }

private:
    std::unique_ptr<const AstNodeField> collection;
    PropertyConstructionNodeBase& itemProperty;
};

}  // namespace veltramond::text::parsing
