/*
 * Holds the settings of one column and works out its ActualWidth from them. Headers and rows
 * report the widths they would like through EnsureDesiredWidth; fixed and automatic widths are
 * resolved from these here, while star widths in a list are set from outside through
 * SetActualWidth. Property changes are passed to the owning list, which is held weakly and may be
 * absent. SizeToFit makes the width automatic for one layout, and EndSizingToFit then fixes the
 * result.
 */
#include "veltramond/grids/columns/tree_list_view_column.h"

#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <cmath>

namespace veltramond::grids {

using platform::Affects;
using platform::GridLength;
using platform::Thickness;
using Mode = TreeListViewColumnAutoWidthMode;

namespace {
constexpr Thickness DefaultCellPadding{7, 2, 7, 2};
}

// CanReorder, CanResize and CanToggleVisibility start without a value, which means that the list
// decides.
DEFINE_PROPERTY(TreeListViewColumn, Header, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, Title, {})
DEFINE_PROPERTY(TreeListViewColumn, HeaderTemplate, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, HeaderTemplateSelector, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, HeaderContainerStyle, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, HeaderHorizontalAlignment, platform::HorizontalAlignment::Left)
DEFINE_PROPERTY(TreeListViewColumn, HeaderCellBorderThickness, Thickness(0, 0, 1, 1))
DEFINE_PROPERTY(TreeListViewColumn, HeaderCellPadding, DefaultCellPadding)
DEFINE_PROPERTY(TreeListViewColumn, SortDirection, std::nullopt)
DEFINE_PROPERTY(TreeListViewColumn, CellTemplate, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, CellTemplateSelector, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, CellContainerStyle, nullptr)
DEFINE_PROPERTY(TreeListViewColumn, CellHorizontalAlignment, platform::HorizontalAlignment::Stretch)
DEFINE_PROPERTY(TreeListViewColumn, CellVerticalAlignment, platform::VerticalAlignment::Center)
DEFINE_PROPERTY(TreeListViewColumn, CellBorderThickness, {})
DEFINE_PROPERTY(TreeListViewColumn, CellPadding, DefaultCellPadding)
DEFINE_PROPERTY(TreeListViewColumn, Width, GridLength::Auto(), Affects::Nothing, &TreeListViewColumn::OnWidthChanged)
DEFINE_PROPERTY(TreeListViewColumn, MinWidth, 30.0, Affects::Nothing, &TreeListViewColumn::UpdateResolvedWidths)
DEFINE_PROPERTY(TreeListViewColumn, MaxWidth, platform::Auto, Affects::Nothing, &TreeListViewColumn::UpdateResolvedWidths)
DEFINE_PROPERTY(TreeListViewColumn, AutoWidthMode, Mode::Both, Affects::Nothing, &TreeListViewColumn::ForgetDesiredWidths)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumn, ActualWidth, 0.0)
DEFINE_PROPERTY(TreeListViewColumn, CanReorder, std::nullopt)
DEFINE_PROPERTY(TreeListViewColumn, CanResize, std::nullopt, Affects::Nothing,
                &TreeListViewColumn::UpdateIsResizeGripperEnabled)
DEFINE_PROPERTY(TreeListViewColumn, CanToggleVisibility, std::nullopt)
DEFINE_PROPERTY(TreeListViewColumn, IsVisible, true)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumn, IsFrozen, false)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumn, IsResizeGripperEnabled, true)

void TreeListViewColumn::OnConstructed() {
    DependencyObject::OnConstructed();
    sizeToFitCommand = Make<ui::DelegateCommand>(RefTo(this), [this](auto&) { SizeToFit(); });
    toggleVisibilityCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](auto&) { ChangeValue(IsVisibleProperty(), !IsVisible()); },
        [this](auto&) { return CanToggleVisibilityResolved(); });
}

void TreeListViewColumn::OnPropertyChanged(const platform::PropertyChange& change) {
    DependencyObject::OnPropertyChanged(change);
    // Includes the read-only properties set in this class, so a new ActualWidth reaches the list
    // by this way too.
    if (auto list = owner.lock()) list->OnColumnPropertyChanged(*this, change.property);
}

void TreeListViewColumn::SetDisplayMemberBinding(Ref<const platform::Binding> value) {
    if (std::exchange(displayMemberBinding, value) == value) return;
    // The binding is no dependency property, so nothing would be reported by itself. It decides
    // what cells show, as a template does, and is therefore announced as a change of CellTemplate.
    if (auto list = owner.lock()) list->OnColumnPropertyChanged(*this, CellTemplateProperty());
}

void TreeListViewColumn::SetOwner(const Ref<TreeListView>& value) {
    owner = value;
    // Whether a column may be resized can depend on the list, so a new owner or none calls for a
    // new answer.
    UpdateIsResizeGripperEnabled();
}

int TreeListViewColumn::Index() const {
    auto list = owner.lock();
    return list ? list->Columns().IndexOf(*this) : -1;
}

bool TreeListViewColumn::IsExpansionColumn() const {
    auto list = owner.lock();
    return list && Index() == list->ExpansionColumnIndex();
}

std::optional<std::u16string> TreeListViewColumn::TitleResolved() const {
    // Title goes first, then a Header that is a plain string. Any other header gives no title.
    if (!Title().empty()) return Title();
    Value header = Header();
    return header.Is<std::u16string>() ? std::optional(header.As<std::u16string>()) : std::nullopt;
}

