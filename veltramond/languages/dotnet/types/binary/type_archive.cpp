/*
 * Packs the types of an assembly into a short string of bytes and builds the assembly again from
 * such a string. Numbers take only the bytes they need, and texts and types that were already
 * written are replaced by their numbers. Neither side stores these numbers with the items:
 * TypeWriter and TypeReader hand them out in the same order, so a change to the order on one side
 * needs the same change on the other. ReadTypes checks what it reads and answers null when the
 * bytes make no sense.
 */
#include "veltramond/languages/dotnet/types/binary/type_archive.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/binary/byte_reader.h"
#include "veltramond/languages/dotnet/types/type_names.h"

#include <algorithm>
#include <unordered_map>

// Writer and reader go the same way through an assembly: first the outlines of all types, then what they consist of. A type
// stands where it is first named, and has a number from then on. So nothing can point forward, and nothing lies in itself.
namespace veltramond::languages::dotnet {
namespace {

// The place in the list is the number of the bit, so moving an entry changes what stored bytes
// mean. One added at the end reads as false from bytes that were written before.
constexpr bool TypeFacts::*TypeFlags[] = {
    &TypeFacts::isAbstract, &TypeFacts::isSealed,    &TypeFacts::isAdvanced,       &TypeFacts::isHidden,
    &TypeFacts::isObsolete, &TypeFacts::isExtension, &TypeFacts::isStandardModule,
};
// The writer gathers the bits in 32, which leaves room behind these sixteen.
constexpr bool TypeMemberDefinition::*MemberFlags[] = {
    &TypeMemberDefinition::isAbstract,  &TypeMemberDefinition::isAdvanced,
    &TypeMemberDefinition::isAsync,     &TypeMemberDefinition::isDefault,
    &TypeMemberDefinition::isExtension, &TypeMemberDefinition::isDynamicReturnType,
    &TypeMemberDefinition::isFinal,     &TypeMemberDefinition::isHidden,
    &TypeMemberDefinition::isLiteral,   &TypeMemberDefinition::isImplicitDefaultConstructor,
    &TypeMemberDefinition::isObsolete,  &TypeMemberDefinition::isOverride,
    &TypeMemberDefinition::isReadOnly,  &TypeMemberDefinition::isStatic,
    &TypeMemberDefinition::isVirtual,   &TypeMemberDefinition::isWriteOnly,
};
constexpr bool ParameterDefinition::*ParameterFlags[] = {
    &ParameterDefinition::isByReference, &ParameterDefinition::isOutput,    &ParameterDefinition::isParameterArray,
    &ParameterDefinition::isOptional,    &ParameterDefinition::isExtension, &ParameterDefinition::isDynamicType,
};
// Only the constraints that name no type. The others are written as the base types of the
// parameter.
constexpr bool TypeParameterDefinition::*ConstraintFlags[] = {
    &TypeParameterDefinition::hasDefaultConstructorConstraint,
    &TypeParameterDefinition::hasNotNullableValueTypeConstraint,
    &TypeParameterDefinition::hasReferenceTypeConstraint,
};

// How a type is written: one of these, or its number behind them
constexpr uint32_t NoType = 0, NewType = 1, FirstNumber = 2;

class TypeWriter {
public:
    std::string Write(const BinaryAssembly& assembly) {
        WriteName(assembly.Name());
        // Both lists have the same form, and the reader calls ReadNames twice in this order.
        for (const auto* names : {&assembly.AssemblyReferences(), &assembly.ForwardedAssemblies()}) {
            Number(names->size());
            for (const AssemblyName& name : *names) WriteName(name);
        }
        Collect(assembly.GlobalNamespace());
        Number(definitions.size());
        // With all outlines written first, base types and members can name any type collected here
        // by its number, even one that comes later in the list.
        for (const TypeDefinition* type : definitions) WriteOutline(*type);
        for (const TypeDefinition* type : definitions) {
            List(type->BaseTypes());
            // The constraints of a type's parameters wait until here, because they may name types
            // whose outlines come later.
            for (const auto* parameter : type->typeParameters) List(parameter->BaseTypes());
            Number(type->Members().size());
            for (const auto* member : type->Members()) WriteMember(*member);
        }
        return std::move(bytes);
    }

private:
    // An outer type goes in before the types nested in it, as WriteOutline looks up the number of
    // the outer type and needs it to be there. The lambda gets itself as an argument so that it
    // can call itself.
    void Collect(const NamespaceDefinition& space) {
        auto add = [this](auto& self, const auto& types) -> void {
            for (const TypeDefinition* type : types) {
                definitions.push_back(type);
                self(self, type->NestedTypes());
            }
        };
        add(add, space.Types());
        for (const auto& child : space.Children()) Collect(*child);
    }

