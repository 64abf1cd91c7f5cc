#pragma once

#include "veltramond/languages/dotnet/types/definitions.h"

#include <memory>
#include <vector>

namespace veltramond::languages::dotnet {

/// A type that is declared in several places, such as a partial class, as one type with all that they declare. Its members
/// and base types keep the declaration that they stand in, whose file says what the names in them mean.
class MergedType final : public TypeDefinition {
public:
    using Types = std::vector<const TypeDefinition*>;
    using OwnedTypes = std::vector<std::unique_ptr<MergedType>>;

    MergedType(Types declarations, bool isCaseSensitive);

    /// One type for each name. The declarations are in the order of their names; merged types are put into the other list.
    static Types Merge(const Types& declarations, bool isCaseSensitive, OwnedTypes& owned);

private:
    void AddFacts(const TypeDefinition& declaration);
    void AddBaseTypes();
    void RemoveNeedlessConstructors();

    Types declarations;
    std::vector<const TypeReference*> baseTypes;
    std::vector<const TypeMemberDefinition*> members;
    Types nestedTypes;
    OwnedTypes mergedNestedTypes;
    std::vector<SourceFileLocation> locations;
};

}  // namespace veltramond::languages::dotnet