// --- What users may do

bool TreeListViewColumn::Resolve(std::optional<bool> own, bool (TreeListView::*ofList)() const) const {
    auto list = owner.lock();
    // The column's own setting wins, even if it is false. Without one the list is asked, and
    // without a list the answer is no.
    return own ? *own : list && (list.get()->*ofList)();
}

bool TreeListViewColumn::CanReorderResolved() const {
    return Resolve(CanReorder(), &TreeListView::CanColumnsReorder);
}

bool TreeListViewColumn::CanToggleVisibilityResolved() const {
    return Resolve(CanToggleVisibility(), &TreeListView::CanColumnsToggleVisibility);
}

void TreeListViewColumn::UpdateIsResizeGripperEnabled() {
    auto list = owner.lock();
    bool canResize = Resolve(CanResize(), &TreeListView::CanColumnsResize);
    // A share can only grow at the cost of the next one.
    bool hasRoom = !Width().IsStar() || (list && list->GetNextVisibleStarColumn(*this));
    // Of two star columns side by side, the last has no gripper, as no visible star column follows
    // it. Columns with other widths need no such neighbour.
    SetValue(IsResizeGripperEnabledProperty(), canResize && hasRoom);
}

// --- Width

double TreeListViewColumn::MinWidthResolved() const {
    double width = MinWidth();
    // Negative, infinite and undefined values count as no minimum.
    return std::isfinite(width) && width > 0 ? width : 0;
}

double TreeListViewColumn::MaxWidthResolved() const {
    double width = MaxWidth();
    // An undefined value means no limit. The result is never below the minimum: a MaxWidth of 20
    // with a MinWidth of 30 gives 30. UpdateStarWidths relies on this, since std::clamp needs its
    // bounds in order.
    return std::isnan(width) || width == -platform::Infinity ? platform::Infinity : std::max(width, MinWidthResolved());
}

double TreeListViewColumn::DesiredWidth() const {
    auto mode = AutoWidthMode();
    // Widths not yet measured are -1; the 0.0 keeps that from getting out.
    return std::max(
        {mode == Mode::ItemsOnly ? 0 : desiredHeaderWidth, mode == Mode::HeaderOnly ? 0 : desiredItemsWidth, 0.0});
}

void TreeListViewColumn::EnsureDesiredWidth(bool isHeader, double width) {
    auto& known = isHeader ? desiredHeaderWidth : desiredItemsWidth;
    // Rows that come into view only ever make the column wider, or it would jump while somebody scrolls.
    if (isHeader ? known == width : known >= width) return;
    known = width;
    if (Width().IsAuto()) UpdateResolvedWidths();
}

void TreeListViewColumn::UpdateResolvedWidths() {
    // Shares are dealt out by the list.
    if (Width().IsStar() && owner.lock()) return;
    // Content rarely ends on a whole pixel.
    double width = Width().IsAbsolute() ? Width().Value() : std::ceil(DesiredWidth());
    // An automatic column whose content wants 61.2 becomes 62 wide. The minimum is applied last
    // and so wins over the maximum.
    SetActualWidth(std::max(MinWidthResolved(), std::min(MaxWidthResolved(), width)));
}

void TreeListViewColumn::SetActualWidth(double value) {
    // Undefined, infinite and negative widths are dropped, and the former one stays.
    if (std::isfinite(value) && value >= 0) SetValue(ActualWidthProperty(), value);
}

void TreeListViewColumn::ForgetDesiredWidths() {
    // Below any real width, so that the next measurement counts as news even if it is 0.
    desiredHeaderWidth = desiredItemsWidth = -1;
    // The next layout decides about an automatic width.
    auto list = owner.lock();
    // Resolving an automatic width right now would shrink the column to its minimum until the next
    // measurement. Other widths do not wait for content and are resolved at once.
    list&& Width().IsAuto() ? list->LayOutRowsAgain() : UpdateResolvedWidths();
}

void TreeListViewColumn::OnWidthChanged() {
    ForgetDesiredWidths();
    if (auto list = owner.lock()) {
        // Turning into a share, or ceasing to be one, can give or take the gripper of a column
        // further left, so the list updates all of them.
        list->UpdateColumnIsResizeGripperEnabled();
    } else {
        UpdateIsResizeGripperEnabled();
    }
}

void TreeListViewColumn::SizeToFit() {
    // Set before the width changes, so that the layout this brings about finds the mark in
    // TreeListView::ArrangeOverride.
    isSizingToFit = true;
    if (Width().IsAuto()) {
        // A width that is automatic already would not change, and OnWidthChanged could not be
        // counted on to forget the old measurements.
        ForgetDesiredWidths();
    } else {
        ChangeValue(WidthProperty(), GridLength::Auto());
    }
    // Asked for explicitly, as the list ends the sizing while it arranges.
    if (auto list = owner.lock()) list->InvalidateArrange();
}

void TreeListViewColumn::EndSizingToFit() {
    isSizingToFit = false;
    // From here on the width is fixed, so wider rows that scroll into view no longer stretch the
    // column.
    ChangeValue(WidthProperty(), GridLength(ActualWidth()));
}

}  // namespace veltramond::grids
