/*
 * Checks that the tokens a LexerContextProvider gives after edits are those that lexing the whole
 * text anew would give, that it reads little to get them, and that views learn which other tokens
 * have changed. Fixture joins a lexer, a document and a provider; tests edit the document and then
 * ask for ranges or lines of its current snapshot. News of changes comes in two ways, as
 * invalidateThroughOffset in an answer and through the TokensChanged event. Tests that depend on
 * work in the background either drive a ManualScheduler by hand or wait for the thread pool before
 * they look at what a listener has noted.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/tests/cpp_document.h"
#include "veltramond/text/tests/manual_scheduler.h"
#include "veltramond/text/tests/mixed_lexers.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <thread>

namespace veltramond::text {
namespace {

struct Fixture {
    explicit Fixture(base::Ref<IMergableLexer> lexer, std::u16string_view text = u"")
        : lexer(std::move(lexer)), document(base::Make<CodeDocument>()) {
        document->SetText(text);
        provider = base::Make<LexerContextProvider>(document);
    }

    // Asks for the snapshot of this moment and passes no parse context. Tests that need an older
    // snapshot, or that go on from an earlier answer, call the provider themselves.
    LexedTokens GetTokens(int32_t start, int32_t end, bool isForView = true) const {
        return provider->GetTokens(lexer, {document->CurrentSnapshot(), start, end}, nullptr, isForView);
    }
    LexedTokens GetLine(int32_t line) const {
        TextRange range = document->CurrentSnapshot()->Lines().GetLineTextRange(line);
        return GetTokens(range.startOffset, range.endOffset);
    }
    void Replace(int32_t offset, int32_t length, std::u16string_view text) const {
        document->ReplaceText(TextChangeTypes::Typing, offset, length, text);
    }

    base::Ref<IMergableLexer> lexer;
    base::Ref<CodeDocument> document;
    base::Ref<LexerContextProvider> provider;
};

// Puts the id, both ranges and the key of the lexical state into one text for each token. Two sets
// compare equal only if all of these agree, and a failure prints them readably.
std::vector<std::u16string> Describe(const TokenSet& tokens) {
    std::vector<std::u16string> result;
    for (const Token& token : tokens) {
        result.push_back(base::ToText(token.Id()) + token.PositionRange().ToString() + token.TextRange().ToString() +
                         token.LexicalState()->Key());
    }
    return result;
}

/// The tokens of the range, lexed from the start of the text by somebody who knows nothing yet.
std::vector<std::u16string> LexFromScratch(const Fixture& fixture, int32_t start, int32_t end) {
    auto provider = base::Make<LexerContextProvider>(fixture.document);
    auto snapshot = fixture.document->CurrentSnapshot();
    auto all = provider->GetTokens(fixture.lexer, {snapshot, 0, snapshot->Length()}).tokens;
    // Also checks that the tokens cover the text without a break: each must start where the one
    // before it ended, and the last must end at the length of the text.
    int32_t expectedStart = 0;
    std::vector<Token> wanted;
    for (const Token& token : all) {
        EXPECT_EQ(token.StartOffset(), expectedStart) << "a gap or an overlap";
        expectedStart = token.EndOffset();
        // The empty token at the end of the document belongs to a range that reaches the end, but
        // not to an empty range there, unless the document is empty too. In "a b" the range 2 to 3
        // gets "b" and the end, while 3 to 3 gets nothing. An empty range inside a longer token
        // still gets that token.
        bool isAtEnd = token.Length() == 0 && end == snapshot->Length() && (start < end || end == 0);
        if (isAtEnd || (token.StartOffset() < end && token.EndOffset() > start)) wanted.push_back(token);
    }
    EXPECT_EQ(expectedStart, snapshot->Length());
    return Describe(TokenSet({start, end}, std::move(wanted)));
}

/// A lexer, and pieces of text that say much to it.
struct Sample {
    base::Ref<IMergableLexer> lexer;
    std::vector<std::u16string_view> pieces;
};

class LexerContextsEdited : public testing::TestWithParam<int> {
protected:
    // Index 2 has no branch and falls through to the PageLexer at the bottom. The indexes come
    // from the Range(0, 4) below, so another lexer needs a branch here and a larger range there.
    static Sample MakeSample(int index) {
        if (index == 0)
            return {base::Make<CppLexer>(),
                    {u"/*", u"*/", u"//", u"\n", u"\"", u"'", u"\\", u"R\"(", u")\"", u"for", u"x1", u" ", u"0x1F", u"<<=",
                     u"é"}};
        // The line break stands here twice so that it is drawn twice as often as the other pieces.
        if (index == 1) return {base::Make<CodeLexer>(), {u"\"a\"", u":", u"\n", u"\n", u" ", u"a", u"{", u"}"}};
        if (index == 3) return {MakeLexerThatRemembers(), {u"<<A", u"<<B", u"<<", u"\nA\n", u"\nB\n", u"A", u"\n", u"x"}};
        return {base::Make<PageLexer>(), {u"<%", u"%>", u"<", u"\n", u"\n", u" ", u"a", u"{", u"}"}};
    }
};

