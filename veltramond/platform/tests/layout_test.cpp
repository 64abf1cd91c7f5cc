/*
 * Checks the layout pass from outside, with small trees of panels around Box, an element that
 * takes a wished size, counts its layouts in measured and arranged, and can run a callback in
 * either stage. Most tests put a tree into a HeadlessHost, which has laid it out when SetContent
 * returns, then invalidate something, run a turn and compare sizes, places, counters or pixels. A
 * few call Measure and then Arrange by hand, with no host. A Box made without a size wishes for 10
 * by 10, and many expected numbers below rest on that.
 */
#include "veltramond/base/log.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

// Moves the element's own origin up to the root, which is what a null target stands for, so the
// offsets of all its ancestors are included. The size is what the element took and not the room it
// was offered.
Rect PlaceOf(const UIElement& element) {
    return Rect(element.TransformToVisual(nullptr).Transform({}), element.RenderSize());
}

TEST(Layout, HappensOnDemandWithoutAnyWindow) {
    auto panel = Make<StackPanel>();
    auto box = Make<Box>(Size{30, 20});
    panel->Children().Add(box);

    panel->Measure({Infinity, Infinity});
    EXPECT_EQ(panel->DesiredSize(), Size(30, 20));
    // The box fills the width of 50 but gets only the height of 20 that it asked for, because the
    // panel stacks downwards and leaves the rest of its 40 empty.
    panel->Arrange({0, 0, 50, 40});
    EXPECT_EQ(box->RenderSize(), Size(50, 20));

    int measured = box->measured;
    panel->UpdateLayout();
    EXPECT_EQ(box->measured, measured) << "nothing was dirty";
    // The explicit height takes the place of the wished 20. The width is still 50 because the
    // pass, having no host to ask for room, uses the panel's last arrangement again.
    box->SetHeight(25);
    box->UpdateLayout();
    EXPECT_EQ(box->RenderSize(), Size(50, 25));
}

TEST(Layout, ReachesAnElementThatItsParentNeverLaysOut) {
    HeadlessHost host;
    // A bare Panel neither measures nor arranges its children, so the page still has no size after
    // the host has finished its layout.
    auto careless = Make<Panel>();
    auto page = Make<StackPanel>();
    auto box = Make<Box>();
    page->Children().Add(box);
    page->SetWidth(300);
    page->SetHeight(200);
    careless->Children().Add(page);
    host.SetContent(careless);
    EXPECT_EQ(page->RenderSize(), Size(0, 0));

    // Called on the page itself, the pass cannot count on the parent to hand down any room and
    // falls back on the page's own width and height. The box then gets the full 300 across and its
    // wished 10 down.
    page->UpdateLayout();
    EXPECT_EQ(page->RenderSize(), Size(300, 200));
    EXPECT_EQ(box->RenderSize(), Size(300, 10));
    EXPECT_EQ(host.Picture().PixelAt(5, 5), Colors::White) << "it has no place to be painted at";
}

TEST(Layout, KeepsADirectArrangeUntilTheParentArrangesAgain) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    auto box = Make<Box>();
    panel->Children().Add(box);
    host.SetContent(panel);

    // This place is one that the stack would never choose. The turn that follows finds nothing
    // invalid and must leave it alone; only the panel's next own arrangement puts the box back at
    // the top, across the host's 800.
    box->Arrange({100, 100, 20, 20});
    host.RunTurn();
    EXPECT_EQ(PlaceOf(*box), Rect(100, 100, 20, 20));
    panel->InvalidateArrange();
    host.RunTurn();
    EXPECT_EQ(PlaceOf(*box), Rect(0, 0, 800, 10));
}

TEST(Layout, ClimbsOnlyWhileADesiredSizeChanges) {
    HeadlessHost host;
    auto outer = Make<StackPanel>();
    auto inner = Make<Border>();
    auto box = Make<Box>();
    auto sibling = Make<Box>();
    inner->SetChild(box);
    outer->Children().Add(inner);
    outer->Children().Add(sibling);
    host.SetContent(outer);
    // Taken before the first change, so the later comparison covers both turns: had the first one
    // arranged the sibling too, the sum would be one too high.
    int siblingArranged = sibling->arranged;

    // The wish is still 10 by 10, so only the box has to be laid out again, and both of its
    // counters go from 1 to 2.
    box->InvalidateMeasure();
    host.RunTurn();
    EXPECT_EQ(box->measured, 2);
    EXPECT_EQ(box->arranged, 2) << "what was measured anew is arranged anew";

    // Now the desired height grows from 10 to 30, and the change has to climb through the border
    // to the outer stack. The sibling moves down from 10 to 30, which takes one more arrangement
    // but no new measure, as its own wish and room are the same.
    box->wish = {10, 30};
    box->InvalidateMeasure();
    host.RunTurn();
    EXPECT_EQ(PlaceOf(*sibling).y, 30);
    EXPECT_EQ(sibling->measured, 1);
    EXPECT_EQ(sibling->arranged, siblingArranged + 1);

    // A collapsed element takes no room in the stack, so the sibling moves up to the top.
    inner->SetVisibility(Visibility::Collapsed);
    host.RunTurn();
    EXPECT_EQ(PlaceOf(*sibling).y, 0);
}

