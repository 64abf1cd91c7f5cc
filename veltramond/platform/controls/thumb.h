#pragma once

#include "veltramond/platform/controls/interactive.h"

namespace veltramond::platform {

/// Something that is dragged with the pointer: the handle of a scroll bar.
class Thumb : public Interactive<Control> {
    CLASS(Thumb, Control)
public:
    bool IsDragging() const { return isDragging; }

    Event<Thumb&, std::nullptr_t>& DragStarted() { return dragStarted; }
    /// How far the pointer has come since the start, in the window.
    Event<Thumb&, Point>& DragDelta() { return dragDelta; }
    Event<Thumb&, std::nullptr_t>& DragCompleted() { return dragCompleted; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    std::u16string CommonState() const override;
    void OnPointerPressed(PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(PointerRoutedEventArgs& arguments) override;

private:
    void EndDrag();

    bool isDragging = false;
    Point start;
    Event<Thumb&, std::nullptr_t> dragStarted;
    Event<Thumb&, Point> dragDelta;
    Event<Thumb&, std::nullptr_t> dragCompleted;
};

}  // namespace veltramond::platform
