/*
 * Makes, opens, saves and closes the documents in the application's list. Opening looks at the
 * file, finds or adds its document and then reads it, while the keys are held back so that typing
 * does not land in the wrong text. Saving passes a Failure along, which the public methods turn
 * into a bool or a count and lastErrorMessage. That message is one field shared by all operations,
 * so it has to be read right after the one it belongs to. The counter lastWish lets a slow opening
 * notice that the user has meanwhile asked for something else.
 */
#include "app/core/services/document_manager.h"

#include "app/core/application_view_model.h"
#include "app/core/exception_extensions.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/syntax_language.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <optional>

namespace veltramond::app {

using DocumentRef = DocumentManagerService::DocumentRef;

// 1 gives "1 document", while 0 and 3 give "0 documents" and "3 documents".
static std::u16string Count(size_t count, std::u16string_view noun) {
    return base::FromUtf8(std::to_string(count)) + u" " + std::u16string(noun) + (count != 1 ? u"s" : u"");
}

// Files that the user cannot reach or that fail in everyday ways need no full report, so what is
// not loggable is only counted and the message is dropped. The answer is the text for the user in
// both cases.
std::u16string DocumentManagerService::Report(const std::exception_ptr& failure, std::u16string message) {
    if (IsLoggableFileAccessException(failure)) {
        application.Analytics().NotifyException(failure, std::move(message));
    } else {
        application.Analytics().NotifyExceptionIncremented(failure);
    }
    return base::DescribeException(failure);
}

// The document wants its callbacks when it is constructed, but they need the document. So they
// share a weak reference that is filled in right after it is made. It has to be weak: the document
// owns the callbacks, and a strong one would keep it alive for good. A notice for a document that
// is gone is dropped.
DocumentRef DocumentManagerService::Make(const base::Ref<FileType>& fileType, std::u16string name, Path path,
                                         const base::Encoding* encoding) {
    auto document = std::make_shared<base::WeakRef<Document>>();
    auto confirm = [this, document](FileQuestion question) {
        return application.AskAboutFileAsync(document->lock(), std::move(question));
    };
    auto tell = [this, document](std::u16string notice) {
        if (auto concerned = document->lock())
            application.Dialog().TellAboutFileAsync(concerned->Name(), std::move(notice)).Forget();
    };
    auto made =
        base::Make<Document>(Document::Settings{fileType, std::move(name), std::move(path), application.EditorOptions(),
                                                std::move(confirm), std::move(tell), application.Saves(), encoding});
    *document = made;
    return made;
}

// --- New and old files

int DocumentManagerService::NextFreeNumber() const {
    // Begins after the last number given out, so numbers of closed documents are not used again.
    // The dot in the prefix keeps "Document1." from matching "Document12.txt", while any extension
    // and any case count as taken.
    int number = newDocumentIndex + 1;
    auto isTaken = [&](const DocumentRef& document) {
        std::u16string prefix = u"Document" + base::FromUtf8(std::to_string(number)) + u".";
        return base::FindPrefix(document->Name(), prefix, base::StringComparison::OrdinalIgnoreCase).has_value();
    };
    while (std::ranges::any_of(application.Documents(), isTaken)) ++number;
    return number;
}

/// What is selected in a new document. An example with one gap is a frame, to be filled there. Any other is a sample: the
/// first letter replaces it, and whoever moves the caret keeps it.
static text::TextRange FindPlaceToWrite(std::u16string_view example) {
    // In "{\n\n}" the gap is at 1 and no other follows, so the caret goes to 2, the empty line. In
    // "a\n\nb\n\nc" there is a second gap, so all is selected, from 7 back to 0. The search goes
    // on behind the whole run of line breaks, or else the three in "a\n\n\nb" would count as two
    // gaps. Without any gap the example is a sample as well.
    size_t gap = example.find(u"\n\n");
    size_t gapEnd = std::min(example.find_first_not_of(u'\n', gap), example.size());
    bool isFrame = gap != example.npos && example.find(u"\n\n", gapEnd) == example.npos;
    // The caret stands at the sample's start, which is in view.
    return isFrame ? text::TextRange(static_cast<int32_t>(gap) + 1)
                   : text::TextRange(static_cast<int32_t>(example.size()), 0);
}

DocumentRef DocumentManagerService::New(const base::Ref<FileType>& fileType, std::u16string_view text) {
    lastErrorMessage.clear();
    // An opening that is still under way sees that its wish is no longer the last one, and does
    // not take the selection from the new document.
    ++lastWish;
    newDocumentIndex = NextFreeNumber();
    // The file type needs at least one extension, since the first is taken without asking.
    std::u16string name =
        u"Document" + base::FromUtf8(std::to_string(newDocumentIndex)) + std::u16string(fileType->FileExtensions().front());
    auto document = Make(fileType, std::move(name), {});
    auto example = document->EditorDocument()->Language()->GetService<text::IExampleTextProvider>();
    // Text from the caller comes before the example. An example is not marked as modified here,
    // unlike the given text.
    if (!text.empty()) {
        document->EditorDocument()->SetText(text);
        document->EditorDocument()->SetIsModified(true);  // it may stand nowhere else
    } else if (example) {
        document->EditorDocument()->SetText(example->ExampleText());
        auto snapshot = document->EditorDocument()->CurrentSnapshot();
        auto place = FindPlaceToWrite(example->ExampleText());
        text::TextPositionRange selected(snapshot->OffsetToPosition(place.startOffset),
                                         snapshot->OffsetToPosition(place.endOffset));
        document->selection = text::TextPositionRange::CreateCollection(selected, false);
        document->ApplyTabsOrBlanks();  // an example does not tell how its reader indents
    }
    // The document has to be in the list before it is selected.
    application.Documents().Insert(0, document);
    application.SetSelectedDocument(document);
    fileType->lastUsedDateTime = application.Now();
    ++fileType->newDocumentUsageCount;
    application.Analytics().NotifyUsageStatisticIncremented(u"new", u"Documents created", fileType->newDocumentUsageCount,
                                                            fileType->Name());
    return document;
}

namespace {

/// The mouse waits behind the keys. So they wait for a slow disk no longer than two seconds, apart from the time that the
/// user takes to answer questions.
class KeyHold {
public:
    // The timer ticks every 100 milliseconds, and 20 counted ticks make up the two seconds. While
    // a dialog is open the tick returns before it counts, so the time for an answer is not used
    // up. Letting go of this object earlier ends the pause as well.
    explicit KeyHold(platform::ViewContext& view) : pause(std::in_place, view) {
        ticked = timer.Tick().Subscribe([this](auto&, auto) {
            auto* view = platform::ViewContext::Current();
            if ((view && view->HasDialog()) || ++waited < MostTicks) return;
            timer.Stop();
            pause.reset();
        });
        timer.Start();
    }

private:
    static constexpr int MostTicks = 20;

