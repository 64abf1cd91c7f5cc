/*
 * Exercises the commands that move, swap and open whole lines or break them. Plain results are
 * checked as marked text through ExpectActions. The other tests look at what such text can't show:
 * a refused change, bookmarks and folds that must travel with their lines, lines wrapped over
 * several rows, and an indent provider registered with the document's language. That provider
 * serves through the language, so it stays in force from one case to the next until it is replaced
 * or removed.
 */
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/tests/actions_fixture.h"

#include <set>

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;

// Neighbouring lines with carets or selections move as one group: d and e both go up, and c lands
// below the two of them. A selection that ended at the start of the next line has no such place
// once its lines are last, so it then ends with the text. Transposing swaps with the line below,
// or on the last line with the one above; the caret keeps its column as far as the line allows, so
// column 3 becomes 1 on a line of one letter.
TEST(LineActions, MoveWholeLines) {
    ExpectActions({
        {Commands::MoveSelectedLinesUp, u"a\nb|c\nd", u"b|c\na\nd"},
        {Commands::MoveSelectedLinesUp, u"a|b\nc", u"a|b\nc"},
        {Commands::MoveSelectedLinesUp, u"a\n[b\nc|]", u"[b\nc|]\na"},
        {Commands::MoveSelectedLinesUp, u"a\n[|b\nc\n]d", u"[|b\nc\n]a\nd"},
        {Commands::MoveSelectedLinesDown, u"a|b\nc", u"c\na|b"},
        {Commands::MoveSelectedLinesDown, u"a|b\nc\n", u"c\na|b\n"},
        {Commands::MoveSelectedLinesDown, u"a\nb|", u"a\nb|"},
        {Commands::MoveSelectedLinesDown, u"[a\nb|]\n\nc", u"\n[a\nb|]\nc"},
        {Commands::MoveSelectedLinesDown, u"[a\nbc\n|]d", u"d\n[a\nbc|]"},
        // Each caret takes its own lines along; the first ones have nowhere to go.
        {Commands::MoveSelectedLinesUp, u"a\nb|\nc\n[d|]\n|e\nf", u"b|\na\n[d|]\n|e\nc\nf"},
        {Commands::MoveSelectedLinesUp, u"a|\nb\nc|", u"a|\nc|\nb"},
        {Commands::MoveSelectedLinesDown, u"a|\nb\nc|\nd", u"b\na|\nd\nc|"},
        {Commands::TransposeLines, u"a|b\nc\nd", u"c\na|b\nd"},
        {Commands::TransposeLines, u"a\nb|", u"b\na|"},
        {Commands::TransposeLines, u"a\nbcd|", u"bcd\na|"},
        {Commands::TransposeLines, u"a|", u"a|"},
    });
}

TEST(LineActions, RefusedMovesLeaveTheSelection) {
    TypingFixture editor(u"a\nb|c\nd");
    // With all changes to the text cancelled, a command that placed the caret for the move
    // regardless would leave it on the wrong line.
    auto refusal = editor.Document().AddTextChangingEventHandler(
        [](auto&, text::TextSnapshotChangingEventArgs& arguments) { arguments.cancel = true; },
        text::EventHandlerPriority::Medium);
    for (const auto& command : {Commands::MoveSelectedLinesUp(), Commands::MoveSelectedLinesDown()}) {
        editor.View().ExecuteEditAction(*command);
        EXPECT_EQ(editor.Text(), u"a\nb|c\nd");
    }
}

