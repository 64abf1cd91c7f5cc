/*
 * Lets a lexer read texts that have code in them, such as formatted strings. AddStates must come
 * first: it gives the lexer states for the text, code and format of each kind, and one for
 * brackets that they share. GetNextToken then serves these states, and ReadCode hands the code in
 * them to the lexer's default state. Before a brace opens code, EndSearch reads ahead to see
 * whether that code is closed, so that a brace without a partner remains text and does not swallow
 * what follows.
 */
#include "veltramond/languages/shared/code_in_text.h"

#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages {
namespace {

using text::ITextBufferReader;
using text::LexicalScope;
using text::MatchType;
using text::MergableLexerResult;
using Escape = TextKind::Escape;

/// Another reader's text up to an offset.
class ReaderUpTo final : public ITextBufferReader {
public:
    // Starts where the source is, but has an offset of its own. It keeps a reference, so the
    // source must outlive it.
    ReaderUpTo(ITextBufferReader& source, int32_t end)
        : ITextBufferReader(source.Offset(), source.Position()), source(source), end(end) {}

    int32_t Length() const override { return end; }
    int32_t OffsetDelta() const override { return source.OffsetDelta(); }
    text::TextPosition PositionDelta() const override { return source.PositionDelta(); }
    std::unique_ptr<ITextBufferReader> Clone() const override { return source.Clone(); }

private:
    text::TextRun FindRun(int32_t place) const override {
        text::TextRun run = source.RunAt(place);
        // A run may reach beyond the end: of one that starts at 100 with 500 characters, 200 are
        // left when the end is 300.
        run.characters = run.characters.substr(0, end - run.start);
        return run;
    }

    ITextBufferReader& source;
    int32_t end;
};

char16_t ClosingBracket(char16_t opening) {
    return opening == u'(' ? u')' : opening == u'[' ? u']' : opening == u'{' ? u'}' : u'\0';
}

bool IsClosingBracket(char16_t character) {
    return character == u')' || character == u']' || character == u'}';
}

void Skip(ITextBufferReader& reader, int32_t count) {
    reader.SetOffset(reader.Offset() + count);
}

/// How often a character comes next.
int32_t CountNext(ITextBufferReader& reader, char16_t character) {
    int32_t start = reader.Offset();
    while (reader.Peek() == character) reader.Read();
    int32_t count = reader.Offset() - start;
    // The reader goes back to where it was, so callers have to skip the characters themselves.
    reader.SetOffset(start);
    return count;
}

/// Goes behind a prefix. Lexers ask this for each token, mostly in vain.
bool SkipPrefix(ITextBufferReader& reader, std::u16string_view prefix) {
    int32_t start = reader.Offset();
    for (char16_t character : prefix) {
        if (reader.Peek() != character) {
            // In the common case the first character already differs, and the reader need not be
            // set at all.
            if (reader.Offset() > start) reader.SetOffset(start);
            return false;
        }
        reader.Read();
    }
    return true;
}

bool ReadTextStart(ITextBufferReader& reader, const TextKind& kind) {
    int32_t start = reader.Offset();
    for (std::u16string_view prefix : kind.prefixes) {
        if (!SkipPrefix(reader, prefix)) continue;
        int32_t count = CountNext(reader, kind.quote);
        bool isStart = count >= kind.quoteCount;
        // Without escapes the number must match exactly, so that four quotes do not begin a text
        // that is marked by three.
        if (kind.escape == Escape::None) isStart = count == kind.quoteCount;
        // Two are an empty text, and three begin a long one.
        if (kind.escape >= Escape::Backslash && kind.quoteCount == 1) isStart = count == 1 || count == 2;
        int32_t end = reader.Offset() + kind.quoteCount;
        // `canStart` is asked in front of the prefix. When it refuses it must leave the reader
        // there, since the next prefix is tried from that place.
        reader.SetOffset(start);
        if (!isStart || (kind.canStart && !kind.canStart(reader))) continue;
        reader.SetOffset(end);
        return true;
    }
    return false;
}

/// Goes behind a backslash and what it takes with it.
void SkipEscape(ITextBufferReader& reader, const TextKind& kind) {
    reader.Read();
    char16_t escaped = reader.Peek();
    // A backslash does not escape a brace. The brace is left for ReadText, which decides whether
    // code starts there.
    if (escaped == u'{' || escaped == u'}') return;
    // The line end stays unread, so that a text of one line can end at it.
    if (IsLineTerminator(escaped) && kind.escape != Escape::BackslashAlsoAtLineEnd) return;
    reader.Read();
    if (!kind.hasNamedCharacters || escaped != u'N' || reader.Peek() != u'{') return;
    // The braces of `\N{DASH}` are a character's name, not code. If the closing one is missing,
    // the quote or the line end stops the search, so that the text can still end.
    while (reader.Peek() && reader.Peek() != kind.quote && !IsLineTerminator(reader.Peek()))
        if (reader.Read() == u'}') return;
}

/// Reads text up to its end or to braces that may start code. Those at the reader itself do not.
void ReadText(ITextBufferReader& reader, const TextKind& kind, bool isFormat) {
    const int32_t start = reader.Offset();
    while (!reader.IsAtEnd()) {
        char16_t next = reader.Peek();
        if (next == kind.quote) {
            int32_t count = CountNext(reader, next);
            // With doubled quotes, `"""` is read as two that stand for one, followed by one that
            // ends the text. In other kinds, fewer quotes than `quoteCount` are plain text.
            bool isDoubled = kind.escape == Escape::DoubledQuote && count > 1;
            if (!isDoubled && count >= kind.quoteCount) return;
            Skip(reader, isDoubled ? 2 : count);
        } else if (next == u'{') {
            int32_t count = CountNext(reader, next);
            int32_t codeStart = reader.Offset() + count - kind.braceCount;
            // Pairs of brace groups are text, and a rest may start code. With a `braceCount` of 1,
            // `{{{` gives 3 % 2 = 1, so the third brace starts code, while `{{` gives 0. With 2,
            // `{{{` gives 3 % 4 = 3, so one brace is text and the last two start code. Braces
            // right at `start` are passed over, or the reader would not move.
            bool mayStartCode = count % (2 * kind.braceCount) >= kind.braceCount && codeStart > start;
            reader.SetOffset(mayStartCode ? codeStart : reader.Offset() + count);
            if (mayStartCode) return;
        } else if (next == u'\\' && kind.escape >= Escape::Backslash) {
            SkipEscape(reader, kind);
        } else if ((kind.isOneLine && IsLineTerminator(next)) ||
                   (isFormat && next == u'}' && CountNext(reader, next) >= kind.braceCount)) {
            return;
        } else {
            reader.Read();
        }
    }
}

}  // namespace

