/*
 * Draws codewords into the square symbol. FunctionPatterns sets the fixed squares and marks them
 * as reserved, and DataPlaces lists the free ones in the order in which bits fill them.
 * BuildQrMatrix copies the fixed squares for each mask, writes the masked bits and the format,
 * and, unless a mask is given, keeps the symbol with the lowest penalty. The reserved squares must
 * be complete before DataPlaces is called, or data would overwrite patterns.
 */
#include "veltramond/barcodes/qr/qr_matrix.h"

#include "veltramond/barcodes/qr/qr_tables.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace veltramond::barcodes {
namespace {

constexpr int FinderPatternSize = 7;
constexpr int TimingPatternLine = 6;
constexpr int MaskCount = 8;

using Place = ValueSet<int, int>;  // column and row

/// The symbol without its data, and which squares those must leave alone.
class FunctionPatterns {
public:
    explicit FunctionPatterns(QrVersion version)
        : size(QrTables::SizeOf(version)), symbol(size, size), reserved(size, size) {
        // The timing lines run across the whole symbol, so they come first and the finder patterns
        // then overwrite their ends.
        for (int i = 0; i < size; ++i) {
            Set(i, TimingPatternLine, i % 2 == 0);
            Set(TimingPatternLine, i, i % 2 == 0);
        }
        AddFinderPattern(0, 0);
        AddFinderPattern(size - FinderPatternSize, 0);
        AddFinderPattern(0, size - FinderPatternSize);
        AddAlignmentPatterns(QrTables::AlignmentPositions(version));
        // The format goes here later.
        for (int i = 0; i <= 8; ++i) {
            Reserve(i, 8);
            Reserve(8, i);
        }
        for (int i = size - 8; i < size; ++i) {
            Reserve(i, 8);
            Reserve(8, i);
        }
        // Always dark. AddFormat leaves out this one square between its two strips, so it keeps
        // its colour.
        Set(8, size - 8, true);
        if (version >= QrVersion::Version7) AddVersion(QrTables::VersionInformation(version));
    }

    const ModuleGrid& Symbol() const { return symbol; }

    /// Where data go, in their order: pairs of columns from the right, up and down in turn.
    std::vector<Place> DataPlaces() const {
        std::vector<Place> places;
        bool isUpward = true;
        for (int right = size - 1; right > 0; right -= 2, isUpward = !isUpward) {
            // The column of the timing pattern belongs to no pair. After columns 8 and 7 come 5
            // and 4, and the last pair is 1 and 0.
            if (right == TimingPatternLine) --right;
            for (int i = 0; i < size; ++i) {
                int y = isUpward ? size - 1 - i : i;
                // In each row the right square of the pair is filled before the left one.
                for (int x : {right, right - 1}) {
                    if (!reserved.IsDark(x, y)) places.emplace_back(x, y);
                }
            }
        }
        return places;
    }

private:
    void Reserve(int x, int y) { reserved.Set(x, y, true); }
    void Set(int x, int y, bool isDark) {
        symbol.Set(x, y, isDark);
        Reserve(x, y);
    }

    /// With the light squares around it, as far as they lie in the symbol.
    void AddFinderPattern(int left, int top) {
        for (int y = -1; y <= FinderPatternSize; ++y) {
            for (int x = -1; x <= FinderPatternSize; ++x) {
                if (left + x < 0 || left + x >= size || top + y < 0 || top + y >= size) continue;
                // Rings around the centre at (3, 3): 0 and 1 are the dark core, 2 is light, 3 is
                // the dark frame and 4 the light margin.
                int distance = std::max(std::abs(x - 3), std::abs(y - 3));
                Set(left + x, top + y, distance != 2 && distance != 4);
            }
        }
    }

    void AddAlignmentPatterns(const std::vector<int>& positions) {
        for (int x : positions) {
            for (int y : positions) {
                // Leaves out three corners, but not the lower right one. With positions 6 and 18,
                // only the pattern at (18, 18) is drawn.
                bool isAtStart = x == positions.front() || y == positions.front();
                bool isAtEnd = x == positions.back() || y == positions.back();
                if (isAtStart && (isAtEnd || x == y)) continue;  // a finder pattern lies there
                for (int i = -2; i <= 2; ++i) {
                    for (int k = -2; k <= 2; ++k) Set(x + i, y + k, std::max(std::abs(i), std::abs(k)) != 1);
                }
            }
        }
    }

    void AddVersion(int information) {
        for (int i = 0; i < 18; ++i) {
            bool isDark = (information >> i & 1) != 0;
            // The 18 bits fill a block three squares high and six wide above the lower left finder
            // pattern. The next line mirrors it beside the upper right one.
            Set(i / 3, size - 11 + i % 3, isDark);
            Set(size - 11 + i % 3, i / 3, isDark);
        }
    }

