#pragma once

#include "veltramond/platform/elements/text_block.h"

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
    void OnPropertyChanged(const PropertyChange& change) override;
    bool GivesUp(UIElement&) override { return true; }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void Show();
    Ref<UIElement> MakeContent();
    /// An element is the data of the container that a list made for it, but not its own: what lies around that counts for
    /// it.
    void ReadDataAround();

    bool readsDataAround = false;
};

}  // namespace veltramond::platform
