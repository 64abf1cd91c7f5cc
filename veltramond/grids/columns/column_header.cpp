/*
 * Turns pointer input on a column's header into taps, drags and menus, and on the gripper at its
 * edge into a new width. A press records where it began, a move that goes far enough makes it a
 * drag, which the row of headers carries out, and the release or the loss of the capture ends it.
 * A gripper marks its press as handled, which keeps the header around it from starting a press
 * too. Most looks follow from properties, whose changes go through OnPropertyChanged to the visual
 * states.
 */
#include "veltramond/grids/columns/column_header.h"

#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"
#include "veltramond/ui/input/input_event_args.h"

namespace veltramond::grids {

using platform::VisualStateManager;
using platform::VisualTreeHelper;
using Role = TreeListViewColumnHeaderRole;

DEFINE_PROPERTY(TreeListViewColumnHeader, Role, Role::Normal)
DEFINE_PROPERTY(TreeListViewColumnHeader, SortDirection, std::nullopt)
DEFINE_PROPERTY(TreeListViewColumnHeader, IsResizeGripperEnabled, false)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumnHeader, DropIndicatorArea, TreeItemDropArea::None)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumnHeader, IsPressed, false)
DEFINE_READ_ONLY_PROPERTY(TreeListViewColumnHeader, IsDragging, false)
DEFINE_PROPERTY(TreeListViewItemCell, IsResizeGripperEnabled, false)

TreeListView* TreeListViewColumnHeader::List() const {
    return VisualTreeHelper::GetAncestor<TreeListView>(*this);
}

// Leaves Column() alone, so the ghost of a drag can look like a column's header without being
// given the column.
void TreeListViewColumnHeader::ShowColumn(const TreeListViewColumn& shown) {
    auto style = shown.HeaderContainerStyle();
    // Cleared rather than set to null: a local null would also keep out the style that applies by
    // default.
    style ? SetStyle(style) : ClearValue(StyleProperty());
    SetBorderThickness(shown.HeaderCellBorderThickness());
    SetPadding(shown.HeaderCellPadding());
    SetHorizontalContentAlignment(shown.HeaderHorizontalAlignment());
    SetContentTemplateSelector(shown.HeaderTemplateSelector());
    // The style has one for titles, which are cut off where they don't fit.
    bool isTitle = !shown.HeaderTemplate() && !shown.HeaderTemplateSelector() && shown.Header().Is<std::u16string>();
    // A local value wins over the style's, so the style's template gets through only when this is
    // cleared. A text with a template selector isn't a title here: it gets a local null, and the
    // selector decides.
    isTitle ? ClearValue(ContentTemplateProperty()) : SetContentTemplate(shown.HeaderTemplate());
    // Changes of the column's other properties, such as its padding, lead here too and needn't set
    // the same content again.
    if (Content() != shown.Header()) SetContent(shown.Header());
    SetIsResizeGripperEnabled(shown.IsResizeGripperEnabled());
    SetSortDirection(shown.SortDirection());
}

// --- Looks

void TreeListViewColumnHeader::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    UpdateVisualState(false);
}

void TreeListViewColumnHeader::OnPropertyChanged(const platform::PropertyChange& change) {
    ContentControl::OnPropertyChanged(change);
    const auto& property = change.property;
    // Focus and the pointer being over aren't among these; their handlers update the states
    // themselves.
    bool isShown = property == DropIndicatorAreaProperty() || property == SortDirectionProperty() ||
                   property == IsPressedProperty() || property == IsDraggingProperty() || property == IsEnabledProperty();
    if (isShown) UpdateVisualState(true);
}

void TreeListViewColumnHeader::UpdateVisualState(bool useTransitions) {
    auto show = [&](std::u16string_view state) { VisualStateManager::GoToState(*this, state, useTransitions); };
    bool isNormal = Role() == Role::Normal;
    // The first that applies wins: a header being dragged stays Pressed wherever the pointer is,
    // and padding shows neither Pressed nor PointerOver.
    show(!IsEnabled()                                ? u"Disabled"
         : IsDragging() || (isNormal && IsPressed()) ? u"Pressed"
         : isNormal && isPointerOver                 ? u"PointerOver"
                                                     : u"Normal");
    show(FocusState() == platform::FocusState::Unfocused ? u"Unfocused" : u"Focused");
    auto area = DropIndicatorArea();
    show(area == TreeItemDropArea::Before ? u"Before" : area == TreeItemDropArea::After ? u"After" : u"Off");
    auto direction = SortDirection();
    show(!direction ? u"Unsorted" : *direction == ColumnSortDirection::Ascending ? u"SortAscending" : u"SortDescending");
}

void TreeListViewColumnHeader::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    UpdateVisualState(true);
}

void TreeListViewColumnHeader::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnLostFocus(arguments);
    UpdateVisualState(true);
}

// --- Pointer

void TreeListViewColumnHeader::OnPointerEntered(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerEntered(arguments);
    isPointerOver = true;
    UpdateVisualState(true);
}

void TreeListViewColumnHeader::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerExited(arguments);
    isPointerOver = false;
    UpdateVisualState(true);
}

