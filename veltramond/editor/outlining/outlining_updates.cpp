// How the regions follow the text, and what the language says about it.
#include "veltramond/base/thread_pool.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/text/lexing/tagging/tag_aggregator.h"
#include "veltramond/text/model/text_difference.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

namespace veltramond::editor {

using text::TextRange;

/// So many characters are gone through while the user waits.
static constexpr int32_t MostToWaitFor = 20'000;
/// A piece of work holds up others who want the regions: at most a few milliseconds.
static constexpr int32_t PieceLength = 5'000;
// UpdateNextPiece applies this only for outliners that follow text changes. For the others a piece
// reaches to the end of the pending text, and PieceActionCount is its limit.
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
    // Token tags are held exactly as long as the outliner reacts to text changes. The subscription
    // is dropped before the aggregator it belongs to is replaced.
    if (dependsOnTokens != (tokenTags != nullptr)) {
        tokensChanged = {};
        tokenTags = dependsOnTokens ? Make<text::TagAggregator<text::ITokenTag>>(source) : nullptr;
    }
    if (tokenTags && !tokensChanged.IsActive()) {
        tokensChanged = tokenTags->TagsChanged().Subscribe(
            [this](auto&, const text::TagsChangedEventArgs& arguments) { OnTokensChanged(arguments.snapshotRange); });
    }
    // The former outliner is replaced under the lock because UpdateNextPiece copies it on a
    // background thread.
    std::lock_guard guard(lock);
    outliner = std::move(found);
}

// Callers hold a Batch, as the mode and the outliner may change on another thread.
bool OutliningManager::IsUpdatedBy(AutomaticOutliningUpdateTrigger trigger) const {
    return activeMode == OutliningMode::Automatic && outliner && outliner->UpdateTrigger() == trigger;
}

// What happens to the document

void OutliningManager::OnTextChanged(const text::TextSnapshotChangedEventArgs& arguments) {
    Batch batch(*this);
    // Whoever heard of parse data before this may have edited the text again, which was told at once.
    if (!snapshot->Version()->IsBefore(*arguments.newSnapshot->Version())) return;
    // The tree can follow an edit only from the version it stands at. If the event starts
    // elsewhere, its operations do not fit the tree's offsets.
    bool isNextChange = snapshot->Version() == arguments.oldSnapshot->Version();
    const auto& operations = arguments.textChange->Operations();
    bool isReplaced = arguments.textChange->LastTextReplacementOperationIndex() >= 0;
    std::vector<TextRange> changedRanges;
    // A change of 250 operations is still followed, one of 251 leads to a reset.
    if (isReplaced || !isNextChange || operations.size() > MostOperationsToFollow) {
        // Has to come before Reset, as it walks the tree while its offsets are still those of the
        // old snapshot.
        if (isNextChange) RememberFolds(arguments);
        Reset(arguments.newSnapshot);
        if (arguments.textChange->LastProgrammaticTextReplacementIndex() >= 0) requiresDefaultCollapse = true;
        changedRanges.push_back(snapshot->TextRange());
    } else {
        // What another program has written is no reason to unfold it.
        bool keepsFolds = arguments.textChange->Type() == text::TextChangeTypes::ReloadFile;
        // Turns all folds into one-character marks. Follow unfolds the regions it touches,
        // FollowFolds carries the marks through the same operations, and RestoreFolds folds what
        // still matches.
        if (keepsFolds) RememberFolds();
        // Ranges collected earlier must move through each later operation, so that all of them end
        // up in offsets of the new snapshot. With a range at 10 to 15, an insertion of 3
        // characters at 0 makes it 13 to 18.
        auto follow = [](TextRange& range, const auto& operation) {
            if (range.IsDeleted()) return;
            TextRange::AdjustForTextChangeOperation(range, operation, text::TextRangeTrackingModes::ExpandBothEdges);
        };
        const auto* newVersion = arguments.newSnapshot->Version().get();
        // Undoing merged changes passes through several versions: each knows what it moves.
        for (const auto* version = arguments.oldSnapshot->Version().get(); version != newVersion;
             version = version->Next()) {
            // Regions in moved text are looked up before the operations of this version run, since
            // afterwards the tree no longer has them at their old place.
            std::vector<MovedRegion> movedRegions;
            for (const auto& moved : version->MovedTexts())
                std::ranges::move(FindRegions(moved), std::back_inserter(movedRegions));
            for (const auto& operation : version->Operations()) {
                // Everything that holds offsets goes through the operations in step: changed
                // ranges, pending work, lost folds and the tree. The range that this operation
                // yields is added last, so it is not moved by its own operation.
                for (TextRange& range : changedRanges) follow(range, operation);
                follow(pending.textRange, operation);
                FollowFolds(operation);
                changedRanges.push_back(tree->Follow(operation, activeMode == OutliningMode::Automatic));
            }
            RestoreRegions(std::move(movedRegions));
        }
        if (keepsFolds) RestoreFolds(false);
        snapshot = arguments.newSnapshot;
        // Makes UpdateNextPiece discard actions that it is collecting from the former snapshot.
        ++request;
        // A continued rest does not outlast an edit. UpdateLater puts a fresh one in its place,
        // from a start that FindStart chooses up to the end of the text.
        if (pending.isContinued) UpdateLater({{pending.textRange.startOffset, snapshot->Length()}});
    }
    if (IsUpdatedBy(AutomaticOutliningUpdateTrigger::TextChanged)) Update(std::move(changedRanges));
    // Parse data for a newer text came before the change itself was told. Now that the snapshot
    // has caught up, the whole text is queued.
    if (std::exchange(hasParseDataToCome, false)) UpdateLater({snapshot->TextRange()});
}

