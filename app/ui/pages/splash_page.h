#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <string>

namespace veltramond::platform {
class Storyboard;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::app {

class StatusService;

/// The sign of the program, in the middle. It breathes a little while something is loaded. It is an element of its own, so
/// that its frames paint no more than itself.
class SplashLogo : public platform::FrameworkElement {
    CLASS(SplashLogo, platform::FrameworkElement)
public:
    /// 1 is the sign at rest.
    PROPERTY(double, LogoScale)
    /// In degrees.
    PROPERTY(double, LogoAngle)

protected:
    void OnRender(platform::DrawingSession& session) override;
};

/// The colour of the program. In the end its sign becomes a hole, which grows until the window behind is free.
class SplashControl : public platform::FrameworkElement {
    CLASS(SplashControl, platform::FrameworkElement)
public:
    /// From 0 to 1: how far the window behind is free.
    PROPERTY(double, Handoff)

protected:
    void OnRender(platform::DrawingSession& session) override;
};

/// Lies over the whole window while the first texts take long to load, and says what is being done. Template parts:
/// "PART_Splash" SplashControl, "PART_Logo" SplashLogo, "PART_Status" TextBlock.
class SplashPage : public platform::Control {
    CLASS(SplashPage, platform::Control)
public:
    /// The service outlives the page.
    explicit SplashPage(StatusService* status = nullptr) : status(status) {}
    ~SplashPage() override;

    /// The user has pressed on it, since the window may have other work for them.
    bool IsDismissed() const { return isDismissed; }
    /// Frees the window, and tells when that is done.
    void StartHandoff();
    base::Event<SplashPage&, std::nullptr_t>& Completed() { return completed; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    void OnStatusChanged();
    void ShowStatus();
    void StartBreathing();
    void OpenWindow();

    StatusService* status;
    bool isDismissed = false;
    base::Ref<SplashControl> splash;
    base::Ref<SplashLogo> logo;
    base::Ref<platform::TextBlock> statusBlock;
    /// The first text comes at once, later ones not more often than one can read.
    platform::DispatcherTimer timer{std::chrono::milliseconds(1)};
    base::Ref<platform::Storyboard> breathing;
    base::Ref<platform::Storyboard> shrinking;
    base::Ref<platform::Storyboard> opening;
    std::vector<base::Subscription> subscriptions;
    base::Event<SplashPage&, std::nullptr_t> completed;
};

}  // namespace veltramond::app
