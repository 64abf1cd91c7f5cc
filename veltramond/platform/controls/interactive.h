#pragma once

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/visual_state.h"

#include <string>
#include <utility>

namespace veltramond::platform {

/// What all controls have in common that react to the pointer and take the focus: they know whether the pointer is over
/// them, and keep their template in the matching states.
///
///     CommonStates   Normal, PointerOver, Pressed, Disabled
///     FocusStates    Unfocused, PointerFocused, Focused (by the keyboard: shown with a ring)
template <class Base>
class Interactive : public Base {
public:
    bool IsPointerOver() const { return isPointerOver; }

protected:
    /// Enters the states that fit now. Subclasses with more groups add theirs.
    virtual void UpdateStates(bool useTransitions) {
        VisualStateManager::GoToState(*this, CommonState(), useTransitions);
        VisualStateManager::GoToState(*this, FocusStateName(), useTransitions);
    }
    virtual std::u16string CommonState() const {
        if (!this->IsEnabled()) return u"Disabled";
        return isPointerOver ? u"PointerOver" : u"Normal";
    }

    void OnApplyTemplate() override {
        Base::OnApplyTemplate();
        UpdateStates(false);
    }
    void OnPropertyChanged(const PropertyChange& change) override {
        Base::OnPropertyChanged(change);
        if (change.property == Control::IsEnabledProperty()) UpdateStates(true);
    }
    void OnPointerEntered(PointerRoutedEventArgs& arguments) override {
        Base::OnPointerEntered(arguments);
        SetPointerOver(true);
    }
    void OnPointerExited(PointerRoutedEventArgs& arguments) override {
        Base::OnPointerExited(arguments);
        SetPointerOver(false);
    }
    void OnGotFocus(RoutedEventArgs& arguments) override {
        Base::OnGotFocus(arguments);
        UpdateStates(true);
    }
    void OnLostFocus(RoutedEventArgs& arguments) override {
        Base::OnLostFocus(arguments);
        UpdateStates(true);
    }
    void OnViewChanged() override {
        Base::OnViewChanged();
        SetPointerOver(false);
    }

private:
    std::u16string_view FocusStateName() const {
        switch (this->FocusState()) {
            case FocusState::Unfocused:
                return u"Unfocused";
            case FocusState::Keyboard:
                return u"Focused";
            default:
                return u"PointerFocused";
        }
    }
    void SetPointerOver(bool value) {
        if (std::exchange(isPointerOver, value) != value) UpdateStates(true);
    }

    bool isPointerOver = false;
};

}  // namespace veltramond::platform
