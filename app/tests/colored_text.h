#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_range.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {
class IClassificationType;
class SyntaxLanguage;
}  // namespace veltramond::text

namespace veltramond::app {

struct ColoredRange {
    text::TextRange range;
    /// Null where the text is plain.
    base::Ref<text::IClassificationType> type;
};

/// What a document of the language with this text looks like, from its start to its end.
std::vector<ColoredRange> Color(const base::Ref<text::SyntaxLanguage>& language, const std::u16string& text);

/// The text with marks around what has a colour of its own: "«Keyword:int» x;". Blanks stand outside.
std::u16string Mark(const std::u16string& text, const std::vector<ColoredRange>& ranges);
/// The text without such marks.
inline std::u16string Unmark(std::u16string_view marked) {
    std::u16string text;
    for (size_t index = 0; index < marked.size(); ++index) {
        if (marked[index] == u'«') {
            index = marked.find(u':', index);
        } else if (marked[index] != u'»') {
            text += marked[index];
        }
    }
    return text;
}

}  // namespace veltramond::app
