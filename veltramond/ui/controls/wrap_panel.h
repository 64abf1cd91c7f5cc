#pragma once

#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Puts its children in lines, each child as large as it wants. One that no longer fits begins the next line.
class WrapPanel : public platform::Panel {
    CLASS(WrapPanel, platform::Panel)
public:
    PROPERTY(platform::Orientation, Orientation)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    /// Calls place(child, point) for each child, and answers what all lines take.
    template <class Place>
    Size LayLines(Size room, const Place& place) const;
};

}  // namespace veltramond::ui
