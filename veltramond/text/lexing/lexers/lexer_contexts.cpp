#include "veltramond/text/lexing/lexers/lexer_contexts.h"

#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {
namespace {

using Status = ResumePoints::Status;

/// So many characters are lexed while somebody waits who must not wait long: a few milliseconds of work.
constexpr int32_t MostToWaitFor = 256 * 1024;
/// How far apart resume points are in text that nobody has asked for.
constexpr int32_t GapSpacing = 2000;
/// How far behind a changed range a resume point that still holds is looked for.
constexpr int32_t MatchDistance = 4000;
constexpr size_t MostLongTokens = 16;
constexpr size_t MostEditsToNote = 100;

/// Operations of one change that lie close together, as one edit: each edit costs a pass over all resume points.
struct Edit {
    int32_t start = 0;
    int32_t deletionLength = 0;
    int32_t insertionLength = 0;

    bool TryAdd(const TextChangeRangedOperation& operation, int32_t textLength) {
        constexpr int32_t MostBetween = 200;
        int32_t end = start + insertionLength;
        if (operation.StartOffset() > end + MostBetween || operation.DeletionEndOffset() < start - MostBetween) return false;
        int32_t from = std::min(start, operation.StartOffset());
        int32_t to = std::max(end, operation.DeletionEndOffset());
        int32_t deletion = deletionLength + to - from - insertionLength;
        // The whole text would be new, but views have seen what lies between the operations.
        if (to - from > GapSpacing || deletion == textLength) return false;
        deletionLength = deletion;
        insertionLength = to - from + operation.LengthDelta();
        start = from;
        return true;
    }
};

/// Whether nobody sits in front of this thread.
bool MayTakeLong() {
    return base::Scheduler::Current() == nullptr;
}

/// How much of two texts of one document is the same, from the start.
int32_t CommonLength(const TextVersion& one, const TextVersion& other) {
    bool isInOrder = one.IsBefore(other);
    const TextVersion& newer = isInOrder ? other : one;
    const TextVersion* version = isInOrder ? &one : &other;
    int32_t length = version->Length();
    for (; version && version != &newer; version = version->Next())
        for (const TextChangeRangedOperation& operation : version->Operations())
            length = std::min(length, operation.StartOffset());
    return length;
}

}  // namespace

void LexerContexts::FollowChange(const TextSnapshotChangedEventArgs& arguments) {
    std::lock_guard guard(lock);
    bool isNext = arguments.oldSnapshot == snapshot;
    snapshot = arguments.newSnapshot;
    if (!isNext) {
        points.Reset(snapshot->Length());
        longTokens.clear();
        return;
    }
    auto follow = [this](const Edit& edit) {
        points.Edit(edit.start, edit.deletionLength, edit.insertionLength);
        std::erase_if(longTokens, [&](const Token& token) {
            return token.EndOffset() >= edit.start || points.Find(token.StartOffset()).status != Status::Lexed;
        });
    };
    std::optional<Edit> edit;
    for (const TextChangeOperation& operation : arguments.textChange->Operations()) {
        if (!edit || !edit->TryAdd(operation, points.Length())) {
            if (edit) follow(*edit);
            edit = {operation.StartOffset(), operation.DeletionLength(), operation.InsertionLength()};
        }
        NoteEdit(operation);
        for (TextRange* range : {&wanted, &changed})
            if (!range->IsDeleted())
                TextRange::AdjustForTextChangeOperation(*range, operation, TextRangeTrackingModes::ExpandBothEdges);
    }
    if (edit) follow(*edit);
}

/// Work that is posted by posted work runs in the next turn, when views have asked for what they show.
void LexerContexts::FollowUpLater() {
    auto scheduler = base::Scheduler::Current();
    if (!scheduler) return;
    {
        std::lock_guard guard(lock);
        if (!session || std::exchange(willFollowUp, true)) return;
    }
    scheduler->Post([self = WeakRefTo(this), scheduler = scheduler.get()] {
        scheduler->Post([self] {
            if (auto contexts = self.lock()) contexts->FollowUp();
        });
    });
}

void LexerContexts::FollowUp() {
    std::unique_lock guard(lock);
    willFollowUp = false;
    for (int32_t waitedFor = 0;;) {
        auto gap = points.FindUnlexed();
        bool hasBeenSeen = gap && gap->status != Status::New;
        if (!hasBeenSeen) break;
        if (isLexingInBackground || waitedFor > MostToWaitFor) return LexInBackground({gap->start, points.FindNew()});
        int32_t length = snapshot->Length();
        Work work = GapWorkFrom(*gap, length);
        guard.unlock();
        waitedFor += LexGap(work, length);
        guard.lock();
    }
    guard.unlock();
    RaiseTokensChanged();
}

