#include "app/ui/pages/splash_page.h"

#include "app/core/services/status_service.h"
#include "platform/animation/storyboard.h"
#include "platform/drawing/drawing_session.h"
#include "platform/elements/text_block.h"
#include "platform/input/pointer_events.h"

#include <algorithm>
#include <cmath>

namespace veltramond::app {

using base::Make;
using platform::CanvasGeometry;
using platform::Matrix3x2;
using platform::Point;

constexpr auto BackgroundColor = platform::Color::FromArgb(0xFFAB002B);
constexpr auto LogoColor = platform::Color::FromArgb(0xFFFFFFFF);

DEFINE_PROPERTY(SplashControl, LogoScale, 1.0, platform::Affects::Render)
DEFINE_PROPERTY(SplashControl, LogoAngle, 0.0, platform::Affects::Render)
DEFINE_PROPERTY(SplashControl, Handoff, 0.0, platform::Affects::Render)

/// The strokes of the program's icon, around (0, 0).
static const CanvasGeometry& Logo() {
    static const auto logo = [] {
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

void SplashControl::OnRender(platform::DrawingSession& session) {
    platform::Rect all(0, 0, ActualWidth(), ActualHeight());
    auto placeLogo = [&](double scale, double angle) {
        return Logo().Transform(Matrix3x2::Scale(scale, scale) * Matrix3x2::Rotation(angle) *
                                Matrix3x2::Translation(all.width / 2, all.height / 2 - 24));
    };
    double time = Handoff();
    constexpr double Opening = 0.3;  // until then the sign shrinks to the size of the hole
    if (time <= Opening) {
        session.FillRectangle(all, BackgroundColor);
        double shrunk = 1 - 2.0 / 3 * time / Opening;
        session.FillGeometry(placeLogo(LogoScale() * shrunk, LogoAngle() * (1 - time / Opening)), {}, LogoColor);
        return;
    }
    double opened = (time - Opening) / (1 - Opening);
    double eased = opened * opened;
    double reach = std::hypot(all.width, all.height) / 8;
    const CanvasGeometry parts[] = {CanvasGeometry::Rectangle(all), placeLogo(1.0 / 3 + eased * reach, 0)};
    auto layer = session.CreateLayer(1 - eased);
    session.FillGeometry(CanvasGeometry::Group(parts), {}, BackgroundColor);
}

// --- The page

SplashPage::~SplashPage() = default;

void SplashPage::OnConstructed() {
    Control::OnConstructed();
    subscriptions.push_back(timer.Tick().Subscribe([this](auto&, auto) {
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
    statusBlock = GetTemplateChild<platform::TextBlock>(u"PART_Status");
    ShowStatus();
    StartBreathing();
}

void SplashPage::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    arguments.SetHandled(true);
    isDismissed = true;
}

void SplashPage::OnStatusChanged() {
    if (!timer.IsEnabled() && !handoff) timer.Start();
}

void SplashPage::ShowStatus() {
    if (!statusBlock || !status) return;
    // What was said last stays, so that the user sees what takes so long.
    if (const auto& message = status->CurrentMessage()) statusBlock->SetText(*message);
}

void SplashPage::Animate(platform::Storyboard& storyboard, std::u16string_view property, double to,
                         std::chrono::milliseconds begin, std::chrono::milliseconds duration) {
    auto animation = Make<platform::DoubleAnimation>();
    animation->SetTo(to);
    animation->SetBeginTime(begin);
    animation->SetDuration(duration);
    animation->SetEasingFunction(Make<platform::QuadraticEase>());
    platform::Storyboard::SetTarget(*animation, splash);
    platform::Storyboard::SetTargetProperty(*animation, std::u16string(property));
    storyboard.Children().Add(animation);
}

void SplashPage::StartBreathing() {
    if (!splash) return;
    using std::chrono::milliseconds;
    breathing = Make<platform::Storyboard>();
    for (auto [property, to, duration] : {std::tuple(u"LogoScale", 1.1, 1000), std::tuple(u"LogoAngle", 3.0, 2000)}) {
        Animate(*breathing, property, to, milliseconds(1500), milliseconds(duration));
        breathing->Children()[breathing->Children().Count() - 1]->SetAutoReverse(true);
        breathing->Children()[breathing->Children().Count() - 1]->SetRepeatForever(true);
    }
    breathing->Begin();
}

void SplashPage::StartHandoff() {
    if (handoff) return;
    timer.Stop();
    handoff = Make<platform::Storyboard>();
    if (breathing) breathing->Stop();
    if (statusBlock) statusBlock->SetVisibility(platform::Visibility::Collapsed);
    if (!splash) {
        completed.Raise(*this, nullptr);
        return;
    }
    SetIsHitTestVisible(false);
    auto animation = Make<platform::DoubleAnimation>();
    animation->SetTo(1.0);
    animation->SetDuration(std::chrono::milliseconds(500));
    platform::Storyboard::SetTarget(*animation, splash);
    platform::Storyboard::SetTargetProperty(*animation, u"Handoff");
    handoff->Children().Add(animation);
    subscriptions.push_back(handoff->Completed().Subscribe([this](auto&, auto) { completed.Raise(*this, nullptr); }));
    handoff->Begin();
}

}  // namespace veltramond::app
