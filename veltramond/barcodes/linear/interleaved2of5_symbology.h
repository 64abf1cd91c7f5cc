#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// Pairs of digits, the first in the bars and the second in the spaces between them. An odd number gets a zero in front.
class Interleaved2of5Symbology : public LinearBarCodeSymbology {
    CLASS(Interleaved2of5Symbology, LinearBarCodeSymbology)
public:
    PROPERTY(bool, IsChecksumEnabled)

    std::u16string DisplayName() const override { return u"Interleaved 2 of 5"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    bool HasWideBars() const override { return true; }
    Symbol Encode(const std::u16string& value) const override;
};

}  // namespace veltramond::barcodes
