/*
 * Works out the brush a chart appears to stand on and hands it to elements that should blend in.
 * The search climbs from the chart itself through its visual parents, gathering translucent
 * colours until some other brush ends it, or else takes that of the page. The colours gathered are
 * then mixed into the one behind them.
 */
#include "veltramond/charts/ground.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <vector>

namespace veltramond::charts {

static Ref<platform::Brush> BackgroundOf(const platform::UIElement& element) {
    if (const auto* control = dynamic_cast<const platform::Control*>(&element)) return control->Background();
    if (const auto* panel = dynamic_cast<const platform::Panel*>(&element)) return panel->Background();
    if (const auto* border = dynamic_cast<const platform::Border*>(&element)) return border->Background();
    return nullptr;
}

Ref<platform::Brush> FindGround(const platform::FrameworkElement& chart) {
    std::vector<Color> veils;  // that one sees through, from the front to the back
    Ref<platform::Brush> ground;
    for (const platform::UIElement* element = &chart; element && !ground; element = element->VisualParent()) {
        auto brush = BackgroundOf(*element);
        auto solid = base::As<platform::SolidColorBrush>(brush);
        // Without a brush the other branch leaves the ground null, and the search goes on. A
        // gradient ends it like an opaque colour.
        if (solid && solid->Color().a < 255) {
            if (solid->Color().a > 0) veils.push_back(solid->Color());
        } else {
            ground = brush;
        }
    }
    if (!ground) {
        if (auto page = platform::ResourceDictionary::FindFor(chart, u"PageBrush"))
            ground = page->As<Ref<platform::Brush>>();
    }
    auto solid = base::As<platform::SolidColorBrush>(ground);
    // Veils over a brush that has no single colour are left out of the result.
    if (veils.empty() || !solid) return ground;
    Color color = solid->Color();
    // The hindmost veil comes first, as each lies over the mixture so far. An alpha of 51 gives a
    // part of 0.2, and the veil itself becomes opaque so that its alpha counts once.
    for (auto veil = veils.rbegin(); veil != veils.rend(); ++veil) {
        double part = veil->a / 255.0;
        veil->a = 255;
        color = ui::UIColor::FromMix(color, *veil, part).ToColor();
    }
    return Make<platform::SolidColorBrush>(color);
}

// Mixing makes a new brush at every search, so equal colours count as well as the same brush.
bool IsOnGround(const platform::FrameworkElement& chart, const Ref<platform::Brush>& ground) {
    auto found = FindGround(chart);
    auto solid = base::As<platform::SolidColorBrush>(ground);
    auto foundSolid = base::As<platform::SolidColorBrush>(found);
    return found == ground || (solid && foundSolid && solid->Color() == foundSolid->Color());
}

void ShowGround(platform::FrameworkElement& element, const platform::DependencyProperty& property,
                const Ref<const platform::Style>& style, const Ref<platform::Brush>& ground) {
    // A local value would win over the style, and a reused element may still have one.
    if (style && style->Find(property)) {
        element.ClearValue(property);
    } else {
        element.SetValue(property, ground);
    }
}

}  // namespace veltramond::charts
