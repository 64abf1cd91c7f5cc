/*
 * Drives a whole board in a headless window with simulated pointer moves and a clock that is moved
 * by hand, then checks the order, places and events that result. Show fills the board with cards
 * named by letters; Take, MoveTo and Drop play one drag, and Cards reads the columns back as
 * strings. The fixture writes down what the board raises and can veto one event by its name. The
 * last tests fill columns from lists of data, some of which refuse what is dropped on them.
 */
#include "veltramond/taskboard/task_board.h"

#include "veltramond/base/notify.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/taskboard/register_types.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_card_panel.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <gtest/gtest.h>

namespace veltramond::taskboard {
namespace {

using platform::HeadlessHost;
using platform::Visibility;
using Names = std::vector<std::u16string>;

/// A board of three columns, 200 wide, with cards 40 high. Every event is written down.
class TaskBoardTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }

    TaskBoardTest() {
        Write(board->CardDragging(), u"CardDragging");
        Write(board->CardDragOver(), u"CardDragOver");
        Write(board->CardDropped(), u"CardDropped");
        Write(board->CardTapped(), u"CardTapped");
        Write(board->ColumnDragging(), u"ColumnDragging");
        Write(board->ColumnDragOver(), u"ColumnDragOver");
        Write(board->ColumnDropped(), u"ColumnDropped");
    }

    template <class Arguments>
    void Write(Event<TaskBoard&, Arguments&>& event, std::u16string name) {
        listeners.push_back(event.Subscribe([this, name](TaskBoard&, Arguments& arguments) {
            // The name is compared at run time, so this block is compiled for every event: the
            // arguments of each one need both indexes and the cancel flag, also where they are not
            // read.
            if (name == u"CardDropped" || name == u"ColumnDropped") {
                // Taken before the veto below is applied, so wasCancelled tells what the board
                // itself had set when it raised the event.
                dropped = {arguments.sourceIndex, arguments.targetIndex, arguments.cancel};
            }
            // Repeats in a row are written once, because a drag can raise the same event at many
            // steps. A test can thus compare the whole list without knowing how often the pointer
            // moved.
            if (events.empty() || events.back() != name) events.push_back(name);
            // The flag is only ever added to, so a cancel that the board has already set stays.
            // With an empty vetoed, no event is refused.
            arguments.cancel |= name == vetoed;
        }));
    }

    Ref<TaskCard> AddCard(TaskColumn& column, std::u16string name) {
        auto card = Make<TaskCard>();
        card->SetContent(name);
        card->SetHeight(40);
        column.Items().Add(card);
        return card;
    }
    /// Letters name the cards: "abc" and "de" are two columns.
    void Show(const Names& columns) {
        // An empty string gives a column without cards. A column's header is the string of its
        // first cards and does not change when cards move.
        for (const auto& cards : columns) {
            auto column = Make<TaskColumn>();
            column->SetWidth(200);
            column->SetHeader(cards);
            for (char16_t card : cards) AddCard(*column, std::u16string(1, card));
            board->Items().Add(column);
        }
        host.SetContent(board);
    }
    TaskColumn& Column(int index) { return *base::As<TaskColumn>(board->ContainerFromIndex(index)); }
    TaskCard& Card(int column, int index) { return *Column(column).GetCard(index); }

    /// What stands in the columns, from the top down.
    Names Cards() {
        // Reads the items and not the places on the screen, so a drop shows here only once it has
        // really moved something. The content of each card must be a string.
        Names result;
        for (int i = 0; i < board->Items().Count(); ++i) {
            std::u16string cards;
            for (int j = 0; j < Column(i).Items().Count(); ++j) cards += Card(i, j).Content().As<std::u16string>();
            result.push_back(cards);
        }
        return result;
    }