    // Seven bits go into each byte, the lowest first, and the top bit says that more follow. 300
    // becomes 0xAC 0x02, and numbers below 128 take one byte.
    void Number(uint64_t number) {
        for (; number >= 0x80; number >>= 7) bytes.push_back(char(number | 0x80));
        bytes.push_back(char(number));
    }
    // A new text is written as 0, its length and its bytes; after that its number is enough.
    // Numbers start at 1, because 0 stands for a new text.
    void Text(std::u16string_view text) {
        auto [known, isNew] = texts.try_emplace(std::u16string(text), texts.size() + 1);
        Number(isNew ? 0 : known->second);
        if (!isNew) return;
        std::string utf8 = base::ToUtf8(text);
        Number(utf8.size());
        bytes += utf8;
    }
    // Flag i becomes bit i. If the first and the third are set, the number is 5.
    template <class T, size_t count>
    void Flags(const T& object, bool T::*const (&flags)[count]) {
        uint32_t all = 0;
        for (size_t i = 0; i < count; ++i) all |= uint32_t(object.*flags[i]) << i;
        Number(all);
    }
    void List(std::span<const TypeReference* const> types) {
        Number(types.size());
        for (const TypeReference* type : types) WriteType(type);
    }
    void WriteName(const AssemblyName& name) { Text(name.FullName()); }

    void WriteOutline(const TypeDefinition& type) {
        // The number is taken before the parameters take theirs, just as ReadOutline puts the type
        // into its list before it reads them.
        numbers.emplace(&type, numbers.size());
        // The mark and the count behind it are left out, since the reader makes them again from
        // the number of parameters.
        Text(type.name.substr(0, type.name.find(u'`')));
        Text(type.namespaceName);
        // One is added so that 0 can stand for a type that is not nested.
        Number(type.declaringType ? numbers.at(type.declaringType) + 1 : 0);
        Number(uint32_t(type.kind));
        Number(uint32_t(type.access));
        // The flags are members of TypeFacts while the object is a TypeDefinition, so the template
        // cannot work out its type alone.
        Flags<TypeFacts>(type, TypeFlags);
        WriteParameters(type.typeParameters);
    }

    // The base types of the parameters are not written here but after the whole list, because a
    // constraint on the first parameter may name the second.
    void WriteParameters(std::span<const TypeParameterDefinition* const> parameters) {
        Number(parameters.size());
        for (const auto* parameter : parameters) {
            numbers.emplace(parameter, numbers.size());
            Text(parameter->name);
            Number(uint32_t(parameter->variance));
            Flags(*parameter, ConstraintFlags);
        }
    }

    void WriteMember(const TypeMemberDefinition& member) {
        Text(member.name);
        Number(uint32_t(member.kind));
        for (Access access : {member.access, member.getterAccess, member.setterAccess}) Number(uint32_t(access));
        Flags(member, MemberFlags);
        WriteParameters(member.typeParameters);
        for (const auto* parameter : member.typeParameters) List(parameter->BaseTypes());
        // A member may lack a return type, which WriteType puts down as NoType.
        WriteType(member.returnType);
        Number(member.parameters.size());
        for (const ParameterDefinition& parameter : member.parameters) {
            Text(parameter.name);
            Flags(parameter, ParameterFlags);
            WriteType(parameter.type);
        }
    }

