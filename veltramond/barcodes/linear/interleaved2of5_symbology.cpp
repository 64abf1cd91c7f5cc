/*
 * Turns digits into bar data pair by pair, weaving five bars and five spaces together, between a
 * start of four narrow elements and an end that begins with a wide bar.
 */
#include "veltramond/barcodes/linear/interleaved2of5_symbology.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(Interleaved2of5Symbology, IsChecksumEnabled, false, Affects::Nothing,
                &Interleaved2of5Symbology::UpdateBarData)

constexpr std::string_view DigitWidths[] = {"11221", "21112", "12112", "22111", "11212",
                                            "21211", "12211", "11122", "21121", "12121"};

void Interleaved2of5Symbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    SetValue(u"123456789");
    SetBarWidthRatio(2.5);
}

std::optional<std::u16string> Interleaved2of5Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseOthers(value, Digits);
}

Interleaved2of5Symbology::Symbol Interleaved2of5Symbology::Encode(const std::u16string& value) const {
    bool hasChecksum = IsChecksumEnabled();
    // The check digit counts for the parity: "123" becomes "0123" without it, but stays "123" and
    // gains a 6 with it.
    bool isOdd = (value.size() + (hasChecksum ? 1 : 0)) % 2 == 1;
    std::u16string digits = (isOdd ? u"0" : u"") + value;
    // The shown text is copied here, before the check digit joins, so that digit has bars but no
    // text.
    Symbol symbol{Elements("1111"), digits};
    if (hasChecksum) digits += CheckDigitOf(digits);
    for (size_t i = 0; i < digits.size(); i += 2) {
        std::string widths;
        for (size_t k = 0; k < 5; ++k) {
            widths += DigitWidths[digits[i] - u'0'][k];
            widths += DigitWidths[digits[i + 1] - u'0'][k];
        }
        // Each digit has its half of the bars.
        std::u16string elements = Elements(widths);
        AppendCharacter(symbol.barData, Character::Encoded, elements.substr(0, 5));
        AppendCharacter(symbol.barData, Character::Encoded, elements.substr(5));
    }
    symbol.barData += Elements("211");
    return symbol;
}

}  // namespace veltramond::barcodes
