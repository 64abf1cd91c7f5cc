/*
 * Draws the splash screen and animates its way out. The logo breathes while status messages appear
 * at a limited rate. StartHandoff then shrinks the logo, OpenWindow replaces it with a hole of the
 * same shape that grows while the cover fades, and the completed event ends the sequence. The
 * storyboard in shrinking also serves as the mark that the handoff has begun.
 */
#include "app/ui/pages/splash_page.h"

#include "app/core/services/status_service.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/input/pointer_events.h"

#include <algorithm>
#include <cmath>

namespace veltramond::app {

using base::Make;
using platform::CanvasGeometry;
using platform::Matrix3x2;
using platform::Point;

constexpr auto BackgroundColor = platform::Color::FromArgb(0xFFAB002B);
constexpr auto LogoColor = platform::Color::FromArgb(0xFFFFFFFF);

/// Of the sign, when it becomes a hole.
constexpr double HoleScale = 1.0 / 3;

// Animations change these properties, and each change has to repaint. Animate is given their names
// as text, so a new name must be carried over there too.
DEFINE_PROPERTY(SplashLogo, LogoScale, 1.0, platform::Affects::Render)
DEFINE_PROPERTY(SplashLogo, LogoAngle, 0.0, platform::Affects::Render)
DEFINE_PROPERTY(SplashControl, Handoff, 0.0, platform::Affects::Render)

/// The strokes of the program's icon, around (0, 0).
static const CanvasGeometry& Logo() {
    static const auto logo = [] {
        // Each figure needs seven points. The bar has four corners, so its last one is repeated,
        // which only adds lines of no length.
        constexpr Point Outline[][7] = {
            {{-38, -24}, {-25, -24}, {-8, 14}, {9, -24}, {22, -24}, {-3, 28}, {-13, 28}},
            {{29, -28}, {37, -28}, {37, 28}, {29, 28}, {29, 28}, {29, 28}, {29, 28}},
        };
        platform::CanvasPathBuilder builder;
        for (const auto& figure : Outline) {
            builder.BeginFigure(figure[0]);
            for (size_t i = 1; i < std::size(figure); ++i) builder.AddLine(figure[i]);
            builder.EndFigure(true);
        }
        return builder.Build();
    }();
    return logo;
}

static CanvasGeometry PlaceLogo(Point center, double scale, double angle) {
    // Scaled and turned first, while the sign is still around (0, 0), and moved last. In another
    // order it would swing around the corner of the drawing area.
    return Logo().Transform(Matrix3x2::Scale(scale, scale) * Matrix3x2::Rotation(angle) *
                            Matrix3x2::Translation(center.x, center.y));
}

void SplashLogo::OnRender(platform::DrawingSession& session) {
    session.FillGeometry(PlaceLogo({ActualWidth() / 2, ActualHeight() / 2}, LogoScale(), LogoAngle()), {}, LogoColor);
}

void SplashControl::OnRender(platform::DrawingSession& session) {
    platform::Rect all(0, 0, ActualWidth(), ActualHeight());
    // Before the handoff the cover has no hole yet.
    if (Handoff() == 0) return session.FillRectangle(all, BackgroundColor);
    // Squaring gives a slow start. At 800 by 600 the reach is 125; a Handoff of 0.5 gives 0.25,
    // hence a hole scale of about 31.6 and an alpha of 191. At 1 the alpha is 0 and the cover is
    // gone.
    double eased = Handoff() * Handoff();
    double reach = std::hypot(all.width, all.height) / 8;
    const CanvasGeometry parts[] = {CanvasGeometry::Rectangle(all),
                                    PlaceLogo({all.width / 2, all.height / 2 - 24}, HoleScale + eased * reach, 0)};
    auto alpha = static_cast<uint8_t>(std::lround(255 * (1 - eased)));
    session.FillGeometry(CanvasGeometry::Group(parts), {}, BackgroundColor.WithAlpha(alpha));
}

// --- The page

SplashPage::~SplashPage() = default;

void SplashPage::OnConstructed() {
    Control::OnConstructed();
    subscriptions.push_back(timer.Tick().Subscribe([this](auto&, auto) {
        // Each start gives one tick. Changes that come while it runs are merged, and the tick
        // shows whichever message is current then. After the first tick the wait is 500 ms.
        timer.Stop();
        timer.SetInterval(std::chrono::milliseconds(500));
        ShowStatus();
    }));
    if (!status) return;
    subscriptions.push_back(status->CurrentMessageChanged().Subscribe([this](auto&, auto) { OnStatusChanged(); }));
}

void SplashPage::OnApplyTemplate() {
    Control::OnApplyTemplate();
    splash = GetTemplateChild<SplashControl>(u"PART_Splash");
    logo = GetTemplateChild<SplashLogo>(u"PART_Logo");
    statusBlock = GetTemplateChild<platform::TextBlock>(u"PART_Status");
    // Picks up a message that was set before the template was there.
    ShowStatus();
    StartBreathing();
}

void SplashPage::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    arguments.SetHandled(true);
    // Only notes the press; the handoff is not started from here.
    isDismissed = true;
}

