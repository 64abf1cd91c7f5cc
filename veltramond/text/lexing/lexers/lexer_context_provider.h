#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/task.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/lexing/lexers/token_set.h"

namespace veltramond::text {

class CodeDocument;
class LexerContexts;
class TextSnapshotOffset;
class TextSnapshotRange;

/// What GetTokens answers.
struct LexedTokens {
    TokenSet tokens;
    /// How far tokens may differ from those given before, because of what this request has lexed.
    int32_t invalidateThroughOffset = 0;
};

/// The tokens of a document. It remembers where in the text lexing can resume, so that a request costs as much as the text
/// that it asks for, and a change as much as the text that it affects. Nobody waits for a whole document: when what lies
/// before a range would take long, it is lexed in the background, and TokensChanged tells when the range is worth asking for
/// again. Any thread may ask. The token tagger of a document owns it; the document is not kept alive.
class LexerContextProvider : public base::Object {
    CLASS(LexerContextProvider, base::Object)
public:
    using TokensChangedEvent = base::Event<LexerContextProvider&, const TextSnapshotRange&>;

    explicit LexerContextProvider(const base::Ref<CodeDocument>& document);
    ~LexerContextProvider() override;

    /// The tokens of a range, whole and in order. The parse context is that of the tokens of an earlier range, where the
    /// lexer goes on. A view that draws the tokens says so (`isForView`): only then does the answer tell how far tokens have
    /// changed behind the range.
    LexedTokens GetTokens(const base::Ref<IMergableLexer>& lexer, const TextSnapshotRange& snapshotRange,
                          const base::Ref<IncrementalParseContext>& parseContext = nullptr, bool isForView = false);

    /// Comes when GetTokens has the tokens up to an offset; at once when it has them.
    base::Task<> WhenLexed(const base::Ref<IMergableLexer>& lexer, const TextSnapshotOffset& offset);

    /// The tokens of a range differ from what GetTokens gave. Raised on the thread that asked for them, where that takes
    /// work.
    TokensChangedEvent& TokensChanged() { return tokensChanged; }

protected:
    void OnConstructed() override;

private:
    base::WeakRef<CodeDocument> document;
    base::Ref<LexerContexts> contexts;
    base::Subscription textChanged;
    TokensChangedEvent tokensChanged;
};

}  // namespace veltramond::text
