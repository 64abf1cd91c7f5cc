/*
 * Checks how a snapshot reader moves through a document by characters, lines, words and tokens.
 * The tokens come from three sources: the C++ lexer behind `MakeCppDocument`, a hand-filled tagger
 * stored in the document's properties, and a lexer that counts its calls. A move that finds no
 * target returns false and leaves the reader at the start or end of the snapshot, which several
 * tests rely on for their next step. The last two tests use long texts, to compare tokens read
 * piecemeal with the whole list and to bound the cost of far jumps.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/tests/cpp_document.h"

#include <atomic>
#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

using Id = CppLexer::TokenId;

// The reader belongs to the snapshot that is current at this call, so the tests make their edits
// first.
TextSnapshotReader ReadAt(const base::Ref<CodeDocument>& document, int32_t offset) {
    return document->CurrentSnapshot()->GetReader(offset);
}

TEST(ReaderNavigation, MovesByCharactersLinesAndWords) {
    auto document = base::Make<CodeDocument>();
    // The line ends stand at 7 and 8 and `three` starts at 9, which makes offset 8 an empty line:
    // its start and its end at once.
    document->SetText(u"one two\n\nthree");
    auto reader = ReadAt(document, 4);
    EXPECT_EQ(reader.PeekTextReverse(10), u"one ");
    EXPECT_EQ(reader.PeekText(2), u"tw");
    EXPECT_EQ(reader.ReadTextReverse(2), u"e ");
    EXPECT_EQ(reader.Offset(), 2);
    EXPECT_THROW(reader.PeekText(-1), base::ArgumentOutOfRangeException);

    // From offset 2 this goes to 8, and the step back to the previous line's end then gives 7,
    // just behind `two`.
    reader.GoToNextSnapshotLineStart();
    EXPECT_TRUE(reader.IsAtSnapshotLineStart() && reader.IsAtSnapshotLineEnd());
    reader.GoToPreviousSnapshotLineEnd();
    EXPECT_EQ(reader.Offset(), 7);
    EXPECT_TRUE(reader.GoToPreviousWordStart());
    EXPECT_EQ(reader.Offset(), 4);
    EXPECT_TRUE(reader.GoToCurrentWordEnd());
    EXPECT_EQ(reader.Offset(), 7);
    reader.SetOffset(11);
    EXPECT_FALSE(reader.GoToNextWordStart()) << "there is none";
    EXPECT_TRUE(reader.IsAtSnapshotEnd());
    reader.GoToNextSnapshotLineStart();
    EXPECT_TRUE(reader.IsAtSnapshotEnd());
}

TEST(ReaderNavigation, WithoutALexerThereAreNoTokens) {
    auto document = base::Make<CodeDocument>();
    document->SetText(u"a b");
    auto reader = ReadAt(document, 1);
    // With no token to go by, the result is empty but the reader still moves: reading goes from 1
    // to 2, and the searches run to either end.
    EXPECT_FALSE(reader.Token());
    EXPECT_FALSE(reader.ReadToken());
    EXPECT_EQ(reader.Offset(), 2);
    EXPECT_FALSE(reader.GoToPreviousToken());
    EXPECT_TRUE(reader.IsAtSnapshotStart());
    EXPECT_FALSE(reader.GoToNextToken());
    EXPECT_TRUE(reader.IsAtSnapshotEnd());
}

// Carries nothing but an id that matters. Its token is made with the same 0 and 1 for both words,
// yet the test reads `one` and `two` in full, so the extent has to come from the tagged range.
class WordTag final : public base::Object, public ITokenTag {
    CLASS(WordTag, base::Object)
public:
    explicit WordTag(int32_t id) {
        MergableTokenLexerData data;
        data.tokenId = id;
        token = text::Token(0, 1, {}, {}, MergableLexerFlags::None, nullptr, data);
    }
    const text::Token& Token() const override { return token; }

private:
    text::Token token;
};

TEST(ReaderNavigation, ReadsTokensThatNoLexerHasMade) {
    class WordTagger final : public CollectionTagger<ITokenTag> {
    public:
        explicit WordTagger(const base::Ref<CodeDocument>& document) : CollectionTagger(u"Words", {}, document) {}
    };
    auto document = base::Make<CodeDocument>();
    document->SetText(u"one two");
    auto words = base::Make<WordTagger>(document);
    // Stored under this key, the tagger is found by the reader just as one made from a lexer would
    // be.
    document->Properties().Set(TokenTaggerKey(), base::Value(base::Ref<Tagger>(words)));
    // The later word is added first, so the order of adding must not count for the order of
    // reading.
    words->Add({document->CurrentSnapshot(), 4, 7}, base::Make<WordTag>(Id::Keyword));
    words->Add({document->CurrentSnapshot(), 0, 3}, base::Make<WordTag>(Id::Identifier));
    // Both ranges were given for the snapshot before this edit. The blank moves them on by one, to
    // 1..4 and 5..8, and leaves offset 0 without a token.
    document->InsertText(TextChangeTypes::Typing, 0, u" ");
    auto reader = ReadAt(document, 0);
    EXPECT_FALSE(reader.Token());
    EXPECT_TRUE(reader.GoToNextToken());
    EXPECT_EQ(reader.TokenText(), u"one");
    EXPECT_TRUE(reader.GoToNextTokenWithId(Id::Keyword));
    EXPECT_EQ(reader.TokenText(), u"two");
}

TEST(ReaderNavigation, FindsTokensByIdKeyAndNesting) {
    auto document = MakeCppDocument(u"f((a), b) + g;");
    auto reader = ReadAt(document, 0);
    EXPECT_EQ(reader.TokenText(), u"f");
    EXPECT_TRUE(reader.GoToNextTokenWithId(Id::Operator));
    // The operator stands at 10, with a blank at 9, the parenthesis at 8 and b at 7. Three tokens
    // back from here is therefore b, blanks included in the count.
    EXPECT_EQ(reader.Offset(), 10);
    EXPECT_TRUE(reader.IsAtTokenStart());
    EXPECT_EQ(reader.PeekTokenReverse()->Id(), Id::Whitespace);
    EXPECT_EQ(reader.Offset(), 10);
    EXPECT_TRUE(reader.GoToPreviousToken(3));
    EXPECT_EQ(reader.TokenText(), u"b");
    // No keyword or string follows, so the reader runs to the end, and the next step back starts
    // from there.
    EXPECT_FALSE(reader.GoToNextTokenWithId({Id::Keyword, Id::String}));
    EXPECT_TRUE(reader.IsAtSnapshotEnd());
    EXPECT_TRUE(reader.GoToPreviousToken());
    EXPECT_EQ(reader.TokenText(), u";");
    EXPECT_TRUE(reader.GoToPreviousTokenWithId(Id::Identifier));
    EXPECT_EQ(reader.TokenText(), u"g");
    EXPECT_FALSE(reader.GoToPreviousTokenWithId(Id::Keyword));
    EXPECT_TRUE(reader.IsAtSnapshotStart());
    EXPECT_EQ(reader.Language(), document->Language());
}

/// The tokens of all windows, read forwards or backwards from anywhere, are those of the document.
TEST(ReaderNavigation, WindowsGiveTheTokensOfTheDocument) {
    // A new seed for each run; the trace shows it when a check fails, so that the text can be made
    // again.
    const auto seed = std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    // Comments and strings with blanks or line ends inside give a window the chance to begin in
    // the middle of a token.
    const std::u16string_view pieces[] = {u"int ",   u"a",        u" = 12;\n", u"/* x\ny */", u"\"s t\"",
                                          u"// c\n", u"f(x, y);", u"{\n",      u"}\n"};
    std::u16string text;
    while (text.size() < 20000) text += pieces[random() % std::size(pieces)];
    auto document = MakeCppDocument(text);
    auto tagger = base::As<TokenTagger>(document->Properties().Get(TokenTaggerKey()).Object());
    auto tokens = tagger->GetTokens(document->CurrentSnapshot()->SnapshotRange()).tokens;

    auto reader = ReadAt(document, 0);
    // The last token of the list is left out in both directions: once the ones before it are read,
    // the reader is already at the end.
    for (int32_t index = 0; index < tokens.Count() - 1; ++index) ASSERT_EQ(reader.ReadToken(), tokens[index]) << index;
    EXPECT_TRUE(reader.IsAtSnapshotEnd());
    for (int32_t index = tokens.Count() - 1; index-- > 0;) ASSERT_EQ(reader.ReadTokenReverse(), tokens[index]) << index;

    // The index runs from 1 to Count - 3, so both neighbours exist and neither is the last token.
    // With 10 tokens it is 1 to 7, and the neighbours lie within 0 to 8.
    for (int jump = 0; jump < 200; ++jump) {
        // Behind the last one there is only the end.
        auto index = static_cast<int32_t>(random() % (tokens.Count() - 3)) + 1;
        reader.SetOffset(tokens[index].StartOffset());
        ASSERT_EQ(reader.Token(), tokens[index]);
        ASSERT_EQ(reader.PeekTokenReverse(), tokens[index - 1]);
        ASSERT_TRUE(reader.GoToNextToken());
        ASSERT_EQ(reader.Token(), tokens[index + 1]);
    }
}