/// Makes its children anew each time it is measured, as charts do.
class RenewingPanel : public StackPanel {
    CLASS(RenewingPanel, StackPanel)
public:
    int measured = 0;

protected:
    // The new children must be in place before the base method runs, since that is what measures
    // them and adds up their heights.
    Size MeasureOverride(Size available) override {
        ++measured;
        Children().Clear();
        for (int i = 0; i < 3; ++i) Children().Add(Make<Box>());
        return StackPanel::MeasureOverride(available);
    }
};

TEST(Layout, SettlesWhatAPanelChangesInItsOwnMeasure) {
    HeadlessHost host;
    auto panel = Make<RenewingPanel>();
    host.SetContent(panel);
    // Changing the children concerns the very panel that is being measured. If that led to another
    // measure, the panel would renew them once more and never come to rest, so the count has to
    // stay at 1. The third box stands below two others of 10 each, hence at 20.
    EXPECT_EQ(panel->measured, 1);
    EXPECT_EQ(PlaceOf(*panel->Children()[2]), Rect(0, 20, 800, 10));
}

TEST(Layout, MeasuresInArrangeWhatWasNeverMeasured) {
    class Arranger : public Panel {
        // Only the arrange stage is overridden, so nobody measures the box before it is given its
        // place. Arrange has to make up for that, which is why measured is 1 in the end.
        Size ArrangeOverride(Size finalSize) override {
            VisualChildren()[0]->Arrange({0, 0, 40, 30});
            return finalSize;
        }
    };
    HeadlessHost host;
    auto panel = Make<Arranger>();
    auto box = Make<Box>();
    panel->Children().Add(box);
    host.SetContent(panel);
    EXPECT_EQ(box->measured, 1);
    EXPECT_EQ(box->RenderSize(), Size(40, 30));
}

TEST(Layout, TakesAnotherRoundForAnElementThatInvalidatesItself) {
    HeadlessHost host;
    auto box = Make<Box>();
    // Fires in the first arrangement only: the second round brings measured to 2, the condition no
    // longer holds and the layout settles. The single frame shows that both rounds ran before
    // anything was painted.
    box->onArrange = [&] {
        if (box->measured == 1) box->InvalidateMeasure();
    };
    host.SetContent(box);
    EXPECT_EQ(box->measured, 2);
    EXPECT_EQ(host.FrameCount(), 1);
}

TEST(Layout, LeavesTheRestToTheNextTurnWhenItDoesNotSettle) {
    std::vector<std::u16string> lines;
    base::LogListener log([&](const std::u16string& line) { lines.push_back(line); });
    HeadlessHost host;
    auto box = Make<Box>();
    // This box invalidates itself at every arrangement, so no number of rounds is enough. The pass
    // has to give up, write one line to the log and still let the frame be painted.
    box->onArrange = [&] { box->InvalidateMeasure(); };
    host.Window().SetContent(box);
    host.RunTurn();
    EXPECT_EQ(lines.size(), 1u);
    EXPECT_EQ(host.FrameCount(), 1);
    int measured = box->measured;
    // The callback has to go before RunUntilIdle, as each pass would otherwise leave new work
    // behind. The higher count then shows that the box was still waiting for its measure when the
    // first turn ended.
    box->onArrange = nullptr;
    host.RunUntilIdle();
    EXPECT_GT(box->measured, measured);
}

