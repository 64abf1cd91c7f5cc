/*
 * Makes types that no source declares, and compares types by what they consist of. The suffix
 * builders wrap an element type and point back at it, tuples are copied from a constructed type
 * with some fields renamed, and anonymous types and functions start empty and get their members
 * last. New definitions live in the caller's arena and point into their inputs, so these have to
 * live as long. Nothing looks for an earlier result: two calls for `int[]` give two objects, so
 * callers must compare with IsSameType and not by address.
 */
#include "veltramond/languages/dotnet/types/constructed_types.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/types/assembly_name.h"

#include <algorithm>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {
namespace {

/// A type over another one, of which it keeps what it does not say itself.
TypeDefinition& Wrap(AstArena& arena, const TypeDefinition& element, TypeForm form, std::u16string_view suffix) {
    auto& type = arena.Make<TypeDefinition>();
    // The assignment goes through the base class, so it copies the TypeFacts part alone. The lines
    // below must come after it, as they replace or complete what it brought.
    static_cast<TypeFacts&>(type) = element;
    type.form = form;
    type.elementType = &element;
    type.genericDefinition = nullptr;
    type.typeParameters = {};
    type.assemblyName = element.assemblyName;
    // One more for each layer. MakeArrayType and MakePointerType test this number, which ends the
    // growth of types that are wrapped again and again.
    type.size = element.size + 1;
    type.name = arena.MakeName(std::u16string(element.name).append(suffix));
    return type;
}

// Leaves out the array ranks, because the callers have to add them in their own order. The
// identifiers are shared with the source and not cloned, so nobody may change them through the
// copy.
QualifiedName& CopyName(AstArena& arena, const QualifiedName& source) {
    auto& name = arena.MakeNode<QualifiedName>();
    name.alias = source.alias;
    name.isGlobal = source.isGlobal;
    name.pointerLevel = source.pointerLevel;
    for (SimpleName* identifier : source.identifiers) name.identifiers.Add(arena, identifier);
    return name;
}

const TypeReference& MakeGenericReference(AstArena& arena, std::u16string_view fullName, const TypeReference& argument) {
    auto& name = QualifiedName::Make(arena, fullName);
    name.isGlobal = true;
    // The argument's name becomes a part of the new name without a copy. The argument is given
    // twice, here as syntax and below as a reference, and both must mean the same type.
    name.identifiers.back()->typeArguments.Add(arena, const_cast<QualifiedName*>(argument.qualifiedName));
    auto& reference = arena.Make<TypeReference>();
    reference.qualifiedName = &name;
    reference.typeArguments = KeepIn(arena, std::vector{&argument});
    reference.size = argument.size + 1;
    return reference;
}

TypeMemberDefinition MakePublicMember(std::u16string_view name, const TypeDefinition& type) {
    TypeMemberDefinition member;
    member.name = name;
    member.declaringType = &type;
    member.access = member.getterAccess = member.setterAccess = Access::Public;
    return member;
}

// The members are left to the caller, who needs the address of the finished type for their
// declaringType.
TypeDefinition& MakeAnonymous(AstArena& arena, TypeForm form, TypeDefinitionKind kind, std::u16string_view name,
                              std::u16string_view baseType) {
    auto& type = arena.Make<TypeDefinition>();
    type.form = form;
    type.kind = kind;
    type.access = Access::Public;
    type.name = name;
    type.contents.baseTypes = KeepIn(arena, std::vector{&MakeTypeReference(arena, baseType)});
    NameDefinition(arena, type);
    return type;
}

// `return;` has no expression and `return null;` tells nothing about a type, so neither counts and
// the search can go on to a later return.
bool IsValue(const Expression* expression) {
    const auto* literal = dynamic_cast<const LiteralExpression*>(expression);
    return expression && !(literal && literal->kind == LiteralExpressionKind::Null);
}

bool IsFunction(const IAstNode& node) {
    return node.Id() == DotNetAstNodeId::LambdaExpression || node.Id() == DotNetAstNodeId::AnonymousMethodExpression ||
           node.Id() == DotNetAstNodeId::LocalFunctionStatement;
}

// Arguments without a definition on either side can only be compared by the names they were
// written with.
bool IsSameArgument(const TypeReference* left, const TypeReference* right) {
    const auto *type = left->AsDefinition(), *other = right->AsDefinition();
    return type && other ? IsSameType(*type, *other) : *left->qualifiedName == *right->qualifiedName;
}

// Two missing types are the same, a missing and a present one are not.
bool AreSame(const TypeDefinition* left, const TypeDefinition* right) {
    return left && right ? IsSameType(*left, *right) : left == right;
}

}  // namespace

