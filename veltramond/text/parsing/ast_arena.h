#pragma once

#include "veltramond/base/arena.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::text::parsing {

class AstArena;
class IAstNode;

/// A text in a syntax tree. Mostly it is a piece of the parsed text, which is read only when somebody asks for it. Names,
/// which are read all the time, are better off in a field of type std::u16string_view: the tree keeps each different one
/// once.
class AstText {
public:
    /// No text, which is not the same as an empty one.
    AstText() = default;
    AstText(const AstArena& tree, int32_t startOffset, int32_t length)
        : tree(&tree), startOffset(startOffset), length(length) {}
    /// Characters that live as long as the tree.
    explicit AstText(std::u16string_view characters) : characters(characters.data()), length(int32_t(characters.size())) {}

    explicit operator bool() const { return length >= 0; }
    /// Whether it is a piece of the parsed text.
    bool IsSource() const { return startOffset >= 0; }
    std::u16string ToString() const;

private:
    union {
        const AstArena* tree = nullptr;
        const char16_t* characters;
    };
    /// -1 for characters.
    int32_t startOffset = -1;
    int32_t length = -1;
};

/// The memory of one syntax tree, and the text that it was read from. It belongs to the parse data: whoever keeps a node
/// keeps those.
class AstArena : public base::Arena {
public:
    /// For nodes that were read from no text.
    AstArena();
    explicit AstArena(const ITextBufferReader& reader);
    ~AstArena();

    /// The tree that a node belongs to.
    static const AstArena& Of(const IAstNode& node) { return static_cast<const AstArena&>(Arena::Of(&node)); }

    template <class T>
    T& MakeNode() {
        if constexpr (std::is_default_constructible_v<T>) {
            return Make<T>();
        } else {
            return Make<T>(*this);
        }
    }
    /// Copies a text into the tree.
    AstText MakeText(std::u16string_view text);
    /// The tree's own copy of a name, the same for every node that has it.
    std::u16string_view MakeName(std::u16string_view name);
    /// The value of a node. That of a token stays unread.
    AstText TextOf(const IAstNode& node);

    /// A piece of the parsed text. Any thread may ask.
    std::u16string GetSourceText(int32_t startOffset, int32_t length) const;

private:
    /// Only copied, never moved: several threads read the tree.
    std::unique_ptr<const ITextBufferReader> source;
    std::unordered_set<std::u16string_view> names;
};

}  // namespace veltramond::text::parsing
