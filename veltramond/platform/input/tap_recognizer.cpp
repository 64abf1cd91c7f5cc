/*
 * Follows one pointer from press to release and raises Tapped, DoubleTapped, RightTapped or
 * Holding. The pressed element is kept as a weak reference; moving too far or cancelling empties
 * it, and a release without it raises nothing. A touch also starts a timer, whose tick raises
 * Holding and turns the later release into a right tap.
 */
#include "veltramond/platform/input/tap_recognizer.h"

#include "veltramond/platform/input/event_route.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

using namespace std::chrono_literals;

static constexpr auto HoldTime = 500ms;

static bool IsNear(Point first, Point second, PointerDeviceType device) {
    double limit = device == PointerDeviceType::Mouse ? 4 : 16;
    return std::abs(first.x - second.x) <= limit && std::abs(first.y - second.y) <= limit;
}

TapRecognizer::TapRecognizer() : holdTimer(HoldTime) {
    held = holdTimer.Tick().Subscribe([this](auto&, auto) { OnHeld(); });
}

void TapRecognizer::Cancel() {
    pressed.reset();
    holdTimer.Stop();
}

void TapRecognizer::OnPressed(const PointerInput& input, const Ref<UIElement>& below) {
    press = input;
    pressed = below;
    isHeld = false;
    if (input.pointer.pointerDeviceType == PointerDeviceType::Touch) holdTimer.Start();
}

void TapRecognizer::OnMoved(const PointerInput& input) {
    // Measured from the press and not from the last move. Once the pointer was too far away,
    // coming back does not help, since the pressed element is forgotten.
    if (!IsNear(input.position, press.position, input.pointer.pointerDeviceType)) Cancel();
}

void TapRecognizer::OnHeld() {
    holdTimer.Stop();
    auto source = pressed.lock();
    if (!source) return;
    isHeld = true;
    auto arguments =
        Make<HoldingRoutedEventArgs>(source, press.pointer.pointerDeviceType, press.position, HoldingState::Started);
    EventRoute::OfPointer(*source).Raise(RoutedEvents::Holding, *arguments);
}

/// The innermost element that holds both.
static Ref<UIElement> FindCommon(const Ref<UIElement>& first, const Ref<UIElement>& second) {
    if (!first || !second) return nullptr;
    auto others = EventRoute::OfPointer(*second).Elements();
    auto around = EventRoute::OfPointer(*first).Elements();
    for (const auto& element : around) {
        if (std::ranges::find(others, element) != others.end()) return element;
    }
    return nullptr;
}

void TapRecognizer::OnReleased(const PointerInput& input, const Ref<UIElement>& below, TapCounter& taps) {
    // The release may itself lie too far from the press, with no move reported before it.
    OnMoved(input);
    // Has to come before Cancel, which forgets the pressed element.
    auto source = FindCommon(pressed.lock(), below);
    bool wasHeld = isHeld;
    Cancel();
    if (!source) return;

    auto device = input.pointer.pointerDeviceType;
    auto arguments = Make<TappedRoutedEventArgs>(source, device, input.position);
    auto route = EventRoute::OfPointer(*source);
    if (wasHeld || input.properties.pointerUpdateKind == PointerUpdateKind::RightButtonReleased) {
        route.Raise(RoutedEvents::RightTapped, *arguments);
        return;
    }
    if (input.properties.pointerUpdateKind != PointerUpdateKind::LeftButtonReleased) return;

    // A row of four quick taps counts 1, 2, 3, 4 and raises Tapped, DoubleTapped, Tapped,
    // DoubleTapped.
    bool isSecond = taps.Add(input.position, device) % 2 == 0;
    route.Raise(isSecond ? RoutedEvents::DoubleTapped : RoutedEvents::Tapped, *arguments);
}

}  // namespace veltramond::platform