bool IsLineTerminator(char16_t character) {
    return character == u'\n' || character == u'\u0085' || character == u'\u2028' || character == u'\u2029';
}

/// Reads ahead from a brace, as the lexer would, to find out whether the code behind it has an end.
class CodeInText::EndSearch {
public:
    // Searches on a reader of its own, so the source stays at the brace. The first place stands
    // for that brace.
    EndSearch(const CodeInText& owner, ITextBufferReader& source, const TextKind& kind)
        : owner(owner), reader(source, FindLimit(source)), places{{Code, &kind, source.Offset()}} {
        Skip(reader, kind.braceCount);
    }

    /// What is read again counts again: unfinished code in unfinished code takes no longer.
    bool Run() {
        // The count is taken before LeaveCode moves the reader back, so it bounds the work as a
        // whole. When it runs out with places still open, the brace counts as text.
        for (int32_t count = reader.Offset() - places.front().start; count < LongestCode && !places.empty();) {
            int32_t start = reader.Offset();
            bool isInText = places.back().part == Text || places.back().part == Format;
            bool isGood = !reader.IsAtEnd() && (isInText ? ReadInText(places.back()) : ReadInCode(places.back()));
            count += reader.Offset() - start;
            if (!isGood && !LeaveCode()) return false;
        }
        return places.empty();
    }

private:
    static constexpr int32_t LongestCode = 2000;

    struct Place {
        Part part;
        const TextKind* kind;
        int32_t start;
        char16_t closingBracket = u'\0';
        int32_t line = 0;
    };

    static int32_t FindLimit(const ITextBufferReader& source) {
        return std::min(source.Length(), source.Offset() + LongestCode);
    }

    void Enter(Part part, const TextKind& kind, char16_t closingBracket = u'\0') {
        places.push_back({part, &kind, reader.Offset(), closingBracket, reader.Position().line});
    }

    // The place is passed by value, since entering or leaving one changes the vector that it comes
    // from.
    bool ReadInText(Place place) {
        const TextKind& kind = *place.kind;
        if (CountNext(reader, u'{') == kind.braceCount && reader.Offset() != refusedStart) {
            // Entered before the braces are skipped, so that `start` is the brace to which
            // LeaveCode may have to return.
            Enter(Code, kind);
            Skip(reader, kind.braceCount);
            return true;
        }
        int32_t start = reader.Offset();
        ReadText(reader, kind, place.part == Format);
        // If the reader has not moved, it stands at something that ends this place.
        if (reader.Offset() > start) return true;
        places.pop_back();
        if (place.part == Text) {
            // A text ends behind its quotes or, when it has just one line, behind the line end.
            Skip(reader, reader.Peek() == kind.quote ? kind.quoteCount : 1);
            return true;
        }
        // A format that stops at a quote or a line end has not been closed, and neither has its
        // code. A closing brace ends both, so two places are removed.
        if (reader.Peek() != u'}') return false;
        places.pop_back();
        Skip(reader, kind.braceCount);
        return true;
    }

