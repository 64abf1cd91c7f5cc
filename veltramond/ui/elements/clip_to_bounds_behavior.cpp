/*
 * Clips an element to a rectangle of its rendered size while the effective setting asks for it. A
 * change of either attached property runs the same handler, which compares the effective value
 * with whether a helper object is stored on the element. Storing the helper switches clipping on,
 * and the helper renews the clip when the element loads or changes size.
 */
#include "veltramond/ui/elements/clip_to_bounds_behavior.h"

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::ui {

using platform::Affects;
using platform::FrameworkElement;

namespace {

/// Keeps the clip of one element as large as the element. Belongs to the element.
class BoundsClip : public Object {
    CLASS(BoundsClip, Object)
public:
    explicit BoundsClip(FrameworkElement& element) : element(element) {}

protected:
    void OnConstructed() override {
        loaded = element.Loaded().Subscribe([this](auto&, auto) { Update(); });
        resized = element.SizeChanged().Subscribe([this](auto&, auto&) { Update(); });
        // The element may have its size already, and then no event need come to set the first
        // clip.
        Update();
    }

private:
    void Update() { element.SetClip(Make<platform::RectangleGeometry>(Rect({}, element.RenderSize()))); }

    // A plain reference, since the element holds this object through a property.
    FrameworkElement& element;
    Subscription loaded;
    Subscription resized;
};

const platform::DependencyProperty& BoundsClipProperty() {
    static const auto& property =
        platform::DependencyProperty::Register(u"BoundsClip", BoundsClip::StaticType(), ClipToBoundsBehavior::StaticType());
    return property;
}

}  // namespace

DEFINE_ATTACHED_PROPERTY(ClipToBoundsBehavior, ClipToBounds, false, Affects::Nothing,
                         &ClipToBoundsBehavior::OnClipToBoundsChanged)
DEFINE_ATTACHED_PROPERTY(ClipToBoundsBehavior, ClipToBoundsOverride, std::nullopt, Affects::Nothing,
                         &ClipToBoundsBehavior::OnClipToBoundsChanged)

bool ClipToBoundsBehavior::GetClipToBoundsEffective(const platform::DependencyObject& element) {
    // An override of false wins over a ClipToBounds of true; without an override, ClipToBounds
    // decides.
    return GetClipToBoundsOverride(element).value_or(GetClipToBounds(element));
}

void ClipToBoundsBehavior::OnClipToBoundsChanged(platform::DependencyObject& object) {
    auto* element = base::As<FrameworkElement>(&object);
    if (!element) return;
    bool isClipped = !element->GetValue(BoundsClipProperty()).IsNull();
    if (GetClipToBoundsEffective(*element) == isClipped) return;
    if (isClipped) {
        // The helper and its subscriptions go first, so that they cannot set the clip again after
        // it is cleared.
        element->ClearValue(BoundsClipProperty());
        element->ClearValue(FrameworkElement::ClipProperty());
    } else {
        element->SetValue(BoundsClipProperty(), Make<BoundsClip>(*element));
    }
}

}  // namespace veltramond::ui
