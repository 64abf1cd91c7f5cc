/*
 * Turns text into Code 93 bars: an asterisk, the characters, two check characters, another
 * asterisk and a closing bar. Encode gathers the values of the symbols as it writes them, since
 * the weights of both checksums count from the end. The extended class borrows the pairs of Code
 * 39 and replaces their signs by the four shift characters.
 */
#include "veltramond/barcodes/linear/code93_symbology.h"

#include "veltramond/barcodes/linear/code39_symbology.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(Code93Symbology, AreStartStopCharactersVisible, false, Affects::Nothing, &Code93Symbology::UpdateBarData)

namespace {

/// By their values in the checksums. After those that a value may hold come the four that shift the next one, here by the
/// numbers 0x80 to 0x83, and the one that begins and ends each symbol.
constexpr std::u16string_view Characters = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-. $/+%\u0080\u0081\u0082\u0083*";
constexpr size_t EncodableCount = 43;
// The shift characters count here too, so a check character can be one of them. As an index, the
// number finds the asterisk.
constexpr size_t ChecksumCount = 47;
constexpr std::string_view Widths[] = {
    "131112", "111213", "111312", "111411", "121113", "121212", "121311", "111114", "131211", "141111", "211113", "211212",
    "211311", "221112", "221211", "231111", "112113", "112212", "112311", "122112", "132111", "111123", "111222", "111321",
    "121122", "131121", "212112", "212211", "211122", "211221", "221121", "222111", "112122", "112221", "122121", "123111",
    "121131", "311112", "311211", "321111", "112131", "113121", "211131", "121221", "312111", "311121", "122211", "111141",
};

/// From the last value on, each counts once more than the one after it, up to a limit.
size_t ChecksumOf(const std::vector<size_t>& values, size_t highestWeight) {
    size_t sum = 0;
    // After the highest weight the count starts again at 1: with a limit of 20, the 21st value
    // from the end weighs 1.
    for (size_t i = 0; i < values.size(); ++i) sum += values[values.size() - 1 - i] * (i % highestWeight + 1);
    return sum % ChecksumCount;
}

}  // namespace

void Code93Symbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    SetValue(u"123456789");
}

std::optional<std::u16string> Code93Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseOthers(value, Characters.substr(0, EncodableCount));
}

Code93Symbology::Symbol Code93Symbology::Encode(const std::u16string& value) const {
    bool areEndsShown = AreStartStopCharactersVisible();
    const auto endKind = areEndsShown ? Character::Encoded : Character::Control;
    Symbol symbol;
    AppendCharacter(symbol.barData, endKind, Elements(Widths[ChecksumCount]));
    std::vector<size_t> values;
    for (char16_t character : value) {
        std::u16string elements;
        for (char16_t part : PreprocessCharacter(character)) {
            values.push_back(Characters.find(part));
            elements += Elements(Widths[values.back()]);
        }
        AppendCharacter(symbol.barData, Character::Encoded, elements);
    }
    for (size_t highestWeight : {20, 15}) {
        // The second checksum covers the first, so their order matters. For "123456789" the sums
        // are 165 and 234, which leave 24 and 46, the latter a shift character.
        values.push_back(ChecksumOf(values, highestWeight));
        AppendCharacter(symbol.barData, Character::Control, Elements(Widths[values.back()]));
    }
    AppendCharacter(symbol.barData, endKind, Elements(Widths[ChecksumCount]));
    // Each character ends with a space, and the last one needs a bar behind it to mark where it
    // ends.
    symbol.barData += GetInstructionChar(Instruction::Black1);
    symbol.displayValue = areEndsShown ? u"*" + value + u"*" : value;
    return symbol;
}

// --- Extended

std::optional<std::u16string> Code93ExtendedSymbology::ValidateValue(const std::u16string& value) const {
    return RefuseBeyond(value, 127);
}

std::u16string Code93ExtendedSymbology::PreprocessCharacter(char16_t character) const {
    constexpr std::u16string_view Signs = u"$%/+";
    std::u16string characters = Code39ExtendedSymbology::ExtendedCharacter(character);
    // The order of Signs must match that of the shift characters in Characters, at 43 to 46. So
    // 'a' comes as "+A" and leaves as 0x83 and 'A', with the values 46 and 10.
    if (characters.size() == 2) characters[0] = static_cast<char16_t>(0x80 + Signs.find(characters[0]));
    return characters;
}

}  // namespace veltramond::barcodes
