/*
 * Walks a syntax tree from the outside in and builds scopes, types and members in the arena. Two
 * pieces of state follow the walk: typeParameters, a stack that holds the parameters of a type or
 * extension block while it is read, and depth, which ends the recursion at NestingLimit.
 * LoadNamespaceMembers hands types to LoadType, which reads the type parameters first, since
 * LoadContents looks them up in base types and members. Written members come before derived ones,
 * because a record's properties and a default constructor depend on what is already there.
 */
#include "veltramond/languages/dotnet/types/source_file_loader.h"

#include "veltramond/languages/dotnet/syntax/compilation_unit.h"
#include "veltramond/languages/dotnet/types/declared_facts.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::dotnet {
namespace {

/// Types and namespaces that nest deeper are nobody's code.
constexpr int NestingLimit = 100;

// An empty list with static lifetime, so the pointers in TypeParts are never null and can be
// walked without a test.
template <class T>
const AstList<T>& NoNodes() {
    static const AstList<T> none;
    return none;
}

/// The last identifiers of a type's name, as it is written.
bool IsNamed(const QualifiedName& name, std::u16string_view text) {
    // Only the last part counts: Object and System.Object both match the text Object, and an empty
    // name matches nothing.
    return !name.identifiers.empty() && name.identifiers.back()->text == text;
}

}  // namespace

/// What the kinds of type have in common.
struct SourceFileLoader::TypeParts {
    const AstList<TypeParameter*>* typeParameters = &NoNodes<TypeParameter*>();
    const AstList<QualifiedName*>* baseTypes = &NoNodes<QualifiedName*>();
    const AstList<IAstNode*>* members = &NoNodes<IAstNode*>();
    /// Of the primary constructor.
    const AstList<ParameterDeclaration*>* parameters = &NoNodes<ParameterDeclaration*>();
    bool isRecord = false;

    explicit TypeParts(const TypeDeclaration& node) {
        switch (node.Kind()) {
            case TypeDeclarationKind::Class:
                Take(static_cast<const ClassDeclaration&>(node));
                TakeParameters(static_cast<const ClassDeclaration&>(node));
                break;
            case TypeDeclarationKind::Structure:
                Take(static_cast<const StructureDeclaration&>(node));
                TakeParameters(static_cast<const StructureDeclaration&>(node));
                break;
            case TypeDeclarationKind::Interface:
                Take(static_cast<const InterfaceDeclaration&>(node));
                break;
            case TypeDeclarationKind::Delegate:
                // The parameters of a delegate are not those of a primary constructor: AddInvoke
                // reads them from the node, and parts.parameters stays empty.
                typeParameters = &static_cast<const DelegateDeclaration&>(node).typeParameters;
                break;
            case TypeDeclarationKind::Enumeration:
                break;
        }
    }

private:
    template <class T>
    void Take(const T& node) {
        typeParameters = &node.typeParameters;
        baseTypes = &node.baseTypes;
        // An unfinished type may have no body yet; then members keeps pointing to the empty list.
        if (node.body) members = &node.body->members;
    }
    template <class T>
    void TakeParameters(const T& node) {
        parameters = &node.parameters;
        isRecord = node.isRecord;
    }
};

SourceFileLoader::File SourceFileLoader::Load(const CompilationUnit& unit) {
    auto& scope = arena.Make<NamespaceScope>();
    LoadNamespaceMembers(unit.members, scope);
    file.scope = &scope;
    return std::exchange(file, {});
}

