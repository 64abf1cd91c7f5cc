#pragma once

#include <cstdint>
#include <string_view>

namespace veltramond::base {

// Where a text may be parted. A character is what a reader takes for one: a letter with its accents, both halves of a
// surrogate pair, a whole emoji. Any thread may ask.

int32_t NextCharacter(std::u16string_view text, int32_t place);
int32_t PreviousCharacter(std::u16string_view text, int32_t place);
/// The nearest place at or before this one that does not split a character.
int32_t CharacterStart(std::u16string_view text, int32_t place);
/// Whether a unit may belong to the character before it. A no is certain, and quick.
constexpr bool MayContinueCharacter(char16_t unit) {
    bool isIdeograph = unit >= 0x3400 && unit < 0xA000;
    return unit >= 0x300 && !isIdeograph;
}

}  // namespace veltramond::base
