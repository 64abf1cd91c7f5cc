/*
 * Holds the program's state together: options, open documents, the selected document and whoever
 * waits for a document to be closed. Handlers subscribed in the constructor react to changes by
 * updating the commands, starting the timers and dropping what belongs to closed documents. Load
 * restores settings first and documents after them, and SaveAsync stores both for the next run.
 * The coroutines can outlive a call from the window, so each either holds a reference to this
 * object or checks a weak one after waiting.
 */
#include "app/core/application_view_model.h"

#include "veltramond/base/clock.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <malloc.h>
#include <set>
#include <utility>

namespace veltramond::app {

// The members are initialised in the order of their declaration, which matters here: the settings,
// the analytics and the workspace use stateFolder, which falls back to the common state folder
// when none is given. The commands receive this whole object and are therefore made in the body,
// when all members exist.
ApplicationViewModel::ApplicationViewModel(platform::Window& window, Folders folders)
    : window(window),
      settingsFolder(folders.settings),
      stateFolder(folders.state.empty() ? base::StateFolder() : folders.state),
      searchOptions(base::Make<editor::EditorSearchOptions>()),
      settings({*editorOptions, *generalOptions, *usageData, *searchOptions, *knownFileTypes, mostRecentlyUsed},
               folders.settings, stateFolder),
      dialog(window),
      analytics(*generalOptions, window, stateFolder),
      workspace(*documents, saves, stateFolder / "workspaces",
                [this](std::u16string_view fileTypeName, std::u16string name, std::filesystem::path path) {
                    return documentManager.Make(knownFileTypes->GetFileTypeByName(fileTypeName), std::move(name),
                                                std::move(path));
                }) {
    commands = std::make_unique<DocumentCommands>(*this);
    subscriptions.push_back(documents->CollectionChanged().Subscribe([this](auto&, const auto& change) {
        OnDocumentsChanged();
        bool isAnyClosed = change.action == base::CollectionChange::Remove || change.action == base::CollectionChange::Reset;
        if (isAnyClosed) memoryTimer.Start();
        // When the next one could not be read, the closed one may have come back.
        bool isClosed = selectedDocument && !documents->Contains(selectedDocument);
        if (isClosed) SetSelectedDocument(documents->Count() > 0 ? (*documents)[0] : nullptr);
        // Callers are found by the address of their document, so an entry must go as soon as its
        // document does. With a caller's last entry goes the last reference held here, which is
        // how it learns that its documents are closed.
        std::erase_if(callers, [this](const auto& entry) {
            return std::ranges::find(*documents, entry.first, &base::Ref<Document>::get) == documents->end();
        });
    }));
    subscriptions.push_back(
        mostRecentlyUsed.Entries().CollectionChanged().Subscribe([this](auto&, const auto&) { commands->Requery(); }));
    subscriptions.push_back(platform::Application::Current().UnhandledException().Subscribe(
        [this](auto&, const platform::UnhandledExceptionEventArgs& arguments) {
            auto message = base::DescribeException(arguments.Exception());
            // Only a repetition of the latest message is dropped: A, A, B, A is reported as A, B,
            // A.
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
            // A running timer is not started anew, so a stream of changes cannot put off the
            // saving: it comes about a second after the first change, and a later change starts
            // the next second.
            if (settingsTimer.IsEnabled()) return;
            // Makes this window's view the current one while the timer starts, whichever was
            // current when the option changed.
            platform::ViewContext::Scope turn(this->window.View());
            settingsTimer.Start();
        }));
    }
    subscriptions.push_back(memoryTimer.Tick().Subscribe([this](auto&, auto) {
        // Stopping makes the timer fire once per start. The trimming goes through the allocator's
        // whole heap and can take a while, so it runs on another thread.
        memoryTimer.Stop();
        base::RunOnThreadPool([] { malloc_trim(0); }).Forget();
    }));
    subscriptions.push_back(settingsTimer.Tick().Subscribe([this](auto&, auto) {
        settingsTimer.Stop();
        SaveSettings();
    }));
}

ApplicationViewModel::~ApplicationViewModel() {
    // Whoever waits for a text that was not saved gets no answer, as after a crash: else Git would take the file as it is.
    static auto& unanswered = *new std::vector<std::shared_ptr<const void>>;
    // The keys are plain pointers, but still valid: entries leave together with their documents.
    // The copies go into a vector that is never destroyed, so these callers are not released at
    // the end of the process either, while those of unmodified documents are released with the
    // map.
    for (const auto& [document, caller] : callers) {
        if (document->IsModified()) unanswered.push_back(caller);
    }
}

