/*
 * Decides which value a style gives and how large an element becomes within its parent's slot.
 * ReplaceStyle swaps a style and tells of the values that differ. In layout, MeasureCore asks the
 * content and keeps the uncut answer in naturalSize, from which ArrangeCore then works out size
 * and position. Subclasses take part through PrepareContent, MeasureOverride and ArrangeOverride
 * and need not deal with margins, limits and alignment themselves.
 */
#include "veltramond/platform/elements/framework_element.h"

#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(FrameworkElement, Name, {})
DEFINE_PROPERTY(FrameworkElement, Tag, nullptr)
DEFINE_PROPERTY(FrameworkElement, Width, Auto, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, Height, Auto, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, MinWidth, 0.0, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, MinHeight, 0.0, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, MaxWidth, Infinity, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, MaxHeight, Infinity, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, Margin, {}, Affects::Measure)
DEFINE_PROPERTY(FrameworkElement, HorizontalAlignment, HorizontalAlignment::Stretch, Affects::Arrange)
DEFINE_PROPERTY(FrameworkElement, VerticalAlignment, VerticalAlignment::Stretch, Affects::Arrange)
DEFINE_PROPERTY(FrameworkElement, Style, nullptr, Affects::Nothing, &FrameworkElement::OnStyleChanged)
DEFINE_PROPERTY(FrameworkElement, Resources, nullptr)
DEFINE_PROPERTY(FrameworkElement, DataContext, nullptr, Affects::Descendants, &FrameworkElement::OnDataContextChanged)
DEFINE_PROPERTY(FrameworkElement, FlowDirection, FlowDirection::LeftToRight, Affects::Measure | Affects::Descendants)
DEFINE_PROPERTY(FrameworkElement, RequestedTheme, ElementTheme::Default, Affects::Nothing,
                &FrameworkElement::OnRequestedThemeChanged)
DEFINE_READ_ONLY_PROPERTY(FrameworkElement, ActualTheme, ElementTheme::Light, Affects::Descendants)

FrameworkElement* FrameworkElement::Parent() const {
    return parent && (isPopupRoot || parent->IsParentOfChildren()) ? dynamic_cast<FrameworkElement*>(parent) : nullptr;
}

void FrameworkElement::OnDataContextChanged(const PropertyChange& change) {
    if (events) events->dataContextChanged.Raise(*this, change);
}

void FrameworkElement::OnRequestedThemeChanged() {
    // Clearing lets the theme from above hold again: below a dark parent, a change from Light to
    // Default gives Dark. Setting Default as a value would hide it.
    if (RequestedTheme() == ElementTheme::Default) {
        ClearValue(ActualThemeProperty());
    } else {
        SetValue(ActualThemeProperty(), RequestedTheme());
    }
}

// --- Style

void FrameworkElement::OnPropertyChanged(const PropertyChange& change) {
    UIElement::OnPropertyChanged(change);
    if (change.property == ActualThemeProperty()) OnStyleChanged();
}

const Value* FrameworkElement::StyleValue(const DependencyProperty& property) const {
    // The search goes property by property, so a style that sets one value leaves the default
    // style in force for the others.
    const Value* value = style ? style->Find(property) : nullptr;
    if (value) return value;
    const auto* defaultStyle = DefaultStyle();
    return defaultStyle ? defaultStyle->Find(property) : nullptr;
}

void FrameworkElement::OnStyleChanged() {
    auto asked = Style();
    ReplaceStyle(style, asked ? asked->In(ActualTheme()) : nullptr);
}

