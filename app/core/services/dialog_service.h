#pragma once

#include "app/core/document_file.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace veltramond::platform {
class ContentDialog;
class Window;
enum class ContentDialogResult;
}  // namespace veltramond::platform

namespace veltramond::app {

/// Asks and tells the user. In between two letters nobody expects a dialog: each one waits until all that was typed has been
/// taken, and until the one before it is answered.
class DialogService {
public:
    explicit DialogService(platform::Window& window);

    /// What the user should know comes when nobody types.
    base::Task<> OpenMessageAsync(std::u16string title, std::u16string text);
    /// Under its name. Headings are in capitals, but names of files stay as they are.
    base::Task<> TellAboutFileAsync(std::u16string name, std::u16string text);
    /// Whether something may be done that the user has not asked for. Cancel is preselected.
    base::Task<bool> ConfirmAsync(std::u16string title, std::u16string text, std::u16string confirmation);

    enum class FileAnswer { Cancel, Confirm, Reopen };
    /// Nobody is asked when it is no longer needed as soon as it could be shown.
    base::Task<FileAnswer> AskAboutFileAsync(FileQuestion question, std::function<bool()> isNeeded);

    enum class UnsavedAnswer { Cancel, Save, Discard };
    /// With the paths of the documents, or their names, as they are when the question can be shown. Without any there is
    /// nothing to save.
    base::Task<UnsavedAnswer> OpenUnsavedChangesActionAsync(std::function<std::vector<std::u16string>()> listDocuments);

    enum class ShareAnswer { Cancel, Copy, Mail };
    base::Task<ShareAnswer> OpenShareAsync(std::u16string title, std::u16string description, bool canMail);

    enum class EncodingAnswer { Cancel, Continue, Reopen };
    /// Whether another encoding is for the next save, or the file was read wrongly.
    base::Task<EncodingAnswer> OpenChangeCharacterEncodingAsync(std::u16string oldName, std::u16string newName,
                                                                bool canReload);

    /// For dialogs that are made elsewhere: when it is their turn. All others wait as long as somebody holds the answer.
    base::Task<std::shared_ptr<const void>> TakeTurnAsync();

    /// For what nobody awaits at this moment.
    base::Task<> WaitUntilNobodyTypes();

private:
    base::Task<> Tell(base::Ref<platform::ContentDialog> dialog);
    base::Task<platform::ContentDialogResult> Ask(base::Ref<platform::ContentDialog> dialog);
    /// The dialog is made when its turn has come. None when there is nothing to ask any more.
    using MakeDialog = std::function<base::Ref<platform::ContentDialog>()>;
    base::Task<std::optional<platform::ContentDialogResult>> AskIfNeeded(MakeDialog make);
    static base::Ref<platform::ContentDialog> Make(std::u16string_view title, std::u16string text);

    platform::Window& window;
    base::Task<> lastDialog = base::CompletedTask();
    platform::DispatcherTimer typingPause;
    base::Subscription pauseEnded;
    base::Subscription typed;
    std::vector<base::TaskSource<>> waitingMessages;
};

}  // namespace veltramond::app
