#pragma once

#include "veltramond/languages/dotnet/types/binary/metadata.h"
#include "veltramond/languages/dotnet/types/type_names.h"

#include <array>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::dotnet {

using TypeParameters = std::span<const TypeParameterDefinition* const>;

/// The type parameters that a signature may name by their numbers. Those of a type count on from the types around it.
struct GenericContext {
    TypeParameters ofType;
    TypeParameters ofMethod;
};

/// Makes references of the types that an assembly file names.
class SignatureReader {
public:
    /// The definitions are those of the file's own types by their rows, null where a type is not to be seen from outside.
    SignatureReader(const Metadata& metadata, AstArena& arena, const std::vector<TypeDefinition*>& definitions,
                    const std::vector<uint32_t>& outerTypes);

    struct Type {
        const TypeReference* reference = nullptr;
        bool isByReference = false;
    };
    Type ReadType(ByteReader& signature, const GenericContext& context);
    /// A type that stands in a table.
    const TypeReference& GetType(Token token, const GenericContext& context);

    /// The arena's own copy of a name.
    std::u16string_view KeepName(uint32_t offset);

private:
    static constexpr int DepthLimit = 30;

    const TypeReference* Read(ByteReader& signature, const GenericContext& context, int depth);
    const TypeReference* ReadGenericType(ByteReader& signature, const GenericContext& context, int depth);
    const TypeReference& GetType(Token token, const GenericContext& context, int depth);
    const TypeReference& MakeNamedType(Token token, std::span<const TypeReference* const> arguments);
    const TypeReference& AddSuffix(const TypeReference& type, int32_t arrayRank);
    Token OuterTypeOf(Token token) const;
    void CountStep();

    const Metadata& metadata;
    AstArena& arena;
    const std::vector<TypeDefinition*>& definitions;
    const std::vector<uint32_t>& outerTypes;

    std::unordered_map<uint32_t, std::u16string_view> names;
    std::array<const TypeReference*, 32> nativeTypes{};
    std::unordered_map<uint64_t, const TypeReference*> namedTypes;
    /// Damaged signatures may lead to each other again and again.
    uint64_t stepsLeft;
};

}  // namespace veltramond::languages::dotnet
