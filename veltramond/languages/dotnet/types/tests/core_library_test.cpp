/*
 * Parses the source files that describe the core library and then looks at the model built for
 * them. The first test reports syntax errors by file and line, gathers the names the library
 * declares, and checks base types, return types and parameter types against that set. The second
 * test asks a project's model for the type behind each built-in C# keyword.
 */
#include "veltramond/languages/dotnet/types/core_library.h"

#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"

#include <functional>
#include <gtest/gtest.h>
#include <set>

namespace veltramond::languages::dotnet {
namespace {

// Goes depth first, with the types of a namespace before those of its children. Nested types are
// not visited, so a caller that needs them has to ask each type.
void ForEachType(const NamespaceDefinition& space, const std::function<void(const TypeDefinition&)>& visit) {
    for (const auto* type : space.Types()) visit(*type);
    for (const auto& child : space.Children()) ForEachType(*child, visit);
}

/// Whether a name leads somewhere from a file that imports all of the library.
bool IsKnown(const TypeReference& type, const std::set<std::u16string>& names) {
    // Type parameters, resolved definitions and references built on a type parameter, such as T[],
    // already have their target and need no name.
    if (type.IsTypeParameter() || type.isDefinition || type.stem) return true;
    for (const TypeReference* argument : type.typeArguments)
        if (!IsKnown(*argument, names)) return false;
    // The arguments have been checked by now, so for a name like List<Foo> both Foo and List have
    // to be in the set.
    return names.contains(type.Name());
}

TEST(CoreLibrary, IsSoundCodeThatNamesOnlyItsOwnTypes) {
    auto parser = base::Make<csharp::CSharpParser>();
    for (auto file : base::ResourceNames("languages/dotnet", "types/core_library/")) {
        auto data = ParseText(parser, base::FromUtf8(*base::Resource("languages/dotnet", file)));
        // Lines count from zero in a position, hence the + 1.
        for (const auto& error : data->Errors())
            ADD_FAILURE() << file << ":" << error.positionRange.startPosition.line + 1 << " "
                          << base::ToUtf8(error.description.value_or(u""));
    }
    // The set is filled completely before the first check, because a type may name one that is
    // visited later.
    std::set<std::u16string> names;
    const auto& global = GetCoreLibrary()->GlobalNamespace();
    ForEachType(global, [&](const TypeDefinition& type) {
        names.emplace(type.name);
        for (const auto* nested : type.NestedTypes()) names.emplace(nested->name);
    });
    ForEachType(global, [&](const TypeDefinition& type) {
        // Takes null as well, since a member may have no return type and a parameter no type.
        auto check = [&](const TypeReference* reference) {
            if (reference && !IsKnown(*reference, names))
                ADD_FAILURE() << base::ToUtf8(type.FullName()) << ": " << base::ToUtf8(reference->qualifiedName->ToText());
        };
        for (const auto* baseType : type.BaseTypes()) check(baseType);
        for (const auto* member : type.Members()) {
            check(member->returnType);
            for (const auto& parameter : member->parameters) check(parameter.type);
        }
    });
}

TEST(CoreLibrary, HasATypeBehindEachWord) {
    ProjectAssembly project(true);
    for (auto keyword : {u"bool", u"byte", u"char", u"decimal", u"double", u"float", u"int", u"long", u"nint", u"nuint",
                         u"object", u"sbyte", u"short", u"string", u"uint", u"ulong", u"ushort", u"void"})
        EXPECT_TRUE(project.Model()->CoreLibrary().FindType(CSharpNativeTypes.GetResolvedNativeType(keyword)))
            << base::ToUtf8(keyword);
}

}  // namespace
}  // namespace veltramond::languages::dotnet
