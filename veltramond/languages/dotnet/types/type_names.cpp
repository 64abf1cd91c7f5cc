/*
 * Makes type references from parsed names and gives definitions the names by which they are
 * written and found. A reference points to its syntax node and adds what the name alone does not
 * tell: the type parameter it is built on, its type arguments, and the outer type when that has
 * arguments. Nodes and references live in the arena of the caller, and syntax nodes are shared
 * between names instead of being copied. The smaller functions build metadata names such as
 * "List`1" and "op_Addition".
 */
#include "veltramond/languages/dotnet/types/type_names.h"

#include "veltramond/base/unicode.h"

#include <algorithm>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {
namespace {

/// The name without its last identifier and without suffixes. The identifiers are shared.
const QualifiedName& MakeOuterName(AstArena& arena, const QualifiedName& name) {
    auto& outer = arena.MakeNode<QualifiedName>();
    outer.alias = name.alias;
    outer.isGlobal = name.isGlobal;
    // Written as i + 1 < size, because size() - 1 would wrap round for a name without identifiers.
    for (size_t i = 0; i + 1 < name.identifiers.size(); ++i) outer.identifiers.Add(arena, name.identifiers[i]);
    return outer;
}

bool HasSuffixes(const QualifiedName& name) {
    return name.pointerLevel > 0 || !name.arrayRankSpecifiers.empty();
}

// Carries the arena, the context and the lookup through the recursion. It keeps the lookup by
// reference, so it must not outlive the call that made it.
class ReferenceMaker {
public:
    ReferenceMaker(AstArena& arena, const TypeDefinition* context, const FindTypeParameter& findTypeParameter)
        : arena(arena), context(context), findTypeParameter(findTypeParameter) {}

    const TypeReference& Make(const QualifiedName& name, int depth = 0) {
        const TypeParameterDefinition* parameter = FindParameter(name);
        // A bare T is answered with the parameter itself. T[] or T* gets a reference of its own,
        // which keeps the parameter as its stem and the suffixes in its name.
        if (parameter && !HasSuffixes(name)) return *parameter;
        auto& reference = arena.Make<TypeReference>();
        reference.qualifiedName = &name;
        reference.context = context;
        reference.stem = parameter;
        // Deeper ones are nobody's code.
        if (name.identifiers.empty() || depth == DepthLimit) return reference;
        std::vector<const TypeReference*> arguments;
        for (const QualifiedName* argument : name.identifiers.back()->typeArguments) {
            arguments.push_back(&Make(*argument, depth + 1));
            // The sum is cut off at the limit on each step, so wide or deep arguments cannot make
            // it overflow.
            reference.size = std::min(reference.size + arguments.back()->size, TypeReference::SizeLimit);
        }
        reference.typeArguments = KeepIn(arena, arguments);
        // For Outer<int>.Inner, the outer type matters because Inner depends on its argument. In
        // A.B.C no part has arguments, and nothing here tells whether B is a namespace or a type,
        // so outerType stays null.
        auto outer = std::span(name.identifiers.begin(), name.identifiers.size() - 1);
        if (std::ranges::any_of(outer, [](const SimpleName* part) { return !part->typeArguments.empty(); }))
            reference.outerType = &Make(MakeOuterName(arena, name), depth + 1);
        return reference;
    }

private:
    // Counts steps into type arguments and into outer types alike. A reference at the limit keeps
    // its full name but has no type arguments.
    static constexpr int DepthLimit = 30;

    const TypeParameterDefinition* FindParameter(const QualifiedName& name) const {
        // Only a single plain identifier can mean a type parameter: not global::T, N.T or T<int>.
        // The test for an empty function comes first, since calling one would throw.
        if (!findTypeParameter || name.isGlobal || !name.alias.empty() || name.identifiers.size() != 1 ||
            !name.identifiers[0]->typeArguments.empty())
            return nullptr;
        return findTypeParameter(name.identifiers[0]->text);
    }

    AstArena& arena;
    const TypeDefinition* context;
    const FindTypeParameter& findTypeParameter;
};

}  // namespace

const TypeReference& MakeTypeReference(AstArena& arena, const QualifiedName& name, const TypeDefinition* context,
                                       const FindTypeParameter& findTypeParameter) {
    return ReferenceMaker(arena, context, findTypeParameter).Make(name);
}