    void Press(Point place) {
        // The button goes down wherever the pointer is, so the move has to come first.
        host.MovePointer(place);
        host.PressPointer();
    }
    void MoveTo(Point target) {
        // The start is copied because place changes at each step. A way of 100 becomes ten moves
        // of 10, so the board sees a path and not one jump.
        Point start = place;
        for (int step = 1; step <= 10; ++step) {
            place = start + Point{(target.x - start.x) * step / 10, (target.y - start.y) * step / 10};
            host.MovePointer(place);
        }
    }
    // Keeps the centre in place as well, since MoveTo and the tests reckon their distances from
    // there.
    void Take(const platform::UIElement& element) { Press(place = HeadlessHost::CenterOf(element)); }
    void Drop() {
        host.ReleasePointer();
        // Lets the movements that follow a drop come to rest, so that tests can compare final
        // places.
        host.Advance(std::chrono::seconds(1));
    }
    void Drag(const platform::UIElement& element, Point distance) {
        Take(element);
        MoveTo(place + distance);
        Drop();
    }
    Ref<platform::FrameworkElement> Gripper(int column) {
        return ui::VisualTreeHelperExtended::GetDescendant<platform::FrameworkElement>(
            Column(column), [](const auto& part) { return part.Name() == u"PART_Gripper"; });
    }

    struct Dropped {
        // No item has the index -2, so a test that finds it knows that no drop was reported.
        int source = -2;
        int target = -2;
        bool wasCancelled = false;
        bool operator==(const Dropped&) const = default;
    };

    HeadlessHost host{{700, 300}};
    // Members are built in the order in which they stand: the scope needs the host's view, and the
    // board is made while the scope is in force.
    platform::ViewContext::Scope scope{host.View()};
    Ref<TaskBoard> board = Make<TaskBoard>();
    std::vector<Subscription> listeners;
    Names events;
    Dropped dropped;
    std::u16string vetoed;
    Point place;
};

TEST_F(TaskBoardTest, StacksColumnsAndCards) {
    Show({u"abc", u"", u"d"});
    Card(0, 0).SetHeight(40.4);
    Card(0, 1).SetHeight(50.5);  // halves go to the even number
    host.RunUntilIdle();
    std::vector<double> places;
    for (int i = 0; i < 3; ++i) places.push_back(Card(0, i).ArrangeRect().y);
    // The heights are rounded to 40 and 50, and the gap is 7: 40 + 7 = 47, then 47 + 50 + 7 = 104.
    // The last card ends at 104 + 40 = 144, with no gap behind it.
    EXPECT_EQ(places, (std::vector<double>{0, 47, 104}));
    EXPECT_EQ(Column(0).CardPanel()->DesiredSize().height, 144);

    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(Column(i).ArrangeRect().x, 210 * i);
        // Columns further left lie above those to their right: 2, 1, 0.
        EXPECT_EQ(platform::Canvas::GetZIndex(Column(i)), 2 - i);
    }
    EXPECT_EQ(board->ColumnPanel()->DesiredSize().width, 620);
    // Even an empty template counts as a footer, and the panel then keeps the gap of 10 behind the
    // last column.
    board->SetFooterTemplate(Make<platform::DataTemplate>());
    host.RunUntilIdle();
    EXPECT_EQ(board->ColumnPanel()->DesiredSize().width, 630);
}

