/*
 * Splits Python text into tokens and decides where words such as `match`, `case` and `type` are
 * keywords. GetNextToken gives the states inside formatted strings to formattedStrings and reads
 * code with ReadToken. A word that depends on its place goes on to IsKeywordHere, which looks
 * ahead with LineTokens and back with CharacterBefore. All of them move one shared reader, so
 * whoever looks around must put it back to the end of the word.
 */
#include "veltramond/languages/python/syntax/python_lexer.h"

#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <vector>

namespace veltramond::languages::python {
namespace {

using text::ITextBufferReader;
using TokenId = PythonTokenId;

// Four delimiters, one or three of either quote, with a plain and a raw kind for each, make eight
// kinds. Python 2 gets an empty list.
std::vector<TextKind> FormattedStringsOf(PythonVersion version) {
    std::vector<TextKind> kinds;
    if (version == PythonVersion::Version2) return kinds;
    for (char16_t quote : {u'"', u'\''}) {
        for (int32_t quotes : {1, 3}) {
            TextKind kind = {.prefixes = {u"f", u"F", u"t", u"T"},
                             .escape = TextKind::Escape::BackslashAlsoAtLineEnd,
                             .quote = quote,
                             .quoteCount = quotes,
                             .isOneLine = quotes == 1,
                             .hasNamedCharacters = true};
            kinds.push_back(kind);
            // The raw kind reuses the rest of the plain one, of which the list already holds a
            // copy. In a raw text `\N{...}` names no character, so its braces are not exempt from
            // holding code.
            kind.prefixes = {u"fr", u"fR", u"Fr", u"FR", u"rf", u"rF", u"Rf", u"RF",
                             u"tr", u"tR", u"Tr", u"TR", u"rt", u"rT", u"Rt", u"RT"};
            kind.hasNamedCharacters = false;
            kinds.push_back(kind);
        }
    }
    return kinds;
}

/// The tokens of a logical line without its blanks. A bracket that was opened before the first one ends them, too.
class LineTokens {
public:
    // The limit counts from where the reader stands now, so this must be made while the reader is
    // still right behind the word in question.
    LineTokens(ITextBufferReader& reader, PythonVersion version)
        : reader(reader), version(version), limit(reader.Offset() + LongestLine) {}

    /// LineTerminator at the end of the line, and where it is too long to be read.
    int32_t Next() {
        while (!reader.IsAtEnd() && reader.Offset() < limit) {
            int32_t id = ReadToken(reader, version);
            switch (id) {
                case TokenId::Whitespace:
                case TokenId::LineContinuation:
                case TokenId::CommentSingleLine:
                    continue;
                case TokenId::LineTerminator:
                    // Inside brackets a line end is only a blank, and the logical line goes on.
                    if (depth > 0) continue;
                    return id;
                case TokenId::OpenParenthesis:
                case TokenId::OpenSquareBrace:
                case TokenId::OpenCurlyBrace:
                    ++depth;
                    return id;
                case TokenId::CloseParenthesis:
                case TokenId::CloseSquareBrace:
                case TokenId::CloseCurlyBrace:
                    // A closing bracket without an opening one belongs to a bracket around the
                    // word. In `f(match)` the `)` behind `match` takes the depth from 0 to -1 and
                    // is reported as the end. Callers must stop there, so that the depth stays
                    // negative for BeginsInBrackets.
                    return --depth < 0 ? int32_t(TokenId::LineTerminator) : id;
                default:
                    return id;
            }
        }
        // The end of the text gives the same answer as the end of a line.
        return TokenId::LineTerminator;
    }
    bool IsInBrackets() const { return depth > 0; }
    /// Whether a bracket around the first token has been met.
    bool BeginsInBrackets() const { return depth < 0; }

private:
    static constexpr int32_t LongestLine = 2000;

