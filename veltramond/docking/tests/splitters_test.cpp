/*
 * Tests how splitters and split panels share out room, and how auto-hidden windows open, close and
 * resize. The panel tests arrange bare Node elements with chosen lengths and need no dock site,
 * while the others work on a whole site through a simulated pointer and keyboard. Splitters adds a
 * drag helper to the docking fixture, and AutoHide builds on it with helpers for hidden tools and
 * their tabs. Sizes are compared exactly, so the drag positions and expected widths depend on the
 * splitter's thickness.
 */
#include "veltramond/docking/panels/splitters.h"

#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

namespace veltramond::docking {
namespace {

using platform::VisualTreeHelper;

/// A node of any size.
class Node : public platform::FrameworkElement, public virtual IHierarchyContainer {
    CLASS(Node, platform::FrameworkElement)
public:
    // By default a node wants no length, has no least one and may grow without limit.
    struct Lengths {
        double docked = 0;
        double min = 0;
        double max = platform::Infinity;
        bool isWorkspace = false;
        bool isEmpty = false;
    };
    explicit Node(Lengths lengths) : lengths(lengths) {}

    // A workspace node and an empty node both report no docking windows; only ContainsWorkspace
    // tells them apart.
    bool ContainsDockingWindows() const override { return !lengths.isEmpty && !lengths.isWorkspace; }
    bool ContainsWorkspace() const override { return lengths.isWorkspace; }
    // Only the width comes from the lengths, as the panels here are laid out in a row.
    Size DockedSize() const override { return {lengths.docked, 50}; }
    void SetDockedSize(Size value) override { lengths.docked = value.width; }
    Size MinSize() const override { return {lengths.min, 0}; }
    Size MaxSize() const override { return {lengths.max, platform::Infinity}; }
    int GetVisibleToolWindowContainerCount() const override { return 1; }
    docking::DockHost* GetDockHost() const override { return nullptr; }
    void SetDockHost(docking::DockHost*) override {}
    std::vector<Ref<IHierarchyNode>> ChildNodes() const override { return {}; }

private:
    Lengths lengths;
};

/// Each further window makes the tree a level deeper.
TEST_F(DockingTest, LaysOutDeepTreesAtOnce) {
    // Each side is at right angles to the one before, so every docking wraps the whole tree in a
    // new split. Docking along the same direction could join the existing one, and the count would
    // fall short of 60.
    const Side turns[] = {Side::Left, Side::Top, Side::Right, Side::Bottom};
    for (int i = 0; i < 60; ++i) Tool(u"tool")->Dock(site, turns[i % 4]);
    host.RunUntilIdle();
    EXPECT_EQ(HierarchyHelper::FindAll<SplitContainer>(*site).size(), 60u);
}

TEST_F(DockingTest, ShowsAnotherSplitterSizeAtOnce) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    // The workspace begins after the tool and the splitter, so it moves by the 10 that the
    // splitter gains while the tool keeps its width.
    auto left = [&] { return workspace->TransformToVisual(nullptr).Transform({}).x; };
    double before = left();
    site->SetSplitterSize(site->SplitterSize() + 10);
    host.RunUntilIdle();
    EXPECT_EQ(left(), before + 10);
}

TEST(SplitContainerPanel, SharesItsRoom) {
    // There is no fixture here, so the test registers the types itself.
    RegisterTypes();
    constexpr double none = platform::Infinity;
    struct Case {
        double room;
        std::vector<Node::Lengths> slots;
        std::vector<double> lengths;
    };
    Node::Lengths tool{300, 50};
    // One splitter takes 5 of the room. In the first case the tool gets 300 and the workspace the
    // other 695 of 1000. With 305 and wishes of 300 and 100, the remaining 300 is shared three to
    // one, as 225 and 75. With 22, the 17 left make 8 and 9. With 805 each would get 400, but the
    // second stops at 150 and the first takes 650. The empty slot in the last case uses neither
    // room nor a splitter.
    for (const auto& [room, slots, lengths] :
         {Case{1000, {tool, {0, 0, none, true}}, {300, 695}},
          {305, {tool, {0, 100, none, true}}, {200, 100}},
          {105, {tool, {0, 100, none, true}}, {50, 50}},      // not even the least fits
          {305, {{300}, {100}}, {225, 75}},                   // by what they want
          {22, {{10}, {10}}, {8, 9}},                         // whole pixels, and all of them
          {805, {{100}, {100, 0, 150}}, {650, 150}},          // what one cannot take goes to the other
          {805, {{100, 0, 200}, {100, 0, 150}}, {200, 150}},  // or stays empty
          {605, {{100, 300, 200}, {300}}, {300, 300}},        // the least counts more than the most
          {305, {{300}, {100, 0, none, false, true}, {100}}, {225, 75}}}) {
        auto panel = Make<SplitContainerPanel>();
        for (const auto& slot : slots) panel->SlotElements().Add(Make<Node>(slot));
        // Measure comes before Arrange, and the widths read below are those that Arrange gave.
        panel->Measure({room, 100});
        panel->Arrange({0, 0, room, 100});
        std::vector<double> actual;
        // Empty slots are not in this list, so the last case expects two lengths for three slots.
        for (const auto& element : panel->GetVisibleSlotElements()) actual.push_back(element->RenderSize().width);
        EXPECT_EQ(actual, lengths) << room;
    }
}

TEST(SplitContainerPanel, KeepsItsSplittersWhenTheSlotsAreSetAnew) {
    RegisterTypes();
    auto panel = Make<SplitContainerPanel>();
    std::vector<Ref<platform::UIElement>> nodes;
    for (int i = 0; i < 3; ++i) nodes.push_back(Make<Node>(Node::Lengths{100}));
    for (int round = 0; round < 2; ++round) {
        // The batch ends with each round, so the panel can treat clearing and refilling as one
        // change. The second round sets the same nodes again.
        ui::UpdateBatch batch(panel->SlotElements());
        panel->SlotElements().Clear();
        panel->SlotElements().AddRange(nodes);
    }
    // Three slots with two splitters between them; after one is removed, two slots and one
    // splitter.
    EXPECT_EQ(panel->Children().Count(), 5);
    panel->SlotElements().RemoveAt(1);
    EXPECT_EQ(panel->Children().Count(), 3);
    EXPECT_TRUE(base::As<SplitContainerSplitter>(panel->Children()[2])) << "above the slots";
}

class Splitters : public DockingTest {
protected:
    /// From a point, in steps.
    void Drag(Point from, Point distance, bool drops = true) {
        host.MovePointer(from);
        host.PressPointer();
        // Moves in quarters of the distance: 40 goes by way of 10, 20 and 30.
        for (int i = 1; i <= 4; ++i) host.MovePointer({from.x + distance.x * i / 4, from.y + distance.y * i / 4});
        // Without a drop the button stays down, and the caller has to release it.
        if (drops) host.ReleasePointer();
    }
};

TEST_F(Splitters, GiveRoomFromOneSideToTheOther) {
    auto a = DockedTool(u"a", site, Side::Left);
    a->SetContainerMinSize({100, 30});
    auto width = [&] { return a->ParentContainer()->ActualWidth(); };
    ASSERT_EQ(width(), 200);
    // The pane is 200 wide, so 202 lies on the splitter just after it. The later drags start at
    // 242 and 102 for the same reason.
    Drag({202, 300}, {40, 0}, false);
    EXPECT_EQ(width(), 240) << "at once";
    host.ReleasePointer();
    EXPECT_EQ(width(), 240);
    EXPECT_EQ(a->ContainerDockedSize().width, 240) << "it is remembered";
    // This asks for a width of 40, and the least width of 100 holds.
    Drag({242, 300}, {-200, 0});
    EXPECT_EQ(width(), 100) << "no further than the window allows";

    // From here the pane keeps its width during the drag and only the splitter is shifted; the
    // release applies the 50.
    site->SetIsLiveSplittingEnabled(false);
    auto splitter = VisualTreeHelper::GetDescendant<SplitContainerSplitter>(*site);
    Drag({102, 300}, {50, 0}, false);
    EXPECT_EQ(width(), 100);
    EXPECT_EQ(splitter->TranslationOffset(), 50) << "a preview";
    EXPECT_TRUE(splitter->IsHighlighted());
    host.ReleasePointer();
    EXPECT_EQ(width(), 150);
    EXPECT_EQ(splitter->TranslationOffset(), 0);
    EXPECT_FALSE(splitter->IsHighlighted());
}

TEST_F(Splitters, ShareTheRoomAsBeforeWhenAPaneOpensAgain) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", a, Side::Bottom);
    auto height = [&] { return a->ParentContainer()->ActualHeight(); };
    // The splitter begins where the upper pane ends, so that height is the place to take hold of
    // it.
    Drag({100, height()}, {0, 150});
    double former = height();
    // Makes sure the drag took effect; with an even share the rest would prove little.
    ASSERT_GT(former, 500);
    auto serializer = Make<DockSiteLayoutSerializer>();
    for (const auto& window : {a, b}) {
        // Each pane is closed and opened twice, once directly and once after the layout with the
        // closed pane has gone through its saved text.
        for (bool isRestarted : {false, true}) {
            window->Close();
            host.RunUntilIdle();
            const auto saved = serializer->SaveToText(*site);
            if (isRestarted) serializer->LoadFromText(saved, *site);
            window->Open();
            host.RunUntilIdle();
            EXPECT_EQ(height(), former);
        }
    }
}

