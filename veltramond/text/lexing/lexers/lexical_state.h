#pragma once

#include "veltramond/base/value.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/model/observable_collection.h"
#include "veltramond/text/model/ordering.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace veltramond::text {

class ITextBufferReader;
class LexicalStateTransition;
class MergableLexerBase;
class SyntaxLanguage;

/// The region of a text between a start and an end, during which its state is active. The state owns it, or the transition
/// that it ends.
class LexicalScope : public base::Object, public TokenOrigin {
    CLASS(LexicalScope, base::Object)
public:
    /// Whether the ends of the enclosing scopes are looked for inside this one, too.
    bool IsAncestorEndScopeCheckEnabled() const { return isAncestorEndScopeCheckEnabled; }
    void SetIsAncestorEndScopeCheckEnabled(bool value);

    /// The state that is active inside; null for the scope of a child language.
    text::LexicalState* LexicalState() const { return lexicalState; }
    /// The child language that takes over when the scope's start part has ended.
    const base::Ref<LexicalStateTransition>& Transition() const { return transition; }
    void SetTransition(base::Ref<LexicalStateTransition> value);

    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    std::u16string_view TokenKey(int32_t tokenId) const override;
    const text::LexicalState* DeclaringLexicalState() const override { return lexicalState; }
    const text::LexicalScope* DeclaringLexicalScope() const override { return this; }

    /// Tells the lexer that something about the scope has changed.
    void Invalidate();

protected:
    LexicalScope() = default;

private:
    friend class LexicalScopeCollection;

    text::LexicalState* lexicalState = nullptr;
    base::Ref<LexicalStateTransition> transition;
    bool isAncestorEndScopeCheckEnabled = true;
    base::Value tag;
};

/// The scopes of a state, which owns them.
class LexicalScopeCollection : public SimpleObservableCollection<base::Ref<LexicalScope>> {
public:
    explicit LexicalScopeCollection(LexicalState& owner) : owner(owner) {}
    ~LexicalScopeCollection() override;

protected:
    void OnItemAdded(int32_t index, const base::Ref<LexicalScope>& scope) override;
    void OnItemRemoved(int32_t index, const base::Ref<LexicalScope>& scope) override;

private:
    LexicalState& owner;
};

/// States that can be entered from another one. Their lexer owns them.
class ChildLexicalStateCollection : public KeyedObservableCollection<LexicalState*> {
public:
    explicit ChildLexicalStateCollection(LexicalState& owner) : owner(owner) {}

    using KeyedObservableCollection::Add;
    void Add(const base::Ref<LexicalState>& state) { Add(state.get()); }

protected:
    void OnItemAdded(int32_t index, LexicalState* const& state) override;
    void OnItemRemoved(int32_t index, LexicalState* const& state) override;

private:
    LexicalState& owner;
};

/// What a lexer is in the middle of: code, a comment, the text of a string. The lexer owns its states; a state may be the
/// child of several others, which refer to it without owning it.
class LexicalState : public base::Object, public IKeyedObject, public TokenOrigin {
    CLASS(LexicalState, base::Object)
public:
    int32_t Id() const { return id; }
    void SetId(int32_t value) { id = value; }
    const std::u16string& Key() const override { return key; }
    /// The lexer in whose list of states this one stands.
    MergableLexerBase* Lexer() const { return lexer; }

    /// The token for text that nothing matches.
    int32_t DefaultTokenId() const { return defaultTokenId; }
    void SetDefaultTokenId(int32_t value);
    const std::u16string& DefaultTokenKey() const { return defaultTokenKey; }
    void SetDefaultTokenKey(std::u16string value);

    /// States that can be entered from this one, each through one of its scopes.
    ChildLexicalStateCollection& ChildLexicalStates() { return childLexicalStates; }
    const ChildLexicalStateCollection& ChildLexicalStates() const { return childLexicalStates; }
    LexicalScopeCollection& LexicalScopes() { return lexicalScopes; }
    const LexicalScopeCollection& LexicalScopes() const { return lexicalScopes; }
    /// The child language that takes over as soon as the state is entered.
    const base::Ref<LexicalStateTransition>& Transition() const { return transition; }
    void SetTransition(base::Ref<LexicalStateTransition> value);

    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    std::u16string_view TokenKey(int32_t tokenId) const override;
    const LexicalState* DeclaringLexicalState() const override { return this; }

