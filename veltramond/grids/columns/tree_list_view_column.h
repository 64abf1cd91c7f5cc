#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/elements/grid_length.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/data/event_args.h"
#include "veltramond/ui/input/delegate_command.h"

#include <optional>
#include <string>

namespace veltramond::grids {

class TreeListView;

/// What an automatic width makes room for.
enum class TreeListViewColumnAutoWidthMode { Both = 0, HeaderOnly = 1, ItemsOnly = 2 };
enum class ColumnSortDirection { Ascending = 0, Descending = 1 };

/// One column of a tree list view: what its header and cells look like, and how wide they are. All rows take their widths
/// from here. The sort direction only shows a sign: nothing sorts the rows.
class TreeListViewColumn : public platform::DependencyObject {
    CLASS(TreeListViewColumn, platform::DependencyObject)
public:
    // Header
    PROPERTY(Value, Header)
    /// Names the column where its header cannot: in menus.
    PROPERTY(std::u16string, Title)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, HeaderTemplateSelector)
    PROPERTY(Ref<const platform::Style>, HeaderContainerStyle)
    PROPERTY(platform::HorizontalAlignment, HeaderHorizontalAlignment)
    PROPERTY(platform::Thickness, HeaderCellBorderThickness)
    PROPERTY(platform::Thickness, HeaderCellPadding)
    PROPERTY(std::optional<ColumnSortDirection>, SortDirection)

    // Cells
    PROPERTY(Ref<platform::DataTemplate>, CellTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, CellTemplateSelector)
    PROPERTY(Ref<const platform::Style>, CellContainerStyle)
    PROPERTY(platform::HorizontalAlignment, CellHorizontalAlignment)
    PROPERTY(platform::VerticalAlignment, CellVerticalAlignment)
    PROPERTY(platform::Thickness, CellBorderThickness)
    PROPERTY(platform::Thickness, CellPadding)
    /// Shows a property of each item as text, where there is no template.
    const Ref<const platform::Binding>& DisplayMemberBinding() const { return displayMemberBinding; }
    void SetDisplayMemberBinding(Ref<const platform::Binding> value);

    // Width
    PROPERTY(platform::GridLength, Width)
    PROPERTY(double, MinWidth)
    /// NaN for any width.
    PROPERTY(double, MaxWidth)
    PROPERTY(TreeListViewColumnAutoWidthMode, AutoWidthMode)
    READ_ONLY_PROPERTY(double, ActualWidth)
    double MinWidthResolved() const;
    double MaxWidthResolved() const;
    /// As wide as what it shows now; from then on fixed.
    void SizeToFit();

    // What users may do. Without a value, the list decides.
    PROPERTY(std::optional<bool>, CanReorder)
    PROPERTY(std::optional<bool>, CanResize)
    PROPERTY(std::optional<bool>, CanToggleVisibility)
    bool CanReorderResolved() const;
    bool CanToggleVisibilityResolved() const;
    PROPERTY(bool, IsVisible)
    READ_ONLY_PROPERTY(bool, IsFrozen)
    READ_ONLY_PROPERTY(bool, IsResizeGripperEnabled)

    /// -1 outside a list.
    int Index() const;
    bool IsExpansionColumn() const;
    std::optional<std::u16string> TitleResolved() const;
    const Ref<ui::DelegateCommand>& SizeToFitCommand() const { return sizeToFitCommand; }
    const Ref<ui::DelegateCommand>& ToggleVisibilityCommand() const { return toggleVisibilityCommand; }

    // For the list and its rows
    Ref<TreeListView> Owner() const { return owner.lock(); }
    void SetOwner(const Ref<TreeListView>& value);
    /// A header or cell would like to be this wide.
    void EnsureDesiredWidth(bool isHeader, double width);
    /// Ignores what is no width.
    void SetActualWidth(double value);
    void SetIsFrozen(bool value) { SetValue(IsFrozenProperty(), value); }
    void UpdateIsResizeGripperEnabled();
    /// Whether the width is to be fixed after the next layout.
    bool IsSizingToFit() const { return isSizingToFit; }
    void EndSizingToFit();
    void ForgetDesiredWidths();

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    double DesiredWidth() const;
    void UpdateResolvedWidths();
    void OnWidthChanged();
    bool Resolve(std::optional<bool> own, bool (TreeListView::*ofList)() const) const;

    WeakRef<TreeListView> owner;
    Ref<const platform::Binding> displayMemberBinding;
    // -1 before the next layout has told them.
    double desiredHeaderWidth = -1;
    double desiredItemsWidth = -1;
    bool isSizingToFit = false;
    Ref<ui::DelegateCommand> sizeToFitCommand;
    Ref<ui::DelegateCommand> toggleVisibilityCommand;
};

struct TreeListViewColumnEventArgs : ui::CancelableEventArgs {
    explicit TreeListViewColumnEventArgs(Ref<TreeListViewColumn> column) : column(std::move(column)) {}
    const Ref<TreeListViewColumn> column;
};

/// Handlers may change the menu, or put another one in.
struct TreeListViewColumnMenuEventArgs : TreeListViewColumnEventArgs {
    using TreeListViewColumnEventArgs::TreeListViewColumnEventArgs;
    Ref<platform::MenuFlyout> menu;
};

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::TreeListViewColumnAutoWidthMode, u"TreeListViewColumnAutoWidthMode", {u"Both", 0},
            {u"HeaderOnly", 1}, {u"ItemsOnly", 2})
ENUMERATION(veltramond::grids::ColumnSortDirection, u"ColumnSortDirection", {u"Ascending", 0}, {u"Descending", 1})
