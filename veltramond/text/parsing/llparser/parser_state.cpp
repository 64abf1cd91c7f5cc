#include "veltramond/text/parsing/llparser/parser_state.h"

#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/llparser/symbol.h"

#include <algorithm>

namespace veltramond::text::parsing {

namespace {

TextPositionRange OneCharacterAt(const TextPosition& position) {
    return {position, {position.line, position.character + 1}};
}

/// A token over several lines is marked at its start only.
TextPositionRange RangeOf(const Token& token) {
    auto start = token.StartPosition();
    return start.line == token.EndPosition().line ? token.PositionRange() : OneCharacterAt(start);
}

}  // namespace

ParserState::ParserState(LLParserBase& parser, TokenReaderBase& tokenReader, base::Ref<TextSnapshot> snapshot)
    : parser(parser),
      tokenReader(tokenReader),
      astNodeBuilder(tokenReader.Reader(), tokenReader.LookAheadToken().StartOffset()),
      snapshot(std::move(snapshot)) {}

std::vector<ParseError> ParserState::ParseErrors() const {
    std::vector<ParseError> errors;
    errors.reserve(parseErrors.size());
    for (const auto& [start, error] : parseErrors) errors.push_back(error);
    return errors;
}

std::vector<ParseError> ParserState::TakeParseErrors() {
    std::vector<ParseError> errors;
    errors.reserve(parseErrors.size());
    for (auto& [start, error] : parseErrors) errors.push_back(std::move(error));
    parseErrors.clear();
    return errors;
}

void ParserState::ReportError(const ParseError& error) {
    // Most come in order.
    size_t count = parseErrors.size();
    auto place = parseErrors.try_emplace(parseErrors.end(), error.positionRange.startPosition, error);
    if (parseErrors.size() == count && error.level > place->second.level) place->second = error;
}

void ParserState::ReportError(ParseErrorLevel level, std::u16string description) {
    ReportError(ParseError(level, std::move(description), GetErrorRange()));
}

void ParserState::ReportError(ParseErrorLevel level, std::u16string description, const Token& targetToken) {
    ReportError(ParseError(level, std::move(description), RangeOf(targetToken)));
}

void ParserState::ReportExpectedError(const Symbol& symbol, std::optional<TextPositionRange> range) {
    bool isTerminal = dynamic_cast<const Terminal*>(&symbol);
    auto key = isTerminal ? SRName::ParseErrorTerminalExpected : SRName::ParseErrorNonTerminalExpected;
    ReportError(
        ParseError(ParseErrorLevel::Error, SR::GetString(key, {symbol.DisplayName()}), range ? *range : GetErrorRange()));
}

TextPositionRange ParserState::GetErrorRange() const {
    const auto& next = tokenReader.LookAheadToken();
    const auto* last = tokenReader.Token();
    if (!last) return RangeOf(next);
    bool isTargetable =
        std::find(untargetableTokenIds.begin(), untargetableTokenIds.end(), next.Id()) == untargetableTokenIds.end();
    auto end = last->EndPosition();
    return isTargetable && end.line == next.StartPosition().line ? RangeOf(next) : OneCharacterAt(end);
}

}  // namespace veltramond::text::parsing
