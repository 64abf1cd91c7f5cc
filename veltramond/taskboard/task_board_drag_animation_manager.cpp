/*
 * Turns the sideways speed of a drag into short animations of one angle. Moves are gathered until
 * more than a tenth of a second has passed; then the distance and the time give an angle, and a
 * storyboard tilts the target and brings it back to zero. Where one measurement ends the next
 * begins. The target is held weakly, so once it is gone further moves animate nothing.
 */
#include "veltramond/taskboard/task_board_drag_animation_manager.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/animation/key_frames.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace veltramond::taskboard {

// In seconds.
static constexpr double AnimationToDragRotationTime = 0.5;
static constexpr double AnimationToZeroRotationTime = 0.7;
static constexpr double EventCombineTimeThreshold = 0.1;
// So many pixels a second tilt it as far as it goes.
static constexpr double VelocityFactorDivisor = 200;

TaskBoardDragAnimationManager::TaskBoardDragAnimationManager(Ref<platform::DependencyObject> target,
                                                             std::u16string rotationAnglePropertyName,
                                                             double maxRotationAngle)
    : targetObject(target),
      rotationAnglePropertyName(std::move(rotationAnglePropertyName)),
      maxRotationAngle(maxRotationAngle) {
    if (!target) throw base::ArgumentNullException(u"targetObject");
    // The parameter of the same name has been moved from by now, so the member has to be asked.
    if (this->rotationAnglePropertyName.empty()) throw base::ArgumentNullException(u"rotationAnglePropertyName");
}

void TaskBoardDragAnimationManager::NotifyMove(Point location) {
    auto now = base::Clock::Current().SteadyNow();
    if (!startTime) {
        startTime = now;
        startLocation = location;
        return;
    }
    double seconds = std::chrono::duration<double>(now - *startTime).count();
    // The start stays as it is, so the next move measures the whole way since then and nothing is
    // lost.
    if (seconds <= EventCombineTimeThreshold) return;

    double distance = location.x - startLocation.x;
    auto direction = distance > 0 ? DragDirection::Right : DragDirection::Left;
    if (std::abs(distance) > 1) {
        // 30 pixels in 0.6 seconds are 50 a second, a factor of 0.25. With a greatest angle of 8
        // that tilts by 2, plus a random part below 1. The lower bound keeps a slow drag from
        // standing quite still.
        double velocityFactor = std::clamp(std::abs(distance / seconds) / VelocityFactorDivisor, 0.1, 1.0);
        double chance = std::uniform_real_distribution<double>(0, 1)(random);
        double angle = chance + std::abs(maxRotationAngle) * velocityFactor;
        // After a turn the tilt takes its full half second. Further motion the same way gets there
        // sooner the slower it is: a factor of 0.25 makes it 0.125 seconds.
        double timeFactor = direction != dragDirection ? 1 : velocityFactor;
        if (direction == DragDirection::Left) angle = -angle;
        if (auto storyboard = CreateRotationAnimationStoryboard(angle, timeFactor)) storyboard->Begin();
    }
    dragDirection = direction;
    startTime = now;
    startLocation = location;
}

Ref<platform::Storyboard> TaskBoardDragAnimationManager::CreateRotationAnimationStoryboard(double targetAngle,
                                                                                           double timeFactor) const {
    auto target = targetObject.lock();
    if (!target) return nullptr;
    auto animation = Make<platform::KeyFrameAnimation>();
    auto addFrame = [&](double seconds, double angle, Ref<platform::EasingFunctionBase> easing) {
        auto frame = Make<platform::KeyFrame>();
        frame->SetKeyTime(std::chrono::duration_cast<platform::TimeSpan>(std::chrono::duration<double>(seconds)));
        frame->SetValue(angle);
        frame->SetEasingFunction(std::move(easing));
        animation->KeyFrames().Add(frame);
    };
    addFrame(timeFactor * AnimationToDragRotationTime, targetAngle, Make<platform::QuadraticEase>());
    // Not scaled by the factor: the angle is back at zero 1.2 seconds after the start, however
    // early the tilt was reached.
    addFrame(AnimationToDragRotationTime + AnimationToZeroRotationTime, 0, Make<platform::BackEase>());

    auto storyboard = Make<platform::Storyboard>();
    platform::Storyboard::SetTarget(*animation, target);
    platform::Storyboard::SetTargetProperty(*animation, rotationAnglePropertyName);
    storyboard->Children().Add(animation);
    return storyboard;
}

// Does not wait for a swing that is under way, but takes the angle to zero in 0.2 seconds.
void TaskBoardDragAnimationManager::NotifyComplete() {
    auto element = base::As<platform::FrameworkElement>(targetObject.lock());
    if (element) {
        ui::FrameworkElementExtensions::AnimateDoubleProperty(element, rotationAnglePropertyName, 0, {.duration = 0.2});
    }
}

}  // namespace veltramond::taskboard
