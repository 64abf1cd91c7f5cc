#include "veltramond/editor/popups/completion_item.h"

#include "veltramond/base/text_comparison.h"

#include <algorithm>

namespace veltramond::editor {

void CompletionItemCollection::AddRange(std::vector<Ref<CompletionItem>> newItems) {
    if (newItems.empty()) return;
    Items().insert(Items().end(), newItems.begin(), newItems.end());
    Notify(true, {});
}

void CompletionItemCollection::Sort(const Order& order) {
    auto isBefore = [&](const auto& left, const auto& right) { return order(*left, *right); };
    if (!std::ranges::is_sorted(Items(), isBefore)) std::ranges::stable_sort(Items(), isBefore);
    Notify(false, {});
}

/// Most names of code are sorted the same in all languages: underscores, digits, then letters whatever their case.
static bool IsProbablyBefore(std::u16string_view left, std::u16string_view right) {
    auto rank = [](char16_t unit) { return unit == u'_' ? u'!' : unit >= u'A' && unit <= u'Z' ? unit | 32 : unit; };
    return std::ranges::lexicographical_compare(left, right, {}, rank, rank);
}

void CompletionItemCollection::Sort(CompletionMatchOptions options) {
    // To ask the language about each pair takes long. When the items are nearly in order, one look at each is enough.
    auto isProbablyBefore = [options](const auto& left, const auto& right) {
        return IsProbablyBefore(left->MatchText(options), right->MatchText(options));
    };
    std::ranges::stable_sort(Items(), isProbablyBefore);
    Sort([options](const CompletionItem& left, const CompletionItem& right) {
        return base::CompareText(left.MatchText(options), right.MatchText(options),
                                 base::StringComparison::CurrentCultureIgnoreCase) < 0;
    });
}

void CompletionItemCollectionView::OnConstructed() {
    Object::OnConstructed();
    sourceChanged = source->CollectionChanged().Follow([this](const auto&) {
        isOutdated = true;
        if (collectionChanged.HasHandlers()) Refresh();
    });
}

void CompletionItemCollectionView::Refresh() {
    isOutdated = true;
    collectionChanged.Raise(*this, {});
}

void CompletionItemCollectionView::Update() const {
    isOutdated = false;
    items.clear();
    std::ranges::copy_if(*source, std::back_inserter(items), filter);
}

const std::vector<Ref<CompletionItem>>& CompletionItemCollectionView::Items() const {
    if (isOutdated) Update();
    return items;
}

const Ref<CompletionItem>& CompletionItemCollectionView::operator[](int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return items[static_cast<size_t>(index)];
}

int CompletionItemCollectionView::IndexOf(const Ref<CompletionItem>& item) const {
    auto place = std::ranges::find(Items(), item);
    return place == items.end() ? -1 : static_cast<int>(place - items.begin());
}

}  // namespace veltramond::editor
