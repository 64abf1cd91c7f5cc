/*
 * Checks how a document gets its parse data while parsing runs in the background. The fixture puts
 * a dispatcher into the ambient provider and gives the document a JSON language, so that setting a
 * text leads to a parse. A test sets a text, waits for the request under the document's current
 * key, and then reads the result from the document. The dispatcher is reached through the provider
 * and not through the fixture, so the destructor has to take it out again.
 */
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"
#include "veltramond/text/tests/manual_scheduler.h"
#include "veltramond/text/tests/parsing_fixture.h"
#include "veltramond/text/tests/parsing_json.h"

#include <functional>
#include <gtest/gtest.h>
#include <thread>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;

namespace {

/// Calls a function before each parse.
class WatchedParser final : public ParserBase {
public:
    explicit WatchedParser(std::function<void()> onParse) : ParserBase(u"JSON"), onParse(std::move(onParse)) {}
    base::Ref<IParseData> Parse(ParseRequest& request) override {
        // Runs before the inner parser, so the callback still sees the parse data that the
        // document holds from its former text.
        onParse();
        return parser->Parse(request);
    }

private:
    std::function<void()> onParse;
    base::Ref<json::JsonParser> parser = base::Make<json::JsonParser>();
};

/// Documents are parsed in the background, as in the program.
class ParsingDocument : public testing::Test {
protected:
    ParsingDocument() {
        AmbientParseRequestDispatcherProvider::SetDispatcher(base::Make<ParseRequestDispatcher>());
        auto language = base::Make<SyntaxLanguage>(u"JSON");
        language->RegisterService<IParser>(base::Make<json::JsonParser>());
        document->SetLanguage(language);
    }
    ~ParsingDocument() override { AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr); }

    base::Ref<LLParseData> WaitForParseData() {
        auto dispatcher = AmbientParseRequestDispatcherProvider::Dispatcher();
        // The key is computed at the moment of the call, so a wait after a rename is for the
        // request under the new name. The outcome of the wait is not looked at: after ten seconds
        // the document's data is returned as it is, which may be null.
        dispatcher->WaitForParse(ParseRequest::GetParseHashKey(*document), std::chrono::seconds(10));
        return base::As<LLParseData>(document->ParseData());
    }

    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
};

}  // namespace

TEST_F(ParsingDocument, HasTheTreeOfItsNewestText) {
    for (int edit = 0; edit < 200; ++edit) document->SetText(u"[" + std::u16string(size_t(edit), u'1') + u"\n, 2]");
    document->SetText(u"[\n1, 2");
    auto data = WaitForParseData();
    ASSERT_TRUE(data);
    // A result of one of the 200 former edits would carry an older snapshot and fail here.
    EXPECT_EQ(data->Snapshot(), document->CurrentSnapshot());
    EXPECT_EQ(sample::Show(data->Ast()), "JsonArray(1 2)");
    // The second line, `1, 2`, has four characters, so the missing bracket is reported at the
    // fifth.
    EXPECT_EQ(sample::ShowErrors(*data), "']' expected (2,5)");
}

TEST_F(ParsingDocument, KeepsItsNewestTreeWhenItsFileIsRenamed) {
    document->SetText(u"[1]");
    WaitForParseData();
    document->SetText(u"[2]");
    // Taken before the rename, because the key computed afterwards may be another one. Waiting for
    // it at the end gives the parse of `[2]` its chance to finish late, when it must not replace
    // the tree of `[3]`.
    auto heldBack = ParseRequest::GetParseHashKey(*document);
    document->SetFileName(u"other.json");
    document->SetText(u"[3]");
    WaitForParseData();
    AmbientParseRequestDispatcherProvider::Dispatcher()->WaitForParse(heldBack, std::chrono::seconds(10));
    EXPECT_EQ(sample::Show(base::As<LLParseData>(document->ParseData())->Ast()), "JsonArray(3)");
}

