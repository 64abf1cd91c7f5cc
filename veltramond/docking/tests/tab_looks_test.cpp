/*
 * Checks how tabs look and how they stay in step with their windows. The first tests set unrotated
 * or untinted values on a lone border, or feed a converter, and read back what is derived; the
 * flashing one also moves the clock of a headless host. The container tests find a window's tab
 * through its parent container and follow changes both ways, from window properties to the tab and
 * from clicks, commands and drags back to the window.
 */
#include "veltramond/docking/register_types.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tabs/brush_helper.h"
#include "veltramond/docking/tabs/tab_item_border.h"
#include "veltramond/docking/tabs/value_converters.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <gtest/gtest.h>
#include <set>

namespace veltramond::docking {
namespace {

using platform::Colors;
using platform::CornerRadius;
using platform::SolidColorBrush;
using platform::Thickness;

TEST(TabItemBorder, TurnsItsShapeToTheSideOfTheTabs) {
    RegisterTypes();
    auto border = Make<TabItemBorder>();
    // Bottom reverses this list to 1, 0, 5, 4, Left swaps its second and fourth radius, and Right
    // moves each on by one place. It is set once, before the loop, so each placement has to start
    // from the unrotated values, not from the last result.
    border->SetUnrotatedCornerRadius({4, 5, 0, 1});
    struct Case {
        Side side;
        CornerRadius corners;
        Thickness uniform;  // open towards the content
        Thickness other;
        Thickness rotated;  // of 1, 2, 3, 4
    };
    for (const auto& [side, corners, uniform, other, rotated] :
         {Case{Side::Top, {4, 5, 0, 1}, {1, 1, 1, 0}, {1, 2, 1, 0}, {1, 2, 3, 4}},
          {Side::Bottom, {1, 0, 5, 4}, {1, 0, 1, 1}, {1, 0, 1, 2}, {3, 4, 1, 2}},
          {Side::Left, {4, 1, 0, 5}, {1, 1, 0, 1}, {2, 1, 0, 1}, {2, 3, 4, 1}},
          {Side::Right, {1, 4, 5, 0}, {0, 1, 1, 1}, {0, 1, 2, 1}, {4, 1, 2, 3}}}) {
        SCOPED_TRACE(static_cast<int>(side));
        border->SetTabStripPlacement(side);
        EXPECT_EQ(border->CornerRadius(), corners);
        // An even thickness has no open side of its own, so the border drops the one towards the
        // content: 1, 1, 0, 1 with tabs on the left.
        border->SetUnrotatedBorderThickness(Thickness(1));
        EXPECT_EQ(border->BorderThickness(), uniform);
        border->SetUnrotatedBorderThickness({1, 2, 1, 0});
        EXPECT_EQ(border->BorderThickness(), other);
        // Four different numbers tell a half turn from a mirroring: Bottom gives 3, 4, 1, 2, while
        // 1, 2, 1, 0 comes out alike either way.
        EXPECT_EQ(Rotate({1, 2, 3, 4}, side), rotated);
    }
}

TEST(TabItemBorder, TintsItsColours) {
    RegisterTypes();
    auto border = Make<TabItemBorder>();
    auto gradient = Make<platform::LinearGradientBrush>();
    auto colorOf = [](const Ref<platform::Brush>& brush) { return base::As<SolidColorBrush>(brush)->Color(); };
    border->SetUntintedBorderBrush(gradient);
    border->SetTintColor(Color::FromRgb(0xFF0000));
    EXPECT_EQ(border->BorderBrush(), gradient);
    EXPECT_EQ(border->Background(), nullptr) << "the border shows the tint";
    border->SetUntintedBorderBrush(nullptr);
    // With neither brush set, a background appears in the tint alone, at about a quarter of full
    // alpha.
    EXPECT_EQ(colorOf(border->Background()).a, 0x40) << "something has to";
    border->SetUntintedBackground(Make<SolidColorBrush>(Colors::Gray));
    // The helper itself supplies the expected colour, so this shows that the border mixes as it
    // does, not what the mixture is.
    EXPECT_EQ(colorOf(border->Background()), BrushHelper::Tint(Colors::Gray, Color::FromRgb(0xFF0000), false));
    border->SetTintColor(Colors::Transparent);
    EXPECT_EQ(colorOf(border->Background()), Colors::Gray);

    // A flashing tint comes and goes with its own alpha.
    Color red = Color::FromRgb(0xFF0000);
    EXPECT_EQ(BrushHelper::Tint(Colors::Gray.WithAlpha(0), red.WithAlpha(0x80), true).a, 0x80);
    EXPECT_EQ(BrushHelper::Tint(Colors::Gray.WithAlpha(0), red.WithAlpha(0), true), Colors::Gray.WithAlpha(0));
}

TEST(TabItemBorder, Flashes) {
    RegisterTypes();
    platform::HeadlessHost host({100, 50});
    auto border = Make<TabItemBorder>();
    border->SetUntintedBackground(Make<SolidColorBrush>(Colors::White));
    host.SetContent(border);
    border->SetFlashMode(TabFlashMode::Blink);
    // Blinking begins with the tint out of sight: clear at 0 ms, in the flash colour at 600 ms and
    // clear again at 1100 ms.
    EXPECT_EQ(border->TintColor().a, 0);
    host.Advance(std::chrono::milliseconds(600));
    EXPECT_EQ(border->TintColor(), border->FlashColor());
    host.Advance(std::chrono::milliseconds(500));
    EXPECT_EQ(border->TintColor().a, 0);
    border->SetFlashMode(TabFlashMode::None);
    host.Advance(std::chrono::milliseconds(500));
    EXPECT_EQ(border->TintColor(), Colors::Transparent);
}

TEST(TitleConverter, TakesTheMiddleOutOfLongTitles) {
    auto shorten = [converter = Make<TitleConverter>()](std::u16string title) {
        return converter->Convert(Value(title), base::TypeOf<std::u16string>(), {}, {}).As<std::u16string>();
    };
    std::u16string start(20, u'a'), end(15, u'b');
    EXPECT_EQ(shorten(start + end), start + end);
    // The converter keeps 20 characters from the front and 15 from the back: 35 pass unchanged,
    // the 36th brings the dots.
    EXPECT_EQ(shorten(start + u"c" + end), start + u"..." + end);
    // 19 + 4 + 14 makes 37 UTF-16 units. Cuts after 20 and before the last 15 would split both
    // emoji, so their halves are dropped as well.
    EXPECT_EQ(shorten(start.substr(1) + u"😀😀" + end.substr(1)), start.substr(1) + u"..." + end.substr(1))
        << "no half characters";
}

// --- In a container of windows

struct ContainerTabs : DockingTest {
    // Matches by the identity of the content, not by title. The window has to be in a container;
    // null means that no visible tab shows it.
    static Ref<AdvancedTabItem> TabOf(const DockingWindow& window) {
        for (const auto& tab : window.ParentContainer()->GetVisibleTabs()) {
            if (tab->Content().Object().get() == &window) return tab;
        }
        return nullptr;
    }
};

TEST_F(ContainerTabs, ShowWhatTheirWindowsSayOfThemselves) {
    auto a = OpenDocument(u"a");
    auto b = OpenDocument(u"b");
    auto tab = TabOf(*a);
    ASSERT_TRUE(tab);
    a->SetTabText(u"text");
    a->SetIsReadOnly(true);
    a->SetTabTintColor(Colors::Gray);
    EXPECT_EQ(tab->Header(), Value(std::u16string(u"text")));
    EXPECT_TRUE(tab->IsReadOnly());
    EXPECT_EQ(tab->TintColor(), Colors::Gray);
    tab->ToggleLayoutKind();
    EXPECT_EQ(a->TabbedMdiLayoutKind(), TabLayoutKind::Pinned);
    host.Click(*tab);
    EXPECT_EQ(site->ActiveWindow(), a);
    EXPECT_TRUE(tab->IsSelected());

    auto peer = tab->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetName(), u"text");
    auto children = peer->GetChildren();
    ASSERT_FALSE(children.empty());
    EXPECT_EQ(children.back(), a->GetOrCreateAutomationPeer());