void OutliningManager::OnParseDataChanged() {
    {
        Batch batch(*this);
        if (!IsUpdatedBy(AutomaticOutliningUpdateTrigger::ParseDataChanged)) return;
        // A next version means that the text is already ahead of the tree. The flag leaves the
        // work to OnTextChanged.
        hasParseDataToCome = snapshot->Version()->Next() != nullptr;
        if (hasParseDataToCome) return;
        // Replaces pending work instead of merging with it, because new parse data can change
        // regions anywhere. The new request number stops a piece that is under way.
        ++request;
        pending = {snapshot->TextRange()};
    }
    // The parser's thread has time. On that of the user, the first piece is done at once, which mostly is all.
    bool mayTakeLong = !base::Scheduler::Current();
    // False means that the allowed pieces are used up and work is left. The empty rest adds
    // nothing to pending, but starts the thread pool on it.
    if (!UpdatePieces(mayTakeLong ? std::numeric_limits<int>::max() : 1)) UpdateLater({});
}

void OutliningManager::OnLanguageChanged() {
    // Subscribes before the outliner is looked up, so that a service that arrives in between is
    // still noticed.
    FollowServices();
    OnOutlinerChanged();
}

void OutliningManager::FollowServices() {
    auto language = Document()->Language();
    auto follow = [this](auto&, const text::ServiceLocator::ServiceEventArgs& arguments) {
        // Services other than outliners are ignored, and so are events that come when the document
        // is gone.
        if (base::As<IOutliner>(arguments.item) && Document()) OnOutlinerChanged();
    };
    serviceAdded = language->ServiceAdded().Subscribe(follow);
    serviceRemoved = language->ServiceRemoved().Subscribe(follow);
}

void OutliningManager::OnOutlinerChanged() {
    FindOutliner();
    {
        Batch batch(*this);
        // Folds of the former outliner must not be restored on regions of the new one. Folding
        // starts again from the defaults, which OnUpdated applies.
        lostFolds.clear();
        Reset(snapshot);
        requiresDefaultCollapse = true;
    }
    auto formerMode = ActiveMode();
    UpdateActiveMode();
    Batch batch(*this);
    if (activeMode == formerMode) UpdateAll();
}

