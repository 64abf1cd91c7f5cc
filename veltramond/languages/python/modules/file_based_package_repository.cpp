/*
 * Answers requests for packages from cache files, and brings those files up to date on a
 * background thread. GetPackageDefinition only reads what is cached; when it notices a changed
 * folder, it queues an update and still gives the old answer. RunUpdates works through the queue
 * one by one, and UpdatePackageCacheFile parses a folder only if its hash differs from the one
 * stored. The mutex guards the definitions, the folder times, the queue and the running flag, and
 * is open during file access and parsing in the background.
 */
#include "veltramond/languages/python/modules/file_based_package_repository.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/log.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/modules/module_files.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/package_serializer.h"
#include "veltramond/languages/python/syntax/python_parser.h"

#include <algorithm>
#include <cstdio>
#include <set>

namespace veltramond::languages::python {
namespace {

/// Null when the program ends meanwhile.
base::Ref<const PackageDefinition> ReadPackage(PythonVersion version, std::u16string_view path,
                                               const PackageContents& contents) {
    // The package and its modules share this arena, and the Ref that is returned keeps it alive.
    // Leaving early drops everything that was read so far.
    auto arena = std::make_shared<base::Arena>();
    auto& package = arena->Make<PackageDefinition>();
    package.version = version;
    package.path = Keep(*arena, path);
    for (const auto& child : contents.packages) package.childPackages.Add(*arena, Keep(*arena, child));
    for (const auto& file : contents.modules) {
        if (base::IsThreadPoolEnding()) return nullptr;
        auto data = PythonParser::Parse(version, ReadModuleText(file.path));
        if (!data->Ast()) continue;
        auto& module = ModuleLoader::Load(*arena, file.path, static_cast<const CompilationUnit&>(*data->Ast()));
        // Time and size are those of the listing, taken before the text was read. If the file
        // changes in between, the next listing gives another hash and the folder is read again.
        module.fileTime = file.time;
        module.fileSize = file.size;
        package.modules.Add(*arena, &module);
    }
    return HoldWithArena<PackageDefinition>(std::move(arena), package);
}

}  // namespace

std::u16string FileBasedPackageRepository::CachedReflectionFileName(PythonVersion version, std::u16string_view path) {
    char rest[40];
    // The hash of the whole path keeps folders with the same last name apart. As an unsigned
    // number it has at most 8 hex digits and no sign, so the text fits the buffer.
    std::snprintf(rest, sizeof rest, "-v%d-%x.Reflection.dat", version == PythonVersion::Version2 ? 2 : 3,
                  unsigned(StableHash(path)));
    return std::u16string(path.substr(path.rfind(u'/') + 1)) + base::FromUtf8(rest);
}

std::filesystem::path FileBasedPackageRepository::FileOf(const Key& key) const {
    return cachePath / base::ToPath(CachedReflectionFileName(key.first, key.second));
}

base::Ref<const PackageDefinition> FileBasedPackageRepository::GetPackageDefinition(PythonVersion version,
                                                                                    std::u16string_view path) {
    if (path.empty()) throw base::ArgumentNullException(u"path");
    if (cachePath.empty()) return nullptr;
    Key key(version, path);
    std::filesystem::path file = FileOf(key);
    std::error_code error;
    auto fileTime = std::filesystem::last_write_time(file, error);
    // Without a cache file there is no answer, and nothing is queued here either: WhenRead or
    // QueuePackageCacheUpdate has to be called for that.
    if (error) return nullptr;
    // Whoever adds or saves a module changes its folder. The answer is that of before; the next one knows.
    auto folderTime = std::filesystem::last_write_time(base::ToPath(path), error);
    if (!error && NoticeChange(key, folderTime, fileTime)) QueuePackageCacheUpdate(version, path, true, false);
    {
        std::lock_guard guard(lock);
        auto known = packages.find(key);
        // A definition in memory counts only while the cache file has the time that it was read
        // at; a rewritten file is read again.
        if (known != packages.end() && known->second.fileTime == fileTime) return known->second.definition;
    }
    base::Ref<const PackageDefinition> definition;
    try {
        // Read without the lock, so that others need not wait. Two threads may read the same file
        // at once; the later one replaces the entry, and both results stay valid through their
        // Refs.
        definition = DeserializePackage(base::ReadFile(file));
    } catch (const base::InputOutputException&) {
        return nullptr;
    }
    // What is no cache file of the folder goes, so that somebody writes it anew.
    if (!definition || definition->path != path || definition->version != version) {
        std::filesystem::remove(file, error);
        return nullptr;
    }
    std::lock_guard guard(lock);
    packages[key] = {definition, fileTime};
    return definition;
}

bool FileBasedPackageRepository::NoticeChange(const Key& key, FileTime folderTime, FileTime cacheTime) {
    std::lock_guard guard(lock);
    auto [known, isNew] = folderTimes.try_emplace(key, folderTime);
    // The first time, the folder has to be newer than its cache file; after that, any other time
    // than the last one counts. With a cache of 10:05, a folder of 10:00 is no change. If it
    // becomes 10:07, that is reported once, because the exchange remembers it.
    return isNew ? folderTime > cacheTime : std::exchange(known->second, folderTime) != folderTime;
}

void FileBasedPackageRepository::QueuePackageCacheUpdate(PythonVersion version, std::u16string_view path, bool isRootPath,
                                                         bool recurse) {
    if (path.empty()) throw base::ArgumentNullException(u"path");
    if (cachePath.empty() || (!isRootPath && !IsPackageFolder(path, version))) return;
    std::lock_guard guard(lock);
    Key key(version, path);
    // A request with recursion and one without are different work, so neither stands in for the
    // other.
    auto isSame = [&](const Update& each) { return each.key == key && each.recurse == recurse; };
    // One that is running may have missed the latest change.
    if (std::any_of(updates.begin() + (isUpdating ? 1 : 0), updates.end(), isSame)) return;
    updates.push_back({std::move(key), recurse, {}});
    StartUpdates();
}

void FileBasedPackageRepository::StartUpdates() {
    // The caller holds the lock, so only one run can be started at a time. The captured reference
    // keeps the repository alive until the run is over.
    if (!std::exchange(isUpdating, true)) base::PostToThreadPool([self = RefTo(this)] { self->RunUpdates(); });
}

void FileBasedPackageRepository::RunUpdates() {
    std::set<std::filesystem::path> seen;
    std::unique_lock guard(lock);
    while (!updates.empty() && !base::IsThreadPoolEnding()) {
        // A copy, because others may add to the vector while the lock is open, and that can move
        // its elements.
        Update update = updates.front();
        guard.unlock();
        std::vector<std::u16string> children;
        try {
            // A folder may hold a link to one around it.
            std::error_code error;
            auto folder = std::filesystem::canonical(base::ToPath(update.key.second), error);
            // Only recursive updates are checked against the folders seen in this run, which ends
            // loops of links. A single folder is read each time it is asked for.
            if (!error && (!update.recurse || seen.insert(folder).second)) {
                UpdatePackageCacheFile(update.key.first, update.key.second);
                if (update.recurse) children = ListPackage(update.key.second, update.key.first).packages;
            }
        } catch (const std::exception&) {
            base::Log(u"Reading " + update.key.second, std::current_exception());
        }
        guard.lock();
        // The entry stays in front until its work is done, so that WhenRead can still find it and
        // wait for it. This relies on everybody else leaving the first place alone during a run.
        updates.erase(updates.begin());
        for (auto& child : children) updates.push_back({{update.key.first, std::move(child)}, true, {}});
        guard.unlock();
        // Reached after a failure too, or waiters would hang. The lock is open, since code that
        // the result sets off may call the repository.
        update.end.SetResult();
        guard.lock();
    }
    // The lock is held from the last look at the queue to here. Whoever adds an update afterwards
    // sees the flag cleared and starts a new run.
    isUpdating = false;
}

base::Task<> FileBasedPackageRepository::WhenRead(PythonVersion version, std::u16string_view path) {
    Key key(version, path);
    std::error_code error;
    bool hasFile = std::filesystem::exists(FileOf(key), error);
    std::lock_guard guard(lock);
    auto update = std::ranges::find(updates, key, &Update::key);
    if (update == updates.end()) {
        if (hasFile || cachePath.empty()) return base::CompletedTask();
        update = updates.insert(updates.end(), {std::move(key), false, {}});
    }
    // Taken before the rotation, after which the iterator points to another update. With A running
    // and B, C, D behind it, waiting for D makes the order A, D, B, C.
    auto end = update->end.Result();
    // Somebody waits for this one: it comes next.
    if (update - updates.begin() > 1) std::rotate(updates.begin() + 1, update, update + 1);
    StartUpdates();
    return end;
}

void FileBasedPackageRepository::UpdatePackageCacheFile(PythonVersion version, std::u16string_view path) {
    if (cachePath.empty()) return;
    PackageContents contents = ListPackage(path, version);
    int32_t hashCode = contents.HashCode();
    std::filesystem::path file = FileOf({version, std::u16string(path)});
    try {
        // An unchanged folder costs only its listing and this look at the metadata; no module is
        // parsed.
        auto metadata = ReadPackageMetadata(base::ReadFile(file));
        if (metadata && metadata->path == path && metadata->hashCode == hashCode) return;
    } catch (const base::InputOutputException&) {
        // There is none yet.
    }
    // Many a folder in a project has nothing to do with Python.
    std::error_code error;
    // If there is a cache file, an emptied folder is still written, so that its former modules
    // disappear from the cache.
    if (contents.modules.empty() && !std::filesystem::exists(file, error)) return;
    auto package = ReadPackage(version, path, contents);
    if (!package) return;
    std::filesystem::create_directories(cachePath, error);
    base::WriteFileSafely(file, SerializePackage(*package, hashCode));
    // Two writes may come within one tick of the file's time.
    std::lock_guard guard(lock);
    packages.erase({version, std::u16string(path)});
}

}  // namespace veltramond::languages::python