TEST_F(TaskBoardTest, CardGoesWhereItIsDropped) {
    struct Case {
        int column;
        int card;
        Point distance;
        Names result;
        Dropped dropped;
    };
    Show({u"abc", u"", u"de"});
    // The cases share one board, and each starts from the result of the one before. The source
    // index is the place before the drag, the target index the place after it.
    for (const auto& row : {
             // Here a passes both others. Their places move up once a has left, so the target is 2
             // and not 3.
             Case{0, 0, {0, 100}, {u"bca", u"", u"de"}, {0, 2}},
             Case{0, 2, {0, -100}, {u"abc", u"", u"de"}, {2, 0}},
             Case{0, 1, {0, 15}, {u"abc", u"", u"de"}, {1, 1, true}},
             Case{0, 1, {210, 0}, {u"ac", u"b", u"de"}, {1, 0}},
             Case{1, 0, {210, 40}, {u"ac", u"", u"dbe"}, {0, 1}},
             Case{2, 1, {0, 400}, {u"ac", u"", u"deb"}, {1, 2}},  // outside the board, the last place counts
             Case{2, 2, {-420, -94}, {u"bac", u"", u"de"}, {2, 0}},
             Case{0, 0, {0, 47}, {u"abc", u"", u"de"}, {0, 1}},
         }) {
        // Names the order before the drag, which depends on the earlier cases, if one of them
        // fails.
        SCOPED_TRACE(testing::PrintToString(Cards()));
        events.clear();
        Drag(Card(row.column, row.card), row.distance);
        EXPECT_EQ(Cards(), row.result);
        EXPECT_EQ(dropped, row.dropped);
        EXPECT_EQ(events.front(), u"CardDragging");
        EXPECT_EQ(events.back(), u"CardDropped");
        // A drop has to leave nothing behind, neither the processor nor the picture of the card
        // that followed the pointer.
        EXPECT_FALSE(board->CardDragProcessor());
        EXPECT_EQ(board->AdornmentCanvas()->Children().Count(), 0);
    }
    // After the eight cases the cards are back in their first order and stand 47 apart, with no
    // gap left over from a drag.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Card(0, i).GetArrangeRectAnimated(), Rect(0, 47 * i, 184, 40));
}

TEST_F(TaskBoardTest, CardsArePaleWhileTheyAreDisabled) {
    Show({u"a"});
    auto text = ui::VisualTreeHelperExtended::GetDescendant<platform::TextBlock>(
        *board->ContainerFromIndex(0),
        [](auto& each) { return ui::VisualTreeHelperExtended::GetAncestor<TaskCard>(each) != nullptr; });
    auto usual = text->Foreground();
    // Disabled comes first and enabled second, so the last turn also shows that the usual colour
    // returns.
    for (bool isEnabled : {false, true}) {
        board->SetIsEnabled(isEnabled);
        EXPECT_EQ(text->Foreground() == usual, isEnabled);
    }
}

TEST_F(TaskBoardTest, SmallMoveIsATap) {
    Show({u"ab"});
    Take(Card(0, 0));
    // Ten each way is about 14.1 in a straight line and still no drag, while 10.5 along one axis
    // below is one. The straight line therefore does not decide.
    host.MovePointer(place + Point(10, 10));
    EXPECT_FALSE(board->IsDragging());
    Drop();
    EXPECT_EQ(events, (Names{u"CardTapped"}));

    Take(Card(0, 0));
    host.MovePointer(place + Point(0, 10.5));
    EXPECT_TRUE(board->IsDragging());
    EXPECT_TRUE(Card(0, 0).IsDragging());
    Drop();
    EXPECT_FALSE(Card(0, 0).IsDragging());

    events.clear();
    board->SetCanCardsDrag(false);
    // Without dragging, a press that moves this far is not taken for a tap either.
    Drag(Card(0, 0), {0, 100});
    EXPECT_TRUE(events.empty());
}

TEST_F(TaskBoardTest, ListenersKeepCardsAndColumnsWhereTheyAre) {
    Show({u"abc", u"d"});
    // A card may have a transform of its own. After each refused drag it must be the same object
    // again, not merely an equal one.
    auto turned = Make<platform::RotateTransform>();
    Card(0, 1).SetRenderTransform(turned);
    struct Case {
        std::u16string vetoed;
        Names events;
    };
    for (const auto& row : {
             // Refused at the start, the press never becomes a drag and ends as a tap. The two
             // later vetoes still end with a drop event, though nothing moves. Columns have no
             // tap, so their first case ends with ColumnDragging alone.
             Case{u"CardDragging", {u"CardDragging", u"CardTapped"}},
             Case{u"CardDragOver", {u"CardDragging", u"CardDragOver", u"CardDropped"}},
             Case{u"CardDropped", {u"CardDragging", u"CardDragOver", u"CardDropped"}},
         }) {
        vetoed = row.vetoed;
        events.clear();
        Drag(Card(0, 1), {210, 0});
        EXPECT_EQ(events, row.events);
        EXPECT_EQ(Cards(), (Names{u"abc", u"d"}));
        EXPECT_EQ(Card(0, 1).RenderTransform(), turned);
    }
    for (const auto& row : {
             Case{u"ColumnDragging", {u"ColumnDragging"}},
             Case{u"ColumnDragOver", {u"ColumnDragging", u"ColumnDragOver", u"ColumnDropped"}},
             Case{u"ColumnDropped", {u"ColumnDragging", u"ColumnDragOver", u"ColumnDropped"}},
         }) {
        vetoed = row.vetoed;
        events.clear();
        Drag(*Gripper(0), {210, 0});
        EXPECT_EQ(events, row.events);
        EXPECT_EQ(Cards(), (Names{u"abc", u"d"}));
        EXPECT_EQ(Column(0).GetArrangeRectAnimated().x, 0);
    }
}

