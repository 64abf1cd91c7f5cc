#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/windows/window.h"

#include <chrono>
#include <memory>
#include <string>
#include <vector>

namespace veltramond::platform {

class CanvasRenderTarget;

/// A window without a screen, for tests: it takes keys, text and pointers, runs on a clock that the test moves, and shows
/// what it painted. Several of them run on one clock.
///
///     HeadlessHost host;
///     host.SetContent(button);
///     host.Click(*button);
class HeadlessHost {
public:
    explicit HeadlessHost(Size clientSize = {800, 600}, double scale = 1);
    ~HeadlessHost();

    platform::Window& Window() { return *window; }
    ViewContext& View() { return window->View(); }
    /// Shows the element, and runs until nothing waits.
    void SetContent(Ref<UIElement> content);
    void Resize(Size clientSize);
    void SetActive(bool isActive);

    // Time. Everything below runs turns until nothing waits.
    void RunTurn();
    void RunUntilIdle();
    /// Moves the clock as a screen would see it, frame by frame while something is animated.
    void Advance(std::chrono::milliseconds time);

    // Keys go down, then up, with the modifiers around them.
    void PressKey(VirtualKey key, VirtualKeyModifiers modifiers = VirtualKeyModifiers::None);
    void KeyDown(VirtualKey key, std::u16string text = {});
    void KeyUp(VirtualKey key);
    /// As an input method commits it: no keys are pressed.
    void Type(std::u16string text);
    /// As an input method shows it before it commits.
    void Compose(std::u16string text);

    // The mouse. While an element is being dragged, it moves the data, and releasing the button drops them.
    void MovePointer(Point position);
    void PressPointer(PointerUpdateKind button = PointerUpdateKind::LeftButtonPressed);
    void ReleasePointer(PointerUpdateKind button = PointerUpdateKind::LeftButtonReleased);
    void Click(Point position);
    void Click(const UIElement& element) { Click(CenterOf(element)); }
    void Wheel(int delta, bool isHorizontal = false);
    /// In the window.
    static Point CenterOf(const UIElement& element);

    void Touch(uint32_t finger, PointerInput::Kind kind, Point position);

    // What was painted
    const CanvasRenderTarget& Picture() const;
    bool SavePicture(const std::string& path) const;
    /// The areas of the last frame, and how many frames there were.
    const std::vector<Rect>& PaintedAreas() const;
    int FrameCount() const;

private:
    class Native;

    void Send(InputEvent input);
    void SendMouse(PointerInput::Kind kind, PointerUpdateKind change = PointerUpdateKind::Other);

    static std::shared_ptr<base::ManualClock> SharedClock();

    std::shared_ptr<base::ManualClock> clock = SharedClock();
    Native* native;  // belongs to the window
    Ref<platform::Window> window;
    PointerPointProperties buttons;
    Point pointerPosition;
};

}  // namespace veltramond::platform
