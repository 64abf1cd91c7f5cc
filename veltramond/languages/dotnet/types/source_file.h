#pragma once

#include "veltramond/base/object.h"
#include "veltramond/languages/dotnet/types/source_file_loader.h"
#include "veltramond/text/parsing/ast_arena.h"

#include <string>
#include <vector>

namespace veltramond::languages::dotnet {

/// What a file of a project declares. It holds nothing of the syntax tree that it was read from.
class SourceFile final : public base::Object {
public:
    /// The key tells the files of a project apart: mostly its path. The name of the assembly lives as long as the file.
    SourceFile(std::u16string key, base::Ref<const AssemblyName> assemblyName, const CompilationUnit& unit,
               bool isCaseSensitive);

    const std::u16string& Key() const { return key; }
    /// All of them, each behind those that are nested in it.
    const std::vector<const TypeDefinition*>& TypeDefinitions() const { return file.types; }
    /// The file itself, with the directives at its beginning.
    const NamespaceScope& Scope() const { return *file.scope; }
    /// Its directives that hold for all files.
    const std::vector<Import>& GlobalImports() const { return file.globalImports; }

private:
    std::u16string key;
    base::Ref<const AssemblyName> assemblyName;
    text::parsing::AstArena arena;
    SourceFileLoader::File file;
};

}  // namespace veltramond::languages::dotnet