void SourceFileLoader::LoadNamespaceMembers(const AstList<IAstNode*>& nodes, NamespaceScope& scope) {
    std::vector<Import> imports, aliasedImports;
    std::vector<std::u16string_view> externalAliases;
    for (const IAstNode* node : nodes) {
        if (const auto* type = dynamic_cast<const TypeDeclaration*>(node)) {
            LoadType(*type, type->name ? type->name->text : std::u16string_view(), &scope, nullptr);
        } else if (const auto* inner = dynamic_cast<const NamespaceDeclaration*>(node)) {
            LoadNamespace(*inner, scope);
        } else if (const auto* usings = dynamic_cast<const UsingDirectiveSection*>(node)) {
            for (const UsingDirective* directive : usings->directives) {
                if (!directive->name || directive->name->identifiers.empty()) continue;
                Import import{&directive->name->Clone(arena), arena.MakeName(directive->alias),
                              Has(directive->modifiers, Modifiers::Static)};
                // A global directive carries the Public modifier. It goes to file.globalImports
                // even with an alias, so aliasedImports holds only aliases of this scope.
                bool isGlobal = Has(directive->modifiers, Modifiers::Public);
                (isGlobal ? file.globalImports : import.alias.empty() ? imports : aliasedImports).push_back(import);
            }
        } else if (const auto* externals = dynamic_cast<const ExternalAliasDirectiveSection*>(node)) {
            for (const ExternalAliasDirective* directive : externals->directives)
                if (!directive->alias.empty()) externalAliases.push_back(arena.MakeName(directive->alias));
        }
    }
    // The lists are set last, yet types and inner scopes made above see them too, as they point to
    // this same scope.
    scope.imports = KeepIn(arena, imports);
    scope.aliasedImports = KeepIn(arena, aliasedImports);
    scope.externalAliases = KeepIn(arena, externalAliases);
}

void SourceFileLoader::LoadNamespace(const NamespaceDeclaration& node, const NamespaceScope& parent) {
    if (!node.body || depth == NestingLimit) return;
    // One name can add several levels, so the old depth is stored and not counted back by one.
    int outerDepth = depth;
    const NamespaceScope* outer = &parent;
    NamespaceScope* scope = nullptr;
    if (node.name) {
        for (const SimpleName* identifier : node.name->identifiers) {
            if (identifier->text.empty()) continue;
            if (depth == NestingLimit) break;
            ++depth;
            // Each part gets a scope of its own: A.B gives A with full name A, then B with full
            // name A.B and A as parent.
            scope = &arena.Make<NamespaceScope>();
            scope->name = arena.MakeName(identifier->text);
            std::u16string fullName(outer->fullName);
            if (!fullName.empty()) fullName += u'.';
            scope->fullName = arena.MakeName(fullName.append(identifier->text));
            scope->parent = outer;
            outer = scope;
        }
    }
    if (!scope) {
        // A namespace whose name is still to be typed.
        ++depth;
        // The scope takes the full name of its parent, so types in it belong to the outer
        // namespace until a name is there.
        scope = &arena.Make<NamespaceScope>(NamespaceScope{.fullName = parent.fullName, .parent = &parent});
    }
    LoadNamespaceMembers(node.body->members, *scope);
    depth = outerDepth;
}

const TypeDefinition* SourceFileLoader::LoadType(const TypeDeclaration& node, std::u16string_view name,
                                                 const NamespaceScope* scope, const TypeDefinition* declaringType) {
    if (name.empty() || depth == NestingLimit) return nullptr;
    ++depth;
    size_t outerParameterCount = typeParameters.size();
    TypeParts parts(node);
    auto& type = arena.Make<TypeDefinition>();
    type.assemblyName = &assemblyName;
    type.declaringType = declaringType;
    type.namespaceScope = scope;
    // Without a scope there must be a declaring type, because the namespace then comes from it.
    type.namespaceName = scope ? scope->fullName : declaringType->namespaceName;
    type.name = MakeGenericName(arena, name, parts.typeParameters->size());
    type.sourceFileLocations = KeepIn(arena, std::vector{LocationOf(node, node.name)});
    ReadFacts(node, type);
    if (node.documentationComment) type.documentationComment = arena.MakeName(node.documentationComment->Text());
    type.typeParameters = LoadTypeParameters(*parts.typeParameters, type, nullptr);
    NameDefinition(arena, type);
    LoadContents(node, parts, type);
    // Parameters of this type go out of sight here; those of the types around it stay. Within
    // class A<T> { class B<U> }, B sees T and U, and A's later members see T alone.
    typeParameters.resize(outerParameterCount);
    --depth;
    file.types.push_back(&type);
    return &type;
}

