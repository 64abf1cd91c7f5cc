#pragma once

#include "veltramond/platform/elements/control.h"

namespace veltramond::app {

/// The base of the views. Their looks are templates; their data context is a view model.
class ViewUserControl : public platform::Control {
    CLASS(ViewUserControl, platform::Control)
public:
    /// Whether it was ever loaded.
    bool IsInitialized() const { return isInitialized; }
    /// Gives the keys to what the user most likely wants there. Answers whether there is anything.
    virtual bool FocusFirst();

protected:
    void OnConstructed() override;

private:
    bool isInitialized = false;
    base::Subscription loaded;
};

}  // namespace veltramond::app