    void WriteType(const TypeReference* type) {
        if (!type) return Number(NoType);
        auto known = numbers.find(type);
        // The very first type has the number 0 and is written as 2, since 0 and 1 are taken by
        // NoType and NewType.
        if (known != numbers.end()) return Number(FirstNumber + known->second);
        Number(NewType);
        const QualifiedName& name = *type->qualifiedName;
        // A damaged file may have two types of one name. Only one of them is there for others.
        const TypeDefinition* stem = numbers.contains(type->stem) ? type->stem : nullptr;
        WriteType(stem);
        WriteType(type->outerType);
        // The element names follow the list, one for each argument and empty where there is none.
        // They belong to this use of the argument and not to its type, so they cannot go with the
        // type.
        List(type->typeArguments);
        for (size_t i = 0; i < type->typeArguments.size(); ++i) Text(name.identifiers.back()->typeArguments[i]->elementName);
        Number(uint32_t(name.pointerLevel));
        Number(name.arrayRankSpecifiers.size());
        for (int32_t rank : name.arrayRankSpecifiers) Number(uint32_t(rank));
        // An array of a type of this assembly is called as that type.
        bool hasName = !stem || name.identifiers.back() != stem->qualifiedName->identifiers.back();
        // With an outer type the reader takes the leading identifiers from there, and only the
        // last one has to be written.
        size_t first = type->outerType ? name.identifiers.size() - 1 : 0;
        // A zero tells the reader to take the whole name from the stem.
        Number(hasName ? name.identifiers.size() - first : 0);
        for (size_t i = first; hasName && i < name.identifiers.size(); ++i) Text(name.identifiers[i]->text);
        // Comes last, because the types inside take their numbers while they are written. If a
        // generic type and its argument are both new, the argument gets the lower number.
        numbers.emplace(type, numbers.size());
    }

    std::string bytes;
    // Numbers from 1.
    std::unordered_map<std::u16string, size_t> texts;
    // Numbers from 0, for definitions, type parameters and references together. The key is the
    // address, so two equal references in different places are written twice.
    std::unordered_map<const TypeReference*, size_t> numbers;
    std::vector<const TypeDefinition*> definitions;
};

class TypeReader {
public:
    TypeReader(std::string_view bytes, AstArena& arena) : reader(bytes), arena(arena) {}

    AssemblyName ReadName() { return AssemblyName::ParseFullName(Text()); }
    std::vector<AssemblyName> ReadNames() {
        std::vector<AssemblyName> names;
        for (size_t left = Count(); left > 0; --left) names.push_back(ReadName());
        return names;
    }

    // Returns only the outermost types; the nested ones hang on the type around them. Each type
    // keeps the address of the assembly name, so that must live as long as the types.
    std::vector<const TypeDefinition*> ReadTypes(const AssemblyName& assemblyName) {
        std::vector<TypeDefinition*> definitions;
        std::vector<const TypeDefinition*> outermost;
        std::unordered_map<const TypeDefinition*, std::vector<const TypeDefinition*>> nested;
        for (size_t left = Count(); left > 0; --left) {
            TypeDefinition& type = ReadOutline(assemblyName);
            definitions.push_back(&type);
            (type.declaringType ? nested[type.declaringType] : outermost).push_back(&type);
        }
        // Goes through the types a second time, now that each has its place in the list and can be
        // named by the contents of any other.
        for (TypeDefinition* type : definitions) {
            type->contents.baseTypes = List();
            ReadConstraints(type->typeParameters);
            std::vector<const TypeMemberDefinition*> members;
            for (size_t left = Count(); left > 0; --left) members.push_back(&ReadMember(*type));
            type->contents.members = {arena, std::move(members)};
            // A type appears once in the list, so its nested types can be moved out.
            auto inner = nested.find(type);
            if (inner != nested.end()) type->contents.nestedTypes = {arena, std::move(inner->second)};
        }
        return outermost;
    }

private:
    static constexpr int DepthLimit = 100;

    // Takes nine bytes at most, which make 63 bits, so no shift goes beyond the number. A ninth
    // byte that still announces another one is refused.
    uint64_t Number() {
        uint64_t number = 0;
        for (int shift = 0; shift < 63; shift += 7) {
            uint8_t byte = reader.Byte();
            number |= uint64_t(byte & 0x7F) << shift;
            if (byte < 0x80) return number;
        }
        throw DamagedAssembly();
    }
    /// Each item takes a byte at least.
    size_t Count() {
        // Holding the count against the bytes left also keeps a damaged number from asking for a
        // huge list before the first item is read.
        uint64_t count = Number();
        if (count > reader.BytesLeft()) throw DamagedAssembly();
        return size_t(count);
    }
    // Takes the greatest value allowed and gives back one of the same type, so a stored number
    // cannot become a value beyond it. An enumerator placed behind the one given here would be
    // refused.
    template <class T>
    T Value(T last) {
        uint64_t number = Number();
        if (number > uint64_t(last)) throw DamagedAssembly();
        return T(number);
    }
    // The views point into the arena, so they stay good when the list grows.
    std::u16string_view Text() {
        uint64_t number = Number();
        if (number > texts.size()) throw DamagedAssembly();
        if (number > 0) return texts[number - 1];
        return texts.emplace_back(arena.MakeName(base::FromUtf8(reader.Take(Count()))));
    }
    // Bits beyond the end of the list are passed over.
    template <class T, size_t count>
    void Flags(T& object, bool T::*const (&flags)[count]) {
        uint64_t all = Number();
        for (size_t i = 0; i < count; ++i) object.*flags[i] = all >> i & 1;
    }
    std::span<const TypeReference* const> List(int depth = 0) {
        std::vector<const TypeReference*> list;
        for (size_t left = Count(); left > 0; --left) {
            list.push_back(ReadType(depth));
            // Only a single type, such as a return type, may be missing. In a list each one must
            // be there.
            if (!list.back()) throw DamagedAssembly();
        }
        return KeepIn(arena, list);
    }

