/*
 * Frames a floating window inside the dock site and fades it while it is neither active nor under
 * the pointer. The dock host is looked up through a weak link at each use, so once the floating
 * window is gone, moves, bounds and closing fall back to plain behavior. Fading runs in steps:
 * FadeIfAlone checks the conditions, StartFade starts the timer, and its tick calls Fade, which
 * runs the animation. StopFade can end it at either stage.
 */
#include "veltramond/docking/frames/floating_window_control.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/platform/animation/storyboard.h"

#include <algorithm>

namespace veltramond::docking {

FloatingWindowControl::FloatingWindowControl(const Ref<IFloatingWindow>& floatingWindow) : floatingWindow(floatingWindow) {
    if (!floatingWindow) throw base::ArgumentNullException(u"floatingWindow");
}

void FloatingWindowControl::OnConstructed() {
    WindowControl::OnConstructed();
    hoverAdapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    hoverSubscriptions.push_back(hoverAdapter->PointerEntered().Subscribe([this](auto&, auto&) {
        isPointerOver = true;
        StopFade();
    }));
    hoverSubscriptions.push_back(hoverAdapter->PointerExited().Subscribe([this](auto&, auto&) {
        isPointerOver = false;
        FadeIfAlone();
    }));
    fadeTick = fadeTimer.Tick().Subscribe([this](auto&, auto) { Fade(); });
    // Asked for last, when both handlers are in place.
    hoverAdapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerEntered |
                                        ui::InputAdapterEventKinds::PointerExited);
}

Ref<DockHost> FloatingWindowControl::FloatingDockHost() const {
    auto window = floatingWindow.lock();
    return window ? window->GetDockHost() : nullptr;
}

DockSite* FloatingWindowControl::GetDockSite() const {
    auto dockHost = FloatingDockHost();
    return dockHost ? dockHost->GetDockSite() : nullptr;
}

bool FloatingWindowControl::Activate() {
    if (auto* dockSite = GetDockSite()) dockSite->BringHostedFloatingWindowToFront(RefOf(this));
    return WindowControl::Activate();
}

/// The dock host's own drag can dock the window again.
bool FloatingWindowControl::ShouldDragMoveWithExternalLogic(const ui::InputPointerEventArgs& arguments) {
    auto dockHost = FloatingDockHost();
    if (dockHost) dockHost->DragMove({}, &arguments);
    return dockHost != nullptr;
}

Rect FloatingWindowControl::GetAdjustedBounds(const Rect& bounds, ResizeOperation operation) const {
    auto* dockSite = GetDockSite();
    if (!dockSite) return bounds;
    auto frames = dockSite->GetHostedFloatingWindows();
    // These plain pointers stay valid because frames holds the references until the method
    // returns.
    std::vector<const IBoundsProvider*> windows;
    for (const auto& frame : frames) windows.push_back(frame.get());
    return KeepTogether(*dockSite, windows, dockSite->HostedFloatingWindowContainerBounds(), bounds, operation);
}

void FloatingWindowControl::OnClosing(ui::CancelableEventArgs& arguments) {
    auto dockHost = FloatingDockHost();
    // Closing the dock host can close this window in turn. The nested call then ends here and
    // leaves the arguments alone.
    if (isClosing || arguments.cancel || !dockHost) return;
    base::Temporarily closing(isClosing, true);
    // If CanClose refuses, Close is not tried. If Close itself reports failure, the window stays
    // open as well.
    arguments.cancel = !dockHost->CanClose() || !dockHost->Close(false);
}

// --- Fading

void FloatingWindowControl::StartFade() {
    StopFade();
    auto* dockSite = GetDockSite();
    // An opacity of 1 or more, or a negative time, turns fading off; a time of 0 is allowed. With
    // the defaults the window waits 20000 ms and then takes 20000 ms to reach an opacity of 0.25.
    bool isWanted = dockSite && dockSite->IsInactiveFloatingWindowFadeEnabled() &&
                    dockSite->InactiveFloatingWindowFadeOpacity() < 1 && dockSite->InactiveFloatingWindowFadeDelay() >= 0 &&
                    dockSite->InactiveFloatingWindowFadeDuration() >= 0;
    if (!isWanted) return;
    // A timer and no animation that waits: nothing runs meanwhile.
    std::chrono::duration<double, std::milli> delay(dockSite->InactiveFloatingWindowFadeDelay());
    fadeTimer.SetInterval(std::chrono::duration_cast<platform::DispatcherTimer::Duration>(delay));
    fadeTimer.Start();
}

void FloatingWindowControl::Fade() {
    // The timer would tick again after each interval; one fade is enough.
    fadeTimer.Stop();
    auto* dockSite = GetDockSite();
    if (!dockSite) return;
    auto animation = Make<platform::DoubleAnimation>();
    // A negative setting is raised to 0, so -0.5 fades the window out completely.
    animation->SetTo(std::max(0.0, dockSite->InactiveFloatingWindowFadeOpacity()));
    animation->SetDuration(std::chrono::duration<double, std::milli>(dockSite->InactiveFloatingWindowFadeDuration()));
    platform::Storyboard::SetTarget(*animation, RefOf(this));
    platform::Storyboard::SetTargetProperty(*animation, u"Opacity");
    fader = Make<platform::Storyboard>();
    fader->Children().Add(animation);
    fader->Begin();
}

void FloatingWindowControl::StopFade() {
    fadeTimer.Stop();
    // The member is emptied before the stop, so another call finds nothing left to stop.
    if (auto former = std::move(fader)) former->Stop();
}

void FloatingWindowControl::FadeIfAlone() {
    if (!IsActive() && !isPointerOver && Visibility() == platform::Visibility::Visible && Opacity() > 0) StartFade();
}

void FloatingWindowControl::ResetFade() {
    // Stopping first makes a running fade start over with the new settings, or end if they rule it
    // out.
    StopFade();
    FadeIfAlone();
}

}  // namespace veltramond::docking
