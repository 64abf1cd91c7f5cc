/*
 * Animates the change from one content of a presenter to another. OnStarted asks a transition for
 * a storyboard and a style for each of the two contents, applies the styles and begins the
 * storyboards; when the last one completes, StopTransition takes everything back and EndTransition
 * tells the presenter. Fade, zoom and slide only supply storyboards and styles and leave this
 * course to the base class. The list of running transitions is keyed by presenter, so one
 * transition object can serve several presenters at once.
 */
#include "veltramond/ui/transitions/content_transition.h"

#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/transitions/transitioning_content_presenter.h"

#include <algorithm>
#include <array>

namespace veltramond::ui {

using platform::Affects;
using platform::FrameworkElement;
using platform::Storyboard;
using platform::Style;
using platform::UIElement;

// Two of these defaults belong together: IsToContentTopMost is true because Mode starts as In, the
// same answer that OnModeChanged gives. Automatic as Duration and Default as Direction hand the
// choice to the presenter.
DEFINE_PROPERTY(ContentTransitionBase, ClipToBounds, false)
DEFINE_PROPERTY(ContentTransitionBase, IsToContentTopMost, true)
DEFINE_PROPERTY(TimedContentTransition, BeginTime, platform::TimeSpan::zero())
DEFINE_PROPERTY(TimedContentTransition, Duration, platform::Duration::Automatic())
DEFINE_PROPERTY(TimedContentTransition, Mode, ContentTransitionMode::In, Affects::Nothing,
                &TimedContentTransition::OnModeChanged)
DEFINE_PROPERTY(FadedZoomContentTransition, ZoomInPercentage, 0.2)
DEFINE_PROPERTY(FadedZoomContentTransition, ZoomOutPercentage, 0.2)
DEFINE_PROPERTY(SlideContentTransition, Direction, ContentTransitionDirection::Default)
DEFINE_PROPERTY(SlideContentTransition, IsFromContentPushed, false)

// --- Any transition

void ContentTransitionBase::BeginTransition(TransitioningContentPresenter& presenter, FrameworkElement& fromContent,
                                            FrameworkElement& toContent) {
    OnStarted(presenter, fromContent, toContent);
}

// Without animations there is nothing to wait for, so the transition ends as soon as it starts.
void ContentTransitionBase::OnStarted(TransitioningContentPresenter& presenter, FrameworkElement&, FrameworkElement&) {
    EndTransition(presenter);
}

void ContentTransitionBase::EndTransition(TransitioningContentPresenter& presenter) {
    presenter.CompleteTransition();
}

// --- With animations

struct StoryboardContentTransitionBase::Running {
    // The content is held weakly, so whoever uses a side has to lock it first and cope with it
    // being gone. The storyboard is null for a side that does not move.
    struct Side {
        WeakRef<FrameworkElement> content;
        Ref<Storyboard> storyboard;
        Subscription completed;  // until it has
    };

