/*
 * Turns a text such as "A123B" into Codabar bars and the text to show with them. ValidateValue
 * settles which texts have a symbol, and Encode relies on that, since it looks up each character
 * without a check for a missing one. Characters and Widths are tied by position, so neither can be
 * reordered alone.
 */
#include "veltramond/barcodes/linear/codabar_symbology.h"

namespace veltramond::barcodes {

DEFINE_PROPERTY(CodabarSymbology, AreStartStopCharactersVisible, false, Affects::Nothing, &CodabarSymbology::UpdateBarData)

namespace {

constexpr std::u16string_view Ends = u"ABCD";
constexpr std::u16string_view Contents = u"0123456789-$:/.+";
constexpr std::u16string_view Characters = u"0123456789-$:/.+ABCD";
constexpr std::string_view Widths[] = {
    "1111122", "1111221", "1112112", "2211111", "1121121", "2111121", "1211112", "1211211", "1221111", "2112111",
    "1112211", "1122111", "2111212", "2121112", "2121211", "1121212", "1122121", "1212112", "1112122", "1112221",
};

}  // namespace

void CodabarSymbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    SetValue(u"A123456789B");
}

std::optional<std::u16string> CodabarSymbology::ValidateValue(const std::u16string& value) const {
    if (value.size() < 3) return u"Codabar values must be more than 2 characters in length.";
    if (Ends.find(value.front()) == Ends.npos) return Refuse(value, u"it does not start with an 'A', 'B', 'C' or 'D'");
    if (Ends.find(value.back()) == Ends.npos) return Refuse(value, u"it does not end with an 'A', 'B', 'C' or 'D'");
    // The search starts behind the first letter and should stop at the last one, which is no
    // content character either. For "A1B2C" it stops at 2 instead of 4, so the inner B is refused.
    size_t other = value.find_first_not_of(Contents, 1);
    if (other == value.size() - 1) return std::nullopt;
    return RefuseCharacter(value, other, u" within the content of the value");
}

CodabarSymbology::Symbol CodabarSymbology::Encode(const std::u16string& value) const {
    bool areEndsShown = AreStartStopCharactersVisible();
    Symbol symbol;
    for (size_t i = 0; i < value.size(); ++i) {
        bool isEnd = i == 0 || i + 1 == value.size();
        if (i > 0) symbol.barData += GetInstructionChar(Instruction::White1);
        AppendCharacter(symbol.barData, isEnd && !areEndsShown ? Character::Control : Character::Encoded,
                        Elements(Widths[Characters.find(value[i])]));
    }
    // One character goes from each end, so that one shown character is left for each Encoded one:
    // "A123B" shows "123".
    symbol.displayValue = areEndsShown ? value : value.substr(1, value.size() - 2);
    return symbol;
}

}  // namespace veltramond::barcodes
