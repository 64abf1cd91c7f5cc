/*
 * Keeps the grid in step with the text and the settings. A change of either runs UpdateGridData,
 * which encodes the text, adds error correction, builds the matrix and then sets the quiet zone.
 * When a setting makes encoding fail, OnSettingChanged either restores the former setting or
 * clears the symbol.
 */
#include "veltramond/barcodes/qr/qr_code_symbology.h"

#include "veltramond/barcodes/qr/qr_codewords.h"
#include "veltramond/barcodes/qr/qr_matrix.h"
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(QrCodeSymbology, AllowLowercase, false, Affects::Nothing, &QrCodeSymbology::OnSettingChanged)
DEFINE_PROPERTY(QrCodeSymbology, EncodingMode, std::nullopt, Affects::Nothing, &QrCodeSymbology::OnSettingChanged)
DEFINE_PROPERTY(QrCodeSymbology, ErrorCorrectionLevel, QrErrorCorrectionLevel::L, Affects::Nothing,
                &QrCodeSymbology::OnSettingChanged)
DEFINE_PROPERTY(QrCodeSymbology, MaskIndex, std::nullopt, Affects::Nothing, &QrCodeSymbology::OnSettingChanged)
DEFINE_PROPERTY(QrCodeSymbology, Version, std::nullopt, Affects::Nothing, &QrCodeSymbology::OnSettingChanged)

void QrCodeSymbology::OnConstructed() {
    Grid2DBarCodeSymbology::OnConstructed();
    SetValue(u"");
}

void QrCodeSymbology::OnPropertyChanged(const platform::PropertyChange& change) {
    Grid2DBarCodeSymbology::OnPropertyChanged(change);
    // The squares stay the same when their size changes, so only the quiet zone is computed again.
    if (change.property == CellSizeProperty()) UpdateQuietZone();
}

void QrCodeSymbology::OnSettingChanged(const platform::PropertyChange& change) {
    try {
        UpdateGridData();
    } catch (const base::Exception& exception) {
        // UpdateGridData replaces the grid only after encoding has succeeded, so a grid that is
        // there still matches the old setting.
        if (GridData() && !GetBindingExpression(change.property)) {
            // The symbol is still that of the former setting.
            SetValue(change.property, change.oldValue);
            throw;
        }
        // Nobody stands behind a binding to catch this. It goes on, and the text is shown again once it fits.
        base::Log(exception.Message());
        SetGridData(std::nullopt);
    }
}

void QrCodeSymbology::OnValueChanged(const std::optional<std::u16string>&, const std::optional<std::u16string>&) {
    UpdateGridData();
}

void QrCodeSymbology::CheckValue(const std::u16string& value) const {
    // The result is dropped; what counts is that text which does not fit the current settings
    // throws.
    Encode(value);
}

QrCodewords QrCodeSymbology::Encode(const std::u16string& value) const {
    // Capital letters allow the alphanumeric mode: "abc" takes 24 bits of data as bytes, but "ABC"
    // only 11 + 6 = 17.
    return QrCodewords::Encode(AllowLowercase() ? value : base::ToUpper(value), ErrorCorrectionLevel(), EncodingMode(),
                               Version());
}

void QrCodeSymbology::UpdateGridData() {
    auto value = Value();
    if (!value) return SetGridData(std::nullopt);
    // Has to come before SetGridData, because it may throw and the old grid must survive that.
    QrCodewords codewords = Encode(*value);
    auto level = ErrorCorrectionLevel();
    // Takes the version from the codewords, since the Version property may be unset.
    SetGridData(BuildQrMatrix(codewords.Protect(level), codewords.version, level, MaskIndex()));
    UpdateQuietZone();
}

void QrCodeSymbology::UpdateQuietZone() {
    constexpr double Cells = 4;
    // With a CellSize of 5 the zone is 20 wide on each side.
    ChangeValue(QuietZoneThicknessProperty(), platform::Thickness(Cells * CellSize()));
}

}  // namespace veltramond::barcodes