    WeakRef<TransitioningContentPresenter> presenter;
    // The content that leaves is at 0, the one that arrives at 1.
    std::array<Side, 2> sides;
    // Counts the storyboards that have begun and not yet completed.
    int animationsLeft = 0;
};

StoryboardContentTransitionBase::~StoryboardContentTransitionBase() = default;

// This and the three hooks below return null, meaning no animation or no style for that side. A
// derived class overrides just what it needs; Fade, for example, supplies no styles.
Ref<Storyboard> StoryboardContentTransitionBase::GetFromContentStoryboard(TransitioningContentPresenter&,
                                                                          FrameworkElement&) {
    return nullptr;
}

Ref<const Style> StoryboardContentTransitionBase::GetFromContentStyle(TransitioningContentPresenter&, FrameworkElement&) {
    return nullptr;
}

Ref<Storyboard> StoryboardContentTransitionBase::GetToContentStoryboard(TransitioningContentPresenter&, FrameworkElement&) {
    return nullptr;
}

Ref<const Style> StoryboardContentTransitionBase::GetToContentStyle(TransitioningContentPresenter&, FrameworkElement&) {
    return nullptr;
}

void StoryboardContentTransitionBase::OnStarted(TransitioningContentPresenter& presenter, FrameworkElement& fromContent,
                                                FrameworkElement& toContent) {
    // The storyboards are asked for before the styles. Slide relies on that: MakeSlide updates the
    // layout, and MakeStyle then reads the actual size of the same content.
    auto fromStoryboard = GetFromContentStoryboard(presenter, fromContent);
    auto toStoryboard = GetToContentStoryboard(presenter, toContent);
    // With no storyboard, no completion would ever arrive to end the transition, so it ends here,
    // before a style is touched.
    if (!fromStoryboard && !toStoryboard) return EndTransition(presenter);
    // The styles bring the transforms that the animations move.
    fromContent.SetStyle(GetFromContentStyle(presenter, fromContent));
    toContent.SetStyle(GetToContentStyle(presenter, toContent));

    auto transition = std::make_shared<Running>();
    transition->presenter = std::static_pointer_cast<TransitioningContentPresenter>(presenter.shared_from_this());
    // shared_from_this gives a pointer to a base type, hence the cast. It also means that the
    // contents and the presenter must already be owned by shared pointers.
    auto weak = [](FrameworkElement& content) {
        return std::static_pointer_cast<FrameworkElement>(content.shared_from_this());
    };
    transition->sides[0] = {weak(fromContent), fromStoryboard, {}};
    transition->sides[1] = {weak(toContent), toStoryboard, {}};
    // Listed before the storyboards begin, because a completion leads to StopTransition, which
    // finds the transition through this list.
    running.push_back(transition);
    for (auto& side : transition->sides) {
        if (!side.storyboard) continue;
        ++transition->animationsLeft;
        // The handler refers to the entry by plain reference because its subscription is stored in
        // that entry. A shared pointer here would let the entry keep itself alive.
        side.completed = side.storyboard->Completed().Subscribe([this, &transition = *transition](auto&, auto) {
            // With two storyboards, the first completion lowers the count from 2 to 1 and returns;
            // the second reaches 0 and ends the transition.
            if (--transition.animationsLeft > 0) return;
            if (auto owner = transition.presenter.lock()) StopTransition(*owner);
        });
        side.storyboard->Begin();
    }
}

// Serves both the natural end and an early stop. If nothing runs for the presenter it returns
// without calling EndTransition, so stopping twice does not complete the transition twice.
void StoryboardContentTransitionBase::StopTransition(TransitioningContentPresenter& presenter) {
    // Entries whose presenter no longer exists are dropped on the way, as there is nobody left to
    // tell about their end.
    std::erase_if(running, [](const auto& transition) { return transition->presenter.expired(); });
    auto place = std::ranges::find_if(running, [&](const auto& item) { return item->presenter.lock().get() == &presenter; });
    if (place == running.end()) return;
    // This copy keeps the entry alive after the erase, since the loop below still works on its
    // sides. Erasing first also means that a nested call for the same presenter finds nothing to
    // stop.
    auto transition = *place;
    running.erase(place);
    for (auto& side : transition->sides) {
        // Unsubscribed before the stop, so that stopping a storyboard can't come back in here as a
        // completion.
        side.completed = {};
        if (side.storyboard) side.storyboard->Stop();
        // Takes away the transform that the style brought, so the content returns to its usual
        // place and size.
        if (auto content = side.content.lock()) content->ClearValue(FrameworkElement::StyleProperty());
    }
    // Comes last, so the presenter hears of the end when both contents are already free of the
    // transition's styles.
    EndTransition(presenter);
}

// Only Automatic is replaced by the presenter's default. The result may still have no time span,
// as with Forever, so callers that calculate with it must check HasTimeSpan.
platform::Duration TimedContentTransition::DurationOn(const TransitioningContentPresenter& presenter) const {
    return Duration() == platform::Duration::Automatic() ? presenter.DefaultDuration() : Duration();
}

// The content that moves belongs on top: the arriving one for In, the leaving one for Out, which
// would otherwise be hidden behind the new content.
void TimedContentTransition::OnModeChanged() {
    ChangeValue(IsToContentTopMostProperty(), Mode() == ContentTransitionMode::In);
}

Ref<Storyboard> TimedContentTransition::MakeStoryboard() const {
    auto storyboard = Make<Storyboard>();
    // The delay is set on the storyboard as a whole, so the animations inside it wait together and
    // stay in step.
    storyboard->SetBeginTime(BeginTime());
    return storyboard;
}

// The path is resolved from the content, so one that starts with RenderTransform needs the
// matching transform to be there. That is why zoom and slide supply a style along with each
// storyboard. Opacity needs none.
static void Animate(Storyboard& storyboard, FrameworkElement& content, std::u16string_view path, double from, double to,
                    platform::Duration duration, bool isEased = true) {
    auto animation = Make<platform::DoubleAnimation>();
    animation->SetFrom(from);
    animation->SetTo(to);
    animation->SetDuration(duration);
    if (isEased) animation->SetEasingFunction(Make<platform::QuadraticEase>());
    Storyboard::SetTarget(*animation, std::static_pointer_cast<platform::DependencyObject>(content.shared_from_this()));
    Storyboard::SetTargetProperty(*animation, std::u16string(path));
    storyboard.Children().Add(animation);
}

// --- Fade

Ref<Storyboard> FadeContentTransition::GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                                FrameworkElement& content) {
    // Only one content fades in each mode. For Out the old one fades away and the new one stays as
    // it is; for In it is the other way round.
    if (Mode() != ContentTransitionMode::Out) return nullptr;
    auto storyboard = MakeStoryboard();
    Animate(*storyboard, content, u"Opacity", 1, 0, DurationOn(presenter), false);
    return storyboard;
}

