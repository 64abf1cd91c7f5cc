#pragma once

#include "veltramond/docking/docking_events.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_adapter.h"

#include <optional>
#include <string>

namespace veltramond::docking {

/// What a pointer does to a window that it drags by an edge or a corner.
enum class ResizeOperation {
    None = 0xF000,
    West,
    East,
    North,
    NorthWest,
    NorthEast,
    South,
    SouthWest,
    SouthEast,
};
enum class ResizeMode { NoResize = 0, CanMinimize = 1, CanResize = 2 };

/// Whatever has a place among windows that keep together.
class IBoundsProvider {
    INTERFACE(IBoundsProvider)
public:
    virtual ~IBoundsProvider() = default;
    virtual Rect Bounds() const = 0;
};

/// A window inside the window: it has a frame, and can be moved, resized, minimized and maximized. It says where it wants to
/// be; the panel that holds it places it there.
///
/// Template parts: "PART_TitleBar", "PART_Icon". Visual states: "Active", "Inactive"; "Restored", "Maximized", "Minimized";
/// "FrameVisible", "FrameHidden"; "Editable", "ReadOnly".
class WindowControl : public platform::ContentControl, public IBoundsProvider {
    CLASS(WindowControl, platform::ContentControl)
public:
    // Place and state
    PROPERTY(double, Left)
    PROPERTY(double, Top)
    PROPERTY(docking::WindowState, WindowState)
    /// Where it stands while it is neither minimized nor maximized.
    PROPERTY(Rect, RestoredBounds)
    PROPERTY(docking::ResizeMode, ResizeMode)
    READ_ONLY_PROPERTY(bool, IsActive)
    READ_ONLY_PROPERTY(bool, IsMoving)
    READ_ONLY_PROPERTY(bool, IsResizing)
    Rect Bounds() const override;
    /// Writes only what differs.
    void SetBounds(const Rect& value);

    // Looks
    PROPERTY(std::optional<std::u16string>, Title)
    PROPERTY(Ref<platform::ImageSource>, Icon)
    PROPERTY(bool, HasIcon)
    PROPERTY(bool, HasTitleBar)
    PROPERTY(bool, HasShadow)
    PROPERTY(platform::FontWeight, TitleBarFontWeight)
    PROPERTY(Value, ContextContent)
    PROPERTY(Ref<platform::DataTemplate>, ContextContentTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ContextContentTemplateSelector)
    PROPERTY(Ref<platform::DataTemplate>, ReadOnlyContextContentTemplate)
    PROPERTY(bool, IsMaximizedFrameVisible)
    PROPERTY(bool, IsReadOnly)

    // Buttons. Which of them are there follows from the state, too.
    PROPERTY(bool, CanClose)
    PROPERTY(bool, HasCloseButton)
    PROPERTY(bool, HasMaximizeButton)
    PROPERTY(bool, HasMinimizeButton)
    PROPERTY(bool, HasRestoreButton)
    READ_ONLY_PROPERTY(bool, IsCloseButtonVisible)
    READ_ONLY_PROPERTY(bool, IsMaximizeButtonVisible)
    READ_ONLY_PROPERTY(bool, IsMinimizeButtonVisible)
    READ_ONLY_PROPERTY(bool, IsRestoreButtonVisible)
    const Ref<ui::DelegateCommand>& CloseCommand() const { return closeCommand; }
    const Ref<ui::DelegateCommand>& MaximizeCommand() const { return maximizeCommand; }
    const Ref<ui::DelegateCommand>& MinimizeCommand() const { return minimizeCommand; }
    const Ref<ui::DelegateCommand>& RestoreCommand() const { return restoreCommand; }

    /// Answers whether the focus is inside now.
    virtual bool Activate();
    /// Only tells: whoever holds the window removes it.
    void Close();
    void Show();
    /// Between maximized and normal.
    void ToggleWindowState();
    /// Lets the pointer move the window until its button is up.
    void DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs);
    /// What a press at a point of the window would begin.
    ResizeOperation HitTestResizeOperation(Point point) const;
    /// Where the window goes when a drag wants it there.
    virtual Rect GetAdjustedBounds(const Rect& bounds, ResizeOperation operation) const;

