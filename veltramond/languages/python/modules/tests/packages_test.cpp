/*
 * Follows packages from files on disk to the names that imports offer, and through the cache files
 * between. Tests with a PackageFolder write modules and open documents that import them, partly
 * while those files change. Others build a PackageDefinition by hand, serialize it and read it
 * back, to check what survives and what damaged bytes do.
 */
#include "veltramond/base/files.h"
#include "veltramond/languages/python/modules/module_files.h"
#include "veltramond/languages/python/modules/package_serializer.h"
#include "veltramond/languages/python/modules/tests/package_folder.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

namespace fs = std::filesystem;

// Packages are listed before modules, and `plain` counts as one without an `__init__.py`. A file
// such as not-a-name.py cannot be named in an import and is left out. From `shapes` come the names
// that it imports, `radius` under its alias `r`, then its child modules; `_a` is missing since the
// `__all__` of shapes/all.py does not have it. Behind `as` nothing is offered, for that name is
// new.
TEST(PythonPackages, AreKnownToImports) {
    PackageFolder packages;
    packages.Write("shapes/__init__.py", "from .circles import Circle, radius as r\nfrom .all import *\n");
    packages.Write("shapes/circles.py", "class Circle:\n  def area(self): return 1.5\nradius = 2\n");
    packages.Write("shapes/all.py", "from .circles import *\n_a = 1\nb = ''\n__all__ = ['b', 'Circle']\n");
    packages.Write("plain/inner.py", "import shapes\nc = shapes.Circle().area()\n");
    packages.Write("not-a-name.py", "");
    // The name `way` has two meanings, one of which leads back to itself. The import must still
    // arrive at plain.inner.
    packages.Write("system.py", "if a:\n  import plain.inner as way\nelse:\n  import system.way as way\n");
    packages.Write("typing.py", "class Any: pass\n");
    // A call of `_convert_` brings the names of its source into the module that calls it, so
    // `secure` offers `ONE` without importing it by name.
    packages.Write("secure.py", "import _c\nIntEnum._convert_('A', __name__, lambda name: True, source=_c)\n");
    packages.Write("_c.py", "ONE = 1\n");
    struct {
        std::u16string_view code, names;
    } cases[] = {
        {u"import |", u"plain shapes _c secure system typing "},
        {u"import os, |", u"plain shapes _c secure system typing "},
        {u"from |", u"plain shapes _c secure system typing "},
        {u"import plain.|", u"inner "},
        {u"from shapes import |", u"Circle r b all circles "},
        {u"from shapes import (Circle,\n  |", u"Circle r b all circles "},
        {u"import shapes\nshapes.|", u"Circle r b all circles "},
        {u"import plain.inner as p\np.|", u"c shapes "},
        {u"from shapes.circles import Circle as a\na().|", u"area "},
        {u"from shapes import Circle as |", u""},
        {u"from system.way import |", u"c shapes "},
        {u"import system.way as w\nw.|", u"c shapes "},
        {u"import secure\nsecure.|", u"_c ONE "},
        {u"from typing import Any\na: Any = b()\na.|", u""},
    };
    for (const auto& each : cases) {
        auto text = packages.Open(std::u16string(each.code));
        std::u16string names;
        auto set = text.Resolve();
        for (const auto& result : set->Results()) {
            // Built-in modules are offered by `import |` too. They are left out of the comparison,
            // and the last line of the test asks for `sys` by itself.
            bool isBuiltIn = result.module && result.module->isBuiltin;
            if (!isBuiltIn && !result.name.starts_with(u"__")) names.append(result.name).append(u" ");
        }
        EXPECT_EQ(base::ToUtf8(names), base::ToUtf8(each.names)) << base::ToUtf8(each.code);
    }
    // Goes through the whole chain: `c` is what `area` of the `Circle` that `shapes` imports
    // returns, 1.5, and thus a float.
    EXPECT_TRUE(packages.Open(u"from plain.inner import c\nc.|").Offers(u"is_integer"));
    EXPECT_TRUE(packages.Open(u"import |").Offers(u"sys"));
}

