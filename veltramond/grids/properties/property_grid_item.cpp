/*
 * Runs a property grid's row and the parts near it: keys and presses that lead into and out of the
 * value cell, the renewed choice of cell looks, the element behind the name and the dragging of
 * the summary's height. The row finds the focused editor by looking inside itself, picks a handler
 * for it by the editor's type and then takes the focus back. FollowLooks stores what the property
 * looks like, and later notices are compared with that. The summary gripper keeps its drag between
 * pointer events in pressY.
 */
#include "veltramond/grids/properties/property_grid_item.h"

#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <cmath>

namespace veltramond::grids {

using platform::FrameworkElement;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using platform::VisualTreeHelper;

DEFINE_PROPERTY(PropertyGridItem, GridLineBrush, nullptr)
DEFINE_PROPERTY(PropertyGridItem, IndentIndicatorBackground, nullptr)
DEFINE_PROPERTY(PropertyGridSummaryContentControl, IsResizable, true)
DEFINE_PROPERTY(PropertyGridSummaryContentControl, CanAutoSize, true)

Ref<PropertyModelBase> PropertyGridItem::Property() const {
    // Null without a tree node and for an item of another kind, such as a category.
    return TreeNode() ? base::As<PropertyModelBase>(TreeNode()->Item().Object()) : nullptr;
}

Ref<platform::Control> PropertyGridItem::GetNameCellControl() const {
    // Null while the row stands in no property grid or has no panel yet; callers have to expect
    // that.
    auto* grid = base::As<PropertyGrid>(Owner());
    return grid && RowPanel() ? RowPanel()->CellOf(*grid->NameColumn()) : nullptr;
}

Ref<platform::Control> PropertyGridItem::GetValueCellControl() const {
    auto* grid = base::As<PropertyGrid>(Owner());
    return grid && RowPanel() ? RowPanel()->CellOf(*grid->ValueColumn()) : nullptr;
}

namespace {

class PropertyGridItemAutomationPeer : public TreeListBoxItemAutomationPeer {
    CLASS(PropertyGridItemAutomationPeer, TreeListBoxItemAutomationPeer)
public:
    explicit PropertyGridItemAutomationPeer(PropertyGridItem& owner)
        : TreeListBoxItemAutomationPeer(owner, u"property grid item") {}

protected:
    std::u16string GetNameCore() const override {
        auto model = Model();
        return model ? model->DisplayName() : TreeListBoxItemAutomationPeer::GetNameCore();
    }
    std::u16string GetItemTypeCore() const override {
        auto model = Model();
        if (base::As<PropertyModelBase>(model)) return u"Property";
        if (base::As<CategoryModel>(model)) return u"Category";
        if (base::As<CategoryEditorModel>(model)) return u"Category Editor";
        return TreeListBoxItemAutomationPeer::GetItemTypeCore();
    }

private:
    Ref<DataModelBase> Model() const {
        // Read anew for each question, so the answer follows the row when it shows another node.
        auto node = Row().TreeNode();
        return node ? base::As<DataModelBase>(node->Item().Object()) : nullptr;
    }
};

}  // namespace

Ref<platform::AutomationPeer> PropertyGridItem::OnCreateAutomationPeer() {
    return Make<PropertyGridItemAutomationPeer>(*this);
}

// --- Looks

void PropertyGridItem::FollowLooks(PropertyModelBase& property) {
    // Both are stored as they are now; OnLooksChanged needs them to tell a real change from a mere
    // notice.
    hasStandardValues = property.HasStandardValues();
    valueType = &property.ValueType();
    looksChanged = property.PropertyChanged().Subscribe([this](Object& model, const base::PropertyChangedEventArgs& change) {
        // A model that the row no longer shows may still send notices; they are dropped here.
        if (Property().get() == &model) OnLooksChanged(*Property(), change.propertyName);
    });
}

void PropertyGridItem::OnLooksChanged(PropertyModelBase& property, std::u16string_view name) {
    auto* grid = base::As<PropertyGrid>(Owner());
    // Notices that come while the grid is choosing an editor are ignored, or they would start
    // another choice in the middle of the first.
    if (!grid || !RowPanel() || grid->IsChoosingEditor()) return;
    if (name == u"NamePropertyEditor") return RowPanel()->ChooseCellTemplateAgain(*grid->NameColumn());
    // Only the step between some and none counts: going from 0 values to 3 chooses again, going
    // from 3 to 5 does not.
    bool isOtherKind = name == u"StandardValues" && hasStandardValues != property.HasStandardValues();
    if (isOtherKind) hasStandardValues = !hasStandardValues;
    // An object may tell of a "PropertyType" that is its own affair.
    bool isOtherType = name == u"ValueType" && valueType != &property.ValueType();
    if (isOtherType) {
        valueType = &property.ValueType();
        // Comes before the cell chooses again below, so that the editor of the old type is not
        // taken once more.
        grid->ForgetChosenEditor(property);
    }
    if (!isOtherKind && !isOtherType && name != u"ValuePropertyEditor") return;
    // The focused editor may vanish with its template, so the row takes the focus before the cell
    // is changed.
    if (FocusedEditor()) Focus(platform::FocusState::Programmatic);
    RowPanel()->ChooseCellTemplateAgain(*grid->ValueColumn());
}

// --- Editing

bool PropertyGridItem::TryMoveFocusIntoValue(std::u16string text) {
    // Gives false when the cell, a tab stop in it or a handler for the type of that stop is
    // lacking. The handler does the actual work and gets the text.
    auto cell = GetValueCellControl();
    auto stop = cell ? ui::VisualTreeHelperExtended::GetFirstTabStopDescendant(*cell) : nullptr;
    const auto* start = stop ? PropertyGrid::StartPropertyValueEditHandlers().GetForType(stop->GetType()) : nullptr;
    return start && (*start)({*this, *stop, std::move(text)});
}

bool PropertyGridItem::TryMoveFocusInsideValue() {
    auto cell = GetValueCellControl();
    bool isBehind = false;
    for (const auto& control :
         cell ? VisualTreeHelper::GetAllDescendants<platform::Control>(*cell) : std::vector<Ref<platform::Control>>()) {
        // The focused control is marked only after this test, so it is not chosen itself. With a
        // focused text box followed by a button, the box sets isBehind and the button gets the
        // focus. False at the end leaves the Tab key to the base class.
        bool isStop = control->IsTabStop() && control->Visibility() == platform::Visibility::Visible;
        if (isBehind && isStop && control->Focus(platform::FocusState::Keyboard)) return true;
        isBehind |= control == platform::FocusManager::GetFocusedElement();
    }
    return false;
}

Ref<FrameworkElement> PropertyGridItem::FocusedEditor() const {
    auto focused = base::As<FrameworkElement>(platform::FocusManager::GetFocusedElement());
    // The row itself does not count: with the focus on it, nothing is being edited.
    bool isInside = focused && focused.get() != this && VisualTreeHelper::IsAncestorOf(*this, *focused);
    return isInside ? focused : nullptr;
}

bool PropertyGridItem::TryCommitPropertyValueEdit() {
    auto editor = FocusedEditor();
    if (!editor) return false;
    // The handler runs while the editor still has the focus. Without a handler the row takes the
    // focus all the same, and that alone counts as done.
    const auto* commit = PropertyGrid::CommitPropertyValueEditHandlers().GetForType(editor->GetType());
    bool isDone = commit && (*commit)({*this, *editor});
    return Focus(platform::FocusState::Keyboard) || isDone;
}

bool PropertyGridItem::TryCancelPropertyValueEdit() {
    auto editor = FocusedEditor();
    if (!editor) return false;
    const auto* cancel = PropertyGrid::CancelPropertyValueEditHandlers().GetForType(editor->GetType());
    bool isDone = cancel && (*cancel)({*this, *editor});
    // Unlike in a commit, moving the focus does not count here: Escape stays unhandled when no
    // handler gave anything up.
    Focus(platform::FocusState::Keyboard);
    return isDone;
}

void PropertyGridItem::OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) {
    TreeListViewItem::OnPreviewKeyDown(arguments);
    // In a row, Enter says that the value is done. A check box would change it.
    bool isEnter = !arguments.Handled() && arguments.Key() == VirtualKey::Enter;
    // The preview comes before the check box gets the key; in OnKeyDown it would be too late.
    if (isEnter && base::As<platform::CheckBox>(FocusedEditor())) arguments.SetHandled(TryCommitPropertyValueEdit());
}