    // Fills in all but the base types, members and nested types, which ReadTypes adds later.
    TypeDefinition& ReadOutline(const AssemblyName& assemblyName) {
        auto& type = arena.Make<TypeDefinition>();
        types.push_back(&type);
        std::u16string_view name = Text();
        type.namespaceName = Text();
        uint64_t outer = Number();
        // The type itself is already the last in the list, and this refuses it as its own outer
        // type. For the first type the list has one entry, so only 0 passes. Type parameters stand
        // in the same list and cannot be outer types.
        if (outer >= types.size() || (outer > 0 && !types[outer - 1]->isDefinition)) throw DamagedAssembly();
        if (outer > 0) type.declaringType = types[outer - 1]->AsDefinition();
        type.kind = Value(TypeDefinitionKind::Structure);
        type.access = Value(Access::Public);
        Flags<TypeFacts>(type, TypeFlags);
        type.assemblyName = &assemblyName;
        // The parameters must be read before the name is made, because their number is part of it.
        type.typeParameters = ReadParameters(type, nullptr);
        type.name = MakeGenericName(arena, name, type.typeParameters.size());
        NameDefinition(arena, type);
        return type;
    }

    // For the parameters of a type the member is null. Their base types stay empty until
    // ReadConstraints runs, when all parameters of the list can be named.
    std::span<const TypeParameterDefinition* const> ReadParameters(const TypeDefinition& type,
                                                                   const TypeMemberDefinition* member) {
        std::vector<const TypeParameterDefinition*> parameters;
        for (size_t left = Count(); left > 0; --left) {
            auto& parameter = arena.Make<TypeParameterDefinition>();
            types.push_back(&parameter);
            parameter.form = TypeForm::Parameter;
            parameter.name = Text();
            parameter.qualifiedName = &QualifiedName::Make(arena, parameter.name);
            parameter.declaringType = &type;
            parameter.declaringMember = member;
            // The parameter is not in the list yet, so positions count from 0.
            parameter.position = int32_t(parameters.size());
            parameter.variance = Value(VarianceAnnotation::Contravariant);
            Flags(parameter, ConstraintFlags);
            parameters.push_back(&parameter);
        }
        return KeepIn(arena, parameters);
    }
    void ReadConstraints(std::span<const TypeParameterDefinition* const> parameters) {
        // They are still being read.
        for (const auto* parameter : parameters)
            const_cast<TypeParameterDefinition*>(parameter)->contents.baseTypes = List();
    }

    // Reads the fields in the order of WriteMember. The parameters come before the return type and
    // the rest of the signature, which may name them by number.
    const TypeMemberDefinition& ReadMember(const TypeDefinition& type) {
        auto& member = arena.Make<TypeMemberDefinition>();
        member.declaringType = &type;
        member.name = Text();
        member.kind = Value(TypeMemberDefinitionKind::Property);
        for (Access* access : {&member.access, &member.getterAccess, &member.setterAccess}) *access = Value(Access::Public);
        Flags(member, MemberFlags);
        member.typeParameters = ReadParameters(type, &member);
        ReadConstraints(member.typeParameters);
        member.returnType = ReadType();
        std::vector<ParameterDefinition> parameters(Count());
        for (ParameterDefinition& parameter : parameters) {
            parameter.declaringMember = &member;
            parameter.name = Text();
            Flags(parameter, ParameterFlags);
            parameter.type = ReadType();
        }
        member.parameters = KeepIn(arena, parameters);
        return member;
    }

