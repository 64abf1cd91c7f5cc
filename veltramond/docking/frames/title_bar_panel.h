#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/elements/panel.h"

namespace veltramond::docking {

/// Lays out a title bar: icon, title and a filler from the left, buttons from the right. Each child says what it is; those
/// that say nothing are buttons.
class TitleBarPanel : public platform::Panel {
    CLASS(TitleBarPanel, platform::Panel)
public:
    /// On which side the context content stands.
    PROPERTY(docking::ContextContentAlignment, ContextContentAlignment)

    ATTACHED_PROPERTY(bool, IsContextContent)
    ATTACHED_PROPERTY(bool, IsFiller)
    ATTACHED_PROPERTY(bool, IsHeader)
    ATTACHED_PROPERTY(bool, IsIcon)
    ATTACHED_PROPERTY(bool, IsReadOnlyContextContent)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
};

}  // namespace veltramond::docking
