#include "veltramond/platform/controls/content_dialog.h"

#include "veltramond/platform/controls/button.h"

#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ContentDialog, PrimaryButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)
DEFINE_PROPERTY(ContentDialog, SecondaryButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)
DEFINE_PROPERTY(ContentDialog, CloseButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)

DEFINE_PROPERTY(ContentDialog, DefaultButton, ContentDialogResult::Primary)

ContentDialog::ContentDialog(std::u16string content, std::u16string title)
    : ModalDialog(std::move(content), std::move(title)) {}

void ContentDialog::OnApplyTemplate() {
    ModalDialog::OnApplyTemplate();
    primaryClicked = Connect(ContentDialogResult::Primary);
    secondaryClicked = Connect(ContentDialogResult::Secondary);
    closeClicked = Connect(ContentDialogResult::None);
    UpdateButtons();
}

std::u16string_view ContentDialog::PartOf(ContentDialogResult result) {
    if (result == ContentDialogResult::None) return u"CloseButton";
    return result == ContentDialogResult::Primary ? u"PrimaryButton" : u"SecondaryButton";
}

Subscription ContentDialog::Connect(ContentDialogResult result) {
    auto button = GetTemplateChild<Button>(PartOf(result));
    if (!button) return {};
    return button->Click().Subscribe([this, result](auto&, auto) { Answer(result); });
}

void ContentDialog::UpdateButtons() {
    auto update = [this](std::u16string_view partName, std::u16string text) {
        auto button = GetTemplateChild<Button>(partName);
        if (!button) return;
        button->SetVisibility(text.empty() ? Visibility::Collapsed : Visibility::Visible);
        button->SetContent(std::move(text));
    };
    update(u"PrimaryButton", PrimaryButtonText());
    update(u"SecondaryButton", SecondaryButtonText());
    update(u"CloseButton", CloseButtonText());
}

base::Task<ContentDialogResult> ContentDialog::ShowAsync() {
    Open();
    if (auto button = GetTemplateChild<Button>(PartOf(DefaultButton()))) button->Focus(platform::FocusState::Keyboard);
    answered = {};
    return answered.Result();
}

void ContentDialog::OnAnswerKey(VirtualKey key) {
    if (key == VirtualKey::Enter && !PrimaryButtonText().empty()) Answer(ContentDialogResult::Primary);
    if (key == VirtualKey::Escape) Answer(ContentDialogResult::None);
}

void ContentDialog::Answer(ContentDialogResult result) {
    auto keep = RefTo(this);
    if (Dismiss()) answered.SetResult(result);
}

}  // namespace veltramond::platform
