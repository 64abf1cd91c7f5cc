/*
 * Keeps a table of the open documents, with the names each file is known by and a count of those
 * names for each folder, which tells the watcher where to look. A change from the watcher, a look
 * from outside or a tick of the timer ends in Follow, which marks the document's entry and starts
 * Ask unless it is running already. Ask puts the question to the document itself, and what is not
 * done goes through the waiting list to the next tick.
 */
#include "app/core/services/file_follower.h"

#include "veltramond/base/disk_work.h"

#include <algorithm>
#include <set>
#include <utility>

namespace veltramond::app {

void FileFollower::OnConstructed() {
    Object::OnConstructed();
    watcher = std::make_unique<base::FileWatcher>([this](const base::FileChange& change) { TakeChange(change); });
    documentsChanged =
        documents.CollectionChanged().Subscribe([this](auto&, const auto& change) { OnDocumentsChanged(change); });
    // The timer stops and the list is emptied before the loop, because Follow can lead back to
    // FollowLater, which appends to the list and starts the timer again.
    ticked = timer.Tick().Subscribe([this](auto&, auto) {
        timer.Stop();
        for (const auto& weak : std::exchange(waiting, {})) {
            if (auto document = weak.lock()) Follow(document, false);
        }
    });
}

void FileFollower::OnDocumentsChanged(const base::CollectionChangedEventArgs& change) {
    auto forget = [this](const Document* document) {
        auto entry = followed.find(document);
        if (entry == followed.end()) return;
        // Gives back the folder counts while the entry still has its names; erasing it first would
        // leave those folders watched.
        SetNames(entry->second, {});
        followed.erase(entry);
    };
    if (change.action == base::CollectionChange::Reset) {
        while (!followed.empty()) forget(followed.begin()->first);
        for (const auto& document : documents) Watch(document);
    }
    if (change.action == base::CollectionChange::Remove) {
        for (const auto& item : change.oldItems) forget(base::As<Document>(item.Object()).get());
    }
    if (change.action == base::CollectionChange::Add) {
        for (const auto& item : change.newItems) Watch(base::As<Document>(item.Object()));
    }
}

// May be called repeatedly for one document: the subscription is made once, and the names change
// only when the path differs from the first one. The handler calls it again once the text is
// loaded or its path changes.
void FileFollower::Watch(const base::Ref<Document>& document) {
    auto [place, isNew] = followed.try_emplace(document.get());
    auto& entry = place->second;
    if (isNew) {
        auto weak = base::WeakRef<Document>(document);
        entry.changes = document->PropertyChanged().Subscribe([this, weak](auto&, const auto& arguments) {
            auto changed = weak.lock();
            if (!changed) return;
            if (arguments.propertyName == u"IsLoaded" || arguments.propertyName == u"Path") Watch(changed);
            // An unsaved text of the last run does not show what its file holds by now.
            if (arguments.propertyName == u"IsLoaded" && changed->IsModified()) Follow(changed, false);
            // One that was undone to what the file held may be about to go on through its changes.
            bool isBehind = arguments.propertyName == u"IsModified" && !changed->IsModified() &&
                            changed->OthersChange() != OthersChange::None;
            if (isBehind) FollowLater(changed);
        });
    }
    // The others are read when they are shown.
    if (!document->IsLoaded() || !document->HasFile()) return;
    const auto& path = document->File().Path();
    if (!entry.names.empty() && entry.names.front() == path) return;
    SetNames(entry, {path});
    // The document's own name is watched already, so a slow disk delays only the name behind a
    // link.
    AddRealName(document, path).Forget();
}

base::Task<> FileFollower::AddRealName(base::WeakRef<Document> weakDocument, std::filesystem::path path) {
    auto weak = WeakRefTo(this);
    auto finding = base::AskDisk(path, [path] {
        std::error_code error;
        return std::filesystem::weakly_canonical(path, error);
    });
    auto realPath = co_await finding;
    auto self = weak.lock();
    auto document = weakDocument.lock();
    if (!self || !document || realPath == path) co_return;
    auto entry = followed.find(document.get());
    // If the path became b.txt while a.txt was being resolved, the names are no longer {a.txt} and
    // the late answer is dropped.
    if (entry != followed.end() && entry->second.names == std::vector{path}) SetNames(entry->second, {path, realPath});
}

void FileFollower::SetNames(Followed& entry, std::vector<std::filesystem::path> names) {
    size_t formerCount = folders.size();
    bool isNew = false;
    // New names are counted before the former ones are released, so a folder that both share never
    // drops to zero: from a/x to a/y it goes 1, 2, 1, and the watcher is left alone.
    for (const auto& name : names) isNew |= ++folders[name.parent_path()] == 1;
    for (const auto& name : entry.names) {
        auto folder = folders.find(name.parent_path());
        if (--folder->second == 0) folders.erase(folder);
    }
    entry.names = std::move(names);
    // The size alone would miss a move from a/x to b/x, where one folder comes and one goes.
    if (isNew || folders.size() != formerCount) WatchFolders();
}

void FileFollower::WatchFolders() {
    std::set<std::filesystem::path> all;
    for (const auto& [folder, count] : folders) all.insert(all.end(), folder);
    watcher->SetFolders(all);
}

void FileFollower::TakeChange(const base::FileChange& change) {
    for (const auto& document : std::vector(documents.begin(), documents.end())) {
        const auto& names = followed[document.get()].names;
        // A change without a file name concerns every document.
        bool isConcerned = change.file.empty() || std::ranges::find(names, change.file) != names.end();
        if (!isConcerned) continue;
        if (change.isWritten) {
            Follow(document, true);
        } else {
            FollowLater(document);  // many programs delete a file only to write it anew
        }
    }
}

void FileFollower::LookAtAll() {
    WatchFolders();  // one that was gone may be there again
    for (const auto& document : std::vector(documents.begin(), documents.end())) Follow(document, false);
}

void FileFollower::LookAt(const base::Ref<Document>& document) {
    Follow(document, false);
}

void FileFollower::Follow(const base::Ref<Document>& document, bool isWriterDone) {
    auto place = followed.find(document.get());
    if (place == followed.end() || !document->IsLoaded()) return;
    auto& entry = place->second;
    entry.isToBeAsked = true;
    // Kept until Ask takes it, so a later call with false does not undo it.
    entry.isWriterDone |= isWriterDone;
    if (entry.asking.IsCompleted()) entry.asking = Ask(document);
}

base::Task<> FileFollower::Ask(base::Ref<Document> document) {
    auto weak = WeakRefTo(this);
    // Who writes a log is never done.
    constexpr int MostAttempts = 5;
    for (;;) {
        // Looked up anew in each round, as the document may have been closed during the wait. Both
        // marks are taken before the question, so a change that arrives meanwhile sets them again
        // and brings another round.
        auto place = followed.find(document.get());
        if (place == followed.end() || !std::exchange(place->second.isToBeAsked, false)) co_return;
        // Unless the writer is known to be done, attempts 1 to 5 pass false and the sixth passes
        // true.
        bool isWriterDone = std::exchange(place->second.isWriterDone, false) || ++place->second.attempts > MostAttempts;
        bool isDone = co_await document->FollowFileAsync(isWriterDone);
        if (weak.expired()) co_return;
        if (!isDone) FollowLater(document);
        if (isDone && followed.contains(document.get())) followed[document.get()].attempts = 0;
    }
}

void FileFollower::FollowLater(const base::Ref<Document>& document) {
    waiting.push_back(document);
    timer.Start();
}

}  // namespace veltramond::app
