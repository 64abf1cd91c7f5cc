#pragma once

#include "veltramond/platform/elements/panel.h"
#include "veltramond/ui/names.h"

namespace veltramond::docking {

/// What stands in a tab: its text, then its buttons. While these cannot be seen, the text may take their room: a tab never
/// changes its length when the pointer comes.
class TabItemPanel : public platform::Panel {
    CLASS(TabItemPanel, platform::Panel)
public:
    /// Whether the last child can be seen.
    PROPERTY(bool, AreButtonsVisible)

protected:
    ui::Size MeasureOverride(ui::Size available) override;
    ui::Size ArrangeOverride(ui::Size finalSize) override;

private:
    void OnAreButtonsVisibleChanged();
    ui::Size ReservedSize() const;
};

}  // namespace veltramond::docking
