/*
 * Tests how parsed C# and VB code becomes type definitions. Code goes into a project through
 * AddCode, and the types of its model are compared as text or looked at field by field. Besides
 * the declared members, the tests cover those that the language adds, the scopes in which names
 * are looked up, and code that is unfinished or nested very deeply.
 */
#include "veltramond/languages/dotnet/types/source_file.h"

#include "veltramond/languages/dotnet/types/constructed_types.h"
#include "veltramond/languages/dotnet/types/tests/described_definitions.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// One piece of C# code and the text that Describe() has to give for it.
struct Case {
    std::u16string_view code;
    /// Of the type C.
    std::string_view expected;
};

TEST(SourceFile, TellsWhatCSharpTypesConsistOf) {
    // Members come sorted by name, whatever their order in the code. Implied ones are listed too:
    // a class without a constructor gets a public one, a static class gets none, and a struct
    // keeps its parameterless one beside those declared. In the record, the X written by hand
    // stays read-only, while Y is made from the parameter and can be set.
    const Case cases[] = {
        {u"class C { }", "C : System.Object\npublic C .ctor()"},
        {u"static class C { public static int Sum<T>(this I<T> items, params T[] more) => 0; }",
         "C : System.Object\npublic static System.Int32 Sum<T>(this I<T> items, params T[] more)"},
        {u"struct C : I { public C(int a) { } }",
         "C : I, System.ValueType\npublic C .ctor(System.Int32 a)\npublic C .ctor()"},
        {u"class C { static C() { } public string A { get; private set; } protected internal int this[int i] => 0; }",
         "C : System.Object\nstatic C .cctor()\npublic C .ctor()\npublic System.String A private set\n"
         "protected internal readonly System.Int32 Item(System.Int32 i)"},
        {u"interface C { void F(out int a, ref B b, string c = null); event H Changed; }",
         "C\npublic abstract event H Changed\npublic abstract System.Void F(out System.Int32 a, ref B b, System.String c?)"},
        {u"enum C : byte { One, Two }", "C : System.Enum\npublic static readonly C One\npublic static readonly C Two"},
        {u"delegate T C<in T>(T a) where T : class;", "C`1 : System.MulticastDelegate\npublic virtual T Invoke(T a)"},
        {u"record C(int X, string Y = null) { public int X { get; } }",
         "C : System.Object\npublic C .ctor(System.Int32 X, System.String Y?)\n"
         "public System.Void Deconstruct(out System.Int32 X, out System.String Y?)\n"
         "public readonly System.Int32 X\npublic System.String Y"},
        {u"class C(int x) { const int Limit = 1; public static C operator -(C a) => a; public int a, b; }",
         "C : System.Object\npublic C .ctor(System.Int32 x)\npublic System.Int32 a\npublic System.Int32 b\n"
         "static System.Int32 Limit\npublic static C op_UnaryNegation(C a)"},
        // What is unfinished loses only what is missing.
        {u"class C { void (; public int A; public x", "C : System.Object\npublic C .ctor()\npublic System.Int32 A"},
    };
    for (const Case& item : cases) {
        // Each case declares a C, so each needs a project of its own.
        ProjectAssembly project(true);
        AddCode(project, item.code);
        auto model = project.Model();
        const auto* type = model->Own().FindType(u"C");
        // The generic delegate is found only under its name with the count of type parameters.
        if (!type) type = model->Own().FindType(u"C`1");
        ASSERT_TRUE(type) << base::ToUtf8(item.code);
        EXPECT_EQ(Describe(*type), item.expected) << base::ToUtf8(item.code);
    }
}

