/*
 * Turns the items of a board into columns and keeps these in step with the board's properties.
 * Preparing a container gives it a style, binds the properties listed in one table to those of the
 * board and, for a data item, sets its header, data context and list of cards; clearing undoes the
 * bindings and the data by the same table and the same test. The board also holds the current card
 * and column drags, which decide whether it counts as dragging and whether added columns are
 * renumbered.
 */
#include "veltramond/taskboard/task_board.h"

#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/taskboard/task_card_drag_processor.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_drag_processor.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <array>

namespace veltramond::taskboard {

using platform::Affects;
using platform::CornerRadius;

// Only ColumnSpacing and FooterTemplate have a callback here, as the column panel must be measured
// again for them. What columns take over reaches them through the bindings made in
// PrepareContainerForItemOverride.
DEFINE_PROPERTY(TaskBoard, CanCardsDrag, true)
DEFINE_PROPERTY(TaskBoard, CardContainerStyle, nullptr)
DEFINE_PROPERTY(TaskBoard, CardContainerStyleSelector, nullptr)
DEFINE_PROPERTY(TaskBoard, CardCornerRadius, platform::CornerRadius(TaskBoard::DefaultCardCornerRadius))
DEFINE_PROPERTY(TaskBoard, CardDragRotationAngle, 3.0)
DEFINE_PROPERTY(TaskBoard, CardSpacing, TaskBoard::DefaultCardSpacing)
DEFINE_PROPERTY(TaskBoard, CardTemplate, nullptr)
DEFINE_PROPERTY(TaskBoard, CardTemplateSelector, nullptr)
DEFINE_PROPERTY(TaskBoard, CanColumnsDrag, true)
DEFINE_PROPERTY(TaskBoard, ColumnCornerRadius, platform::CornerRadius(TaskBoard::DefaultColumnCornerRadius))
DEFINE_PROPERTY(TaskBoard, ColumnDragRotationAngle, 3.0)
DEFINE_PROPERTY(TaskBoard, ColumnItemsSourcePath, {})
DEFINE_PROPERTY(TaskBoard, ColumnPadding, platform::Thickness(7))
DEFINE_PROPERTY(TaskBoard, ColumnSpacing, TaskBoard::DefaultColumnSpacing, Affects::Nothing,
                &TaskBoard::InvalidatePanelMeasure)
DEFINE_PROPERTY(TaskBoard, ItemHeaderTemplate, nullptr)
DEFINE_PROPERTY(TaskBoard, ItemHeaderTemplateSelector, nullptr)
DEFINE_PROPERTY(TaskBoard, ItemFooterTemplate, nullptr)
DEFINE_PROPERTY(TaskBoard, ItemFooterTemplateSelector, nullptr)
DEFINE_PROPERTY(TaskBoard, FooterTemplate, nullptr, Affects::Nothing, &TaskBoard::OnFooterTemplateChanged)
DEFINE_READ_ONLY_PROPERTY(TaskBoard, HasFooter, false)

TaskBoard::TaskBoard() = default;
// Defined here, where the drag processors that the members refer to are complete types; the header
// only declares them.
TaskBoard::~TaskBoard() = default;

void TaskBoard::OnApplyTemplate() {
    ItemsControl::OnApplyTemplate();
    // Looked up anew with each template, so that the canvas of an earlier one isn't kept.
    adornmentCanvas = GetTemplateChild<platform::Canvas>(u"PART_AdornmentCanvas");
}

void TaskBoard::InvalidatePanelMeasure() {
    // The board refers to its panel weakly, so there may be none, and then there is nothing to
    // measure.
    if (auto panel = ColumnPanel()) panel->InvalidateMeasure();
}

void TaskBoard::OnFooterTemplateChanged() {
    SetValue(HasFooterProperty(), FooterTemplate() != nullptr);
    InvalidatePanelMeasure();  // the last column keeps its distance from the footer
}

bool TaskBoard::IsDragging() const {
    // A processor exists from the press on, so its presence alone doesn't mean that something is
    // being dragged.
    return (cardDragProcessor && cardDragProcessor->IsDragging()) ||
           (columnDragProcessor && columnDragProcessor->IsDragging());
}

// The one that ends may be running.
void TaskBoard::SetCardDragProcessor(Ref<TaskCardDragProcessor> value) {
    base::ReleaseLater(std::exchange(cardDragProcessor, std::move(value)));
}

void TaskBoard::SetColumnDragProcessor(Ref<TaskColumnDragProcessor> value) {
    // The member changes at once, so ColumnDragProcessor() already returns the new one or null
    // while the old one waits for its release.
    base::ReleaseLater(std::exchange(columnDragProcessor, std::move(value)));
}

// --- Columns

bool TaskBoard::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<TaskColumn>(item.Object()) != nullptr;
}

Ref<platform::UIElement> TaskBoard::GetContainerForItemOverride() const {
    return Make<TaskColumn>();
}

