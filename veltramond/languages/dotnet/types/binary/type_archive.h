#pragma once

#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

/// All that is known of an assembly, as a cache keeps it.
std::string WriteTypes(const BinaryAssembly& assembly);
/// Null when the bytes are damaged.
base::Ref<const BinaryAssembly> ReadTypes(std::string_view bytes, std::filesystem::path location);

}  // namespace veltramond::languages::dotnet
