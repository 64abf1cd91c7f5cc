#pragma once

#include "veltramond/editor/view/adornments/adornment.h"
#include "veltramond/editor/view/adornments/text_area_layer.h"
#include "veltramond/platform/elements/canvas.h"

#include <vector>

namespace veltramond::editor {

class TextView;

/// A layer for whatever managers add to a view. Views make it on the first request, and keep it.
///
///     auto layer = view.GetAdornmentLayer(AdornmentLayerDefinitions::Highlight());
///     layer->AddAdornment(AdornmentChangeReason::Other, draw, bounds, {.tag = tag});
class AdornmentLayer final : public platform::Canvas, public ITextAreaLayer {
    CLASS(AdornmentLayer, platform::Canvas)
public:
    AdornmentLayer(TextView& view, const AdornmentLayerDefinition& definition);

    TextView& View() const { return view; }
    const std::u16string& Key() const override { return definition.Key(); }
    const std::vector<text::Ordering>& Orderings() const override { return definition.Orderings(); }

    // Adding. Null when the text that it belongs to lies outside the view's text.
    Ref<Adornment> AddAdornment(AdornmentChangeReason reason, Adornment::DrawCallback drawCallback, const Rect& bounds,
                                AdornmentAnchor anchor = {}, Adornment::RemovedCallback removedCallback = nullptr);
    Ref<Adornment> AddAdornment(AdornmentChangeReason reason, Ref<platform::UIElement> visualElement, Point location,
                                AdornmentAnchor anchor = {}, Adornment::RemovedCallback removedCallback = nullptr);

    // Removing. What is not in the layer is ignored.
    bool RemoveAdornment(AdornmentChangeReason reason, const Ref<Adornment>& adornment);
    bool RemoveAdornments(AdornmentChangeReason reason, const std::vector<Ref<Adornment>>& adornmentsToRemove);
    void RemoveAllAdornments(AdornmentChangeReason reason);

    /// In the order in which they were added: later ones lie above.
    const std::vector<Ref<Adornment>>& Adornments() const { return adornments; }
    std::vector<Ref<Adornment>> FindAdornments(const ITextViewLine& viewLine) const;
    std::vector<Ref<Adornment>> FindAdornments(const Value& tag) const;

    void Draw(TextViewDrawContext& context) override;
    Ref<platform::UIElement> VisualElement() override { return RefTo(static_cast<platform::UIElement*>(this)); }
    /// Called after each layout of the lines.
    void UpdateLayout(const Ref<text::TextSnapshot>& snapshot);

private:
    Ref<Adornment> Add(AdornmentChangeReason reason, Adornment adornment);
    void RequestFrame(AdornmentChangeReason reason, const Adornment& adornment);

    TextView& view;
    AdornmentLayerDefinition definition;
    std::vector<Ref<Adornment>> adornments;
};

}  // namespace veltramond::editor
