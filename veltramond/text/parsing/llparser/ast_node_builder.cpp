/*
 * Keeps the matches of all open scopes on one stack and the items of repeated terms on a second
 * one; a scope is just a pair of marks into them. Closing a scope reads its matches, cuts both
 * stacks back and usually leaves a single match for the scope around it. Nodes for tokens and
 * lists are made only when somebody asks for them. At the end, TakeArenas links the parents and
 * hands over the arenas that the tree lies in.
 */
#include "veltramond/text/parsing/llparser/ast_node_builder.h"

#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/default_ast_node.h"
#include "veltramond/text/parsing/llparser/ebnf_term.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

#include <algorithm>
#include <utility>

namespace veltramond::text::parsing {

// Makes the node on first use and runs a postponed finisher. The finisher is cleared before the
// call, so a node is finished once however often it is asked for.
IAstNode& AstNodeMatch::Node() {
    if (!node) node = &builder->MakeNode(*this);
    if (finisher) node = &std::exchange(finisher, nullptr)->FinishNode(*node);
    return *node;
}

void AstNodeMatch::SetLabel(std::u16string_view value) {
    label = builder->plainArena->MakeName(value);
}

void AstNodeMatch::SetNode(IAstNode& value) {
    node = &value;
    finisher = nullptr;
}

std::optional<std::u16string> AstNodeMatch::Value() {
    if (node) return Node().Value();
    if (kind != Kind::Token) return std::nullopt;
    return builder->source->GetSubstring(startOffset, endOffset - startOffset);
}

AstText AstNodeMatch::Text() {
    // A token that has no node yet is read straight from the source range, without making a node
    // for it.
    return !node && kind == Kind::Token ? SourceText() : builder->arena->TextOf(Node());
}

AstText AstNodeMatch::SourceText() const {
    return {*builder->arena, startOffset, endOffset - startOffset};
}

bool AstNodeMatch::HasChildren() {
    return node ? Node().HasChildren() : itemCount > 0;
}

std::span<IAstNode* const> AstNodeMatch::Items() const {
    return std::span(builder->items).subspan(size_t(firstItem), size_t(itemCount));
}

AstNodeMatch* AstNodeMatchCollection::begin() const {
    return builder.matches.data() + first;
}

// Reaches to the top of the shared stack, so a collection is right only while its scope is the
// innermost one.
AstNodeMatch* AstNodeMatchCollection::end() const {
    return builder.matches.data() + builder.matches.size();
}

AstNodeMatch& AstNodeMatchCollection::InsertAt(size_t index, std::u16string_view label, IAstNode& node) {
    // A match inserted at the end is not the one that the parser made last, so UpdateLabel must
    // not relabel it.
    if (index == size()) builder.hasLastMatch = false;
    // A node without a start takes that of the production; one without an end is treated as empty.
    int32_t start = node.StartOffset().value_or(startOffset), end = node.EndOffset().value_or(start);
    auto place = builder.matches.begin() + ptrdiff_t(first + index);
    auto& match = *builder.matches.insert(place, AstNodeMatch(builder, AstNodeMatch::Kind::Node, {}, start, end));
    match.SetLabel(label);
    match.SetNode(node);
    return match;
}

void AstNodeMatchCollection::RemoveAt(size_t index) {
    if (index + 1 == size()) builder.hasLastMatch = false;
    builder.matches.erase(builder.matches.begin() + ptrdiff_t(first + index));
}

AstNodeMatch* AstNodeMatchCollection::Find(std::u16string_view label) const {
    // The parser does little else as often, and == would compare these texts character by character.
    for (auto& match : *this)
        if (std::ranges::equal(match.Label(), label)) return &match;
    return nullptr;
}

AstNodeMatch* AstNodeMatchCollection::FindLast(std::u16string_view label) const {
    for (auto* match = end(); match != begin();)
        if ((--match)->Label() == label) return match;
    return nullptr;
}

AstNodeBuilder::AstNodeBuilder(const ITextBufferReader& reader, int32_t startOffset)
    : arena(std::make_unique<AstArena>(reader)), plainArena(std::make_unique<AstArena>(reader)), source(reader.Clone()) {
    PushScope(startOffset);
}

AstNodeBuilder::~AstNodeBuilder() = default;

IAstNode* AstNodeBuilder::RootNode() {
    return scopes.size() == 1 && !matches.empty() ? &matches.front().Node() : nullptr;
}

// RootNode comes first because it may still make or finish nodes, which needs both arenas in
// place.
std::vector<std::unique_ptr<AstArena>> AstNodeBuilder::TakeArenas() {
    auto* root = RootNode();
    bool isInOneArena = !root || root->SetParentOfDescendants();
    // Plain nodes are kept if the tree spans several arenas or its root is plain itself. Otherwise
    // no node of the tree lies in the plain arena, and it stays behind with the builder.
    bool hasPlainNodes = !isInOneArena || (root && &AstArena::Of(*root) == plainArena.get());
    std::vector<std::unique_ptr<AstArena>> arenas;
    arenas.push_back(std::move(arena));
    if (hasPlainNodes) arenas.push_back(std::move(plainArena));
    return arenas;
}

IAstNode& AstNodeBuilder::MakeNode(const AstNodeMatch& match) {
    auto& node = plainArena->Make<DefaultAstNode>(*plainArena);
    node.SetStartOffset(match.startOffset);
    node.SetEndOffset(match.endOffset);
    if (match.kind == AstNodeMatch::Kind::Token) node.SetValue(match.SourceText());
    // The pointers are copied into the node, so the item stack may be cut back afterwards.
    node.AddChildren(match.Items());
    return node;
}

AstNodeMatch& AstNodeBuilder::Append(AstNodeMatch::Kind kind, std::u16string_view label, int32_t startOffset,
                                     int32_t endOffset) {
    hasLastMatch = true;
    matches.push_back(AstNodeMatch(*this, kind, label, startOffset, endOffset));
    return matches.back();
}

void AstNodeBuilder::AppendTerminal(std::u16string_view label, const Token& token) {
    Append(AstNodeMatch::Kind::Token, label, token.StartOffset(), token.EndOffset());
}

void AstNodeBuilder::AppendNull(int32_t offset) {
    Append(AstNodeMatch::Kind::Missing, {}, offset, offset);
}

void AstNodeBuilder::PopScope() {
    matches.erase(matches.begin() + ptrdiff_t(scopes.back().firstMatch), matches.end());
    items.resize(scopes.back().firstItem);
    scopes.pop_back();
    // What is now on top belongs to an earlier term, and a label meant for the dropped scope must
    // not reach it.
    hasLastMatch = false;
}

void AstNodeBuilder::PopQuantifierScope(std::u16string_view label, int32_t endOffset) {
    auto scope = scopes.back();
    // Lists inside the repeated term have their items on the stack, too: they become nodes before that is cleared.
    auto found = CurrentMatches(endOffset);
    for (auto& match : found) match.Node();
    items.resize(scope.firstItem);
    // The items take the place of those just cleared: with firstItem 5 and three matches they fill
    // places 5 to 7. They stay there for the new list match until a scope around it is closed.
    for (auto& match : found) items.push_back(&match.Node());
    auto itemCount = found.size();
    matches.erase(matches.begin() + ptrdiff_t(scope.firstMatch), matches.end());
    scopes.pop_back();

    auto& list = Append(AstNodeMatch::Kind::List, label, scope.startOffset, endOffset);
    list.firstItem = int32_t(scope.firstItem);
    list.itemCount = int32_t(itemCount);
}

void AstNodeBuilder::PopProductionScope(const EbnfProduction& production, const TreeConstructionNodeBase& constructor,
                                        int32_t endOffset) {
    auto found = CurrentMatches(endOffset);
    auto* passed = constructor.PassedMatch(found);
    // A token that is merely passed on stays a token with its own range, and gets only the
    // production's label. Its offsets are copied first because PopScope destroys the match.
    if (passed && passed->kind == AstNodeMatch::Kind::Token && !passed->node) {
        auto [start, end] = std::pair(passed->startOffset, passed->endOffset);
        PopScope();
        Append(AstNodeMatch::Kind::Token, production.Label(), start, end);
        return;
    }
    // The constructor reads the matches of the scope, so the node has to exist before they are
    // dropped.
    auto* node = passed ? &passed->Node() : constructor.BeginNode(found);
    int32_t startOffset = scopes.back().startOffset;
    PopScope();
    // A production that builds nothing leaves no match, and PopScope has already seen to it that
    // UpdateLabel does nothing.
    if (!node) return;
    auto& match = Append(AstNodeMatch::Kind::Node, production.Label(), startOffset, endOffset);
    match.node = node;
    // The match keeps a pointer to the constructor, which must therefore live until Node is called
    // or the match is gone.
    if (constructor.FinishesNodesLater()) match.finisher = &constructor;
}

void AstNodeBuilder::UpdateLabel(std::u16string_view label) {
    if (hasLastMatch) matches.back().label = label;
}

}  // namespace veltramond::text::parsing