    /// Tells the lexer that something about the state has changed.
    void Invalidate();

protected:
    LexicalState(int32_t id, std::u16string key)
        : id(id), key(std::move(key)), childLexicalStates(*this), lexicalScopes(*this) {}

private:
    friend class LexicalStateCollection;

    int32_t id;
    std::u16string key;
    MergableLexerBase* lexer = nullptr;
    int32_t defaultTokenId = 0;
    std::u16string defaultTokenKey = u"Default";
    ChildLexicalStateCollection childLexicalStates;
    LexicalScopeCollection lexicalScopes;
    base::Ref<LexicalStateTransition> transition;
    base::Value tag;
};

/// The states of a lexer, which owns them.
class LexicalStateCollection : public KeyedObservableCollection<base::Ref<LexicalState>> {
public:
    explicit LexicalStateCollection(MergableLexerBase& parentLexer) : parentLexer(parentLexer) {}
    ~LexicalStateCollection() override;

    /// The transitions of the states and of their scopes.
    std::vector<base::Ref<LexicalStateTransition>> GetAllLexicalStateTransitions() const;

protected:
    void OnItemAdded(int32_t index, const base::Ref<LexicalState>& state) override;
    void OnItemRemoved(int32_t index, const base::Ref<LexicalState>& state) override;

private:
    MergableLexerBase& parentLexer;
};

/// Hands the text over to a child language. It keeps that language alive. Where the child language leads back to the parent,
/// one link of the circle must not: that one is made with ChildLanguageLink::Weak.
class LexicalStateTransition : public base::Object {
    CLASS(LexicalStateTransition, base::Object)
public:
    enum class ChildLanguageLink { Owning, Weak };

    /// The state is one of the child language. The scope, which may be missing, ends it.
    LexicalStateTransition(base::Ref<SyntaxLanguage> childLanguage, const base::Ref<LexicalState>& childLexicalState,
                           base::Ref<LexicalScope> childLexicalScope = nullptr,
                           ChildLanguageLink link = ChildLanguageLink::Owning);

    /// Null when the link is weak and the language is gone.
    base::Ref<SyntaxLanguage> ChildLanguage() const;
    base::Ref<LexicalState> ChildLexicalState() const { return childLexicalState.lock(); }
    const base::Ref<LexicalScope>& ChildLexicalScope() const { return childLexicalScope; }

private:
    base::Ref<SyntaxLanguage> ownedLanguage;
    base::WeakRef<SyntaxLanguage> childLanguage;
    base::WeakRef<LexicalState> childLexicalState;
    base::Ref<LexicalScope> childLexicalScope;
};

/// A state of a lexer written in code.
class ProgrammaticLexicalState final : public LexicalState {
    CLASS(ProgrammaticLexicalState, LexicalState)
public:
    ProgrammaticLexicalState(int32_t id, std::u16string key) : LexicalState(id, std::move(key)) {}
};

/// A scope of a lexer written in code: two functions that read a start or an end, if there is one at the reader's offset.
class ProgrammaticLexicalScope final : public LexicalScope {
    CLASS(ProgrammaticLexicalScope, LexicalScope)
public:
    using ScopeMatch = std::function<MergableLexerResult(ITextBufferReader& reader, const LexicalScope& lexicalScope)>;

    ProgrammaticLexicalScope(ScopeMatch isScopeStart, ScopeMatch isScopeEnd)
        : isScopeStart(std::move(isScopeStart)), isScopeEnd(std::move(isScopeEnd)) {}

    MergableLexerResult IsScopeStart(ITextBufferReader& reader) const { return isScopeStart(reader, *this); }
    MergableLexerResult IsScopeEnd(ITextBufferReader& reader) const { return isScopeEnd(reader, *this); }

private:
    ScopeMatch isScopeStart;
    ScopeMatch isScopeEnd;
};

}  // namespace veltramond::text