void PropertyGridItem::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    bool isOnRow = !FocusedEditor();
    bool isPlain = ui::Keyboard::ModifierKeys() == VirtualKeyModifiers::None;
    // A category row with the focus on itself is left to the base class, but an editor inside one
    // gets these keys too.
    if (!arguments.Handled() && (Property() || !isOnRow)) {
        auto key = arguments.Key();
        // Returns even when nothing was committed, so the base class does not see this Enter.
        if (key == VirtualKey::Enter) return arguments.SetHandled(TryCommitPropertyValueEdit());
        if (key == VirtualKey::Escape) arguments.SetHandled(TryCancelPropertyValueEdit());
        // Tab with a modifier, such as Shift+Tab, goes on to the base class.
        if (key == VirtualKey::Tab && isPlain) {
            arguments.SetHandled(isOnRow ? TryMoveFocusIntoValue() : TryMoveFocusInsideValue());
        }
    }
    TreeListViewItem::OnKeyDown(arguments);
}

void PropertyGridItem::OnLostFocus(platform::RoutedEventArgs& arguments) {
    TreeListViewItem::OnLostFocus(arguments);
    // From here on the row shows the text of the value instead of what was typed.
    if (auto property = Property()) property->EndTyping();
}

void PropertyGridItem::OnDoublePressed(const ui::InputPointerButtonEventArgs& arguments) {
    auto property = Property();
    auto name = base::As<FrameworkElement>(GetNameCellControl());
    if (property && name && arguments.IsPositionOver(name.get()) && !property->IsReadOnly()) {
        // A double press on the name takes the next standard value; a property without any gets
        // the focus in its editor instead.
        if (property->CycleToNextStandardValue() || TryMoveFocusIntoValue()) return;
    }
    // Nothing to expand, so the base class is not asked. Categories have no property and do reach
    // it.
    if (property && property->Children()->Count() == 0) return;
    TreeListViewItem::OnDoublePressed(arguments);
}

