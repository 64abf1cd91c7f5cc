/*
 * Turns the metadata tables of an assembly into TypeDefinition objects in an arena, for exported
 * types only. LoadTypes runs the steps in a fixed order: it gathers and sorts nesting, interfaces,
 * type parameters and accessors, then makes the definitions, and only then reads what may refer to
 * them, such as base types and constraints. Vectors are indexed by the row of a type, where rows
 * count from 1 and 0 means none. A null in definitions marks a type that is not exported or could
 * not be read, and later steps pass over it.
 */
#include "veltramond/languages/dotnet/types/binary/assembly_loader.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <set>

namespace veltramond::languages::dotnet {
namespace {

// Bounds the walk outward in IsExported, which would never end for types that lie in each other.
constexpr int NestingLimit = 100;

// Flags of types
constexpr uint32_t VisibilityMask = 7;
constexpr uint32_t IsInterface = 0x20;
constexpr uint32_t IsAbstract = 0x80;
constexpr uint32_t IsSealed = 0x100;

Access AccessOf(uint32_t visibility) {
    // Has an entry for each value that the mask lets through, so callers can pass all flags of a
    // type and stay within the array.
    constexpr Access Accesses[] = {Access::Assembly, Access::Public,   Access::Public,           Access::Private,
                                   Access::Family,   Access::Assembly, Access::FamilyOrAssembly, Access::FamilyOrAssembly};
    return Accesses[visibility & VisibilityMask];
}

}  // namespace

// The vectors have one slot more than the table has rows. Slot 0 stands for no type: its
// definition stays null and its generic context empty, so a type without an outer one needs no
// case of its own there.
AssemblyLoader::AssemblyLoader(const Metadata& metadata, AstArena& arena)
    : metadata(metadata),
      arena(arena),
      attributes(metadata),
      definitions(metadata.RowCount(Table::TypeDef) + 1),
      outerTypes(definitions.size()),
      genericContexts(definitions.size()),
      defaultMemberNames(definitions.size()),
      signatures(metadata, arena, definitions, outerTypes) {}

AssemblyName AssemblyLoader::ReadName() const {
    auto number = [this](size_t column) { return int32_t(metadata.Get(Table::Assembly, 1, column)); };
    // Mind the columns: the Assembly table has the version from 1 and the name in 7, while
    // AssemblyRef, read below, has them from 0 and in 6.
    AssemblyName name{base::FromUtf8(metadata.NameAt(metadata.Get(Table::Assembly, 1, 7))),
                      AssemblyVersion{{number(1), number(2), number(3), number(4)}}};
    if (name.name.empty()) throw DamagedAssembly();
    return name;
}

AssemblyName AssemblyLoader::ReadReference(uint32_t row) const {
    auto number = [&](size_t column) { return int32_t(metadata.Get(Table::AssemblyRef, row, column)); };
    return {base::FromUtf8(metadata.NameAt(metadata.Get(Table::AssemblyRef, row, 6))),
            AssemblyVersion{{number(0), number(1), number(2), number(3)}}};
}

std::vector<AssemblyName> AssemblyLoader::ReadReferences() const {
    std::vector<AssemblyName> names;
    for (uint32_t row = 1; row <= metadata.RowCount(Table::AssemblyRef); ++row) names.push_back(ReadReference(row));
    return names;
}

std::vector<AssemblyName> AssemblyLoader::ReadForwardedAssemblies() const {
    // Many forwarded types can share one reference. The set keeps each row once, in ascending
    // order.
    std::set<uint32_t> rows;
    for (uint32_t row = 1; row <= metadata.RowCount(Table::ExportedType); ++row) {
        Token place = metadata.GetToken(Table::ExportedType, row, 4);
        // An exported type can also point to a file or to the exported type around it, and these
        // name no other assembly.
        if (place.table == Table::AssemblyRef && place.row != 0) rows.insert(place.row);
    }
    std::vector<AssemblyName> names;
    for (uint32_t row : rows) names.push_back(ReadReference(row));
    return names;
}

// The assemblyName must outlive the result, as each definition keeps a pointer to it. The result
// holds nested types too, in the order of their rows.
std::vector<const TypeDefinition*> AssemblyLoader::LoadTypes(const AssemblyName& assemblyName) {
    FindOuterTypes();
    FindAccessors();
    auto count = uint32_t(definitions.size());
    for (uint32_t row = 1; row < count; ++row) MakeDefinition(row, assemblyName);
    // Waits until all definitions are made, because a type can derive from one in a later row.
    for (uint32_t row = 1; row < count; ++row)
        if (definitions[row]) Try([&] { ReadBaseTypes(row); });
    std::vector<std::vector<const TypeDefinition*>> nestedTypes(count);
    for (uint32_t row = 1; row < count; ++row) {
        if (!definitions[row]) continue;
        // Goes before the members, so that the default member name of the type is already known
        // when they are read.
        Try([&] { ReadTypeAttributes(row); });
        ReadMembers(row);
        if (outerTypes[row]) nestedTypes[outerTypes[row]].push_back(definitions[row]);
    }
    // Needs typeParameters to be complete, with those of members, so it follows the loop above.
    ReadConstraints();
    std::vector<const TypeDefinition*> types;
    for (uint32_t row = 1; row < count; ++row) {
        if (!definitions[row]) continue;
        definitions[row]->contents.nestedTypes = {arena, std::move(nestedTypes[row])};
        types.push_back(definitions[row]);
    }
    return types;
}

void AssemblyLoader::FindOuterTypes() {
    for (uint32_t row = 1; row <= metadata.RowCount(Table::NestedClass); ++row) {
        Try([&] {
            Token nested = metadata.GetToken(Table::NestedClass, row, 0),
                  outer = metadata.GetToken(Table::NestedClass, row, 1);
            outerTypes[nested.row] = outer.row;
        });
    }
    // A row that names no nested type would write to slot 0. Walks outward stop at 0, so that slot
    // must lead nowhere.
    outerTypes[0] = 0;
    for (uint32_t row = 1; row <= metadata.RowCount(Table::InterfaceImpl); ++row)
        Try([&] {
            interfaces.emplace_back(metadata.Get(Table::InterfaceImpl, row, 0),
                                    metadata.GetToken(Table::InterfaceImpl, row, 1));
        });
    // ReadBaseTypes searches this by halves and needs it sorted by type. A stable sort keeps the
    // interfaces of one type in the order of the table.
    std::ranges::stable_sort(interfaces, {}, [](const auto& item) { return item.first; });
    for (uint32_t row = 1; row <= metadata.RowCount(Table::GenericParam); ++row) {
        Try([&] {
            genericRows.push_back(
                {metadata.GetToken(Table::GenericParam, row, 2), uint16_t(metadata.Get(Table::GenericParam, row, 0)), row});
        });
    }
    // The number counts too, since MakeTypeParameters appends the parameters in the order in which
    // it finds them.
    std::ranges::sort(genericRows, {}, [](const auto& item) { return std::pair(item.owner, item.number); });
}

void AssemblyLoader::FindAccessors() {
    for (uint32_t row = 1; row <= metadata.RowCount(Table::MethodSemantics); ++row) {
        Try([&] {
            Token method = metadata.GetToken(Table::MethodSemantics, row, 1);
            accessors.push_back({metadata.GetToken(Table::MethodSemantics, row, 2), method.row,
                                 uint16_t(metadata.Get(Table::MethodSemantics, row, 0))});
        });
    }
    std::ranges::stable_sort(accessors, {}, &Accessor::owner);
    auto findRanges = [this](Table map, std::map<uint32_t, Rows>& ranges) {
        // When a type stands in the map twice, its first range stays.
        for (uint32_t row = 1; row <= metadata.RowCount(map); ++row)
            Try([&] { ranges.try_emplace(metadata.Get(map, row, 0), metadata.GetRange(map, row, 1)); });
    };
    findRanges(Table::PropertyMap, properties);
    findRanges(Table::EventMap, events);
}

std::span<const AssemblyLoader::Accessor> AssemblyLoader::AccessorsOf(Token owner) const {
    // Relies on the sort in FindAccessors, which must have run. An owner without accessors gives
    // an empty span.
    auto found = std::ranges::equal_range(accessors, owner, {}, &Accessor::owner);
    return {found.begin(), found.end()};
}

// A nested type counts only when each type around it can be reached from outside as well. A nested
// public type (2) inside one that is not public (0) passes the first round and fails in the
// second, as 0 is not 1. The test against Access::Assembly depends on the order of the values in
// Access.
bool AssemblyLoader::IsExported(uint32_t type) const {
    for (int depth = 0; depth < NestingLimit; ++depth) {
        uint32_t visibility = metadata.Get(Table::TypeDef, type, 0) & VisibilityMask;
        if (outerTypes[type] == 0) return visibility == 1;
        if (AccessOf(visibility) <= Access::Assembly) return false;
        type = outerTypes[type];
    }
    // A type that lies in itself.
    return false;
}

void AssemblyLoader::MakeDefinition(uint32_t row, const AssemblyName& assemblyName) {
    // Types around others come first.
    std::vector<uint32_t> chain;
    Try([&] {
        // Must come before the loop below: it refuses types that lie in themselves, for which the
        // chain would grow without end.
        if (!IsExported(row)) return;
        for (uint32_t type = row; type != 0 && !definitions[type]; type = outerTypes[type]) chain.push_back(type);
    });
    while (!chain.empty()) {
        uint32_t type = chain.back();
        chain.pop_back();
        Try([&] {
            std::u16string_view name = signatures.KeepName(metadata.Get(Table::TypeDef, type, 1));
            if (name.empty()) throw DamagedAssembly();
            auto& definition = arena.Make<TypeDefinition>();
            uint32_t outer = outerTypes[type];
            definition.assemblyName = &assemblyName;
            definition.declaringType = definitions[outer];
            definition.namespaceName =
                outer ? definition.declaringType->namespaceName : signatures.KeepName(metadata.Get(Table::TypeDef, type, 2));
            uint32_t flags = metadata.Get(Table::TypeDef, type, 0);
            definition.access = AccessOf(flags);
            definition.isAbstract = flags & IsAbstract;
            definition.isSealed = flags & IsSealed;
            size_t outerCount = genericContexts[outer].size();
            // For "Dictionary`2+Enumerator" the outer context has 2 parameters and Enumerator adds
            // none. Its context thus has the same 2, while the subspan from 2 on leaves it no
            // parameters of its own.
            genericContexts[type] = MakeTypeParameters({Table::TypeDef, type}, type, definition, nullptr);
            definition.typeParameters = genericContexts[type].subspan(outerCount);
            definition.name = MakeGenericName(arena, name.substr(0, name.find(u'`')), definition.typeParameters.size());
            NameDefinition(arena, definition);
            // Set last, so that a failure in any step above leaves null for the check below.
            definitions[type] = &definition;
        });
        // Without the outer type, there are no inner ones.
        if (!definitions[type]) break;
    }
}

// Makes the parameters of a type or, when member is given, of that member. The list of a type
// begins with those of the types around it, because signatures number them all in one row; the
// list of a member starts empty.
TypeParameters AssemblyLoader::MakeTypeParameters(Token owner, uint32_t type, const TypeDefinition& definition,
                                                  const TypeMemberDefinition* member) {
    // A type repeats the parameters of the types around it.
    TypeParameters outer = member ? TypeParameters() : genericContexts[outerTypes[type]];
    std::vector<const TypeParameterDefinition*> parameters(outer.begin(), outer.end());
    auto rows = std::ranges::equal_range(genericRows, owner, {}, &GenericRow::owner);
    for (const GenericRow& item : rows) {
        if (item.number < outer.size()) continue;
        uint32_t flags = metadata.Get(Table::GenericParam, item.row, 1);
        auto& parameter = arena.Make<TypeParameterDefinition>();
        parameter.form = TypeForm::Parameter;
        parameter.name = signatures.KeepName(metadata.Get(Table::GenericParam, item.row, 3));
        parameter.qualifiedName = &QualifiedName::Make(arena, parameter.name);
        parameter.declaringType = &definition;
        parameter.declaringMember = member;
        // Counts only the own parameters: in Outer<T>.Inner<U>, U has number 1 in the table but
        // position 0.
        parameter.position = int32_t(parameters.size() - outer.size());
        parameter.variance = flags & 1   ? VarianceAnnotation::Covariant
                             : flags & 2 ? VarianceAnnotation::Contravariant
                                         : VarianceAnnotation::Invariant;
        parameter.hasReferenceTypeConstraint = flags & 4;
        parameter.hasNotNullableValueTypeConstraint = flags & 8;
        parameter.hasDefaultConstructorConstraint = flags & 16;
        parameters.push_back(&parameter);
        typeParameters.push_back({item.row, type, &parameter});
    }
    return KeepIn(arena, parameters);
}

void AssemblyLoader::ReadConstraints() {
    std::map<uint32_t, std::vector<const TypeReference*>> constraints;
    std::map<uint32_t, GenericContext> contexts;
    // Only parameters that were made get a context. Constraints on others find none below and are
    // passed over.
    for (const auto& [row, type, parameter] : typeParameters)
        contexts[row] = {genericContexts[type],
                         parameter->declaringMember ? parameter->declaringMember->typeParameters : TypeParameters()};
    for (uint32_t row = 1; row <= metadata.RowCount(Table::GenericParamConstraint); ++row) {
        Try([&] {
            uint32_t owner = metadata.Get(Table::GenericParamConstraint, row, 0);
            auto context = contexts.find(owner);
            if (context == contexts.end()) return;
            Token type = metadata.GetToken(Table::GenericParamConstraint, row, 1);
            if (type.row != 0) constraints[owner].push_back(&signatures.GetType(type, context->second));
        });
    }
    const TypeReference* object[] = {&MakeTypeReference(arena, u"System.Object")};
    const TypeReference* valueType[] = {&MakeTypeReference(arena, u"System.ValueType")};
    auto objectOnly = KeepIn(arena, std::vector(std::begin(object), std::end(object)));
    auto valueTypeOnly = KeepIn(arena, std::vector(std::begin(valueType), std::end(valueType)));
    // A parameter without listed constraints still gets a base type: System.ValueType when it must
    // be a value type, or else System.Object.
    for (auto& [row, type, parameter] : typeParameters) {
        auto own = constraints.find(row);
        parameter->contents.baseTypes = own != constraints.end()                       ? KeepIn(arena, own->second)
                                        : parameter->hasNotNullableValueTypeConstraint ? valueTypeOnly
                                                                                       : objectOnly;
    }
}

TypeDefinitionKind AssemblyLoader::KindOf(uint32_t row, Token baseType) const {
    if (metadata.Get(Table::TypeDef, row, 0) & IsInterface) return TypeDefinitionKind::Interface;
    // System.Object has no base type. A TypeSpec is a constructed type such as List<int>, and none
    // of the special bases below is generic.
    if (baseType.row == 0 || baseType.table == Table::TypeSpec) return TypeDefinitionKind::Class;
    // TypeDef and TypeRef both have the name in column 1 and the namespace in column 2, so one
    // look-up serves either table.
    if (metadata.NameAt(metadata.Get(baseType.table, baseType.row, 2)) != "System") return TypeDefinitionKind::Class;
    std::string_view name = metadata.NameAt(metadata.Get(baseType.table, baseType.row, 1));
    if (name == "Enum") return TypeDefinitionKind::Enumeration;
    if (name == "MulticastDelegate") return TypeDefinitionKind::Delegate;
    // System.Enum itself derives from System.ValueType and yet is a class.
    bool isStructure = name == "ValueType" && definitions[row]->name != u"Enum";
    return isStructure ? TypeDefinitionKind::Structure : TypeDefinitionKind::Class;
}

void AssemblyLoader::ReadBaseTypes(uint32_t row) {
    TypeDefinition& type = *definitions[row];
    Token baseType = metadata.GetToken(Table::TypeDef, row, 3);
    type.kind = KindOf(row, baseType);
    std::vector<const TypeReference*> baseTypes;
    auto add = [&](Token token) {
        // Others cannot name what is not exported.
        if (token.row != 0 && (token.table != Table::TypeDef || definitions[token.row]))
            baseTypes.push_back(&signatures.GetType(token, ContextOf(row)));
    };
    // The base class goes first, then the interfaces. Each has its own Try, so one that cannot be
    // read does not take the others with it.
    Try([&] { add(baseType); });
    for (const auto& item : std::ranges::equal_range(interfaces, row, {}, [](const auto& i) { return i.first; }))
        Try([&] { add(item.second); });
    type.contents.baseTypes = KeepIn(arena, baseTypes);
}

void AssemblyLoader::ReadTypeAttributes(uint32_t row) {
    TypeDefinition& type = *definitions[row];
    attributes.ForEach({Table::TypeDef, row}, [&](KnownAttribute attribute, ByteReader& arguments) {
        switch (attribute) {
            case KnownAttribute::StandardModule:
                type.isStandardModule = true;
                break;
            case KnownAttribute::Extension:
                type.isExtension = true;
                break;
            case KnownAttribute::Obsolete:
                type.isObsolete = true;
                break;
            case KnownAttribute::EditorBrowsable: {
                uint32_t state = arguments.Int();
                // In EditorBrowsableState, 1 is Never and 2 is Advanced. The |= keeps a mark that
                // is already set.
                type.isHidden |= state == 1;
                type.isAdvanced |= state == 2;
                break;
            }
            case KnownAttribute::DefaultMember:
                defaultMemberNames[row] = base::FromUtf8(AttributeTable::ReadText(arguments));
                break;
            default:
                break;
        }
    });
}

}  // namespace veltramond::languages::dotnet
