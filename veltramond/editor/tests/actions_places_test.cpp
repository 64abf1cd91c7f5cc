/*
 * Runs the commands with carets and selections in awkward places: beside hidden text, at soft line
 * breaks, in virtual space and below the text. A Place describes the text and the carets,
 * PlacedEditor builds an editor from it, and Select lays one of the shapes over the carets. The
 * large test expects no particular result but checks rules that hold whatever the command does:
 * carets in proper places, hidden text kept whole, and one undo step that restores text and
 * selection. The smaller tests pin down exact results.
 */
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/editing/typing_action.h"
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/text_view_fixture.h"

namespace veltramond::editor {
namespace {

using text::TextPosition;
using text::TextPositionRange;

struct HiddenText final : Object, ICollapsedRegionTag {};

/// Where carets meet something special. Hidden text stands in braces, with a blank on each side.
struct Place {
    const char* name;
    std::u16string_view text;
    // In order from top to bottom, since Select takes the first and the last as the ends of ranges
    // and blocks. It also makes the one at index 1 the primary caret, so a place used there needs
    // at least two.
    std::vector<TextPosition> carets;
    double width = 800;
    bool isWrapped = false, hasVirtualSpace = false;
};

// In the first text, the carets stand right before the hidden text, right behind it and one
// character further on. In virtual space all three are past the ends of their lines, by three
// columns each. Below the text, only the first is on a line that exists.
const Place Places[] = {
    {"beside hidden text", u"  one  {  hid Den\n\n\thid den\n  }  two\n\nlast\n", {{0, 6}, {3, 4}, {3, 5}}},
    {"at soft line breaks",
     u"aaaa bb  cccc dddd eeee ffff gggg hhhh\n  iiii jjjj kkkk llll mmmm",
     {{0, 9, false}, {0, 19, true}, {1, 12, false}},
     140,
     true},
    {"in virtual space", u"  one\n\nlast  ", {{0, 8}, {1, 3}, {2, 9}}, 800, false, true},
    {"below the text", u"  one\nlast", {{1, 2}, {3, 0}, {5, 4}}, 800, false, true},
};

struct PlacedEditor : TypingFixture {
    explicit PlacedEditor(const Place& place) : TypingFixture(u"|", {place.width, 300}) {
        corvanta->SetIsWordWrapEnabled(place.isWrapped);
        corvanta->SetIsVirtualSpaceAtLineEndEnabled(place.hasVirtualSpace);
        corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(place.hasVirtualSpace);
        Document().SetText(place.text);
        // The hidden range takes in the blank on each side: it starts one before the opening brace
        // and ends two after the start of the closing one, as the end is exclusive. A text without
        // braces hides nothing.
        if (size_t brace = place.text.find(u'{'); brace != place.text.npos) {
            auto start = static_cast<int32_t>(brace) - 1, end = static_cast<int32_t>(place.text.find(u'}')) + 2;
            hidden = place.text.substr(static_cast<size_t>(start), static_cast<size_t>(end - start));
            AddTestTagger<ICollapsedRegionTag>(corvanta->Document())
                ->Add({Document().CurrentSnapshot(), start, end}, Make<HiddenText>());
        }
        host.RunUntilIdle();
    }

    // Places are written with plain newlines, while the document's own text has a carriage return
    // before each, so the two can only be compared in this form.
    std::u16string PlainText() { return Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline); }

    void ExpectCaretsInPlace() {
        bool hasVirtualSpace = corvanta->IsVirtualSpaceAtLineEndEnabled();
        for (const auto& range : Selection().Ranges()) {
            for (const TextPosition& position : {range.startPosition, range.endPosition}) {
                // A position that is not in the text comes back from the way to an offset and back
                // as a different one. That is allowed only with virtual space or in a block.
                int32_t offset = View().PositionToOffset(position);
                bool isInText = View().OffsetToPosition(offset) == position;
                EXPECT_TRUE(isInText || hasVirtualSpace || Selection().Mode() == SelectionModes::Block);
                // An offset inside a closed region would be moved to a visible one, so it must
                // come back unchanged.
                EXPECT_EQ(View().CollapsedRegionManager()->GetVisibleOffset(offset, false), offset) << "in hidden text";
            }
        }
    }

    /// It may go, or be copied, but as a whole.
    void ExpectHiddenTextIsWhole() {
        std::u16string rest = PlainText();
        // Complete copies are taken out first, so a brace that is left over belongs to a piece
        // that was torn apart. The check for an empty string matters, as it would be found again
        // and again without anything being erased.
        for (size_t found; !hidden.empty() && (found = rest.find(hidden)) != rest.npos;) rest.erase(found, hidden.size());
        EXPECT_EQ(rest.find_first_of(u"{}"), rest.npos) << base::ToUtf8(PlainText());
    }

