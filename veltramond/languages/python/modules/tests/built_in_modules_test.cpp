/*
 * Checks the declarations that stand in for Python's built-in modules. Each module listed for a
 * version is loaded through GetBuiltInModule, and its stub text is then parsed once more by
 * itself, so that a syntax error shows up with its line. The second test makes sure that the two
 * versions do not share names or parameters they should not.
 */
#include "veltramond/languages/python/modules/built_in_modules.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/python_parser.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

TEST(PythonBuiltIns, HaveSoundDeclarations) {
    for (auto version : {PythonVersion::Version2, PythonVersion::Version3}) {
        for (auto name : BuiltInModuleNames(version)) {
            SCOPED_TRACE(base::ToUtf8(name));
            auto module = GetBuiltInModule(version, name);
            EXPECT_FALSE(module->types.empty() && module->functions.empty() && module->variables.empty() &&
                         module->imports.empty());
            auto stub = base::Resource("languages/python", "modules/stubs/" + base::ToUtf8(name) + ".py");
            // The path holds no version, so both rounds read the same stub for a name, with the
            // syntax of Python 3.
            auto data = PythonParser::Parse(PythonVersion::Version3, base::FromUtf8(*stub));
            for (const auto& error : data->Errors())
                ADD_FAILURE() << error.positionRange.startPosition.line + 1 << " " << base::ToUtf8(*error.description);
        }
    }
}

TEST(PythonBuiltIns, AreThoseOfTheVersion) {
    EXPECT_TRUE(HasBuiltInModule(PythonVersion::Version2, u"thread"));
    EXPECT_FALSE(HasBuiltInModule(PythonVersion::Version3, u"thread"));
    EXPECT_FALSE(HasBuiltInModule(PythonVersion::Version3, u"unnamed"));
    auto sortOf = [](PythonVersion version) {
        const auto* list = FindByName(GetBuiltInModule(version, u"builtins")->types, u"list");
        // Index 1 is the parameter behind self. Python 2 lets `cmp` come there; in Python 3 `sort`
        // takes only keywords.
        return FindByName(list->methods, u"sort")->parameters[1]->name;
    };
    EXPECT_EQ(sortOf(PythonVersion::Version2), u"cmp");
    EXPECT_EQ(sortOf(PythonVersion::Version3), u"");
}

}  // namespace
}  // namespace veltramond::languages::python
