#pragma once

#include "veltramond/editor/view/adornments/text_area_layer.h"
#include "veltramond/platform/elements/panel.h"

#include <vector>

namespace veltramond::platform {
class Storyboard;
}

namespace veltramond::editor {

/// Places panes in the upper right corner of the text area. They slide in from above, and out again.
class OverlayPanePanel final : public platform::Panel {
    CLASS(OverlayPanePanel, platform::Panel)
public:
    void Open(const Ref<platform::UIElement>& element);
    /// The element goes when it has slid out.
    void Close(const Ref<platform::UIElement>& element);

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    struct Closing {
        Ref<platform::UIElement> element;
        Ref<platform::Storyboard> storyboard;
        Subscription completed;
    };
    void Remove(const platform::UIElement& element);

    std::vector<Closing> closing;
};

/// The topmost layer of a view's text.
class TextAreaOverlayPaneLayer final : public TextAreaLayerBase {
    CLASS(TextAreaOverlayPaneLayer, TextAreaLayerBase)
public:
    TextAreaOverlayPaneLayer() : TextAreaLayerBase(AdornmentLayerDefinitions::OverlayPanes()) {}

    OverlayPanePanel& Panel() { return *panel; }
    void Draw(TextViewDrawContext&) override {}
    Ref<platform::UIElement> VisualElement() override { return panel; }

private:
    Ref<OverlayPanePanel> panel = Make<OverlayPanePanel>();
};

}  // namespace veltramond::editor