/// A view may be in the middle of drawing when it finds out that tokens have changed.
void OutliningManager::OnTokensChanged(const text::TextSnapshotRange& snapshotRange) {
    // Lexers tell of tokens on their own thread, also while the manager is being destroyed.
    auto update = [self = weak_from_this(), snapshotRange] {
        // The locked reference keeps the manager alive until the update is done. If it is gone
        // already, nothing happens.
        auto manager = std::static_pointer_cast<OutliningManager>(self.lock());
        if (!manager) return;
        Batch batch(*manager);
        // The text may have changed since the tokens were reported, so the range is first brought
        // to the tree's version. The trigger is checked at this point too, as the outliner may
        // have been replaced while the call was posted.
        TextRange range = manager->ToTree(snapshotRange, text::TextRangeTrackingModes::ExpandBothEdges);
        if (range.IsDeleted() || !manager->IsUpdatedBy(AutomaticOutliningUpdateTrigger::TextChanged)) return;
        base::Scheduler::Current() ? manager->Update({range}) : manager->UpdateLater({range});
    };
    auto scheduler = base::Scheduler::Current();
    // Posting lets the current drawing finish first. On a thread without a scheduler the call runs
    // at once and merely queues work.
    scheduler ? scheduler->Post(update) : update();
}

// Asking the language

void OutliningManager::UpdateAll() {
    if (activeMode == OutliningMode::Automatic && outliner) Update({snapshot->TextRange()});
}

// Needs an outliner, which callers check. The ranges must be in offsets of the current snapshot.
void OutliningManager::Update(std::vector<TextRange> changedRanges) {
    auto source = outliner->GetOutliningSource(snapshot);
    if (!source) return;
    // One budget serves all ranges together. When it is spent, what remains of each goes to
    // UpdateLater.
    int32_t budget = base::Scheduler::Current() ? MostToWaitFor : std::numeric_limits<int32_t>::max();
    for (const TextRange& range : changedRanges) {
        // A quote or the start of a comment changes the rest of its line as well.
        auto lines = snapshot->Lines();
        // The range grows to whole lines, but by at least 10 and at most 5,000 characters on each
        // side. A change at 100 to 105 in a line from 80 to 140 gives 80 to 140. A change at
        // 30,000 to 30,001 in one line of 50,000 gives 25,000 to 35,001.
        int32_t start = lines[lines.IndexOf(range.startOffset)].StartOffset();
        int32_t end = lines[lines.IndexOf(range.endOffset)].EndOffset();
        start =
            std::clamp(start, std::max(0, range.startOffset - PieceLength), std::max(0, range.startOffset - Surroundings));
        end = std::max(std::min(end, range.endOffset + PieceLength), range.endOffset + Surroundings);
        auto rest = UpdateNow(*source, {start, std::min(end, snapshot->Length())}, budget);
        if (!rest.IsNothing()) UpdateLater(std::move(rest));
    }
    // Folds are restored only when the regions are complete. With work pending, UpdateNextPiece
    // calls OnUpdated after the last piece.
    if (pending.IsNothing()) OnUpdated();
}

OutliningRest OutliningManager::UpdateNow(IOutliningSource& source, const TextRange& changedRange, int32_t& budget) {
    // The loop ends when Compare leaves nothing, which need not be at the end of the changed
    // range.
    OutliningRest rest{{OutliningScan::FindStart(*tree, changedRange.startOffset), changedRange.endOffset}};
    while (!rest.IsNothing()) {
        auto [start, end] = rest.textRange;
        TextRange piece(start, std::min(end, start + PieceLength));
        // A piece that does not fit is not begun, so the rest goes back as it stands. A full
        // budget of 20,000 covers four pieces of 5,000.
        if (piece.Length() > budget) return rest;
        if (base::Scheduler::Current()) {
            // The user's thread does not wait for the lexer. If tokens are missing up to the end
            // of the piece, the background takes over.
            auto tokens = text::WhenLexed({snapshot, piece.endOffset});
            if (!tokens.IsCompleted()) return rest;
        }
        budget -= piece.Length();
        auto actions = OutliningActions::Collect(source, piece, std::numeric_limits<size_t>::max());
        rest = Compare(actions, std::move(rest));
    }
    return rest;
}

