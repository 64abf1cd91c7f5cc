/*
 * Collects what can be named at a place, as results added to a list that the caller owns. AddNames
 * gives what can stand alone, AddMembers what can follow a target, and AddMembersOfObject what can
 * be set or matched within an object's braces. They share the small methods for namespaces, types
 * and members, and judge access from the place of the node asked about. Definitions made for
 * variables and parameters, and lists of namespaces, are put in the arena, as the results just
 * point to them.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"

#include <algorithm>
#include <climits>
#include <set>

// What can be named at a place.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

// Constructors and operators are members, but are not written as a name after a dot.
bool IsListed(const TypeMemberDefinition& member) {
    return !member.isHidden && !member.name.empty() && member.kind != TypeMemberDefinitionKind::Constructor &&
           member.kind != TypeMemberDefinitionKind::Operator;
}

// Cuts off the count of type parameters, so List`1 is shown as List. A name without a backtick
// stays whole, since `find` then gives npos. The view points into the name of the type.
std::u16string_view NameOf(const TypeDefinition& type) {
    return type.name.substr(0, type.name.find(u'`'));
}

ResolverResult MakeTypeResult(const TypeDefinition& type) {
    return {.kind = ResolverResultKind::Type, .name = NameOf(type), .type = &type};
}

ResolverResult MakeMemberResult(const TypeMemberDefinition& member) {
    return {.kind = ResolverResultKind::TypeMember,
            .name = member.name,
            .type = member.returnType,
            .typeIsInstance = true,
            .member = &member};
}

}  // namespace

// Turns one meaning into as many results as it has members, so each overload of a method gets an
// entry of its own.
void CodeResolver::AddResults(const Meaning& meaning, Results& results) {
    switch (meaning.kind) {
        case ResolverResultKind::Namespace:
            results.push_back({.kind = meaning.kind,
                               .name = meaning.name.empty() ? meaning.namespaces.front()->Name() : meaning.name,
                               .namespaces = meaning.namespaces});
            break;
        case ResolverResultKind::Type:
            results.push_back(MakeTypeResult(*meaning.type));
            // A meaning with a name of its own, such as an alias, is listed under that name and
            // not under that of the type.
            if (!meaning.name.empty()) results.back().name = meaning.name;
            // `isInstance` may be unset, which counts as not an instance here.
            results.back().typeIsInstance = meaning.isInstance == true;
            results.back().typeIsBaseReference = meaning.isBaseReference;
            break;
        case ResolverResultKind::TypeMember:
            for (const TypeMemberDefinition* member : meaning.members) {
                ResolverResult& result = results.emplace_back(MakeMemberResult(*member));
                // After `?.` the value may be missing, so the result shows the nullable form of
                // the return type.
                if (meaning.isNullConditional) result.type = types.WrapNullable(types.Find(member->returnType));
                if (meaning.declaration) result.declaredName = NameIn(*meaning.declaration);
            }
            break;
        case ResolverResultKind::Parameter:
        case ResolverResultKind::Variable:
            results.push_back(MakeVariableResult(meaning));
            break;
        case ResolverResultKind::Other:
            break;
    }
}

// Makes a definition for a local or a parameter, so that it can be shown like a member read from
// metadata.
ResolverResult CodeResolver::MakeVariableResult(const Meaning& meaning) {
    const IAstNode& node = *meaning.declaration;
    ResolverResult result{.kind = meaning.kind, .name = meaning.name, .typeIsInstance = true};
    result.type = TypeOfDeclaration(node);
    // A type that can't be worked out is shown as Object, so the name is still listed.
    if (!result.type) result.type = types.FindSystemType(u"Object");
    result.declaredName = NameIn(node);
    const TypeMemberDefinition* member = PlaceOf(node).member;
    if (meaning.kind == ResolverResultKind::Variable) {
        const auto* declarator = dynamic_cast<const VariableDeclarator*>(&node);
        bool isDynamic = declarator && declarator->type && declarator->type->isDynamic;
        result.variable = &types.Arena().Make<VariableDefinition>(
            VariableDefinition{.name = meaning.name,
                               .type = result.type,
                               .declaringMember = member,
                               .isRangeVariable = node.Id() == Id::RangeVariableDeclarator,
                               .isDynamicType = isDynamic});
        return result;
    }
    ParameterDefinition parameter{.name = meaning.name, .type = result.type, .declaringMember = member};
    // A parameter from another kind of node has no modifiers to read and keeps the defaults.
    if (const auto* declaration = dynamic_cast<const ParameterDeclaration*>(&node)) {
        auto has = [declaration](ParameterModifiers modifier) { return Has(declaration->modifiers, modifier); };
        parameter.isOutput = has(ParameterModifiers::Output);
        // An `out` parameter is passed by reference too, though its own modifier alone says so.
        parameter.isByReference = parameter.isOutput || has(ParameterModifiers::ByReference);
        parameter.isParameterArray = has(ParameterModifiers::ParameterArray);
        // Either a default value or the modifier is enough to make a parameter optional.
        parameter.isOptional = declaration->initializer || has(ParameterModifiers::Optional);
        parameter.isDynamicType = declaration->type && declaration->type->isDynamic;
    }
    result.parameter = &types.Arena().Make<ParameterDefinition>(parameter);
    return result;
}

void CodeResolver::AddNamespaces(std::span<const NamespaceDefinition* const> namespaces, Results& results) {
    // One for each name, however many assemblies have it.
    auto comesBefore = types.Rules().isCaseSensitive ? ComesBefore : ComesBeforeWithoutCase;
    // The order of the map also decides which names are the same. Without case, `Data` and `data`
    // become one entry, under the spelling met first.
    std::map<std::u16string_view, std::vector<const NamespaceDefinition*>, decltype(comesBefore)> children(comesBefore);
    for (const NamespaceDefinition* space : namespaces)
        for (const auto& child : space->Children()) children[child->Name()].push_back(child.get());
    // The vectors go away with the map, so each is copied to the arena for the result to point to.
    for (const auto& [name, definitions] : children)
        results.push_back(
            {.kind = ResolverResultKind::Namespace, .name = name, .namespaces = KeepIn(types.Arena(), definitions)});
}

void CodeResolver::AddTypes(const DefinitionList<TypeDefinition>& definitions, const Place& place, Results& results) {
    for (const TypeDefinition* type : definitions)
        if (!type->isHidden && types.IsAccessible(*type, place.Viewer())) results.push_back(MakeTypeResult(*type));
}

// `isInstance` has three states: true gives what a value has, false what the type itself has, and
// unset gives both, as within an instance method where both can be named.
void CodeResolver::AddMembersOf(const TypeDefinition& type, std::optional<bool> isInstance, bool isBaseReference,
                                const Place& place, Results& results) {
    // Nested types are reached through a type and not through a value.
    if (isInstance != true) {
        // A nested type met earlier in the hierarchy hides a later one of the same name. The full
        // name is compared, so `Node` and `Node<T>` are both listed.
        std::set<std::u16string_view> names;
        for (const TypeDefinition* base : types.HierarchyOf(type))
            for (const TypeDefinition* nested : base->NestedTypes())
                if (!nested->isHidden && types.IsAccessible(*nested, place.Viewer(), &type) &&
                    names.insert(nested->name).second)
                    results.push_back(MakeTypeResult(*nested));
    }
    // An empty name asks for all members. The viewer is told about `base`, as that bears on which
    // members are accessible.
    for (const TypeMemberDefinition* member : types.FindMembers(type, {}, isInstance, place.Viewer(isBaseReference)))
        if (IsListed(*member)) results.push_back(MakeMemberResult(*member));
}

// Lists what can follow the target. A namespace gives its child namespaces and types, and with
// wide imports also the static members of its standard modules, which VB lets one use without
// naming the module.
void CodeResolver::AddMembers(const Meaning& target, const IAstNode& node, Results& results) {
    const Place& place = PlaceOf(node);
    if (target.kind == ResolverResultKind::Namespace) {
        AddNamespaces(target.namespaces, results);
        for (const NamespaceDefinition* space : target.namespaces) {
            AddTypes(space->Types(), place, results);
            if (types.Rules().hasWideImports)
                for (const TypeDefinition* standardModule : space->StandardModules())
                    AddMembersOf(*standardModule, false, false, place, results);
        }
        return;
    }
    // This TypeOf leaves the nullable form out, so after `a?.b` the members are those of the type
    // itself.
    const TypeDefinition* type = TypeOf(target);
    if (!type) return;
    AddMembersOf(*type, target.isInstance, target.isBaseReference, place, results);
    for (bool isInstance : {true, false}) {
        // An unset `isInstance` equals neither value, so both rounds run. With a value the round
        // for static extensions is skipped, and with a type the round for instance ones.
        if (target.isInstance == !isInstance) continue;
        for (const TypeMemberDefinition* member : types.FindExtensions(*type, {}, place.scope, place.Viewer(), isInstance))
            if (IsListed(*member)) results.push_back(MakeMemberResult(*member));
    }
}

// Goes outwards from the node: first through the syntax around it, then through the namespace
// scopes with their aliases and imports. The nearest declarations are thus added first, which the
// hiding by `seen` depends on.
void CodeResolver::AddNames(const IAstNode& node, int32_t offset, Results& results) {
    std::set<std::u16string> seen;
    auto add = [&](const Declaration& declaration) {
        // What is nearer hides the same name further away.
        if (!declaration.name.empty() && seen.emplace(declaration.name).second)
            AddResults(MakeMeaning(declaration), results);
        return false;
    };
    const Place& own = PlaceOf(node);
    const IAstNode* child = nullptr;
    for (const IAstNode* current = &node; current; child = current, current = current->Parent()) {
        if (FamilyOf(*current) != NodeFamily::Type) {
            // `child` and `offset` tell which part of the node the place is in, as that decides
            // which of its declarations count there.
            VisitDeclarations(*current, child, offset, add);
            // The type parameters of a method are listed from its definition, and give way to a
            // nearer declaration of the same name.
            bool isMethod = current->Id() == Id::MethodDeclaration || current->Id() == Id::LocalFunctionStatement;
            if (const TypeMemberDefinition* member = isMethod ? PlaceOf(*current).member : nullptr)
                for (const TypeParameterDefinition* parameter : member->typeParameters)
                    if (seen.emplace(parameter->name).second) results.push_back(MakeTypeResult(*parameter));
            continue;
        }
        const auto* type = static_cast<const TypeDeclaration*>(current);
        const Place& place = PlaceOf(*type);
        std::optional<bool> isInstance;
        // An outer type has no instance within a nested one, and a static member has none at all,
        // so just the static members are listed. In other cases the state stays unset and both
        // kinds are.
        if (own.isStatic || own.type != place.type) isInstance = false;
        // Access is judged from `own`, the place asked about, and not from the type the walk has
        // reached.
        AddMembersOf(*place.type, isInstance, false, own, results);
        for (const TypeParameterDefinition* parameter : place.type->typeParameters)
            results.push_back(MakeTypeResult(*parameter));
        VisitPrimaryParameters(*type, add);
    }
    // A namespace can be met several times, as a scope and again as an import. It is listed the
    // first time only.
    std::set<const NamespaceDefinition*> listed;
    // Namespaces whose children can be named without a prefix. They are gathered first and listed
    // at the end in one go, so that a child name found in several of them gives one entry.
    std::vector<const NamespaceDefinition*> withChildren;
    auto addNamespaces = [&](std::span<const NamespaceDefinition* const> namespaces, bool hasChildren) {
        for (const NamespaceDefinition* space : namespaces) {
            if (!listed.insert(space).second) continue;
            if (hasChildren) withChildren.push_back(space);
            AddTypes(space->Types(), own, results);
            if (types.Rules().hasWideImports)
                for (const TypeDefinition* standardModule : space->StandardModules())
                    AddMembersOf(*standardModule, false, false, own, results);
        }
    };
    for (const NamespaceScope* scope = own.scope; scope; scope = scope->parent) {
        addNamespaces(types.NamespacesOf(*scope), true);
        for (const Meaning& alias : types.AliasesOf(*scope)) AddResults(alias, results);
        for (const Meaning& import : types.ImportsOf(*scope)) {
            // In VB, `Imports System` makes `IO.File` valid. In C#, `using System` does not, so
            // the children of an import are left out there.
            addNamespaces(import.namespaces, types.Rules().hasWideImports);
            if (!import.type) continue;
            // An index and not an iterator, because adding members can move the results. What
            // stood before it belongs to others and must not be removed.
            const auto first = ptrdiff_t(results.size());
            AddMembersOf(*import.type, false, false, own, results);
            // In C#, extensions are called on a value only.
            auto isExtension = [](const ResolverResult& result) { return result.member && result.member->isExtension; };
            if (!types.Rules().hasWideImports)
                results.erase(std::remove_if(results.begin() + first, results.end(), isExtension), results.end());
        }
    }
    // Without a scope the loop above has added no namespaces, so the root ones are used.
    if (!own.scope) addNamespaces(types.FindNamespaces({}), true);
    AddNamespaces(withChildren, results);
}

// Lists the members that can still be named in an object initializer or a property pattern. False
// means that nothing was added because the braces don't take member names here; true is given even
// if no member is left to list.
bool CodeResolver::AddMembersOfObject(const IAstNode& object, Results& results) {
    const auto* creation = dynamic_cast<const ObjectCreationExpression*>(&object);
    const auto* pattern = dynamic_cast<const CompoundPattern*>(&object);
    // The node may be the whole creation or just its initializer. For a pattern this is null, so
    // `assigned` stays empty below.
    const auto* initializer = creation ? creation->initializer : dynamic_cast<const InitializerExpression*>(&object);
    const TypeDefinition* type = creation      ? TypeOfCreation(*creation)
                                 : pattern     ? types.UnwrapNullable(TypeOfPattern(*pattern))
                                 : initializer ? TypeOfInitialized(*initializer)
                                               : nullptr;
    // An array takes items and not members. An anonymous object declares its members in the
    // braces, so there are none to offer, but a pattern can match those it has.
    if (!type || type->form == TypeForm::Array || (!pattern && type->form == TypeForm::Anonymous)) return false;
    const Place& place = PlaceOf(object);
    auto isEnumerable = [](const TypeDefinition* base) {
        return base->name == u"IEnumerable" && base->namespaceName == u"System.Collections";
    };
    // A type that can be enumerated and has an accessible Add takes items, as in `new List<int> {
    // 1, 2 }`. A pattern adds nothing, so `{ Count: 0 }` can still name the members of a list.
    bool isList = !pattern && std::ranges::any_of(types.HierarchyOf(*type), isEnumerable) &&
                  !types.FindMembers(*type, u"Add", true, place.Viewer()).empty();
    if (isList) return false;
    std::vector<std::u16string_view> assigned;
    if (initializer)
        for (const Expression* item : initializer->initializers) {
            const auto* assignment = dynamic_cast<const AssignmentExpression*>(item);
            // An assignment to something other than a simple name, such as `[0] = x`, uses up no
            // member.
            const auto* name = assignment ? dynamic_cast<const SimpleName*>(assignment->leftExpression) : nullptr;
            if (name) assigned.push_back(name->text);
        }
    for (const TypeMemberDefinition* member : types.FindMembers(*type, {}, true, place.Viewer())) {
        bool hasValue =
            member->kind == TypeMemberDefinitionKind::Field || member->kind == TypeMemberDefinitionKind::Property;
        if (!hasValue || !IsListed(*member) || member->isDefault) continue;
        // An initializer writes to the member, so a read-only one is of no use there. A pattern
        // just reads and may name it.
        if (!pattern && (member->isReadOnly || !types.IsAccessible(*member, place.Viewer(), type, true))) continue;
        // A member that already has a value in this initializer is not offered a second time.
        if (std::ranges::any_of(assigned, [&](auto name) { return types.AreEqual(name, member->name); })) continue;
        results.push_back(MakeMemberResult(*member));
    }
    return true;
}

}  // namespace veltramond::languages::dotnet