const TypeReference& MakeTypeReference(AstArena& arena, std::u16string_view fullName) {
    auto& name = QualifiedName::Make(arena, fullName);
    // A full name starts at the global namespace, so "System.Object" must not be looked up
    // relative to a context.
    name.isGlobal = true;
    return MakeTypeReference(arena, name);
}

std::u16string_view MakeGenericName(AstArena& arena, std::u16string_view name, size_t typeParameterCount) {
    if (typeParameterCount == 0) return arena.MakeName(name);
    return arena.MakeName(std::u16string(name) + u'`' + base::FromUtf8(std::to_string(typeParameterCount)));
}

// The number of operands matters only for plus and minus, where one symbol has a unary and a
// binary form: Subtraction with 1 operand gives op_UnaryNegation, with 2 op_Subtraction.
std::u16string GetOverloadedOperatorMethodName(OperatorKind kind, size_t operandCount) {
    switch (kind) {
        case OperatorKind::Addition:
            return operandCount == 1 ? u"op_UnaryPlus" : u"op_Addition";
        case OperatorKind::Subtraction:
            return operandCount == 1 ? u"op_UnaryNegation" : u"op_Subtraction";
        case OperatorKind::Negation:
            return u"op_LogicalNot";
        case OperatorKind::IsTrue:
            return u"op_True";
        case OperatorKind::IsFalse:
            return u"op_False";
        case OperatorKind::Multiplication:
            return u"op_Multiply";
        case OperatorKind::PreIncrement:
        // Prefix and postfix share one method in .NET, so both kinds lead to the same name.
        case OperatorKind::PostIncrement:
            return u"op_Increment";
        case OperatorKind::PreDecrement:
        case OperatorKind::PostDecrement:
            return u"op_Decrement";
        case OperatorKind::ValueEquality:
            return u"op_Equality";
        case OperatorKind::ValueInequality:
            return u"op_Inequality";
        case OperatorKind::ImplicitCast:
            return u"op_Implicit";
        case OperatorKind::ExplicitCast:
            return u"op_Explicit";
        default:
            break;
    }
    // The remaining operators are named in metadata as in the enumeration, with "op_" in front. A
    // value that is no member gives an empty name.
    for (const auto& member : base::EnumerationOf<OperatorKind>::Members)
        if (member.value == int64_t(kind)) return u"op_" + std::u16string(member.name);
    return {};
}

// The declaring type must have its qualified name already, and so must the type parameters or
// arguments, since this name is put together from theirs. Outer types therefore have to be named
// before nested ones.
void NameDefinition(AstArena& arena, TypeDefinition& definition) {
    auto& name = arena.MakeNode<QualifiedName>();
    if (definition.declaringType) {
        const QualifiedName& outer = *definition.declaringType->qualifiedName;
        name.isGlobal = outer.isGlobal;
        // The outer name already begins with the namespace, which is why namespaceName is used
        // only for a type that is not nested.
        for (SimpleName* identifier : outer.identifiers) name.identifiers.Add(arena, identifier);
    } else {
        name.isGlobal = true;
        if (!definition.namespaceName.empty())
            for (SimpleName* identifier : QualifiedName::Make(arena, definition.namespaceName).identifiers)
                name.identifiers.Add(arena, identifier);
    }
    // Cuts off the count: "List`1" becomes "List". Without a backtick, find() gives npos and the
    // whole name stays.
    auto& last = SimpleName::Make(arena, definition.name.substr(0, definition.name.find(u'`')));
    auto add = [&](const TypeReference* argument) {
        // The name node of the argument is shared and not copied. Changing it later would change
        // this name too.
        last.typeArguments.Add(arena, const_cast<QualifiedName*>(argument->qualifiedName));
    };
    // A constructed type is named by its arguments, as in List<int>, and a definition by its own
    // parameters, as in List<T>.
    if (definition.typeArguments.empty()) {
        std::ranges::for_each(definition.typeParameters, add);
    } else {
        std::ranges::for_each(definition.typeArguments, add);
    }
    name.identifiers.Add(arena, &last);
    definition.qualifiedName = &name;
}

}  // namespace veltramond::languages::dotnet
