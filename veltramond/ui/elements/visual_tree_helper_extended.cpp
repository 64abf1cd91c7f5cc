/*
 * Answers questions about places in the visual tree: which popup is around an element, where the
 * focus goes first, and whether focus or pointer is inside. Nothing is stored or changed; each
 * answer reflects the tree at the moment of the call.
 */
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/windows/popup.h"

namespace veltramond::ui {

using platform::Control;
using platform::UIElement;

platform::Popup* VisualTreeHelperExtended::GetAncestorPopup(const UIElement& element) {
    return platform::Popup::Around(element);
}

Ref<Control> VisualTreeHelperExtended::GetFirstTabStopDescendant(const UIElement& element) {
    // What is hidden or disabled, or stands in such a place, would leave the focus where it was.
    auto canFocus = [&](const Control& control) {
        if (!control.IsTabStop()) return false;
        // Walks from the control up to the element, which is itself left out: its own visibility
        // and state don't matter here.
        for (const UIElement* around = &control; around && around != &element; around = around->VisualParent()) {
            const auto* outer = dynamic_cast<const Control*>(around);
            if (around->Visibility() != platform::Visibility::Visible || (outer && !outer->IsEnabled())) return false;
        }
        return true;
    };
    auto first = GetDescendant<Control>(element, canFocus);
    if (!first || !first->VisualParent()) return first;
    for (const auto& sibling : first->VisualParent()->VisualChildren()) {
        auto control = std::dynamic_pointer_cast<Control>(sibling);
        // Only a lower index wins, so among equals the earlier sibling stays. For siblings with 3,
        // 1 and 1, the second is chosen.
        if (control && canFocus(*control) && control->TabIndex() < first->TabIndex()) first = control;
    }
    return first;
}

bool VisualTreeHelperExtended::IsFocusWithin(const UIElement& element) {
    auto focused = platform::FocusManager::GetFocusedElement();
    return focused && IsAncestorOf(element, *focused);
}

bool VisualTreeHelperExtended::IsPointerOver(const UIElement& element, const platform::PointerRoutedEventArgs& arguments) {
    if (element.Visibility() != platform::Visibility::Visible) return false;
    // The position is relative to the element, so its box starts at (0, 0). In a box of 100 by 30,
    // (50, 10) is inside and (50, -1) is not.
    return Rect({}, element.RenderSize()).Contains(arguments.GetPosition(&element));
}

platform::Matrix3x2 VisualTreeHelperExtended::TransformTo(const UIElement& element, const UIElement& other) {
    try {
        // Only the exception for elements that are not connected becomes the identity; others go
        // on to the caller.
        return element.TransformToVisual(&other);
    } catch (const base::InvalidOperationException&) {
        return {};
    }
}

Rect VisualTreeHelperExtended::PlaceInWindow(const UIElement& element) {
    // Null stands for the window's root. Unlike TransformTo, this lets the exception for an
    // unconnected element through.
    return {element.TransformToVisual(nullptr).Transform({}), element.RenderSize()};
}

}  // namespace veltramond::ui
