#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace veltramond::text::parsing {

class AstChildVisitor;

/// A node of a syntax tree: a range of the parsed text with a kind, a parent and children. Nodes live in the arena of their
/// tree and point at each other freely; whoever keeps a node keeps the parse data that it came with. Once the parse data are
/// handed over, nodes are only read, from any thread.
class IAstNode {
public:
    IAstNode(const IAstNode&) = delete;
    IAstNode& operator=(const IAstNode&) = delete;

    /// The kind of node, a number from the language's id provider; 0 when the class has none.
    virtual int32_t Id() const { return 0; }
    /// A short text for the node: a token's own text, or the name of the node's class.
    virtual std::optional<std::u16string> Value() const = 0;

    IAstNode* Parent() const { return parent; }
    void SetParent(IAstNode* value) { parent = value; }
    IAstNode& Root();

    /// The place in the parsed text; the end is just past the last character. Either may be unknown.
    std::optional<int32_t> StartOffset() const { return startOffset < 0 ? std::nullopt : std::optional(startOffset); }
    void SetStartOffset(std::optional<int32_t> value) { startOffset = value.value_or(-1); }
    std::optional<int32_t> EndOffset() const {
        return endOffset == Unknown ? std::nullopt : std::optional(int32_t(endOffset));
    }
    void SetEndOffset(std::optional<int32_t> value) { endOffset = value ? uint32_t(*value) : Unknown; }
    int32_t Length() const;
    /// The piece of the parsed text that the node covers. It is read when somebody asks for it, from any thread.
    std::u16string SourceText() const;
    /// A node without an end reaches to the end of the text; one without a start contains nothing.
    bool Contains(int32_t offset) const;

    std::vector<IAstNode*> Children() const;
    bool HasChildren() const;
    /// Calls the function with each child in order, until it answers false.
    template <class Function>
    void ForEachChild(Function function) const;

    /// The first child that contains the offset, or null.
    IAstNode* FindChildNode(int32_t offset) const;
    /// The innermost node below this one that contains the offset, or null.
    IAstNode* FindDescendantNode(int32_t offset) const;

    /// Makes every node below this one point at its parent. The last step of building a tree. Answers whether all of them
    /// lie in the arena of this one.
    bool SetParentOfDescendants();

    /// One line for the node alone.
    std::u16string ToString() const;
    /// One line for each node of the subtree, indented by tabs.
    std::u16string ToTreeString(int indentLevel) const;

protected:
    IAstNode() = default;
    ~IAstNode() = default;

    virtual void VisitChildren(AstChildVisitor&) const {}

private:
    static constexpr uint32_t Unknown = 0x7FFFFFFF;

    /// Whether a leaf shows its value as a piece of text rather than as a name.
    virtual bool IsValueQuoted() const { return false; }

    IAstNode* parent = nullptr;
    int32_t startOffset = -1;
    uint32_t endOffset : 31 = Unknown;
    /// Whether each child ends before the next one starts, so that lists of children can be searched by halves.
    uint32_t areChildrenSorted : 1 = false;
};

/// Receives the children of a node one by one, in document order.
class AstChildVisitor {
public:
    /// Takes the fields of a node: pointers to nodes and lists of them are its children, other fields are passed over.
    template <class... Fields>
    void operator()(const Fields&... fields) {
        (VisitField(fields), ...);
    }

protected:
    /// With an offset, children in lists that end before it are skipped: only for nodes whose children are sorted.
    explicit AstChildVisitor(std::optional<int32_t> offset = std::nullopt) : offset(offset) {}
    ~AstChildVisitor() = default;

    /// Answers false when no further child is wanted.
    virtual bool OnChild(IAstNode& child) = 0;

private:
    void VisitNode(IAstNode* node) {
        if (node && !isDone) isDone = !OnChild(*node);
    }

    template <class Field>
    void VisitField(const Field& field) {
        if constexpr (std::is_pointer_v<Field>) {
            VisitNode(field);
        } else if constexpr (requires { requires std::is_pointer_v<typename Field::value_type>; }) {
            auto node = field.begin();
            if (offset) {
                auto endsBefore = [this](const IAstNode* child) {
                    return child && child->EndOffset().value_or(INT32_MAX) <= *offset;
                };
                node = std::partition_point(field.begin(), field.end(), endsBefore);
            }
            for (; node != field.end() && !isDone; ++node) VisitNode(*node);
        }
    }

