#pragma once

#include "veltramond/platform/elements/panel.h"

namespace veltramond::app {

/// Children side by side. The last one is the first that gets less room than it needs, and the one in the middle the last.
class TitlePanel : public platform::Panel {
    CLASS(TitlePanel, platform::Panel)
protected:
    platform::Size MeasureOverride(platform::Size available) override;
    platform::Size ArrangeOverride(platform::Size finalSize) override;
};

}  // namespace veltramond::app
