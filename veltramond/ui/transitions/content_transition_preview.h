#pragma once

#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/ui/transitions/transitioning_content_presenter.h"

#include <array>

namespace veltramond::ui {

/// Shows what a transition looks like, by going back and forth between two cards. Template part: "PART_Presenter".
class ContentTransitionPreview : public platform::Control {
    CLASS(ContentTransitionPreview, platform::Control)
public:
    // The template hands them to the presenter.
    PROPERTY(Ref<ContentTransitionBase>, Transition)
    PROPERTY(platform::Duration, DefaultDuration)
    PROPERTY(ContentTransitionDirection, DefaultDirection)

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    void UpdateTimer();
    void ShowOtherCard();

    Ref<TransitioningContentPresenter> presenter;
    std::array<Ref<platform::UIElement>, 2> cards;
    size_t shownCard = 0;
    platform::DispatcherTimer timer{std::chrono::milliseconds(1500)};
    std::vector<Subscription> subscriptions;
    Subscription transitionCompleted;
};

}  // namespace veltramond::ui
