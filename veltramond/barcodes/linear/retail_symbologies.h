#pragma once

#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

namespace veltramond::barcodes {

/// What the codes of shops share: digits of seven modules between guards, and a check digit at the end.
class RetailSymbology : public LinearBarCodeSymbology {
    CLASS(RetailSymbology, LinearBarCodeSymbology)
protected:
    void OnConstructed() override;

    static void AppendGuard(std::u16string& barData, std::string_view widths, bool beginsWithSpace = false);
    /// One letter for each digit says how it is drawn: L, G or R.
    static void AppendDigits(std::u16string& barData, std::u16string_view digits, std::string_view sets);
    /// Two halves of the same length, with guards around them and between.
    static std::u16string TwoHalves(std::u16string_view digits, std::string_view setsOfFirstHalf);
    /// Refuses all but so many digits, after which the symbology adds another one.
    std::optional<std::u16string> RefuseOtherLengths(const std::u16string& value, size_t length) const;
};

/// Seven digits.
class Ean8Symbology : public RetailSymbology {
    CLASS(Ean8Symbology, RetailSymbology)
public:
    std::u16string DisplayName() const override { return u"EAN-8"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;
};

/// Twelve digits. The first one is not drawn: it says how the next six are.
class Ean13Symbology : public RetailSymbology {
    CLASS(Ean13Symbology, RetailSymbology)
public:
    std::u16string DisplayName() const override { return u"EAN-13"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;
};

/// Eleven digits.
class UpcASymbology : public RetailSymbology {
    CLASS(UpcASymbology, RetailSymbology)
public:
    std::u16string DisplayName() const override { return u"UPC-A"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;
};

/// A UPC-A number without some of its zeros: eight digits with the check digit, which says how the six before it are drawn.
class UpcESymbology : public RetailSymbology {
    CLASS(UpcESymbology, RetailSymbology)
public:
    std::u16string DisplayName() const override { return u"UPC-E"; }
    std::optional<std::u16string> ValidateValue(const std::u16string& value) const override;

protected:
    void OnConstructed() override;
    Symbol Encode(const std::u16string& value) const override;
};

}  // namespace veltramond::barcodes
