#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/elements/control.h"

namespace veltramond::editboxes {

/// What the popup of an edit box shows: a value is picked there without typing. The edit box binds the picker's value to its
/// own.
class PickerBase : public platform::Control {
    CLASS(PickerBase, platform::Control)
public:
    Event<PickerBase&, std::nullptr_t>& ValueChanged() { return valueChanged; }

protected:
    PickerBase() = default;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void RaiseValueChangedEvent() { valueChanged.Raise(*this, nullptr); }
    /// The popup around the picker closes; there may be none.
    void ClosePopup() const;

private:
    Event<PickerBase&, std::nullptr_t> valueChanged;
};

}  // namespace veltramond::editboxes
