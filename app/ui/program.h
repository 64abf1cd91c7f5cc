#pragma once

#include "app/core/start_request.h"
#include "app/ui/editor_page.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <filesystem>

namespace veltramond::platform {
class ContentDialog;
class Grid;
}  // namespace veltramond::platform

namespace veltramond::app {

class DocumentViewerPage;
class SplashPage;

/// The window, with everything that was there when it was last closed. Closing it asks nothing, since the next start has it
/// all. Whoever makes one keeps it until the window has closed.
class Program {
public:
    explicit Program(ApplicationViewModel::Folders folders = {});
    ~Program();
    Program(const Program&) = delete;

    /// Shows the window, with these files in front; those that do not exist are made by the first save.
    void Start(StartRequest request);
    /// More files, or none, from somebody who has started the program again.
    void Open(StartRequest request);

    platform::Window& Window() const { return *window; }
    ApplicationViewModel& Application() const { return *application; }
    EditorPage& Page() const { return *page; }
    /// The window of the help; null as long as nobody has asked for it, and after it was closed.
    const base::Ref<platform::Window>& HelpWindow() const { return helpWindow; }

private:
    /// Ends when the files are open.
    base::Task<> Fulfil(StartRequest request, bool isStart);
    /// Comes over the page when the first text takes long to load, and goes when it is there.
    void UpdateSplash();
    void ShowIntroduction();

    void ShowHelp(const std::u16string& document);
    void FollowTheme();

    /// Ends with the window closed, unless something could not be kept and the user stays for it.
    base::Task<> KeepAllAndClose();
    /// Ends when all saves are written that need nobody's answer, and the next run has the rest.
    base::Task<std::u16string> KeepAll();
    base::Task<std::u16string> Keep();
    /// When that takes long: says what the end waits for, and lets the user leave at once.
    base::Task<> TellOfWaiting();
    void RestorePlace();
    void KeepPlace();

    base::Ref<platform::Window> window;
    base::Ref<ApplicationViewModel> application;
    base::Ref<platform::Grid> root;
    base::Ref<EditorPage> page;
    base::Ref<SplashPage> splash;
    platform::DispatcherTimer splashTimer{std::chrono::milliseconds(300)};
    base::Ref<platform::Window> helpWindow;
    base::Ref<DocumentViewerPage> helpPage;
    enum class Ending { No, Keeping, Kept, Accepted };
    Ending ending = Ending::No;
    platform::DispatcherTimer endingTimer{std::chrono::seconds(1)};
    base::Ref<platform::ContentDialog> waitingNotice;
    base::Task<> waitingTold = base::CompletedTask();
    /// Somebody has started the program anew while it was ending.
    bool isWantedAgain = false;
    std::vector<base::Subscription> subscriptions;
    std::vector<base::Subscription> helpSubscriptions;
    /// Ends with this object: what a disk answers later finds nobody here.
    std::shared_ptr<const bool> lifetime = std::make_shared<const bool>(true);
};

}  // namespace veltramond::app
