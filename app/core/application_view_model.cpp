#include "app/core/application_view_model.h"

#include "veltramond/base/clock.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <utility>

namespace veltramond::app {

ApplicationViewModel::ApplicationViewModel(platform::Window& window, Folders folders)
    : window(window),
      stateFolder(folders.state.empty() ? base::StateFolder() : folders.state),
      searchOptions(base::Make<editor::EditorSearchOptions>()),
      settings({*editorOptions, *generalOptions, *usageData, *searchOptions, *knownFileTypes, mostRecentlyUsed},
               folders.settings, stateFolder),
      dialog(window),
      analytics(*generalOptions, window, stateFolder),
      workspace(*documents, stateFolder / "workspaces",
                [this](std::u16string_view fileTypeName, std::u16string name, std::filesystem::path path) {
                    return documentManager.Make(knownFileTypes->GetFileTypeByName(fileTypeName), std::move(name),
                                                std::move(path));
                }) {
    commands = std::make_unique<DocumentCommands>(*this);
    subscriptions.push_back(documents->CollectionChanged().Subscribe([this](auto&, const auto&) {
        OnDocumentsChanged();
        // When the next one could not be read, the closed one may have come back.
        bool isClosed = selectedDocument && !documents->Contains(selectedDocument);
        if (isClosed) SetSelectedDocument(documents->Count() > 0 ? (*documents)[0] : nullptr);
        std::erase_if(callers, [this](const auto& entry) {
            return std::ranges::find(*documents, entry.first, &base::Ref<Document>::get) == documents->end();
        });
    }));
    subscriptions.push_back(
        mostRecentlyUsed.Entries().CollectionChanged().Subscribe([this](auto&, const auto&) { commands->Requery(); }));
    subscriptions.push_back(platform::Application::Current().UnhandledException().Subscribe(
        [this](auto&, const platform::UnhandledExceptionEventArgs& arguments) {
            auto message = base::DescribeException(arguments.Exception());
            if (std::exchange(lastFailure, message) == message) return;  // it may come again with each frame
            analytics.NotifyAppUnhandledExceptionCore(arguments.Exception(), arguments.Message());
            status.ReportStatus(u"Error: " + message);
        }));
    subscriptions.push_back(editorOptions->Changed().Subscribe([this](auto&, const platform::PropertyChange& change) {
        if (change.property == app::EditorOptions::TabSizeProperty()) documentManager.ApplyTabSize();
        if (change.property == app::EditorOptions::AutoConvertTabsToSpacesProperty()) documentManager.ApplyTabsOrBlanks();
    }));
    for (Options* options : std::initializer_list<Options*>{editorOptions.get(), generalOptions.get(), usageData.get()}) {
        subscriptions.push_back(options->Changed().Subscribe([this](auto&, const auto&) {
            if (settingsTimer.IsEnabled()) return;
            platform::ViewContext::Scope turn(this->window.View());
            settingsTimer.Start();
        }));
    }
    subscriptions.push_back(settingsTimer.Tick().Subscribe([this](auto&, auto) {
        settingsTimer.Stop();
        SaveSettings();
    }));
}

ApplicationViewModel::~ApplicationViewModel() = default;

void ApplicationViewModel::SetSelectedDocument(base::Ref<Document> value) {
    if (!SetProperty(selectedDocument, std::move(value), u"SelectedDocument")) return;
    selectedDocumentChanged = {};
    if (selectedDocument) {
        selectedDocumentChanged = selectedDocument->PropertyChanged().Subscribe([this](auto&, const auto& arguments) {
            if (arguments.propertyName == u"IsModified") OnDocumentsChanged();
        });
        files->LookAt(selectedDocument);
    }
    commands->Requery();
    workspace.SetShownDocument(selectedDocument);
    selectedDocumentFocusRequested.Raise(*this, nullptr);
}

/// Closes the documents whose files somebody has deleted since the last run, and names them.
static std::u16string CloseDeletedDocuments(Workspace::Documents& documents) {
    std::u16string names;
    for (int i = documents.Count() - 1; i >= 0; --i) {
        const auto& file = documents[i]->File();
        bool wasThere = documents[i]->HasFile() && file.FileTime() != std::filesystem::file_time_type::min();
        std::error_code error;
        // A whole folder may only be on a disk that comes later.
        bool isDeleted = wasThere && !documents[i]->IsModified() && !std::filesystem::exists(file.Path(), error) &&
                         std::filesystem::is_directory(file.Path().parent_path(), error);
        if (!isDeleted) continue;
        names.insert(0, documents[i]->Name() + (names.empty() ? u"" : u", "));
        documents.RemoveAt(i);
    }
    return names;
}

ApplicationViewModel::LastRun ApplicationViewModel::Load() {
    std::u16string problem = settings.LoadAll();
    // The theme of the options holds, also when it is the default one.
    ThemeHelper::LoadThemeDefinition(editorOptions->Theme()).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
    usageData->SetApplicationExecutionCount(usageData->ApplicationExecutionCount() + 1);
    std::u16string workspaceProblem = workspace.Load(generalOptions->CanReloadOpenDocumentsOnStartup());
    std::u16string deleted = CloseDeletedDocuments(*documents);
    if (documents->Count() > 0) SetSelectedDocument((*documents)[0]);
    analytics.NotifyAppStartingCore();
    if (!problem.empty() && !workspaceProblem.empty()) problem += u"\n\n";
    return {problem + workspaceProblem, deleted.empty() ? u"" : u"No longer there: " + deleted};
}

base::Task<std::u16string> ApplicationViewModel::SaveAsync() {
    std::u16string problem;
    try {
        settings.SaveAll();
    } catch (const std::exception&) {
        problem = base::DescribeException(std::current_exception());
        analytics.NotifyExceptionIfNotCommon(std::current_exception(), u"Error saving all settings.",
                                             u"SettingsService.SaveAll");
    }
    std::u16string workspaceProblem = co_await workspace.SaveAsync();
    co_return workspaceProblem.empty() ? problem : workspaceProblem;
}

void ApplicationViewModel::OnDocumentsChanged() {
    commands->Requery();
    liveTile.UpdateBadgeWithUnsavedDocumentCount();
}

void ApplicationViewModel::KeepUntilClosed(const std::vector<std::filesystem::path>& files,
                                           const std::shared_ptr<const void>& caller) {
    for (const auto& file : files) {
        if (auto document = Document::Find(*documents, file)) callers.emplace(document.get(), caller);
    }
}

void ApplicationViewModel::Exit() {
    window.Close();
}

void ApplicationViewModel::SaveSettings() {
    try {
        settings.SaveAll();
    } catch (const std::exception&) {
        status.ReportStatus(u"The settings cannot be saved");
    }
}

void ApplicationViewModel::SaveRecentFiles() {
    try {
        settings.SaveRecentFiles();
    } catch (const std::exception&) {
        status.ReportStatus(u"The list of recent files cannot be saved");
    }
}

base::Task<> ApplicationViewModel::ReloadAsync(base::Ref<Document> document, const base::Encoding* encoding) {
    auto keep = RefTo(this);
    std::u16string notice = co_await document->ReloadAsync(encoding);
    if (!notice.empty()) co_await dialog.TellAboutFileAsync(document->Name(), notice);
}

base::Task<> ApplicationViewModel::ChangeCharacterEncodingAsync(base::Ref<Document> document, CharacterEncoding value) {
    auto keep = RefTo(this);
    auto current = document->CharacterEncoding();
    if (value == current) co_return;
    if (!value.Name().empty() && !value.GetEncoding()) {
        co_await dialog.OpenMessageAsync(u"Character Encoding",
                                         u"This machine cannot convert " + std::u16string(value.Description()) + u".");
        co_return;
    }
    auto answer = co_await dialog.OpenChangeCharacterEncodingAsync(std::u16string(current.DisplayName()),
                                                                   std::u16string(value.DisplayName()), document->HasFile());
    if (answer == DialogService::EncodingAnswer::Continue) document->SetCharacterEncoding(value);
    if (answer != DialogService::EncodingAnswer::Reopen) co_return;
    const auto* encoding = value.GetEncoding();
    if (!encoding) {
        auto finding = document->File().FindEncodingAsync(document->File().UsualEncoding());
        encoding = co_await finding;
    }
    std::u16string notice = co_await document->ReloadAsync(encoding);
    if (notice.empty()) co_return;
    bool isReopened = encoding && document->CharacterEncoding() == CharacterEncoding::Of(*encoding);
    if (isReopened) {
        co_await dialog.TellAboutFileAsync(document->Name(), notice);
        co_return;
    }
    co_await dialog.OpenMessageAsync(u"Document Open Error", u"The file '" + document->Name() +
                                                                 u"' was unable to be re-opened, and the character "
                                                                 u"encoding was not changed:\n" +
                                                                 notice);
}

base::Task<bool> ApplicationViewModel::AskAboutFileAsync(base::Ref<Document> document, FileQuestion question) {
    auto keep = RefTo(this);
    std::function<bool()> isNeeded = [&] { return documents->Contains(document); };
    auto answer = co_await dialog.AskAboutFileAsync(std::move(question), std::move(isNeeded));
    if (answer == DialogService::FileAnswer::Reopen) co_await ReloadAsync(document, nullptr);
    co_return answer == DialogService::FileAnswer::Confirm;
}

base::DateTime ApplicationViewModel::Now() const {
    static const base::DateTime epoch(1970, 1, 1, {}, base::DateTimeKind::Utc);
    return epoch.Add(std::chrono::duration_cast<base::TimeSpan>(base::Clock::Current().UtcNow().time_since_epoch()));
}

}  // namespace veltramond::app
