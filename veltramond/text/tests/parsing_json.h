#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"

/// JSON, from its tokens to its syntax tree. Read from top to bottom, this is how a language is written with the parser
/// framework.
namespace veltramond::text::parsing::json {

// 1. The syntax tree: one class for each kind of node. Its fields are listed in the order of the text.

enum class NodeId { Value, Object, Member, Array, Literal };
enum class LiteralKind { False, Null, True, Number, String };

struct JsonValue : AstNodeBase {
    AST_NODE(JsonValue, AstNodeBase, NodeId::Value)
};

struct JsonLiteral final : JsonValue {
    AST_NODE(JsonLiteral, JsonValue, NodeId::Literal, kind, text)
    LiteralKind kind = LiteralKind::Null;
    AstText text;

    /// What a printed tree shows.
    std::optional<std::u16string> Value() const override { return text.ToString(); }
};

struct JsonArray final : JsonValue {
    AST_NODE(JsonArray, JsonValue, NodeId::Array, items)
    AstList<JsonValue*> items;
};

struct JsonMember final : AstNodeBase {
    AST_NODE(JsonMember, AstNodeBase, NodeId::Member, name, value)
    JsonLiteral* name = nullptr;
    JsonValue* value = nullptr;
};

struct JsonObject final : JsonValue {
    AST_NODE(JsonObject, JsonValue, NodeId::Object, members)
    AstList<JsonMember*> members;
};

// 2. The tokens, and the reader that finds them in the text.

namespace TokenId {
enum : int32_t {
    Unknown,
    BeginArray,
    BeginObject,
    EndArray,
    EndObject,
    NameSeparator,
    ValueSeparator,
    False,
    Null,
    True,
    Number,
    String,
};
}

class TokenReader final : public TokenReaderBase {
public:
    explicit TokenReader(ITextBufferReader& reader) : TokenReaderBase(reader) {}

private:
    text::Token GetNextToken() override {
        auto& reader = Reader();
        while (IsAnyOf(reader.Peek(), u" \t\n\r")) reader.Read();
        int32_t start = reader.Offset();
        auto startPosition = reader.Position();
        MergableTokenLexerData data;
        data.tokenId = ReadToken(reader);
        return {start, reader.Offset() - start, startPosition, reader.Position(), MergableLexerFlags::None, nullptr, data};
    }

    static int32_t ReadToken(ITextBufferReader& reader) {
        if (reader.IsAtEnd()) return TokenIdProviderBase::DocumentEnd;
        char16_t first = reader.Read();
        switch (first) {
            case u'[':
                return TokenId::BeginArray;
            case u'{':
                return TokenId::BeginObject;
            case u']':
                return TokenId::EndArray;
            case u'}':
                return TokenId::EndObject;
            case u':':
                return TokenId::NameSeparator;
            case u',':
                return TokenId::ValueSeparator;
            case u'"':
                return ReadString(reader);
        }
        if (first == u'-' || IsDigit(first)) {
            while (IsDigit(reader.Peek()) || IsAnyOf(reader.Peek(), u"+-.eE")) reader.Read();
            return TokenId::Number;
        }
        std::u16string word(1, first);
        while (reader.Peek() >= u'a' && reader.Peek() <= u'z') word += reader.Read();
        return word == u"false"  ? TokenId::False
               : word == u"null" ? TokenId::Null
               : word == u"true" ? TokenId::True
                                 : TokenId::Unknown;
    }

    /// A string ends with its line, at the latest.
    static int32_t ReadString(ITextBufferReader& reader) {
        while (!reader.IsAtEnd() && reader.Peek() != u'\n') {
            char16_t next = reader.Read();
            if (next == u'"') break;
            if (next == u'\\') reader.Read();
        }
        return TokenId::String;
    }

    static bool IsDigit(char16_t character) { return character >= u'0' && character <= u'9'; }
    static bool IsAnyOf(char16_t character, std::u16string_view characters) {
        return character && characters.find(character) != characters.npos;
    }
};

// 3. The grammar. Above each rule stands what the standard, RFC 8259, says.

class JsonGrammar final : public Grammar {
public:
    JsonGrammar();

private:
    NonTerminal& Literal(std::u16string key, int32_t tokenId, LiteralKind kind);
    EbnfTerm& ListOf(NonTerminal& item);

