#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// Capital letters, digits and "-. $/+%".
class Code39Symbology : public LinearBarCodeSymbology {
    CLASS(Code39Symbology, LinearBarCodeSymbology)
public:
    /// Whether the asterisks at both ends are shown below their bars.
    PROPERTY(bool, AreStartStopCharactersVisible)
    PROPERTY(bool, IsChecksumEnabled)

    std::u16string DisplayName() const override { return u"Code 39"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    bool HasWideBars() const override { return true; }
    Symbol Encode(const std::u16string& value) const override;

    /// The characters of Code 39 that stand for one of the value.
    virtual std::u16string PreprocessCharacter(char16_t character) const { return std::u16string(1, character); }
};

/// All of ASCII, in pairs of characters where Code 39 has no single one.
class Code39ExtendedSymbology : public Code39Symbology {
    CLASS(Code39ExtendedSymbology, Code39Symbology)
public:
    std::u16string DisplayName() const override { return u"Code 39 Extended"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

    /// The pair, or the character itself.
    static std::u16string ExtendedCharacter(char16_t character);

protected:
    std::u16string PreprocessCharacter(char16_t character) const override { return ExtendedCharacter(character); }
};

}  // namespace veltramond::barcodes