TEST_P(LexerContextsEdited, GivesTheSameTokensAsLexingFromScratch) {
    const unsigned seed = std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    // Gives a number from 0 to limit - 1, so the limit must be above zero. That is why lengths are
    // passed with 1 added, which also lets the end of the text be chosen.
    auto below = [&random](int32_t limit) { return static_cast<int32_t>(random() % static_cast<unsigned>(limit)); };
    const Sample sample = MakeSample(GetParam());
    auto piece = [&] { return sample.pieces[random() % sample.pieces.size()]; };

    for (int document = 0; document < 50; ++document) {
        std::u16string text;
        // Every fourth document has up to 999 pieces and the others up to 59. Deletions below
        // follow the same split, up to 199 characters against up to 4.
        for (int count = below(document % 4 ? 60 : 1000); count > 0; --count) text += piece();
        Fixture fixture(sample.lexer, text);
        for (int step = 0; step < 60; ++step) {
            // Zero, one or two edits come before each request, so some requests meet a snapshot
            // that was asked about before and others meet two edits at once.
            for (int edits = below(3); edits > 0; --edits) {
                int32_t length = fixture.document->CurrentSnapshot()->Length();
                int32_t offset = below(length + 1);
                // About one edit in three deletes, and never more than what follows the offset.
                int32_t deleted = below(3) ? 0 : std::min(below(document % 4 ? 5 : 200), length - offset);
                fixture.Replace(offset, deleted, below(5) ? piece() : u"");
            }
            int32_t length = fixture.document->CurrentSnapshot()->Length();
            int32_t start = below(length + 1);
            // At most 59 characters, and never past the end of the text. The range may be empty.
            int32_t end = start + below(std::min(60, length - start + 1));
            // Two requests in three are made as for a view. The tokens have to be the same either
            // way.
            auto tokens = fixture.GetTokens(start, end, below(3) > 0).tokens;
            ASSERT_EQ(Describe(tokens), LexFromScratch(fixture, start, end))
                << "document " << document << ", step " << step << ", range " << start << " to " << end << " of\n"
                << base::ToUtf8(fixture.document->CurrentSnapshot()->GetText(LineTerminator::Newline));
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Lexers, LexerContextsEdited, testing::Range(0, 4));

std::u16string Repeat(std::u16string_view text, int count) {
    std::u16string result;
    while (count-- > 0) result += text;
    return result;
}

TEST(LexerContexts, AnswersHoldTheEndOfTheDocument) {
    // Even an empty range gets a token if the document is empty.
    EXPECT_EQ(Fixture(base::Make<CppLexer>()).GetTokens(0, 0).tokens[0].Id(), TokenIdProviderBase::DocumentEnd);
    Fixture fixture(base::Make<CppLexer>(), u"a b");
    // The range that reaches the end holds "b" and the end of the document, the one from 1 to 2
    // only the blank.
    EXPECT_EQ(fixture.GetTokens(2, 3).tokens.Count(), 2);
    EXPECT_EQ(fixture.GetTokens(1, 2).tokens.Count(), 1);
}

TEST(LexerContexts, TellsViewsHowFarTokensHaveChanged) {
    Fixture fixture(base::Make<CppLexer>(), Repeat(u"int x;\n", 3000) + u"// */\n" + Repeat(u"int x;\n", 100));
    // Lines are asked for once beforehand, so that the edits below change tokens that have already
    // been given out.
    for (int32_t line = 0; line < 3100; ++line) fixture.GetLine(line);

    fixture.Replace(7 * 10 + 3, 0, u"y");
    EXPECT_EQ(fixture.GetLine(10).invalidateThroughOffset, 7 * 11);
    EXPECT_EQ(fixture.GetLine(11).invalidateThroughOffset, 7 * 12);
    // A comment that is not closed for a long time.
    fixture.Replace(7 * 10, 0, u"/*");
    EXPECT_EQ(fixture.GetLine(10).invalidateThroughOffset, fixture.document->CurrentSnapshot()->Length());
    EXPECT_EQ(fixture.GetLine(2000).tokens[0].Id(), CppLexer::Comment);
    EXPECT_EQ(fixture.GetLine(3001).tokens[0].Id(), CppLexer::Keyword);
}

TEST(LexerContexts, GoOnWhereAnEarlierRangeEnded) {
    Fixture fixture(base::Make<CppLexer>(), u"/* a\nb */ int x;");
    auto snapshot = fixture.document->CurrentSnapshot();
    auto first = fixture.provider->GetTokens(fixture.lexer, {snapshot, 0, 6}).tokens;
    // The range ends at 6, inside the comment that started at 0. The context points to the start
    // of the last token and not to the end of the range, so that the next request begins at a
    // border between tokens.
    EXPECT_EQ(first.ParseContext()->Offset(), first.LastToken()->StartOffset());
    auto next = fixture.provider->GetTokens(fixture.lexer, {snapshot, 6, 17}, first.ParseContext()).tokens;
    EXPECT_EQ(Describe(next), LexFromScratch(fixture, 6, 17));

    // An old snapshot keeps its tokens.
    fixture.Replace(0, 2, u"");
    auto old = fixture.provider->GetTokens(fixture.lexer, {snapshot, 6, 17}).tokens;
    EXPECT_EQ(Describe(old), Describe(next));
}

/// Counts how many tokens are read.
class CountingLexer final : public MergableLexerBase {
public:
    CountingLexer() {
        auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
    }
    // A token is either a whole line with its break, with id 1, or all from "#" through the next
    // "!", with id 2, over any number of lines. Without a "!" the second kind takes the rest of
    // the text. One token for each line makes the counts in the test easy to foresee.
    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
        ++count;
        bool isComment = reader.Peek() == u'#';
        if (isComment) {
            while (!reader.IsAtEnd() && reader.Read() != u'!') {
            }
        } else {
            reader.ReadThrough(u'\n', reader.Length());
        }
        return {MatchType::ExactMatch, {state, isComment ? 2 : 1}};
    }
    // Mutable because GetNextToken is const, and atomic so that the count holds whichever thread
    // does the lexing.
    mutable std::atomic<int> count = 0;
};

TEST(LexerContexts, LexWhatChangedAndNotWhatLiesBetween) {
    auto lexer = base::Make<CountingLexer>();
    Fixture fixture(lexer, Repeat(u"a line\n", 20'000));
    fixture.GetLine(3);
    fixture.GetLine(19'000);
    EXPECT_GE(lexer->count.exchange(0), 19'000);
    for (int key = 0; key < 10; ++key) {
        fixture.Replace(21, 0, u"x");
        fixture.GetLine(19'000);
        fixture.GetLine(3);
    }
    EXPECT_LT(lexer->count.exchange(0), 10'000);

    // A token over many lines is read once, not for each line.
    auto readComment = [&] {
        // One request in the middle makes the long token known. After that the count must stay at
        // 0 for the 899 lines asked for, all of which lie inside the token's 1000 lines.
        fixture.GetLine(500);
        lexer->count = 0;
        for (int32_t line = 1; line < 900; ++line) EXPECT_EQ(fixture.GetLine(line).tokens[0].Id(), 2);
        EXPECT_EQ(lexer->count, 0);
    };
    std::u16string comment = u"#" + Repeat(u"in a comment\n", 1000);
    fixture.Replace(0, 0, comment + u"!");
    readComment();
    // Without its end, all of the text belongs to it.
    fixture.Replace(static_cast<int32_t>(comment.size()), 1, u"");
    // The deleted character was the "!", whose offset is the length of the comment before it.
    readComment();
}

TEST(LexerContexts, NobodyAtTheKeyboardWaitsForAWholeDocument) {
    auto scheduler = std::make_shared<ManualScheduler>();
    base::Scheduler::Scope scope(scheduler);
    Fixture fixture(base::Make<CppLexer>(), u"/*" + Repeat(u"a long comment\n", 100'000));
    std::vector<TextRange> announced;
    auto subscription = fixture.provider->TokensChanged().Subscribe(
        [&announced](auto&, const TextSnapshotRange& range) { announced.push_back(range.TextRange()); });
    // Old announcements are cleared first so that only a new one ends the loop. When the scheduler
    // has nothing to run, the loop sleeps for a millisecond and tries again.
    auto runUntilAnnounced = [&] {
        announced.clear();
        while (announced.empty())
            if (!scheduler->RunNext()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };

    // Reaching this line means reading more than a million characters of comment. The answer comes
    // back with no tokens instead of keeping the caller waiting, and the announcement follows
    // later.
    EXPECT_EQ(fixture.GetLine(90'000).tokens.Count(), 0);
    runUntilAnnounced();
    TextRange line = fixture.document->CurrentSnapshot()->Lines().GetLineTextRange(90'000);
    EXPECT_TRUE(announced.back().Contains(line));
    EXPECT_EQ(fixture.GetLine(90'000).tokens[0].Id(), CppLexer::Comment);

    // Until it is known better, the tokens stay as they were.
    fixture.Replace(2, 0, u"*/");
    fixture.GetLine(0);
    // The comment is closed at the start now, yet the far line goes on showing its old token until
    // the announcement comes. After that "a" is an identifier.
    EXPECT_EQ(fixture.GetLine(90'000).tokens[0].Id(), CppLexer::Comment);
    runUntilAnnounced();
    EXPECT_EQ(fixture.GetLine(90'000).tokens[0].Id(), CppLexer::Identifier);
}

TEST(LexerContexts, WhoAsksBehindAnEditFirstHearsOfTheLinesBetween) {
    Fixture fixture(base::Make<CppLexer>(), u"a /*\nb\nc\nd\n");
    for (int line = 0; line < 4; ++line) fixture.GetLine(line);
    std::vector<TextRange> announced;
    auto subscription = fixture.provider->TokensChanged().Subscribe(
        [&announced, asking = std::this_thread::get_id()](auto&, const TextSnapshotRange& range) {
            EXPECT_NE(std::this_thread::get_id(), asking) << "it may hold a lock that listeners want";
            announced.push_back(range.TextRange());
        });
    fixture.Replace(2, 2, u"");
    fixture.GetLine(3);  // as a view does that brings the caret into sight
    base::WaitForThreadPool();
    ASSERT_EQ(announced.size(), 1u);
    EXPECT_TRUE(announced[0].Contains(TextRange(3, 6)));
    fixture.GetLine(0);
    base::WaitForThreadPool();
    EXPECT_EQ(announced.size(), 1u);
}

/// Brackets are one token over any number of lines, if they are closed.
class BracketLexer final : public MergableLexerBase {
public:
    static constexpr int32_t Bracketed = 2;

    BracketLexer() {
        auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
    }
    // The test for "[" comes first, so the search for "]" only starts behind an opening bracket.
    // It goes on over line breaks.
    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
        int32_t start = reader.Offset();
        bool isBracketed = reader.Read() == u'[' && reader.ReadThrough(u']', reader.Length());
        // Takes back whatever the search has read, so that the token is one character long and
        // lexing goes on right behind it.
        if (!isBracketed) reader.SetOffset(start + 1);
        return {MatchType::ExactMatch, {state, isBracketed ? Bracketed : 1}};
    }
};

/// What opens a bracket may stand far above the edit that closes it no longer.
TEST(LexerContexts, TellViewsOfTokensThatChangeAboveAnEdit) {
    enum class OtherEdits { None, Above, ManyBelow };
    for (auto others : {OtherEdits::None, OtherEdits::Above, OtherEdits::ManyBelow}) {
        Fixture fixture(base::Make<BracketLexer>(), u"x\na\n[b\nc\nd]\ne\n" + Repeat(u"x\n", 500));
        for (int line = 0; line < 6; ++line) fixture.GetLine(line);
        TextRange announced = TextRange::Deleted;
        auto subscription = fixture.provider->TokensChanged().Subscribe([&announced](auto&, const TextSnapshotRange& range) {
            announced = TextRange::Union(announced, range.TextRange());
        });
        // As when all matches are replaced, and nobody scrolls there.
        for (int32_t edit = 0; others == OtherEdits::ManyBelow && edit < 500; ++edit)
            fixture.Replace(14 + 2 * edit, 1, u"y");
        // The extra edits above and below put one character in place of one, so the offsets used
        // from here on are right in all three cases.
        if (others == OtherEdits::Above) fixture.Replace(0, 1, u"y");
        fixture.Replace(10, 1, u"-");
        if (others == OtherEdits::Above) fixture.GetLine(0);
        fixture.GetLine(4);
        base::WaitForThreadPool();
        EXPECT_TRUE(announced.Contains(TextRange(4, 8))) << int(others) << base::ToUtf8(announced.ToString());
        EXPECT_EQ(fixture.GetLine(2).tokens[0].Id(), 1);
    }
}

/// As when a file is read again that others have changed: the view keeps the line between, and asks for the others.
TEST(LexerContexts, TellViewsOfLinesBetweenTheOperationsOfAChange) {
    struct {
        std::u16string rest;
        int32_t deletion = 0;
    } cases[] = {{u"", 6}, {Repeat(u"int x;\n", 1000), 30}};
    for (const auto& [rest, deletion] : cases) {
        Fixture fixture(base::Make<CppLexer>(), u"int a;\nint b;\nint c;" + rest);
        for (int line = 0; line < 3; ++line) fixture.GetLine(line);
        auto change = fixture.document->CreateTextChange(TextChangeTypes::Custom);
        change->ReplaceText(0, 6, u"/*");
        change->ReplaceText(10, deletion, u"*/");
        change->Apply();
        ASSERT_EQ(fixture.document->CurrentSnapshot()->Lines()[1].Text(), u"int b;");
        EXPECT_GE(fixture.GetLine(0).invalidateThroughOffset, 9) << rest.size();
    }
}

TEST(LexerContexts, WhoAsksTooEarlyHearsWhenTheTokensAreThere) {
    auto scheduler = std::make_shared<ManualScheduler>();
    base::Scheduler::Scope scope(scheduler);
    auto document = MakeCppDocument(Repeat(u"int number;\n", 100'000));
    // Tells false as long as there is no token at the offset, which is how the test sees that the
    // text is not lexed yet.
    auto isKeyword = [&](int32_t offset) {
        auto token = document->CurrentSnapshot()->GetReader(offset).Token();
        return token && token->Id() == CppLexer::Keyword;
    };
    auto waitFor = [&](const base::Task<>& task) {
        while (!task.IsCompleted())
            if (!scheduler->RunNext()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    constexpr int32_t Start = 12 * 90'000;
    EXPECT_FALSE(isKeyword(Start));
    auto lexed = WhenLexed({document->CurrentSnapshot(), Start});
    EXPECT_FALSE(lexed.IsCompleted());
    // The text that somebody waits for moves with edits.
    document->InsertText(TextChangeTypes::Typing, 0, u"int x;\n");
    waitFor(lexed);
    // The inserted line has 7 characters and pushes the awaited keyword back by as much.
    EXPECT_TRUE(isKeyword(Start + 7));
    EXPECT_TRUE(WhenLexed({document->CurrentSnapshot(), Start}).IsCompleted());
    // Nobody waits for little text, or where there are no tokens.
    document->InsertText(TextChangeTypes::Typing, 0, u"int y;\n");
    EXPECT_TRUE(WhenLexed({document->CurrentSnapshot(), Start}).IsCompleted());
    document->SetLanguage(SyntaxLanguage::PlainText());
    EXPECT_TRUE(WhenLexed({document->CurrentSnapshot(), Start}).IsCompleted());
}

TEST(LexerContexts, ServeEditsAndRequestsFromSeveralThreads) {
    Fixture fixture(base::Make<PageLexer>(), Repeat(u"text <% {a \"b\" } %>\n", 2000));
    std::atomic<bool> isDone = false;
    std::vector<std::thread> readers;
    for (int reader = 0; reader < 3; ++reader) {
        readers.emplace_back([&fixture, &isDone, reader] {
            for (unsigned round = reader; !isDone; ++round) {
                auto snapshot = fixture.document->CurrentSnapshot();
                // Keeps the start at least 100 characters before the end, so that start + 50 is
                // always inside the text. The text has 40,000 characters at first and only grows,
                // since each edit inserts 4 and deletes at most 2.
                int32_t start = static_cast<int32_t>(round * 7919u % static_cast<unsigned>(snapshot->Length() - 100));
                auto tokens = fixture.provider->GetTokens(fixture.lexer, {snapshot, start, start + 50}).tokens;
                // Whatever edits arrive meanwhile, the answer must cover the range asked for in
                // the reader's own snapshot. A failure leaves only this reader's function; the
                // others go on.
                ASSERT_TRUE(tokens.FirstToken()->StartOffset() <= start && tokens.LastToken()->EndOffset() >= start + 50);
            }
        });
    }
    for (int edit = 0; edit < 500; ++edit) fixture.Replace(edit * 37 % 20'000, edit % 3, u"<%{a");
    // Must come before the joins, as the readers run until they see it.
    isDone = true;
    for (auto& reader : readers) reader.join();
    EXPECT_EQ(Describe(fixture.GetTokens(20'000, 20'100).tokens), LexFromScratch(fixture, 20'000, 20'100));
}

}  // namespace
}  // namespace veltramond::text
