/*
 * Works out the surroundings of a syntax node: its type, its member and the directives in force,
 * which name lookup needs before it can search. PlaceOf climbs to the nearest place already known
 * and builds the missing ones from the outside in, with MakePlace and MakeTypePlace deriving each
 * from the one around it. MakeScope turns namespace names and using directives into a chain of
 * scopes, and ReferenceTo resolves written type names against a place. Places, operator chains and
 * references are cached by node address, so they hold only while the tree stays as it is.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/compilation_unit.h"

#include <algorithm>

// Where code stands: in which type, in which member, behind which directives.
namespace veltramond::languages::dotnet {
namespace {

/// Below these, names may mean something else than above.
bool IsPlace(const IAstNode& node) {
    switch (node.Id()) {
        case DotNetAstNodeId::CompilationUnit:
        case DotNetAstNodeId::NamespaceBody:
        case DotNetAstNodeId::LocalFunctionStatement:
            return true;
        default:
            return FamilyOf(node) == NodeFamily::Type || FamilyOf(node) == NodeFamily::Member;
    }
}

// The count becomes part of the name by which MakeTypePlace finds the type. An enumeration cannot
// declare type parameters and gives 0.
size_t CountTypeParameters(const TypeDeclaration& node) {
    switch (node.Kind()) {
        case TypeDeclarationKind::Class:
            return static_cast<const ClassDeclaration&>(node).typeParameters.size();
        case TypeDeclarationKind::Structure:
            return static_cast<const StructureDeclaration&>(node).typeParameters.size();
        case TypeDeclarationKind::Interface:
            return static_cast<const InterfaceDeclaration&>(node).typeParameters.size();
        case TypeDeclarationKind::Delegate:
            return static_cast<const DelegateDeclaration&>(node).typeParameters.size();
        case TypeDeclarationKind::Enumeration:
            break;
    }
    return 0;
}

}  // namespace

// The reference points into the cache, and FindInType holds two of them at once, so `places` must
// be a container whose entries stay put when others are added.
const CodeResolver::Place& CodeResolver::PlaceOf(const IAstNode& node) {
    std::vector<const IAstNode*> unknown;
    const Place* place = nullptr;
    for (const IAstNode* current = &node; current && !place; current = current->Parent()) {
        current = &SumAround(*current);
        // The root counts as a place even if IsPlace denies it. So at least one place is found or
        // queued, and the pointer is set by the end.
        if (current->Parent() && !IsPlace(*current)) continue;
        if (auto known = places.find(current); known != places.end()) {
            place = &known->second;
        } else {
            unknown.push_back(current);
        }
    }
    // The list was filled from the inside, so taking from its back builds the outermost first. For
    // a method in a class, that is the file, then the class, then the method, each needing the one
    // before.
    while (!unknown.empty()) {
        place = &places.emplace(unknown.back(), MakePlace(*unknown.back(), place ? *place : Place())).first->second;
        unknown.pop_back();
    }
    return *place;
}

// Operators nest to the left: `a + b + c` is `(a + b) + c`. Each link passed is stored with the
// top reached, so later walks from the parts of a long chain need not climb it step by step again.
const IAstNode& CodeResolver::SumAround(const IAstNode& node) {
    constexpr int32_t Sum = DotNetAstNodeId::BinaryOperatorExpression;
    std::vector<const IAstNode*> parts;
    const IAstNode* whole = &node;
    // Stops at the graft even within a chain, because FindName must meet that node as its child to
    // switch offsets. Any binary operator counts, not just plus.
    while (whole->Id() == Sum && whole != graft && whole->Parent() && whole->Parent()->Id() == Sum) {
        if (auto known = sums.find(whole); known != sums.end()) {
            whole = known->second;
            break;
        }
        parts.push_back(whole);
        whole = whole->Parent();
    }
    for (const IAstNode* part : parts) sums.emplace(part, whole);
    return *whole;
}

CodeResolver::Place CodeResolver::MakePlace(const IAstNode& node, const Place& outer) {
    if (const auto* type = dynamic_cast<const TypeDeclaration*>(&node)) return MakeTypePlace(*type, outer);
    Place place = outer;
    if (const auto* member = dynamic_cast<const TypeMemberDeclaration*>(&node)) {
        // One declaration can bring several members, as `int a, b;` does. The first stands for
        // them all, since they share their modifiers.
        auto members = loader.LoadMember(*member, *outer.type);
        place.member = members.empty() ? nullptr : members.front();
        place.isStatic = place.member && place.member->isStatic;
        return place;
    }
    if (node.Id() == DotNetAstNodeId::LocalFunctionStatement) {
        const auto& function = static_cast<const LocalFunctionStatement&>(node);
        const TypeMemberDefinition& method = loader.LoadFunction(function, *outer.type, outer.member);
        if (!outer.member || outer.member->typeParameters.empty()) {
            place.member = &method;
            return place;
        }
        // It sees those of the methods around it, too.
        std::vector<const TypeParameterDefinition*> parameters(outer.member->typeParameters.begin(),
                                                               outer.member->typeParameters.end());
        parameters.insert(parameters.end(), method.typeParameters.begin(), method.typeParameters.end());
        // Works on a copy, so the loaded method keeps its own list. With `Inner<U>` inside
        // `Outer<T>`, the copy lists T and then U, and a function nested deeper starts from that
        // list.
        auto& inner = types.Arena().Make<TypeMemberDefinition>(method);
        inner.typeParameters = KeepIn(types.Arena(), parameters);
        place.member = &inner;
        return place;
    }
    const NamespaceScope* scope = nullptr;
    if (node.Id() == DotNetAstNodeId::CompilationUnit) {
        scope = &MakeScope(static_cast<const CompilationUnit&>(node).members, {}, nullptr);
    } else if (node.Id() == DotNetAstNodeId::NamespaceBody) {
        const auto& members = static_cast<const NamespaceBody&>(node).members;
        const auto* declaration = dynamic_cast<const NamespaceDeclaration*>(node.Parent());
        static const AstList<IAstNode*> none;
        scope = outer.scope;
        size_t count = declaration && declaration->name ? declaration->name->identifiers.size() : 0;
        // `namespace A.B` makes two scopes, `A` and below it `A.B`. The directives in the body
        // belong to the innermost, so the outer one gets an empty list.
        for (size_t i = 0; i < count; ++i)
            scope = &MakeScope(i + 1 == count ? members : none, declaration->name->identifiers[i]->text, scope);
    }
    // Code outside any type still gets a nameless one, because loading members and local functions
    // dereferences `outer.type`. isInType is not set here, which tells it from a declared type.
    auto& type = types.Arena().Make<TypeDefinition>();
    type.qualifiedName = &QualifiedName::Make(types.Arena(), {});
    type.assemblyName = &types.Model().Own().Name();
    type.namespaceScope = scope;
    return {.type = &type, .scope = scope};
}

CodeResolver::Place CodeResolver::MakeTypePlace(const TypeDeclaration& node, const Place& outer) {
    AstArena& arena = types.Arena();
    const TypeDefinition* known = nullptr;
    if (node.name) {
        // The number of type parameters goes into the name, so `Item` and `Item<T>` are looked up
        // apart.
        std::u16string_view name = MakeGenericName(arena, node.name->text, CountTypeParameters(node));
        bool isCaseSensitive = types.Rules().isCaseSensitive;
        // A nested type is sought in the type around it, others in the namespace with the scope's
        // full name, which is empty for a file without namespaces.
        if (outer.isInType) {
            known = outer.type->NestedTypes().FindFirst(name, isCaseSensitive);
        } else {
            const auto& global = types.Model().Own().GlobalNamespace();
            auto fullName = outer.scope ? outer.scope->fullName : std::u16string_view();
            const auto* space = global.FindNamespace(fullName, isCaseSensitive);
            if (space) known = space->Types().FindFirst(name, isCaseSensitive);
        }
    }
    // The same type, but its names mean what they do in this file, as it is now.
    auto& type = arena.Make<TypeDefinition>();
    if (known) {
        static_cast<TypeFacts&>(type) = *known;
        type.qualifiedName = known->qualifiedName;
        type.size = known->size;
        type.contents = {known->BaseTypes(), known->Members(), known->NestedTypes()};
    } else {
        // A type not found in the model, such as one without a name, is given no contents and
        // counts as a class whatever its keyword.
        type.name = node.name ? node.name->text : std::u16string_view();
        type.qualifiedName = &QualifiedName::Make(arena, type.name);
        type.kind = TypeDefinitionKind::Class;
    }
    // Set after the facts are copied, so that the copy cannot overwrite them. The scope is the one
    // around this declaration, which makes its directives apply.
    type.form = TypeForm::Declared;
    type.parts = {};
    type.assemblyName = &types.Model().Own().Name();
    type.namespaceScope = outer.scope;
    type.declaringType = outer.isInType ? outer.type : nullptr;
    return {.type = &type, .scope = outer.scope, .isInType = true};
}

const NamespaceScope& CodeResolver::MakeScope(const AstList<IAstNode*>& members, std::u16string_view name,
                                              const NamespaceScope* parent) {
    AstArena& arena = types.Arena();
    auto& scope = arena.Make<NamespaceScope>();
    scope.name = name;
    scope.parent = parent;
    std::u16string fullName(parent ? parent->fullName : std::u16string_view());
    // Parent `A` and name `B` give `A.B`. Below the nameless global scope, `A` gets no leading
    // dot.
    if (!fullName.empty() && !name.empty()) fullName += u'.';
    scope.fullName = arena.MakeName(fullName.append(name));
    std::vector<Import> imports, aliasedImports;
    std::vector<std::u16string_view> externalAliases;
    for (const IAstNode* node : members) {
        if (const auto* externals = dynamic_cast<const ExternalAliasDirectiveSection*>(node))
            for (const ExternalAliasDirective* directive : externals->directives)
                externalAliases.push_back(directive->alias);
        if (node->Id() != DotNetAstNodeId::UsingDirectiveSection) continue;
        for (const UsingDirective* directive : static_cast<const UsingDirectiveSection*>(node)->directives) {
            // A directive that is still being typed may lack a name and then gives no import.
            if (!directive->name || directive->name->identifiers.empty()) continue;
            // Aliased directives get a list of their own, since `using X = A.B;` introduces `X`
            // but does not open `A.B`.
            Import import{directive->name, directive->alias, Has(directive->modifiers, Modifiers::Static)};
            (import.alias.empty() ? imports : aliasedImports).push_back(import);
        }
    }
    scope.imports = KeepIn(arena, imports);
    scope.aliasedImports = KeepIn(arena, aliasedImports);
    scope.externalAliases = KeepIn(arena, externalAliases);
    return scope;
}

// The first call settles the result for this name, and later calls ignore `node`. Callers must
// therefore pass a node from the place where the name is written.
const TypeReference& CodeResolver::ReferenceTo(const QualifiedName& name, const IAstNode& node) {
    auto [reference, isNew] = references.try_emplace(&name);
    if (isNew) {
        const Place& place = PlaceOf(node);
        reference->second = &loader.LoadTypeName(name, *place.type, place.member);
    }
    return *reference->second;
}

// An absent name gives null, so an optional type name can be passed as it is.
const TypeDefinition* CodeResolver::TypeNamed(const QualifiedName* name, const IAstNode& node) {
    return name ? types.Find(&ReferenceTo(*name, node)) : nullptr;
}

}  // namespace veltramond::languages::dotnet
