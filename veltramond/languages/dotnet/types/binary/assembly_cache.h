#pragma once

#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"

#include <filesystem>

namespace veltramond::languages::dotnet {

/// Keeps what was read of assemblies in a folder, so that the next start reads only that. Nothing here fails: what cannot be
/// kept is read anew.
class AssemblyCache final : public base::Object {
public:
    /// The folder is made when there is something to keep.
    explicit AssemblyCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// Null when nothing is kept of the assembly, or when its file has changed since.
    base::Ref<const BinaryAssembly> Find(const std::filesystem::path& assembly) const;
    void Keep(const BinaryAssembly& assembly) const;
    /// Deletes what nobody has written for more than 15 days.
    void Prune() const;

private:
    std::filesystem::path FileOf(const std::filesystem::path& assembly) const;

    std::filesystem::path folder;
};

}  // namespace veltramond::languages::dotnet
