#include "app/core/services/dialog_service.h"

#include "platform/controls/content_dialog.h"
#include "platform/windows/window.h"

#include <utility>

namespace veltramond::app {

using platform::ContentDialog;
using platform::ContentDialogResult;

base::Task<ContentDialogResult> DialogService::Ask(base::Ref<ContentDialog> dialog) {
    struct Turn {
        base::TaskSource<> source;
        ~Turn() { source.SetResult(); }
    };
    Turn turn;
    auto former = std::exchange(lastDialog, turn.source.Result());
    co_await former;
    auto inputTaken = window.Dispatcher().RunIdleAsync([] {});
    co_await inputTaken;
    co_return co_await dialog->ShowAsync();
}

base::Task<> DialogService::OpenMessageAsync(std::u16string title, std::u16string text) {
    auto dialog = base::Make<ContentDialog>(std::move(text), std::move(title));
    dialog->SetCloseButtonText(u"OK");
    dialog->SetDefaultButton(ContentDialogResult::None);
    co_await Ask(dialog);
}

base::Task<DialogService::FileAnswer> DialogService::AskAboutFileAsync(FileQuestion question) {
    auto dialog = base::Make<ContentDialog>(question.text, question.title);
    dialog->SetPrimaryButtonText(question.confirmation);
    if (question.canReopen) {
        dialog->SetSecondaryButtonText(u"Re-open");
        dialog->SetDefaultButton(ContentDialogResult::None);
    }
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::Secondary) co_return FileAnswer::Reopen;
    co_return answer == ContentDialogResult::Primary ? FileAnswer::Confirm : FileAnswer::Cancel;
}

base::Task<DialogService::UnsavedAnswer> DialogService::OpenUnsavedChangesActionAsync(std::vector<std::u16string> names) {
    constexpr size_t MostNames = 10;
    std::u16string text =
        names.size() == 1 ? u"Your changes are lost if you don't save them." : u"These files have changes:";
    for (size_t i = 0; names.size() > 1 && i < names.size(); ++i) {
        if (i == MostNames) {
            text += u"\n\u2026";
            break;
        }
        text += u"\n" + names[i];
    }
    auto dialog =
        base::Make<ContentDialog>(text, names.size() == 1 ? u"Save " + names.front() + u"?" : u"Save your changes?");
    dialog->SetPrimaryButtonText(u"Save");
    dialog->SetSecondaryButtonText(u"Don't save");
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::Primary) co_return UnsavedAnswer::Save;
    co_return answer == ContentDialogResult::Secondary ? UnsavedAnswer::Discard : UnsavedAnswer::Cancel;
}

base::Task<DialogService::PrintAnswer> DialogService::OpenPrintAsync(std::u16string name) {
    auto dialog = base::Make<ContentDialog>(u"Whether with colours and line numbers is chosen in the settings.",
                                            u"Print " + name + u"?");
    dialog->SetPrimaryButtonText(u"Print");
    dialog->SetSecondaryButtonText(u"Save as PDF");
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::Primary) co_return PrintAnswer::Printer;
    co_return answer == ContentDialogResult::Secondary ? PrintAnswer::File : PrintAnswer::Cancel;
}

base::Task<DialogService::EncodingAnswer> DialogService::OpenChangeCharacterEncodingAsync(std::u16string oldName,
                                                                                          std::u16string newName,
                                                                                          bool hasFile) {
    if (!hasFile) co_return EncodingAnswer::Continue;
    auto dialog = base::Make<ContentDialog>(u"The text was read as " + oldName + u". Save it as " + newName +
                                                u" from now on, or read the file anew as " + newName +
                                                u"? Reading it anew loses what is not saved.",
                                            u"Change the encoding to " + newName + u"?");
    dialog->SetPrimaryButtonText(u"Save as " + newName);
    dialog->SetSecondaryButtonText(u"Re-open");
    dialog->SetCloseButtonText(u"Cancel");
    auto answer = co_await Ask(dialog);
    if (answer == ContentDialogResult::Secondary) co_return EncodingAnswer::Reopen;
    co_return answer == ContentDialogResult::Primary ? EncodingAnswer::Continue : EncodingAnswer::Cancel;
}

}  // namespace veltramond::app
