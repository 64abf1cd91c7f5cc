/*
 * Turns the definitions of a package into the bytes of a cache file and back. Writer and Reader
 * walk the package in the same order with no tags between the values, so a change to one needs the
 * same change in the other. Types are written as numbers, and the table of their texts follows the
 * modules, so Reader collects the open types and fills them in afterwards. Docstrings of fields
 * come last in a similar way. Where bytes run out or do not fit, Reader throws a FormatException,
 * which the entry functions turn into an empty answer.
 */
#include "veltramond/languages/python/modules/package_serializer.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/modules/module_loader.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::python {
namespace {

constexpr std::u16string_view FileHeader = u"Tovrane Software Quenlor Reflection Data";
// Reader refuses files with another number. A change of the layout needs a new one, or files in
// the old layout would be misread.
constexpr int32_t SerializerVersion = 1054;
constexpr std::u16string_view BuiltIns = u"builtins";

/// Values of these have nothing more to tell.
constexpr std::u16string_view BuiltInTypes[][2] = {
    {u"''", u"str"},    {u"b''", u"bytes"}, {u"0", u"int"},    {u"0.", u"float"},  {u"0j", u"complex"},
    {u"True", u"bool"}, {u"[]", u"list"},   {u"{:}", u"dict"}, {u"(,)", u"tuple"}, {u"{None}", u"set"},
};

// The position is the numeric value of the ParameterDefinitionKind, in both directions: "Tuple"
// stands for the kind with value 2. The order must follow that enum.
constexpr std::u16string_view ParameterKinds[] = {u"", u"Optional", u"Tuple", u"Dictionary"};

/// Few fields have one, so they stand together at the end of the file, with the numbers of their fields.
struct FieldDocstring {
    // Counts the fields of all classes in the package, in the order they are written, not those of
    // one class.
    int32_t field;
    std::u16string_view text;
};

// Does all its work in the constructor. The texts it collects are views into the package, which
// has to stay alive until then.
class Writer {
public:
    explicit Writer(const PackageDefinition& package, int32_t hashCode) {
        Write(FileHeader);
        Write(SerializerVersion);
        Write(package.version == PythonVersion::Version2 ? u"2" : u"3");
        Write(package.path);
        Write(hashCode);
        WriteList(package.childPackages);
        WriteList(package.modules);
        // The table can only come after the modules, because writing them is what fills it.
        Write(int32_t(types.size()));
        for (size_t i = 0; i < types.size(); ++i) {
            auto isText = [&](const auto& each) { return each[0] == types[i]; };
            auto builtIn = std::ranges::find_if(BuiltInTypes, isText);
            bool isBuiltIn = builtIn != std::end(BuiltInTypes);
            Write(int32_t(i));
            // A literal such as "0" goes out as module "builtins" and name "int". A type whose
            // text is the word "int" gets an empty module, so the two stay distinct when read.
            Write(isBuiltIn ? BuiltIns : u"");
            Write(isBuiltIn ? (*builtIn)[1] : types[i]);
        }
        // Without docstrings even the count is left out, and Reader takes the end of the bytes as
        // the sign for that.
        if (!fieldDocstrings.empty()) WriteList(fieldDocstrings);
    }

    std::string bytes;

private:
    template <class Number>
    void WriteNumber(Number value) {
        // Lowest byte first, whatever the machine's own order. A negative number keeps its two's
        // complement: -1 as int32_t becomes four bytes FF.
        for (size_t i = 0; i < sizeof value; ++i) bytes += char(uint64_t(value) >> (8 * i));
    }
    void Write(int32_t value) { WriteNumber(value); }
    void Write(int64_t value) { WriteNumber(value); }
    void Write(bool value) { bytes += char(value); }
    // Without this overload a literal would go to Write(bool), as the built-in conversion from
    // pointer to bool wins over the one to a string view.
    void Write(const char16_t* text) { Write(std::u16string_view(text)); }
    void Write(std::u16string_view text) {
        std::string utf8 = base::ToUtf8(text);
        size_t size = utf8.size();
        // The length counts UTF-8 bytes, not characters, and goes out seven bits at a time, lowest
        // first, with the high bit set while more follow. 300 becomes AC 02.
        for (; size >= 0x80; size >>= 7) bytes += char(size | 0x80);
        bytes += char(size);
        bytes += utf8;
    }
    void Write(const text::TextRange& range) {
        Write(range.startOffset);
        Write(range.endOffset);
    }
    template <class List>
    void WriteList(const List& items) {
        Write(int32_t(items.size()));
        for (const auto& item : items) Write(item);
    }
    void WriteNames(const AstList<std::u16string_view>& names, bool areThere) {
        // A count of -1 says that there is no list at all, which differs from an empty one with
        // count 0.
        areThere ? WriteList(names) : Write(int32_t(-1));
    }
    void Write(const TypeSource& type) {
        int32_t index = -1;
        if (!type.text.empty()) {
            // Equal texts share one number. If "0" comes first, then a class, then "x", they get
            // 0, 1 and 2, and another "0" gets 0 again.
            auto [known, isNew] = typeIndices.try_emplace(type.text, int32_t(types.size()));
            if (isNew) types.push_back(type.text);
            index = known->second;
        }
        Write(index);
        // The range belongs to this one use of the type, so it is written here and not in the
        // shared table, even if the text is empty.
        Write(type.textRange);
    }

