#pragma once

#include "veltramond/barcodes/qr/module_grid.h"
#include "veltramond/barcodes/qr/qr_types.h"

#include <optional>
#include <span>

namespace veltramond::barcodes {

/// Turns codewords into the squares of a symbol. Data are masked, since large areas and what looks like a finder pattern
/// confuse scanners: without a mask, the one of eight is taken that gives the least of these.
ModuleGrid BuildQrMatrix(std::span<const uint8_t> codewords, QrVersion version, QrErrorCorrectionLevel level,
                         std::optional<int> mask);

/// How much there is in a symbol that confuses scanners.
int CalculateMaskPenalty(const ModuleGrid& symbol);

}  // namespace veltramond::barcodes
