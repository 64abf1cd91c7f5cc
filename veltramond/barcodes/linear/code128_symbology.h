#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// All of ASCII in little room, least for digits, and the four function characters.
class Code128Symbology : public LinearBarCodeSymbology {
    CLASS(Code128Symbology, LinearBarCodeSymbology)
public:
    static constexpr char16_t Fnc1Char = 128;
    static constexpr char16_t Fnc2Char = 129;
    static constexpr char16_t Fnc3Char = 130;
    static constexpr char16_t Fnc4Char = 131;

    std::u16string DisplayName() const override { return u"Code 128"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;
};

}  // namespace veltramond::barcodes
