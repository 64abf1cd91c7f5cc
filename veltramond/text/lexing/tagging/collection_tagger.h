#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/text/lexing/tagging/tagger.h"
#include "veltramond/text/lexing/tagging/tracked_tags.h"

#include <mutex>
#include <optional>
#include <span>

namespace veltramond::text {

/// What a collection tagger does whatever its tags are. Any thread may change them; the handlers of the notices run on that
/// thread, after the tagger has released its lock.
class CollectionTaggerBase : public Tagger, public base::INotifyCollectionChanged {
    CLASS(CollectionTaggerBase, Tagger)
public:
    /// While it lives, TagsChanged waits. The end of the outermost batch tells of all changes at once.
    class Batch {
    public:
        explicit Batch(CollectionTaggerBase& tagger);
        ~Batch();
        Batch(const Batch&) = delete;

    private:
        CollectionTaggerBase& tagger;
    };
    Batch CreateBatch() { return Batch(*this); }

    int32_t Count() const;
    void Clear();

    /// The items are the tags. That a tag left because its text is gone is told here only.
    INotifyCollectionChanged::Event& CollectionChanged() override { return collectionChanged; }

protected:
    using AnyTag = base::Ref<base::Object>;
    using AnyTagRange = TagVersionRange<base::Object>;
    using Match = std::function<bool(const AnyTagRange&)>;

    using Tagger::Tagger;
    /// Tags belong to the text of their document, so the tagger moves without them.
    void ChangeDocument(const base::Ref<CodeDocument>& newDocument) override;

    void AddTag(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes, const AnyTag& tag);
    int32_t RemoveTags(const Match& match, int32_t maxCount);
    /// Removes the tags that have a part of the range; adds the tag when there are none. Answers whether it was added.
    bool ToggleTag(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes, const AnyTag& tag);

    std::vector<AnyTagRange> AllTags() const;
    std::vector<AnyTagRange> AllTags(const TextSnapshotRange& snapshotRange);
    /// The places of one tag.
    std::vector<AnyTagRange> AllTags(const base::Object* tag) const;
    std::vector<TagSnapshotRange<base::Object>> FindTags(const TextSnapshotRange& snapshotRange);
    std::optional<AnyTagRange> FindNextTag(const TextSnapshotOffset& snapshotOffset, bool searchUp, bool canWrap,
                                           const Match& filter);

private:
    /// What is to be told once the lock is released.
    struct Notices {
        std::vector<base::CollectionChangedEventArgs> collectionChanges;
        TextSnapshotRange changedRange;
    };
    AnyTagRange TagRangeAt(int32_t index) const;
    /// Calls the function for each tag that has a part of the range, once those are gone whose text is.
    void ForEachIn(const TextSnapshotRange& snapshotRange,
                   const std::function<void(int32_t index, const TextRange& range)>& function);
    void Insert(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes, const AnyTag& tag,
                Notices& notices);
    void Remove(std::span<const int32_t> indices, Notices& notices);
    /// The range of the tags in the document's current snapshot; deleted when the document is gone.
    TextSnapshotRange RangeOf(std::span<const int32_t> indices);
    void Raise(const Notices& notices);
    void RaiseTagsChanged(const TextSnapshotRange& snapshotRange);
    void EndBatch();

    mutable std::recursive_mutex lock;
    mutable TrackedTags tags;  // to look at them moves them to the present text
    int batchLevel = 0;
    TextSnapshotRange pendingRange;
    INotifyCollectionChanged::Event collectionChanged;
};

template <class T>
struct TagSearchOptions {
    bool searchUp = false;
    bool canWrap = false;
    /// Without one, every tag will do.
    std::function<bool(const TagVersionRange<T>&)> filter;
};

/// The base of taggers whose tags are put in by code, such as bookmarks. The tags follow the text through all later edits,
/// and leave when their text is deleted. Functions that are given to it run under its lock.
template <class T>
class CollectionTagger : public CollectionTaggerBase, public ITagger<T> {
    CLASS(CollectionTagger, CollectionTaggerBase)
public:
    using TagTypes = TagTypeList<T>;