/// One of three panes fails, at first or later, again and again, and works in the end.
TEST(Layout, LeavesOnlyThatElementEmptyWhichFails) {
    using Stage = std::function<void()> Box::*;
    // The pointer to a member selects the callback, so the same story runs four times: failing in
    // measure or in arrange, each from the start or only after a good first layout.
    for (Stage stage : {&Box::onMeasure, &Box::onArrange}) {
        for (bool failsAtFirst : {true, false}) {
            std::vector<std::u16string> log;
            base::LogListener listener([&](const std::u16string& line) { log.push_back(line); });
            HeadlessHost host;
            auto page = Make<StackPanel>();
            std::vector<Ref<Box>> boxes;
            for (int i = 0; i < 3; ++i) {
                auto pane = Make<Border>();
                boxes.push_back(Make<Box>(Size{10, 10}));
                pane->SetHeight(20);
                pane->SetChild(boxes[i]);
                page->Children().Add(pane);
            }
            // Gives one character for each pane, X if something is painted there. The panes are 20
            // high, so the probes at 5, 25 and 45 hit one pane each.
            auto looks = [&] {
                std::string shown;
                host.RunUntilIdle();
                for (int i = 0; i < 3; ++i) shown += host.Picture().PixelAt(5, 20 * i + 5) == Colors::White ? '.' : 'X';
                return shown;
            };
            // The box makes itself invalid before it throws, so it asks for another try each time
            // it fails. As looks runs the host until it is idle, that would never end if the
            // request were followed within the same run.
            auto fail = [&] {
                boxes[1]->InvalidateMeasure();
                throw base::InvalidOperationException(u"a typing error");
            };
            if (failsAtFirst) (*boxes[1]).*stage = fail;
            host.SetContent(page);
            EXPECT_EQ(looks(), failsAtFirst ? "X.X" : "XXX");
            (*boxes[1]).*stage = fail;
            // All three wishes grow to 11, 12 and 13, which gives the healthy panes real work
            // while the middle one keeps failing. The desired height of the last box proves that
            // it was measured anew each time.
            for (int frame = 0; frame < 3; ++frame) {
                for (const auto& box : boxes) {
                    box->wish.height += 1;
                    box->InvalidateMeasure();
                }
                EXPECT_EQ(looks(), "X.X");
                EXPECT_EQ(boxes[2]->DesiredSize().height, 11 + frame);
            }
            // One line for all the failures of this box, however many frames they went on for.
            EXPECT_EQ(log, std::vector<std::u16string>{u"Layout of a Box: a typing error"});
            (*boxes[1]).*stage = nullptr;
            // Removing the callback does not invalidate anything by itself. The box gets its next
            // try only because it is asked to measure again.
            boxes[1]->InvalidateMeasure();
            EXPECT_EQ(looks(), "XXX");
        }
    }
}

TEST(Layout, ReturnsAtOnceFromUpdateLayoutInsideAPass) {
    HeadlessHost host;
    auto box = Make<Box>();
    // A nested pass would measure the box again, and that would call this once more without end.
    // The count of 1 shows that the inner call did nothing.
    box->onMeasure = [&] { box->UpdateLayout(); };
    host.SetContent(box);
    EXPECT_EQ(box->measured, 1);
}

TEST(Layout, DoesNotRound) {
    HeadlessHost host({100, 50});
    auto grid = Make<Grid>();
    for (int i = 0; i < 3; ++i) {
        grid->ColumnDefinitions().Add(Make<ColumnDefinition>());
        auto box = Make<Box>();
        Grid::SetColumn(*box, i);
        grid->Children().Add(box);
    }
    host.SetContent(grid);
    auto& middle = static_cast<Box&>(*grid->Children()[1]);
    // Three equal columns share 100, so the middle one is 33.33 wide and starts at 33.33. Both
    // fractions must survive.
    EXPECT_DOUBLE_EQ(middle.ActualWidth(), 100.0 / 3);
    EXPECT_DOUBLE_EQ(PlaceOf(middle).x, 100.0 / 3);
}

TEST(Layout, RoundsOnlyWhatIsPaintedAndOnlyIfAsked) {
    // Paints one ellipse and returns all 400 pixels row by row, so that whole pictures can be
    // compared. The place is checked in each run: it stays at 10.4 even where rounding is asked
    // for.
    auto paint = [](double left, bool rounds) {
        HeadlessHost host({40, 10});
        auto canvas = Make<Canvas>();
        auto ellipse = Make<Ellipse>();
        ellipse->SetWidth(20);
        ellipse->SetHeight(10);
        ellipse->SetFill(Make<SolidColorBrush>(Colors::Black));
        ellipse->SetUseLayoutRounding(rounds);
        Canvas::SetLeft(*ellipse, left);
        canvas->Children().Add(ellipse);
        host.SetContent(canvas);
        EXPECT_EQ(PlaceOf(*ellipse).x, left);
        std::vector<Color> pixels;
        for (int i = 0; i < 400; ++i) pixels.push_back(host.Picture().PixelAt(i % 40, i / 40));
        return pixels;
    };
    // With rounding, 10.4 is painted at 10 and gives the same picture. Without it the edge falls
    // within a pixel, and the picture differs.
    EXPECT_EQ(paint(10.4, true), paint(10, false));
    EXPECT_NE(paint(10.4, false), paint(10, false));
}

