#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/controls/modal_dialog.h"

namespace veltramond::platform {

/// Tells the user something until the one button is pressed: with the mouse, Enter, Escape or Alt+O.
class MessageDialog : public ModalDialog {
    CLASS(MessageDialog, ModalDialog)
public:
    explicit MessageDialog(std::u16string content = {}, std::u16string title = {});

    /// Returns at once; the task ends when the dialog is closed. An InvalidOperationException outside any window.
    base::Task<> ShowAsync();

protected:
    void OnApplyTemplate() override;
    void OnAnswerKey(VirtualKey key) override;

private:
    void Close();

    Subscription buttonClicked;
    base::TaskSource<> closed;
};

}  // namespace veltramond::platform
