#pragma once

#include "veltramond/editor/view/adornments/text_area_layer.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/input/core_cursor.h"
#include "veltramond/text/model/text_snapshot.h"

#include <functional>
#include <string_view>
#include <vector>

namespace veltramond::editor {

class TextView;

/// The text area of a view: a panel that holds the view's layers in their order, shows its pointer, and has the lines laid
/// out for its size. Part of its view.
class TextAreaLayerStack final : public platform::Panel {
    CLASS(TextAreaLayerStack, platform::Panel)
public:
    explicit TextAreaLayerStack(TextView& view);

    /// The lowest first.
    const std::vector<Ref<ITextAreaLayer>>& Layers() const { return layers; }
    /// Null when there is none.
    Ref<ITextAreaLayer> GetLayer(std::u16string_view key) const;
    Ref<ITextAreaLayer> GetOrCreateLayer(std::u16string_view key, const std::function<Ref<ITextAreaLayer>()>& create);
    /// The lines were laid out: adornments follow the text, and those out of view go.
    void UpdateAdornmentLayout(const Ref<text::TextSnapshot>& snapshot);

    // The pointer: the given one, else an arrow above selected text, else an I-beam
    void SetCursor(Ref<const platform::CoreCursor> value);
    void SetIsPointerOverSelection(bool value);

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void AddLayer(Ref<ITextAreaLayer> layer);
    void UpdateCursor();

    TextView& view;
    std::vector<Ref<ITextAreaLayer>> layers;
    Ref<platform::Rectangle> cursorLayer;  // fills the area below all layers
    Ref<const platform::CoreCursor> appliedCursor;
    bool isPointerOverSelection = false;
    Size lastArrangeSize;
};

}  // namespace veltramond::editor
