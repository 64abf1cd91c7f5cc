#pragma once

#include "veltramond/platform/elements/control.h"

#include <string>

namespace veltramond::platform {

class Popup;

/// What all dialogs have in common: they lie above the whole window, and nothing behind them can be reached until they are
/// answered.
class ModalDialog : public Control {
    CLASS(ModalDialog, Control)
public:
    PROPERTY(std::u16string, Title)
    PROPERTY(std::u16string, Content)

protected:
    ModalDialog(std::u16string content, std::u16string title);

    /// An InvalidOperationException outside any window, and while the dialog is open.
    void Open();
    /// Answers whether the dialog was open.
    bool Dismiss();

    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    /// What lies behind the dialog cannot take the focus from it.
    void OnLostFocus(RoutedEventArgs& arguments) override;
    /// A key that no button has taken: the dialog's answer, if it is one.
    virtual void OnAnswerKey(VirtualKey key) = 0;
    Ref<AutomationPeer> OnCreateAutomationPeer() override;

private:
    void TakeKeys();

    std::u16string initialContent;
    std::u16string initialTitle;
    WeakRef<Popup> popup;  // the window holds it while it is open
    WeakRef<UIElement> focusedNext;
    Subscription windowResized;
    Subscription popupClosed;
};

}  // namespace veltramond::platform
