#pragma once

#include "app/core/models/document.h"
#include "app/core/services/workspace.h"
#include "veltramond/platform/controls/file_dialog.h"

#include <functional>
#include <optional>

namespace veltramond::app {

class ApplicationViewModel;

/// Makes, opens, saves and closes documents. What goes wrong in an expected way is not thrown: it is told by the operation's
/// answer, and the reason stands in LastErrorMessage, which is empty when the user has changed their mind.
class DocumentManagerService {
public:
    using DocumentRef = base::Ref<Document>;
    using Documents = std::vector<DocumentRef>;
    using Path = std::filesystem::path;

    explicit DocumentManagerService(ApplicationViewModel& application) : application(application) {}

    const std::u16string& LastErrorMessage() const { return lastErrorMessage; }

    /// Without a text, the language may give an example, which counts as saved.
    DocumentRef New(const base::Ref<FileType>& fileType, std::u16string_view text = {});
    /// A file that is open already comes to the front as it is. One that does not exist is made by the first save, unless it
    /// must exist.
    base::Task<bool> OpenAsync(Path path, const base::Encoding* encoding = nullptr, bool mustExist = true);
    /// Shows the last one, and reads the others meanwhile. Tells how far it is, and in the end which could not be opened: in
    /// the answer, they are null.
    base::Task<Documents> OpenMultipleAsync(std::vector<Path> paths, bool mustExist = true);

    /// A document without a file asks for one. When the user wants none after all, that is a reason only where several
    /// documents are to be saved, and the others are not.
    base::Task<bool> SaveAsync(DocumentRef document, bool isOneOfMany = false);
    base::Task<bool> SaveAsAsync(DocumentRef document, bool isOneOfMany = false);
    /// All that can be saved: nobody's answer, and no disk, keeps the others waiting. Answers how many there were.
    base::Task<int> SaveAllAsync(Documents documents);
    Documents ModifiedDocuments() const;
    /// How the dialogs begin that ask for files to open: all are shown, and those of the enabled types when the user likes.
    platform::FileDialog::Settings SettingsForOpening() const;

    /// Whether the texts of these documents may go, after asking the user about those that are not saved.
    base::Task<bool> CheckForUnsavedChangesAsync(std::function<bool(const Document&)> isConcerned);
    // Without asking
    void Close(const DocumentRef& document);
    void CloseAll();
    void CloseAllBut(const DocumentRef& document);

    void ApplyTabSize();
    void ApplyTabsOrBlanks();
    /// Answers whether it was not.
    bool EnsureSelectedDocumentIsFirst();

    /// A document that is open nowhere yet.
    DocumentRef Make(const base::Ref<FileType>& fileType, std::u16string name, Path path,
                     const base::Encoding* encoding = nullptr);

private:
    base::Task<FileSight> LookUnlessOpen(const Path& path) const;
    /// The open document of a file that looks like this, and perhaps has several names; null when there is none.
    base::Task<DocumentRef> Find(Path path, FileStamp stamp) const;
    /// The document of a file, which is yet to be read unless it was open already. Null where there can be none.
    base::Task<DocumentRef> Add(Path path, FileSight sight, const base::Encoding* encoding, bool mustExist);
    /// Closes what cannot be read. If that is in view, the other one takes its place.
    base::Task<bool> ReadAsync(DocumentRef document, DocumentRef otherwise);
    /// The same for a document that the user wants to see, unless they have asked for another one since.
    base::Task<bool> ShowAsync(DocumentRef document, DocumentRef otherwise, int wish);
    /// Ends when what the user has saved already is written, too, unless a disk is stuck or somebody is asked.
    base::Task<> WhenSaved(Documents documents) const;
    /// For a document whose disk has let everybody wait.
    base::Task<> TellIfUnreadable(base::Task<bool> reading, std::u16string name);
    /// Why a document was not saved: an empty text when the user has changed their mind, and none when it was.
    using Failure = std::optional<std::u16string>;
    base::Task<Failure> Save(DocumentRef document, bool isOneOfMany);
    base::Task<Failure> SaveAs(DocumentRef document, bool isOneOfMany);
    int NextFreeNumber() const;
    /// With the document's own type first.
    platform::FileDialog::Settings SettingsForSaving(const Document& document) const;
    /// Answers the reason.
    std::u16string Report(const std::exception_ptr& failure, std::u16string message);

    ApplicationViewModel& application;
    int newDocumentIndex = 0;
    /// Counts how often files were to be opened: disks may answer in another order.
    int lastWish = 0;
    std::shared_ptr<bool> isAskingAboutChanges = std::make_shared<bool>(false);
    std::u16string lastErrorMessage;
};

}  // namespace veltramond::app
