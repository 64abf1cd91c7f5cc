// How the regions follow the text, and what the language says about it.
#include "base/thread_pool.h"
#include "editor/outlining/outlining_manager.h"
#include "editor/view/editor_document.h"
#include "text/lexing/tagging/tag_aggregator.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace veltramond::editor {

using text::TextRange;

/// So many characters are gone through while the user waits.
static constexpr int32_t MostToWaitFor = 20'000;
/// A piece of work holds up others who want the regions: at most a few milliseconds.
static constexpr int32_t PieceLength = 5'000;
// The background reads the text before it takes hold of the regions, so its pieces can be longer.
// What then holds up others is the work on the tree, which the number of actions limits.
static constexpr int32_t BackgroundPieceLength = 100'000;
static constexpr size_t PieceActionCount = 5'000;
/// A change of more operations than this costs more than to begin anew.
static constexpr size_t MostOperationsToFollow = 250;
/// Delimiters next to a change may have changed as well.
static constexpr int32_t Surroundings = 10;

/// Not under the lock: another thread may be telling of tokens, and want it.
void OutliningManager::FindOutliner() {
    auto source = Document();
    auto found = source->Language()->GetService<IOutliner>();
    bool dependsOnTokens = found && found->UpdateTrigger() == AutomaticOutliningUpdateTrigger::TextChanged;
    // The aggregator is only for outliners that go by the text. It is replaced when that need
    // changes, and the subscription to the old one is dropped first.
    if (dependsOnTokens != (tokenTags != nullptr)) {
        tokensChanged = {};
        tokenTags = dependsOnTokens ? Make<text::TagAggregator<text::ITokenTag>>(source) : nullptr;
    }
    // FindOutliner can run again with the same kind of outliner, which must not subscribe twice.
    if (tokenTags && !tokensChanged.IsActive()) {
        tokensChanged = tokenTags->TagsChanged().Subscribe(
            [this](auto&, const text::TagsChangedEventArgs& arguments) { OnTokensChanged(arguments.snapshotRange); });
    }
    std::lock_guard guard(lock);
    outliner = std::move(found);
}

// Reads the mode and the outliner, which other threads use too, so callers hold a Batch.
bool OutliningManager::IsUpdatedBy(AutomaticOutliningUpdateTrigger trigger) const {
    return activeMode == OutliningMode::Automatic && outliner && outliner->UpdateTrigger() == trigger;
}

// What happens to the document

void OutliningManager::OnTextChanged(const text::TextSnapshotChangedEventArgs& arguments) {
    Batch batch(*this);
    const auto& operations = arguments.textChange->Operations();
    bool isReplaced = arguments.textChange->LastTextReplacementOperationIndex() >= 0;
    std::vector<TextRange> changedRanges;
    if (isReplaced || operations.size() > MostOperationsToFollow) {
        // The folds have to be noted before Reset, as they are read from the tree that it throws
        // away.
        RememberFolds(arguments);
        Reset(arguments.newSnapshot);
        if (arguments.textChange->LastProgrammaticTextReplacementIndex() >= 0) requiresDefaultCollapse = true;
        changedRanges.push_back(snapshot->TextRange());
    } else {
        auto follow = [](TextRange& range, const auto& operation) {
            if (range.IsDeleted()) return;
            TextRange::AdjustForTextChangeOperation(range, operation, text::TextRangeTrackingModes::ExpandBothEdges);
        };
        for (const auto& operation : operations) {
            // Each operation counts offsets in the text that the one before it left. A range noted
            // at 10 must move to 15 when the next operation inserts 5 characters at 0.
            for (TextRange& range : changedRanges) follow(range, operation);
            follow(pending.textRange, operation);
            for (int32_t& offset : rememberedFolds) {
                // A fold is followed by its first character. If that is deleted, the offset turns
                // into that of a deleted range, which OnUpdated passes over.
                TextRange first(offset, offset + 1);
                TextRange::AdjustForTextChangeOperation(first, operation,
                                                        text::TextRangeTrackingModes::DeleteWhenZeroLength);
                offset = first.startOffset;
            }
            changedRanges.push_back(tree->Follow(operation, activeMode == OutliningMode::Automatic));
        }
        snapshot = arguments.newSnapshot;
        ++request;
        // A scan that was interrupted halfway no longer fits the changed text, so it is merged
        // into a new one up to the end.
        if (pending.isContinued) UpdateLater({{pending.textRange.startOffset, snapshot->Length()}});
    }
    if (IsUpdatedBy(AutomaticOutliningUpdateTrigger::TextChanged)) Update(std::move(changedRanges));
    // Makes up for parse data that came too early; see OnParseDataChanged.
    if (std::exchange(hasParseDataToCome, false)) UpdateLater({snapshot->TextRange()});
}

