#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/taskboard/names.h"

#include <optional>
#include <random>
#include <string>

namespace veltramond::taskboard {

/// Tilts what is being dragged in the direction of the motion, the more the faster it goes. When the motion stops, it swings
/// back.
class TaskBoardDragAnimationManager {
public:
    /// The path leads from the target to the angle.
    TaskBoardDragAnimationManager(Ref<platform::DependencyObject> targetObject, std::u16string rotationAnglePropertyName,
                                  double maxRotationAngle);

    void NotifyMove(Point location);
    /// It has been let go.
    void NotifyComplete();

private:
    enum class DragDirection { None = 0, Left = 1, Right = 2 };

    Ref<platform::Storyboard> CreateRotationAnimationStoryboard(double targetAngle, double timeFactor) const;

    WeakRef<platform::DependencyObject> targetObject;
    std::u16string rotationAnglePropertyName;
    double maxRotationAngle;
    DragDirection dragDirection = DragDirection::None;
    std::minstd_rand random;
    std::optional<base::Clock::Steady> startTime;  // of the motion that is measured; none before the first move
    Point startLocation;
};

}  // namespace veltramond::taskboard