    bool ReadInCode(Place place) {
        char16_t next = reader.Peek();
        for (const TextKind& kind : owner.kinds) {
            if (!ReadTextStart(reader, kind)) continue;
            Enter(Text, kind);
            return true;
        }
        // A colon starts a format directly in the code but not within brackets: the one in
        // `{a[1:2]}` belongs to the slice.
        if (place.part == Code && next == u':') {
            Enter(Format, *place.kind);
            ReadText(reader, *place.kind, true);
            return true;
        }
        if (char16_t closingBracket = ClosingBracket(next)) {
            Enter(Brackets, *place.kind, closingBracket);
            reader.Read();
            return true;
        }
        if (IsClosingBracket(next)) return CloseBracket();
        int32_t start = reader.Offset();
        auto token = owner.ReadCode(reader, *owner.lexer->DefaultLexicalState());
        // Where the lexer finds no token, one character is skipped so that the search moves on.
        int32_t end = token ? reader.Offset() : start + 1;
        // `isBeyondCode` looks at the token from its start, so the reader goes back for the
        // question and then behind the token again. Within brackets it is not asked.
        reader.SetOffset(start);
        bool isBeyond =
            token && place.part == Code && owner.isBeyondCode && owner.isBeyondCode(reader, token.lexerData.tokenId);
        reader.SetOffset(end);
        return !isBeyond;
    }

    /// Round and square brackets lack their partners while somebody types. What is around them ends them, but only in their
    /// own line: below it, the bracket is more likely one of other code.
    bool CloseBracket() {
        while (places.back().part == Brackets && places.back().closingBracket != reader.Peek()) {
            // In `{f(a}` the round bracket is dropped at the brace, which then closes the code. An
            // open curly bracket is not dropped, and the search for this code fails.
            if (places.back().closingBracket == u'}' || places.back().line != reader.Position().line) return false;
            places.pop_back();
        }
        const Place& place = places.back();
        int32_t count = place.part == Code ? place.kind->braceCount : 1;
        // Also refuses a round or square bracket that closes nothing, as no closing brace comes
        // next there.
        if (place.part == Code && CountNext(reader, u'}') < count) return false;
        Skip(reader, count);
        places.pop_back();
        return true;
    }

    /// The innermost code has no end: its brace is text, from which reading goes on. False when that is the brace in
    /// question.
    bool LeaveCode() {
        while (places.back().part != Code) places.pop_back();
        // The first place is code, so the loop above stops there at the latest.
        if (places.size() == 1) return false;
        // Remembered so that ReadInText takes this brace as text when it comes to it again.
        refusedStart = places.back().start;
        reader.SetOffset(refusedStart);
        places.pop_back();
        return true;
    }

    const CodeInText& owner;
    ReaderUpTo reader;
    /// What is open, innermost last.
    std::vector<Place> places;
    /// The brace that was found to be text last.
    int32_t refusedStart = -1;
};

