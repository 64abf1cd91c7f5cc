/*
 * Decides which members and extension methods of a type can be used from a given place in the
 * code. Candidates come from the hierarchy of the type, nearest first, or from the namespaces and
 * imports of the scopes around the code, and both searches pass them through the same access
 * check. That check compares the place, described by a Viewer, with the type that declares the
 * candidate. The language rules decide whether names differ by case.
 */
#include "veltramond/languages/dotnet/resolution/type_resolver.h"

#include <algorithm>
#include <set>

// Which members of a type the code around may use.
namespace veltramond::languages::dotnet {
namespace {

// Type arguments are left out, so code in `List<int>` counts as being inside `List<string>` too.
bool IsSameDefinition(const TypeDefinition& left, const TypeDefinition& right) {
    return IsSameType(DefinitionOf(left), DefinitionOf(right));
}

bool IsInterface(const TypeDefinition& type) {
    return type.kind == TypeDefinitionKind::Interface && type.form != TypeForm::Array;
}

}  // namespace

bool TypeResolver::IsInSameAssembly(const TypeDefinition& type) const {
    const AssemblyName& own = model.Own().Name();
    // Comparing the pointers is a shortcut for the common case. A type without an assembly name
    // counts as foreign.
    return type.assemblyName == &own || (type.assemblyName && *type.assemblyName == own);
}

// Goes outwards from the type, which counts as inside itself. A nested type thus reaches what is
// private in the types around it, while an outer type does not reach what is private in a nested
// one.
bool TypeResolver::IsInside(const TypeDefinition* type, const TypeDefinition* container) {
    for (; type && container; type = type->declaringType)
        if (IsSameDefinition(*type, *container)) return true;
    return false;
}

bool TypeResolver::IsAccessible(const TypeDefinition& type, const Viewer& viewer, const TypeDefinition* qualifier) {
    // Types nest no deeper than the loaders let them.
    if (type.declaringType && !IsAccessible(*type.declaringType, viewer, qualifier)) return false;
    // The type is judged like a static member of the type around it, so the qualifier plays no
    // part. One without an outer type is its own declaring type, since the check below
    // dereferences that pointer.
    TypeMemberDefinition member;
    member.access = type.access;
    member.isStatic = true;
    member.declaringType = type.declaringType ? type.declaringType : &type;
    return IsAccessible(member, viewer, qualifier);
}

bool TypeResolver::IsAccessible(const TypeMemberDefinition& member, const Viewer& viewer, const TypeDefinition* qualifier,
                                bool isWritten) {
    const TypeDefinition& declaringType = *member.declaringType;
    bool isProperty = member.kind == TypeMemberDefinitionKind::Property;
    // A setter may be narrower than its property, so writing asks for the access of the setter.
    // Read-only properties keep the access of the property itself.
    Access access = isWritten && isProperty && !member.isReadOnly ? member.setterAccess : member.access;
    if (access == Access::Public) return true;
    bool isShared = access == Access::Assembly || access == Access::FamilyOrAssembly;
    if (isShared && IsInSameAssembly(declaringType)) return true;
    if (access == Access::Private) return IsInside(viewer.type, &declaringType);
    // FamilyOrAssembly arrives here when the assembly differs and is then treated like Family.
    // Whatever is left is refused.
    if (access != Access::Family && access != Access::FamilyOrAssembly) return false;
    auto derives = [this](const TypeDefinition& type, const TypeDefinition& base) {
        return std::ranges::any_of(HierarchyOf(type), [&](const auto* next) { return IsSameDefinition(*next, base); });
    };
    // A nested type may use what the types around it inherit, so each of them is tried. With `B :
    // A` and `C : A`, code in `B` reaches a protected instance member of `A` through a `B`, but
    // not through a `C`.
    for (const TypeDefinition* type = viewer.type; type; type = type->declaringType) {
        if (!derives(*type, declaringType)) continue;
        // A value must be one of the viewer's own kind.
        if (viewer.isBaseReference || member.isStatic || !qualifier || derives(*qualifier, *type)) return true;
    }
    return false;
}

bool TypeResolver::HaveSameParameters(const TypeMemberDefinition& left, const TypeMemberDefinition& right) {
    if (left.typeParameters.size() != right.typeParameters.size()) return false;
    return std::ranges::equal(left.parameters, right.parameters, [this](const auto& one, const auto& other) {
        // A type that is missing matches everything, and equal spelling saves the lookup. Only
        // names written differently, such as `String` and `System.String`, are resolved and
        // compared.
        if (!one.type || !other.type || *one.type->qualifiedName == *other.type->qualifiedName) return true;
        return Match(Find(one.type), Find(other.type)) == TypeMatch::Same;
    });
}

Members TypeResolver::FindMembers(const TypeDefinition& type, std::u16string_view name, std::optional<bool> isInstance,
                                  const Viewer& viewer, const MemberFilter& filter) {
    bool hasInterfaces = IsInterface(type) || (type.kind == TypeDefinitionKind::Unknown && type.form != TypeForm::Array);
    Members found;
    auto comesBefore = rules.isCaseSensitive ? ComesBefore : ComesBeforeWithoutCase;
    std::multimap<std::u16string_view, const TypeMemberDefinition*, decltype(comesBefore)> nearer(comesBefore);
    auto add = [&](const TypeMemberDefinition& member) {
        if (filter) {
            if (!filter(member)) return;
        } else if (member.isDefault && member.kind == TypeMemberDefinitionKind::Property &&
                   !rules.canCallWithoutParentheses) {
            return;
        }
        // An empty isInstance equals neither value and lets both kinds through. Access is tested
        // before the member enters `nearer`, so a member that cannot be used hides nothing in a
        // base type.
        if (isInstance == member.isStatic || !IsAccessible(member, viewer, &type)) return;
        auto [first, last] = nearer.equal_range(member.name);
        // The hierarchy starts at the type itself, so what is already here is nearer and hides the
        // new member. Overloads with other parameters stay, as do members of another kind.
        for (; first != last; ++first)
            if (first->second->kind == member.kind && HaveSameParameters(*first->second, member)) return;
        nearer.emplace(member.name, &member);
        found.push_back(&member);
    };
    for (const TypeDefinition* base : HierarchyOf(type)) {
        // A class does not offer the members of its interfaces as its own. An interface does, and
        // so does a type of unknown kind, which might be one.
        if (base != &type && IsInterface(*base) && !hasInterfaces) continue;
        const auto& members = base->Members();
        if (name.empty()) {
            for (const TypeMemberDefinition* member : members) add(*member);
        } else {
            for (const TypeMemberDefinition* member : members.Find(name, rules.isCaseSensitive)) add(*member);
        }
    }
    return found;
}

Members TypeResolver::FindExtensions(const TypeDefinition& type, std::u16string_view name, const NamespaceScope* scope,
                                     const Viewer& viewer, bool isInstance) {
    Members found;
    auto add = [&](const TypeMemberDefinition& method) {
        if (!name.empty() && !AreEqual(method.name, name)) return;
        if (method.isExtensionOfType == isInstance) return;
        if (!method.isExtension || method.parameters.empty() || !IsAccessible(method, viewer, nullptr)) return;
        const TypeDefinition* receiver = Find(method.parameters[0].type);
        // A one-dimensional array also fits a span: for `string[]` and a receiver
        // `ReadOnlySpan<object>`, the item `String` is tested against `Object`. Without a known
        // receiver both tests fail and the method is dropped.
        const TypeDefinition* item = receiver ? GetSpanItem(type, *receiver) : nullptr;
        bool isSpan = item && !receiver->typeArguments.empty() && IsSameOrInherits(item, Find(receiver->typeArguments[0]));
        if (!isSpan && !IsSameOrInherits(&type, receiver)) return;
        found.push_back(&MakeInvokedExtensionMethod(arena, method, type));
    };
    // Several scopes can lead to the same namespace, whose methods must be offered once.
    std::set<const NamespaceDefinition*> seen;
    auto addNamespaces = [&](std::span<const NamespaceDefinition* const> namespaces) {
        for (const NamespaceDefinition* space : namespaces)
            if (seen.insert(space).second)
                for (const TypeMemberDefinition* method : space->ExtensionMethods()) add(*method);
    };
    // Inner scopes come first, so the result is ordered from near to far. Nothing is hidden here:
    // a method further out is added as well.
    for (; scope; scope = scope->parent) {
        addNamespaces(NamespacesOf(*scope));
        for (const Meaning& import : ImportsOf(*scope)) {
            addNamespaces(import.namespaces);
            if (import.type)
                for (const TypeMemberDefinition* method : import.type->Members()) add(*method);
        }
    }
    return found;
}

}  // namespace veltramond::languages::dotnet