    int size;
    ModuleGrid symbol;
    ModuleGrid reserved;
};

bool IsInverted(int mask, int x, int y) {
    switch (mask) {
        case 0:
            return (x + y) % 2 == 0;
        case 1:
            return y % 2 == 0;
        case 2:
            return x % 3 == 0;
        case 3:
            return (x + y) % 3 == 0;
        case 4:
            return (y / 2 + x / 3) % 2 == 0;
        case 5:
            // Neither remainder can be negative, so the sum is 0 only where x * y is divisible by
            // 6.
            return x * y % 2 + x * y % 3 == 0;
        case 6:
            return (x * y % 2 + x * y % 3) % 2 == 0;
        default:
            return ((x + y) % 2 + x * y % 3) % 2 == 0;
    }
}

/// Twice, so that one may be damaged.
void AddFormat(ModuleGrid& symbol, int information) {
    int size = symbol.Columns();
    for (int i = 0; i < 15; ++i) {
        bool isDark = (information >> i & 1) != 0;
        // Around the first finder pattern, past the timing patterns
        if (i < 8) {
            // Bits 6 and 7 move down by one to pass the timing row. Bit 8 goes to column 7 for the
            // same reason, and bits 9 to 14 to columns 5 to 0.
            symbol.Set(8, i < 6 ? i : i + 1, isDark);
        } else {
            symbol.Set(i == 8 ? 7 : 14 - i, 8, isDark);
        }
        // Beside the other two
        if (i < 8) {
            symbol.Set(size - 1 - i, 8, isDark);
        } else {
            // Bits 8 to 14 fill the last seven rows, which leaves the dark square at size - 8
            // alone.
            symbol.Set(8, size - 15 + i, isDark);
        }
    }
}

/// What one row or column adds to the penalty: long runs, and what looks like a finder pattern beside light squares.
class LinePenalty {
public:
    void Add(bool isDark) {
        // The lowest bit of line is the square before. At the start there is none, hence the test
        // of length.
        runLength = (line & 1) == (isDark ? 1u : 0u) && length > 0 ? runLength + 1 : 1;
        // A run of 5 costs 3 and each further square 1, so a run of 7 costs 5.
        if (runLength == 5) penalty += 3;
        if (runLength > 5) ++penalty;
        line = line << 1 | (isDark ? 1u : 0u);
        // Pattern and light squares lie wholly in the symbol.
        if (++length < 11) return;
        constexpr uint32_t Pattern = 0b1011101;
        if ((line & 0x7FF) == Pattern) penalty += 40;
        // A pattern with light squares on both sides was already counted by the line above when it
        // ended, so it is not counted again here.
        if ((line & 0x7FF) == Pattern << 4 && (line & 0x7FFF) != Pattern << 4) penalty += 40;
    }
    int Penalty() const { return penalty; }

private:
    // Starts as all ones so that what lies before the edge does not pass for light squares in the
    // comparisons of Add.
    uint32_t line = ~0u;
    int length = 0;
    int runLength = 0;
    int penalty = 0;
};

}  // namespace

int CalculateMaskPenalty(const ModuleGrid& symbol) {
    int size = symbol.Columns();
    int penalty = 0;
    int darkCount = 0;
    for (int i = 0; i < size; ++i) {
        LinePenalty row, column;
        for (int k = 0; k < size; ++k) {
            // One pass scores row i and column i together by swapping the coordinates, which
            // requires a square symbol. Only the row adds to the dark count, so no square counts
            // twice.
            bool isDark = symbol.IsDark(k, i);
            row.Add(isDark);
            column.Add(symbol.IsDark(i, k));
            darkCount += isDark;
            if (i + 1 == size || k + 1 == size) continue;
            bool isBlock = symbol.IsDark(k + 1, i) == isDark && symbol.IsDark(k, i + 1) == isDark &&
                           symbol.IsDark(k + 1, i + 1) == isDark;
            // Blocks may overlap: an area of 3 by 3 squares in one colour holds four of them and
            // costs 12.
            if (isBlock) penalty += 3;
        }
        penalty += row.Penalty() + column.Penalty();
    }
    double percentage = 100.0 * darkCount / (size * size);
    // Each full 5 percent away from an even balance costs 10: 57 percent dark is 7 away, which
    // makes 10.
    return penalty + 10 * static_cast<int>(std::abs(50 - percentage) / 5);
}

ModuleGrid BuildQrMatrix(std::span<const uint8_t> codewords, QrVersion version, QrErrorCorrectionLevel level,
                         std::optional<int> givenMask) {
    FunctionPatterns patterns(version);
    auto places = patterns.DataPlaces();
    auto build = [&](int mask) {
        ModuleGrid symbol = patterns.Symbol();
        for (size_t i = 0; i < places.size(); ++i) {
            auto [x, y] = places[i];
            // Bit 13 is in codeword 1, shifted down by 2. Places beyond the last codeword get a 0,
            // which is masked like the others.
            bool bit = i / 8 < codewords.size() && (codewords[i / 8] >> (7 - i % 8) & 1) != 0;
            symbol.Set(x, y, bit != IsInverted(mask, x, y));
        }
        // Comes before the penalty is computed, since the format differs with the mask and counts
        // in the score.
        AddFormat(symbol, QrTables::FormatInformation(level, mask));
        return symbol;
    };
    // A mask out of range is moved to the nearest valid one, so 9 becomes 7.
    if (givenMask) return build(std::clamp(*givenMask, 0, MaskCount - 1));

    ModuleGrid best = build(0);
    int lowest = CalculateMaskPenalty(best);
    for (int mask = 1; mask < MaskCount; ++mask) {
        ModuleGrid symbol = build(mask);
        int penalty = CalculateMaskPenalty(symbol);
        // When penalties are equal, the mask with the lower number stays.
        if (penalty >= lowest) continue;
        lowest = penalty;
        best = std::move(symbol);
    }
    return best;
}

}  // namespace veltramond::barcodes