LexedTokens LexerContexts::GetTokens(const base::Ref<IMergableLexer>& lexer, const TextSnapshotRange& range,
                                     const base::Ref<IncrementalParseContext>& parseContext, bool isForView) {
    auto work = LexUpTo(lexer, range, parseContext.get());
    AnnounceChanges();
    const int32_t end = range.EndOffset();
    if (!work) return {TokenSet(range.TextRange(), {}), end};
    if (work->longToken && end <= work->longToken->EndOffset())
        return {TokenSet(range.TextRange(), {*work->longToken}, work->session), end};

    // Changed text is lexed until it is clear how far the change reaches. A view hears that from the answer. For others, the
    // text stays marked as changed, so that views are told later.
    const bool hasChanged = work->isReliable && work->HasChanged(range.TextRange());
    auto outcome = Lex(*work, {.range = range.TextRange(), .limit = end + (hasChanged ? MatchDistance : 0)});
    if (isForView || !hasChanged) Store(*work, outcome);
    if (isForView && hasChanged) NoteSkippedText(*work, outcome, range.TextRange());
    int32_t changedThrough = end;
    if (hasChanged) changedThrough = outcome.isMatch ? std::max(end, outcome.end.offset) : range.Snapshot()->Length();

    base::Ref<IncrementalParseContext> context;
    if (!outcome.tokens.empty())
        context = base::Make<IncrementalParseContext>(range.Snapshot()->Version()->Number(), outcome.last.offset,
                                                      outcome.last.scopeState, work->session);
    if (work->longToken) outcome.tokens.insert(outcome.tokens.begin(), *work->longToken);
    return {TokenSet(range.TextRange(), std::move(outcome.tokens), work->session, std::move(context)), changedThrough};
}

base::Task<> LexerContexts::WhenLexed(const base::Ref<IMergableLexer>& lexer, const TextSnapshotOffset& offset) {
    std::unique_lock guard(lock);
    auto end = offset.TranslateTo(snapshot, TextOffsetTrackingMode::Positive);
    guard.unlock();
    auto work = LexUpTo(lexer, {end.Snapshot(), end.Offset(), end.Offset()}, nullptr);
    AnnounceChanges();
    guard.lock();
    if ((work && work->isReliable) || !isLexingInBackground) return base::CompletedTask();
    return waiting.emplace_back().Result();
}

bool LexerContexts::Work::HasChanged(const TextRange& range) const {
    return std::any_of(known.begin(), known.end(), [&range](const ResumePoints::Place& place) {
        return place.status == Status::Changed && (place.start <= range.startOffset || place.start < range.endOffset);
    });
}

std::optional<LexerContexts::Work> LexerContexts::LexUpTo(const base::Ref<IMergableLexer>& lexer,
                                                          const TextSnapshotRange& range,
                                                          const IncrementalParseContext* parseContext) {
    const int32_t start = range.StartOffset();
    for (int32_t waitedFor = 0;;) {
        std::unique_lock guard(lock);
        UpdateSession(lexer);
        const bool canContinue = parseContext && parseContext->Session() == session && parseContext->Offset() <= start &&
                                 parseContext->VersionNumber() == range.Snapshot()->Version()->Number();
        if (canContinue)
            return Work{session, range.Snapshot(), {PlaceAt(parseContext->Offset(), parseContext->ScopeState())}};
        if (range.Snapshot() != snapshot) return WorkInOtherText(range);

        const ResumePoints::Place place = points.Find(start);
        const auto gap = points.FindUnlexed();
        const bool isKnownBefore = !gap || gap->start >= place.start;
        const bool isNear = start - place.start <= MostToWaitFor;
        if (isKnownBefore && (isNear || place.status == Status::Lexed)) return ReliableWorkFrom(place, range.TextRange());

        const int32_t nextPiece = std::min(gap->End(), start) - gap->start;
        if (!MayTakeLong() && waitedFor + nextPiece > MostToWaitFor) {
            LexInBackground(range.TextRange());
            // What was known before a change may well still hold.
            const bool canGuess = isNear && place.status != Status::New;
            return canGuess ? std::optional(WorkFrom(place, range.EndOffset())) : std::nullopt;
        }
        Work work = GapWorkFrom(*gap, start);
        guard.unlock();
        waitedFor += LexGap(work, start);
    }
}

/// The start of an older text, or of one that the provider has not heard of yet, is often the same.
std::optional<LexerContexts::Work> LexerContexts::WorkInOtherText(const TextSnapshotRange& range) const {
    int32_t common = CommonLength(*snapshot->Version(), *range.Snapshot()->Version());
    ResumePoints::Place place = points.Find(range.StartOffset());
    for (const auto& limit : {points.FindFirstToLookBeyond(common), points.FindUnlexed().value_or(place)})
        if (limit.start < place.start) place = limit;
    if (!MayTakeLong() && range.StartOffset() - place.start > MostToWaitFor) return std::nullopt;
    return Work{session, range.Snapshot(), {PlaceAt(place.start, place.scopeState)}};
}