void OutliningManager::OnParseDataChanged() {
    {
        Batch batch(*this);
        if (!IsUpdatedBy(AutomaticOutliningUpdateTrigger::ParseDataChanged)) return;
        // The document is already ahead of the snapshot here, so the data may not fit the tree.
        // The update waits until OnTextChanged has caught up.
        hasParseDataToCome = snapshot->Version()->Next() != nullptr;
        if (hasParseDataToCome) return;
        ++request;
        pending = {snapshot->TextRange()};
    }
    // The parser's thread has time. On that of the user, the first piece is done at once, which mostly is all.
    bool mayTakeLong = !base::Scheduler::Current();
    // The Batch has ended by now, because the pieces ask the language without holding it. False
    // means that work is left over; the empty rest then only sends what is pending to the thread
    // pool.
    if (!UpdatePieces(mayTakeLong ? std::numeric_limits<int>::max() : 1)) UpdateLater({});
}

void OutliningManager::OnLanguageChanged() {
    // Comes before the Batch, since it must not run under the lock.
    FindOutliner();
    {
        Batch batch(*this);
        Reset(snapshot);
        requiresDefaultCollapse = true;
    }
    auto formerMode = ActiveMode();
    UpdateActiveMode();
    Batch batch(*this);
    // If the mode did change, that is left to UpdateActiveMode; only an unchanged mode needs the
    // update from here.
    if (activeMode == formerMode) UpdateAll();
}

/// A view may be in the middle of drawing when it finds out that tokens have changed.
void OutliningManager::OnTokensChanged(const text::TextSnapshotRange& snapshotRange) {
    // Lexers tell of tokens on their own thread, also while the manager is being destroyed.
    auto update = [self = weak_from_this(), snapshotRange] {
        auto manager = std::static_pointer_cast<OutliningManager>(self.lock());
        if (!manager) return;
        Batch batch(*manager);
        // The tokens may belong to another snapshot than the tree, so their range is translated
        // first.
        TextRange range = manager->ToTree(snapshotRange, text::TextRangeTrackingModes::ExpandBothEdges);
        if (range.IsDeleted() || !manager->IsUpdatedBy(AutomaticOutliningUpdateTrigger::TextChanged)) return;
        // With a scheduler this runs as a posted call and may work at once, within the budget. A
        // thread without one leaves the range to the thread pool.
        base::Scheduler::Current() ? manager->Update({range}) : manager->UpdateLater({range});
    };
    auto scheduler = base::Scheduler::Current();
    scheduler ? scheduler->Post(update) : update();
}

// Asking the language

void OutliningManager::UpdateAll() {
    if (activeMode == OutliningMode::Automatic && outliner) Update({snapshot->TextRange()});
}

// Needs an outliner and a Batch around it. All ranges draw on one budget, and what it does not
// cover goes to the thread pool.
void OutliningManager::Update(std::vector<TextRange> changedRanges) {
    auto source = outliner->GetOutliningSource(snapshot);
    if (!source) return;
    int32_t budget = base::Scheduler::Current() ? MostToWaitFor : std::numeric_limits<int32_t>::max();
    for (const TextRange& range : changedRanges) {
        // A quote or the start of a comment changes the rest of its line as well.
        auto lines = snapshot->Lines();
        // The range grows to whole lines, but by 10 to 5'000 characters on each side. For a change
        // from 12'000 to 12'005 in a line from 11'995 to 12'008, the result is 11'990 to 12'015; a
        // line from 11'950 to 12'040 is taken as it is.
        int32_t start = lines[lines.IndexOf(range.startOffset)].StartOffset();
        int32_t end = lines[lines.IndexOf(range.endOffset)].EndOffset();
        start =
            std::clamp(start, std::max(0, range.startOffset - PieceLength), std::max(0, range.startOffset - Surroundings));
        end = std::max(std::min(end, range.endOffset + PieceLength), range.endOffset + Surroundings);
        auto rest = UpdateNow(*source, {start, std::min(end, snapshot->Length())}, budget);
        if (!rest.IsNothing()) UpdateLater(std::move(rest));
    }
    // With work still pending, the last piece in the background calls OnUpdated instead.
    if (pending.IsNothing()) OnUpdated();
}