void TreeListViewColumnHeader::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerPressed(arguments);
    bool isPrimary = ui::InputPointerButtonEventArgs(arguments).IsPrimaryButton();
    if (arguments.Handled() || !IsEnabled() || !isPrimary || Role() != Role::Normal) return;
    arguments.SetHandled(true);
    SetValue(IsPressedProperty(), true);
    CapturePointer(arguments.Pointer());
    if (auto* panel = VisualTreeHelper::GetAncestor<TreeListViewHeaderRowPanel>(*this)) {
        // Without a panel no press is recorded, and so there is neither a drag nor a tap. One
        // place is relative to the row, to measure the drag, the other to the header, so that the
        // ghost stays under the pointer where it was taken.
        press = arguments.GetPosition(panel);
        pressOffset = arguments.GetPosition(this).x;
    }
}

void TreeListViewColumnHeader::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerMoved(arguments);
    auto* panel = press ? VisualTreeHelper::GetAncestor<TreeListViewHeaderRowPanel>(*this) : nullptr;
    if (!panel || !column) return;
    Point location = arguments.GetPosition(panel);
    if (IsDragging()) return panel->NotifyDragMove(location.x);
    bool isTouch = arguments.Pointer().pointerDeviceType == platform::PointerDeviceType::Touch;
    if (!column->CanReorderResolved() || !ui::InputPointerEventArgs::IsDragMove(*press, location, isTouch)) return;
    SetValue(IsDraggingProperty(), true);
    panel->NotifyDragStarted(*this, location.x, pressOffset);
}

void TreeListViewColumnHeader::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerReleased(arguments);
    ui::InputPointerButtonEventArgs released(arguments);
    if (released.ButtonKind() == ui::InputPointerButtonKind::Secondary && !arguments.Handled()) {
        arguments.SetHandled(true);
        return OpenMenu(arguments.GetPosition(this));
    }
    // Moving the column or a handler of the tap may take this header out of its row, so it is kept
    // alive until the end.
    auto self = RefTo(this);
    bool isClick = press && !IsDragging() && released.IsPrimaryButton() && released.IsPositionOver(this);
    auto* panel = IsDragging() ? VisualTreeHelper::GetAncestor<TreeListViewHeaderRowPanel>(*this) : nullptr;
    auto* list = List();
    // Must come before the capture is released: OnPointerCaptureLost then finds no drag and
    // doesn't cancel the one about to be dropped. The click and the panel are determined earlier,
    // as this clears what they depend on.
    EndPress();
    ReleasePointerCaptures();
    if (panel) panel->NotifyDragStopped(false);
    if (isClick && column && list) list->RaiseColumnHeaderTappedEvent(column);
}

void TreeListViewColumnHeader::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerCaptureLost(arguments);
    // A release has cleared IsDragging by now, so a drag found here was interrupted and is
    // canceled without moving the column.
    auto* panel = IsDragging() ? VisualTreeHelper::GetAncestor<TreeListViewHeaderRowPanel>(*this) : nullptr;
    EndPress();
    if (panel) panel->NotifyDragStopped(true);
}

void TreeListViewColumnHeader::EndPress() {
    press.reset();
    SetValue(IsPressedProperty(), false);
    SetValue(IsDraggingProperty(), false);
}

void TreeListViewColumnHeader::OpenMenu(Point location) {
    auto* list = List();
    if (!list) return;
    // The column is null over the padding. Nothing opens if the request comes back canceled or
    // without a menu.
    TreeListViewColumnMenuEventArgs request(column);
    list->RequestColumnHeaderContextMenu(request);
    if (!request.cancel && request.menu) request.menu->ShowAt(*this, location);
}

// --- Gripper

void TreeListViewColumnResizeGripper::OnConstructed() {
    Control::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, ui::Cursors::SizeWE());
}

void TreeListViewColumnResizeGripper::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    auto* header = VisualTreeHelper::GetAncestor<TreeListViewColumnHeader>(*this);
    auto* cell = VisualTreeHelper::GetAncestor<TreeListViewItemCell>(*this);
    // The same gripper serves headers and cells. Outside of both there is no column, and the press
    // is ignored.
    column = header ? header->Column() : cell ? cell->Column() : nullptr;
    auto list = column ? column->Owner() : nullptr;
    if (arguments.Handled() || !list || !ui::InputPointerButtonEventArgs(arguments).IsPrimaryButton()) return;
    arguments.SetHandled(true);
    // Presses on a cell aren't counted, since && skips the rest. A star column isn't fitted, so a
    // second press on it begins a resize like the first.
    bool isDouble = header && presses.Add(arguments, list.get()) > 1;
    if (isDouble && !column->Width().IsStar()) return column->SizeToFit();
    resizing = list->BeginResizing(*column);
    // Measured in the list, as the gripper itself moves with the edge it drags. Pressed at 300 and
    // moved to 340, then to 310, Resize is told 40, then 10: the whole way since the press, not
    // the last step.
    pressX = arguments.GetPosition(list.get()).x;
    CapturePointer(arguments.Pointer());
}

void TreeListViewColumnResizeGripper::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerMoved(arguments);
    // The owner is asked for anew, as the column may have left the list since the press. A resize
    // in progress implies that there is a column.
    auto list = resizing ? column->Owner() : nullptr;
    if (!list) return;
    arguments.SetHandled(true);
    list->Resize(*column, *resizing, arguments.GetPosition(list.get()).x - pressX);
}

void TreeListViewColumnResizeGripper::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerReleased(arguments);
    if (!resizing) return;
    arguments.SetHandled(true);
    resizing.reset();
    ReleasePointerCaptures();
}

void TreeListViewColumnResizeGripper::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerCaptureLost(arguments);
    // Nothing here puts the former width back.
    resizing.reset();
}

}  // namespace veltramond::grids
