#pragma once

#include "veltramond/languages/dotnet/types/binary/assembly_cache.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

/// Finds assemblies by their names in folders that the host names, and reads each file once: all projects share what any of
/// them refers to. Any thread may ask. Reading takes time: ask in the background.
class AssemblyRepository final : public base::Object {
public:
    /// With a cache, what was read once is there at the next start.
    explicit AssemblyRepository(std::vector<std::filesystem::path> folders, base::Ref<const AssemblyCache> cache = nullptr)
        : folders(std::move(folders)), cache(std::move(cache)) {}

    /// Finds "Orders, Version=1.2.3.4": of several files, the first one of that version, or else the first one. Null when
    /// there is none. Case does not count, as in the names of references.
    base::Ref<const BinaryAssembly> Find(std::u16string_view fullName);
    /// The assembly, then those that have types in its place.
    std::vector<base::Ref<const BinaryAssembly>> FindWithForwarded(std::u16string_view fullName);
    /// Null when the file is no assembly. One that cannot be read is an InputOutputException.
    base::Ref<const BinaryAssembly> Load(const std::filesystem::path& path);

private:
    struct Loaded {
        base::WeakRef<const BinaryAssembly> assembly;
        std::filesystem::file_time_type writeTime;
        uintmax_t size = 0;
    };

    std::vector<std::filesystem::path> FindFiles(std::u16string_view name) const;

    std::vector<std::filesystem::path> folders;
    base::Ref<const AssemblyCache> cache;
    std::mutex lock;
    std::map<std::filesystem::path, Loaded> loaded;
};

}  // namespace veltramond::languages::dotnet
