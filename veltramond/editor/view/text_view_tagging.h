#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/windows/control_thread.h"
#include "veltramond/text/lexing/tagging/tag_aggregator.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"

#include <functional>
#include <vector>

namespace veltramond::editor {

class TextView;

/// A service through which a language says which taggers each view has for itself, beside those of the document: for tags
/// that depend on the caret, or on what the user searches.
class ITextViewTaggerProvider {
    INTERFACE(ITextViewTaggerProvider)
public:
    virtual ~ITextViewTaggerProvider() = default;
    virtual std::vector<const Type*> TagTypes() const = 0;
    /// A tagger that is an ITagger for the tag type, or null when the provider has none for this view.
    virtual Ref<text::Tagger> GetTagger(const Type& tagType, TextView& view) const = 0;
};

/// Offers taggers of one class. With a singleton key, a view has one of them, kept among its properties.
template <class TaggerClass>
class TextViewTaggerProvider : public Object, public ITextViewTaggerProvider {
    CLASS(TextViewTaggerProvider, Object)
public:
    /// May answer with null.
    using Factory = std::function<Ref<TaggerClass>(TextView&)>;

    explicit TextViewTaggerProvider(Value singletonKey = nullptr, Factory factory = MakeTagger)
        : singletonKey(std::move(singletonKey)), factory(std::move(factory)) {
        static_assert(TaggerClass::TagTypes::template ArePublishedBy<TaggerClass>,
                      "TagTypes lists a type for which the class is no ITagger.");
    }

    std::vector<const Type*> TagTypes() const override { return TaggerClass::TagTypes::Types(); }
    Ref<text::Tagger> GetTagger(const Type& tagType, TextView& view) const override;

private:
    static Ref<TaggerClass> MakeTagger(TextView& view) { return Make<TaggerClass>(view); }

    Value singletonKey;
    Factory factory;
};

/// What all aggregators of views have in common, whatever their tags.
class TextViewTaggers {
public:
    explicit TextViewTaggers(TextView& view);

    /// Those of the language's providers that are for views.
    std::vector<Ref<text::Tagger>> GetTaggers(const Type& tagType) const;
    static bool IsProviderOf(const Type& tagType, const Ref<Object>& service);
    const platform::ControlThread& Thread() const { return *thread; }
    /// Runs a function on the thread of the user interface, but not while the view lays out its lines.
    void Tell(const WeakRef<Object>& owner, std::function<void()> function) const;
    Subscription FollowDocument(std::function<void(const Ref<text::CodeDocument>&)> attach) const;
    static Ref<text::CodeDocument> DocumentOf(TextView& view);

private:
    WeakRef<TextView> view;
    Ref<const platform::ControlThread> thread;
};

/// The one source of a view's tags of type T: those of its document, and its own. Tells of changes on the thread of the user
/// interface only. Belongs to whoever asked the view for it; the view is held weakly.
template <class T>
class TextViewTagAggregator final : public text::TagAggregator<T> {
    CLASS(TextViewTagAggregator, text::TagAggregator<T>)
public:
    /// One that does not follow keeps the document that the view has now.
    explicit TextViewTagAggregator(TextView& view, bool followsDocument = true)
        : text::TagAggregator<T>(TextViewTaggers::DocumentOf(view), followsDocument),
          taggers(view),
          followsDocument(followsDocument) {}
    ~TextViewTagAggregator() override { this->StopListening(); }

protected:
    void OnConstructed() override {
        text::TagAggregator<T>::OnConstructed();
        if (followsDocument) {
            documentChanged = taggers.FollowDocument([this](const auto& document) {
                this->AttachDocument(document);
                this->Refresh();
            });
        }
    }
    std::vector<Ref<text::Tagger>> GetTaggers() const override {
        auto found = text::TagAggregator<T>::GetTaggers();
        for (auto& tagger : taggers.GetTaggers(this->TagType())) found.push_back(std::move(tagger));
        return found;
    }
    bool IsRefreshRequired(const Ref<Object>& service) const override {
        return text::TagAggregator<T>::IsRefreshRequired(service) || TextViewTaggers::IsProviderOf(this->TagType(), service);
    }
    void OnServicesChanged() override {
        // What views have of their own is asked for on their thread.
        taggers.Thread().Invoke(this->weak_from_this(), [this] { this->Refresh(); });
    }
    void OnTagsChanged(const text::TagsChangedEventArgs& arguments) override {
        taggers.Tell(this->weak_from_this(), [this, arguments] { text::TagAggregator<T>::OnTagsChanged(arguments); });
    }

private:
    TextViewTaggers taggers;
    bool followsDocument;
    Subscription documentChanged;
};

}  // namespace veltramond::editor