// The scopes keep `this` and references to the kinds, so this object and its list of kinds must
// stay where they are for as long as the lexer uses the states. The ids from `firstId` on are
// handed out in groups of StatesPerKind, and GetNextToken relies on that order.
void CodeInText::AddStates(text::MergableLexerBase& owner, int32_t firstId) {
    lexer = &owner;
    firstStateId = firstId;
    auto addState = [&owner](int32_t id, std::u16string key) {
        auto state = base::Make<text::ProgrammaticLexicalState>(id, std::move(key));
        owner.LexicalStates().Add(state);
        return state;
    };
    auto addScope = [](text::LexicalState& state, auto start, auto end) {
        auto scope = base::Make<text::ProgrammaticLexicalScope>(std::move(start), std::move(end));
        scope->SetIsAncestorEndScopeCheckEnabled(false);
        state.LexicalScopes().Add(scope);
        return scope;
    };
    // Begins or ends at certain characters.
    auto at = [](char16_t character, int32_t count, int32_t id) {
        return [=](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
            if (CountNext(reader, character) < count) return {};
            Skip(reader, count);
            return {MatchType::ExactMatch, {scope, id}};
        };
    };

    auto inBrackets = addState(BracketsId(), u"Brackets");
    auto atBracket = [this](char16_t bracket) {
        return [this, bracket](ITextBufferReader& reader, const LexicalScope& scope) {
            return reader.Peek() == bracket ? ReadCode(reader, scope) : MergableLexerResult();
        };
    };
    for (char16_t opening : {u'(', u'[', u'{'}) {
        auto scope = addScope(*inBrackets, atBracket(opening), atBracket(ClosingBracket(opening)));
        // Matches CloseBracket: what is around round and square brackets may end them, but curly
        // ones wait for their partner.
        scope->SetIsAncestorEndScopeCheckEnabled(opening != u'{');
    }
    inBrackets->ChildLexicalStates().Add(inBrackets);

    // States in which a text may begin. They are joined with the texts after the loop, when those
    // of later kinds exist too, so that a text of one kind can stand in the code of another.
    std::vector<text::LexicalState*> withCode = {owner.DefaultLexicalState(), inBrackets.get()};
    std::vector<text::LexicalState*> withText;
    int32_t id = firstId;
    for (const TextKind& kind : kinds) {
        std::u16string name = std::u16string(kind.prefixes.front()).append(kind.quoteCount, kind.quote);
        auto inText = addState(id + Text, u"Text " + name);
        auto inCode = addState(id + Code, u"Code " + name);
        auto inFormat = addState(id + Format, u"Format " + name);
        id += StatesPerKind;

        addScope(
            *inText,
            [this, &kind](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
                if (!ReadTextStart(reader, kind)) return {};
                return {MatchType::ExactMatch, {scope, ids.start}};
            },
            [this, &kind, atQuotes = at(kind.quote, kind.quoteCount, ids.end)](ITextBufferReader& reader,
                                                                               const LexicalScope& scope) {
                // The line end that closes a text of one line is read by the language's own lexer,
                // so it keeps its usual token.
                return kind.isOneLine && IsLineTerminator(reader.Peek()) ? ReadCode(reader, scope) : atQuotes(reader, scope);
            });
        addScope(
            *inCode,
            [this, &kind](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
                // ReadText stops at the last braces of a longer row, so an exact count is enough
                // here. If the search fails, no scope opens and GetNextToken reads the brace as
                // text.
                if (CountNext(reader, u'{') != kind.braceCount || !EndSearch(*this, reader, kind).Run()) return {};
                Skip(reader, kind.braceCount);
                return {MatchType::ExactMatch, {scope, ids.codeStart}};
            },
            at(u'}', kind.braceCount, ids.codeEnd));
        auto format = addScope(
            *inFormat,
            [this, &kind](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
                if (reader.Peek() != u':') return {};
                // Reads from the colon up to the closing brace or to code within the format, as in
                // `{x:{width}}`.
                ReadText(reader, kind, true);
                return {MatchType::ExactMatch, {scope, ids.format}};
            },
            [](ITextBufferReader&, const LexicalScope&) { return MergableLexerResult(); });
        // What ends the code ends its format, too.
        format->SetIsAncestorEndScopeCheckEnabled(true);

        inText->ChildLexicalStates().Add(inCode);
        // Formats may hold code, and code may hold a format, so the two refer to each other.
        inFormat->ChildLexicalStates().Add(inCode);
        inCode->ChildLexicalStates().Add(inFormat);
        inCode->ChildLexicalStates().Add(inBrackets);
        withCode.push_back(inCode.get());
        withText.push_back(inText.get());
    }
    for (auto* state : withCode)
        for (auto* inText : withText) state->ChildLexicalStates().Add(inText);
}

MergableLexerResult CodeInText::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    // Undoes the numbering of AddStates: the quotient by StatesPerKind is the kind and the
    // remainder is the part. The state for brackets belongs to no kind and is asked for first.
    int32_t index = state.Id() - firstStateId;
    int32_t part = state.Id() == BracketsId() ? Brackets : index % StatesPerKind;
    // A closing bracket gives no token here, which leaves it to the scopes that end with it.
    if (part == Code || part == Brackets)
        return IsClosingBracket(reader.Peek()) ? MergableLexerResult() : ReadCode(reader, state);
    int32_t start = reader.Offset();
    ReadText(reader, kinds[index / StatesPerKind], part == Format);
    // Nothing was read, so the reader is at an end of the text, and an empty result leaves that to
    // the scopes.
    if (reader.Offset() == start) return {};
    return {MatchType::ExactMatch, {state, part == Format ? ids.format : ids.text}};
}

MergableLexerResult CodeInText::ReadCode(ITextBufferReader& reader, const text::TokenOrigin& origin) const {
    MergableLexerResult result = lexer->GetNextToken(reader, *lexer->DefaultLexicalState());
    // The lexer was asked in its default state, so the token would belong there. It is given the
    // state or scope in which it really stands, by address, so that one must outlive the token.
    if (result) result.lexerData.origin = &origin;
    return result;
}

}  // namespace veltramond::languages
