#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {

class Selector;

/// The container of an item that can be selected. Selected ones say so first in their common states: "SelectedPointerOver".
class SelectorItem : public Interactive<ContentControl> {
    CLASS(SelectorItem, ContentControl)
public:
    /// The list follows at once when code changes it.
    PROPERTY(bool, IsSelected)
    bool IsTabEntry() const override { return IsSelected(); }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    /// The list whose item this is, or null.
    Selector* Owner() const;
    std::u16string CommonState() const override;

private:
    void OnIsSelectedChanged();
};

}  // namespace veltramond::platform
