#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/text/lexing/tagging/tagger.h"
#include "veltramond/text/model/syntax_language.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace veltramond::text {

/// Finds all taggers of a document that publish one type of tag, and keeps the list right when the language or its services
/// change. Their notices become its own. It keeps the taggers, not the document.
class TagAggregatorBase : public base::Object {
    CLASS(TagAggregatorBase, base::Object)
public:
    using TagsChangedEvent = base::Event<TagAggregatorBase&, const TagsChangedEventArgs&>;

    TagsChangedEvent& TagsChanged() { return tagsChanged; }

protected:
    /// An aggregator for one question need not hear of changes.
    TagAggregatorBase(const base::Type& tagType, const base::Ref<CodeDocument>& document, bool canAttachToEvents)
        : tagType(tagType), document(document), canAttachToEvents(canAttachToEvents) {}

    void OnConstructed() override;
    /// From here on no notice comes in. Workers send them, so each class ends with this before its own members go.
    void StopListening();
    base::Ref<CodeDocument> Document() const { return document.lock(); }
    /// Moves to another document, or to none.
    void AttachDocument(const base::Ref<CodeDocument>& newDocument);
    /// Collects the taggers anew. Any thread may ask for it.
    void Refresh();
    /// A service or the language has changed, on any thread.
    virtual void OnServicesChanged() { Refresh(); }

    /// The taggers that there should be now; null entries are ignored.
    virtual std::vector<base::Ref<Tagger>> GetTaggers() const;
    /// Whether it matters that a service joined or left the language.
    virtual bool IsRefreshRequired(const base::Ref<base::Object>& service) const;
    virtual void OnTagsChanged(const TagsChangedEventArgs& arguments) { tagsChanged.Raise(*this, arguments); }

    /// In the order in which they are asked.
    using Taggers = std::vector<base::Ref<Tagger>>;
    base::Ref<const Taggers> CurrentTaggers() const { return taggers.Load(); }
    /// Whether the ranges may be of this aggregator's document.
    bool IsOfDocument(const TagRequest& request) const;
    const base::Type& TagType() const { return tagType; }

private:
    void AttachLanguage(const base::Ref<SyntaxLanguage>& language);
    void CollectTaggers();
    void Drop(const Tagger& tagger);

    const base::Type& tagType;
    base::WeakRef<CodeDocument> document;
    bool canAttachToEvents;
    base::AtomicRef<const Taggers> taggers{std::make_shared<const Taggers>()};
    std::atomic<int> refreshRequests = 0;
    std::mutex exchanging;  // the taggers; held for no foreign code
    /// Taggers of a language close before the next language is there. What they had said is to be unsaid all the same.
    bool hasDroppedTaggers = false;
    TagsChangedEvent tagsChanged;

    base::Subscription languageChanged;
    base::Subscription serviceAdded;
    base::Subscription serviceRemoved;
    std::vector<base::Subscription> taggerEvents;
};

/// The one source of a document's tags of type T, whoever publishes them.
template <class T>
class TagAggregator : public TagAggregatorBase {
    CLASS(TagAggregator, TagAggregatorBase)
public:
    explicit TagAggregator(const base::Ref<CodeDocument>& document, bool canAttachToEvents = true)
        : TagAggregatorBase(base::TypeOf<T>(), document, canAttachToEvents) {}
    ~TagAggregator() override { this->StopListening(); }

    /// The tags of each tagger in turn, in the tagger's own order. Answers false if the sink had enough.
    bool GetTags(const TagRequest& request, const TagSink<T>& sink) const {
        if (!IsOfDocument(request)) return true;
        // Another list may take their place meanwhile.
        const auto current = CurrentTaggers();
        for (const auto& tagger : *current)
            if (auto* typed = dynamic_cast<ITagger<T>*>(tagger.get()); typed && !typed->GetTags(request, sink)) return false;
        return true;
    }
    /// All tags of a range at once.
    std::vector<TagSnapshotRange<T>> GetTags(const TextSnapshotRange& snapshotRange) const {
        std::vector<TagSnapshotRange<T>> tags;
        GetTags({NormalizedTextSnapshotRangeCollection(snapshotRange)}, [&tags](const TagSnapshotRange<T>& tag) {
            tags.push_back(tag);
            return true;
        });
        return tags;
    }
};

}  // namespace veltramond::text