// --- Auto-hidden windows

struct AutoHide : Splitters {
    // The drags and panel widths below count on a splitter of 5.
    AutoHide() { site->SetSplitterSize(5); }
    Ref<AutoHideTabItem> TabOf(const Ref<ToolWindow>& window) {
        // Pending work has to run first, as the tab of a window just hidden may not be there yet.
        // The result is null if no tab shows the window.
        host.RunUntilIdle();
        auto shows = [&](const AutoHideTabItem& tab) { return tab.Content().Object() == window; };
        return VisualTreeHelper::GetDescendant<AutoHideTabItem>(*site, shows);
    }
    Ref<ToolWindow> Hidden(std::u16string title, Side side) {
        auto window = DockedTool(title, site, side);
        window->AutoHide(side);
        return window;
    }
};

TEST_F(AutoHide, OpensAndClosesWithItsTab) {
    auto a = Hidden(u"a", Side::Left);
    auto b = Hidden(u"b", Side::Left);
    auto tab = TabOf(a);
    ASSERT_TRUE(tab && TabOf(b));
    host.Click(*tab);
    // Long enough for the popup to finish sliding; the checks after such a wait see the settled
    // state.
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_TRUE(a->IsAutoHidePopupOpen() && tab->IsAutoHidePopupOpen());
    EXPECT_TRUE(a->IsActive());
    host.Click(*TabOf(b));
    EXPECT_TRUE(b->IsAutoHidePopupOpen() && !a->IsAutoHidePopupOpen());
    host.Advance(std::chrono::milliseconds(300));
    host.Click(*TabOf(b));
    // A window counts as open until its popup has slid out, so the second click shows its effect
    // only after the wait.
    EXPECT_TRUE(b->IsAutoHidePopupOpen()) << "it slides out first";
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_FALSE(b->IsAutoHidePopupOpen());
    // Opened again while it closes, it stays.
    host.Click(*TabOf(b));
    host.Advance(std::chrono::milliseconds(300));
    host.Click(*TabOf(b));
    // The popup of b is still closing when a is asked for, and the end of that must not close a.
    host.Click(*TabOf(a));
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_TRUE(a->IsAutoHidePopupOpen());
    // The keyboard does the same.
    TabOf(b)->Focus(platform::FocusState::Keyboard);
    host.PressKey(platform::VirtualKey::Enter);
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_TRUE(b->IsAutoHidePopupOpen() && b->IsActive());
}

