/*
 * Keeps the columns, their widths and the panels that show them in step. Changes to the column
 * collection and to single columns arrive here and are handed on to the header and to the rows
 * that exist. UpdateStarWidths deals out what the other columns leave of rowWidth, which follows
 * the viewport of the scroll viewer. A changed ActualWidth asks for a new layout and is told to
 * listeners through TellResized, which gathers several changes into one event. While
 * isMovingColumn is set, changes to the collection are ignored, so MoveColumn has to call
 * OnColumnsChanged itself.
 */
#include "veltramond/grids/columns/tree_list_view.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view_item.h"
#include "veltramond/grids/string_resources.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <cmath>

namespace veltramond::grids {

using platform::Affects;
using platform::GridLength;

// CanColumnsReorder and CanColumnsToggleVisibility need no callback, since columns ask for them at
// the moment of use. CanColumnsResize has one because its outcome is stored in each column as
// IsResizeGripperEnabled.
DEFINE_PROPERTY(TreeListView, ExpansionColumnIndex, 0, Affects::Nothing, &TreeListView::OnExpansionColumnIndexChanged)
DEFINE_PROPERTY(TreeListView, FrozenColumnCount, 0, Affects::Nothing, &TreeListView::UpdateColumnIsFrozenFlags)
DEFINE_PROPERTY(TreeListView, AreColumnHeadersVisible, true, Affects::Nothing,
                &TreeListView::OnAreColumnHeadersVisibleChanged)
DEFINE_READ_ONLY_PROPERTY(TreeListView, ColumnHeaderHeight, 0.0)
DEFINE_PROPERTY(TreeListView, IsDefaultColumnHeaderContextMenuEnabled, true)
DEFINE_PROPERTY(TreeListView, CanColumnsReorder, false)
DEFINE_PROPERTY(TreeListView, CanColumnsResize, true, Affects::Nothing, &TreeListView::UpdateColumnIsResizeGripperEnabled)
DEFINE_PROPERTY(TreeListView, CanColumnsToggleVisibility, false)

TreeListView::~TreeListView() = default;

void TreeListView::OnConstructed() {
    TreeListBox::OnConstructed();
    sizeAllColumnsToFitCommand = Make<ui::DelegateCommand>(RefTo(this), [this](auto&) { SizeAllColumnsToFit(); });
}

void TreeListView::OnApplyTemplate() {
    TreeListBox::OnApplyTemplate();
    // Drops the callbacks on the viewer of the former template before the new one is watched.
    // Without a viewer nothing is watched, and HorizontalOffset answers 0.
    watched.clear();
    const auto& viewer = ScrollViewer();
    if (!viewer) return;
    watched.push_back(
        viewer->RegisterPropertyChangedCallback(platform::ScrollViewer::ViewportWidthProperty(), [this](auto&, auto&) {
            // Kept because UpdateStarWidths measures shares against it. As long as it is 0, that
            // method falls back on the room it is given.
            double former = std::exchange(rowWidth, ScrollViewer()->ViewportWidth());
            if (rowWidth != former) LayOutRowsAgain();
        }));
    watched.push_back(
        viewer->RegisterPropertyChangedCallback(platform::ScrollViewer::HorizontalOffsetProperty(), [this](auto&, auto&) {
            // Scrolling sideways moves cells but leaves their widths alone, so arranging is enough
            // and nothing is measured again.
            for (auto* panel : RowPanels()) panel->InvalidateArrange();
        }));
}

double TreeListView::HorizontalOffset() const {
    return ScrollViewer() ? ScrollViewer()->HorizontalOffset() : 0;
}

// --- Rows

bool TreeListView::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<TreeListViewItem>(item.Object()) != nullptr;
}

Ref<platform::UIElement> TreeListView::GetContainerForItemOverride() const {
    return Make<TreeListViewItem>();
}

Ref<platform::AutomationPeer> TreeListView::OnCreateAutomationPeer() {
    return Make<TreeListBoxAutomationPeer>(*this, u"tree list view");
}

void TreeListView::SetHeaderRow(TreeListViewHeaderRowPanel& panel) {
    headerRow = RefTo(&panel);
}

// Collected afresh for each use, so the plain pointers must not be kept. The header comes first if
// it still exists; rows that have no panel are left out.
std::vector<TreeListViewRowPanelBase*> TreeListView::RowPanels() const {
    std::vector<TreeListViewRowPanelBase*> panels;
    if (auto header = headerRow.lock()) panels.push_back(header.get());
    for (const auto& row : Rows()) {
        auto* item = base::As<TreeListViewItem>(row.get());
        if (item && item->RowPanel()) panels.push_back(item->RowPanel().get());
    }
    return panels;
}