TEST(Layout, PlacesAnElementByItsSizeMarginAndAlignment) {
    struct Case {
        const char* what;
        std::function<void(Box&)> set;
        Rect place;
    };
    // The room is 100 by 80 and the box wishes for 10 by 10. With the margin, 100 - 10 - 20 leaves
    // 70 and 80 - 5 - 15 leaves 60. A width of 40 is centred at (100 - 40) / 2 = 30, but one of
    // 140 starts at 0 and not at -20. The limits give a width of 60 centred at 20, and a height of
    // 90 that starts at 0 for the same reason.
    const Case cases[] = {
        {"fills", [](Box&) {}, {0, 0, 100, 80}},
        {"margin",
         [](Box& box) {
             box.SetMargin({10, 5, 20, 15});
         },
         {10, 5, 70, 60}},
        {"negative margin", [](Box& box) { box.SetMargin(Thickness(-10)); }, {-10, -10, 120, 100}},
        {"fixed size is centred", [](Box& box) { box.SetWidth(40); }, {30, 0, 40, 80}},
        {"larger than its room", [](Box& box) { box.SetWidth(140); }, {0, 0, 140, 80}},
        {"left and top",
         [](Box& box) {
             box.SetHorizontalAlignment(HorizontalAlignment::Left);
             box.SetVerticalAlignment(VerticalAlignment::Top);
         },
         {0, 0, 10, 10}},
        {"right and bottom",
         [](Box& box) {
             box.SetHorizontalAlignment(HorizontalAlignment::Right);
             box.SetVerticalAlignment(VerticalAlignment::Bottom);
         },
         {90, 70, 10, 10}},
        {"limits", [](Box& box) { box.SetMaxWidth(60), box.SetMinHeight(90); }, {20, 0, 60, 90}},
    };
    for (const auto& [what, set, place] : cases) {
        HeadlessHost host({100, 80});
        auto border = Make<Border>();
        auto box = Make<Box>();
        set(*box);
        border->SetChild(box);
        host.SetContent(border);
        EXPECT_EQ(PlaceOf(*box), place) << what;
        // What an element asks for is cut to the room it was offered, even in the case where it is
        // 140 wide.
        EXPECT_LE(box->DesiredSize().width, 100) << what;
    }
}

TEST(Canvas, PutsChildrenWhereTheyAskAndNeedsNoRoomItself) {
    HeadlessHost host;
    auto canvas = Make<Canvas>();
    auto box = Make<Box>(Size{30, 20});
    Canvas::SetLeft(*box, 7);
    canvas->Children().Add(box);
    // A side that nobody has set is not a number, and yet the box is put at 0 there.
    EXPECT_TRUE(std::isnan(Canvas::GetTop(*box)));
    host.SetContent(canvas);
    EXPECT_EQ(canvas->DesiredSize(), Size(0, 0));
    EXPECT_EQ(PlaceOf(*box), Rect(7, 0, 30, 20));
    // Setting the attached property on the child is enough to have the canvas arrange again in the
    // next turn.
    Canvas::SetTop(*box, 9);
    host.RunTurn();
    EXPECT_EQ(PlaceOf(*box), Rect(7, 9, 30, 20));
}

