#pragma once

#include "base/task.h"
#include "platform/elements/control.h"

#include <string>

namespace veltramond::platform {

class Popup;

/// Tells the user something, above the whole window, until the one button is pressed: with the mouse, Enter, Escape or
/// Alt+O.
class MessageDialog : public Control {
    CLASS(MessageDialog, Control)
public:
    explicit MessageDialog(std::u16string content = {}, std::u16string title = {});

    PROPERTY(std::u16string, Title)
    PROPERTY(std::u16string, Content)

    /// Returns at once; the task ends when the dialog is closed. An InvalidOperationException outside any window.
    base::Task<> ShowAsync();

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;

private:
    void Close();

    std::u16string initialContent;
    std::u16string initialTitle;
    WeakRef<Popup> popup;  // the window holds it while it is open
    Subscription buttonClicked;
    Subscription windowResized;
    base::TaskSource<> closed;
};

}  // namespace veltramond::platform
