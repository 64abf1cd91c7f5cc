/*
 * Holds the value of a bar code, checks it and redraws the symbol when something it depends on
 * changes. A value set directly is checked before it is stored, one from a binding afterwards in
 * the change handler. Changes end in InvalidateSymbol, which drops the record of the last drawing
 * and asks for a new measure. MeasureOverride then renders into the canvas of the template.
 * Derived symbologies supply the validation, the desired size and the rendering.
 */
#include "veltramond/barcodes/bar_code_symbology.h"

#include "veltramond/base/log.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/native_window.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <cmath>

namespace veltramond::barcodes {

/// Looks at a text before it is stored. What a binding brings is looked at afterwards: nobody stands there to catch an
/// exception.
class BarCodeSymbology::ValueMetadata : public platform::PropertyMetadata {
public:
    using PropertyMetadata::PropertyMetadata;

    void Validate(const platform::DependencyObject& object, const base::Value& value) const override {
        const auto* symbology = dynamic_cast<const BarCodeSymbology*>(&object);
        if (!symbology || value.IsNull() || object.GetBindingExpression(ValueProperty())) return;
        symbology->CheckValue(value.As<std::u16string>());
    }
};

// Handed to the property definition below so that Value gets ValueMetadata, and with it the check
// before storing.
struct BarCodeSymbology::ValueRules {
    template <class Target, class Result>
    Ref<const platform::PropertyMetadata> MakeMetadata(base::Value (*makeDefault)(), Affects affects) const {
        auto changed = platform::MakeChangedCallback<Target, Result>(&BarCodeSymbology::OnValuePropertyChanged);
        return std::make_shared<const ValueMetadata>(makeDefault, std::move(changed), affects);
    }
};

DEFINE_READABLE_PROPERTY(Ordinary, BarCodeSymbology, Value, std::nullopt, Affects::Nothing, ValueRules())
DEFINE_PROPERTY(BarCodeSymbology, ZoomLevel, 1.0, Affects::Measure)

// --- The value

void BarCodeSymbology::SetValue(std::optional<std::u16string> value) {
    // Checked here as well because Validate steps aside while a binding exists. A caller of this
    // setter gets the exception in either case.
    if (value) CheckValue(*value);
    SetValue(ValueProperty(), std::move(value));
}

void BarCodeSymbology::CheckValue(const std::u16string& value) const {
    if (auto message = ValidateValue(value)) throw base::ArgumentException(u"value", *message);
}

void BarCodeSymbology::OnValuePropertyChanged(const platform::PropertyChange& change) {
    auto value = change.newValue.As<std::optional<std::u16string>>();
    try {
        // A value from a binding has not been checked until now.
        if (value) CheckValue(*value);
    } catch (const base::Exception& exception) {
        base::Log(exception.Message());
        // Set from outside, the value would end a binding that only reads its source.
        auto binding = GetBindingExpression(ValueProperty());
        // The rejected value goes no further: OnValueChanged is not called for it, and the value
        // is reset to none instead.
        return binding ? binding->Correct(nullptr) : SetValue(std::nullopt);
    }
    OnValueChanged(change.oldValue.As<std::optional<std::u16string>>(), value);
    InvalidateSymbol();
}

// --- Drawing

void BarCodeSymbology::OnApplyTemplate() {
    Control::OnApplyTemplate();
    canvas = GetTemplateChild<platform::Canvas>(u"PART_Canvas");
    // The canvas may be a new and empty one, so an earlier drawing no longer counts.
    InvalidateSymbol();
}

void BarCodeSymbology::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    const auto& property = change.property;
    bool isBrush = property == ForegroundProperty() || property == BackgroundProperty();
    if (isBrush || property.Affects(Affects::Measure)) InvalidateSymbol();
}

void BarCodeSymbology::InvalidateSymbol() {
    // Without the reset, MeasureOverride would find the same size and scale and keep the old
    // symbol, even after a change of text or brush.
    drawing.reset();
    InvalidateMeasure();
}

Size BarCodeSymbology::MeasureOverride(Size available) {
    if (!canvas) return {};
    Drawing next{MeasureDesiredSize(available), DeviceScale()};
    // Measuring can happen often, so the symbol is rendered again just when its size or the
    // screen's scale differs from the last drawing, or when there is none.
    if (drawing != next) {
        // Rendering comes before the base class measures, so that the new content of the canvas is
        // included.
        Render(*canvas, Rect({}, next.size));
        drawing = next;
    }
    Control::MeasureOverride(available);
    return next.size;
}

void BarCodeSymbology::OnRender(platform::DrawingSession& session) {
    // A new scale is noticed while rendering, and the symbol is then drawn again in the next
    // measure.
    Control::OnRender(session);
    // The window has moved to a screen with other pixels.
    if (drawing && drawing->scale != DeviceScale()) InvalidateSymbol();
}

double BarCodeSymbology::DeviceScale() const {
    // Outside a window there is no scale to ask for, and one pixel per unit is assumed.
    return View() ? View()->Window().Native().Scale() : 1;
}

double BarCodeSymbology::DrawnZoom(double module) const {
    double pixels = module * DeviceScale();
    // Adjusts the zoom so that a module covers a whole number of pixels, and at least one. A
    // module of 1 at scale 1.5 and zoom 1.5 would take 2.25 pixels; it gets 2, so the result is 2
    // / 1.5, about 1.33. At zoom 0.1 the rounding gives 0, which is raised to 1.
    return std::max(1.0, std::round(pixels * ZoomLevel())) / pixels;
}

// --- Text

Size BarCodeSymbology::MeasureText(platform::TextBlock& textBlock) {
    // Unlimited space yields the natural size of the text, without wrapping or trimming.
    textBlock.Measure({platform::Infinity, platform::Infinity});
    return textBlock.DesiredSize();
}

Ref<platform::TextBlock> BarCodeSymbology::CreateTextBlock(const std::u16string& text, double sizeAdjust,
                                                           double zoom) const {
    auto textBlock = Make<platform::TextBlock>(text);
    textBlock->SetFontFamily(FontFamily());
    textBlock->SetFontStretch(FontStretch());
    textBlock->SetFontStyle(FontStyle());
    textBlock->SetFontWeight(FontWeight());
    // The lower limit applies before the zoom: a font size of 8 adjusted by -10 becomes 1, and at
    // zoom 2 the text has size 2.
    textBlock->SetFontSize(std::max(1.0, FontSize() + sizeAdjust) * zoom);
    return textBlock;
}

}  // namespace veltramond::barcodes
