/*
 * Tests what surrounds a project: its files, references, open documents, the assemblies it can
 * refer to and their documentation. Most tests put code or files in, take a model from
 * Project::Model() and compare it with a short description. A model is a snapshot, so it has to be
 * asked for again after a change. Tests that touch the disk write to the temporary folder and wait
 * for the thread pool before they look at the result of background work.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/types/assembly_repository.h"
#include "veltramond/languages/dotnet/types/documentation.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/languages/dotnet/types/tests/described_definitions.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"
#include "veltramond/text/model/code_document.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

// Lists full names, each with a space after it, first those of the namespace itself and then those
// of its children. Nested types are left out.
std::string DescribeNamespaces(const NamespaceDefinition& space) {
    std::string text;
    for (const auto* type : space.Types()) text += base::ToUtf8(type->FullName()) + " ";
    for (const auto& child : space.Children()) text += DescribeNamespaces(*child);
    return text;
}
// Own() leaves out what comes from references and the core library, so the text holds just the
// project's types.
std::string DescribeTypes(const ProjectAssembly& project) {
    return DescribeNamespaces(project.Model()->Own().GlobalNamespace());
}

// Follows one project while files are added, replaced and removed. The parts of a partial type are
// joined, and a file that goes takes its part with it.
TEST(ProjectAssembly, HasTheTypesOfItsFilesAsTheyAreNow) {
    ProjectAssembly project(true);
    AddCode(project, u"namespace A.B { partial class C { int a; class N { int x; } } class D { } }", u"1.cs");
    // Kept until the end of the test, to show that later changes do not reach a model already
    // handed out.
    auto before = project.Model();
    AddCode(project,
            u"namespace A.B { public partial class C : E { int b; class N { int y; } } class C<T> { } } namespace F { class "
            u"G { } }",
            u"2.cs");
    // The order goes by name and not by file: C`1 from the second file stands between C and D from
    // the first.
    EXPECT_EQ(DescribeTypes(project), "A.B.C A.B.C`1 A.B.D F.G ");
    const auto* merged = project.Model()->FindType(u"A.B.C");
    // The joined type has the fields of both parts but one implicit constructor. Its access comes
    // from the part that states one.
    EXPECT_EQ(Describe(*merged), "A.B.C : E, System.Object\npublic A.B.C .ctor()\nSystem.Int32 a\nSystem.Int32 b");
    EXPECT_EQ(merged->access, Access::Public);
    // The two parts of N are joined as well: x, y and one constructor make 3.
    EXPECT_EQ(merged->NestedTypes()[0]->Members().size(), 3u);

    // The same key takes the place of the former file, and namespaces go with their last type.
    AddCode(project, u"namespace A { class H { } }", u"2.cs");
    // C now lacks the part from 2.cs, and both C`1 and the namespace F are gone.
    EXPECT_EQ(DescribeTypes(project), "A.H A.B.C A.B.D ");
    project.RemoveSourceFile(u"1.cs");
    EXPECT_EQ(DescribeTypes(project), "A.H ");
    // Whoever has begun with a model keeps it.
    EXPECT_EQ(DescribeNamespaces(before->Own().GlobalNamespace()), "A.B.C A.B.D ");
}

TEST(ProjectAssembly, JoinsPartsAsItsLanguageComparesNames) {
    // With case, these are two types, and "A" sorts before "a". Without case, namespace and type
    // fall together and keep the spelling of the file added first, a.b.Foo.
    for (bool isCaseSensitive : {true, false}) {
        ProjectAssembly project(isCaseSensitive);
        AddCode(project, u"namespace a.b { class Foo { } }", u"1");
        AddCode(project, u"namespace A.B { class foo { } }", u"2");
        EXPECT_EQ(DescribeTypes(project), isCaseSensitive ? "A.B.foo a.b.Foo " : "a.b.Foo ");
    }
}

TEST(ProjectAssembly, SeesOtherProjectsAsTheyAreNow) {
    auto library = base::Make<ProjectAssembly>(true, u"Library"), program = base::Make<ProjectAssembly>(false);
    // The two projects refer to each other, so building a model has to cope with a circle.
    program->AddReference(library);
    library->AddReference(program);
    AddCode(*program, u"class Program { }");
    EXPECT_FALSE(program->Model()->FindType(u"Tool"));
    AddCode(*library, u"class Tool { }");
    // Nothing was changed in the program itself, yet its next model sees the type added to the
    // library.
    EXPECT_TRUE(program->Model()->FindType(u"Tool"));
    // The name differs in case from "Library" and still finds the reference.
    program->RemoveReference(u"library");
    EXPECT_FALSE(program->Model()->FindType(u"Tool"));
}

TEST(ProjectFiles, FollowOpenDocuments) {
    auto language = base::Make<csharp::CSharpSyntaxLanguage>();
    auto files = ProjectFiles::Register(*language, base::Make<csharp::CSharpParser>(), true);
    const auto& project = *files->Project();
    auto path = std::filesystem::temp_directory_path() / "veltramond-project-files.cs";
    base::WriteFileSafely(path, "class OnDisk { }");
    // The file is read in the background, so the test waits for it.
    files->AddFile(path).Wait();
    EXPECT_EQ(DescribeTypes(project), "OnDisk ");

    auto document = base::Make<text::CodeDocument>();
    document->SetLanguage(language);
    document->SetText(u"class New { }");
    // A document without a file name is part of the project too, beside the file on disk.
    EXPECT_EQ(DescribeTypes(project), "New OnDisk ");
    document->SetFileName(base::FromPath(path));
    // With the path of the file, the text of the document takes the place of what is on disk.
    EXPECT_EQ(DescribeTypes(project), "New ");
    document->SetText(u"class Newer { }");
    EXPECT_EQ(DescribeTypes(project), "Newer ");
    // Behind the closed document stands its file.
    document.reset();
    // Closing the document makes the project read the file again on the thread pool.
    base::WaitForThreadPool();
    EXPECT_EQ(DescribeTypes(project), "OnDisk ");
    // Without a file, nothing does.
    document = base::Make<text::CodeDocument>();
    document->SetLanguage(language);
    document->SetFileName(base::FromPath(path));
    document->SetText(u"class Newest { }");
    // The file goes while the document is still open, so there is nothing to read once it closes.
    std::filesystem::remove(path);
    document.reset();
    base::WaitForThreadPool();
    EXPECT_EQ(DescribeTypes(project), "");
}

TEST(AssemblyRepository, FindsAssembliesWithTheirDocumentation) {
    auto paths = FindRealAssemblies();
    auto real = std::ranges::find(paths, "Newtonsoft.Json.dll", [](const auto& path) { return path.filename(); });
    // The real assemblies are fetched separately, so a machine without them skips the test.
    if (real == paths.end()) GTEST_SKIP() << "veltramond/languages/dotnet/types/tests/fetch-assemblies.sh fetches them.";
    auto folder = std::filesystem::temp_directory_path() / "veltramond-assemblies";
    std::filesystem::create_directories(folder);
    // The copy has other case in name and extension, and the search has to find it all the same.
    // Overwriting lets the test run again if an earlier run stopped before it removed the folder.
    std::filesystem::copy_file(*real, folder / "newtonsoft.json.DLL", std::filesystem::copy_options::overwrite_existing);
    // A file with the right extension but no assembly inside must count as not found, without an
    // exception.
    base::WriteFileSafely(folder / "Other.dll", "no assembly");
    base::WriteFileSafely(
        folder / "newtonsoft.json.xml",
        "<doc><members>\n<member name=\"T:Newtonsoft.Json.JsonConvert\"><summary>\n Ü <b>c</b> "
        "</summary></member><member name=\"M:Newtonsoft.Json.Linq.JArray.Add(Newtonsoft.Json.Linq.JToken)\">"
        "<param name=\"item\">The item.</param></member></members></doc>");

    // The first folder does not exist, and the search has to go on to the second.
    auto repository = base::Make<AssemblyRepository>(std::vector<std::filesystem::path>{"/missing", folder});
    auto assembly = repository->Find(u"Newtonsoft.Json, Version=6.0.0.0, Culture=neutral");
    ASSERT_TRUE(assembly);
    // The short name in other case leads to the same assembly as the full name.
    EXPECT_EQ(repository->Find(u"newtonsoft.json"), assembly);
    EXPECT_FALSE(repository->Find(u"Other"));
    EXPECT_FALSE(repository->Find(u"Missing"));

    ProjectAssembly project(true);
    EXPECT_TRUE(project.AddReference(assembly));
    // A reference that the project already has is refused with false.
    EXPECT_FALSE(project.AddReference(assembly));
    base::WaitForThreadPool();
    auto model = project.Model();
    // White space around the summary is cut off, while the markup inside stays as text.
    EXPECT_EQ(FindDocumentation(*model, *model->FindType(u"Newtonsoft.Json.JsonConvert"))->Summary(), u"Ü <b>c</b>");
    // The member is found in the XML by a key with its parameter types, so the method taking a
    // JToken has to be matched by its signature.
    const auto* add = model->FindType(u"Newtonsoft.Json.Linq.JArray")->Members().FindFirst(u"Add", true);
    ASSERT_TRUE(FindDocumentation(*model, *add));
    EXPECT_EQ(FindDocumentation(*model, *add)->Parameter(u"item"), u"The item.");
    std::filesystem::remove_all(folder);
}

TEST(Documentation, HasAKeyForEachMember) {
    ProjectAssembly project(true);
    AddCode(project,
            u"namespace N { class Map<K> { static Map() { } public Map(int a) { } int this[K key] => 0; event H E; int f;\n"
            u"class Inner<V> { void Convert<T>(T[] a, ref K b, List<V> c, out int[][,] d, Map<int>.Inner<T> e) { } }\n"
            u"public static implicit operator int(Map<K> a) => 0; } }");
    auto model = project.Model();
    const auto* map = model->FindType(u"N.Map`1");
    ASSERT_TRUE(map);
    // The keys are joined with line breaks: the nested type first, then the members of Map in the
    // order of the model, then Convert.
    std::string keys = base::ToUtf8(GetDocumentationKey(*map->NestedTypes()[0]));
    for (const auto* member : map->Members()) keys += "\n" + base::ToUtf8(GetDocumentationKey(*member));
    // With false, the key leaves out the declaring type and begins with the name of the method.
    keys += "\n" + base::ToUtf8(GetDocumentationKey(*map->NestedTypes()[0]->Members().FindFirst(u"Convert", true), false));
    // `0 and `1 count the type parameters from the outermost type inward, so K is `0 and V is `1,
    // while ``0 is the method's T. A by-reference parameter ends in @. Ranks are turned round:
    // int[][,] is an array of int[,] and becomes System.Int32[0:,0:][]. Map has no namespace here,
    // as the name stands as it was written in the code.
    EXPECT_EQ(keys,
              "T:N.Map`1.Inner`1\nM:N.Map`1.#cctor\nM:N.Map`1.#ctor(System.Int32)\nE:N.Map`1.E\nF:N.Map`1.f\n"
              "P:N.Map`1.Item(`0)\nM:N.Map`1.op_Implicit(Map{`0})~System.Int32\n"
              "M:Convert``1(``0[],`0@,List{`1},System.Int32[0:,0:][]@,Map{System.Int32}.Inner{``0})");
}

TEST(Documentation, AnswersNothingForWhatIsNoXml) {
    // The text has two elements side by side and no root around them. Line breaks inside a summary
    // stay.
    Documentation sound(u"<summary>One\n<see cref=\"A\"/> </summary><param name=\"a\">b</param>");
    EXPECT_EQ(sound.Summary(), u"One\n<see cref=\"A\"/>");
    EXPECT_EQ(sound.Parameter(u"a"), u"b");
    // A parameter that is not documented gives an empty text.
    EXPECT_EQ(sound.Parameter(u""), u"");
    // The bare "<" makes this malformed, and the answer is empty instead of the raw text.
    EXPECT_EQ(Documentation(u"<summary>a < b</summary>").Summary(), u"");
}

TEST(AssemblyName, IsReadFromFullNames) {
    // Spaces around the parts are dropped and "version" is read in any case. The version counts
    // only directly after the name, so the last case loses it.
    const std::pair<std::u16string_view, std::u16string_view> cases[] = {
        {u"Sample.Library, Version=1.2.3.4, Culture=neutral, PublicKeyToken=null", u"Sample.Library, Version=1.2.3.4"},
        {u" Sample ,  version=2.0 ", u"Sample, Version=2.0"},
        {u"Sample, Culture=neutral, Version=1.0", u"Sample"},
    };
    for (const auto& [fullName, expected] : cases) EXPECT_EQ(AssemblyName::ParseFullName(fullName).FullName(), expected);
    // A missing name and an unreadable version are told apart by the type of the exception.
    EXPECT_THROW(AssemblyName::ParseFullName(u", Version=1.0"), base::ArgumentException);
    EXPECT_THROW(AssemblyName::ParseFullName(u"A, Version=x"), base::FormatException);
}

}  // namespace
}  // namespace veltramond::languages::dotnet