TEST(SourceFile, TellsWhatVBTypesConsistOf) {
    // VB compares names without case, so the lookups below may spell them differently from the
    // code.
    ProjectAssembly project(false);
    AddCode<vb::VBParser>(project,
                          u"Namespace N\n"
                          u"Public Module Tools\nPublic Function Twice(a As Integer) As Integer\nEnd Function\nEnd Module\n"
                          u"Class C(Of T)\nEvent Done(items As t())\nReadOnly Property Size As Integer\nEnd Class\n"
                          u"End Namespace\n");
    auto model = project.Model();
    const auto* tools = model->FindType(u"n.tools");
    ASSERT_TRUE(tools);
    EXPECT_TRUE(tools->isStandardModule);
    EXPECT_EQ(tools->ToString(), u"TypeDefinition[FullName=N.Tools]");
    EXPECT_EQ(tools->Members()[0]->parameters[0].type->ToString(), u"TypeReference[QualifiedName=global::System.Int32]");
    // The global namespace is listed as well, ahead of N, although it has no types.
    auto namespaces = model->Own().Namespaces();
    ASSERT_EQ(namespaces.size(), 2u);
    EXPECT_EQ(namespaces[0]->ToString(), u"NamespaceDefinition[FullName=(global), 0 TypeDeclarations]");
    EXPECT_EQ(namespaces[1]->ToString(), u"NamespaceDefinition[FullName=N, 2 TypeDeclarations]");
    // Members of a module are static without saying so.
    EXPECT_EQ(Describe(*tools), "N.Tools : System.Object\npublic static System.Int32 Twice(System.Int32 a)");
    const auto* type = model->FindType(u"N.C`1");
    ASSERT_TRUE(type);
    auto events = type->Members().Find(u"done", false);
    ASSERT_EQ(events.size(), 1u);
    // An event declared with parameters instead of a delegate type gets a delegate made for it,
    // nested in the class and named after the event. Its Invoke has the parameters of the event.
    const auto* handler = events[0]->returnType->AsDefinition();
    ASSERT_TRUE(handler);
    EXPECT_EQ(Describe(*handler),
              "N.C`1+DoneEventHandler : System.MulticastDelegate\n"
              "public virtual ? Invoke(t[] items)");
    // Without regard to case, the parameter's type is the type parameter of the class.
    EXPECT_EQ(handler->Members()[0]->parameters[0].type->stem, type->typeParameters[0]);
}

TEST(SourceFile, KnowsWhereEachNameIsLookedUp) {
    ProjectAssembly project(true);
    AddCode(project,
            u"global using System.Linq;\nusing X = A.B;\n"
            u"namespace A.B { using static System.Math; class Outer<T> { class Inner<U> : Base<U, T[]> { } } }");
    auto model = project.Model();
    // The global using belongs to the whole project, so it is found on the model. The other two
    // stay in the scopes of their file.
    EXPECT_EQ(model->GlobalImports().size(), 1u);
    const auto* inner = model->FindType(u"A.B.Outer`1+Inner`1");
    ASSERT_TRUE(inner);
    // "namespace A.B" makes one scope for each part: B, whose parent is A, whose parent is the
    // scope of the file. The static using stands in the innermost, the alias X in the outermost.
    const NamespaceScope& scope = *inner->GetNamespaceScope();
    EXPECT_EQ(scope.fullName, u"A.B");
    ASSERT_EQ(scope.imports.size(), 1u);
    EXPECT_TRUE(scope.imports[0].isStatic);
    EXPECT_EQ(scope.parent->name, u"A");
    EXPECT_EQ(scope.parent->parent->aliasedImports[0].alias, u"X");

    const TypeReference& baseType = *inner->BaseTypes()[0];
    EXPECT_EQ(baseType.context, inner);
    // A bare U is the type parameter itself, whereas T[] is a reference of its own that has the T
    // of the outer class as its stem.
    EXPECT_EQ(baseType.typeArguments[0], inner->typeParameters[0]);
    EXPECT_EQ(baseType.typeArguments[1]->stem, inner->declaringType->typeParameters[0]);
    EXPECT_EQ(inner->sourceFileLocations[0].key, u"a.cs");
}

/// Whatever somebody types.
TEST(SourceFile, HasNoDepthThatHarms) {
    // Joins the text to itself count times; a count of 0 gives an empty string.
    auto repeat = [](std::u16string_view text, int count) {
        std::u16string all;
        while (count-- > 0) all += text;
        return all;
    };
    // There is nothing to compare here: the test passes if parsing, building the model and
    // applying suffixes come to an end without exhausting the stack.
    for (const std::u16string& code : {repeat(u"class A { ", 3000), repeat(u"namespace A { ", 3000),
                                       u"namespace " + repeat(u"A.", 20'000) + u"B { class C { } }",
                                       u"class C { " + repeat(u"A<", 3000) + u"int" + repeat(u">", 3000) + u" a; }",
                                       u"class C { int" + repeat(u"[]", 20'000) + u" a; }"}) {
        ProjectAssembly project(true);
        AddCode(project, code);
        auto model = project.Model();
        const auto* type = model->Own().FindType(u"C");
        // Only code that has a C in the global namespace goes on to the last step.
        if (!type) continue;
        AstArena arena;
        // Puts the suffixes of each member's type on C, which for the last code means 20'000 array
        // ranks on one type.
        for (const auto* member : type->Members()) ApplySuffixes(arena, *type, *member->returnType->qualifiedName);
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
