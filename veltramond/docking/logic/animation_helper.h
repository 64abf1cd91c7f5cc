#pragma once

#include "veltramond/docking/names.h"

#include <initializer_list>
#include <optional>
#include <string_view>

namespace veltramond::platform {
class Control;
class EasingFunctionBase;
class FrameworkElement;
class Storyboard;
}  // namespace veltramond::platform

namespace veltramond::docking {

class AnimationHelper {
public:
    struct Step {
        std::u16string_view property;
        double from;
        double to;
        Ref<platform::EasingFunctionBase> easing = nullptr;  // else quickly at first
    };
    /// Moves several numbers of an element at once. Without time they are there when the call returns.
    static Ref<platform::Storyboard> Animate(const Ref<platform::FrameworkElement>& element, double seconds,
                                             std::initializer_list<Step> steps);

    struct PopupSettings {
        double duration = 0;  // in seconds
        bool canFade = true;
        bool canScale = true;
        bool isClosing = false;
        double hiddenOpacity = 0;
        double hiddenScale = 1;
    };
    /// Lets a control come or go. One that grows needs a scale transform as its render transform.
    static void AnimatePopup(platform::Control& control, const PopupSettings& settings);
};

}  // namespace veltramond::docking
