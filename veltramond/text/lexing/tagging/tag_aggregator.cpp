/*
 * Collects the taggers that a document's providers offer for one tag type and publishes them as an
 * immutable list that is swapped whole, so readers keep the list they loaded. Changes of the
 * language or of matching services lead to Refresh, which runs CollectTaggers; that subscribes to
 * the new taggers, swaps the list and reports the whole document as changed if its tags may
 * differ.
 */
#include "veltramond/text/lexing/tagging/tag_aggregator.h"

#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

void TagAggregatorBase::OnConstructed() {
    // Listening starts before collecting, so a service that joins in between is not missed.
    AttachDocument(Document());
    Refresh();
}

void TagAggregatorBase::StopListening() {
    languageChanged = {};
    serviceAdded = {};
    serviceRemoved = {};
    taggerEvents.clear();
}

void TagAggregatorBase::AttachDocument(const base::Ref<CodeDocument>& newDocument) {
    document = newDocument;
    languageChanged = {};
    AttachLanguage(newDocument ? newDocument->Language() : nullptr);
    if (!newDocument || !canAttachToEvents) return;
    languageChanged = newDocument->LanguageChanged().Subscribe([this](auto&, const SyntaxLanguageChangedEventArgs& e) {
        AttachLanguage(e.newLanguage);
        OnServicesChanged();
    });
}

void TagAggregatorBase::AttachLanguage(const base::Ref<SyntaxLanguage>& language) {
    serviceAdded = {};
    serviceRemoved = {};
    if (!language) return;
    auto refresh = [this](auto&, const ServiceLocator::ServiceEventArgs& e) {
        if (IsRefreshRequired(e.item)) OnServicesChanged();
    };
    serviceAdded = language->ServiceAdded().Subscribe(refresh);
    serviceRemoved = language->ServiceRemoved().Subscribe(refresh);
}

std::vector<base::Ref<Tagger>> TagAggregatorBase::GetTaggers() const {
    std::vector<base::Ref<Tagger>> found;
    auto current = Document();
    if (!current) return found;
    for (const auto& provider : current->GetServices<ICodeDocumentTaggerProvider>())
        found.push_back(provider->GetTagger(tagType, current));
    return found;
}

bool TagAggregatorBase::IsRefreshRequired(const base::Ref<base::Object>& service) const {
    auto provider = base::As<ICodeDocumentTaggerProvider>(service);
    if (!provider) return false;
    auto types = provider->TagTypes();
    return std::ranges::find(types, &tagType) != types.end();
}

void TagAggregatorBase::Refresh() {
    // Whoever is at it already does it once more.
    if (refreshRequests++ > 0) return;
    // A call made during the run only raises the count and returns. If that takes it from 1 to 2
    // while served is 1, the exchange fails and the taggers are collected again with served at 2;
    // then the count falls to 0. Many calls during one run thus cost one more run.
    int served = 0;
    do {
        served = refreshRequests;
        try {
            CollectTaggers();
        } catch (...) {
            // A count left above zero would make all later calls return at once.
            refreshRequests = 0;
            throw;
        }
    } while (!refreshRequests.compare_exchange_strong(served, 0));
}

void TagAggregatorBase::CollectTaggers() {
    Taggers wanted;
    for (auto& tagger : GetTaggers())
        if (tagger && std::ranges::find(wanted, tagger) == wanted.end()) wanted.push_back(std::move(tagger));
    wanted = OrderableHelper::Sort(wanted);
    // Whoever comes first has the last word, so it is asked last.
    std::ranges::reverse(wanted);

    taggerEvents.clear();
    if (canAttachToEvents) {
        for (const auto& tagger : wanted) {
            taggerEvents.push_back(tagger->Closed().Subscribe([this](Tagger& sender, auto&) { Drop(sender); }));
            taggerEvents.push_back(tagger->TagsChanged().Subscribe(
                [this](auto&, const TagsChangedEventArgs& arguments) { OnTagsChanged(arguments); }));
        }
    }

    bool areTagsAffected = !wanted.empty();
    // Declared outside the locked block, so that the former list, and perhaps the last hold on its
    // taggers, is released after the lock.
    base::Ref<const Taggers> former;
    {
        std::lock_guard guard(exchanging);
        former = taggers.Exchange(std::make_shared<const Taggers>(std::move(wanted)));
        // With no taggers before, none now and none dropped in between, there are no tags to unsay
        // and nobody is told.
        areTagsAffected |= std::exchange(hasDroppedTaggers, false) || !former->empty();
    }
    auto current = Document();
    if (current && areTagsAffected) OnTagsChanged({current->CurrentSnapshot()->SnapshotRange()});
}

void TagAggregatorBase::Drop(const Tagger& tagger) {
    base::Ref<const Taggers> former;
    std::lock_guard guard(exchanging);
    // The drop itself sends no notice; the flag makes the next CollectTaggers report the document
    // even if the list is empty by then.
    hasDroppedTaggers = true;
    auto remaining = *taggers.Load();
    std::erase_if(remaining, [&tagger](const auto& other) { return other.get() == &tagger; });
    former = taggers.Exchange(std::make_shared<const Taggers>(std::move(remaining)));
}

bool TagAggregatorBase::IsOfDocument(const TagRequest& request) const {
    auto current = Document();
    if (!current || request.snapshotRanges.IsEmpty()) return true;
    return request.snapshotRanges[0].Snapshot()->Version()->IsOfSameDocument(*current->CurrentSnapshot()->Version());
}

}  // namespace veltramond::text
