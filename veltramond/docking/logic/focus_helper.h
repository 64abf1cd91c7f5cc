#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::docking {

/// Puts the focus into something: into a window where it was last, into a dock host's latest window, or else at the first
/// tab stop. What is not loaded yet gets the focus as soon as it is, unless the user has moved it meanwhile.
class FocusHelper {
public:
    static bool IsFocusWithin(const platform::UIElement& targetElement);
    /// Answers whether the focus is inside now.
    static bool FocusWithin(platform::UIElement& targetElement);
    static bool FocusWithin(platform::UIElement& targetElement, platform::FrameworkElement* fallbackElement);
    static bool TryFocusElement(platform::UIElement* element);
    static Ref<platform::UIElement> GetFocusedElement();
    /// Nobody has the focus, nor is to get it soon.
    static bool IsFocusFree();
};

}  // namespace veltramond::docking
