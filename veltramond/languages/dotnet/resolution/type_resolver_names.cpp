/*
 * Turns the names written in declarations and import directives into types or namespaces. A
 * reference is resolved part by part: the first part is searched from the type around it outwards,
 * through namespace scopes and their imports, and later parts are searched inside what came
 * before. Intermediate results travel as a Meaning, which stays empty when nothing is found and so
 * ends the walk. Finding a name can need base types or imports, which are names themselves. Two
 * guards break these circles: typeWithoutBases for base types and scopeWithoutImports for
 * directives.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/resolution/type_resolver.h"

#include <algorithm>

// What the names of types mean where declarations use them.
namespace veltramond::languages::dotnet {
namespace {

// Generic types are stored with their number of parameters: `List` with one argument becomes
// "List`1", while a count of 0 leaves the name as it is.
std::u16string MakeName(std::u16string_view name, size_t argumentCount) {
    std::u16string result(name);
    if (argumentCount > 0) result += u'`' + base::FromUtf8(std::to_string(argumentCount));
    return result;
}

// A null type gives an empty meaning, so the result of a search can be passed in unchecked.
Meaning MakeType(const TypeDefinition* type) {
    Meaning meaning;
    if (!type) return meaning;
    meaning.kind = ResolverResultKind::Type;
    meaning.type = type;
    return meaning;
}

Meaning MakeNamespace(std::span<const NamespaceDefinition* const> namespaces) {
    Meaning meaning;
    if (namespaces.empty()) return meaning;
    meaning.kind = ResolverResultKind::Namespace;
    meaning.namespaces = namespaces;
    return meaning;
}

}  // namespace

bool TypeResolver::AreEqual(std::u16string_view left, std::u16string_view right) const {
    return rules.isCaseSensitive ? left == right : CompareWithoutCase(left, right) == 0;
}

const TypeDefinition* TypeResolver::Find(const TypeReference* reference) {
    // A definition stands for itself and needs no lookup. Other answers are kept under the address
    // of the reference, not under its text, because the same text can mean something else in
    // another context.
    if (!reference || reference->isDefinition) return reference ? reference->AsDefinition() : nullptr;
    return answers.Get<TypeDefinition>(reference, [&] { return FindDefinition(*reference); });
}

const TypeDefinition* TypeResolver::FindDefinition(const TypeReference& reference) {
    const QualifiedName& name = *reference.qualifiedName;
    size_t argumentCount = reference.typeArguments.size();
    // The sources are tried in order: a stem that is already known, `Object` for a reference
    // without a name, the outer type, and last the written name.
    const TypeDefinition* type = reference.stem;
    if (!type && name.identifiers.empty()) type = FindSystemType(u"Object");
    if (!type && reference.outerType) {
        const TypeDefinition* outer = Find(reference.outerType);
        if (outer) type = FindNestedType(*outer, name.identifiers.back()->text, argumentCount);
    } else if (!type) {
        // Starting at the global namespaces gives the loop something to continue from. A name
        // marked as global then takes its first part from there instead of from the context.
        Meaning found = MakeNamespace(FindNamespaces({}));
        for (size_t i = 0; i < name.identifiers.size() && found; ++i) {
            std::u16string_view text = name.identifiers[i]->text;
            // The arguments belong to the last part: in `System.Collections.Generic.List<int>`,
            // the first three parts are searched with 0 and `List` with 1.
            size_t count = i + 1 == name.identifiers.size() ? argumentCount : 0;
            // With an alias, the alias is resolved first and the first part is then searched
            // inside it. If the alias is unknown, found is empty and the loop ends.
            if (i == 0 && !name.alias.empty()) found = FindName(name.alias, 0, reference.context);
            found = i == 0 && !name.isGlobal && name.alias.empty() ? FindName(text, count, reference.context)
                                                                   : FindIn(found, text, count);
        }
        // A name that ends at a namespace is no type and is treated as not found.
        if (found.kind == ResolverResultKind::Type) type = found.type;
    }
    // Arrays are lists, also of what nobody knows.
    if (!type && !name.arrayRankSpecifiers.empty()) return &ApplySuffixes(arena, *FindSystemType(u"Object"), name);
    if (!type) return nullptr;
    // The order matters. Tuple names can only be put on a constructed type, and suffixes wrap the
    // finished type: `List<int>[]` is first `List<int>`, then an array of it.
    if (argumentCount > 0) type = &Construct(*type, reference.typeArguments);
    return &ApplySuffixes(arena, NameElements(*type, name), name);
}

/// The elements of a tuple may have names.
const TypeDefinition& TypeResolver::NameElements(const TypeDefinition& type, const QualifiedName& name) {
    // Only a constructed ValueTuple is changed. For `(int a, string)` the names are "a" and an
    // empty one; a single name is enough to make a new type, and the empty ones are passed on to
    // keep the positions.
    if (type.form != TypeForm::Constructed || !type.name.starts_with(u"ValueTuple`")) return type;
    std::vector<std::u16string_view> elementNames;
    for (const QualifiedName* argument : name.identifiers.back()->typeArguments)
        elementNames.push_back(argument->elementName);
    bool hasNames = std::ranges::any_of(elementNames, [](auto text) { return !text.empty(); });
    return hasNames ? MakeTupleType(arena, type, elementNames) : type;
}

// Finds the merged type that joins the parts of a declaration, or gives back the type itself if
// there is none. A nested type is looked for in the whole of its outer type, since the parts of
// that one may be spread as well.
const TypeDefinition& TypeResolver::WholeOf(const TypeDefinition& type) {
    if (type.form != TypeForm::Declared || !IsInSameAssembly(type)) return type;
    // The address of a field serves as key because HierarchyOf keeps its own answer under the
    // address of the type.
    const auto* whole = answers.Get<TypeDefinition>(&type.declaringType, [&]() -> const TypeDefinition* {
        if (type.declaringType)
            return WholeOf(*type.declaringType).NestedTypes().FindFirst(type.name, rules.isCaseSensitive);
        const auto* space = model.Own().GlobalNamespace().FindNamespace(type.namespaceName, rules.isCaseSensitive);
        return space ? space->Types().FindFirst(type.name, rules.isCaseSensitive) : nullptr;
    });
    return whole && whole->form == TypeForm::Merged ? *whole : type;
}

const TypeDefinition* TypeResolver::FindBase(const TypeReference& base) {
    // While the name of a base is resolved, the bases of the type that names it are not known yet.
    // FindNestedType skips them, or the search would come back here through HierarchyOf. The
    // former value is restored because resolving one base can lead to the bases of another type.
    const TypeDefinition* outer = std::exchange(typeWithoutBases, base.context);
    const TypeDefinition* type = Find(&base);
    typeWithoutBases = outer;
    return type;
}

// The name is what follows "System." and may hold further namespaces and a parameter count, such
// as "Collections.Generic.IEnumerable`1". The core library goes first, so a type of the same name
// elsewhere does not replace it. The result can be null.
const TypeDefinition* TypeResolver::FindSystemType(std::u16string_view name) {
    std::u16string fullName = u"System." + std::u16string(name);
    const TypeDefinition* type = model.CoreLibrary().FindType(fullName);
    return type ? type : model.FindType(fullName);
}

Meaning TypeResolver::FindName(std::u16string_view name, size_t argumentCount, const TypeDefinition* context) {
    for (const TypeDefinition* type = context; type; type = type->declaringType) {
        // Type parameters take no arguments themselves, so `T<int>` cannot mean one. At the same
        // level they win over nested types.
        if (argumentCount == 0)
            for (const TypeParameterDefinition* parameter : type->typeParameters)
                if (AreEqual(parameter->name, name)) return MakeType(parameter);
        // The whole type is searched, as a nested type may be declared in another part than the
        // one that uses it.
        if (const auto* nested = FindNestedType(WholeOf(*type), name, argumentCount)) return MakeType(nested);
    }
    // Without a context there is no scope, and the search goes straight to the global namespaces.
    return FindInScope(name, argumentCount, context ? context->GetNamespaceScope() : nullptr);
}

Meaning TypeResolver::FindInScope(std::u16string_view name, size_t argumentCount, const NamespaceScope* scope) {
    // Null equals no scope in the loop, so the imports of all scopes count.
    return FindInScope(name, argumentCount, scope, nullptr);
}

// Goes from the inner scope outwards. In each scope aliases win over the types and namespaces
// declared there, and those win over imported ones. In scopeWithoutImports both aliases and
// imports are passed over, because they are just being resolved there.
Meaning TypeResolver::FindInScope(std::u16string_view name, size_t argumentCount, const NamespaceScope* scope,
                                  const NamespaceScope* scopeWithoutImports) {
    bool isExternalAlias = false;
    for (; scope; scope = scope->parent) {
        isExternalAlias |= std::ranges::find(scope->externalAliases, name) != scope->externalAliases.end();
        bool hasImports = scope != scopeWithoutImports;
        if (hasImports && argumentCount == 0) {
            for (const Import& import : scope->aliasedImports)
                if (AreEqual(import.alias, name)) return FindImport(import, *scope);
            // Global imports belong to the outermost scope, so they are asked after all inner
            // scopes.
            if (!scope->parent)
                for (const Import& import : model.GlobalImports())
                    if (!import.alias.empty() && AreEqual(import.alias, name)) return FindImport(import, *scope);
        }
        if (Meaning found = FindInNamespaces(NamespacesOf(*scope), name, argumentCount)) return found;
        if (!hasImports) continue;
        for (const Meaning& import : ImportsOf(*scope)) {
            Meaning found;
            if (import.kind == ResolverResultKind::Namespace) {
                // The last argument marks the namespaces as imported: importing `System` makes
                // `String` visible, but `Collections` only where the language has wide imports.
                found = FindInNamespaces(import.namespaces, name, argumentCount, true);
            } else if (const auto* nested = FindNestedType(*import.type, name, argumentCount)) {
                found = MakeType(nested);
            }
            if (found) return found;
        }
    }
    auto global = FindNamespaces({});
    Meaning found = FindInNamespaces(global, name, argumentCount);
    // Which assembly it stands for is written in no file.
    return !found && isExternalAlias ? MakeNamespace(global) : found;
}

Meaning TypeResolver::FindIn(const Meaning& outer, std::u16string_view name, size_t argumentCount) {
    if (outer.kind == ResolverResultKind::Namespace) return FindInNamespaces(outer.namespaces, name, argumentCount);
    if (outer.kind != ResolverResultKind::Type || !outer.type) return {};
    return MakeType(FindNestedType(*outer.type, name, argumentCount));
}

Meaning TypeResolver::FindInNamespaces(std::span<const NamespaceDefinition* const> namespaces, std::u16string_view name,
                                       size_t argumentCount, bool isImported) {
    // Something with type arguments is never a namespace. Without them namespaces win over types
    // of the same name, and the children of all assemblies are gathered, as one namespace may be
    // spread over several.
    if (argumentCount == 0 && (!isImported || rules.hasWideImports)) {
        std::vector<const NamespaceDefinition*> children;
        for (const NamespaceDefinition* space : namespaces)
            if (const auto* child = space->FindChild(name, rules.isCaseSensitive)) children.push_back(child);
        if (!children.empty()) return MakeNamespace(KeepIn(arena, children));
    }
    std::u16string typeName = MakeName(name, argumentCount);
    for (const NamespaceDefinition* space : namespaces) {
        // A type that is not public in a foreign assembly does not end the search; the next one
        // with this name may be usable.
        for (const TypeDefinition* type : space->Types().Find(typeName, rules.isCaseSensitive))
            if (type->access == Access::Public || IsInSameAssembly(*type)) return MakeType(type);
        if (!rules.hasWideImports) continue;
        for (const TypeDefinition* standardModule : space->StandardModules())
            if (const auto* type = FindNestedType(*standardModule, name, argumentCount)) return MakeType(type);
    }
    return {};
}

const TypeDefinition* TypeResolver::FindNestedType(const TypeDefinition& type, std::u16string_view name,
                                                   size_t argumentCount) {
    std::u16string typeName = MakeName(name, argumentCount);
    if (const auto* nested = type.NestedTypes().FindFirst(typeName, rules.isCaseSensitive)) return nested;
    // The declared part and the whole both stand for the type whose bases are being resolved, so
    // both are compared.
    if (&type == typeWithoutBases || (typeWithoutBases && &type == &WholeOf(*typeWithoutBases))) return nullptr;
    for (const TypeDefinition* base : HierarchyOf(type))
        if (const auto* nested = base->NestedTypes().FindFirst(typeName, rules.isCaseSensitive)) return nested;
    return nullptr;
}

// Directives

std::span<const NamespaceDefinition* const> TypeResolver::NamespacesOf(const NamespaceScope& scope) {
    // The reference into the map stays good during the search, since FindNamespaces adds nothing
    // to this map; its own `namespaces` is a local list.
    auto [known, isNew] = namespaces.try_emplace(&scope);
    if (isNew) known->second = FindNamespaces(scope.fullName);
    return known->second;
}

std::span<const NamespaceDefinition* const> TypeResolver::FindNamespaces(std::u16string_view fullName) {
    // Holds one entry for each assembly that knows the namespace, in the order of the model. An
    // empty list means that no assembly does.
    std::vector<const NamespaceDefinition*> namespaces;
    for (const auto& assembly : model.Assemblies())
        if (const auto* found = assembly->GlobalNamespace().FindNamespace(fullName, rules.isCaseSensitive))
            namespaces.push_back(found);
    return KeepIn(arena, namespaces);
}

std::span<const Meaning> TypeResolver::ImportsOf(const NamespaceScope& scope) {
    // What the directives name is looked up without them.
    const auto* known = answers.Get<std::span<const Meaning>>(&scope, [&] {
        std::vector<Meaning> imports;
        auto add = [&](const Import& import) {
            Meaning found = FindImport(import, scope);
            // A plain directive may name a type only where imports are wide; otherwise it must be
            // static. Aliased ones are left out here, since FindInScope goes through them by name.
            bool isWanted = found.kind == ResolverResultKind::Namespace || import.isStatic || rules.hasWideImports;
            if (found && isWanted && import.alias.empty()) imports.push_back(found);
        };
        std::ranges::for_each(scope.imports, add);
        if (!scope.parent) std::ranges::for_each(model.GlobalImports(), add);
        return &arena.Make<std::span<const Meaning>>(KeepIn(arena, imports));
    });
    return known ? *known : std::span<const Meaning>();
}

Meaning TypeResolver::FindImport(const Import& import, const NamespaceScope& scope) {
    Meaning found = MakeNamespace(FindNamespaces({}));
    const auto& identifiers = import.name->identifiers;
    for (size_t i = 0; i < identifiers.size() && found; ++i) {
        const SimpleName& part = *identifiers[i];
        size_t count = part.typeArguments.size();
        // The scope is given twice: the search starts there, but leaves out its own directives.
        // Otherwise resolving one import would ask for all imports of the same scope again.
        found = i == 0 && !import.name->isGlobal ? FindInScope(part.text, count, &scope, &scope)
                                                 : FindIn(found, part.text, count);
        // Arguments are applied at the part that carries them, so in `Outer<int>.Inner<string>`
        // the `Inner` is searched in the constructed `Outer<int>`.
        if (count == 0 || found.kind != ResolverResultKind::Type) continue;
        // The arguments see what the directive sees, and that is a file without it.
        auto& context = arena.Make<TypeDefinition>();
        context.namespaceScope = scope.parent;
        std::vector<const TypeReference*> arguments;
        for (const QualifiedName* argument : part.typeArguments)
            arguments.push_back(&MakeTypeReference(arena, *argument, &context));
        found.type = &Construct(*found.type, arguments);
    }
    if (found.kind == ResolverResultKind::Type)
        found.type = &ApplySuffixes(arena, NameElements(*found.type, *import.name), *import.name);
    found.name = import.alias;
    return found;
}

// Aliases whose target is not found are left out. The others carry their alias as name, which
// FindImport sets.
std::vector<Meaning> TypeResolver::AliasesOf(const NamespaceScope& scope) {
    std::vector<Meaning> aliases;
    for (const Import& import : scope.aliasedImports)
        if (Meaning found = FindImport(import, scope)) aliases.push_back(found);
    if (!scope.parent)
        for (const Import& import : model.GlobalImports())
            if (Meaning found = import.alias.empty() ? Meaning() : FindImport(import, scope)) aliases.push_back(found);
    return aliases;
}

}  // namespace veltramond::languages::dotnet
