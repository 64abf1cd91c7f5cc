/*
 * Checks which taggers a tag aggregator asks, in what order, and when it tells of changes while
 * the document's language and that language's services change. Providers are registered as
 * services of a language, and setting that language on the document brings their taggers to the
 * aggregator. Each tagger answers with its own key, so the joined keys show who was asked. The
 * fixture counts change notices until a test takes the count.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/lexing/tagging/tag_aggregator.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"

#include <gtest/gtest.h>
#include <thread>
#include <utility>

namespace veltramond::text {
namespace {

/// Tags the whole text with its own key.
struct KeyTagger : TaggerBase<IClassificationTag> {
    CLASS(KeyTagger, TaggerBase<IClassificationTag>)
public:
    KeyTagger(std::u16string key, std::vector<Ordering> orderings, const base::Ref<CodeDocument>& document)
        : TaggerBase(std::move(key), std::move(orderings), document) {}

    // Tags only the first requested range and returns the sink's answer, so the caller learns when
    // the sink wants no more.
    bool GetTags(const TagRequest& request, const TagSink<IClassificationTag>& sink) override {
        auto tag = base::Make<ClassificationTag>(base::Make<ClassificationType>(Key()));
        return sink({request.snapshotRanges[0], tag});
    }
    using TaggerBase::OnTagsChanged;
};

class TaggingAggregation : public testing::Test {
protected:
    using Provider = CodeDocumentTaggerProvider<KeyTagger>;

    // The factory captures by copy because it outlives this call.
    static base::Ref<Provider> MakeProvider(std::u16string key, std::vector<Ordering> orderings = {}) {
        return base::Make<Provider>(key,
                                    [=](const auto& document) { return base::Make<KeyTagger>(key, orderings, document); });
    }
    std::u16string Keys() const {
        std::u16string keys;
        for (const auto& [range, tag] : aggregator->GetTags(document->CurrentSnapshot()->SnapshotRange()))
            keys += tag->ClassificationType()->Key();
        return keys;
    }
    int TakeChangeCount() { return std::exchange(changeCount, 0); }

    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
    base::Ref<TagAggregator<IClassificationTag>> aggregator = base::Make<TagAggregator<IClassificationTag>>(document);
    int changeCount = 0;
    // The handler writes to changeCount, so the subscription is declared after it and is destroyed
    // before it.
    base::Subscription changed = aggregator->TagsChanged().Subscribe([this](auto&, auto&) { ++changeCount; });
};

TEST_F(TaggingAggregation, TaggersAreAskedFromTheLastToTheFirst) {
    auto language = base::Make<SyntaxLanguage>(u"A");
    language->RegisterService(u"1", MakeProvider(u"b"));
    // Placed before b although registered after it: the order becomes a, b, c, and reading from
    // the last gives "cba". Registration order alone would give "cab".
    language->RegisterService(u"2", MakeProvider(u"a", {{u"b", OrderPlacement::Before}}));
    language->RegisterService(u"3", MakeProvider(u"c"));
    document->SetLanguage(language);
    EXPECT_EQ(Keys(), u"cba");
}

TEST_F(TaggingAggregation, FollowsTheLanguageAndItsServices) {
    auto language = base::Make<SyntaxLanguage>(u"A");
    auto provider = MakeProvider(u"a");
    language->RegisterService(u"1", provider);
    language->RegisterService(u"2", provider);
    document->SetLanguage(language);
    EXPECT_EQ(Keys(), u"a") << "one tagger from two providers";
    EXPECT_EQ(TakeChangeCount(), 1);

    language->RegisterService(u"3", MakeProvider(u"b"));
    EXPECT_EQ(Keys(), u"ba");
    EXPECT_EQ(TakeChangeCount(), 1);
    // Coming and going are told separately, hence two notices.
    language->RegisterService(u"4", base::Make<TokenTaggerProvider<>>());
    language->UnregisterService(u"4");
    EXPECT_EQ(TakeChangeCount(), 2);

    // The provider hands out the tagger that the aggregator already reads, so a notice raised on
    // it here arrives there.
    auto tagger = base::As<KeyTagger>(provider->GetTagger(base::TypeOf<IClassificationTag>(), document));
    tagger->OnTagsChanged({document->CurrentSnapshot()->SnapshotRange()});
    EXPECT_EQ(TakeChangeCount(), 1);
    // A closed tagger drops out although its provider stays registered. The count is not taken
    // here, so the single notice expected below covers both the closing and the change of
    // language.
    tagger->Close();
    EXPECT_EQ(Keys(), u"b");

    document->SetLanguage(SyntaxLanguage::PlainText());
    EXPECT_EQ(Keys(), u"");
    EXPECT_EQ(TakeChangeCount(), 1) << "their tags are gone";
    // The document has left this language, so its services no longer matter to the aggregator.
    language->RegisterService(u"5", MakeProvider(u"c"));
    EXPECT_EQ(TakeChangeCount(), 0);
}

TEST_F(TaggingAggregation, TheLanguageMayChangeWhileTagsAreRead) {
    auto language = base::Make<SyntaxLanguage>(u"A");
    for (auto key : {u"a", u"b", u"c"}) language->RegisterService(key, MakeProvider(key));
    document->SetLanguage(language);
    std::u16string keys;
    NormalizedTextSnapshotRangeCollection ranges(document->CurrentSnapshot()->SnapshotRange());
    aggregator->GetTags({ranges}, [&](const TagSnapshotRange<IClassificationTag>& tag) {
        // The first tag already takes the language away, yet the request goes on with the taggers
        // it began with; only the next request comes back empty.
        document->SetLanguage(SyntaxLanguage::PlainText());
        keys += tag.tag->ClassificationType()->Key();
        return true;
    });
    EXPECT_EQ(keys, u"cba");
    EXPECT_EQ(Keys(), u"");
}

TEST_F(TaggingAggregation, ServicesMayComeAndGoOnEveryThread) {
    // The handler increments a plain int, which several threads must not do at once.
    changed = {};
    auto language = base::Make<SyntaxLanguage>(u"A");
    document->SetLanguage(language);
    auto registerMany = [&](std::u16string key) {
        auto provider = MakeProvider(key);
        for (int i = 0; i < 300; ++i) {
            language->RegisterService(key, provider);
            // The last round leaves the service registered, so one tagger for each of the three
            // keys must remain.
            if (i < 299) language->UnregisterService(key);
        }
    };
    {
        // Both threads join at the end of the block, before the keys are read.
        std::jthread first(registerMany, u"a");
        std::jthread second(registerMany, u"b");
        registerMany(u"c");
    }
    EXPECT_EQ(Keys().size(), 3u);
}

TEST_F(TaggingAggregation, MayEndWhileAnotherThreadTellsOfTags) {
    changed = {};
    auto language = base::Make<SyntaxLanguage>(u"A");
    auto provider = MakeProvider(u"a");
    language->RegisterService(u"1", provider);
    document->SetLanguage(language);
    auto tagger = base::As<KeyTagger>(provider->GetTagger(base::TypeOf<IClassificationTag>(), document));
    // Declared after all that it uses: its destructor asks it to stop and joins it before the
    // tagger and the document go.
    std::jthread telling([&](const std::stop_token& token) {
        while (!token.stop_requested()) tagger->OnTagsChanged({document->CurrentSnapshot()->SnapshotRange()});
    });
    // Each aggregator is dropped as soon as it is built, so its end can fall into the middle of a
    // notice.
    for (int i = 0; i < 300; ++i) base::Make<TagAggregator<IClassificationTag>>(document);
}

TEST_F(TaggingAggregation, AnswersOnlyForItsDocumentAndStopsWhenAskedTo) {
    auto language = base::Make<SyntaxLanguage>(u"A");
    language->RegisterService(u"1", MakeProvider(u"a"));
    language->RegisterService(u"2", MakeProvider(u"b"));
    document->SetLanguage(language);
    auto other = base::Make<CodeDocument>();
    EXPECT_TRUE(aggregator->GetTags(other->CurrentSnapshot()->SnapshotRange()).empty());

    int count = 0;
    NormalizedTextSnapshotRangeCollection ranges(document->CurrentSnapshot()->SnapshotRange());
    // The sink refuses the very first tag, as 1 < 1 is false, so the second tagger must not reach
    // it.
    EXPECT_FALSE(aggregator->GetTags({ranges}, [&](const auto&) { return ++count < 1; }));
    EXPECT_EQ(count, 1);
}

}  // namespace
}  // namespace veltramond::text
