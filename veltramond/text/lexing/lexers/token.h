#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/lexing/lexers/id_provider.h"
#include "veltramond/text/lexing/regex/match_type.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace veltramond::text {

class IClassificationType;
class IMergableLexer;
class LexicalScope;
class LexicalState;

/// What a token did to the lexer, and how it matched.
enum class MergableLexerFlags : uint8_t {
    None = 0,
    /// A default token, or one whose letter case differs from its pattern and is to be corrected.
    LooseMatch = 1,
    /// The token starts a scope: the next one is lexed in the scope's state.
    ScopeStart = 2,
    /// The token ends a scope, and with it every scope inside that one.
    ScopeEnd = 4,
    /// It starts a scope whose state belongs to a child language.
    DirectStateTransition = 8,
    /// It ends a scope after which a child language takes over.
    ScopeStateTransitionStart = 16,
    /// It ends a child language. The parent language reads the same text again.
    ScopeStateTransitionEnd = 32,
    /// The first and the last token of a child language.
    LanguageStart = 64,
    LanguageEnd = 128,
};
constexpr MergableLexerFlags operator|(MergableLexerFlags left, MergableLexerFlags right) {
    return static_cast<MergableLexerFlags>(static_cast<uint8_t>(left) | static_cast<uint8_t>(right));
}
constexpr MergableLexerFlags operator&(MergableLexerFlags left, MergableLexerFlags right) {
    return static_cast<MergableLexerFlags>(static_cast<uint8_t>(left) & static_cast<uint8_t>(right));
}
constexpr MergableLexerFlags operator~(MergableLexerFlags flags) {
    return static_cast<MergableLexerFlags>(~static_cast<uint8_t>(flags));
}

/// What made a token: a state, a scope or a pattern of the lexer. It answers everything about the token that does not depend
/// on where it stands, so that a token itself stays small.
class TokenOrigin {
public:
    virtual ~TokenOrigin() = default;
    virtual std::u16string_view TokenKey(int32_t tokenId) const = 0;
    virtual const LexicalState* DeclaringLexicalState() const = 0;
    virtual const text::LexicalScope* DeclaringLexicalScope() const { return nullptr; }
    virtual const base::Ref<IClassificationType>& TokenClassificationType() const;
    virtual std::u16string_view AutoCaseCorrectText() const { return {}; }
};

/// What a lexer says of a token: who made it, and the id. States and scopes are origins:
/// `return {MatchType::ExactMatch, {lexicalState, CalcTokenId::Number}};`
struct MergableTokenLexerData {
    const TokenOrigin* origin = nullptr;
    int32_t tokenId = TokenIdProviderBase::Invalid;

    MergableTokenLexerData() = default;
    MergableTokenLexerData(const TokenOrigin& origin, int32_t tokenId) : origin(&origin), tokenId(tokenId) {}
    friend bool operator==(const MergableTokenLexerData&, const MergableTokenLexerData&) = default;
};

/// What came of asking a lexer or a scope for a token. Without a match the reader stands where it was.
struct MergableLexerResult {
    MatchType matchType = MatchType::NoMatch;
    MergableTokenLexerData lexerData;

    MergableLexerResult() = default;
    MergableLexerResult(MatchType matchType, const MergableTokenLexerData& lexerData)
        : matchType(matchType), lexerData(lexerData) {}
    explicit operator bool() const { return matchType != MatchType::NoMatch; }

    static const MergableLexerResult NoMatch;
};

/// A piece of text with a meaning. Tokens are values. They point into their lexer: whoever keeps one keeps the token set,
/// the coordinator or the lexer that it came from. Two tokens are equal when they have the same id and place.
class Token {
public:
    /// No token.
    Token() = default;
    Token(int32_t startOffset, int32_t length, const TextPosition& startPosition, const TextPosition& endPosition,
          MergableLexerFlags lexerFlags, const text::LexicalState* lexicalState, const MergableTokenLexerData& lexerData)
        : startOffset(startOffset),
          length(length),
          startLine(startPosition.line),
          startCharacter(startPosition.character),
          endLine(endPosition.line),
          endCharacter(endPosition.character),
          lexicalState(lexicalState),
          lexerData(lexerData),
          lexerFlags(lexerFlags) {}

    int32_t Id() const { return lexerData.tokenId; }
    std::u16string_view Key() const { return lexerData.origin ? lexerData.origin->TokenKey(Id()) : std::u16string_view(); }
    const base::Ref<IClassificationType>& ClassificationType() const;

    // The place. A change of offset or length leaves the positions alone.
    int32_t StartOffset() const { return startOffset; }
    void SetStartOffset(int32_t value) { startOffset = value; }
    int32_t Length() const { return length; }
    void SetLength(int32_t value) { length = value; }
    int32_t EndOffset() const { return startOffset + length; }
    text::TextRange TextRange() const { return {startOffset, EndOffset()}; }
    /// A token of no length contains nothing.
    bool Contains(int32_t offset) const { return startOffset <= offset && offset < EndOffset(); }
    TextPosition StartPosition() const { return {startLine, startCharacter}; }
    TextPosition EndPosition() const { return {endLine, endCharacter}; }
    TextPositionRange PositionRange() const { return {StartPosition(), EndPosition()}; }

    // What the lexer knows of it.
    bool HasFlag(MergableLexerFlags flag) const { return (lexerFlags & flag) == flag; }
    void SetFlag(MergableLexerFlags flag, bool value) { lexerFlags = value ? lexerFlags | flag : lexerFlags & ~flag; }
    /// The text with the letter case that it should have, or nothing.
    std::u16string_view AutoCaseCorrectText() const;
    /// The state that the lexer was in; for the start of a scope, that is not the state that declares the token.
    const text::LexicalState* LexicalState() const { return lexicalState; }
    int32_t LexicalStateId() const;
    const text::LexicalState* DeclaringLexicalState() const;
    const text::LexicalScope* LexicalScope() const;
    const IMergableLexer* Lexer() const;

    std::u16string ToString() const;
    friend bool operator==(const Token& left, const Token& right);

private:
    int32_t startOffset = 0;
    int32_t length = 0;
    int32_t startLine = 0;
    int32_t startCharacter = 0;
    int32_t endLine = 0;
    int32_t endCharacter = 0;
    const text::LexicalState* lexicalState = nullptr;
    MergableTokenLexerData lexerData;
    MergableLexerFlags lexerFlags = MergableLexerFlags::None;
};

}  // namespace veltramond::text
