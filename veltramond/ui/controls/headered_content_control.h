#pragma once

#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// A content control with a title. Subclasses bring the template that shows it.
class HeaderedContentControl : public platform::ContentControl {
    CLASS(HeaderedContentControl, platform::ContentControl)
public:
    PROPERTY(Value, Header)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
};

}  // namespace veltramond::ui
