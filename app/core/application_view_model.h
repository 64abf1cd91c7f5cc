#pragma once

#include "app/core/commands/document_commands.h"
#include "app/core/services/analytics_service.h"
#include "app/core/services/dialog_service.h"
#include "app/core/services/document_manager.h"
#include "app/core/services/file_follower.h"
#include "app/core/services/live_tile_service.h"
#include "app/core/services/navigation_service.h"
#include "app/core/services/settings_service.h"
#include "app/core/services/status_service.h"
#include "app/core/services/workspace.h"

#include <map>

namespace veltramond::app {

/// The whole program without its looks: it owns the services, the options and the open documents. Pages bind to it.
class ApplicationViewModel : public base::ObservableObject {
    CLASS(ApplicationViewModel, base::ObservableObject)
public:
    struct Folders {
        std::filesystem::path settings = SettingsService::DefaultFolder();
        std::filesystem::path state;
    };
    /// The window shows the dialogs, and outlives this.
    ApplicationViewModel(platform::Window& window, Folders folders);
    ~ApplicationViewModel() override;

    const base::Ref<app::EditorOptions>& EditorOptions() const { return editorOptions; }
    const base::Ref<app::GeneralOptions>& GeneralOptions() const { return generalOptions; }
    const base::Ref<app::UsageData>& UsageData() const { return usageData; }
    /// What the user searches for, in whichever document.
    const base::Ref<editor::EditorSearchOptions>& SearchOptions() const { return searchOptions; }
    KnownFileTypeService& KnownFileTypes() { return *knownFileTypes; }
    MostRecentlyUsedService& MostRecentlyUsed() { return mostRecentlyUsed; }
    StatusService& Status() { return status; }
    DialogService& Dialog() { return dialog; }
    /// To the help and the web.
    NavigationService& Navigation() { return navigation; }
    AnalyticsService& Analytics() { return analytics; }
    LiveTileService& LiveTile() { return liveTile; }
    DocumentManagerService& DocumentManager() { return documentManager; }
    const base::Ref<FileSaves>& Saves() const { return saves; }
    /// For whoever brings the window or a document to the front.
    FileFollower& Files() { return *files; }
    DocumentCommands& Commands() { return *commands; }

    /// In the order of their last use, as far as the user goes back and forth.
    Workspace::Documents& Documents() { return *documents; }
    const base::Ref<Document>& SelectedDocument() const { return selectedDocument; }
    /// Null for none. Whoever shows the documents reads its text then.
    void SetSelectedDocument(base::Ref<Document> value);
    /// The user has gone to the document, so the keys belong to it.
    base::Event<ApplicationViewModel&, std::nullptr_t>& SelectedDocumentFocusRequested() {
        return selectedDocumentFocusRequested;
    }

    /// What the user should know of the last run; mostly nothing.
    struct LastRun {
        /// Something is lost.
        std::u16string problem;
        /// Worth no question.
        std::u16string notice;
    };
    /// Brings back its settings and documents.
    LastRun Load();
    /// All of it, for the next run. Answers what went wrong; mostly nothing.
    base::Task<std::u16string> SaveAsync();
    /// The documents alone, in the background.
    void KeepTexts() { workspace.SaveAsync().Forget(); }
    /// Whether the next run has all texts as they are now.
    bool HasKeptTexts() const { return workspace.IsUpToDate(); }
    /// Why the unsaved texts could not be written for the next run, as long as that is so; mostly nothing.
    const std::u16string& KeepingProblem() const { return workspace.Problem(); }
    base::Event<Workspace&, std::nullptr_t>& KeepingProblemChanged() { return workspace.ProblemChanged(); }
    /// For whoever has changed them; a failure is told in the status bar.
    void SaveSettings();
    /// What others have written into the settings holds here, too.
    void TakeOthersSettings() { settings.TakeOthersChangesAsync().Forget(); }
    void SaveRecentFiles();
    /// Where the program keeps all that is its own.
    std::vector<std::filesystem::path> OwnFolders() const { return {settingsFolder, stateFolder}; }
    /// After documents came, went, or changed between saved and unsaved.
    void OnDocumentsChanged();
    /// To their defaults. What was used stays known.
    void ResetSettings() { settings.ResetAll(); }
    /// Keeps the caller until none of the documents is open.
    void KeepUntilClosed(const std::vector<base::Ref<Document>>& documents, const std::shared_ptr<const void>& caller);
    /// Ends the program as if its window were closed.
    void Exit();

    // What the user should know about the text is told.
    base::Task<> ReloadAsync(base::Ref<Document> document, const base::Encoding* encoding);
    base::Task<> ChangeCharacterEncodingAsync(base::Ref<Document> document, CharacterEncoding value);
    base::Task<bool> AskAboutFileAsync(base::Ref<Document> document, FileQuestion question);

    base::DateTime Now() const;

private:
    /// A failure is told in the status bar.
    base::Task<> TellFailure(base::Task<> saving, std::u16string message);
    /// Whoever waits for a text has it when its file holds it, also when a letter was typed since and taken back.
    base::Task<> AcceptUnchangedTexts();
    /// Closes the documents whose files somebody has deleted since the last run, and names them.
    std::u16string CloseDeletedDocuments();

    platform::Window& window;
    std::filesystem::path settingsFolder;
    std::filesystem::path stateFolder;
    base::Ref<app::EditorOptions> editorOptions = base::Make<app::EditorOptions>();
    base::Ref<app::GeneralOptions> generalOptions = base::Make<app::GeneralOptions>();
    base::Ref<app::UsageData> usageData = base::Make<app::UsageData>();
    base::Ref<editor::EditorSearchOptions> searchOptions;
    base::Ref<KnownFileTypeService> knownFileTypes = base::Make<KnownFileTypeService>();
    MostRecentlyUsedService mostRecentlyUsed;
    SettingsService settings;
    StatusService status;
    DialogService dialog;
    AnalyticsService analytics;
    NavigationService navigation{analytics};
    base::Ref<FileSaves> saves = base::Make<FileSaves>();
    base::Ref<Workspace::Documents> documents = base::Make<Workspace::Documents>();
    LiveTileService liveTile{*documents};
    base::Ref<Document> selectedDocument;
    base::Subscription selectedDocumentChanged;
    DocumentManagerService documentManager{*this};
    base::Ref<FileFollower> files = base::Make<FileFollower>(*documents);
    Workspace workspace;
    std::unique_ptr<DocumentCommands> commands;
    /// Options are kept soon after they change, so that a crash loses none.
    platform::DispatcherTimer settingsTimer{std::chrono::seconds(1)};
    /// What a closed document held goes back to the system: the allocator keeps it, each thread its own.
    platform::DispatcherTimer memoryTimer{std::chrono::seconds(3)};
    std::multimap<const Document*, std::shared_ptr<const void>> callers;
    std::u16string lastFailure;
    std::vector<base::Subscription> subscriptions;
    base::Event<ApplicationViewModel&, std::nullptr_t> selectedDocumentFocusRequested;
};

}  // namespace veltramond::app
