/*
 * Turns JSON tokens into a syntax tree, reusing the node types and token ids of JavaScript. The
 * token reader stands between lexer and grammar: it drops blanks and comments, pairs brackets, and
 * notes texts with a missing quote or a wrong escape while it reads. The grammar builds the tree
 * and, where an item cannot be read, skips to the next comma or closing bracket. When parsing is
 * over, the parser fetches the reader's notes, reports them as errors beside those of the grammar,
 * and looks for regions to fold in the finished tree.
 */
#include "veltramond/languages/web/json/json_parser.h"

#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/languages/web/json/json_lexer.h"
#include "veltramond/languages/web/json/json_outliner.h"
#include "veltramond/languages/web/string_resources.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/list_notation.h"
#include "veltramond/text/parsing/llparser/mergable_token_reader.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <vector>

namespace veltramond::languages::json {
namespace {

using namespace text::parsing;
using namespace javascript;
using TokenId = JavaScriptTokenId;
using Texts = web::SR;
using Name = web::SRName;

/// The ids of two brackets that belong together are neighbours.
constexpr int32_t OpeningOf(int32_t closingId) {
    // Holds for closing ids alone, so callers ask IsClosing first.
    return closingId - 1;
}

/// Leaves out blanks and comments. A closing bracket that closes nothing is no token that the grammar knows: the parser
/// stops at all others, and skips this one.
class JsonTokenReader final : public MergableTokenReader {
public:
    using MergableTokenReader::MergableTokenReader;

    /// Texts that end with their line, and not with a quote.
    const std::vector<text::Token>& OpenTexts() const { return openTexts; }
    /// What follows a backslash and means nothing.
    const std::vector<text::TextPositionRange>& WrongEscapes() const { return wrongEscapes; }

private:
    // Keeps track of the open brackets while tokens pass. With "[ { ]" the closing bracket finds
    // one open array, so the brace above it is dropped together with the array, and both counts
    // are back at 0. A further "]" would then have no partner and lose its id.
    text::Token GetNextToken() override {
        text::Token token;
        do {
            token = MergableTokenReader::GetNextToken();
        } while (token.Id() == TokenId::Whitespace || TokenId::IsCommentClassificationType(token.Id()));
        bool isText =
            token.Id() == TokenId::LiteralDoubleQuoteString || token.Id() == TokenId::JsonPropertyNameDoubleQuoteString;
        if (isText) CheckText(token);
        if (IsOpening(token.Id())) {
            open.push_back(token.Id());
            ++CountOf(token.Id());
        } else if (IsClosing(token.Id())) {
            // This test also guards the loop below: a count above 0 means that such an opening id
            // is in the stack, so the loop finds it before the stack runs empty.
            if (CountOf(OpeningOf(token.Id())) == 0) return WithoutId(token);
            for (int32_t closed = 0; closed != OpeningOf(token.Id()); open.pop_back()) {
                closed = open.back();
                --CountOf(closed);
            }
        }
        return token;
    }

    /// Leaves the text reader where it stands, at the token's end.
    void CheckText(const text::Token& token) {
        // This is the reader that the tokens come from, so it has to be back at the token's end
        // when the check is over. The first quote is stepped over, or a lone quote would count as
        // closed.
        auto& reader = Reader();
        bool isClosed = false;
        reader.SetOffset(token.StartOffset() + 1);
        while (reader.Offset() < token.EndOffset()) {
            char16_t character = reader.Read();
            // The last character read here decides. In a text that ends with \" the escape check
            // consumes the quote, so isClosed keeps the false it got from the backslash, and the
            // text counts as open.
            isClosed = character == u'"';
            if (character == u'\\' && reader.Offset() < token.EndOffset()) CheckEscape(token);
        }
        if (!isClosed) openTexts.push_back(token);
    }

    void CheckEscape(const text::Token& token) {
        auto& reader = Reader();
        // The caller has read the backslash already, so the escape starts one character back.
        int32_t start = reader.Offset() - 1;
        char16_t kind = reader.Read();
        bool isRight = std::u16string_view(u"\"\\/bfnrtu").find(kind) != std::u16string_view::npos;
        for (int digit = 0; digit < 4 && kind == u'u' && isRight; ++digit) {
            isRight = std::u16string_view(u"0123456789abcdefABCDEF").find(reader.Peek()) != std::u16string_view::npos;
            if (isRight) reader.Read();
        }
        if (isRight) return;
        text::TextPosition place = token.StartPosition();
        place.character += start - token.StartOffset();
        wrongEscapes.push_back({place, {place.line, place.character + reader.Offset() - start}});
    }

    // Whatever is not a curly brace counts as an array, so it must be given opening ids and no
    // others.
    int32_t& CountOf(int32_t openingId) { return openingId == TokenId::OpenCurlyBrace ? openObjects : openArrays; }
    // Place, length and lexical state stay as they were, so the token still covers its characters
    // in the text.
    static text::Token WithoutId(const text::Token& token) {
        return {token.StartOffset(),
                token.Length(),
                token.StartPosition(),
                token.EndPosition(),
                text::MergableLexerFlags::None,
                token.LexicalState(),
                {}};
    }

