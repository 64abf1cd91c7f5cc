/*
 * Runs the life of a tip from opening to closing. OnOpened wraps the content in a control, gives
 * it the view's colours and a maximum width, and hands it to a SessionPopup, which calls back into
 * Reposition whenever layout changes. Reposition uses the fixed rectangle if there is a placement
 * target, and otherwise the place of the text, closing the tip when that is empty. Many of these
 * calls can end in Close, which drops the popup, so the code checks for it again after them.
 */
#include "veltramond/editor/popups/tip_session.h"

#include "veltramond/editor/popups/session_popup.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

TipSessionBase::TipSessionBase() = default;
TipSessionBase::~TipSessionBase() = default;

void TipSessionBase::Open(EditorView& newView, platform::PlacementMode newPlacement, Ref<platform::UIElement> target,
                          const Rect& rectangle) {
    placement = newPlacement;
    placementTarget = std::move(target);
    placementRectangle = rectangle;
    // The placement is stored first because OnOpened reads it. The deleted range says that the tip
    // belongs to no text.
    Open(newView, text::TextRange::Deleted);
}

void TipSessionBase::SetContent(Value value) {
    if (content == value) return;
    content = std::move(value);
    if (popupContent) popupContent->SetContent(content);
    OnPropertyChanged(u"Content");
}

void TipSessionBase::SetMaxWidth(double value) {
    maxWidth = value;
    UpdateMaxWidth();
}

void TipSessionBase::SetControlKeyDownOpacity(double value) {
    value = std::clamp(value, 0.0, 1.0);
    if (std::exchange(controlKeyDownOpacity, value) != value) OnPropertyChanged(u"ControlKeyDownOpacity");
}

void TipSessionBase::UpdateMaxWidth() {
    constexpr double Least = 100;
    auto view = View();
    if (!popupContent || !view || !view->View()) return;
    // The limit is at least 100, but the window has the last word: 50 becomes 100, and 1000 in a
    // window 800 wide becomes 800.
    popupContent->SetMaxWidth(std::min(std::max(Least, maxWidth), view->View()->Window().Bounds().width));
}

std::optional<Rect> TipSessionBase::Bounds() const {
    return popup ? popup->Bounds() : std::nullopt;
}

void TipSessionBase::Reposition() {
    if (!popup) return;
    if (placementTarget) return popup->MoveTo(placementRectangle);
    Rect text = TextPlacementRectangle();
    if (text.IsEmpty()) return Close(true);
    // Finding the text's place may lay out the view and so close the tip, hence the second check.
    // One unit is left free above and below the text.
    if (popup) popup->MoveTo({text.x, text.y - 1, text.width, text.height + 2});
}

void TipSessionBase::OnOpened() {
    auto view = View();
    if (!view) return;
    if (!content.IsNull()) popupContent = CreatePopupContent();
    if (!popupContent) return Close(true);
    popupContent->SetContent(content);
    Color background = view->DefaultBackgroundColor();
    if (background.a > 0) popupContent->SetBackground(Make<platform::SolidColorBrush>(background));
    popupContent->SetForeground(Make<platform::SolidColorBrush>(view->DefaultForegroundColor()));
    UpdateMaxWidth();

    // The local reference keeps the popup object alive through Open, even if the session closes
    // meanwhile and resets its own member.
    auto opening = std::make_shared<SessionPopup>(*this, *view, popupContent);
    popup = opening;
    popup->SetPlacement(placement, placementTarget);
    Reposition();
    if (!popup) return;  // the text is out of view
    opening->Open(controlKeyDownOpacity);
    // Only now that the popup is open can MoveTo settle on which side it stays.
    Reposition();
    if (IsOpen()) VessimarSessionBase::OnOpened();
}

void TipSessionBase::OnClosed(const ui::CancelableEventArgs& arguments) {
    popup.reset();
    // The content is taken out of the old control so that a new one can hold it when the session
    // opens again.
    if (popupContent) popupContent->SetContent({});
    popupContent.reset();
    VessimarSessionBase::OnClosed(arguments);
    // If the session is open again after the base call, the placement belongs to the new opening
    // and must stay.
    if (IsOpen()) return;
    placement = platform::PlacementMode::Bottom;
    placementTarget.reset();
    placementRectangle = Rect::Empty;
}

}  // namespace veltramond::editor
