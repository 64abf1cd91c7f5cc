// What a snapshot answers with the help of its document's language.

#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/default_word_break_finder.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/model/text_statistics.h"

namespace veltramond::text {

namespace {

// Null for a document that is no CodeDocument, so callers must bring their own fallback.
template <class Service>
base::Ref<Service> FindLanguageService(const TextSnapshot& snapshot) {
    auto document = base::As<CodeDocument>(snapshot.Document());
    return document ? document->Language()->GetService<Service>() : nullptr;
}

}  // namespace

TextSnapshotReader TextSnapshot::GetReader(int32_t offset) const {
    return {Self(), offset};
}

base::Ref<IWordBreakFinder> WordBreakFinderOf(const TextSnapshot& snapshot) {
    auto finder = FindLanguageService<IWordBreakFinder>(snapshot);
    return finder ? finder : base::Make<DefaultWordBreakFinder>();
}

// Finds the end first, then looks for the start from that end rather than from the offset, so the
// second search depends on the first.
TextRange TextSnapshot::GetWordTextRange(int32_t offset) const {
    auto finder = WordBreakFinderOf(*this);
    int32_t end = finder->FindCurrentWordEnd({Self(), offset});
    return {finder->FindCurrentWordStart({Self(), end}), end};
}

TextStatistics TextSnapshot::GetTextStatistics() const {
    // The counting code gets only a view of the text, so this string must live until it returns.
    std::u16string text = Text();
    if (auto factory = FindLanguageService<ITextStatisticsFactory>(*this)) {
        // A factory that declines leads to the plain count below, just as a missing one does.
        if (auto statistics = factory->CreateTextStatistics(text)) return *statistics;
    }
    return TextStatistics(text);
}

}  // namespace veltramond::text
