#pragma once

#include "veltramond/languages/dotnet/types/binary/byte_reader.h"

#include <array>
#include <cstdint>
#include <string_view>
#include <utility>

namespace veltramond::languages::dotnet {

/// The tables of an assembly file, by the numbers that ECMA-335 gives them.
enum class Table : uint8_t {
    Module,
    TypeRef,
    TypeDef,
    FieldPtr,
    Field,
    MethodPtr,
    MethodDef,
    ParamPtr,
    Param,
    InterfaceImpl,
    MemberRef,
    Constant,
    CustomAttribute,
    FieldMarshal,
    DeclSecurity,
    ClassLayout,
    FieldLayout,
    StandAloneSig,
    EventMap,
    EventPtr,
    Event,
    PropertyMap,
    PropertyPtr,
    Property,
    MethodSemantics,
    MethodImpl,
    ModuleRef,
    TypeSpec,
    ImplMap,
    FieldRva,
    EncLog,
    EncMap,
    Assembly,
    AssemblyProcessor,
    AssemblyOs,
    AssemblyRef,
    AssemblyRefProcessor,
    AssemblyRefOs,
    File,
    ExportedType,
    ManifestResource,
    NestedClass,
    GenericParam,
    MethodSpec,
    GenericParamConstraint,
    Count,
};

/// A row of some table, counted from 1; 0 is none.
struct Token {
    Table table = Table::Module;
    uint32_t row = 0;

    auto operator<=>(const Token&) const = default;
};

/// What an assembly file says about itself: tables of numbers that point at each other, at names and at signatures. The file
/// comes from outside, so each number is held against what is there. The bytes must outlive it.
class Metadata {
public:
    explicit Metadata(std::string_view file);

    uint32_t RowCount(Table table) const { return layouts[size_t(table)].rowCount; }
    /// A column that holds a number, or the place of a name or a signature.
    uint32_t Get(Table table, uint32_t row, size_t column) const;
    /// A column that holds a row, of a table that the column tells or that the value itself tells.
    Token GetToken(Table table, uint32_t row, size_t column) const;
    /// What belongs to a row as a column tells: from its own value up to that of the next row.
    std::pair<uint32_t, uint32_t> GetRange(Table table, uint32_t row, size_t column) const;
    /// A token as a signature has it.
    Token ReadTypeToken(ByteReader& signature) const;

    /// In UTF-8.
    std::string_view NameAt(uint32_t offset) const;
    ByteReader BlobAt(uint32_t offset) const;

private:
    struct Layout {
        uint32_t rowCount = 0;
        uint32_t rowSize = 0;
        std::array<uint8_t, 10> columnStarts{};
        std::array<bool, 10> isLongColumn{};
        std::string_view rows;
    };

    static std::string_view FindMetadata(std::string_view file);
    void ReadTables(ByteReader reader);
    uint32_t ColumnSize(uint8_t column) const;
    Token Check(Token token) const;
    Token Decode(uint8_t column, uint32_t value) const;

    std::array<Layout, size_t(Table::Count)> layouts;
    std::string_view names;
    std::string_view blobs;
    uint8_t heapSizes = 0;
};

}  // namespace veltramond::languages::dotnet
