#pragma once

#include "veltramond/platform/controls/items_control.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// An items control with a title. Subclasses bring the template that shows it.
class HeaderedItemsControl : public platform::ItemsControl {
    CLASS(HeaderedItemsControl, platform::ItemsControl)
public:
    PROPERTY(Value, Header)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, HeaderTemplateSelector)
};

}  // namespace veltramond::ui