void OutliningManager::UpdateLater(OutliningRest rest) {
    {
        std::lock_guard guard(lock);
        // With work already pending, the two are merged into one rest from the earlier start to
        // the end of the text. For starts at 300 and 100, FindStart is asked about 100.
        if (pending.IsNothing()) {
            pending = std::move(rest);
        } else if (!rest.IsNothing()) {
            // What was compared in between says little about what follows.
            int32_t start = std::min(pending.textRange.startOffset, rest.textRange.startOffset);
            pending = {{OutliningScan::FindStart(*tree, start), tree->Length()}};
        }
        // Whoever is at work on a piece begins it anew.
        ++request;
        // Whoever is updating reads pending again before its next piece, so a second worker is not
        // needed.
        if (pending.IsNothing() || isUpdating) return;
    }
    auto update = [self = WeakRefTo(this)] {
        if (auto manager = self.lock()) manager->UpdatePieces(std::numeric_limits<int>::max());
    };
    base::RunOnThreadPool(update).Forget();
}

bool OutliningManager::UpdatePieces(int maximumCount) {
    {
        std::lock_guard guard(lock);
        // The flag admits one worker at a time. True tells the caller that there is nothing left
        // for it to do, either because the work is done or because another thread has it.
        if (std::exchange(isUpdating, true)) return true;
    }
    Ref<IOutliningSource> source;
    int sourceRequest = -1;
    try {
        while (UpdateNextPiece(source, sourceRequest)) {
            if (--maximumCount > 0 && !base::IsThreadPoolEnding()) continue;
            std::lock_guard guard(lock);
            // Clearing the flag while work is pending lets a later UpdateLater start a new worker.
            isUpdating = false;
            return false;
        }
        return true;
    } catch (...) {
        std::lock_guard guard(lock);
        isUpdating = false;
        // Work that threw is dropped, so that the next update does not run into the same failure
        // with it.
        pending = {};
        throw;
    }
}

bool OutliningManager::UpdateNextPiece(Ref<IOutliningSource>& source, int& sourceRequest) {
    OutliningRest rest;
    Ref<text::TextSnapshot> askedSnapshot;
    Ref<IOutliner> askedOutliner;
    int askedRequest;
    {
        std::lock_guard guard(lock);
        if (activeMode != OutliningMode::Automatic || !outliner) pending = {};
        isUpdating = !pending.IsNothing();
        if (!isUpdating) return false;
        // Copies are taken so that the outliner can be asked without the lock. The request number
        // tells afterwards whether they are still current.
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
        // The limit applies where the source reads text. Otherwise the whole rest is asked for at
        // once, and the action count ends the piece.
        if (readsText) end = std::min(end, start + BackgroundPieceLength);
        actions = OutliningActions::Collect(*source, {start, end}, PieceActionCount);
    }

    Batch batch(*this);
    // The actions belong to a state that has passed. True makes the caller go round again with the
    // current pending work, and isUpdating stays set meanwhile.
    if (request != askedRequest) return true;
    // Without a source there is nothing to compare, so the pending work ends here and OnUpdated is
    // not called.
    pending = source ? Compare(actions, std::move(rest)) : OutliningRest();
    isUpdating = !pending.IsNothing();
    if (!isUpdating && source) OnUpdated();
    return isUpdating;
}

OutliningRest OutliningManager::Compare(const OutliningActions& actions, OutliningRest changedText) {
    auto rest = OutliningScan::Run(*tree, actions, std::move(changedText));
    // The folds are kept here because the regions may be found again later. FollowFolds moves them
    // with edits until RestoreFolds matches them.
    std::ranges::move(tree->TakeLostFolds(), std::back_inserter(lostFolds));
    return rest;
}