// --- Layout

Size PropertyGridItemRowPanel::MeasureOverride(Size available) {
    for (const auto& child : Children()) {
        auto element = base::As<FrameworkElement>(child);
        // Looked up by name until found, then kept.
        if (!chrome && element && element->Name() == u"PART_Chrome") chrome = element;
    }
    // The base class is not relied on for this child, and an element has to be measured before it
    // is arranged.
    if (chrome) chrome->Measure(available);
    return TreeListViewItemRowPanel::MeasureOverride(available);
}

void PropertyGridItemRowPanel::OnCellArranged(const TreeListViewColumn& column, double x, double clip, double height) {
    TreeListViewItemRowPanel::OnCellArranged(column, x, clip, height);
    auto* grid = base::As<PropertyGrid>(Owner());
    if (!grid || !chrome || &column != grid->NameColumn().get()) return;
    auto border = column.CellBorderThickness();
    // With x 10, a width of 120 and borders of 1 at both sides, it lies at 11 and is 118 wide. A
    // column narrower than its borders gives 0 rather than a negative size.
    chrome->Arrange({x + border.left, border.top, std::max(0.0, column.ActualWidth() - border.left - border.right),
                     std::max(0.0, height - border.top - border.bottom)});
}

// --- Summary

void PropertyGridSummaryContentControl::AutoSize() {
    ClearValue(WidthProperty());
    ChangeValue(HeightProperty(), platform::Auto);
}

void PropertyGridSummaryResizeGripper::OnConstructed() {
    Control::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, ui::Cursors::SizeNS());
}

void PropertyGridSummaryResizeGripper::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    auto* summary = VisualTreeHelper::GetAncestor<PropertyGridSummaryContentControl>(*this);
    if (arguments.Handled() || !summary || !summary->IsResizable()) return;
    arguments.SetHandled(true);
    // Measured against the window, since the gripper itself moves along with the edge.
    pressY = arguments.GetPosition(nullptr).y;
    // An automatic height is NaN and cannot be reckoned with, so the height on the screen is
    // taken.
    startHeight = std::isnan(summary->Height()) ? summary->ActualHeight() : summary->Height();
    CapturePointer(arguments.Pointer());
}

void PropertyGridSummaryResizeGripper::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerMoved(arguments);
    auto* summary = VisualTreeHelper::GetAncestor<PropertyGridSummaryContentControl>(*this);
    auto* grid = VisualTreeHelper::GetAncestor<PropertyGrid>(*this);
    // A set pressY is the sign that a drag is going on.
    if (!pressY || !summary || !grid) return;
    // Upward makes it higher: pressed at 400 with a height of 100, the pointer at 370 gives 130.
    double height = startHeight + *pressY - arguments.GetPosition(nullptr).y;
    height = std::min({height, grid->ActualHeight() - 30, summary->MaxHeight()});
    // The lower limits come last and win: in a grid only 20 high, the line above gives at most
    // -10, and this makes it at least 0.
    summary->ChangeValue(HeightProperty(), std::max({height, summary->MinHeight(), 0.0}));
}

void PropertyGridSummaryResizeGripper::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerReleased(arguments);
    pressY.reset();
    ReleasePointerCaptures();
}

void PropertyGridSummaryResizeGripper::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerCaptureLost(arguments);
    // The capture can go without a release; the drag must end then too.
    pressY.reset();
}

void PropertyGridSummaryResizeGripper::OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) {
    Control::OnDoubleTapped(arguments);
    auto* summary = VisualTreeHelper::GetAncestor<PropertyGridSummaryContentControl>(*this);
    if (summary && summary->CanAutoSize()) summary->AutoSize();
}

}  // namespace veltramond::grids