/// Makes a token of each character, and counts them.
struct CountingLexer : MergableLexerBase {
    CountingLexer() {
        auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
    }
    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
        ++count;
        reader.Read();
        return {MatchType::ExactMatch, {state, 1}};
    }
    // Mutable because `GetNextToken` is const. With one character per token, the count is also the
    // number of characters lexed.
    mutable std::atomic<int> count = 0;
};

TEST(ReaderNavigation, FarPlacesCostNoMoreThanNearOnes) {
    auto lexer = base::Make<CountingLexer>();
    auto language = base::Make<SyntaxLanguage>(u"Characters");
    language->RegisterService<IMergableLexer>(lexer);
    language->RegisterService<ICodeDocumentTaggerProvider>(base::Make<TokenTaggerProvider<>>());
    auto document = base::Make<CodeDocument>();
    document->SetLanguage(language);
    document->SetText(std::u16string(500'000, u'x'));
    // Asks for a token at the far end first, so that the jumps below are measured on a document
    // that has been read that far.
    ReadAt(document, 500'000).Token();

    auto reader = ReadAt(document, 100);
    reader.Token();
    // Counts from here on. Lexing from the start of the text to 450,000 would take 450,000 calls,
    // far above the 20,000 allowed for both jumps together.
    lexer->count = 0;
    reader.SetOffset(450'000);
    EXPECT_TRUE(reader.PeekTokenReverse());
    reader.SetOffset(1000);
    EXPECT_TRUE(reader.PeekTokenReverse());
    EXPECT_LT(lexer->count, 20'000);
}

}  // namespace
}  // namespace veltramond::text
