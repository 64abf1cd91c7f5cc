/*
 * Resolves a name in .NET source to what it denotes by walking outwards from it through the syntax
 * tree. A name owned by a property pattern or an object initializer is looked up on that type;
 * others pass through local declarations, type parameters and the types around them, and at last
 * through namespaces and imports. The first level that yields something ends the walk, so inner
 * declarations hide outer ones. Names behind a dot go through FindMember, which starts from a
 * target already resolved. Type arguments are applied in MakeMembers and MakeType, and PlaceOf
 * supplies the type, member and scope around a node.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"

#include <algorithm>
#include <climits>

// What a name means where it stands in code.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

// FindMember adds no extension methods when such a member comes first, and among members only this
// kind can pass the test in IsNamedLikeItsType.
bool HasValue(const TypeMemberDefinition& member) {
    return member.kind == TypeMemberDefinitionKind::Field || member.kind == TypeMemberDefinitionKind::Property;
}

// FindInType needs the body apart from the rest of the declaration, since members are visible by
// simple name inside it but not in, say, the base list. A delegate has no body and yields null,
// which the caller must check.
const IAstNode* BodyOf(const TypeDeclaration& node) {
    switch (node.Kind()) {
        case TypeDeclarationKind::Class:
            return static_cast<const ClassDeclaration&>(node).body;
        case TypeDeclarationKind::Structure:
            return static_cast<const StructureDeclaration&>(node).body;
        case TypeDeclarationKind::Interface:
            return static_cast<const InterfaceDeclaration&>(node).body;
        case TypeDeclarationKind::Enumeration:
            return static_cast<const EnumerationDeclaration&>(node).body;
        case TypeDeclarationKind::Delegate:
            break;
    }
    return nullptr;
}

/// Whether a name tells which event calls a method: `Handles order.Saved`.
bool IsHandledEvent(const IAstNode& name) {
    const auto* method = dynamic_cast<const MethodDeclaration*>(name.Parent());
    // Compared by address, so another name with the same text elsewhere in the method does not
    // match.
    return method && std::ranges::find(method->handles, &name) != method->handles.end();
}

/// `nameof(Item.Name)` uses no value.
bool IsOnlyNamed(const IAstNode& node) {
    // Climbs through the dots, so both `Item` and `Name` in `nameof(Item.Name)` count. Lookups
    // then drop the split between static and instance members.
    const IAstNode* parent = node.Parent();
    while (parent && parent->Id() == Id::MemberAccess) parent = parent->Parent();
    return parent && parent->Id() == Id::NameOfExpression;
}

}  // namespace

Meaning CodeResolver::FindName(const SimpleName& name) {
    if (name.text.empty() || !name.Parent()) return {};
    // Under the pointer, the name is a copy that hangs below the one in the tree.
    const auto* original = &name == graft ? dynamic_cast<const SimpleName*>(name.Parent()) : nullptr;
    // With another text, the copy no longer stands for what the original declares or owns, so the
    // shortcuts through the original are dropped.
    if (original && original->text != name.text) original = nullptr;
    // A result that is present but empty ends the search too: the name belongs to a pattern or
    // initializer, and a local of the same name must not be taken for the member that was not
    // found.
    if (auto member = FindOwnedMember(original ? *original : name)) return *member;
    if (const IAstNode* declaration = original ? original->Parent() : nullptr) {
        // A field has a VariableDeclarator as well, but one below a node of the Member family, so
        // it does not count as a local.
        bool isLocal = declaration->Id() == Id::VariableDeclarator && declaration->Parent() &&
                       FamilyOf(*declaration->Parent()) != NodeFamily::Member;
        bool isOwn = isLocal || declaration->Id() == Id::ParameterDeclaration ||
                     declaration->Id() == Id::SingleVariableDesignation || declaration->Id() == Id::RangeVariableDeclarator;
        if (isOwn && NameIn(*declaration) == original) return MakeMeaning({original->text, declaration, 0});
    }
    // INT_MAX puts a name without an offset behind every position in the file.
    int32_t offset = name.StartOffset().value_or(INT_MAX);
    bool isPlain = name.typeArguments.empty();
    // What stands where a type must stand is no value.
    bool isTypeName = false;
    const IAstNode* child = &name;
    for (const IAstNode* node = name.Parent(); node; child = node, node = node->Parent()) {
        // Once the walk leaves the grafted piece, positions are compared with graftOffset in place
        // of the name's own offset.
        if (child == graft) offset = graftOffset;
        // Jumps to the top of a chain of binary operators. `child` takes over this node
        // afterwards, so the next step sees the whole chain as the child.
        node = &SumAround(*node);
        // Stays set for the rest of the walk. The event in a Handles clause is a QualifiedName
        // too, yet it names no type, so it is exempt.
        isTypeName |= node->Id() == Id::QualifiedName && !IsHandledEvent(*node);
        // The name that a declaration gives is no use of it.
        const auto* variable = node->Id() == Id::VariableDeclarator ? static_cast<const VariableDeclarator*>(node) : nullptr;
        if (variable && variable->name && variable->name->StartOffset() == offset) return {};
        Meaning found;
        // The result tells VisitDeclarations whether to stop. With type arguments, as in
        // `Map<int>`, only a local function can match, so a variable called `Map` is passed over.
        auto take = [&](const Declaration& declaration) {
            if (!types.AreEqual(declaration.name, name.text)) return false;
            if (!isPlain && declaration.node->Id() != Id::LocalFunctionStatement) return false;
            found = MakeMeaning(declaration);
            return true;
        };
        if (FamilyOf(*node) == NodeFamily::Type) {
            const auto* type = static_cast<const TypeDeclaration*>(node);
            const IAstNode* body = BodyOf(*type);
            // A name outside the body, or one that must be a type, passes false and so sees only
            // type parameters and nested types.
            found = FindInType(name, *type, body && !isTypeName && (child == body || body->Contains(offset)));
        } else if (node->Id() == Id::NamespaceBody || node->Id() == Id::CompilationUnit) {
            VisitDeclarations(*node, child, offset, take);
            // The walk ends at the innermost namespace, because FindOutsideTypes follows the
            // scopes outwards by itself.
            return found ? MakeLoose(found, name) : FindOutsideTypes(name, PlaceOf(*node));
        } else if ((isTypeName || !VisitDeclarations(*node, child, offset, take)) && isPlain) {
            // Reached when no declaration matched or when only a type will do. A type parameter
            // takes no type arguments, hence the test of isPlain.
            found = FindTypeParameter(name, *node);
        }
        if (found) return MakeLoose(found, name);
    }
    return {};
}

Meaning CodeResolver::FindTypeParameter(const SimpleName& name, const IAstNode& node) {
    if (node.Id() != Id::MethodDeclaration && node.Id() != Id::LocalFunctionStatement) return {};
    // The member is null if the declaration could not be loaded, and then there is nothing to
    // search.
    const TypeMemberDefinition* member = PlaceOf(node).member;
    if (!member) return {};
    for (const TypeParameterDefinition* parameter : member->typeParameters)
        if (types.AreEqual(parameter->name, name.text)) return {.kind = ResolverResultKind::Type, .type = parameter};
    return {};
}

// Tries members, type parameters, nested types and finally primary constructor parameters. The
// first hit wins, so a property hides a parameter of the same name. Outside the body only the two
// middle steps apply.
Meaning CodeResolver::FindInType(const SimpleName& name, const TypeDeclaration& node, bool isInBody) {
    const Place& place = PlaceOf(node);
    if (isInBody) {
        // Only the innermost type has a `this`.
        const Place& own = PlaceOf(*name.Parent());
        std::optional<bool> isInstance;
        // Addresses can be compared because PlaceOf keeps one definition for each type
        // declaration. In a class nested in `Outer`, an instance field of `Outer` cannot be used
        // by its bare name, so only static members are asked for. Inside `nameof` this limit is
        // lifted.
        if ((own.isStatic || own.type != place.type) && !IsOnlyNamed(name)) isInstance = false;
        if (auto members = types.FindMembers(*place.type, name.text, isInstance, own.Viewer()); !members.empty())
            if (Meaning found = MakeMembers(std::move(members), name)) return found;
    }
    size_t count = name.typeArguments.size();
    if (count == 0)
        for (const TypeParameterDefinition* parameter : place.type->typeParameters)
            if (types.AreEqual(parameter->name, name.text)) return {.kind = ResolverResultKind::Type, .type = parameter};
    if (const auto* nested = types.FindNestedType(*place.type, name.text, count))
        return MakeType({.kind = ResolverResultKind::Type, .type = nested}, name);
    Meaning found;
    // Primary constructor parameters are values of the body, and such a value takes no type
    // arguments.
    if (!isInBody || count > 0) return found;
    VisitPrimaryParameters(node, [&](const Declaration& declaration) {
        if (!types.AreEqual(declaration.name, name.text)) return false;
        found = MakeMeaning(declaration);
        return true;
    });
    if (found) return found;
    // This declaration may not carry the parameter list itself, so the constructors among the
    // type's members are asked next.
    for (const TypeMemberDefinition* parameter : PrimaryParametersOf(*place.type))
        if (types.AreEqual(parameter->name, name.text)) return MakeMembers({parameter}, name);
    return found;
}

// Presents the parameters of a primary constructor as fields, so they can be handled like other
// members. Each call makes new fields in the arena, so results of two calls cannot be compared by
// address.
Members CodeResolver::PrimaryParametersOf(const TypeDefinition& type) {
    Members fields;
    for (const TypeMemberDefinition* member : type.Members().Find(u".ctor", true)) {
        if (!member->isPrimaryConstructor) continue;
        for (const ParameterDefinition& parameter : member->parameters) {
            auto& field = types.Arena().Make<TypeMemberDefinition>();
            field.name = parameter.name;
            field.declaringType = &type;
            field.returnType = parameter.type;
            field.kind = TypeMemberDefinitionKind::Field;
            field.sourceFileLocation = member->sourceFileLocation;
            fields.push_back(&field);
        }
    }
    return fields;
}

// Types come before module members and static imports. Scopes are then tried from the innermost
// outwards, and in each one the modules of its own namespaces go before its imports.
Meaning CodeResolver::FindOutsideTypes(const SimpleName& name, const Place& place) {
    if (Meaning type = types.FindInScope(name.text, name.typeArguments.size(), place.scope)) return MakeType(type, name);
    for (const NamespaceScope* scope = place.scope; scope; scope = scope->parent) {
        if (Meaning found = FindInModules(types.NamespacesOf(*scope), name)) return found;
        // An import that resolved to a type, such as `using static System.Math`, offers its static
        // members. One that resolved to namespaces offers just their modules here, as types were
        // tried above.
        for (const Meaning& import : types.ImportsOf(*scope))
            if (Meaning found = import.type ? FindShared(*import.type, name) : FindInModules(import.namespaces, name))
                return found;
    }
    // An accessor's own field, for which `field` stands unless something else does.
    if (name.text == u"field" && types.Rules().hasFieldKeyword)
        for (const IAstNode* node = name.Parent(); node; node = node->Parent())
            if (node->Id() == Id::AccessorDeclaration)
                return {.kind = ResolverResultKind::Variable, .name = name.text, .isInstance = true, .declaration = node};
    return {};
}

Meaning CodeResolver::FindShared(const TypeDefinition& type, const SimpleName& name) {
    if (!name.Parent()) return {};
    // In C#, an extension method brought in by `using static` can be called on a receiver but not
    // by its bare name, so extensions are left out.
    auto isOwn = [](const TypeMemberDefinition& member) { return !member.isExtension; };
    return MakeMembers(types.FindMembers(type, name.text, false, PlaceOf(*name.Parent()).Viewer(), isOwn), name);
}

// Under rules without hasWideImports the answer is empty. The first module with a match wins, and
// overloads are not gathered across modules.
Meaning CodeResolver::FindInModules(std::span<const NamespaceDefinition* const> namespaces, const SimpleName& name) {
    if (types.Rules().hasWideImports)
        for (const NamespaceDefinition* space : namespaces)
            for (const TypeDefinition* standardModule : space->StandardModules())
                if (Meaning found = FindShared(*standardModule, name)) return found;
    return {};
}

// Climbs while the name is the leftmost part of a dotted path. In `x is { Place.X: 1 }` the path
// for `Place` grows to `Place.X`, which is the pattern's name, so `Place` is sought on the type of
// the outer pattern. `X` fails the target test and gives nullopt, which lets FindName go on.
std::optional<Meaning> CodeResolver::FindOwnedMember(const SimpleName& name) {
    const Expression* path = &name;
    const IAstNode* parent = name.Parent();
    for (; parent && parent->Id() == Id::MemberAccess; parent = parent->Parent()) {
        const auto& access = static_cast<const MemberAccess&>(*parent);
        if (access.targetExpression != path) return std::nullopt;
        path = &access;
    }
    if (!parent) return std::nullopt;
    const TypeDefinition* owner = nullptr;
    if (parent->Id() == Id::CompoundPattern && static_cast<const CompoundPattern*>(parent)->name == path) {
        // `x is { Name: "a" }`
        const auto* outer = dynamic_cast<const Pattern*>(parent->Parent());
        owner = outer ? TypeOfPattern(*outer) : nullptr;
    } else if (parent->Id() == Id::AssignmentExpression && path == &name &&
               static_cast<const AssignmentExpression*>(parent)->leftExpression == &name) {
        // `new Item { Name = "a" }`
        const auto* initializer = dynamic_cast<const InitializerExpression*>(parent->Parent());
        // A plain assignment such as `a = 1` is no entry of an initializer, so its left side
        // follows the ordinary search.
        if (!initializer) return std::nullopt;
        owner = TypeOfInitialized(*initializer);
    } else {
        return std::nullopt;
    }
    if (!owner) return Meaning();
    // The owner is treated as a value, so instance members count. A nullable `Point?` is opened
    // first, since `X` belongs to `Point`.
    return FindMember({.kind = ResolverResultKind::Type, .type = types.UnwrapNullable(owner), .isInstance = true}, name);
}

const TypeDefinition* CodeResolver::TypeOfInitialized(const InitializerExpression& initializer) {
    const IAstNode* parent = initializer.Parent();
    if (const auto* creation = dynamic_cast<const ObjectCreationExpression*>(parent)) return TypeOfCreation(*creation);
    // `new Item { Place = { X = 1 } }`
    const auto* assignment = dynamic_cast<const AssignmentExpression*>(parent);
    // The inner braces fill an object of the type of `Place`, and `Place` is itself owned by the
    // initializer one level further out.
    return assignment ? TypeOf(assignment->leftExpression) : nullptr;
}

// Members

Meaning CodeResolver::FindMember(const Meaning& target, const SimpleName& name) {
    size_t count = name.typeArguments.size();
    if (target.kind == ResolverResultKind::Namespace) {
        // Types and inner namespaces win over module members, which can be reached through the
        // namespace as well.
        Meaning found = MakeType(types.FindIn(target, name.text, count), name);
        return found ? found : FindInModules(target.namespaces, name);
    }
    const TypeDefinition* type = TypeOf(target);
    if (!type || !name.Parent()) return {};
    const Place& place = PlaceOf(*name.Parent());
    auto viewer = place.Viewer(target.isBaseReference);
    std::u16string_view text = name.text;
    TypeResolver::MemberFilter filter;
    const auto& constructorName = types.Rules().constructorName;
    // Where a language calls constructors by a name, as Visual Basic does in `MyBase.New`, that
    // name becomes the metadata name `.ctor`. Constructors are not inherited, so the filter drops
    // those of base types.
    if (!constructorName.empty() && target.isInstance == true && types.AreEqual(text, constructorName)) {
        text = u".ctor";
        filter = [type](const TypeMemberDefinition& member) { return IsSameType(*member.declaringType, *type); };
    }
    Members members = types.FindMembers(*type, text, IsOnlyNamed(name) ? std::nullopt : target.isInstance, viewer, filter);
    // Extension methods join a group of methods as further candidates, behind the type's own. A
    // field or property in front settles the matter, and none are added.
    if (members.empty() || !HasValue(*members.front())) {
        Members more = types.FindExtensions(*type, text, place.scope, viewer, target.isInstance != false);
        members.insert(members.end(), more.begin(), more.end());
    }
    if (Meaning found = MakeMembers(std::move(members), name)) return found;
    // A nested type is reached through the name of its outer type, not through a value.
    if (target.isInstance == true) return {};
    return MakeType(types.FindIn({.kind = ResolverResultKind::Type, .type = type}, text, count), name);
}

Meaning CodeResolver::MakeMembers(Members members, const SimpleName& name) {
    AstArena& arena = types.Arena();
    if (size_t count = name.typeArguments.size()) {
        std::vector<const TypeReference*> arguments;
        for (const QualifiedName* argument : name.typeArguments) arguments.push_back(&ReferenceTo(*argument, name));
        // `Get<int>` keeps `Get<T>` and drops `Get` and `Get<K, V>`. This can leave nothing, so
        // the test for an empty group must come afterwards.
        std::erase_if(members, [count](const auto* member) { return member->typeParameters.size() != count; });
        for (const TypeMemberDefinition*& member : members) member = &ConstructMember(arena, *member, arguments);
    }
    if (members.empty()) return {};
    // The group has at least one member here, which IsNamedLikeItsType relies on when it takes the
    // first. isInstance is true even for a static member, because using it gives a value.
    Meaning meaning{.kind = ResolverResultKind::TypeMember, .isInstance = true};
    meaning.members = KeepIn(arena, members);
    return meaning;
}

// Namespaces, empty meanings and types without arguments pass through unchanged. For `List<int>`,
// the argument is resolved where the name stands before the type is constructed.
Meaning CodeResolver::MakeType(Meaning meaning, const SimpleName& name) {
    if (meaning.kind != ResolverResultKind::Type || name.typeArguments.empty()) return meaning;
    std::vector<const TypeReference*> arguments;
    for (const QualifiedName* argument : name.typeArguments) arguments.push_back(&ReferenceTo(*argument, name));
    meaning.type = &types.Construct(*meaning.type, arguments);
    return meaning;
}

Meaning CodeResolver::MakeLoose(Meaning meaning, const SimpleName& name) {
    const auto* access = dynamic_cast<const MemberAccess*>(name.Parent());
    bool isTarget = access && access->targetExpression == &name;
    // With a property `Color Color`, the target in `Color.Red` may be the property or the type.
    // Unsetting isInstance keeps both readings open, so FindMember does not limit itself to
    // instance members.
    if (isTarget && meaning.isInstance == true && IsNamedLikeItsType(meaning, name.text)) meaning.isInstance = std::nullopt;
    return meaning;
}

bool CodeResolver::IsNamedLikeItsType(const Meaning& meaning, std::u16string_view name) {
    if (meaning.kind == ResolverResultKind::TypeMember) {
        const TypeMemberDefinition& member = *meaning.members.front();
        if (!HasValue(member) || !member.returnType) return false;
        // Most have another name, which needs no look-up.
        const auto& identifiers = member.returnType->qualifiedName->identifiers;
        // Only the last part of the written type counts, so `Drawing.Color Color` matches.
        return !identifiers.empty() && types.AreEqual(identifiers.back()->text, name);
    }
    if (meaning.kind != ResolverResultKind::Parameter && meaning.kind != ResolverResultKind::Variable) return false;
    // A variable may be declared with `var`, so the resolved type is compared and not the written
    // one.
    const TypeDefinition* type = TypeOf(meaning);
    return type && types.AreEqual(type->name, name);
}

}  // namespace veltramond::languages::dotnet