    // The window itself decides whether it closes.
    b->SetCanClose(false);
    b->Activate();
    host.RunUntilIdle();
    TabOf(*b)->CloseCommand()->Execute();
    EXPECT_TRUE(b->IsOpen());
    tab->CloseCommand()->Execute();
    EXPECT_FALSE(a->IsOpen());
}

TEST_F(ContainerTabs, ShowWhatAWindowAddsToThem) {
    auto tool = DockedTool(u"a", site, Side::Left);
    Tool(u"b")->Attach(tool);  // so there are tabs
    tool->Activate();
    // The plus marks these blocks for shown(). The text is copied into the inner lambda because
    // the template may be built after this call has returned.
    auto text = [](std::u16string text) {
        return Make<platform::DataTemplate>([text] {
            auto block = Make<platform::TextBlock>();
            block->SetText(u"+" + text);
            return block;
        });
    };
    tool->SetToolWindowContainerTabContextContentTemplate(text(u"tab"));
    tool->SetToolWindowContainerTitleBarContextContentTemplate(text(u"title bar"));
    tool->SetTabbedMdiTabContextContentTemplate(text(u"document"));
    tool->SetAutoHideTabContextContentTemplate(text(u"edge"));
    auto shown = [&] {
        host.RunUntilIdle();
        std::set<std::u16string> texts;
        for (const auto& block : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*site)) {
            if (block->Text().starts_with(u"+")) texts.insert(block->Text());
        }
        return texts;
    };
    EXPECT_EQ(shown(), (std::set<std::u16string>{u"+tab", u"+title bar"}));
    // Compares left edges in root coordinates by mapping each block's origin. Both blocks have to
    // exist, as the search result is used at once.
    auto isBeforeTitle = [&] {
        host.RunUntilIdle();
        auto left = [&](std::u16string_view shown) {
            auto block = platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(
                *tool->ParentContainer(), [&](const platform::TextBlock& each) { return each.Text() == shown; });
            return block->TransformToVisual(nullptr).Transform({}).x;
        };
        return left(u"+title bar") < left(u"A");
    };
    EXPECT_FALSE(isBeforeTitle());
    site->SetToolWindowsTitleBarContextContentAlignment(ContextContentAlignment::Near);
    EXPECT_TRUE(isBeforeTitle());
    tool->AutoHide();
    EXPECT_EQ(shown(), (std::set<std::u16string>{u"+edge"}));
    tool->MoveToMdi();
    EXPECT_EQ(shown(), (std::set<std::u16string>{u"+document"}));
}

TEST_F(ContainerTabs, MoveTheirWindowsWithoutClosingThem) {
    auto a = OpenDocument(u"a");
    OpenDocument(u"b");
    OpenDocument(u"c");
    int closed = 0;
    auto told = site->WindowsClosed().Subscribe([&](auto&, auto&) { ++closed; });
    auto content = a->Content();
    host.MovePointer(host.CenterOf(*TabOf(*a)));
    host.PressPointer();
    // The pointer stays at one height and advances in steps, so the tab travels along the strip
    // and ends behind c.
    for (double x : {60, 120, 180}) host.MovePointer({x, 16});
    host.ReleasePointer();
    EXPECT_EQ(Layout(), "<{b c a*}>");
    EXPECT_EQ(closed, 0);
    EXPECT_EQ(site->ActiveWindow(), a);
    EXPECT_EQ(a->Content(), content);
}

}  // namespace
}  // namespace veltramond::docking
