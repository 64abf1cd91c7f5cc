/*
 * Runs a window in memory on a manual clock. The native window just notes what the view asks of
 * it: a turn at once, a turn at some time, a frame, a drag. The host acts on those notes: it runs
 * turns while one is wanted, moves the clock from one wake time to the next, and lets the mouse
 * carry dragged data. Input is posted to the view and followed by turns, so a call returns when
 * the view has come to rest.
 */
#include "veltramond/platform/windows/headless_host.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <atomic>
#include <optional>
#include <utility>

namespace veltramond::platform {

/// Paints into a picture, and leaves the turns to the host.
class HeadlessHost::Native : public NativeWindow {
public:
    // The resolution follows the scale: at 1.5 it is 96 * 1.5 = 144, while the size stays in
    // device-independent pixels.
    Native(Size size, double scale) : size(size), scale(scale) { picture = Make<CanvasRenderTarget>(size, 96 * scale); }

    void Wake() override { isAwake = true; }
    void WakeAt(base::Clock::Steady time) override { wakeTime = time; }

    bool IsFrameDue() const override { return true; }
    void Paint(std::span<const Rect> areas, const std::function<void(DrawingSession&)>& draw) override {
        auto session = picture->CreateDrawingSession(areas);
        draw(session);
        paintedAreas.assign(areas.begin(), areas.end());
        ++frameCount;
    }

    Size ClientSize() const override { return size; }
    double Scale() const override { return scale; }
    void SetClientSize(Size value) override {
        if (value == size) return;  // nobody would paint anything
        size = value;
        picture = Make<CanvasRenderTarget>(size, 96 * scale);
    }
    void SetTitle(const std::u16string&) override {}
    void SetCursor(const CoreCursor*) override {}
    void ResetInputMethod() override {}
    // The data wait in dragged until ReleasePointer drops them and completes the task. Each drag
    // gets a new source, since one task takes one result.
    base::Task<DataPackageOperation> Drag(DragContent content) override {
        dragged = std::move(content);
        dragResult = {};
        return dragResult.Result();
    }
    void Show() override {}
    void Activate() override {}
    void Close() override {}
    void SetHasSystemFrame(bool) override {}
    void StartMove() override {}
    void Minimize() override {}
    bool IsMaximized() const override { return isMaximized; }
    void SetIsMaximized(bool value) override { isMaximized = value; }

