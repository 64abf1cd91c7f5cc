#pragma once

#include "docking/names.h"
#include "platform/elements/control.h"
#include "platform/input/key_events.h"

namespace veltramond::docking {

/// Opens with Ctrl+Tab and shows the windows, the latest first; the one that is chosen when the keys go up gets the focus.
class SwitcherBase : public platform::Control {
    CLASS(SwitcherBase, platform::Control)
public:
    PROPERTY(bool, IsOpen)
    void Close();
    /// Marks the keys that it takes as handled.
    virtual void ProcessKeyDown(DockSite& dockSite, platform::KeyRoutedEventArgs& arguments) = 0;
};

}  // namespace veltramond::docking
