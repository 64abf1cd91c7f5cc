/*
 * Gives a test packages on disk and a repository that reads them. Modules are written first; Open
 * then yields a document whose project searches them. The repository is set for the whole process
 * and the folder is named after the process, so only one PackageFolder may live at a time.
 */
#pragma once

#include "veltramond/base/files.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/languages/python/modules/file_based_package_repository.h"
#include "veltramond/languages/python/modules/tests/modules_fixture.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <unistd.h>

namespace veltramond::languages::python {

/// A folder with modules, one with cache files, and the repository that knows both.
struct PackageFolder {
    PackageFolder() {
        std::filesystem::create_directories(root / "lib");
        AmbientPackageRepositoryProvider::SetRepository(repository);
    }
    ~PackageFolder() {
        // Work that still runs may need the repository and the files, so both go after it.
        base::WaitForThreadPool();
        AmbientPackageRepositoryProvider::SetRepository(nullptr);
        std::filesystem::remove_all(root);
    }
    void Write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories((root / "lib" / name).parent_path());
        // Binary, so that line ends and bytes of other encodings arrive as written.
        std::ofstream(root / "lib" / name, std::ios::binary) << text;
    }
    std::u16string Library() const { return base::FromPath(root / "lib"); }
    ProjectText Open(std::u16string code) const {
        ProjectText text(u"");
        text.project->AddSearchPath(Library());
        // Lets the pool finish with the new search path before the text is set, so the first
        // question finds the packages read.
        base::WaitForThreadPool();
        text.SetText(std::move(code));
        return text;
    }

    std::filesystem::path root = std::filesystem::temp_directory_path() / ("veltramond-python-" + std::to_string(getpid()));
    // Uses `root`, which must stay declared before it.
    base::Ref<FileBasedPackageRepository> repository = base::Make<FileBasedPackageRepository>(root / "cache");
};

}  // namespace veltramond::languages::python