TEST_F(TaskBoardTest, OpensAGapWhereTheCardWouldGo) {
    Show({u"abc", u"d"});
    Take(Card(1, 0));
    // One column to the left and one card down from the top, which is the second place of the
    // first column.
    MoveTo(place + Point(-210, 47));
    host.Advance(std::chrono::seconds(1));
    EXPECT_EQ(Card(0, 0).GetArrangeRectAnimated().y, 0);
    // Usually b is at 47 and c at 94. Both make room for a card of 40 and its gap of 7, while a
    // stays.
    EXPECT_EQ(Card(0, 1).GetArrangeRectAnimated().y, 94);
    EXPECT_EQ(Card(0, 2).GetArrangeRectAnimated().y, 141);
    Drop();
}

TEST_F(TaskBoardTest, ColumnGoesWhereItIsDropped) {
    Show({u"a", u"b", u"c"});
    Drag(*Gripper(0), {0, 100});
    EXPECT_TRUE(events.empty()) << "columns that stand side by side move sideways";
    // Far beyond the last column the last place counts, so a goes from 0 to 2.
    Drag(*Gripper(0), {1000, 0});
    EXPECT_EQ(Cards(), (Names{u"b", u"c", u"a"}));
    EXPECT_EQ(dropped, (Dropped{0, 2}));
    Drag(*Gripper(1), {-210, 0});
    EXPECT_EQ(Cards(), (Names{u"c", u"b", u"a"}));
    // 40 is enough to start a drag but not to reach the place of a neighbour, so the drop comes
    // with source and target alike and is already cancelled.
    Drag(*Gripper(1), {40, 0});
    EXPECT_EQ(dropped, (Dropped{1, 1, true}));
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Column(i).GetArrangeRectAnimated().x, 210 * i);
}

TEST_F(TaskBoardTest, ColumnsAboveEachOtherAreDraggedUpAndDown) {
    board->SetItemsPanel(Make<platform::ItemsPanelTemplate>([] {
        auto panel = Make<TaskColumnPanel>();
        panel->SetOrientation(platform::Orientation::Vertical);
        return panel;
    }));
    Show({u"a", u"b"});
    // The direction that counts turns with the panel: moving sideways, which drags columns
    // standing side by side, does nothing here.
    Drag(*Gripper(0), {100, 0});
    EXPECT_TRUE(events.empty());
    Drag(*Gripper(0), {0, 100});
    EXPECT_EQ(Cards(), (Names{u"b", u"a"}));
    // The distance is the top of the second column, so the card b leaves the first one, which is
    // then empty.
    Drag(Card(0, 0), {0, Column(1).ArrangeRect().y});
    EXPECT_EQ(Cards()[0], u"");
}

