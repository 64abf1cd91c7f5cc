/*
 * Turns the tokens of the document's lexer into tags. Both GetTags overloads run through
 * VisitTokens, which gets the tokens of each range and passes them to a sink that wraps them in
 * tags. The lexer is looked up from the document's language on each call, while the context
 * provider is held from construction until closing. Listeners hear of changed tokens in two ways:
 * from the provider's event, and from VisitTokens when a view's request altered what follows.
 */
#include "veltramond/text/lexing/tagging/token_tagger.h"

#include "veltramond/text/model/code_document.h"

#include <algorithm>

namespace veltramond::text {

TokenTagger::TokenTagger(const base::Ref<CodeDocument>& document)
    : TaggerBase(std::u16string(TaggerKeys::Token), {}, document),
      contextProvider(base::Make<LexerContextProvider>(document)) {}

void TokenTagger::OnConstructed() {
    TaggerBase::OnConstructed();
    // On any thread, also while a subclass is being destroyed: nothing of that is touched.
    tokensChanged = contextProvider.Load()->TokensChanged().Subscribe(
        [this](auto&, const TextSnapshotRange& snapshotRange) { Tagger::OnTagsChanged({snapshotRange}); });
}

void TokenTagger::OnClosed() {
    tokensChanged.End();
    contextProvider.Store(nullptr);
}

LexedTokens TokenTagger::GetTokens(const TextSnapshotRange& snapshotRange,
                                   const base::Ref<IncrementalParseContext>& parseContext, bool isForView) const {
    // Loaded once into a local, which keeps the provider alive through the call even if another
    // thread closes the tagger meanwhile.
    auto provider = contextProvider.Load();
    auto lexer = Lexer();
    if (!provider || !lexer) return {};
    return provider->GetTokens(lexer, snapshotRange, parseContext, isForView);
}

base::Task<> TokenTagger::WhenLexed(const TextSnapshotOffset& offset) const {
    auto provider = contextProvider.Load();
    auto lexer = Lexer();
    // Without a provider or a lexer there is nothing to wait for, so the caller goes on at once.
    return provider && lexer ? provider->WhenLexed(lexer, offset) : base::CompletedTask();
}

base::Ref<IMergableLexer> TokenTagger::Lexer() const {
    auto document = Document();
    return document ? document->Language()->GetService<IMergableLexer>() : nullptr;
}

base::Ref<IClassificationType> TokenTagger::ClassifyToken(const Token& token) const {
    return token.ClassificationType();
}

bool TokenTagger::VisitTokens(const TagRequest& request, const TokenSink& sink) {
    int32_t changedThroughOffset = 0;
    for (const auto& snapshotRange : request.snapshotRanges) {
        if (snapshotRange.IsDeleted() || snapshotRange.IsZeroLength()) continue;
        auto [tokens, invalidateThroughOffset] = GetTokens(snapshotRange, nullptr, request.isForView);
        // One notice serves the whole request, so the furthest offset counts: answers of 40, 90
        // and 60 leave 90.
        changedThroughOffset = std::max(changedThroughOffset, invalidateThroughOffset);
        for (const Token& token : tokens)
            if (!sink(TextSnapshotRange(snapshotRange.Snapshot(), token.TextRange()), token, tokens)) return false;
    }

    // What was lexed here may have changed the state in which later lines begin, such as inside a comment. The view asks for
    // them again.
    if (!request.isForView || request.snapshotRanges.IsEmpty()) return true;
    const auto& last = request.snapshotRanges[request.snapshotRanges.Count() - 1];
    const base::Ref<TextSnapshot>& snapshot = last.Snapshot();
    auto document = Document();
    if (!document || snapshot != document->CurrentSnapshot()) return true;
    int32_t start = last.EndOffset();
    // Steps over a line break right behind the last range. If that range ends at 20 on a break and
    // the changes reach 50, the notice covers 21 to 50; if they reach only 21, there is none.
    if ((*snapshot)[start] == u'\n') ++start;
    if (changedThroughOffset > start) OnTagsChanged({TextSnapshotRange(snapshot, start, changedThroughOffset)});
    return true;
}

bool TokenTagger::GetTags(const TagRequest& request, const TagSink<ITokenTag>& sink) {
    return VisitTokens(request, [&](const TextSnapshotRange& snapshotRange, const Token& token, const TokenSet& tokens) {
        return sink({snapshotRange, base::Make<TokenClassificationTag>(token, tokens.Owner(), ClassifyToken(token))});
    });
}

bool TokenTagger::GetTags(const TagRequest& request, const TagSink<IClassificationTag>& sink) {
    return VisitTokens(request, [&](const TextSnapshotRange& snapshotRange, const Token& token, const TokenSet& tokens) {
        auto classificationType = ClassifyToken(token);
        // Goes on to the next token; false would end the whole visit.
        if (!classificationType) return true;
        return sink(
            {snapshotRange, base::Make<TokenClassificationTag>(token, tokens.Owner(), std::move(classificationType))});
    });
}

}  // namespace veltramond::text
