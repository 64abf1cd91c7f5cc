#pragma once

#include "veltramond/barcodes/bar_code_symbology.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

namespace veltramond::barcodes {

/// A bar code on its paper, with a caption if it has one. Visual states: Empty without a symbology, Blank without a text,
/// Normal.
class BarCode : public platform::Control {
    CLASS(BarCode, platform::Control)
public:
    PROPERTY(std::u16string, Caption)
    READ_ONLY_PROPERTY(bool, HasCaption)
    PROPERTY(Ref<BarCodeSymbology>, Symbology)

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;

private:
    void OnCaptionChanged();
    void OnSymbologyChanged();
    void UpdateVisualState(bool useTransitions);

    Subscription valueChanged;
};

/// Reads out what the code says.
class BarCodeAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(BarCodeAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit BarCodeAutomationPeer(BarCode& owner) : FrameworkElementAutomationPeer(owner) {}

protected:
    std::u16string GetNameCore() const override;
};

}  // namespace veltramond::barcodes
