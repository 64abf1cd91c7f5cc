#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/ui/input/input_adapter.h"

#include <functional>
#include <vector>

namespace veltramond::docking {

class AdvancedTabPanel;

/// One press on a tab. When the pointer goes far enough, it becomes a drag: within its own kind the tab changes places with
/// the others, and outside the strip somebody else may take it over. Belongs to the tab control.
class TabDragProcessor {
public:
    TabDragProcessor(AdvancedTabControl& tabControl, const Ref<AdvancedTabPanel>& tabPanel, const Ref<AdvancedTabItem>& tab,
                     const ui::InputPointerButtonEventArgs& press);

    /// Null until the pointer has gone far enough.
    Ref<AdvancedTabItem> DraggedTabItem() const { return isDragging ? tab : nullptr; }
    bool IsDragging() const { return isDragging; }
    /// Where the dragged tab begins, along the strip.
    double DraggedTabOffset() const { return draggedTabOffset; }
    void Stop(bool isCancelled);

private:
    void OnPointerMoved(const ui::InputPointerEventArgs& arguments);
    bool IsLeaving(Point position) const;
    void Reorder(Point position);
    void Commit();

    AdvancedTabControl& tabControl;
    Ref<AdvancedTabPanel> tabPanel;
    Ref<AdvancedTabItem> tab;
    ui::InputAdapter adapter;
    std::vector<Subscription> subscriptions;
    Point start;       // in the window
    Point startInTab;  // where the tab was taken hold of
    double draggedTabOffset = 0;
    bool isDragging = false;
    bool hasLeft = false;  // which is asked once
};

}  // namespace veltramond::docking
