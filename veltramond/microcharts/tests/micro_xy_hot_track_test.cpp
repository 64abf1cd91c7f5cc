/*
 * Drives charts in a test window with a simulated pointer or finger and checks the tip and the
 * hot-track line that answer it. Each test shows a chart, points at it, then reads the text of the
 * open popups or the bounds of what is painted black. Point counts from the corner of the chart,
 * Touch from that of the window. After a change to the data or the page, host.RunUntilIdle() must
 * run before the tip is read.
 */
#include "veltramond/microcharts/tests/micro_chart_test.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/windows/popup.h"

namespace veltramond::microcharts {
namespace {

class MicroXYHotTrackTest : public MicroChartTest {
protected:
    /// What the tip says, one row after the other. Empty when there is none.
    std::string Tip() {
        // A space follows each row, so that expected texts end in one.
        std::string text;
        for (const auto& popup : host.View().OpenPopups()) {
            for (const auto& row : ui::VisualTreeHelperExtended::GetAllDescendants<platform::TextBlock>(*popup->Child())) {
                text += base::ToUtf8(row->Text()) + " ";
            }
        }
        return text;
    }
    Rect TipPlace() {
        // Needs an open popup. The result is in window coordinates.
        const auto& tip = *host.View().OpenPopups().at(0)->Child();
        return tip.TransformToVisual(nullptr).TransformBounds(Rect({}, tip.RenderSize()));
    }
    /// Where the line stands: its middle is black.
    Rect Line() { return Painted(platform::Colors::Black); }
    void Point(double x, double y) { host.MovePointer({x + Origin, y + Origin}); }
};

TEST_F(MicroXYHotTrackTest, ShowsWhatIsNearestToThePointer) {
    Show<MicroXYChart>("MicroXYChart Width='100' Height='40' IsHotTrackingEnabled='True'",
                       "<m:MicroLineSeries ItemsSource='1;2;3.5' Description='A' LegendStringFormat='{}{5}: {0}{4}'/>"
                       "<m:MicroLineSeries ItemsSource='5;6' LegendStringFormat='{}{1} {0:0.0}'/>");
    EXPECT_EQ(Tip(), "");
    // Three items on a width of 100 stand at 0, 50 and 100, so 40 is nearest to the second: rows
    // "A: 2" and "1 6.0".
    Point(40, 10);
    EXPECT_EQ(Tip(), "A: 2 1 6.0 ");
    EXPECT_EQ(Line(), Rect(50, 0, 1, 40));
    // Nearest is the third item, which the second series lacks, so its row is left out.
    Point(90, 10);
    EXPECT_EQ(Tip(), "A: 3.5 ");
    Point(120, 10);
    EXPECT_EQ(Tip(), "");
    EXPECT_EQ(Line(), Rect::Empty);
}

TEST_F(MicroXYHotTrackTest, KeepsItsTipInTheWindow) {
    auto chart = Show<MicroXYChart>("MicroXYChart Width='160' Height='40' IsHotTrackingEnabled='True'",
                                    "<m:MicroLineSeries ItemsSource='1;2' LegendStringFormat='a long text: {0}'/>");
    const Rect window(0, 0, 200, 140);
    // Just inside either end of the chart, where a long tip would soonest run out of the window.
    for (int x : {1, 159}) {
        Point(x, 10);
        EXPECT_TRUE(window.Contains(TipPlace())) << TipPlace().x;
        EXPECT_GE(TipPlace().y, Origin + 40) << "there is no room above the chart";
        EXPECT_GE(Line().x, 0);
    }
}

TEST_F(MicroXYHotTrackTest, FollowsTheDataBelowThePointer) {
    auto values = Make<base::ObservableCollection<double>>(std::vector<double>{1, 2, 3});
    Show<MicroXYChart>("MicroXYChart Width='100' Height='40' IsHotTrackingEnabled='True'",
                       "<m:MicroBarSeries Orientation='Vertical' ItemsSource='{Binding}'/>", values);
    Point(10, 2);
    EXPECT_EQ(Tip(), "3 ");
    EXPECT_EQ(Line().width, 100);
    // The pointer rests while the last item, the topmost one, changes below it.
    values->Add(7);
    host.RunUntilIdle();
    EXPECT_EQ(Tip(), "7 ");
    values->Clear();
    host.RunUntilIdle();
    EXPECT_EQ(Tip(), "");
    EXPECT_EQ(Painted(), Rect::Empty);
    values->Add(8);
    host.RunUntilIdle();
    Point(11, 2);
    EXPECT_EQ(Tip(), "8 ");
    // Taking the chart off the page must close its popup too.
    page->Children().Clear();
    host.RunUntilIdle();
    EXPECT_EQ(Tip(), "");
}

TEST_F(MicroXYHotTrackTest, FollowsAFingerOutOfTheChart) {
    Show<MicroXYChart>("MicroXYChart Width='100' Height='40' IsHotTrackingEnabled='True' Padding='30,0,0,0'",
                       "<m:MicroLineSeries ItemsSource='1;2;3'/>");
    using Kind = platform::PointerInput::Kind;
    // The padding leaves 70 for the plot, with items at 30, 65 and 100. 45 is nearest to the
    // first; without padding it would be the second, at 50.
    host.Touch(7, Kind::Pressed, {Origin + 45, 30});
    EXPECT_EQ(Tip(), "1 ");
    host.Touch(7, Kind::Moved, {115, 100});
    EXPECT_EQ(Tip(), "3 ");
    host.Touch(7, Kind::Released, {115, 100});
    EXPECT_EQ(Tip(), "");
}

}  // namespace
}  // namespace veltramond::microcharts