// The comprehension stands for the names that are public by default. So `b` is there, `_d` is
// because the list names it, and `_c` is not.
TEST(PythonPackages, GiveAllNamesWhereTheirListIsComputed) {
    PackageFolder packages;
    packages.Write("a.py", "b = 1\n_c = 2\n_d = 3\n__all__ = ['_d'] + [e for e in dir() if e[0] != '_']\n");
    EXPECT_EQ(packages.Open(u"from a import *\n|").Offered(), "_d b ");
}

TEST(PythonPackages, AreReadAgainWhenTheyChange) {
    PackageFolder packages;
    packages.Write("a.py", "b = 1\n");
    // The folder contains itself through this link, so reading it must notice that or never end.
    fs::create_directory_symlink(packages.root / "lib", packages.root / "lib/loop");
    EXPECT_TRUE(packages.Open(u"import a\na.|").Offers(u"b"));
    fs::path file = packages.repository->CachePath() / base::ToPath(FileBasedPackageRepository::CachedReflectionFileName(
                                                           PythonVersion::Version3, packages.Library()));
    // Opening the unchanged folder again must not write its cache file anew, which the time of the
    // file shows.
    auto time = fs::last_write_time(file);
    packages.Open(u"");
    EXPECT_EQ(fs::last_write_time(file), time);
    EXPECT_EQ(std::distance(fs::directory_iterator(packages.repository->CachePath()), fs::directory_iterator()), 1);
    // Overwriting a file does not change the time of its folder, so the change has to be noticed
    // by the file.
    packages.Write("a.py", "bcd = 1\n");
    EXPECT_TRUE(packages.Open(u"import a\na.|").Offers(u"bcd"));
    // While the project stays open, a new module is there as soon as it has been read.
    auto text = packages.Open(u"import a\na.|");
    // Makes the project use the packages as they are, before there is a new module.
    text.Resolve();
    packages.Write("new.py", "efg = 1\n");
    // Sets the folder's time ahead, so that it differs from the one already known even where the
    // clock is coarse.
    fs::last_write_time(packages.root / "lib", fs::file_time_type::clock::now() + std::chrono::seconds(1));
    text.SetText(u"import new\nnew.|");
    // Who asks meanwhile is told to wait, unless the worker was quicker.
    auto set = text.Resolve();
    bool isThere = std::ranges::any_of(set->Results(), [](const auto& each) { return each.name == u"efg"; });
    // Both outcomes are right: either the worker is done and `efg` is there, or exactly one
    // package is reported as missing. After the wait below only the first will do.
    EXPECT_EQ(set->MissingPackages().size(), isThere ? 0 : 1);
    base::WaitForThreadPool();
    EXPECT_TRUE(text.Offers(u"efg"));
    // What somebody has cut is no cache file, and is written anew.
    base::WriteFileSafely(file, base::ReadFile(file).substr(0, 200));
    // A second repository on the same cache folder has to go by the file, while the first may
    // still know the package.
    auto repository = base::Make<FileBasedPackageRepository>(packages.repository->CachePath());
    EXPECT_FALSE(repository->GetPackageDefinition(PythonVersion::Version3, packages.Library()));
    EXPECT_TRUE(packages.Open(u"import a\na.|").Offers(u"bcd"));
}

