#include "app/core/services/file_follower.h"

#include <algorithm>
#include <set>
#include <utility>

namespace veltramond::app {

void FileFollower::OnConstructed() {
    Object::OnConstructed();
    watcher = std::make_unique<base::FileWatcher>([this](const base::FileChange& change) { TakeChange(change); });
    documentsChanged = documents.CollectionChanged().Subscribe([this](auto&, const auto&) { WatchFolders(); });
    ticked = timer.Tick().Subscribe([this](auto&, auto) {
        timer.Stop();
        for (const auto& weak : std::exchange(waiting, {})) {
            if (auto document = weak.lock()) Follow(document, false).Forget();
        }
    });
}

void FileFollower::WatchFolders() {
    auto former = std::exchange(followed, {});
    std::set<std::filesystem::path> folders;
    for (const auto& document : documents) {
        auto known = former.find(document.get());
        auto& entry = followed[document.get()] = known == former.end() ? Followed() : std::move(known->second);
        if (known == former.end()) {
            auto weak = base::WeakRef<Document>(document);
            entry.changes = document->PropertyChanged().Subscribe([this, weak](auto&, const auto& arguments) {
                if (arguments.propertyName == u"IsLoaded" || arguments.propertyName == u"Path") WatchFolders();
                // One that was undone to what the file held may be about to go on through its changes.
                auto changed = arguments.propertyName == u"IsModified" ? weak.lock() : nullptr;
                bool isBehind = changed && !changed->IsModified() && changed->OthersChange() != OthersChange::None;
                if (isBehind) FollowLater(changed);
            });
        }
        // The others are read when they are shown.
        if (!document->IsLoaded() || !document->HasFile()) continue;
        const auto& path = document->File().Path();
        if (entry.names.empty() || entry.names.front() != path) {
            std::error_code error;
            entry.names = {path, std::filesystem::weakly_canonical(path, error)};
        }
        for (const auto& name : entry.names) folders.insert(name.parent_path());
    }
    watcher->SetFolders(folders);
}

void FileFollower::TakeChange(const base::FileChange& change) {
    for (const auto& document : std::vector(documents.begin(), documents.end())) {
        const auto& names = followed[document.get()].names;
        bool isConcerned = change.file.empty() || std::ranges::find(names, change.file) != names.end();
        if (!isConcerned) continue;
        if (change.isWritten) {
            Follow(document, true).Forget();
        } else {
            FollowLater(document);  // many programs delete a file only to write it anew
        }
    }
}

bool FileFollower::IsWatched(const Document& document) {
    return std::ranges::all_of(followed[&document].names,
                               [this](const auto& name) { return watcher->IsWatching(name.parent_path()); });
}

void FileFollower::LookAtAll() {
    std::vector<base::Ref<Document>> unwatched;
    for (const auto& document : documents) {
        if (!IsWatched(*document)) unwatched.push_back(document);
    }
    if (unwatched.empty()) return;
    WatchFolders();  // one that was gone may be there again
    for (const auto& document : unwatched) Follow(document, false).Forget();
}

void FileFollower::LookAt(const base::Ref<Document>& document) {
    if (!IsWatched(*document)) Follow(document, false).Forget();
}

base::Task<> FileFollower::Follow(base::Ref<Document> document, bool isWriterDone) {
    auto weak = WeakRefTo(this);
    bool isDone = co_await document->FollowFileAsync(isWriterDone);
    auto self = weak.lock();
    if (!isDone && self) FollowLater(document);
}

void FileFollower::FollowLater(const base::Ref<Document>& document) {
    waiting.push_back(document);
    timer.Start();
}

}  // namespace veltramond::app
