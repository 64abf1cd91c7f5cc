#pragma once

#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/lexing/tagging/tagger.h"

namespace veltramond::text {

/// Makes a tag of each token of the document's lexer: the source of syntax colours. A document has one. Languages derive
/// from it to give their tokens other classifications.
class TokenTagger : public TaggerBase<ITokenTag>, public ITagger<IClassificationTag> {
    CLASS(TokenTagger, TaggerBase<ITokenTag>)
public:
    using TagTypes = TagTypeList<ITokenTag, IClassificationTag>;

    explicit TokenTagger(const base::Ref<CodeDocument>& document);

    /// Each tag is a TokenClassificationTag. Tokens come whole, even where they reach beyond the ranges.
    bool GetTags(const TagRequest& request, const TagSink<ITokenTag>& sink) override;
    /// Tokens without classification are left out.
    bool GetTags(const TagRequest& request, const TagSink<IClassificationTag>& sink) override;

    /// The tokens themselves, for those who need no tags.
    LexedTokens GetTokens(const TextSnapshotRange& snapshotRange,
                          const base::Ref<IncrementalParseContext>& parseContext = nullptr, bool isForView = false) const;
    /// Comes when GetTokens has the tokens up to an offset; at once when it has them.
    base::Task<> WhenLexed(const TextSnapshotOffset& offset) const;

protected:
    void OnConstructed() override;
    void OnClosed() override;
    /// Null for a token that is plain text.
    virtual base::Ref<IClassificationType> ClassifyToken(const Token& token) const;

private:
    base::Ref<IMergableLexer> Lexer() const;

    using TokenSink =
        std::function<bool(const TextSnapshotRange& snapshotRange, const Token& token, const TokenSet& tokens)>;
    /// Hands each token on the ranges to the sink, with the set that keeps it valid. Answers false if the sink had enough.
    bool VisitTokens(const TagRequest& request, const TokenSink& sink);

    /// Null once the tagger is closed. Any thread may ask for tokens while that happens.
    base::AtomicRef<LexerContextProvider> contextProvider;
    base::Subscription tokensChanged;
};

}  // namespace veltramond::text
