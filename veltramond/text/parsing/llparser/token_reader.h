#pragma once

#include "veltramond/text/lexing/lexers/token.h"

#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

namespace veltramond::text {
class ITextBufferReader;
}

namespace veltramond::text::parsing {

class ParseRequest;

/// The parser's view of a text: tokens, of which the next one is known. Callbacks look further ahead, skip what they cannot
/// use, and try a way and come back. A language's reader supplies the tokens and leaves out those that its grammar does not
/// speak of, such as white space. Belongs to one parse.
class TokenReaderBase {
public:
    virtual ~TokenReaderBase() = default;

    /// Reads the first token. The parser calls it once.
    virtual void Initialize();

    /// The next token; at the end of the text, the one of the document end.
    const text::Token& LookAheadToken() const { return lookAheadToken; }
    /// The last token consumed, or null.
    const text::Token* Token() const { return consumedCount > 0 ? &token : nullptr; }
    bool IsAtEnd() const { return lookAheadToken.Id() == TokenIdProviderBase::DocumentEnd; }

    /// Consumes the next token. Does nothing at the end of the text. Throws an OperationCanceledException once nobody wants
    /// the result of the parse.
    void Advance();
    /// Consumes the next token, then all up to one with one of these ids. Answers whether there is one.
    bool AdvanceTo(std::initializer_list<int32_t> tokenIds);

    /// Whether the next tokens have exactly these ids.
    virtual bool AreNext(std::initializer_list<int32_t> tokenIds);
    /// The token that many places ahead: 1 is the next one.
    virtual text::Token GetLookAheadToken(int count);

    /// Goes back when it ends, however far the reader was advanced meanwhile.
    class SavePoint {
    public:
        explicit SavePoint(TokenReaderBase& tokenReader) : tokenReader(tokenReader) { tokenReader.Push(); }
        ~SavePoint() { tokenReader.Pop(); }
        SavePoint(const SavePoint&) = delete;

    private:
        TokenReaderBase& tokenReader;
    };
    /// The number of open save points: above 0, the parser only looks ahead.
    int StackLevel() const { return int(savedStates.size()); }

    /// The end of the last token consumed; after an error, the start of the next one.
    int32_t Offset() const;
    /// How many tokens were consumed so far.
    int32_t ConsumedCount() const { return consumedCount; }
    /// Set by the parser when a term has failed, cleared by Advance.
    void SetIsParserInErrorState() { isParserInErrorState = true; }

    /// The text that is being read.
    ITextBufferReader& Reader() const { return reader; }
    std::u16string GetTokenText(const text::Token& token) const;
    TextPosition OffsetToPosition(int32_t offset) const;

protected:
    /// The text reader must outlive this one.
    explicit TokenReaderBase(ITextBufferReader& reader) : reader(reader) {}
    TokenReaderBase(const TokenReaderBase&) = delete;

    /// Reads a token from the text, behind the one that was read last.
    virtual text::Token GetNextToken() = 0;
    /// What the tokens are read for. Null without a parser.
    const ParseRequest* Request() const { return request; }
    /// Throws an OperationCanceledException once nobody wants the result of the parse.
    void CheckRequest() const;
    static constexpr int32_t TokensBetweenChecks = 1024;

    /// Readers with a state of their own save and restore it, too, after calling their base.
    virtual void Push();
    virtual void Pop();

private:
    friend class LLParserBase;

    struct State {
        text::Token token;
        text::Token lookAheadToken;
        int32_t consumedCount;
        bool isParserInErrorState;
    };

    ITextBufferReader& reader;
    const ParseRequest* request = nullptr;
    text::Token token;
    text::Token lookAheadToken;
    int32_t consumedCount = 0;
    bool isParserInErrorState = false;
    std::vector<State> savedStates;
};

}  // namespace veltramond::text::parsing
