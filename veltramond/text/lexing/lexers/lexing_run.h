#pragma once

#include "veltramond/text/lexing/lexers/lexer_text.h"
#include "veltramond/text/lexing/lexers/lexing_session.h"

namespace veltramond::text {

/// One pass over a text, token by token. It belongs to one thread.
class LexingRun {
public:
    /// Begins at an offset, whose position is known, inside the given scopes.
    LexingRun(base::Ref<LexingSession> session, LexerText& text, int32_t offset, const TextPosition& position,
              const LexicalScopeStateNode* scopeState = nullptr);

    /// The next token. At the end of the text, that is one of no length with the id DocumentEnd.
    Token Next();

    /// Behind a character that nothing matched, passes over those like it in one step. It stops at the end of the line, and
    /// at an offset. All that is skipped are default tokens, one for each character.
    void SkipUnmatched(int32_t through);

    /// Where the next token begins, and the scopes that are open there.
    int32_t Offset() const { return offset; }
    const LexicalScopeStateNode* ScopeState() const { return scopeState; }
    /// The next token is the first of a child language. Lexing cannot resume there, since it would not know that.
    bool IsBetweenLanguages() const { return hasEnteredLanguage; }
    /// The token before the last one was the last of a child language.
    bool HasLeftLanguage() const { return hasLeftLanguage; }

private:
    struct Found {
        MatchType type = MatchType::NoMatch;
        MergableTokenLexerData lexerData;
        int32_t end = 0;
        bool mayHoldLineFeed = true;
        /// What the token starts or ends; neither for most tokens.
        const ScopeProgram* startedScope = nullptr;
        const LexicalScopeStateNode* endedScope = nullptr;
    };

    Found Find();
    bool FindInState(Found& found);
    bool FindInCode(Found& found);
    bool FindEnd(const LexicalScopeStateNode::Nodes& nodes, Found& found);
    void Accept(const LexicalPatternList::Match& match, Found& found);
    /// Takes over what code has read; false when that is nothing.
    bool Accept(const MergableLexerResult& result, const ITextBufferReader& reader, Found& found);

    MergableLexerFlags StartScope(const ScopeProgram& scope, std::u16string remembered);
    MergableLexerFlags EndScope(const LexicalScopeStateNode& ended);
    void GoTo(const LexicalScopeStateNode* value);

    base::Ref<LexingSession> session;
    LexerText& text;
    int32_t offset;
    TextPosition position;
    const LexicalScopeStateNode* scopeState;
    const StateProgram* state;
    bool isUnmatched = false;
    bool hasEnteredLanguage = false;
    bool hasLeftLanguage = false;
};

}  // namespace veltramond::text