    std::optional<int32_t> offset;
    bool isDone = false;
};

template <class Function>
void IAstNode::ForEachChild(Function function) const {
    struct Caller final : AstChildVisitor {
        explicit Caller(Function& function) : function(function) {}
        bool OnChild(IAstNode& child) override { return function(child); }
        Function& function;
    } caller(function);
    VisitChildren(caller);
}

/// The base of the node classes that a language defines. A node holds data only, so its properties are public fields; its
/// class is described by one line, which lists the fields in the order in which their nodes stand in the text:
///
///     struct IfStatement final : Statement {
///         AST_NODE(IfStatement, Statement, NodeId::IfStatement, condition, thenStatement, elseStatements)
///         Expression* condition = nullptr;
///         Statement* thenStatement = nullptr;
///         AstList<Statement*> elseStatements;
///     };
class AstNodeBase : public IAstNode {
public:
    virtual std::u16string_view ClassName() const = 0;
    std::optional<std::u16string> Value() const override { return std::u16string(ClassName()); }

    /// The name of a field, for messages: `IfStatement::FieldName(&IfStatement::condition)`. "??" when the class does not
    /// list it.
    template <class Field>
    static std::u16string_view FieldName(Field) {
        return u"??";
    }

protected:
    /// Finds the name of the field in a list such as "condition, thenStatement".
    template <class Field, class... Fields>
    static std::u16string_view FindFieldName([[maybe_unused]] Field field, std::u16string_view nameInBase,
                                             std::u16string_view names, Fields... fields) {
        int index = 0;
        bool isFound = ((IsSameField(field, fields) || (++index, false)) || ...);
        return isFound ? NameAt(names, index) : nameInBase;
    }

private:
    template <class Left, class Right>
    static bool IsSameField(Left left, Right right) {
        if constexpr (requires { left == right; }) {
            return left == right;
        } else {
            return false;
        }
    }
    static std::u16string_view NameAt(std::u16string_view names, int index);
};

}  // namespace veltramond::text::parsing

// AST_FIELDS(IfStatement, condition, thenStatement) is `, &IfStatement::condition, &IfStatement::thenStatement`. A macro
// cannot call itself: each step leaves the call for the next one to another scan, and there are enough for 60 fields.
#define AST_FIELDS(Class, ...) __VA_OPT__(AST_SCAN(AST_NEXT_FIELD(Class, __VA_ARGS__)))
#define AST_NEXT_FIELD(Class, Field, ...) \
    , &Class::Field __VA_OPT__(AST_NEXT_FIELD_LATER AST_PARENTHESES(Class, __VA_ARGS__))
#define AST_NEXT_FIELD_LATER() AST_NEXT_FIELD
#define AST_PARENTHESES ()
#define AST_SCAN(...) AST_SCAN_16(AST_SCAN_16(AST_SCAN_16(AST_SCAN_16(__VA_ARGS__))))
#define AST_SCAN_16(...) AST_SCAN_4(AST_SCAN_4(AST_SCAN_4(AST_SCAN_4(__VA_ARGS__))))
#define AST_SCAN_4(...) AST_SCAN_1(AST_SCAN_1(AST_SCAN_1(AST_SCAN_1(__VA_ARGS__))))
#define AST_SCAN_1(...) __VA_ARGS__

/// First line of a node class: its name, its base, its id, and its fields in document order.
#define AST_NODE(Class, Base, NodeId, ...)                                                                    \
public:                                                                                                       \
    static constexpr std::u16string_view NodeName = u"" #Class;                                               \
    std::u16string_view ClassName() const override {                                                          \
        return NodeName;                                                                                      \
    }                                                                                                         \
    int32_t Id() const override {                                                                             \
        return static_cast<int32_t>(NodeId);                                                                  \
    }                                                                                                         \
    template <class Field>                                                                                    \
    static std::u16string_view FieldName(Field field) {                                                       \
        return FindFieldName(field, Base::FieldName(field), u"" #__VA_ARGS__ AST_FIELDS(Class, __VA_ARGS__)); \
    }                                                                                                         \
                                                                                                              \
protected:                                                                                                    \
    void VisitChildren(::veltramond::text::parsing::AstChildVisitor& childVisitor) const override {           \
        Base::VisitChildren(childVisitor);                                                                    \
        childVisitor(__VA_ARGS__);                                                                            \
    }                                                                                                         \
                                                                                                              \
public:
