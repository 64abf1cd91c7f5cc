/*
 * Exposes the docking frames and their MDI host to UI Automation clients. Requests go to the frame
 * through ChangeValue or Close, and queries read the frame's properties, so the peer keeps no copy
 * of the state here. In the other direction, watched properties and RaiseWindowVisualStateChanged
 * tell clients what happened to the frame. The host's peer lists its windows as children and
 * offers no point to click.
 */
#include "veltramond/docking/frames/frame_automation_peers.h"

#include "veltramond/docking/layout/standard_mdi_host.h"

#include <limits>

namespace veltramond::docking {

using platform::AutomationControlType;
using platform::AutomationProperty;
using platform::WindowVisualState;

// Any state other than Normal and Minimized counts as Maximized, here and in the reverse
// conversion, so a further enumerator would need its own case in both.
static WindowVisualState ConvertToWindowVisualState(WindowState state) {
    if (state == WindowState::Normal) return WindowVisualState::Normal;
    return state == WindowState::Minimized ? WindowVisualState::Minimized : WindowVisualState::Maximized;
}

static WindowState ConvertToWindowState(WindowVisualState state) {
    if (state == WindowVisualState::Normal) return WindowState::Normal;
    return state == WindowVisualState::Minimized ? WindowState::Minimized : WindowState::Maximized;
}

// --- Frame

WindowControlAutomationPeer::WindowControlAutomationPeer(WindowControl& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Window) {}

// Pairs each frame property with the one that clients know. IsActive goes with IsTopmost, in
// agreement with what IsTopmost() returns.
void WindowControlAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    Watch(WindowControl::IsActiveProperty(), AutomationProperty::IsTopmost);
    Watch(WindowControl::IsMinimizeButtonVisibleProperty(), AutomationProperty::CanMinimize);
    Watch(WindowControl::IsMaximizeButtonVisibleProperty(), AutomationProperty::CanMaximize);
    Watch(WindowControl::TitleProperty(), AutomationProperty::Name);
}

// The cast holds because the constructor accepts only a WindowControl as owner. The owner must
// still exist, as null is not checked.
WindowControl& WindowControlAutomationPeer::Frame() const {
    return static_cast<WindowControl&>(*Owner());
}

// A missing title and an empty one both fall back to the name from the base class.
std::u16string WindowControlAutomationPeer::GetNameCore() const {
    auto title = Frame().Title().value_or(u"");
    return title.empty() ? FrameworkElementAutomationPeer::GetNameCore() : title;
}

bool WindowControlAutomationPeer::CanResize() const {
    return Frame().ResizeMode() == ResizeMode::CanResize;
}

void WindowControlAutomationPeer::Move(double x, double y) {
    Frame().ChangeValue(WindowControl::LeftProperty(), x);
    Frame().ChangeValue(WindowControl::TopProperty(), y);
}

void WindowControlAutomationPeer::Resize(double width, double height) {
    Frame().ChangeValue(WindowControl::WidthProperty(), width);
    Frame().ChangeValue(WindowControl::HeightProperty(), height);
}

void WindowControlAutomationPeer::Rotate(double) {
    throw base::InvalidOperationException(u"A window cannot be turned.");
}

void WindowControlAutomationPeer::Close() {
    Frame().Close();
}

bool WindowControlAutomationPeer::IsTopmost() const {
    return Frame().IsActive();
}

bool WindowControlAutomationPeer::Maximizable() const {
    return Frame().IsMaximizeButtonVisible();
}

bool WindowControlAutomationPeer::Minimizable() const {
    return Frame().IsMinimizeButtonVisible();
}

WindowVisualState WindowControlAutomationPeer::VisualState() const {
    return ConvertToWindowVisualState(Frame().WindowState());
}

void WindowControlAutomationPeer::SetVisualState(WindowVisualState state) {
    Frame().ChangeValue(WindowControl::WindowStateProperty(), ConvertToWindowState(state));
}

void WindowControlAutomationPeer::RaiseWindowVisualStateChanged(WindowState oldValue, WindowState newValue) {
    RaisePropertyChangedEvent(AutomationProperty::WindowVisualState, ConvertToWindowVisualState(oldValue),
                              ConvertToWindowVisualState(newValue));
}

// --- Host

StandardMdiHostAutomationPeer::StandardMdiHostAutomationPeer(StandardMdiHost& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Group) {}

Point StandardMdiHostAutomationPeer::GetClickablePointCore() const {
    // Coordinates that are not numbers mean that there is no clickable point; (0, 0) would be a
    // valid position.
    constexpr double nowhere = std::numeric_limits<double>::quiet_NaN();
    return {nowhere, nowhere};
}

std::vector<Ref<platform::AutomationPeer>> StandardMdiHostAutomationPeer::GetChildrenCore() const {
    // The children come from the host's window list and not from the visual tree, so panels
    // between host and frames do not appear.
    auto& windows = static_cast<StandardMdiHost&>(*Owner()).Windows();
    return PeersOf({windows.begin(), windows.end()});
}

}  // namespace veltramond::docking
