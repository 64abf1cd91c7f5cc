#pragma once

#include "veltramond/barcodes/qr/qr_types.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::barcodes {

/// A text as a QR code holds it.
struct QrCodewords {
    QrVersion version;
    /// As many as the version has room for.
    std::vector<uint8_t> data;

    /// Without a mode the shortest one that has all characters is taken, and without a version the smallest. Text that does
    /// not fit is an InvalidOperationException, and a character that the mode lacks an ArgumentException.
    static QrCodewords Encode(const std::u16string& text, QrErrorCorrectionLevel level, std::optional<QrEncodingMode> mode,
                              std::optional<QrVersion> version);

    /// The data, then what repairs them, in the order in which they are drawn.
    std::vector<uint8_t> Protect(QrErrorCorrectionLevel level) const;
};

}  // namespace veltramond::barcodes
