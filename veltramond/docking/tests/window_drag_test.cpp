/*
 * Drags windows with simulated pointer input and checks where they end up. A test floats or docks
 * tools, takes one by its title bar or tab, moves it in steps that let time pass, and then
 * releases it or presses Escape. Guides are looked up anew in the panel that the dock site hosts.
 * Results are read as layout strings, where | stands between neighbours side by side and / between
 * those one above the other.
 */
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::docking {
namespace {

using namespace std::chrono_literals;
using platform::VirtualKey;

class WindowDragTest : public DockingTest {
protected:
    // Runs pending work before returning, so that the frame is there when a test asks for it or
    // its bounds.
    Ref<ToolWindow> FloatingTool(std::u16string title, Point location, Size size = {200, 150}) {
        auto window = Tool(std::move(title));
        window->Float(location, size);
        host.RunUntilIdle();
        return window;
    }
    static Ref<FloatingWindowControl> FrameOf(const DockingWindow& window) {
        return RefOf(ui::VisualTreeHelperExtended::GetAncestor<FloatingWindowControl>(window));
    }
    // Gives the area of the container that holds the window, in root coordinates, not that of the
    // window's own content.
    static Rect PlaceOf(const DockingWindow& window) {
        auto container = window.ParentContainer();
        return {container->TransformToVisual(nullptr).Transform({}), container->RenderSize()};
    }
    /// Takes a floating window by its title bar.
    void Grip(const DockingWindow& window) {
        // The grip lies 60 right of and 15 below the frame's corner, so a dragged frame stands at
        // the pointer minus 60, 15. The bounds are used as root coordinates, which holds while the
        // site starts at the root's origin.
        auto bounds = FrameOf(window)->Bounds();
        host.MovePointer(bounds.Position() + Point(60, 15));
        host.PressPointer();
    }
    void MoveTo(Point position) {
        host.MovePointer(position);
        host.Advance(300ms);
    }
    /// The guide of a kind that can be seen, over a container or at the edges.
    template <class Guide>
    Ref<Guide> FindGuide(bool isInCross = true) {
        // A guide belongs to a cross when it has a DockGuideCross above it in the tree, and
        // otherwise to the edges. Null means that there is no panel or no visible guide of that
        // kind.
        auto panel = site->HostedDockGuidePanel();
        if (!panel) return nullptr;
        for (const auto& guide : ui::VisualTreeHelperExtended::GetAllDescendants<Guide>(*panel)) {
            bool isOfCross = ui::VisualTreeHelperExtended::GetAncestor<DockGuideCross>(*guide) != nullptr;
            if (isOfCross == isInCross && guide->Visibility() == platform::Visibility::Visible) return guide;
        }
        return nullptr;
    }
    template <class Guide>
    void DropOn(bool isInCross = true) {
        auto guide = FindGuide<Guide>(isInCross);
        // When the guide is missing, the assertion leaves just this function; the calling test
        // goes on with the button still down.
        ASSERT_TRUE(guide) << base::ToUtf8(Guide::StaticType().Name());
        MoveTo(host.CenterOf(*guide));
        EXPECT_TRUE(guide->IsSelected());
        host.ReleasePointer();
        host.RunUntilIdle();
    }
};

TEST_F(WindowDragTest, DocksWhereTheGuideSays) {
    OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto tool = FloatingTool(u"tool", {500, 400});

    Grip(*tool);
    MoveTo({600, 300});
    EXPECT_EQ(FrameOf(*tool)->Bounds().Position(), Point(540, 285));
    DropOn<DockGuideOuterRight>(false);
    EXPECT_EQ(Layout(), "([files*] | <{doc*}> | [tool*])");
    EXPECT_TRUE(tool->IsActive());

    tool->Float(Point(500, 400), Size(200, 150));
    host.RunUntilIdle();
    Grip(*tool);
    // The pointer is now over files, docked at the left, so the cross acts on that container: its
    // bottom guide puts the tool below files, and the center one, later, adds it as a tab.
    MoveTo({100, 300});
    DropOn<DockGuideInnerBottom>();
    EXPECT_EQ(Layout(), "(([files*] / [tool*]) | <{doc*}>)");

    tool->Float(Point(500, 400), Size(200, 150));
    host.RunUntilIdle();
    Grip(*tool);
    MoveTo({100, 300});
    DropOn<DockGuideCenter>();
    EXPECT_EQ(Layout(), "([files tool*] | <{doc*}>)");
}

TEST_F(WindowDragTest, ShowsExactlyWhereTheWindowWillGo) {
    OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto output = DockedTool(u"output", site, Side::Bottom);
    auto search = DockedTool(u"search", files, Side::Bottom);
    struct Case {
        Point over;
        bool isInCross;
        // A function rather than a guide, since the guides can be looked up once the drag has
        // brought them up.
        std::function<Ref<DockGuideBase>()> guide;
    };
    const Case cases[] = {
        {{600, 300}, false, [&] { return FindGuide<DockGuideOuterRight>(false); }},
        {{600, 300}, false, [&] { return FindGuide<DockGuideOuterBottom>(false); }},
        {{600, 300}, true, [&] { return FindGuide<DockGuideOuterLeft>(); }},
        {{600, 300}, true, [&] { return FindGuide<DockGuideOuterTop>(); }},
        {{100, 300}, true, [&] { return FindGuide<DockGuideInnerTop>(); }},
        {{100, 300}, true, [&] { return FindGuide<DockGuideInnerRight>(); }},
        {{100, 300}, true, [&] { return FindGuide<DockGuideInnerLeft>(); }},
        {{100, 500}, true, [&] { return FindGuide<DockGuideInnerTop>(); }},  // between two
        {{100, 700}, true, [&] { return FindGuide<DockGuideInnerLeft>(); }},
        {{100, 700}, true, [&] { return FindGuide<DockGuideInnerTop>(); }},
        {{600, 300}, true, [&] { return FindGuide<DockGuideInnerRight>(); }},
        {{600, 300}, true, [&] { return FindGuide<DockGuideInnerBottom>(); }},
    };
    enum Dragged { One, Row, Column };
    // Runs each case with three kinds of frame: i / 3 picks the case and i % 3 the kind, so 7 is
    // case 2 with a row. In a row or column a second tool is docked beside or below the first.
    for (int i = 0; i < 3 * static_cast<int>(std::size(cases)); ++i) {
        const auto& [over, isInCross, guide] = cases[i / 3];
        auto dragged = static_cast<Dragged>(i % 3);
        SCOPED_TRACE("case " + std::to_string(i / 3) + ", dragged " + std::to_string(dragged));
        auto tool = FloatingTool(u"tool", {500, 400});
        auto other = dragged == One ? nullptr : DockedTool(u"other", tool, dragged == Row ? Side::Right : Side::Bottom);
        Grip(*tool);
        MoveTo(over);
        ASSERT_TRUE(guide());
        MoveTo(host.CenterOf(*guide()));
        auto panel = site->HostedDockGuidePanel();
        auto previews = ui::VisualTreeHelperExtended::GetAllDescendants<DockPreview>(*panel);
        auto preview = std::ranges::find_if(previews, [](const auto& each) { return each->Opacity() > 0; });
        ASSERT_NE(preview, previews.end());
        // Brings the preview's shape into root coordinates, as PlaceOf gives them, and grows it by
        // 1 on each side. It has to be read before the release, which ends the drag.
        auto shown =
            (*preview)->Geometry()->Bounds().Offset((*preview)->TransformToVisual(nullptr).Transform({})).Inflate(1, 1);
        host.ReleasePointer();
        host.Advance(300ms);
        Rect actual = PlaceOf(*tool);
        // Two tools dropped together share the previewed area, so their places are joined before
        // the comparison.
        if (other) actual = actual.Union(PlaceOf(*other));
        EXPECT_NEAR(actual.x, shown.x, 2) << Layout();
        EXPECT_NEAR(actual.y, shown.y, 2) << Layout();
        EXPECT_NEAR(actual.width, shown.width, 2) << Layout();
        EXPECT_NEAR(actual.height, shown.height, 2) << Layout();
        // The dragged tools go, so that the next round finds the same windows docked as this one
        // did.
        tool->Destroy();
        if (other) other->Destroy();
        host.RunUntilIdle();
    }
}

TEST_F(WindowDragTest, NoGuideCoversAnother) {
    OpenDocument(u"doc");
    DockedTool(u"left", site, Side::Left);
    DockedTool(u"right", site, Side::Right);
    auto tool = FloatingTool(u"tool", {500, 400});
    Grip(*tool);
    for (double x : {100.0, 500.0, site->ActualWidth() - 100}) {
        MoveTo({x, 300});
        // Starts empty at each position. Each guide is compared with those found before it, which
        // covers each pair once.
        std::vector<Rect> places;
        for (const auto& guide :
             ui::VisualTreeHelperExtended::GetAllDescendants<DockGuideBase>(*site->HostedDockGuidePanel())) {
            if (guide->Visibility() != platform::Visibility::Visible) continue;
            Rect place(guide->TransformToVisual(nullptr).Transform({}), guide->RenderSize());
            for (const auto& other : places) EXPECT_FALSE(place.IntersectsWith(other)) << x << ": " << place.x;
            places.push_back(place);
        }
        // With few guides in view the loop above could pass with hardly anything compared.
        EXPECT_GE(places.size(), 9u);
    }
}

TEST_F(WindowDragTest, EscapePutsEverythingBack) {
    OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto search = Tool(u"search");
    search->Attach(files);
    host.RunUntilIdle();
    auto before = Layout();

    // One that floats goes back to its place,
    auto tool = FloatingTool(u"tool", {500, 400});
    Grip(*tool);
    MoveTo({700, 600});
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(site->IsWindowDragging());
    EXPECT_EQ(FrameOf(*tool)->Bounds().Position(), Point(500, 400));
    EXPECT_FALSE(site->HostedDockGuidePanel());
    // Escape ended the drag with the button still down, so the release has to follow before the
    // next press.
    host.ReleasePointer();
    tool->Destroy();

    // and what was torn out returns to where it stood.
    MoveTo({60, 15});
    host.PressPointer();
    // Taken by the title bar, the container leaves as a whole, with both its tabs.
    MoveTo({90, 60});
    MoveTo({400, 300});
    EXPECT_EQ(FloatingLayout(), "[files* search]");
    EXPECT_TRUE(site->IsWindowDragging());
    host.PressKey(VirtualKey::Escape);
    host.ReleasePointer();
    host.RunUntilIdle();
    EXPECT_EQ(Layout(), before);
    EXPECT_EQ(site->FloatingDockHosts().Count(), 0);
}

TEST_F(WindowDragTest, ControlLetsTheWindowFloatOverAGuide) {
    OpenDocument(u"doc");
    auto tool = FloatingTool(u"tool", {500, 400});
    Grip(*tool);
    MoveTo({600, 300});
    MoveTo(host.CenterOf(*FindGuide<DockGuideOuterRight>(false)));
    // The guide is already the target when the key goes down. The key stays down past the release,
    // so the drop happens with the panel faded out and its guide ignored.
    host.KeyDown(VirtualKey::LeftControl);
    host.Advance(300ms);
    EXPECT_EQ(site->HostedDockGuidePanel()->Opacity(), 0);
    host.ReleasePointer();
    host.KeyUp(VirtualKey::LeftControl);
    EXPECT_EQ(Layout(), "<{doc*}>");
    EXPECT_EQ(FloatingLayout(), "[tool*]");
}

TEST_F(WindowDragTest, ATabThatReturnsToItsPlaceChangesNothing) {
    OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto search = Tool(u"search");
    search->Attach(files);
    search->Activate();
    for (bool usesPreviews : {false, true}) {
        site->SetUseDragFloatPreviews(usesPreviews);
        host.Advance(300ms);
        auto before = Layout();
        auto tab = search->ParentContainer()->GetVisibleTabs()[1];
        auto start = host.CenterOf(static_cast<const platform::UIElement&>(*tab));
        MoveTo(start);
        host.PressPointer();
        MoveTo({start.x, start.y - 60});
        MoveTo({start.x, start.y - 200});
        EXPECT_TRUE(site->IsWindowDragging());
        // Without a preview the last tab of two hides; then the title bar takes the window.
        MoveTo(usesPreviews ? start : Point(60, 15));
        host.ReleasePointer();
        host.RunUntilIdle();
        // Stops at a difference, because the second round starts from the layout this one leaves.
        ASSERT_EQ(Layout(), before);
        EXPECT_EQ(site->GetHostedFloatingWindows().size(), 0u);
    }
}

TEST_F(WindowDragTest, PreviewsLeaveTheWindowsInPlaceUntilTheDrop) {
    site->SetUseDragFloatPreviews(true);
    OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto tearOut = [&] {
        MoveTo({60, 15});
        host.PressPointer();
        MoveTo({90, 60});
        MoveTo({600, 300});
        // Checked in the middle of the drag: with previews on, the tool stays docked while the
        // pointer is far away from it.
        EXPECT_EQ(Layout(), "([files*] | <{doc*}>)");
    };
    tearOut();
    host.PressKey(VirtualKey::Escape);
    host.ReleasePointer();
    EXPECT_EQ(Layout(), "([files*] | <{doc*}>)");
    EXPECT_EQ(site->FloatingDockHosts().Count(), 0);

    tearOut();
    DropOn<DockGuideOuterRight>(false);
    EXPECT_EQ(Layout(), "(<{doc*}> | [files*])");

    // After the drop files stands at the right, so its title bar is found from its position
    // instead of a fixed 60.
    MoveTo({files->TransformToVisual(nullptr).Transform({}).x + 40, 15});
    host.PressPointer();
    MoveTo({800, 60});
    MoveTo({500, 300});
    host.ReleasePointer();
    host.RunUntilIdle();
    EXPECT_EQ(FloatingLayout(), "[files*]");
    EXPECT_TRUE(files->IsFloating());
}

TEST_F(WindowDragTest, AimsAtTheUpperOfTwoFloatingWindows) {
    OpenDocument(u"doc");
    auto lower = FloatingTool(u"lower", {300, 200}, {300, 300});
    auto upper = FloatingTool(u"upper", {350, 250}, {300, 300});
    auto dragged = FloatingTool(u"dragged", {700, 500});
    Grip(*dragged);
    // This point lies in both frames, which span 300 to 600 and 350 to 650 across, and the higher
    // one wins. At 310 there is the lower one alone.
    MoveTo({420, 350});
    ASSERT_TRUE(site->HostedDockGuidePanel());
    EXPECT_EQ(site->HostedDockGuidePanel()->TargetDockHost().get(), upper->GetDockHost());
    // The one that is aimed at comes to below the dragged one.
    MoveTo({310, 350});
    EXPECT_EQ(site->HostedDockGuidePanel()->TargetDockHost().get(), lower->GetDockHost());
    auto level = [&](const DockingWindow& window) { return platform::Canvas::GetZIndex(*FrameOf(window)); };
    EXPECT_EQ(std::vector({level(*upper), level(*lower), level(*dragged)}), std::vector({1, 2, 3}));
    // Back to where both overlap: being aimed at has raised lower to 2, above upper's 1, so this
    // time the drop goes to lower.
    MoveTo({450, 350});
    DropOn<DockGuideCenter>();
    EXPECT_EQ(FloatingLayout(), "[lower dragged*] [upper*]");
}

TEST_F(WindowDragTest, NeverHidesThePreviewAlsoOverAnotherDockSite) {
    auto away = Make<DockSite>();
    site->LinkDockSite(away);
    away->SetWidth(400);
    away->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
    auto other = ToolWindow::Create(away, u"other", u"other", nullptr, Make<platform::TextBox>());
    // Both sites share the grid's one cell. The margin equals the width given to the other site,
    // so they stand side by side.
    site->SetMargin({400, 0, 0, 0});
    auto page = Make<platform::Grid>();
    host.SetContent(page);
    page->Children().Add(away);
    page->Children().Add(site);
    host.RunUntilIdle();
    other->Dock(away, Side::Left);
    auto tool = FloatingTool(u"tool", {100, 100});

    // Grip does not fit here, as the site no longer begins at the root's origin; the transform
    // gives the same spot in root coordinates.
    host.MovePointer(FrameOf(*tool)->TransformToVisual(nullptr).Transform({60, 15}));
    host.PressPointer();
    MoveTo({100, 300});
    // The panel is hosted by the site the tool comes from, even while the pointer is over the
    // other one.
    ASSERT_TRUE(site->HostedDockGuidePanel());
    DropOn<DockGuideCenter>();
    EXPECT_EQ(Layout(*away->PrimaryDockHost()), "[other tool*]");
}

}  // namespace
}  // namespace veltramond::docking
