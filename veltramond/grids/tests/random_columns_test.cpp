/*
 * Runs up to 120 random steps per seed against a list with four columns, changing the columns,
 * scrolling or dragging along the header, and lets the host settle after each one. A running sum
 * of actual widths then predicts where each visible column's header must stand, and the cells
 * below are held against that header. One generator, seeded by the test parameter, makes every
 * choice, so adding or reordering a Number call changes the whole run of a seed.
 */
#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view_item.h"
#include "veltramond/grids/tests/random_seeds.h"
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <random>

namespace veltramond::grids {
namespace {

using platform::GridLength;
using platform::VisualTreeHelper;

/// Columns come, go, move and change while somebody drags their headers and edges.
class RandomColumns : public TreeTest, public testing::WithParamInterface<int> {
protected:
    RandomColumns() : TreeTest({400, 300}) { tree = view; }
    // Both ends are included, so Number(3) gives 0, 1 or 2. The limit must be at least 1, which is
    // why an empty collection has to be ruled out before drawing an index.
    int Number(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }
    GridLength AnyWidth() {
        int kind = Number(3);
        return kind == 0 ? GridLength::Auto() : kind == 1 ? GridLength::Star(Number(4)) : GridLength(Number(200));
    }
    Ref<TreeListViewColumn> NewColumn() {
        auto column = Make<TreeListViewColumn>();
        column->SetHeader(std::u16string(u"column"));
        column->SetDisplayMemberBinding(Make<platform::Binding>(platform::Binding::Settings{.path = u"Name"}));
        column->SetWidth(AnyWidth());
        return column;
    }
    static Rect PlaceOf(platform::UIElement& element) {
        return element.TransformToVisual(nullptr).TransformBounds(Rect({}, element.RenderSize()));
    }

    std::mt19937 random{static_cast<unsigned>(GetParam())};
    Ref<TreeListView> view = Make<TreeListView>();
};

TEST_P(RandomColumns, StandAboveTheirCells) {
    view->SetItemAdapter(adapter);
    view->SetCanColumnsReorder(true);
    for (int i = 0; i < 4; ++i) view->Columns().Add(NewColumn());
    Show(u"a(b(c) d) e(a_long_name) f");
    // Looked up once, after Show, and used in every step, so the list must keep this panel and
    // viewer while columns come and go.
    auto headers = VisualTreeHelper::GetDescendant<TreeListViewHeaderRowPanel>(*view);
    auto viewer = VisualTreeHelper::GetDescendant<platform::ScrollViewer>(*view);
    for (int step = 0; step < 120 && !HasFailure(); ++step) {
        auto& columns = view->Columns();
        int count = columns.Count();
        auto any = count > 0 ? columns[Number(count)] : nullptr;
        int action = Number(14);
        SCOPED_TRACE("seed " + std::to_string(GetParam()) + ", step " + std::to_string(step) + ", action " +
                     std::to_string(action));
        if (action == 0 && count < 8) columns.Insert(Number(count + 1), NewColumn());
        if (action == 1 && any) columns.Remove(*any);
        if (action == 2 && any) view->MoveColumn(Number(count), Number(count));
        if (action == 3 && any) any->SetWidth(AnyWidth());
        if (action == 4 && any) any->SetIsVisible(!any->IsVisible());
        // Minimum and maximum are drawn independently, so a minimum of 80 may meet a maximum of
        // 20.
        if (action == 5 && any) any->SetMinWidth(Number(100));
        if (action == 6 && any) any->SetMaxWidth(Number(2) ? Number(300) : platform::Auto);
        if (action == 7) view->SetFrozenColumnCount(Number(3));
        if (action == 8) view->SetExpansionColumnIndex(Number(4) - 1);
        if (action == 9) viewer->ChangeView(Number(400), std::nullopt);
        if (action == 10) view->SizeAllColumnsToFit();
        if (action == 11) view->ExpandAll();
        if (action >= 12) {
            host.MovePointer({Number(400) + 0.0, 12});
            host.PressPointer();
            // The moves go from -50 to 449, past both ends of the range a drag can start in. A
            // quarter of the drags then try to remove a column before the release.
            for (int i = 0; i < 3; ++i) host.MovePointer({Number(500) - 50.0, 12});
            if (Number(4) == 0 && any) columns.Remove(*any);
            host.ReleasePointer();
        }
        host.RunUntilIdle();
        double end = 0;
        for (const auto& column : columns) {
            ASSERT_GE(column->ActualWidth(), 0);
            if (!column->IsVisible()) {
                ASSERT_FALSE(headers->CellOf(*column));
                continue;
            }
            auto header = headers->CellOf(*column);
            ASSERT_TRUE(header);
            Rect place = PlaceOf(*header);
            // Frozen columns stay put while the rest scroll: with 180 of width before a column and
            // an offset of 30, it stands at 150, or at 180 when frozen.
            double expected = end - (column->IsFrozen() ? 0 : viewer->HorizontalOffset());
            ASSERT_NEAR(place.x, expected, 0.6);
            ASSERT_NEAR(place.width, column->ActualWidth(), 0.6);
            for (int i = 0; i < view->VisibleItems().Count(); ++i) {
                auto row = base::As<TreeListViewItem>(view->ContainerFromIndex(i));
                // A row without a container is skipped, but one without a row panel gets a null
                // cell and fails.
                auto cell = row && row->RowPanel() ? row->RowPanel()->CellOf(*column) : nullptr;
                if (!row) continue;
                ASSERT_TRUE(cell);
                ASSERT_NEAR(PlaceOf(*cell).x, place.x, 0.6) << "row " << i;
            }
            end += column->ActualWidth();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomColumns, Seeds(8));

}  // namespace
}  // namespace veltramond::grids
