#pragma once

#include "platform/elements/visual_tree_helper.h"
#include "ui/names.h"

#include <functional>
#include <vector>

namespace veltramond::platform {
class Control;
class Popup;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// Searches through the tree of elements as it is shown. The content of a popup is a root of its own.
class VisualTreeHelperExtended {
public:
    // Upward. The element itself is never the answer.
    template <class T>
    static T* GetAncestor(const platform::UIElement& element) {
        return platform::VisualTreeHelper::FindAncestor<T>(element);
    }
    /// The popup that the element stands in, or null. Unlike the other searches it also leaves the popup's content.
    static platform::Popup* GetAncestorPopup(const platform::UIElement& element);
    /// The element itself when it has no parent.
    static platform::UIElement& GetRoot(platform::UIElement& element) {
        return platform::VisualTreeHelper::GetRoot(element);
    }

    // Downward: each element before its own descendants, siblings in their order.
    /// The first match, or another one by its index among the matches; null when there are not so many.
    template <class T>
    static Ref<T> GetDescendant(const platform::UIElement& element, const std::function<bool(const T&)>& predicate = nullptr,
                                int index = 0) {
        return platform::VisualTreeHelper::FindDescendant<T>(element, predicate, index);
    }
    template <class T>
    static std::vector<Ref<T>> GetAllDescendants(const platform::UIElement& element) {
        return platform::VisualTreeHelper::FindDescendants<T>(element);
    }
    /// The control that takes the focus first: of the first tab stop and its siblings, the one with the lowest tab index.
    static Ref<platform::Control> GetFirstTabStopDescendant(const platform::UIElement& element);

    /// Whether the element or something inside it takes the keys.
    static bool IsFocusWithin(const platform::UIElement& element);
    /// Whether the pointer of the event lies within the element's own box.
    static bool IsPointerOver(const platform::UIElement& element, const platform::PointerRoutedEventArgs& arguments);
};

}  // namespace veltramond::ui
