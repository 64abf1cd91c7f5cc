/*
 * Asks questions in modal dialogs and queues them so that each window has one open at a time.
 * ShowAsync adds the dialog to a list shared by all windows and opens it if its window has no
 * other entry there. Buttons, keys and Hide all end in Answer, which closes the dialog, takes it
 * off the list, completes the task and opens the next one of the same window. An entry has to stay
 * on the list until its dialog is dismissed, because the list is what makes later questions wait.
 */
#include "veltramond/platform/controls/content_dialog.h"

#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::platform {

DEFINE_PROPERTY(ContentDialog, PrimaryButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)
DEFINE_PROPERTY(ContentDialog, SecondaryButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)
DEFINE_PROPERTY(ContentDialog, CloseButtonText, {}, Affects::Nothing, &ContentDialog::UpdateButtons)

DEFINE_PROPERTY(ContentDialog, DefaultButton, ContentDialogResult::Primary)
DEFINE_PROPERTY(ContentDialog, IsUnexpected, false)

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
    // A template may leave out a button; the empty subscription then stands for a part that is not
    // there.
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

namespace {

/// A dialog that nobody has answered yet, and its window. The first one of each window is open.
struct Question {
    ViewContext* view;
    Ref<ContentDialog> dialog;
};

std::vector<Question>& Questions() {
    static std::vector<Question> questions;
    return questions;
}

}  // namespace

base::Task<ContentDialogResult> ContentDialog::ShowAsync() {
    auto* view = ViewContext::Current();
    if (std::ranges::count(Questions(), RefTo(this), &Question::dialog) > 0) {
        throw base::InvalidOperationException(u"The dialog is being shown already.");
    }
    bool mustWait = std::ranges::count(Questions(), view, &Question::view) > 0;
    // Each showing gets a new source, so a dialog that has been answered can be shown again. The
    // task is taken from it before anything opens.
    answered = {};
    auto answer = answered.Result();
    // Somebody may answer while it opens.
    Questions().push_back({view, RefTo(this)});
    if (!mustWait) OpenNow();
    return answer;
}

void ContentDialog::OpenNow() {
    // The dialog itself becomes a tab stop, which OnKeyDown reads as "the first Tab is still to
    // come".
    if (IsUnexpected()) SetIsTabStop(true);
    try {
        Open();
    } catch (...) {
        // A dialog that failed to open must not stay on the list, or every later question of this
        // window would wait for it.
        std::erase_if(Questions(), [this](const Question& question) { return question.dialog.get() == this; });
        throw;
    }
    if (!IsUnexpected()) FocusDefaultButton();
}

void ContentDialog::FocusDefaultButton() {
    if (auto button = GetTemplateChild<Button>(PartOf(DefaultButton()))) button->Focus(platform::FocusState::Keyboard);
}

static bool IsTyping(VirtualKey key) {
    return (key >= VirtualKey::Number0 && key <= VirtualKey::Z) || key >= VirtualKey::Semicolon ||
           (key >= VirtualKey::NumberPad0 && key <= VirtualKey::Divide);
}

void ContentDialog::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ModalDialog::OnKeyDown(arguments);
    // Letters and signs behind a Tab: somebody types on, and the next blank is no answer either.
    if (IsUnexpected() && IsTyping(arguments.Key())) {
        SetIsTabStop(true);
        Focus(platform::FocusState::Keyboard);
    }
    bool isTab = IsUnexpected() && arguments.Key() == VirtualKey::Tab;
    // The first Tab finds IsTabStop set, goes to the default button and clears it. Repeats of a
    // held Tab are swallowed here without moving the focus. A new press then finds neither
    // condition and passes on unhandled.
    if (arguments.Handled() || !isTab || !(IsTabStop() || arguments.IsRepeat())) return;
    if (IsTabStop()) FocusDefaultButton();
    SetIsTabStop(false);  // from now on it goes round the buttons, unless somebody holds it down to indent
    arguments.SetHandled(true);
}

void ContentDialog::OnAnswerKey(VirtualKey key) {
    if (key == VirtualKey::Enter && !PrimaryButtonText().empty() && !IsUnexpected()) Answer(ContentDialogResult::Primary);
    if (key == VirtualKey::Escape) Answer(ContentDialogResult::None);
}

void ContentDialog::Answer(ContentDialogResult result) {
    // Taking the entry off the list may drop the last reference to this dialog.
    auto keep = RefTo(this);
    Dismiss();  // whoever gets the focus back may ask the next question
    auto& questions = Questions();
    // Looked up only after Dismiss, because a question asked meanwhile may have moved the entries
    // of the vector.
    auto place = std::ranges::find(questions, keep, &Question::dialog);
    if (place == questions.end()) return;
    auto* view = place->view;
    // Must be known before the entry is erased. A dialog that was still waiting can be hidden too,
    // and then the one that is open stays and nothing else may open.
    bool wasOpen = place == std::ranges::find(questions, view, &Question::view);
    questions.erase(place);
    answered.SetResult(result);
    auto next = std::ranges::find(questions, view, &Question::view);
    if (!wasOpen || next == questions.end()) return;
    auto dialog = next->dialog;
    // Each waiting dialog answers None and comes back here for the next, until the closing window
    // has none left.
    if (view->IsClosing()) return dialog->Answer(ContentDialogResult::None);
    ViewContext::Scope scope(*view);
    dialog->OpenNow();
}

}  // namespace veltramond::platform
