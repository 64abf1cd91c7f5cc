#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/tests/sign_lexer.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

/// The steps from the end of a text to its start, or to the limit: "c (b) a".
std::string StepsOf(std::u16string_view code, int32_t limit = 1000) {
    auto language = base::Make<SyntaxLanguage>(u"Signs");
    language->RegisterService<IMergableLexer>(base::Make<SignLexer>());
    language->RegisterService<ICodeDocumentTaggerProvider>(base::Make<TokenTaggerProvider<>>());
    auto document = base::Make<CodeDocument>();
    document->SetLanguage(language);
    document->SetText(code);
    const auto snapshot = document->CurrentSnapshot();
    TextSnapshotReader reader(snapshot, snapshot->Length());
    BackwardSteps steps(reader, SignKinds, limit);
    std::string shown;
    while (true) {
        auto next = steps.Peek();
        auto step = steps.Next();
        if (!step) break;
        EXPECT_EQ(next->endOffset, step->endOffset);
        EXPECT_EQ(reader.Offset(), step->startOffset);
        TextRange range(step->startOffset, step->endOffset);
        shown += (shown.empty() ? "" : " ") + base::ToUtf8(snapshot->GetSubstring(range, LineTerminator::Newline));
    }
    return shown + (steps.IsBeyondLimit() ? " ..." : "");
}

TEST(StructureBackwardSteps, PassOverBracketsAndBlanks) {
    struct {
        const char16_t* text;
        const char* steps;
    } cases[] = {
        {u"a = b.c(d, (e)) [f] /* ( */ ", "[f] (d, (e)) c . b = a"},
        {u"a(b, [c", "c [ , b ( a"},
        {u"a(b[c) d", "d (b[c) a"},
        // What closes nothing hides neither its block nor what stands before.
        {u"a { b) ; c", "c ; ) b { a"},
        {u"a] b", "b ] a"},
        {u"a({ b(c }) d", "d ({ b(c }) a"},
        {u"a } b) c", "c ) b } a"},
    };
    for (const auto& each : cases) EXPECT_EQ(StepsOf(each.text), each.steps) << base::ToUtf8(each.text);
}

TEST(StructureBackwardSteps, EndAtTheirLimit) {
    EXPECT_EQ(StepsOf(u"a b (c) d", 7), "d (c) b ...");
    EXPECT_EQ(StepsOf(u"a b (c) d", 4), "d ...");
    // Brackets that close nothing make it look at the same code again and again.
    EXPECT_TRUE(StepsOf(u"{" + std::u16string(100'000, u')'), 100'000).ends_with(" ..."));
}

}  // namespace
}  // namespace veltramond::text