    /// A deleted range is an ArgumentException.
    TagVersionRange<T> Add(const TextSnapshotRange& snapshotRange, const base::Ref<T>& tag,
                           TextRangeTrackingModes trackingModes = TextRangeTrackingModes::DeleteWhenZeroLength) {
        AddTag(snapshotRange, trackingModes, base::As<base::Object>(tag));
        return {*snapshotRange.ToVersionRange(trackingModes), tag};
    }
    /// Marks a whole line.
    TagVersionRange<T> Add(const TextSnapshotLine& snapshotLine, const base::Ref<T>& tag) {
        return Add(snapshotLine.SnapshotRange(), tag, LineTrackingModes);
    }

    /// Only the first place of a tag that was added several times.
    bool Remove(const base::Ref<T>& tag) { return RemoveTags(IsTag(tag), 1) > 0; }
    template <class Predicate>
    int32_t RemoveAll(const Predicate& match) {
        return RemoveTags([&match](const AnyTagRange& range) { return match(Typed(range)); },
                          std::numeric_limits<int32_t>::max());
    }

    /// Removes whatever tags have a part of the range; adds the tag when there are none. Answers what was added.
    std::optional<TagVersionRange<T>> Toggle(
        const TextSnapshotRange& snapshotRange, const base::Ref<T>& tag,
        TextRangeTrackingModes trackingModes = TextRangeTrackingModes::DeleteWhenZeroLength) {
        if (!ToggleTag(snapshotRange, trackingModes, base::As<base::Object>(tag))) return std::nullopt;
        return TagVersionRange<T>{*snapshotRange.ToVersionRange(trackingModes), tag};
    }
    std::optional<TagVersionRange<T>> Toggle(const TextSnapshotLine& snapshotLine, const base::Ref<T>& tag) {
        return Toggle(snapshotLine.SnapshotRange(), tag, LineTrackingModes);
    }

    /// The place of a tag.
    std::optional<TagVersionRange<T>> Find(const base::Ref<T>& tag) const {
        auto places = AllTags(base::As<base::Object>(tag).get());
        return places.empty() ? std::nullopt : std::optional(Typed(places.front()));
    }
    /// The nearest tag that starts behind the offset, or before it.
    std::optional<TagVersionRange<T>> FindNext(const TextSnapshotOffset& snapshotOffset,
                                               const TagSearchOptions<T>& options = {}) {
        Match filter;
        if (options.filter) filter = [&options](const AnyTagRange& range) { return options.filter(Typed(range)); };
        auto found = FindNextTag(snapshotOffset, options.searchUp, options.canWrap, filter);
        return found ? std::optional(Typed(*found)) : std::nullopt;
    }
    /// The nearest tag that starts behind the line, or before it.
    std::optional<TagVersionRange<T>> FindNext(const TextSnapshotLine& snapshotLine,
                                               const TagSearchOptions<T>& options = {}) {
        int32_t offset = options.searchUp ? snapshotLine.StartOffset() : snapshotLine.EndOffset();
        return FindNext(TextSnapshotOffset(snapshotLine.Snapshot(), offset), options);
    }
    /// All tags, in order of insertion.
    std::vector<TagVersionRange<T>> TagRanges() const { return Typed(AllTags()); }
    /// Those that have a part of the range, also in order of insertion. An empty range or tag counts where it touches.
    std::vector<TagVersionRange<T>> TagRanges(const TextSnapshotRange& snapshotRange) {
        return Typed(AllTags(snapshotRange));
    }

    /// In order of insertion.
    bool GetTags(const TagRequest& request, const TagSink<T>& sink) override {
        for (const auto& snapshotRange : request.snapshotRanges)
            for (const auto& found : FindTags(snapshotRange))
                if (!sink({found.snapshotRange, base::As<T>(found.tag)})) return false;
        return true;
    }

protected:
    using CollectionTaggerBase::CollectionTaggerBase;

private:
    static constexpr auto LineTrackingModes =
        TextRangeTrackingModes::LineBased | TextRangeTrackingModes::DeleteWhenSurrounded;

    static TagVersionRange<T> Typed(const AnyTagRange& range) { return {range.versionRange, base::As<T>(range.tag)}; }
    static std::vector<TagVersionRange<T>> Typed(const std::vector<AnyTagRange>& ranges) {
        std::vector<TagVersionRange<T>> typed;
        typed.reserve(ranges.size());
        for (const auto& range : ranges) typed.push_back(Typed(range));
        return typed;
    }
    static auto IsTag(const base::Ref<T>& tag) {
        return [tag = base::As<base::Object>(tag)](const AnyTagRange& range) { return range.tag == tag; };
    }
};

}  // namespace veltramond::text
