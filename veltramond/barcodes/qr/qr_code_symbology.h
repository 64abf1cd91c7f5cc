#pragma once

#include "veltramond/barcodes/qr/grid2d_bar_code_symbology.h"
#include "veltramond/barcodes/qr/qr_types.h"

namespace veltramond::barcodes {

struct QrCodewords;

/// Any text, in a square that scanners read even when it is damaged. The quiet zone is always four squares wide.
class QrCodeSymbology : public Grid2DBarCodeSymbology {
    CLASS(QrCodeSymbology, Grid2DBarCodeSymbology)
public:
    /// Otherwise the text is written in capital letters, which take less room.
    PROPERTY(bool, AllowLowercase)
    // What nobody sets is chosen so that the symbol is small and easy to read.
    PROPERTY(std::optional<QrEncodingMode>, EncodingMode)
    PROPERTY(QrErrorCorrectionLevel, ErrorCorrectionLevel)
    /// From 0 to 7.
    PROPERTY(std::optional<int>, MaskIndex)
    PROPERTY(std::optional<QrVersion>, Version)

    std::u16string DisplayName() const override { return u"QR Code"; }
    /// Every text is fine: whether it fits depends on the settings.
    std::optional<std::u16string> ValidateValue(const std::u16string&) const override { return std::nullopt; }

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void CheckValue(const std::u16string& value) const override;
    void OnValueChanged(const std::optional<std::u16string>& oldValue,
                        const std::optional<std::u16string>& newValue) override;

private:
    void OnSettingChanged(const platform::PropertyChange& change);
    QrCodewords Encode(const std::u16string& value) const;
    void UpdateGridData();
    void UpdateQuietZone();
};

}  // namespace veltramond::barcodes