void TreeListView::LayOutRowsAgain() {
    for (auto* panel : RowPanels()) panel->InvalidateMeasure();
    // The panel around the rows takes its width from the columns, so it has to be measured along
    // with them.
    if (ItemsPanelRoot()) ItemsPanelRoot()->InvalidateMeasure();
}

// Ends what SizeToFit began. Measuring comes before arranging, so the automatic width is known by
// now and EndSizingToFit can turn it into a fixed one.
Size TreeListView::ArrangeOverride(Size finalSize) {
    Size size = TreeListBox::ArrangeOverride(finalSize);
    for (const auto& column : columns) {
        if (column->IsSizingToFit()) column->EndSizingToFit();
    }
    return size;
}

// --- Columns

void TreeListView::OnColumnsChanged() {
    if (isMovingColumn) return;
    // knownColumns holds the columns as they were at the last change. Those no longer in the
    // collection lose their owner here, and so stop reporting to this list.
    for (const auto& column : knownColumns) {
        if (!columns.Contains(*column)) column->SetOwner(nullptr);
    }
    auto self = RefTo(this);
    for (const auto& column : columns) {
        if (column->Owner() != self) column->SetOwner(self);
    }
    knownColumns.assign(columns.begin(), columns.end());
    // Both flags depend on position and neighbours, so adding or removing one column can change
    // them for others. Owners must be set before, as a column asks its owner whether it may be
    // resized.
    UpdateColumnIsFrozenFlags();
    UpdateColumnIsResizeGripperEnabled();
    for (auto* panel : RowPanels()) panel->UpdateCells();
    LayOutRowsAgain();
}

// newIndex counts after the removal: moving 0 to 2 in A, B, C leaves B, C and then gives B, C, A.
// If B held the expanders at index 1, ExpansionColumnIndex becomes 0. An index outside the
// collection throws before anything has changed, and moving a column to its own place raises no
// event.
void TreeListView::MoveColumn(int oldIndex, int newIndex) {
    auto column = columns[oldIndex];
    int expansion = ExpansionColumnIndex();
    auto expander = expansion >= 0 && expansion < columns.Count() ? columns[expansion] : nullptr;
    if (newIndex < 0 || newIndex >= columns.Count()) throw base::ArgumentOutOfRangeException(u"newIndex");
    if (newIndex == oldIndex) return;
    {
        // Otherwise OnColumnsChanged would run between removal and insertion and take the owner
        // from a column that is about to return.
        base::Temporarily moving(isMovingColumn, true);
        columns.RemoveAt(oldIndex);
        columns.Insert(newIndex, column);
    }
    // The expanding column is remembered by reference, not by index, and looked up once the order
    // is final. An index that pointed at no column is left as it is.
    if (expander) ChangeValue(ExpansionColumnIndexProperty(), columns.IndexOf(*expander));
    OnColumnsChanged();
    TreeListViewColumnEventArgs arguments(column);
    OnColumnReordered(arguments);
    columnReordered.Raise(*this, arguments);
}

// Panels hear of each change first. A new ActualWidth then needs a layout and an event; a new
// IsVisible also affects grippers, since a column with a star width can be resized only while
// another visible one follows it.
void TreeListView::OnColumnPropertyChanged(TreeListViewColumn& column, const platform::DependencyProperty& property) {
    for (auto* panel : RowPanels()) panel->OnColumnPropertyChanged(column, property);
    if (property == TreeListViewColumn::ActualWidthProperty()) {
        LayOutRowsAgain();
        TellResized();
    }
    if (property != TreeListViewColumn::IsVisibleProperty()) return;
    UpdateColumnIsResizeGripperEnabled();
    LayOutRowsAgain();
    TreeListViewColumnEventArgs arguments(RefTo(&column));
    OnColumnIsVisibleChanged(arguments);
    columnIsVisibleChanged.Raise(*this, arguments);
}

void TreeListView::TellResized() {
    // The flag lets the first change schedule the event and swallows further ones until it is
    // raised.
    if (std::exchange(willTellResized, true)) return;
    auto tell = [this] {
        // Cleared before listeners are called, so that a width they change is told again.
        willTellResized = false;
        OnColumnsResized();
        columnsResized.Raise(*this, nullptr);
    };
    // A layout changes one width after the other.
    View() ? RunLater(tell) : tell();
}

void TreeListView::OnExpansionColumnIndexChanged() {
    // The indentation counts for another column now.
    for (const auto& column : columns) column->ForgetDesiredWidths();
    // ForgetDesiredWidths asks for a layout only for automatic columns, so this covers a list that
    // has none.
    LayOutRowsAgain();
}

