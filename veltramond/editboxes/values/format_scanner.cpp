/*
 * Cuts a format into pieces for whoever builds parts from it. Next begins where the last piece
 * ended, so TakeToken and Skip, which move that end, decide what comes next. IsToken has to
 * succeed before TakeToken is called.
 */
#include "veltramond/editboxes/values/format_scanner.h"

namespace veltramond::editboxes {

bool FormatScanner::Next() {
    start = end;
    if (start >= format.size()) return false;
    char16_t first = format[start];
    literal = first;
    isQuoted = false;
    end = start + 1;
    if (first == u'\\' && end < format.size()) {
        literal = format[end++];
        isQuoted = true;
    } else if (first == u'"' || first == u'\'') {
        std::u16string text;
        size_t i = start + 1;
        for (; i < format.size() && format[i] != first; ++i) {
            // An escaped mark does not close the quotation.
            if (format[i] == u'\\' && i + 1 < format.size()) ++i;
            text += format[i];
        }
        // A mark without its counterpart is text itself.
        if (i < format.size()) {
            literal = text;
            isQuoted = true;
            end = i + 1;
        }
    }
    return true;
}

bool FormatScanner::IsToken(std::u16string_view letters) const {
    if (isQuoted) return false;
    bool hasPercent = format[start] == u'%';
    // Letter would read beyond the format for a "%" at its end.
    if (hasPercent && start + 1 >= format.size()) return false;
    return letters.find(Letter()) != letters.npos;
}

std::u16string_view FormatScanner::TakeToken(int longest) {
    // With a longest of 2, "ddd" gives "dd" and then "d"; "%d" is taken as a pair and does not
    // grow.
    end = start + (format[start] == u'%' ? 2 : 1);
    if (format[start] != u'%') {
        while (end < format.size() && format[end] == format[start] && end - start < static_cast<size_t>(longest)) ++end;
    }
    return format.substr(start, end - start);
}

void AppendLiteral(PartList& parts, std::u16string_view text) {
    auto* last = parts.empty() ? nullptr : dynamic_cast<LiteralPart*>(parts.back().get());
    // Delimiters stay parts of their own.
    if (last && !last->IsDelimiter()) {
        last->SetText(last->Text() + std::u16string(text));
    } else {
        parts.push_back(std::make_unique<LiteralPart>(std::u16string(text)));
    }
}

}  // namespace veltramond::editboxes
