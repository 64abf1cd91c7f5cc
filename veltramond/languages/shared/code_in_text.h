#pragma once

#include "veltramond/text/lexing/lexers/mergable_lexer.h"

#include <functional>
#include <string_view>
#include <vector>

namespace veltramond::languages {

/// Whether a character ends a line of code.
bool IsLineTerminator(char16_t character);

/// A kind of text that may hold code in braces.
struct TextKind {
    enum class Escape {
        /// There is none. More quotes around a text let it hold fewer, so all that stand together begin it.
        None,
        DoubledQuote,
        /// It takes the next character with it, but neither a brace nor the end of the line.
        Backslash,
        BackslashAlsoAtLineEnd,
    };

    /// What may stand before the quotes.
    std::vector<std::u16string_view> prefixes;
    Escape escape = Escape::Backslash;
    char16_t quote = u'"';
    int32_t quoteCount = 1;
    /// So many braces start and end code. Fewer are text, and so are twice as many.
    int32_t braceCount = 1;
    /// The text ends with its line, though its code may run over lines.
    bool isOneLine = false;
    /// Of two kinds that look alike, the first one counts that says so. The reader stands before the prefix, and comes back.
    bool (*canStart)(text::ITextBufferReader& reader) = nullptr;
    /// The braces of \N{DASH} hold a name.
    bool hasNamedCharacters = false;
};

/// The lexical states for texts with code in them, which hold texts again. A lexer has one of these, adds the states to its
/// own, and hands them over when it is asked for their tokens:
///
///     CalcLexer() : texts({{.prefixes = {u"$"}, .isOneLine = true}}, {.start = TextStart, …}, isBeyondCode) {
///         …
///         SetDefaultLexicalState(state);
///         texts.AddStates(*this, FirstTextState);
///     }
///     MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
///         if (texts.Owns(state)) return texts.GetNextToken(reader, state);
///         …
///
/// The tokens of code are those that the lexer reads in its default state. Behind a colon that stands in no brackets, code
/// tells how its value is shown. That format is one token, unless it holds code.
class CodeInText {
public:
    struct TokenIds {
        int32_t start;
        int32_t text;
        int32_t end;
        int32_t codeStart;
        int32_t codeEnd;
        int32_t format;
    };
    /// Whether a token, before which the reader stands, shows that the code around it has no end: a semicolon, or a keyword
    /// that begins a line. Then the code's brace is text, and the lines below keep their colours while somebody types. Not
    /// asked in brackets.
    using EndTest = std::function<bool(text::ITextBufferReader& reader, int32_t tokenId)>;

    CodeInText(std::vector<TextKind> kinds, const TokenIds& ids, EndTest isBeyondCode = nullptr)
        : kinds(std::move(kinds)), ids(ids), isBeyondCode(std::move(isBeyondCode)) {}
    CodeInText(const CodeInText&) = delete;

    /// Adds the states to a lexer that has its default state. Texts begin there, and in code. The ids of the states count
    /// from the first one on, and nobody else has them.
    void AddStates(text::MergableLexerBase& lexer, int32_t firstStateId);
    bool Owns(const text::LexicalState& state) const { return state.Id() >= firstStateId && state.Id() <= BracketsId(); }
    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const;

private:
    class EndSearch;
    /// Each kind has states of its own, but the one for brackets in code.
    enum Part : int32_t { Text, Code, Format, Brackets };
    static constexpr int32_t StatesPerKind = Brackets;

    int32_t BracketsId() const { return firstStateId + StatesPerKind * static_cast<int32_t>(kinds.size()); }
    text::MergableLexerResult ReadCode(text::ITextBufferReader& reader, const text::TokenOrigin& origin) const;

    const std::vector<TextKind> kinds;
    const TokenIds ids;
    const EndTest isBeyondCode;
    const text::MergableLexerBase* lexer = nullptr;
    int32_t firstStateId = 0;
};

}  // namespace veltramond::languages