    ITextBufferReader& reader;
    PythonVersion version;
    int32_t limit;
    int depth = 0;
};

/// `match value:`
bool IsMatchStatement(LineTokens tokens) {
    // The last token must be a colon with something before it. `match x:` has two tokens and
    // passes; `match: int` ends in a name, and `match:` has one token only.
    int32_t first = tokens.Next(), last = TokenId::Invalid, count = 0;
    for (int32_t id = first; id != TokenId::LineTerminator; id = tokens.Next(), ++count) {
        // `match.group()` uses a variable of that name. A second dot is let through, since an
        // ellipsis may be the value to match.
        bool isMember = first == TokenId::Dot && count == 1 && id != TokenId::Dot;
        if (isMember) return false;
        last = id;
    }
    // A slice over several lines can end in a colon too: in `a[` with `match(x):]` on the next
    // line, the `]` ends the tokens right behind one. The depth tells this from a statement.
    return last == TokenId::Colon && count > 1 && !tokens.BeginsInBrackets();
}

/// `case pattern:`, maybe with more on its line.
bool IsCaseClause(LineTokens tokens) {
    int32_t id = tokens.Next();
    // These follow a variable called `case`, as in `case = 1`, `case: int`, `case.x` and `case, x
    // = y`.
    if (id == TokenId::OperatorAssignment || id == TokenId::Colon || id == TokenId::Dot || id == TokenId::Comma)
        return false;
    bool hasCondition = false;
    for (; id != TokenId::LineTerminator; id = tokens.Next()) {
        // The colon in `case {"a": x}:` and the `=` in `case Point(x=0):` say nothing about the
        // clause. Only tokens outside brackets count.
        if (tokens.IsInBrackets()) continue;
        if (id == TokenId::Colon) return true;
        // In `case[0] = lambda: 1` the `=` must end the search before the colon of the lambda is
        // taken for that of a clause. Behind `if` a lambda may stand, as part of the condition.
        hasCondition |= id == TokenId::KeywordIf;
        // Arguments
        if (id == TokenId::OperatorAssignment || (id == TokenId::KeywordLambda && !hasCondition)) return false;
    }
    return false;
}

/// `type Name =` or `type Name[`
bool IsTypeStatement(LineTokens tokens) {
    // The new name may itself be such a word, as in `type match = int`; the test relies on the
    // order of the ids. `type(x)` and `type = 3` fail here, as no name follows.
    int32_t name = tokens.Next();
    bool isName = TokenId::IsName(name) || (name >= TokenId::KeywordCase && name <= TokenId::KeywordType);
    if (!isName) return false;
    int32_t next = tokens.Next();
    return next == TokenId::OperatorAssignment || next == TokenId::OpenSquareBrace;
}

/// What stands before the place on its logical line, as far as one sees without reading whole lines back; nothing at its
/// start.
char16_t CharacterBefore(ITextBufferReader& reader, int32_t place) {
    reader.SetOffset(place);
    while (reader.PeekReverse() == u' ' || reader.PeekReverse() == u'\t' || reader.PeekReverse() == u'\f')
        reader.ReadReverse();
    char16_t before = reader.ReadReverse();
    if (!IsLineTerminator(before)) return before;
    // Without a backslash before the line end, the place begins a logical line.
    if (reader.PeekReverse() != u'\\') return u'\0';
    // A comment does not go on.
    while (!reader.IsAtStart() && !IsLineTerminator(reader.PeekReverse()))
        if (reader.ReadReverse() == u'#') return u'\0';
    // Any character but the null tells the caller that the word does not begin its line.
    return u'\\';
}

}  // namespace

PythonLexer::PythonLexer(PythonVersion version)
    : version(version),
      formattedStrings(FormattedStringsOf(version),
                       {.start = TokenId::FormattedStringStart,
                        .text = TokenId::FormattedStringText,
                        .end = TokenId::FormattedStringEnd,
                        .codeStart = TokenId::FormattedCodeStart,
                        .codeEnd = TokenId::FormattedCodeEnd,
                        .format = TokenId::FormattedCodeFormat},
                       [](ITextBufferReader& reader, int32_t id) {
                           return TokenId::BeginsStatement(id) && reader.IsWhitespaceOnlyBeforeOnLine();
                       }) {
    SetKey(u"Python");
    SetTokenIdProvider(base::Make<TokenId>());
    auto stateIds = base::Make<PythonLexicalStateId>();
    SetLexicalStateIdProvider(stateIds);
    auto code = base::Make<text::ProgrammaticLexicalState>(PythonLexicalStateId::Default, u"Default");
    LexicalStates().Add(code);
    SetDefaultLexicalState(code);
    // Python 2 has neither the kinds of formatted strings nor states for them.
    if (version == PythonVersion::Version3) formattedStrings.AddStates(*this, PythonLexicalStateId::FirstFormattedString);
}

text::MergableLexerResult PythonLexer::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    if (formattedStrings.Owns(state)) return formattedStrings.GetNextToken(reader, state);
    int32_t start = reader.Offset();
    int32_t id = ReadToken(reader, version);
    // Nothing was recognised, so the reader goes back and the empty result consumes no text.
    if (id == TokenId::Invalid) {
        reader.SetOffset(start);
        return {};
    }
    // ReadToken knows only the spelling. The ids from KeywordAsync to KeywordType must stay
    // together for this test, and a word in the wrong place becomes an ordinary name.
    if (id >= TokenId::KeywordAsync && id <= TokenId::KeywordType && !IsKeywordHere(reader, start, id))
        id = TokenId::Identifier;
    return {text::MatchType::ExactMatch, {state, id}};
}

bool PythonLexer::IsKeywordHere(ITextBufferReader& reader, int32_t start, int32_t id) const {
    if (id == TokenId::KeywordAwait) return true;
    int32_t end = reader.Offset();
    // The order matters: LineTokens takes its limit from the reader before CharacterBefore moves
    // it, and SetOffset then brings the reader back for the first call of Next.
    LineTokens tokens(reader, version);
    char16_t before = CharacterBefore(reader, start);
    reader.SetOffset(end);
    bool isKeyword = false;
    switch (id) {
        case TokenId::KeywordAsync: {
            int32_t next = tokens.Next();
            isKeyword = next == TokenId::KeywordDef || next == TokenId::KeywordFor || next == TokenId::KeywordWith;
            break;
        }
        case TokenId::KeywordLazy: {
            int32_t next = tokens.Next();
            // Unlike `match` and `case`, this word may also follow `;` or `:` on its line, as in
            // `x = 1; lazy import y`.
            bool isStart = !before || before == u';' || before == u':';
            isKeyword = isStart && (next == TokenId::KeywordImport || next == TokenId::KeywordFrom);
            break;
        }
        case TokenId::KeywordMatch:
            // The cheap test comes first and spares reading the rest of the line where the word
            // does not begin it.
            isKeyword = !before && IsMatchStatement(tokens);
            break;
        case TokenId::KeywordCase:
            isKeyword = !before && IsCaseClause(tokens);
            break;
        case TokenId::KeywordType:
            isKeyword = IsTypeStatement(tokens);
            break;
    }
    // Next has read beyond the word. The token has to end where the word does.
    reader.SetOffset(end);
    return isKeyword;
}

}  // namespace veltramond::languages::python