const TypeDefinition& MakeArrayType(AstArena& arena, const TypeDefinition& elementType, int32_t rank) {
    // At the limit the element type itself comes back, so a caller can't rely on getting a type of
    // the form Array.
    if (elementType.size >= TypeReference::SizeLimit) return elementType;
    // The lower bound also protects the suffix below: with a rank of 0, `rank - 1` would become a
    // huge size_t. A rank of 3 gives `[,,]`.
    rank = std::clamp(rank, 1, 32);
    auto& type = Wrap(arena, elementType, TypeForm::Array, u'[' + std::u16string(size_t(rank - 1), u',') + u']');
    type.arrayRank = rank;
    auto& name = CopyName(arena, *elementType.qualifiedName);
    // The outermost rank comes first in a written name. A two-dimensional array of `int[]` has the
    // ranks 2, 1 and is written `int[,][]`, whereas `type.name` just gets its suffix appended.
    name.arrayRankSpecifiers.Add(arena, rank);
    for (int32_t inner : elementType.qualifiedName->arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, inner);
    type.qualifiedName = &name;

    std::vector<const TypeReference*> baseTypes = {&MakeTypeReference(arena, u"System.Array")};
    for (auto list : {u"System.Collections.Generic.IList", u"System.Collections.Generic.ICollection",
                      u"System.Collections.Generic.IEnumerable"})
        baseTypes.push_back(&MakeGenericReference(arena, list, elementType));
    auto& indexer = arena.Make<TypeMemberDefinition>(MakePublicMember(u"Item", type));
    indexer.kind = TypeMemberDefinitionKind::Property;
    indexer.isDefault = true;
    indexer.returnType = &elementType;
    ParameterDefinition index{
        .name = u"index", .type = &MakeTypeReference(arena, u"System.Int32"), .declaringMember = &indexer};
    // One index for each dimension: `int[,]` has an indexer with two System.Int32 parameters,
    // copies of the same definition.
    indexer.parameters = KeepIn(arena, std::vector(size_t(rank), index));
    type.contents = {KeepIn(arena, baseTypes), {arena, {&indexer}}, {}};
    return type;
}

const TypeDefinition& MakePointerType(AstArena& arena, const TypeDefinition& elementType) {
    if (elementType.size >= TypeReference::SizeLimit) return elementType;
    auto& type = Wrap(arena, elementType, TypeForm::Pointer, u"*");
    auto& name = CopyName(arena, *elementType.qualifiedName);
    ++name.pointerLevel;
    // CopyName has left the ranks out, so a pointer to an array would lose them here.
    for (int32_t rank : elementType.qualifiedName->arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, rank);
    type.qualifiedName = &name;
    type.contents = {elementType.BaseTypes(), elementType.Members(), elementType.NestedTypes()};
    return type;
}

const TypeDefinition& MakeByReferenceType(AstArena& arena, const TypeDefinition& elementType) {
    auto& type = Wrap(arena, elementType, TypeForm::ByReference, u"&");
    // The name is shared with the element, so the reference shows only in the form and in the `&`
    // of `type.name`.
    type.qualifiedName = elementType.qualifiedName;
    type.contents = {elementType.BaseTypes(), elementType.Members(), elementType.NestedTypes()};
    return type;
}

const TypeDefinition& ApplySuffixes(AstArena& arena, const TypeDefinition& type, const QualifiedName& name) {
    const TypeDefinition* result = &type;
    // The level comes from a name, which may hold any number of stars. Past the limit
    // MakePointerType would only return its argument, so the loop needs no more rounds.
    for (int32_t i = 0; i < std::min(name.pointerLevel, TypeReference::SizeLimit); ++i)
        result = &MakePointerType(arena, *result);
    // Goes from the innermost array outwards. For `int*[][,]` the ranks are 1, 2: the pointer is
    // wrapped in rank 2 first, then in rank 1. The test comes before the decrement, so an empty
    // list is passed over without wrapping below zero.
    for (size_t i = name.arrayRankSpecifiers.size(); i-- > 0;)
        result = &MakeArrayType(arena, *result, name.arrayRankSpecifiers[i]);
    return *result;
}

