#pragma once

#include "veltramond/platform/elements/ui_element.h"

#include <vector>

namespace veltramond::platform {

/// Finds what lies under a point. No parent's box ends the search, only clips do: an element is hit wherever it is painted.
class HitTester {
public:
    /// The topmost element at a place given in the coordinates of the root's parent; null for nothing.
    static Ref<UIElement> FindTopmost(UIElement& root, Point point);
    /// All of them, the topmost first. With disabled ones, which input passes by.
    static std::vector<Ref<UIElement>> FindAll(UIElement& root, Point point);

private:
    template <class Visit>
    static bool Search(UIElement& element, Point pointInParent, const Visit& visit);
};

}  // namespace veltramond::platform
