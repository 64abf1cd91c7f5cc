#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {
class Storyboard;
}

namespace veltramond::docking {

/// The shape and the colours of a tab. Its own background, border and corners are what comes out: the looks that were
/// written for tabs at the top, turned to where the tabs are, tinted and flashing.
class TabItemBorder : public platform::ContentControl {
    CLASS(TabItemBorder, platform::ContentControl)
public:
    PROPERTY(Side, TabStripPlacement)
    PROPERTY(platform::CornerRadius, UnrotatedCornerRadius)
    /// The same at all sides: open towards the content.
    PROPERTY(platform::Thickness, UnrotatedBorderThickness)
    PROPERTY(Ref<platform::Brush>, UntintedBackground)
    PROPERTY(Ref<platform::Brush>, UntintedBorderBrush)
    PROPERTY(Color, TintColor)
    PROPERTY(Color, FlashColor)
    PROPERTY(TabFlashMode, FlashMode)

private:
    void UpdateShape();
    void UpdateBrushes();
    void UpdateFlash();

    Ref<platform::Storyboard> flash;
};

}  // namespace veltramond::docking
