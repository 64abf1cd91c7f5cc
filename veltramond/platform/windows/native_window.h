#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/input/core_cursor.h"
#include "veltramond/platform/input/drag_router.h"

#include <functional>
#include <span>
#include <string>

namespace veltramond::platform {

class DrawingSession;

/// What a Window needs of the desktop: implemented once over the system's windows and once without a screen. It reports
/// input with View().Post, and runs the view's turns when it was woken.
class NativeWindow {
public:
    virtual ~NativeWindow() = default;

    /// Asks for a turn of the view as soon as possible. Called from any thread.
    virtual void Wake() = 0;
    /// Asks for a turn at that time, in place of the one asked for before.
    virtual void WakeAt(base::Clock::Steady time) = 0;

    /// Whether the screen can take another frame now. If not, the window wakes the view when it can.
    virtual bool IsFrameDue() const = 0;
    /// Paints these areas anew and shows them: calls the function with a session whose drawing reaches only them.
    virtual void Paint(std::span<const Rect> areas, const std::function<void(DrawingSession&)>& draw) = 0;

    /// The client area, in device-independent pixels.
    virtual Size ClientSize() const = 0;
    /// Device pixels per device-independent one.
    virtual double Scale() const = 0;
    virtual void SetClientSize(Size size) = 0;
    virtual void SetTitle(const std::u16string& title) = 0;
    virtual void SetCursor(const CoreCursor* cursor) = 0;
    /// What the input method was composing has been taken: it begins anew.
    virtual void ResetInputMethod() = 0;
    /// Lets the user carry data away, to this window too, which then hears of them in View().Drags().
    virtual base::Task<DataPackageOperation> Drag(DragContent content) = 0;
    virtual void Show() = 0;
    virtual void Activate() = 0;
    virtual void Close() = 0;

    // For a window whose content draws the title bar
    /// Takes the system's frame away. The edges still resize the window.
    virtual void SetHasSystemFrame(bool value) = 0;
    /// Hands the pressed pointer to the window system, which moves the window, and knows the edges of the screen.
    virtual void StartMove() = 0;
    virtual void Minimize() = 0;
    virtual bool IsMaximized() const = 0;
    virtual void SetIsMaximized(bool value) = 0;
};

}  // namespace veltramond::platform