    void Write(const ModuleDefinition* module) {
        Write(module->path);
        Write(module->fileTime);
        Write(module->fileSize);
        WriteNames(module->publicNames, module->hasPublicNames);
        WriteNames(module->externalPublicNameReferences, module->hasPublicNames);
        WriteList(module->imports);
        WriteList(module->types);
        WriteList(module->functions);
        WriteList(module->variables);
    }
    void Write(const ImportDefinition* import) {
        Write(import->source);
        WriteList(import->mergedNames);
    }
    void Write(const AliasedText& name) {
        Write(name.text);
        Write(name.alias);
    }
    void Write(const TypeDefinition* type) {
        Write(int32_t(types.size()));
        // Takes up the number just written. Otherwise the next new text would get the same one.
        types.push_back({});
        Write(type->name);
        Write(type->docstring);
        Write(type->textRange);
        Write(int32_t(type->baseTypes.size()));
        for (const auto& base : type->baseTypes) {
            Write(int32_t(-1));
            Write(false);  // no module: the name is looked up where it stands
            Write(u"");
            Write(base.text);
        }
        WriteList(type->methods);
        Write(int32_t(type->fields.size()));
        for (const auto* field : type->fields) {
            // Fields without a docstring are counted as well, so that the number equals the
            // position in the list that Reader builds.
            if (!field->docstring.empty()) fieldDocstrings.push_back({fieldCount, field->docstring});
            ++fieldCount;
            Write(field->name);
            Write(field->isStatic);
            Write(field->type);
        }
        // Nested classes come after the fields of their outer class. Reader must keep to this, or
        // the field numbers would point to other fields.
        WriteList(type->nestedTypes);
    }
    void Write(const FieldDocstring& each) {
        Write(each.field);
        Write(each.text);
    }
    void Write(const FunctionDefinition* function) {
        Write(function->name);
        Write(function->docstring);
        Write(function->textRange);
        Write(function->isClassMethod);
        Write(function->isStaticMethod);
        WriteList(function->parameters);
        Write(function->returnType);
    }
    void Write(const ParameterDefinition* parameter) {
        Write(parameter->name);
        Write(ParameterKinds[size_t(parameter->kind)]);
        Write(parameter->type);
    }
    void Write(const VariableDefinition* variable) {
        Write(variable->name);
        Write(variable->type);
    }

    /// By number. Classes have numbers, too, and their places stay empty.
    std::vector<std::u16string_view> types;
    std::unordered_map<std::u16string_view, int32_t> typeIndices;
    int32_t fieldCount = 0;
    std::vector<FieldDocstring> fieldDocstrings;
};

// Consumes the bytes from front to back, once. What it returns lies in the arena, apart from the
// metadata, so the arena must outlive the package.
class Reader {
public:
    Reader(std::string_view bytes, base::Arena& arena) : bytes(bytes), arena(arena) {}

    PackageDefinitionMetadata ReadMetadata() {
        // The header is checked first, so that in a foreign file the next bytes are not even taken
        // for a version.
        if (ReadText() != FileHeader || Read<int32_t>() != SerializerVersion) Fail();
        auto version = ReadText() == u"2" ? PythonVersion::Version2 : PythonVersion::Version3;
        // A copy of its own, since ReadPackageMetadata drops its arena on return.
        std::u16string path(ReadText());
        return {version, std::move(path), Read<int32_t>()};
    }

    const PackageDefinition& ReadPackage() {
        auto& package = arena.Make<PackageDefinition>();
        auto metadata = ReadMetadata();
        package.version = metadata.version;
        package.path = Keep(arena, metadata.path);
        ReadList(1, [&] { package.childPackages.Add(arena, ReadText()); });
        ReadList(40, [&] { package.modules.Add(arena, ReadModule()); });
        ReadTypes();
        // This has to follow the modules, which fill the list of fields that the numbers refer to.
        if (!bytes.empty()) ReadFieldDocstrings();
        return package;
    }

private:
    [[noreturn]] static void Fail() { throw base::FormatException(u"This is no whole cache file."); }

