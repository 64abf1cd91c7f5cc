/*
 * Builds the names and log texts of definitions, and finds the namespace scope that holds for a
 * type. Full names are put together on demand by climbing through the declaring types.
 */
#include "veltramond/languages/dotnet/types/definitions.h"

#include "veltramond/base/unicode.h"

#include <string>

namespace veltramond::languages::dotnet {

std::u16string TypeReference::Name() const {
    // The name of a definition already contains the number of its type parameters, so nothing is
    // added.
    if (isDefinition) return std::u16string(static_cast<const TypeDefinition*>(this)->name);
    if (qualifiedName->identifiers.empty()) return {};
    std::u16string name(qualifiedName->identifiers.back()->text);
    // "List" with one type argument becomes "List`1".
    if (!typeArguments.empty()) name += u'`' + base::FromUtf8(std::to_string(typeArguments.size()));
    return name;
}

std::u16string TypeReference::ToString() const {
    const TypeDefinition* type = AsDefinition();
    if (!type) return u"TypeReference[QualifiedName=" + qualifiedName->ToText() + u"]";
    if (type->form == TypeForm::Merged)
        return u"MergedTypeDefinition[FullName=" + type->FullName() + u", " +
               base::FromUtf8(std::to_string(type->parts.size())) + u" MergedTypes]";
    return (type->form == TypeForm::Constructed ? u"ConstructedTypeDefinition[FullName=" : u"TypeDefinition[FullName=") +
           type->FullName() + u"]";
}

std::u16string ParameterDefinition::ToString() const {
    return u"ParameterDefinition[Name=" + std::u16string(name) + u"]";
}

std::u16string TypeMemberDefinition::ToString() const {
    return u"TypeMemberDefinition[Name=" + std::u16string(name) + u"]";
}

std::u16string VariableDefinition::ToString() const {
    return u"VariableDefinition[Name=" + std::u16string(name) + u"]";
}

std::u16string TypeDefinition::FullName() const {
    std::u16string fullName;
    if (declaringType) {
        // The outermost type contributes the namespace, so that of a nested type is not read.
        fullName = declaringType->FullName() + u'+';
    } else if (!namespaceName.empty()) {
        fullName.append(namespaceName) += u'.';
    }
    return fullName.append(name);
}

const NamespaceScope* TypeDefinition::GetNamespaceScope(const SourceFileLocation* location) const {
    // Only a type with several declarations has to choose between scopes.
    if (parts.empty()) return namespaceScope;
    const TypeDefinition* nearest = nullptr;
    for (const TypeDefinition* part : parts) {
        for (const SourceFileLocation& place : part->sourceFileLocations) {
            // Without a location no place matches, and the first part decides at the end.
            if (!location || place.key != location->key) continue;
            if (place.textRange.Contains(location->textRange.startOffset)) return part->namespaceScope;
            // Remembers the first part in the same file, for an offset that lies in none of the
            // declarations.
            if (!nearest) nearest = part;
        }
    }
    return (nearest ? nearest : parts[0])->namespaceScope;
}

}  // namespace veltramond::languages::dotnet
