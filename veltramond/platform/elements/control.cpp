/*
 * Gives an element a default style and a look built from a template. The style is looked up once
 * the control is made, and again when its key or theme changes. The template is built only when
 * ApplyTemplate is called; its root becomes the single visual child, to which layout is passed on,
 * and its scope finds named parts and hears of property changes. Replacing the template throws
 * root and scope away together.
 */
#include "veltramond/platform/elements/control.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/windows/view_context.h"

#include <limits>

namespace veltramond::platform {

DEFINE_PROPERTY(Control, Template, nullptr, Affects::Measure, &Control::OnTemplateChanged)
DEFINE_PROPERTY(Control, IsEnabled, true, Affects::Descendants | Affects::DescendantsAtDefault, &Control::OnIsEnabledChanged)
DEFINE_PROPERTY(Control, IsTabStop, true)
DEFINE_PROPERTY(Control, TabIndex, std::numeric_limits<int>::max())
DEFINE_PROPERTY(Control, TabNavigation, KeyboardNavigationMode::Local)

DEFINE_PROPERTY(Control, Background, nullptr)
DEFINE_PROPERTY(Control, BorderBrush, nullptr)
DEFINE_PROPERTY(Control, BorderThickness, {})
DEFINE_PROPERTY(Control, CornerRadius, {})
DEFINE_PROPERTY(Control, Padding, {})
DEFINE_PROPERTY(Control, HorizontalContentAlignment, HorizontalAlignment::Center)
DEFINE_PROPERTY(Control, VerticalContentAlignment, VerticalAlignment::Center)

DEFINE_PROPERTY(Control, Foreground, Make<SolidColorBrush>(Colors::Black), Affects::Render | Affects::Descendants)
DEFINE_PROPERTY(Control, FontFamily, FontFamily::Interface, Affects::Measure | Affects::Descendants)
DEFINE_PROPERTY(Control, FontSize, Font().size, Affects::Measure | Affects::Descendants)
DEFINE_PROPERTY(Control, FontWeight, FontWeight::Normal, Affects::Measure | Affects::Descendants)
DEFINE_PROPERTY(Control, FontStyle, FontStyle::Normal, Affects::Measure | Affects::Descendants)
DEFINE_PROPERTY(Control, FontStretch, FontStretch::Normal, Affects::Measure | Affects::Descendants)

Control::Control() = default;
Control::~Control() = default;

// --- Style

const Type& Control::DefaultStyleKey() const {
    // Without a key the actual type counts, so a derived control looks for a style of its own.
    return defaultStyleKey ? *defaultStyleKey : GetType();
}

void Control::SetDefaultStyleKey(const Type& key) {
    // Only the address is kept, so the type must outlive the control. Before OnMade the key is
    // merely stored, and OnMade applies it.
    defaultStyleKey = &key;
    if (isMade) ApplyDefaultStyle();
}

void Control::OnMade() {
    FrameworkElement::OnMade();
    isMade = true;
    ApplyDefaultStyle();
}

void Control::ApplyDefaultStyle() {
    ReplaceStyle(defaultStyle, Theme::FindDefaultStyle(DefaultStyleKey(), ActualTheme()));
}

void Control::OnPropertyChanged(const PropertyChange& change) {
    FrameworkElement::OnPropertyChanged(change);
    // The copy keeps the scope alive while it is being told, even if the change leads to a new
    // template and resets the member.
    if (auto telling = scope) telling->OnControlChanged(change);
    if (change.property == ActualThemeProperty() && isMade) ApplyDefaultStyle();
}

// --- Template

void Control::OnTemplateChanged() {
    // Before the first build there is nothing to discard. Afterwards, clearing the flag is what
    // lets the next ApplyTemplate build again.
    if (!isTemplateBuilt) return;
    isTemplateBuilt = false;
    if (!VisualChildren().empty()) RemoveVisualChild(0);
    scope.reset();
}

bool Control::ApplyTemplate() {
    auto shown = Template();
    if (isTemplateBuilt || !shown) return false;
    // Set before building, so that a template change during Build gets past the check in
    // OnTemplateChanged and resets the scope. The local copy keeps this scope alive until Build
    // returns and shows whether it is still the current one.
    isTemplateBuilt = true;
    auto building = scope = std::make_shared<platform::TemplateScope>(*this);
    Ref<UIElement> root;
    try {
        root = shown->Build(*building);
    } catch (...) {
        // A value that the template refuses may be another one next time.
        if (scope == building) OnTemplateChanged();
        throw;
    }
    // The root just built is dropped here without ever having joined the tree.
    if (scope != building) return ApplyTemplate();  // a value of the template has led to another one
    if (root) InsertVisualChild(0, std::move(root));
    // Called last, when the root is in the tree and FindTemplateChild can find the parts.
    OnApplyTemplate();
    return true;
}

Ref<DependencyObject> Control::FindTemplateChild(std::u16string_view name) const {
    // Null as well while no template has been built.
    return scope ? scope->Find(name) : nullptr;
}

// --- Layout

Size Control::MeasureOverride(Size available) {
    if (VisualChildren().empty()) return {};
    const auto& root = VisualChildren().front();
    root->Measure(available);
    return root->DesiredSize();
}

Size Control::ArrangeOverride(Size finalSize) {
    if (!VisualChildren().empty()) VisualChildren().front()->Arrange(Rect({}, finalSize));
    return finalSize;
}

// --- State

void Control::OnIsEnabledChanged(const PropertyChange& change) {
    // The focus is taken away before listeners hear of the change. A control outside a view has
    // none to give up.
    if (!IsEnabled() && View()) View()->Focus().Leave(*this);
    if (events) events->isEnabledChanged.Raise(*this, change);
}

}  // namespace veltramond::platform
