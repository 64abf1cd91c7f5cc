#pragma once

#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/text_position.h"

#include <optional>
#include <string>

namespace veltramond::text::parsing {

enum class ParseErrorLevel { Message = 0, Warning = 1, Error = 2 };

/// Something that a parser has to say about a place in the text.
struct ParseError {
    /// How the place is marked; null for a mere message.
    base::Ref<IClassificationType> classificationType = ClassificationTypes::SyntaxError();
    std::optional<std::u16string> description;
    ParseErrorLevel level = ParseErrorLevel::Error;
    TextPositionRange positionRange = TextPositionRange::Empty;

    ParseError() = default;
    /// The level decides about the classification type.
    ParseError(ParseErrorLevel level, std::optional<std::u16string> description, const TextPositionRange& positionRange);

    /// "Warning: Unexpected token (12,5)"
    std::u16string ToString() const;
    friend bool operator==(const ParseError&, const ParseError&) = default;
};

}  // namespace veltramond::text::parsing
