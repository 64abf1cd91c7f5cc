/*
 * Turns the syntax nodes of type members into TypeMemberDefinition objects that live in the arena.
 * The loading functions at the top first fill typeParameters, the shared list of type parameters
 * in scope, through EnterParametersOf, and empty it before they return. AddMember chooses the work
 * by the kind of node and collects the results in Found, which also gathers delegate types
 * declared by events and notes whether there was an extension method. LoadMethod and
 * LoadParameters fill in signatures. AddMember itself does not set up the list, so whoever calls
 * it has to do that first.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/types/declared_facts.h"
#include "veltramond/languages/dotnet/types/source_file_loader.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

// Gives back the members alone. One declaration can make several, as `int a, b;` does. What else
// AddMember puts into Found, such as a delegate type that an event declares, is not passed on.
std::vector<const TypeMemberDefinition*> SourceFileLoader::LoadMember(const TypeMemberDeclaration& declaration,
                                                                      const TypeDefinition& declaringType) {
    EnterParametersOf(declaringType, nullptr);
    Found found;
    AddMember(declaration, declaringType, found);
    typeParameters.clear();
    // A part of a local variable is not moved by a plain return, so without std::move the vector
    // would be copied.
    return std::move(found.members);
}

// Makes a local function look like a method of the type around it. The definition goes into no
// list of members: the caller gets it only as the result, and a second call makes a second
// definition. `member` is the member around the function and may be null.
const TypeMemberDefinition& SourceFileLoader::LoadFunction(const LocalFunctionStatement& function,
                                                           const TypeDefinition& declaringType,
                                                           const TypeMemberDefinition* member) {
    EnterParametersOf(declaringType, member);
    auto& method = arena.Make<TypeMemberDefinition>();
    if (function.name) method.name = arena.MakeName(function.name->text);
    // LoadMethod dereferences declaringType and reads isStatic, so both have to be set before it
    // is called.
    method.declaringType = &declaringType;
    method.kind = TypeMemberDefinitionKind::Method;
    method.isAsync = Has(function.modifiers, Modifiers::Async);
    // Whoever may name it may call it.
    method.isStatic = true;
    method.sourceFileLocation = LocationOf(function, function.name);
    LoadMethod({function.returnType, function.typeParameters, function.parameters}, method);
    typeParameters.clear();
    return method;
}

// Loads a type name as it is understood inside the given type and, if there is one, member. The
// result is dereferenced, so the overload that takes a pointer has to answer with a type whenever
// it is given a name.
const TypeReference& SourceFileLoader::LoadTypeName(const QualifiedName& name, const TypeDefinition& declaringType,
                                                    const TypeMemberDefinition* member) {
    EnterParametersOf(declaringType, member);
    const TypeReference* type = LoadTypeName(&name, &declaringType);
    typeParameters.clear();
    return *type;
}

// Puts the type parameters in scope into one list, outermost type first and the member last: for a
// method `M<V>` in `A<T>.B<U>` the list becomes T, U, V. Earlier contents are dropped.
void SourceFileLoader::EnterParametersOf(const TypeDefinition& type, const TypeMemberDefinition* member) {
    std::vector<const TypeDefinition*> types;
    // The chain of declaring types can only be walked outwards, so it is gathered first and then
    // read backwards.
    for (const TypeDefinition* outer = &type; outer; outer = outer->declaringType) types.push_back(outer);
    typeParameters.clear();
    auto enter = [this](auto parameters) {
        typeParameters.insert(typeParameters.end(), parameters.begin(), parameters.end());
    };
    // The test comes before the decrement, so with two types the body sees 1 and then 0, and the
    // unsigned index never reaches it wrapped around.
    for (size_t i = types.size(); i-- > 0;) enter(types[i]->typeParameters);
    if (member) enter(member->typeParameters);
}

// `node` gives what the whole declaration says, and `place` the spot of this one member. In `int
// a, b;` both fields share modifiers and documentation comment but have locations of their own.
// The member enters Found before the caller completes it. The reference stays good while the
// vector grows, because the vector holds only pointers into the arena.
TypeMemberDefinition& SourceFileLoader::MakeMember(const TypeMemberDeclaration& node, const IAstNode& place,
                                                   const SimpleName* name, const TypeDefinition& type, Found& found) {
    auto& member = arena.Make<TypeMemberDefinition>();
    ReadFacts(node, member);
    member.declaringType = &type;
    if (name) member.name = arena.MakeName(name->text);
    if (node.documentationComment) member.documentationComment = arena.MakeName(node.documentationComment->Text());
    member.sourceFileLocation = LocationOf(place, name);
    found.members.push_back(&member);
    return member;
}

/// In VB, `As New List(Of Integer)` tells both the value and the type.
static const QualifiedName* TypeOf(const VariableDeclarator& field) {
    // dynamic_cast of a null pointer gives null, so a field without an initializer needs no check
    // of its own.
    const auto* creation = dynamic_cast<const ObjectCreationExpression*>(field.initializer);
    // A written type wins over the created one. With neither, the result is null.
    return field.type || !creation ? field.type : creation->type;
}

// Adds whatever one declaration stands for. Fields, events and fixed-size buffers add one member
// for each declarator, the other cases one in all, and a kind without a case adds nothing.
void SourceFileLoader::AddMember(const TypeMemberDeclaration& node, const TypeDefinition& type, Found& found) {
    auto addNamed = [&](const auto& named) -> TypeMemberDefinition& {
        return MakeMember(node, node, named.name, type, found);
    };
    switch (node.Kind()) {
        case TypeMemberDeclarationKind::Constructor: {
            const auto& declaration = static_cast<const ConstructorDeclaration&>(node);
            auto& constructor = addNamed(declaration);
            // Replaces the name taken from the source by the one .NET metadata uses. MakeMember
            // has read the modifiers by now, so isStatic can decide between the two.
            constructor.name = constructor.isStatic ? u".cctor" : u".ctor";
            // A constructor counts as returning its own type, so `new Map<K>()` can be typed like
            // a call.
            constructor.returnType = &type;
            constructor.parameters = KeepIn(arena, LoadParameters(declaration.parameters, constructor));
            break;
        }
        case TypeMemberDeclarationKind::EnumerationMember: {
            auto& value = addNamed(static_cast<const EnumerationMemberDeclaration&>(node));
            // An enumeration member is a constant of the enumeration itself: `Red` in `enum Color`
            // has the type Color, not that of its number.
            value.isLiteral = value.isStatic = true;
            value.returnType = &type;
            break;
        }
        case TypeMemberDeclarationKind::Field:
            for (const VariableDeclarator* declarator : static_cast<const FieldDeclaration&>(node).declarators) {
                auto& field = MakeMember(node, *declarator, declarator->name, type, found);
                // A constant is reached through its type without an object, so it counts as static
                // even though the source does not say so.
                if (declarator->kind == VariableDeclaratorKind::Constant) field.isLiteral = field.isStatic = true;
                // The type is asked of each declarator, since one VB declaration can give its
                // fields different types.
                SetReturnType(field, TypeOf(*declarator));
            }
            break;
        case TypeMemberDeclarationKind::Event: {
            const auto& declaration = static_cast<const EventDeclaration&>(node);
            const TypeReference* handler = nullptr;
            for (const VariableDeclarator* declarator : declaration.declarators) {
                auto& event = MakeMember(node, *declarator, declarator->name, type, found);
                // Events declared together share one handler type. Loading it again for the second
                // name would add a second delegate to the nested types. A delegate without a name
                // of its own is named after the first event.
                if (!handler)
                    handler =
                        LoadEventType(declaration.delegateType, declaration.delegateDeclaration, event.name, type, found);
                event.returnType = handler;
            }
            break;
        }
        case TypeMemberDeclarationKind::InterfaceEvent: {
            const auto& declaration = static_cast<const InterfaceEventDeclaration&>(node);
            // Made before its type is loaded, because a delegate declared in place may take its
            // name from the event.
            auto& event = addNamed(declaration);
            event.returnType =
                LoadEventType(declaration.delegateType, declaration.delegateDeclaration, event.name, type, found);
            break;
        }
        case TypeMemberDeclarationKind::Method: {
            const auto& declaration = static_cast<const MethodDeclaration&>(node);
            auto& method = addNamed(declaration);
            LoadMethod({declaration.returnType, declaration.typeParameters, declaration.parameters}, method);
            // Read after LoadMethod, which has the last word on isExtension. One extension method
            // is enough to set the mark, and later methods do not clear it.
            found.hasExtensionMethod |= method.isExtension;
            break;
        }
        case TypeMemberDeclarationKind::InterfaceMethod: {
            const auto& declaration = static_cast<const InterfaceMethodDeclaration&>(node);
            LoadMethod({declaration.returnType, declaration.typeParameters, declaration.parameters}, addNamed(declaration));
            break;
        }
        case TypeMemberDeclarationKind::Operator: {
            const auto& declaration = static_cast<const OperatorDeclaration&>(node);
            auto& method = MakeMember(node, node, nullptr, type, found);
            // The number of parameters matters because one sign can be two operators: `-a` has one
            // operand, `a - b` has two.
            method.name =
                arena.MakeName(GetOverloadedOperatorMethodName(declaration.operatorKind, declaration.parameters.size()));
            if (declaration.returnType) SetReturnType(method, declaration.returnType->type);
            method.parameters = KeepIn(arena, LoadParameters(declaration.parameters, method));
            break;
        }
        case TypeMemberDeclarationKind::Property: {
            const auto& declaration = static_cast<const PropertyDeclaration&>(node);
            auto& property = addNamed(declaration);
            if (declaration.type) SetReturnType(property, declaration.type->type);
            if (declaration.body) AddAccessors(declaration.body->accessors, property);
            property.parameters = KeepIn(arena, LoadParameters(declaration.parameters, property));
            // The check for an empty name keeps a nameless property from matching when no default
            // member name is known. A mark set earlier stays.
            property.isDefault |= !property.name.empty() && property.name == found.defaultMemberName;
            break;
        }
        case TypeMemberDeclarationKind::InterfaceProperty: {
            const auto& declaration = static_cast<const InterfacePropertyDeclaration&>(node);
            auto& property = addNamed(declaration);
            if (declaration.type) SetReturnType(property, declaration.type->type);
            auto has = [&](AccessorKind kind) {
                return std::ranges::any_of(declaration.accessors, [kind](const auto* item) { return item->kind == kind; });
            };
            // `{ get; }` makes the property read-only and `{ set; }` write-only. With both or
            // neither, these two lines add no mark.
            bool canRead = has(AccessorKind::Get), canWrite = has(AccessorKind::Set);
            property.isReadOnly |= canRead && !canWrite;
            property.isWriteOnly |= canWrite && !canRead;
            property.parameters = KeepIn(arena, LoadParameters(declaration.parameters, property));
            property.isDefault |= !property.name.empty() && property.name == found.defaultMemberName;
            break;
        }
        case TypeMemberDeclarationKind::FixedSizeBuffer:
            for (const auto* declarator : static_cast<const FixedSizeBufferDeclaration&>(node).declarators)
                SetReturnType(MakeMember(node, *declarator, declarator->name, type, found), declarator->type);
            break;
    }
}

// Works out from the accessors how a property may be used. If a kind occurs twice, the last one
// counts.
void SourceFileLoader::AddAccessors(const AstList<AccessorDeclaration*>& accessors, TypeMemberDefinition& property) {
    const AccessorDeclaration *getter = nullptr, *setter = nullptr;
    for (const AccessorDeclaration* accessor : accessors) {
        if (accessor->kind == AccessorKind::Get) getter = accessor;
        if (accessor->kind == AccessorKind::Set) setter = accessor;
    }
    property.isReadOnly |= getter && !setter;
    property.isWriteOnly |= setter && !getter;
    // With a single accessor or none, getterAccess and setterAccess keep the values they had.
    if (!getter || !setter) return;
    // An accessor cannot be more open than its property: `private set` in a public property ends
    // as private, `public set` in an internal one as internal. std::min does this only while the
    // enumeration ranks narrower access lower.
    property.getterAccess = std::min(AccessOf(getter->modifiers, property.access), property.access);
    property.setterAccess = std::min(AccessOf(setter->modifiers, property.access), property.access);
}

// Fills in the signature for methods, interface methods and local functions alike. Type parameters
// come first, because the return type and the parameters may name them, as in `T F<T>(T a)`.
void SourceFileLoader::LoadMethod(const MethodParts& parts, TypeMemberDefinition& method) {
    size_t outerParameterCount = typeParameters.size();
    method.typeParameters = LoadTypeParameters(parts.typeParameters, *method.declaringType, &method);
    if (parts.returnType) SetReturnType(method, parts.returnType->type);
    auto parameters = LoadParameters(parts.parameters, method);
    // The mark can stand on the method, as an attribute in VB, or on the first parameter, as
    // `this` in C#.
    bool isMarked = !parameters.empty() && parameters[0].isExtension;
    // Without `static` or without parameters there is no extension method, whatever the marks say.
    method.isExtension = method.isStatic && !parameters.empty() && (method.isExtension || isMarked);
    // Method and first parameter must agree, so a `this` that does not count is taken back. This
    // has to happen before KeepIn hands the parameters to the method.
    if (!parameters.empty()) parameters[0].isExtension = method.isExtension;
    method.parameters = KeepIn(arena, parameters);
    // Takes the method's own type parameters out of scope: if the type has one and the method two,
    // the list goes from three back to one.
    typeParameters.resize(outerParameterCount);
}

// A named delegate type wins. Otherwise a delegate declared in place becomes a nested type of the
// event's type: in VB, `Event Changed(sender As Object)` makes `ChangedEventHandler`. With
// neither, LoadTypeName gets a null name.
const TypeReference* SourceFileLoader::LoadEventType(const QualifiedName* delegateType,
                                                     const DelegateDeclaration* declaration, std::u16string_view eventName,
                                                     const TypeDefinition& type, Found& found) {
    if (delegateType || !declaration) return LoadTypeName(delegateType, &type);
    std::u16string name(declaration->name ? declaration->name->text : eventName);
    if (!declaration->name && !name.empty()) name += u"EventHandler";
    const TypeDefinition* handler = LoadType(*declaration, name, type.namespaceScope, &type);
    if (handler) found.nestedTypes.push_back(handler);
    return handler;
}

// Answers a plain vector, so LoadMethod can still change the first parameter before it is kept.
// Every parameter points back to `member`, which therefore has to outlive them.
std::vector<ParameterDefinition> SourceFileLoader::LoadParameters(const AstList<ParameterDeclaration*>& nodes,
                                                                  const TypeMemberDefinition& member) {
    std::vector<ParameterDefinition> parameters;
    for (const ParameterDeclaration* node : nodes) {
        ParameterDefinition parameter;
        if (node->name) parameter.name = arena.MakeName(node->name->text);
        parameter.type = LoadTypeName(node->type, member.declaringType);
        parameter.declaringMember = &member;
        parameter.isOutput = Has(node->modifiers, ParameterModifiers::Output);
        // `out` implies by reference. A parameter without a written type is not marked so,
        // whatever its modifiers are.
        parameter.isByReference =
            node->type && (parameter.isOutput || Has(node->modifiers, ParameterModifiers::ByReference));
        parameter.isParameterArray = Has(node->modifiers, ParameterModifiers::ParameterArray);
        // A default value makes a parameter optional even without the modifier.
        parameter.isOptional = Has(node->modifiers, ParameterModifiers::Optional) || node->initializer;
        parameter.isExtension = Has(node->modifiers, ParameterModifiers::Extension);
        parameter.isDynamicType = node->type && node->type->isDynamic;
        parameters.push_back(parameter);
    }
    return parameters;
}

// Sets the type and its dynamic mark together so that they cannot drift apart. A null type still
// goes through LoadTypeName and clears the mark.
void SourceFileLoader::SetReturnType(TypeMemberDefinition& member, const QualifiedName* type) {
    member.returnType = LoadTypeName(type, member.declaringType);
    member.isDynamicReturnType = type && type->isDynamic;
}

}  // namespace veltramond::languages::dotnet