void SourceFileLoader::LoadContents(const TypeDeclaration& node, const TypeParts& parts, TypeDefinition& type) {
    std::vector<const TypeReference*> baseTypes;
    for (const QualifiedName* name : *parts.baseTypes) baseTypes.push_back(LoadTypeName(name, &type));
    auto add = [&](std::u16string_view name) { baseTypes.push_back(&MakeTypeReference(arena, name)); };
    Found found;
    found.defaultMemberName = FindDefaultMemberName(node);
    switch (type.kind) {
        case TypeDefinitionKind::Class:
            // A class written as A : B gets B and then System.Object, since an unresolved B may be
            // a class or an interface.
            if (std::ranges::none_of(*parts.baseTypes, [](const auto* name) { return IsNamed(*name, u"Object"); }))
                add(u"System.Object");
            break;
        case TypeDefinitionKind::Structure:
            add(u"System.ValueType");
            break;
        case TypeDefinitionKind::Enumeration:
            add(u"System.Enum");
            if (const auto* body = static_cast<const EnumerationDeclaration&>(node).body)
                for (const auto* member : body->members) AddMember(*member, type, found);
            break;
        case TypeDefinitionKind::Delegate:
            add(u"System.MulticastDelegate");
            AddInvoke(static_cast<const DelegateDeclaration&>(node), type, found);
            break;
        default:
            break;
    }
    type.contents.baseTypes = KeepIn(arena, baseTypes);
    for (const IAstNode* child : *parts.members) {
        const auto* block = dynamic_cast<const ClassDeclaration*>(child);
        // An extension block is parsed as a class with no name and one parameter. It must be
        // caught before the test for nested types, where LoadType would drop it for its missing
        // name, members and all.
        if (block && !block->name && block->parameters.size() == 1) {
            AddExtensions(*block, type, found);
        } else if (const auto* nested = dynamic_cast<const TypeDeclaration*>(child)) {
            auto name = nested->name ? nested->name->text : std::u16string_view();
            if (const auto* definition = LoadType(*nested, name, type.namespaceScope, &type))
                found.nestedTypes.push_back(definition);
        } else if (const auto* member = dynamic_cast<const TypeMemberDeclaration*>(child)) {
            AddMember(*member, type, found);
        }
    }
    // The order matters: primary members are left out where a written one has the name, and the
    // implicit constructor is left out where a class already has any.
    AddPrimaryMembers(parts, type, found);
    AddImplicitConstructor(parts, type, found);
    // Extension methods are found only while members are read, so this can be told only now. The
    // type must be a static one that is not nested, or a standard module.
    type.isExtension =
        type.isStandardModule || (found.hasExtensionMethod && !type.declaringType && Has(node.modifiers, Modifiers::Static));
    type.contents.members = {arena, std::move(found.members)};
    type.contents.nestedTypes = {arena, std::move(found.nestedTypes)};
}

void SourceFileLoader::AddExtensions(const ClassDeclaration& block, const TypeDefinition& type, Found& found) {
    if (!block.body) return;
    size_t outerParameterCount = typeParameters.size();
    auto ownParameters = LoadTypeParameters(block.typeParameters, type, nullptr);
    Found extensions;
    for (const IAstNode* node : block.body->members)
        if (const auto* member = dynamic_cast<const TypeMemberDeclaration*>(node)) AddMember(*member, type, extensions);
    for (const TypeMemberDefinition* source : extensions.members) {
        auto& member = arena.Make<TypeMemberDefinition>(*source);
        // Loaded anew for each member, so that the receiver belongs to that member. Element 0
        // exists because LoadContents lets only blocks with one parameter through.
        auto parameters = LoadParameters(block.parameters, member);
        parameters[0].isExtension = true;
        parameters.insert(parameters.end(), source->parameters.begin(), source->parameters.end());
        member.parameters = KeepIn(arena, parameters);
        // For extension<T>(List<T> list) with a method Add<U>(U item), the copy gets the type
        // parameters T, U and the parameters list, item.
        std::vector<const TypeParameterDefinition*> generic(ownParameters.begin(), ownParameters.end());
        generic.insert(generic.end(), source->typeParameters.begin(), source->typeParameters.end());
        member.typeParameters = KeepIn(arena, generic);
        // Whether the written member was static is kept here, since the copy itself is static in
        // either case.
        member.isExtensionOfType = source->isStatic;
        member.isExtension = member.isStatic = true;
        found.members.push_back(&member);
        found.hasExtensionMethod = true;
    }
    typeParameters.resize(outerParameterCount);
}

