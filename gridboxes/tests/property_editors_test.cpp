/*
 * Runs a real property grid in a headless window and checks that edits travel both ways between a
 * test object and the boxes. The editors are added once to the defaults that all grids share; each
 * test then gets a host and grid of its own. A test sets the content and the data object first,
 * and then looks for boxes by their class.
 */
#include "gridboxes/property_editors.h"

#include "base/description.h"
#include "editboxes/boxes/number_edit_box.h"
#include "editboxes/colors/color_edit_box.h"
#include "grids/properties/property_grid.h"
#include "platform/windows/headless_host.h"
#include "ui/shared/controls/embedded_text_box.h"
#include "ui/shared/media/visual_tree_helper_extended.h"

#include <gtest/gtest.h>

namespace veltramond::gridboxes {
namespace {

using base::Make;
using base::Ref;

class Shape : public base::ObservableObject {
    CLASS(Shape, base::ObservableObject)
public:
    // SetProperty announces the change under the name given here, which has to equal the described
    // one for the grid to notice it.
    int Corners() const { return corners; }
    void SetCorners(int value) { SetProperty(corners, value, u"Corners"); }
    platform::Color Ink() const { return ink; }
    void SetInk(platform::Color value) { SetProperty(ink, value, u"Ink"); }

private:
    int corners = 3;
    platform::Color ink = platform::Colors::Black;
};

class PropertyEditorsTest : public testing::Test {
protected:
    // Runs once before the first test, as the default editors outlive each fixture and would
    // otherwise gain a further set per test.
    static void SetUpTestSuite() {
        base::Describe<Shape>(u"tests")
            .Property(u"Corners", &Shape::Corners, &Shape::SetCorners)
            .Property(u"Ink", &Shape::Ink, &Shape::SetInk);
        AddEditBoxes(grids::PropertyGrid::DefaultPropertyEditors());
    }
    template <class Box>
    Ref<Box> Find() {
        // The grid builds its rows and boxes in queued work, so the search has to wait until that
        // is done.
        host.RunUntilIdle();
        return ui::VisualTreeHelperExtended::GetDescendant<Box>(*grid);
    }

    platform::HeadlessHost host{{400, 300}};
    // Declared between host and grid: it needs the view of the one, and has to be there when the
    // other is made.
    platform::ViewContext::Scope scope{host.View()};
    Ref<grids::PropertyGrid> grid = Make<grids::PropertyGrid>();
};

TEST_F(PropertyEditorsTest, EditValuesInTheirOwnBoxes) {
    auto shape = Make<Shape>();
    host.SetContent(grid);
    grid->SetDataObject(shape);
    ASSERT_TRUE(Find<editboxes::Int32EditBox>());
    EXPECT_EQ(Find<editboxes::Int32EditBox>()->Value(), 3);
    Find<editboxes::Int32EditBox>()->SetValue(5);
    EXPECT_EQ(shape->Corners(), 5);
    Find<editboxes::ColorEditBox>()->SetValue(platform::Colors::White);
    EXPECT_EQ(shape->Ink(), platform::Colors::White);
    shape->SetCorners(6);
    EXPECT_EQ(Find<editboxes::Int32EditBox>()->Value(), 6);
    // An emptied box has no number to give an int property, so the object keeps 6 and the box
    // returns to it, in its value and in the text on screen.
    Find<editboxes::Int32EditBox>()->SetValue(std::nullopt);
    EXPECT_EQ(shape->Corners(), 6);
    EXPECT_EQ(Find<editboxes::Int32EditBox>()->ValueText(), u"6");
    EXPECT_EQ(ui::VisualTreeHelperExtended::GetDescendant<ui::EmbeddedTextBox>(*Find<editboxes::Int32EditBox>())->Text(),
              u"6");
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + "property-editors.png"));
}

TEST_F(PropertyEditorsTest, SeveralObjectsKeepTheirValues) {
    auto triangle = Make<Shape>();
    auto square = Make<Shape>();
    square->SetCorners(4);
    host.SetContent(grid);
    grid->SetDataObjects(Make<base::ObservableCollection<Ref<Shape>>>(std::vector{triangle, square}));
    // 3 and 4 differ, so the box is empty; the next two checks prove that this emptiness is not
    // written back to the objects.
    EXPECT_EQ(Find<editboxes::Int32EditBox>()->Value(), std::nullopt);
    EXPECT_EQ(triangle->Corners(), 3);
    EXPECT_EQ(square->Corners(), 4);
    Find<editboxes::Int32EditBox>()->SetValue(5);
    EXPECT_EQ(triangle->Corners(), 5);
    EXPECT_EQ(square->Corners(), 5);
}

}  // namespace
}  // namespace veltramond::gridboxes
