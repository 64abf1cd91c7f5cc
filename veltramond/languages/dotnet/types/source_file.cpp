/*
 * Runs a short-lived loader over the syntax tree and gives it the members key and assemblyName,
 * which live as long as the arena.
 */
#include "veltramond/languages/dotnet/types/source_file.h"

namespace veltramond::languages::dotnet {

SourceFile::SourceFile(std::u16string fileKey, base::Ref<const AssemblyName> name, const CompilationUnit& unit,
                       bool isCaseSensitive)
    : key(std::move(fileKey)), assemblyName(std::move(name)) {
    file = SourceFileLoader(arena, key, *assemblyName, isCaseSensitive).Load(unit);
}

}  // namespace veltramond::languages::dotnet