    bool isMaximized = false;
    Size size;
    double scale;
    // Begins true, so that the first Advance runs a turn even if nothing has asked for one.
    // Atomic, because Wake may come from any thread.
    std::atomic<bool> isAwake = true;
    std::optional<base::Clock::Steady> wakeTime;
    Ref<CanvasRenderTarget> picture;
    std::vector<Rect> paintedAreas;
    int frameCount = 0;
    std::optional<DragContent> dragged;
    base::TaskSource<DataPackageOperation> dragResult;
};

HeadlessHost::HeadlessHost(Size clientSize, double scale)
    : native(new Native(clientSize, scale)), window(Make<platform::Window>(std::unique_ptr<NativeWindow>(native))) {}

HeadlessHost::~HeadlessHost() = default;

// Hosts that live at the same time get the same clock. The static pointer is weak, so the clock
// ends with its last holder and the next host starts on a new one.
std::shared_ptr<base::ManualClock> HeadlessHost::SharedClock() {
    static std::weak_ptr<base::ManualClock> current;
    auto shared = current.lock();
    if (!shared) current = shared = std::make_shared<base::ManualClock>();
    return shared;
}

void HeadlessHost::SetContent(Ref<UIElement> content) {
    window->SetContent(std::move(content));
    RunUntilIdle();
}

void HeadlessHost::Resize(Size clientSize) {
    native->SetClientSize(clientSize);
    window->OnClientSizeChanged();
    RunUntilIdle();
}

void HeadlessHost::SetActive(bool isActive) {
    Send(ActivationInput{isActive});
}

// --- Time

void HeadlessHost::RunTurn() {
    // Both notes are cleared before the turn, not after it: what the turn itself asks for must
    // remain for RunUntilIdle and Advance to see.
    native->isAwake = false;
    native->wakeTime.reset();
    View().RunTurn();
}

void HeadlessHost::RunUntilIdle() {
    do {
        RunTurn();
    } while (native->isAwake);
}

void HeadlessHost::Advance(std::chrono::milliseconds time) {
    // A waiting turn may change the wake time, so it runs before the loop reads it.
    if (native->isAwake) RunUntilIdle();
    auto end = clock->SteadyNow() + time;
    // Stops at each wake time up to the end. With a frame wanted every 16.667 ms from now, 50 ms
    // stop at 16.667 and 33.334; the next, 50.001, lies beyond, and the last turn runs at 50.
    while (native->wakeTime && *native->wakeTime <= end) {
        // Another host may have moved the shared clock past this time already; then the clock
        // stays where it is.
        clock->Advance(std::max(*native->wakeTime - clock->SteadyNow(), base::Clock::Steady::duration::zero()));
        RunUntilIdle();
    }
    clock->Advance(end - clock->SteadyNow());
    RunUntilIdle();
}

// --- Keys

void HeadlessHost::Send(InputEvent input) {
    View().Post(std::move(input));
    RunUntilIdle();
}

void HeadlessHost::KeyDown(VirtualKey key, std::u16string text) {
    bool isRepeat = window->CoreWindow().GetKeyState(key) == CoreVirtualKeyStates::Down;
    Send(KeyInput{.isDown = true, .key = key, .isRepeat = isRepeat, .text = std::move(text)});
}

void HeadlessHost::KeyUp(VirtualKey key) {
    Send(KeyInput{.isDown = false, .key = key});
}

void HeadlessHost::PressKey(VirtualKey key, VirtualKeyModifiers modifiers) {
    std::vector<VirtualKey> held;
    if (Has(modifiers, VirtualKeyModifiers::Control)) held.push_back(VirtualKey::LeftControl);
    if (Has(modifiers, VirtualKeyModifiers::Menu)) held.push_back(VirtualKey::LeftMenu);
    if (Has(modifiers, VirtualKeyModifiers::Shift)) held.push_back(VirtualKey::LeftShift);
    // Each key is sent on its own, with turns in between. Control and Shift go up in the order in
    // which they went down, after the key itself.
    for (auto modifier : held) KeyDown(modifier);
    KeyDown(key);
    KeyUp(key);
    for (auto modifier : held) KeyUp(modifier);
}

void HeadlessHost::Type(std::u16string text) {
    Send(TextInput{std::move(text)});
}

void HeadlessHost::Compose(std::u16string text) {
    int caret = static_cast<int>(text.size());
    Send(TextInput{.text = {}, .composition = {std::move(text), caret}});
}

// --- Pointers

void HeadlessHost::SendMouse(PointerInput::Kind kind, PointerUpdateKind change) {
    // The callers change the button flags first, so the mouse is in contact from the first press
    // to the release of the last button.
    buttons.pointerUpdateKind = change;
    Pointer mouse{.isInContact = buttons.IsAnyButtonPressed()};
    Send(PointerInput{kind, mouse, pointerPosition, buttons});
}

void HeadlessHost::MovePointer(Point position) {
    pointerPosition = position;
    if (native->dragged) {
        View().Drags().Over(position, native->dragged->data);
        RunUntilIdle();
    } else {
        SendMouse(PointerInput::Kind::Moved);
    }
}

void HeadlessHost::PressPointer(PointerUpdateKind button) {
    if (button == PointerUpdateKind::LeftButtonPressed) buttons.isLeftButtonPressed = true;
    if (button == PointerUpdateKind::RightButtonPressed) buttons.isRightButtonPressed = true;
    if (button == PointerUpdateKind::MiddleButtonPressed) buttons.isMiddleButtonPressed = true;
    SendMouse(PointerInput::Kind::Pressed, button);
}

void HeadlessHost::ReleasePointer(PointerUpdateKind button) {
    if (button == PointerUpdateKind::LeftButtonReleased) buttons.isLeftButtonPressed = false;
    if (button == PointerUpdateKind::RightButtonReleased) buttons.isRightButtonPressed = false;
    if (button == PointerUpdateKind::MiddleButtonReleased) buttons.isMiddleButtonPressed = false;
    // Emptied before the drop, so that a drag begun by whoever awaits the result is not lost. The
    // release of any button ends the drag, and the mouse event follows.
    if (auto dragged = std::exchange(native->dragged, {})) {
        native->dragResult.SetResult(View().Drags().Drop(pointerPosition, dragged->data));
    }
    SendMouse(PointerInput::Kind::Released, button);
}

void HeadlessHost::Click(Point position) {
    MovePointer(position);
    PressPointer();
    ReleasePointer();
}

void HeadlessHost::Wheel(int delta, bool isHorizontal) {
    auto properties = buttons;
    properties.mouseWheelDelta = delta;
    properties.isHorizontalMouseWheel = isHorizontal;
    Send(PointerInput{PointerInput::Kind::Wheel, {}, pointerPosition, properties});
}

void HeadlessHost::Touch(uint32_t finger, PointerInput::Kind kind, Point position) {
    // A finger counts as a pressed left button until it is released. The mouse's own buttons and
    // position are left alone.
    bool isDown = kind != PointerInput::Kind::Released;
    PointerPointProperties contact{.isLeftButtonPressed = isDown};
    if (kind == PointerInput::Kind::Pressed) contact.pointerUpdateKind = PointerUpdateKind::LeftButtonPressed;
    if (kind == PointerInput::Kind::Released) contact.pointerUpdateKind = PointerUpdateKind::LeftButtonReleased;
    Send(PointerInput{kind, {finger, PointerDeviceType::Touch, isDown}, position, contact});
}

Point HeadlessHost::CenterOf(const UIElement& element) {
    // Uses the size of the last layout: 100 by 40 gives the point (50, 20), which is then taken to
    // window coordinates.
    return element.TransformToVisual(nullptr).Transform(Rect({}, element.RenderSize()).Center());
}

// --- Pictures

const CanvasRenderTarget& HeadlessHost::Picture() const {
    // Not to be kept across a Resize to another size, which puts a new picture in its place.
    return *native->picture;
}

bool HeadlessHost::SavePicture(const std::string& path) const {
    return native->picture->Save(path);
}

const std::vector<Rect>& HeadlessHost::PaintedAreas() const {
    return native->paintedAreas;
}

int HeadlessHost::FrameCount() const {
    return native->frameCount;
}

}  // namespace veltramond::platform
