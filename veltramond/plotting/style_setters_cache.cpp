/*
 * Derives styles that add a stroke, a thickness and a fill to a given style. CreateStyle looks the
 * whole question up in its map and calls MakeStyle only when the question is new. MakeStyle takes
 * the target type and the properties to set from PropertiesOf, so that one piece of code serves
 * controls, borders and shapes.
 */
#include "veltramond/plotting/style_setters_cache.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/chart_marker_base.h"

#include <algorithm>

namespace veltramond::plotting {
namespace {

struct ElementProperties {
    const Type& type;
    const platform::DependencyProperty& stroke;
    const platform::DependencyProperty& strokeThickness;
    const platform::DependencyProperty& fill;
};

ElementProperties PropertiesOf(SeriesElement element) {
    using platform::Border;
    using platform::Control;
    using platform::Shape;
    switch (element) {
        case SeriesElement::Marker:
            return {ChartMarkerBase::StaticType(), Control::BorderBrushProperty(), Control::BorderThicknessProperty(),
                    Control::BackgroundProperty()};
        case SeriesElement::Border:
            return {Border::StaticType(), Border::BorderBrushProperty(), Border::BorderThicknessProperty(),
                    Border::BackgroundProperty()};
        default:
            return {Shape::StaticType(), Shape::StrokeProperty(), Shape::StrokeThicknessProperty(), Shape::FillProperty()};
    }
}

Ref<const platform::Style> MakeStyle(const Ref<const platform::Style>& style, SeriesElement element,
                                     const StyleSettersCache::Setters& given) {
    auto [type, stroke, strokeThickness, fill] = PropertiesOf(element);
    std::vector<platform::Setter> setters;
    // Find also looks through the styles this one is based on, so an inherited stroke or thickness
    // is kept as well.
    if (given.stroke && !(style && style->Find(stroke))) setters.push_back({stroke, given.stroke});
    if (given.strokeThickness && !(style && style->Find(strokeThickness))) {
        // A shape takes its thickness as a plain number, controls and borders as a Thickness; a
        // setter needs the type of its property.
        bool isShape = element == SeriesElement::Shape;
        Value thickness = isShape ? Value(*given.strokeThickness) : Value(platform::Thickness(*given.strokeThickness));
        setters.push_back({strokeThickness, thickness});
    }
    // Looks only at the style's own setters, unlike Find: an inherited fill gives way.
    auto setsFill = [&](const platform::Setter& setter) { return setter.property == fill; };
    if (given.fill && !(style && std::ranges::any_of(style->Setters(), setsFill))) setters.push_back({fill, given.fill});
    // With nothing to add, the given style itself comes back, even a null one.
    return setters.empty() ? style : Make<platform::Style>(type, std::move(setters), style);
}

}  // namespace

Ref<const platform::Style> StyleSettersCache::CreateStyle(const Ref<const platform::Style>& style, SeriesElement element,
                                                          const Setters& setters) {
    // Templates bring new styles for each row of a list.
    constexpr size_t Limit = 500;
    if (styles.size() >= Limit) styles.clear();
    auto [entry, isNew] = styles.try_emplace({style, element, setters});
    // A null answer is kept too, so isNew decides here and not the stored value.
    if (isNew) entry->second = MakeStyle(style, element, setters);
    return entry->second;
}

}  // namespace veltramond::plotting
