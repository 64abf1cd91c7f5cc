/*
 * Drives scroll bars and scroll viewers as a user would, in a headless window of 200 by 300, and
 * compares offsets and events with fixed numbers. Each test hands one control to the fixture's
 * host, then moves the pointer, turns the wheel, presses keys or calls the control directly.
 * Offsets are read straight after the input, whereas ViewChanged and changes to the content are
 * checked after the host has run. The numbers rest on the window's size, a vertical bar 12 wide,
 * and steps of 16 for an arrow key and 48 for the wheel.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/controls/thumb.h"
#include "veltramond/platform/elements/layout_pass.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

class Scrolling : public testing::Test {
protected:
    // The body runs once host and window exist but before the test's own code, so the types are
    // registered when a test makes its controls.
    Scrolling() { RegisterTypes(); }

    // Must stay above window, which takes its view from it.
    HeadlessHost host{{200, 300}};
    ViewContext::Scope window{host.View()};
};

TEST_F(Scrolling, BarsTellWhatTheUserDoes) {
    auto bar = Make<ScrollBar>();
    bar->SetMaximum(100);
    bar->SetViewportSize(50);
    bar->SetSmallChange(1);
    bar->SetLargeChange(20);
    bar->SetHorizontalAlignment(HorizontalAlignment::Left);
    std::vector<ScrollEventType> types;
    std::vector<double> values;
    // Records what the user does; the calls of SetValue below must leave both lists empty.
    auto scrolled = bar->Scroll().Subscribe([&](auto&, const ScrollEventArgs& scroll) {
        types.push_back(scroll.scrollEventType);
        values.push_back(scroll.newValue);
    });
    auto changed = bar->ValueChanged().Subscribe([&](auto&, double value) { EXPECT_EQ(value, bar->Value()); });
    host.SetContent(bar);
    bar->SetValue(400);
    EXPECT_EQ(bar->Value(), 100);
    bar->SetValue(0);
    EXPECT_TRUE(types.empty()) << "nobody has touched it";

    host.Click({6, 295});
    EXPECT_EQ(types, (std::vector{ScrollEventType::SmallIncrement}));
    EXPECT_EQ(values, (std::vector{1.0}));

    // Held beside the thumb, it goes on until the thumb is there.
    host.MovePointer({6, 200});
    // Each repeat adds the large change of 20: from 1 to 21, 41 and 61, where the thumb has
    // reached y 200 and ends it.
    host.PressPointer();
    host.Advance(3000ms);
    host.ReleasePointer();
    EXPECT_EQ(types.back(), ScrollEventType::LargeIncrement);
    EXPECT_EQ(bar->Value(), 61);

    auto thumb = VisualTreeHelper::GetDescendant<Thumb>(*bar);
    host.MovePointer(HeadlessHost::CenterOf(*thumb));
    host.PressPointer();
    // The pointer leaves the bar sideways and goes far above the thumb, yet the drag goes on and
    // the value stops at 0.
    host.MovePointer({150, 0});
    EXPECT_EQ(types.back(), ScrollEventType::ThumbTrack);
    EXPECT_EQ(bar->Value(), 0);
    host.ReleasePointer();
    EXPECT_EQ(types.back(), ScrollEventType::EndScroll);
}

TEST_F(Scrolling, ViewersScrollAtOnceAndTellOnce) {
    auto viewer = Make<ScrollViewer>();
    auto box = Make<Box>(Size{100, 1000});
    box->SetVerticalAlignment(VerticalAlignment::Top);
    viewer->SetContent(box);
    host.SetContent(viewer);
    EXPECT_EQ(viewer->ExtentHeight(), 1000);
    EXPECT_EQ(viewer->ScrollableHeight(), 700);
    EXPECT_EQ(box->RenderSize().width, 188) << "the bar takes its room";

    int told = 0;
    auto changed = viewer->ViewChanged().Subscribe([&](auto&, auto) {
        ++told;
        EXPECT_EQ(box->TransformToVisual(nullptr).Transform({}).y, -viewer->VerticalOffset()) << "the layout has followed";
    });
    EXPECT_TRUE(viewer->ChangeView(std::nullopt, 50));
    EXPECT_EQ(viewer->VerticalOffset(), 50);
    // 5000 is cut to 700, the extent of 1000 less the viewport of 300. The same request again
    // changes nothing and returns false. The two real changes share one ViewChanged.
    EXPECT_TRUE(viewer->ChangeView(10, 5000));
    EXPECT_EQ(viewer->VerticalOffset(), 700);
    EXPECT_FALSE(viewer->ChangeView(10, 5000));
    EXPECT_EQ(told, 0);
    host.RunUntilIdle();
    EXPECT_EQ(told, 1);

    // With 300 of 400 in view, the offset of 700 falls back to 100. Each wheel step then takes off
    // 48: 52, then 4.
    box->SetHeight(400);
    host.RunUntilIdle();
    EXPECT_EQ(viewer->VerticalOffset(), 100) << "no further than there is something to see";
    host.MovePointer({50, 50});
    host.Wheel(120);
    EXPECT_EQ(viewer->VerticalOffset(), 52);
    box->SetMargin({100, 0, 0, 0});
    host.RunUntilIdle();
    host.Wheel(120);
    EXPECT_EQ(viewer->VerticalOffset(), 4) << "also beside what there is to see";
    box->SetHeight(100);
    host.RunUntilIdle();
    EXPECT_EQ(viewer->VerticalOffset(), 0);
    EXPECT_EQ(viewer->ViewportWidth(), 200) << "the bar is gone";
}

TEST_F(Scrolling, ViewersScrollWithTheKeysThatTheirContentLeaves) {
    auto viewer = Make<ScrollViewer>();
    auto button = Make<Button>();
    button->SetHeight(1000);
    button->SetVerticalAlignment(VerticalAlignment::Top);
    viewer->SetContent(button);
    host.SetContent(viewer);
    button->Focus(FocusState::Programmatic);
    int unhandled = 0;
    // Not reached by keys that the viewer has used, so the count stays 0 until Down finds nothing
    // left to scroll at 700.
    auto above = viewer->KeyDown().Subscribe([&](auto&, auto&) { ++unhandled; });
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(viewer->VerticalOffset(), 16);
    host.PressKey(VirtualKey::PageDown);
    EXPECT_EQ(viewer->VerticalOffset(), 316);
    host.PressKey(VirtualKey::End);
    EXPECT_EQ(viewer->VerticalOffset(), 700);
    EXPECT_EQ(unhandled, 0);
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(unhandled, 1) << "a viewer further out may go on";
}

TEST_F(Scrolling, ViewersFollowTheFocusOfTheKeyboard) {
    auto viewer = Make<ScrollViewer>();
    auto panel = Make<StackPanel>();
    for (int i = 0; i < 20; ++i) {
        auto button = Make<Button>();
        button->SetContent(i);
        panel->Children().Add(button);
    }
    viewer->SetContent(panel);
    host.SetContent(viewer);
    panel->Children()[0]->Focus(FocusState::Keyboard);
    // Going back from the first button wraps round to the last, whose lower edge is at 20 * 28 =
    // 560. Scrolling by 260 brings that edge to the bottom of the viewport.
    host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Shift);
    EXPECT_EQ(panel->Children()[19]->FocusState(), FocusState::Keyboard);
    EXPECT_EQ(viewer->VerticalOffset(), 20 * 28 - 300);
}

TEST_F(Scrolling, ViewersGiveUpTheBarsThatNeedEachOther) {
    auto viewer = Make<ScrollViewer>();
    ScrollViewer::SetHorizontalScrollBarVisibility(*viewer, ScrollBarVisibility::Auto);
    viewer->SetContent(Make<Box>(Size{180, 280}));
    host.SetContent(viewer);
    // Looks at the width alone, so it notices the vertical bar and not the horizontal one.
    auto hasBars = [&] { return viewer->ViewportWidth() < host.Window().Bounds().width; };
    EXPECT_FALSE(hasBars());
    host.Resize({150, 250});
    EXPECT_TRUE(hasBars());
    // At 180 by 280 the box just fits, but the bars are still there from the smaller window.
    // Keeping the vertical one would leave a width of 168, which calls for the horizontal one too.
    for (Size size : {Size(180, 280), Size(200, 300)}) {
        host.Resize(size);
        EXPECT_FALSE(hasBars());
    }

    // The one bar that was needed is too much for the new content.
    auto content = Make<StackPanel>();
    content->SetWidth(250);
    viewer->SetContent(content);
    host.RunUntilIdle();
    // Fits only without bars: beside a vertical one there is a width of 188, too little for 195.
    content->SetWidth(195);
    content->SetHeight(295);
    // Counted turns show that the layout settles within two, and does not add and remove bars for
    // ever.
    host.RunTurn();
    host.RunTurn();
    EXPECT_FALSE(LayoutPass::IsNeeded(*viewer)) << "it has settled";
    EXPECT_EQ(viewer->ViewportHeight(), 300);
    EXPECT_FALSE(hasBars());
}

TEST_F(Scrolling, ViewersLetNobodyScrollADisabledWay) {
    auto viewer = Make<ScrollViewer>();
    viewer->SetContent(Make<Box>(Size{100, 900}));
    viewer->SetVerticalScrollMode(ScrollMode::Disabled);
    host.SetContent(viewer);
    host.MovePointer({50, 50});
    host.Wheel(-120);
    // x 195 lies in the strip beyond 188 that a vertical bar takes.
    host.Click({195, 290});
    EXPECT_EQ(viewer->VerticalOffset(), 0);
    // The mode binds the user only; code may still scroll.
    viewer->ChangeView(std::nullopt, 30);
    EXPECT_EQ(viewer->VerticalOffset(), 30);
    viewer->SetVerticalScrollMode(ScrollMode::Auto);
    host.Wheel(-120);
    EXPECT_GT(viewer->VerticalOffset(), 30);
}

}  // namespace
}  // namespace veltramond::platform
