#pragma once

#include <cstdint>
#include <stdexcept>
#include <string_view>

namespace veltramond::languages::dotnet {

/// An assembly file says what cannot be. Nobody outside the readers of such files sees it.
class DamagedAssembly final : public std::runtime_error {
public:
    DamagedAssembly() : runtime_error("damaged assembly") {}
};

/// Reads numbers, lowest byte first, and never beyond the end.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : bytes(bytes) {}

    size_t BytesLeft() const { return bytes.size(); }

    std::string_view Take(size_t count) {
        if (count > bytes.size()) throw DamagedAssembly();
        std::string_view taken = bytes.substr(0, count);
        bytes.remove_prefix(count);
        return taken;
    }
    void Skip(size_t count) { Take(count); }

    uint8_t Byte() { return uint8_t(Take(1)[0]); }
    uint16_t Short() { return uint16_t(Number(2)); }
    uint32_t Int() { return uint32_t(Number(4)); }
    uint64_t Long() { return Number(8); }
    /// A number of one, two or four bytes, as signatures have them.
    uint32_t Compressed() {
        uint32_t first = Byte();
        if (first < 0x80) return first;
        if (first < 0xC0) return (first & 0x3F) << 8 | Byte();
        if (first >= 0xE0) throw DamagedAssembly();
        uint32_t number = first & 0x1F;
        for (int i = 0; i < 3; ++i) number = number << 8 | Byte();
        return number;
    }

private:
    uint64_t Number(size_t size) {
        std::string_view taken = Take(size);
        uint64_t number = 0;
        for (size_t i = size; i-- > 0;) number = number << 8 | uint8_t(taken[i]);
        return number;
    }

    std::string_view bytes;
};

}  // namespace veltramond::languages::dotnet
