#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/lexing/structure/token_kinds.h"
#include "veltramond/text/parsing/llparser/token_reader.h"

#include <memory>
#include <vector>

namespace veltramond::text {
class IMergableLexer;
}

namespace veltramond::text::parsing {

/// Reads all tokens of a text once and keeps them in a list, so that callbacks may look at any of them for nothing. Of each
/// bracket it knows the partner, also in unfinished code. A language names its blanks and brackets:
///
///     const TokenKinds CalcKinds({Id::Space, Id::Comment}, {{Id::OpenParenthesis, Id::CloseParenthesis},
///                                                           {Id::OpenBrace, Id::CloseBrace, true}});
///
///     class CalcTokenReader final : public BracketedTokenReader {
///     public:
///         CalcTokenReader(ITextBufferReader& reader, base::Ref<IMergableLexer> lexer)
///             : BracketedTokenReader(reader, std::move(lexer), CalcKinds) {}
///     };
///
/// Where a token's id does not tell whether the grammar should see it, or where the grammar needs tokens that no text holds,
/// the language overrides Read. A bracket that closes nothing loses its id, so that no rule waits for it: it is Invalid.
class BracketedTokenReader : public TokenReaderBase {
public:
    // Places in the list. The first is 0. At the last stands the document's end, and so it does behind that.

    /// That of the next token.
    int32_t Place() const { return ConsumedCount(); }
    /// Invalid in front of the first token.
    int32_t IdAt(int32_t place) const { return At(place).id; }
    int32_t StartOffsetAt(int32_t place) const { return At(place).startOffset; }
    int32_t EndOffsetAt(int32_t place) const { return At(place).startOffset + At(place).length; }
    /// Without what only its lexer knew of it, such as the lexical state.
    text::Token TokenAt(int32_t place) const;
    /// The other bracket of a pair, or -1.
    int32_t PartnerOf(int32_t place) const { return At(place).partner; }
    /// The place behind a token. Of an opening bracket, that is behind its partner or, where nobody closes it, at the
    /// document's end: "(a, b) =>" is there if `reader.IdAt(reader.Behind(reader.Place())) == Id::Arrow`.
    int32_t Behind(int32_t place) const;
    /// The bracket that opens the innermost pair around a token, or -1. A closing bracket stands in its own pair.
    int32_t OpeningAround(int32_t place) const { return At(place).opening; }

    // Skipping what cannot be read

    /// Consumes the next token, and with an opening bracket all up to its partner. At the end of a block it does nothing and
    /// answers false: no error costs more than the block that it stands in.
    bool SkipPart();
    /// Skips parts up to a token with one of these ids. Answers whether this block has one.
    bool SkipTo(std::initializer_list<int32_t> tokenIds);
    /// Where a closing bracket is expected and something else stands: consumes all through the end of the innermost pair
    /// around the next token, if that was opened by a token with this id. Answers whether it was.
    bool SkipThroughEndOf(int32_t openingId);

    ~BracketedTokenReader() override;
    void Initialize() override;
    bool AreNext(std::initializer_list<int32_t> tokenIds) override;
    text::Token GetLookAheadToken(int count) override { return TokenAt(Place() + count - 1); }

protected:
    /// The text reader and the kinds must outlive this one.
    BracketedTokenReader(ITextBufferReader& reader, base::Ref<IMergableLexer> lexer, const TokenKinds& kinds);

    /// Gets all tokens of the lexer in their order, the document's end last, and adds those that are no blanks. It may read
    /// the text around a token. Whatever the language keeps beside the tokens is known by the count of those before it.
    virtual void Read(const text::Token& token);

    // For Read: the list so far

    void Add(int32_t id, int32_t startOffset, int32_t length);
    int32_t Count() const { return int32_t(tokens.size()); }
    int32_t LastId() const { return tokens.empty() ? TokenIdProviderBase::Invalid : tokens.back().id; }
    /// The id of the innermost bracket that is still open, or Invalid.
    int32_t OpenId() const;
    /// Where a statement ends or begins, whatever the brackets say: those in the innermost block will not be closed any
    /// more.
    void GiveUpBrackets();
    /// Empties the list, for a language that mends it at the document's end: all tokens are added anew, with those that
    /// somebody has forgotten.
    void Clear();

    /// Begins code that stands for the same as the code before it, such as a second branch of the preprocessor.
    void BeginAlternative();
    enum class AlternativeUse {
        /// It stays when its brackets match by themselves. Otherwise, with both in the list, all brackets behind them would
        /// find wrong partners.
        IfComplete,
        Always,
        Never,
    };
    /// Leaves the alternative in the list, or takes it out. Answers whether its brackets match by themselves.
    bool EndAlternative(AlternativeUse use = AlternativeUse::IfComplete);

private:
    struct Entry {
        int32_t startOffset = 0;
        int32_t length = 0;
        int32_t id = TokenIdProviderBase::Invalid;
        int32_t partner = -1;
        int32_t opening = -1;
    };
    /// A line on which a token ends.
    struct Line {
        int32_t startOffset;
        int32_t index;
    };
    class OpenBrackets;

    const Entry& At(int32_t place) const;
    text::Token GetNextToken() final { return TokenAt(Place()); }
    const Line& LineAt(int32_t offset) const;
    void SkipThrough(int32_t place);
    void ReadAll();

    base::Ref<IMergableLexer> lexer;
    const TokenKinds& kinds;
    std::vector<Entry> tokens;
    /// The last one is beyond the text.
    std::vector<Line> lines;
    /// The one that was asked for last.
    mutable size_t knownLine = 0;
    /// While the text is read.
    std::unique_ptr<OpenBrackets> openBrackets;
};

}  // namespace veltramond::text::parsing
