/*
 * Turns stub resources into module definitions, and tells which of them each Python version has.
 * The name lists are made once, from the file names and the first line of each stub, and stay
 * sorted because HasBuiltInModule does a binary search in them. GetBuiltInModule parses a stub
 * when it is first asked for, and keeps the result for the rest of the program under its version
 * and name.
 */
#include "veltramond/languages/python/modules/built_in_modules.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/syntax/python_parser.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <vector>

namespace veltramond::languages::python {
namespace {

constexpr std::string_view Library = "languages/python";
constexpr std::string_view Folder = "modules/stubs/";

/// The first line of a stub names the versions that have the module: "# 2", "# 3" or "# 2 3".
bool IsFor(std::string_view stub, PythonVersion version) {
    return stub.substr(0, stub.find('\n')).find(version == PythonVersion::Version2 ? '2' : '3') != stub.npos;
}

std::vector<std::u16string_view> FindNames(PythonVersion version) {
    // The returned views point into this list, so it has to live as long as the program. Sorting
    // it before the versions are picked out leaves each result in order too.
    static std::vector<std::u16string> texts = [] {
        std::vector<std::u16string> names;
        // Cuts off the folder and the three characters of ".py": "modules/stubs/math.py" gives
        // "math".
        for (std::string_view file : base::ResourceNames(Library, Folder))
            names.push_back(base::FromUtf8(file.substr(Folder.size(), file.size() - Folder.size() - 3)));
        std::ranges::sort(names);
        return names;
    }();
    std::vector<std::u16string_view> names;
    for (const auto& name : texts) {
        auto stub = base::Resource(Library, std::string(Folder) + base::ToUtf8(name) + ".py");
        if (stub && IsFor(*stub, version)) names.push_back(name);
    }
    return names;
}

/// The lines that are for the version.
std::u16string TakeLines(std::string_view stub, PythonVersion version) {
    std::string_view otherMark = version == PythonVersion::Version2 ? "  # 3" : "  # 2";
    std::string text;
    for (size_t start = 0; start < stub.size();) {
        size_t end = std::min(stub.find('\n', start), stub.size());
        std::string_view line = stub.substr(start, end - start);
        if (!line.ends_with(otherMark)) text.append(line).append("\n");
        start = end + 1;
    }
    return base::FromUtf8(text);
}

}  // namespace

std::span<const std::u16string_view> BuiltInModuleNames(PythonVersion version) {
    // The version is the index below, so the order here has to follow the values of the
    // enumeration.
    static const std::vector<std::u16string_view> names[] = {FindNames(PythonVersion::Version2),
                                                             FindNames(PythonVersion::Version3)};
    return names[size_t(version)];
}

bool HasBuiltInModule(PythonVersion version, std::u16string_view name) {
    return std::ranges::binary_search(BuiltInModuleNames(version), name);
}

base::Ref<const ModuleDefinition> GetBuiltInModule(PythonVersion version, std::u16string_view name) {
    static std::mutex loading;
    static std::map<std::pair<PythonVersion, std::u16string>, base::Ref<const ModuleDefinition>> modules;
    auto stub = base::Resource(Library, std::string(Folder) + base::ToUtf8(name) + ".py");
    // IsFor is not asked here: a stub whose first line names no version is in neither list, but
    // can still be had by its name.
    if (!stub) return nullptr;
    // Held while parsing, so that two threads never read the same stub twice. Loading must not
    // come back to this function, as the mutex cannot be locked again by its owner.
    std::lock_guard guard(loading);
    auto& module = modules[{version, std::u16string(name)}];
    if (!module) {
        auto data = PythonParser::Parse(PythonVersion::Version3, TakeLines(*stub, version));
        module = ModuleLoader::Load(std::u16string(u"[builtins]/").append(name),
                                    static_cast<const CompilationUnit&>(*data->Ast()));
    }
    return module;
}

}  // namespace veltramond::languages::python
