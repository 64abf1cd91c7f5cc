/*
 * Shows a message with a single button and ends the task from ShowAsync when the button or an
 * answering key closes it.
 */
#include "veltramond/platform/controls/message_dialog.h"

#include "veltramond/platform/controls/button.h"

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
    // Open throws if the dialog is already showing, so the first caller's task is not replaced.
    closed = {};
    return closed.Result();
}

void MessageDialog::OnAnswerKey(VirtualKey key) {
    if (key == VirtualKey::Enter || key == VirtualKey::Escape || key == VirtualKey::O) Close();
}

void MessageDialog::Close() {
    auto keep = RefTo(this);
    // Dismiss succeeds once per opening, so the result is set only once.
    if (Dismiss()) closed.SetResult();
}

}  // namespace veltramond::platform
