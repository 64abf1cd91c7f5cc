/*
 * Finds the metadata inside an executable file and makes its tables readable by table, row and
 * column. The constructor walks the file's headers to the metadata root, picks out the streams it
 * needs and hands the table stream to ReadTables, which works out the width of each column once.
 * After that Get can compute the place of a value directly, and GetToken, GetRange and
 * ReadTypeToken turn such values into rows that are known to exist. Names and blobs are views into
 * the caller's bytes. Numbers that point past what is there end in DamagedAssembly.
 */
#include "veltramond/languages/dotnet/types/binary/metadata.h"

#include <algorithm>
#include <initializer_list>
#include <string>

namespace veltramond::languages::dotnet {
namespace {

// Kinds of columns. Below 64: a row of that table.
enum Column : uint8_t {
    Number2 = 64,
    Number4,
    Name,
    Id,
    Blob,
    // A row of one of several tables. The lowest bits of the value tell which.
    TypeDefOrRef,
    // From TypeDefOrRef to TypeOrMethodDef the order must stay that of the Coded array, because
    // TablesOf takes the distance from TypeDefOrRef as its index.
    HasConstant,
    HasCustomAttribute,
    HasFieldMarshal,
    HasDeclSecurity,
    MemberRefParent,
    HasSemantics,
    MethodDefOrRef,
    MemberForwarded,
    Implementation,
    CustomAttributeType,
    ResolutionScope,
    TypeOrMethodDef,
    // Fills the places behind a table's last column; it has no width, so it adds nothing to a row.
    None,
};

constexpr uint8_t Row(Table table) {
    return uint8_t(table);
}

using Columns = std::array<uint8_t, 10>;
// Every place is None before the given kinds are copied over the front, so tables with fewer than
// ten columns need no padding in the schema.
constexpr Columns Of(std::initializer_list<uint8_t> given) {
    Columns columns;
    columns.fill(None);
    std::copy(given.begin(), given.end(), columns.begin());
    return columns;
}

// Indexed by Table, so the entries must stand in the order of that enum. SignatureReader counts on
// the name at column 1 and the namespace at column 2, for TypeRef and TypeDef alike.
constexpr std::array<Columns, size_t(Table::Count)> Schema = {{
    Of({Number2, Name, Id, Id, Id}),
    Of({ResolutionScope, Name, Name}),
    Of({Number4, Name, Name, TypeDefOrRef, Row(Table::Field), Row(Table::MethodDef)}),
    Of({Row(Table::Field)}),
    Of({Number2, Name, Blob}),
    Of({Row(Table::MethodDef)}),
    Of({Number4, Number2, Number2, Name, Blob, Row(Table::Param)}),
    Of({Row(Table::Param)}),
    Of({Number2, Number2, Name}),
    Of({Row(Table::TypeDef), TypeDefOrRef}),
    Of({MemberRefParent, Name, Blob}),
    Of({Number2, HasConstant, Blob}),
    Of({HasCustomAttribute, CustomAttributeType, Blob}),
    Of({HasFieldMarshal, Blob}),
    Of({Number2, HasDeclSecurity, Blob}),
    Of({Number2, Number4, Row(Table::TypeDef)}),
    Of({Number4, Row(Table::Field)}),
    Of({Blob}),
    Of({Row(Table::TypeDef), Row(Table::Event)}),
    Of({Row(Table::Event)}),
    Of({Number2, Name, TypeDefOrRef}),
    Of({Row(Table::TypeDef), Row(Table::Property)}),
    Of({Row(Table::Property)}),
    Of({Number2, Name, Blob}),
    Of({Number2, Row(Table::MethodDef), HasSemantics}),
    Of({Row(Table::TypeDef), MethodDefOrRef, MethodDefOrRef}),
    Of({Name}),
    Of({Blob}),
    Of({Number2, MemberForwarded, Name, Row(Table::ModuleRef)}),
    Of({Number4, Row(Table::Field)}),
    Of({Number4, Number4}),
    Of({Number4}),
    Of({Number4, Number2, Number2, Number2, Number2, Number4, Blob, Name, Name}),
    Of({Number4}),
    Of({Number4, Number4, Number4}),
    Of({Number2, Number2, Number2, Number2, Number4, Blob, Name, Name, Blob}),
    Of({Number4, Row(Table::AssemblyRef)}),
    Of({Number4, Number4, Number4, Row(Table::AssemblyRef)}),
    Of({Number4, Name, Blob}),
    Of({Number4, Number4, Name, Name, Implementation}),
    Of({Number4, Number4, Name, Implementation}),
    Of({Row(Table::TypeDef), Row(Table::TypeDef)}),
    Of({Number2, Number2, TypeOrMethodDef, Name}),
    Of({MethodDefOrRef, Blob}),
    Of({Row(Table::GenericParam), TypeDefOrRef}),
}};

/// The tables behind a value, in the order of its lowest bits. Count stands for a value that is not used.
struct CodedTables {
    // How many low bits hold the tag; the row number is what stands above them.
    uint8_t tagBits;
    // The longest list, that of HasCustomAttribute, has 22 tables. Places behind a shorter list
    // read as Module, so a tag must be held against count first.
    std::array<Table, 22> tables;
    size_t count;

