/*
 * Shows dialogs one after another and turns the pressed buttons into answers that callers can use.
 * Questions go through AskIfNeeded, which waits for its turn by TakeTurnAsync and only then has
 * the dialog made, so that a question may have become needless by then. Plain messages go through
 * Tell, which first waits for a pause in typing and then queues up like the rest. The waiting
 * messages share one timer and one subscription to typed characters, both of which are active only
 * while somebody waits.
 */
#include "app/core/services/dialog_service.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/turn.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/content_dialog.h"
#include "veltramond/platform/windows/window.h"

#include <utility>

namespace veltramond::app {

using platform::ContentDialog;
using platform::ContentDialogResult;

// The end of a pause frees all waiting messages at once; TakeTurnAsync then brings them into a
// row. The list is emptied before anybody is told, because whoever goes on may wait anew, which
// must not change the list being walked and must find it empty to start the timer again.
DialogService::DialogService(platform::Window& window) : window(window), typingPause(std::chrono::milliseconds(700)) {
    pauseEnded = typingPause.Tick().Subscribe([this](auto&, auto) {
        typingPause.Stop();
        typed = {};
        for (const auto& each : std::exchange(waitingMessages, {})) each.SetResult();
    });
}

// Only the first one who waits subscribes and starts the timer; those who come later join the same
// pause. Each typed character starts the timer again, so the 700 milliseconds count from the last
// one.
base::Task<> DialogService::WaitUntilNobodyTypes() {
    if (waitingMessages.empty()) {
        typed = window.CoreWindow().CharacterReceived().Subscribe([this](auto&, auto&) { typingPause.Start(); });
        typingPause.Start();
    }
    return waitingMessages.emplace_back().Result();
}

// The turn is taken first, and then an empty job is run when the dispatcher is idle, so that input
// which is already under way reaches the document and not the dialog. The caller has to keep the
// answer until its dialog is closed: letting go of it lets the next one in.
base::Task<std::shared_ptr<const void>> DialogService::TakeTurnAsync() {
    auto turn = co_await base::TakeTurn(lastDialog);
    auto inputTaken = window.Dispatcher().RunIdleAsync([] {});
    co_await inputTaken;
    co_return turn;
}

base::Task<ContentDialogResult> DialogService::Ask(base::Ref<ContentDialog> dialog) {
    // Named, here and below: the compiler ends a function twice that is made while awaiting.
    MakeDialog make = [dialog] { return dialog; };
    auto answer = co_await AskIfNeeded(std::move(make));
    // There is an answer here, since the maker above gives back the dialog it was given, and only
    // a null dialog leads to none.
    co_return *answer;
}

// The turn is a local of this coroutine and so is held until the user has answered. Without a
// dialog it is given back at once, and the answer is nullopt, which callers have to tell apart
// from a cancelled dialog.
base::Task<std::optional<ContentDialogResult>> DialogService::AskIfNeeded(MakeDialog make) {
    auto turn = co_await TakeTurnAsync();
    auto dialog = make();
    if (!dialog) co_return std::nullopt;
    co_return co_await dialog->ShowAsync();
}

base::Ref<ContentDialog> DialogService::Make(std::u16string_view title, std::u16string text) {
    return base::Make<ContentDialog>(std::move(text), base::ToUpper(title));
}

// Goes around Make, which would turn the name into capitals.
base::Task<> DialogService::TellAboutFileAsync(std::u16string name, std::u16string text) {
    return Tell(base::Make<ContentDialog>(std::move(text), std::move(name)));
}

base::Task<> DialogService::OpenMessageAsync(std::u16string title, std::u16string text) {
    return Tell(Make(title, std::move(text)));
}

base::Task<> DialogService::Tell(base::Ref<ContentDialog> dialog) {
    dialog->SetCloseButtonText(u"OK");
    dialog->SetDefaultButton(ContentDialogResult::None);
    // The pause comes before the turn. The other way round, a message waiting for the typing to
    // end would keep back questions that the user has asked for.
    auto pause = WaitUntilNobodyTypes();
    co_await pause;
    co_await Ask(dialog);
}

base::Task<bool> DialogService::ConfirmAsync(std::u16string title, std::u16string text, std::u16string confirmation) {
    auto dialog = Make(title, std::move(text));
    dialog->SetPrimaryButtonText(std::move(confirmation));
    dialog->SetCloseButtonText(u"Cancel");
    dialog->SetDefaultButton(ContentDialogResult::None);
    co_return co_await Ask(dialog) == ContentDialogResult::Primary;
}

base::Task<DialogService::FileAnswer> DialogService::AskAboutFileAsync(FileQuestion question,
                                                                       std::function<bool()> isNeeded) {
    auto dialog = base::Make<ContentDialog>(question.text, question.title);
    dialog->SetPrimaryButtonText(question.confirmation);
    if (question.canReopen) dialog->SetSecondaryButtonText(u"Re-open");
    dialog->SetCloseButtonText(u"Cancel");
    dialog->SetDefaultButton(ContentDialogResult::None);
    dialog->SetIsUnexpected(true);  // people type on behind Ctrl+S
    // References are enough: the dialog and isNeeded live in this coroutine's frame, which lasts
    // until the answer below is there.
    MakeDialog make = [&] { return isNeeded() ? dialog : nullptr; };
    auto answer = co_await AskIfNeeded(std::move(make));
    // When nobody was asked, the answer is nullopt, equals neither button and so ends as Cancel.
    if (answer == ContentDialogResult::Secondary) co_return FileAnswer::Reopen;
    co_return answer == ContentDialogResult::Primary ? FileAnswer::Confirm : FileAnswer::Cancel;
}

/// Which of them are not saved.
static std::u16string AskAboutChanges(const std::vector<std::u16string>& documents) {
    // Keeps the dialog at a readable height: of 12 documents it names 10 and adds "and 2 others".
    constexpr size_t MostNames = 10;
    std::u16string text = documents.size() > 1 ? u"Save changes to the documents?\n" : u"Save changes to the document?\n";
    for (size_t i = 0; i < documents.size() && i < MostNames; ++i) text += u"\n\u25FE " + documents[i];
    if (documents.size() > MostNames) {
        text += u"\n\u25FE and " + base::ToText(static_cast<int64_t>(documents.size() - MostNames)) + u" others";
    }
    return text;
}

base::Task<DialogService::UnsavedAnswer> DialogService::OpenUnsavedChangesActionAsync(
    std::function<std::vector<std::u16string>()> listDocuments) {
    // The list is asked for when the turn has come, not when the question was put, so documents
    // that were saved in between are not named.
    MakeDialog make = [&]() -> base::Ref<ContentDialog> {
        auto documents = listDocuments();
        if (documents.empty()) return nullptr;
        auto dialog = Make(u"Unsaved Changes", AskAboutChanges(documents));
        dialog->SetPrimaryButtonText(u"Yes");
        dialog->SetSecondaryButtonText(u"No");
        dialog->SetCloseButtonText(u"Cancel");
        return dialog;
    };
    auto answer = co_await AskIfNeeded(std::move(make));
    // No dialog means that nothing is unsaved any more, so the caller may go on as if the user had
    // said No. Taking it for Cancel would stop a closing for no reason.
    if (!answer) co_return UnsavedAnswer::Discard;
    if (answer == ContentDialogResult::Primary) co_return UnsavedAnswer::Save;
    co_return answer == ContentDialogResult::Secondary ? UnsavedAnswer::Discard : UnsavedAnswer::Cancel;
}

base::Task<DialogService::ShareAnswer> DialogService::OpenShareAsync(std::u16string title, std::u16string description,
                                                                     bool canMail) {
    auto dialog = Make(u"Share", title + u"\n" + description);
    dialog->SetPrimaryButtonText(u"Copy");
    if (canMail) dialog->SetSecondaryButtonText(u"Send by mail");
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::Primary) co_return ShareAnswer::Copy;
    co_return answer == ContentDialogResult::Secondary ? ShareAnswer::Mail : ShareAnswer::Cancel;
}

