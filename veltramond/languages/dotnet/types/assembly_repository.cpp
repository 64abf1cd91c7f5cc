/*
 * Finds assembly files by name in the folders and turns them into shared BinaryAssembly objects.
 * Find passes each file with a fitting name to Load and chooses by version; FindWithForwarded
 * repeats this for the assemblies that the found ones forward to. The map that Load fills is the
 * state that threads share, and the lock guards it. It holds weak references, so an assembly lives
 * only as long as somebody else keeps it.
 */
#include "veltramond/languages/dotnet/types/assembly_repository.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

using base::Ref;

std::vector<std::filesystem::path> AssemblyRepository::FindFiles(std::u16string_view name) const {
    std::vector<std::filesystem::path> files;
    for (const auto& folder : folders) {
        std::error_code error;
        // A folder that is missing or cannot be listed sets error and ends only its own loop; the
        // other folders are still searched.
        for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
            std::u16string extension = base::FromPath(entry->path().extension());
            bool isAssembly = base::EqualsIgnoreCase(extension, u".dll") || base::EqualsIgnoreCase(extension, u".exe");
            if (isAssembly && base::EqualsIgnoreCase(base::FromPath(entry->path().stem()), name))
                files.push_back(entry->path());
        }
    }
    return files;
}

Ref<const BinaryAssembly> AssemblyRepository::Find(std::u16string_view fullName) {
    AssemblyName wanted = AssemblyName::ParseFullName(fullName);
    Ref<const BinaryAssembly> first;
    for (const auto& path : FindFiles(wanted.name)) {
        Ref<const BinaryAssembly> assembly;
        try {
            assembly = Load(path);
        } catch (const base::InputOutputException&) {
            // The next folder may have one that can be read.
            continue;
        }
        if (!assembly || !base::EqualsIgnoreCase(assembly->Name().name, wanted.name)) continue;
        if (!wanted.version || assembly->Name().version == wanted.version) return assembly;
        if (!first) first = assembly;
    }
    return first;
}

std::vector<Ref<const BinaryAssembly>> AssemblyRepository::FindWithForwarded(std::u16string_view fullName) {
    std::vector<Ref<const BinaryAssembly>> found;
    std::vector<std::u16string> names = {std::u16string(fullName)};
    // Goes by index because names grows meanwhile. A name enters only once, so the loop ends even
    // when two assemblies forward to each other.
    for (size_t i = 0; i < names.size(); ++i) {
        auto assembly = Find(names[i]);
        if (!assembly || std::ranges::find(found, assembly) != found.end()) continue;
        found.push_back(assembly);
        for (const AssemblyName& name : assembly->ForwardedAssemblies())
            if (std::ranges::find(names, name.FullName()) == names.end()) names.push_back(name.FullName());
    }
    return found;
}

Ref<const BinaryAssembly> AssemblyRepository::Load(const std::filesystem::path& path) {
    std::error_code error;
    // Taken before the file is read: if it is written meanwhile, this older stamp no longer fits
    // and the next call reads it again.
    Loaded now{{}, std::filesystem::last_write_time(path, error), std::filesystem::file_size(path, error)};
    {
        std::lock_guard guard(lock);
        const Loaded& former = loaded[path];
        auto assembly = former.assembly.lock();
        if (assembly && former.writeTime == now.writeTime && former.size == now.size) return assembly;
    }
    auto assembly = cache ? cache->Find(path) : nullptr;
    if (!assembly) {
        assembly = BinaryAssembly::Load(path);
        if (assembly && cache) cache->Keep(*assembly);
    }
    auto documentation = std::filesystem::path(path).replace_extension(".xml");
    if (assembly && std::filesystem::exists(documentation, error))
        assembly->SetDocumentation(base::Make<DocumentationFile>(documentation));
    now.assembly = assembly;
    std::lock_guard guard(lock);
    loaded[path] = now;
    return assembly;
}

}  // namespace veltramond::languages::dotnet