TEST(PythonPackages, ComeBackFromTheirFiles) {
    auto data = PythonParser::Parse(PythonVersion::Version3,
                                    uR"(
"""Not a docstring."""
import a.b as c
from d import *
from e import f as g, h
__all__ = ['i']
class I(c.J, k=1):
    """Says ü."""
    class K: pass
    m: int = 1
    @classmethod
    def l(cls, a, *, b=1, **c): return []
def n(*o) -> "I": pass
p = n().q
)");
    auto module = ModuleLoader::Load(u"/m.py", static_cast<const CompilationUnit&>(*data->Ast()));
    PackageDefinition package;
    base::Arena arena;
    package.path = u"/";
    package.childPackages.Add(arena, u"/child");
    package.modules.Add(arena, module.get());
    // Up to here the package points to a module that it does not own, so `module` and `arena` have
    // to live as long as it is used.
    std::string bytes = SerializePackage(package, 42);
    auto read = DeserializePackage(bytes);
    ASSERT_TRUE(read);
    // Writing again what was read must give the same bytes, which covers every part that is
    // written. The checks below make sure that the parts also have the right content, as an error
    // made equally in both directions would pass here.
    EXPECT_EQ(SerializePackage(*read, 42), bytes);
    const auto& type = *read->modules[0]->types[0];
    EXPECT_EQ(type.docstring, u"\"\"\"Says ü.\"\"\"");
    EXPECT_EQ(type.baseTypes[0].text, u"c.J");
    // The bare `*` counts as a parameter: `cls`, `a` and `*` are 0 to 2, so 3 is `b`, optional by
    // its default.
    EXPECT_EQ(type.methods[0]->parameters[3]->kind, ParameterDefinitionKind::Optional);
    // `__all__` is variable 0 and `p` is 1. Its type is kept as the text of the expression, to be
    // resolved later.
    EXPECT_EQ(read->modules[0]->variables[1]->type.text, u"n().q");
    EXPECT_EQ(ReadPackageMetadata(bytes)->hashCode, 42);

    // Whatever a damaged file says, nothing happens but that there is none.
    for (size_t size = 0; size < bytes.size(); ++size) EXPECT_FALSE(DeserializePackage(bytes.substr(0, size)));
    // A changed byte may still give a package that can be read, so nothing is expected of the
    // result. The call just has to return, whichever byte it is.
    for (size_t i = 0; i < bytes.size(); ++i) {
        std::string damaged = bytes;
        damaged[i] = char(0xFF);
        DeserializePackage(damaged);
    }
}

TEST(PythonPackages, KeepWhatPropertiesSayOfThemselves) {
    auto data = PythonParser::Parse(PythonVersion::Version3,
                                    u"class A:\n  b = 1\n  @property\n  def c(self):\n    'How far.'\n    return 1\n");
    auto module = ModuleLoader::Load(u"/m.py", static_cast<const CompilationUnit&>(*data->Ast()));
    PackageDefinition package;
    base::Arena arena;
    package.modules.Add(arena, module.get());
    auto read = DeserializePackage(SerializePackage(package, 0));
    ASSERT_TRUE(read);
    // A property is kept among the fields, in the order of the code: `b` is 0 and `c` is 1. Its
    // docstring keeps the quotes.
    const auto& fields = read->modules[0]->types[0]->fields;
    EXPECT_TRUE(fields[0]->docstring.empty() && fields[1]->docstring == u"'How far.'");
}

TEST(PythonPackages, HaveFilesThatOthersCanRead) {
    std::string bytes = SerializePackage(PackageDefinition(), 0);
    EXPECT_EQ(bytes.size(), 64);
    // Pins the layout, as files already written depend on it. The length 6 is needed because the
    // literal contains zeros; without it the string would end after two characters.
    EXPECT_EQ(bytes.substr(41, 6), std::string("\x1E\x04\0\0\x01\x33", 6));
}

// The first file names its encoding in a comment, so the byte E4 is an ä, and its CR LF becomes
// one newline. The second starts with the mark of UTF-8, which must not show up in the text. The
// third was never written, and asking for it must not fail.
TEST(PythonPackages, TellTheirEncoding) {
    PackageFolder packages;
    packages.Write("a.py", "# -*- coding: latin-1 -*-\r\n\xE4");
    packages.Write("b.py", "\xEF\xBB\xBF\xC3\xA4");
    EXPECT_TRUE(ReadModuleText(packages.Library() + u"/a.py").ends_with(u"-\nä"));
    EXPECT_EQ(ReadModuleText(packages.Library() + u"/b.py"), u"ä");
    EXPECT_EQ(ReadModuleText(packages.Library() + u"/c.py"), u"");
}

}  // namespace
}  // namespace veltramond::languages::python
