#pragma once

#include "veltramond/editor/view/splitters.h"
#include "veltramond/platform/elements/panel.h"

namespace veltramond::editor {

class Corvanta;
class EditorViewManager;

/// The part of the control's template that holds its views, one above the other, and the bar between them.
class EditorViewHost final : public platform::Panel {
    CLASS(EditorViewHost, platform::Panel)
public:
    EditorViewHost();

    /// Shows the views of the control that it stands in, or none.
    void UpdateViewVisualChildren(const EditorViewManager* manager);
    /// The grip of a view was pressed: the bar takes the pointer from there on.
    void StartHorizontalSplitterDrag(const ui::InputPointerEventArgs& arguments);

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    Corvanta* FindControl() const;
    /// The height of the pointer in the host, away from its edges.
    double SplitPositionOf(const ui::InputPointerEventArgs& arguments) const;
    void OnDragDelta(const ui::InputPointerEventArgs& arguments);
    void OnDragCompleted(const ui::InputPointerEventArgs& arguments);

    Ref<EditorViewSplitter> horizontalSplitter;
    std::vector<Subscription> splitterEvents;
};

}  // namespace veltramond::editor