// Starts where the scan can safely pick up the tree, which may be before the change, and answers
// what it did not get to. A budget of 20'000 is enough for four full pieces of 5'000.
OutliningRest OutliningManager::UpdateNow(IOutliningSource& source, const TextRange& changedRange, int32_t& budget) {
    OutliningRest rest{{OutliningScan::FindStart(*tree, changedRange.startOffset), changedRange.endOffset}};
    while (!rest.IsNothing()) {
        auto [start, end] = rest.textRange;
        TextRange piece(start, std::min(end, start + PieceLength));
        if (piece.Length() > budget) return rest;
        // The user's thread does not wait for the lexer. If the tokens are not there yet, the rest
        // is done later.
        if (base::Scheduler::Current()) {
            auto tokens = text::WhenLexed({snapshot, piece.endOffset});
            if (!tokens.IsCompleted()) return rest;
        }
        budget -= piece.Length();
        auto actions = OutliningActions::Collect(source, piece, std::numeric_limits<size_t>::max());
        rest = OutliningScan::Run(*tree, actions, std::move(rest));
    }
    return rest;
}

void OutliningManager::UpdateLater(OutliningRest rest) {
    {
        std::lock_guard guard(lock);
        // An empty rest changes nothing here; it only makes sure that somebody works on what is
        // pending.
        if (pending.IsNothing()) {
            pending = std::move(rest);
        } else if (!rest.IsNothing()) {
            // What was compared in between says little about what follows.
            int32_t start = std::min(pending.textRange.startOffset, rest.textRange.startOffset);
            // Begins at the earlier of the two starts and goes to the end: 300 and 800 become one
            // scan from about 300.
            pending = {{OutliningScan::FindStart(*tree, start), tree->Length()}};
        }
        // Whoever is at work on a piece begins it anew.
        ++request;
        // Whoever is updating already will find the new work by itself, so a second worker is not
        // started.
        if (pending.IsNothing() || isUpdating) return;
    }
    // Only a weak reference, so waiting work does not keep the manager alive.
    auto update = [self = WeakRefTo(this)] {
        if (auto manager = self.lock()) manager->UpdatePieces(std::numeric_limits<int>::max());
    };
    base::RunOnThreadPool(update).Forget();
}

// Does up to the given number of pieces. True means that the caller need not do more, either
// because nothing is left or because another thread is at it; false means that pieces remain and
// nobody works on them.
bool OutliningManager::UpdatePieces(int maximumCount) {
    {
        std::lock_guard guard(lock);
        // The flag admits one worker at a time. Each way out has to clear it, or no update would
        // ever start again.
        if (std::exchange(isUpdating, true)) return true;
    }
    Ref<IOutliningSource> source;
    int sourceRequest = -1;
    try {
        while (UpdateNextPiece(source, sourceRequest)) {
            // When the thread pool is ending, the worker stops after the current piece.
            if (--maximumCount > 0 && !base::IsThreadPoolEnding()) continue;
            std::lock_guard guard(lock);
            isUpdating = false;
            return false;
        }
        return true;
    } catch (...) {
        std::lock_guard guard(lock);
        isUpdating = false;
        // Dropped, so that an outliner that throws is not asked about the same text over and over.
        pending = {};
        throw;
    }
}

// Copies the state under the lock, asks the language without it, and applies the answer in a
// Batch. The source is kept from piece to piece as long as the request number stays the same.
bool OutliningManager::UpdateNextPiece(Ref<IOutliningSource>& source, int& sourceRequest) {
    OutliningRest rest;
    Ref<text::TextSnapshot> askedSnapshot;
    Ref<IOutliner> askedOutliner;
    int askedRequest;
    {
        std::lock_guard guard(lock);
        // The mode or the outliner may have changed since the work was ordered, and then there is
        // nothing to do.
        if (activeMode != OutliningMode::Automatic || !outliner) pending = {};
        isUpdating = !pending.IsNothing();
        if (!isUpdating) return false;
        rest = pending;
        askedSnapshot = snapshot;
        askedOutliner = outliner;
        askedRequest = request;
    }

    // Nobody waits for what takes long.
    if (std::exchange(sourceRequest, askedRequest) != askedRequest || !source)
        source = askedOutliner->GetOutliningSource(askedSnapshot);
    OutliningActions actions;
    if (source) {
        bool readsText = askedOutliner->UpdateTrigger() == AutomaticOutliningUpdateTrigger::TextChanged;
        auto [start, end] = rest.textRange;
        // Only outliners that go by the text get a piece of it. Others are asked about the whole
        // rest, and the number of actions is their limit.
        if (readsText) end = std::min(end, start + BackgroundPieceLength);
        actions = OutliningActions::Collect(*source, {start, end}, PieceActionCount);
    }

    Batch batch(*this);
    // The text or the work changed in the meantime, so the answer is thrown away. True makes the
    // worker go round again with the new state.
    if (request != askedRequest) return true;
    // Without a source the work counts as done, but OnUpdated is not called, so the default folds
    // are still due at the next update.
    pending = source ? OutliningScan::Run(*tree, actions, std::move(rest)) : OutliningRest();
    isUpdating = !pending.IsNothing();
    if (!isUpdating && source) OnUpdated();
    return isUpdating;
}

