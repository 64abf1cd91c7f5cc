#pragma once

#include "platform/elements/text_block.h"

namespace veltramond::platform {

class DataTemplate;
class DataTemplateSelector;

/// Shows a control's content inside its template: through a data template, as the element that it is, or as text. Gives an
/// element up when another parent takes it.
class ContentPresenter : public FrameworkElement {
    CLASS(ContentPresenter, FrameworkElement)
public:
    PROPERTY(Value, Content)
    PROPERTY(Ref<DataTemplate>, ContentTemplate)
    PROPERTY(Ref<DataTemplateSelector>, ContentTemplateSelector)
    /// Of data that are shown as text.
    PROPERTY(platform::TextWrapping, TextWrapping)
    PROPERTY(Thickness, Padding)
    PROPERTY(platform::HorizontalAlignment, HorizontalContentAlignment)
    PROPERTY(platform::VerticalAlignment, VerticalContentAlignment)

protected:
    bool GivesUp(UIElement&) override { return true; }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void Show();
    Ref<UIElement> MakeContent();
};

}  // namespace veltramond::platform