void TreeListView::UpdateColumnIsFrozenFlags() {
    // Hidden columns count too: with a count of 2 and the second column hidden, one column in
    // sight is frozen.
    for (int i = 0; i < columns.Count(); ++i) columns[i]->SetIsFrozen(i < FrozenColumnCount());
}

double TreeListView::TotalColumnWidth() const {
    double width = 0;
    for (const auto& column : columns) width += column->IsVisible() ? column->ActualWidth() : 0;
    return width;
}

double TreeListView::FrozenColumnsWidth() const {
    double width = 0;
    for (const auto& column : columns) {
        if (!column->IsVisible()) continue;
        // Frozen columns stand at the front, so the first visible one that is not frozen ends the
        // sum.
        if (!column->IsFrozen()) break;
        width += column->ActualWidth();
    }
    return width;
}

TreeListViewColumn* TreeListView::GetNextVisibleStarColumn(const TreeListViewColumn& column) const {
    int index = columns.IndexOf(column);
    // A column that is not in the list has index -1, which ends the loop at once and gives null.
    for (int i = index + 1; index >= 0 && i < columns.Count(); ++i) {
        if (columns[i]->IsVisible() && columns[i]->Width().IsStar()) return columns[i].get();
    }
    return nullptr;
}

void TreeListView::UpdateColumnIsResizeGripperEnabled() {
    for (const auto& column : columns) column->UpdateIsResizeGripperEnabled();
}

void TreeListView::SizeAllColumnsToFit() {
    for (const auto& column : columns) {
        // SizeToFit ends in a fixed width, so a share would stop following the width of the list.
        if (!column->Width().IsStar()) column->SizeToFit();
    }
}

// --- Widths

void TreeListView::UpdateStarWidths(double available) {
    // Headers have more room than the rows, which leave some to the scroll bar.
    double left = rowWidth > 0 ? rowWidth : available;
    if (!std::isfinite(left) || left <= 0) {
        // A list squeezed to nothing still has headers. Were both to decide, they would never agree.
        auto hasShare = [](const auto& column) { return column->Width().IsStar() && column->ActualWidth() > 0; };
        // If no share has a width yet, the code goes on with no room at all, which gives each
        // visible one its smallest width.
        if (std::ranges::any_of(columns, hasShare)) return;
        left = 0;
    }
    struct Share {
        TreeListViewColumn* column;
        double width = 0;
        bool isBound = false;
    };
    std::vector<Share> shares;
    double sum = 0;
    for (const auto& column : columns) {
        if (!column->IsVisible()) continue;
        if (column->Width().IsStar()) {
            shares.push_back({column.get()});
            sum += column->Width().Value();
        } else {
            left -= column->ActualWidth();
        }
    }
    // Fixed and automatic columns may need more than there is. The shares then fall back to their
    // smallest widths, and the row becomes wider than the view.
    left = std::max(0.0, left);
    // Whoever would get too little or too much takes its own width first; the others share what is left then.
    for (bool hasBound = true; hasBound;) {
        // With 300 left, weights 1 and 2 want 100 and 200. If the first must have at least 150, it
        // is bound to that, and the next round gives the second all of the remaining 150. Each
        // further round needs a newly bound share, so the loop ends.
        hasBound = false;
        double room = left;
        double weights = sum;
        for (auto& share : shares) {
            if (share.isBound) continue;
            double weight = share.column->Width().Value();
            double wanted = weights > 0 ? room * weight / weights : 0;
            double bound = std::clamp(wanted, share.column->MinWidthResolved(), share.column->MaxWidthResolved());
            share.width = bound;
            // A difference below one pixel does not count as hitting a limit.
            if (std::abs(wanted - bound) < 1) continue;
            share.isBound = hasBound = true;
            left = std::max(0.0, left - bound);
            sum -= weight;
        }
    }
    // Whole pixels, so that all rows agree. The first column takes what rounding leaves over.
    double error = 0;
    for (auto& share : shares) {
        double rounded = std::round(share.width);
        error += rounded - share.width;
        share.width = rounded;
    }
    // Three shares of 33.33 round to 33 each, with an error of -1, so the first becomes 34. The
    // small addend keeps floor from losing a pixel when the sum comes out just below a whole
    // number.
    if (!shares.empty()) shares.front().width = std::max(0.0, std::floor(shares.front().width - error + 0.001));
    for (const auto& share : shares) share.column->SetActualWidth(share.width);
}