void SplashPage::OnStatusChanged() {
    // A running timer is not started again, or a quick stream of messages could put off the
    // display forever.
    if (!timer.IsEnabled() && !shrinking) timer.Start();
}

void SplashPage::ShowStatus() {
    if (!statusBlock || !status) return;
    // What was said last stays, so that the user sees what takes so long.
    if (const auto& message = status->CurrentMessage()) statusBlock->SetText(*message);
}

static void Animate(platform::Storyboard& storyboard, const base::Ref<platform::FrameworkElement>& element,
                    std::u16string_view property, double to, std::chrono::milliseconds duration) {
    auto animation = Make<platform::DoubleAnimation>();
    // No start value is set, so the animation sets out from the value the property has.
    animation->SetTo(to);
    animation->SetDuration(duration);
    platform::Storyboard::SetTarget(*animation, element);
    platform::Storyboard::SetTargetProperty(*animation, std::u16string(property));
    storyboard.Children().Add(animation);
}

void SplashPage::StartBreathing() {
    if (!logo) return;
    using std::chrono::milliseconds;
    breathing = Make<platform::Storyboard>();
    Animate(*breathing, logo, u"LogoScale", 1.1, milliseconds(1000));
    Animate(*breathing, logo, u"LogoAngle", 3.0, milliseconds(2000));
    // With the way back, the size repeats every 2 seconds and the angle every 4. Both wait 1.5
    // seconds, so a quick start shows a still logo.
    for (const auto& child : breathing->Children()) {
        auto animation = base::As<platform::DoubleAnimation>(child);
        animation->SetBeginTime(milliseconds(1500));
        animation->SetEasingFunction(Make<platform::QuadraticEase>());
        animation->SetAutoReverse(true);
        animation->SetRepeatForever(true);
    }
    breathing->Begin();
}

void SplashPage::StartHandoff() {
    if (shrinking) return;
    timer.Stop();
    // Set before the early return below, so a second call does nothing and later messages no
    // longer start the timer.
    shrinking = Make<platform::Storyboard>();
    // Otherwise two storyboards would drive LogoScale at once.
    if (breathing) breathing->Stop();
    if (statusBlock) statusBlock->SetVisibility(platform::Visibility::Collapsed);
    if (!splash || !logo) {
        // Without the parts there is nothing to animate, and listeners are called before
        // StartHandoff returns.
        completed.Raise(*this, nullptr);
        return;
    }
    SetIsHitTestVisible(false);
    Animate(*shrinking, logo, u"LogoScale", HoleScale, std::chrono::milliseconds(150));
    // Subscribed before Begin, so the end cannot be missed.
    subscriptions.push_back(shrinking->Completed().Subscribe([this](auto&, auto) { OpenWindow(); }));
    shrinking->Begin();
}

void SplashPage::OpenWindow() {
    // Runs only after StartHandoff has found both parts, hence no null checks. The hole starts at
    // HoleScale, the size the logo has just shrunk to, so it can take the logo's place.
    logo->SetVisibility(platform::Visibility::Collapsed);
    opening = Make<platform::Storyboard>();
    Animate(*opening, splash, u"Handoff", 1.0, std::chrono::milliseconds(350));
    subscriptions.push_back(opening->Completed().Subscribe([this](auto&, auto) { completed.Raise(*this, nullptr); }));
    opening->Begin();
}

}  // namespace veltramond::app