/// A place to read from, where nothing is to be found out about the text.
ResumePoints::Place LexerContexts::PlaceAt(int32_t offset, const LexicalScopeStateNode* scopeState) {
    return {{.status = Status::Lexed, .scopeState = scopeState}, offset};
}

/// A token over very many lines is not lexed again for each of them.
LexerContexts::Work LexerContexts::ReliableWorkFrom(const ResumePoints::Place& place, const TextRange& range) const {
    const Token* longToken = place.status == Status::Lexed ? FindLongToken(range) : nullptr;
    Work work = WorkFrom(longToken ? points.Find(longToken->EndOffset()) : place, range.endOffset + MatchDistance);
    if (longToken) work.longToken = *longToken;
    work.isReliable = true;
    return work;
}

LexerContexts::Work LexerContexts::WorkFrom(const ResumePoints::Place& start, int32_t through) const {
    return {session, snapshot, points.FindFrom(start.start, std::max(start.start, through))};
}

/// Most changes end near the stretch that they are in. With a thousand of them, the text behind each is not gone through
/// again.
LexerContexts::Work LexerContexts::GapWorkFrom(const ResumePoints::Place& gap, int32_t through) const {
    Work work = WorkFrom(gap, std::min(through, gap.End() + MatchDistance));
    work.isReliable = true;
    return work;
}

void LexerContexts::UpdateSession(const base::Ref<IMergableLexer>& lexer) {
    if (session && session->RootLexer() == lexer && session->IsCurrent()) return;
    session = base::Make<LexingSession>(lexer);
    points.Reset(snapshot->Length());
    longTokens.clear();
}

/// The token in which a range begins, if it need not be lexed again.
const Token* LexerContexts::FindLongToken(const TextRange& range) const {
    auto place = std::find_if(longTokens.begin(), longTokens.end(), [&range](const Token& token) {
        return token.Contains(range.startOffset) && token.StartOffset() < range.endOffset;
    });
    if (place == longTokens.end()) return nullptr;
    // Nothing follows a comment that nobody has closed yet.
    int32_t end = place->EndOffset();
    return end == snapshot->Length() || points.Find(end).start == end ? &*place : nullptr;
}

StretchLexer::Outcome LexerContexts::Lex(const Work& work, const StretchLexer::Options& options) {
    const StringTree& text = work.snapshot->TextData();
    return StretchLexer(work.session, text, work.snapshot->OffsetToPosition(work.known.front().start), work.known)
        .Run(options);
}

void LexerContexts::Store(const Work& work, StretchLexer::Outcome& outcome) {
    std::lock_guard guard(lock);
    if (!work.isReliable || work.snapshot != snapshot || work.session != session) return;
    for (const Token& token : outcome.longTokens) {
        if (std::find(longTokens.begin(), longTokens.end(), token) != longTokens.end()) continue;
        if (longTokens.size() == MostLongTokens) longTokens.erase(longTokens.begin());
        longTokens.push_back(token);
    }

    const int32_t start = work.known.front().start;
    const int32_t end = outcome.end.offset;
    const ResumePoints::Place first = points.Find(start);
    // Somebody else may have been faster.
    if (end == start || first.start != start || first.scopeState != work.known.front().scopeState) return;

    int32_t replacedEnd = end;
    if (end < snapshot->Length()) {
        ResumePoints::Place next = points.Find(end);
        if (next.start != end || next.scopeState != outcome.end.scopeState) {
            replacedEnd = next.End();
            next.length = replacedEnd - end;
            next.scopeState = outcome.end.scopeState;
            if (next.status == Status::Lexed) next.status = Status::Changed;
            outcome.stretches.push_back(next);
        }
    }
    points.Replace(start, replacedEnd, outcome.stretches);
}

void LexerContexts::NoteEdit(const TextChangeRangedOperation& operation) {
    const int32_t place = operation.StartOffset();
    for (TextRange& edit : edits)
        for (int32_t* offset : {&edit.startOffset, &edit.endOffset})
            if (*offset > place) *offset = std::max(*offset + operation.LengthDelta(), place);
    auto next = std::ranges::upper_bound(edits, place, {}, &TextRange::startOffset);
    if (edits.size() < MostEditsToNote) {
        edits.insert(next, TextRange(place));
    } else {
        TextRange& nearest = next == edits.begin() ? *next : *std::prev(next);
        nearest = TextRange::Union(nearest, TextRange(place));
    }
}

