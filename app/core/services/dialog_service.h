#pragma once

#include "app/core/document_file.h"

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

    enum class FileAnswer { Cancel, Confirm, Reopen };
    base::Task<FileAnswer> AskAboutFileAsync(FileQuestion question);

    enum class UnsavedAnswer { Cancel, Save, Discard };
    base::Task<UnsavedAnswer> OpenUnsavedChangesActionAsync(std::vector<std::u16string> names);

    enum class PrintAnswer { Cancel, Printer, File };
    base::Task<PrintAnswer> OpenPrintAsync(std::u16string name);

    enum class EncodingAnswer { Cancel, Continue, Reopen };
    /// Whether another encoding is for the next save, or the file was read wrongly.
    base::Task<EncodingAnswer> OpenChangeCharacterEncodingAsync(std::u16string oldName, std::u16string newName,
                                                                bool hasFile);

private:
    base::Task<platform::ContentDialogResult> Ask(base::Ref<platform::ContentDialog> dialog);

    platform::Window& window;
    base::Task<> lastDialog = base::CompletedTask();
};

}  // namespace veltramond::app
