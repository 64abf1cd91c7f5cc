#pragma once

#include "veltramond/barcodes/names.h"
#include "veltramond/platform/elements/control.h"

#include <optional>
#include <string>

namespace veltramond::platform {
class Canvas;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::barcodes {

/// Shows a text as a symbol that scanners read. Subclasses know the symbols. Template part: "PART_Canvas".
///
/// A text that the symbology cannot hold is refused with an exception, and the former one stays. Where a binding brings it,
/// Value becomes null and nothing is shown: no code is better than that of something else.
class BarCodeSymbology : public platform::Control {
    CLASS(BarCodeSymbology, platform::Control)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<std::u16string>, Value)
    PROPERTY(double, ZoomLevel)

    /// Such as "EAN-13".
    virtual std::u16string DisplayName() const = 0;
    /// What is wrong with a text; none for one that can be shown.
    virtual std::optional<std::u16string> ValidateValue(const std::u16string& value) const = 0;

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    void OnRender(platform::DrawingSession& session) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

    /// Throws for a text that cannot be shown.
    virtual void CheckValue(const std::u16string& value) const;
    /// Makes the symbol of the new value, which has been checked.
    virtual void OnValueChanged(const std::optional<std::u16string>& oldValue,
                                const std::optional<std::u16string>& newValue) = 0;
    /// What the whole symbol takes as it is drawn.
    virtual Size MeasureDesiredSize(Size available) const = 0;
    virtual void Render(platform::Canvas& canvas, const Rect& bounds) const = 0;

    /// Draws the symbol anew in the next layout.
    void InvalidateSymbol();
    /// The factor for all lengths: the one next to ZoomLevel at which a module of this length covers whole device pixels.
    double DrawnZoom(double module) const;
    /// Device pixels for each device-independent one, where the symbol is shown.
    double DeviceScale() const;

    static Size MeasureText(platform::TextBlock& textBlock);
    /// In the font of this control, larger by the adjustment, as it is drawn at a zoom.
    Ref<platform::TextBlock> CreateTextBlock(const std::u16string& text, double sizeAdjust, double zoom) const;

private:
    class ValueMetadata;
    struct ValueRules;
    struct Drawing {
        Size size;
        double scale;
        bool operator==(const Drawing&) const = default;
    };

    void OnValuePropertyChanged(const platform::PropertyChange& change);

    Ref<platform::Canvas> canvas;
    std::optional<Drawing> drawing;  // what the canvas shows; none when that is out of date
};

}  // namespace veltramond::barcodes
