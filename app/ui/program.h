#pragma once

#include "app/ui/editor_page.h"

#include <filesystem>

namespace veltramond::app {

/// The window, with everything that was there when it was last closed. Closing it asks nothing, since the next start has it
/// all. Whoever makes one keeps it until the window has closed.
class Program {
public:
    explicit Program(ApplicationViewModel::Folders folders = {});
    ~Program();
    Program(const Program&) = delete;

    /// Shows the window, with these files in front; those that do not exist are made by the first save.
    void Start(std::vector<std::filesystem::path> files);
    /// More files, or none, from somebody who has started the program again.
    void Open(std::vector<std::filesystem::path> files);

    platform::Window& Window() const { return *window; }
    ApplicationViewModel& Application() const { return *application; }
    EditorPage& Page() const { return *page; }

private:
    /// Ends with the window closed, unless something could not be kept and the user stays for it.
    base::Task<> KeepAllAndClose();
    base::Task<std::u16string> Keep();
    void RestorePlace();
    void KeepPlace();

    base::Ref<platform::Window> window;
    base::Ref<ApplicationViewModel> application;
    base::Ref<EditorPage> page;
    enum class Ending { No, Keeping, Kept, Accepted };
    Ending ending = Ending::No;
    /// Somebody has started the program anew while it was ending.
    bool isWantedAgain = false;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
