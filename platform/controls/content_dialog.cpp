/*
 * Gives the template's buttons a result each and turns the one that is pressed into the end of the
 * task from ShowAsync. The click handlers go through Answer, which completes the task only if that
 * same call closes the dialog.
 */
#include "platform/controls/content_dialog.h"

#include "platform/controls/button.h"

#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ContentDialog, PrimaryButtonText, {})
DEFINE_PROPERTY(ContentDialog, SecondaryButtonText, {})
DEFINE_PROPERTY(ContentDialog, CloseButtonText, {})

ContentDialog::ContentDialog(std::u16string content, std::u16string title)
    : ModalDialog(std::move(content), std::move(title)) {}

void ContentDialog::OnApplyTemplate() {
    ModalDialog::OnApplyTemplate();
    primaryClicked = Connect(u"PrimaryButton", PrimaryButtonText(), ContentDialogResult::Primary);
    secondaryClicked = Connect(u"SecondaryButton", SecondaryButtonText(), ContentDialogResult::Secondary);
    closeClicked = Connect(u"CloseButton", CloseButtonText(), ContentDialogResult::None);
}

Subscription ContentDialog::Connect(std::u16string_view partName, const std::u16string& text, ContentDialogResult result) {
    auto button = GetTemplateChild<Button>(partName);
    // A template may leave the part out; the empty subscription then stands for a button that
    // nobody can press.
    if (!button) return {};
    button->SetVisibility(text.empty() ? Visibility::Collapsed : Visibility::Visible);
    return button->Click().Subscribe([this, result](auto&, auto) { Answer(result); });
}

base::Task<ContentDialogResult> ContentDialog::ShowAsync() {
    Open();
    // Comes after Open, which throws while the dialog is shown, so a task that somebody still
    // waits for keeps its source.
    answered = {};
    return answered.Result();
}

void ContentDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ModalDialog::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    // Nothing behind the question hears of any key.
    arguments.SetHandled(arguments.Key() != VirtualKey::Tab);
    if (arguments.Key() == VirtualKey::Enter) Answer(ContentDialogResult::Primary);
    if (arguments.Key() == VirtualKey::Escape) Answer(ContentDialogResult::None);
}

void ContentDialog::Answer(ContentDialogResult result) {
    // Dismiss takes the dialog out of its popup, which may drop the last reference while answered
    // is still needed.
    auto keep = RefTo(this);
    if (Dismiss()) answered.SetResult(result);
}

}  // namespace veltramond::platform
