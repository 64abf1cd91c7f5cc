#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/base/event.h"
#include "veltramond/text/lexing/lexers/lexical_state.h"

#include <mutex>
#include <string>
#include <vector>

namespace veltramond::text {

class LexerProgram;

/// Turns the text of a language into tokens. A language registers its lexer as IMergableLexer. What a lexer knows is one
/// token in one lexical state; everything about scopes and child languages is left to the MergableLexerCoordinator, which
/// merges the tokens of several lexers into one stream. One lexer serves all documents of its language on several threads at
/// once: it keeps nothing between two calls.
class IMergableLexer {
    INTERFACE(IMergableLexer)
public:
    virtual ~IMergableLexer() = default;

    /// The state in which a text begins. The lexer owns it.
    virtual LexicalState* DefaultLexicalState() const = 0;
    /// Reads a token that begins at the reader's offset, and answers NoMatch when there is none. A character that nothing
    /// matches becomes a token by itself. Not called for states that are described by patterns.
    virtual MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& lexicalState) const = 0;
    virtual std::vector<base::Ref<LexicalStateTransition>> GetAllLexicalStateTransitions() const = 0;
    /// Either may be null.
    virtual base::Ref<ITokenIdProvider> TokenIdProvider() const = 0;
    virtual base::Ref<ILexicalStateIdProvider> LexicalStateIdProvider() const = 0;

    /// The lexer as it is now, in the constant form that running lexers read.
    virtual base::Ref<const LexerProgram> Program() const = 0;
};

/// The base of all lexers. One that is written in code derives from this, makes its states in its constructor, adds them to
/// LexicalStates() and writes GetNextToken:
///
///     CalcLexer() {
///         SetKey(u"Calc");
///         SetTokenIdProvider(base::Make<CalcTokenId>());
///         auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
///         LexicalStates().Add(state);
///         SetDefaultLexicalState(state);
///     }
///
/// A lexer is compiled on first use. After that, change it inside a Batch.
class MergableLexerBase : public base::Object, public IMergableLexer, public IKeyedObject {
    CLASS(MergableLexerBase, base::Object)
public:
    using ChangedEvent = base::Event<MergableLexerBase&, const base::EventArgs&>;

    const std::u16string& Key() const override { return key; }
    LexicalState* DefaultLexicalState() const override { return defaultLexicalState.get(); }
    base::Ref<ITokenIdProvider> TokenIdProvider() const override { return tokenIdProvider; }
    base::Ref<ILexicalStateIdProvider> LexicalStateIdProvider() const override { return lexicalStateIdProvider; }
    LexicalStateCollection& LexicalStates() { return lexicalStates; }
    const LexicalStateCollection& LexicalStates() const { return lexicalStates; }

    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& lexicalState) const override;
    std::vector<base::Ref<LexicalStateTransition>> GetAllLexicalStateTransitions() const override;
    base::Ref<const LexerProgram> Program() const override;

    /// Says that something changed. States, scopes and patterns do so themselves.
    void Invalidate();
    /// Groups changes to what the lexer consists of. Whoever lexes meanwhile sees the lexer as it was before; the end of the
    /// outermost batch makes the changes take effect and raises Changed. It begins and ends on one thread.
    class Batch {
    public:
        explicit Batch(base::Ref<MergableLexerBase> lexer);
        ~Batch();
        Batch(const Batch&) = delete;

    private:
        base::Ref<MergableLexerBase> lexer;
    };
    ChangedEvent& Changed() { return changed; }

protected:
    MergableLexerBase() : lexicalStates(*this) {}

    void SetKey(std::u16string value) { key = std::move(value); }
    void SetDefaultLexicalState(base::Ref<LexicalState> value) { defaultLexicalState = std::move(value); }
    void SetTokenIdProvider(base::Ref<ITokenIdProvider> value) { tokenIdProvider = std::move(value); }
    void SetLexicalStateIdProvider(base::Ref<ILexicalStateIdProvider> value) { lexicalStateIdProvider = std::move(value); }

    /// Raises Changed.
    virtual void OnChanged();

private:
    std::u16string key = u"(unknown)";
    LexicalStateCollection lexicalStates;
    base::Ref<LexicalState> defaultLexicalState;
    base::Ref<ITokenIdProvider> tokenIdProvider;
    base::Ref<ILexicalStateIdProvider> lexicalStateIdProvider;
    ChangedEvent changed;

    mutable base::AtomicRef<const LexerProgram> program;
    /// Held while the lexer is changed, or compiled.
    mutable std::recursive_mutex describing;
    int batchLevel = 0;
};

}  // namespace veltramond::text
