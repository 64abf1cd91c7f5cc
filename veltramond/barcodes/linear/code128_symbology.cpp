/*
 * Turns ASCII text and four function characters into Code 128 bars. Encode walks through the text,
 * picks a code set for what comes next, writes a start, switch or shift symbol where one is
 * needed, and then the character or digit pair. Each symbol passes through one counter that adds
 * it to the checksum, so symbols must be made in the order in which they stand. The check and stop
 * symbols close the row.
 */
#include "veltramond/barcodes/linear/code128_symbology.h"

#include <algorithm>

namespace veltramond::barcodes {
namespace {

// The index is the symbol's number. Six widths, bar and space in turn, add up to 11 modules; the
// stop symbol has a seventh for its closing bar, and 13 modules.
constexpr std::string_view Widths[] = {
    "212222", "222122", "222221", "121223", "121322", "131222", "122213", "122312", "132212", "221213", "221312",  "231212",
    "112232", "122132", "122231", "113222", "123122", "123221", "223211", "221132", "221231", "213212", "223112",  "312131",
    "311222", "321122", "321221", "312212", "322112", "322211", "212123", "212321", "232121", "111323", "131123",  "131321",
    "112313", "132113", "132311", "211313", "231113", "231311", "112133", "112331", "132131", "113123", "113321",  "133121",
    "313121", "211331", "231131", "213113", "213311", "213131", "311123", "311321", "331121", "312113", "312311",  "332111",
    "314111", "221411", "431111", "111224", "111422", "121124", "121421", "141122", "141221", "112214", "112412",  "122114",
    "122411", "142112", "142211", "241211", "221114", "413111", "241112", "134111", "111242", "121142", "121241",  "114212",
    "124112", "124211", "411212", "421112", "421211", "212141", "214121", "412121", "111143", "111341", "131141",  "114113",
    "114311", "411113", "411311", "113141", "114131", "311141", "411131", "211412", "211214", "211232", "2331112",
};

// Symbols that are no characters
constexpr int Shift = 98;
constexpr int Stop = 106;
constexpr int ChecksumCount = 103;

/// Capital letters with control characters, capital with small letters, or pairs of digits.
enum class CodeSet { A, B, C };

int StartOf(CodeSet set) {
    return 103 + static_cast<int>(set);
}
/// From another one.
int SwitchTo(CodeSet set) {
    return 101 - static_cast<int>(set);
}

/// The symbol of a character in the set A or B; none when it lacks the character.
std::optional<int> SymbolOf(char16_t character, CodeSet set) {
    switch (character) {
        case Code128Symbology::Fnc1Char:
            return 102;
        case Code128Symbology::Fnc2Char:
            return 97;
        case Code128Symbology::Fnc3Char:
            return 96;
        case Code128Symbology::Fnc4Char:
            // FNC4 takes the number that would switch to the set already in use: 101 in A, 100 in
            // B.
            return set == CodeSet::A ? 101 : 100;
        default:
            break;
    }
    if (character >= 128) return std::nullopt;
    if (character < 32) return set == CodeSet::A ? std::optional(character + 64) : std::nullopt;
    // Both sets give 'A', 65, the number 33, but 'a', 97, gets 65 in B and nothing in A.
    return set == CodeSet::B || character < 96 ? std::optional(character - 32) : std::nullopt;
}

int CountDigitPairs(std::u16string_view text) {
    constexpr std::u16string_view Digits = u"0123456789";
    // When all are digits the search gives npos, which the minimum turns into the length. An odd
    // digit is left over: "12345x" has 2 pairs.
    return static_cast<int>(std::min(text.find_first_not_of(Digits), text.size()) / 2);
}

/// The set of the two that holds more of the text's beginning.
CodeSet ChooseLetters(std::u16string_view text) {
    auto isLacking = [&](CodeSet set) { return [set](char16_t character) { return !SymbolOf(character, set); }; };
    auto endInA = std::ranges::find_if(text, isLacking(CodeSet::A));
    auto endInB = std::ranges::find_if(text, isLacking(CodeSet::B));
    // A tie goes to B. For 'A', a tab and 'b', B fails at the tab and A only at the 'b', so A is
    // taken.
    return endInA > endInB ? CodeSet::A : CodeSet::B;
}

}  // namespace

void Code128Symbology::OnConstructed() {
    LinearBarCodeSymbology::OnConstructed();
    SetValue(u"123456789");
}

std::optional<std::u16string> Code128Symbology::ValidateValue(const std::u16string& value) const {
    return RefuseBeyond(value, Fnc4Char);
}

Code128Symbology::Symbol Code128Symbology::Encode(const std::u16string& value) const {
    Symbol symbol{{}, value};
    if (value.empty()) return symbol;

    int checksum = 0;
    int64_t position = 0;
    auto count = [&](int code) {
        // The start symbol and the one after it both weigh 1, the next 2, and so on. For
        // "123456789" the symbols are 105, 12, 34, 56, 78, 100 and 25; their weighted sum is 1315,
        // which leaves 79.
        checksum = static_cast<int>((checksum + code * std::max<int64_t>(1, position)) % ChecksumCount);
        ++position;
        return Elements(Widths[code]);
    };
    auto appendControl = [&](int code) { AppendCharacter(symbol.barData, Character::Control, count(code)); };

    // From here on the set changes only where that makes the symbol shorter, or where it lacks the next character.
    std::u16string_view rest = value;
    std::optional<CodeSet> set;
    while (!rest.empty()) {
        int pairs = CountDigitPairs(rest);
        bool isShifted = false;
        CodeSet next = set.value_or(CodeSet::B);
        // Two pairs are needed to enter C, but one is enough to stay there, since no switch has to
        // be paid for.
        if (pairs >= 2 || (pairs == 1 && set == CodeSet::C)) {
            next = CodeSet::C;
        } else if (!set || set == CodeSet::C) {
            next = ChooseLetters(rest);
        } else if (!SymbolOf(rest.front(), *set)) {
            next = *set == CodeSet::A ? CodeSet::B : CodeSet::A;
            // A shift lends the other set for one character, so it pays only if the current set
            // can go on after it. For the last character a switch is just as short.
            isShifted = rest.size() > 1 && SymbolOf(rest[1], *set);
        }

        if (!set) {
            appendControl(StartOf(next));
        } else if (isShifted) {
            appendControl(Shift);
        } else if (next != set) {
            appendControl(SwitchTo(next));
        }
        if (!isShifted) set = next;

        if (next == CodeSet::C) {
            // Each digit has its half of the bars.
            std::u16string elements = count((rest[0] - u'0') * 10 + rest[1] - u'0');
            AppendCharacter(symbol.barData, Character::Encoded, elements.substr(0, 3));
            AppendCharacter(symbol.barData, Character::Encoded, elements.substr(3));
            rest.remove_prefix(2);
        } else {
            AppendCharacter(symbol.barData, Character::Encoded, count(*SymbolOf(rest.front(), next)));
            rest.remove_prefix(1);
        }
    }
    // The number is copied before count changes the checksum again, so the check symbol does not
    // count itself.
    appendControl(checksum);
    appendControl(Stop);
    return symbol;
}

}  // namespace veltramond::barcodes
