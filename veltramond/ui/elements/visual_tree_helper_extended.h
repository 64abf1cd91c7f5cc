#pragma once

#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/ui/names.h"

namespace veltramond::platform {
class Control;
class Popup;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// The platform's searches through the tree of elements, and what else controls ask about places in it.
class VisualTreeHelperExtended : public platform::VisualTreeHelper {
public:
    /// The popup that the element stands in, or null. Unlike the other searches it also leaves the popup's content.
    static platform::Popup* GetAncestorPopup(const platform::UIElement& element);
    /// The control that takes the focus first: of the first tab stop and its siblings, the one with the lowest tab index.
    static Ref<platform::Control> GetFirstTabStopDescendant(const platform::UIElement& element);

    /// Whether the element or something inside it takes the keys. What stands in a popup is not inside.
    static bool IsFocusWithin(const platform::UIElement& element);
    /// Whether the pointer of the event lies within the element's own box.
    static bool IsPointerOver(const platform::UIElement& element, const platform::PointerRoutedEventArgs& arguments);

    /// From the element's coordinates to another's: the identity when the two are not connected.
    static platform::Matrix3x2 TransformTo(const platform::UIElement& element, const platform::UIElement& other);
    static Rect PlaceInWindow(const platform::UIElement& element);
};

}  // namespace veltramond::ui
