/*
 * Turns the fields, methods, properties and events of one type from metadata rows into member
 * definitions in the arena. ReadMembers runs the four readers over one shared list, then sorts it
 * and hands it to the type. Each reader checks access first, builds a member and appends it as its
 * last act, so damage found midway is caught by Try, costs that row alone and sets hasErrors. The
 * definitions, generic contexts, accessors, property and event ranges and default member names
 * must be filled before, since the readers just look them up.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/types/binary/assembly_loader.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

constexpr uint32_t AccessMask = 7;
// Flags of fields
constexpr uint32_t IsStatic = 0x10;  // Of methods, too
// 0x20 and 0x40 mean something else for methods below, so flags must be tested with the constants
// of the table they came from.
constexpr uint32_t IsInitOnly = 0x20;
constexpr uint32_t IsLiteral = 0x40;
// Flags of methods
constexpr uint32_t IsFinal = 0x20;
constexpr uint32_t IsVirtual = 0x40;
constexpr uint32_t HasNewSlot = 0x100;
constexpr uint32_t IsAbstract = 0x400;
constexpr uint32_t HasSpecialName = 0x800;
// Roles of accessors
constexpr uint16_t Setter = 1;
constexpr uint16_t Getter = 2;
// The first byte of a method's signature
constexpr uint8_t IsGeneric = 0x10;

// Eight entries cover every value of the three masked bits, so any flags give a valid index. 0x16
// holds 6 and gives Public, whatever the higher bits say.
Access AccessOf(uint32_t flags) {
    constexpr Access Accesses[] = {Access::Private, Access::Private,          Access::FamilyOrAssembly, Access::Assembly,
                                   Access::Family,  Access::FamilyOrAssembly, Access::Public,           Access::Private};
    return Accesses[flags & AccessMask];
}

// Relies on the order of the Access values: what other assemblies can reach must stand behind
// Assembly. ReadProperties picks the wider of two accesses with std::max and needs the same order.
bool IsUsable(Access access) {
    return access > Access::Assembly;
}

void SetAccess(TypeMemberDefinition& member, Access access) {
    member.access = member.getterAccess = member.setterAccess = access;
}

}  // namespace

// Needs a definition for this row, which it dereferences at once. Each reader has a Try of its own
// besides the one around each row, so a bad range costs one kind of member and not those read
// after it.
void AssemblyLoader::ReadMembers(uint32_t row) {
    TypeDefinition& type = *definitions[row];
    Members members;
    Try([&] { ReadFields(row, members); });
    Try([&] { ReadMethods(row, members); });
    Try([&] { ReadProperties(row, members); });
    Try([&] { ReadEvents(row, members); });
    auto isDefaultConstructor = [](const auto* member) { return member->name == u".ctor" && member->parameters.empty(); };
    // A structure can be made without arguments even if metadata holds no constructor for that, so
    // one is added. This has to wait for the methods, or an explicit one would be doubled. A
    // static constructor does not count, as its name is .cctor.
    if (type.kind == TypeDefinitionKind::Structure && std::ranges::none_of(members, isDefaultConstructor)) {
        auto& constructor = arena.Make<TypeMemberDefinition>();
        constructor.name = u".ctor";
        constructor.kind = TypeMemberDefinitionKind::Constructor;
        constructor.returnType = constructor.declaringType = &type;
        constructor.isImplicitDefaultConstructor = true;
        SetAccess(constructor, Access::Public);
        members.push_back(&constructor);
    }
    // Fewest parameters first, then fewest type parameters: F(), F<T>() and F(x) have the keys (0,
    // 0), (0, 1) and (1, 0). Being stable, the sort leaves members with equal keys as they were
    // read, fields before methods before properties before events.
    std::ranges::stable_sort(
        members, {}, [](const auto* member) { return std::pair(member->parameters.size(), member->typeParameters.size()); });
    type.contents.members = {arena, std::move(members)};
}

void AssemblyLoader::ReadFields(uint32_t row, Members& members) {
    // Column 4 of a type gives its run of fields, and column 5, in ReadMethods, its run of
    // methods. The end is exclusive.
    auto [first, end] = metadata.GetRange(Table::TypeDef, row, 4);
    for (uint32_t field = first; field < end; ++field) {
        Try([&] {
            uint32_t flags = metadata.Get(Table::Field, field, 0);
            if (!IsUsable(AccessOf(flags))) return;
            std::u16string_view name = signatures.KeepName(metadata.Get(Table::Field, field, 1));
            // This field holds the number of an enumeration value and is no member that source
            // code uses.
            if (name == u"value__") return;
            ByteReader signature = metadata.BlobAt(metadata.Get(Table::Field, field, 2));
            // The first byte marks the signature as that of a field; the type follows it.
            signature.Skip(1);
            auto& member = arena.Make<TypeMemberDefinition>();
            member.name = name;
            member.declaringType = definitions[row];
            member.kind = TypeMemberDefinitionKind::Field;
            SetAccess(member, AccessOf(flags));
            member.isStatic = flags & IsStatic;
            member.isReadOnly = flags & IsInitOnly;
            member.isLiteral = flags & IsLiteral;
            Token token{Table::Field, field};
            member.returnType = NameElements(token, signatures.ReadType(signature, ContextOf(row)).reference);
            ReadMemberAttributes(token, member);
            members.push_back(&member);
        });
    }
}

void AssemblyLoader::ReadMethods(uint32_t row, Members& members) {
    auto [first, end] = metadata.GetRange(Table::TypeDef, row, 5);
    for (uint32_t method = first; method < end; ++method) {
        Try([&] {
            uint32_t flags = metadata.Get(Table::MethodDef, method, 2);
            if (!IsUsable(AccessOf(flags))) return;
            std::string_view name = metadata.NameAt(metadata.Get(Table::MethodDef, method, 3));
            bool isConstructor = name == ".ctor" || name == ".cctor";
            // Both signs are needed: an ordinary method may have a name that begins with op_ and
            // stays a method, while a special name without the prefix is taken for an accessor.
            bool isOperator = name.starts_with("op_") && flags & HasSpecialName;
            // Accessors show in their properties and events.
            if (flags & HasSpecialName && !isConstructor && !isOperator) return;
            auto* member = ReadMethod(method, row);
            member->kind = isConstructor ? TypeMemberDefinitionKind::Constructor
                           : isOperator  ? TypeMemberDefinitionKind::Operator
                                         : TypeMemberDefinitionKind::Method;
            // The signature of a constructor returns void; here its result is the type it makes.
            if (isConstructor) member->returnType = definitions[row];
            members.push_back(member);
        });
    }
}

TypeMemberDefinition* AssemblyLoader::ReadMethod(uint32_t row, uint32_t type) {
    Token token{Table::MethodDef, row};
    uint32_t flags = metadata.Get(Table::MethodDef, row, 2);
    auto& method = arena.Make<TypeMemberDefinition>();
    method.name = signatures.KeepName(metadata.Get(Table::MethodDef, row, 3));
    method.declaringType = definitions[type];
    SetAccess(method, AccessOf(flags));
    method.isStatic = flags & IsStatic;
    method.isFinal = flags & IsFinal;
    method.isVirtual = flags & IsVirtual;
    // A virtual method without a new slot takes over that of a base method: flags 0x40 make an
    // override, 0x140 do not.
    method.isOverride = method.isVirtual && !(flags & HasNewSlot);
    method.isAbstract = flags & IsAbstract;
    // Must come before ReadParameterFacts, which copies isExtension to the first parameter.
    ReadMemberAttributes(token, method);

    ByteReader signature = metadata.BlobAt(metadata.Get(Table::MethodDef, row, 4));
    GenericContext context = ContextOf(type);
    // The number of type parameters is present only with this bit and must be read past to reach
    // the number of parameters. The context needs the type parameters before any type is read,
    // since the result and the parameters may refer to them.
    if (signature.Byte() & IsGeneric) {
        signature.Compressed();
        context.ofMethod = method.typeParameters = MakeTypeParameters(token, type, *definitions[type], &method);
    }
    uint32_t count = signature.Compressed();
    method.returnType = signatures.ReadType(signature, context).reference;
    auto parameters = ReadParameters(signature, count, context, method);
    ReadParameterFacts(row, method, parameters);
    method.parameters = KeepIn(arena, parameters);
    return &method;
}

// Goes on where the caller left the signature, right behind the type of the result. Names are not
// in a signature, so the callers add them afterwards. Each parameter keeps the address of the
// member, which must therefore already lie in its final place.
std::vector<ParameterDefinition> AssemblyLoader::ReadParameters(ByteReader& signature, uint32_t count,
                                                                const GenericContext& context,
                                                                const TypeMemberDefinition& member) {
    // A type takes at least one byte, so a count of 5 with 3 bytes left cannot be right. This
    // stops a damaged count before the loop starts.
    if (count > signature.BytesLeft()) throw DamagedAssembly();
    std::vector<ParameterDefinition> parameters;
    for (uint32_t i = 0; i < count; ++i) {
        auto type = signatures.ReadType(signature, context);
        ParameterDefinition parameter;
        parameter.type = type.reference;
        parameter.declaringMember = &member;
        parameter.isByReference = type.isByReference;
        parameters.push_back(parameter);
    }
    return parameters;
}

// Fills in what the signature leaves out, from the Param rows of the method. A parameter without
// such a row keeps its defaults and has no name.
void AssemblyLoader::ReadParameterFacts(uint32_t method, TypeMemberDefinition& member,
                                        std::vector<ParameterDefinition>& parameters) {
    constexpr uint32_t IsOut = 2, IsOptional = 0x10;
    if (!parameters.empty()) parameters[0].isExtension = member.isExtension;
    auto [first, end] = metadata.GetRange(Table::MethodDef, method, 5);
    for (uint32_t row = first; row < end; ++row) {
        Token token{Table::Param, row};
        uint32_t place = metadata.Get(Table::Param, row, 1);
        // The result comes first.
        if (place == 0) {
            // Tuple names and a dynamic result are recorded at the row of the result, not at that
            // of the method.
            member.returnType = NameElements(token, member.returnType);
            ReadMemberAttributes(token, member);
        }
        // Parameters count from 1, so place 2 fills parameters[1]. A place behind the last
        // parameter would write past the vector.
        if (place == 0 || place > parameters.size()) continue;
        ParameterDefinition& parameter = parameters[place - 1];
        uint32_t flags = metadata.Get(Table::Param, row, 0);
        parameter.name = signatures.KeepName(metadata.Get(Table::Param, row, 2));
        parameter.isOutput = flags & IsOut;
        parameter.isOptional = flags & IsOptional;
        attributes.ForEach(token, [&](KnownAttribute attribute, ByteReader&) {
            // The callback runs once for each attribute, so a plain assignment would let a later
            // one clear what an earlier one set.
            parameter.isParameterArray |= attribute == KnownAttribute::ParamArray;
            parameter.isDynamicType |= attribute == KnownAttribute::Dynamic;
        });
    }
}

void AssemblyLoader::ReadProperties(uint32_t row, Members& members) {
    auto range = properties.find(row);
    if (range == properties.end()) return;
    for (uint32_t property = range->second.first; property < range->second.second; ++property) {
        Try([&] {
            Token token{Table::Property, property};
            uint32_t getter = 0, setter = 0;
            for (const Accessor& accessor : AccessorsOf(token)) {
                if (accessor.role & Getter) getter = accessor.method;
                if (accessor.role & Setter) setter = accessor.method;
            }
            // Rows count from 1, so 0 stands for a missing accessor. Its flags are then 0, which
            // means private, and the other accessor decides the access.
            auto flagsOf = [this](uint32_t method) { return method ? metadata.Get(Table::MethodDef, method, 2) : 0; };
            Access getterAccess = AccessOf(flagsOf(getter)), setterAccess = AccessOf(flagsOf(setter));
            if (!IsUsable(std::max(getterAccess, setterAccess))) return;

            auto& member = arena.Make<TypeMemberDefinition>();
            member.name = signatures.KeepName(metadata.Get(Table::Property, property, 1));
            member.declaringType = definitions[row];
            member.kind = TypeMemberDefinitionKind::Property;
            SetAccess(member, std::max(getterAccess, setterAccess));
            // A public getter with a private setter makes a public property whose setterAccess is
            // Private. With a single accessor both stay at the access of the property.
            if (getter && setter) {
                member.getterAccess = getterAccess;
                member.setterAccess = setterAccess;
            }
            member.isReadOnly = !setter;
            member.isWriteOnly = !getter;
            uint32_t flags = flagsOf(getter ? getter : setter);
            member.isStatic = flags & IsStatic;
            member.isFinal = flags & IsFinal;
            member.isVirtual = flags & IsVirtual;
            member.isOverride = member.isVirtual && !(flags & HasNewSlot);
            member.isAbstract = flags & IsAbstract;
            ReadMemberAttributes(token, member);

            ByteReader signature = metadata.BlobAt(metadata.Get(Table::Property, property, 2));
            // Behind the first byte come the number of parameters, the type of the property and
            // then the parameters, so the order of these reads is fixed.
            signature.Skip(1);
            uint32_t count = signature.Compressed();
            member.returnType = NameElements(token, signatures.ReadType(signature, ContextOf(row)).reference);
            auto parameters = ReadParameters(signature, count, ContextOf(row), member);
            // Their names stand with the accessor.
            if (!parameters.empty() && getter) {
                auto [first, end] = metadata.GetRange(Table::MethodDef, getter, 5);
                for (uint32_t item = first; item < end; ++item) {
                    uint32_t place = metadata.Get(Table::Param, item, 1);
                    if (place == 0 || place > parameters.size()) continue;
                    parameters[place - 1].name = signatures.KeepName(metadata.Get(Table::Param, item, 2));
                }
            }
            member.parameters = KeepIn(arena, parameters);
            // A property without a name is not the default, even if no default name was found for
            // the type.
            member.isDefault = !member.name.empty() && member.name == defaultMemberNames[row];
            members.push_back(&member);
        });
    }
}

void AssemblyLoader::ReadEvents(uint32_t row, Members& members) {
    auto range = events.find(row);
    if (range == events.end()) return;
    for (uint32_t event = range->second.first; event < range->second.second; ++event) {
        Try([&] {
            Token token{Table::Event, event};
            auto methods = AccessorsOf(token);
            // The minimum below needs at least one element.
            if (methods.empty()) return;
            // The lowest role is the one that adds a handler.
            uint32_t flags = metadata.Get(Table::MethodDef, std::ranges::min(methods, {}, &Accessor::role).method, 2);
            if (!IsUsable(AccessOf(flags))) return;
            auto& member = arena.Make<TypeMemberDefinition>();
            member.name = signatures.KeepName(metadata.Get(Table::Event, event, 1));
            member.declaringType = definitions[row];
            member.kind = TypeMemberDefinitionKind::Event;
            SetAccess(member, AccessOf(flags));
            member.isStatic = flags & IsStatic;
            Token handler = metadata.GetToken(Table::Event, event, 2);
            // Row 0 means that no handler type is given.
            if (handler.row != 0) member.returnType = &signatures.GetType(handler, ContextOf(row));
            ReadMemberAttributes(token, member);
            members.push_back(&member);
        });
    }
}

// Sets flags and does not clear them, so ReadParameterFacts can call it again for the result of
// the same method.
void AssemblyLoader::ReadMemberAttributes(Token token, TypeMemberDefinition& member) {
    attributes.ForEach(token, [&](KnownAttribute attribute, ByteReader& arguments) {
        if (attribute == KnownAttribute::EditorBrowsable) {
            // In EditorBrowsableState 1 is Never and 2 is Advanced; 0, Always, sets neither flag.
            uint32_t state = arguments.Int();
            member.isHidden |= state == 1;
            member.isAdvanced |= state == 2;
        }
        member.isObsolete |= attribute == KnownAttribute::Obsolete;
        member.isExtension |= attribute == KnownAttribute::Extension;
        member.isDynamicReturnType |= attribute == KnownAttribute::Dynamic;
    });
}

// Returns the given type itself unless it is System.ValueTuple and has names recorded. The names
// then go into a copy, because the given reference may be in use elsewhere, where they do not
// apply.
const TypeReference* AssemblyLoader::NameElements(Token token, const TypeReference* type) {
    const TypeReference* named = type;
    attributes.ForEach(token, [&](KnownAttribute attribute, ByteReader& arguments) {
        const auto& identifiers = type->qualifiedName->identifiers;
        if (attribute != KnownAttribute::TupleElementNames || type->isDefinition || identifiers.size() != 2 ||
            identifiers[1]->text != u"ValueTuple")
            return;
        // Behind the names of its own elements come those of tuples inside it.
        uint32_t count = arguments.Int();
        auto& name = type->qualifiedName->Clone(arena);
        const auto& elements = name.identifiers[1]->typeArguments;
        for (size_t i = 0; i < std::min(elements.size(), size_t(count)); ++i) {
            // A missing name is the single byte 0xFF. It is tried on a copy of the reader, so that
            // a real text is still read from its length on. For (int a, string) the list holds a
            // and 0xFF: the first element gets its name, the second stays without.
            ByteReader ahead = arguments;
            if (ahead.Byte() == 0xFF) {
                arguments = ahead;
            } else {
                elements[i]->elementName = arena.MakeName(base::FromUtf8(AttributeTable::ReadText(arguments)));
            }
        }
        auto& copy = arena.Make<TypeReference>(*type);
        copy.qualifiedName = &name;
        named = &copy;
    });
    return named;
}

}  // namespace veltramond::languages::dotnet
