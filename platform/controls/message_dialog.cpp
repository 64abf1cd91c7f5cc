/*
 * Shows a message and ends the task from ShowAsync when Close manages to dismiss the dialog.
 */
#include "platform/controls/message_dialog.h"

#include "platform/controls/button.h"

#include <utility>

namespace veltramond::platform {

MessageDialog::MessageDialog(std::u16string content, std::u16string title)
    : ModalDialog(std::move(content), std::move(title)) {}

void MessageDialog::OnApplyTemplate() {
    ModalDialog::OnApplyTemplate();
    auto button = GetTemplateChild<Button>(u"OkButton");
    if (!button) return;
    button->SetVisibility(Visibility::Visible);
    buttonClicked = button->Click().Subscribe([this](auto&, auto) { Close(); });
}

base::Task<> MessageDialog::ShowAsync() {
    Open();
    // Only after Open has succeeded: it throws while the dialog is shown, and the earlier task
    // must keep its source then.
    closed = {};
    return closed.Result();
}

void MessageDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ModalDialog::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    // Nothing behind the message hears of any key.
    arguments.SetHandled(arguments.Key() != VirtualKey::Tab);
    bool isAnswer =
        arguments.Key() == VirtualKey::Enter || arguments.Key() == VirtualKey::Escape || arguments.Key() == VirtualKey::O;
    if (isAnswer) Close();
}

void MessageDialog::Close() {
    // Dismiss may drop the last reference to the dialog, and closed is used after it.
    auto keep = RefTo(this);
    // Dismiss gives false when the dialog is closed already, so a second press does not set the
    // result again.
    if (Dismiss()) closed.SetResult();
}

}  // namespace veltramond::platform
