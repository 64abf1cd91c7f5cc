#pragma once

#include "veltramond/base/task.h"
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/lexing/lexers/stretch_lexer.h"
#include "veltramond/text/model/text_snapshot.h"

#include <mutex>
#include <optional>
#include <vector>

namespace veltramond::text {

struct TextSnapshotChangedEventArgs;

/// What a document's context provider knows; its work in the background shares it. The lock guards that knowledge and is
/// never held while text is lexed, so that neither an edit nor a view waits for that.
///
/// Tokens depend on all text before them. So whoever asks for a range first has the gaps before it lexed, and then the range
/// itself. On the user-interface thread, that ends after a few milliseconds: the answer is a guess or empty, the gaps are
/// lexed in the background, and views hear of the tokens when they are there.
class LexerContexts : public base::Object {
    CLASS(LexerContexts, base::Object)
public:
    LexerContexts(base::WeakRef<LexerContextProvider> provider, base::Ref<TextSnapshot> snapshot)
        : provider(std::move(provider)), snapshot(std::move(snapshot)), points(this->snapshot->Length()) {}

    void FollowChange(const TextSnapshotChangedEventArgs& arguments);
    /// Views ask for the lines that an edit touched, and hear how far it reaches. When those lines are out of view, nobody
    /// asks: then this finds out, and tells.
    void FollowUpLater();
    LexedTokens GetTokens(const base::Ref<IMergableLexer>& lexer, const TextSnapshotRange& range,
                          const base::Ref<IncrementalParseContext>& parseContext, bool isForView);
    base::Task<> WhenLexed(const base::Ref<IMergableLexer>& lexer, const TextSnapshotOffset& offset);

private:
    /// What it takes to lex something without the lock.
    struct Work {
        base::Ref<LexingSession> session;
        base::Ref<TextSnapshot> snapshot;
        /// The stretch to begin with, and those behind it.
        std::vector<ResumePoints::Place> known;
        /// A token before the first stretch that the range begins in.
        std::optional<Token> longToken;
        /// The tokens before these are as they should be, in the document's latest text: what comes out can be kept.
        bool isReliable = false;

        /// Whether tokens in the range may differ from those given before.
        bool HasChanged(const TextRange& range) const;
    };

    /// Lexes the gaps before a range. Answers what it takes to lex the range; nothing when that is left to the background.
    std::optional<Work> LexUpTo(const base::Ref<IMergableLexer>& lexer, const TextSnapshotRange& range,
                                const IncrementalParseContext* parseContext);
    std::optional<Work> WorkInOtherText(const TextSnapshotRange& range) const;
    static ResumePoints::Place PlaceAt(int32_t offset, const LexicalScopeStateNode* scopeState);
    Work ReliableWorkFrom(const ResumePoints::Place& place, const TextRange& range) const;
    Work WorkFrom(const ResumePoints::Place& start, int32_t through) const;
    Work GapWorkFrom(const ResumePoints::Place& gap, int32_t through) const;
    void UpdateSession(const base::Ref<IMergableLexer>& lexer);
    const Token* FindLongToken(const TextRange& range) const;

    static StretchLexer::Outcome Lex(const Work& work, const StretchLexer::Options& options);
    void Store(const Work& work, StretchLexer::Outcome& outcome);
    void NoteEdit(const TextChangeRangedOperation& operation);
    void NoteSkippedText(const Work& work, const StretchLexer::Outcome& outcome, const TextRange& range);

    /// Lexes the start of a gap, on the way to an offset. Answers how many characters that were.
    int32_t LexGap(const Work& work, int32_t through);
    /// Returns at once.
    void LexInBackground(const TextRange& range);
    static base::Task<> LexGaps(base::WeakRef<LexerContexts> self);
    bool LexNextGap();
    void FollowUp();
    void AnnounceChanges();
    void RaiseTokensChanged();
    void EndWaiting(const std::exception_ptr& failure);

    const base::WeakRef<LexerContextProvider> provider;

    std::mutex lock;
    base::Ref<TextSnapshot> snapshot;
    base::Ref<LexingSession> session;
    ResumePoints points;
    /// Tokens that would take long to lex again, those met last at the end.
    std::vector<Token> longTokens;

    /// What somebody asked for and did not get, or not reliably: the background goes on to its end.
    TextRange wanted = TextRange::Deleted;
    /// Where tokens have changed without anybody having asked.
    TextRange changed = TextRange::Deleted;
    /// Where the text was edited and no view has asked for it yet, in ascending order. When these are many, some stand for
    /// all edits from their start to their end.
    std::vector<TextRange> edits;
    bool isLexingInBackground = false;
    /// Hear when that is done.
    std::vector<base::TaskSource<>> waiting;
    bool willFollowUp = false;
};

}  // namespace veltramond::text
