#pragma once

#include "app/core/models/document.h"
#include "veltramond/base/file_watcher.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <map>
#include <vector>

namespace veltramond::app {

/// Lets the texts that are open follow their files when other programs change those. Where the system tells of changes, that
/// is at once. It does not tell of other machines, nor of a log that a program keeps open: all files are looked at when the
/// window comes to the front, and one when its document does.
class FileFollower : public base::Object {
    CLASS(FileFollower, base::Object)
public:
    using Documents = base::ObservableCollection<base::Ref<Document>>;

    /// The documents outlive this.
    explicit FileFollower(Documents& documents) : documents(documents) {}

    /// The window has come to the front.
    void LookAtAll();
    /// The document has come to the front.
    void LookAt(const base::Ref<Document>& document);

protected:
    void OnConstructed() override;

private:
    struct Followed {
        /// Its own name, and where links lead to.
        std::vector<std::filesystem::path> names;
        base::Subscription changes;
        // One question at a time: its disk may not answer.
        base::Task<> asking = base::CompletedTask();
        bool isToBeAsked = false;
        bool isWriterDone = false;
        int attempts = 0;
    };

    void OnDocumentsChanged(const base::CollectionChangedEventArgs& change);
    void Watch(const base::Ref<Document>& document);
    void SetNames(Followed& entry, std::vector<std::filesystem::path> names);
    void WatchFolders();
    base::Task<> AddRealName(base::WeakRef<Document> weakDocument, std::filesystem::path path);
    void TakeChange(const base::FileChange& change);
    void Follow(const base::Ref<Document>& document, bool isWriterDone);
    base::Task<> Ask(base::Ref<Document> document);
    /// When whoever is writing may be done.
    void FollowLater(const base::Ref<Document>& document);

    Documents& documents;
    std::map<const Document*, Followed> followed;
    /// How many names lie in each.
    std::map<std::filesystem::path, int> folders;
    std::vector<base::WeakRef<Document>> waiting;
    platform::DispatcherTimer timer{std::chrono::milliseconds(300)};
    base::Subscription documentsChanged;
    base::Subscription ticked;
    std::unique_ptr<base::FileWatcher> watcher;
};

}  // namespace veltramond::app
