/*
 * Keeps the language and the parse data in step while text, language and file name change. While
 * parsing is enabled, a new text leads to QueueParseRequest, which hands a request to a dispatcher
 * or parses on the spot, and the result comes back through NotifyParseComplete, possibly on
 * another thread. The lock covers the exchange of the references but not the calls to sinks and
 * handlers, so these can read Language and ParseData themselves. New parse data reach the
 * language's sinks first, then the handlers of the event, and last the listeners to the property.
 */
#include "veltramond/text/model/code_document.h"

#include "veltramond/base/log.h"
#include "veltramond/text/lexing/tagging/tag_aggregator.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

namespace veltramond::text {

namespace {

/// Whether the parse data belong to a newer text than the request. Results come in the order of the texts, unless the
/// document gets another file name in between: its requests are another job then.
bool IsOlderThan(const parsing::ParseRequest& request, const base::Ref<parsing::IParseData>& parseData) {
    // Parse data that don't tell their snapshot can't be compared, so they never hold a new result
    // back.
    auto provider = base::As<parsing::IParseErrorProvider>(parseData);
    auto parsed = provider ? provider->Snapshot() : nullptr;
    if (!parsed || !request.Snapshot()) return false;
    const auto& version = *request.Snapshot()->Version();
    return version.IsOfSameDocument(*parsed->Version()) && version.IsBefore(*parsed->Version());
}

}  // namespace

CodeDocument::CodeDocument() = default;

CodeDocument::~CodeDocument() {
    for (const auto& sink : language->GetServices<ICodeDocumentLifecycleEventSink>()) {
        // An exception that left the destructor would end the program. Each sink has its own try,
        // so that one that throws doesn't keep the others from hearing.
        try {
            sink->NotifyDocumentDetached(*this);
        } catch (...) {
            base::Log(u"A language did not let go of a document that ends", std::current_exception());
        }
    }
}

void CodeDocument::OnConstructed() {
    TextDocument::OnConstructed();
    // GetReadOnlyRegions uses the aggregator without a check, so it must not be called before this
    // has run.
    readOnlyRegions = base::Make<TagAggregator<IReadOnlyRegionTag>>(RefTo(this));
}

base::Ref<SyntaxLanguage> CodeDocument::Language() const {
    std::lock_guard guard(languageLock);
    return language;
}

void CodeDocument::SetLanguage(base::Ref<SyntaxLanguage> value) {
    if (!value) throw base::ArgumentNullException(u"value");
    // Starts as a copy of the new language, so that the swap puts this into the field and leaves
    // the former one here. The parse data are swapped with null in the same way.
    auto oldLanguage = value;
    base::Ref<parsing::IParseData> oldParseData;
    {
        std::lock_guard guard(languageLock);
        if (language == value) return;
        std::swap(language, oldLanguage);
        std::swap(parseData, oldParseData);
    }
    // The sinks of the former language hear that their parse data are gone while they are still
    // attached.
    if (oldParseData) RaiseParseDataChanged(*oldLanguage, oldParseData, nullptr);

    for (const auto& sink : oldLanguage->GetServices<ICodeDocumentLifecycleEventSink>()) sink->NotifyDocumentDetached(*this);
    OnLanguageChanged({oldLanguage, value});
    OnPropertyChanged(u"Language");
    // The token tagger exists before anybody asks for tags.
    for (const auto& provider : value->GetServices<ICodeDocumentTaggerProvider>())
        provider->GetTagger(base::TypeOf<ITokenTag>(), RefTo(this));
    for (const auto& sink : value->GetServices<ICodeDocumentLifecycleEventSink>()) sink->NotifyDocumentAttached(*this);

    // A new document gets its language before its text, whose arrival has it parsed.
    bool isFresh =
        !oldParseData && CurrentSnapshot()->Version()->Number() == 0 && base::As<PlainTextSyntaxLanguage>(oldLanguage);
    if (isParsingEnabled && !isFresh) QueueParseRequest();
}

base::Subscription CodeDocument::AddLanguageChangedEventHandler(LanguageChangedEvent::Function handler,
                                                                EventHandlerPriority priority) {
    return languageChanged.Subscribe(OrderOf(priority), std::move(handler));
}

void CodeDocument::OnLanguageChanged(const SyntaxLanguageChangedEventArgs& arguments) {
    languageChanged.Raise(*this, arguments);
}

void CodeDocument::SetLanguageData(base::Value value) {
    // This queues no parse itself: the new value goes along with the next request.
    if (languageData == value) return;
    languageData = std::move(value);
    OnPropertyChanged(u"LanguageData");
}

base::Ref<parsing::IParseData> CodeDocument::ParseData() const {
    std::lock_guard guard(languageLock);
    return parseData;
}

void CodeDocument::SetParseData(base::Ref<parsing::IParseData> value) {
    auto oldValue = value;
    base::Ref<SyntaxLanguage> parsedLanguage;
    {
        std::lock_guard guard(languageLock);
        if (parseData == value) return;
        std::swap(parseData, oldValue);
        // Read under the same lock as the exchange, so that the sinks told are those of the
        // language that was current then, even if another thread changes it right after.
        parsedLanguage = language;
    }
    RaiseParseDataChanged(*parsedLanguage, std::move(oldValue), std::move(value));
}

void CodeDocument::NotifyParseStarting(parsing::ParseRequest&) {
    if (CurrentSnapshot()->Length() <= longestTextWithTwoTrees) return;
    std::shared_ptr<const void> tree;  // ends outside the lock
    std::lock_guard guard(languageLock);
    // Others get the parse data under this lock only. Taking part in the count shows what they did before they let go.
    auto own = parseData;
    // One reference is the field, the other is the copy above. A third means that somebody still
    // holds the parse data, and then the tree stays.
    constexpr int Own = 2;
    if (own && own.use_count() == Own) tree = own->TakeTree();
}

void CodeDocument::NotifyParseComplete(parsing::ParseRequest& request, const base::Ref<parsing::IParseData>& newParseData) {
    auto oldValue = newParseData;
    base::Ref<SyntaxLanguage> parsedLanguage;
    {
        std::lock_guard guard(languageLock);
        // A request without a language passes. Test and exchange share one lock, so that
        // SetLanguage can't come in between and be left with parse data of the language it has
        // just removed.
        if (parseData == newParseData || (request.Language() && request.Language() != language)) return;
        // The text may have grown beyond the limit since the request was made. Its late result
        // must not bring back what QueueParseRequest has cleared.
        if (IsOlderThan(request, parseData) || IsTooLongToParse()) return;
        std::swap(parseData, oldValue);
        parsedLanguage = language;
    }
    RaiseParseDataChanged(*parsedLanguage, std::move(oldValue), newParseData);
}

void CodeDocument::RaiseParseDataChanged(const SyntaxLanguage& parsedLanguage, base::Ref<parsing::IParseData> oldValue,
                                         base::Ref<parsing::IParseData> newValue) {
    parsing::ParseDataPropertyChangedEventArgs arguments{std::move(oldValue), std::move(newValue)};
    for (const auto& sink : parsedLanguage.GetServices<ICodeDocumentPropertyChangeEventSink>())
        sink->NotifyParseDataChanged(*this, arguments);
    parseDataChanged.Raise(*this, arguments);
    TellOfParseData();
}

void CodeDocument::TellOfParseData() {
    if (std::this_thread::get_id() == ownThread) return OnPropertyChanged(u"ParseData");
    auto way = scheduler.Load();
    if (!way) return;
    // The weak reference lets the document end before the posted call runs, which then does
    // nothing.
    way->Post([document = WeakRefTo(this)] {
        if (auto self = document.lock()) self->OnPropertyChanged(u"ParseData");
    });
}

void CodeDocument::SetIsParsingEnabled(bool value) {
    if (isParsingEnabled == value) return;
    isParsingEnabled = value;
    // Switching parsing off leaves the latest parse data in place. The text may have changed
    // since, so switching it on asks for a new parse at once.
    if (isParsingEnabled) QueueParseRequest();
}

std::u16string CodeDocument::ParseSourceKey() const {
    return FileName() && !FileName()->empty() ? *FileName() : uniqueId.ToString();
}

base::Ref<parsing::ParseRequest> CodeDocument::CreateParseRequest() {
    auto current = Language();
    if (!current->GetService<parsing::IParser>()) return nullptr;
    // Reader and request share one snapshot, so the version that IsOlderThan compares is that of
    // the text given to the parser.
    auto snapshot = CurrentSnapshot();
    auto request =
        base::Make<parsing::ParseRequest>(ParseSourceKey(), snapshot->GetMergedBufferReader(), current, RefTo(this));
    request->SetSnapshot(std::move(snapshot));
    request->SetTag(languageData);
    return request;
}

// Doesn't look at isParsingEnabled: the callers in this class do, and an explicit call has the
// text parsed even while that is off.
void CodeDocument::QueueParseRequest() {
    // TellOfParseData needs this to get back from a parsing thread. A call from a thread without a
    // scheduler leaves the former one in place.
    if (auto current = base::Scheduler::Current()) scheduler.Store(std::move(current));
    // No result will come to replace the old parse data, so they are cleared here. With the
    // default limit, 64,000,000 characters are still parsed and 64,000,001 are not.
    if (IsTooLongToParse()) return SetParseData(nullptr);
    auto request = CreateParseRequest();
    if (!request) return;
    if (auto dispatcher = parsing::AmbientParseRequestDispatcherProvider::Dispatcher()) {
        dispatcher->QueueRequest(std::move(request));
    } else {
        // Without a dispatcher the caller waits here until the text is parsed and the result
        // handed over.
        NotifyParseStarting(*request);
        NotifyParseComplete(*request, request->Parser()->Parse(*request));
    }
}

void CodeDocument::OnTextChanged(const TextSnapshotChangedEventArgs& arguments) {
    if (isParsingEnabled) QueueParseRequest();
    TextDocument::OnTextChanged(arguments);
}

void CodeDocument::OnFileNameChanged(const StringPropertyChangedEventArgs& arguments) {
    for (const auto& sink : GetServices<ICodeDocumentPropertyChangeEventSink>())
        sink->NotifyFileNameChanged(*this, arguments);
    TextDocument::OnFileNameChanged(arguments);
}

std::vector<ReadOnlyRegion> CodeDocument::GetReadOnlyRegions(const TextRange& textRange) const {
    std::vector<ReadOnlyRegion> regions;
    for (const auto& [snapshotRange, tag] : readOnlyRegions->GetTags(TextSnapshotRange(CurrentSnapshot(), textRange)))
        if (tag->IsReadOnly())
            regions.push_back({snapshotRange.TextRange(), tag->IncludeFirstEdge(), tag->IncludeLastEdge()});
    return regions;
}

}  // namespace veltramond::text