namespace {

const QualifiedName& NameElements(AstArena& arena, const QualifiedName& tuple, std::span<const std::u16string_view> names) {
    // A clone, since the element names are written into the type arguments, which the unnamed
    // tuple would otherwise share.
    QualifiedName& result = tuple.Clone(arena);
    const auto& elements = result.identifiers.back()->typeArguments;
    for (size_t i = 0; i < std::min(names.size(), elements.size()); ++i) elements[i]->elementName = arena.MakeName(names[i]);
    return result;
}

}  // namespace

const TypeDefinition& MakeTupleType(AstArena& arena, const TypeDefinition& valueTuple,
                                    std::span<const std::u16string_view> elementNames) {
    auto& type = arena.Make<TypeDefinition>();
    static_cast<TypeFacts&>(type) = valueTuple;
    type.form = TypeForm::Tuple;
    type.qualifiedName = &NameElements(arena, *valueTuple.qualifiedName, elementNames);
    type.typeArguments = valueTuple.typeArguments;
    type.assemblyName = valueTuple.assemblyName;
    type.size = valueTuple.size;
    std::vector<const TypeMemberDefinition*> members(valueTuple.Members().begin(), valueTuple.Members().end());
    for (size_t i = 0; i < elementNames.size(); ++i) {
        std::u16string itemName = u"Item" + base::FromUtf8(std::to_string(i + 1));
        auto item =
            std::ranges::find(members, std::u16string_view(itemName), [](const auto* member) { return member->name; });
        // With the names `x` and an empty one, Item1 becomes `x` and Item2 stays as it is. Names
        // beyond the available ItemN fields are ignored.
        if (elementNames[i].empty() || item == members.end()) continue;
        auto& renamed = arena.Make<TypeMemberDefinition>(**item);
        // Both copies lead back to the declared field, so that `x` and `Item1` can be recognized
        // as one member.
        renamed.declaredMember = &(*item)->Declared();
        renamed.name = arena.MakeName(elementNames[i]);
        // `Item1` remains, but nobody offers it.
        auto& unnamed = arena.Make<TypeMemberDefinition>(**item);
        unnamed.declaredMember = renamed.declaredMember;
        unnamed.isHidden = true;
        *item = &renamed;
        // push_back may move the vector's storage and leave `item` dangling, so the slot has to be
        // filled before. A first element that is itself called `Item1` gets no hidden twin, which
        // would be a duplicate.
        if (elementNames[i] != itemName) members.push_back(&unnamed);
    }
    type.contents = {valueTuple.BaseTypes(), {arena, std::move(members)}, valueTuple.NestedTypes()};
    return type;
}

const TypeDefinition& MakeAnonymousType(AstArena& arena, std::span<const TypeMemberDefinition> members) {
    auto& type = MakeAnonymous(arena, TypeForm::Anonymous, TypeDefinitionKind::Class, u"__AnonymousType", u"System.Object");
    type.isSealed = true;
    std::vector<const TypeMemberDefinition*> own;
    for (const TypeMemberDefinition& source : members) {
        auto& member = arena.Make<TypeMemberDefinition>(source);
        member.declaringType = &type;
        own.push_back(&member);
    }
    type.contents.members = {arena, std::move(own)};
    return type;
}

const TypeDefinition& MakeAnonymousFunction(AstArena& arena, std::span<const ParameterDefinition> parameters,
                                            const TypeReference* returnType, bool isAsync) {
    auto& type = MakeAnonymous(arena, TypeForm::AnonymousFunction, TypeDefinitionKind::Delegate, u"__AnonymousFunction",
                               u"System.MulticastDelegate");
    auto& invoke = arena.Make<TypeMemberDefinition>(MakePublicMember(u"Invoke", type));
    invoke.isVirtual = true;
    invoke.isAsync = isAsync;
    invoke.returnType = returnType;
    std::vector<ParameterDefinition> own(parameters.begin(), parameters.end());
    // Set on own copies, as the caller's parameters are const, and before KeepIn puts them into
    // the arena.
    for (ParameterDefinition& parameter : own) parameter.declaringMember = &invoke;
    invoke.parameters = KeepIn(arena, own);
    type.contents.members = {arena, {&invoke}};
    return type;
}

