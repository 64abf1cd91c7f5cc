/*
 * Supplies what tests of the parser framework share: a reader of one-character tokens, a grammar
 * class with its notation made public, a parser that joins the two, and printers for the result.
 * Grammar and reader agree without a table, since both use the character's code as token id. Parse
 * wraps a string in a request and calls the parser directly, without a dispatcher. Show and
 * ShowErrors turn the parse data into short strings that a test can compare.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"
#include "veltramond/text/parsing/parse_request.h"

#include <string>

/// A playground for grammars: every character but white space is a token, and its code is the token's id.
namespace veltramond::text::parsing::sample {

/// Letters are the keys of their tokens.
class Letters final : public TokenOrigin {
public:
    std::u16string_view TokenKey(int32_t tokenId) const override {
        constexpr std::u16string_view letters = u"abcdefghijklmnopqrstuvwxyz";
        // For `c` this is the one character at index 2. The view points into a string literal, so
        // it stays valid after the return. Other ids have an empty key.
        return tokenId >= u'a' && tokenId <= u'z' ? letters.substr(size_t(tokenId - u'a'), 1) : std::u16string_view();
    }
    const LexicalState* DeclaringLexicalState() const override { return nullptr; }
};

class CharacterReader final : public TokenReaderBase {
public:
    explicit CharacterReader(ITextBufferReader& reader) : TokenReaderBase(reader) {}

private:
    text::Token GetNextToken() override {
        auto& reader = Reader();
        while (base::IsWhiteSpace(reader.Peek())) reader.Read();
        // Taken behind the white space, so in `o a` the second token starts at offset 2 and has
        // length 1.
        int32_t start = reader.Offset();
        auto startPosition = reader.Position();
        // Static, so that it outlives the reader and the tokens made with it.
        static const Letters letters;
        // Has to come before the return, because Read moves the reader: the length is then 1, or 0
        // at the end of the text, where nothing is read.
        MergableTokenLexerData data(letters, reader.IsAtEnd() ? TokenIdProviderBase::DocumentEnd : reader.Read());
        return {start, reader.Offset() - start, startPosition, reader.Position(), MergableLexerFlags::None, nullptr, data};
    }
};

/// A grammar that a test writes from outside.
class OpenGrammar : public Grammar {
public:
    OpenGrammar() : Grammar(u"Sample") {}
    using Grammar::Ast;
    using Grammar::AstChildFrom;
    using Grammar::AstChildrenFrom;
    using Grammar::AstConditional;
    using Grammar::AstConditionalFrom;
    using Grammar::AstCount;
    using Grammar::AstFrom;
    using Grammar::AstLeftAssociativity;
    using Grammar::AstValueOf;
    using Grammar::AstValueOfConditional;
    using Grammar::OneOf;

    // The key is the character itself and no alias is given, so an error calls the token by its
    // bare character, as in `, expected`.
    Terminal& Token(char16_t character) { return Make<Terminal>(character, std::u16string(1, character)); }
    NonTerminal& Rule(std::u16string key, std::u16string errorAlias = {}) { return Make<NonTerminal>(key, errorAlias); }
};

// Works for grammars whose terminals have character codes as ids, as OpenGrammar::Token makes
// them.
class SampleParser final : public LLParserBase {
public:
    explicit SampleParser(base::Ref<text::parsing::Grammar> grammar) : LLParserBase(std::move(grammar)) {}

private:
    std::unique_ptr<TokenReaderBase> CreateTokenReader(ITextBufferReader& reader) override {
        return std::make_unique<CharacterReader>(reader);
    }
};

inline base::Ref<LLParseData> Parse(const base::Ref<LLParserBase>& parser, std::u16string text) {
    auto reader = base::Make<StringTextBufferReader>(std::move(text));
    auto request = base::Make<ParseRequest>(u"sample", reader, parser, nullptr);
    return base::As<LLParseData>(parser->Parse(*request));
}

/// "Sum(1 +(2 3))": values with their children.
inline std::string Show(const IAstNode* node) {
    // Stands for a missing tree, so broken texts can be compared like others.
    if (!node) return "none";
    std::string text = base::ToUtf8(node->Value().value_or(u""));
    if (!node->HasChildren()) return text;
    text += "(";
    // The bracket was just appended, so the text is not empty here, and the first child follows it
    // without a space: `Sum(`, `Sum(1`, `Sum(1 +(2 3)`.
    for (const auto* child : node->Children()) text += (text.back() == '(' ? "" : " ") + Show(child);
    return text + ")";
}

/// "',' expected (1,4); Value expected (1,9)"
inline std::string ShowErrors(const LLParseData& data) {
    std::string text;
    for (const auto& error : data.Errors()) {
        // Just the start of the range is shown, in display numbers, which begin at 1.
        const auto& start = error.positionRange.startPosition;
        text += (text.empty() ? "" : "; ") + base::ToUtf8(error.description.value_or(u"")) + " (" +
                std::to_string(start.DisplayLine()) + "," + std::to_string(start.DisplayCharacter()) + ")";
    }
    return text;
}

}  // namespace veltramond::text::parsing::sample
