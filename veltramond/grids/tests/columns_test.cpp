/*
 * Checks the columns of a tree list from outside: columns of known width are added, a small tree
 * is shown in a headless window, and measured widths, rectangles and order are compared with exact
 * numbers. A change to a column reaches the screen with the next layout, so the tests let the host
 * run until idle before they measure. Pointer tests use window coordinates, where the window is
 * 400 wide and a y of 12 lies in the row of headers.
 */
#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view_item.h"
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::grids {
namespace {

using platform::GridLength;
using platform::VisualTreeHelper;

class Columns : public TreeTest {
protected:
    // The view below is initialized before this body runs, so it exists when the inherited tree is
    // pointed at it. From then on the inherited helpers, such as Row and Node, work on this view.
    Columns() : TreeTest({400, 300}) { tree = view; }

    /// A column whose cells are as wide as the number in the item's name.
    Ref<TreeListViewColumn> Add(std::u16string title, GridLength width) {
        auto column = Make<TreeListViewColumn>();
        column->SetHeader(title);
        column->SetWidth(width);
        // No padding, so that nothing but the width under test enters the measured numbers.
        column->SetCellPadding({});
        // The border is empty and has no size, so a cell asks for no width of its own. With a
        // short title such a column fits down to its minimum, which is 30 in ResizeByTheirEdges.
        column->SetCellTemplate(Make<platform::DataTemplate>([] {
            auto box = Make<platform::Border>();
            box->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
            return box;
        }));
        view->Columns().Add(column);
        return column;
    }
    // The adapter goes in before the tree is shown, since without it nobody knows the children of
    // an item. The default text gives two rows, a and c, while b waits below the closed a.
    void ShowView(std::u16string_view text = u"a(b) c") {
        view->SetItemAdapter(adapter);
        Show(text);
    }
    // Needs a view that has been shown: the panel is looked up in the visual tree and both results
    // are dereferenced at once.
    TreeListViewColumnHeader& Header(const Ref<TreeListViewColumn>& column) {
        auto panel = VisualTreeHelper::GetDescendant<TreeListViewHeaderRowPanel>(*view);
        return static_cast<TreeListViewColumnHeader&>(*panel->CellOf(*column));
    }
    // The place of a cell in window coordinates. A column without a cell in this row, such as a
    // hidden one, gives an empty rectangle, which the tests compare with Rect().
    Rect Cell(std::u16string_view item, const Ref<TreeListViewColumn>& column) {
        auto cell = static_cast<TreeListViewItem&>(Row(item)).RowPanel()->CellOf(*column);
        return cell ? cell->TransformToVisual(nullptr).TransformBounds(Rect({}, cell->RenderSize())) : Rect();
    }
    // Rounds to whole numbers and puts a space behind each, so expected texts end in a space and
    // 83.33 reads "83 ".
    std::string Widths() {
        std::string text;
        for (const auto& column : view->Columns()) text += std::to_string(std::lround(column->ActualWidth())) + " ";
        return text;
    }
    // Stops halfway, so that two moves arrive while the button is down: one that can start the
    // drag and one that carries it to its end.
    void Drag(Point from, Point to) {
        host.MovePointer(from);
        host.PressPointer();
        host.MovePointer({(from.x + to.x) / 2, (from.y + to.y) / 2});
        host.MovePointer(to);
        host.ReleasePointer();
    }

    Ref<TreeListView> view = Make<TreeListView>();
};

// Of the 400, 100 are fixed and 300 are shared 1 to 3, which makes 75 and 225. A minimum of 120
// for the first leaves 180 to the second.
TEST_F(Columns, ShareWhatIsLeft) {
    Add(u"a", GridLength(100));
    auto first = Add(u"b", GridLength::Star(1));
    auto second = Add(u"c", GridLength::Star(3));
    ShowView();
    EXPECT_EQ(Widths(), "100 75 225 ");
    first->SetMinWidth(120);
    host.RunUntilIdle();
    EXPECT_EQ(Widths(), "100 120 180 ");
    // The cap takes 130 from the second column and the first stays at its 120: 100 + 120 + 50 =
    // 270, and the rest of the 400 remains empty.
    second->SetMaxWidth(50);
    host.RunUntilIdle();
    EXPECT_EQ(Widths(), "100 120 50 ");
    first->SetIsVisible(false);
    host.RunUntilIdle();
    EXPECT_EQ(Cell(u"a", first), Rect());
    EXPECT_EQ(Cell(u"a", second).x, 100);
    first->SetIsVisible(true);
    host.RunUntilIdle();
    // The column begins at 100 + 120 = 220. Its y is taken from the cell itself, so that x, width
    // and height alone are tested.
    EXPECT_EQ(Cell(u"c", second), Rect(220, Cell(u"c", second).y, 50, 24));
    EXPECT_EQ(Header(second).TransformToVisual(nullptr).Transform({}).x, 220) << "headers stand above their cells";
}

// An automatic column grows when a wider row comes into view but keeps its width when that row
// goes. Only an explicit request to fit measures afresh, and then the short i decides again.
TEST_F(Columns, AreAsWideAsTheirContent) {
    auto automatic = Make<TreeListViewColumn>();
    automatic->SetHeader(u"name");
    automatic->SetDisplayMemberBinding(Make<platform::Binding>(platform::Binding::Settings{.path = u"Name"}));
    view->Columns().Add(automatic);
    ShowView(u"i(a_name_that_is_quite_long) i");
    double before = automatic->ActualWidth();
    Node(u"i")->Expand();
    host.RunUntilIdle();
    double after = automatic->ActualWidth();
    EXPECT_GT(after, before + 50);
    Node(u"i")->Collapse();
    host.RunUntilIdle();
    EXPECT_EQ(automatic->ActualWidth(), after) << "it never jumps back by itself";
    int resized = 0;
    auto told = view->ColumnsResized().Subscribe([&](auto&, auto) { ++resized; });
    view->SizeAllColumnsToFit();
    host.RunUntilIdle();
    EXPECT_EQ(automatic->ActualWidth(), before);
    // Fitting leaves a plain number in Width, so the column is no longer automatic.
    EXPECT_TRUE(automatic->Width().IsAbsolute());
    EXPECT_EQ(resized, 1);
    auto shown = [&] { return VisualTreeHelper::GetDescendant<platform::TextBlock>(Row(u"i"))->Text(); };
    EXPECT_EQ(shown(), u"i");
    auto other = Make<Item>(u"other");
    // This binding brings a source of its own, so the row shows "other" although its item is still
    // i.
    automatic->SetDisplayMemberBinding(
        Make<platform::Binding>(platform::Binding::Settings{.path = u"Name", .source = other}));
    host.RunUntilIdle();
    EXPECT_EQ(shown(), u"other");
}

TEST_F(Columns, CutTheirTitlesOff) {
    auto column = Add(u"a title that is longer than its column", GridLength(80));
    column->SetSortDirection(ColumnSortDirection::Ascending);
    ShowView();
    auto title = VisualTreeHelper::GetDescendant<platform::TextBlock>(Header(column));
    EXPECT_EQ(title->Text(), column->Header().As<std::u16string>());
    EXPECT_EQ(title->TextTrimming(), platform::TextTrimming::CharacterEllipsis);
    EXPECT_LT(title->RenderSize().width, 70) << "the sign of the order has its place";
    // Elements inherit the data context from above. The empty stretch of header behind the last
    // column must not take this text for a title, so one text block is all there may be.
    view->SetDataContext(u"data of the page");
    host.RunUntilIdle();
    auto headers = VisualTreeHelper::GetAllDescendants<platform::TextBlock>(
        *VisualTreeHelper::GetDescendant<TreeListViewHeaderRowPanel>(*view));
    EXPECT_EQ(headers.size(), 1u) << "behind the last column there is no title";
}

TEST_F(Columns, AreWrittenInMarkup) {
    auto list = platform::Markup::Build<TreeListView>(R"(
        <TreeListView xmlns='grids'>
          <TreeListView.ItemAdapter><TreeListBoxItemAdapter ChildrenBinding='{Binding Children}'/></TreeListView.ItemAdapter>
          <TreeListView.Columns><TreeListViewColumn DisplayMemberBinding='{Binding Name}'/></TreeListView.Columns>
        </TreeListView>)");
    host.SetContent(list);
    // Runs the host first, so each call sees the rows that belong to the latest root and adapter.
    auto texts = [&] {
        host.RunUntilIdle();
        std::string shown;
        for (const auto& row : VisualTreeHelper::GetAllDescendants<TreeListViewItem>(*list))
            shown += base::ToUtf8(VisualTreeHelper::GetDescendant<platform::TextBlock>(*row)->Text()) + " ";
        return shown;
    };
    root = Tree(u"a(b) c");
    // The root itself gets no row; the list starts with its children. With a as the root, only b
    // is left.
    list->SetRootItem(root);
    EXPECT_EQ(texts(), "a c ");
    list->SetRootItem((*this)[u"a"]);
    EXPECT_EQ(texts(), "b ");
    list->SetItemAdapter(nullptr);
    EXPECT_EQ(texts(), "") << "nobody knows what is below an item";
    list->SetRootItem(root->children);
    EXPECT_EQ(texts(), "a c ") << "a list shows what it holds";
    auto ink = Make<platform::SolidColorBrush>(Color::FromRgb(0x0F6CBD));
    auto row = VisualTreeHelper::GetDescendant<TreeListViewItemRowPanel>(*list);
    // Set on the panel of the row and read from the text inside it, which has to inherit the very
    // same brush.
    row->SetForeground(ink);
    EXPECT_EQ(VisualTreeHelper::GetDescendant<platform::TextBlock>(*row)->Foreground(), ink);
}

TEST_F(Columns, KeepTheirSharesWhereNoRowHasRoom) {
    auto first = Add(u"x", GridLength::Star());
    auto second = Add(u"y", GridLength::Star());
    ShowView();
    double width = first->ActualWidth();
    EXPECT_GT(width, 50);
    // Only the headers are left: the layout has to come to an end.
    for (double height : {20.0, 0.0, 300.0}) {
        view->SetHeight(height);
        // Coming back from this call is part of the test: widths that depend on rows, and rows
        // that depend on widths, could otherwise keep the layout busy for good.
        host.RunUntilIdle();
        EXPECT_GT(first->ActualWidth(), width - 20) << height;  // or less a scroll bar
        EXPECT_EQ(second->ActualWidth(), first->ActualWidth()) << height;
    }
}

// Five columns of 150 make 750, more than the window holds. Scrolled by 200, the third moves from
// 300 to 100 while the frozen first stays at 0.
TEST_F(Columns, StayInSightWhenFrozen) {
    std::vector<Ref<TreeListViewColumn>> all;
    for (int i = 0; i < 5; ++i) all.push_back(Add(u"x", GridLength(150)));
    view->SetFrozenColumnCount(1);
    ShowView();
    auto viewer = VisualTreeHelper::GetDescendant<platform::ScrollViewer>(*view);
    EXPECT_EQ(viewer->ExtentWidth(), 750);
    viewer->ChangeView(200, std::nullopt);
    host.RunUntilIdle();
    EXPECT_EQ(Cell(u"a", all[0]).x, 0);
    EXPECT_EQ(Cell(u"a", all[2]).x, 100);
    EXPECT_EQ(Header(all[0]).TransformToVisual(nullptr).Transform({}).x, 0);
    EXPECT_EQ(Header(all[2]).TransformToVisual(nullptr).Transform({}).x, 100);
    auto cell = static_cast<TreeListViewItem&>(Row(u"a")).RowPanel()->CellOf(*all[2]);
    auto clip = base::As<platform::RectangleGeometry>(cell->Clip());
    ASSERT_TRUE(clip);
    // The frozen column covers 0 to 150 and this cell starts at 100, so its first 50 are cut away.
    EXPECT_EQ(clip->Rect().x, 50) << "the rest is below the frozen one";
    all[4]->SetIsVisible(false);
    host.RunUntilIdle();
    EXPECT_EQ(viewer->ExtentWidth(), 600);
}

TEST_F(Columns, MoveByTheirHeaders) {
    std::vector<Ref<TreeListViewColumn>> all;
    for (auto* title : {u"a", u"b", u"c"}) all.push_back(Add(title, GridLength(100)));
    ShowView();
    auto order = [&] {
        std::string text;
        for (const auto& column : view->Columns()) text += base::ToUtf8(*column->TitleResolved());
        return text;
    };
    int taps = 0;
    auto tapped = view->ColumnHeaderTapped().Subscribe([&](auto&, auto&) { ++taps; });
    Drag({50, 12}, {280, 12});
    EXPECT_EQ(order(), "abc") << "nobody has allowed it";
    view->SetCanColumnsReorder(true);
    struct Case {
        double from, to;
        const char* order;
        int expansion;
    };
    // Each case starts from the order the last one left. From "abc", a dropped at 280 lands behind
    // c; from "bca", a dropped at 110 lands before c; c dropped left of the window becomes the
    // first; b moved from 150 to 170 is still above itself and stays. The last number follows a,
    // which holds the expanders.
    const Case cases[] = {{50, 280, "bca", 2}, {250, 110, "bac", 1}, {250, -20, "cba", 2}, {150, 170, "cba", 2}};
    for (const auto& each : cases) {
        Drag({each.from, 12}, {each.to, 12});
        EXPECT_EQ(order(), each.order) << each.from;
        EXPECT_EQ(view->ExpansionColumnIndex(), each.expansion) << "the expanders go with their column";
    }
    int before = taps;
    host.Click({50, 12});
    EXPECT_EQ(taps, before + 1);

    // The order is now "cba", so this widens a, and the columns need 600 of the 400 there are.
    view->Columns()[2]->SetWidth(GridLength(400));
    view->SetFrozenColumnCount(1);
    host.RunUntilIdle();
    VisualTreeHelper::GetDescendant<platform::ScrollViewer>(*view)->ChangeView(90, std::nullopt);
    host.RunUntilIdle();
    // Scrolled by 90, b lies at 10 to 110, mostly below the frozen c. Taken for the target at 70,
    // b would keep a behind it; c is the one that counts, so a lands between c and b.
    Drag({300, 12}, {70, 12});
    EXPECT_EQ(order(), "cab") << "what has slid below the frozen column is no target";
}

TEST_F(Columns, ResizeByTheirEdges) {
    auto fixed = Add(u"a", GridLength(100));
    auto first = Add(u"b", GridLength::Star(1));
    auto second = Add(u"c", GridLength::Star(2));
    ShowView();
    // Presses three inside the edge at 100 and moves it by 50. The 250 that are left split 1 to 2
    // into 83 and 167.
    Drag({97, 12}, {147, 12});
    EXPECT_EQ(Widths(), "150 83 167 ");
    // The edge would end near 5 but stops at the minimum of 30, which leaves 370 to share.
    Drag({147, 12}, {2, 12});
    EXPECT_EQ(Widths(), "30 123 247 ") << "no narrower than it may be";
    // The next press, at 150, is close to the last one at 147. Time has to pass, or the two could
    // count as a double click.
    host.Advance(std::chrono::seconds(1));
    // Between two shared columns the edge moves width from one to the other: 123 + 62 is 185, and
    // their shares still add up to 3.
    Drag({150, 12}, {212, 12});
    EXPECT_EQ(Widths(), "30 185 185 ");
    EXPECT_DOUBLE_EQ(first->Width().Value() + second->Width().Value(), 3);
    EXPECT_FALSE(second->IsResizeGripperEnabled()) << "nothing behind it could give way";
    fixed->SetWidth(GridLength(200));
    host.RunUntilIdle();
    host.Click({197, 12});
    host.Click({197, 12});
    EXPECT_EQ(fixed->ActualWidth(), 30) << "a double click fits";
}

TEST_F(Columns, HaveAMenu) {
    Add(u"a", GridLength(100));
    auto second = Add(u"b", GridLength(100));
    ShowView();
    Ref<platform::MenuFlyout> menu;
    auto requested = view->ColumnHeaderMenuRequested().Subscribe([&](auto&, auto& arguments) { menu = arguments.menu; });
    // Opens the menu on the first header and hides it again before counting. The reference taken
    // from the event keeps the menu at hand after that.
    auto open = [&] {
        host.MovePointer({50, 12});
        host.PressPointer(platform::PointerUpdateKind::RightButtonPressed);
        host.ReleasePointer(platform::PointerUpdateKind::RightButtonReleased);
        menu->Hide();
        host.RunUntilIdle();
        return menu->Items().Count();
    };
    EXPECT_EQ(open(), 2);
    view->SetCanColumnsToggleVisibility(true);
    // Each of the two columns gets an entry, the last two of the five: entry 3 stands for a, which
    // carries the tree, and entry 4 for b.
    EXPECT_EQ(open(), 5);
    EXPECT_FALSE(menu->Items()[3]->IsEnabled()) << "the tree stays";
    static_cast<platform::MenuFlyoutItem&>(*menu->Items()[4]).Invoke();
    EXPECT_FALSE(second->IsVisible());
}

}  // namespace
}  // namespace veltramond::grids
