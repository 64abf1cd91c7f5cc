#pragma once

#include "veltramond/base/guid.h"
#include "veltramond/text/model/code_document_event_sinks.h"
#include "veltramond/text/model/property_dictionary.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/parsing/parser.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace veltramond::text {

class IReadOnlyRegionTag;
template <class T>
class TagAggregator;

struct SyntaxLanguageChangedEventArgs {
    base::Ref<SyntaxLanguage> oldLanguage;
    base::Ref<SyntaxLanguage> newLanguage;
};

/// A text document that knows its language. It tells the language's services what happens to it, has its text parsed after
/// each change, and asks taggers which regions are read-only. It keeps its language and its latest parse data; taggers,
/// services and parse requests refer back to it without keeping it alive.
class CodeDocument : public TextDocument, public parsing::IParseTarget {
    CLASS(CodeDocument, TextDocument)
public:
    using LanguageChangedEvent = base::Event<CodeDocument&, const SyntaxLanguageChangedEventArgs&>;
    using ParseDataChangedEvent = base::Event<CodeDocument&, const parsing::ParseDataPropertyChangedEventArgs&>;

    CodeDocument();
    ~CodeDocument() override;

    /// Never null: a document starts with plain text. Any thread may read it.
    base::Ref<SyntaxLanguage> Language() const;
    void SetLanguage(base::Ref<SyntaxLanguage> value);
    /// With medium priority.
    LanguageChangedEvent& LanguageChanged() { return languageChanged; }
    [[nodiscard]] base::Subscription AddLanguageChangedEventHandler(LanguageChangedEvent::Function handler,
                                                                    EventHandlerPriority priority);
    /// The services of the language that are a T, the one registered as T first.
    template <class T>
    std::vector<base::Ref<T>> GetServices() const {
        return Language()->GetServices<T>();
    }

    /// What the language wants to have with each parse request.
    const base::Value& LanguageData() const { return languageData; }
    void SetLanguageData(base::Value value);

    /// The latest result of the language's parser, or null. Any thread may read and set it.
    base::Ref<parsing::IParseData> ParseData() const;
    void SetParseData(base::Ref<parsing::IParseData> value);
    /// Raised on the thread that parsed. The document's own thread hears of the property, once it gets to it.
    ParseDataChangedEvent& ParseDataChanged() { return parseDataChanged; }
    /// Whether the text is parsed after each change.
    bool IsParsingEnabled() const { return isParsingEnabled; }
    void SetIsParsingEnabled(bool value);
    /// A longer text is not parsed: its tree would take more memory than it is worth.
    int32_t LongestParsedText() const { return longestParsedText; }
    void SetLongestParsedText(int32_t value) { longestParsedText = value; }
    /// While a longer text is parsed again, its old tree is gone already: two would take too much memory. Mistakes, regions
    /// and names stay.
    int32_t LongestTextWithTwoTrees() const { return longestTextWithTwoTrees; }
    void SetLongestTextWithTwoTrees(int32_t value) { longestTextWithTwoTrees = value; }
    /// Has the text parsed as it is, though nothing has changed in it: what the parser reads besides may be new.
    void QueueParseRequest();

    /// What languages and views attach to the document. Nothing in it may keep the document alive.
    PropertyDictionary& Properties() { return properties; }

    void NotifyParseStarting(parsing::ParseRequest& request) override;
    /// Takes the result of a parse request, unless the document has left the language that was parsed.
    void NotifyParseComplete(parsing::ParseRequest& request, const base::Ref<parsing::IParseData>& parseData) override;
    const base::Guid& UniqueId() const override { return uniqueId; }
    /// What the document's text is called in parse requests: its file name, or its id.
    std::u16string ParseSourceKey() const;

protected:
    void OnConstructed() override;
    virtual void OnLanguageChanged(const SyntaxLanguageChangedEventArgs& arguments);
    void OnTextChanged(const TextSnapshotChangedEventArgs& arguments) override;
    void OnFileNameChanged(const StringPropertyChangedEventArgs& arguments) override;
    std::vector<ReadOnlyRegion> GetReadOnlyRegions(const TextRange& textRange) const override;

private:
    /// Null when the language has no parser.
    base::Ref<parsing::ParseRequest> CreateParseRequest();
    bool IsTooLongToParse() const { return CurrentSnapshot()->Length() > longestParsedText; }
    void RaiseParseDataChanged(const SyntaxLanguage& parsedLanguage, base::Ref<parsing::IParseData> oldValue,
                               base::Ref<parsing::IParseData> newValue);
    void TellOfParseData();

    /// Guards the language and the parse data together, so that the document never has those of a former language.
    mutable std::mutex languageLock;
    base::Ref<SyntaxLanguage> language = SyntaxLanguage::PlainText();
    base::Ref<parsing::IParseData> parseData;

    const std::thread::id ownThread = std::this_thread::get_id();
    /// The way to it from others. Null while the document is used without one.
    base::AtomicRef<base::Scheduler> scheduler;

    const base::Guid uniqueId = base::Guid::NewGuid();
    base::Value languageData;
    bool isParsingEnabled = true;
    std::atomic<int32_t> longestParsedText = 64'000'000;
    std::atomic<int32_t> longestTextWithTwoTrees = 10'000'000;
    PropertyDictionary properties;
    base::Ref<TagAggregator<IReadOnlyRegionTag>> readOnlyRegions;
    LanguageChangedEvent languageChanged;
    ParseDataChangedEvent parseDataChanged;
};

}  // namespace veltramond::text
