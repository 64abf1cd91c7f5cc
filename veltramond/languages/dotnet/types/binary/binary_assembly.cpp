/*
 * Builds an assembly from the bytes of a file: Metadata parses them, and AssemblyLoader fills the
 * arena that the assembly owns, so the definitions live as long as it does. Damage that the loader
 * can confine sets hasLoadErrors; any other DamagedAssembly makes the result null.
 */
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"

#include "veltramond/base/files.h"
#include "veltramond/languages/dotnet/types/binary/assembly_loader.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

base::Ref<const BinaryAssembly> BinaryAssembly::Load(const std::filesystem::path& path) {
    return Read(base::ReadFile(path), path);
}

base::Ref<const BinaryAssembly> BinaryAssembly::Read(std::string_view bytes, std::filesystem::path location) {
    try {
        auto assembly = base::Make<BinaryAssembly>();
        Metadata metadata(bytes);
        AssemblyLoader loader(metadata, assembly->arena);
        assembly->name = base::Make<AssemblyName>(loader.ReadName());
        assembly->references = loader.ReadReferences();
        assembly->forwarded = loader.ReadForwardedAssemblies();
        auto types = loader.LoadTypes(*assembly->name);
        // LoadTypes returns nested types too, but a namespace holds just the outer ones.
        std::erase_if(types, [](const TypeDefinition* type) { return type->declaringType; });
        assembly->globalNamespace = NamespaceDefinition::Exchange(nullptr, {}, types, true);
        assembly->hasLoadErrors = loader.HasErrors();
        assembly->SetLocation(std::move(location));
        return assembly;
    } catch (const DamagedAssembly&) {
        return nullptr;
    }
}

void BinaryAssembly::SetLocation(std::filesystem::path value) {
    location = std::move(value);
    // With an error code nothing is thrown, so for bytes without a file the time and size stay
    // unset.
    std::error_code error;
    auto time = std::filesystem::last_write_time(location, error);
    if (!error) lastModifiedDateTime = time;
    auto length = std::filesystem::file_size(location, error);
    if (!error) size = length;
}

}  // namespace veltramond::languages::dotnet