// Taken once when dragging starts. Star weights are remembered as a sum, so that the two columns
// concerned can divide it anew while other shares keep their proportion.
TreeListView::Resizing TreeListView::BeginResizing(const TreeListViewColumn& column) const {
    auto* next = GetNextVisibleStarColumn(column);
    bool isStar = column.Width().IsStar();
    return {.width = column.Width().IsAbsolute() ? column.Width().Value() : column.ActualWidth(),
            .starSum = isStar && next ? column.Width().Value() + next->Width().Value() : 0};
}

// distance counts from the start of the drag, not from the last call. A column without a star
// width gets a fixed one, even if it was automatic. Otherwise the next share pays: weights 1 and 3
// at 100 and 300 pixels, dragged by 100, give 200 of 400 and so weights 2 and 2. If the neighbour
// would leave its limits, nothing changes.
void TreeListView::Resize(TreeListViewColumn& column, const Resizing& start, double distance) {
    double width = std::max(column.MinWidthResolved(), std::min(column.MaxWidthResolved(), start.width + distance));
    if (!column.Width().IsStar()) return column.SetWidth(GridLength(width));
    auto* next = GetNextVisibleStarColumn(column);
    double both = next ? column.ActualWidth() + next->ActualWidth() : 0;
    if (both <= 0) return;
    double rest = std::max(0.0, both - width);
    if (rest < next->MinWidthResolved() || rest > next->MaxWidthResolved()) return;
    double share = std::clamp(width / both, 0.0, 1.0);
    column.SetWidth(GridLength::Star(share * start.starSum));
    next->SetWidth(GridLength::Star((1 - share) * start.starSum));
}

// --- Headers

void TreeListView::UpdateColumnHeaderHeight(double arrangedHeight) {
    // Remembered even while headers are hidden, so that showing them again can restore the height
    // at once.
    arrangedHeaderHeight = arrangedHeight;
    SetValue(ColumnHeaderHeightProperty(), AreColumnHeadersVisible() ? arrangedHeight : 0.0);
}

void TreeListView::RaiseColumnHeaderTappedEvent(const Ref<TreeListViewColumn>& column) {
    TreeListViewColumnEventArgs arguments(column);
    OnColumnHeaderTapped(arguments);
    columnHeaderTapped.Raise(*this, arguments);
}

void TreeListView::RequestColumnHeaderContextMenu(TreeListViewColumnMenuEventArgs& arguments) {
    // Set before the override and the listeners run, so they find the default menu in the
    // arguments. It may be null.
    if (IsDefaultColumnHeaderContextMenuEnabled()) arguments.menu = CreateColumnHeaderContextMenu(arguments.column.get());
    OnColumnHeaderMenuRequested(arguments);
    columnHeaderMenuRequested.Raise(*this, arguments);
}

Ref<platform::MenuFlyout> TreeListView::CreateColumnHeaderContextMenu(TreeListViewColumn* column) const {
    auto menu = Make<platform::MenuFlyout>();
    auto add = [&](std::u16string text, const Ref<ui::DelegateCommand>& command) {
        auto item = Make<platform::MenuFlyoutItem>();
        item->SetText(std::move(text));
        item->SetCommand(command);
        menu->Items().Add(item);
    };
    if (column && column->IsResizeGripperEnabled()) {
        add(SR::GetString(SRName::UICommandSizeColumnToFitText), column->SizeToFitCommand());
    }
    if (std::ranges::any_of(columns, [](const auto& each) { return each->IsResizeGripperEnabled(); })) {
        add(SR::GetString(SRName::UICommandSizeAllColumnsToFitText), sizeAllColumnsToFitCommand);
    }
    // The separator is added just before the first toggle item, and only if commands stand above
    // it, so the menu never ends with one.
    bool needsSeparator = menu->Items().Count() > 0;
    for (const auto& each : columns) {
        auto title = each->TitleResolved();
        // Without text there would be nothing to show for the column, so one whose header is no
        // string needs a Title to appear here.
        if (!each->CanToggleVisibilityResolved() || !title || title->empty()) continue;
        if (std::exchange(needsSeparator, false)) menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
        auto item = Make<platform::ToggleMenuFlyoutItem>();
        item->SetText(*title);
        item->SetIsChecked(each->IsVisible());
        item->SetCommand(each->ToggleVisibilityCommand());
        // The column with the expanders is listed but cannot be hidden from this menu.
        if (each->IsExpansionColumn()) item->SetIsEnabled(false);
        menu->Items().Add(item);
    }
    return menu->Items().Count() > 0 ? menu : nullptr;
}

}  // namespace veltramond::grids
