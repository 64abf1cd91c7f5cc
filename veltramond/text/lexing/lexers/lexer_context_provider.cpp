/*
 * Ties one document to the lexing work: requests are checked here and passed to the contexts,
 * which also hear of each text change in order to keep their resume points in step.
 */
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"

#include "veltramond/text/lexing/lexers/lexer_contexts.h"
#include "veltramond/text/model/code_document.h"

namespace veltramond::text {

LexerContextProvider::LexerContextProvider(const base::Ref<CodeDocument>& document) : document(document) {
    if (!document) throw base::ArgumentNullException(u"document");
}

LexerContextProvider::~LexerContextProvider() = default;

void LexerContextProvider::OnConstructed() {
    auto source = document.lock();
    // The contexts point back weakly, since this object owns them and a strong reference would be
    // a cycle.
    contexts = base::Make<LexerContexts>(WeakRefTo(this), source->CurrentSnapshot());
    textChanged = source->AddTextChangedEventHandler(
        [this](TextDocument&, const TextSnapshotChangedEventArgs& arguments) {
            // Must come first: it moves the resume points to the new snapshot, or resets them if a
            // change was missed. The follow-up merely posts lexing for a later turn.
            contexts->FollowChange(arguments);
            contexts->FollowUpLater();
        },
        EventHandlerPriority::High);
}

LexedTokens LexerContextProvider::GetTokens(const base::Ref<IMergableLexer>& lexer, const TextSnapshotRange& snapshotRange,
                                            const base::Ref<IncrementalParseContext>& parseContext, bool isForView) {
    if (!lexer) throw base::ArgumentNullException(u"lexer");
    if (snapshotRange.IsDeleted())
        throw base::ArgumentException(u"snapshotRange", SR::GetString(SRName::ExTextSnapshotRangeDeleted));
    return contexts->GetTokens(lexer, snapshotRange, parseContext, isForView);
}

base::Task<> LexerContextProvider::WhenLexed(const base::Ref<IMergableLexer>& lexer, const TextSnapshotOffset& offset) {
    // The offset may belong to an older snapshot, as it is translated to the current one.
    return contexts->WhenLexed(lexer, offset);
}

}  // namespace veltramond::text
