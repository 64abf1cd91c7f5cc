/*
 * Follows a pointer drag on a thumb and turns the thumb's arrow to an angle. A press captures the
 * pointer and sets IsDragging; a release, a lost capture or a tap clears it, and the visual state
 * is renewed with it. StartDrag is public, so that an owner can hand over a press that landed
 * elsewhere.
 */
#include "veltramond/ui/controls/circular_thumb.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::ui {

using platform::Affects;

DEFINE_PROPERTY(CircularThumb, ArrowAngle, 180.0, Affects::Nothing, &CircularThumb::UpdateArrowPosition)
DEFINE_PROPERTY(CircularThumb, PressedBackground, nullptr)
DEFINE_READ_ONLY_PROPERTY(CircularThumb, IsDragging, false)

void CircularThumb::OnConstructed() {
    Interactive::OnConstructed();
    adapter = std::make_unique<InputAdapter>(platform::RefOf(*this));
    auto stop = [this](auto&, const auto&) { SetIsDragging(false); };
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, const auto& press) { StartDrag(press); }));
    subscriptions.push_back(adapter->PointerReleased().Subscribe([this](auto&, const auto&) {
        // Cleared first, because giving up the capture can raise PointerCaptureLost, which then
        // merely clears it again.
        SetIsDragging(false);
        adapter->ReleasePointerCaptures();
    }));
    subscriptions.push_back(adapter->PointerCaptureLost().Subscribe(stop));
    subscriptions.push_back(adapter->Tapped().Subscribe(stop));
    using enum InputAdapterEventKinds;
    adapter->SetAttachedEventKinds(PointerPressed | PointerReleased | PointerCaptureLost | Tapped);
}

void CircularThumb::StartDrag(const InputPointerEventArgs& arguments) {
    arguments.SetHandled(true);
    adapter->CapturePointer(arguments);
    Focus(platform::FocusState::Pointer);
    SetIsDragging(true);
}

void CircularThumb::SetIsDragging(bool value) {
    SetValue(IsDraggingProperty(), value);
    // Has to follow the change, as CommonState reads IsDragging.
    UpdateStates(true);
}

std::u16string CircularThumb::CommonState() const {
    return IsEnabled() && IsDragging() ? u"Pressed" : Interactive::CommonState();
}

void CircularThumb::OnApplyTemplate() {
    arrow = GetTemplateChild<platform::UIElement>(u"PART_Arrow");
    UpdateArrowPosition();
    Interactive::OnApplyTemplate();
}

void CircularThumb::UpdateArrowPosition() {
    if (arrow) Rotate(*arrow, *this, ArrowAngle());
}

// The origin is the middle of the element's upper edge, and the pivot lies half the control's
// height below it. In a control 200 high that is 100 below, so an element at the top goes to the
// right-hand side at 90 degrees.
void CircularThumb::Rotate(platform::UIElement& element, const platform::FrameworkElement& control, double angle) {
    auto transform = std::dynamic_pointer_cast<platform::RotateTransform>(element.RenderTransform());
    if (!transform) element.SetRenderTransform(transform = Make<platform::RotateTransform>());
    transform->SetCenterY(FrameworkElementExtensions::GetCurrentSize(control).height / 2);
    element.SetRenderTransformOrigin({0.5, 0});
    transform->SetAngle(DoubleExtensions::GetNormalizedDegreeAngle(angle));
}

}  // namespace veltramond::ui