TEST_F(AutoHide, HandsTheKeysBackWhenItsTabClosesIt) {
    auto document = OpenDocument(u"doc");
    auto window = Hidden(u"a", Side::Left);
    for (bool isActivated : {true, false}) {
        // Gives the focus a place to return to, and sets the second round up like the first.
        document->Activate();
        // Opens the window by its tab in one round and from code in the other; closing it by the
        // tab must end the same way for both.
        isActivated ? host.Click(*TabOf(window)) : window->Activate(false);
        host.Advance(std::chrono::milliseconds(300));
        ASSERT_TRUE(window->IsAutoHidePopupOpen());
        host.Click(*TabOf(window));
        host.Advance(std::chrono::milliseconds(300));
        EXPECT_FALSE(window->IsAutoHidePopupOpen());
        EXPECT_TRUE(FocusHelper::IsFocusWithin(*document));
        EXPECT_EQ(site->ActiveWindow(), document);
    }
}

/// On the side that is near.
TEST_F(AutoHide, FindsItsSideWithoutDocuments) {
    // Without the workspace there is no middle to measure from, so the side has to follow from the
    // other panes.
    site->SetChild(nullptr);
    auto a = DockedTool(u"a", site, Side::Left);
    DockedTool(u"b", a, Side::Right);
    auto below = DockedTool(u"below", site, Side::Bottom);
    // With 600 taken below, little height is left for a, and the top becomes nearer than the left.
    for (auto [height, side] : {std::pair(200.0, Side::Left), {600.0, Side::Top}}) {
        // A new window is made each time, so its docked size is set before it is docked.
        below->Destroy();
        below = Tool(u"below");
        below->SetContainerDockedSize({200, height});
        below->Dock(site, Side::Bottom);
        host.RunUntilIdle();
        EXPECT_EQ(a->GetCurrentSide(), side) << Layout();
    }
}