Ref<Storyboard> FadeContentTransition::GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                              FrameworkElement& content) {
    if (Mode() != ContentTransitionMode::In) return nullptr;
    auto storyboard = MakeStoryboard();
    Animate(*storyboard, content, u"Opacity", 0, 1, DurationOn(presenter), false);
    return storyboard;
}

// --- Zoom

static Ref<const Style> MakeZoomStyle() {
    // The origin 0.5, 0.5 makes the content scale about its centre. Each call makes its own
    // ScaleTransform, so the two contents can be scaled independently.
    return Make<Style>(FrameworkElement::StaticType(),
                       std::vector<platform::Setter>{{UIElement::RenderTransformOriginProperty(), Point(0.5, 0.5)},
                                                     {UIElement::RenderTransformProperty(),
                                                      Ref<platform::Transform>(Make<platform::ScaleTransform>())}});
}

Ref<const Style> FadedZoomContentTransition::GetFromContentStyle(TransitioningContentPresenter&, FrameworkElement&) {
    return MakeZoomStyle();
}

Ref<const Style> FadedZoomContentTransition::GetToContentStyle(TransitioningContentPresenter&, FrameworkElement&) {
    return MakeZoomStyle();
}

// The opacity runs from fromOpacity to its complement, so 1 fades out and 0 fades in. The side
// whose fastMode equals the current Mode fades in half the time while its scale takes the full
// time: with 400 ms, the fade takes 200.
Ref<Storyboard> FadedZoomContentTransition::MakeZoom(const TransitioningContentPresenter& presenter,
                                                     FrameworkElement& content, ContentTransitionMode fastMode,
                                                     double fromOpacity, double fromScale, double toScale) const {
    auto duration = DurationOn(presenter);
    // A duration without a time span can't be halved and is passed on unchanged.
    bool isFast = Mode() == fastMode && duration.HasTimeSpan();
    auto storyboard = MakeStoryboard();
    Animate(*storyboard, content, u"Opacity", fromOpacity, 1 - fromOpacity,
            isFast ? platform::Duration(duration.TimeSpan() / 2) : duration, false);
    Animate(*storyboard, content, u"RenderTransform.ScaleX", fromScale, toScale, duration);
    Animate(*storyboard, content, u"RenderTransform.ScaleY", fromScale, toScale, duration);
    return storyboard;
}

Ref<Storyboard> FadedZoomContentTransition::GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                                     FrameworkElement& content) {
    bool isIn = Mode() == ContentTransitionMode::In;
    // Both contents scale in the same direction. With the defaults, In takes the old one from 1 to
    // 1.2 and the new one from 0.8 to 1; Out takes the old one from 1 to 0.8 and the new one from
    // 1.2 to 1.
    double zoom = isIn ? Limit(ZoomOutPercentage()) : -Limit(ZoomInPercentage());
    return MakeZoom(presenter, content, ContentTransitionMode::Out, 1, 1, 1 + zoom);
}

Ref<Storyboard> FadedZoomContentTransition::GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                                   FrameworkElement& content) {
    bool isIn = Mode() == ContentTransitionMode::In;
    double zoom = isIn ? Limit(ZoomInPercentage()) : -Limit(ZoomOutPercentage());
    return MakeZoom(presenter, content, ContentTransitionMode::In, 0, 1 - zoom, 1);
}

// The percentage is a fraction, so 0.2 means a fifth and 20 would be cut to 0.5. The limits keep
// scales between 0.5 and 1.5, and a negative value can't reverse the direction.
double FadedZoomContentTransition::Limit(double percentage) {
    return std::clamp(percentage, 0.0, 0.5);
}

// --- Slide

void SlideContentTransition::OnConstructed() {
    TimedContentTransition::OnConstructed();
    // A sliding content starts or ends a full width or height away from its place, and clipping
    // hides it there.
    SetClipToBounds(true);
}

