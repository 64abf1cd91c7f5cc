#pragma once

#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

#include <optional>
#include <vector>

namespace veltramond::platform {
class FrameworkElement;
class Storyboard;
class Style;
}  // namespace veltramond::platform

namespace veltramond::ui {

class TransitioningContentPresenter;

enum class ContentTransitionMode { In = 0, Out = 1 };
enum class ContentTransitionDirection {
    Default = 0,
    Down = 1,
    Up = 2,
    Forward = 3,
    Backward = 4,
    ForwardDown = 5,
    ForwardUp = 6,
    BackwardDown = 7,
    BackwardUp = 8,
};

/// Leads the eye from one content to the next. Serves any number of presenters, also at the same time. Subclasses start in
/// OnStarted and call EndTransition once; this one ends at once.
class ContentTransitionBase : public platform::DependencyObject {
    CLASS(ContentTransitionBase, platform::DependencyObject)
public:
    /// Whether nothing may be seen outside the presenter.
    PROPERTY(bool, ClipToBounds)
    /// Whether the new content lies above the old one.
    PROPERTY(bool, IsToContentTopMost)

    void BeginTransition(TransitioningContentPresenter& presenter, platform::FrameworkElement& fromContent,
                         platform::FrameworkElement& toContent);
    /// Ends what runs on the presenter before it returns.
    virtual void StopTransition(TransitioningContentPresenter&) {}

protected:
    virtual void OnStarted(TransitioningContentPresenter& presenter, platform::FrameworkElement& fromContent,
                           platform::FrameworkElement& toContent);
    static void EndTransition(TransitioningContentPresenter& presenter);
};

/// Runs an animation on each side, or on one of them, and gives both temporary styles. Over when the last one is.
class StoryboardContentTransitionBase : public ContentTransitionBase {
    CLASS(StoryboardContentTransitionBase, ContentTransitionBase)
public:
    ~StoryboardContentTransitionBase() override;
    void StopTransition(TransitioningContentPresenter& presenter) override;

protected:
    // What a transition consists of. The animations have their targets already; null stands for nothing.
    virtual Ref<platform::Storyboard> GetFromContentStoryboard(TransitioningContentPresenter&, platform::FrameworkElement&);
    virtual Ref<const platform::Style> GetFromContentStyle(TransitioningContentPresenter&, platform::FrameworkElement&);
    virtual Ref<platform::Storyboard> GetToContentStoryboard(TransitioningContentPresenter&, platform::FrameworkElement&);
    virtual Ref<const platform::Style> GetToContentStyle(TransitioningContentPresenter&, platform::FrameworkElement&);

    void OnStarted(TransitioningContentPresenter& presenter, platform::FrameworkElement& fromContent,
                   platform::FrameworkElement& toContent) override;

private:
    struct Running;

    std::vector<Ref<Running>> running;
};

/// A transition that takes a time. Automatic: as long as the presenter says.
class TimedContentTransition : public StoryboardContentTransitionBase {
    CLASS(TimedContentTransition, StoryboardContentTransitionBase)
public:
    PROPERTY(platform::TimeSpan, BeginTime)
    PROPERTY(platform::Duration, Duration)
    PROPERTY(ContentTransitionMode, Mode)

protected:
    platform::Duration DurationOn(const TransitioningContentPresenter& presenter) const;
    Ref<platform::Storyboard> MakeStoryboard() const;
    virtual void OnModeChanged();
};

/// The new content appears above the old one, or the old one disappears above the new one.
class FadeContentTransition final : public TimedContentTransition {
    CLASS(FadeContentTransition, TimedContentTransition)
protected:
    Ref<platform::Storyboard> GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                       platform::FrameworkElement& content) override;
    Ref<platform::Storyboard> GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                     platform::FrameworkElement& content) override;
};

/// As if one came closer, or went away.
class FadedZoomContentTransition final : public TimedContentTransition {
    CLASS(FadedZoomContentTransition, TimedContentTransition)
public:
    // How much is added to or taken from the size: half of it at the most.
    PROPERTY(double, ZoomInPercentage)
    PROPERTY(double, ZoomOutPercentage)

protected:
    Ref<platform::Storyboard> GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                       platform::FrameworkElement& content) override;
    Ref<const platform::Style> GetFromContentStyle(TransitioningContentPresenter& presenter,
                                                   platform::FrameworkElement& content) override;
    Ref<platform::Storyboard> GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                     platform::FrameworkElement& content) override;
    Ref<const platform::Style> GetToContentStyle(TransitioningContentPresenter& presenter,
                                                 platform::FrameworkElement& content) override;
    void OnModeChanged() override {}

private:
    /// The opacity changes in half the time in one of the two modes.
    Ref<platform::Storyboard> MakeZoom(const TransitioningContentPresenter& presenter, platform::FrameworkElement& content,
                                       ContentTransitionMode fastMode, double fromOpacity, double fromScale,
                                       double toScale) const;
    static double Limit(double percentage);
};

/// The new content moves in, or the old one moves out. The other side stays where it is, unless it is pushed.
class SlideContentTransition final : public TimedContentTransition {
    CLASS(SlideContentTransition, TimedContentTransition)
public:
    PROPERTY(ContentTransitionDirection, Direction)
    PROPERTY(bool, IsFromContentPushed)

protected:
    void OnConstructed() override;
    Ref<platform::Storyboard> GetFromContentStoryboard(TransitioningContentPresenter& presenter,
                                                       platform::FrameworkElement& content) override;
    Ref<const platform::Style> GetFromContentStyle(TransitioningContentPresenter& presenter,
                                                   platform::FrameworkElement& content) override;
    Ref<platform::Storyboard> GetToContentStoryboard(TransitioningContentPresenter& presenter,
                                                     platform::FrameworkElement& content) override;
    Ref<const platform::Style> GetToContentStyle(TransitioningContentPresenter& presenter,
                                                 platform::FrameworkElement& content) override;

private:
    struct Way {
        Point from;  // in sizes of the content
        Point to;
    };

    /// Nothing for a side that stays.
    std::optional<Way> WayOf(ContentTransitionMode side, const TransitioningContentPresenter& presenter) const;
    Ref<platform::Storyboard> MakeSlide(ContentTransitionMode side, const TransitioningContentPresenter& presenter,
                                        platform::FrameworkElement& content) const;
    Ref<const platform::Style> MakeStyle(ContentTransitionMode side, const TransitioningContentPresenter& presenter,
                                         const platform::FrameworkElement& content) const;
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::ContentTransitionMode, u"ContentTransitionMode", {u"In", 0}, {u"Out", 1})
ENUMERATION(veltramond::ui::ContentTransitionDirection, u"ContentTransitionDirection", {u"Default", 0}, {u"Down", 1},
            {u"Up", 2}, {u"Forward", 3}, {u"Backward", 4}, {u"ForwardDown", 5}, {u"ForwardUp", 6}, {u"BackwardDown", 7},
            {u"BackwardUp", 8})
