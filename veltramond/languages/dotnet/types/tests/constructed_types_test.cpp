/*
 * Checks types that are made from other types: generic types with arguments, arrays, pointers and
 * tuples, and also which return expression counts for a lambda. The fixture loads C# code into a
 * project and looks types up in its model, while constructed types go into the fixture's own
 * arena. Results are mostly compared as text through Describe, which shows at once where an
 * argument has taken the place of a parameter.
 */
#include "veltramond/languages/dotnet/types/constructed_types.h"

#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/types/tests/described_definitions.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

class ConstructedTypes : public testing::Test {
protected:
    // The name has to exist, because the result is dereferenced unchecked.
    const TypeDefinition& Find(std::u16string_view name) { return *model->FindType(name); }
    // Loads with different keys add up, so two parts of one partial class can come from two files.
    // Each call replaces the model, so definitions should be looked up after the last one.
    void Load(std::u16string_view code, std::u16string key = u"a.cs") {
        AddCode(project, code, std::move(key));
        model = project.Model();
    }

    ProjectAssembly project{true};
    // Declared after `project`, since members are initialized in this order and this one asks it
    // for a model.
    base::Ref<const ProjectModel> model = project.Model();
    AstArena arena;
};

TEST_F(ConstructedTypes, PutArgumentsInPlaceOfParameters) {
    Load(
        u"partial class Map<K> : Base<K[]> { K key; public void F<T>(T a, Map<K> b, List<K[,]>[] c) { }\n"
        u"class Entry { K key; } }",
        u"1.cs");
    Load(u"partial class Map<K> { K[] keys; Map<Map<K>>.Entry entry; }", u"2.cs");
    const TypeDefinition& text = Find(u"System.String");
    // K becomes an array itself, which shows how ranks combine: C# writes the outer rank first, so
    // `K[]` turns into `String[][,]` and `K[,]` into `String[,][,]`.
    const TypeReference* arguments[] = {&MakeArrayType(arena, text, 2)};
    const auto& map = ConstructType(arena, Find(u"Map`1"), arguments);
    EXPECT_EQ(Describe(map),
              "Map`1 : Base<System.String[][,]>, System.Object\npublic Map<System.String[,]> .ctor()\n"
              "Map<Map<System.String[,]>>.Entry entry\n"
              "public System.Void F<T>(T a, Map<System.String[,]> b, List<System.String[,][,]>[] c)\n"
              "System.String[,] key\nSystem.String[][,] keys");
    // A nested type has no arguments of its own here, but its K is that of the constructed Map and
    // is replaced too.
    EXPECT_EQ(Describe(*map.NestedTypes()[0]->Members().FindFirst(u"key", true)), "System.String[,] key");
    // Replacing T of the method is a separate step after K of the type has been replaced.
    const TypeReference* number[] = {&Find(u"System.Int32")};
    EXPECT_EQ(Describe(ConstructMember(arena, *map.Members().FindFirst(u"F", true), number).parameters[0].type),
              "System.Int32");

    // The same type, however often it is made, and no other.
    EXPECT_TRUE(IsSameType(map, ConstructType(arena, Find(u"Map`1"), arguments)));
    EXPECT_FALSE(IsSameType(map, ConstructType(arena, Find(u"Map`1"), number)));
    // Each part of a partial class counts as the whole type.
    EXPECT_TRUE(IsSameType(*Find(u"Map`1").parts[1], Find(u"Map`1")));
}

/// `class C<T> : C<Pair<T, T>>` has no end.
TEST_F(ConstructedTypes, StopGrowing) {
    Load(u"class Pair<A, B> { } class C<T> : C<Pair<T, T>> { }");
    const TypeReference* arguments[] = {&Find(u"System.Int32")};
    const TypeDefinition* type = &ConstructType(arena, Find(u"C`1"), arguments);
    // Feeds the arguments of the base type back in. Each round would double the text, to 2 to the
    // power of 100 names in the end, so the small size below shows that growth stops.
    for (int i = 0; i < 100; ++i) type = &ConstructType(arena, Find(u"C`1"), type->BaseTypes()[0]->typeArguments);
    EXPECT_LT(Describe(type->BaseTypes()[0]).size(), 5000u);
}

TEST_F(ConstructedTypes, ArraysAndTuplesHaveMembersOfTheirOwn) {
    const TypeDefinition& number = Find(u"System.Int32");
    // With two dimensions the indexer takes two parameters, both called index.
    const auto& array = MakeArrayType(arena, number, 2);
    EXPECT_EQ(Describe(array),
              "System.Int32[,] : System.Array, System.Collections.Generic.IList<System.Int32>, "
              "System.Collections.Generic.ICollection<System.Int32>, System.Collections.Generic.IEnumerable<System.Int32>\n"
              "public System.Int32 Item(System.Int32 index, System.Int32 index)");
    EXPECT_EQ(Describe(&MakePointerType(arena, number)), "System.Int32*");
    const TypeReference* arguments[] = {&number, &Find(u"System.String")};
    // An empty name leaves the element with Item2 alone. The first can be found as count, and its
    // Item1 stays but is hidden.
    const std::u16string_view names[] = {u"count", u""};
    const auto& tuple = MakeTupleType(arena, ConstructType(arena, Find(u"System.ValueTuple`2"), arguments), names);
    EXPECT_EQ(Describe(*tuple.Members().FindFirst(u"count", true)), "public System.Int32 count");
    EXPECT_TRUE(tuple.Members().FindFirst(u"Item2", true));
    EXPECT_TRUE(tuple.Members().FindFirst(u"Item1", true)->isHidden);
}

TEST(Lambdas, GiveBackWhatTheirOwnReturnSays) {
    // A plain expression is its own result, `return null` is passed over for one that tells a
    // type, and returns inside nested lambdas or local functions do not count. An empty text
    // stands for no result.
    const std::pair<std::u16string_view, std::u16string_view> cases[] = {
        {u"x => 1", u"1"},
        {u"x => { if (x) return null; return 2; }", u"2"},
        {u"x => { var f = () => { return 3; }; int g() { return 4; } return 5; }", u"5"},
        {u"x => { }", u""},
    };
    for (const auto& [code, expected] : cases) {
        // `data` owns the tree that `lambda` and `result` point into, so it has to live through
        // the whole round.
        auto data = csharp::CSharpParser::ParseExpression(std::u16string(code));
        const auto* lambda = dynamic_cast<const LambdaExpression*>(data->Ast());
        ASSERT_TRUE(lambda);
        const auto* result = FindReturnExpression(lambda->statements);
        EXPECT_EQ(result ? result->SourceText() : u"", expected) << base::ToUtf8(code);
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
