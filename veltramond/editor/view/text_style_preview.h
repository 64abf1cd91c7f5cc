#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/platform/elements/control.h"

namespace veltramond::ui {
class CanvasControl;
class CanvasDrawContext;
}  // namespace veltramond::ui

namespace veltramond::editor {

/// Shows a sample text in a highlighting style. What the style leaves open is as in plain text. Template part:
/// "PART_Canvas".
class TextStylePreview final : public platform::Control {
    CLASS(TextStylePreview, platform::Control)
public:
    PROPERTY(Ref<editor::HighlightingStyle>, HighlightingStyle)
    /// The registry whose plain text counts; null for the one that all editors share.
    PROPERTY(Ref<editor::HighlightingStyleRegistry>, HighlightingStyleRegistry)
    PROPERTY(std::u16string, Text)

protected:
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Size MeasureOverride(Size available) override;

private:
    void OnHighlightingStyleChanged();
    void OnHighlightingStyleRegistryChanged();
    void Redraw();

    /// The style with all that it leaves open filled in.
    Ref<editor::HighlightingStyle> ResolveStyle() const;
    void Draw(ui::CanvasDrawContext& context) const;
    void DrawText(ui::CanvasDrawContext& context, const editor::HighlightingStyle& style) const;

    Ref<ui::CanvasControl> canvas;
    Subscription draw;
    Subscription styleChanged;
    Subscription registryChanged;
};

}  // namespace veltramond::editor
