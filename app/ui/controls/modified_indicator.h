#pragma once

#include "veltramond/platform/elements/control.h"

namespace veltramond::app {

/// A dot that stands for changes that are not saved. Visual states: "Modified", "Unchanged".
class ModifiedIndicator : public platform::Control {
    CLASS(ModifiedIndicator, platform::Control)
public:
    PROPERTY(bool, IsModified)

protected:
    void OnApplyTemplate() override;

private:
    void UpdateState(bool useTransitions);
    void OnIsModifiedChanged() { UpdateState(true); }
};

}  // namespace veltramond::app
