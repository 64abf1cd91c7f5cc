#pragma once

#include "veltramond/languages/dotnet/types/assembly_name.h"
#include "veltramond/languages/dotnet/types/binary/attribute_table.h"
#include "veltramond/languages/dotnet/types/binary/signature_reader.h"

#include <map>
#include <utility>
#include <vector>

namespace veltramond::languages::dotnet {

/// Reads what other assemblies may use of an assembly: its types and members that are public or at least open to derived
/// types. A member that says what cannot be is left out.
class AssemblyLoader {
public:
    AssemblyLoader(const Metadata& metadata, AstArena& arena);

    AssemblyName ReadName() const;
    std::vector<AssemblyName> ReadReferences() const;
    /// Where types lie that this assembly once had.
    std::vector<AssemblyName> ReadForwardedAssemblies() const;

    /// All of them, nested ones included. The name is that of the assembly.
    std::vector<const TypeDefinition*> LoadTypes(const AssemblyName& assemblyName);
    bool HasErrors() const { return hasErrors; }

private:
    using Rows = std::pair<uint32_t, uint32_t>;
    using Members = std::vector<const TypeMemberDefinition*>;
    struct Accessor {
        Token owner;
        uint32_t method;
        uint16_t role;
    };
    struct GenericRow {
        Token owner;
        uint16_t number;
        uint32_t row;
    };

    struct LoadedParameter {
        uint32_t row;
        uint32_t type;
        TypeParameterDefinition* definition;
    };

    AssemblyName ReadReference(uint32_t row) const;

    /// Runs one step of the work. What is damaged stays unfinished.
    template <class Step>
    void Try(Step step) {
        try {
            step();
        } catch (const DamagedAssembly&) {
            hasErrors = true;
        }
    }

    void FindOuterTypes();
    void FindAccessors();
    bool IsExported(uint32_t type) const;
    void MakeDefinition(uint32_t row, const AssemblyName& assemblyName);
    void ReadBaseTypes(uint32_t row);
    TypeDefinitionKind KindOf(uint32_t row, Token baseType) const;
    void ReadTypeAttributes(uint32_t row);
    /// Those of a type or a method, behind those of the types around that type.
    TypeParameters MakeTypeParameters(Token owner, uint32_t type, const TypeDefinition& definition,
                                      const TypeMemberDefinition* member);
    void ReadConstraints();

    void ReadMembers(uint32_t row);
    void ReadFields(uint32_t row, Members& members);
    void ReadMethods(uint32_t row, Members& members);
    void ReadProperties(uint32_t row, Members& members);
    void ReadEvents(uint32_t row, Members& members);
    TypeMemberDefinition* ReadMethod(uint32_t row, uint32_t type);
    std::vector<ParameterDefinition> ReadParameters(ByteReader& signature, uint32_t count, const GenericContext& context,
                                                    const TypeMemberDefinition& member);
    void ReadParameterFacts(uint32_t method, TypeMemberDefinition& member, std::vector<ParameterDefinition>& parameters);
    void ReadMemberAttributes(Token token, TypeMemberDefinition& member);
    std::span<const Accessor> AccessorsOf(Token owner) const;
    GenericContext ContextOf(uint32_t type) const { return {genericContexts[type], {}}; }
    /// The type with the names that the elements of a tuple have.
    const TypeReference* NameElements(Token token, const TypeReference* type);

    const Metadata& metadata;
    AstArena& arena;
    AttributeTable attributes;
    // By the rows of types
    std::vector<TypeDefinition*> definitions;
    std::vector<uint32_t> outerTypes;
    std::vector<TypeParameters> genericContexts;
    std::vector<std::u16string> defaultMemberNames;
    std::map<uint32_t, Rows> properties;
    std::map<uint32_t, Rows> events;

    std::vector<GenericRow> genericRows;
    std::vector<LoadedParameter> typeParameters;
    std::vector<Accessor> accessors;
    std::vector<std::pair<uint32_t, Token>> interfaces;
    SignatureReader signatures;
    bool hasErrors = false;
};

}  // namespace veltramond::languages::dotnet
