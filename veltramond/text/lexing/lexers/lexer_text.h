#pragma once

#include "veltramond/text/lexing/lexers/lexical_automaton.h"
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

namespace veltramond::text {

/// A text as a run of the lexer reads it. It can tell how far the lexer has looked: a token that looked at a character may
/// be another one when the character changes.
class LexerText {
public:
    using Extent = LexicalAutomaton::Extent;

    /// Lexers written in code get this very reader. How far they look is not noted.
    explicit LexerText(ITextBufferReader& reader);
    explicit LexerText(StringTree text);
    ~LexerText();

    int32_t Length() const { return length; }
    char16_t At(int32_t place) {
        EnsureRunAt(place);
        return run[place];
    }

    /// Goes to a place inside the text. Whatever is read is read from there.
    void GoTo(int32_t value, const TextPosition& valuePosition) {
        offset = value;
        position = valuePosition;
    }
    char16_t Next() { return At(offset); }
    bool IsNext(std::u16string_view expected);
    bool IsAtLineStart();
    LexicalAutomaton::Match Match(const LexicalAutomaton& automaton) {
        EnsureRunAt(offset);
        return automaton.MatchAt(offset, run, *source, extent);
    }
    /// For the few patterns that an automaton cannot take.
    RegexMatch Match(const RegexCode& code);
    /// The first text between the place and an offset that matches.
    std::u16string FindText(const RegexCode& code, int32_t end);
    /// For lexers written in code.
    ITextBufferReader& Reader();

    /// The position of an offset behind the place.
    TextPosition PositionAt(int32_t end);
    /// What was looked at from the place that the text stands at.
    Extent TakeExtent();

private:
    class PieceReader;

    void EnsureRunAt(int32_t place) {
        if (!run.Holds(place)) run = source->RunAt(place);
    }

    std::unique_ptr<ITextBufferReader> source;
    int32_t length;
    int32_t offset = 0;
    TextPosition position;
    TextRun run;
    Extent extent;

    ITextBufferReader* givenReader = nullptr;
    std::unique_ptr<PieceReader> reader;
    std::unique_ptr<RegexMatcher> matcher;
};

}  // namespace veltramond::text
