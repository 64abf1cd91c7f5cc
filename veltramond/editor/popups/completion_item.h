#pragma once

#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/image_source_provider.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editor {

/// How a completion list understands what is typed.
enum class CompletionMatchOptions {
    None = 0,
    /// Otherwise an item that begins in the same case wins.
    IsCaseInsensitive = 1,
    /// Typing is compared with what the list shows, and not with what it inserts.
    TargetsDisplayText = 2,
    /// "gt" finds "getText".
    UseAcronyms = 4,
    /// "gtx" finds "getText".
    UseShorthand = 8,
    /// Less than the whole word only suggests an item: the Enter key makes a new line then.
    RequiresExact = 16,
};
constexpr CompletionMatchOptions operator|(CompletionMatchOptions left, CompletionMatchOptions right) {
    return static_cast<CompletionMatchOptions>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(CompletionMatchOptions set, CompletionMatchOptions any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// A row of a completion list.
class CompletionItem : public Object {
    CLASS(CompletionItem, Object)
public:
    CompletionItem() = default;
    explicit CompletionItem(std::u16string text, Ref<IImageSourceProvider> imageSourceProvider = nullptr,
                            Ref<IContentProvider> descriptionProvider = nullptr)
        : text(std::move(text)),
          imageSourceProvider(std::move(imageSourceProvider)),
          descriptionProvider(std::move(descriptionProvider)) {}

    /// What the list shows, and what it inserts unless there is another text for that.
    const std::u16string& Text() const { return text; }
    void SetText(std::u16string value) { text = std::move(value); }
    const Ref<IImageSourceProvider>& ImageSourceProvider() const { return imageSourceProvider; }
    void SetImageSourceProvider(Ref<IImageSourceProvider> value) { imageSourceProvider = std::move(value); }
    /// What the tip beside the list shows.
    const Ref<IContentProvider>& DescriptionProvider() const { return descriptionProvider; }
    void SetDescriptionProvider(Ref<IContentProvider> value) { descriptionProvider = std::move(value); }

    // What takes the place of the typed word. The caret goes between the two.
    const std::optional<std::u16string>& AutoCompletePreText() const { return autoCompletePreText; }
    void SetAutoCompletePreText(std::optional<std::u16string> value) { autoCompletePreText = std::move(value); }
    const std::optional<std::u16string>& AutoCompletePostText() const { return autoCompletePostText; }
    void SetAutoCompletePostText(std::optional<std::u16string> value) { autoCompletePostText = std::move(value); }

    /// For whoever made the item.
    const Value& Tag() const { return tag; }
    void SetTag(Value value) { tag = std::move(value); }

    /// What typed text is compared with, and what sorts the item.
    std::u16string_view MatchText(CompletionMatchOptions options) const {
        return autoCompletePreText && !Has(options, CompletionMatchOptions::TargetsDisplayText) ? *autoCompletePreText
                                                                                                : text;
    }

private:
    std::u16string text;
    Ref<IImageSourceProvider> imageSourceProvider;
    Ref<IContentProvider> descriptionProvider;
    std::optional<std::u16string> autoCompletePreText;
    std::optional<std::u16string> autoCompletePostText;
    Value tag;
};

enum class CompletionSelectionState {
    /// The nearest candidate: it is inserted only when asked for.
    Partial = 0,
    /// The user means it.
    Full = 1,
};

struct CompletionSelection {
    Ref<CompletionItem> item;
    CompletionSelectionState state = CompletionSelectionState::Full;

    bool operator==(const CompletionSelection&) const = default;
};

/// What a completion session may offer. Several changes in a batch tell listeners once.
class CompletionItemCollection final : public ui::DeferrableObservableCollection<Ref<CompletionItem>> {
    CLASS(CompletionItemCollection, ui::DeferrableObservableCollection<Ref<CompletionItem>>)
public:
    using Batch = ui::UpdateBatch<CompletionItemCollection>;
    /// Whether the first item goes before the second.
    using Order = std::function<bool(const CompletionItem&, const CompletionItem&)>;

    Batch CreateBatch() { return Batch(*this); }
    void AddRange(std::vector<Ref<CompletionItem>> newItems);
    /// Equal ones stay in their order.
    void Sort(const Order& order);
    /// By their match texts, as the user's language sorts them.
    void Sort(CompletionMatchOptions options);
};

/// Those items that pass a filter, for the list that shows them. It is brought up to date when somebody looks.
class CompletionItemCollectionView final : public Object, public base::INotifyCollectionChanged, public base::IReadOnlyList {
    CLASS(CompletionItemCollectionView, Object)
public:
    using Predicate = std::function<bool(const Ref<CompletionItem>&)>;

    CompletionItemCollectionView(Ref<CompletionItemCollection> source, Predicate filter)
        : source(std::move(source)), filter(std::move(filter)) {}

    /// Asks the filter about every item again.
    void Refresh();

    const std::vector<Ref<CompletionItem>>& Items() const;
    int Count() const override { return static_cast<int>(Items().size()); }
    bool IsEmpty() const { return Items().empty(); }
    Value ItemAt(int index) const override { return Value((*this)[index]); }
    const Ref<CompletionItem>& operator[](int index) const;
    /// -1 when it is not there.
    int IndexOf(const Ref<CompletionItem>& item) const;
    bool Contains(const Ref<CompletionItem>& item) const { return IndexOf(item) >= 0; }

    INotifyCollectionChanged::Event& CollectionChanged() override { return collectionChanged; }

protected:
    void OnConstructed() override;

private:
    void Update() const;

    Ref<CompletionItemCollection> source;
    Predicate filter;
    mutable std::vector<Ref<CompletionItem>> items;
    mutable bool isOutdated = true;
    Subscription sourceChanged;
    INotifyCollectionChanged::Event collectionChanged;
};

}  // namespace veltramond::editor

FLAGS(veltramond::editor::CompletionMatchOptions, u"CompletionMatchOptions", {u"None", 0}, {u"IsCaseInsensitive", 1},
      {u"TargetsDisplayText", 2}, {u"UseAcronyms", 4}, {u"UseShorthand", 8}, {u"RequiresExact", 16})
