/*
 * Presses keys on a dock site and follows which window its switcher selects and which one becomes
 * active. With the standard switcher, each press while the modifier is held moves a selection
 * through a list, and letting go of the modifier activates what is selected. The simple switcher
 * has no list and activates at each press. Both modifier and key go through the host, so a test
 * has to release the modifier itself to end a switch.
 */
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/switcher/standard_switcher.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::docking {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

class SwitcherTest : public DockingTest {
protected:
    /// The modifiers stay down.
    void Press(VirtualKey key) {
        host.KeyDown(key);
        host.KeyUp(key);
        host.RunUntilIdle();
    }
    // The cast to a reference throws if the site has a switcher of another type, so the test of
    // the simple one asks the site directly.
    StandardSwitcher& Switcher() { return dynamic_cast<StandardSwitcher&>(*site->Switcher()); }
};

TEST_F(SwitcherTest, GoesThroughTheLatestWindows) {
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    auto three = OpenDocument(u"three");
    host.KeyDown(VirtualKey::LeftControl);
    Press(VirtualKey::Tab);
    EXPECT_TRUE(Switcher().IsOpen());
    // The list runs from the latest window to the oldest: three, two, one. The first press already
    // steps past the active window, and three stays active until the modifier is up.
    EXPECT_EQ(Switcher().SelectedWindow(), two);
    Press(VirtualKey::Tab);
    EXPECT_EQ(Switcher().SelectedWindow(), one);
    EXPECT_EQ(site->ActiveWindow(), three);
    host.KeyUp(VirtualKey::LeftControl);
    EXPECT_FALSE(Switcher().IsOpen());
    EXPECT_EQ(site->ActiveWindow(), one);
    EXPECT_TRUE(FocusHelper::IsFocusWithin(*one));

    // PressKey includes the modifiers, so each call is a whole switch of one step. With the order
    // one, three, two it goes to three and the next call goes back to one. With Shift it steps
    // backwards from the start and wraps to two, the oldest.
    host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Control);
    EXPECT_EQ(site->ActiveWindow(), three);
    host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Control);
    EXPECT_EQ(site->ActiveWindow(), one);
    host.PressKey(VirtualKey::Tab, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_EQ(site->ActiveWindow(), two);
}

TEST_F(SwitcherTest, ReachesEveryColumnWithTheArrowKeys) {
    auto files = DockedTool(u"files", site, Side::Left);
    auto output = DockedTool(u"output", site, Side::Bottom);
    for (int i = 0; i < 50; ++i) OpenDocument(u"document");
    auto documents = site->DocumentWindows().Count();
    ASSERT_EQ(documents, 50);
    host.KeyDown(VirtualKey::LeftControl);
    Press(VirtualKey::Tab);
    // Two tools and the 43 documents that fit have items, although the list holds all 50.
    EXPECT_EQ(Switcher().GetItems().size(), 2u + 43);
    auto second = Switcher().Documents()[1];
    EXPECT_EQ(Switcher().SelectedWindow(), second);
    Press(VirtualKey::Left);
    EXPECT_EQ(Switcher().SelectedWindow(), Switcher().ToolWindows()[1]);
    // Right lands on the first document, not on the second one that Left came from. Up then goes
    // on from there to the last tool.
    Press(VirtualKey::Right);
    EXPECT_EQ(Switcher().SelectedWindow(), Switcher().Documents()[0]);
    Press(VirtualKey::Up);
    EXPECT_EQ(Switcher().SelectedWindow(), Switcher().ToolWindows()[1]);
    // What does not fit is scrolled into view.
    Press(VirtualKey::Up);
    // Above the first tool the selection wraps to the last document. Its item takes the place of
    // another, so the number of items is unchanged.
    Press(VirtualKey::Up);
    EXPECT_EQ(Switcher().SelectedWindow(), Switcher().Documents()[49]);
    ASSERT_TRUE(Switcher().GetSelectedControl());
    EXPECT_EQ(Switcher().GetItems().size(), 2u + 43);
    // A click ends the switch at once, although Control is still down.
    host.Click(*Switcher().GetItems().front());
    EXPECT_FALSE(Switcher().IsOpen());
    EXPECT_TRUE(base::As<ToolWindow>(site->ActiveWindow()));
    host.KeyUp(VirtualKey::LeftControl);
}

TEST_F(SwitcherTest, LeavesOutWhatHasClosedMeanwhile) {
    auto files = DockedTool(u"files", site, Side::Left);
    auto search = DockedTool(u"search", site, Side::Right);
    auto output = DockedTool(u"output", site, Side::Bottom);
    // After files has closed, output and search remain. Without another press output stays active,
    // the first press starts at output, and the second reaches search.
    for (auto [presses, next] : {std::pair(0, output), {1, output}, {2, search}}) {
        // Activating gives the order output, files, search, and opens files again after the round
        // before.
        for (const auto& window : {search, files, output}) window->Activate();
        host.RunUntilIdle();
        host.KeyDown(VirtualKey::LeftMenu);
        Press(VirtualKey::F7);
        ASSERT_EQ(Switcher().SelectedWindow(), files);
        files->Close();
        for (int i = 0; i < presses; ++i) Press(VirtualKey::F7);
        EXPECT_EQ(Switcher().GetItems().size(), 2u);
        host.KeyUp(VirtualKey::LeftMenu);
        EXPECT_FALSE(files->IsOpen());
        EXPECT_EQ(site->ActiveWindow(), next);
    }
}

TEST_F(SwitcherTest, ShortensLongTitles) {
    OpenDocument(std::u16string(200, u'a'));
    OpenDocument(u"b");
    host.KeyDown(VirtualKey::LeftControl);
    Press(VirtualKey::Tab);
    // The window with the long title was opened first, so it is the last item.
    auto item = Switcher().GetItems().back();
    auto text = platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(*item);
    ASSERT_EQ(text->Text().size(), 200u);
    // The text itself keeps its 200 letters, and just the shown width is cut. The right edge of
    // the item, in the coordinates of the list, must also lie within the list.
    EXPECT_LT(text->ActualWidth(), item->ActualWidth());
    auto isList = [](const platform::Grid& grid) { return grid.Name() == u"PART_ItemsPanel"; };
    auto list = platform::VisualTreeHelper::GetDescendant<platform::Grid>(Switcher(), isList);
    EXPECT_LE(item->TransformToVisual(list.get()).Transform({item->ActualWidth(), 0}).x, list->ActualWidth());
    host.KeyUp(VirtualKey::LeftControl);
}

TEST_F(SwitcherTest, WithoutAListActivatesEachWindowAtOnce) {
    site->SetSwitcher(Make<SimpleSwitcher>());
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    auto three = OpenDocument(u"three");
    host.KeyDown(VirtualKey::LeftControl);
    // The order is that of opening, not of use: after three it wraps to one. By latest use the
    // first press would have gone to two.
    for (const auto& next : {one, two, three, one}) {
        Press(VirtualKey::Tab);
        EXPECT_EQ(site->ActiveWindow(), next);
    }
    host.KeyUp(VirtualKey::LeftControl);
    EXPECT_EQ(site->ActiveWindow(), one);
    EXPECT_FALSE(site->Switcher()->IsOpen());
}

}  // namespace
}  // namespace veltramond::docking
