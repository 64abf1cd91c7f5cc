/*
 * Puts type arguments in the place of type parameters, in references, members and whole types.
 * Substitute() is the centre: resolved types go on to SubstituteInDefinition(), other references
 * are rebuilt together with their names. ConstructType() makes a type quickly and leaves its base
 * types, members and nested types to be substituted when somebody asks for them. Sources are not
 * modified: results are new objects in the arena, or the very same object where nothing had to
 * change. Callers compare addresses to notice that.
 */
#include "veltramond/languages/dotnet/types/constructed_types.h"

#include <algorithm>
#include <vector>

// Nothing here recurses deeper than TypeReference::SizeLimit.
namespace veltramond::languages::dotnet {
namespace {

using Mappings = std::span<const TypeParameterMapping>;

// Takes over the first count identifiers as shared nodes, so the new name must not change them.
void Share(AstArena& arena, const AstList<SimpleName*>& identifiers, size_t count, QualifiedName& name) {
    for (size_t i = 0; i < count; ++i) name.identifiers.Add(arena, identifiers[i]);
}

/// The argument with the suffixes that its parameter has: of T[], where T is int[,], `int[][,]`.
const TypeReference& AppendSuffixes(AstArena& arena, const TypeReference& argument, const QualifiedName& suffixed) {
    // A resolved argument can become a real array or pointer type. Otherwise only the name can
    // carry the suffixes.
    if (const auto* definition = argument.AsDefinition()) return ApplySuffixes(arena, *definition, suffixed);
    const QualifiedName& old = *argument.qualifiedName;
    auto& name = arena.MakeNode<QualifiedName>();
    name.alias = old.alias;
    name.isGlobal = old.isGlobal;
    name.pointerLevel = old.pointerLevel + suffixed.pointerLevel;
    Share(arena, old.identifiers, old.identifiers.size(), name);
    // The outermost rank comes first. T[] is an array of whatever T is, so the ranks of the
    // parameter go before those of the argument.
    for (int32_t rank : suffixed.arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, rank);
    for (int32_t rank : old.arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, rank);
    // The copy keeps context, stem and type arguments of the argument, so its name is still looked
    // up where it was written.
    auto& reference = arena.Make<TypeReference>(argument);
    reference.qualifiedName = &name;
    return reference;
}

/// The name as it is written with other type arguments.
const QualifiedName& RenameArguments(AstArena& arena, const TypeReference& reference) {
    // The reference must already hold its new arguments and outer type but still its old name,
    // from which everything else is taken.
    const QualifiedName& old = *reference.qualifiedName;
    auto& name = arena.MakeNode<QualifiedName>();
    name.alias = old.alias;
    name.elementName = old.elementName;
    name.isGlobal = old.isGlobal;
    name.pointerLevel = old.pointerLevel;
    for (int32_t rank : old.arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, rank);
    // The outer type brings its new arguments along in its identifiers: from Outer<T>.Inner<T>
    // come Outer<int> and then Inner<int>. Without an outer type, the old identifiers before the
    // last one serve as they are.
    const QualifiedName& outer = reference.outerType ? *reference.outerType->qualifiedName : old;
    Share(arena, outer.identifiers, reference.outerType ? outer.identifiers.size() : old.identifiers.size() - 1, name);
    auto& last = SimpleName::Make(arena, old.identifiers.back()->text);
    for (size_t i = 0; i < reference.typeArguments.size(); ++i) {
        auto* argument = const_cast<QualifiedName*>(reference.typeArguments[i]->qualifiedName);
        // An element of a tuple keeps its name.
        const auto& oldArguments = old.identifiers.back()->typeArguments;
        if (i < oldArguments.size() && !oldArguments[i]->elementName.empty()) {
            // The node of the argument may be shared with other names, so it is cloned before it
            // gets the name of the tuple element.
            argument = &argument->Clone(arena);
            argument->elementName = oldArguments[i]->elementName;
        }
        last.typeArguments.Add(arena, argument);
    }
    name.identifiers.Add(arena, &last);
    return name;
}

// Replaces the references in place and tells whether one of them became another object. It does
// not stop at the first change, as the later ones need their turn too.
bool SubstituteAll(AstArena& arena, std::vector<const TypeReference*>& references, Mappings mappings) {
    bool isChanged = false;
    for (const TypeReference*& reference : references) {
        const TypeReference* substituted = &Substitute(arena, *reference, mappings);
        isChanged |= substituted != reference;
        reference = substituted;
    }
    return isChanged;
}

// Returns the type itself if the mappings do not touch it, so that unchanged types are not made
// again.
const TypeReference& SubstituteInDefinition(AstArena& arena, const TypeDefinition& type, Mappings mappings) {
    switch (type.form) {
        case TypeForm::Parameter:
            // Parameters are compared by identity and not by name, so a T of another type or
            // method stays. The first mapping that fits is taken.
            for (const TypeParameterMapping& mapping : mappings)
                if (mapping.parameter == &type) return *mapping.argument;
            return type;
        case TypeForm::Constructed: {
            std::vector<const TypeReference*> arguments(type.typeArguments.begin(), type.typeArguments.end());
            const TypeDefinition* declaringType = type.declaringType;
            // A nested type can depend on the arguments of its outer type alone. Inner in
            // Outer<T>.Inner has no arguments, but changes once Outer<T> becomes Outer<int>.
            if (declaringType) declaringType = Substitute(arena, *declaringType, mappings).AsDefinition();
            if (!SubstituteAll(arena, arguments, mappings) && declaringType == type.declaringType) return type;
            return ConstructType(arena, *type.genericDefinition, arguments, declaringType);
        }
        case TypeForm::Array:
        case TypeForm::Pointer: {
            const TypeDefinition* element = Substitute(arena, *type.elementType, mappings).AsDefinition();
            // An array or pointer type needs a resolved element. If the argument is known only by
            // name, the type stays as it is.
            if (!element || element == type.elementType) return type;
            return type.form == TypeForm::Array ? MakeArrayType(arena, *element, type.arrayRank)
                                                : MakePointerType(arena, *element);
        }
        default:
            // Other forms have no arguments or element to replace.
            return type;
    }
}

/// Each declaration of a partial type has type parameters of its own.
void MapParameters(const TypeDefinition& type, std::vector<TypeParameterMapping>& mappings) {
    // Goes outward, since the members of a nested type may use the parameters of the types around
    // it: for Outer<int>.Inner<string>, both T and U get their mapping.
    for (const TypeDefinition* outer = &type; outer; outer = outer->declaringType) {
        // A nested type of a constructed one may have no arguments yet. Its own parameters then
        // stay open, while those further out are still mapped.
        if (outer->typeArguments.empty() || !outer->genericDefinition) continue;
        auto add = [&](const TypeDefinition& declaration) {
            // In unfinished code, a part may declare another number of parameters than there are
            // arguments. Only the pairs that exist are mapped.
            size_t count = std::min(declaration.typeParameters.size(), outer->typeArguments.size());
            for (size_t i = 0; i < count; ++i) mappings.push_back({declaration.typeParameters[i], outer->typeArguments[i]});
        };
        add(*outer->genericDefinition);
        for (const TypeDefinition* part : outer->genericDefinition->parts) add(*part);
    }
}

// Works on a copy that the caller may still complete, for example with another declaring type.
// Type parameters of the method stay unless the mappings name them.
TypeMemberDefinition& SubstituteInMember(AstArena& arena, const TypeMemberDefinition& source, Mappings mappings) {
    auto& member = arena.Make<TypeMemberDefinition>(source);
    // Declared() leads back to the member in the source even if this one was already substituted,
    // so the link does not grow into a chain.
    member.declaredMember = &source.Declared();
    if (source.returnType) member.returnType = &Substitute(arena, *source.returnType, mappings);
    // The copy of the member still refers to the parameters of the source. They get an array of
    // their own before they are changed.
    std::vector<ParameterDefinition> parameters(source.parameters.begin(), source.parameters.end());
    for (ParameterDefinition& parameter : parameters) {
        parameter.declaringMember = &member;
        if (parameter.type) parameter.type = &Substitute(arena, *parameter.type, mappings);
    }
    member.parameters = KeepIn(arena, parameters);
    return member;
}

/// Inside Dictionary<K, V>, `ValueCollection` is the one of the same arguments.
const TypeReference* SeeFrom(AstArena& arena, const TypeDefinition& type, const TypeReference* reference) {
    // These do not depend on where they are seen from: nothing, a resolved type, something built
    // on a type parameter, and a name that starts at the global namespace.
    if (!reference || reference->isDefinition || reference->stem || reference->qualifiedName->isGlobal) return reference;
    const auto& identifiers = reference->qualifiedName->identifiers;
    auto hasNested = [name = reference->Name()](const TypeDefinition& outer) {
        // Asks the generic definition, because the nested types of the constructed type may still
        // be in the making at this point.
        return outer.genericDefinition && outer.genericDefinition->NestedTypes().FindFirst(name, true);
    };
    const TypeDefinition* outer = &type;
    while (outer && !hasNested(*outer)) outer = outer->declaringType;
    // Only a single identifier is looked up in the types around it. A longer name keeps its
    // context, as does one that no outer type has nested.
    if (identifiers.size() != 1 || !outer) return reference;
    auto& seen = arena.Make<TypeReference>(*reference);
    // With the constructed type as its context, the name is looked up there. In Dictionary<int,
    // string>, ValueCollection then means the one that lies in that very type.
    seen.context = &type;
    return &seen;
}

/// A generic type with its arguments, or a type that lies in such a one.
class ConstructedType final : public TypeDefinition {
public:
    // The arena is needed again when the contents are made, so it must live as long as the type is
    // in use.
    explicit ConstructedType(AstArena& arena) : arena(arena) {}

private:
    // Makes the contents on first use. Doing so at once might not end, as with class Node<T> {
    // Node<Node<T>> next; }, where each type leads to a larger one.
    const TypeContents& Contents() const override {
        if (!isMade) Make();
        return made;
    }