// Runs when the regions are complete. Remembered folds come last, so they also close regions that
// the steps before left open. Each request is cleared as it is carried out and applies once.
void OutliningManager::OnUpdated() {
    if (std::exchange(requiresDefaultCollapse, false)) {
        SetCollapsedNodes(
            [](const auto& node) { return node.definition->IsDefaultCollapsed() ? std::optional(true) : std::nullopt; });
    }
    if (std::exchange(requiresDefinitionsOnly, false)) FoldImplementations();
    OutliningTreeWalker walker(*tree);
    for (int32_t offset : std::exchange(rememberedFolds, {})) {
        if (offset < 0 || offset >= tree->Length()) continue;
        walker.MoveTo(offset);
        // A fold returns only if a region starts at exactly its offset; otherwise it is forgotten.
        if (walker.StartsAt(offset)) tree->SetIsCollapsed(walker.Node(), true, walker.Range());
    }
}

// Folds that outlive their regions

/// How many characters two texts have in common, from the start or from the end.
static int32_t GetCommonLength(const text::StringTree& one, const text::StringTree& other, bool fromEnd, int32_t limit) {
    // Goes from run to run of both trees, since the characters are stored in pieces. If the runs
    // have 8 and 5 characters left, 5 are compared before new runs are fetched.
    int32_t length = 0;
    while (length < limit) {
        auto [first, second] = std::pair(one.RunAt(fromEnd ? one.Length() - length - 1 : length),
                                         other.RunAt(fromEnd ? other.Length() - length - 1 : length));
        int32_t count = fromEnd ? std::min(one.Length() - length - first.start, other.Length() - length - second.start)
                                : std::min(first.End(), second.End()) - length;
        for (count = std::min(count, limit - length); count > 0; --count, ++length) {
            int32_t firstOffset = (fromEnd ? one.Length() - length - 1 : length) - first.start;
            int32_t secondOffset = (fromEnd ? other.Length() - length - 1 : length) - second.start;
            if (first.characters[static_cast<size_t>(firstOffset)] != second.characters[static_cast<size_t>(secondOffset)])
                return length;
        }
    }
    return length;
}

/// A file that was read again is mostly the same, and a change in many places leaves most of the text alone.
void OutliningManager::RememberFolds(const text::TextSnapshotChangedEventArgs& arguments) {
    // After the change before this one, the regions may not have been there again yet.
    std::vector<int32_t> folds = std::exchange(rememberedFolds, {});
    // These folds lost their text in an earlier change.
    std::erase(folds, text::TextRange::Deleted.startOffset);
    OutliningTreeWalker walker(*tree);
    while (walker.AdvanceToNextNode(false)) {
        if (walker.Node().isCollapsed) folds.push_back(walker.StartOffset());
    }
    // Only automatic outlining brings the regions back, so in other modes there is nothing to wait
    // for.
    if (folds.empty() || activeMode != OutliningMode::Automatic) return;

    const text::StringTree& oldText = arguments.oldSnapshot->TextData();
    const text::StringTree& newText = arguments.newSnapshot->TextData();
    bool isReplaced = arguments.textChange->LastTextReplacementOperationIndex() >= 0;
    int32_t shorter = std::min(oldText.Length(), newText.Length());
    int32_t prefix = isReplaced ? GetCommonLength(oldText, newText, false, shorter) : 0;
    // The suffix may only use what the prefix left, so the two cannot overlap: for "aaa" and "aa"
    // the prefix is 2 and the suffix 0.
    int32_t suffix = isReplaced ? GetCommonLength(oldText, newText, true, shorter - prefix) : 0;
    for (int32_t fold : folds) {
        if (!isReplaced) {
            // Separate operations can be followed through the versions, so each fold goes with its
            // own character.
            TextRange start = TextRange::Translate(*arguments.oldSnapshot->Version(), *arguments.newSnapshot->Version(),
                                                   {fold, fold + 1}, text::TextRangeTrackingModes::DeleteWhenZeroLength);
            if (!start.IsDeleted()) rememberedFolds.push_back(start.startOffset);
        } else if (fold < prefix) {
            rememberedFolds.push_back(fold);
        } else if (fold >= oldText.Length() - suffix) {
            // Folds in the common end move with it: if 100 characters become 110 and the last 30
            // are the same, a fold at 80 goes to 90. One between prefix and suffix is dropped.
            rememberedFolds.push_back(fold + newText.Length() - oldText.Length());
        }
    }
}

}  // namespace veltramond::editor
