#pragma once

#include "veltramond/platform/elements/control.h"

namespace veltramond::platform {

class DataTemplate;
class DataTemplateSelector;

/// A control that shows one thing: an element, or data with or without a template. The content joins the tree only where the
/// control's template presents it.
class ContentControl : public Control {
    CLASS(ContentControl, Control)
public:
    PROPERTY(Value, Content)
    PROPERTY(Ref<DataTemplate>, ContentTemplate)
    PROPERTY(Ref<DataTemplateSelector>, ContentTemplateSelector)

protected:
    virtual void OnContentChanged(const Value& /*oldContent*/, const Value& /*newContent*/) {}

private:
    void ContentHasChanged(const PropertyChange& change);
};

}  // namespace veltramond::platform