bool OutliningManager::IsParsed() const {
    auto source = Document();
    if (!source || outliner->UpdateTrigger() != AutomaticOutliningUpdateTrigger::ParseDataChanged) return true;
    auto parsed = base::As<text::parsing::IParseErrorProvider>(source->ParseData());
    auto parsedText = parsed ? parsed->Snapshot() : nullptr;
    // Parse data older than the last reset says nothing about the present regions. With a reset at
    // version 7, data for version 6 is too old and data for 7 will do.
    return !parsedText || parsedText->Version()->Number() >= resetVersion;
}

void OutliningManager::OnUpdated() {
    // Returning before the flags are read keeps the default folding and the lost folds for a later
    // update.
    if (!IsParsed()) return;
    if (std::exchange(requiresDefaultCollapse, false)) {
        OutliningTreeWalker walker(*tree);
        // Regions inside folded ones are visited too, so nested defaults are folded as well.
        while (walker.AdvanceToNextNode(false)) {
            if (!walker.Node().definition->IsDefaultCollapsed()) continue;
            tree->SetIsCollapsed(walker.Node(), true, walker.Range());
            walker.Node().isFoldedByDefault = true;
        }
    }
    if (std::exchange(requiresDefinitionsOnly, false)) FoldImplementations();
    // Comes last, so that remembered folds are applied on top of the default folding.
    RestoreFolds(true);
}

// Folds that outlive their regions

void OutliningManager::FollowFolds(const text::TextChangeRangedOperation& operation) {
    // An edit at 15 removes a fold of 10 to 20, while one at 10 or 20 does not count as inside. A
    // fold of one character has no inside, so it stays unless that character goes.
    std::erase_if(lostFolds, [&](LostFold& fold) {
        // Whoever edits the text wants to see it.
        bool isInside =
            fold.textRange.startOffset < operation.StartOffset() && operation.StartOffset() < fold.textRange.endOffset;
        if (isInside) return true;
        // The first character is followed on its own because a fold is found again by its start.
        // Without that character the fold goes, even if the rest of its text remains.
        TextRange first(fold.textRange.startOffset, fold.textRange.startOffset + 1);
        constexpr auto Modes = text::TextRangeTrackingModes::DeleteWhenZeroLength;
        TextRange::AdjustForTextChangeOperation(first, operation, Modes);
        TextRange::AdjustForTextChangeOperation(fold.textRange, operation, Modes);
        return first.IsDeleted() || fold.textRange.IsDeleted() || first.startOffset != fold.textRange.startOffset;
    });
}

std::vector<OutliningManager::MovedRegion> OutliningManager::FindRegions(const text::MovedText& moved) {
    std::vector<MovedRegion> regions;
    // Moving 100 to 150 to 300 gives a distance of 200, so a region at 110 to 120 is restored at
    // 310 to 320.
    const int32_t distance = moved.to - moved.from.startOffset;
    // The text may move again before its regions are found anew.
    for (const LostFold& fold : lostFolds) {
        auto [start, end] = fold.textRange;
        if (moved.from.Contains(fold.textRange))
            regions.push_back({{start + distance, end + distance}, fold.definition, true});
    }
    OutliningTreeWalker walker(*tree);
    walker.MoveTo(moved.from.startOffset);
    // The node that MoveTo finds may itself lie in the moved text, so it is looked at before the
    // walker advances. Nodes come in order of their start, which allows the break. Those that
    // reach out of the moved text stay behind.
    do {
        if (walker.IsAtRoot()) continue;
        auto [start, end] = walker.Range();
        if (start >= moved.from.endOffset) break;
        if (start < moved.from.startOffset || end > moved.from.endOffset) continue;
        regions.push_back({{start + distance, end + distance}, walker.Node().definition, walker.Node().isCollapsed});
    } while (walker.AdvanceToNextNode(false));
    return regions;
}