void ApplicationViewModel::SetSelectedDocument(base::Ref<Document> value) {
    // Selecting the same document again ends here, so it raises no request for the focus. Null
    // goes through: the old subscription is dropped, and the commands and the workspace learn that
    // nothing is selected.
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

// Works in three steps: group the documents by folder, ask the disk about each folder, then
// evaluate what has been answered in time. Documents without a file are left out and stay open.
std::u16string ApplicationViewModel::CloseDeletedDocuments() {
    std::map<std::filesystem::path, std::vector<base::Ref<Document>>> folders;
    for (const auto& document : *documents) {
        if (document->HasFile()) folders[document->File().Path().parent_path()].push_back(document);
    }
    struct Answer {
        FileSight sight;
        bool hasNewerText = false;
    };
    std::vector<base::Task<std::vector<Answer>>> answers;
    for (const auto& [folder, files] : folders) {
        struct Question {
            std::filesystem::path path;
            std::vector<int64_t> newerTexts;
        };
        std::vector<Question> questions;
        for (const auto& document : files) {
            const auto& copy = document->WaitingCopy();
            questions.push_back({document->File().Path(), copy ? copy->newerTexts : std::vector<int64_t>()});
        }
        // The questions are captured by value, because an answer that comes too late is still
        // being worked on after this method has returned.
        answers.push_back(base::AskDisk(folder, [questions] {
            std::vector<Answer> result;
            for (const auto& [path, newerTexts] : questions) {
                // The file is read for its fingerprint only if the waiting copy lists newer texts.
                // Zero stands for no fingerprint and must not count as a match.
                int64_t held = newerTexts.empty() ? 0 : FingerprintOf(path);
                bool hasNewerText = held != 0 && std::ranges::count(newerTexts, held) > 0;
                result.push_back({FileSight::Of(path), hasNewerText});
            }
            return result;
        }));
    }
    // There is no window yet, and no disk that answers takes so long.
    auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
    std::set<base::Ref<Document>> deleted;
    auto answer = answers.begin();
    for (const auto& [folder, files] : folders) {
        // Answers belong to folders by position alone, as both loops go through the same map. The
        // iterator has to move on even when the folder is skipped below.
        const auto& answering = *answer++;
        if (!answering.Wait(deadline - std::chrono::steady_clock::now())) continue;
        auto answersOfFolder = answering.Wait();
        for (size_t i = 0; i < files.size(); ++i) {
            const auto& [sight, hasNewerText] = answersOfFolder[i];
            // The file already holds one of the texts that are newer than the waiting copy, so the
            // copy is out of date. This comes before the check of IsModified below.
            if (hasNewerText) files[i]->ForgetUnsavedCopy();
            auto& file = files[i]->File();
            file.SetSeen(sight.stamp);
            // A whole folder may only be on a disk that comes later.
            if (file.Known().stamp.Exists() && !files[i]->IsModified() && sight.IsNewFile()) deleted.insert(files[i]);
        }
    }
    std::u16string names;
    // Runs backwards so that a removal does not shift the indices still to come. Names are put in
    // front to keep the order of the documents: with A and C deleted, "C" becomes "A, C".
    for (int i = documents->Count() - 1; i >= 0; --i) {
        auto document = (*documents)[i];
        if (!deleted.contains(document)) continue;
        names.insert(0, document->Name() + (names.empty() ? u"" : u", "));
        documents->RemoveAt(i);
    }
    return names;
}

// The order matters: the theme and the choice to reload documents come from the settings, and
// deleted documents are closed before the first one is selected. Problems of settings and
// workspace are joined by a blank line if there are both.
ApplicationViewModel::LastRun ApplicationViewModel::Load() {
    std::u16string problem = settings.LoadAll();
    // The theme of the options holds, also when it is the default one.
    ThemeHelper::LoadThemeDefinition(editorOptions->Theme()).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
    usageData->SetApplicationExecutionCount(usageData->ApplicationExecutionCount() + 1);
    std::u16string workspaceProblem = workspace.Load(generalOptions->CanReloadOpenDocumentsOnStartup());
    std::u16string deleted = CloseDeletedDocuments();
    if (documents->Count() > 0) SetSelectedDocument((*documents)[0]);
    analytics.NotifyAppStartingCore();
    if (!problem.empty() && !workspaceProblem.empty()) problem += u"\n\n";
    return {problem + workspaceProblem, deleted.empty() ? u"" : u"No longer there: " + deleted};
}

// Looks only at modified documents that a caller waits for and that are not being saved at the
// moment. If the text, as it would be written, has the same fingerprint as the known file, the
// document counts as unmodified again.
base::Task<> ApplicationViewModel::AcceptUnchangedTexts() {
    auto weak = WeakRefTo(this);
    for (const auto& document : documentManager.ModifiedDocuments()) {
        auto& file = document->File();
        bool isBeingSaved = std::ranges::count(saves->ExpectedFiles(), file.Path()) > 0;
        if (!callers.contains(document.get()) || isBeingSaved) continue;
        // Takes along all that the other thread needs, so that it does not touch the document,
        // which may be edited meanwhile.
        FileSave text{file.Path(), document->EditorDocument()->CurrentSnapshot(), file.LineTerminator(), &file.Encoding(),
                      file.Known()};
        auto comparing = base::RunOnThreadPool([text] {
            int64_t own = text.CountFingerprint();
            return own != 0 && own == text.known.CountFingerprint();
        });
        bool isInFile = co_await comparing;
        if (weak.expired()) co_return;
        auto& present = *document->EditorDocument();
        // The answer is about the snapshot. If the user has typed or others have changed the file
        // during the comparison, it no longer holds and the document stays modified.
        bool isUntouched = text.text == present.CurrentSnapshot() && file.OthersChange() == OthersChange::None;
        if (isInFile && isUntouched) present.SetIsModified(false);
    }
}

// The texts are compared before the workspace is saved, so the workspace sees which documents are
// no longer modified. The settings are awaited last, so their failure does not keep the texts from
// being saved.
base::Task<std::u16string> ApplicationViewModel::SaveAsync() {
    auto weak = WeakRefTo(this);
    auto savingSettings = settings.SaveAllAsync();
    auto unchanged = AcceptUnchangedTexts();
    co_await unchanged;
    if (weak.expired()) co_return u"";
    std::u16string workspaceProblem = co_await workspace.SaveAsync();
    std::u16string problem;
    try {
        co_await savingSettings;
    } catch (const std::exception&) {
        problem = base::DescribeException(std::current_exception());
        // The message is still returned when this object is gone, but its analytics must not be
        // used any more.
        if (weak.expired()) co_return problem;
        analytics.NotifyExceptionIfNotCommon(std::current_exception(), u"Error saving all settings.",
                                             u"SettingsService.SaveAll");
    }
    // Only one problem is returned, and that of the workspace goes before that of the settings.
    co_return workspaceProblem.empty() ? problem : workspaceProblem;
}

void ApplicationViewModel::OnDocumentsChanged() {
    commands->Requery();
    liveTile.UpdateBadgeWithUnsavedDocumentCount();
}

void ApplicationViewModel::KeepUntilClosed(const std::vector<base::Ref<Document>>& waitedFor,
                                           const std::shared_ptr<const void>& caller) {
    for (const auto& document : waitedFor) {
        // A document that is already closed would never remove its entry, so it gets none. A
        // caller with several documents has an entry for each and is kept until the last is
        // closed.
        if (documents->Contains(document)) callers.emplace(document.get(), caller);
    }
}

void ApplicationViewModel::Exit() {
    window.Close();
}

// The saving goes on when this object is destroyed, but then nobody is told of a failure. Only
// exceptions derived from std::exception are turned into a message.
base::Task<> ApplicationViewModel::TellFailure(base::Task<> saving, std::u16string message) {
    auto weak = WeakRefTo(this);
    try {
        co_await saving;
    } catch (const std::exception&) {
        if (!weak.expired()) status.ReportStatus(std::move(message));
    }
}

void ApplicationViewModel::SaveSettings() {
    TellFailure(settings.SaveAllAsync(), u"The settings cannot be saved").Forget();
}

void ApplicationViewModel::SaveRecentFiles() {
    TellFailure(settings.SaveRecentFilesAsync(), u"The list of recent files cannot be saved").Forget();
}

base::Task<> ApplicationViewModel::ReloadAsync(base::Ref<Document> document, const base::Encoding* encoding) {
    // Holds this object until the dialog has been answered, as the dialog service is its member.
    auto keep = RefTo(this);
    std::u16string notice = co_await document->ReloadAsync(encoding);
    if (!notice.empty()) co_await dialog.TellAboutFileAsync(document->Name(), notice);
}

// Continue keeps the text and changes only the encoding of the document, while Reopen reads the
// file again with the new one. Any other answer changes nothing.
base::Task<> ApplicationViewModel::ChangeCharacterEncodingAsync(base::Ref<Document> document, CharacterEncoding value) {
    auto keep = RefTo(this);
    auto current = document->CharacterEncoding();
    if (value == current) co_return;
    // A value with a name but without an encoding cannot be converted here. One without a name is
    // allowed, and its encoding is found from the file when it is reopened.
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
    // A notice can come with success or failure. The document's present encoding tells which: if
    // it is the requested one, the notice is only passed on, otherwise it becomes the reason in an
    // error message.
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
    // A question about a document in the background waits for a pause in typing, while one about
    // the selected document is asked at once.
    if (document != selectedDocument) {
        auto pause = dialog.WaitUntilNobodyTypes();
        co_await pause;
    }
    // Captures by reference, which works because the parameter lives in this coroutine while the
    // dialog is awaited. It lets the dialog find out that the document has been closed meanwhile.
    std::function<bool()> isNeeded = [&] { return documents->Contains(document); };
    auto answer = co_await dialog.AskAboutFileAsync(std::move(question), std::move(isNeeded));
    if (answer == DialogService::FileAnswer::Reopen) co_await ReloadAsync(document, nullptr);
    // True only for Confirm. After Reopen the text has been reloaded here, and the caller gets
    // false like for the remaining answers.
    co_return answer == DialogService::FileAnswer::Confirm;
}

// Converts the clock's time since 1970 into a date in UTC: 86'400 seconds give 2 January 1970,
// 0:00.
base::DateTime ApplicationViewModel::Now() const {
    static const base::DateTime epoch(1970, 1, 1, {}, base::DateTimeKind::Utc);
    return epoch.Add(std::chrono::duration_cast<base::TimeSpan>(base::Clock::Current().UtcNow().time_since_epoch()));
}

}  // namespace veltramond::app
