#pragma once

#include "veltramond/platform/controls/command_link.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {

/// Something that is clicked: with the mouse, with Space or with Enter. A click raises the event, then runs the command.
class ButtonBase : public Interactive<ContentControl> {
    CLASS(ButtonBase, ContentControl)
public:
    PROPERTY(Ref<ICommand>, Command)
    PROPERTY(Value, CommandParameter)
    bool IsPressed() const { return isPressed; }

    Event<ButtonBase&, std::nullptr_t>& Click() { return click; }
    /// Clicks the button for whoever cannot do so by hand.
    void Invoke() { OnClick(); }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    virtual void OnClick();
    virtual void OnPressedChanged() {}
    /// Most buttons click when they are let go.
    virtual bool ClicksWhenPressed() const { return false; }
    /// Whether the pointer that presses the button is still over it: the button itself may have moved.
    bool IsUnderItsPointer() const;

    std::u16string CommonState() const override;
    void OnPropertyChanged(const PropertyChange& change) override;
    void OnPointerPressed(PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnKeyUp(KeyRoutedEventArgs& arguments) override;
    void OnLostFocus(RoutedEventArgs& arguments) override;

private:
    void OnCommandChanged() { command.Follow(Command(), CommandParameter()); }
    void SetPressed(bool value);
    void Press();
    /// Ends the press, with a click if that is when this button clicks.
    void Release();

    enum class Holder : uint8_t { Nobody, Pointer, Space };

    CommandLink command{*this};
    Event<ButtonBase&, std::nullptr_t> click;
    Holder holder = Holder::Nobody;
    bool isPressed = false;
};

}  // namespace veltramond::platform
