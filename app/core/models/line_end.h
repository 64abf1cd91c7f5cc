/*
 * Holds the table of line ends that are offered to the user and finds the row for a given one.
 */
#pragma once

#include "veltramond/base/type.h"
#include "veltramond/text/model/line_terminator.h"

#include <array>
#include <string_view>

namespace veltramond::app {

/// The line ends that a user can choose, with their names.
struct LineEnd {
    text::LineTerminator lineTerminator;
    std::u16string_view name;
    std::u16string_view description;

    // A value without a row gets the first one, LF, so the reference is valid for each input.
    static const LineEnd& Of(text::LineTerminator lineTerminator) {
        for (const auto& lineEnd : All) {
            if (lineEnd.lineTerminator == lineTerminator) return lineEnd;
        }
        return All[0];
    }

    static const std::array<LineEnd, 3> All;
};

inline constexpr std::array<LineEnd, 3> LineEnd::All{{
    {text::LineTerminator::Newline, u"LF", u"Unix (LF)"},
    {text::LineTerminator::CarriageReturnNewline, u"CRLF", u"Windows (CRLF)"},
    {text::LineTerminator::CarriageReturn, u"CR", u"Macintosh (CR)"},
}};

}  // namespace veltramond::app

// These numbers do not follow the rows of All: CarriageReturnNewline is 2 here but has index 1
// there.
ENUMERATION(veltramond::text::LineTerminator, u"LineTerminator", {u"Newline", 0}, {u"CarriageReturn", 1},
            {u"CarriageReturnNewline", 2})
