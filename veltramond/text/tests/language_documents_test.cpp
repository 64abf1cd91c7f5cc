#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/parse_error.h"
#include "veltramond/text/parsing/parse_request.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Log = std::vector<std::u16string>;

struct LengthData : base::Object, parsing::IParseData {
    explicit LengthData(int32_t length) : length(length) {}
    int32_t length;
};

/// Counts characters, and writes down that it did.
struct LengthParser : parsing::ParserBase {
    explicit LengthParser(Log& log) : ParserBase(u"Length"), log(log) {}
    base::Ref<parsing::IParseData> Parse(parsing::ParseRequest& request) override {
        log.push_back(u"parse");
        return base::Make<LengthData>(request.TextBufferReader().Length());
    }
    Log& log;
};

/// A language that is its own sink and writes down what it hears.
struct LoggingLanguage : SyntaxLanguage, ICodeDocumentLifecycleEventSink, ICodeDocumentPropertyChangeEventSink {
    CLASS(LoggingLanguage, SyntaxLanguage)
public:
    LoggingLanguage(std::u16string key, Log& log) : SyntaxLanguage(std::move(key)), log(log) {}
    void OnConstructed() override { RegisterService<LoggingLanguage>(RefTo(this)); }

    void NotifyDocumentAttached(CodeDocument&) override { log.push_back(Key() + u" attached"); }
    void NotifyDocumentDetached(CodeDocument&) override { log.push_back(Key() + u" detached"); }
    void NotifyFileNameChanged(CodeDocument&, const StringPropertyChangedEventArgs& e) override {
        log.push_back(Key() + u" file " + *e.newValue);
    }
    void NotifyParseDataChanged(CodeDocument&, const parsing::ParseDataPropertyChangedEventArgs& e) override {
        log.push_back(Key() + (e.newValue ? u" parsed" : u" cleared"));
    }
    Log& log;
};

int32_t ParsedLength(const CodeDocument& document) {
    auto data = base::As<LengthData>(document.ParseData());
    return data ? data->length : -1;
}

class LanguageDocuments : public testing::Test {
protected:
    base::Ref<LoggingLanguage> MakeLanguage(std::u16string key, bool hasParser) {
        auto language = base::Make<LoggingLanguage>(std::move(key), log);
        if (hasParser) language->RegisterService<parsing::IParser>(base::Make<LengthParser>(log));
        return language;
    }

    Log log;
    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
};

TEST_F(LanguageDocuments, ServicesHearOfLanguageChangesInOrder) {
    document->SetLanguage(MakeLanguage(u"A", false));
    auto changed = document->LanguageChanged().Subscribe([this](auto&, auto&) { log.push_back(u"changed"); });
    auto early = document->AddLanguageChangedEventHandler([this](auto&, auto&) { log.push_back(u"high"); },
                                                          EventHandlerPriority::High);
    auto next = MakeLanguage(u"B", false);
    document->SetLanguage(next);
    document->SetLanguage(next);
    document->SetFileName(u"x.txt");
    EXPECT_EQ(log, (Log{u"A attached", u"A detached", u"high", u"changed", u"B attached", u"B file x.txt"}));
    EXPECT_THROW(document->SetLanguage(nullptr), base::ArgumentNullException);
    log.clear();
    document = nullptr;
    EXPECT_EQ(log, Log{u"B detached"}) << "a document that ends";
}

TEST_F(LanguageDocuments, EachChangeIsParsedBeforeOthersHearOfIt) {
    document->SetLanguage(MakeLanguage(u"A", true));
    EXPECT_EQ(log, Log{u"A attached"}) << "an empty new document is not parsed";
    log.clear();
    auto changed = document->TextChanged().Subscribe([this](auto&, auto&) { log.push_back(u"changed"); });
    document->SetText(u"abc");
    EXPECT_EQ(log, (Log{u"parse", u"A parsed", u"changed"}));
    EXPECT_EQ(ParsedLength(*document), 3);

    document->SetIsParsingEnabled(false);
    document->SetText(u"abcd");
    EXPECT_EQ(ParsedLength(*document), 3);
    document->SetIsParsingEnabled(true);
    EXPECT_EQ(ParsedLength(*document), 4);
}