TEST_F(AutoHide, LeavesSomethingOfTheContent) {
    auto window = Hidden(u"a", Side::Right);
    window->SetContainerAutoHideSize({300, 300});
    window->SetContainerMaxSize({400, 10000});
    window->Activate();
    host.Advance(std::chrono::milliseconds(300));
    const auto& panel = site->PrimaryDockHost()->AutoHidePopupPanel();
    // The popup is as wide as the window's 300 and the splitter's 5.
    EXPECT_EQ(panel->ActualWidth(), 305);
    double inside = site->PrimaryDockHost()->ContentHost()->ActualWidth();
    // The popup lies at the right edge, so its splitter covers the stretch from 305 to 300 before
    // that edge, and 303 hits it. Moving left widens the window to 350.
    Drag({inside - 303, 300}, {-50, 0});
    EXPECT_EQ(panel->ActualWidth(), 355) << "the splitter is at the left";
    EXPECT_EQ(window->ContainerAutoHideSize().width, 350);
    // This asks for 550; the window stops at its maximum of 400, which makes 405 with the
    // splitter.
    Drag({inside - 353, 300}, {-200, 0});
    EXPECT_EQ(panel->ActualWidth(), 405);
    Drag({inside - 403, 300}, {100, 0}, false);
    EXPECT_EQ(panel->ActualWidth(), 305);
    host.PressKey(platform::VirtualKey::Escape);
    // The button is still down, but after Escape the move no longer counts and the width from
    // before the drag is back.
    host.MovePointer({inside - 200, 300});
    EXPECT_EQ(panel->ActualWidth(), 405) << "Escape ends the drag";
    EXPECT_TRUE(window->IsAutoHidePopupOpen());
    host.ReleasePointer();
    // The popup no longer fits at 405, so it shrinks until 15 of the content stays uncovered.
    host.Resize({228, 400});
    host.RunUntilIdle();
    EXPECT_EQ(panel->ActualWidth(), site->PrimaryDockHost()->ContentHost()->ActualWidth() - 15);
}

}  // namespace
}  // namespace veltramond::docking