    // Events. The overridable function of the same name runs first.
    using PlainEvent = Event<WindowControl&, std::nullptr_t>;
    using CancelableEvent = Event<WindowControl&, ui::CancelableEventArgs&>;
    PlainEvent& Activated() { return activated; }
    PlainEvent& Deactivated() { return deactivated; }
    PlainEvent& Opened() { return opened; }
    CancelableEvent& Closing() { return closing; }
    PlainEvent& Closed() { return closed; }
    PlainEvent& LocationChanged() { return locationChanged; }
    PlainEvent& StateChanged() { return stateChanged; }
    CancelableEvent& DragMoving() { return dragMoving; }
    PlainEvent& DragMoved() { return dragMoved; }
    CancelableEvent& DragResizing() { return dragResizing; }
    PlainEvent& DragResized() { return dragResized; }
    CancelableEvent& TitleBarDoubleTapped() { return titleBarDoubleTapped; }
    /// Handlers fill the menu or bring their own.
    Event<WindowControl&, DockingMenuEventArgs&>& TitleBarMenuOpening() { return titleBarMenuOpening; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    // The zones for resizing reach beyond the frame.
    bool HitsOwnContent(Point point) const override { return HitTestResizeOperation(point) != ResizeOperation::None; }
    Rect RenderBounds() const override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void SetIsActive(bool value);
    virtual void UpdateIsActive();

    /// Whether somebody else sizes and places the window when its state changes.
    virtual bool AreWindowStateBoundsChangedWithExternalLogic() const { return false; }
    /// Whether somebody else has taken over the move.
    virtual bool ShouldDragMoveWithExternalLogic(const ui::InputPointerEventArgs&) { return false; }

    virtual void OnActivated() {}
    virtual void OnClosed() {}
    virtual void OnClosing(ui::CancelableEventArgs&) {}
    virtual void OnDeactivated() {}
    virtual void OnDragMoved() {}
    virtual void OnDragMoving(ui::CancelableEventArgs&) {}
    virtual void OnDragResized() {}
    virtual void OnDragResizing(ui::CancelableEventArgs&) {}
    virtual void OnLocationChanged() {}
    virtual void OnOpened() {}
    virtual void OnStateChanged() {}
    virtual void OnTitleBarDoubleTapped(ui::CancelableEventArgs&) {}
    virtual void OnTitleBarMenuOpening(DockingMenuEventArgs&) {}

    /// GetAdjustedBounds of windows that share a container: their edges pull each other, and a part of each stays inside.
    Rect KeepTogether(const DockSite& dockSite, const std::vector<const IBoundsProvider*>& windows, const Rect& container,
                      const Rect& bounds, ResizeOperation operation) const;

private:
    void IsActiveHasChanged();
    void LocationHasChanged();
    void OnRestoredBoundsChanged();
    void WindowStateHasChanged(docking::WindowState oldValue, docking::WindowState newValue);
    void UpdateButtonVisibility();
    void UpdateVisualState(bool useTransitions);
    void OnLookChanged() { UpdateVisualState(true); }
    void OnCanCloseChanged();

    // The title bar
    void SetTitleBar(const Ref<platform::FrameworkElement>& value);
    void OnTitleBarPressed(const ui::InputPointerButtonEventArgs& arguments);
    void OnTitleBarReleased(const ui::InputPointerButtonEventArgs& arguments);
    void DoubleTapTitleBar();
    Ref<platform::MenuFlyout> FindTitleBarMenu();

    // Dragging: window_control_drag.cpp
    struct Drag {
        ResizeOperation operation = ResizeOperation::None;  // of a resize
        Point pointerStart;
        Point windowStart;
        Size size;
    };
    void OnPointerMovedOver(const ui::InputPointerEventArgs& arguments);
    void OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments);
    void StartDragResize(const ui::InputPointerEventArgs& sourceEventArgs, ResizeOperation operation);
    void MoveStep(const ui::InputPointerEventArgs& arguments);
    void ResizeStep(const ui::InputPointerEventArgs& arguments);
    void EndDrag();
    /// The element in whose coordinates the window is dragged.
    platform::FrameworkElement* DragParent() const;
    Point PointerLocation(const ui::InputPointerEventArgs& arguments, bool isResizing) const;

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    Ref<platform::FrameworkElement> titleBar;
    std::unique_ptr<ui::InputAdapter> titleBarAdapter;
    std::vector<Subscription> titleBarSubscriptions;
    Ref<platform::FrameworkElement> icon;
    // The last press on the title bar that was no double tap.
    platform::TapCounter titleBarPresses;
    Drag drag;

    Ref<ui::DelegateCommand> closeCommand;
    Ref<ui::DelegateCommand> maximizeCommand;
    Ref<ui::DelegateCommand> minimizeCommand;
    Ref<ui::DelegateCommand> restoreCommand;

    PlainEvent activated;
    PlainEvent deactivated;
    PlainEvent opened;
    CancelableEvent closing;
    PlainEvent closed;
    PlainEvent locationChanged;
    PlainEvent stateChanged;
    CancelableEvent dragMoving;
    PlainEvent dragMoved;
    CancelableEvent dragResizing;
    PlainEvent dragResized;
    CancelableEvent titleBarDoubleTapped;
    Event<WindowControl&, DockingMenuEventArgs&> titleBarMenuOpening;
};

}  // namespace veltramond::docking

ENUMERATION(veltramond::docking::ResizeMode, u"ResizeMode", {u"NoResize", 0}, {u"CanMinimize", 1}, {u"CanResize", 2})
