#pragma once

#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

class Brush;
class ControlTemplate;
class TemplateScope;

enum class KeyboardNavigationMode { Local = 0, Cycle = 1, Once = 2 };

/// An element whose looks come from a template, which its style can replace. Behaviour belongs in the class.
class Control : public FrameworkElement {
    CLASS(Control, FrameworkElement)
public:
    Control();
    ~Control() override;

    PROPERTY(Ref<const ControlTemplate>, Template)
    /// The class whose default style applies: its own, unless it or a base class says otherwise.
    const Type& DefaultStyleKey() const;
    void SetDefaultStyleKey(const Type& key);

    /// Nothing inside a disabled control takes input.
    PROPERTY(bool, IsEnabled)
    Event<UIElement&, const PropertyChange&>& IsEnabledChanged() { return Events().isEnabledChanged; }

    PROPERTY(bool, IsTabStop)
    PROPERTY(int, TabIndex)
    PROPERTY(KeyboardNavigationMode, TabNavigation)
    /// Where the Tab key enters a control of which it visits one part only.
    virtual bool IsTabEntry() const { return false; }

    PROPERTY(Ref<Brush>, Background)
    PROPERTY(Ref<Brush>, BorderBrush)
    PROPERTY(Thickness, BorderThickness)
    PROPERTY(platform::CornerRadius, CornerRadius)
    PROPERTY(Thickness, Padding)
    PROPERTY(platform::HorizontalAlignment, HorizontalContentAlignment)
    PROPERTY(platform::VerticalAlignment, VerticalContentAlignment)

    // Taken over by everything below that shows text.
    PROPERTY(Ref<Brush>, Foreground)
    PROPERTY(platform::FontFamily, FontFamily)
    PROPERTY(double, FontSize)
    PROPERTY(platform::FontWeight, FontWeight)
    PROPERTY(platform::FontStyle, FontStyle)
    PROPERTY(platform::FontStretch, FontStretch)

    /// Builds the template now, if that has not happened yet; otherwise the first Measure does. Answers whether it built
    /// one.
    bool ApplyTemplate();
    /// The names and visual states of the template; null before it is built.
    platform::TemplateScope* TemplateScope() const { return scope.get(); }

protected:
    /// The template's parts exist, and its bindings hold their values. Runs again for each new template.
    virtual void OnApplyTemplate() {}
    /// A part of the template by its name; null when there is none, or one of another class.
    template <class T>
    Ref<T> GetTemplateChild(std::u16string_view name) const {
        return std::dynamic_pointer_cast<T>(FindTemplateChild(name));
    }

    void OnMade() override;
    const platform::Style* DefaultStyle() const override { return defaultStyle.get(); }
    void PrepareContent() override { ApplyTemplate(); }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnPropertyChanged(const PropertyChange& change) override;

private:
    Ref<DependencyObject> FindTemplateChild(std::u16string_view name) const;
    void ApplyDefaultStyle();
    void OnTemplateChanged();
    void OnIsEnabledChanged(const PropertyChange& change);

    const Type* defaultStyleKey = nullptr;
    Ref<const platform::Style> defaultStyle;
    Ref<platform::TemplateScope> scope;
    bool isMade = false;
    bool isTemplateBuilt = false;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::KeyboardNavigationMode, u"KeyboardNavigationMode", {u"Local", 0}, {u"Cycle", 1},
            {u"Once", 2})
