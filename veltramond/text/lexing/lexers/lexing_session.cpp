/*
 * Holds what the runs over a text share: the compiled programs of the lexers met so far and the
 * nodes for open scopes. A node works out once, when it is made, which scopes may end inside it,
 * so that a run only has to walk two lists. Enter returns the same node for the same parent,
 * scope, state and remembered text, which lets chains be compared by address. A lock guards the
 * lists that grow.
 */
#include "veltramond/text/lexing/lexers/lexing_session.h"

#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/syntax_language.h"

#include <algorithm>

namespace veltramond::text {
namespace {

bool HoldsEqual(const LexicalScopeStateNode::Nodes& nodes, const LexicalScopeStateNode& node) {
    // Parent and state are left out: the same scope with the same remembered text ends at the same
    // places, wherever it was opened.
    return std::ranges::any_of(nodes, [&node](const auto* other) {
        return other->Scope() == node.Scope() && other->Remembered() == node.Remembered();
    });
}

}  // namespace

LexicalScopeStateNode::LexicalScopeStateNode(const LexicalScopeStateNode* parent, const ScopeProgram* scope,
                                             const StateProgram& state, std::u16string text)
    : parent(parent), scope(scope), state(state), remembered(std::move(text)) {
    if (scope) endPatterns = &scope->endPatterns;
    if (scope && endPatterns->NeedsRemembered()) {
        // Reads the member, as the parameter has already been moved from. The completed list
        // belongs to this node because the remembered text differs from one opening to the next.
        ownEndPatterns = std::make_unique<const LexicalPatternList>(endPatterns->Complete(remembered));
        endPatterns = ownEndPatterns.get();
    }
    auto isOwn = [&state](const ScopeProgram* other) { return other && other->state && other->state->lexer == state.lexer; };
    bool isSameLexer = parent && parent->state.lexer == state.lexer;
    if (scope) (isOwn(scope) ? ownEnds : outerEnds).push_back(this);
    if (scope && !scope->isAncestorEndScopeCheckEnabled) return;

    auto add = [](Nodes& nodes, const LexicalScopeStateNode* node) {
        if (!HoldsEqual(nodes, *node)) nodes.push_back(node);
    };
    if (isSameLexer) {
        for (const auto* node : parent->outerEnds) add(outerEnds, node);
        // A child language's scope can lead back into the same lexer. The parent's own ends are
        // then left out, while its outer ends still apply.
        if (isOwn(scope))
            for (const auto* node : parent->ownEnds) add(ownEnds, node);
        return;
    }
    // Behind a change of lexers, the scopes of the other one count as outer ends.
    for (const auto* node = parent; node; node = node->parent) {
        // Scopes of the lexer now entered are passed over: where A holds B and B holds A again,
        // the inner A cannot be ended by the outer A's own scopes.
        if (node->scope && !isOwn(node->scope)) add(outerEnds, node);
        // Checked after adding, so the scope that shuts out its ancestors can still end itself.
        if (node->scope && !node->scope->isAncestorEndScopeCheckEnabled) break;
    }
}

LexingSession::LexingSession(base::Ref<IMergableLexer> rootLexer) {
    auto program = rootLexer->Program();
    if (!program->DefaultState())
        throw base::ArgumentException(u"rootLexer", SR::GetString(SRName::ExNoDefaultLexicalState));
    lexers.push_back({nullptr, std::move(rootLexer), std::move(program)});
}

bool LexingSession::IsCurrent() const {
    std::lock_guard guard(lock);
    return std::all_of(lexers.begin(), lexers.end(),
                       [](const LexerInUse& use) { return use.lexer->Program() == use.program; });
}

const StateProgram* LexingSession::ChildState(const TransitionProgram& transition) {
    auto language = transition.transition->ChildLanguage();
    auto lexer = language ? language->GetService<IMergableLexer>() : nullptr;
    if (!lexer) return nullptr;
    auto state = transition.transition->ChildLexicalState();

    std::lock_guard guard(lock);
    auto use = std::find_if(lexers.begin(), lexers.end(), [&lexer](const LexerInUse& each) { return each.lexer == lexer; });
    if (use == lexers.end()) {
        // The program is fixed at the first meeting, so later changes to the lexer show only in
        // IsCurrent. Searching and inserting under one lock keeps a lexer from being listed twice.
        auto program = lexer->Program();
        use = lexers.insert(lexers.end(), {std::move(language), std::move(lexer), std::move(program)});
    }
    return use->program->Find(state.get());
}

const LexicalScopeStateNode* LexingSession::Enter(const LexicalScopeStateNode* parent, const ScopeProgram* scope,
                                                  const StateProgram& state, std::u16string remembered) {
    std::lock_guard guard(lock);
    auto [place, isNew] = nodesByKey.try_emplace({parent, scope, &state, std::move(remembered)});
    // The text is taken from the key, into which the argument was moved. Growing the deque at its
    // end leaves earlier nodes at their addresses, on which chains and keys depend.
    if (isNew) place->second = &nodes.emplace_back(parent, scope, state, place->first.remembered);
    return place->second;
}

size_t LexingSession::NodeKeyHash::operator()(const NodeKey& key) const {
    auto hash = std::hash<const void*>();
    size_t ofText = key.remembered.empty() ? 0 : std::hash<std::u16string>()(key.remembered);
    return ((hash(key.parent) * 31 + hash(key.scope)) * 31 + hash(key.state)) * 31 + ofText;
}

}  // namespace veltramond::text
