/*
 * Lays out the cells of a tree list's rows, for items and headers alike. The common base keeps an
 * element for each visible column, measures fixed and automatic widths before star widths, and
 * places the cells with regard to scrolling and frozen columns. Widths are kept in the columns,
 * which is how the rows come to agree on them. Item rows add the content, the indentation and the
 * expander. The header row adds the padding behind the last column and the dragging of a header,
 * from NotifyDragStarted over NotifyDragMove to NotifyDragStopped.
 */
#include "veltramond/grids/columns/row_panels.h"

#include "veltramond/grids/columns/column_header.h"
#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/grids/columns/tree_list_view_item.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <cmath>

namespace veltramond::grids {

using platform::Control;
using platform::DependencyProperty;
using platform::FrameworkElement;

// --- Cells

void TreeListViewRowPanelBase::SetOwner(const Ref<TreeListView>& value) {
    // The same owner is accepted again while there are no cells, so a row that got its list before
    // the columns came can still be filled.
    if (owner.lock() == value && !cells.empty()) return;
    owner = value;
    UpdateCells();
}

Ref<Control> TreeListViewRowPanelBase::CellOf(const TreeListViewColumn& column) const {
    auto cell = std::ranges::find_if(cells, [&](const Cell& each) { return each.column.get() == &column; });
    return cell == cells.end() ? nullptr : cell->element;
}

void TreeListViewRowPanelBase::UpdateCells() {
    // With columns A, B and C and B now hidden, A and C keep their elements and B's is removed
    // below. Shown again, B gets a new one.
    auto former = std::exchange(cells, {});
    auto* list = Owner();
    // Cells go with their columns, wherever these stand now.
    if (list) {
        for (const auto& column : list->Columns()) {
            auto known = std::ranges::find(former, column, &Cell::column);
            auto element = known == former.end() ? nullptr : known->element;
            if (column->IsVisible() && !element) {
                element = CreateCellElement(column);
                Children().Add(element);
            }
            // Follows the order of the columns, while new children are added at the end. Layout
            // must therefore go by the cells, not by Children.
            if (column->IsVisible()) cells.push_back({column, element});
        }
    }
    for (const auto& cell : former) {
        // Looks at former cells only, so children that aren't cells, such as the expander or the
        // padding header, stay.
        if (std::ranges::find(cells, cell.element, &Cell::element) == cells.end()) Children().Remove(*cell.element);
    }
    InvalidateMeasure();
}

void TreeListViewRowPanelBase::OnColumnPropertyChanged(const TreeListViewColumn& column,
                                                       const DependencyProperty& property) {
    using Column = TreeListViewColumn;
    // Visibility changes which cells there are. Widths and freezing just need another layout, and
    // other properties are copied to the cell first.
    if (property == Column::IsVisibleProperty()) return UpdateCells();
    bool isLayoutOnly = property == Column::ActualWidthProperty() || property == Column::WidthProperty() ||
                        property == Column::AutoWidthModeProperty() || property == Column::IsFrozenProperty();
    if (auto element = isLayoutOnly ? nullptr : CellOf(column)) UpdateCell(*element, column);
    InvalidateMeasure();
}

// --- Layout

Size TreeListViewRowPanelBase::MeasureColumns(Size available) {
    auto* list = Owner();
    if (!list) return {};
    double height = 0;
    auto measure = [&](const Cell& cell, double width) {
        cell.element->Measure({width, available.height});
        height = std::max(height, cell.element->DesiredSize().height);
    };
    using Mode = TreeListViewColumnAutoWidthMode;
    for (const auto& cell : cells) {
        auto& column = *cell.column;
        if (column.Width().IsStar()) continue;
        // The mode in which this kind of row has no say in the width. In HeaderOnly a header is
        // free to ask for what it wants, while an item's cell is measured at the width the column
        // has.
        auto otherMode = IsHeader() ? Mode::ItemsOnly : Mode::HeaderOnly;
        bool isFree = column.Width().IsAuto() && column.AutoWidthMode() != otherMode;
        measure(cell, isFree ? column.MaxWidthResolved() : column.ActualWidth());
        if (isFree) column.EnsureDesiredWidth(IsHeader(), cell.element->DesiredSize().width);
    }
    // Star widths depend on the other columns, so those are measured first. The total is added up
    // after this call, with the new star widths.
    list->UpdateStarWidths(available.width);
    double total = 0;
    for (const auto& cell : cells) {
        if (cell.column->Width().IsStar()) measure(cell, cell.column->ActualWidth());
        total += cell.column->ActualWidth();
    }
    return {total, height};
}

double TreeListViewRowPanelBase::ArrangeColumns(Size finalSize) {
    auto* list = Owner();
    double offset = list ? list->HorizontalOffset() : 0;
    double frozenWidth = list ? list->FrozenColumnsWidth() : 0;
    // Take a frozen column of 100 and another of 200, scrolled by 50. Headers start at -50, so the
    // frozen one stands at -50 + 0 + 50 = 0 and the other at -50 + 100 = 50. Of the latter 100 -
    // (100 - 50) = 50 are covered, so its clip shows it from 100 on. In item rows the start is 0
    // and the cells stand at 50 and 100, the same picture in content that is scrolled by 50.
    double start = IsHeader() ? -offset : 0;
    double x = 0;
    for (const auto& cell : cells) {
        double width = cell.column->ActualWidth();
        // The part of the cell that has slid below the frozen ones.
        double covered = cell.column->IsFrozen() ? 0 : std::max(0.0, frozenWidth - (x - offset));
        bool isClipped = frozenWidth > 0 && covered > 0;
        double place = start + x + (cell.column->IsFrozen() ? offset : 0);
        cell.element->Arrange({place, 0, width, finalSize.height});
        if (isClipped) {
            // A cell that is covered entirely gets a clip without width.
            cell.element->SetClip(Make<platform::RectangleGeometry>(
                Rect(std::min(covered, width), 0, std::max(0.0, width - covered), finalSize.height)));
        } else if (cell.element->Clip()) {
            cell.element->SetClip(nullptr);
        }
        OnCellArranged(*cell.column, place, isClipped ? covered : 0, finalSize.height);
        x += width;
    }
    totalVisibleColumnWidth = x;
    return start + x;
}

// --- Rows of items

DEFINE_SHARED_PROPERTY(TreeListViewItemRowPanel, Foreground, Control)

void TreeListViewItemRowPanel::OnConstructed() {
    TreeListViewRowPanelBase::OnConstructed();
    dataContextChanged = DataContextChanged().Subscribe([this](auto&, auto&) { UpdateAllCellElementContent(); });
}

Ref<Control> TreeListViewItemRowPanel::CreateCellElement(const Ref<TreeListViewColumn>& column) {
    auto cell = Make<TreeListViewItemCell>();
    cell->SetColumn(column);
    cell->SetTabNavigation(platform::KeyboardNavigationMode::Local);
    // Sets the template and its selector before the content arrives, which is then shown by the
    // right one at once.
    UpdateCell(*cell, *column);
    FillCell(*cell, *column);
    return cell;
}

void TreeListViewItemRowPanel::UpdateCell(Control& element, const TreeListViewColumn& column) {
    auto& cell = static_cast<TreeListViewItemCell&>(element);
    auto style = column.CellContainerStyle();
    style ? cell.SetStyle(style) : cell.ClearValue(FrameworkElement::StyleProperty());
    cell.SetBorderThickness(column.CellBorderThickness());
    cell.SetHorizontalContentAlignment(column.CellHorizontalAlignment());
    cell.SetVerticalContentAlignment(column.CellVerticalAlignment());
    cell.SetIsResizeGripperEnabled(column.IsResizeGripperEnabled());
    cell.SetContentTemplateSelector(column.CellTemplateSelector());
    cell.SetContentTemplate(column.CellTemplate());
    auto padding = column.CellPadding();
    // The indentation is kept in the cell and added again here, or a new padding of the column
    // would drop it.
    padding.left += cell.IndentAmount();
    cell.SetPadding(padding);
}

void TreeListViewItemRowPanel::OnColumnPropertyChanged(const TreeListViewColumn& column,
                                                       const DependencyProperty& property) {
    TreeListViewRowPanelBase::OnColumnPropertyChanged(column, property);
    // Also told of another binding for the text.
    auto cell = property == TreeListViewColumn::CellTemplateProperty() ? CellOf(column) : nullptr;
    if (cell) FillCell(static_cast<TreeListViewItemCell&>(*cell), column);
}

void TreeListViewItemRowPanel::ChooseCellTemplateAgain(const TreeListViewColumn& column) {
    auto cell = CellOf(column);
    if (!cell) return;
    auto& shown = static_cast<TreeListViewItemCell&>(*cell);
    // Setting the item that is already there would be no change, and the selector wouldn't be
    // asked again.
    shown.SetContent(nullptr);
    FillCell(shown, column);
}

void TreeListViewItemRowPanel::FillCell(TreeListViewItemCell& cell, const TreeListViewColumn& column) {
    if (!column.DisplayMemberBinding()) return cell.SetContent(DataContext());
    auto text = Make<platform::TextBlock>();
    text->SetTextTrimming(platform::TextTrimming::CharacterEllipsis);
    text->SetVerticalAlignment(platform::VerticalAlignment::Center);
    // The column's binding serves all its cells; the item it reads comes from the text's own data
    // context.
    text->SetDataContext(DataContext());
    text->SetBinding(platform::TextBlock::TextProperty(), column.DisplayMemberBinding());
    cell.SetContent(text);
}

void TreeListViewItemRowPanel::UpdateAllCellElementContent() {
    Value data = DataContext();
    for (const auto& [column, element] : Cells()) {
        auto& cell = static_cast<TreeListViewItemCell&>(*element);
        // A text that is already there just gets the new item and keeps its binding. Other content
        // is set anew by FillCell.
        auto text = column->DisplayMemberBinding() ? base::As<platform::TextBlock>(cell.Content().Object()) : nullptr;
        text ? text->SetDataContext(data) : FillCell(cell, *column);
    }
}

void TreeListViewItemRowPanel::FindParts() {
    if (expander) return;
    for (const auto& child : Children()) {
        auto element = base::As<FrameworkElement>(child);
        if (element && element->Name() == u"PART_ExpanderButton") expander = element;
        bool isIndicator =
            element && (element->Name() == u"PART_IndentIndicator" || element->Name() == u"PART_TreeLineDecorator");
        if (isIndicator) indentIndicator = element;
    }
}

double TreeListViewItemRowPanel::Indent() const {
    constexpr double ExpansionButtonIndent = 2;
    auto* row = platform::VisualTreeHelper::GetAncestor<TreeListViewItem>(*this);
    double indent = row ? row->IndentAmount() : 0;
    // An indentation of 16 becomes 18. Without an expander, or in a row that isn't indented, it is
    // 0 and the column's padding stands alone. FindParts must have run before.
    return expander && indent > 0 ? indent + ExpansionButtonIndent : 0;
}

Size TreeListViewItemRowPanel::MeasureOverride(Size available) {
    FindParts();
    if (expander) expander->Measure({platform::Infinity, available.height});
    if (indentIndicator) indentIndicator->Measure({Indent(), available.height});
    for (const auto& [column, element] : Cells()) {
        auto& cell = static_cast<TreeListViewItemCell&>(*element);
        // The cell's own padding keeps the text away from the expander.
        double indent = column->IsExpansionColumn() ? std::max(0.0, Indent() - column->CellPadding().left) : 0;
        // A new padding asks for another layout, so it is set only where the indentation differs.
        // A column that is no longer the expansion column gets 0 and loses its indentation here.
        if (cell.IndentAmount() == indent) continue;
        cell.SetIndentAmount(indent);
        auto padding = column->CellPadding();
        // With Indent() at 34 and a padding of 8 the cell gets 26 more, so the padding becomes 34,
        // which is where the expander ends.
        padding.left += indent;
        cell.SetPadding(padding);
    }
    Size size = MeasureColumns(available);
    return {size.width, std::ceil(size.height)};
}

Size TreeListViewItemRowPanel::ArrangeOverride(Size finalSize) {
    // OnCellArranged sets it while ArrangeColumns runs, if it meets the expansion column.
    isExpanderPlaced = false;
    ArrangeColumns(finalSize);
    // There is nowhere to stand in a hidden column.
    if (expander && !isExpanderPlaced) expander->Arrange({0, 0, 0, 0});
    return finalSize;
}

void TreeListViewItemRowPanel::OnCellArranged(const TreeListViewColumn& column, double x, double clip, double height) {
    if (!column.IsExpansionColumn()) return;
    isExpanderPlaced = true;
    double indent = Indent();
    if (indentIndicator) indentIndicator->Arrange({x, 0, indent, height});
    if (!expander) return;
    double width = expander->DesiredSize().width;
    // The expander's right edge lies at the end of the indentation. With an indentation of 34 and
    // a width of 16 it begins at 18. If frozen columns cover 25 of the cell, the clip runs from 25
    // - 18 = 7 to 16. In a column only 30 wide and not covered, it runs from 0 to 30 - 18 = 12.
    double offset = indent - width;
    expander->Arrange({x + offset, 0, width, height});
    bool isCut = clip > offset || offset + width > column.ActualWidth();
    double right = std::min(width, column.ActualWidth() - offset);
    double left = std::max(0.0, clip - offset);
    expander->SetClip(isCut ? Make<platform::RectangleGeometry>(Rect(left, 0, std::max(0.0, right - left), height))
                            : nullptr);
}

Size TreeListViewRowsPanel::MeasureOverride(Size available) {
    Size size = platform::RowsPanel::MeasureOverride(available);
    auto* list = base::As<TreeListView>(Owner());
    // The columns give the width, up to what is available, so it doesn't depend on which rows are
    // there.
    return {list ? std::min(list->TotalColumnWidth(), available.width) : size.width, size.height};
}

// --- Headers

Ref<Control> TreeListViewHeaderRowPanel::CreateCellElement(const Ref<TreeListViewColumn>& column) {
    auto header = Make<TreeListViewColumnHeader>();
    header->SetColumn(column);
    UpdateCell(*header, *column);
    return header;
}

void TreeListViewHeaderRowPanel::UpdateCell(Control& element, const TreeListViewColumn& column) {
    static_cast<TreeListViewColumnHeader&>(element).ShowColumn(column);
}

Size TreeListViewHeaderRowPanel::MeasureOverride(Size available) {
    auto* list = platform::VisualTreeHelper::GetAncestor<TreeListView>(*this);
    // The list is looked up before MeasureColumns, which returns nothing without an owner. Once it
    // is the owner, this is skipped.
    if (list && list != Owner()) {
        SetOwner(RefTo(list));
        list->SetHeaderRow(*this);
    }
    if (!paddingHeader) {
        for (const auto& child : Children()) {
            auto header = base::As<TreeListViewColumnHeader>(child);
            if (header && header->Name() == u"PART_PaddingColumnHeader") paddingHeader = header;
        }
    }
    Size size = MeasureColumns(available);
    if (ghost) ghost->Measure({dragColumn->ActualWidth(), available.height});
    if (!paddingHeader) return size;
    // With 1,000 available and 700 taken, the padding gets 300. An unlimited width has no rest
    // that could be measured, so it gets 0.
    double rest = std::isfinite(available.width) ? std::max(0.0, available.width - size.width) : 0;
    paddingHeader->Measure({rest, available.height});
    return {size.width + paddingHeader->DesiredSize().width, std::max(size.height, paddingHeader->DesiredSize().height)};
}

Size TreeListViewHeaderRowPanel::ArrangeOverride(Size finalSize) {
    double end = ArrangeColumns(finalSize);
    if (paddingHeader) paddingHeader->Arrange({end, 0, std::max(0.0, finalSize.width - end), finalSize.height});
    if (ghost) ghost->Arrange({dragX, 0, dragColumn->ActualWidth(), finalSize.height});
    if (auto* list = Owner()) list->UpdateColumnHeaderHeight(finalSize.height);
    return finalSize;
}

// --- Dragging a header

void TreeListViewHeaderRowPanel::NotifyDragStarted(TreeListViewColumnHeader& header, double x, double offset) {
    // Ends a drag that is still going on, and does nothing without one.
    NotifyDragStopped(true);
    dragColumn = header.Column();
    dragOffset = offset;
    ghost = Make<TreeListViewColumnHeader>();
    ghost->ShowColumn(*dragColumn);
    // An element can only stand in one place.
    if (base::As<platform::UIElement>(dragColumn->Header().Object())) {
        ghost->SetContent(dragColumn->TitleResolved().value_or(u""));
    }
    ghost->SetIsHitTestVisible(false);
    ghost->SetOpacity(0.4);
    // A child but not a cell, so it has no place among the columns and isn't considered as a
    // target. While it exists dragColumn is set, which measuring and arranging rely on.
    Children().Add(ghost);
    NotifyDragMove(x);
}

void TreeListViewHeaderRowPanel::NotifyDragMove(double x) {
    if (!ghost) return;
    auto* list = Owner();
    double end = TotalVisibleColumnWidth() - (list ? list->HorizontalOffset() : 0);
    // Keeps the ghost within the columns. If they end at 500 and it is 100 wide, x = 470 with an
    // offset of 20 would give 450 and becomes 400. The max is applied last, so 0 holds even where
    // the end is less than the width.
    dragX = std::max(0.0, std::min(end - dragColumn->ActualWidth(), x - dragOffset));
    InvalidateMeasure();

    // The first header that reaches so far: frozen ones come first, and lie above those that have slid below them.
    int count = static_cast<int>(Cells().size());
    int target = count - 1;
    auto area = TreeItemDropArea::After;
    for (int i = count - 1; i >= 0; --i) {
        auto& header = static_cast<TreeListViewColumnHeader&>(*Cells()[i].element);
        header.SetDropIndicatorArea(TreeItemDropArea::None);
        Rect bounds = header.TransformToVisual(this).TransformBounds(Rect({}, header.RenderSize()));
        // Going from right to left, the leftmost match is the one that stays. With three headers
        // of 100, x = 130 lies in the left half of the second, so the target is after the first.
        // 170 gives after the second, and 30 gives -1, which becomes before the first.
        if (x < bounds.x + bounds.width) target = x < bounds.x + bounds.width / 2 ? i - 1 : i;
    }
    if (target < 0) {
        target = 0;
        area = TreeItemDropArea::Before;
    }
    // The target is 0 by now even without cells, so this must come before the access.
    if (Cells().empty()) return;
    auto& header = static_cast<TreeListViewColumnHeader&>(*Cells()[target].element);
    header.SetDropIndicatorArea(area);
    // These indexes count hidden columns too, unlike the cells. In A, B, C, D, dropping A after C
    // gives 2 + 1 = 3, but taking A out moves the others down, so it becomes 2. A dropped after
    // itself gives 1, then 0, which is where it stands: no move, kept as -1.
    int from = dragColumn->Index();
    int to = header.Column()->Index() + (area == TreeItemDropArea::After ? 1 : 0);
    if (to > from) --to;
    dropColumnIndex = to == from ? -1 : to;
}

void TreeListViewHeaderRowPanel::NotifyDragStopped(bool isCanceled) {
    if (!ghost) return;
    for (const auto& cell : Cells()) {
        static_cast<TreeListViewColumnHeader&>(*cell.element).SetDropIndicatorArea(TreeItemDropArea::None);
    }
    Children().Remove(*ghost);
    ghost = nullptr;
    // The drag is forgotten before the column moves, so whatever the move sets off finds none in
    // progress.
    auto column = std::exchange(dragColumn, nullptr);
    int target = std::exchange(dropColumnIndex, -1);
    auto* list = Owner();
    if (isCanceled || target < 0 || !list || column->Index() < 0) return;
    // Others may have gone meanwhile.
    list->MoveColumn(column->Index(), std::min(target, list->Columns().Count() - 1));
}

}  // namespace veltramond::grids
