#include "veltramond/barcodes/qr/qr_tables.h"

namespace veltramond::barcodes {
namespace {

constexpr int VersionCount = 40;

// By level and version
constexpr uint8_t ErrorCorrectionCodewords[][VersionCount] = {
    {7,  10, 15, 20, 26, 18, 20, 24, 30, 18, 20, 24, 26, 30, 22, 24, 28, 30, 28, 28,
     28, 28, 30, 30, 26, 28, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30},
    {10, 16, 26, 18, 24, 16, 18, 22, 22, 26, 30, 22, 22, 24, 24, 28, 28, 26, 26, 26,
     26, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28},
    {13, 22, 18, 26, 18, 24, 18, 22, 20, 24, 28, 26, 24, 20, 30, 24, 28, 28, 26, 30,
     28, 30, 30, 30, 30, 28, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30},
    {17, 28, 22, 16, 22, 28, 26, 26, 24, 28, 24, 28, 22, 24, 24, 30, 28, 28, 26, 28,
     30, 24, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30, 30},
};
constexpr uint8_t BlockCounts[][VersionCount] = {
    {1, 1, 1, 1,  1,  2,  2,  2,  2,  4,  4,  4,  4,  4,  6,  6,  6,  6,  7,  8,
     8, 9, 9, 10, 12, 12, 12, 13, 14, 15, 16, 17, 18, 19, 19, 20, 21, 22, 24, 25},
    {1,  1,  1,  2,  2,  4,  4,  4,  5,  5,  5,  8,  9,  9,  10, 10, 11, 13, 14, 16,
     17, 17, 18, 20, 21, 23, 25, 26, 28, 29, 31, 33, 35, 37, 38, 40, 43, 45, 47, 49},
    {1,  1,  2,  2,  4,  4,  6,  6,  8,  8,  8,  10, 12, 16, 12, 17, 16, 18, 21, 20,
     23, 23, 25, 27, 29, 34, 34, 35, 38, 40, 43, 45, 48, 51, 53, 56, 59, 62, 65, 68},
    {1,  1,  2,  4,  4,  4,  5,  6,  8,  8,  11, 11, 16, 16, 18, 16, 19, 21, 25, 25,
     25, 34, 30, 32, 35, 37, 40, 42, 45, 48, 51, 54, 57, 60, 63, 66, 70, 74, 77, 81},
};

/// What function patterns, format and version leave free, in whole codewords.
int AllCodewords(QrVersion version) {
    int number = QrTables::NumberOf(version);
    int modules = (16 * number + 128) * number + 64;
    if (number >= 2) {
        int positions = number / 7 + 2;
        modules -= (25 * positions - 10) * positions - 55;
    }
    if (number >= 7) modules -= 36;
    return modules / 8;
}

/// The data followed by the bits that protect it: the remainder of a division by the generator.
int Protect(int data, int generator, int addedBits) {
    int remainder = data;
    for (int i = 0; i < addedBits; ++i) remainder = (remainder << 1) ^ ((remainder >> (addedBits - 1)) * generator);
    return data << addedBits | remainder;
}

}  // namespace

std::vector<int> QrTables::AlignmentPositions(QrVersion version) {
    int number = NumberOf(version);
    if (number == 1) return {};
    int count = number / 7 + 2;
    int step = number == 32 ? 26 : (number * 4 + count * 2 + 1) / (count * 2 - 2) * 2;
    std::vector<int> positions(static_cast<size_t>(count));
    int position = SizeOf(version) - 7;
    for (size_t i = positions.size() - 1; i > 0; --i, position -= step) positions[i] = position;
    positions[0] = 6;
    return positions;
}

std::vector<QrTables::Blocks> QrTables::BlocksOf(QrVersion version, QrErrorCorrectionLevel level) {
    int count = BlockCounts[static_cast<int>(level)][static_cast<int>(version)];
    int protection = ErrorCorrectionCodewords[static_cast<int>(level)][static_cast<int>(version)];
    int all = AllCodewords(version);
    int shortData = all / count - protection;
    int longCount = all % count;
    std::vector<Blocks> blocks = {{count - longCount, shortData, protection}};
    if (longCount > 0) blocks.push_back({longCount, shortData + 1, protection});
    return blocks;
}

int QrTables::DataBits(QrVersion version, QrErrorCorrectionLevel level) {
    int codewords = 0;
    for (const auto& blocks : BlocksOf(version, level)) codewords += blocks.count * blocks.dataCodewords;
    return codewords * 8;
}

int QrTables::FormatInformation(QrErrorCorrectionLevel level, int mask) {
    constexpr int Levels[] = {1, 0, 3, 2};
    return Protect(Levels[static_cast<int>(level)] << 3 | mask, 0x537, 10) ^ 0x5412;
}

int QrTables::VersionInformation(QrVersion version) {
    return Protect(NumberOf(version), 0x1F25, 12);
}

}  // namespace veltramond::barcodes
