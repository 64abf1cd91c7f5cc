/*
 * Derives how a parse error is marked and named from its level, and writes the error as one line
 * of text. A level other than warning or error gets no classification type and reads as "Message".
 */
#include "veltramond/text/parsing/parse_error.h"

#include "veltramond/base/number_text.h"

namespace veltramond::text::parsing {

namespace {

base::Ref<IClassificationType> ClassificationTypeOf(ParseErrorLevel level) {
    switch (level) {
        case ParseErrorLevel::Warning:
            return ClassificationTypes::Warning();
        case ParseErrorLevel::Error:
            return ClassificationTypes::SyntaxError();
        default:
            return nullptr;
    }
}

std::u16string_view NameOf(ParseErrorLevel level) {
    switch (level) {
        case ParseErrorLevel::Warning:
            return u"Warning";
        case ParseErrorLevel::Error:
            return u"Error";
        default:
            return u"Message";
    }
}

}  // namespace

// The name level means the parameter here, not the field, so classificationType can be computed
// although it is declared first.
ParseError::ParseError(ParseErrorLevel level, std::optional<std::u16string> description,
                       const TextPositionRange& positionRange)
    : classificationType(ClassificationTypeOf(level)),
      description(std::move(description)),
      level(level),
      positionRange(positionRange) {}

std::u16string ParseError::ToString() const {
    std::u16string text(NameOf(level));
    text += u": " + description.value_or(u"");
    // An empty range gives no place to name, so an error without a description comes out as
    // "Error: ".
    if (positionRange.IsEmpty()) return text;
    const TextPosition& start = positionRange.startPosition;
    return text + u" (" + base::ToText(start.DisplayLine()) + u"," + base::ToText(start.DisplayCharacter()) + u")";
}

}  // namespace veltramond::text::parsing
