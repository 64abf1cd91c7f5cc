#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// Digits and "-$:/.+" between two of the letters A to D.
class CodabarSymbology : public LinearBarCodeSymbology {
    CLASS(CodabarSymbology, LinearBarCodeSymbology)
public:
    /// Whether the letters at both ends are shown below their bars.
    PROPERTY(bool, AreStartStopCharactersVisible)

    std::u16string DisplayName() const override { return u"Codabar"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    bool HasWideBars() const override { return true; }
    Symbol Encode(const std::u16string& value) const override;
};

}  // namespace veltramond::barcodes