    std::string_view Take(size_t size) {
        // All reading passes through here, so this one check keeps every read within the bytes.
        if (size > bytes.size()) Fail();
        auto taken = bytes.substr(0, size);
        bytes.remove_prefix(size);
        return taken;
    }
    template <class Number>
    Number Read() {
        auto taken = Take(sizeof(Number));
        uint64_t value = 0;
        // The detour over uint8_t keeps a char of 0x80 or more from being sign-extended over the
        // higher bytes.
        for (size_t i = 0; i < taken.size(); ++i) value |= uint64_t(uint8_t(taken[i])) << (8 * i);
        return Number(value);
    }
    bool ReadFlag() { return Take(1)[0] != 0; }
    std::u16string_view ReadText() {
        uint64_t size = 0;
        for (int shift = 0;; shift += 7) {
            // At most five bytes make up a length, with shifts from 0 to 28. AC 02 gives 44 + (2
            // << 7) = 300.
            if (shift > 28) Fail();
            auto byte = uint8_t(Take(1)[0]);
            size |= uint64_t(byte & 0x7F) << shift;
            if (byte < 0x80) break;
        }
        auto utf8 = Take(size);
        if (utf8.empty()) return {};
        // ASCII has one UTF-16 unit for each byte, so it can be widened straight into the arena
        // without a temporary string.
        bool isAscii = std::ranges::all_of(utf8, [](char each) { return uint8_t(each) < 0x80; });
        if (!isAscii) return Keep(arena, base::FromUtf8(utf8));
        auto* text = static_cast<char16_t*>(arena.Allocate(utf8.size() * sizeof(char16_t), alignof(char16_t)));
        std::ranges::copy(utf8, text);
        return {text, utf8.size()};
    }
    text::TextRange ReadRange() {
        auto start = Read<int32_t>(), end = Read<int32_t>();
        // A range with a negative end or start comes back as Deleted, whatever the other number
        // was.
        return start < 0 || end < 0 ? text::TextRange::Deleted : text::TextRange(start, end);
    }
    /// Each item has at least so many bytes: a count that the file has no room for is none. Answers whether there is a list.
    template <class ReadItem>
    bool ReadList(size_t itemSize, ReadItem readItem) {
        auto count = Read<int32_t>();
        // Dividing avoids the overflow that count * itemSize could have. With 139 bytes left and
        // items of at least 14, nine could fit, so a count of 10 fails before anything is read.
        // Item sizes must therefore never exceed the smallest item Writer can produce.
        if (count > 0 && size_t(count) > bytes.size() / itemSize) Fail();
        for (int32_t i = 0; i < count; ++i) readItem();
        return count >= 0;
    }
    bool ReadNames(AstList<std::u16string_view>& names) {
        return ReadList(1, [&] {
            auto name = ReadText();
            if (!name.empty()) names.Add(arena, name);
        });
    }
    void ReadType(TypeSource& type) {
        auto index = Read<int32_t>();
        // The text is not known yet, so the place is remembered. The pointer stays good because
        // the definitions holding these types are made in the arena. An index of -1 leaves the
        // text empty.
        if (index >= 0) openTypes.push_back({&type, index});
        type.textRange = ReadRange();
    }
    void ReadTypes() {
        std::unordered_map<int32_t, std::u16string_view> types;
        ReadList(6, [&] {
            auto index = Read<int32_t>();
            auto module = ReadText(), name = ReadText();
            auto isName = [&](const auto& each) { return each[1] == name; };
            auto builtIn = std::ranges::find_if(BuiltInTypes, isName);
            if (module.empty()) types[index] = name;
            // Turns the name back into the literal, "int" into "0". A name in "builtins" that is
            // not in the list gets no entry, and types with that number keep an empty text.
            if (module == BuiltIns && builtIn != std::end(BuiltInTypes)) types[index] = (*builtIn)[0];
        });
        for (const auto& [type, index] : openTypes) {
            auto known = types.find(index);
            if (known != types.end()) type->text = known->second;
        }
    }

    void ReadFieldDocstrings() {
        ReadList(5, [&] {
            auto field = Read<int32_t>();
            // The number comes from the file, so it is checked before it is used as an index.
            if (field < 0 || size_t(field) >= fields.size()) Fail();
            fields[size_t(field)]->docstring = ReadText();
        });
    }

