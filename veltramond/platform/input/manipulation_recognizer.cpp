/*
 * Turns touch input into manipulation events for the element below the first finger. Presses and
 * releases set a new grip, the middle and spread of the fingers, and moves are measured against
 * it. Once the fingers have moved far enough, every move is reported; after the last finger
 * leaves, a timer goes on reporting a slowing movement until Complete.
 */
#include "veltramond/platform/input/manipulation_recognizer.h"

#include "veltramond/platform/input/event_route.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::platform {

using namespace std::chrono_literals;
using Milliseconds = std::chrono::duration<double, std::milli>;

// A finger that trembles does not move.
static constexpr double Threshold = 8;
// Fingers that have rested before they leave throw nothing.
static constexpr auto RestTime = 50ms;

static double Length(Point vector) {
    return std::hypot(vector.x, vector.y);
}

ManipulationRecognizer::ManipulationRecognizer() : coastTimer(16ms) {
    coasting = coastTimer.Tick().Subscribe([this](auto&, auto) { Coast(); });
}

// Fingers at (0, 0) and (10, 0) give the center (5, 0) and the spread 5. A single finger has the
// spread 0, and no fingers give an empty grip.
ManipulationRecognizer::Grip ManipulationRecognizer::FindGrip() const {
    Grip found;
    double count = static_cast<double>(fingers.size());
    for (const auto& [id, position] : fingers) {
        found.center = found.center + Point{position.x / count, position.y / count};
    }
    // Needs the finished center, hence a second loop.
    for (const auto& [id, position] : fingers) found.spread += Length(position - found.center) / count;
    return found;
}

void ManipulationRecognizer::OnPressed(const PointerInput& input, const Ref<UIElement>& below) {
    if (input.pointer.pointerDeviceType != PointerDeviceType::Touch) return;
    // A touch stops a movement that is still running out. This has to come before the new source
    // is set, because Complete clears it.
    if (coastTimer.IsEnabled()) Complete();
    bool isFirst = fingers.empty();
    fingers[input.pointer.pointerId] = input.position;
    // Measured anew with the added finger, so that its arrival does not count as movement.
    grip = FindGrip();
    if (!isFirst || !below) return;
    source = below;
    hasMoved = false;
    velocity = {};
    auto arguments = Make<ManipulationRoutedEventArgs>(below);
    EventRoute::OfPointer(*below).Raise(RoutedEvents::ManipulationStarting, *arguments);
}

void ManipulationRecognizer::OnMoved(const PointerInput& input) {
    auto finger = fingers.find(input.pointer.pointerId);
    if (finger == fingers.end()) return;
    finger->second = input.position;
    MoveTo(FindGrip());
}

void ManipulationRecognizer::MoveTo(const Grip& next) {
    // A spread from 50 to 60 gives the scale 1.2; a single finger has no spread to divide by and
    // keeps 1.
    ManipulationDelta delta{next.center - grip.center, grip.spread > 0 ? next.spread / grip.spread : 1};
    // The grip stays as it was until the threshold is passed, so small steps add up: 5 pixels and
    // 5 more make 10, which is reported as one delta.
    hasMoved |= Length(delta.translation) > Threshold || std::abs(next.spread - grip.spread) > Threshold;
    if (!hasMoved) return;

    auto now = base::Clock::Current().SteadyNow();
    // At least one millisecond, so that two moves at the same instant do not divide by zero.
    double time = std::max(1.0, Milliseconds(now - lastMove).count());
    velocity = {delta.translation.x / time, delta.translation.y / time};
    lastMove = now;
    grip = next;
    Report(delta, false);
}

void ManipulationRecognizer::OnReleased(const PointerInput& input) {
    if (fingers.erase(input.pointer.pointerId) == 0) return;
    if (!fingers.empty()) {
        grip = FindGrip();  // the others go on from where they are
    } else if (!hasMoved) {
        // A touch that never moved ends without ManipulationCompleted.
        source.reset();
    } else {
        StartInertia();
    }
}

void ManipulationRecognizer::Report(ManipulationDelta delta, bool isInertial) {
    auto element = source.lock();
    if (!element) return;
    auto arguments = Make<ManipulationDeltaRoutedEventArgs>(element, delta, isInertial);
    EventRoute::OfPointer(*element).Raise(RoutedEvents::ManipulationDelta, *arguments);
}

void ManipulationRecognizer::StartInertia() {
    auto element = source.lock();
    if (!element) return;
    auto arguments = Make<ManipulationInertiaStartingRoutedEventArgs>(element);
    EventRoute::OfPointer(*element).Raise(RoutedEvents::ManipulationInertiaStarting, *arguments);
    // Read after the handlers have run, since they may change it.
    deceleration = arguments->desiredDeceleration;
    auto now = base::Clock::Current().SteadyNow();
    // Coast divides by the speed, so a velocity of zero must not reach it.
    if (now - lastMove > RestTime || velocity == Point()) return Complete();
    lastMove = now;
    coastTimer.Start();
}

void ManipulationRecognizer::Coast() {
    auto now = base::Clock::Current().SteadyNow();
    // The time that really passed, so a late tick covers a longer way.
    double time = Milliseconds(now - lastMove).count();
    lastMove = now;
    double speed = Length(velocity);
    double slower = std::max(0.0, speed - deceleration * time);
    // Mean speed times time: from 1 pixel per millisecond with the deceleration 0.00096, 16 ms
    // slow it to 0.98464 and cover about 15.88 pixels.
    double way = (speed + slower) / 2 * time;
    Point direction{velocity.x / speed, velocity.y / speed};
    velocity = {direction.x * slower, direction.y * slower};
    Report({{direction.x * way, direction.y * way}, 1}, true);
    if (slower == 0) Complete();
}

void ManipulationRecognizer::Complete() {
    coastTimer.Stop();
    // The source is cleared before the event, so a handler that leads back here finds nothing to
    // complete.
    auto element = std::exchange(source, {}).lock();
    if (!element) return;
    auto arguments = Make<ManipulationRoutedEventArgs>(element);
    EventRoute::OfPointer(*element).Raise(RoutedEvents::ManipulationCompleted, *arguments);
}

}  // namespace veltramond::platform
