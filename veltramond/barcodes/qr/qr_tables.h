#pragma once

#include "veltramond/barcodes/qr/qr_types.h"

#include <cstdint>
#include <vector>

namespace veltramond::barcodes {

/// What the standard fixes for each version and error-correction level.
struct QrTables {
    /// Blocks of equal length. Where there are two kinds, the shorter ones come first.
    struct Blocks {
        int count;
        int dataCodewords;
        int errorCorrectionCodewords;
    };

    static int NumberOf(QrVersion version) { return static_cast<int>(version) + 1; }
    /// Modules a side.
    static int SizeOf(QrVersion version) { return 17 + 4 * NumberOf(version); }
    /// The rows, and likewise the columns, in which alignment patterns have their centres.
    static std::vector<int> AlignmentPositions(QrVersion version);
    static std::vector<Blocks> BlocksOf(QrVersion version, QrErrorCorrectionLevel level);
    static int DataBits(QrVersion version, QrErrorCorrectionLevel level);
    /// 15 bits, which tell a scanner the level and the mask.
    static int FormatInformation(QrErrorCorrectionLevel level, int mask);
    /// 18 bits, from version 7 on.
    static int VersionInformation(QrVersion version);
};

}  // namespace veltramond::barcodes
