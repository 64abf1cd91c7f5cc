#pragma once

#include <string_view>

namespace veltramond::base {

/// Compares two texts as the user's language sorts them, with regard to letter case: negative, zero or positive. Any thread
/// may ask.
int CompareForReaders(std::u16string_view left, std::u16string_view right);

}  // namespace veltramond::base
