#include "veltramond/base/files.h"
#include "veltramond/languages/python/modules/file_based_package_repository.h"
#include "veltramond/languages/python/modules/module_files.h"
#include "veltramond/languages/python/modules/tests/modules_fixture.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <random>
#include <unistd.h>
#include <vector>

namespace veltramond::languages::python {
namespace {

namespace fs = std::filesystem;

/// The folder of today's standard library; empty where there is none.
fs::path FindLibrary() {
    std::vector<fs::path> roots{"/usr/lib/python3.13"};
    if (const char* home = getenv("HOME")) {
        std::error_code error;
        for (const auto& version : fs::directory_iterator(fs::path(home) / ".pyenv/versions", error))
            if (version.path().filename().string().starts_with("3.13")) roots.push_back(version.path() / "lib/python3.13");
    }
    for (const auto& root : roots)
        if (fs::exists(root / "os.py")) return root;
    return {};
}

/// The names behind dots, but for those in texts and comments.
std::vector<text::TextRange> FindMembers(const base::Ref<text::TextSnapshot>& snapshot) {
    std::vector<text::TextRange> names;
    text::TextSnapshotReader reader(snapshot, 0);
    bool isBehindDot = false;
    while (!reader.IsAtSnapshotEnd()) {
        auto token = reader.ReadToken();
        if (!token) break;
        auto isCode = [&] {
            auto context = CreateContext({snapshot, token->StartOffset()}, PythonContextKind::SelfAndSiblings);
            return context->location == PythonContextLocation::Code;
        };
        if (isBehindDot && token->Id() == PythonTokenId::Identifier && isCode()) names.push_back(token->TextRange());
        isBehindDot = token->Id() == PythonTokenId::Dot;
    }
    return names;
}

TEST(PythonLibrary, NamesBehindDotsAreOffered) {
    fs::path library = FindLibrary();
    if (library.empty()) GTEST_SKIP() << "There is no Python 3.13.";
    ProjectText text(u"");
    text.project->AddSearchPath(base::FromPath(library));
    auto cache = fs::temp_directory_path() / ("veltramond-python-library-" + std::to_string(getpid()));
    auto repository = base::Make<FileBasedPackageRepository>(cache);
    AmbientPackageRepositoryProvider::SetRepository(repository);
    std::vector<std::u16string> folders{base::FromPath(library)}, files;
    for (size_t i = 0; i < folders.size(); ++i) {
        repository->UpdatePackageCacheFile(PythonVersion::Version3, folders[i]);
        auto contents = ListPackage(folders[i], PythonVersion::Version3);
        for (const auto& child : contents.packages)
            if (!child.ends_with(u"/test") && !child.ends_with(u"/idlelib")) folders.push_back(child);
        for (const auto& file : contents.modules) files.push_back(file.path);
    }

    std::minstd_rand random(7);
    int placeCount = 0, listCount = 0, foundCount = 0;
    std::string missing;
    while (placeCount < 1000) {
        const auto& file = files[random() % files.size()];
        text.document->SetFileName(file);
        text.SetText(ReadModuleText(file));
        auto snapshot = text.document->CurrentSnapshot();
        auto names = FindMembers(snapshot);
        std::ranges::shuffle(names, random);
        names.resize(std::min<size_t>(names.size(), 10));
        for (const auto& range : names) {
            ++placeCount;
            text.caret = range.startOffset;
            std::u16string name = snapshot->GetSubstring(range);
            if (text.Resolve()->Results().empty()) continue;
            ++listCount;
            text.Offers(name) ? void(++foundCount)
                              : void(missing += base::ToUtf8(std::u16string(NameOfPath(file)) + u"." + name) + " ");
        }
    }
    AmbientPackageRepositoryProvider::SetRepository(nullptr);
    fs::remove_all(cache);
    RecordProperty("lists", listCount);
    RecordProperty("lists with the name", foundCount);
    // Nobody can know of every parameter what it will be.
    EXPECT_GT(listCount, 780);
    EXPECT_GT(foundCount, listCount * 97 / 100) << missing;
}

}  // namespace
}  // namespace veltramond::languages::python
