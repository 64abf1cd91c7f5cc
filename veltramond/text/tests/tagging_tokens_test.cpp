/*
 * Checks how the tokens of a document become tags, when the token tagger tells a view of changes,
 * and how long taggers live. Most tests build a document with the C++ test language and read it
 * through an aggregator or straight from the tagger that the document keeps among its properties.
 * Changing the language closes that tagger, and the provider then makes another.
 */
#include "veltramond/text/lexing/tagging/tag_aggregator.h"
#include "veltramond/text/tests/cpp_document.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::text {
namespace {

/// The texts of the tags with their classifications: "int:Keyword".
std::vector<std::u16string> Describe(const std::vector<TagSnapshotRange<IClassificationTag>>& tags) {
    std::vector<std::u16string> texts;
    for (const auto& [range, tag] : tags)
        texts.push_back(range.GetText(LineTerminator::Newline) + u":" + tag->ClassificationType()->Key());
    return texts;
}

TEST(TaggingTokens, TokensBecomeClassifiedTags) {
    auto document = MakeCppDocument(u"int a;\nreturn b;");
    auto snapshot = document->CurrentSnapshot();
    auto aggregator = base::Make<TagAggregator<IClassificationTag>>(document);
    // Only the keywords carry a classification here; names, punctuation and white space give no
    // classification tag.
    EXPECT_EQ(Describe(aggregator->GetTags(snapshot->SnapshotRange())),
              (std::vector<std::u16string>{u"int:Keyword", u"return:Keyword"}));
    EXPECT_EQ(Describe(aggregator->GetTags(TextSnapshotRange(snapshot, 1, 2))), std::vector<std::u16string>{u"int:Keyword"})
        << "tokens come whole";

    auto tokens = base::Make<TagAggregator<ITokenTag>>(document);
    std::u16string text;
    // Token tags leave nothing out, unlike the classified ones: joined in order they give back the
    // whole text, line break included.
    for (const auto& [range, tag] : tokens->GetTags(snapshot->SnapshotRange())) {
        EXPECT_EQ(range.TextRange(), tag->Token().TextRange());
        text += range.GetText(LineTerminator::Newline);
    }
    EXPECT_EQ(text, u"int a;\nreturn b;");
}

TEST(TaggingTokens, AViewHearsOfTokensThatChangedBehindIt) {
    std::u16string text;
    for (int line = 0; line < 50; ++line) text += u"int a;\n";
    auto document = MakeCppDocument(text);
    auto tagger = base::As<TokenTagger>(document->Properties().Get(TokenTaggerKey()).Object());
    std::vector<TextRange> changes;
    auto changed =
        tagger->TagsChanged().Subscribe([&](auto&, const auto& e) { changes.push_back(e.snapshotRange.TextRange()); });
    // Asks for the first line only, with or without the mark that a view is asking, and returns
    // the changes told meanwhile. The sink stops at the tag numbered mostTags; 100 is far more
    // than the line has, so it is read to its end.
    auto ask = [&](bool isForView, int mostTags) {
        int count = 0;
        auto snapshot = document->CurrentSnapshot();
        TextSnapshotRange firstLine(snapshot, snapshot->Lines().GetLineTextRange(0));
        TagSink<ITokenTag> sink = [&](const auto&) { return ++count < mostTags; };
        tagger->GetTags({NormalizedTextSnapshotRangeCollection(firstLine), isForView}, sink);
        return std::exchange(changes, {});
    };
    ask(true, 100);
    // Has the whole text turned into tokens before the edit. That alone changes nothing for the
    // view, so the next request tells of nothing.
    tagger->GetTokens(document->CurrentSnapshot()->SnapshotRange(), nullptr, true);
    EXPECT_TRUE(ask(true, 100).empty());

    // An unclosed comment at the start changes the tokens of all lines below it.
    document->InsertText(TextChangeTypes::Typing, 0, u"/*");
    EXPECT_TRUE(ask(false, 100).empty());
    EXPECT_EQ(ask(true, 100), (std::vector<TextRange>{{9, document->CurrentSnapshot()->Length()}}));
    EXPECT_TRUE(ask(true, 100).empty());
}

TEST(TaggingTokens, ADocumentHasOneTokenTaggerPerLanguage) {
    struct OtherTagger : TokenTagger {
        using TokenTagger::TokenTagger;
    };
    auto document = MakeCppDocument(u"int a;");
    TokenTaggerProvider<> provider;
    TokenTaggerProvider<OtherTagger> otherProvider;
    auto tagger = provider.GetTagger(base::TypeOf<ITokenTag>(), document);
    // The tagger that is there already wins, even when this provider would make another type and
    // is asked for another kind of tag.
    EXPECT_EQ(otherProvider.GetTagger(base::TypeOf<IClassificationTag>(), document), tagger);
    EXPECT_FALSE(provider.GetTagger(base::TypeOf<IReadOnlyRegionTag>(), document));

    int closedCount = 0;
    auto closed = tagger->Closed().Subscribe([&](auto&, auto&) { ++closedCount; });
    // A new language object counts as a change even if it describes the same language.
    document->SetLanguage(MakeCppLanguage());
    EXPECT_EQ(closedCount, 1);
    EXPECT_FALSE(tagger->Document());
    EXPECT_NE(provider.GetTagger(base::TypeOf<ITokenTag>(), document), tagger);
    // A closed tagger gives no tokens instead of failing.
    EXPECT_EQ(base::As<TokenTagger>(tagger)->GetTokens(document->CurrentSnapshot()->SnapshotRange()).tokens.Count(), 0);
}

TEST(TaggingTokens, TagsDescribeThemselves) {
    auto document = base::Make<CodeDocument>();
    document->SetText(u"abc");
    auto tag = base::Make<ReadOnlyRegionTag>();
    TagSnapshotRange<IReadOnlyRegionTag> range{TextSnapshotRange(document->CurrentSnapshot(), 1, 2), tag};
    EXPECT_EQ(range.ToString(),
              u"TagSnapshotRange{Ver=1,StartOffset=1,EndOffset=2,Tag=ReadOnlyRegionTag{Type=ReadOnlyRegion}}");
    // A default range has no place in any text, and its tag is left out of the description.
    EXPECT_EQ((TagSnapshotRange<IReadOnlyRegionTag>{{}, tag}.ToString()), u"{Deleted}");
}

TEST(TaggingTokens, NeitherTaggersNorAggregatorsKeepTheDocument) {
    auto document = MakeCppDocument(u"int a;");
    auto aggregator = base::Make<TagAggregator<IClassificationTag>>(document);
    base::WeakRef<CodeDocument> link = document;
    auto snapshot = document->CurrentSnapshot();
    // Drops the only owning reference. The aggregator and the snapshot are still alive, so the
    // link would not expire if either owned the document.
    document.reset();
    EXPECT_TRUE(link.expired());
    EXPECT_TRUE(aggregator->GetTags(snapshot->SnapshotRange()).empty());
}

}  // namespace
}  // namespace veltramond::text