    void Make() const {
        // Set before the work begins: if the steps below ask this type for its contents, they get
        // the empty ones instead of starting Make() again.
        isMade = true;
        std::vector<TypeParameterMapping> mappings;
        MapParameters(*this, mappings);
        std::vector<const TypeReference*> baseTypes;
        for (const TypeReference* type : genericDefinition->BaseTypes())
            baseTypes.push_back(SeeFrom(arena, *this, &Substitute(arena, *type, mappings)));
        std::vector<const TypeMemberDefinition*> members;
        for (const TypeMemberDefinition* source : genericDefinition->Members()) {
            // The copy belongs to this type from here on. Its declaredMember still leads to the
            // source.
            auto& member = SubstituteInMember(arena, *source, mappings);
            member.declaringType = this;
            member.returnType = SeeFrom(arena, *this, member.returnType);
            // A constructor returns the type it makes, which is this one and not the generic
            // definition.
            if (member.kind == TypeMemberDefinitionKind::Constructor) member.returnType = this;
            members.push_back(&member);
        }
        std::vector<const TypeDefinition*> nestedTypes;
        // Nested types get no arguments of their own, but this type as the declaring one, through
        // which MapParameters() finds the arguments. Their contents are not made yet.
        for (const TypeDefinition* type : genericDefinition->NestedTypes())
            nestedTypes.push_back(&ConstructType(arena, *type, {}, this));
        // The contents are put in place in one step, after the lists are complete.
        made = {KeepIn(arena, baseTypes), {arena, std::move(members)}, {arena, std::move(nestedTypes)}};
    }

