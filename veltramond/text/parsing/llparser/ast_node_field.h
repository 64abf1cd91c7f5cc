#pragma once

#include "veltramond/base/type.h"
#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/ast_node.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace veltramond::text::parsing {

/// What a field of a node can hold. Numbers stand for Booleans and members of enumerations, too. A name is written as one of
/// the tree, and read as a string.
using AstFieldValue = std::variant<int32_t, std::u16string, AstText, IAstNode*, std::u16string_view>;

/// A field of a node class, which a grammar names by its pointer: `&IfStatement::condition`. What depends on the type of the
/// field is settled here, so that everything else is written once for all classes.
class AstNodeField {
public:
    enum class Kind { Integer, Boolean, Enumeration, Flags, String, Name, Text, Node };

    virtual ~AstNodeField() = default;

    std::u16string_view Name() const { return name; }
    /// What the field holds; for a list, what its items are.
    Kind ValueKind() const { return kind; }
    /// The number of the member that has exactly this name in the field's enumeration.
    std::optional<int32_t> FindMember(std::u16string_view memberName) const;

    virtual AstFieldValue Get(const IAstNode& owner) const = 0;
    /// Writes the value of a field that is no list. A node of a class that the field cannot hold is an InvalidCastException,
    /// unless it only stands for a term that is missing.
    virtual void Set(IAstNode& owner, AstFieldValue value) const = 0;
    /// The same for one more item of a list, which lies in the arena of the tree.
    virtual void Add(AstArena& arena, IAstNode& owner, AstFieldValue value) const = 0;
    /// Calls the function with each node of a list.
    virtual void ForEachItem(IAstNode& owner, const std::function<void(IAstNode&)>& function) const = 0;

protected:
    AstNodeField(std::u16string_view name, Kind kind, const base::Type* enumeration)
        : name(name), kind(kind), enumeration(enumeration) {}
    void CheckIsMissing(const IAstNode& node) const;

private:
    std::u16string_view name;
    Kind kind;
    const base::Type* enumeration;
};

template <class TNode, class TField>
class AstNodeFieldOf final : public AstNodeField {
    template <class T>
    struct ItemOf {
        using Type = T;
    };
    template <class T>
    struct ItemOf<AstList<T>> {
        using Type = T;
    };
    using TValue = typename ItemOf<TField>::Type;

    static constexpr bool IsList = !std::is_same_v<TField, TValue>;
    static constexpr bool IsNode = std::is_pointer_v<TValue>;
    static constexpr bool IsText = std::is_same_v<TValue, AstText>;
    static constexpr bool IsName = std::is_same_v<TValue, std::u16string_view>;
    static constexpr bool IsString =
        std::is_same_v<TValue, std::u16string> || std::is_same_v<TValue, std::optional<std::u16string>>;
    static constexpr bool IsNumber =
        std::is_enum_v<TValue> || std::is_same_v<TValue, bool> || std::is_same_v<TValue, int32_t>;
    static_assert(IsNode || IsText || IsName || IsString || IsNumber,
                  "Grammars fill in nodes, texts, names, enumerations, Booleans and 32-bit integers, and lists of them.");

public:
    explicit AstNodeFieldOf(TField TNode::*field)
        : AstNodeField(TNode::FieldName(field), KindOfValue(), Enumeration()), field(field) {}

    AstFieldValue Get(const IAstNode& owner) const override {
        [[maybe_unused]] const auto& value = static_cast<const TNode&>(owner).*field;
        if constexpr (IsList) {
            return {};
        } else if constexpr (std::is_same_v<TValue, std::optional<std::u16string>>) {
            return value.value_or(u"");
        } else if constexpr (IsName) {
            return std::u16string(value);
        } else if constexpr (!IsNumber) {
            return value;
        } else {
            return static_cast<int32_t>(value);
        }
    }

    void Set(IAstNode& owner, AstFieldValue value) const override {
        if constexpr (!IsList)
            Unbox(std::move(value), [&](TValue item) { static_cast<TNode&>(owner).*field = std::move(item); });
    }

    void Add(AstArena& arena, IAstNode& owner, AstFieldValue value) const override {
        if constexpr (IsList)
            Unbox(std::move(value), [&](TValue item) { (static_cast<TNode&>(owner).*field).Add(arena, item); });
    }

    void ForEachItem(IAstNode& owner, const std::function<void(IAstNode&)>& function) const override {
        if constexpr (IsList && IsNode)
            for (auto* item : static_cast<TNode&>(owner).*field) function(*item);
    }

private:
    static constexpr Kind KindOfValue() {
        if constexpr (IsNode) {
            return Kind::Node;
        } else if constexpr (IsText) {
            return Kind::Text;
        } else if constexpr (IsName) {
            return Kind::Name;
        } else if constexpr (IsString) {
            return Kind::String;
        } else if constexpr (std::is_enum_v<TValue>) {
            return base::EnumerationOf<TValue>::IsFlags ? Kind::Flags : Kind::Enumeration;
        } else {
            return std::is_same_v<TValue, bool> ? Kind::Boolean : Kind::Integer;
        }
    }

    static const base::Type* Enumeration() {
        if constexpr (std::is_enum_v<TValue>) {
            return &base::TypeOf<TValue>();
        } else {
            return nullptr;
        }
    }

    /// Calls the function with the value as the field has it, unless it stands for a term that is missing.
    template <class Function>
    void Unbox(AstFieldValue value, Function store) const {
        if constexpr (IsNode) {
            auto* node = std::get<IAstNode*>(value);
            auto* typed = dynamic_cast<TValue>(node);
            if (typed || !node) {
                store(typed);
            } else {
                CheckIsMissing(*node);
            }
        } else if constexpr (IsNumber) {
            store(static_cast<TValue>(std::get<int32_t>(value)));
        } else {
            using Stored = std::conditional_t<IsText || IsName, TValue, std::u16string>;
            store(std::move(std::get<Stored>(value)));
        }
    }

    TField TNode::*field;
};

}  // namespace veltramond::text::parsing
