#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Opens the bars of its page when it is tapped.
class AppBarHint : public platform::Interactive<platform::ContentControl> {
    CLASS(AppBarHint, platform::ContentControl)
protected:
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;
};

}  // namespace veltramond::ui