    std::vector<text::Token> openTexts;
    std::vector<text::TextPositionRange> wrongEscapes;
    // The opening ids not closed yet, the innermost last. The two counts below must change with
    // each push and pop; they tell without a search whether a closing bracket has a partner.
    std::vector<int32_t> open;
    int32_t openObjects = 0, openArrays = 0;
};

/// Skips what cannot be read, up to the next comma or to the end of the list. What it holds in brackets goes with it.
ParserErrorResult SkipItem(ParserState& state) {
    // Behind the 1 in [1 {"a": 2, "b": 3}, 4] the brace is pushed, the comma inside is passed
    // over, the closing brace pops it, and the comma before the 4 ends the skipping.
    std::vector<int32_t> open;
    for (auto& reader = state.TokenReader(); !reader.IsAtEnd(); reader.Advance()) {
        int32_t next = reader.LookAheadToken().Id();
        if (IsOpening(next)) open.push_back(next);
        // The comma stays unread, as the list needs it to go on with its next item.
        if (next == TokenId::Comma && open.empty()) break;
        if (!IsClosing(next)) continue;
        while (!open.empty() && open.back() != OpeningOf(next)) open.pop_back();
        // This bracket closes none that was skipped, so it belongs to a list around the item and
        // is left for the grammar.
        if (open.empty()) break;
        open.pop_back();
    }
    return ParserErrorResult::Continue;
}

/// Behind a name without a value, the next name begins a member of its own.
ParserErrorResult SkipValue(ParserState& state) {
    // In {"a": "b": 2} the value of "a" is missing. The lexer gives "b" the id of a name because a
    // colon follows, so nothing is skipped and "b" keeps its value.
    bool isNextMember = state.TokenReader().LookAheadToken().Id() == TokenId::JsonPropertyNameDoubleQuoteString;
    return isNextMember ? ParserErrorResult::Continue : SkipItem(state);
}

// A closing bracket of either kind ends the list. The reader has taken the id from those without a
// partner, so one that arrives here closes some bracket that is open.
bool IsInList(ParserState& state) {
    return !IsClosing(state.TokenReader().LookAheadToken().Id());
}

// Runs after the name has matched, so the token to mark is the one just read. The name is accepted
// all the same: {a: 1} gives a member and one error.
void ReportBareName(ParserState& state) {
    auto expected = Texts::GetString(Name::JavaScriptLiteralDoubleQuoteStringErrorAlias);
    state.ReportError(ParseErrorLevel::Error,
                      text::parsing::SR::GetString(text::parsing::SRName::ParseErrorTerminalExpected, {expected}),
                      *state.TokenReader().Token());
}

// The rules refer to each other, as a value may be an array of values. So the constructor makes
// all symbols first and then assigns their rules.
class JsonGrammar final : public Grammar {
public:
    JsonGrammar();

private:
    // Errors name a sign by its text in quotes, such as "{".
    Terminal& Sign(int32_t id, std::u16string_view text) {
        return Make<Terminal>(id, TokenId(), Texts::GetString(Name::JavaScriptPunctuationErrorAlias, {text}));
    }
    NonTerminal& Literal(int32_t id, LiteralExpressionKind kind);
};

JsonGrammar::JsonGrammar() : Grammar(u"JSON") {
    auto& openCurlyBrace = Sign(TokenId::OpenCurlyBrace, u"{");
    auto& closeCurlyBrace = Sign(TokenId::CloseCurlyBrace, u"}");
    auto& openSquareBrace = Sign(TokenId::OpenSquareBrace, u"[");
    auto& closeSquareBrace = Sign(TokenId::CloseSquareBrace, u"]");
    auto& colon = Sign(TokenId::Colon, u":");
    // Objects and arrays share these rules: what separates items, when a list goes on, and how to
    // recover from an item that cannot be read.
    const EnclosedList inBrackets{Sign(TokenId::Comma, u","), IsInList, SkipItem};
    auto& quotedName = Make<Terminal>(TokenId::JsonPropertyNameDoubleQuoteString, TokenId());
    auto& text = Make<Terminal>(TokenId::LiteralDoubleQuoteString, TokenId());
    // This and the plain word are read as names only. No alternative of a value takes them, so [a]
    // is an error.
    auto& singleQuoted = Make<Terminal>(TokenId::LiteralSingleQuoteString, TokenId());
    auto& word = Make<Terminal>(TokenId::Identifier, TokenId());

    auto& value = Make<NonTerminal>(u"PrimaryExpression", Texts::GetString(Name::JavaScriptExpressionErrorAlias));
    auto& object = Make<NonTerminal>(u"ObjectLiteral");
    auto& array = Make<NonTerminal>(u"ArrayLiteral");
    auto& member =
        Make<NonTerminal>(u"PropertyAssignment", Texts::GetString(Name::JavaScriptLiteralDoubleQuoteStringErrorAlias));
    auto& name = Make<NonTerminal>(u"SimpleName", Texts::GetString(Name::JavaScriptLiteralDoubleQuoteStringErrorAlias));

    auto& null = Literal(TokenId::KeywordNull, LiteralExpressionKind::Null);
    auto& isTrue = Literal(TokenId::KeywordTrue, LiteralExpressionKind::Boolean);
    auto& isFalse = Literal(TokenId::KeywordFalse, LiteralExpressionKind::Boolean);
    auto& number = Literal(TokenId::LiteralReal, LiteralExpressionKind::Real);
    auto& string = Literal(TokenId::LiteralDoubleQuoteString, LiteralExpressionKind::DoubleQuoteString);

    // An empty text is no mistake, but a beginning.
    auto& document = Make<NonTerminal>(u"Document");
    document.SetCanMatchCallback(CanAlwaysMatch);
    SetRoot(document);
    // Blanks and comments do not reach the parser, so a text of nothing else is at its end here,
    // too. Any other start that is no value gets the usual error.
    auto ignoreEmptyText = [](ParserState& state) {
        return state.TokenReader().IsAtEnd() ? ParserErrorResult::NoReport : ParserErrorResult::Default;
    };
    // The document adds no node of its own: the root of the tree is the value itself.
    document = value[u"value"].OnError(ignoreEmptyText) > AstFrom(u"value");
    value = OneOf(null, isTrue, isFalse, number, string, array, object);

    // A missing closing brace is reported, but the members read so far still get into the tree.
    object = openCurlyBrace + ListOf(member, inBrackets)[u"members"] + closeCurlyBrace.OnErrorContinue() >
             Ast<ObjectInitializerExpression>().AddToCollectionProperty(&ObjectInitializerExpression::members,
                                                                        AstChildrenFrom(u"members"));
    member = name[u"name"] + colon.OnErrorContinue() + value[u"value"].OnError(SkipValue) >
             Ast<PropertyDeclaration>()
                 .SetProperty(&PropertyDeclaration::name, AstFrom(u"name"))
                 .SetProperty(&PropertyDeclaration::initializer, AstFrom(u"value"));
    // While a name is typed, its colon is still missing.
    name = quotedName > Ast<SimpleName>() | text > Ast<SimpleName>() |
           singleQuoted.OnSuccess(ReportBareName) > Ast<SimpleName>() | word.OnSuccess(ReportBareName) > Ast<SimpleName>();

    array = openSquareBrace + ListOf(value, inBrackets)[u"items"] + closeSquareBrace.OnErrorContinue() >
            Ast<ArrayInitializerExpression>().AddToCollectionProperty(&ArrayInitializerExpression::initializers,
                                                                      AstChildrenFrom(u"items"));
}

NonTerminal& JsonGrammar::Literal(int32_t id, LiteralExpressionKind kind) {
    // The rule is named after its token's key, which keeps the literals apart in the grammar.
    auto& token = Make<Terminal>(id, TokenId());
    auto& literal = Make<NonTerminal>(token.Key() + u"Expression");
    literal = token > Ast<LiteralExpression>()
                          .SetProperty(&LiteralExpression::kind, kind)
                          .SetProperty(&LiteralExpression::isJsonText, kind == LiteralExpressionKind::DoubleQuoteString);
    return literal;
}

}  // namespace

JsonParser::JsonParser(base::Ref<JsonLexer> lexer) : LLParserBase(base::Make<JsonGrammar>()), lexer(std::move(lexer)) {}

std::unique_ptr<TokenReaderBase> JsonParser::CreateTokenReader(text::ITextBufferReader& reader) {
    return std::make_unique<JsonTokenReader>(reader, lexer);
}

void JsonParser::InitializeParserState(ParserState& state, ParseRequest&) {
    state.SetUntargetableParseErrorTokenIds({TokenId::DocumentEnd});
}

base::Ref<IParseData> JsonParser::CreateParseData(ParseRequest&, ParserState& state) {
    // The cast relies on CreateTokenReader, which makes this type and no other. The notes are
    // complete only now, as they are gathered while tokens are read.
    const auto& reader = static_cast<JsonTokenReader&>(state.TokenReader());
    for (const auto& text : reader.OpenTexts())
        state.ReportError(ParseErrorLevel::Error, Texts::GetString(Name::JsonParseErrorOpenText), text);
    for (const auto& escape : reader.WrongEscapes())
        state.ReportError(ParseError(ParseErrorLevel::Error, Texts::GetString(Name::JsonParseErrorWrongEscape), escape));
    auto data = base::Make<OutlinedParseData>();
    // Regions are found by going through nodes, so the data is filled from the parser's state
    // first.
    InitializeParseData(*data, state);
    data->FindRegions(AddRegion);
    return data;
}

}  // namespace veltramond::languages::json