    // Gives null for NoType, a type from the list for a known number, and otherwise builds a new
    // one from the parts that follow.
    const TypeReference* ReadType(int depth = 0) {
        uint64_t number = Number();
        if (number == NoType) return nullptr;
        if (number >= FirstNumber) {
            // Subtracting on this side avoids a sum that could overflow.
            if (number - FirstNumber >= types.size()) throw DamagedAssembly();
            return types[number - FirstNumber];
        }
        // Only types written out in full lead deeper, and damaged bytes could nest them until the
        // stack runs out.
        if (depth == DepthLimit) throw DamagedAssembly();
        auto& type = arena.Make<TypeReference>();
        const TypeReference* stem = ReadType(depth + 1);
        // The number may lead to any type in the list, but only a definition can be a stem.
        if (stem && !stem->isDefinition) throw DamagedAssembly();
        type.stem = stem ? stem->AsDefinition() : nullptr;
        type.outerType = ReadType(depth + 1);
        type.typeArguments = List(depth + 1);
        std::vector<std::u16string_view> elementNames;
        for (const TypeReference* argument : type.typeArguments) {
            elementNames.push_back(Text());
            // The size is not stored but summed up again from the arguments, and the limit keeps
            // repeated nesting from overflowing it.
            type.size = std::min(type.size + argument->size, TypeReference::SizeLimit);
        }
        auto& name = arena.MakeNode<QualifiedName>();
        // Not stored either: only a name built on a type parameter, such as an array of it, is not
        // global.
        name.isGlobal = !type.stem || type.stem->form != TypeForm::Parameter;
        name.pointerLevel = Value(TypeReference::SizeLimit);
        // SignatureReader has the same upper limit for the rank of an array.
        for (size_t left = Count(); left > 0; --left) name.arrayRankSpecifiers.Add(arena, Value(32));
        ReadIdentifiers(type, elementNames, name);
        type.qualifiedName = &name;
        // Only now does the type get its number, after all types inside it, as in WriteType.
        types.push_back(&type);
        return &type;
    }

    // A count of 0 takes all identifiers from the stem. Otherwise the identifiers that follow are
    // put behind those of the outer type, if there is one.
    void ReadIdentifiers(const TypeReference& type, const std::vector<std::u16string_view>& elementNames,
                         QualifiedName& name) {
        size_t count = Count();
        const TypeReference* source = count == 0 ? type.stem : type.outerType;
        if (count == 0 && !source) throw DamagedAssembly();
        if (source)
            for (SimpleName* identifier : source->qualifiedName->identifiers) name.identifiers.Add(arena, identifier);
        for (size_t i = 0; i < count; ++i) name.identifiers.Add(arena, &SimpleName::Make(arena, Text()));
        // With a count of 0 the last identifier is the stem's own node, and adding arguments to it
        // would change the definition for everyone.
        for (size_t i = 0; count > 0 && i < elementNames.size(); ++i) {
            auto* argument = const_cast<QualifiedName*>(type.typeArguments[i]->qualifiedName);
            if (!elementNames[i].empty()) {
                // The argument's name is shared by all uses of that type, so the element name goes
                // onto a copy.
                argument = &argument->Clone(arena);
                argument->elementName = elementNames[i];
            }
            name.identifiers.back()->typeArguments.Add(arena, argument);
        }
    }

    ByteReader reader;
    AstArena& arena;
    std::vector<std::u16string_view> texts;
    // The place of a type here is the number the writer gave it, so each push must match an entry
    // in the writer's numbers.
    std::vector<const TypeReference*> types;
};

}  // namespace

// Each call has its own writer, because Write moves the bytes out and the numbers count only
// within one string.
std::string WriteTypes(const BinaryAssembly& assembly) {
    return TypeWriter().Write(assembly);
}

base::Ref<const BinaryAssembly> ReadTypes(std::string_view bytes, std::filesystem::path location) {
    try {
        auto assembly = base::Make<BinaryAssembly>();
        // All types go into the arena of the assembly that is returned, and so live as long as it
        // does.
        TypeReader reader(bytes, assembly->arena);
        // Must be set before the types are read, since each of them points at this name.
        assembly->name = base::Make<AssemblyName>(reader.ReadName());
        assembly->references = reader.ReadNames();
        assembly->forwarded = reader.ReadNames();
        auto types = reader.ReadTypes(*assembly->name);
        // Only the outermost types are handed over; the nested ones are reached through them.
        assembly->globalNamespace = NamespaceDefinition::Exchange(nullptr, {}, types, true);
        assembly->SetLocation(std::move(location));
        return assembly;
    } catch (const DamagedAssembly&) {
        return nullptr;
    } catch (const base::Exception&) {
        // No assembly has such a name.
        return nullptr;
    }
}

}  // namespace veltramond::languages::dotnet
