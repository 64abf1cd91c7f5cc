#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// Capital letters, digits and "-. $/+%", always with two check characters.
class Code93Symbology : public LinearBarCodeSymbology {
    CLASS(Code93Symbology, LinearBarCodeSymbology)
public:
    /// Whether asterisks are shown below the bars at both ends.
    PROPERTY(bool, AreStartStopCharactersVisible)

    std::u16string DisplayName() const override { return u"Code 93"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;

    /// The characters of Code 93 that stand for one of the value.
    virtual std::u16string PreprocessCharacter(char16_t character) const { return std::u16string(1, character); }
};

/// All of ASCII, in pairs of characters where Code 93 has no single one.
class Code93ExtendedSymbology : public Code93Symbology {
    CLASS(Code93ExtendedSymbology, Code93Symbology)
public:
    std::u16string DisplayName() const override { return u"Code 93 Extended"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    std::u16string PreprocessCharacter(char16_t character) const override;
};

}  // namespace veltramond::barcodes
