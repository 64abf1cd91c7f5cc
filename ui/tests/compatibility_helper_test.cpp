/*
 * Checks the helper functions, partly with plain numbers and partly with real elements in a
 * headless window. Tests that need a tree create a host, set its content and then ask the helper.
 * Work queued for the user-interface thread runs when the host is pumped, which lets the
 * dispatcher test tell immediate work from deferred work.
 */
#include "ui/elements/compatibility_helper.h"

#include "platform/controls/list_box.h"
#include "platform/controls/scroll_viewer.h"
#include "platform/elements/stack_panel.h"
#include "platform/tests/box.h"
#include "platform/windows/headless_host.h"
#include "ui/elements/visual_tree_helper_extended.h"
#include "ui/register_types.h"

#include <gtest/gtest.h>
#include <thread>

namespace veltramond::ui {
namespace {

using Helper = CompatibilityHelper;
using namespace std::chrono_literals;

TEST(CompatibilityHelper, TellsDoubleTapsAndDrags) {
    Helper::Time start;
    // A move of 3 on both axes and exactly 500 ms are still accepted; one millisecond more is not.
    EXPECT_TRUE(Helper::IsDoubleTap({10, 10}, start, {13, 7}, start + 500ms, false));
    EXPECT_FALSE(Helper::IsDoubleTap({10, 10}, start, {13, 7}, start + 501ms, false));
    // No time has passed, so it must be the distance of 3.5 that is refused.
    EXPECT_FALSE(Helper::IsDoubleTap({10, 10}, start, {13.5, 10}, start, false));
    EXPECT_TRUE(Helper::IsDoubleTap({10, 10}, start, {20, 0}, start, true));

    EXPECT_FALSE(Helper::IsDragMove({0, 0}, {5.9, -5.9}, false));
    EXPECT_TRUE(Helper::IsDragMove({0, 0}, {0, -6}, false));
    EXPECT_FALSE(Helper::IsDragMove({0, 0}, {23, 23}, true));
    EXPECT_TRUE(Helper::IsDragMove({0, 0}, {24, 0}, true));
}

TEST(CompatibilityHelper, RoundsRectanglesWithoutLosingAPixel) {
    EXPECT_EQ(Helper::GetIntegralRect({10.4, 0, 20.4, 10}), Rect(10, 0, 21, 10));
    EXPECT_EQ(Helper::GetIntegralRect({10.5, 0, 20.5, 10}), Rect(11, 0, 21, 10));
    // The height loses 0.4 from the start and 0.4 from the length, so 3 becomes 4. The lower edge
    // at 5.8 is then covered by 6.
    EXPECT_EQ(Helper::GetIntegralRect({0, 2.4, 10, 3.4}), Rect(0, 2, 10, 4));
}

// The numbers give the expected order of the runs, not the order in which the code mentions them.
TEST(CompatibilityHelper, RunsWorkOnTheUserInterfaceThread) {
    platform::HeadlessHost host({100, 100});
    auto box = Make<platform::Box>();
    host.SetContent(box);
    std::vector<int> runs;
    platform::ViewContext::Scope view(host.View());
    Helper::CheckAccessAndBeginInvoke(box, [&] { runs.push_back(1); });
    EXPECT_EQ(runs, std::vector{1});
    Helper::BeginInvoke(box, [&] { runs.push_back(3); });
    runs.push_back(2);
    // The other thread has no access to the box, so its work is queued behind number 3. Joining
    // before the check makes sure that it has been queued and that no two threads touch the vector
    // at once.
    std::thread([&] { Helper::CheckAccessAndBeginInvoke(box, [&] { runs.push_back(4); }); }).join();
    EXPECT_EQ(runs, (std::vector{1, 2}));
    // Pumping the host is what runs the two queued pieces, in the order in which they came.
    host.RunUntilIdle();
    EXPECT_EQ(runs, (std::vector{1, 2, 3, 4}));
}

TEST(CompatibilityHelper, KnowsWhereElementsAndTheFocusAre) {
    platform::HeadlessHost host({100, 100});
    auto panel = Make<platform::StackPanel>();
    auto first = Make<platform::KeyBox>(platform::Size(100, 30));
    auto second = Make<platform::KeyBox>(platform::Size(100, 30));
    panel->Children().Add(first);
    panel->Children().Add(second);
    host.SetContent(panel);
    platform::ViewContext::Scope view(host.View());
    second->Focus(platform::FocusState::Programmatic);
    EXPECT_TRUE(Helper::IsKeyboardFocusWithin(*second));
    EXPECT_TRUE(Helper::IsKeyboardFocusWithin(*panel));
    EXPECT_FALSE(Helper::IsKeyboardFocusWithin(*first));
    EXPECT_EQ(Helper::GetElementScreenRect(*second), Rect(0, 30, 100, 30));
    // The second box stands 30 below the first, so its origin is at (0, 30) in the first one's
    // coordinates.
    EXPECT_EQ(Helper::TransformTo(*second, *first).Transform({0, 0}), Point(0, 30));
    // The new box belongs to no window, so there is no path between the two elements.
    EXPECT_TRUE(Helper::TransformTo(*second, *Make<platform::Box>()).IsIdentity());
}

TEST(CompatibilityHelper, ScrollsHiddenElementsToTheEdge) {
    RegisterTypes();
    platform::HeadlessHost host({100, 100});
    auto viewer = Make<platform::ScrollViewer>();
    auto panel = Make<platform::StackPanel>();
    // Ten boxes of 40 make 400 in a view of 100, so the box at an index starts at 40 times that
    // index.
    for (int i = 0; i < 10; ++i) panel->Children().Add(Make<platform::Box>(platform::Size(50, 40)));
    viewer->SetContent(panel);
    host.SetContent(viewer);
    auto bring = [&](int index) {
        return Helper::BringIntoView(dynamic_cast<platform::FrameworkElement&>(*panel->Children()[index]));
    };
    // Box 1 reaches from 40 to 80 and is already in view, so nothing moves.
    EXPECT_FALSE(bring(1));
    EXPECT_TRUE(bring(4));
    EXPECT_EQ(viewer->VerticalOffset(), 160);
    // The view now starts at 160, and box 2 lies above it, from 80 to 120. It comes to the upper
    // edge as well.
    EXPECT_TRUE(bring(2));
    EXPECT_EQ(viewer->VerticalOffset(), 80);
    // The search starts above the given element, so a viewer does not scroll itself.
    EXPECT_FALSE(Helper::BringIntoView(*viewer));
}

TEST(CompatibilityHelper, ScrollsListsByTheirRows) {
    RegisterTypes();
    platform::HeadlessHost host({200, 200});
    auto list = Make<platform::ListBox>();
    list->SetItemsSource(Make<base::ObservableCollection<int>>(std::vector<int>(100, 7)));
    host.SetContent(list);
    auto viewer = VisualTreeHelperExtended::GetDescendant<platform::ScrollViewer>(*list);
    auto bring = [&](int row) {
        return Helper::BringIntoView(dynamic_cast<platform::FrameworkElement&>(*list->ContainerFromIndex(row)));
    };
    // With room for four and a half rows, rows 0 to 3 are whole and row 4 is cut.
    host.Resize({200, 4.5 * list->ContainerFromIndex(0)->RenderSize().height});
    EXPECT_FALSE(bring(3));
    EXPECT_TRUE(bring(4)) << "its lower half is cut";
    // The offset of the list counts rows, not pixels: row 4 is now the first.
    EXPECT_EQ(viewer->VerticalOffset(), 4);
}

TEST(CompatibilityHelper, CopiesTextButNothingEmpty) {
    Helper::CopyToClipboard(u"copied");
    // This call must not replace the text copied before it.
    Helper::CopyToClipboard(u"");
    EXPECT_EQ(Helper::GetClipboardTextAsync().Wait(), u"copied");
}

}  // namespace
}  // namespace veltramond::ui