void TaskBoard::ApplyContainerStyle(const ItemsControl& owner, platform::FrameworkElement& container, const Value& item) {
    // The selector has the first say. If there is none, or it returns null, ItemContainerStyle
    // decides.
    auto selector = owner.ItemContainerStyleSelector();
    auto style = selector ? selector->SelectStyle(item, container) : nullptr;
    if (!style) style = owner.ItemContainerStyle();
    // An element that somebody has styled by hand keeps its looks when the owner has none for it.
    bool isOwnContainer = item.Object().get() == &container;
    // A generated container does take a null style, which removes one that it no longer should
    // have. An equal style isn't set again.
    if (style != container.Style() && (style || !isOwnContainer)) container.SetStyle(style);
}

namespace {

/// What a column takes over from its board.
struct Inherited {
    // References, so the properties must outlive the static table below.
    const platform::DependencyProperty& target;
    const platform::DependencyProperty& source;
};

const auto& InheritedByColumns() {
    // Filled on the first call. Preparing and clearing both walk this table, so a pair added here
    // is bound and also cleared.
    static const std::array properties = {
        Inherited{TaskColumn::CardCornerRadiusProperty(), TaskBoard::CardCornerRadiusProperty()},
        Inherited{TaskColumn::CardSpacingProperty(), TaskBoard::CardSpacingProperty()},
        Inherited{TaskColumn::CornerRadiusProperty(), TaskBoard::ColumnCornerRadiusProperty()},
        Inherited{TaskColumn::FooterTemplateProperty(), TaskBoard::ItemFooterTemplateProperty()},
        Inherited{TaskColumn::FooterTemplateSelectorProperty(), TaskBoard::ItemFooterTemplateSelectorProperty()},
        Inherited{TaskColumn::HeaderTemplateProperty(), TaskBoard::ItemHeaderTemplateProperty()},
        Inherited{TaskColumn::HeaderTemplateSelectorProperty(), TaskBoard::ItemHeaderTemplateSelectorProperty()},
        Inherited{TaskColumn::ItemContainerStyleProperty(), TaskBoard::CardContainerStyleProperty()},
        Inherited{TaskColumn::ItemContainerStyleSelectorProperty(), TaskBoard::CardContainerStyleSelectorProperty()},
        Inherited{TaskColumn::ItemTemplateProperty(), TaskBoard::CardTemplateProperty()},
        Inherited{TaskColumn::ItemTemplateSelectorProperty(), TaskBoard::CardTemplateSelectorProperty()},
        Inherited{TaskColumn::PaddingProperty(), TaskBoard::ColumnPaddingProperty()},
    };
    return properties;
}

}  // namespace

void TaskBoard::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* column = base::As<TaskColumn>(&container);
    if (!column) return;
    ApplyContainerStyle(*this, *column, item);
    for (const auto& [target, source] : InheritedByColumns()) {
        // A binding and not a copy, so that a later change on the board reaches columns that are
        // already prepared.
        ui::FrameworkElementExtensions::BindToProperty(*column, target, RefTo(this), source);
    }
    // A TaskColumn that is its own item brings its own header, data and cards; these must not be
    // replaced by the column itself.
    if (item.Object().get() == column) return;
    column->SetDataContext(item);
    column->SetHeader(item);
    auto path = ColumnItemsSourcePath();
    // With the path "Cards", the column shows the list in the Cards property of its item. Without
    // a path, or for an item that holds no object, ItemsSource stays as it is.
    if (!path.empty() && item.Object()) {
        ui::FrameworkElementExtensions::BindToProperty(*column, ItemsSourceProperty(), item.Object(),
                                                       platform::PropertyPath(path));
    }
}

void TaskBoard::ClearContainerForItemOverride(platform::UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    auto* column = base::As<TaskColumn>(&container);
    if (!column) return;
    for (const auto& [target, source] : InheritedByColumns()) column->ClearValue(target);
    // Mirrors the test made when preparing: what was never set on such a column must not be
    // cleared, or it would lose its own content.
    if (item.Object().get() == column) return;
    column->ClearValue(ItemsSourceProperty());
    column->ClearValue(TaskColumn::HeaderProperty());
    column->ClearValue(DataContextProperty());
}

void TaskBoard::OnItemsChanged(const ItemsChange& change) {
    ItemsControl::OnItemsChanged(change);
    bool isFrozen = columnDragProcessor && columnDragProcessor->IsDragging();
    // Only additions renumber, and not during a column drag. A removal may leave a gap, such as 0
    // and 2, but the rest stay in order.
    if (change.action != base::CollectionChange::Add || !IsLoaded() || isFrozen) return;
    for (int order = 0; const auto& entry : Containers().Entries()) {
        // The number grows only for containers that are columns, so they are counted 0, 1, 2
        // without gaps.
        if (auto* column = base::As<TaskColumn>(entry.container.get())) column->SetDragSortOrder(order++);
    }
}

}  // namespace veltramond::taskboard
