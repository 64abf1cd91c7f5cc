/*
 * Connects scopes and states to their owners through plain back pointers and reports changes along
 * them: a scope tells its state, the state its lexer, and the lexer drops its compiled program.
 * The collections set these pointers when an item is added and clear them when it is removed or
 * the collection is destroyed. An item without an owner changes silently. Transitions own the
 * child language or refer to it weakly, depending on the link.
 */
#include "veltramond/text/lexing/lexers/lexical_state.h"

#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::text {
namespace {

/// The name that the lexer's ids give to a token.
std::u16string_view KeyOfId(const LexicalState* state, int32_t tokenId) {
    // The name is empty when there is no state, when the state stands in no lexer, or when the
    // lexer has no id provider. A scope can therefore be asked before it is added to a state.
    const MergableLexerBase* lexer = state ? state->Lexer() : nullptr;
    auto provider = lexer ? lexer->TokenIdProvider() : nullptr;
    return provider ? provider->GetKey(tokenId) : std::u16string_view();
}

}  // namespace

void LexicalScope::SetIsAncestorEndScopeCheckEnabled(bool value) {
    isAncestorEndScopeCheckEnabled = value;
    Invalidate();
}

void LexicalScope::SetTransition(base::Ref<LexicalStateTransition> value) {
    transition = std::move(value);
    Invalidate();
}

std::u16string_view LexicalScope::TokenKey(int32_t tokenId) const {
    return KeyOfId(lexicalState, tokenId);
}

void LexicalScope::Invalidate() {
    if (lexicalState) lexicalState->Invalidate();
}

LexicalScopeCollection::~LexicalScopeCollection() {
    // References held elsewhere can keep a scope alive longer than its state, and its Invalidate
    // would then follow a dangling pointer.
    for (const auto& scope : *this) scope->lexicalState = nullptr;
}

void LexicalScopeCollection::OnItemAdded(int32_t index, const base::Ref<LexicalScope>& scope) {
    scope->lexicalState = &owner;
    owner.Invalidate();
    SimpleObservableCollection::OnItemAdded(index, scope);
}

void LexicalScopeCollection::OnItemRemoved(int32_t index, const base::Ref<LexicalScope>& scope) {
    // A scope that has meanwhile been added to another state already points there, and must go on
    // doing so.
    if (scope->lexicalState == &owner) scope->lexicalState = nullptr;
    owner.Invalidate();
    SimpleObservableCollection::OnItemRemoved(index, scope);
}

void ChildLexicalStateCollection::OnItemAdded(int32_t index, LexicalState* const& state) {
    // The child's own lexer pointer stays untouched, since only LexicalStateCollection sets it.
    owner.Invalidate();
    KeyedObservableCollection::OnItemAdded(index, state);
}

void ChildLexicalStateCollection::OnItemRemoved(int32_t index, LexicalState* const& state) {
    owner.Invalidate();
    KeyedObservableCollection::OnItemRemoved(index, state);
}

void LexicalState::SetDefaultTokenId(int32_t value) {
    defaultTokenId = value;
    Invalidate();
}

void LexicalState::SetDefaultTokenKey(std::u16string value) {
    defaultTokenKey = std::move(value);
    Invalidate();
}

void LexicalState::SetTransition(base::Ref<LexicalStateTransition> value) {
    transition = std::move(value);
    Invalidate();
}

std::u16string_view LexicalState::TokenKey(int32_t tokenId) const {
    return KeyOfId(this, tokenId);
}

void LexicalState::Invalidate() {
    if (lexer) lexer->Invalidate();
}

LexicalStateCollection::~LexicalStateCollection() {
    for (const auto& state : *this) state->lexer = nullptr;
}

std::vector<base::Ref<LexicalStateTransition>> LexicalStateCollection::GetAllLexicalStateTransitions() const {
    std::vector<base::Ref<LexicalStateTransition>> result;
    auto add = [&result](const base::Ref<LexicalStateTransition>& transition) {
        if (transition) result.push_back(transition);
    };
    // Child states are not followed, so one that is missing from this collection adds nothing. A
    // transition used in two places appears twice.
    for (const auto& state : *this) {
        add(state->Transition());
        for (const auto& scope : state->LexicalScopes()) add(scope->Transition());
    }
    return result;
}

void LexicalStateCollection::OnItemAdded(int32_t index, const base::Ref<LexicalState>& state) {
    state->lexer = &parentLexer;
    parentLexer.Invalidate();
    KeyedObservableCollection::OnItemAdded(index, state);
}

void LexicalStateCollection::OnItemRemoved(int32_t index, const base::Ref<LexicalState>& state) {
    if (state->lexer == &parentLexer) state->lexer = nullptr;
    parentLexer.Invalidate();
    KeyedObservableCollection::OnItemRemoved(index, state);
}

LexicalStateTransition::LexicalStateTransition(base::Ref<SyntaxLanguage> childLanguage,
                                               const base::Ref<LexicalState>& childLexicalState,
                                               base::Ref<LexicalScope> childLexicalScope, ChildLanguageLink link)
    : childLanguage(childLanguage), childLexicalState(childLexicalState), childLexicalScope(std::move(childLexicalScope)) {
    // The parameters hide the members of the same name: the checks and the move act on the
    // argument, after the weak reference has been taken from it.
    if (!childLanguage) throw base::ArgumentNullException(u"childLanguage");
    if (!childLexicalState) throw base::ArgumentNullException(u"childLexicalState");
    if (link == ChildLanguageLink::Owning) ownedLanguage = std::move(childLanguage);
}

base::Ref<SyntaxLanguage> LexicalStateTransition::ChildLanguage() const {
    // With an owning link, ownedLanguage keeps the language alive, so the lock succeeds.
    return childLanguage.lock();
}

}  // namespace veltramond::text
