/*
 * Measures how often completion offers the name that real code has at a place. The fixture reads
 * the Python 3.13 library, or further sources, through a package cache kept in a temporary folder
 * and collects the module files. Each test then draws files and places with a fixed seed until it
 * has about a thousand, puts the caret there and asks the document for its list. What counts is a
 * share of hits, not each place, as some types cannot be known.
 */
#include "veltramond/base/files.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/languages/python/modules/file_based_package_repository.h"
#include "veltramond/languages/python/modules/module_files.h"
#include "veltramond/languages/python/modules/tests/modules_fixture.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <cstdio>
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
        // With the error code a missing folder gives an empty range here instead of an exception.
        std::error_code error;
        for (const auto& version : fs::directory_iterator(fs::path(home) / ".pyenv/versions", error))
            if (version.path().filename().string().starts_with("3.13")) roots.push_back(version.path() / "lib/python3.13");
    }
    // The first root with an os.py wins, so the system's library goes before those of pyenv.
    for (const auto& root : roots)
        if (fs::exists(root / "os.py")) return root;
    return {};
}

/// The names behind such tokens, but for those in texts and comments.
std::vector<text::TextRange> FindNames(const base::Ref<text::TextSnapshot>& snapshot, std::vector<int32_t> tokenIds) {
    std::vector<text::TextRange> names;
    text::TextSnapshotReader reader(snapshot, 0);
    // Whether the last token, leaving out whitespace, was one of tokenIds. In `a.b = c.d` the
    // token Dot gives `b` and `d`, while OperatorAssignment gives `c`.
    bool isBehindToken = false;
    while (!reader.IsAtSnapshotEnd()) {
        auto token = reader.ReadToken();
        if (!token) break;
        auto isCode = [&] {
            auto context = CreateContext({snapshot, token->StartOffset()}, PythonContextKind::SelfAndSiblings);
            return context->location == PythonContextLocation::Code;
        };
        // Goes on without touching isBehindToken, or `return x` would lose its name at the blank.
        if (token->Id() == PythonTokenId::Whitespace) continue;
        // isCode comes last because it creates a whole context; this way that happens just for
        // identifiers behind a wanted token.
        if (isBehindToken && token->Id() == PythonTokenId::Identifier && isCode()) names.push_back(token->TextRange());
        isBehindToken = std::ranges::find(tokenIds, token->Id()) != tokenIds.end();
    }
    return names;
}

/// The standard library, or the folder that PYTHON_SOURCES names, with all modules read.
class PythonLibraryNames : public testing::Test {
protected:
    void SetUp() override {
        fs::path library = FindLibrary();
        if (library.empty()) GTEST_SKIP() << "There is no Python 3.13.";
        AmbientPackageRepositoryProvider::SetRepository(repository);
        // The library is read even if PYTHON_SOURCES is set. It stays a search path, so that
        // imports of those sources can find it, but its files are cleared from the list that the
        // tests draw from.
        Read(base::FromPath(library));
        const char* sources = getenv("PYTHON_SOURCES");
        if (!sources) return;
        files.clear();
        Read(base::FromPath(sources));
    }
    void TearDown() override {
        // Work in the pool has to end before the repository is withdrawn and its cache folder
        // deleted.
        base::WaitForThreadPool();
        AmbientPackageRepositoryProvider::SetRepository(nullptr);
        fs::remove_all(cache);
    }
    void Read(std::u16string folder) {
        text.project->AddSearchPath(folder);
        std::vector<std::u16string> folders{std::move(folder)};
        // The list grows while it is walked, so the loop goes by index: push_back may move the
        // elements. A package that is left out below takes all packages inside it along.
        for (size_t i = 0; i < folders.size(); ++i) {
            repository->UpdatePackageCacheFile(PythonVersion::Version3, folders[i]);
            auto contents = ListPackage(folders[i], PythonVersion::Version3);
            for (const auto& child : contents.packages)
                if (!child.ends_with(u"/test") && !child.ends_with(u"/idlelib")) folders.push_back(child);
            for (const auto& file : contents.modules) files.push_back(file.path);
        }
    }

