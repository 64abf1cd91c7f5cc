/*
 * Keeps tracked tags under one recursive lock and tells listeners of changes once that lock is
 * released. A change gathers its news in a Notices value while it holds the lock; Raise then sends
 * the collection changes first and the changed range last. Inside a batch RaiseTagsChanged holds
 * the range back in pendingRange, while collection changes still go out at once, and EndBatch
 * sends what has gathered when the outermost batch closes. Indices of tags are good only while the
 * lock is held, so finding and using them share one locked block.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"
#include "veltramond/text/model/code_document.h"

#include <numeric>

namespace veltramond::text {

CollectionTaggerBase::Batch::Batch(CollectionTaggerBase& tagger) : tagger(tagger) {
    std::lock_guard guard(tagger.lock);
    ++tagger.batchLevel;
}

CollectionTaggerBase::Batch::~Batch() {
    // A destructor is noexcept by default, so an exception from a handler of TagsChanged would end
    // the program if it left here.
    try {
        tagger.EndBatch();
    } catch (...) {
        base::Log(u"A handler of changed tags failed", std::current_exception());
    }
}

void CollectionTaggerBase::EndBatch() {
    TextSnapshotRange changedRange;
    {
        std::lock_guard guard(lock);
        // Only the outermost end takes the range: from level 2 to 1 changedRange stays deleted and
        // nothing is told. The swap also leaves pendingRange deleted for the next batch.
        if (--batchLevel == 0) std::swap(changedRange, pendingRange);
    }
    if (!changedRange.IsDeleted()) OnTagsChanged({changedRange});
}

int32_t CollectionTaggerBase::Count() const {
    std::lock_guard guard(lock);
    return tags.Count();
}

void CollectionTaggerBase::ChangeDocument(const base::Ref<CodeDocument>& newDocument) {
    if (newDocument) {
        // This has to come before the base class changes the document, since Clear measures the
        // tags in the former one. With a null document the tags stay as they are.
        Clear();
        // A batch goes on in the new document: what it has changed so far is told in this one.
        TextSnapshotRange changedRange;
        {
            std::lock_guard guard(lock);
            std::swap(changedRange, pendingRange);
        }
        if (!changedRange.IsDeleted()) OnTagsChanged({changedRange});
    }
    Tagger::ChangeDocument(newDocument);
}

void CollectionTaggerBase::AddTag(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                                  const AnyTag& tag) {
    if (snapshotRange.IsDeleted()) throw base::ArgumentNullException(u"snapshotRange");
    if (!tag) throw base::ArgumentNullException(u"tag");
    Notices notices;
    {
        std::lock_guard guard(lock);
        Insert(snapshotRange, trackingModes, tag, notices);
    }
    Raise(notices);
}

int32_t CollectionTaggerBase::RemoveTags(const Match& match, int32_t maxCount) {
    Notices notices;
    std::vector<int32_t> indices;
    {
        std::lock_guard guard(lock);
        // The indices ascend, as Remove needs them. The limit ends the walk early: with maxCount 1
        // it stops at the first match.
        for (int32_t index = 0; index < tags.Count() && static_cast<int32_t>(indices.size()) < maxCount; ++index)
            if (match(TagRangeAt(index))) indices.push_back(index);
        Remove(indices, notices);
    }
    Raise(notices);
    return static_cast<int32_t>(indices.size());
}

void CollectionTaggerBase::Clear() {
    constexpr int32_t MaxMeasuredCount = 100;
    Notices notices;
    {
        std::lock_guard guard(lock);
        if (tags.Count() == 0) return;
        if (auto document = Document()) {
            auto snapshot = document->CurrentSnapshot();
            std::vector<int32_t> indices(tags.Count());
            std::iota(indices.begin(), indices.end(), 0);
            // The range has to be measured before tags.Clear(). Up to 100 tags are measured one by
            // one; from 101 on the whole snapshot is reported, which costs less but may name text
            // that had no tag.
            notices.changedRange = tags.Count() > MaxMeasuredCount ? snapshot->SnapshotRange() : RangeOf(indices);
        }
        tags.Clear();
        notices.collectionChanges.emplace_back();
    }
    Raise(notices);
}

bool CollectionTaggerBase::ToggleTag(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                                     const AnyTag& tag) {
    if (snapshotRange.IsDeleted()) throw base::ArgumentNullException(u"snapshotRange");
    if (!tag) throw base::ArgumentNullException(u"tag");
    Notices notices;
    std::vector<int32_t> indices;
    {
        std::lock_guard guard(lock);
        // What FindMeeting yields is narrowed to equal or overlapping ranges; the equality test
        // also catches an empty tag at just the place of an empty range.
        tags.FindMeeting(snapshotRange, [&](int32_t index, const TextRange& range) {
            if (range == snapshotRange.TextRange() || range.OverlapsWith(snapshotRange.TextRange()))
                indices.push_back(index);
        });
        if (indices.empty())
            Insert(snapshotRange, trackingModes, tag, notices);
        else
            Remove(indices, notices);
    }
    Raise(notices);
    return indices.empty();
}

std::vector<CollectionTaggerBase::AnyTagRange> CollectionTaggerBase::AllTags() const {
    std::lock_guard guard(lock);
    // Once, and not each range on its own.
    if (auto document = Document()) tags.MoveTo(document->CurrentSnapshot());
    std::vector<AnyTagRange> all;
    all.reserve(tags.Count());
    for (int32_t index = 0; index < tags.Count(); ++index) all.push_back(TagRangeAt(index));
    return all;
}

std::vector<CollectionTaggerBase::AnyTagRange> CollectionTaggerBase::AllTags(const TextSnapshotRange& snapshotRange) {
    std::vector<AnyTagRange> found;
    ForEachIn(snapshotRange, [&](int32_t index, const TextRange&) { found.push_back(TagRangeAt(index)); });
    return found;
}

std::vector<CollectionTaggerBase::AnyTagRange> CollectionTaggerBase::AllTags(const base::Object* tag) const {
    std::lock_guard guard(lock);
    if (auto document = Document()) tags.MoveTo(document->CurrentSnapshot());
    std::vector<AnyTagRange> places;
    for (int32_t index : tags.Find(tag)) places.push_back(TagRangeAt(index));
    return places;
}

std::vector<TagSnapshotRange<base::Object>> CollectionTaggerBase::FindTags(const TextSnapshotRange& snapshotRange) {
    std::vector<TagSnapshotRange<base::Object>> found;
    ForEachIn(snapshotRange, [&](int32_t index, const TextRange& range) {
        found.push_back({TextSnapshotRange(snapshotRange.Snapshot(), range), tags[index].tag});
    });
    return found;
}

void CollectionTaggerBase::ForEachIn(const TextSnapshotRange& snapshotRange,
                                     const std::function<void(int32_t index, const TextRange& range)>& function) {
    Notices notices;
    {
        std::lock_guard guard(lock);
        const auto& snapshot = snapshotRange.Snapshot();
        if (!tags.Version() || !tags.Version()->IsOfSameDocument(*snapshot->Version())) return;
        tags.MoveTo(snapshot);
        // Removal shifts the indices, so it comes before FindMeeting hands them out. Tags whose
        // text is gone have deleted ranges, so RaiseTagsChanged sends nothing for them and only
        // CollectionChanged tells of them.
        Remove(tags.FindDeleted(), notices);
        tags.FindMeeting(snapshotRange, function);
    }
    Raise(notices);
}

std::optional<CollectionTaggerBase::AnyTagRange> CollectionTaggerBase::FindNextTag(const TextSnapshotOffset& snapshotOffset,
                                                                                   bool searchUp, bool canWrap,
                                                                                   const Match& filter) {
    if (snapshotOffset.IsDeleted()) throw base::ArgumentNullException(u"snapshotOffset");
    std::lock_guard guard(lock);
    const auto& snapshot = snapshotOffset.Snapshot();
    tags.MoveTo(snapshot);

    int32_t best = -1;
    int32_t bestStart = 0;
    // Of tags that start at the same offset, the one that was added first wins.
    auto search = [&](int32_t first, int32_t last) {
        for (int32_t index = 0; index < tags.Count(); ++index) {
            auto range = tags.RangeIn(*snapshot, index);
            if (range.IsDeleted() || range.startOffset < first || range.startOffset > last) continue;
            // Distance is checked before the filter is asked, so the filter, which runs under the
            // lock, sees only tags that could win.
            bool isNearer = best < 0 || (searchUp ? range.startOffset > bestStart : range.startOffset < bestStart);
            if (!isNearer || (filter && !filter(TagRangeAt(index)))) continue;
            best = index;
            bestStart = range.startOffset;
        }
        return best >= 0;
    };
    int32_t offset = snapshotOffset.Offset();
    int32_t length = snapshot->Length();
    // The second search runs only when the first found nothing, so best is still -1 then. With
    // tags starting at 3, 10 and 20, searching down from 10 begins at 11 and finds 20; from 20 it
    // finds nothing and, if it may wrap, searches 0 to 20 and finds 3. A tag that starts at the
    // offset itself is reached only by wrapping.
    bool isFound = searchUp ? search(0, offset - 1) || (canWrap && search(offset, length - 1))
                            : search(offset + 1, length) || (canWrap && search(0, offset));
    return isFound ? std::optional(TagRangeAt(best)) : std::nullopt;
}

CollectionTaggerBase::AnyTagRange CollectionTaggerBase::TagRangeAt(int32_t index) const {
    const auto& item = tags[index];
    return {TextVersionRange(tags.Version(), item.trackedRange, item.trackingModes), item.tag};
}

void CollectionTaggerBase::Insert(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                                  const AnyTag& tag, Notices& notices) {
    tags.Add(snapshotRange, trackingModes, tag);
    int32_t index = tags.Count() - 1;
    notices.changedRange = RangeOf(std::span(&index, 1));
    notices.collectionChanges.push_back(
        {.action = base::CollectionChange::Add, .newItems = {base::Value(tag)}, .newStartingIndex = index});
}

void CollectionTaggerBase::Remove(std::span<const int32_t> indices, Notices& notices) {
    if (indices.empty()) return;
    notices.changedRange = RangeOf(indices);
    if (collectionChanged.HasHandlers()) {
        // Each item is told with the place that it had when those before it were gone.
        int32_t removedCount = 0;
        // The indices must ascend for this: removing 2, 5 and 6 is told at 2, 4 and 4, so a
        // listener that applies the notices one after another ends with the same list.
        for (int32_t index : indices)
            notices.collectionChanges.push_back({.action = base::CollectionChange::Remove,
                                                 .oldItems = {base::Value(tags[index].tag)},
                                                 .oldStartingIndex = index - removedCount++});
    }
    tags.Remove(indices);
}

TextSnapshotRange CollectionTaggerBase::RangeOf(std::span<const int32_t> indices) {
    // The version is followed unchecked, so there must have been a tag: Insert adds before it
    // calls this, and Remove and Clear return early when there is nothing to remove.
    auto document = tags.Version()->Document();
    if (!document) return {};
    auto snapshot = document->CurrentSnapshot();
    tags.MoveTo(snapshot);
    auto covered = TextRange::Deleted;
    // The result is a single range that includes the gaps: tags at 5-8 and 40-42 give 5-42.
    for (int32_t index : indices) covered = TextRange::Union(covered, tags.RangeIn(*snapshot, index));
    return {snapshot, covered};
}

void CollectionTaggerBase::Raise(const Notices& notices) {
    for (const auto& change : notices.collectionChanges) collectionChanged.Raise(*this, change);
    RaiseTagsChanged(notices.changedRange);
}

void CollectionTaggerBase::RaiseTagsChanged(const TextSnapshotRange& snapshotRange) {
    if (snapshotRange.IsDeleted()) return;
    {
        std::lock_guard guard(lock);
        if (batchLevel > 0) {
            // Ranges can be united only within one snapshot, so the waiting one first moves to
            // that of the new change. If it was 10-14 and three characters went in at offset 0, it
            // becomes 13-17, and a change at 30-32 makes it 13-32.
            auto pending = pendingRange.TranslateTo(snapshotRange.Snapshot(), TextRangeTrackingModes::Default);
            pendingRange = {snapshotRange.Snapshot(), TextRange::Union(pending.TextRange(), snapshotRange.TextRange())};
            return;
        }
    }
    OnTagsChanged({snapshotRange});
}

}  // namespace veltramond::text