TEST_F(ParsingDocument, HasNoTreeWhileItsTextIsTooLong) {
    // `[1, 2]` has exactly 6 characters and is still parsed, `[1, 2, 3]` has 9 and is not. A
    // shorter text brings the tree back.
    document->SetLongestParsedText(6);
    document->SetText(u"[1, 2]");
    EXPECT_TRUE(WaitForParseData());
    document->SetText(u"[1, 2, 3]");
    EXPECT_FALSE(WaitForParseData());
    document->SetText(u"[1]");
    EXPECT_TRUE(WaitForParseData());
}

TEST_F(ParsingDocument, LetsGoOfALargeTreeBeforeItsTextIsParsedAgain) {
    std::string seen;
    auto language = base::Make<SyntaxLanguage>(u"JSON");
    language->RegisterService<IParser>(base::Make<WatchedParser>([&] {
        auto data = base::As<LLParseData>(document->ParseData());
        if (data) seen = (data->Ast() ? "tree, " : "no tree, ") + sample::ShowErrors(*data);
    }));
    document->SetLanguage(language);
    // The new text's length counts. `[1, 2, 3` has 8 characters, so the former tree is gone when
    // its parse begins, while the errors stay readable. `[1]` has 3, so the former tree is still
    // there, although its own text had 6.
    document->SetLongestTextWithTwoTrees(5);
    document->SetText(u"[1, 2");
    WaitForParseData();
    document->SetText(u"[1, 2, 3");
    auto data = WaitForParseData();
    EXPECT_EQ(seen, "no tree, ']' expected (1,6)");

    document->SetText(u"[1, 2]");
    WaitForParseData();
    EXPECT_EQ(sample::Show(data->Ast()), "JsonArray(1 2 3)") << "Whoever keeps parse data keeps their tree.";
    document->SetText(u"[1]");
    WaitForParseData();
    EXPECT_EQ(seen, "tree, ") << "A small text may have two trees.";
}

TEST_F(ParsingDocument, IsParsedAgainWhenSomebodyAsks) {
    // Counted where the parse runs and read by the test, hence atomic.
    std::atomic<int> count = 0;
    auto language = base::Make<SyntaxLanguage>(u"JSON");
    language->RegisterService<IParser>(base::Make<WatchedParser>([&] { ++count; }));
    document->SetLanguage(language);
    document->SetText(u"[1]");
    WaitForParseData();
    // Setting the language and the text may have led to more than one parse, so only the
    // difference counts.
    int former = count;
    document->QueueParseRequest();
    WaitForParseData();
    EXPECT_EQ(count, former + 1);
}

TEST_F(ParsingDocument, TellsOfItsPropertiesOnItsOwnThread) {
    auto scheduler = std::make_shared<ManualScheduler>();
    base::Scheduler::Scope scope(scheduler);
    int told = 0;
    // `own` is set while subscribing, so it is the test's thread and not the one that notifies.
    auto changed = document->PropertyChanged().Subscribe([&, own = std::this_thread::get_id()](auto&, auto& arguments) {
        EXPECT_EQ(std::this_thread::get_id(), own);
        if (arguments.propertyName == u"ParseData") ++told;
    });
    document->SetText(u"[1]");
    WaitForParseData();
    // The parse is finished, but its notification waits in the scheduler until the loop below runs
    // it.
    EXPECT_EQ(told, 0);
    while (scheduler->RunNext()) continue;
    EXPECT_EQ(told, 1);
    document->SetParseData(nullptr);
    EXPECT_EQ(told, 2) << "Whoever is on that thread need not wait.";
}

TEST_F(ParsingDocument, ATreeOutlivesItsDocument) {
    document->SetText(u"{\"a\": 1}");
    auto data = WaitForParseData();
    // With document and dispatcher gone, `data` alone must keep the nodes and the text that their
    // values are read from.
    document.reset();
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
    EXPECT_EQ(sample::Show(data->Ast()), "JsonObject(JsonMember(\"a\" 1))");
}