    std::optional<platform::ViewContext::KeyPause> pause;
    platform::DispatcherTimer timer{std::chrono::milliseconds(100)};
    int waited = 0;
    // Stays last: members are destroyed in reverse order, so the handler is gone before the timer,
    // the counter and the pause that it uses.
    base::Subscription ticked;
};

}  // namespace

/// What is typed until a document has come or gone may belong to the one that is shown then. The keys wait as long as
/// somebody holds the answer, and until the window shows what came of it.
static std::shared_ptr<const void> HoldKeys() {
    // The answer points to nothing and exists for its deleter alone, which a shared_ptr runs even
    // for null. So it must not be tested against nullptr to see whether keys are held. The deleter
    // hands the hold to an idle job, which keeps it until the window has done its pending work;
    // without a dispatcher the hold ends right there.
    auto* view = platform::ViewContext::Current();
    if (!view) return nullptr;
    return {nullptr, [hold = std::make_shared<KeyHold>(*view)](const void*) {
                auto dispatcher = platform::CoreDispatcher::Find();
                if (dispatcher) dispatcher->RunIdleAsync([hold] {}).Forget();
            }};
}

/// Nothing when the disk does not answer: the document says so, and nobody else waits.
static base::Task<FileSight> Look(std::filesystem::path path) {
    // The task is kept under a name because it is awaited twice: first with the limit, and then,
    // once it is known to have ended, for its result.
    auto looking = FileSight::OfAsync(path);
    auto answering = base::EndsUnlessStuck(looking, {path});
    bool hasAnswer = co_await answering;
    if (!hasAnswer) co_return FileSight();
    co_return co_await looking;
}

// Makes paths comparable before documents are searched by them: "/tmp/../home/./a.txt" becomes
// "/home/a.txt". The normal form is worked out from the text alone. With the error code, a failure
// gives an empty path and no exception.
static std::filesystem::path WholePath(const std::filesystem::path& path) {
    std::error_code error;
    return std::filesystem::absolute(path, error).lexically_normal();
}

// A file that is already open is not looked at, so a slow disk does not delay switching to its
// document. The empty sight does no harm, as Add finds that document by its path.
base::Task<FileSight> DocumentManagerService::LookUnlessOpen(const Path& path) const {
    return Document::Find(application.Documents(), path) ? base::CompletedTask(FileSight()) : Look(path);
}

// Searches by path first, which needs no disk. If that fails, the file may be open under another
// name, such as a link, so documents whose last seen stamp is the same file are compared with it
// on the disk. If one still matches, its path is used for the final search; if not, or if the disk
// is stuck, the given path is.
base::Task<DocumentRef> DocumentManagerService::Find(Path path, FileStamp stamp) const {
    const auto& documents = application.Documents();
    if (auto document = Document::Find(documents, path)) co_return document;
    std::vector<Path> others;
    for (const auto& document : documents) {
        if (document->HasFile() && stamp.IsSameFile(document->File().Seen())) others.push_back(document->File().Path());
    }
    if (others.empty()) co_return nullptr;
    // What was seen there once may be gone, and a new file has its place.
    auto comparing = base::RunInLine(path, [path, others] {
        auto present = FileSight::Of(path).stamp;
        auto isSame = [&](const Path& other) { return FileSight::Of(other).stamp.IsSameFile(present); };
        auto found = std::ranges::find_if(others, isSame);
        return found == others.end() ? path : *found;
    });
    // If this gives up, the comparison may still be running. It works on copies of the paths and
    // so does not need this coroutine.
    auto answering = base::EndsUnlessStuck(comparing, {path});
    bool hasAnswer = co_await answering;
    if (hasAnswer) path = co_await comparing;
    // Searches the list once more instead of keeping a document from before, since it may have
    // been closed during the wait.
    co_return Document::Find(documents, path);
}

// Gives the document for a path, open or new, without reading it. Null means that it was refused,
// with the reason in lastErrorMessage. A file that is missing is accepted unless it must exist.
base::Task<DocumentRef> DocumentManagerService::Add(Path path, FileSight sight, const base::Encoding* encoding,
                                                    bool mustExist) {
    lastErrorMessage.clear();
    if (sight.isFolder) lastErrorMessage = u"It is a folder.";
    if (sight.isMissing && mustExist) lastErrorMessage = u"There is no such file.";
    if (!lastErrorMessage.empty()) co_return nullptr;
    auto finding = Find(path, sight.stamp);
    auto document = co_await finding;
    if (document) {
        application.Files().LookAt(document);
        co_return document;
    }
    // There is no await between this and the insertion. With one, another opening of the same path
    // could find nothing either, and add a second document for one file.
    document = Make(application.KnownFileTypes().GetFileTypeFromExtension(base::FromPath(path)), {}, path, encoding);
    document->File().SetSeen(sight.stamp);
    application.Documents().Insert(0, document);
    co_return document;
}

base::Task<bool> DocumentManagerService::ReadAsync(DocumentRef document, DocumentRef otherwise) {
    // Taken before loading, because it decides what a failure means: a document that was open
    // stays, while one that was added just for this reading is closed again.
    bool wasOpen = document->IsLoaded() || document->IsModified();
    std::u16string notice;
    bool isRead = false;
    try {
        notice = co_await document->LoadAsync();
        // Loading may end without an exception and still bring no text. The notice is then the
        // reason for the failure, not a remark on a file that was read.
        isRead = wasOpen || document->File().HasText();
        if (!isRead) lastErrorMessage = notice;
    } catch (const std::exception&) {
        lastErrorMessage = Report(std::current_exception(), u"Error opening document");
    }
    if (!isRead) {
        if (wasOpen) co_return false;  // its unsaved text may still be read another time
        bool isShown = application.SelectedDocument() == document;
        // The former document is selected before closing, or else Close would choose a neighbour.
        // It may have been closed during the reading, so the list is asked first.
        if (isShown && application.Documents().Contains(otherwise)) application.SetSelectedDocument(otherwise);
        Close(document);
        co_return false;
    }
    // The user closes the notice before the caller goes on. The opening is counted after that.
    if (!notice.empty()) co_await application.Dialog().TellAboutFileAsync(document->Name(), notice);
    const auto& fileType = document->FileType();
    fileType->lastUsedDateTime = application.Now();
    ++fileType->openDocumentUsageCount;
    application.Analytics().NotifyUsageStatisticIncremented(u"open", u"Documents opened", fileType->openDocumentUsageCount,
                                                            fileType->Name());
    co_return true;
}

// Starts the reading, shows the document and gives back the task, so that callers can let the keys
// go before the reading ends. The selection changes only if nobody has wished for another document
// since, and if the document is still in the list: the reading may have failed and closed it
// already.
base::Task<bool> DocumentManagerService::ShowAsync(DocumentRef document, DocumentRef otherwise, int wish) {
    auto reading = ReadAsync(document, std::move(otherwise));  // before the page asks for it: what is wrong is told here
    if (wish == lastWish && application.Documents().Contains(document)) application.SetSelectedDocument(document);
    EnsureSelectedDocumentIsFirst();
    return reading;
}

base::Task<bool> DocumentManagerService::OpenAsync(Path path, const base::Encoding* encoding, bool mustExist) {
    path = WholePath(path);
    // Taken before the first await, so that the order of the user's requests counts and not the
    // order in which disks answer.
    int wish = ++lastWish;
    auto pause = HoldKeys();
    auto looking = LookUnlessOpen(path);
    auto sight = co_await looking;
    auto adding = Add(path, sight, encoding, mustExist);
    auto document = co_await adding;
    if (!document) co_return false;
    auto reading = ShowAsync(document, application.SelectedDocument(), wish);
    // The document is in view now, so typing reaches the right one. The rest of the reading does
    // not hold the keys.
    pause = nullptr;
    bool isRead = co_await reading;
    if (!isRead) co_return false;
    // The document's own path is noted, which differs from the given one if the file was already
    // open under another name. The encoding is named only if the caller has chosen one.
    application.MostRecentlyUsed().Add(document->File().Path(),
                                       encoding ? std::u16string(CharacterEncoding::Of(*encoding).Name()) : u"");
    application.SaveRecentFiles();
    co_return true;
}

// Looks at all files at once, adds their documents in the given order, and then reads them from
// the last to the first. The lists of sights, errors and documents run parallel to the paths, and
// a null document marks a path that failed. Callers get these nulls too, and have to skip them.
base::Task<DocumentManagerService::Documents> DocumentManagerService::OpenMultipleAsync(std::vector<Path> paths,
                                                                                        bool mustExist) {
    Documents documents;
    if (paths.empty()) co_return documents;
    auto& status = application.Status();
    size_t group = status.StartGroup(u"Opening " + Count(paths.size(), u"document") + u"...");
    int wish = ++lastWish;
    auto pause = HoldKeys();
    std::vector<base::Task<FileSight>> sights;
    for (auto& path : paths) {
        path = WholePath(path);
        sights.push_back(LookUnlessOpen(path));
    }
    std::vector<std::u16string> errors(paths.size());
    auto former = application.SelectedDocument();
    for (size_t i = 0; i < paths.size(); ++i) {
        auto sight = co_await sights[i];
        // One after another, not all at once: a path that is given twice then finds the document
        // which the first one has added.
        auto adding = Add(paths[i], sight, nullptr, mustExist);
        documents.push_back(co_await adding);
        // Copied at once, because the next Add clears the message.
        errors[i] = lastErrorMessage;
    }
    // The last one is there at once, and stays in view while the others are read.
    size_t readCount = 0;
    bool isShown = false;
    for (size_t i = paths.size(); i-- > 0;) {
        if (!documents[i]) continue;
        // The loop runs backwards but the progress counts up: of 3 paths, index 2 is shown as 1/3
        // and index 0 as 3/3.
        status.ReportStatus(u"Opening document '" + documents[i]->Name() + u"' (" +
                                base::ToText(static_cast<int64_t>(paths.size() - i)) + u"/" +
                                base::ToText(static_cast<int64_t>(paths.size())) + u")...",
                            group);
        lastErrorMessage.clear();
        // Until one has been shown, each document tries to be the one in view. If the last file
        // cannot be read, the one before it takes its place.
        auto reading = isShown ? ReadAsync(documents[i], former) : ShowAsync(documents[i], former, wish);
        pause = nullptr;
        auto answering = base::EndsUnlessStuck(reading, {documents[i]->Source()});
        bool hasAnswer = co_await answering;
        // A reading that is stuck does not hold up the others. It goes on by itself and reports
        // its own failure later, so its document stays in the list and counts neither as opened
        // nor as failed.
        if (!hasAnswer) {
            isShown = true;
            TellIfUnreadable(reading, documents[i]->Name()).Forget();
            continue;
        }
        bool isRead = co_await reading;
        isShown |= isRead;
        readCount += isRead;
        if (isRead) continue;
        errors[i] = lastErrorMessage;
        // The place is kept and only emptied, so that the indexes still fit the paths and errors
        // below.
        documents[i] = nullptr;
    }
    pause = nullptr;
    for (const auto& document : documents) {
        if (document) application.MostRecentlyUsed().Add(document->File().Path(), u"");
    }
    application.SaveRecentFiles();
    status.StopGroup(group, Count(readCount, u"document") + u" opened");
    // Counts what was refused by Add as well as what could not be read.
    auto failureCount = static_cast<size_t>(std::ranges::count(documents, nullptr));
    if (failureCount == 0) co_return documents;
    std::u16string text = failureCount == 1 ? u"This file was" : u"These " + Count(failureCount, u"file") + u" were";
    text += u" unable to be opened:";
    for (size_t i = 0; i < paths.size(); ++i) {
        const auto& path = paths[i];  // "." has no name of its own
        if (!documents[i])
            text += u"\n- " + base::FromPath(path.has_filename() ? path.filename() : path) + u": " + errors[i];
    }
    co_await application.Dialog().OpenMessageAsync(u"Document Open Error", text);
    co_return documents;
}

// For readings that nobody waits for any longer. The name is passed as a copy, since a failed
// reading may have closed the document by the time it is needed.
base::Task<> DocumentManagerService::TellIfUnreadable(base::Task<bool> reading, std::u16string name) {
    bool isRead = co_await reading;
    if (isRead) co_return;
    std::u16string text = u"This file was unable to be opened:\n- " + name + u": " + lastErrorMessage;
    co_await application.Dialog().OpenMessageAsync(u"Document Open Error", std::move(text));
}

platform::FileDialog::Settings DocumentManagerService::SettingsForOpening() const {
    const auto& selected = application.SelectedDocument();
    // Starts in the folder of the selected document. Without a selection, or if that one has no
    // file, the folder is empty.
    platform::FileDialog::Settings settings{
        .folder = selected ? selected->File().Path().parent_path() : Path(), .extensions = {}, .showsAllFiles = true};
    for (const auto& extension : application.KnownFileTypes().GetExtensions(true)) {
        settings.extensions.push_back(base::ToUtf8(extension));
    }
    return settings;
}

// --- Saving

platform::FileDialog::Settings DocumentManagerService::SettingsForSaving(const Document& document) const {
    platform::FileDialog::Settings settings{.folder = document.File().Path().parent_path(), .extensions = {}};
    auto add = [&](const FileType& type) {
        std::vector<std::string> extensions;
        for (const auto& extension : type.AllFileExtensions()) extensions.push_back(base::ToUtf8(extension));
        settings.types.push_back({type.Name(), std::move(extensions)});
    };
    // The document's own type comes first and is offered even if it is not among the enabled ones.
    // The loop leaves it out, so that it does not appear twice.
    add(*document.FileType());
    for (const auto& type : application.KnownFileTypes().Enabled()) {
        if (type != document.FileType()) add(*type);
    }
    return settings;
}

// Save answers with a Failure of three kinds: nullopt means saved, a text is the reason why not,
// and an empty text means not saved with nothing to tell. The message is set after the wait as
// well, because other operations may have changed it meanwhile.
base::Task<bool> DocumentManagerService::SaveAsync(DocumentRef document, bool isOneOfMany) {
    lastErrorMessage.clear();
    auto failure = co_await Save(std::move(document), isOneOfMany);
    lastErrorMessage = failure.value_or(u"");
    co_return !failure;
}

base::Task<bool> DocumentManagerService::SaveAsAsync(DocumentRef document, bool isOneOfMany) {
    lastErrorMessage.clear();
    auto failure = co_await SaveAs(std::move(document), isOneOfMany);
    lastErrorMessage = failure.value_or(u"");
    co_return !failure;
}

base::Task<DocumentManagerService::Failure> DocumentManagerService::Save(DocumentRef document, bool isOneOfMany) {
    // SaveAs sets a path and calls this method again, which then finds a file and goes on below.
    if (!document->HasFile()) co_return co_await SaveAs(document, isOneOfMany);
    Failure failure;
    auto path = document->File().Path();
    try {
        // A document that is open may not have its text yet, so that is waited for before anything
        // is written.
        co_await document->LoadAsync();
        bool isSaved = co_await document->SaveAsync();
        if (!isSaved) failure = u"";
    } catch (const std::exception&) {
        failure = Report(std::current_exception(), u"Error saving document.");
    }
    // Asks whether there is a failure, not whether it has a text: the empty one must stop here
    // too.
    if (failure) co_return failure;
    application.MostRecentlyUsed().Add(path, std::u16string(document->CharacterEncoding().Name()));
    application.SaveRecentFiles();
    document->FileType()->lastUsedDateTime = application.Now();
    application.OnDocumentsChanged();
    // After a crash, an older copy would stand in for what has just been saved.
    application.KeepTexts();
    // With many documents this is left to SaveAllAsync, which saves once at its end.
    if (!isOneOfMany) application.SaveSettings();
    co_return std::nullopt;
}

// Asks for a path, moves the document there and saves it. The path, the type and what was known of
// the former file are kept, so that a failed save can put the document back. Another document that
// has the target open stops this if it is modified, and is closed after the save if not.
base::Task<DocumentManagerService::Failure> DocumentManagerService::SaveAs(DocumentRef document, bool isOneOfMany) {
    auto path = co_await platform::FileDialog::SaveFileAsync(SettingsForSaving(*document), document->Name());
    // On its own, a cancelled dialog needs no message. Among many, the user is told why this one
    // is missing.
    if (!path) co_return isOneOfMany ? u"'Save As' dialog canceled." : u"";
    // The text has to be there before the path changes, because from then on the document stands
    // for the new file.
    co_await document->LoadAsync();
    auto pause = HoldKeys();
    auto looking = Look(*path);
    auto stamp = (co_await looking).stamp;
    auto finding = Find(*path, stamp);
    auto other = co_await finding;
    // Saving a document onto its own file is no conflict.
    if (other == document) other = nullptr;
    if (other && other->IsModified()) co_return other->Name() + u" is open, and has changes that are not saved.";
    auto former = document->File().Path();
    auto formerKnown = document->File().Known();
    auto formerType = document->FileType();
    document->SetPath(*path, stamp);
    // Follows SetPath, since the type is chosen by the extension of the new name.
    document->SetFileType(application.KnownFileTypes().GetFileTypeFromExtension(document->Name()));
    auto saving = Save(document, false);
    pause = nullptr;
    auto failure = co_await saving;
    // Somebody has given the document yet another path during the save, so there is nothing of
    // this attempt left to take back.
    if (failure && document->File().Path() != *path) co_return failure;
    // Whoever has re-opened the file instead has its text by now.
    auto known = document->File().Known();
    if (!failure || known.text || known.fingerprint != 0) {
        // Asked again, because the other document may have been changed while this one was being
        // saved; then it stays open.
        if (other && !other->IsModified()) Close(other);
        if (failure && *path == former) document->SetFileType(formerType);
        co_return failure;
    }
    // The new file was neither written nor read, so the document goes back to what it was before,
    // which may be no file at all.
    document->SetPath(former);
    document->File().SetKnown(formerKnown);
    document->SetFileType(formerType);
    co_return failure;
}

// Saves the documents that have files side by side, and then those that need a name one by one, as
// each of them opens a dialog. The answer is the number saved. Documents that were never reached
// because the user stopped are not counted, so callers see it by comparing with the number they
// passed.
base::Task<int> DocumentManagerService::SaveAllAsync(Documents documents) {
    // Brings those with a file to the front, so that saves[i] belongs to documents[i] from here
    // on.
    std::ranges::stable_partition(documents, &Document::HasFile, &DocumentRef::operator*);
    std::vector<base::Task<Failure>> saves;
    for (const auto& document : documents) {
        if (document->HasFile()) saves.push_back(Save(document, true));
    }
    for (size_t i = 0; i < saves.size(); ++i) {
        // Waits so that the dialogs for names come after the quick saves, but one stuck disk does
        // not keep them back. What is stuck is awaited in full further below.
        auto answering = base::EndsUnlessStuck(saves[i], {documents[i]->File().Path()});
        co_await answering;
    }
    // Who gives no name to one is not asked for those of the others.
    for (bool isGoingOn = true; isGoingOn && saves.size() < documents.size();) {
        // The number of saves is also the index of the next document, and grows by one with each
        // round.
        auto& document = documents[saves.size()];
        auto saving = Save(document, true);
        saves.push_back(saving);
        co_await saving;
        // Still without a file means that the user gave no name, or that the save failed and
        // SaveAs went back to none.
        isGoingOn = document->HasFile();
    }
    int count = 0;
    std::u16string errors;
    for (size_t i = 0; i < saves.size(); ++i) {
        auto failure = co_await saves[i];
        // Only nullopt counts as saved. An empty failure is left out of the count, and the next
        // line keeps it out of the message too.
        count += !failure;
        if (!failure || failure->empty()) continue;
        bool isOnly = documents.size() == 1;
        // Two failures give "- a.txt: reason" and, on the next line, "- b.txt: reason". A single
        // document needs no name before its reason.
        errors += isOnly ? *failure : (errors.empty() ? u"- " : u"\n- ") + documents[i]->Name() + u": " + *failure;
    }
    lastErrorMessage = errors;
    application.SaveAsync().Forget();
    co_return count;
}

// The list holds references of its own, so it stays valid when documents are closed while somebody
// works through it.
DocumentManagerService::Documents DocumentManagerService::ModifiedDocuments() const {
    Documents modified;
    std::ranges::copy_if(application.Documents(), std::back_inserter(modified), &Document::IsModified,
                         &DocumentRef::operator*);
    return modified;
}

// --- Closing

base::Task<> DocumentManagerService::WhenSaved(Documents documents) const {
    // Waits only if one of these documents is being written right now, but then for all pending
    // writes, unless the disk is stuck. A save that is nearly done can then make the question
    // needless.
    auto files = application.Saves()->ExpectedFiles();
    auto isSaving = [&](const DocumentRef& document) { return std::ranges::count(files, document->File().Path()) > 0; };
    if (std::ranges::none_of(documents, isSaving)) co_return;
    auto answering = base::EndsUnlessStuck(application.Saves()->WhenWritten(), files);
    co_await answering;
}

// Tells whether the caller may go on with closing: nothing is unsaved, the user gives the changes
// up, or all of them were saved. False means cancelled, a save that failed, or another such
// question that is still open.
base::Task<bool> DocumentManagerService::CheckForUnsavedChangesAsync(std::function<bool(const Document&)> isConcerned) {
    lastErrorMessage.clear();
    auto isAsking = isAskingAboutChanges;  // the window may close, and this program end, before the question is over
    if (*isAsking) co_return false;        // that question comes first, and may leave nothing to ask
    Documents concerned;
    // Fills concerned anew at each call. The dialog calls it when its turn comes, so what is saved
    // after a Yes is just what the user has seen listed.
    auto listConcerned = [&] {
        concerned = ModifiedDocuments();
        std::erase_if(concerned, [&](const DocumentRef& document) { return !isConcerned(*document); });
        std::vector<std::u16string> names;
        for (const auto& document : concerned) names.push_back(document->Path());
        return names;
    };
    if (listConcerned().empty()) co_return true;
    auto answer = DialogService::UnsavedAnswer::Cancel;
    auto pause = HoldKeys();
    {
        // The block ends this before the saving. If the flag were still set, the call at the end
        // would take its own question for another one and answer false.
        base::Temporarily asking(*isAsking, true);
        auto saving = WhenSaved(concerned);
        co_await saving;
        if (listConcerned().empty()) co_return true;
        answer = co_await application.Dialog().OpenUnsavedChangesActionAsync(listConcerned);
    }
    if (answer == DialogService::UnsavedAnswer::Cancel) co_return false;
    if (answer == DialogService::UnsavedAnswer::Discard) co_return true;
    int count = static_cast<int>(concerned.size());
    int savedCount = co_await SaveAllAsync(concerned);
    if (savedCount != count) co_return false;
    // Somebody may have typed on meanwhile.
    co_return co_await CheckForUnsavedChangesAsync(isConcerned);
}

// Removes the document without asking about changes; callers do that before. One that is not in
// the list is ignored.
void DocumentManagerService::Close(const DocumentRef& document) {
    auto closed = document;  // the argument may stand in the list
    auto& documents = application.Documents();
    int index = documents.IndexOf(closed);
    if (index < 0) return;
    if (closed == application.SelectedDocument()) {
        // Another one is selected before the removal, so that the selection never points outside
        // the list. It is the first one, or the second if the first is being closed: of three,
        // closing index 2 selects 0, and closing index 0 selects 1.
        application.SetSelectedDocument(documents.Count() == 1 ? nullptr : documents[index > 0 ? 0 : 1]);
    }
    // The index is searched again, because a change of the selection may move documents in the
    // list.
    documents.RemoveAt(documents.IndexOf(closed));
}

void DocumentManagerService::CloseAll() {
    // Cleared first, so that no document is selected that the list no longer has.
    application.SetSelectedDocument(nullptr);
    application.Documents().Clear();
}

void DocumentManagerService::CloseAllBut(const DocumentRef& document) {
    // A copy, since the argument may be an element of the list, and removals shift those.
    auto kept = document;
    application.SetSelectedDocument(kept);
    auto& documents = application.Documents();
    // From the end, so that a removal does not move the ones that are still to be visited.
    for (int i = documents.Count() - 1; i >= 0; --i) {
        if (documents[i] != kept) documents.RemoveAt(i);
    }
}

void DocumentManagerService::ApplyTabSize() {
    for (const auto& document : application.Documents()) document->ApplyTabSize();
}

void DocumentManagerService::ApplyTabsOrBlanks() {
    for (const auto& document : application.Documents()) document->ApplyTabsOrBlanks();
}

bool DocumentManagerService::EnsureSelectedDocumentIsFirst() {
    int index = application.Documents().IndexOf(application.SelectedDocument());
    // Covers both a document that is already first and, with -1, no selected document in the list.
    // True means that the order has changed.
    if (index <= 0) return false;
    application.Documents().Move(index, 0);
    return true;
}

}  // namespace veltramond::app
