#pragma once

#include "veltramond/languages/python/modules/package_repository.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace veltramond::languages::python {

/// Reads packages in the background, and keeps what it found in cache files: one for each folder and version. The next start
/// has them at once, and reads only folders that have changed. A host puts it in place:
///
///     AmbientPackageRepositoryProvider::SetRepository(Make<FileBasedPackageRepository>(folder));
class FileBasedPackageRepository final : public base::Object, public IPackageRepository {
    CLASS(FileBasedPackageRepository, base::Object)
public:
    /// The folder of the cache files is made when it is needed. An empty path switches the repository off.
    explicit FileBasedPackageRepository(std::filesystem::path cachePath) : cachePath(std::move(cachePath)) {}

    const std::filesystem::path& CachePath() const { return cachePath; }
    /// "json-v3-1a2b3c4d.Reflection.dat"
    static std::u16string CachedReflectionFileName(PythonVersion version, std::u16string_view path);

    base::Ref<const PackageDefinition> GetPackageDefinition(PythonVersion version, std::u16string_view path) override;
    void QueuePackageCacheUpdate(PythonVersion version, std::u16string_view path, bool isRootPath, bool recurse) override;
    base::Task<> WhenRead(PythonVersion version, std::u16string_view path) override;

    /// Brings one cache file up to date on this thread.
    void UpdatePackageCacheFile(PythonVersion version, std::u16string_view path);

private:
    using Key = std::pair<PythonVersion, std::u16string>;
    using FileTime = std::filesystem::file_time_type;
    struct Package {
        base::Ref<const PackageDefinition> definition;
        FileTime fileTime;
    };
    struct Update {
        Key key;
        bool recurse;
        base::TaskSource<> end;
    };

    std::filesystem::path FileOf(const Key& key) const;
    /// Whether a folder may hold something else than when somebody asked for it before.
    bool NoticeChange(const Key& key, FileTime folderTime, FileTime cacheTime);
    void StartUpdates();
    /// Works until nothing is queued.
    void RunUpdates();

    const std::filesystem::path cachePath;
    std::mutex lock;
    std::map<Key, Package> packages;
    std::map<Key, FileTime> folderTimes;
    std::vector<Update> updates;
    /// Whether somebody works on them. The first one has begun then, and stays where it is.
    bool isUpdating = false;
};

}  // namespace veltramond::languages::python
