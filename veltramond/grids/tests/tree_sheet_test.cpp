/*
 * Renders a tree list and a list with columns in the light and the dark theme and saves each as a
 * PNG in the test's temporary directory. Nothing compares the pictures; a test fails on them only
 * if saving does. Both fixtures first bring the control into a state with several things to look
 * at, such as selected rows, a hovered row or a header being dragged, and then take the picture.
 */
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::grids {
namespace {

using platform::ElementTheme;

// The host is made as small as the scene needs, since its size is the size of the picture.
class TreeSheet : public TreeTest {
protected:
    TreeSheet() : TreeTest({280, 360}) {}

    /// An explorer as an application would show it, as a picture to look at.
    void Draw(ElementTheme theme, const std::string& name) {
        // The theme is set on the page around the list, which gives the list and the background
        // brush the same theme.
        auto page = base::As<platform::Panel>(
            platform::Markup::Build("<Grid xmlns='platform' Background='{ThemeResource ChromeBrush}'/>"));
        page->SetRequestedTheme(theme);
        tree->SetMargin({5, 5, 5, 5});
        page->Children().Add(tree);
        host.SetContent(page);
        // Takes the place of the fixture's template with its fixed text. Binding to Name works
        // because TreeTest describes that property of Item.
        tree->SetItemTemplate(Make<platform::DataTemplate>([] {
            return base::As<platform::UIElement>(platform::Markup::Build(
                "<StackPanel xmlns='platform' Orientation='Horizontal'>"
                "<Path Width='16' Height='16' Margin='0,0,4,0' Stroke='{ThemeResource SecondaryTextBrush}'"
                " StrokeThickness='1.25' Data='M9.5 2.5h-5a1 1 0 0 0-1 1v9a1 1 0 0 0 1 1h7a1 1 0 0 0 1-1v-7zM9.5 2.5v3h3'/>"
                "<TextBlock Text='{Binding Name}' VerticalAlignment='Center'/></StackPanel>"));
        }));
        tree->SetSelectionMode(platform::SelectionMode::Extended);
        tree->SetRootItem(
            Tree(u"grids(tree(tree_list_box.h tree_node.h) columns register_types.h) platform(controls) "
                 u"README.md CMakeLists.txt"));
        // Opens the folders so that the indexes below count ten rows: 0 is grids, 2 is
        // tree_list_box.h, 4 is columns, 7 is controls and 9 is CMakeLists.txt.
        tree->ExpandAll();
        host.RunUntilIdle();
        host.Click(*tree->ContainerFromIndex(2));
        // Control stays down over the click and the Down key, so columns joins tree_list_box.h in
        // the selection before the key is sent.
        host.KeyDown(platform::VirtualKey::LeftControl);
        host.Click(*tree->ContainerFromIndex(4));
        host.PressKey(platform::VirtualKey::Down, platform::VirtualKeyModifiers::Control);
        host.KeyUp(platform::VirtualKey::LeftControl);
        // Comes last, so that the hovered row is another one than those clicked.
        host.MovePointer(host.CenterOf(*tree->ContainerFromIndex(7)));
        EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
    }
};

TEST_F(TreeSheet, Light) {
    Draw(ElementTheme::Light, "tree_light");
}

TEST_F(TreeSheet, Dark) {
    Draw(ElementTheme::Dark, "tree_dark");
}

class ColumnsSheet : public TreeTest {
protected:
    ColumnsSheet() : TreeTest({420, 200}) {}

    void Draw(ElementTheme theme, const std::string& name) {
        auto page = base::As<platform::Panel>(
            platform::Markup::Build("<Grid xmlns='platform' Background='{ThemeResource PageBrush}'/>"));
        page->SetRequestedTheme(theme);
        auto view = base::As<TreeListView>(
            platform::Markup::Build("<TreeListView xmlns='grids' CanColumnsReorder='True'><TreeListView.Columns>"
                                    "<TreeListViewColumn Header='Name' Width='1*' SortDirection='Ascending'/>"
                                    "<TreeListViewColumn Header='Size' Width='80' CellHorizontalAlignment='Right'/>"
                                    "<TreeListViewColumn Header='Changed'/></TreeListView.Columns></TreeListView>"));
        // One binding serves the three columns, so each cell of a row shows the item's name
        // whatever its header says.
        auto binding = Make<platform::Binding>(platform::Binding::Settings{.path = u"Name"});
        for (const auto& column : view->Columns()) column->SetDisplayMemberBinding(binding);
        // Replaces the list made by the fixture, and the adapter given to that one does not come
        // along; it has to be set again before the root, as the children are read through it.
        tree = view;
        tree->SetItemAdapter(adapter);
        page->Children().Add(tree);
        host.SetContent(page);
        tree->SetRootItem(Tree(u"grids(tree(tree_list_box.h tree_node.h) columns) README.md"));
        tree->ExpandAll();
        host.RunUntilIdle();
        host.Click(*tree->ContainerFromIndex(2));
        host.MovePointer({60, 12});
        // Drags a header sideways in two moves, a short one and a long one, with the pointer 12
        // below the top edge. The picture is taken while the button is still down, because the
        // release ends the drag.
        host.PressPointer();
        host.MovePointer({100, 12});
        host.MovePointer({250, 12});
        EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
        host.ReleasePointer();
    }
};

TEST_F(ColumnsSheet, Light) {
    Draw(ElementTheme::Light, "columns_light");
}

TEST_F(ColumnsSheet, Dark) {
    Draw(ElementTheme::Dark, "columns_dark");
}

}  // namespace
}  // namespace veltramond::grids
