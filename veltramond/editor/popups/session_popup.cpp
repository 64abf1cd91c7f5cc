/*
 * Ties a platform popup to the session that owns it. Construction puts the content into the popup
 * and makes the view the placement target, and Open shows it, fades it in and starts listening for
 * layout. From then on each layout pass of the same window asks the session to reposition, and the
 * session answers by calling MoveTo with a fresh rectangle. MoveTo caps the height, places the
 * popup, and once fixes the side on which it first appeared. The destructor undoes all of this, so
 * the same content can be shown again later.
 */
#include "veltramond/editor/popups/session_popup.h"

#include "veltramond/editor/popups/element_transparency_manager.h"
#include "veltramond/editor/popups/vessimar_session.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/ui/elements/popup_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <chrono>

namespace veltramond::editor {

using platform::PlacementMode;

SessionPopup::SessionPopup(VessimarSessionBase& session, EditorView& view, Ref<platform::FrameworkElement> content)
    : session(session),
      view(std::static_pointer_cast<EditorView>(view.shared_from_this())),
      content(std::move(content)),
      popup(Make<platform::Popup>()) {
    popup->SetChild(this->content);
    ui::PopupExtensions::SetPlacementTarget(*popup, this->view);
    closed = popup->Closed().Subscribe([this](auto&, auto) { this->session.Close(true); });
}

// The Closed subscription goes first: with it still in place, closing the popup below would call
// Close on the session that is just letting go of it.
SessionPopup::~SessionPopup() {
    closed = {};
    layoutUpdated = {};
    view->Corvanta().ElementTransparencyManager().UnregisterElement(*content);
    popup->SetIsOpen(false);
    // The session may live on, and show the same content again.
    popup->SetChild(nullptr);
}

void SessionPopup::SetPlacement(PlacementMode placement, const Ref<platform::UIElement>& target) {
    ui::PopupExtensions::SetPlacement(*popup, placement);
    if (target) ui::PopupExtensions::SetPlacementTarget(*popup, target);
}

static void FadeIn(const Ref<platform::FrameworkElement>& element) {
    auto animation = Make<platform::DoubleAnimation>();
    animation->SetFrom(0.0);
    animation->SetTo(1.0);
    animation->SetDuration(std::chrono::milliseconds(80));
    platform::Storyboard::SetTarget(*animation, element);
    platform::Storyboard::SetTargetProperty(*animation, u"Opacity");
    auto storyboard = Make<platform::Storyboard>();
    storyboard->Children().Add(animation);
    storyboard->Begin();
}

// The popup opens before layout is listened to, so the handler has an open popup to move. The
// content fades from 0 to 1 within 80 milliseconds.
void SessionPopup::Open(double controlKeyDownOpacity) {
    popup->OpenFor(view.get());
    FadeIn(content);
    view->Corvanta().ElementTransparencyManager().RegisterElement(content, controlKeyDownOpacity);
    // The text scrolls, the window gets another size, the content as well.
    layoutUpdated = platform::UIElement::LayoutUpdated().Subscribe([this](platform::ViewContext& changed, auto) {
        // LayoutUpdated reports the layout of any view context, so passes of other windows are
        // skipped here.
        if (&changed != content->View()) return;
        // To find its place may lay out the view, and whoever hears of that may close the session.
        auto keep = session.shared_from_this();
        session.Reposition();
    });
}

// Moves the rectangle from the target's coordinates to the window's and takes the larger of the
// spaces above and below it. In a window from 0 to 600, a line from 200 to 220 leaves 200 above
// and 380 below, so content that wants 500 is capped at 380. Left and right placements are not
// limited.
void SessionPopup::LimitHeight(const Rect& placementRectangle) {
    PlacementMode placement = ui::PopupExtensions::GetPlacement(*popup);
    auto target = ui::PopupExtensions::GetPlacementTarget(*popup);
    bool isBeside = placement == PlacementMode::Left || placement == PlacementMode::Right;
    if (isBeside || placementRectangle.IsEmpty() || !target || !target->View()) return;
    Rect place = placementRectangle.Offset(ui::VisualTreeHelperExtended::PlaceInWindow(*target).Position());
    Rect window = target->View()->Window().Bounds();
    double room = std::max({place.Top() - window.Top(), window.Bottom() - place.Bottom(), 0.0});
    if (content->DesiredSize().height > room) content->SetMaxHeight(room);
}

void SessionPopup::MoveTo(const Rect& placementRectangle) {
    LimitHeight(placementRectangle);
    ui::PopupExtensions::SetPosition(*popup, placementRectangle);
    // The side can be told only once the popup is open and its content has been laid out; until
    // then a later call decides.
    if (isSideKnown || !popup->IsOpen() || content->RenderSize().height == 0) return;
    // A list that becomes shorter while one types stays where it is.
    isSideKnown = true;
    auto target = ui::PopupExtensions::GetPlacementTarget(*popup);
    // A popup asked to stand below but found above the rectangle's top has been flipped for lack
    // of room. With the target at 100 and the rectangle at 50 within it, an offset of 90 is less
    // than 150, so the placement becomes Top and stays so.
    bool isAbove = ui::PopupExtensions::GetPlacement(*popup) == PlacementMode::Bottom && target &&
                   popup->VerticalOffset() < ui::VisualTreeHelperExtended::PlaceInWindow(*target).y + placementRectangle.y;
    if (isAbove) ui::PopupExtensions::SetPlacement(*popup, PlacementMode::Top);
}

std::optional<Rect> SessionPopup::Bounds() const {
    if (!popup->IsOpen() || !view->View()) return std::nullopt;
    // The popup's offsets count from the window, so the view's origin is taken off: a popup at
    // (120, 300) over a view at (20, 100) gives (100, 200).
    Point origin = ui::VisualTreeHelperExtended::PlaceInWindow(*view).Position();
    return Rect(Point{popup->HorizontalOffset(), popup->VerticalOffset()} - origin, content->RenderSize());
}

}  // namespace veltramond::editor
