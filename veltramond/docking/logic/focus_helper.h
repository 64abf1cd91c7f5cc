#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::docking {

class IActiveContainer;

/// Puts the focus into something: into a window where it was last, into a dock host's latest window, or else at the first
/// tab stop. What is not loaded yet gets the focus as soon as it is, unless the user has moved it meanwhile.
///
/// A window may show a picture, and have nothing that takes the focus. It becomes the active one all the same, and its dock
/// host holds the focus in its place, so that it stays in no other window.
class FocusHelper {
public:
    static bool IsFocusWithin(const platform::UIElement& targetElement);
    /// Answers whether the focus is inside now, or held in its place.
    static bool FocusWithin(platform::UIElement& targetElement);
    static bool FocusWithin(platform::UIElement& targetElement, platform::FrameworkElement* fallbackElement);
    static bool TryFocusElement(platform::UIElement* element);
    /// Whether the focus is inside, or held in place of a window inside.
    static bool IsInUse(const IActiveContainer& container);
    static Ref<platform::UIElement> GetFocusedElement();
    /// Nobody has the focus, nor is to get it soon.
    static bool IsFocusFree();
};

}  // namespace veltramond::docking
