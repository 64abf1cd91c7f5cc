#pragma once

#include <string_view>

namespace veltramond::text {

/// What ends a line outside of documents. Inside it is always a line feed.
enum class LineTerminator { Newline = 0, CarriageReturn = 1, CarriageReturnNewline = 2 };

constexpr std::u16string_view CharactersOf(LineTerminator lineTerminator) {
    switch (lineTerminator) {
        case LineTerminator::Newline:
            return u"\n";
        case LineTerminator::CarriageReturn:
            return u"\r";
        default:
            return u"\r\n";
    }
}

}  // namespace veltramond::text
