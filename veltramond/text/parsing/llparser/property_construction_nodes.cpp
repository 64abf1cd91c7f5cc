#include "veltramond/text/parsing/llparser/property_construction_nodes.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/parsing/default_ast_node.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::text::parsing {

namespace {

using Kind = AstNodeField::Kind;

std::u16string_view NameOf(SetPropertyConstructionNode::Operation operation) {
    switch (operation) {
        case SetPropertyConstructionNode::Operation::Set:
            return u"set";
        case SetPropertyConstructionNode::Operation::Append:
            return u"append";
        default:
            return u"add";
    }
}

std::optional<int32_t> ParseWholeNumber(std::u16string_view text) {
    return base::ParseInteger<int32_t>(text, base::NumberStyles::Integer, base::Culture::Invariant());
}

std::optional<int32_t> ParseBoolean(std::u16string_view text) {
    text = base::Trim(text);
    if (base::EqualsIgnoreCase(text, u"true")) return 1;
    if (base::EqualsIgnoreCase(text, u"false")) return 0;
    return std::nullopt;
}

bool IsString(Kind kind) {
    return kind == Kind::String || kind == Kind::Name;
}

std::optional<AstFieldValue> Read(const AstNodeField& field, std::optional<std::u16string> text) {
    if (!text) return std::nullopt;
    if (IsString(field.ValueKind())) return std::move(*text);
    auto number = field.ValueKind() == Kind::Integer   ? ParseWholeNumber(*text)
                  : field.ValueKind() == Kind::Boolean ? ParseBoolean(*text)
                                                       : field.FindMember(*text);
    return number ? std::optional<AstFieldValue>(*number) : std::nullopt;
}

AstFieldValue Combine(Kind kind, const AstFieldValue& left, const AstFieldValue& right, AstArena& arena) {
    if (IsString(kind)) return std::get<std::u16string>(left) + std::get<std::u16string>(right);
    if (kind == Kind::Text) return arena.MakeText(std::get<AstText>(left).ToString() + std::get<AstText>(right).ToString());
    auto number = std::get<int32_t>(left);
    auto other = std::get<int32_t>(right);
    return kind == Kind::Integer ? int32_t(uint32_t(number) + uint32_t(other)) : number | other;
}

/// Calls the function with each value that the part has for the field, until it answers false.
template <class Function>
void ForEachValue(const AstNodeField& field, const ConstructedPart& part, AstArena& arena, Function function) {
    if (field.ValueKind() == Kind::Node) {
        part.ForEachNode([&](IAstNode& node) { return function(&node); });
    } else if (field.ValueKind() == Kind::Text) {
        part.ForEachText(arena, [&](const AstText& text) { return !text || function(text); });
    } else {
        part.ForEachValue([&](std::optional<std::u16string> text) {
            auto value = Read(field, std::move(text));
            return !value || function(std::move(*value));
        });
    }
}

/// The value as the tree keeps it.
AstFieldValue Keep(const AstNodeField& field, AstFieldValue value, AstArena& arena) {
    if (field.ValueKind() == Kind::Name) return arena.MakeName(std::get<std::u16string>(value));
    return value;
}

void Cover(IAstNode& target, const ConstructedPart& part) {
    auto start = part.StartOffset();
    if (start && target.StartOffset().value_or(INT32_MAX) > *start) target.SetStartOffset(start);
    auto end = part.EndOffset();
    if (end && target.EndOffset().value_or(-1) < *end) target.SetEndOffset(end);
}

}  // namespace

std::optional<int32_t> AstNodeField::FindMember(std::u16string_view memberName) const {
    for (const auto& member : enumeration->Members())
        if (member.name == memberName) return int32_t(member.value);
    return std::nullopt;
}

void AstNodeField::CheckIsMissing(const IAstNode& node) const {
    const auto* plain = dynamic_cast<const DefaultAstNode*>(&node);
    if (plain && !plain->Text() && !plain->HasChildren()) return;
    throw base::InvalidCastException(SR::GetString(SRName::ExPropertyConstructionNodeInvalidNode, {name, node.ToString()}));
}

SetPropertyConstructionNode::SetPropertyConstructionNode(Operation operation, std::unique_ptr<const AstNodeField> field,
                                                         TreeConstructionNodes childNodes, bool canAdjustOffsets)
    : PropertyConstructionNodeBase(NameOf(operation), std::u16string(field->Name())),
      operation(operation),
      field(std::move(field)),
      childNodes(std::move(childNodes)),
      canAdjustOffsets(canAdjustOffsets) {}

void SetPropertyConstructionNode::UpdatePropertyValue(IAstNode& target, const AstNodeMatchCollection& matches) const {
    auto kind = field->ValueKind();
    bool takesFirst = operation == Operation::Set && (kind == Kind::Node || kind == Kind::Enumeration);
    std::optional<AstFieldValue> total;
    auto take = [&](AstFieldValue value) {
        if (operation == Operation::Add) {
            field->Add(matches.Arena(), target, Keep(*field, std::move(value), matches.Arena()));
        } else if (total) {
            total = Combine(kind, *total, value, matches.Arena());
        } else {
            total = std::move(value);
        }
        return !takesFirst;
    };
    for (const auto* childNode : childNodes) {
        auto part = childNode->CreatePart(matches);
        if (!part) continue;
        if (canAdjustOffsets) Cover(target, part);
        ForEachValue(*field, part, matches.Arena(), take);
        if (total && takesFirst) break;
    }
    if (!total) return;
    if (operation == Operation::Append) total = Combine(kind, field->Get(target), *total, matches.Arena());
    field->Set(target, Keep(*field, std::move(*total), matches.Arena()));
}

std::u16string SetPropertyConstructionNode::SourcesToEbnfString() const {
    return ParentTreeConstructionNodeBase::ChildrenToEbnfString(childNodes);
}

SetPropertyExplicitlyConstructionNode::SetPropertyExplicitlyConstructionNode(std::unique_ptr<const AstNodeField> field,
                                                                             AstFieldValue value)
    : PropertyConstructionNodeBase(u"set", std::u16string(field->Name())),
      field(std::move(field)),
      value(std::move(value)) {}

void SetPropertyExplicitlyConstructionNode::UpdatePropertyValue(IAstNode& target,
                                                                const AstNodeMatchCollection& matches) const {
    field->Set(target, Keep(*field, value, matches.Arena()));
}

SetCollectionItemPropertiesConstructionNode::SetCollectionItemPropertiesConstructionNode(
    std::unique_ptr<const AstNodeField> collection, PropertyConstructionNodeBase& itemProperty)
    : PropertyConstructionNodeBase(u"set", std::u16string(collection->Name()) + u"." + itemProperty.MemberName()),
      collection(std::move(collection)),
      itemProperty(itemProperty) {}

void SetCollectionItemPropertiesConstructionNode::UpdatePropertyValue(IAstNode& target,
                                                                      const AstNodeMatchCollection& matches) const {
    collection->ForEachItem(target, [&](IAstNode& item) { itemProperty.UpdatePropertyValue(item, matches); });
}

}  // namespace veltramond::text::parsing
