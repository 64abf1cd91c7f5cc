/*
 * Places a property grid and the editor it describes side by side in a headless window and changes
 * settings of the editor with the keyboard alone or the mouse alone. Input goes in through the
 * host, and the result is read from the editor itself, so the whole way from key or click to
 * property is covered. One test also goes the other way and expects a change made on the editor to
 * appear in the grid.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/properties/property_grid_item.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

using base::Make;
using base::Ref;
using platform::VirtualKey;

/// The settings of an editor in a property grid beside it.
class EditorSettingsGrid : public testing::Test {
protected:
    // Two elements of 400 by 300 fill the 800 by 300 host. The grid is added first, which puts it
    // on the left and first in line for Tab.
    EditorSettingsGrid() {
        auto page = Make<platform::StackPanel>();
        page->SetOrientation(platform::Orientation::Horizontal);
        for (Ref<platform::FrameworkElement> element :
             {Ref<platform::FrameworkElement>(grid), Ref<platform::FrameworkElement>(editor)}) {
            element->SetWidth(400);
            element->SetHeight(300);
            page->Children().Add(element);
        }
        // Without inherited properties and categories the grid is one flat list of the editor's
        // own settings, which Down can walk through by name.
        grid->SetAreInheritedPropertiesBrowsable(false);
        grid->SetIsCategorized(false);
        grid->SetDataObject(editor);
        host.SetContent(page);
    }

    // Needs a selected item, as the selection is dereferenced without a check; the keyboard test
    // presses Home before it asks.
    std::u16string SelectedName() const { return static_cast<grids::DataModelBase&>(*grid->SelectedItem().Object()).Name(); }
    // Finds the item by its name and returns the container at the same index. The result is null
    // if no visible item has the name, which IsInView takes as not in view.
    Ref<grids::PropertyGridItem> Row(std::u16string_view name) const {
        auto& rows = grid->VisibleItems();
        for (int i = 0; i < rows.Count(); ++i) {
            bool isWanted = static_cast<grids::DataModelBase&>(*rows[i].Object()).Name() == name;
            if (isWanted) return base::As<grids::PropertyGridItem>(grid->ContainerFromIndex(i));
        }
        return nullptr;
    }
    bool IsInView(const Ref<grids::PropertyGridItem>& row) const {
        // The grid is 300 high, but the centre must be above 200, so a row is not accepted while
        // it is still at the lower edge.
        return row && host.CenterOf(*row).y > 0 && host.CenterOf(*row).y < 200;
    }

    // Members are initialized in the order they are declared, so this must stay first: it
    // registers the types before the editor and the grid are made. The scope likewise has to
    // follow the host and precede both controls.
    const int types = (editor::RegisterTypes(), grids::RegisterTypes(), 0);
    platform::HeadlessHost host{{800, 300}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<editor::Corvanta> editor = Make<editor::Corvanta>();
    Ref<grids::PropertyGrid> grid = Make<grids::PropertyGrid>();
};

TEST_F(EditorSettingsGrid, IsEditedWithTheKeyboardAlone) {
    host.PressKey(VirtualKey::Tab);
    ASSERT_TRUE(grid->IsKeyboardFocusWithin());
    host.PressKey(VirtualKey::Home);
    auto goTo = [&](std::u16string_view name) {
        // Only moves down and gives up after 200 steps, so names have to be sought in the order of
        // the list: AcceptsTab before ZoomLevel.
        for (int i = 0; i < 200 && SelectedName() != name; ++i) host.PressKey(VirtualKey::Down);
        return SelectedName() == name;
    };
    bool accepted = editor->AcceptsTab();
    ASSERT_TRUE(goTo(u"AcceptsTab"));
    // Tab goes from the row into its check box, Space toggles it, and Escape leads back to the
    // rows. Escape must not take the toggled value back.
    host.PressKey(VirtualKey::Tab);
    host.PressKey(VirtualKey::Space);
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(editor->AcceptsTab(), !accepted);

    ASSERT_TRUE(goTo(u"ZoomLevel"));
    host.PressKey(VirtualKey::Tab);
    host.Type(u"1.5");
    // Enter commits the typed text; the editor then holds the number 1.5.
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(editor->ZoomLevel(), 1.5);
}

TEST_F(EditorSettingsGrid, IsEditedWithTheMouseAlone) {
    // The pointer has to be above the grid, which covers the left 400, for the wheel to scroll it.
    host.MovePointer({100, 100});
    for (int i = 0; i < 100 && !IsInView(Row(u"IsMultiLine")); ++i) host.Wheel(-120);
    auto box = platform::VisualTreeHelper::GetDescendant<platform::CheckBox>(*Row(u"IsMultiLine"));
    bool wasMultiLine = editor->IsMultiLine();
    host.Click(*box);
    EXPECT_EQ(editor->IsMultiLine(), !wasMultiLine);
    // Sets the editor and not the check box, so the box, which still shows the clicked value, can
    // only change back by following its data object.
    editor->SetIsMultiLine(wasMultiLine);
    host.RunUntilIdle();
    EXPECT_EQ(box->IsChecked(), wasMultiLine) << "the grid follows the editor";
}

}  // namespace
}  // namespace veltramond::app