    ProjectText text{u""};
    fs::path cache = fs::temp_directory_path() / ("veltramond-python-library-" + std::to_string(getpid()));
    // Is made from `cache`, which therefore has to be declared before it.
    base::Ref<FileBasedPackageRepository> repository = base::Make<FileBasedPackageRepository>(cache);
    std::vector<std::u16string> files;
};

TEST_F(PythonLibraryNames, NamesAreOfferedAtTheEndOfALine) {
    std::minstd_rand random(7);
    int placeCount = 0, foundCount = 0;
    std::string missing;
    // A file adds at most ten places, so that no long file dominates. The last one may carry the
    // count a little past 1000, up to 1009.
    while (placeCount < 1000) {
        const auto& file = files[random() % files.size()];
        std::u16string code = ReadModuleText(file);
        text.document->SetFileName(file);
        text.document->SetText(code);
        auto names =
            FindNames(text.document->CurrentSnapshot(), {PythonTokenId::KeywordReturn, PythonTokenId::OperatorAssignment,
                                                         PythonTokenId::KeywordIf, PythonTokenId::KeywordAnd});
        std::ranges::shuffle(names, random);
        names.resize(std::min<size_t>(names.size(), 10));
        for (const auto& range : names) {
            ++placeCount;
            // Somebody has come so far.
            std::u16string rest = code;
            size_t start = size_t(range.startOffset);
            // Cuts from the name to the end of its line and keeps the newline. In `x = abc + 1`
            // the name starts at 4 and the newline is at 11, so seven characters go and `x = `
            // stays. In a last line without a newline find gives npos, and the size of the text
            // takes its place.
            text.document->SetText(rest.erase(start, std::min(rest.find(u'\n', start), rest.size()) - start));
            text.caret = range.startOffset;
            std::u16string name = code.substr(start, size_t(range.Length()));
            // Both branches are cast to void since a count and a string have no common type.
            text.Offers(name) ? void(++foundCount)
                              : void(missing += base::ToUtf8(std::u16string(NameOfPath(file)) + u"." + name) + " ");
        }
    }
    RecordProperty("lists with the name", foundCount);
    if (getenv("PYTHON_SOURCES")) std::puts(("Not offered: " + missing).c_str());
    // Of 1000 places 990 are not enough; it takes 991.
    EXPECT_GT(foundCount, placeCount * 99 / 100) << missing;
}

TEST_F(PythonLibraryNames, NamesBehindDotsAreOffered) {
    std::minstd_rand random(7);
    int placeCount = 0, listCount = 0, foundCount = 0;
    std::string missing;
    while (placeCount < 1000) {
        const auto& file = files[random() % files.size()];
        text.document->SetFileName(file);
        text.document->SetText(ReadModuleText(file));
        auto snapshot = text.document->CurrentSnapshot();
        auto names = FindNames(snapshot, {PythonTokenId::Dot});
        std::ranges::shuffle(names, random);
        names.resize(std::min<size_t>(names.size(), 10));
        for (const auto& range : names) {
            ++placeCount;
            // Unlike in the test above, the text stays whole: the caret stands between the dot and
            // the name that is already there.
            text.caret = range.startOffset;
            std::u16string name = snapshot->GetSubstring(range);
            // A place without a list is no wrong answer. It is missing from listCount, which has a
            // lower bound of its own below.
            if (text.Resolve()->Results().empty()) continue;
            ++listCount;
            text.Offers(name) ? void(++foundCount)
                              : void(missing += base::ToUtf8(std::u16string(NameOfPath(file)) + u"." + name) + " ");
        }
    }
    RecordProperty("lists", listCount);
    RecordProperty("lists with the name", foundCount);
    if (getenv("PYTHON_SOURCES")) {
        // Programs need libraries that may not be here.
        std::puts(("Not offered: " + missing).c_str());
        return;
    }
    // Nobody can know of every parameter what it will be.
    EXPECT_GT(listCount, 780);
    // Measured against the lists, not the places: with 800 lists at least 777 must have the name.
    EXPECT_GT(foundCount, listCount * 97 / 100) << missing;
}

}  // namespace
}  // namespace veltramond::languages::python
