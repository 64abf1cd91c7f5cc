/*
 * Tries the parser on real source files. Each one has to parse without errors; then the rest of a
 * line is cut off at a random place, and the names declared behind the cut have to be found again
 * in the damaged text. Empty files, and lines whose loss could change what follows, are left out
 * of the second step.
 */
#include "veltramond/languages/dotnet/csharp/tests/parsed_code.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <random>
#include <set>
#include <vector>

namespace veltramond::languages::csharp {
namespace {

using text::parsing::IAstNode;

/// Some code of today, and what scripts/fetch-csharp-samples.sh has fetched.
std::vector<std::filesystem::path> FindFiles() {
    std::vector<std::filesystem::path> paths;
    // With an error code, a folder that does not exist yields no entries instead of an exception.
    // Both paths are relative, so the working directory decides what is found.
    std::error_code error;
    for (auto folder : {"veltramond/languages/dotnet/csharp/tests/samples", "build/csharp-samples"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
            // One of them holds another language.
            if (entry.path().extension() == ".cs" && entry.path().filename() != "TextCode.cs") paths.push_back(entry.path());
        }
    // Directories come in no fixed order, and all files draw from one random sequence. Sorting
    // gives each file the same cut in every run.
    std::ranges::sort(paths);
    return paths;
}

std::u16string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(file), {});
    std::u16string text = base::FromUtf8(bytes);
    if (text.starts_with(u'\uFEFF')) text.erase(0, 1);
    std::erase(text, u'\r');
    return text;
}

/// What is declared at an offset or behind it.
std::set<std::u16string> FindNamesFrom(const IAstNode& root, int32_t offset) {
    std::set<std::u16string> names;
    // An explicit stack instead of recursion, so deep trees do no harm.
    std::vector<const IAstNode*> open = {&root};
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        const auto* name = NameOfDeclaration(*node);
        // A name without an offset counts as -1 and is left out.
        if (name && name->StartOffset().value_or(-1) >= offset) names.emplace(name->text);
        node->ForEachChild([&open](const IAstNode& child) {
            open.push_back(&child);
            return true;
        });
    }
    return names;
}

/// Comments, texts over several lines and directives that have lost their end take what comes behind them.
bool CanLoseEnd(std::u16string_view line) {
    return line.find(u"*/") == line.npos && line.find(u"@\"") == line.npos && line.find(u'#') == line.npos;
}

TEST(RealFiles, AreValidAndKeepTheirMembersWhenALineIsUnfinished) {
    auto paths = FindFiles();
    EXPECT_FALSE(paths.empty());
    std::minstd_rand random(1);
    for (const auto& path : paths) {
        std::u16string text = ReadText(path);
        auto data = Parse(text);
        EXPECT_EQ(DescribeErrors(*data), "") << path;
        if (text.empty()) continue;
        size_t start = random() % text.size();
        // For "ab\ncd\n" and start 4, end is 5 and line is 3, so only "d" is erased.
        size_t end = std::min(text.find(u'\n', start), text.size()), line = text.rfind(u'\n', start) + 1;
        if (!CanLoseEnd(text.substr(line, end - line))) continue;
        std::u16string rest = text;
        rest.erase(start, end - start);
        // What stood at end in the old text stands at start in the shortened one.
        auto names = FindNamesFrom(*data->Ast(), int32_t(end)), kept = FindNamesFrom(*Parse(rest)->Ast(), int32_t(start));
        for (const auto& name : names)
            EXPECT_TRUE(kept.contains(name)) << base::ToUtf8(name) << " in " << path << " without the end of line "
                                             << std::ranges::count(text.substr(0, start), u'\n') + 1;
    }
}

}  // namespace
}  // namespace veltramond::languages::csharp
