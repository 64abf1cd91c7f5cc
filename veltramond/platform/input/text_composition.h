#pragma once

#include <string>

namespace veltramond::platform {

/// What an input method has composed so far. It stands at the caret, and is no part of the text until it is committed.
struct TextComposition {
    std::u16string text;
    /// Where the next letter goes.
    int caret = 0;
    /// The clause that the next key changes, if there are several.
    int activeStart = 0;
    int activeLength = 0;

    bool operator==(const TextComposition&) const = default;
};

}  // namespace veltramond::platform