    constexpr CodedTables(uint8_t tagBits, std::initializer_list<Table> given)
        : tagBits(tagBits), tables(), count(given.size()) {
        std::copy(given.begin(), given.end(), tables.begin());
    }
};

// Takes only the kinds from TypeDefOrRef to TypeOrMethodDef. ColumnSize deals with the others
// before it calls this, and whoever calls GetToken must name a column that holds a row.
const CodedTables& TablesOf(uint8_t column) {
    using enum Table;
    static constexpr CodedTables Coded[] = {
        {2, {TypeDef, TypeRef, TypeSpec}},
        {2, {Field, Param, Property}},
        {5, {MethodDef,        Field,        TypeRef,
             TypeDef,          Param,        InterfaceImpl,
             MemberRef,        Module,       DeclSecurity,
             Property,         Event,        StandAloneSig,
             ModuleRef,        TypeSpec,     Table::Assembly,
             AssemblyRef,      File,         ExportedType,
             ManifestResource, GenericParam, GenericParamConstraint,
             MethodSpec}},
        {1, {Field, Param}},
        {2, {TypeDef, MethodDef, Table::Assembly}},
        {3, {TypeDef, TypeRef, ModuleRef, MethodDef, TypeSpec}},
        {1, {Event, Property}},
        {1, {MethodDef, MemberRef}},
        {1, {Field, MethodDef}},
        {2, {File, AssemblyRef, ExportedType}},
        {3, {Count, Count, MethodDef, MemberRef, Count}},
        {2, {Module, ModuleRef, AssemblyRef, TypeRef}},
        {1, {TypeDef, MethodDef}},
    };
    return Coded[column - TypeDefOrRef];
}

}  // namespace

Metadata::Metadata(std::string_view file) {
    std::string_view metadata = FindMetadata(file);
    ByteReader root(metadata);
    if (root.Int() != 0x424A5342) throw DamagedAssembly();
    root.Skip(8);
    // The inner call reads the length of the text and moves past it, then Skip passes over the
    // text itself.
    root.Skip(root.Int());
    root.Skip(2);
    uint16_t streamCount = root.Short();
    std::string_view tables;
    for (uint16_t i = 0; i < streamCount; ++i) {
        uint32_t offset = root.Int(), size = root.Int();
        std::string_view name;
        // Names end with a zero and are filled up to a multiple of four.
        std::string text;
        // The part starts out empty, so at least four bytes are read. "#Strings" has eight
        // letters, so its closing zero lies in a third part and the name takes twelve bytes.
        for (std::string_view part; part.find('\0') == part.npos; text += part) part = root.Take(4);
        name = std::string_view(text).substr(0, text.find('\0'));
        // Offsets count from the start of the metadata and not from here, hence a fresh reader for
        // each stream.
        ByteReader stream(metadata);
        stream.Skip(offset);
        std::string_view bytes = stream.Take(size);
        if (name == "#~") tables = bytes;
        if (name == "#Strings") names = bytes;
        if (name == "#Blob") blobs = bytes;
    }
    // Streams may come in any order, so this waits until all are seen. Without a table stream the
    // view is empty and the first Skip throws.
    ReadTables(ByteReader(tables));
}

std::string_view Metadata::FindMetadata(std::string_view file) {
    ByteReader start(file);
    if (start.Short() != 0x5A4D) throw DamagedAssembly();
    // Two bytes are read already, so this leads to byte 60, where the offset of the next header
    // stands.
    start.Skip(58);
    ByteReader header(file);
    header.Skip(start.Int());
    if (header.Int() != 0x4550) throw DamagedAssembly();
    header.Skip(2);
    uint16_t sectionCount = header.Short();
    header.Skip(12);
    uint16_t optionalSize = header.Short();
    header.Skip(2);
    // Cutting this header out by its stated size leaves the outer reader at the section table,
    // however long the header is.
    ByteReader optional(header.Take(optionalSize));
    // The directories start at byte 112 in the long form and at 96 in the short one. Two bytes are
    // read by now, which leaves 110 or 94, and fourteen directories of eight bytes each lie before
    // the wanted one.
    bool isLong = optional.Short() == 0x20B;
    // The fifteenth directory is that of the runtime.
    optional.Skip((isLong ? 110 : 94) + 14 * 8);
    uint32_t runtimeAddress = optional.Int();
    std::string_view sections = header.Take(size_t(sectionCount) * 40);

    // Turns an address in the loaded program into a reader at the matching place in the file. With
    // a section at address 0x2000 whose bytes start at 0x200, address 0x2008 leads to byte 0x208.
    auto at = [&](uint32_t address) {
        ByteReader rest(sections);
        for (uint16_t i = 0; i < sectionCount; ++i) {
            rest.Skip(8);
            uint32_t virtualSize = rest.Int(), virtualAddress = rest.Int(), rawSize = rest.Int(), rawStart = rest.Int();
            rest.Skip(16);
            // The first test keeps the subtraction from wrapping, and comparing the distance
            // avoids a sum that could overflow. Either size may be the larger one, so the larger
            // counts.
            if (address < virtualAddress || address - virtualAddress >= std::max(virtualSize, rawSize)) continue;
            ByteReader found(file);
            found.Skip(size_t(rawStart) + (address - virtualAddress));
            return found;
        }
        throw DamagedAssembly();
    };
    ByteReader runtime = at(runtimeAddress);
    runtime.Skip(8);
    uint32_t address = runtime.Int(), size = runtime.Int();
    return at(address).Take(size);
}

// Reads all row counts before it sizes any column, because the width of a column that points at a
// table depends on the rows of that table, which may come later.
void Metadata::ReadTables(ByteReader reader) {
    reader.Skip(6);
    heapSizes = reader.Byte();
    reader.Skip(1);
    uint64_t present = reader.Long();
    reader.Skip(8);
    // A table beyond the known ones would have a row count that is not read here, and all that
    // follows would be misplaced.
    if (present >> size_t(Table::Count)) throw DamagedAssembly();
    for (size_t table = 0; table < layouts.size(); ++table)
        if (present >> table & 1) layouts[table].rowCount = reader.Int();
    if (heapSizes & 0x40) reader.Skip(4);
    for (size_t table = 0; table < layouts.size(); ++table) {
        Layout& layout = layouts[table];
        for (size_t column = 0; column < Schema[table].size(); ++column) {
            uint32_t size = ColumnSize(Schema[table][column]);
            // Ten columns of four bytes make 40 at most, so a start fits in a byte.
            layout.columnStarts[column] = uint8_t(layout.rowSize);
            layout.isLongColumn[column] = size == 4;
            layout.rowSize += size;
        }
        // Take proves that all rows are there, so Get needs to check only the row number.
        layout.rows = reader.Take(size_t(layout.rowCount) * layout.rowSize);
    }
}

uint32_t Metadata::ColumnSize(uint8_t column) const {
    auto sizeOf = [](bool isLong) { return isLong ? 4U : 2U; };
    switch (column) {
        case None:
            return 0;
        case Number2:
            return 2;
        case Number4:
            return 4;
        case Name:
            return sizeOf(heapSizes & 1);
        case Id:
            return sizeOf(heapSizes & 2);
        case Blob:
            return sizeOf(heapSizes & 4);
        default:
            break;
    }
    // A short column can count up to 65535, so 0x10000 rows make it long. The kind is itself the
    // number of the table.
    if (column < Number2) return sizeOf(layouts[column].rowCount >= 0x10000);
    const CodedTables& coded = TablesOf(column);
    uint32_t most = 0;
    for (size_t i = 0; i < coded.count; ++i)
        if (coded.tables[i] != Table::Count) most = std::max(most, RowCount(coded.tables[i]));
    // The tag takes bits away from the row number. With two tag bits 14 remain, so a column turns
    // long once its largest table has 0x4000 rows.
    return sizeOf(most >= 0x10000U >> coded.tagBits);
}

uint32_t Metadata::Get(Table table, uint32_t row, size_t column) const {
    const Layout& layout = layouts[size_t(table)];
    // Refusing row 0 also keeps row - 1 below from wrapping.
    if (row == 0 || row > layout.rowCount) throw DamagedAssembly();
    const char* place = layout.rows.data() + size_t(row - 1) * layout.rowSize + layout.columnStarts[column];
    uint32_t value = uint8_t(place[0]) | uint32_t(uint8_t(place[1])) << 8;
    if (layout.isLongColumn[column]) value |= uint32_t(uint8_t(place[2])) << 16 | uint32_t(uint8_t(place[3])) << 24;
    return value;
}

// Row 0 passes as "none", so callers that need a row must test for it. Count is refused first,
// since it has no layout to look up.
Token Metadata::Check(Token token) const {
    if (token.table == Table::Count || token.row > RowCount(token.table)) throw DamagedAssembly();
    return token;
}

// With TypeDefOrRef the value 13 has 1 in its two lowest bits and 3 above them, which is row 3 of
// TypeRef.
Token Metadata::Decode(uint8_t column, uint32_t value) const {
    if (column < Number2) return Check({Table(column), value});
    const CodedTables& coded = TablesOf(column);
    uint32_t tag = value & ((1U << coded.tagBits) - 1);
    if (tag >= coded.count) throw DamagedAssembly();
    return Check({coded.tables[tag], value >> coded.tagBits});
}

Token Metadata::GetToken(Table table, uint32_t row, size_t column) const {
    return Decode(Schema[size_t(table)][column], Get(table, row, column));
}

// If row 1 holds 1 and row 2 holds 4, row 1 owns rows 1 to 3 and the result is {1, 4}. The last
// row owns all up to the end. Two equal numbers make an empty range, and for that the first may
// lie one past the last row.
std::pair<uint32_t, uint32_t> Metadata::GetRange(Table table, uint32_t row, size_t column) const {
    uint32_t end = RowCount(Table(Schema[size_t(table)][column])) + 1;
    uint32_t first = Get(table, row, column);
    uint32_t next = row < RowCount(table) ? Get(table, row + 1, column) : end;
    if (first == 0 || first > next || next > end) throw DamagedAssembly();
    return {first, next};
}

Token Metadata::ReadTypeToken(ByteReader& signature) const {
    Token token = Decode(TypeDefOrRef, signature.Compressed());
    if (token.row == 0) throw DamagedAssembly();
    return token;
}

// Offset 0 is the empty name even where there is no name stream. A name without a closing zero
// runs to the end of the stream.
std::string_view Metadata::NameAt(uint32_t offset) const {
    if (offset >= names.size()) {
        if (offset == 0) return {};
        throw DamagedAssembly();
    }
    std::string_view rest = names.substr(offset);
    return rest.substr(0, rest.find('\0'));
}

// The reader ends with the blob, so a damaged signature cannot run on into the next one. Offset 0
// gives an empty reader without a look at the stream.
ByteReader Metadata::BlobAt(uint32_t offset) const {
    if (offset == 0) return ByteReader({});
    ByteReader reader(blobs);
    reader.Skip(offset);
    uint32_t size = reader.Compressed();
    return ByteReader(reader.Take(size));
}

}  // namespace veltramond::languages::dotnet
