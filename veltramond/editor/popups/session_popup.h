#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/controls/placement_mode.h"

#include <functional>
#include <optional>

namespace veltramond::platform {
class FrameworkElement;
class Popup;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::editor {

class EditorView;
class VessimarSessionBase;

/// The popup in which a session shows itself: beside a rectangle, never over it, and always on the same side as long as it
/// is open. Member of its session. Whenever anything has moved, it asks the session to reposition it; when somebody else
/// closes it, it cancels the session.
class SessionPopup {
public:
    /// Stands beside the view, unless there is another target.
    SessionPopup(VessimarSessionBase& session, EditorView& view, Ref<platform::FrameworkElement> content);
    /// Closes it.
    ~SessionPopup();
    SessionPopup(const SessionPopup&) = delete;

    void SetPlacement(platform::PlacementMode placement, const Ref<platform::UIElement>& target);
    /// Puts it beside a rectangle of its target.
    void MoveTo(const Rect& placementRectangle);
    /// The opacity is for as long as the Control key is held.
    void Open(double controlKeyDownOpacity);
    /// In the view's coordinates; none while it is closed.
    std::optional<Rect> Bounds() const;

private:
    void LimitHeight(const Rect& placementRectangle);

    VessimarSessionBase& session;
    Ref<EditorView> view;
    Ref<platform::FrameworkElement> content;
    Ref<platform::Popup> popup;
    Subscription closed;
    Subscription layoutUpdated;
    bool isSideKnown = false;
};

}  // namespace veltramond::editor
