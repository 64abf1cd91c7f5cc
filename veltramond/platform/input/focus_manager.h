#pragma once

#include "veltramond/platform/elements/ui_element.h"

namespace veltramond::platform {

enum class FocusNavigationDirection { Next, Previous };

/// Knows which element of a view takes the keys.
class FocusManager {
public:
    explicit FocusManager(ViewContext& view) : view(view) {}

    /// In the current view; null when nothing there has the focus.
    static Ref<UIElement> GetFocusedElement();
    /// To the next or previous tab stop around the focused element. Answers whether the focus moved.
    static bool TryMoveFocus(FocusNavigationDirection direction);
    /// The first and last tab stop of a subtree, or null.
    static Ref<UIElement> FindFirstFocusableElement(UIElement& subtree);
    static Ref<UIElement> FindLastFocusableElement(UIElement& subtree);

    Ref<UIElement> FocusedElement() const { return focused.lock(); }
    platform::FocusState FocusState() const { return state; }
    /// Answers whether the element, or the first tab stop inside it, has the focus now.
    bool Focus(UIElement& element, platform::FocusState state);
    /// Nothing has the focus from now on.
    void Clear() { MoveTo(nullptr, platform::FocusState::Unfocused); }
    bool Move(FocusNavigationDirection direction);

    /// The subtree can no longer hold the focus, since it leaves the tree, collapses or is disabled. If it has it, nothing
    /// has it from now on. To be called while the subtree still stands in its place and has its data: whoever loses the
    /// focus may want to store them.
    void Leave(const UIElement& subtree);
    /// The focus goes with the window's activation, and comes back with it.
    void OnActivated(bool isActive);
    /// The focus leaves for a moment: whoever is being edited stores what was typed.
    void EndEdits();

private:
    void MoveTo(const Ref<UIElement>& next, platform::FocusState nextState);
    static bool CanFocus(const UIElement& element);
    static std::vector<Ref<UIElement>> TabStops(UIElement& subtree);

    ViewContext& view;
    WeakRef<UIElement> focused;
    platform::FocusState state = platform::FocusState::Unfocused;
    // What gets the focus back when the window is active again.
    WeakRef<UIElement> focusedWhenActive;
    platform::FocusState stateWhenActive = platform::FocusState::Unfocused;
};

}  // namespace veltramond::platform
