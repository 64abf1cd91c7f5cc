#pragma once

#include "veltramond/platform/elements/ui_element.h"

#include <functional>
#include <vector>

namespace veltramond::platform {

/// Ways through the tree as it is shown. The content of a popup is a root of its own.
class VisualTreeHelper {
public:
    static UIElement* GetParent(const UIElement& element) { return element.VisualParent(); }
    static int GetChildrenCount(const UIElement& element) { return static_cast<int>(element.VisualChildren().size()); }
    static const Ref<UIElement>& GetChild(const UIElement& element, int index);
    /// The element itself when it has no parent.
    static UIElement& GetRoot(UIElement& element);
    /// An element is its own ancestor.
    static bool IsAncestorOf(const UIElement& element, const UIElement& possibleDescendant);
    /// Whether it stands in a window, with nothing collapsed around it.
    static bool IsVisible(const UIElement& element);

    /// Everything in the subtree that lies under this place of the window, the topmost first.
    static std::vector<Ref<UIElement>> FindElementsInHostCoordinates(Point windowPosition, UIElement& subtree);

    /// The nearest ancestor of a class, or null. The element itself is never the answer.
    template <class T>
    static T* GetAncestor(const UIElement& element);

    // Downward, each element before its descendants. A control has its inner elements only once the window is laid out:
    // until then, the way goes on through what markup puts between its tags.
    /// The first match, or another one by its index among the matches; null when there are not so many.
    template <class T>
    static Ref<T> GetDescendant(const UIElement& element, const std::function<bool(const T&)>& predicate = nullptr,
                                int index = 0);
    template <class T>
    static std::vector<Ref<T>> GetAllDescendants(const UIElement& element);

private:
    /// The elements that a control will show when it has its template; none for one that has.
    static std::vector<Ref<UIElement>> FindAwaitedContent(const UIElement& element);

    /// Calls the function on each match until it answers true, and answers whether it did.
    template <class T, class Function>
    static bool VisitDescendants(const UIElement& element, const Function& function) {
        const auto& shown = element.VisualChildren();
        const auto awaited = shown.empty() ? FindAwaitedContent(element) : std::vector<Ref<UIElement>>();
        for (const auto& child : shown.empty() ? awaited : shown) {
            auto match = std::dynamic_pointer_cast<T>(child);
            if ((match && function(match)) || VisitDescendants<T>(*child, function)) return true;
        }
        return false;
    }
};

template <class T>
T* VisualTreeHelper::GetAncestor(const UIElement& element) {
    for (UIElement* ancestor = element.VisualParent(); ancestor; ancestor = ancestor->VisualParent()) {
        if (auto* found = dynamic_cast<T*>(ancestor)) return found;
    }
    return nullptr;
}

template <class T>
Ref<T> VisualTreeHelper::GetDescendant(const UIElement& element, const std::function<bool(const T&)>& predicate, int index) {
    Ref<T> found;
    VisitDescendants<T>(element, [&](const Ref<T>& match) {
        if ((predicate && !predicate(*match)) || index-- > 0) return false;
        found = match;
        return true;
    });
    return found;
}

template <class T>
std::vector<Ref<T>> VisualTreeHelper::GetAllDescendants(const UIElement& element) {
    std::vector<Ref<T>> found;
    VisitDescendants<T>(element, [&](const Ref<T>& match) {
        found.push_back(match);
        return false;
    });
    return found;
}

}  // namespace veltramond::platform
