#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/ui/data/event_args.h"
#include "veltramond/ui/transitions/content_transition.h"

namespace veltramond::platform {
class ContentPresenter;
class DataTemplate;
class DataTemplateSelector;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// Shows its content, and leads over to the next one with a transition. Changes before it is loaded come at once.
///
/// Template parts, one above the other: "PART_PreviousContentPresenterBottom", "PART_CurrentContentPresenter",
/// "PART_PreviousContentPresenterTop".
class TransitioningContentPresenter : public platform::Control {
    CLASS(TransitioningContentPresenter, platform::Control)
public:
    PROPERTY(Value, Content)
    PROPERTY(Ref<platform::DataTemplate>, ContentTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ContentTemplateSelector)
    PROPERTY(Ref<ContentTransitionBase>, Transition)
    // For transitions that don't say it themselves.
    PROPERTY(platform::Duration, DefaultDuration)
    PROPERTY(ContentTransitionDirection, DefaultDirection)

    /// Once for each change, when the old content is gone.
    Event<TransitioningContentPresenter&, const PropertyChangedEventArgs<Value>&>& TransitionCompleted() {
        return transitionCompleted;
    }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    virtual void OnTransitionCompleted(const Value& fromContent, const Value& toContent);

private:
    friend class ContentTransitionBase;

    void StartTransition();
    void CompleteTransition();

    Ref<platform::ContentPresenter> previousBottom;
    Ref<platform::ContentPresenter> current;
    Ref<platform::ContentPresenter> previousTop;
    Ref<ContentTransitionBase> currentTransition;
    Subscription loaded;
    bool wasLoaded = false;
    bool skipsTransition = false;
    Event<TransitioningContentPresenter&, const PropertyChangedEventArgs<Value>&> transitionCompleted;
};

}  // namespace veltramond::ui
