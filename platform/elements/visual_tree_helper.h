#pragma once

#include "platform/elements/ui_element.h"

#include <vector>

namespace veltramond::platform {

/// Ways through the tree as it is shown. The content of a popup is a root of its own.
class VisualTreeHelper {
public:
    static UIElement* GetParent(const UIElement& element) { return element.VisualParent(); }
    static int GetChildrenCount(const UIElement& element) { return static_cast<int>(element.VisualChildren().size()); }
    static const Ref<UIElement>& GetChild(const UIElement& element, int index);

    /// Everything in the subtree that lies under this place of the window, the topmost first.
    static std::vector<Ref<UIElement>> FindElementsInHostCoordinates(Point windowPosition, UIElement& subtree);

    /// The nearest ancestor of a class, or null.
    template <class T>
    static T* FindAncestor(const UIElement& element);
    /// The first descendant of a class, in the order of the tree.
    template <class T>
    static Ref<T> FindDescendant(const UIElement& element);
};

template <class T>
T* VisualTreeHelper::FindAncestor(const UIElement& element) {
    for (UIElement* ancestor = element.VisualParent(); ancestor; ancestor = ancestor->VisualParent()) {
        if (auto* found = dynamic_cast<T*>(ancestor)) return found;
    }
    return nullptr;
}

template <class T>
Ref<T> VisualTreeHelper::FindDescendant(const UIElement& element) {
    for (const auto& child : element.VisualChildren()) {
        if (auto found = std::dynamic_pointer_cast<T>(child)) return found;
        if (auto found = FindDescendant<T>(*child)) return found;
    }
    return nullptr;
}

}  // namespace veltramond::platform
