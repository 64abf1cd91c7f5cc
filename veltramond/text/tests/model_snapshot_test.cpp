/*
 * Checks what a snapshot of a document tells about its text: lines, offsets, positions, words,
 * indentation and statistics. A snapshot keeps describing the text it was taken from, so after an
 * edit the tests ask the document for its current snapshot again. Edits can start from a snapshot
 * or one of its lines, but they take effect in the document.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_statistics.h"
#include "veltramond/text/tests/model_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

TEST(TextSnapshot, OfNoTextHasOneEmptyLine) {
    auto snapshot = base::Make<TextDocument>()->CurrentSnapshot();
    EXPECT_FALSE(snapshot->HasContent());
    EXPECT_EQ(snapshot->Text(), u"");
    ASSERT_EQ(snapshot->Lines().Count(), 1);
    EXPECT_TRUE(snapshot->Lines()[0].IsLastLine());
    // Reading at the end of the text gives a null character, whereas asking for a line that does
    // not exist throws.
    EXPECT_EQ((*snapshot)[0], u'\0');
    EXPECT_THROW(snapshot->Lines()[1], base::ArgumentOutOfRangeException);
}

TEST(TextSnapshot, MakesTheLineEndsThatAreAskedFor) {
    auto snapshot = DocumentOf(u"a\r\nb\rc\n")->CurrentSnapshot();
    // Each line end counts as one character in offsets, whatever it was in the input, so three
    // letters and three line ends make 6. Text() writes the line ends out as "\r\n" again.
    EXPECT_EQ(snapshot->Length(), 6);
    EXPECT_EQ(snapshot->GetText(LineTerminator::Newline), u"a\nb\nc\n");
    EXPECT_EQ(snapshot->GetText(LineTerminator::CarriageReturn), u"a\rb\rc\r");
    EXPECT_EQ(snapshot->Text(), u"a\r\nb\r\nc\r\n");
    EXPECT_EQ(snapshot->GetSubstring({3, 1}), snapshot->GetSubstring({1, 3}));
    EXPECT_EQ(snapshot->Lines()[0].TextRangeIncludingLineTerminator(), TextRange(0, 2));
    std::u16string lines;
    for (const auto& line : snapshot->Lines()) lines += line.Text() + u"|";
    // The text ends with a line end, which leaves an empty fourth line.
    EXPECT_EQ(lines, u"a|b|c||");
}

TEST(TextSnapshot, ConvertsPositions) {
    auto snapshot = DocumentOf(u"abc\ndef")->CurrentSnapshot();
    EXPECT_EQ(snapshot->OffsetToPosition(5), (TextPosition{1, 1}));
    // Offsets outside the text do not throw: one before the start gives the empty position, one
    // behind the end gives the end.
    EXPECT_EQ(snapshot->OffsetToPosition(-1), TextPosition::Empty);
    EXPECT_EQ(snapshot->OffsetToPosition(99), (TextPosition{1, 3}));
    EXPECT_EQ(snapshot->PositionToOffset({0, 99}), 3);
    EXPECT_EQ(snapshot->PositionToOffset({7, 1}), 5);
    EXPECT_EQ(snapshot->PositionRangeToTextRange({1, 0, 0, 1}), TextRange(4, 1));
    EXPECT_EQ(snapshot->PositionRangeToTextRange(TextPositionRange::Empty), TextRange::Deleted);
}

TEST(TextSnapshot, KnowsItsWords) {
    auto snapshot = DocumentOf(u"one two_3\n")->CurrentSnapshot();
    EXPECT_EQ(snapshot->GetWordText(5), u"two_3");
    EXPECT_EQ(snapshot->GetTextStatistics().words, 2);
}

TEST(TextSnapshot, OutlivesItsDocument) {
    auto document = DocumentOf(u"\tx");
    document->SetTabSize(8);
    auto snapshot = document->CurrentSnapshot();
    // The snapshot has its own hold on text and tab size, so the tab still measures 8. A change
    // can be built without the document, but Apply has nothing to change and returns false.
    document.reset();
    EXPECT_EQ(snapshot->Document(), nullptr);
    EXPECT_EQ(snapshot->Text(), u"\tx");
    EXPECT_EQ(snapshot->Lines()[0].IndentAmount(), 8);
    auto change = snapshot->CreateTextChange(TextChangeTypes::Typing);
    change->InsertText(0, u"x");
    EXPECT_FALSE(change->Apply());
}

TEST(TextSnapshotLine, MeasuresAndSetsItsIndentation) {
    auto document = DocumentOf(u"\t  x");
    auto line = document->CurrentSnapshot()->Lines()[0];
    // The tab reaches column 4 and two spaces make 6; before offset 2 there is only one space,
    // hence 5.
    EXPECT_EQ(line.IndentAmount(), 6);
    EXPECT_EQ(line.GetIndentAmountBefore(2), 5);
    EXPECT_EQ(line.FirstNonWhitespaceCharacterOffset(), 3);
    // An amount of 9 becomes two tabs and one space. The line itself still belongs to the old
    // snapshot, so the later calls fetch it anew.
    line.SetIndentAmount(9);
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"\t\t x");
    document->SetAutoConvertTabsToSpaces(true);
    document->CurrentSnapshot()->Lines()[0].SetIndentAmount(2);
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"  x");
    document->CurrentSnapshot()->Lines()[0].SetIndentAmount(0);
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"x");
    EXPECT_THROW(line.SetIndentAmount(-1), base::ArgumentOutOfRangeException);
}

TEST(TextStatistics, CountsWordsLinesAndSyllables) {
    TextStatistics empty(u"");
    EXPECT_EQ(empty.lines, 1);
    EXPECT_EQ(empty.NonWhitespaceLines(), 0);
    // A text without words must give fixed scores instead of a division by zero.
    EXPECT_EQ(empty.FleschReadingEaseScore(), 100);
    EXPECT_EQ(empty.FleschKincaidGradeLevel(), 0);

    TextStatistics statistics(u"The table isn't played.\r\n \r\nWhy?");
    EXPECT_EQ(statistics.characters, 32);
    // Three spaces between words, one on the blank line, and two line ends of two characters each
    // make 8.
    EXPECT_EQ(statistics.whitespaceCharacters, 8);
    EXPECT_EQ(statistics.lines, 3);
    EXPECT_EQ(statistics.whitespaceLines, 1);
    EXPECT_EQ(statistics.words, 5);
    EXPECT_EQ(statistics.sentences, 2);
    EXPECT_EQ(statistics.letters, 21);
    // The y counts as a vowel: 1 in The, 2 in table, 1 in isn't, 3 in played and 1 in Why.
    EXPECT_EQ(statistics.vowels, 8);

    struct Case {
        std::u16string word;
        int32_t syllables;
    };
    // A silent e at the end and the ending "ed" add no syllable, but "the" keeps its only one.
    for (const Case& each : {Case{u"the", 1}, {u"code", 1}, {u"table", 2}, {u"tested", 1}, {u"played", 1}}) {
        EXPECT_EQ(TextStatistics::CountSyllables(each.word), each.syllables) << base::ToUtf8(each.word);
    }
}

}  // namespace
}  // namespace veltramond::text
