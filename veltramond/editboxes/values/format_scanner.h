#pragma once

#include "veltramond/editboxes/parts/part.h"

#include <string>
#include <string_view>

namespace veltramond::editboxes {

/// Goes through a format of dates or times: letters that stand for something, and text that stands as it is.
class FormatScanner {
public:
    explicit FormatScanner(std::u16string_view format) : format(format) {}

    /// To the next letter or text. False at the end.
    bool Next();
    /// Whether one of these letters is here, by itself or behind a "%".
    bool IsToken(std::u16string_view letters) const;
    char16_t Letter() const { return format[start] == u'%' ? format[start + 1] : format[start]; }
    /// The letter as often as it is repeated, or with its "%".
    std::u16string_view TakeToken(int longest);
    /// Text behind a backslash or in quotation marks, or a single character.
    const std::u16string& Literal() const { return literal; }
    bool IsQuoted() const { return isQuoted; }
    /// What follows, for signs that only one kind of format has. Skip takes it.
    std::u16string_view Rest() const { return format.substr(start); }
    void Skip(size_t length) { end = start + length; }

private:
    std::u16string_view format;
    size_t start = 0;
    size_t end = 0;
    std::u16string literal;
    bool isQuoted = false;
};

/// Adds text, to the literal at the end if there is one that may grow.
void AppendLiteral(PartList& parts, std::u16string_view text);

}  // namespace veltramond::editboxes
