#pragma once

#include "veltramond/languages/python/modules/definitions.h"

#include <optional>
#include <string>
#include <string_view>

/// Cache files: the definitions of one package, so that nobody has to parse it again while its folder is unchanged.
///
///     header, format, version, path, hash code | child packages | modules | types
///
/// Definitions name their types by numbers into the last part. That has built-in types by name and, without a module, the
/// type texts of all others.
namespace veltramond::languages::python {

/// The hash code is that of the folder's contents.
std::string SerializePackage(const PackageDefinition& package, int32_t hashCode);
/// Null for whatever is no whole cache file: anybody may have written it.
base::Ref<const PackageDefinition> DeserializePackage(std::string_view bytes);

struct PackageDefinitionMetadata {
    PythonVersion version;
    std::u16string path;
    int32_t hashCode;
};
/// What a cache file begins with: enough to see whether it is current.
std::optional<PackageDefinitionMetadata> ReadPackageMetadata(std::string_view bytes);

}  // namespace veltramond::languages::python
