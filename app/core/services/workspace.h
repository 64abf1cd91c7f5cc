#pragma once

#include "app/core/models/document.h"
#include "veltramond/base/file_lock.h"
#include "veltramond/base/settings_store.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <array>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace veltramond::app {

/// Keeps the open documents from one run to the next, with all that was not saved: also after a crash, since the copies are
/// at most a second old, or a few where a text is very long. They are written beside the old ones; the list of documents
/// then names the new ones in one step. Documents are not changed by any of this.
///
/// Each running program has a folder of its own. Whoever starts later takes over what others have left in theirs. Nothing is
/// written into a folder before what is there has become documents.
class Workspace {
public:
    using Documents = base::ObservableCollection<base::Ref<Document>>;
    /// Makes a document that was open, by the name of its type, its own name, and its file.
    using MakeDocument = std::function<base::Ref<Document>(std::u16string_view fileTypeName, std::u16string name,
                                                           std::filesystem::path path)>;

    /// The folder holds those of all workspaces.
    Workspace(Documents& documents, base::Ref<FileSaves> saves, const std::filesystem::path& allFolder,
              MakeDocument makeDocument);
    ~Workspace();

    /// Adds the documents of the last run; their texts are read when they are shown. Those that were saved come back only
    /// when that is wished. Answers what was wrong, for the user; mostly nothing.
    std::u16string Load(bool withSavedDocuments);
    /// Brings everything up to date. Answers what went wrong; mostly nothing.
    base::Task<std::u16string> SaveAsync();
    /// The same a moment later, together with what comes until then.
    void SaveSoon();
    /// The document in view, which comes first in the next run.
    void SetShownDocument(const base::Ref<Document>& document);
    /// Whether nothing was edited since.
    bool IsUpToDate() const;
    /// What went wrong the last time. It is tried again until all is well.
    const std::u16string& Problem() const { return problem; }
    base::Event<Workspace&, std::nullptr_t>& ProblemChanged() { return problemChanged; }

private:
    struct Copy {
        std::string fileName;
        /// None for a copy of the last run.
        base::Ref<text::TextSnapshot> snapshot;
        /// What this text goes back to: its document may have been saved since.
        KnownFile known;
        int64_t time = 0;
    };

    struct Folder {
        std::filesystem::path path;
        /// Null while another program has the folder, or the disk takes none.
        std::unique_ptr<base::FileLock> lock;
        std::unique_ptr<base::SettingsStore> list;
        /// Those that can be read, now or later.
        std::set<std::string> copies;
        /// What went wrong when this program's own folder took them over, by their names.
        std::map<std::string, std::u16string> problems;
        std::vector<SaveNote> saveNotes;

        /// Answers why the folder cannot be used at all; mostly nothing.
        std::u16string TryLock();
        void Read();
        /// Has the copies in the other one, too.
        void CopyInto(const Folder& other);
        bool HasCopy(const std::string& fileName) const;
        bool IsEmpty() const;

        std::filesystem::path ListPath() const { return path / "workspace.xml"; }
        std::filesystem::path SaveNotesPath() const { return path / "saves"; }
        std::filesystem::path CopyPath(const std::string& fileName) const { return path / "copies" / fileName; }
    };
    /// What the disk has for this program.
    struct Found {
        /// The first folder that no other program has, if there is one.
        Folder own;
        /// Those of programs that have ended.
        std::vector<Folder> others;
        /// Why there is none.
        std::u16string obstacle;
        /// For the user; mostly nothing.
        std::u16string problems;
    };
    static Found Find(const std::filesystem::path& allFolder);
    /// Makes documents of what was found. Answers what was wrong; mostly nothing.
    std::u16string Take(Found found, bool withSavedDocuments);

    void OnDocumentsChanged(const base::CollectionChangedEventArgs& change);
    void Follow(const base::Ref<Document>& document);
    struct Restored {
        /// For the user; mostly nothing.
        std::u16string problem;
        /// Whether the folder still has texts that are not here.
        bool hasMore = false;
    };
    Restored RestoreAll(const Folder& from, bool withSavedDocuments);
    void Restore(const Folder& from, const base::CompositeValue& values, bool withSavedDocuments);
    base::Task<std::u16string> SaveInTurn();
    base::Task<std::u16string> Write();
    static bool NeedsCopy(const Document& document);
    bool HasNewestCopy(const Document& document) const;
    base::Task<Copy> WriteCopy(base::Ref<Document> document);
    base::CompositeValue Describe(const base::Ref<Document>& document) const;

    Documents& documents;
    base::Ref<FileSaves> saves;
    std::filesystem::path allFolder;
    Folder folder;
    /// Those of programs that have ended, until their documents are kept here.
    std::vector<Folder> takenOver;
    MakeDocument makeDocument;
    base::WeakRef<Document> shownDocument;
    std::map<const Document*, Copy> copies;
    std::map<const Document*, std::array<base::Subscription, 2>> edits;
    base::Subscription documentsChanged;
    platform::DispatcherTimer timer;
    base::Subscription ticked;
    /// Until it ends, nobody else may have the folder.
    base::Task<> listWriting = base::CompletedTask();
    base::Task<> lastSave = base::CompletedTask();
    /// The save that waits for its turn, if one does: it has all that is new until then.
    base::Task<std::u16string> nextSave = base::CompletedTask(std::u16string());
    bool isNextWaiting = false;
    bool isLoading = false;
    std::u16string problem;
    base::Event<Workspace&, std::nullptr_t> problemChanged;
    /// Ends with this object: a save that is still under way then writes nothing more.
    std::shared_ptr<const bool> lifetime = std::make_shared<const bool>(true);
};

}  // namespace veltramond::app