void SourceFileLoader::AddInvoke(const DelegateDeclaration& node, const TypeDefinition& type, Found& found) {
    auto& invoke = arena.Make<TypeMemberDefinition>();
    invoke.name = u"Invoke";
    invoke.kind = TypeMemberDefinitionKind::Method;
    invoke.declaringType = &type;
    invoke.access = invoke.getterAccess = invoke.setterAccess = Access::Public;
    invoke.isVirtual = true;
    // Invoke has no type parameters of its own: those of the delegate are already in
    // typeParameters, put there by LoadType.
    LoadMethod({node.returnType, NoNodes<TypeParameter*>(), node.parameters}, invoke);
    found.members.push_back(&invoke);
}

void SourceFileLoader::AddImplicitConstructor(const TypeParts& parts, const TypeDefinition& type, Found& found) {
    bool isStructure = type.kind == TypeDefinitionKind::Structure;
    bool isStatic = type.isStandardModule || (type.isAbstract && type.isSealed);
    if (!isStructure && (type.kind != TypeDefinitionKind::Class || isStatic || !parts.parameters->empty())) return;
    // A structure lacks the default constructor only if one without parameters is written; for a
    // class any constructor is enough. With a single S(int x), a structure S still gets one, a
    // class S does not.
    for (const TypeMemberDefinition* member : found.members)
        if (member->name == u".ctor" && (!isStructure || member->parameters.empty())) return;
    auto& constructor = arena.Make<TypeMemberDefinition>();
    constructor.name = u".ctor";
    constructor.returnType = constructor.declaringType = &type;
    constructor.kind = TypeMemberDefinitionKind::Constructor;
    constructor.access = constructor.getterAccess = constructor.setterAccess = Access::Public;
    constructor.isImplicitDefaultConstructor = true;
    found.members.push_back(&constructor);
}

void SourceFileLoader::AddPrimaryMembers(const TypeParts& parts, const TypeDefinition& type, Found& found) {
    // Beyond this test there is at least one parameter; for a structure, an empty list would also
    // pass the test for a union below.
    if (parts.parameters->empty()) return;
    // The member is in the list before it is filled in; its place in the arena stays put, so
    // callers may go on through the reference.
    auto make = [&](std::u16string_view name, TypeMemberDefinitionKind kind) -> TypeMemberDefinition& {
        auto& member = arena.Make<TypeMemberDefinition>();
        member.name = name;
        member.declaringType = &type;
        member.kind = kind;
        member.access = member.getterAccess = member.setterAccess = Access::Public;
        found.members.push_back(&member);
        return member;
    };
    // A structure whose parameters are all types without names, such as Pet(Cat, Dog), gets
    // .ctor(Cat value), .ctor(Dog value) and a read-only Value of type System.Object.
    bool isUnion = type.kind == TypeDefinitionKind::Structure &&
                   std::ranges::none_of(*parts.parameters, [](const auto* parameter) { return parameter->name; });
    if (isUnion) {
        // It is made of any one of these types.
        for (const ParameterDeclaration* part : *parts.parameters) {
            auto& constructor = make(u".ctor", TypeMemberDefinitionKind::Constructor);
            constructor.returnType = &type;
            ParameterDefinition value{
                .name = u"value", .type = LoadTypeName(part->type, &type), .declaringMember = &constructor};
            constructor.parameters = KeepIn(arena, std::vector{value});
        }
        auto& value = make(u"Value", TypeMemberDefinitionKind::Property);
        value.isReadOnly = true;
        value.returnType = &MakeTypeReference(arena, u"System.Object");
        return;
    }
    auto& constructor = make(u".ctor", TypeMemberDefinitionKind::Constructor);
    constructor.isPrimaryConstructor = true;
    constructor.returnType = &type;
    constructor.parameters = KeepIn(arena, LoadParameters(*parts.parameters, constructor));
    constructor.sourceFileLocation = type.sourceFileLocations[0];
    if (!parts.isRecord) return;
    // This holds a copy of the list, so properties added below do not count as declared. For a
    // record Point(int X, int Y) with a written X, only Y is added.
    auto isDeclared = [members = found.members](std::u16string_view name) {
        return std::ranges::any_of(members, [name](const auto* member) { return member->name == name; });
    };
    for (size_t i = 0; i < constructor.parameters.size(); ++i) {
        const ParameterDefinition& parameter = constructor.parameters[i];
        // Skipping keeps i in step with the syntax nodes, which are read by the same index below;
        // LoadParameters must therefore give one definition for each node, in order.
        if (parameter.name.empty() || isDeclared(parameter.name)) continue;
        auto& property = make(parameter.name, TypeMemberDefinitionKind::Property);
        property.returnType = parameter.type;
        property.isDynamicReturnType = parameter.isDynamicType;
        const ParameterDeclaration& node = *(*parts.parameters)[i];
        property.sourceFileLocation = LocationOf(node, node.name);
    }
    // Any member of that name is enough, whatever its parameters.
    if (isDeclared(u"Deconstruct")) return;
    auto& deconstruct = make(u"Deconstruct", TypeMemberDefinitionKind::Method);
    // Loaded again and not taken from the constructor, whose parameters must not become output
    // ones.
    auto parameters = LoadParameters(*parts.parameters, deconstruct);
    for (ParameterDefinition& parameter : parameters) parameter.isByReference = parameter.isOutput = true;
    deconstruct.parameters = KeepIn(arena, parameters);
    deconstruct.returnType = &MakeTypeReference(arena, u"System.Void");
}