void FrameworkElement::ReplaceStyle(Ref<const platform::Style>& current, Ref<const platform::Style> next) {
    if (current == next) return;
    // Checked before anything changes: if a value is refused with an exception, the former style
    // stays in force.
    if (next) {
        for (const auto* property : next->Properties()) property->Metadata().Validate(*this, *next->Find(*property));
    }
    std::vector<const DependencyProperty*> properties;
    for (const auto& either : {current, next}) {
        if (either) properties.insert(properties.end(), either->Properties().begin(), either->Properties().end());
    }
    // A property that both styles set is told of once: A, B and B, C give A, B, C. The order is
    // that of addresses and means nothing.
    std::ranges::sort(properties);
    properties.erase(std::unique(properties.begin(), properties.end()), properties.end());

    std::vector<Value> oldValues;
    // Old values have to be read before the exchange, and current must be a reference that
    // StyleValue reads, or no difference would show. Where something else outranks the style, both
    // readings agree and nothing is announced.
    for (const auto* property : properties) oldValues.push_back(Effective(*property));
    auto former = std::exchange(current, std::move(next));
    for (size_t i = 0; i < properties.size(); ++i) {
        Value newValue = Effective(*properties[i]);
        if (newValue != oldValues[i]) Announce({*properties[i], oldValues[i], newValue});
    }
}

// --- Layout

static double Limited(double given, double wanted, double minimum, double maximum) {
    // A given Width or Height replaces the wanted one. The minimum wins over the maximum: with a
    // minimum of 80 and a maximum of 50 the result is 80.
    if (!std::isnan(given)) wanted = given;
    // Somebody may type a negative one.
    return std::max({0.0, minimum, std::min(wanted, maximum)});
}

Size FrameworkElement::Limited(Size size) const {
    return {platform::Limited(Width(), size.width, MinWidth(), MaxWidth()),
            platform::Limited(Height(), size.height, MinHeight(), MaxHeight())};
}

Size FrameworkElement::MeasureCore(Size available) {
    Thickness margin;
    Size asked;
    Attempt(MeasureDirt, [&] {
        PrepareContent();
        margin = Margin();
        asked = MeasureOverride(Limited(margin.Inside(available)));
    });
    // With margins of 10, a Width of 300 and 200 available, naturalSize becomes 300, while the
    // parent hears 200 instead of 320. ArrangeCore needs the uncut 300.
    naturalSize = Limited(asked);
    Size wanted = margin.Around(naturalSize);
    return {std::min(wanted.width, available.width), std::min(wanted.height, available.height)};
}

double FrameworkElement::OffsetOf(platform::HorizontalAlignment alignment, double room, double length) {
    // In a room of 100, a length of 140 starts at -20 when centered and at -40 on the right;
    // stretched, it starts at 0 and runs over the end.
    switch (alignment) {
        case HorizontalAlignment::Left:
            return 0;
        case HorizontalAlignment::Center:
            return (room - length) / 2;
        case HorizontalAlignment::Right:
            return room - length;
        case HorizontalAlignment::Stretch:
            return std::max(0.0, room - length) / 2;
    }
    return 0;
}

double FrameworkElement::OffsetOf(platform::VerticalAlignment alignment, double room, double length) {
    // Works because both enumerations list their values in matching order, which has to stay so.
    return OffsetOf(static_cast<platform::HorizontalAlignment>(alignment), room, length);
}

void FrameworkElement::ArrangeCore(const Rect& slot) {
    Thickness margin = Margin();
    Size room = margin.Inside(slot.Size());
    auto horizontal = HorizontalAlignment();
    auto vertical = VerticalAlignment();

    // What does not fit keeps the size that it asked for: nothing is cut.
    Size stretched = Limited(room);
    Size size(horizontal == HorizontalAlignment::Stretch ? std::max(stretched.width, naturalSize.width) : naturalSize.width,
              vertical == VerticalAlignment::Stretch ? std::max(stretched.height, naturalSize.height) : naturalSize.height);
    Size actual = size;
    // ArrangeOverride may rely on what measuring builds, as Grid does with its layout, so it is
    // not called after a failed measure. When it fails itself, actual keeps the size offered.
    bool canArrange = !(failed & MeasureDirt);
    if (!canArrange || !Attempt(ArrangeDirt, [&] { actual = ArrangeOverride(size); })) {
        for (const auto& child : children) child->isArrangedAgain = false;
    }
    SetPlace({slot.x + margin.left + OffsetOf(horizontal, room.width, actual.width),
              slot.y + margin.top + OffsetOf(vertical, room.height, actual.height)},
             actual);
}

}  // namespace veltramond::platform