    /// Each symbol has a key, and a name that errors call it by.
    Terminal& valueSeparator = Make<Terminal>(TokenId::ValueSeparator, u"ValueSeparator", u"','");
};

inline JsonGrammar::JsonGrammar() : Grammar(u"JSON") {
    auto& beginArray = Make<Terminal>(TokenId::BeginArray, u"BeginArray", u"'['");
    auto& beginObject = Make<Terminal>(TokenId::BeginObject, u"BeginObject", u"'{'");
    auto& endArray = Make<Terminal>(TokenId::EndArray, u"EndArray", u"']'");
    auto& endObject = Make<Terminal>(TokenId::EndObject, u"EndObject", u"'}'");
    auto& nameSeparator = Make<Terminal>(TokenId::NameSeparator, u"NameSeparator", u"':'");

    auto& value = Make<NonTerminal>(u"Value", u"Value");
    auto& object = Make<NonTerminal>(u"Object");
    auto& member = Make<NonTerminal>(u"Member");
    auto& array = Make<NonTerminal>(u"Array");

    auto& falseLiteral = Literal(u"False", TokenId::False, LiteralKind::False);
    auto& nullLiteral = Literal(u"Null", TokenId::Null, LiteralKind::Null);
    auto& trueLiteral = Literal(u"True", TokenId::True, LiteralKind::True);
    auto& number = Literal(u"Number", TokenId::Number, LiteralKind::Number);
    auto& string = Literal(u"String", TokenId::String, LiteralKind::String);

    SetRoot(value);

    // value = false / null / true / object / array / number / string
    value = OneOf(falseLiteral, nullLiteral, trueLiteral, object, array, number, string);

    // object = begin-object [ member *( value-separator member ) ] end-object
    object = beginObject + ListOf(member)[u"members"] + endObject.OnErrorContinue() >
             Ast<JsonObject>().AddToCollectionProperty(&JsonObject::members, AstChildrenFrom(u"members"));

    // member = string name-separator value
    member = string[u"name"] + nameSeparator.OnErrorContinue() + value[u"value"].OnErrorContinue() >
             Ast<JsonMember>()
                 .SetProperty(&JsonMember::name, AstFrom(u"name"))
                 .SetProperty(&JsonMember::value, AstFrom(u"value"));

    // array = begin-array [ value *( value-separator value ) ] end-array
    array = beginArray + ListOf(value)[u"items"] + endArray.OnErrorContinue() >
            Ast<JsonArray>().AddToCollectionProperty(&JsonArray::items, AstChildrenFrom(u"items"));
}

/// A token that is a value. Rules that differ in a word are written once.
inline NonTerminal& JsonGrammar::Literal(std::u16string key, int32_t tokenId, LiteralKind kind) {
    auto& token = Make<Terminal>(tokenId, key);
    auto& literal = Make<NonTerminal>(key);
    literal = token[u"text"] >
              Ast<JsonLiteral>().SetProperty(&JsonLiteral::kind, kind).SetProperty(&JsonLiteral::text, AstFrom(u"text"));
    return literal;
}

/// `[ item *( value-separator item ) ]`, also where it is broken: callbacks let the parser read on. What cannot be read is
/// reported and skipped, and everything up to the end of the list counts as an item.
inline EbnfTerm& JsonGrammar::ListOf(NonTerminal& item) {
    auto isInList = [](ParserState& state) {
        int32_t next = state.TokenReader().LookAheadToken().Id();
        return next != TokenId::EndArray && next != TokenId::EndObject;
    };
    auto skipItem = [](ParserState& state) {
        int32_t next = state.TokenReader().LookAheadToken().Id();
        if (next != TokenId::ValueSeparator && next != TokenId::EndArray && next != TokenId::EndObject)
            state.TokenReader().AdvanceTo({TokenId::ValueSeparator, TokenId::EndArray, TokenId::EndObject});
        return ParserErrorResult::Continue;
    };

    auto& list = Make<NonTerminal>(item.Key() + u"List");
    auto& nextItem = Make<NonTerminal>(u"Next" + item.Key());
    list.SetCanMatchCallback(isInList);
    nextItem.SetCanMatchCallback(isInList);

    list = item[u"first"].OnError(skipItem) + nextItem.ZeroOrMore()[u"more"] >
           Ast(u"List", AstFrom(u"first"), AstChildrenFrom(u"more"));
    nextItem = valueSeparator.OnErrorContinue() + item[u"item"].OnError(skipItem) > AstFrom(u"item");
    return list.Optional();
}

// 4. The parser puts both together.

class JsonParser final : public LLParserBase {
public:
    JsonParser() : LLParserBase(base::Make<JsonGrammar>()) {}

private:
    std::unique_ptr<TokenReaderBase> CreateTokenReader(ITextBufferReader& reader) override {
        return std::make_unique<TokenReader>(reader);
    }
};

}  // namespace veltramond::text::parsing::json

ENUMERATION(veltramond::text::parsing::json::LiteralKind, u"LiteralKind", {u"False", 0}, {u"Null", 1}, {u"True", 2},
            {u"Number", 3}, {u"String", 4})
