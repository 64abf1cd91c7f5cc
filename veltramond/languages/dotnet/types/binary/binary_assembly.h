#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/languages/dotnet/types/assembly.h"
#include "veltramond/languages/dotnet/types/documentation.h"
#include "veltramond/text/parsing/ast_arena.h"

#include <filesystem>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

/// What others may use of an assembly file, which comes from outside: its damages cost members, or the file is refused.
class BinaryAssembly final : public Assembly {
public:
    /// Null when the file is no assembly. One that cannot be read is an InputOutputException.
    static base::Ref<const BinaryAssembly> Load(const std::filesystem::path& path);
    static base::Ref<const BinaryAssembly> Read(std::string_view bytes, std::filesystem::path location = {});

    const std::filesystem::path& Location() const { return location; }
    /// Of its file, as that was when it was read. Nothing for one that was no file.
    std::optional<std::filesystem::file_time_type> LastModifiedDateTime() const { return lastModifiedDateTime; }
    std::optional<uintmax_t> Size() const { return size; }
    const std::vector<AssemblyName>& AssemblyReferences() const { return references; }
    /// Those that have types in its place: an assembly may consist of nothing else.
    const std::vector<AssemblyName>& ForwardedAssemblies() const { return forwarded; }
    /// Whether something could not be read.
    bool HasLoadErrors() const { return hasLoadErrors; }

    /// Null when the host has named none.
    base::Ref<DocumentationFile> Documentation() const { return documentation.Load(); }
    void SetDocumentation(base::Ref<DocumentationFile> file) const { documentation.Store(std::move(file)); }

    std::u16string ToString() const override { return u"BinaryAssembly[Name=" + name->FullName() + u"]"; }

    BinaryAssembly() : Assembly(nullptr) {}

private:
    friend base::Ref<const BinaryAssembly> ReadTypes(std::string_view bytes, std::filesystem::path location);

    void SetLocation(std::filesystem::path value);

    text::parsing::AstArena arena;
    std::filesystem::path location;
    std::optional<std::filesystem::file_time_type> lastModifiedDateTime;
    std::optional<uintmax_t> size;
    std::vector<AssemblyName> references;
    std::vector<AssemblyName> forwarded;
    bool hasLoadErrors = false;
    /// It says nothing about types, so it may come later.
    mutable base::AtomicRef<DocumentationFile> documentation;
};

}  // namespace veltramond::languages::dotnet
