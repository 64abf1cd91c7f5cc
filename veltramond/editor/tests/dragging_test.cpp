/*
 * Drags text with a simulated pointer, within one editor, between two, and from an element that is
 * no editor. DraggingFixture turns positions in the text into places for the pointer, and a drag
 * is a press, two moves and a release. TwoEditors puts a second editor beside the first and leaves
 * the release to the test, so that something can happen while the drag is under way. Most tests
 * then compare the texts of source and target, since a move has to take away in one place exactly
 * what it brings to the other.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/input/drag_events.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::DataPackageOperation;
using platform::VirtualKey;

struct DraggingFixture : TypingFixture {
    using TypingFixture::TypingFixture;

    // The button stays down afterwards, so whoever calls this has to release the pointer.
    void Press(int32_t line, int32_t character) {
        host.MovePointer(PlaceOf(line, character));
        host.PressPointer();
    }
    /// The first move starts a drag, the next one goes on with it.
    void Move(Point place) {
        host.MovePointer(place);
        host.MovePointer(place);
    }
    void Drag(text::TextPosition from, text::TextPosition to) {
        Press(from.line, from.character);
        Move(PlaceOf(to.line, to.character));
        host.ReleasePointer();
    }
    // The text without marks for caret and selection, and with \n at line ends whatever the
    // document uses, so that results can be written as plain strings.
    std::u16string PlainText() { return Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline); }
};

TEST(Dragging, MovesOrCopiesSelectedText) {
    // A drag needs a press inside the selection. In the first row "bc" lies at 2 to 4 and is
    // dropped at 6; once it is cut out, that place is 6 - 2 = 4, which gives "a  d[bc|]ef". A copy
    // cuts nothing, so the place stays 6. The moved text is selected afterwards.
    struct {
        std::u16string_view before;
        text::TextPosition from, to;
        std::u16string_view after;
        bool isCopy = false;
    } cases[] = {
        {u"a [bc|] def", {0, 3}, {0, 6}, u"a  d[bc|]ef"},
        {u"abc [de|]f", {0, 5}, {0, 1}, u"a[de|]bc f"},
        {u"a[b\n|]c\nd", {0, 1}, {2, 1}, u"ac\nd[b\n|]"},
        {u"a [bc|] def", {0, 3}, {0, 6}, u"a bc d[bc|]ef", true},
        // Where it is already, nothing happens.
        {u"a [bcde|] f", {0, 3}, {0, 5}, u"a [bcde|] f"},
        // Beside the selection, a press selects anew.
        {u"a [bc|] def", {0, 6}, {0, 8}, u"a bc d[ef|]"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(base::ToUtf8(each.before));
        DraggingFixture editor(each.before);
        // Control has to be down until the pointer is released, and it goes up only after the
        // drop.
        if (each.isCopy) editor.host.KeyDown(VirtualKey::LeftControl);
        editor.Drag(each.from, each.to);
        if (each.isCopy) editor.host.KeyUp(VirtualKey::LeftControl);
        EXPECT_EQ(editor.Text(), each.after);
        while (editor.Document().UndoHistory().CanUndo()) editor.Document().UndoHistory().Undo();
        editor.SetText(editor.Text());
    }
}

TEST(Dragging, StartsWhenThePointerMoves) {
    DraggingFixture editor(u"a [bc|] def");
    editor.Press(0, 3);
    // Time alone starts nothing. A press inside the selection leaves it as it is, because a drag
    // may follow; only the release without a move puts the caret at 3.
    editor.host.Advance(std::chrono::seconds(2));
    EXPECT_EQ(editor.Text(), u"a [bc|] def");
    editor.host.ReleasePointer();
    EXPECT_EQ(editor.Text(), u"a b|c def") << "it was only a click";

    editor.SetText(u"a [bc|] def");
    // Without dragging, a press inside the selection is like any other: it starts a new selection,
    // here from 3 to 6.
    editor.corvanta->SetAllowDrag(false);
    editor.Drag({0, 3}, {0, 6});
    EXPECT_EQ(editor.Text(), u"a b[c d|]ef");
}

TEST(Dragging, MovesBlocks) {
    struct {
        text::TextPosition to;
        std::u16string_view after;
    } cases[] = {
        {{0, 6}, u"adefbcgh\nadefbcgh\nabcdefgh"},
        {{0, 0}, u"bcadefgh\nbcadefgh\nabcdefgh"},
    };
    for (const auto& each : cases) {
        DraggingFixture editor(u"abcdefgh\nabcdefgh\nabcdefgh");
        // Takes "bc" out of the first two rows. For a drop at column 6 each row loses two
        // characters before that place, so "bc" goes in at column 4 of "adefgh" and gives
        // "adefbcgh". The third row is not touched.
        editor.SelectBlock({0, 1}, {1, 3});
        editor.Drag({0, 2}, each.to);
        EXPECT_EQ(editor.PlainText(), each.after);
        editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.PlainText(), u"abcdefgh\nabcdefgh\nabcdefgh") << "in one step";
    }

    // A row that is shorter than the others.
    DraggingFixture editor(u"abc\na\nwxyz\nwxyz");
    // The second row has one character, but the block is three columns wide. It travels as "a" and
    // two blanks, so that what follows it in the target stays in line.
    editor.SelectBlock({0, 0}, {1, 3});
    editor.Drag({0, 2}, {2, 2});
    EXPECT_EQ(editor.PlainText(), u"\n\nwxabcyz\nwxa  yz");
    EXPECT_EQ(editor.View().SelectedText(), u"abc\r\na  ") << "and can be dragged on";
}

/// Two editors side by side.
struct TwoEditors : DraggingFixture {
    TwoEditors() : DraggingFixture(u"") {
        auto grid = Make<platform::Grid>();
        // Takes the first editor out of the host before the grid gets it as a child.
        host.SetContent(nullptr);
        grid->ColumnDefinitions().Add(Make<platform::ColumnDefinition>());
        grid->ColumnDefinitions().Add(Make<platform::ColumnDefinition>());
        grid->Children().Add(corvanta);
        grid->Children().Add(other);
        platform::Grid::SetColumn(*other, 1);
        other->Document()->SetText(u"xyz");
        host.SetContent(grid);
        corvanta->Focus(platform::FocusState::Keyboard);
        SetText(u"a [bc|] def");
        host.RunUntilIdle();
    }
    void DragToOther() {
        Press(0, 3);
        // The place is the left edge of the second character, halfway down its line, so the text
        // lands between "x" and "y". The bounds are those of the text area and become those of the
        // view first, then those of the root, which the pointer uses.
        auto& view = *other->ActiveView();
        Rect cell = view.GetCharacterBounds({0, 1}).rect;
        Move(view.TransformToVisual(nullptr).Transform(view.TransformFromTextArea({cell.x, cell.Center().y})));
        host.RunUntilIdle();
    }
    // Made before the body of the constructor runs, which already puts it into the grid.
    Ref<Corvanta> other = Make<Corvanta>();
};

TEST(Dragging, BringsTextToAnotherEditor) {
    TwoEditors editors;
    std::vector<PasteDragDropAction> actions;
    auto dropping = editors.other->PasteDragDrop().Subscribe([&](auto&, PasteDragDropEventArgs& arguments) {
        // Notes an action only when it differs from the one before, so it does not matter how many
        // moves report DragOver.
        if (actions.empty() || actions.back() != arguments.action) actions.push_back(arguments.action);
    });
    editors.DragToOther();
    // What is selected meanwhile stays.
    editors.Selection().SelectRange(text::TextRange(0, 1));
    editors.host.ReleasePointer();
    editors.host.RunUntilIdle();
    EXPECT_EQ(editors.other->Document()->Text(), u"xbcyz");
    EXPECT_EQ(editors.other->ActiveView()->SelectedText(), u"bc");
    EXPECT_EQ(editors.PlainText(), u"a  def");
    EXPECT_EQ(actions,
              (std::vector{PasteDragDropAction::DragEnter, PasteDragDropAction::DragOver, PasteDragDropAction::DragDrop}));
}

TEST(Dragging, AsksTheProgramForATextWhereThereIsNone) {
    DraggingFixture editor(u"xyz");
    auto color = Make<platform::Border>();
    color->SetHeight(20);
    color->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::Black));
    // The data holds only an entry named "Color" and no text, so the editor has nothing to insert
    // by itself.
    auto starting = color->DragStarting().Subscribe(
        [](auto&, platform::DragStartingEventArgs& arguments) { arguments.Data().SetData(u"Color", u"red"); });
    // The border starts its drag at the press, without waiting for a move.
    auto pressed = color->PointerPressed().Subscribe([&](auto&, auto&) { color->StartDragAsync().Forget(); });
    auto panel = Make<platform::StackPanel>();
    editor.host.SetContent(nullptr);
    panel->Children().Add(color);
    panel->Children().Add(editor.corvanta);
    // A stack panel does not limit the height of its children, so the editor gets one of its own.
    editor.corvanta->SetHeight(100);
    editor.host.SetContent(panel);
    auto dropping = editor.corvanta->PasteDragDrop().Subscribe([](auto&, PasteDragDropEventArgs& arguments) {
        // Setting the text here is what makes the drop possible: "red" goes in after "x".
        arguments.text = arguments.dataStore.GetData(u"Color").As<std::u16string>();
    });
    // Inside the border, which is the first child and 20 high.
    editor.host.MovePointer({10, 10});
    editor.host.PressPointer();
    editor.Move(editor.PlaceOf(0, 1));
    editor.host.ReleasePointer();
    EXPECT_EQ(editor.PlainText(), u"xredyz");
}

TEST(Dragging, LeavesLinesThatHaveNoRoom) {
    TwoEditors editors;
    // An editor with a single line takes "bcd" and drops the rest after the line break. As not all
    // of the text has arrived, the source keeps everything, so nothing is lost.
    editors.other->SetIsMultiLine(false);
    editors.SetText(u"a[bcd\ne|]f");
    editors.DragToOther();
    editors.host.ReleasePointer();
    editors.host.RunUntilIdle();
    EXPECT_EQ(editors.other->Document()->Text(), u"xbcdyz");
    EXPECT_EQ(editors.PlainText(), u"abcd\nef");
}

TEST(Dragging, LeavesTextThatNobodyTakes) {
    // Each obstacle gets a pair of editors of its own. The source must keep its text and also its
    // selection when the drop is refused.
    std::function<void(TwoEditors&)> obstacles[] = {
        [](TwoEditors& editors) { editors.other->Document()->SetIsReadOnly(true); },
        [](TwoEditors& editors) { editors.other->SetAllowDrop(false); },
    };
    for (const auto& obstruct : obstacles) {
        TwoEditors editors;
        obstruct(editors);
        editors.DragToOther();
        editors.host.ReleasePointer();
        editors.host.RunUntilIdle();
        EXPECT_EQ(editors.other->Document()->Text(), u"xyz");
        EXPECT_EQ(editors.Text(), u"a [bc|] def");
    }
}

TEST(Dragging, MovesNothingElseWhenTheTextChanges) {
    DraggingFixture editor(u"a [bc|] def");
    editor.Press(0, 3);
    editor.Move(editor.PlaceOf(0, 6));
    // The new text has six characters, so the old range 2 to 4 and the drop place 6 would still
    // fit into it. The release must use neither, or letters would go that were never selected.
    editor.Document().SetText(u"uvwxyz");
    editor.host.ReleasePointer();
    EXPECT_EQ(editor.PlainText(), u"uvwxyz");
}

TEST(Dragging, ScrollsNearTheEdge) {
    std::u16string text = u"[ab|]\n";
    for (int i = 0; i < 200; ++i) text += u"line\n";
    DraggingFixture editor(text);
    editor.Press(0, 1);
    // The pointer now rests near the lower edge. The view has to go on scrolling by the clock
    // alone, since no further move comes.
    editor.Move({200, 590});
    editor.host.Advance(std::chrono::seconds(1));
    EXPECT_GT(editor.View().VisibleViewLines()[0]->StartOffset(), 0);
    editor.host.MovePointer({200, 5});
    // Going back gets more time than going down, so that the view surely reaches the first line
    // again.
    editor.host.Advance(std::chrono::seconds(3));
    EXPECT_EQ(editor.View().VisibleViewLines()[0]->StartOffset(), 0);
    editor.host.ReleasePointer();
}

TEST(Dragging, TakesBookmarksAlong) {
    DraggingFixture editor(u"[a\nb\n|]c\nd");
    auto bookmarks = editor.Document().IndicatorManager().Bookmarks().GetTagger();
    auto mark = Make<BookmarkIndicatorTag>();
    // Marks the line "b", which is inside the dragged lines. The drop cuts these out and inserts
    // them after "c", and the mark has to come along rather than stay where the lines were.
    bookmarks->Add(editor.Document().CurrentSnapshot()->Lines()[1], mark);
    editor.Drag({0, 0}, {3, 0});
    EXPECT_EQ(editor.PlainText(), u"c\na\nb\nd");
    auto found = bookmarks->Find(mark);
    ASSERT_TRUE(found);
    // The range belongs to the version of the text it was made for, so it is translated to the
    // current one before its text is read.
    EXPECT_EQ(found->versionRange.Translate(editor.View().CurrentSnapshot()).GetText(text::LineTerminator::Newline), u"b");
}

}  // namespace
}  // namespace veltramond::editor