// Gives the place outside, in widths and heights of the content, with y growing downwards. Down is
// one height below, so an arriving content moves up from there. WayOf replaces Default before it
// calls this, so the default branch is left to the direction not listed.
static Point StartOf(ContentTransitionDirection direction) {
    using enum ContentTransitionDirection;
    switch (direction) {
        case Down:
            return {0, 1};
        case Forward:
            return {1, 0};
        case Backward:
            return {-1, 0};
        case ForwardDown:
            return {1, 1};
        case ForwardUp:
            return {1, -1};
        case BackwardDown:
            return {-1, 1};
        case BackwardUp:
            return {-1, -1};
        default:
            return {0, -1};
    }
}

// Gives the start and end of one side in multiples of its size, or nothing if that side stays
// still. The side that matches Mode moves between its place and the point outside; the other moves
// only if pushed, on the opposite side. For Forward and In, the new content goes from 1, 0 to 0, 0
// and a pushed old one from 0, 0 to -1, 0.
std::optional<SlideContentTransition::Way> SlideContentTransition::WayOf(
    ContentTransitionMode side, const TransitioningContentPresenter& presenter) const {
    auto direction = Direction();
    // The transition's own direction comes first, then the presenter's, and Forward if both are
    // Default.
    if (direction == ContentTransitionDirection::Default) direction = presenter.DefaultDirection();
    if (direction == ContentTransitionDirection::Default) direction = ContentTransitionDirection::Forward;
    Point start = StartOf(direction);
    Point opposite(-start.x, -start.y);
    bool isIn = Mode() == ContentTransitionMode::In;
    if (side == Mode()) return isIn ? Way{start, {}} : Way{{}, start};
    if (!IsFromContentPushed()) return std::nullopt;
    return isIn ? Way{{}, opposite} : Way{opposite, {}};
}

Ref<const Style> SlideContentTransition::MakeStyle(ContentTransitionMode side,
                                                   const TransitioningContentPresenter& presenter,
                                                   const FrameworkElement& content) const {
    auto way = WayOf(side, presenter);
    if (!way) return nullptr;
    auto transform = Make<platform::TranslateTransform>();
    // Puts the content at its starting point at once, so it is already there while a begin time is
    // still running. A content 300 wide that arrives Forward starts with X at 300.
    transform->SetX(content.ActualWidth() * way->from.x);
    transform->SetY(content.ActualHeight() * way->from.y);
    return Make<Style>(FrameworkElement::StaticType(), std::vector<platform::Setter>{{UIElement::RenderTransformProperty(),
                                                                                      Ref<platform::Transform>(transform)}});
}

Ref<Storyboard> SlideContentTransition::MakeSlide(ContentTransitionMode side, const TransitioningContentPresenter& presenter,
                                                  FrameworkElement& content) const {
    auto way = WayOf(side, presenter);
    if (!way) return nullptr;
    auto duration = DurationOn(presenter);
    // A slide has to end, or the presenter would wait forever for the completion, so a duration
    // without a time span becomes half a second.
    if (!duration.HasTimeSpan()) duration = std::chrono::milliseconds(500);
    // A content that was only just added may not have a size yet. With a size of zero, start and
    // end would coincide and nothing would move.
    content.UpdateLayout();
    Size size = content.RenderSize();
    auto storyboard = MakeStoryboard();
    Animate(*storyboard, content, u"RenderTransform.X", size.width * way->from.x, size.width * way->to.x, duration);
    Animate(*storyboard, content, u"RenderTransform.Y", size.height * way->from.y, size.height * way->to.y, duration);
    return storyboard;
}

Ref<Storyboard> SlideContentTransition::GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                                 FrameworkElement& content) {
    // The side says which content is meant, leaving or arriving, whatever the Mode is; WayOf
    // compares the two.
    return MakeSlide(ContentTransitionMode::Out, presenter, content);
}

Ref<const Style> SlideContentTransition::GetFromContentStyle(TransitioningContentPresenter& presenter,
                                                             FrameworkElement& content) {
    return MakeStyle(ContentTransitionMode::Out, presenter, content);
}

Ref<Storyboard> SlideContentTransition::GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                               FrameworkElement& content) {
    return MakeSlide(ContentTransitionMode::In, presenter, content);
}

Ref<const Style> SlideContentTransition::GetToContentStyle(TransitioningContentPresenter& presenter,
                                                           FrameworkElement& content) {
    return MakeStyle(ContentTransitionMode::In, presenter, content);
}

}  // namespace veltramond::ui