base::Task<DialogService::EncodingAnswer> DialogService::OpenChangeCharacterEncodingAsync(std::u16string oldName,
                                                                                          std::u16string newName,
                                                                                          bool canReload) {
    std::u16string text =
        u"Changing this document from the '" + oldName + u"' to the '" + newName + u"' character encoding may lose data.  ";
    text += canReload ? u"The document can be re-opened (losing unsaved changes) using the new character encoding, or the "
                        u"document can be left untouched and set to the new character encoding (potentially losing data)."
                      : u"Confirm whether you'd like to continue.";
    auto dialog = Make(u"Change Character Encoding", std::move(text));
    // The first button changes its meaning: it is "Re-open" if the document can be read again, and
    // "Continue" if not. That is why the answer is judged together with canReload below.
    dialog->SetPrimaryButtonText(canReload ? u"Re-open" : u"Continue");
    if (canReload) {
        dialog->SetSecondaryButtonText(u"Continue");
        dialog->SetDefaultButton(ContentDialogResult::Secondary);  // the one that loses nothing that is typed
    }
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::None) co_return EncodingAnswer::Cancel;
    // Without canReload the first button continues. With it, only the second one does.
    bool isReload = canReload && answer == ContentDialogResult::Primary;
    co_return isReload ? EncodingAnswer::Reopen : EncodingAnswer::Continue;
}

}  // namespace veltramond::app
