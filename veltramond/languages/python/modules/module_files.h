#pragma once

#include "veltramond/languages/python/syntax/python_version.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Packages and modules as they lie on disk. What cannot be read is not there.
namespace veltramond::languages::python {

/// Whether a file name is that of a module. `__init__.py` is one only for whoever reads a package.
bool IsModuleFile(std::u16string_view fileName, bool allowInitModule);
/// Whether a folder can be imported. Version 3 takes any folder whose name can be written.
bool IsPackageFolder(std::u16string_view path, PythonVersion version);

struct PackageContents {
    /// Paths, sorted.
    std::vector<std::u16string> packages;
    struct Module {
        std::u16string path;
        /// In ticks of 100 ns since the year 1.
        int64_t time;
        int64_t size;
    };
    /// Sorted; with `__init__.py`.
    std::vector<Module> modules;

    /// Another one when anything in the folder has changed. It is the same in every process.
    int32_t HashCode() const;
};
PackageContents ListPackage(std::u16string_view path, PythonVersion version);

/// The text of a module, in the encoding that it names itself. Empty for a file that cannot be read.
std::u16string ReadModuleText(std::u16string_view path);

/// The same for the same text in every process.
int32_t StableHash(std::u16string_view text);

}  // namespace veltramond::languages::python