    std::u16string hidden;
};

enum class Shape { Caret, LastCaret, Carets, Range, BackwardRange, Block, Column };

void Select(EditorViewSelection& selection, const std::vector<TextPosition>& carets, Shape shape) {
    switch (shape) {
        case Shape::Caret:
            return selection.SetCaretPosition(carets.front());
        case Shape::LastCaret:
            return selection.SetCaretPosition(carets.back());
        case Shape::Carets:
            return selection.SelectRanges({carets.begin(), carets.end()}, 1);
        case Shape::Range:
            return selection.SelectRange({carets.front(), carets.back()}, SelectionModes::ContinuousStream);
        case Shape::BackwardRange:
            return selection.SelectRange({carets.back(), carets.front()}, SelectionModes::ContinuousStream);
        case Shape::Block:
            return selection.SelectRange({carets.front(), carets.back()}, SelectionModes::Block);
        // A block from the first caret to the position two lines below it, so its shape depends on
        // the layout and not on the other carets.
        case Shape::Column: {
            auto below = selection.View().PositionFinder().GetPositionForLineDelta(carets.front(), 2, {}, true);
            return selection.SelectRange({carets.front(), below}, SelectionModes::Block);
        }
    }
}

TEST(ActionPlaces, EveryCommandKeepsTextAndCarets) {
    DataStore line;
    line.SetText(u"pasted\r\n", DataStoreTextKind::FullLine);
    auto commands = AllCommands();
    // Typing is added by hand, once inserting and once overwriting.
    for (bool isOverwrite : {false, true}) commands.push_back(Make<TypingAction>(u"x", isOverwrite));
    for (const Place& place : Places) {
        for (Shape shape : {Shape::Caret, Shape::LastCaret, Shape::Carets, Shape::Range, Shape::BackwardRange, Shape::Block,
                            Shape::Column}) {
            for (const auto& command : commands) {
                SCOPED_TRACE(base::ToUtf8(command->Key()) + " " + place.name + ", shape " +
                             std::to_string(static_cast<int>(shape)));
                // A new editor for each combination keeps folds, history and selection of one
                // command from reaching the next.
                PlacedEditor editor(place);
                // Set anew each time, because a command that cuts or copies replaces the contents.
                // A full line is the harder thing to paste, as it brings its own line break.
                ASSERT_TRUE(ClipboardAccessor::SetDataStore(line));
                Select(editor.Selection(), place.carets, shape);
                // Copies the ranges, so that the state before the command can still be compared
                // after it has changed the selection.
                auto selected = [&] {
                    const auto& ranges = editor.Selection().Ranges();
                    return std::pair(std::vector<TextPositionRange>(ranges.begin(), ranges.end()), ranges.IsBlock());
                };
                auto before = selected();
                if (command->CanExecute(editor.View())) editor.View().ExecuteEditAction(*command);
                editor.ExpectCaretsInPlace();
                // Only for carets: a selection may run across the hidden text, and a change of
                // case there rewrites "hid Den", which would then no longer be recognised as a
                // whole.
                if (before.first.front().IsZeroLength()) editor.ExpectHiddenTextIsWhole();

                auto after = selected();
                std::u16string text = editor.PlainText();
                auto& history = editor.Document().UndoHistory();
                // Without a step to undo, the command has not changed the text, and there is
                // nothing to take back.
                if (!history.Undo()) continue;
                EXPECT_FALSE(history.CanUndo()) << "more than one step";
                EXPECT_EQ(editor.PlainText(), place.text);
                EXPECT_EQ(selected(), before);
                history.Redo();
                EXPECT_EQ(editor.PlainText(), text);
                EXPECT_EQ(selected(), after);
            }
        }
    }
}

TEST(ActionPlaces, CaretsMeanOneCharacterOrLineBesideHiddenText) {
    // The hidden text runs from offset 2, before the blank, to just before "gh". These two
    // positions are its edges, next to each other on the screen though on different lines of the
    // document.
    const TextPosition before{0, 2}, behind{1, 4};
    struct {
        const Ref<EditActionBase>& (*command)();
        TextPosition caret;
        std::u16string_view text;
        TextPosition caretAfter;
    } cases[] = {
        {EditorCommands::MakeUppercase, before, u"ab {c\n\te} gh\nij", behind},
        {EditorCommands::MakeUppercase, behind, u"ab {c\n\te} Gh\nij", {1, 5}},
        {EditorCommands::Indent, behind, u"\tab {c\n\te} gh\nij", behind},
        {EditorCommands::Outdent, behind, u"ab {c\n\te} gh\nij", behind},
        {EditorCommands::UntabifySelectedLines, behind, u"ab {c\n\te} gh\nij", behind},
        {EditorCommands::DeleteHorizontalWhitespace, before, u"ab {c\n\te} gh\nij", before},
        {EditorCommands::Duplicate, behind, u"ab {c\n\te} gh\nab {c\n\te} gh\nij", {3, 4}},
        {EditorCommands::TransposeLines, before, u"ij\nab {c\n\te} gh", {1, 2}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(base::ToUtf8(each.command()->Key()));
        PlacedEditor editor({"", u"ab {c\n\te} gh\nij", {}});
        editor.Selection().SetCaretPosition(each.caret);
        editor.View().ExecuteEditAction(*each.command());
        EXPECT_EQ(editor.PlainText(), each.text);
        EXPECT_EQ(editor.Selection().CaretPosition(), each.caretAfter);
    }
}

TEST(ActionPlaces, CaretsStayInTheTextWithoutVirtualSpace) {
    TypingFixture editor(u"one\ntwo|");
    auto& selection = editor.Selection();
    selection.SetCaretPosition({10, 4});
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"one\ntwox|");

    // Below the text, a caret goes to the right only where lines have virtual space.
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    editor.host.PressKey(platform::VirtualKey::Down);
    EXPECT_EQ(selection.CaretPosition(), TextPosition(2, 0));
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    selection.SelectRanges({{0, 9, 0, 2}, {1, 9, 1, 1}}, 0);
    // Turning the setting off pulls an existing selection back into the text: column 9 becomes 3
    // in "one" and 4 in "twox", while the ends at 2 and 1 stay.
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(false);
    EXPECT_EQ(editor.Text(), u"on[|e]\nt[|wox]");
    EXPECT_EQ(selection.Ranges().PrimaryIndex(), 0);
}

}  // namespace
}  // namespace veltramond::editor
