#pragma once

#include "veltramond/editor/marks/indicator_tags.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

#include <map>
#include <mutex>

namespace veltramond::editor {

/// Keeps the indicators of one kind, and hands them out as indicators, too. One that is switched on or off is shown at once.
/// Whoever adds some asks the document's indicator manager for it.
template <class T>
class IndicatorTaggerBase : public text::CollectionTagger<T>, public text::ITagger<IIndicatorTag> {
    CLASS(IndicatorTaggerBase, text::CollectionTagger<T>)
public:
    using TagTypes = text::TagTypeList<T, IIndicatorTag>;
    using text::CollectionTagger<T>::GetTags;

    bool GetTags(const text::TagRequest& request, const text::TagSink<IIndicatorTag>& sink) override {
        return GetTagsAs<IIndicatorTag>(request, sink);
    }

protected:
    using text::CollectionTagger<T>::CollectionTagger;

    void OnConstructed() override {
        text::CollectionTagger<T>::OnConstructed();
        collectionChanged = this->CollectionChanged().Subscribe([this](auto&, const auto& change) { FollowTags(change); });
    }

    template <class Tag>
    bool GetTagsAs(const text::TagRequest& request, const text::TagSink<Tag>& sink) {
        text::TagSink<T> each = [&sink](const auto& found) { return sink({found.snapshotRange, found.tag}); };
        return GetTags(request, each);
    }
    /// Before or after the taggers with these keys.
    static text::Ordering Before(std::u16string_view key) { return {std::u16string(key), text::OrderPlacement::Before}; }
    static text::Ordering After(std::u16string_view key) { return {std::u16string(key), text::OrderPlacement::After}; }

private:
    void FollowTags(const base::CollectionChangedEventArgs& change) {
        // They end without the lock: whoever hears of a tag may remove it.
        std::map<Ref<Object>, Subscription> ended;
        std::lock_guard guard(lock);
        if (change.action == base::CollectionChange::Reset) ended.swap(tagChanges);
        for (const Value& item : change.oldItems)
            if (!this->Find(base::As<T>(item.Object()))) ended.insert(tagChanges.extract(item.Object()));
        for (const Value& item : change.newItems) {
            auto tag = base::As<T>(item.Object());
            tagChanges[item.Object()] = tag->PropertyChanged().Subscribe([this](Object& sender, auto&) { Tell(sender); });
        }
    }
    void Tell(const Object& tag) {
        auto document = this->Document();
        if (!document) return;
        for (auto& place : this->AllTags(&tag))
            this->OnTagsChanged({place.versionRange.Translate(document->CurrentSnapshot())});
    }

    std::mutex lock;
    std::map<Ref<Object>, Subscription> tagChanges;
    Subscription collectionChanged;
};

/// The same for indicators that give their text another look.
template <class T>
class IndicatorClassificationTaggerBase : public IndicatorTaggerBase<T>, public text::ITagger<text::IClassificationTag> {
    CLASS(IndicatorClassificationTaggerBase, IndicatorTaggerBase<T>)
public:
    using TagTypes = text::TagTypeList<T, IIndicatorTag, text::IClassificationTag>;
    using IndicatorTaggerBase<T>::GetTags;

    bool GetTags(const text::TagRequest& request, const text::TagSink<text::IClassificationTag>& sink) override {
        return this->template GetTagsAs<text::IClassificationTag>(request, sink);
    }

protected:
    using IndicatorTaggerBase<T>::IndicatorTaggerBase;
};

class BookmarkIndicatorTagger final : public IndicatorTaggerBase<BookmarkIndicatorTag> {
    CLASS(BookmarkIndicatorTagger, IndicatorTaggerBase<BookmarkIndicatorTag>)
public:
    explicit BookmarkIndicatorTagger(const Ref<text::CodeDocument>& document)
        : IndicatorTaggerBase(std::u16string(text::TaggerKeys::BookmarkIndicator), {After(text::TaggerKeys::Token)},
                              document) {}
};

class BreakpointIndicatorTagger final : public IndicatorClassificationTaggerBase<BreakpointIndicatorTag> {
    CLASS(BreakpointIndicatorTagger, IndicatorClassificationTaggerBase<BreakpointIndicatorTag>)
public:
    explicit BreakpointIndicatorTagger(const Ref<text::CodeDocument>& document)
        : IndicatorClassificationTaggerBase(std::u16string(text::TaggerKeys::BreakpointIndicator),
                                            {After(text::TaggerKeys::FindMatchHighlight), Before(text::TaggerKeys::Token),
                                             Before(text::TaggerKeys::BookmarkIndicator)},
                                            document) {}
};

class CurrentStatementIndicatorTagger final : public IndicatorClassificationTaggerBase<CurrentStatementIndicatorTag> {
    CLASS(CurrentStatementIndicatorTagger, IndicatorClassificationTaggerBase<CurrentStatementIndicatorTag>)
public:
    explicit CurrentStatementIndicatorTagger(const Ref<text::CodeDocument>& document)
        : IndicatorClassificationTaggerBase(
              std::u16string(text::TaggerKeys::CurrentStatementIndicator),
              {After(text::TaggerKeys::FindMatchHighlight), Before(text::TaggerKeys::BreakpointIndicator),
               Before(text::TaggerKeys::Token), Before(text::TaggerKeys::BookmarkIndicator)},
              document) {}
};

}  // namespace veltramond::editor