    const ModuleDefinition* ReadModule() {
        auto& definition = arena.Make<ModuleDefinition>();
        // Set before the contents are read, as the classes, functions and variables below take
        // their declaring module from it.
        module = &definition;
        definition.path = ReadText();
        definition.fileTime = Read<int64_t>();
        definition.fileSize = Read<int64_t>();
        definition.hasPublicNames = ReadNames(definition.publicNames);
        // The answer can be ignored, because Writer uses the same flag for both lists.
        ReadNames(definition.externalPublicNameReferences);
        ReadList(6, [&] { definition.imports.Add(arena, ReadImport()); });
        ReadList(30, [&] { definition.types.Add(arena, ReadTypeDefinition(nullptr)); });
        ReadList(28, [&] { definition.functions.Add(arena, ReadFunction(nullptr)); });
        ReadList(13, [&] { definition.variables.Add(arena, ReadVariable(nullptr)); });
        return &definition;
    }
    AliasedText ReadName() {
        auto text = ReadText();
        return {text, ReadText()};
    }
    const ImportDefinition* ReadImport() {
        auto& import = arena.Make<ImportDefinition>();
        import.source = ReadName();
        ReadList(2, [&] { import.mergedNames.Add(arena, ReadName()); });
        return &import;
    }
    const TypeDefinition* ReadTypeDefinition(const TypeDefinition* declaringType) {
        // Limits the recursion, so that a damaged file cannot exhaust the stack: 50 classes within
        // each other are accepted, the next one fails.
        if (++depth > 50) Fail();
        auto& type = arena.Make<TypeDefinition>();
        type.declaringModule = module;
        type.declaringType = declaringType;
        // The number of the class only had to keep its place in the table, and nothing here needs
        // it.
        Read<int32_t>();
        type.name = ReadText();
        type.docstring = ReadText();
        type.textRange = ReadRange();
        ReadList(7, [&] {
            // Number, flag and module of a base class are skipped. Only its text is kept.
            Read<int32_t>();
            ReadFlag();
            ReadText();
            type.baseTypes.Add(arena, {.text = ReadText()});
        });
        ReadList(28, [&] { type.methods.Add(arena, ReadFunction(&type)); });
        ReadList(14, [&] { type.fields.Add(arena, ReadVariable(&type)); });
        ReadList(30, [&] { type.nestedTypes.Add(arena, ReadTypeDefinition(&type)); });
        --depth;
        return &type;
    }
    const FunctionDefinition* ReadFunction(const TypeDefinition* declaringType) {
        auto& function = arena.Make<FunctionDefinition>();
        function.declaringModule = module;
        function.declaringType = declaringType;
        function.name = ReadText();
        function.docstring = ReadText();
        function.textRange = ReadRange();
        function.isClassMethod = ReadFlag();
        function.isStaticMethod = ReadFlag();
        ReadList(14, [&] { function.parameters.Add(arena, ReadParameter()); });
        ReadType(function.returnType);
        return &function;
    }
    const ParameterDefinition* ReadParameter() {
        auto& parameter = arena.Make<ParameterDefinition>();
        parameter.name = ReadText();
        auto kind = std::ranges::find(ParameterKinds, ReadText());
        // An unknown word leaves the kind at its default instead of failing.
        if (kind != std::end(ParameterKinds)) parameter.kind = ParameterDefinitionKind(kind - ParameterKinds);
        ReadType(parameter.type);
        return &parameter;
    }
    const VariableDefinition* ReadVariable(const TypeDefinition* declaringType) {
        auto& variable = arena.Make<VariableDefinition>();
        variable.declaringModule = module;
        variable.declaringType = declaringType;
        variable.name = ReadText();
        // Only fields of classes have the flag and a number. Variables of a module go without
        // both, as in Writer.
        if (declaringType) {
            variable.isStatic = ReadFlag();
            fields.push_back(&variable);
        }
        ReadType(variable.type);
        return &variable;
    }

    struct OpenType {
        TypeSource* type;
        int32_t index;
    };

    std::string_view bytes;
    base::Arena& arena;
    const ModuleDefinition* module = nullptr;
    std::vector<OpenType> openTypes;
    std::vector<VariableDefinition*> fields;
    int depth = 0;
};

}  // namespace

std::string SerializePackage(const PackageDefinition& package, int32_t hashCode) {
    return Writer(package, hashCode).bytes;
}

// Null if the bytes cannot be read to the end. Whatever was built until then goes away with the
// arena.
base::Ref<const PackageDefinition> DeserializePackage(std::string_view bytes) {
    auto arena = std::make_shared<base::Arena>();
    try {
        const auto& package = Reader(bytes, *arena).ReadPackage();
        // The arena goes along with the package, whose definitions and texts lie in it.
        return HoldWithArena(std::move(arena), package);
    } catch (const base::FormatException&) {
        return nullptr;
    }
}

// Reads just the front of the file, so the path, version and hash code can be had without building
// any modules, and the bytes after them are not looked at.
std::optional<PackageDefinitionMetadata> ReadPackageMetadata(std::string_view bytes) {
    base::Arena arena;
    try {
        return Reader(bytes, arena).ReadMetadata();
    } catch (const base::FormatException&) {
        return std::nullopt;
    }
}

}  // namespace veltramond::languages::python