    AstArena& arena;
    mutable TypeContents made;
    mutable bool isMade = false;
};

}  // namespace

// Takes three ways: a resolved type, something built on a type parameter such as T[], and a type
// known by name such as List<T>. Without a change, the reference that comes back is the one that
// was given.
const TypeReference& Substitute(AstArena& arena, const TypeReference& reference, Mappings mappings) {
    if (mappings.empty()) return reference;
    if (const auto* definition = reference.AsDefinition()) return SubstituteInDefinition(arena, *definition, mappings);
    if (reference.stem && reference.stem->form == TypeForm::Parameter) {
        const TypeReference& argument = SubstituteInDefinition(arena, *reference.stem, mappings);
        // For T[] with int for T, the stem gives int and the suffixes of the old name make it
        // int[]. A parameter without a mapping leaves the reference alone.
        return &argument == reference.stem ? reference : AppendSuffixes(arena, argument, *reference.qualifiedName);
    }
    std::vector<const TypeReference*> arguments(reference.typeArguments.begin(), reference.typeArguments.end());
    const TypeReference* outer = reference.outerType;
    if (outer) outer = &Substitute(arena, *outer, mappings);
    if (!SubstituteAll(arena, arguments, mappings) && outer == reference.outerType) return reference;
    // The size is 1 for the type itself plus the sizes of its arguments. If int counts 1,
    // List<int> has 2 and Map<int, List<int>> has 1 + 1 + 2 = 4.
    int32_t size = 1;
    for (const TypeReference* argument : arguments) size += argument->size;
    // Stops types that grow with each step, such as a base type A<A<T>> of A<T>. The reference
    // then keeps its old arguments.
    if (size > TypeReference::SizeLimit) return reference;
    auto& substituted = arena.Make<TypeReference>(reference);
    substituted.typeArguments = KeepIn(arena, arguments);
    substituted.outerType = outer;
    substituted.size = size;
    // Comes last, because the new name is read from the arguments and the outer type set above.
    substituted.qualifiedName = &RenameArguments(arena, substituted);
    return substituted;
}

// Gives the definition a set of arguments without looking at its members. The declaring type is
// passed for a type nested in a constructed one. If the result would be too large, the definition
// itself comes back, so callers cannot count on the constructed form.
const TypeDefinition& ConstructType(AstArena& arena, const TypeDefinition& definition, TypeArguments arguments,
                                    const TypeDefinition* declaringType) {
    int32_t size = 1;
    for (const TypeReference* argument : arguments) size += argument->size;
    if (size > TypeReference::SizeLimit) return definition;
    auto& type = arena.Make<ConstructedType>(arena);
    // Copies the facts alone and not the contents, which are substituted later. The fields below
    // are set after it, so that the copy cannot overwrite them.
    static_cast<TypeFacts&>(type) = definition;
    type.form = TypeForm::Constructed;
    type.genericDefinition = &definition;
    type.assemblyName = definition.assemblyName;
    type.typeArguments = KeepIn(arena, std::vector(arguments.begin(), arguments.end()));
    type.size = size;
    // Null means that no other declaring type is wanted, and the field is left alone.
    if (declaringType) type.declaringType = declaringType;
    // Needs the declaring type and the arguments in place, as the name is made of them.
    NameDefinition(arena, type);
    return type;
}

// Fills in the type parameters of a method: Sum<T>(params T[] more) with int takes an int[].
// Parameters of the declaring type are not touched here.
const TypeMemberDefinition& ConstructMember(AstArena& arena, const TypeMemberDefinition& member, TypeArguments arguments) {
    std::vector<TypeParameterMapping> mappings;
    // With too few arguments, the remaining type parameters stay in the signature; surplus
    // arguments have no effect on it.
    for (size_t i = 0; i < std::min(arguments.size(), member.typeParameters.size()); ++i)
        mappings.push_back({member.typeParameters[i], arguments[i]});
    auto& constructed = SubstituteInMember(arena, member, mappings);
    // Keeps the arguments as they were given, even if their number does not match the type
    // parameters.
    constructed.typeArguments = KeepIn(arena, std::vector(arguments.begin(), arguments.end()));
    return constructed;
}

}  // namespace veltramond::languages::dotnet
