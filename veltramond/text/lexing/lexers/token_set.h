#pragma once

#include "veltramond/text/lexing/lexers/token.h"

#include <vector>

namespace veltramond::text {

class LexicalScopeStateNode;
class LexingSession;

/// Where a run of the lexer stopped. Given to the next request for the same snapshot, it lets the lexer go on from there.
class IncrementalParseContext : public base::Object {
    CLASS(IncrementalParseContext, base::Object)
public:
    /// The start of a token, and the scopes that are open there. The session owns those.
    IncrementalParseContext(int32_t versionNumber, int32_t offset, const LexicalScopeStateNode* scopeState,
                            base::Ref<const LexingSession> session)
        : versionNumber(versionNumber), offset(offset), scopeState(scopeState), session(std::move(session)) {}

    int32_t VersionNumber() const { return versionNumber; }
    int32_t Offset() const { return offset; }
    const LexicalScopeStateNode* ScopeState() const { return scopeState; }
    const base::Ref<const LexingSession>& Session() const { return session; }

private:
    int32_t versionNumber;
    int32_t offset;
    const LexicalScopeStateNode* scopeState;
    base::Ref<const LexingSession> session;
};

/// The tokens of a range, in order and whole, even where they reach beyond it. It keeps alive what the tokens point to.
class TokenSet {
public:
    TokenSet() = default;
    /// The range may run backwards. The owner is the object that keeps the tokens valid.
    TokenSet(const text::TextRange& textRange, std::vector<Token> tokens, base::Ref<const base::Object> owner = nullptr,
             base::Ref<IncrementalParseContext> parseContext = nullptr);

    const text::TextRange& TextRange() const { return textRange; }
    int32_t Count() const { return static_cast<int32_t>(tokens.size()); }
    const Token& operator[](int32_t index) const;
    auto begin() const { return tokens.begin(); }
    auto end() const { return tokens.end(); }

    /// Null when there are no tokens.
    const Token* FirstToken() const { return tokens.empty() ? nullptr : &tokens.front(); }
    const Token* LastToken() const { return tokens.empty() ? nullptr : &tokens.back(); }
    bool FirstTokenExtendsBack() const { return !tokens.empty() && tokens.front().StartOffset() < textRange.startOffset; }
    bool LastTokenExtendsForward() const { return !tokens.empty() && tokens.back().EndOffset() > textRange.endOffset; }

    /// The token that holds the offset, or -1. The start index is a guess: the tokens around it are looked at first. The
    /// token at the end of the document, which holds nothing, is found at its own offset.
    int32_t IndexOf(int32_t offset, int32_t startIndex = -1) const;

    /// Where the lexer can go on, or null.
    const base::Ref<IncrementalParseContext>& ParseContext() const { return parseContext; }
    const base::Ref<const base::Object>& Owner() const { return owner; }

private:
    text::TextRange textRange{0, 0};
    std::vector<Token> tokens;
    base::Ref<const base::Object> owner;
    base::Ref<IncrementalParseContext> parseContext;
};

}  // namespace veltramond::text
