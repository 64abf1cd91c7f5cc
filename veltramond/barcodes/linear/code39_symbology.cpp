/*
 * Turns text into Code 39 bars between two asterisk symbols, with a check character if wanted.
 * Encode asks PreprocessCharacter for the one or two symbols of each character, so the extended
 * class can reuse it and supply just its own pairs. A position in Characters is both the index
 * into Widths and the value in the checksum, so the order of the tables matters twice. Encode does
 * not check its lookups and relies on ValidateValue.
 */
#include "veltramond/barcodes/linear/code39_symbology.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(Code39Symbology, AreStartStopCharactersVisible, false, Affects::Nothing, &Code39Symbology::UpdateBarData)
DEFINE_PROPERTY(Code39Symbology, IsChecksumEnabled, false, Affects::Nothing, &Code39Symbology::UpdateBarData)

namespace {

/// By their values in the checksum, then the one that begins and ends each symbol.
constexpr std::u16string_view Characters = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-. $/+%*";
// These are the 43 characters before the asterisk. The number limits what a value may hold,
// divides the checksum and, as an index, finds the asterisk itself.
constexpr size_t EncodableCount = Characters.size() - 1;
constexpr std::string_view Widths[] = {
    "111221211", "211211112", "112211112", "212211111", "111221112", "211221111", "112221111", "111211212", "211211211",
    "112211211", "211112112", "112112112", "212112111", "111122112", "211122111", "112122111", "111112212", "211112211",
    "112112211", "111122211", "211111122", "112111122", "212111121", "111121122", "211121121", "112121121", "111111222",
    "211111221", "112111221", "111121221", "221111112", "122111112", "222111111", "121121112", "221121111", "122121111",
    "121111212", "221111211", "122111211", "121212111", "121211121", "121112121", "111212121", "121121211",
};

}  // namespace

void Code39Symbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    SetValue(u"123456789");
}

std::optional<std::u16string> Code39Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseOthers(value, Characters.substr(0, EncodableCount));
}

Code39Symbology::Symbol Code39Symbology::Encode(const std::u16string& value) const {
    bool areEndsShown = AreStartStopCharactersVisible();
    const char16_t gap = GetInstructionChar(Instruction::White1);
    Symbol symbol;
    auto appendEnd = [&] {
        AppendCharacter(symbol.barData, areEndsShown ? Character::Encoded : Character::Control,
                        Elements(Widths[EncodableCount]));
    };

    appendEnd();
    size_t checksum = 0;
    for (char16_t character : value) {
        std::u16string elements;
        for (char16_t part : PreprocessCharacter(character)) {
            size_t index = Characters.find(part);
            checksum += index;
            // A pair stands for one character of the text, so the gap between its halves goes into
            // the elements and both are appended as one.
            if (!elements.empty()) elements += gap;
            elements += Elements(Widths[index]);
        }
        symbol.barData += gap;
        AppendCharacter(symbol.barData, Character::Encoded, elements);
    }
    if (IsChecksumEnabled()) {
        symbol.barData += gap;
        // The sum has no weights: "123456789" gives 45, and 45 % 43 picks the character '2'. It is
        // a Control character because displayValue does not contain it.
        AppendCharacter(symbol.barData, Character::Control, Elements(Widths[checksum % EncodableCount]));
    }
    symbol.barData += gap;
    appendEnd();
    symbol.displayValue = areEndsShown ? u"*" + value + u"*" : value;
    return symbol;
}

// --- Extended

std::optional<std::u16string> Code39ExtendedSymbology::ValidateValue(const std::u16string& value) const {
    return RefuseBeyond(value, 127);
}

std::u16string Code39ExtendedSymbology::ExtendedCharacter(char16_t character) {
    /// Runs of characters that begin with the same sign, with letters in alphabetical order.
    struct Run {
        char16_t first;
        char16_t sign;  // none for what stands for itself
        char16_t letter;
    };
    static constexpr Run Runs[] = {
        {0, u'%', u'U'},    {1, u'$', u'A'},    {27, u'%', u'A'},   {u' ', 0, 0},       {u'!', u'/', u'A'}, {u'-', 0, 0},
        {u'/', u'/', u'O'}, {u'0', 0, 0},       {u':', u'/', u'Z'}, {u';', u'%', u'F'}, {u'@', u'%', u'V'}, {u'A', 0, 0},
        {u'[', u'%', u'K'}, {u'`', u'%', u'W'}, {u'a', u'+', u'A'}, {u'{', u'%', u'P'},
    };
    // The search goes back from the last run to the one that holds the character. The runs must
    // therefore ascend by their first character, and the one at 0 ends the search.
    const Run* run = std::end(Runs) - 1;
    while (run->first > character) --run;
    if (!run->sign) return std::u16string(1, character);
    // A tab, 9, lies 8 places into the run that begins at 1, which gives "$I".
    return {run->sign, static_cast<char16_t>(run->letter + character - run->first)};
}

}  // namespace veltramond::barcodes
