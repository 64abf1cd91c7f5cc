/*
 * Writes retail numbers as bar data: digits of four elements each between guards, with a check
 * digit that is added here or, for UPC-E, demanded in the value. Encode uses characters as indexes
 * without looking, so it needs values that ValidateValue accepts. Guards are control characters
 * and digits encoded ones, which lets the base class put text below the digits and leave the
 * guards long. EAN-8, EAN-13 and UPC-A share TwoHalves, while UPC-E has a single run of digits and
 * its own end.
 */
#include "veltramond/barcodes/linear/retail_symbologies.h"

#include "veltramond/base/number_text.h"

#include <algorithm>

namespace veltramond::barcodes {
namespace {

constexpr double LargeBarHeight = 68;
constexpr std::string_view EndGuard = "111";
constexpr std::string_view CenterGuard = "11111";

/// R begins with a bar, L with a space. G is R from right to left.
constexpr std::string_view DigitWidths[] = {"3211", "2221", "2122", "1411", "1132", "1231", "1114", "1312", "1213", "3112"};

/// How the first half is drawn, by the digit that it stands for.
constexpr std::string_view FirstHalfSets[] = {"LLLLLL", "LLGLGG", "LLGGLG", "LLGGGL", "LGLLGG",
                                              "LGGLLG", "LGGGLL", "LGLGLG", "LGLGGL", "LGGLGL"};

/// The UPC-A number without its check digit.
std::u16string Expand(std::u16string_view upcE) {
    // The last of the six digits says where the zeros go, and each case ends with ten digits:
    // 123456 becomes 1234500006, 123452 becomes 1220000345, 123453 becomes 1230000045 and 123454
    // becomes 1234000005. The number system in front makes eleven.
    std::u16string digits(upcE.substr(1, 6));
    char16_t rule = digits.back();
    digits.pop_back();
    if (rule <= u'2') {
        digits.insert(2, rule + std::u16string(u"0000"));
    } else if (rule == u'3') {
        digits.insert(3, u"00000");
    } else if (rule == u'4') {
        digits.insert(4, u"00000");
    } else {
        digits += u"0000";
        digits += rule;
    }
    return upcE.front() + digits;
}

}  // namespace

void RetailSymbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    // Guards have no text below in the styles set here, so they reach 5 into the text line, beyond
    // the digits.
    SetValueIntrusionOffset(5);
}

void RetailSymbology::AppendGuard(std::u16string& barData, std::string_view widths, bool beginsWithSpace) {
    AppendCharacter(barData, Character::Control, Elements(widths, beginsWithSpace));
}

void RetailSymbology::AppendDigits(std::u16string& barData, std::u16string_view digits, std::string_view sets) {
    for (size_t i = 0; i < digits.size(); ++i) {
        std::string widths(DigitWidths[digits[i] - u'0']);
        // Digit 0 is 3211 as L or R and 1123 as G. The sets need a letter for each digit.
        if (sets[i] == 'G') std::ranges::reverse(widths);
        AppendCharacter(barData, Character::Encoded, Elements(widths, sets[i] != 'R'));
    }
}

std::u16string RetailSymbology::TwoHalves(std::u16string_view digits, std::string_view setsOfFirstHalf) {
    std::u16string barData;
    size_t half = digits.size() / 2;
    AppendGuard(barData, EndGuard);
    AppendDigits(barData, digits.substr(0, half), setsOfFirstHalf);
    // The first half ends with a bar and the second begins with one, so this guard has a space at
    // both ends. Twelve digits make 3 + 42 + 5 + 42 + 3 = 95 modules.
    AppendGuard(barData, CenterGuard, true);
    AppendDigits(barData, digits.substr(half), std::string(half, 'R'));
    AppendGuard(barData, EndGuard);
    return barData;
}

std::optional<std::u16string> RetailSymbology::RefuseOtherLengths(const std::u16string& value, size_t length) const {
    if (value.size() == length) return RefuseOthers(value, Digits);
    // The length leaves out the check digit, so the message names one more; its "th" fits the 8,
    // 12 and 13 that occur here.
    auto numberOf = [](size_t number) { return base::ToText(static_cast<int64_t>(number)); };
    return Refuse(value, u"it is not " + numberOf(length) + u" characters in length") + u"  Note that the " +
           numberOf(length + 1) + u"th digit, the checksum, is automatically calculated.";
}

