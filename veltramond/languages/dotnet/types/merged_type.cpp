/*
 * Builds one type definition out of several declarations that share a name. The constructor starts
 * from the facts of the first declaration, gathers facts, members, nested types and locations from
 * all of them, then settles base types and constructors. Merge finds the groups in a list sorted
 * by name and makes a merged type for each group of two or more. The constructor calls Merge for
 * the nested types in turn, so the two recurse down the nesting.
 */
#include "veltramond/languages/dotnet/types/merged_type.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::dotnet {
namespace {

bool IsObject(const TypeReference& type) {
    const auto& identifiers = type.qualifiedName->identifiers;
    return identifiers.size() == 2 && identifiers[0]->text == u"System" && identifiers[1]->text == u"Object";
}

}  // namespace

// Needs at least one declaration, as the first gives the names and the initial facts.
MergedType::MergedType(Types parts, bool isCaseSensitive) : declarations(std::move(parts)) {
    const TypeDefinition& first = *declarations[0];
    static_cast<TypeFacts&>(*this) = first;
    qualifiedName = first.qualifiedName;
    assemblyName = first.assemblyName;
    form = TypeForm::Merged;
    Types nested;
    for (const TypeDefinition* declaration : declarations) {
        // This covers the first declaration again, which changes nothing: flags are or-ed, access
        // is a maximum, and the rest fills gaps.
        AddFacts(*declaration);
        members.insert(members.end(), declaration->Members().begin(), declaration->Members().end());
        nested.insert(nested.end(), declaration->NestedTypes().begin(), declaration->NestedTypes().end());
        locations.insert(locations.end(), declaration->sourceFileLocations.begin(), declaration->sourceFileLocations.end());
    }
    AddBaseTypes();
    RemoveNeedlessConstructors();
    nestedTypes = Merge(SortByName(nested), isCaseSensitive, mergedNestedTypes);
    TypeFacts::parts = declarations;
    sourceFileLocations = locations;
    // The lists go into the contents last, when base types are in order, surplus constructors are
    // gone and nested types are merged.
    contents.baseTypes = baseTypes;
    contents.members = DefinitionList<TypeMemberDefinition>(members);
    contents.nestedTypes = DefinitionList<TypeDefinition>(nestedTypes);
}

void MergedType::AddFacts(const TypeDefinition& declaration) {
    if (kind == TypeDefinitionKind::Unknown) kind = declaration.kind;
    access = std::max(access, declaration.access);
    isAbstract |= declaration.isAbstract;
    isSealed |= declaration.isSealed;
    isAdvanced |= declaration.isAdvanced;
    isHidden |= declaration.isHidden;
    isObsolete |= declaration.isObsolete;
    isExtension |= declaration.isExtension;
    isStandardModule |= declaration.isStandardModule;
    if (documentationComment.empty()) documentationComment = declaration.documentationComment;
}

void MergedType::AddBaseTypes() {
    // Each declaration without a base class names System.Object, which comes last.
    const TypeReference* object = nullptr;
    for (const TypeDefinition* declaration : declarations) {
        for (const TypeReference* type : declaration->BaseTypes()) {
            if (IsObject(*type)) {
                object = type;
            } else {
                // Parts with [Stream, IDisposable] and [System.Object, ICloneable] give Stream,
                // IDisposable, ICloneable, System.Object. A type that two parts name is listed
                // twice; System.Object is listed once at most.
                baseTypes.push_back(type);
            }
        }
    }
    if (object) baseTypes.push_back(object);
}

void MergedType::RemoveNeedlessConstructors() {
    // A part without a constructor does not know of those in the others.
    bool isStructure = kind == TypeDefinitionKind::Structure;
    // An explicit constructor makes the implicit ones needless. In a structure that takes one
    // without parameters: an explicit .ctor(int) leaves its implicit constructor in place.
    bool isNeeded = std::ranges::none_of(members, [&](const auto* member) {
        return member->name == u".ctor" && !member->isImplicitDefaultConstructor &&
               (!isStructure || member->parameters.empty());
    });
    // If one is needed, the first implicit constructor stays and the exchange clears the flag, so
    // that the others go. Three parts without constructors thus keep one of three.
    std::erase_if(members, [&](const auto* member) {
        return member->isImplicitDefaultConstructor && !std::exchange(isNeeded, false);
    });
}

MergedType::Types MergedType::Merge(const Types& declarations, bool isCaseSensitive, OwnedTypes& owned) {
    Types types;
    for (size_t i = 0, end = 0; i < declarations.size(); i = end) {
        // Compares with the first of the group. As end starts at i, a group has at least one entry
        // and the outer loop moves on. For A, B, B, C the groups are [0, 1), [1, 3) and [3, 4).
        auto isSame = [&](const TypeDefinition* other) {
            return isCaseSensitive ? other->name == declarations[i]->name
                                   : CompareWithoutCase(other->name, declarations[i]->name) == 0;
        };
        while (end < declarations.size() && isSame(declarations[end])) ++end;
        if (end - i == 1) {
            types.push_back(declarations[i]);
        } else {
            Types parts(declarations.begin() + ptrdiff_t(i), declarations.begin() + ptrdiff_t(end));
            owned.push_back(std::make_unique<MergedType>(std::move(parts), isCaseSensitive));
            types.push_back(owned.back().get());
        }
    }
    return types;
}

}  // namespace veltramond::languages::dotnet
