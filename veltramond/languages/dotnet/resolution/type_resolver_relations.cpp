/*
 * Answers how two types relate: what a type inherits, how far it is from another, whether it meets
 * the constraints of a type parameter and which type two values share. Most answers rest on two
 * methods that lean on each other: HierarchyOf lists a type with its bases in a fixed order, and
 * Match compares two types with their arguments. GetDistance runs Match along the hierarchy, and
 * Satisfies uses it for constraints, which can lead back to Match. The lists fitting and unfitting
 * and a counter are shared between these nested calls and end the recursion. The last part builds
 * types from others or takes them apart, such as sequences, tuples, spans and nullable values.
 */
#include "veltramond/languages/dotnet/resolution/type_resolver.h"

#include <algorithm>
#include <climits>

// How types stand to each other.
namespace veltramond::languages::dotnet {
namespace {

// Some generic types have bases whose arguments grow with each step, as in `I<T> : I<I<T>>`. None
// of these repeats, so only a limit ends the walk.
constexpr size_t HierarchyLimit = 500;

bool IsObject(const TypeDefinition& type) {
    return type.name == u"Object" && type.namespaceName == u"System" && !type.declaringType;
}

bool IsWrapped(const TypeDefinition& type) {
    return type.form == TypeForm::Array || type.form == TypeForm::Pointer || type.form == TypeForm::ByReference;
}

bool IsValueType(const TypeDefinition& type) {
    if (type.form == TypeForm::Parameter)
        return static_cast<const TypeParameterDefinition&>(type).hasNotNullableValueTypeConstraint;
    return type.form != TypeForm::Array &&
           (type.kind == TypeDefinitionKind::Structure || type.kind == TypeDefinitionKind::Enumeration);
}

/// Inside its own code, a generic type has its parameters as arguments.
size_t CountArguments(const TypeDefinition& type) {
    return type.typeArguments.empty() ? type.typeParameters.size() : type.typeArguments.size();
}
// The index must be below CountArguments. For `List<int>` index 0 gives `int`, for the bare
// definition it gives the parameter `T`.
const TypeReference* GetArgument(const TypeDefinition& type, size_t index) {
    return type.typeArguments.empty() ? type.typeParameters[index] : type.typeArguments[index];
}

bool IsNullable(const TypeDefinition& type) {
    return type.name == u"Nullable`1" && type.namespaceName == u"System";
}

}  // namespace

// Tells whether a number converts to a wider one without a cast, and how far apart they are.
// `Int32` to `Double` goes from place 5 to place 10 and gives 5; `Int32` to `Int64` gives 2 and is
// thus nearer.
std::optional<int> CountWideningSteps(const TypeDefinition& from, const TypeDefinition& to) {
    static constexpr std::u16string_view Numbers[] = {u"SByte",  u"Byte",  u"Char",   u"Int16",  u"UInt16", u"Int32",
                                                      u"UInt32", u"Int64", u"UInt64", u"Single", u"Double", u"Decimal"};
    auto place = [](const TypeDefinition& type) {
        auto found = type.namespaceName == u"System" ? std::ranges::find(Numbers, type.name) : std::end(Numbers);
        // What is not in the list gets the place behind its end, which is 12.
        return int(found - std::begin(Numbers));
    };
    constexpr int Count = int(std::size(Numbers));
    int start = place(from), end = place(to);
    // An unknown source has place 12 and is never below the end, so this also covers it, along
    // with equal and narrowing pairs.
    if (start >= end || end == Count || to.name == u"Char") return std::nullopt;
    bool isSigned = from.name == u"SByte" || from.name.starts_with(u"Int");
    bool isReal = from.name == u"Single" || from.name == u"Double";
    // The order of the list alone would allow these: `Int32` stands before `UInt64` and `Double`
    // before `Decimal`, yet neither converts by itself.
    if ((isSigned && to.name.starts_with(u"UInt")) || (isReal && to.name == u"Decimal")) return std::nullopt;
    // `SByte` stands before `Byte`, and `Char` before `Int16`, without converting to it.
    if (to.name == u"Byte" || (from.name == u"Char" && to.name == u"Int16")) return std::nullopt;
    return end - start;
}

std::span<const TypeReference* const> TypeResolver::BasesOf(const TypeDefinition& type) {
    auto bases = type.BaseTypes();
    const auto* parameter = type.form == TypeForm::Parameter ? static_cast<const TypeParameterDefinition*>(&type) : nullptr;
    // Only parameters of types can have their constraints in another part. Those of methods keep
    // their own.
    if (!parameter || parameter->declaringMember || !parameter->declaringType) return bases;
    auto isConstrained = [](std::span<const TypeReference* const> types) {
        // An only base of `Object` says nothing, so it counts as no constraint.
        return !types.empty() && types[0]->qualifiedName->identifiers.back()->text != u"Object";
    };
    // The constraints may be written at just one part of a type. The parts are tried until one has
    // some, and the parameter is matched by position, not by name.
    for (const TypeDefinition* part : WholeOf(*parameter->declaringType).parts) {
        if (isConstrained(bases)) break;
        if (size_t(parameter->position) < part->typeParameters.size())
            bases = part->typeParameters[size_t(parameter->position)]->BaseTypes();
    }
    return bases;
}

// Lists the type itself first, then its bases so that each comes after all types that derive from
// it, with `Object` at the end. Callers rely on this order: the first hit is the nearest. The walk
// keeps its own stack, so deep hierarchies do not use up the call stack.
Types TypeResolver::HierarchyOf(const TypeDefinition& type) {
    struct Node {
        const TypeDefinition* type;
        std::vector<const TypeDefinition*> baseTypes = {};
        size_t nextBase = 0;
        // Bases are kept as indexes, because the vector of nodes moves its elements when it grows.
        std::vector<size_t> bases = {};
        bool isOnPath = true;
        int level = 0;
    };
    auto find = [&]() -> const Types* {
        std::vector<Node> nodes;
        std::vector<size_t> path, finished;
        auto enter = [&](const TypeDefinition& next) {
            path.push_back(nodes.size());
            Node& node = nodes.emplace_back(&next);
            for (const TypeReference* reference : BasesOf(next))
                if (const TypeDefinition* base = FindBase(*reference)) node.baseTypes.push_back(base);
        };
        enter(type);
        while (!path.empty()) {
            size_t current = path.back();
            if (nodes[current].nextBase == nodes[current].baseTypes.size()) {
                nodes[current].isOnPath = false;
                finished.push_back(current);
                path.pop_back();
                continue;
            }
            const TypeDefinition& base = *nodes[current].baseTypes[nodes[current].nextBase++];
            auto known = std::ranges::find_if(nodes, [&](const Node& node) { return IsSameType(*node.type, base); });
            // At the limit new types are dropped, while links to types already listed are still
            // recorded.
            if (known == nodes.end() && nodes.size() == HierarchyLimit) continue;
            // A circle has no first type.
            if (known != nodes.end() && known->isOnPath) continue;
            // For a new base, known is the end, so this is the current size: the very index that
            // enter gives the node next. The line must therefore stand before the call.
            nodes[current].bases.push_back(size_t(known - nodes.begin()));
            if (known == nodes.end()) enter(base);
        }
        // Each type comes behind all that derive from it.
        for (size_t i = finished.size(); i-- > 0;)
            for (size_t base : nodes[finished[i]].bases)
                nodes[base].level = std::max(nodes[base].level, nodes[finished[i]].level + 1);
        for (Node& node : nodes)
            if (IsObject(*node.type)) node.level = INT_MAX;
        // Sorting makes the stored indexes useless, so the levels must be complete. Being stable,
        // it keeps types of the same level in the order they were found.
        std::ranges::stable_sort(nodes, {}, &Node::level);
        std::vector<const TypeDefinition*> types;
        for (const Node& node : nodes) types.push_back(node.type);
        // Interfaces and type parameters need not name `Object` as a base, yet its members can be
        // used on them.
        bool isAbove = type.kind == TypeDefinitionKind::Interface || type.form == TypeForm::Parameter;
        if (isAbove && !IsObject(*types.back()))
            if (const TypeDefinition* object = FindSystemType(u"Object")) types.push_back(object);
        return &arena.Make<Types>(KeepIn(arena, types));
    };
    const Types* found = answers.Get<Types>(&type, find);
    return found ? *found : Types();
}

// Compares two types without looking at the bases of the left one, except for covariant arguments
// and constraints. `List<int>` against `List<string>` is GenericClose: the same definition with
// other arguments. `IEnumerable<string>` against `IEnumerable<object>` is GenericCovariant.
TypeMatch TypeResolver::Match(const TypeDefinition* left, const TypeDefinition* right) {
    if (!left || !right) return TypeMatch::Different;
    if (left == right) return TypeMatch::Same;
    if (IsWrapped(*left) || IsWrapped(*right)) {
        if (left->form != right->form || left->arrayRank != right->arrayRank) return TypeMatch::Different;
        TypeMatch match = Match(left->elementType, right->elementType);
        // A `string[]` can be used as `object[]`, but an `int[]` cannot, as its items would have
        // to be boxed.
        bool isCovariant = left->form == TypeForm::Array && left->elementType && !IsValueType(*left->elementType);
        return isCovariant && IsCovariantMatch(match, left->elementType, right->elementType) ? TypeMatch::GenericCovariant
                                                                                             : match;
    }
    size_t count = CountArguments(*left);
    if (count == 0 || !IsSameType(DefinitionOf(*left), DefinitionOf(*right)))
        return IsSameType(*left, *right) ? TypeMatch::Same : TypeMatch::Different;
    auto match = TypeMatch::Same;
    // Starts as the same and can only get worse: one covariant argument makes the whole match
    // covariant, and one that does not fit ends it as close.
    for (size_t i = 0; i < std::min(count, CountArguments(*right)); ++i) {
        const TypeDefinition *argument = Find(GetArgument(*left, i)), *other = Find(GetArgument(*right, i));
        TypeMatch argumentMatch = Match(argument, other);
        if (argumentMatch == TypeMatch::Same) continue;
        // Of `List<Unknown>`, the rest is known.
        if (!argument && other && other->form == TypeForm::Parameter) continue;
        if (!argument || !other) return TypeMatch::GenericClose;
        if (other->form == TypeForm::Parameter) {
            // A parameter on the right is open and takes any argument that meets its constraints,
            // so `List<int>` matches `List<T>`.
            if (Satisfies(*argument, static_cast<const TypeParameterDefinition&>(*other))) continue;
            return TypeMatch::GenericClose;
        }
        const auto& parameters = DefinitionOf(*right).typeParameters;
        bool isCovariant = i < parameters.size() && parameters[i]->variance == VarianceAnnotation::Covariant;
        if (!isCovariant || !IsCovariantMatch(argumentMatch, argument, other)) return TypeMatch::GenericClose;
        match = TypeMatch::GenericCovariant;
    }
    return match;
}

bool TypeResolver::IsCovariantMatch(TypeMatch match, const TypeDefinition* type, const TypeDefinition* base) {
    if (match == TypeMatch::Same || match == TypeMatch::GenericCovariant) return true;
    if (!type || !base) return false;
    if (type->form == TypeForm::AnonymousFunction || base->form == TypeForm::Parameter) return IsSameOrInherits(type, base);
    // The type itself was looked at: once more on each level would double the work with each.
    Types hierarchy = HierarchyOf(*type);
    // The first entry is the type itself and is skipped; min keeps the offset valid for an empty
    // hierarchy. The comparison relies on the order in which TypeMatch declares its values.
    return std::ranges::any_of(hierarchy.subspan(std::min<size_t>(1, hierarchy.size())),
                               [&](const TypeDefinition* next) { return Match(next, base) >= TypeMatch::GenericCovariant; });
}

// The distance is a place in the hierarchy, not a depth: 0 is the type itself, and a larger number
// is further away. A negative number means that only the arguments differ. No value means that the
// types are unrelated.
std::optional<int> TypeResolver::GetDistance(const TypeDefinition* from, const TypeDefinition* to) {
    if (!from || !to) return std::nullopt;
    if (from->form == TypeForm::AnonymousFunction) {
        const TypeMemberDefinition *own = FindInvoke(from), *other = FindInvoke(to);
        if (own && other && own->parameters.size() == other->parameters.size()) {
            // Starts at 1, so a lambda is never as near as the very same type. Parameters written
            // without a type fit anything and add nothing; `(int x) => x` for a delegate that
            // takes an `int` gives 1 + 0.
            int distance = 1;
            for (size_t i = 0; i < own->parameters.size(); ++i) {
                if (!own->parameters[i].type) continue;
                auto step = GetDistance(Find(own->parameters[i].type), Find(other->parameters[i].type));
                if (!step) return std::nullopt;
                distance += *step;
            }
            return distance;
        }
    }
    std::optional<int> close;
    int steps = 0;
    for (const TypeDefinition* type : HierarchyOf(*from)) {
        TypeMatch match = Match(type, to);
        if (match == TypeMatch::Same) return steps;
        if (match == TypeMatch::GenericCovariant) return steps + 1;
        // Kept until the end, because an exact or covariant match may still follow. The extra -1
        // separates a close match at the first place from distance 0.
        if (match == TypeMatch::GenericClose && !close) close = -steps - 1;
        ++steps;
    }
    return close;
}

bool TypeResolver::IsSameOrInherits(const TypeDefinition* type, const TypeDefinition* base) {
    if (!type || !base) return false;
    if (base->form == TypeForm::Parameter && type != base)
        return Satisfies(*type, static_cast<const TypeParameterDefinition&>(*base));
    // No distance becomes -1 and so fails like a merely close match.
    return GetDistance(type, base).value_or(-1) >= 0;
}

bool TypeResolver::Satisfies(const TypeDefinition& type, const TypeParameterDefinition& parameter) {
    bool isValue = IsValueType(type);
    if (parameter.hasReferenceTypeConstraint && isValue) return false;
    if (parameter.hasNotNullableValueTypeConstraint && !isValue && type.form != TypeForm::Parameter) return false;
    // `where T : IComparable<T>` leads back here: what is being checked fits until something else does not. What did not fit
    // then never does.
    auto isKnownIn = [&](const auto& pairs) {
        return std::ranges::any_of(
            pairs, [&](const auto& pair) { return pair.second == &parameter && IsSameType(*pair.first, type); });
    };
    // With `where T : IComparable<T>` and `int`, the constraint compares `IComparable<int>` with
    // `IComparable<T>` and asks about `int` and `T` again. The pair is in fitting by then, so the
    // answer is yes. Beyond 50 open checks, fitting is assumed to end chains of ever new types.
    if (isKnownIn(fitting) || openConstraintCount > 50) return true;
    if (isKnownIn(unfitting)) return false;
    size_t count = fitting.size();
    fitting.emplace_back(&type, &parameter);
    ++openConstraintCount;
    bool fits = std::ranges::all_of(parameter.BaseTypes(), [&](const TypeReference* reference) {
        const TypeDefinition* constraint = Find(reference);
        // What cannot be checked counts as met: unknown constraints and other type parameters.
        // `ValueType` is already covered by the test of isValue above.
        return !constraint || constraint->form == TypeForm::Parameter || IsObject(*constraint) ||
               constraint->name == u"ValueType" || IsSameOrInherits(&type, constraint);
    });
    if (!fits) {
        // All pairs added since then may have been accepted only because this one was assumed to
        // fit, so they go as well.
        fitting.resize(count);
        unfitting.emplace_back(&type, &parameter);
    }
    // The lists hold only for one outermost question. The counter has to be lowered on this path,
    // or they would never be emptied.
    if (--openConstraintCount == 0) {
        fitting.clear();
        unfitting.clear();
    }
    return fits;
}

const TypeDefinition* TypeResolver::GetCommonType(const TypeDefinition* left, const TypeDefinition* right) {
    if (!left || !right) return nullptr;
    // `new[] { 1, 2.5 }`
    if (CountWideningSteps(*left, *right)) return right;
    if (CountWideningSteps(*right, *left)) return left;
    Types others = HierarchyOf(*right);
    // The hierarchy of the left type runs from near to far, so the first type also found on the
    // right is the closest one seen from the left.
    for (const TypeDefinition* type : HierarchyOf(*left))
        if (std::ranges::any_of(others, [&](const auto* other) { return Match(type, other) == TypeMatch::Same; }))
            return type;
    return nullptr;
}

// Types made of others

const TypeDefinition& TypeResolver::Construct(const TypeDefinition& type, TypeArguments arguments) {
    const TypeDefinition& definition = DefinitionOf(type);
    // A wrong number of arguments leaves the type as it is, so callers get a usable type in any
    // case.
    if (arguments.empty() || definition.typeParameters.size() != arguments.size()) return type;
    if (IsNullable(type)) {
        // Of a class, `string?` is the class itself.
        const TypeDefinition* value = Find(arguments[0]);
        // An argument that is not found leaves the `Nullable` in place, since it may be a value
        // type.
        if (value && !IsValueType(*value)) return *value;
    }
    return ConstructType(arena, definition, arguments, type.declaringType);
}

const TypeDefinition* TypeResolver::MakeEnumerable(const TypeDefinition* itemType) {
    const TypeDefinition* enumerable = FindSystemType(u"Collections.Generic.IEnumerable`1");
    if (!enumerable || !itemType) return nullptr;
    return &Construct(*enumerable, std::vector<const TypeReference*>{itemType});
}

const TypeDefinition* TypeResolver::GetItemType(const TypeDefinition* type) {
    if (!type) return nullptr;
    for (const TypeDefinition* base : HierarchyOf(*type)) {
        bool isGeneric = base->namespaceName == u"System.Collections.Generic" &&
                         (base->name == u"IEnumerable`1" || base->name == u"IAsyncEnumerable`1");
        // The generic interface derives from the plain `IEnumerable`, so the order of the
        // hierarchy brings it first and the exact item type wins over `Object`.
        if (isGeneric && CountArguments(*base) == 1) {
            const TypeDefinition* item = Find(GetArgument(*base, 0));
            return item ? item : FindSystemType(u"Object");
        }
        if (base->namespaceName == u"System.Collections" && base->name == u"IEnumerable") return FindSystemType(u"Object");
    }
    // Some have no interface, but what it asks for.
    const auto* getEnumerator = type->Members().FindFirst(u"GetEnumerator", rules.isCaseSensitive);
    const TypeDefinition* enumerator = getEnumerator ? Find(getEnumerator->returnType) : nullptr;
    const auto* current = enumerator ? enumerator->Members().FindFirst(u"Current", rules.isCaseSensitive) : nullptr;
    return current ? Find(current->returnType) : nullptr;
}

const TypeDefinition* TypeResolver::GetTupleElement(const TypeDefinition* type, size_t index) {
    if (!type) return nullptr;
    // Tuples hold their elements as type arguments, and an index beyond them gives null. Other
    // types go by the first Deconstruct that has a parameter at this index.
    if (type->name.starts_with(u"ValueTuple`") || type->name.starts_with(u"Tuple`"))
        return index < type->typeArguments.size() ? Find(type->typeArguments[index]) : nullptr;
    for (const TypeDefinition* base : HierarchyOf(*type))
        for (const TypeMemberDefinition* method : base->Members().Find(u"Deconstruct", true))
            if (index < method->parameters.size()) return Find(method->parameters[index].type);
    return nullptr;
}

// Gives the item type if the value can be viewed as the given span, otherwise null. Arrays fit
// both kinds of span, but `String` and `Span` only the read-only one. Whether the item fits the
// argument of the span is left to the caller.
const TypeDefinition* TypeResolver::GetSpanItem(const TypeDefinition& type, const TypeDefinition& span) {
    bool isReadOnly = span.name == u"ReadOnlySpan`1", isSpan = isReadOnly || span.name == u"Span`1";
    if (!isSpan || span.namespaceName != u"System") return nullptr;
    if (type.form == TypeForm::Array) return type.arrayRank == 1 ? type.elementType : nullptr;
    if (!isReadOnly || type.namespaceName != u"System") return nullptr;
    if (type.name == u"String") return FindSystemType(u"Char");
    return type.name == u"Span`1" && CountArguments(type) == 1 ? Find(GetArgument(type, 0)) : nullptr;
}

const TypeDefinition* TypeResolver::WrapNullable(const TypeDefinition* type) {
    const TypeDefinition* nullable = FindSystemType(u"Nullable`1");
    // `Void` is declared as a structure but has no values, so it is left alone like classes and
    // types that are already nullable.
    if (!type || !nullable || !IsValueType(*type) || IsNullable(*type) || type->name == u"Void") return type;
    return &Construct(*nullable, std::vector<const TypeReference*>{type});
}

const TypeDefinition* TypeResolver::UnwrapNullable(const TypeDefinition* type) {
    // The bare definition has no argument to take out and is returned unchanged, as is a type
    // whose argument is not found.
    if (!type || !IsNullable(*type) || type->typeArguments.size() != 1) return type;
    const TypeDefinition* value = Find(type->typeArguments[0]);
    return value ? value : type;
}

const TypeMemberDefinition* TypeResolver::FindInvoke(const TypeDefinition* type) {
    // An expression tree wraps the delegate: for `Expression<Func<int>>`, the signature is that of
    // `Func<int>`.
    if (type && IsLinqExpressionClass(*type)) type = Find(type->typeArguments[0]);
    if (!type || type->kind != TypeDefinitionKind::Delegate || type->form == TypeForm::Array) return nullptr;
    return type->Members().FindFirst(u"Invoke", true);
}

}  // namespace veltramond::languages::dotnet
