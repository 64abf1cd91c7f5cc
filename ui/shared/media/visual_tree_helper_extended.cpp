/*
 * Answers questions about popups, tab order, focus and the pointer for a given element of the
 * visual tree. The tree walks themselves are left to the platform's helpers.
 */
#include "ui/shared/media/visual_tree_helper_extended.h"

#include "platform/elements/control.h"
#include "platform/input/focus_manager.h"
#include "platform/windows/popup.h"

namespace veltramond::ui {

using platform::Control;
using platform::UIElement;

platform::Popup* VisualTreeHelperExtended::GetAncestorPopup(const UIElement& element) {
    return platform::Popup::Around(element);
}

Ref<Control> VisualTreeHelperExtended::GetFirstTabStopDescendant(const UIElement& element) {
    auto first = GetDescendant<Control>(element, &Control::IsTabStop);
    // Without a parent there are no siblings to compare with, and the control found, or null, is
    // the answer.
    if (!first || !first->VisualParent()) return first;
    for (const auto& sibling : first->VisualParent()->VisualChildren()) {
        auto control = std::dynamic_pointer_cast<Control>(sibling);
        // The strict comparison keeps the earlier control when indexes are equal: of 3, 1, 1 the
        // second is chosen.
        if (control && control->IsTabStop() && control->TabIndex() < first->TabIndex()) first = control;
    }
    return first;
}

bool VisualTreeHelperExtended::IsFocusWithin(const UIElement& element) {
    auto focused = platform::FocusManager::GetFocusedElement();
    return focused && platform::VisualTreeHelper::IsAncestorOf(element, *focused);
}

bool VisualTreeHelperExtended::IsPointerOver(const UIElement& element, const platform::PointerRoutedEventArgs& arguments) {
    if (element.Visibility() != platform::Visibility::Visible) return false;
    // The position is asked for relative to the element, so its box starts at the origin.
    return Rect({}, element.RenderSize()).Contains(arguments.GetPosition(&element));
}

}  // namespace veltramond::ui
