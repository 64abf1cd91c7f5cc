/*
 * Builds storyboards that move numeric properties of one element together, and starts them at
 * once. AnimatePopup translates its settings into separate calls of Animate, one for the opacity
 * and one for each scale axis, so fading and scaling can be switched off independently.
 */
#include "veltramond/docking/logic/animation_helper.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/control.h"

#include <string>
#include <utility>

namespace veltramond::docking {

Ref<platform::Storyboard> AnimationHelper::Animate(const Ref<platform::FrameworkElement>& element, double seconds,
                                                   std::initializer_list<Step> steps) {
    // Zero is allowed and only a negative time is refused, before anything has been built.
    if (seconds < 0) throw base::ArgumentOutOfRangeException(u"timeSpan");
    auto storyboard = Make<platform::Storyboard>();
    for (const auto& step : steps) {
        auto animation = Make<platform::DoubleAnimation>();
        animation->SetFrom(step.from);
        animation->SetTo(step.to);
        animation->SetDuration(std::chrono::duration<double>(seconds));
        animation->SetEasingFunction(step.easing ? step.easing : Make<platform::QuadraticEase>());
        platform::Storyboard::SetTarget(*animation, element);
        // Copies the name, so the animation does not depend on the characters behind the caller's
        // view.
        platform::Storyboard::SetTargetProperty(*animation, std::u16string(step.property));
        storyboard->Children().Add(animation);
    }
    storyboard->Begin();
    return storyboard;
}

void AnimationHelper::AnimatePopup(platform::Control& control, const PopupSettings& settings) {
    auto element = RefOf(&control);
    auto animate = [&](std::u16string_view property, double hidden, const Ref<platform::EasingFunctionBase>& easing) {
        // Closing swaps the two ends: with a hidden opacity of 0, opening runs from 0 to 1 and
        // closing from 1 to 0. The default hidden scale of 1 gives 1 to 1, hence no visible
        // growth.
        double from = settings.isClosing ? 1 : hidden;
        double to = settings.isClosing ? hidden : 1;
        Animate(element, settings.duration, {{property, from, to, easing}});
    };
    if (settings.canFade) animate(u"Opacity", settings.hiddenOpacity, nullptr);
    if (!settings.canScale) return;
    // One easing for both axes, so that the control keeps its proportions while it overshoots.
    auto easing = Make<platform::BackEase>();
    animate(u"(UIElement.RenderTransform).(ScaleTransform.ScaleX)", settings.hiddenScale, easing);
    animate(u"(UIElement.RenderTransform).(ScaleTransform.ScaleY)", settings.hiddenScale, easing);
}

}  // namespace veltramond::docking