// Two carets in one line open only one new line. The indentation is copied as it stands, so a line
// with blanks gets blanks and a line with a tab gets a tab, even within the same command.
TEST(LineActions, OpenLines) {
    ExpectActions({
        {Commands::OpenLineBelow, u"a|b\nc", u"ab\n|\nc"},
        {Commands::OpenLineBelow, u"\ta|b", u"\tab\n\t|"},
        {Commands::OpenLineAbove, u"\ta|b", u"\t|\n\tab"},
        {Commands::OpenLineBelow, u"|a|b\nc|", u"ab\n|\nc\n|"},
        {Commands::OpenLineAbove, u"a|b\n  c|", u"|\nab\n  |\n  c"},
        {Commands::InsertLineBreak, u"\ta|b", u"\ta\n\t|b"},
        {Commands::InsertLineBreak, u"a[b|]c", u"a\n|c"},
        // As the line above has it, whatever the document would do
        {Commands::InsertLineBreak, u"    a|\n\tb|", u"    a\n    |\n\tb\n\t|"},
        {Commands::OpenLineBelow, u"      a|", u"      a\n      |"},
    });
}

/// The neighbour is what moves, and all that belongs to it goes along.
TEST(LineActions, EachLineKeepsItsMarksAndFolds) {
    // Cases that give no text of their own use the default one, with the caret in the second line.
    // The others put an empty line beside the folded ones, or the caret in the last line.
    struct {
        Ref<EditActionBase> command;
        std::u16string_view text = u"one\ntwo|\nthree\nfour";
    } cases[] = {
        {Commands::MoveSelectedLinesUp()},
        {Commands::MoveSelectedLinesDown()},
        {Commands::TransposeLines()},
        // The caret comes to a line whose end is hidden.
        {Commands::TransposeLines(), u"one\ntwo\nthree\nfour|"},
        {Commands::MoveSelectedLinesUp(), u"one\n|\nthree\nfour"},
        {Commands::MoveSelectedLinesDown(), u"one\n|\nthree\nfour"},
        {Commands::MoveSelectedLinesDown(), u"[one\n|]\nthree\nfour"},
        {Commands::TransposeLines(), u"one\n|\nthree\nfour"},
    };
    for (const auto& [command, markedText] : cases) {
        TypingFixture editor(markedText);
        auto bookmarks = editor.Document().IndicatorManager().Bookmarks().GetTagger();
        auto lines = editor.Document().CurrentSnapshot()->Lines();
        std::vector<std::pair<Ref<BookmarkIndicatorTag>, std::u16string>> marks;
        for (const auto& line : lines) {
            // A tag of its own for each line lets it be found again by identity, wherever the line
            // has gone.
            auto tag = Make<BookmarkIndicatorTag>();
            bookmarks->Add(line, tag);
            marks.emplace_back(tag, line.Text());
        }
        editor.Document().SetOutliningMode(OutliningMode::Manual);
        auto& outlining = *editor.Document().OutliningManager();
        for (int line : {0, 2}) {
            text::TextRange text = lines[line].TextRange();
            // The first letter stays visible and the line break stays outside, so the folds hide
            // "ne" and "hree" and lie within a single line each.
            outlining.AddManualNode({editor.View().CurrentSnapshot(), text.startOffset + 1, text.endOffset});
        }
        // The commands change the order of lines but not their text. A mark is therefore in place
        // if its range, carried over to the current snapshot, still reads as its line did at the
        // start.
        auto expectInPlace = [&](const char* when) {
            SCOPED_TRACE(when + base::ToUtf8(command->Key()));
            for (const auto& [tag, text] : marks) {
                auto place = editor.Document().IndicatorManager().Bookmarks().Find(tag);
                ASSERT_TRUE(place) << base::ToUtf8(text);
                auto range = place->versionRange.Translate(editor.View().CurrentSnapshot());
                EXPECT_EQ(range.GetText(text::LineTerminator::Newline), text);
            }
            auto folded = outlining.GetStartingNodes(editor.View().CurrentSnapshot()->SnapshotRange());
            std::set<std::u16string> hidden;
            // Only closed nodes count, so a fold that was lost and one that came back open both
            // show up as a missing text.
            for (const auto& node : folded)
                if (node.IsCollapsed()) hidden.insert(node.SnapshotRange().GetText(text::LineTerminator::Newline));
            EXPECT_EQ(hidden, (std::set<std::u16string>{u"ne", u"hree"}));
        };
        editor.View().ExecuteEditAction(*command);
        expectInPlace("after ");
        // Undo and redo move the lines again, and must bring marks and folds along just as the
        // command did.
        editor.Document().UndoHistory().Undo();
        expectInPlace("undone ");
        editor.Document().UndoHistory().Redo();
        expectInPlace("redone ");
    }
}