void OutliningManager::RestoreRegions(std::vector<MovedRegion> regions) {
    for (MovedRegion& region : regions) {
        int32_t start = region.textRange.startOffset;
        // In manual mode no outliner would find the region again, so the node is added here.
        // Otherwise only the fold is kept, as a mark at its start, until the language reports the
        // region.
        if (activeMode == OutliningMode::Manual) {
            OutliningTreeWalker walker(*tree);
            walker.AddNode(std::move(region.definition), region.textRange);
            tree->SetIsCollapsed(walker.Node(), region.isCollapsed);
        } else if (region.isCollapsed) {
            lostFolds.push_back({{start, start + 1}, std::move(region.definition)});
        }
    }
}

void OutliningManager::RememberFolds() {
    // Shortened to one character, a fold is no longer dropped by FollowFolds for an edit inside
    // its region.
    for (LostFold& fold : lostFolds) fold.textRange.endOffset = fold.textRange.startOffset + 1;
    OutliningTreeWalker walker(*tree);
    while (walker.AdvanceToNextNode(false)) {
        const auto& node = walker.Node();
        int32_t start = walker.StartOffset();
        if (node.isCollapsed) lostFolds.push_back({{start, start + 1}, node.definition});
    }
}

void OutliningManager::RestoreFolds(bool includesOpenNodes) {
    OutliningTreeWalker walker(*tree);
    std::erase_if(lostFolds, [&](const LostFold& fold) {
        int32_t start = fold.textRange.startOffset;
        // Folds that find no region stay in the list for a later attempt, but those past the end
        // of the text are dropped.
        if (start >= tree->Length()) return true;
        walker.MoveTo(start);
        // Start and key must both match, so that a fold does not land on a region of another kind.
        bool isThere = walker.StartsAt(start) && walker.Node().definition->Key() == fold.definition->Key() &&
                       (includesOpenNodes || !walker.Node().IsOpen());
        if (isThere) tree->SetIsCollapsed(walker.Node(), true, walker.Range());
        return isThere;
    });
}

void OutliningManager::RememberFolds(const text::TextSnapshotChangedEventArgs& arguments) {
    // After the change before this one, the regions may not have been there again yet.
    RememberFolds();
    // Emptying the list matters as its offsets belong to the old text. Only folds that can be
    // translated return, and outside automatic mode none do.
    std::vector<LostFold> folds = std::exchange(lostFolds, {});
    if (folds.empty() || activeMode != OutliningMode::Automatic) return;

    // A whole new text is mostly the same, as when a file is read again.
    bool isReplaced = arguments.textChange->LastTextReplacementOperationIndex() >= 0;
    std::vector<text::TextDifference> differences;
    if (isReplaced) {
        // By the text change alone, all the old text would count as deleted. The differences show
        // which parts are still there.
        differences = text::FindDifferences(arguments.oldSnapshot->TextData(), arguments.newSnapshot->TextData());
    }
    auto translate = [&](const TextRange& first) {
        if (!isReplaced) {
            return TextRange::Translate(*arguments.oldSnapshot->Version(), *arguments.newSnapshot->Version(), first,
                                        text::TextRangeTrackingModes::DeleteWhenZeroLength);
        }
        // Finds the last difference that starts at or before the fold. If old 10 to 12 became new
        // 10 to 15, a fold at 5 stays, one at 11 is deleted, and one at 30 moves by 3 to 33.
        auto behind = std::ranges::upper_bound(differences, first.startOffset, {},
                                               [](const auto& difference) { return difference.oldRange.startOffset; });
        if (behind == differences.begin()) return first;
        const auto& [oldRange, newRange] = *(behind - 1);
        if (first.startOffset < oldRange.endOffset) return TextRange::Deleted;
        int32_t delta = newRange.endOffset - oldRange.endOffset;
        return TextRange(first.startOffset + delta, first.endOffset + delta);
    };
    for (LostFold& fold : folds) {
        fold.textRange = translate(fold.textRange);
        if (!fold.textRange.IsDeleted()) lostFolds.push_back(std::move(fold));
    }
}

}  // namespace veltramond::editor
