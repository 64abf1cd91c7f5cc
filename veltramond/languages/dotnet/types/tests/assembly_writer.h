/*
 * Builds the bytes of a small .NET assembly in memory, so that tests can read it back. Name and
 * Blob add to the heaps and answer offsets, Row adds to a table and answers a row number, and
 * these numbers serve as cells of other rows. Finish puts heaps and tables behind a metadata root,
 * and Wrap puts that into a program file with one section. Sizes and addresses are worked out by
 * hand, so they have to change with whatever is appended.
 */
#pragma once

#include "veltramond/languages/dotnet/types/binary/metadata.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

/// Makes small assembly files, row by row:
///
///     writer.Row(Table::TypeRef, {ScopeOf(Table::AssemblyRef, 1), writer.Name("Object"), writer.Name("System")});
class AssemblyWriter {
public:
    struct Cell {
        // Not explicit, so a bare number in a row becomes a column of two bytes. That is enough
        // for offsets while the heaps stay below 65,536 bytes.
        Cell(uint32_t value, size_t size = 2) : value(value), size(size) {}
        uint32_t value;
        size_t size;
    };
    /// A column of four bytes.
    static Cell Long(uint32_t value) { return {value, 4}; }

    uint32_t Name(std::string_view text) {
        // The heap begins with one zero byte, so the first name gets offset 1; after "Object" the
        // next gets 8. Equal names are stored twice.
        auto offset = uint32_t(names.size());
        names.append(text).push_back('\0');
        return offset;
    }
    uint32_t Blob(std::string_view bytes) {
        auto offset = uint32_t(blobs.size());
        // The length takes one byte, a form that the format allows only up to 127 bytes.
        blobs.push_back(char(bytes.size()));
        blobs.append(bytes);
        return offset;
    }
    /// Answers its number.
    uint32_t Row(Table table, std::initializer_list<Cell> cells) {
        // The cells have to follow the table's columns in order and width; nothing here checks
        // them.
        for (const Cell& cell : cells) Append(rows[size_t(table)], cell.value, cell.size);
        return ++counts[size_t(table)];
    }

    std::string Finish() const {
        std::string tables(6, '\0');
        Append(tables, 0, 2);
        uint64_t present = 0;
        // Bit i says that table i has rows, so the enumeration must number tables as the format
        // does. The cast comes before the shift because tables go beyond bit 31.
        for (size_t i = 0; i < counts.size(); ++i) present |= uint64_t(counts[i] > 0) << i;
        Append(tables, present, 8);
        Append(tables, 0, 8);
        for (uint32_t count : counts)
            if (count > 0) Append(tables, count, 4);
        for (const std::string& bytes : rows) tables += bytes;

        std::string root, streams;
        Append(root, 0x424A5342, 4);
        Append(root, 0, 8);
        Append(root, 4, 4);
        root += "v4.0";
        Append(root, 0, 2);
        Append(root, 3, 2);
        const std::pair<std::string, const std::string&> heaps[] = {{"#~", tables}, {"#Strings", names}, {"#Blob", blobs}};
        // Streams begin after all headers: 24 bytes so far, 8 for each of three headers, and the
        // padded names with 4, 12 and 8 bytes, which makes 72.
        size_t start = root.size() + 3 * 8 + 4 + 12 + 8;
        for (const auto& [name, bytes] : heaps) {
            Append(root, start + streams.size(), 4);
            Append(root, bytes.size(), 4);
            // Adds one to four zeros, so a name always has an end: "#~" gets two, "#Strings" four.
            root += name + std::string(4 - name.size() % 4, '\0');
            streams += bytes;
        }
        return Wrap(root + streams);
    }

private:
    // Lowest byte first: 0x14C in two bytes becomes 4C 01.
    static void Append(std::string& bytes, uint64_t value, size_t size) {
        for (size_t i = 0; i < size; ++i, value >>= 8) bytes.push_back(char(value));
    }

    /// The metadata as the only section of a program file.
    static std::string Wrap(const std::string& metadata) {
        constexpr uint32_t Address = 0x1000, HeaderSize = 64 + 4 + 20 + 224 + 40, RuntimeSize = 16;
        std::string file = "MZ" + std::string(58, '\0');
        Append(file, 64, 4);
        file += std::string("PE\0\0", 4);
        Append(file, 0x14C, 2);
        Append(file, 1, 2);
        Append(file, 0, 12);
        Append(file, 224, 2);
        Append(file, 0, 2);
        std::string optional;
        Append(optional, 0x10B, 2);
        // Leads to the fifteenth data directory, the one for the .NET header, which here starts
        // the section.
        optional.resize(96 + 14 * 8);
        Append(optional, Address, 4);
        optional.resize(224);
        file += optional + std::string(8, '\0');
        // Size and address in memory, then size and place in the file. HeaderSize is 352, exactly
        // what precedes the section.
        for (uint32_t value :
             {uint32_t(metadata.size()) + RuntimeSize, Address, uint32_t(metadata.size()) + RuntimeSize, HeaderSize})
            Append(file, value, 4);
        file += std::string(16, '\0');
        Append(file, 0, 8);
        Append(file, Address + RuntimeSize, 4);
        Append(file, metadata.size(), 4);
        return file + metadata;
    }

    std::string names = std::string(1, '\0');
    std::string blobs = std::string(1, '\0');
    std::array<std::string, size_t(Table::Count)> rows;
    std::array<uint32_t, size_t(Table::Count)> counts{};
};

}  // namespace veltramond::languages::dotnet
