#pragma once

#include "veltramond/editor/view/adornments/adornment_layer_definition.h"
#include "veltramond/platform/elements/ui_element.h"

namespace veltramond::editor {

class HighlightingStyle;
class TextViewDrawContext;

/// One layer of the text area. It draws on the view's canvas, or shows an element above it, or both.
class ITextAreaLayer : public text::IKeyedObject, public text::IOrderable {
public:
    /// The context's bounds and clip are the text area.
    virtual void Draw(TextViewDrawContext& context) = 0;
    /// Null for a layer that only draws.
    virtual Ref<platform::UIElement> VisualElement() { return nullptr; }
};

/// The base of layers that only draw. They belong to the stack.
class TextAreaLayerBase : public Object, public ITextAreaLayer {
    CLASS(TextAreaLayerBase, Object)
public:
    const std::u16string& Key() const override { return definition.Key(); }
    const std::vector<text::Ordering>& Orderings() const override { return definition.Orderings(); }

protected:
    /// The definition lives as long as the program.
    explicit TextAreaLayerBase(const AdornmentLayerDefinition& definition) : definition(definition) {}

private:
    const AdornmentLayerDefinition& definition;
};

/// The backgrounds and borders that styles give to text.
class TextAreaBackgroundLayer final : public TextAreaLayerBase {
    CLASS(TextAreaBackgroundLayer, TextAreaLayerBase)
public:
    TextAreaBackgroundLayer() : TextAreaLayerBase(AdornmentLayerDefinitions::TextBackground()) {}
    void Draw(TextViewDrawContext& context) override;

private:
    void DrawBackground(TextViewDrawContext& context, Rect rect, const HighlightingStyle& style) const;
};

class TextAreaSelectionLayer final : public TextAreaLayerBase {
    CLASS(TextAreaSelectionLayer, TextAreaLayerBase)
public:
    TextAreaSelectionLayer() : TextAreaLayerBase(AdornmentLayerDefinitions::Selection()) {}
    void Draw(TextViewDrawContext& context) override;
};

/// The text itself, and signs for its blanks if they are to be seen.
class TextAreaForegroundLayer final : public TextAreaLayerBase {
    CLASS(TextAreaForegroundLayer, TextAreaLayerBase)
public:
    TextAreaForegroundLayer() : TextAreaLayerBase(AdornmentLayerDefinitions::TextForeground()) {}
    void Draw(TextViewDrawContext& context) override;

private:
    void DrawVisibleWhitespace(TextViewDrawContext& context) const;
};

}  // namespace veltramond::editor
