/*
 * Queues saves so that those for the same path run one after the other, and wakes waiters once no
 * file is left that will be written without an answer. A save takes its place in TakeTurn and
 * loses it when the last holder of the returned pointer lets go.
 */
#include "app/core/file_saves.h"

#include "veltramond/base/disk_work.h"

#include <algorithm>
#include <set>
#include <utility>

namespace veltramond::app {

KnownFile FileSave::WrittenIn(const base::Encoding& writtenEncoding) const {
    return {.format = {.encoding = &writtenEncoding, .lineTerminator = lineTerminator}, .text = text->TextData()};
}

base::Task<std::shared_ptr<const void>> FileSaves::TakeTurn(std::shared_ptr<FileSave> save) {
    auto keep = RefTo(this);
    auto former = base::CompletedTask();
    for (const auto& place : places) {
        // The last match wins: with two saves of a file in the queue, a third waits for the
        // second.
        if (place.save->path == save->path) former = place.end;
    }
    base::TaskSource<> end;
    places.push_back({save, end.Result()});
    // The pointer is null, yet a shared_ptr runs its deleter when the last owner goes, so the turn
    // also ends when an exception unwinds its holder.
    std::shared_ptr<const void> turn(nullptr, [keep, save, end](const void*) {
        std::erase_if(keep->places, [&](const Place& place) { return place.save == save; });
        end.SetResult();
        keep->TellIfAllAreWritten();
    });
    co_await former;
    co_return turn;
}

base::Task<bool> FileSaves::NoteBegin(const FileSave& save, int64_t fingerprint) {
    if (folder.empty()) return base::CompletedTask(true);
    auto writing =
        base::AskDisk(folder, [to = folder, note = SaveNote{save.path, fingerprint, save.time}] { note.Write(to); });
    return base::EndsUnlessStuck(writing, {folder});
}

int64_t FileSaves::FirstTime() const {
    int64_t first = SaveNote::Now();
    for (const auto& place : places) first = std::min(first, place.save->time);
    return first;
}

void FileSaves::NoteEnd(const FileSave& save, const KnownFile& written) {
    for (const auto& [other, end] : places) {
        // Turns go in order, so another place with this path was taken after the running save.
        bool isLater = other.get() != &save && other->path == save.path;
        if (isLater && other->text->Document() == save.text->Document()) other->known = written;
    }
}

void FileSaves::SetIsAsking(FileSave& save, bool value) {
    save.isAsking = value;
    TellIfAllAreWritten();
}

std::vector<std::filesystem::path> FileSaves::ExpectedFiles() const {
    std::set<std::filesystem::path> asking;
    std::vector<std::filesystem::path> files;
    for (const auto& [save, end] : places) {
        if (save->isAsking) asking.insert(save->path);
        // With saves for a, b (asking), b and c, the answer is a and c.
        if (asking.contains(save->path)) continue;  // what comes after it waits, too
        if (std::ranges::count(files, save->path) == 0) files.push_back(save->path);
    }
    return files;
}

base::Task<> FileSaves::WhenWritten() {
    if (ExpectedFiles().empty()) return base::CompletedTask();
    return waiting.emplace_back().Result();
}

void FileSaves::TellIfAllAreWritten() {
    if (!ExpectedFiles().empty()) return;
    // The list is emptied first, so that a waiter who asks again on waking joins a new one.
    for (const auto& each : std::exchange(waiting, {})) each.SetResult();
}

}  // namespace veltramond::app
