#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>

namespace veltramond::editor {

/// The bar between two views. Dragged, it moves; tapped twice, it goes away.
class EditorViewSplitter final : public platform::Control {
    CLASS(EditorViewSplitter, platform::Control)
public:
    using DragEvent = Event<EditorViewSplitter&, const ui::InputPointerEventArgs&>;

    EditorViewSplitter();

    bool IsDragging() const { return isDragging; }
    void StartDrag(const ui::InputPointerEventArgs& arguments);
    DragEvent& DragDelta() { return dragDelta; }
    DragEvent& DragCompleted() { return dragCompleted; }
    Event<EditorViewSplitter&, const base::EventArgs&>& Toggled() { return toggled; }

protected:
    void OnConstructed() override;

private:
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);
    void EndDrag(const ui::InputPointerEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> input;
    std::vector<Subscription> inputEvents;
    platform::TapCounter presses;
    bool isDragging = false;
    DragEvent dragDelta;
    DragEvent dragCompleted;
    Event<EditorViewSplitter&, const base::EventArgs&> toggled;
};

/// The grip at the end of a view's scroll bar, from which a split is drawn. Visual states: "Normal", "PointerOver".
class ScrollBarSplitter final : public platform::Control {
    CLASS(ScrollBarSplitter, platform::Control)
public:
    ScrollBarSplitter();

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;

private:
    void SetIsPointerOver(bool value);
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> input;
    std::vector<Subscription> inputEvents;
    platform::TapCounter presses;
    bool isPointerOver = false;
};

/// Room beside a scroll bar for what an application wants to show there.
class ScrollBarTray final : public platform::ContentControl {
    CLASS(ScrollBarTray, platform::ContentControl)
public:
    PROPERTY(platform::Orientation, Orientation)
};

/// Fills the corner where two scroll bars meet.
class ScrollBarBlock final : public platform::ContentControl {
    CLASS(ScrollBarBlock, platform::ContentControl)
};

}  // namespace veltramond::editor
