/*
 * Measures a collection tagger with 1000 to 100,000 tags: asking for a small range, asking again
 * after each typed character, and filling and emptying the whole collection. TaggedDocument makes
 * the document and fills the tagger on it. CountTags asks with ranges of the current snapshot,
 * while the tags were added on the first one, so after typing the two have to be brought together.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/model/code_document.h"

#include <benchmark/benchmark.h>

namespace veltramond::text {
namespace {

struct MarkTagger : CollectionTagger<IClassificationTag> {
    explicit MarkTagger(const base::Ref<CodeDocument>& document) : CollectionTagger(u"Mark", {}, document) {}
};

/// A document with a tag on every hundredth character.
struct TaggedDocument {
    explicit TaggedDocument(int64_t tagCount) {
        document->SetText(std::u16string(tagCount * 100, u'x'));
        auto snapshot = document->CurrentSnapshot();
        // Lives until the constructor ends, so all the additions fall into one batch.
        auto batch = tagger->CreateBatch();
        // One tag object is shared by all ranges, so its creation doesn't weigh on the figures.
        auto tag = base::Make<ClassificationTag>();
        for (int32_t index = 0; index < tagCount; ++index)
            tagger->Add(TextSnapshotRange(snapshot, index * 100, index * 100 + 5), base::Ref<IClassificationTag>(tag));
    }

    int CountTags(int32_t start, int32_t length) const {
        int count = 0;
        NormalizedTextSnapshotRangeCollection ranges(TextSnapshotRange(document->CurrentSnapshot(), start, start + length));
        // The count is raised before the comparison, so the callback returns true for each tag.
        tagger->GetTags({ranges}, [&count](const auto&) { return ++count > 0; });
        return count;
    }

    // Must stay above the tagger, whose initializer uses the document.
    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
    base::Ref<MarkTagger> tagger = base::Make<MarkTagger>(document);
};

/// A view asks for the tags of a screen again and again.
void FindTagsOfAScreen(benchmark::State& state) {
    TaggedDocument tagged(state.range(0));
    int32_t middle = tagged.document->CurrentSnapshot()->Length() / 2;
    // 5000 characters hold about 50 tags however many there are in total, so growing times come
    // from the search and not from the result.
    for (auto _ : state) benchmark::DoNotOptimize(tagged.CountTags(middle, 5000));
}
BENCHMARK(FindTagsOfAScreen)->Range(1000, 100000)->Unit(benchmark::kMicrosecond);

/// Somebody types at the top, and the view asks after each character.
void TypeAboveTags(benchmark::State& state) {
    TaggedDocument tagged(state.range(0));
    for (auto _ : state) {
        // Offset 1 lies inside the first tag and before all the others, so each character moves
        // every later tag.
        tagged.document->InsertText(TextChangeTypes::Typing, 1, u"x");
        benchmark::DoNotOptimize(tagged.CountTags(0, 5000));
    }
}
BENCHMARK(TypeAboveTags)->Range(1000, 100000)->Unit(benchmark::kMicrosecond);

void AddAndRemoveTags(benchmark::State& state) {
    for (auto _ : state) {
        // Made inside the loop, so building the text, adding the tags and releasing everything are
        // timed as well.
        TaggedDocument tagged(state.range(0));
        tagged.tagger->RemoveAll([](const auto&) { return true; });
    }
}
BENCHMARK(AddAndRemoveTags)->Range(1000, 100000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::text
