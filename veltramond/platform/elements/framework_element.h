#pragma once

#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/platform/elements/ui_element.h"

#include <limits>
#include <string>

namespace veltramond::platform {

class ResourceDictionary;
class Style;

enum class HorizontalAlignment { Left, Center, Right, Stretch };
enum class VerticalAlignment { Top, Center, Bottom, Stretch };
enum class FlowDirection { LeftToRight, RightToLeft };
enum class ElementTheme { Default, Light, Dark };

/// For SetWidth and SetHeight: as large as the content asks.
inline constexpr double Auto = std::numeric_limits<double>::quiet_NaN();

/// An element with a size, a margin and an alignment of its own, with a style, and with data that its bindings read.
class FrameworkElement : public UIElement {
    CLASS(FrameworkElement, UIElement)
public:
    PROPERTY(std::u16string, Name)
    PROPERTY(Value, Tag)

    PROPERTY(double, Width)
    PROPERTY(double, Height)
    PROPERTY(double, MinWidth)
    PROPERTY(double, MinHeight)
    PROPERTY(double, MaxWidth)
    PROPERTY(double, MaxHeight)
    PROPERTY(Thickness, Margin)
    PROPERTY(platform::HorizontalAlignment, HorizontalAlignment)
    PROPERTY(platform::VerticalAlignment, VerticalAlignment)
    double ActualWidth() const { return RenderSize().width; }
    double ActualHeight() const { return RenderSize().height; }

    PROPERTY(Ref<const platform::Style>, Style)
    PROPERTY(Ref<ResourceDictionary>, Resources)
    /// The data that bindings without a source read. Taken over by everything below, also by popups.
    PROPERTY(Value, DataContext)
    PROPERTY(platform::FlowDirection, FlowDirection)
    /// What was asked for here; ActualTheme is what holds.
    PROPERTY(ElementTheme, RequestedTheme)
    READ_ONLY_PROPERTY(ElementTheme, ActualTheme)

    /// The panel, border or popup that holds the element; null for what a template or a presenter shows.
    FrameworkElement* Parent() const;

    /// In this order: before the first layout, after it, after leaving the window. Any number of times.
    Event<UIElement&, std::nullptr_t>& Loading() { return Events().loading; }
    Event<UIElement&, std::nullptr_t>& Loaded() { return Events().loaded; }
    Event<UIElement&, std::nullptr_t>& Unloaded() { return Events().unloaded; }
    bool IsLoaded() const { return isLoaded; }
    /// After a layout pass that gave the element another size.
    Event<UIElement&, const SizeChangedEventArgs&>& SizeChanged() { return Events().sizeChanged; }
    Event<UIElement&, const PropertyChange&>& DataContextChanged() { return Events().dataContextChanged; }

protected:
    /// What applies when Style says nothing; Control looks it up by its class.
    virtual const platform::Style* DefaultStyle() const { return nullptr; }
    /// Puts another style in force, and tells of each value that changes by it.
    void ReplaceStyle(Ref<const platform::Style>& current, Ref<const platform::Style> next);

    /// Builds what Measure is about to ask, if it is not there yet.
    virtual void PrepareContent() {}
    /// How far from the start something lies that is shorter or longer than its room.
    static double OffsetOf(platform::HorizontalAlignment alignment, double room, double length);
    static double OffsetOf(platform::VerticalAlignment alignment, double room, double length);

    const Value* StyleValue(const DependencyProperty& property) const override;
    void OnPropertyChanged(const PropertyChange& change) override;
    Size MeasureCore(Size available) final;
    void ArrangeCore(const Rect& slot) final;

private:
    void OnStyleChanged();
    void OnRequestedThemeChanged();
    void OnDataContextChanged(const PropertyChange& change);
    /// Width and height within their limits.
    Size Limited(Size size) const;

    Ref<const platform::Style> style;
    Size naturalSize;  // what the content asked for, without margin and before any cut
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::HorizontalAlignment, u"HorizontalAlignment", {u"Left", 0}, {u"Center", 1}, {u"Right", 2},
            {u"Stretch", 3})
ENUMERATION(veltramond::platform::VerticalAlignment, u"VerticalAlignment", {u"Top", 0}, {u"Center", 1}, {u"Bottom", 2},
            {u"Stretch", 3})
ENUMERATION(veltramond::platform::FlowDirection, u"FlowDirection", {u"LeftToRight", 0}, {u"RightToLeft", 1})
ENUMERATION(veltramond::platform::ElementTheme, u"ElementTheme", {u"Default", 0}, {u"Light", 1}, {u"Dark", 2})