TEST_F(TaskBoardTest, ScrollsWhileACardIsNearAnEdge) {
    // Twelve cards take 12 * 47 - 7 = 557, more than the window's 300, and five columns take 1040,
    // more than its 700. Both directions can therefore scroll.
    Show({u"abcdefghijkl", u"", u"", u"", u"x"});
    auto viewer = [](const platform::UIElement& below) {
        return ui::VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(below);
    };
    auto* cards = viewer(*Column(0).CardPanel());
    auto* columns = viewer(*board->ColumnPanel());
    Take(Card(0, 0));
    // The edge is converted to window coordinates, since the pointer is moved in those. 20 above
    // the lower edge is near enough to scroll.
    MoveTo({place.x, cards->TransformToVisual(nullptr).Transform({0, cards->ActualHeight() - 20}).y});
    // Read after the pointer has arrived, so that only the next 10 milliseconds count.
    double start = cards->VerticalOffset();
    host.Advance(std::chrono::milliseconds(10));
    EXPECT_EQ(cards->VerticalOffset() - start, 12.5);
    host.Advance(std::chrono::seconds(2));
    EXPECT_EQ(cards->VerticalOffset(), cards->ScrollableHeight());

    // The card is still held. Near the right edge of the window it is now the columns that scroll,
    // up to the last one.
    MoveTo({690, 100});
    host.Advance(std::chrono::seconds(2));
    EXPECT_EQ(columns->HorizontalOffset(), columns->ScrollableWidth());
    MoveTo({600, 100});
    Drop();
    EXPECT_EQ(Cards()[4], u"xa") << "the drop follows what has come below the pointer";
}

TEST_F(TaskBoardTest, TiltsInTheDirectionOfTheMotion) {
    Show({u"a", u"b", u"c"});
    Take(Card(0, 0));
    auto angle = [&] {
        // The picture of the card is on the canvas only during a drag, so this may be called only
        // after the first moves.
        auto image = board->AdornmentCanvas()->Children()[0];
        return base::As<platform::RotateTransform>(image->RenderTransform())->Angle();
    };
    // MoveTo lets no time pass between its steps. Here each step takes 30 milliseconds, which
    // gives the motion a speed, and the first step of 15 is already enough to start the drag.
    auto moveFor = [&](double step) {
        for (int i = 0; i < 10; ++i) {
            host.MovePointer(place = place + Point(step, 0));
            host.Advance(std::chrono::milliseconds(30));
        }
    };
    moveFor(15);
    EXPECT_GT(angle(), 1);
    moveFor(-15);
    EXPECT_LT(angle(), -0.5);
    // A pointer at rest has to let the card hang straight again, exactly and not just nearly.
    host.Advance(std::chrono::seconds(3));
    EXPECT_EQ(angle(), 0);
    Drop();
}

TEST_F(TaskBoardTest, EndsADragWhoseCardOrBoardIsTakenAway) {
    Show({u"ab", u"c"});
    Take(Card(0, 0));
    MoveTo(place + Point(210, 0));
    // The dragged card disappears in the middle of its drag. The moves and the release that follow
    // must neither bring it back nor put it into the other column.
    Column(0).Items().RemoveAt(0);
    MoveTo(place + Point(0, 30));
    Drop();
    EXPECT_EQ(Cards(), (Names{u"b", u"c"}));
    EXPECT_FALSE(board->IsDragging());

    Take(Card(0, 0));
    MoveTo(place + Point(210, 0));
    // Now the whole board leaves the window while b is held. The release then reaches a window
    // with other content, and the old board must still have ended its drag.
    host.SetContent(Make<TaskBoard>());
    MoveTo(place + Point(0, 30));
    Drop();
    EXPECT_FALSE(board->IsDragging());
    host.SetContent(board);
    Drag(*Gripper(0), {210, 0});
    // Shown again, the board has to take part in a new drag. The names have one letter each, so
    // the length of the string is the number of cards.
    EXPECT_EQ(Cards()[1].size(), Column(1).Items().Count());
}

// --- Filled from data

struct Task : base::Object {
    explicit Task(std::u16string name) : name(std::move(name)) {}
    std::u16string name;
};
using Tasks = base::ObservableCollection<Ref<Task>>;

/// A list that some tasks may not enter.
class Picky : public Tasks {
protected:
    void InsertItem(int index, Ref<Task> item) override {
        // There are two ways to refuse: an exception, or a return without adding anything. After
        // the second, only a look at the list tells that the item is not in it.
        if (item->name == u"no") throw base::ArgumentException(u"item");
        if (item->name != u"ignored") Tasks::InsertItem(index, std::move(item));
    }
};

