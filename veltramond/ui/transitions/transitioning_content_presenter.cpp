/*
 * Moves the old content into a second presenter, puts the new content into the current one and
 * lets a transition animate the two. StartTransition is the way in for property changes and new
 * templates; CompleteTransition is the way out, reached directly when nothing is to be animated.
 * It hides and empties the previous presenters and reports both contents. The transition under way
 * is remembered in between, so that a further change can stop it.
 */
#include "veltramond/ui/transitions/transitioning_content_presenter.h"

#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/clip_to_bounds_behavior.h"

#include <utility>

namespace veltramond::ui {

using platform::Affects;
using platform::ContentPresenter;

// These three share one callback, so setting Content and then ContentTemplate starts two runs, and
// the second stops the first.
DEFINE_PROPERTY(TransitioningContentPresenter, Content, nullptr, Affects::Nothing,
                &TransitioningContentPresenter::StartTransition)
DEFINE_PROPERTY(TransitioningContentPresenter, ContentTemplate, nullptr, Affects::Nothing,
                &TransitioningContentPresenter::StartTransition)
DEFINE_PROPERTY(TransitioningContentPresenter, ContentTemplateSelector, nullptr, Affects::Nothing,
                &TransitioningContentPresenter::StartTransition)
DEFINE_PROPERTY(TransitioningContentPresenter, Transition, nullptr)
DEFINE_PROPERTY(TransitioningContentPresenter, DefaultDuration, std::chrono::milliseconds(200))
DEFINE_PROPERTY(TransitioningContentPresenter, DefaultDirection, ContentTransitionDirection::Forward)

static void Show(ContentPresenter& presenter, const Value& content, const Ref<platform::DataTemplate>& contentTemplate,
                 const Ref<platform::DataTemplateSelector>& selector) {
    presenter.SetContent(content);
    presenter.SetContentTemplate(contentTemplate);
    presenter.SetContentTemplateSelector(selector);
}

static void Empty(ContentPresenter* presenter) {
    if (presenter) Show(*presenter, nullptr, nullptr, nullptr);
}

void TransitioningContentPresenter::OnConstructed() {
    Control::OnConstructed();
    // Not reset on unloading, so a control that is loaded again still animates its changes.
    loaded = Loaded().Subscribe([this](auto&, auto) { wasLoaded = true; });
}

void TransitioningContentPresenter::OnApplyTemplate() {
    // The old parts must release their content before the new ones take it, as an element has one
    // place only. Parts are null the first time.
    for (const auto& part : {previousBottom, current, previousTop}) Empty(part.get());
    Control::OnApplyTemplate();
    previousBottom = GetTemplateChild<ContentPresenter>(u"PART_PreviousContentPresenterBottom");
    current = GetTemplateChild<ContentPresenter>(u"PART_CurrentContentPresenter");
    previousTop = GetTemplateChild<ContentPresenter>(u"PART_PreviousContentPresenterTop");
    // A new template brings no old content to lead away from. Before loading, StartTransition
    // skips the transition anyway.
    skipsTransition = wasLoaded;
    StartTransition();
}

void TransitioningContentPresenter::StartTransition() {
    // Comes first because the next run reuses the same previous presenters.
    if (currentTransition) currentTransition->StopTransition(*this);
    auto transition = std::exchange(skipsTransition, false) || !wasLoaded ? nullptr : Transition();
    Ref<ContentPresenter> previous;
    if (current) {
        // If the new content is to lie on top, the old one goes underneath, provided the template
        // has that part. Without a transition it still passes through the top part, where
        // CompleteTransition picks it up for the event.
        previous = transition && transition->IsToContentTopMost() && previousBottom ? previousBottom : previousTop;
        if (previous) {
            Value content = current->Content();
            current->SetContent(nullptr);  // an element has one place only
            Show(*previous, content, current->ContentTemplate(), current->ContentTemplateSelector());
            previous->SetVisibility(platform::Visibility::Visible);
        }
        Show(*current, Content(), ContentTemplate(), ContentTemplateSelector());
    }
    // Content that is itself an element is made visible, even if it was handed over hidden, and
    // laid out before the transition begins.
    if (auto element = base::As<platform::UIElement>(Content().Object())) {
        element->SetVisibility(platform::Visibility::Visible);
        element->UpdateLayout();
    }
    if (!transition || !previous) return CompleteTransition();
    // Set before BeginTransition, since a transition may end within that call; setting it
    // afterwards would bring back a finished one.
    currentTransition = transition;
    ClipToBoundsBehavior::SetClipToBounds(*this, transition->ClipToBounds());
    transition->BeginTransition(*this, *previous, *current);
}

void TransitioningContentPresenter::CompleteTransition() {
    Value fromContent;
    for (const auto& previous : {previousBottom, previousTop}) {
        if (!previous) continue;
        // Read before the part is emptied. The unused part holds null, so going from A to B
        // reports A whichever part held it.
        if (fromContent.IsNull()) fromContent = previous->Content();
        previous->SetVisibility(platform::Visibility::Collapsed);
        Empty(previous.get());
    }
    // Cleared before the event, so that a handler that sets new content doesn't stop a finished
    // transition.
    currentTransition = nullptr;
    OnTransitionCompleted(fromContent, current ? current->Content() : Value());
}

void TransitioningContentPresenter::OnTransitionCompleted(const Value& fromContent, const Value& toContent) {
    // An override that doesn't call this one keeps the event from being raised.
    transitionCompleted.Raise(*this, {fromContent, toContent});
}

}  // namespace veltramond::ui