// --- EAN-8

void Ean8Symbology::OnConstructed() {
    RetailSymbology::OnConstructed();
    SetValue(u"1234567");
    SetValueDisplayStyle(LinearBarCodeValueDisplayStyle::CharactersAlignedWithBars);
}

std::optional<std::u16string> Ean8Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseOtherLengths(value, 7);
}

Ean8Symbology::Symbol Ean8Symbology::Encode(const std::u16string& value) const {
    std::u16string digits = value + CheckDigitOf(value);
    return {TwoHalves(digits, "LLLL"), digits};
}

// --- EAN-13

void Ean13Symbology::OnConstructed() {
    RetailSymbology::OnConstructed();
    SetValue(u"012345678901");
    SetBarHeight(LargeBarHeight);
    SetValueDisplayStyle(LinearBarCodeValueDisplayStyle::QuietZoneExtensionLeft);
}

std::optional<std::u16string> Ean13Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseOtherLengths(value, 12);
}

Ean13Symbology::Symbol Ean13Symbology::Encode(const std::u16string& value) const {
    std::u16string digits = value + CheckDigitOf(value);
    std::u16string barData;
    AppendCharacter(barData, Character::Encoded, {});  // the first digit has no bars
    // A first digit of 4 gives LGLLGG. With 0 all six are L, and the bars are those of UPC-A for
    // the other digits.
    barData += TwoHalves(std::u16string_view(digits).substr(1), FirstHalfSets[digits.front() - u'0']);
    return {std::move(barData), std::move(digits)};
}

// --- UPC-A

void UpcASymbology::OnConstructed() {
    RetailSymbology::OnConstructed();
    SetValue(u"01234567890");
    SetBarHeight(LargeBarHeight);
    SetValueDisplayStyle(LinearBarCodeValueDisplayStyle::QuietZoneExtension);
}

std::optional<std::u16string> UpcASymbology::ValidateValue(const std::u16string& value) const {
    return RefuseOtherLengths(value, 11);
}

UpcASymbology::Symbol UpcASymbology::Encode(const std::u16string& value) const {
    std::u16string digits = value + CheckDigitOf(value);
    return {TwoHalves(digits, FirstHalfSets[0]), digits};
}

// --- UPC-E

void UpcESymbology::OnConstructed() {
    RetailSymbology::OnConstructed();
    SetValue(u"01234565");
    SetValueDisplayStyle(LinearBarCodeValueDisplayStyle::QuietZoneExtension);
}

std::optional<std::u16string> UpcESymbology::ValidateValue(const std::u16string& value) const {
    // The length comes first, as front() and back() need a character; the digits are checked
    // before Expand and CheckDigitOf, which count on them.
    if (value.size() != 8) return Refuse(value, u"it is not 8 characters in length");
    if (value.front() != u'0' && value.front() != u'1') return Refuse(value, u"it does not start with a '0' or '1'");
    if (auto message = RefuseOthers(value, Digits)) return message;
    // The check digit belongs to the long number: 01234565 expands to 01234500006, whose sum of 45
    // asks for 5.
    char16_t checkDigit = CheckDigitOf(Expand(value));
    if (value.back() == checkDigit) return std::nullopt;
    return Refuse(value, std::u16string(u"its last digit, the checksum, is not '") + checkDigit + u"'");
}

UpcESymbology::Symbol UpcESymbology::Encode(const std::u16string& value) const {
    // The sets are those that EAN-13 has for its first digit, but for 0; the other number system exchanges them.
    size_t checkDigit = value.back() - u'0';
    // For 01234565 the check digit 5 gives LGGLLG, which the leading 0 turns into GLLGGL.
    std::string sets(checkDigit == 0 ? "LLLGGG" : FirstHalfSets[checkDigit]);
    if (value.front() == u'0') {
        for (char& set : sets) set = set == 'L' ? 'G' : 'L';
    }
    std::u16string barData;
    AppendGuard(barData, EndGuard);
    AppendDigits(barData, std::u16string_view(value).substr(1, 6), sets);
    // Begins with a space because the last digit ends with a bar. With no guard in the middle, the
    // text below forms one group.
    AppendGuard(barData, "111111", true);
    return {std::move(barData), value};
}

}  // namespace veltramond::barcodes