class Stage : public base::Object {
    CLASS(Stage, base::Object)
public:
    explicit Stage(Ref<Tasks> tasks) : tasks(std::move(tasks)) {}
    Ref<Tasks> Cards() const { return tasks; }

private:
    Ref<Tasks> tasks;
};

TEST_F(TaskBoardTest, MovesTheItemsOfLists) {
    // The column items path below is a name in a string, so the property has to be described
    // before the board can find it by that name.
    base::Describe<Stage>(u"ui tests").Property(u"Cards", &Stage::Cards);
    auto task = [](std::u16string name) { return Make<Task>(std::move(name)); };
    auto first = Make<Tasks>();
    for (const auto* name : {u"no", u"ignored", u"yes"}) first->Add(task(name));
    auto second = Make<Picky>();
    auto stages = Make<base::ObservableCollection<Ref<Stage>>>();
    stages->Add(Make<Stage>(first));
    stages->Add(Make<Stage>(second));
    board->SetColumnItemsSourcePath(u"Cards");
    board->SetItemsSource(stages);
    host.SetContent(board);
    auto names = [](const Tasks& tasks) {
        Names result;
        for (const auto& each : tasks) result.push_back(each->name);
        return result;
    };

    Drag(Card(0, 2), {0, -100});
    // The drag reorders the list behind the column itself, and not just the cards that stand for
    // its items.
    EXPECT_EQ(names(*first), (Names{u"yes", u"no", u"ignored"}));
    for (int i = 0; i < 3; ++i) Drag(Card(0, i > 0), {270, 0});
    EXPECT_EQ(names(*first), (Names{u"no", u"ignored"})) << "what the other list refuses is where it was";
    EXPECT_EQ(names(*second), (Names{u"yes"}));
    EXPECT_EQ(Column(0).Items().Count(), 2);

    Drag(*Gripper(0), {270, 0});
    // Dragging a column moves its stage in the outer list. The stage keeps the very same list of
    // tasks, whose two items now show in the second column.
    EXPECT_EQ((*stages)[1]->Cards(), first);
    EXPECT_EQ(Column(1).Items().Count(), 2);
}

/// A list that is full.
class Full : public base::ObservableCollection<std::u16string> {
public:
    using ObservableCollection::ObservableCollection;

protected:
    // The constructor can still fill the list, because this override is not yet in force while the
    // base class is being built.
    void InsertItem(int, std::u16string) override { throw base::InvalidOperationException(u"full"); }
};

TEST_F(TaskBoardTest, LosesNoCardThatAnotherColumnHasToo) {
    using Texts = base::ObservableCollection<std::u16string>;
    // Both lists hold an equal "bug". Finding it in the target after a failed drop therefore does
    // not prove that it has arrived, and it must not be removed from the source.
    auto first = Make<Texts>(Names{u"bug", u"idea"});
    auto second = Make<Full>(Names{u"bug"});
    Show({u"", u"", u"a"});
    Column(0).SetItemsSource(first);
    Column(1).SetItemsSource(second);
    host.RunUntilIdle();
    Drag(Card(0, 0), {210, 0});
    // The third column has a card of its own instead of a list of strings. Neither this drag nor
    // the one back from there may move anything, as the counts below show.
    Drag(Card(0, 0), {420, 0});
    Drag(Card(2, 0), {-420, 0});
    EXPECT_EQ(Names(first->begin(), first->end()), (Names{u"bug", u"idea"}));
    EXPECT_EQ(second->Count(), 1);
    EXPECT_EQ(Column(2).Items().Count(), 1);
}

TEST_F(TaskBoardTest, ShowsANewCard) {
    Show({u"abcdefghijkl"});
    // Twelve cards already fill more than the window's height, so the new one at the end would be
    // out of sight unless the column scrolled down to it.
    auto card = AddCard(Column(0), u"new");
    host.RunUntilIdle();
    auto* viewer = ui::VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(*card);
    EXPECT_EQ(viewer->VerticalOffset(), viewer->ScrollableHeight());
    // The orders count from 0, so the twelve letters have 0 to 11 and the new card comes next.
    EXPECT_EQ(card->DragSortOrder(), 12);
}

}  // namespace
}  // namespace veltramond::taskboard
