/*
 * Shows a floating dock host as a frame on the dock site's canvas. The frame is made with the size
 * and location of the host, handed to the dock site by Show(), and taken away when the host has
 * closed. Host and frame are held weakly, so either can be gone when a method asks for it.
 */
#include "docking/logic/hosted_floating_window.h"

#include "docking/dock_site.h"
#include "docking/frames/floating_window_control.h"

#include <algorithm>

namespace veltramond::docking {

void HostedFloatingWindow::OnConstructed() {
    auto host = GetDockHost();
    // Until Show() this is the only owner of the frame, as window is weak; without it the frame
    // would be gone at the end of this function.
    unshownWindow = Make<FloatingWindowControl>();
    window = unshownWindow;
    unshownWindow->SetWidth(host->FloatingWindowSize().width);
    unshownWindow->SetHeight(host->FloatingWindowSize().height);
    SetLocation(host->FloatingWindowLocation().value_or(Point()));
}

Point HostedFloatingWindow::Location() const {
    auto frame = window.lock();
    return frame ? Point(frame->Left(), frame->Top()) : Point();
}

void HostedFloatingWindow::SetLocation(Point value) {
    auto frame = window.lock();
    if (!frame) return;
    frame->SetLeft(value.x);
    frame->SetTop(value.y);
}

void HostedFloatingWindow::Show(bool, bool, bool) {
    auto host = GetDockHost();
    // Taking the frame out lets a second Show() return early and ends the ownership from this
    // side.
    auto frame = std::exchange(unshownWindow, nullptr);
    if (!frame || !host || !host->GetDockSite()) return;
    closed = host->Closed().Subscribe([this](auto&, auto) { OnDockHostClosed(); });
    // From here on the frame keeps this object alive. That makes no cycle, as unshownWindow is
    // already empty and window is weak.
    frame->SetTag(RefTo(this));
    frame->SetContent(host);
    host->GetDockSite()->AddHostedFloatingWindow(frame);
}

void HostedFloatingWindow::OnDockHostClosed() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame) return;
    // Removing the frame can take away its last owner and, through the tag, this object, whose
    // handler is still running. Hence the release is put off.
    base::ReleaseLater(frame);
    frame->SetContent(nullptr);
    if (host && host->GetDockSite()) host->GetDockSite()->RemoveHostedFloatingWindow(frame);
}

}  // namespace veltramond::docking
