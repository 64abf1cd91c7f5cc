/*
 * Keeps the set of taggers that supply one type of tag for a document. Changes of the document's
 * language or of the language's services lead to a refresh, which gathers the taggers again,
 * subscribes to them and reports the whole document as changed if tags may differ. The list of
 * taggers is replaced as a whole and never edited in place, so whoever has loaded it keeps a
 * consistent one.
 */
#include "text/lexing/tagging/tag_aggregator.h"

#include "text/lexing/tagging/tagger_provider.h"
#include "text/model/code_document.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

void TagAggregatorBase::OnConstructed() {
    AttachDocument(Document());
    Refresh();
}

void TagAggregatorBase::AttachDocument(const base::Ref<CodeDocument>& newDocument) {
    document = newDocument;
    // The old document's subscription goes first, so a null document leaves none behind.
    languageChanged = {};
    AttachLanguage(newDocument ? newDocument->Language() : nullptr);
    if (!newDocument || !canAttachToEvents) return;
    languageChanged = newDocument->LanguageChanged().Subscribe([this](auto&, const SyntaxLanguageChangedEventArgs& e) {
        AttachLanguage(e.newLanguage);
        Refresh();
    });
}

// Dropping both subscriptions first keeps services of the previous language from causing a
// refresh.
void TagAggregatorBase::AttachLanguage(const base::Ref<SyntaxLanguage>& language) {
    serviceAdded = {};
    serviceRemoved = {};
    if (!language) return;
    auto refresh = [this](auto&, const ServiceLocator::ServiceEventArgs& e) {
        if (IsRefreshRequired(e.item)) Refresh();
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
    // Types are compared by address, so a provider has to name the very same Type object.
    return std::ranges::find(types, &tagType) != types.end();
}

void TagAggregatorBase::Refresh() {
    Taggers wanted;
    // Providers may return nothing, or a tagger that another provider has returned too;
    // subscribing to it twice would report each of its changes twice.
    for (auto& tagger : GetTaggers())
        if (tagger && std::ranges::find(wanted, tagger) == wanted.end()) wanted.push_back(std::move(tagger));
    wanted = OrderableHelper::Sort(wanted);
    // Whoever comes first has the last word, so it is asked last.
    std::ranges::reverse(wanted);

    // The old subscriptions end before the new list is stored, also for taggers that are in both
    // lists.
    taggerEvents.clear();
    if (canAttachToEvents) {
        for (const auto& tagger : wanted) {
            taggerEvents.push_back(tagger->Closed().Subscribe([this](Tagger& sender, auto&) { Drop(sender); }));
            taggerEvents.push_back(tagger->TagsChanged().Subscribe(
                [this](auto&, const TagsChangedEventArgs& arguments) { OnTagsChanged(arguments); }));
        }
    }

    // The flag stands on the left so that it is reset even when there are new taggers. It also
    // covers the case where the last tagger was dropped earlier and both lists are empty now.
    bool areTagsAffected = std::exchange(hasDroppedTaggers, false) || !wanted.empty();
    // Unlike ||, the |= operator runs the exchange in any case. It has to follow the line above,
    // since wanted is moved from here.
    areTagsAffected |= !taggers.Exchange(std::make_shared<const Taggers>(std::move(wanted)))->empty();
    auto current = Document();
    if (current && areTagsAffected) OnTagsChanged({current->CurrentSnapshot()->SnapshotRange()});
}

// Takes out a tagger that has closed, without reporting a change of tags; the flag leaves that to
// the next Refresh. The subscriptions stay as well, so the handler that is running now is not
// destroyed under itself.
void TagAggregatorBase::Drop(const Tagger& tagger) {
    hasDroppedTaggers = true;
    auto remaining = *taggers.Load();
    std::erase_if(remaining, [&tagger](const auto& other) { return other.get() == &tagger; });
    taggers.Store(std::make_shared<const Taggers>(std::move(remaining)));
}

bool TagAggregatorBase::IsOfDocument(const TagRequest& request) const {
    auto current = Document();
    // Without a document or ranges there is nothing that could contradict, so the request passes.
    // Otherwise the first range speaks for all, and the ranges of one request must share a
    // document.
    if (!current || request.snapshotRanges.IsEmpty()) return true;
    return request.snapshotRanges[0].Snapshot()->Version()->IsOfSameDocument(*current->CurrentSnapshot()->Version());
}

}  // namespace veltramond::text
