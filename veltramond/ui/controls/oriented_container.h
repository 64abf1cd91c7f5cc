#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::platform {
class Panel;
class RotateTransform;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// Shows an element as it is, or turned by a quarter to the right: the texts of tabs at the side of a window.
class OrientedContainer : public platform::Control {
    CLASS(OrientedContainer, platform::Control)
public:
    OrientedContainer();

    PROPERTY(Ref<platform::FrameworkElement>, Child)
    PROPERTY(bool, IsHorizontal)

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void OnChildChanged();
    void UpdateTransform();

    Ref<platform::Panel> rootPanel;
    Ref<platform::RotateTransform> transform;  // of the root panel
};

}  // namespace veltramond::ui
