/*
 * Resolves the variables of a small C# method against a real library and compares all their types
 * in one string. The code is parsed, added to a project beside the assembly, and resolved on the
 * model made from both. A walk over the syntax tree then asks for the type of each initializer.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

/// Each variable's initializer goes through types of the assembly, which name those of a core library that is not there.
TEST(TypeResolver, FindsItsWayThroughRealAssemblies) {
    auto paths = FindRealAssemblies();
    auto path = std::ranges::find(paths, "Newtonsoft.Json.dll", [](const auto& file) { return file.filename(); });
    // This leaves the test, so the iterator is dereferenced below only when the file was found.
    if (path == paths.end()) GTEST_SKIP() << "The tests of the types say how to fetch them.";
    std::u16string code =
        u"using System.Linq; using Newtonsoft.Json; using Newtonsoft.Json.Linq; class C { void M() {"
        u"var text = JsonConvert.SerializeObject(1);"
        u"var token = JObject.Parse(text)[\"a\"];"
        u"var names = JObject.Parse(text).Properties().Select(p => p.Name);"
        u"var number = token.Value<int>();"
        u"var settings = new JsonSerializerSettings { Formatting = Formatting.Indented }.Formatting;"
        u"} }";
    auto data = ParseText(base::Make<csharp::CSharpParser>(), code);
    ProjectAssembly project(true);
    project.AddReference(base::Ref<const Assembly>(BinaryAssembly::Load(*path)));
    project.AddSourceFile(u"a", static_cast<const CompilationUnit&>(*data->Ast()));
    auto model = project.Model();
    AstArena arena;
    TypeResolver types(*model, CSharpResolverRules, arena);
    // The key is the one that the source file was added under, which ties this tree to its types
    // in the model.
    CodeResolver resolver(types, u"a");
    std::string found;
    std::vector<const IAstNode*> open = {data->Ast()};
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        if (const auto* variable = dynamic_cast<const VariableDeclarator*>(node)) {
            const TypeDefinition* type = resolver.TypeOf(variable->initializer);
            // An unknown type is written as `?`, so that a failure shows in the comparison beside
            // the types that were found.
            found += base::ToUtf8(variable->name->text) + ": " + (type ? base::ToUtf8(type->FullName()) : "?") + "\n";
        }
        auto children = node->Children();
        // The children go on the stack in reverse, so the first is popped first. The variables
        // thus come in source order, which the expected text relies on.
        open.insert(open.end(), children.rbegin(), children.rend());
    }
    EXPECT_EQ(found,
              "text: System.String\ntoken: Newtonsoft.Json.Linq.JToken\nnames: System.Collections.Generic.IEnumerable`1\n"
              "number: System.Int32\nsettings: Newtonsoft.Json.Formatting\n");
}

}  // namespace
}  // namespace veltramond::languages::dotnet
