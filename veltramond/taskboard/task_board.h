#pragma once

#include "veltramond/platform/controls/items_control.h"
#include "veltramond/taskboard/names.h"
#include "veltramond/ui/data/event_args.h"

#include <string>

namespace veltramond::platform {
class Canvas;
}

namespace veltramond::taskboard {

class TaskCard;
class TaskCardDragProcessor;
class TaskColumn;
class TaskColumnDragProcessor;
class TaskColumnPanel;

struct TaskCardEventArgs : ui::CancelableEventArgs {
    Ref<TaskCard> card;
    Ref<TaskColumn> sourceColumn;
    int sourceIndex = -1;
    Ref<TaskColumn> targetColumn;
    int targetIndex = -1;
};

struct TaskColumnEventArgs : ui::CancelableEventArgs {
    Ref<TaskColumn> column;
    int sourceIndex = -1;
    int targetIndex = -1;
};

/// Columns of cards that the user drags to where they belong. Filled with TaskColumn and TaskCard elements, or from data: a
/// column for each item, whose cards are the list at ColumnItemsSourcePath. A drop moves the item in its list, or into that
/// of the other column.
///
/// Template part: "PART_AdornmentCanvas", where the picture of a dragged card floats.
class TaskBoard : public platform::ItemsControl {
    CLASS(TaskBoard, platform::ItemsControl)
public:
    static constexpr double DefaultCardCornerRadius = 3;
    static constexpr double DefaultCardSpacing = 7;
    static constexpr double DefaultColumnCornerRadius = 3;
    static constexpr double DefaultColumnSpacing = 10;

    TaskBoard();
    ~TaskBoard() override;

    // Cards
    PROPERTY(bool, CanCardsDrag)
    PROPERTY(Ref<const platform::Style>, CardContainerStyle)
    PROPERTY(Ref<platform::StyleSelector>, CardContainerStyleSelector)
    PROPERTY(platform::CornerRadius, CardCornerRadius)
    /// How far a dragged card tilts at most, in degrees.
    PROPERTY(double, CardDragRotationAngle)
    PROPERTY(double, CardSpacing)
    PROPERTY(Ref<platform::DataTemplate>, CardTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, CardTemplateSelector)

    // Columns
    PROPERTY(bool, CanColumnsDrag)
    PROPERTY(platform::CornerRadius, ColumnCornerRadius)
    PROPERTY(double, ColumnDragRotationAngle)
    /// Where a column's item has the list of its cards.
    PROPERTY(std::u16string, ColumnItemsSourcePath)
    PROPERTY(platform::Thickness, ColumnPadding)
    PROPERTY(double, ColumnSpacing)
    PROPERTY(Ref<platform::DataTemplate>, ItemHeaderTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ItemHeaderTemplateSelector)
    PROPERTY(Ref<platform::DataTemplate>, ItemFooterTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ItemFooterTemplateSelector)

    /// Comes after the last column.
    PROPERTY(Ref<platform::DataTemplate>, FooterTemplate)
    READ_ONLY_PROPERTY(bool, HasFooter)

    using CardEvent = Event<TaskBoard&, TaskCardEventArgs&>;
    using ColumnEvent = Event<TaskBoard&, TaskColumnEventArgs&>;
    // In the order of a drag. Whoever cancels the first one ends it; the second one, keeps it off a place; the last one,
    // sends it back. A drop where the card was comes cancelled.
    CardEvent& CardDragging() { return cardDragging; }
    CardEvent& CardDragOver() { return cardDragOver; }
    CardEvent& CardDropped() { return cardDropped; }
    /// A card was pressed and released, and not dragged.
    CardEvent& CardTapped() { return cardTapped; }
    ColumnEvent& ColumnDragging() { return columnDragging; }
    ColumnEvent& ColumnDragOver() { return columnDragOver; }
    ColumnEvent& ColumnDropped() { return columnDropped; }

    /// Whether the user has moved something far enough to drag it.
    bool IsDragging() const;

    // For its panels and drags. A drag is there from the press on.
    const Ref<platform::Canvas>& AdornmentCanvas() const { return adornmentCanvas; }
    Ref<TaskColumnPanel> ColumnPanel() const { return columnPanel.lock(); }
    void SetColumnPanel(const Ref<TaskColumnPanel>& value) { columnPanel = value; }
    TaskCardDragProcessor* CardDragProcessor() const { return cardDragProcessor.get(); }
    void SetCardDragProcessor(Ref<TaskCardDragProcessor> value);
    TaskColumnDragProcessor* ColumnDragProcessor() const { return columnDragProcessor.get(); }
    void SetColumnDragProcessor(Ref<TaskColumnDragProcessor> value);

    /// Gives a container the style that its owner has for it.
    static void ApplyContainerStyle(const ItemsControl& owner, platform::FrameworkElement& container, const Value& item);

protected:
    void OnApplyTemplate() override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnItemsChanged(const ItemsChange& change) override;

private:
    void InvalidatePanelMeasure();
    void OnFooterTemplateChanged();

    Ref<platform::Canvas> adornmentCanvas;
    WeakRef<TaskColumnPanel> columnPanel;
    Ref<TaskCardDragProcessor> cardDragProcessor;
    Ref<TaskColumnDragProcessor> columnDragProcessor;

    CardEvent cardDragging;
    CardEvent cardDragOver;
    CardEvent cardDropped;
    CardEvent cardTapped;
    ColumnEvent columnDragging;
    ColumnEvent columnDragOver;
    ColumnEvent columnDropped;
};

}  // namespace veltramond::taskboard