TEST_F(LanguageDocuments, ParseDataNeverOutliveTheirLanguage) {
    auto first = MakeLanguage(u"A", true);
    document->SetLanguage(first);
    document->SetText(u"abc");
    log.clear();
    document->SetLanguage(MakeLanguage(u"B", false));
    EXPECT_EQ(log, (Log{u"A cleared", u"A detached", u"B attached"}));
    EXPECT_FALSE(document->ParseData());

    // A parse of the former language that ends late.
    parsing::ParseRequest late(u"x", document->CurrentSnapshot()->GetMergedBufferReader(), first, document);
    document->NotifyParseComplete(late, base::Make<LengthData>(1));
    EXPECT_FALSE(document->ParseData());
    parsing::ParseRequest own(u"x", document->CurrentSnapshot()->GetMergedBufferReader(),
                              first->GetService<parsing::IParser>(), document);
    document->NotifyParseComplete(own, base::Make<LengthData>(1));
    EXPECT_EQ(ParsedLength(*document), 1);
}

TEST_F(LanguageDocuments, RequestsAreNamedAfterFileAndTarget) {
    auto language = MakeLanguage(u"A", true);
    auto id = document->UniqueId().ToString();
    auto keyOf = [&](const base::Ref<parsing::IParseTarget>& target) {
        auto reader = document->CurrentSnapshot()->GetMergedBufferReader();
        return parsing::ParseRequest(document->ParseSourceKey(), std::move(reader), language, target).ParseHashKey();
    };
    EXPECT_EQ(keyOf(document), id + u":" + id);
    document->SetFileName(u"a.txt");
    EXPECT_EQ(keyOf(document), u"a.txt:" + id);
    EXPECT_EQ(parsing::ParseRequest::GetParseHashKey(*document), keyOf(document));
    EXPECT_EQ(keyOf(nullptr), u"a.txt:");

    language->UnregisterService<parsing::IParser>();
    EXPECT_THROW(keyOf(document), base::ArgumentNullException);

    language->RegisterService<parsing::IParser>(base::Make<LengthParser>(log));
    auto target = base::Make<CodeDocument>();
    parsing::ParseRequest request(u"x", document->CurrentSnapshot()->GetMergedBufferReader(), language, target);
    EXPECT_FALSE(request.IsAbandoned());
    target.reset();
    EXPECT_TRUE(request.IsAbandoned()) << "a request does not keep its target";
}

TEST_F(LanguageDocuments, TagsMakeRegionsReadOnly) {
    struct RegionTagger : CollectionTagger<IReadOnlyRegionTag> {
        explicit RegionTagger(const base::Ref<CodeDocument>& document) : CollectionTagger(u"Regions", {}, document) {}
    };
    auto language = base::Make<SyntaxLanguage>(u"A");
    auto provider = base::Make<CodeDocumentTaggerProvider<RegionTagger>>(u"regions");
    language->RegisterService<ICodeDocumentTaggerProvider>(provider);
    document->SetLanguage(language);
    document->SetText(u"0123456789abc");

    auto tagger = base::As<RegionTagger>(provider->GetTagger(base::TypeOf<IReadOnlyRegionTag>(), document));
    auto tag = base::Make<ReadOnlyRegionTag>();
    tagger->Add(TextSnapshotRange(document->CurrentSnapshot(), 5, 10), tag);

    auto canInsert = [&](int32_t offset) {
        bool isDone = document->InsertText(TextChangeTypes::Typing, offset, u"x", {.checkReadOnly = true});
        if (isDone) document->DeleteText(TextChangeTypes::Delete, offset, 1);
        return isDone;
    };
    EXPECT_TRUE(canInsert(5));
    EXPECT_FALSE(canInsert(7));
    EXPECT_TRUE(canInsert(10));
    tag->SetIncludeLastEdge(true);
    EXPECT_FALSE(canInsert(10));
    EXPECT_TRUE(document->IsTextRangeReadOnly({7, 8}));
    EXPECT_FALSE(document->IsTextRangeReadOnly({1, 2}));
    tag->SetIsReadOnly(false);
    EXPECT_TRUE(canInsert(7));
}

TEST(LanguageParseErrors, TheLevelDecidesTheClassification) {
    using namespace parsing;
    ParseError error;
    EXPECT_EQ(error.ToString(), u"Error: ");
    EXPECT_EQ(error.classificationType, ClassificationTypes::SyntaxError());
    ParseError warning(ParseErrorLevel::Warning, u"Unexpected token", TextPositionRange(11, 4, 11, 6));
    EXPECT_EQ(warning.ToString(), u"Warning: Unexpected token (12,5)");
    EXPECT_EQ(warning.classificationType, ClassificationTypes::Warning());
    EXPECT_FALSE(ParseError(ParseErrorLevel::Message, {}, {}).classificationType);
}

}  // namespace
}  // namespace veltramond::text