/// A view may ask for the line of the caret before it asks for an edited one further up: the lines between them may have
/// changed, too. So may lines above an edit, whose tokens had looked that far. The view hears of those that follow only.
void LexerContexts::NoteSkippedText(const Work& work, const StretchLexer::Outcome& outcome, const TextRange& range) {
    {
        std::lock_guard guard(lock);
        auto behind = std::ranges::upper_bound(edits, range.endOffset, {}, &TextRange::startOffset);
        if (work.snapshot != snapshot || behind == edits.begin()) return;
        int32_t firstEdit = edits.front().startOffset;
        if (TextRange& last = *std::prev(behind); last.endOffset > range.endOffset) {
            last.startOffset = range.endOffset;
            --behind;
        }
        edits.erase(edits.begin(), behind);
        int32_t start = work.known.front().start;
        for (const ResumePoints::Stretch& stretch : outcome.stretches) {
            if (start + stretch.length + stretch.lookAhead > firstEdit) break;
            start += stretch.length;
        }
        if (start >= range.startOffset) return;
        changed = TextRange::Union(changed, {start, range.startOffset});
    }
    AnnounceChanges();
}

int32_t LexerContexts::LexGap(const Work& work, int32_t through) {
    const int32_t start = work.known.front().start;
    const int32_t limit = std::min({start + MostToWaitFor, work.known.back().End(), through});
    auto outcome = Lex(work, {.range = TextRange(start), .limit = limit, .spacing = GapSpacing});
    Store(work, outcome);
    if (work.known.front().status == Status::Changed) {
        std::lock_guard guard(lock);
        changed = TextRange::Union(changed, {start, outcome.end.offset});
    }
    return outcome.end.offset - start;
}

void LexerContexts::LexInBackground(const TextRange& range) {
    wanted = TextRange::Union(wanted, range);
    if (!std::exchange(isLexingInBackground, true)) LexGaps(WeakRefTo(this)).Forget();
}

base::Task<> LexerContexts::LexGaps(base::WeakRef<LexerContexts> self) {
    // With a name, since g++ 12 destroys the captures of a temporary in an awaited expression twice.
    auto fill = [self] {
        for (bool isDone = false; !isDone;) {
            auto contexts = self.lock();
            isDone = !contexts || !contexts->LexNextGap();
        }
    };
    std::exception_ptr failure;
    try {
        co_await base::RunOnThreadPool(fill);
    } catch (...) {
        failure = std::current_exception();
    }
    if (auto contexts = self.lock()) {
        contexts->EndWaiting(failure);
        if (!failure) contexts->RaiseTokensChanged();
    }
    if (failure) std::rethrow_exception(failure);
}

void LexerContexts::EndWaiting(const std::exception_ptr& failure) {
    std::unique_lock guard(lock);
    // Somebody has asked for more meanwhile.
    if (isLexingInBackground) return;
    auto ended = std::exchange(waiting, {});
    guard.unlock();
    for (const auto& each : ended) failure ? each.SetException(failure) : each.SetResult();
}

bool LexerContexts::LexNextGap() {
    std::unique_lock guard(lock);
    auto gap = points.FindUnlexed();
    if (!gap || wanted.IsDeleted() || gap->start >= wanted.endOffset) {
        changed = TextRange::Union(changed, std::exchange(wanted, TextRange::Deleted));
        isLexingInBackground = false;
        return false;
    }
    int32_t through = wanted.endOffset;
    Work work = GapWorkFrom(*gap, through);
    guard.unlock();
    try {
        LexGap(work, through);
    } catch (...) {
        guard.lock();
        wanted = TextRange::Deleted;
        isLexingInBackground = false;
        throw;
    }
    return true;
}

/// Whoever asks for tokens may be in the middle of drawing, or hold a lock that a listener wants: listeners hear of it
/// afterwards.
void LexerContexts::AnnounceChanges() {
    {
        std::lock_guard guard(lock);
        if (changed.IsDeleted() || isLexingInBackground) return;
    }
    auto raise = [self = WeakRefTo(this)] {
        if (auto contexts = self.lock()) contexts->RaiseTokensChanged();
    };
    auto scheduler = base::Scheduler::Current();
    scheduler ? scheduler->Post(raise) : base::RunOnThreadPool(raise).Forget();
}

void LexerContexts::RaiseTokensChanged() {
    std::unique_lock guard(lock);
    TextSnapshotRange range(snapshot, std::exchange(changed, TextRange::Deleted));
    guard.unlock();
    auto listener = provider.lock();
    if (listener && !range.IsDeleted()) listener->TokensChanged().Raise(*listener, range);
}

}  // namespace veltramond::text