TEST(Grid, SharesItsRoom) {
    HeadlessHost host({200, 100});
    auto grid = Make<Grid>();
    auto column = [&](GridLength width, double maximum = Infinity) {
        auto definition = Make<ColumnDefinition>();
        definition->SetWidth(width);
        definition->SetMaxWidth(maximum);
        grid->ColumnDefinitions().Add(definition);
        return definition;
    };
    column(50);
    column(GridLength::Auto());
    auto limited = column(GridLength::Star(), 20);
    auto rest = column(GridLength::Star(2));
    auto row = Make<RowDefinition>();
    row->SetHeight(GridLength::Auto());
    grid->RowDefinitions().Add(row);
    grid->RowDefinitions().Add(Make<RowDefinition>());

    auto add = [&](int columnIndex, int rowIndex, int span, Size wish) {
        auto box = Make<Box>(wish);
        Grid::SetColumn(*box, columnIndex);
        Grid::SetRow(*box, rowIndex);
        Grid::SetColumnSpan(*box, span);
        grid->Children().Add(box);
        return box;
    };
    add(1, 0, 1, {30, 25});
    auto wide = add(0, 1, 2, {100, 5});  // needs 20 more than the fixed and the automatic column have
    auto corner = add(3, 1, 1, {1, 1});
    auto outside = add(9, 9, 9, {1, 1});  // counts as in the last cell
    host.SetContent(grid);

    // The second column starts with 30 and grows to 50 for the wide box. That leaves 200 - 50 - 50
    // = 100 for the stars, of which a third would be 33, but the limit holds the first at 20 and
    // the other takes the remaining 80 from 120 on. The first row is 25 high, the second gets 75.
    EXPECT_EQ(PlaceOf(*wide), Rect(0, 25, 100, 75));
    EXPECT_EQ(limited->ActualWidth(), 20);
    EXPECT_EQ(rest->ActualWidth(), 80);
    EXPECT_EQ(PlaceOf(*corner), Rect(120, 25, 80, 75));
    EXPECT_EQ(PlaceOf(*outside), PlaceOf(*corner));

    // A third of 100 is still more than the new limit of 30, so the last column shrinks to 70 and
    // starts at 130. The fixed row of 40 leaves 60 for the other.
    limited->SetMaxWidth(30);
    row->SetHeight(40);
    host.RunUntilIdle();
    EXPECT_EQ(PlaceOf(*corner), Rect(130, 40, 70, 60));
    EXPECT_THROW(GridLength(-1), base::ArgumentException);
}

TEST(Grid, SharesWhatTheLimitsOfSomeLeaveToTheOthers) {
    struct Case {
        double minimum[3], maximum[3], expected[3];
    };
    constexpr double None = Infinity;
    // An even share of 90 would be 30 each. First case: the minimum of 60 leaves 15 for each of
    // the others, so the maximum of 25 no longer matters and must not be applied early. Second
    // case: the maximum of 10 leaves 80, and half of that just meets the minimum of 40. Third
    // case: the minima alone need 100, so the middle column gets nothing and the grid overflows.
    for (const auto& [minimum, maximum, expected] :
         {Case{{0, 0, 60}, {25, None, None}, {15, 15, 60}}, Case{{0, 40, 0}, {10, None, None}, {10, 40, 40}},
          Case{{50, 0, 50}, {None, None, None}, {50, 0, 50}}}) {
        auto grid = Make<Grid>();
        for (int i = 0; i < 3; ++i) {
            auto column = Make<ColumnDefinition>();
            column->SetMinWidth(minimum[i]);
            column->SetMaxWidth(maximum[i]);
            grid->ColumnDefinitions().Add(column);
        }
        grid->Measure({90, 10});
        grid->Arrange({0, 0, 90, 10});
        for (int i = 0; i < 3; ++i) EXPECT_EQ(grid->ColumnDefinitions()[i]->ActualWidth(), expected[i]) << i;
    }
}

TEST(Grid, GivesALongListNoMoreThanItsRow) {
    for (bool hasTextAbove : {false, true}) {
        HeadlessHost host({200, 100});
        auto grid = Make<Grid>();
        auto column = Make<ColumnDefinition>();
        column->SetWidth(GridLength::Auto());
        grid->ColumnDefinitions().Add(column);
        grid->ColumnDefinitions().Add(Make<ColumnDefinition>());
        auto row = Make<RowDefinition>();
        row->SetHeight(GridLength::Auto());
        grid->RowDefinitions().Add(row);
        grid->RowDefinitions().Add(Make<RowDefinition>());
        auto text = Make<Box>(Size{10, 20});
        // With the text in the second column the sizes depend on each other in a ring: the
        // automatic column needs the list's width, the list's height depends on the automatic row,
        // and that row holds a text whose width depends on the automatic column. The list must
        // still end at 100 - 20 = 80 and not at the 500 of its content.
        Grid::SetColumn(*text, hasTextAbove ? 1 : 0);
        grid->Children().Add(text);
        auto list = Make<ScrollViewer>();
        list->SetContent(Make<Box>(Size{30, 500}));
        Grid::SetRow(*list, 1);
        grid->Children().Add(list);
        host.SetContent(grid);
        EXPECT_EQ(PlaceOf(*list).height, 80) << hasTextAbove;
    }
}

}  // namespace
}  // namespace veltramond::platform
