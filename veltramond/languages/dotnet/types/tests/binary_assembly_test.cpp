/*
 * Checks that .NET assemblies are read rightly from their bytes and come back unchanged from the
 * cache. WriteAssembly makes a small sample with odd cases in it, and FindRealAssemblies adds real
 * files where they have been fetched. Definitions are compared as text through Describe, so one
 * comparison covers many facts. The tests with damaged bytes expect no particular result: reading
 * may refuse, but whatever it returns must be fit to walk through.
 */
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/binary/assembly_cache.h"
#include "veltramond/languages/dotnet/types/binary/type_archive.h"
#include "veltramond/languages/dotnet/types/tests/assembly_writer.h"
#include "veltramond/languages/dotnet/types/tests/described_definitions.h"
#include "veltramond/languages/dotnet/types/tests/real_assemblies.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <random>
#include <string>

namespace veltramond::languages::dotnet {
namespace {

// Asks for the names, base types and members of a namespace and its children, so that damage which
// reading let through shows up here. The sum itself means nothing.
size_t Touch(const NamespaceDefinition& space) {
    size_t count = 0;
    for (const auto* type : space.Types()) {
        count += type->FullName().size() + type->BaseTypes().size();
        for (const auto* member : type->Members()) count += Describe(*member).size();
    }
    for (const auto& child : space.Children()) count += Touch(*child);
    return count;
}

/// class Map<K, V> { class Entry<T> { }  struct Walker { K key; }  Walker Walk(); }, and types that nobody sees.
std::string WriteAssembly() {
    using Writer = AssemblyWriter;
    Writer writer;
    constexpr uint32_t Public = 1, NestedPublic = 2, PublicMethod = 6, PublicField = 6;
    // How columns name a row of one of several tables
    auto type = [](uint32_t row) { return row << 2; };
    // The low two bits name the table and the rest the row: row 1 of TypeRef is 1 << 2 | 1 = 5,
    // while in `type` the low bits stay 0 for TypeDef.
    auto reference = [](uint32_t row) { return row << 2 | 1; };
    // This kind of column chooses between two tables only, so it needs one bit.
    auto ofType = [](uint32_t row) { return row << 1; };

    writer.Row(Table::Assembly, {Writer::Long(0), 1, 2, 3, 4, Writer::Long(0), 0, writer.Name("Sample"), 0});
    writer.Row(Table::AssemblyRef, {4, 0, 0, 0, Writer::Long(0), 0, writer.Name("Base"), 0, 0});
    // A type that has moved elsewhere. The last cell points to row 1 of AssemblyRef, which makes
    // Base a forwarded assembly.
    writer.Row(Table::ExportedType, {Writer::Long(0), Writer::Long(0), writer.Name("Moved"), 0, 1 << 2 | 1});
    // In this column the low bits 2 mean AssemblyRef, so both types come from Base.
    uint32_t object = reference(writer.Row(Table::TypeRef, {1 << 2 | 2, writer.Name("Object"), writer.Name("System")}));
    uint32_t value = reference(writer.Row(Table::TypeRef, {1 << 2 | 2, writer.Name("ValueType"), writer.Name("System")}));

    // `field` and `method` are the first rows that belong to the type. Its share ends where that
    // of the next type begins.
    auto addType = [&](uint32_t flags, std::string_view name, uint32_t baseType, uint32_t field, uint32_t method) {
        return writer.Row(Table::TypeDef, {Writer::Long(flags), writer.Name(name), 0, baseType, field, method});
    };
    // The order decides who owns what. Map has methods from 1 up to 2, which is Walk, and Walker
    // has fields from 1 up to 2, which is key. The others start where the next one starts, or past
    // the last row, and own nothing.
    uint32_t map = addType(Public, "Map`2", object, 1, 1), entry = addType(NestedPublic, "Entry`1", object, 1, 2),
             walker = addType(NestedPublic, "Walker", value, 1, 2), hidden = addType(0, "Hidden", object, 2, 2),
             inHidden = addType(NestedPublic, "InHidden", object, 2, 2),
             circle = addType(NestedPublic, "Circle", object, 2, 2);
    // InHidden is public itself but sits in a type that is not, and Circle is nested in itself, a
    // loop that the reader has to get out of.
    for (auto [nested, outer] : {std::pair(entry, map), {walker, map}, {inHidden, hidden}, {circle, circle}})
        writer.Row(Table::NestedClass, {nested, outer});
    // Nested types list the parameters of Map again before their own, so Entry's T has number 2.
    for (uint32_t owner : {map, entry, walker}) {
        writer.Row(Table::GenericParam, {0, 0, ofType(owner), writer.Name("K")});
        writer.Row(Table::GenericParam, {1, 0, ofType(owner), writer.Name("V")});
    }
    writer.Row(Table::GenericParam, {2, 0, ofType(entry), writer.Name("T")});

    // The length is given because the text ends with a zero byte, which a plain literal would
    // lose.
    writer.Row(Table::Field, {PublicField, writer.Name("key"), writer.Blob(std::string("\x06\x13\0", 3))});
    // Holds zero bytes too, so it is passed with its size. Walker is row 3, which `type` turns
    // into 12.
    const char walk[] = {0x20, 0, 0x15, 0x11, char(type(walker)), 2, 0x13, 0, 0x13, 1};
    writer.Row(Table::MethodDef,
               {Writer::Long(0), 0, PublicMethod, writer.Name("Walk"), writer.Blob({walk, sizeof walk}), 1});
    return writer.Finish();
}

TEST(BinaryAssembly, HasWhatOthersMayUse) {
    auto assembly = BinaryAssembly::Read(WriteAssembly());
    ASSERT_TRUE(assembly);
    // The type nested in itself is left out quietly and does not count as an error.
    EXPECT_FALSE(assembly->HasLoadErrors());
    EXPECT_EQ(assembly->Name().FullName(), u"Sample, Version=1.2.3.4");
    EXPECT_EQ(assembly->ToString(), u"BinaryAssembly[Name=Sample, Version=1.2.3.4]");
    // Bytes from memory have no file behind them, hence neither time nor size.
    EXPECT_FALSE(assembly->LastModifiedDateTime() || assembly->Size());
    ASSERT_EQ(assembly->ForwardedAssemblies().size(), 1u);
    EXPECT_EQ(assembly->ForwardedAssemblies()[0].FullName(), u"Base, Version=4.0.0.0");

    // Only Map is left: Hidden is not public, and Circle has no outer type that could show it.
    ASSERT_EQ(assembly->GlobalNamespace().Types().size(), 1u);
    const TypeDefinition& map = *assembly->GlobalNamespace().Types()[0];
    EXPECT_EQ(Describe(map), "Map`2 : System.Object\npublic Map<K,V>.Walker Walk()");
    // The file repeats the type parameters of the types around each type.
    ASSERT_EQ(map.NestedTypes().size(), 2u);
    EXPECT_EQ(map.NestedTypes()[0]->name, u"Entry`1");
    // The constructor has no row in the file. It is there because Walker is a value type, which
    // can be made without arguments.
    EXPECT_EQ(Describe(*map.NestedTypes()[1]),
              "Map`2+Walker : System.ValueType\npublic Map<K,V>.Walker .ctor()\npublic K key");
    const TypeReference& walker = *map.Members()[0]->returnType;
    // Compares addresses: the return type leads to the very definition that Map lists.
    EXPECT_EQ(walker.stem, map.NestedTypes()[1]);
    // The argument is Map's own V, not the copy that the file repeats for Walker.
    EXPECT_EQ(walker.outerType->typeArguments[1], map.typeParameters[1]);
}

TEST(BinaryAssembly, ReadsRealFilesWhole) {
    auto paths = FindRealAssemblies();
    if (paths.empty()) GTEST_SKIP() << "veltramond/languages/dotnet/types/tests/fetch-assemblies.sh fetches them.";
    for (const auto& path : paths) {
        auto assembly = BinaryAssembly::Load(path);
        ASSERT_TRUE(assembly) << path;
        EXPECT_FALSE(assembly->HasLoadErrors()) << path;
        EXPECT_EQ(base::ToUtf8(assembly->Name().name), path.stem()) << path;
        if (path.filename() != "Newtonsoft.Json.dll") continue;
        // `index` chooses among members of one name. A failed ASSERT leaves only this lambda, so
        // the later checks still run.
        auto expectMember = [&](std::u16string_view type, std::u16string_view name, size_t index,
                                std::string_view expected) {
            const auto* definition = assembly->FindType(type);
            ASSERT_TRUE(definition) << base::ToUtf8(type);
            auto members = definition->Members().Find(name, true);
            ASSERT_GT(members.size(), index) << base::ToUtf8(name);
            EXPECT_EQ(Describe(*members[index]), expected);
        };
        expectMember(
            u"Newtonsoft.Json.Linq.Extensions", u"Value", 0,
            "public static U Value<U>(this System.Collections.Generic.IEnumerable<Newtonsoft.Json.Linq.JToken> value)");
        expectMember(u"Newtonsoft.Json.Linq.JEnumerable`1", u"Empty", 0,
                     "public static readonly Newtonsoft.Json.Linq.JEnumerable<T> Empty");
        expectMember(u"Newtonsoft.Json.Linq.JObject", u"TryGetValue", 0,
                     "public virtual System.Boolean TryGetValue(System.String propertyName, "
                     "out Newtonsoft.Json.Linq.JToken value)");
        expectMember(u"Newtonsoft.Json.Linq.JArray", u".ctor", 2,
                     "public Newtonsoft.Json.Linq.JArray .ctor(params System.Object[] content)");
    }
}

// Writes out a whole namespace, nested types and type parameters included, so that equal texts
// stand for equal contents.
std::string DescribeAll(const NamespaceDefinition& space) {
    std::string text;
    // A lambda cannot name itself, so it gets itself as an argument. The return type has to be
    // written because the body calls it before it could be deduced.
    auto add = [&](auto& self, const TypeDefinition& type) -> void {
        text += Describe(type) + "\n";
        for (const auto* parameter : type.typeParameters) text += Describe(*parameter) + "\n";
        for (const auto* nested : type.NestedTypes()) self(self, *nested);
    };
    for (const auto* type : space.Types()) add(add, *type);
    for (const auto& child : space.Children()) text += DescribeAll(*child);
    return text;
}

TEST(AssemblyCache, KeepsAllThatWasRead) {
    auto folder = std::filesystem::temp_directory_path() / "veltramond-assembly-cache";
    // An earlier run that broke off may have left a filled cache, and then the first Find would
    // succeed.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    base::WriteFileSafely(folder / "Sample.dll", WriteAssembly());
    auto paths = FindRealAssemblies();
    paths.push_back(folder / "Sample.dll");
    AssemblyCache cache(folder / "cache");
    for (const auto& path : paths) {
        // Nothing may be found before Keep has been called for this very file.
        EXPECT_FALSE(cache.Find(path));
        auto assembly = BinaryAssembly::Load(path);
        cache.Keep(*assembly);
        auto kept = cache.Find(path);
        ASSERT_TRUE(kept) << path;
        EXPECT_EQ(kept->Name(), assembly->Name());
        EXPECT_EQ(kept->Size(), std::filesystem::file_size(path));
        EXPECT_TRUE(kept->LastModifiedDateTime() == std::filesystem::last_write_time(path));
        EXPECT_EQ(kept->ForwardedAssemblies(), assembly->ForwardedAssemblies());
        // Compared with == so that a failure prints the path and not the description of a whole
        // library.
        EXPECT_TRUE(DescribeAll(kept->GlobalNamespace()) == DescribeAll(assembly->GlobalNamespace())) << path;
    }
    // Not for a file that has changed, nor when it is damaged itself.
    std::string changed = WriteAssembly() + "more";
    base::WriteFileSafely(folder / "Sample.dll", changed);
    EXPECT_FALSE(cache.Find(folder / "Sample.dll"));
    std::string types = WriteTypes(*BinaryAssembly::Read(WriteAssembly()));
    for (size_t place = 0; place < types.size(); ++place) {
        // Flips the lowest bit, the lower seven bits or the highest bit, so small numbers become
        // slightly wrong or very large.
        for (int change : {1, 0x7F, 0x80}) {
            std::string damaged = types;
            damaged[place] = char(damaged[place] ^ change);
            if (auto assembly = ReadTypes(damaged, {})) DescribeAll(assembly->GlobalNamespace());
        }
        // Also tries every shorter length, from nothing up to one byte less than the whole.
        ReadTypes(types.substr(0, place), {});
    }
    // Makes the entries look 17 days old, which Prune is expected to find old enough to remove.
    auto old = std::filesystem::file_time_type::clock::now() - std::chrono::days(17);
    for (const auto& entry : std::filesystem::directory_iterator(folder / "cache"))
        std::filesystem::last_write_time(entry.path(), old);
    cache.Prune();
    EXPECT_TRUE(std::filesystem::is_empty(folder / "cache"));
    std::filesystem::remove_all(folder);
}

// Two types share one full name and refer to each other, so an archive cannot rely on names to
// tell which one is meant.
TEST(AssemblyCache, KeepsAFileWithTwoTypesOfOneName) {
    using Writer = AssemblyWriter;
    Writer writer;
    writer.Row(Table::Assembly, {Writer::Long(0), 1, 2, 3, 4, Writer::Long(0), 0, writer.Name("Sample"), 0});
    // Each has a method that gives the other one.
    for (char other : {2, 1}) {
        const char signature[] = {0x20, 0, 0x12, char(other << 2)};
        // The method is added before its type, since its number is the type's first method: 1 for
        // the first Twin, 2 for the second.
        uint32_t method = writer.Row(
            Table::MethodDef, {Writer::Long(0), 0, 6, writer.Name("Other"), writer.Blob({signature, sizeof signature}), 1});
        writer.Row(Table::TypeDef, {Writer::Long(1), writer.Name("Twin"), 0, 0, 1, method});
    }
    auto assembly = BinaryAssembly::Read(writer.Finish());
    ASSERT_TRUE(assembly && !assembly->HasLoadErrors());
    auto kept = ReadTypes(WriteTypes(*assembly), {});
    ASSERT_TRUE(kept);
    EXPECT_EQ(DescribeAll(kept->GlobalNamespace()), DescribeAll(assembly->GlobalNamespace()));
}

/// Assemblies come from anywhere. DAMAGED_COPIES says how many to try.
TEST(BinaryAssembly, SurvivesDamages) {
    // The sample is there even without real files, so the remainder below never divides by zero.
    std::vector<std::string> files = {WriteAssembly()};
    for (const auto& path : FindRealAssemblies()) files.push_back(base::ReadFile(path));
    const char* wanted = std::getenv("DAMAGED_COPIES");
    // Text that is not a number counts as 0, and then nothing is tried.
    int copies = wanted ? std::atoi(wanted) : 300;
    // A fixed seed repeats the same damage in each run, so with the same files a failure can be
    // found again.
    std::minstd_rand random(1);
    int refused = 0;
    for (int copy = 0; copy < copies; ++copy) {
        std::string bytes = files[size_t(copy) % files.size()];
        // Most of a file is code, which nobody reads.
        size_t metadata = bytes.find("BSJB");
        ASSERT_NE(metadata, bytes.npos);
        constexpr char Extremes[] = {0, '\xFF', '\x7F', 1, '\x80', '\x1F'};
        // A quarter of the copies is hit within the first 300 bytes, where the stream headers are,
        // a quarter within 20,000, and half anywhere up to the end. The next line keeps this
        // inside the file.
        size_t range = copy % 4 == 0 ? 300 : copy % 4 == 1 ? 20'000 : bytes.size();
        range = std::min(range, bytes.size() - metadata);
        // The remainder is taken before the shift, so there are 1, 2, 4 and so on up to 128
        // damages, each of zero to four equal bytes.
        for (int damage = 1 << random() % 8; damage > 0; --damage) {
            size_t place = metadata + random() % range;
            char value = random() % 2 ? Extremes[random() % std::size(Extremes)] : char(random());
            for (size_t i = 0, size = random() % 5; i < size && place + i < bytes.size(); ++i) bytes[place + i] = value;
        }
        // One copy in sixteen is cut off as well. These are copies with `copy % 4 == 3`, so the
        // cut can fall anywhere in the metadata.
        if (copy % 16 == 15) bytes.resize(metadata + random() % range);
        auto assembly = BinaryAssembly::Read(bytes);
        if (assembly) Touch(assembly->GlobalNamespace());
        refused += !assembly;
    }
    // Only noted in the report. How many copies are refused is no reason to fail.
    RecordProperty("refused", refused);
}

}  // namespace
}  // namespace veltramond::languages::dotnet