std::span<const TypeParameterDefinition* const> SourceFileLoader::LoadTypeParameters(const AstList<TypeParameter*>& nodes,
                                                                                     const TypeDefinition& type,
                                                                                     const TypeMemberDefinition* member) {
    // Two passes are needed: in A<T, U> where T : IList<U>, the constraint of T can find U only
    // after both are in typeParameters.
    std::vector<TypeParameterDefinition*> parameters;
    for (const TypeParameter* node : nodes) {
        auto& parameter = arena.Make<TypeParameterDefinition>();
        parameter.form = TypeForm::Parameter;
        parameter.name = arena.MakeName(node->name);
        parameter.qualifiedName = &QualifiedName::Make(arena, node->name);
        parameter.declaringType = &type;
        parameter.declaringMember = member;
        parameter.position = int32_t(parameters.size());
        parameter.variance = node->varianceAnnotation;
        parameter.hasDefaultConstructorConstraint = node->hasDefaultConstructorConstraint;
        parameter.hasNotNullableValueTypeConstraint = node->hasNotNullableValueTypeConstraint;
        parameter.hasReferenceTypeConstraint = node->hasReferenceTypeConstraint;
        parameters.push_back(&parameter);
        // Left on the stack for the caller, who cuts it back once the declaration is read.
        typeParameters.push_back(&parameter);
    }
    // They may name each other.
    for (size_t i = 0; i < parameters.size(); ++i) {
        std::vector<const TypeReference*> constraints;
        for (const QualifiedName* name : nodes[i]->typeConstraints) constraints.push_back(LoadTypeName(name, &type));
        if (constraints.empty()) {
            // Used only when no constraint type is written: struct gives System.ValueType, and
            // class or nothing gives System.Object.
            bool isValue = parameters[i]->hasNotNullableValueTypeConstraint;
            constraints.push_back(&MakeTypeReference(arena, isValue ? u"System.ValueType" : u"System.Object"));
        }
        parameters[i]->contents.baseTypes = KeepIn(arena, constraints);
    }
    return KeepIn(arena, std::vector<const TypeParameterDefinition*>(parameters.begin(), parameters.end()));
}

const TypeReference* SourceFileLoader::LoadTypeName(const QualifiedName* name, const TypeDefinition* context) {
    if (!name) return nullptr;
    return &MakeTypeReference(arena, name->Clone(arena), context, [this](std::u16string_view text) {
        // The search runs from the back, so an inner parameter hides an outer one: in class A<T> {
        // class B<T> }, T inside B is that of B.
        auto found = std::find_if(typeParameters.rbegin(), typeParameters.rend(), [&](const auto* parameter) {
            return isCaseSensitive ? parameter->name == text : CompareWithoutCase(parameter->name, text) == 0;
        });
        return found == typeParameters.rend() ? nullptr : *found;
    });
}

SourceFileLocation SourceFileLoader::LocationOf(const IAstNode& node, const SimpleName* name) const {
    // The range stays Deleted unless both ends are known, so half a range is never reported.
    SourceFileLocation location{fileKey, text::TextRange::Deleted, name ? name->StartOffset() : std::nullopt};
    if (node.StartOffset() && node.EndOffset()) location.textRange = {*node.StartOffset(), *node.EndOffset()};
    return location;
}

}  // namespace veltramond::languages::dotnet
