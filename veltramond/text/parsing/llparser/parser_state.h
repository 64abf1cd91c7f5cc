#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/value.h"
#include "veltramond/text/parsing/llparser/ast_node_builder.h"
#include "veltramond/text/parsing/llparser/token_reader.h"
#include "veltramond/text/parsing/parse_error.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::text {
class TextSnapshot;
}

namespace veltramond::text::parsing {

class LLParserBase;
class Symbol;

/// One parse as the callbacks of a grammar see it: the tokens to come, the tree so far, and the errors.
class ParserState {
public:
    /// The token reader has read its first token.
    ParserState(LLParserBase& parser, TokenReaderBase& tokenReader, base::Ref<TextSnapshot> snapshot);

    LLParserBase& Parser() const { return parser; }
    TokenReaderBase& TokenReader() const { return tokenReader; }
    text::parsing::AstNodeBuilder& AstNodeBuilder() { return astNodeBuilder; }
    /// The snapshot being parsed; may be null.
    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }

    /// Whatever the callbacks of a language remember from one call to the next.
    base::Value& CustomData() { return customData; }

    /// In order of their start, at most one for each: of two in one place, the graver one stays, or else the first.
    std::vector<ParseError> ParseErrors() const;
    std::vector<ParseError> TakeParseErrors();

    void ReportError(const ParseError& error);
    /// Places the error where the parser stands: on the next token or, where that begins another line, behind the last one.
    void ReportError(ParseErrorLevel level, std::u16string description);
    void ReportError(ParseErrorLevel level, std::u16string description, const Token& targetToken);
    /// Reports that the token or rule is missing, where the parser stands unless told otherwise.
    void ReportExpectedError(const Symbol& symbol, std::optional<TextPositionRange> range = std::nullopt);

    /// Where an error goes that nobody places.
    TextPositionRange GetErrorRange() const;
    /// Tokens that never bear an error: it goes behind the last token instead.
    const std::vector<int32_t>& UntargetableParseErrorTokenIds() const { return untargetableTokenIds; }
    void SetUntargetableParseErrorTokenIds(std::vector<int32_t> value) { untargetableTokenIds = std::move(value); }

private:
    LLParserBase& parser;
    TokenReaderBase& tokenReader;
    text::parsing::AstNodeBuilder astNodeBuilder;
    base::Ref<TextSnapshot> snapshot;
    base::Value customData;
    std::map<TextPosition, ParseError> parseErrors;
    std::vector<int32_t> untargetableTokenIds;
};

}  // namespace veltramond::text::parsing
