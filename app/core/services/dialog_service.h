#pragma once

#include "app/core/document_file.h"

#include <memory>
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
    explicit DialogService(platform::Window& window) : window(window) {}

    base::Task<> OpenMessageAsync(std::u16string title, std::u16string text);
    /// Whether something may be done that the user has not asked for. Cancel is preselected.
    base::Task<bool> ConfirmAsync(std::u16string title, std::u16string text, std::u16string confirmation);

    enum class FileAnswer { Cancel, Confirm, Reopen };
    base::Task<FileAnswer> AskAboutFileAsync(FileQuestion question);

    enum class UnsavedAnswer { Cancel, Save, Discard };
    /// With the paths of the documents, or their names.
    base::Task<UnsavedAnswer> OpenUnsavedChangesActionAsync(std::vector<std::u16string> documents);

    enum class ShareAnswer { Cancel, Copy, Mail };
    base::Task<ShareAnswer> OpenShareAsync(std::u16string title, std::u16string description, bool canMail);

    enum class EncodingAnswer { Cancel, Continue, Reopen };
    /// Whether another encoding is for the next save, or the file was read wrongly.
    base::Task<EncodingAnswer> OpenChangeCharacterEncodingAsync(std::u16string oldName, std::u16string newName,
                                                                bool canReload);

    /// For dialogs that are made elsewhere: when it is their turn. All others wait as long as somebody holds the answer.
    base::Task<std::shared_ptr<const void>> TakeTurnAsync();

private:
    base::Task<platform::ContentDialogResult> Ask(base::Ref<platform::ContentDialog> dialog);
    static base::Ref<platform::ContentDialog> Make(std::u16string_view title, std::u16string text);

    platform::Window& window;
    base::Task<> lastDialog = base::CompletedTask();
};

}  // namespace veltramond::app
