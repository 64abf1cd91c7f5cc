/*
 * Keeps a bar code control's visual state and accessible name in step with its symbology. A new
 * symbology, or a new value in the current one, leads to UpdateVisualState, which picks the state
 * from what is there.
 */
#include "veltramond/barcodes/bar_code.h"

#include "veltramond/platform/markup/visual_state.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(BarCode, Caption, {}, Affects::Nothing, &BarCode::OnCaptionChanged)
DEFINE_READ_ONLY_PROPERTY(BarCode, HasCaption, false)
DEFINE_PROPERTY(BarCode, Symbology, nullptr, Affects::Nothing, &BarCode::OnSymbologyChanged)

void BarCode::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The first state is shown at once, without an animation from nothing.
    UpdateVisualState(false);
}

void BarCode::OnCaptionChanged() {
    SetValue(HasCaptionProperty(), !Caption().empty());
}

void BarCode::OnSymbologyChanged() {
    auto symbology = Symbology();
    // Assigning replaces the subscription to the previous symbology, so that its later changes no
    // longer reach this control.
    valueChanged = symbology ? symbology->RegisterPropertyChangedCallback(BarCodeSymbology::ValueProperty(),
                                                                          [this](auto&, auto&) { UpdateVisualState(true); })
                             : Subscription();
    UpdateVisualState(true);
}

void BarCode::UpdateVisualState(bool useTransitions) {
    auto symbology = Symbology();
    // A missing value and an empty text count alike: both give Blank.
    bool hasText = symbology && !symbology->Value().value_or(u"").empty();
    platform::VisualStateManager::GoToState(*this, hasText ? u"Normal" : symbology ? u"Blank" : u"Empty", useTransitions);
}

Ref<platform::AutomationPeer> BarCode::OnCreateAutomationPeer() {
    return Make<BarCodeAutomationPeer>(*this);
}

std::u16string BarCodeAutomationPeer::GetNameCore() const {
    auto symbology = static_cast<BarCode&>(*Owner()).Symbology();
    // A symbology without a value gives an empty name, not the inherited one.
    return symbology ? symbology->Value().value_or(u"") : FrameworkElementAutomationPeer::GetNameCore();
}

}  // namespace veltramond::barcodes
