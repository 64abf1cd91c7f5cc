/*
 * Lets a worker thread write to a tagger or a document while the main thread edits the text or
 * changes the language. Neither test depends on how the threads interleave; they check only what
 * must hold after the main thread has changed the language or the worker has ended.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/tests/cpp_document.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::text {
namespace {

struct MarkTagger : CollectionTagger<IClassificationTag> {
    explicit MarkTagger(const base::Ref<CodeDocument>& document) : CollectionTagger(u"Mark", {}, document) {}
};

/// As the squiggles of a parser do it: a worker replaces all tags again and again while the user types and the view asks.
TEST(TaggingThreads, AWorkerReplacesTagsWhileTheTextIsEdited) {
    auto document = MakeCppDocument(std::u16string(1000, u'x'));
    auto tagger = base::Make<MarkTagger>(document);
    std::atomic<bool> isDone = false;
    std::thread worker([&] {
        // The test comes after the body, so at least one pass runs, and a pass once begun is
        // finished before the worker ends.
        do {
            auto snapshot = document->CurrentSnapshot();
            // Lives for one pass, so clearing and refilling are told together when it ends.
            auto batch = tagger->CreateBatch();
            tagger->Clear();
            // Nine tags, from 0 to 800. The text starts with 1000 characters and only grows, so
            // each range fits whichever snapshot was taken.
            for (int32_t start = 0; start < 900; start += 100)
                tagger->Add(TextSnapshotRange(snapshot, start, start + 10), base::Make<ClassificationTag>());
        } while (!isDone);
    });
    for (int edit = 0; edit < 300; ++edit) {
        document->InsertText(TextChangeTypes::Typing, edit, u"y");
        tagger->GetTags({NormalizedTextSnapshotRangeCollection(document->CurrentSnapshot()->SnapshotRange())},
                        [](const auto& tag) { return !tag.snapshotRange.IsDeleted(); });
    }
    // Closes the tagger while the worker may still be filling it.
    document->SetLanguage(MakeCppLanguage());
    isDone = true;
    worker.join();
    EXPECT_FALSE(tagger->Document());
    // The closed tagger still takes tags, so the last complete pass leaves all nine.
    EXPECT_EQ(tagger->Count(), 9);
}

TEST(TaggingThreads, LateParseDataNeverReachTheNextLanguage) {
    struct Data : base::Object, parsing::IParseData {};
    struct Parser : parsing::ParserBase {
        Parser() : ParserBase(u"Parser") {}
        base::Ref<parsing::IParseData> Parse(parsing::ParseRequest&) override { return base::Make<Data>(); }
    };
    auto parsed = base::Make<SyntaxLanguage>(u"Parsed");
    parsed->RegisterService<parsing::IParser>(base::Make<Parser>());
    auto document = base::Make<CodeDocument>();
    document->SetText(u"x");
    std::atomic<bool> isDone = false;
    std::thread worker([&] {
        while (!isDone) {
            auto reader = document->CurrentSnapshot()->GetMergedBufferReader();
            // Names the language it was parsed for, by which the document can tell late data from
            // current data.
            auto request = base::Make<parsing::ParseRequest>(u"x", std::move(reader), parsed, document);
            document->NotifyParseComplete(*request, base::Make<Data>());
        }
    });
    for (int change = 0; change < 300; ++change) {
        document->SetLanguage(parsed);
        document->SetLanguage(SyntaxLanguage::PlainText());
        // Checked while the worker goes on delivering: results for the language just left must not
        // show up here.
        ASSERT_FALSE(document->ParseData());
    }
    isDone = true;
    worker.join();
}

}  // namespace
}  // namespace veltramond::text
