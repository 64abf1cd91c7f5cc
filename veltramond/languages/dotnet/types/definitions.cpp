#include "veltramond/languages/dotnet/types/definitions.h"

#include "veltramond/base/unicode.h"

#include <string>

namespace veltramond::languages::dotnet {

std::u16string TypeReference::Name() const {
    if (isDefinition) return std::u16string(static_cast<const TypeDefinition*>(this)->name);
    if (qualifiedName->identifiers.empty()) return {};
    std::u16string name(qualifiedName->identifiers.back()->text);
    if (!typeArguments.empty()) name += u'`' + base::FromUtf8(std::to_string(typeArguments.size()));
    return name;
}

std::u16string TypeDefinition::FullName() const {
    std::u16string fullName;
    if (declaringType) {
        fullName = declaringType->FullName() + u'+';
    } else if (!namespaceName.empty()) {
        fullName.append(namespaceName) += u'.';
    }
    return fullName.append(name);
}

const NamespaceScope* TypeDefinition::GetNamespaceScope(const SourceFileLocation* location) const {
    if (parts.empty()) return namespaceScope;
    const TypeDefinition* nearest = nullptr;
    for (const TypeDefinition* part : parts) {
        for (const SourceFileLocation& place : part->sourceFileLocations) {
            if (!location || place.key != location->key) continue;
            if (place.textRange.Contains(location->textRange.startOffset)) return part->namespaceScope;
            if (!nearest) nearest = part;
        }
    }
    return (nearest ? nearest : parts[0])->namespaceScope;
}

}  // namespace veltramond::languages::dotnet