const Expression* FindReturnExpression(const AstList<Statement*>& statements) {
    if (statements.size() == 1 && statements[0]->Id() == DotNetAstNodeId::ExpressionStatement) {
        const auto* expression = static_cast<const ExpressionStatement*>(statements[0])->expression;
        return IsValue(expression) ? expression : nullptr;
    }
    std::vector<const IAstNode*> open(statements.begin(), statements.end());
    // The stack is read from its end, so the first statement must lie on top. The children are
    // reversed below for the same reason, which keeps the walk in source order without recursion.
    std::ranges::reverse(open);
    while (!open.empty()) {
        const IAstNode* node = open.back();
        open.pop_back();
        if (IsFunction(*node)) continue;
        if (node->Id() == DotNetAstNodeId::ReturnStatement) {
            const auto* expression = static_cast<const ReturnStatement*>(node)->expression;
            if (IsValue(expression)) return expression;
        }
        size_t count = open.size();
        node->ForEachChild([&](const IAstNode& child) {
            open.push_back(&child);
            return true;
        });
        std::reverse(open.begin() + ptrdiff_t(count), open.end());
    }
    return nullptr;
}

const TypeMemberDefinition& MakeInvokedExtensionMethod(AstArena& arena, const TypeMemberDefinition& method,
                                                       const TypeDefinition& extensionType) {
    auto& invoked = arena.Make<TypeMemberDefinition>(method);
    invoked.declaredMember = &method.Declared();
    invoked.extensionType = &extensionType;
    // A property loses its first parameter, the receiver, and must therefore have at least one. A
    // method keeps its whole parameter list, with extensionType telling what it is called on.
    if (method.kind == TypeMemberDefinitionKind::Property) {
        // It looks like any other, and so do indexers.
        invoked.parameters = method.parameters.subspan(1);
        invoked.extensionType = nullptr;
        invoked.isStatic = method.isExtensionOfType;
    }
    return invoked;
}

bool IsSameType(const TypeDefinition& left, const TypeDefinition& right) {
    if (&left == &right) return true;
    auto isNamed = [](TypeForm form) { return form == TypeForm::Declared || form == TypeForm::Merged; };
    auto isConstructed = [](TypeForm form) { return form == TypeForm::Constructed || form == TypeForm::Tuple; };
    // This comes before the comparison of forms, so a tuple with named elements equals the plain
    // constructed ValueTuple with the same arguments. Both sides must have a genericDefinition
    // here.
    if (isConstructed(left.form) && isConstructed(right.form))
        return IsSameType(*left.genericDefinition, *right.genericDefinition) &&
               std::ranges::equal(left.typeArguments, right.typeArguments, IsSameArgument) &&
               AreSame(left.declaringType, right.declaringType);
    // Declared and merged types may match each other. Equal names are not enough: the assemblies
    // must agree too, and one without an assembly name matches only another without one.
    if (isNamed(left.form) && isNamed(right.form))
        return left.name == right.name && left.namespaceName == right.namespaceName &&
               (left.assemblyName == right.assemblyName ||
                (left.assemblyName && right.assemblyName && *left.assemblyName == *right.assemblyName)) &&
               AreSame(left.declaringType, right.declaringType);
    if (left.form != right.form) return false;
    switch (left.form) {
        case TypeForm::Array:
        case TypeForm::Pointer:
        case TypeForm::ByReference:
            return left.arrayRank == right.arrayRank && IsSameType(*left.elementType, *right.elementType);
        case TypeForm::Parameter: {
            // Each declaration of a partial type has its own.
            const auto &one = static_cast<const TypeParameterDefinition&>(left),
                       &other = static_cast<const TypeParameterDefinition&>(right);
            // The position decides and not the name, so the first parameter of one part matches
            // the first of another. A method's parameters match only within the same member
            // object.
            return one.position == other.position && one.declaringMember == other.declaringMember &&
                   one.declaringType->typeParameters.size() == other.declaringType->typeParameters.size() &&
                   AreSame(one.declaringType, other.declaringType);
        }
        // What is left, such as anonymous types and functions, is equal only to itself, which the
        // address test at the top has settled.
        default:
            return false;
    }
}

bool IsLinqExpressionClass(const TypeDefinition& type) {
    // The open definition has no type arguments and fails here, so after a match the first
    // argument can be read.
    return type.kind == TypeDefinitionKind::Class && type.typeArguments.size() == 1 && type.name == u"Expression`1" &&
           type.namespaceName == u"System.Linq.Expressions";
}

}  // namespace veltramond::languages::dotnet