TEST(LineActions, WrappedLinesAreWhole) {
    const std::u16string line = u"aaaaaaaa bbbbbbbb cccccccc";
    struct {
        const Ref<EditActionBase>& (*command)();
        std::u16string text;
    } cases[] = {
        {Commands::OpenLineAbove, u"first\n|\n" + line},
        {Commands::OpenLineBelow, u"first\n" + line + u"\n|"},
        {Commands::MoveSelectedLinesUp, u"aaaaaaaa bbbb|bbbb cccccccc\nfirst"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(u"first\naaaaaaaa bbbb|bbbb cccccccc", {140, 300});
        editor.corvanta->SetIsWordWrapEnabled(true);
        editor.host.RunUntilIdle();
        // The first line takes one row, so more than three rows mean that the second takes at
        // least three. Without this, the cases would pass without any wrapping.
        ASSERT_GT(editor.View().VisibleViewLines().Count(), 3);
        editor.View().ExecuteEditAction(*each.command());
        EXPECT_EQ(editor.Text(), each.text);
    }
}

class TestIndentProvider final : public Object, public IIndentProvider {
public:
    explicit TestIndentProvider(IndentMode mode) : mode(mode) {}
    IndentMode Mode() const override { return mode; }
    // Adding four columns tells the provider's answer from the default one: under a line indented
    // by one tab, 4 becomes 8, which shows as two tabs.
    int32_t GetIndentAmount(const text::TextSnapshotOffset&, int32_t defaultAmount) override { return defaultAmount + 4; }

private:
    IndentMode mode;
};

TEST(LineActions, TheLanguageIndentsNewLines) {
    TypingFixture editor(u"|");
    auto language = editor.Document().Language();
    // None starts the new line at column 0, Block repeats the indentation above, and only Smart
    // uses the provider's amount. Smart also drops the blanks behind the caret on a line break,
    // where the other two keep them.
    struct {
        IndentMode mode;
        std::u16string_view below, lineBreak;
    } cases[] = {
        {IndentMode::None, u"\ta  b\n|", u"\ta\n|  b"},
        {IndentMode::Block, u"\ta  b\n\t|", u"\ta\n\t|  b"},
        {IndentMode::Smart, u"\ta  b\n\t\t|", u"\ta\n\t\t|b"},
    };
    for (const auto& each : cases) {
        // Registering again puts the provider with the next mode in place of the former.
        language->RegisterService<IIndentProvider>(Make<TestIndentProvider>(each.mode));
        editor.SetText(u"\ta|  b");
        editor.View().ExecuteEditAction(*Commands::OpenLineBelow());
        EXPECT_EQ(editor.Text(), each.below);
        editor.SetText(u"\ta|  b");
        editor.View().ExecuteEditAction(*Commands::InsertLineBreak());
        EXPECT_EQ(editor.Text(), each.lineBreak);
    }
    // Each caret has its own blanks behind it.
    editor.SetText(u"a|b\na|   b");
    // The Smart provider of the last case is still registered. Both lines have no indentation, so
    // 0 becomes 4, a single tab, and the three blanks behind the second caret go while the first
    // caret has none to lose.
    editor.View().ExecuteEditAction(*Commands::InsertLineBreak());
    EXPECT_EQ(editor.Document().Text(), u"a\r\n\tb\r\na\r\n\tb");
    language->UnregisterService<IIndentProvider>();
}

}  // namespace
}  // namespace veltramond::editor
