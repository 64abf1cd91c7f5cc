#pragma once

#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/llparser/ast_node_match.h"

#include <memory>
#include <vector>

namespace veltramond::text {
class ITextBufferReader;
class Token;
}  // namespace veltramond::text

namespace veltramond::text::parsing {

class DefaultAstNode;
class EbnfProduction;

/// What a production has matched so far, in the order of the text: one match for each of its terms, missing ones included.
class AstNodeMatchCollection {
public:
    AstNodeMatchCollection(AstNodeBuilder& builder, size_t first, int32_t startOffset, int32_t endOffset)
        : builder(builder), first(first), startOffset(startOffset), endOffset(endOffset) {}

    size_t size() const { return size_t(end() - begin()); }
    AstNodeMatch* begin() const;
    AstNodeMatch* end() const;
    AstNodeMatch& operator[](size_t index) const { return begin()[index]; }
    /// The matches themselves move: ask again for those that you hold.
    AstNodeMatch& InsertAt(size_t index, std::u16string_view label, IAstNode& node);
    void RemoveAt(size_t index);

    /// The first match with the label, or null.
    AstNodeMatch* Find(std::u16string_view label) const;
    AstNodeMatch* FindLast(std::u16string_view label) const;

    /// The range of the text that the production covers.
    int32_t StartOffset() const { return startOffset; }
    int32_t EndOffset() const { return endOffset; }

    /// Where the nodes of the tree and their lists live.
    AstArena& Arena() const;
    /// A new node of the tree that covers the production.
    template <class T>
    T& Make() const;

private:
    AstNodeBuilder& builder;
    size_t first;
    int32_t startOffset;
    int32_t endOffset;
};

/// Builds the syntax tree while the parser runs. Productions and repeated terms open a scope that collects what they match;
/// when they are done, the scope becomes one match of the scope around it. The first match of the outermost one is the root.
class AstNodeBuilder {
public:
    AstNodeBuilder(const ITextBufferReader& reader, int32_t startOffset);
    ~AstNodeBuilder();

    /// The matches of the innermost scope.
    AstNodeMatchCollection Matches() { return CurrentMatches(0); }
    /// Null until the parser is done, or when nothing was built.
    IAstNode* RootNode();

    /// Where nodes with a class live, and all texts.
    AstArena& Arena() { return *arena; }
    /// Where those without one live. Most only hand their children on to the node around them, and end with the parse.
    AstArena& PlainArena() { return *plainArena; }
    /// Finishes the tree and hands over the memory that it needs.
    std::vector<std::unique_ptr<AstArena>> TakeArenas();

    // For the parser alone. Labels must outlive the parse.
    void AppendTerminal(std::u16string_view label, const Token& token);
    void AppendNull(int32_t offset);
    void PushScope(int32_t startOffset) { scopes.push_back({matches.size(), items.size(), startOffset}); }
    /// Drops what the scope has collected.
    void PopScope();
    void PopQuantifierScope(std::u16string_view label, int32_t endOffset);
    void PopProductionScope(const EbnfProduction& production, const TreeConstructionNodeBase& constructor,
                            int32_t endOffset);
    /// Labels the match that was made last, if the last scope has left one.
    void UpdateLabel(std::u16string_view label);

private:
    friend class AstNodeMatch;
    friend class AstNodeMatchCollection;

    struct Scope {
        size_t firstMatch;
        size_t firstItem;
        int32_t startOffset;
    };

    AstNodeMatchCollection CurrentMatches(int32_t endOffset) {
        return {*this, scopes.back().firstMatch, scopes.back().startOffset, endOffset};
    }
    IAstNode& MakeNode(const AstNodeMatch& match);
    AstNodeMatch& Append(AstNodeMatch::Kind kind, std::u16string_view label, int32_t startOffset, int32_t endOffset);

    std::unique_ptr<AstArena> arena;
    std::unique_ptr<AstArena> plainArena;
    /// Reads the texts of tokens.
    std::unique_ptr<const ITextBufferReader> source;
    /// The matches of all open scopes, outermost first.
    std::vector<AstNodeMatch> matches;
    /// The items of the lists among them.
    std::vector<IAstNode*> items;
    std::vector<Scope> scopes;
    bool hasLastMatch = false;
};

inline AstArena& AstNodeMatchCollection::Arena() const {
    return builder.Arena();
}

template <class T>
T& AstNodeMatchCollection::Make() const {
    constexpr bool IsPlain = std::is_same_v<T, DefaultAstNode>;
    T& node = (IsPlain ? builder.PlainArena() : builder.Arena()).template MakeNode<T>();
    node.SetStartOffset(startOffset);
    node.SetEndOffset(endOffset);
    return node;
}

}  // namespace veltramond::text::parsing
