/*
 * Checks how CodeInText splits strings with embedded code into text, code and format tokens, under
 * rules like those of C#, Visual Basic and Python. A small lexer reads plain tokens itself and
 * leaves the states of texts to CodeInText; what sets the languages apart is a list of TextKind
 * and a test for where the search for the end of code gives up. Expected tokens are written in the
 * notation of DescribeTokens. ExpectTokens checks each sample alone, then joins them and edits the
 * result character by character, comparing a provider that knew the former text with a fresh one.
 */
#include "veltramond/languages/shared/code_in_text.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <gtest/gtest.h>

namespace veltramond::languages {
namespace {

using text::ITextBufferReader;
using text::MergableLexerResult;
using Escape = TextKind::Escape;

/// Words, signs and plain strings, and the texts of one of three languages.
class SmallLexer final : public text::MergableLexerBase {
public:
    enum TokenId { Blank = 1, LineEnd, Word, String, Sign, TextStart, TextPart, TextEnd, CodeStart, CodeEnd, Format };
    // The default state has id 1, so the states that CodeInText adds are numbered from 2.
    static constexpr int32_t FirstTextState = 2;

    SmallLexer(std::vector<TextKind> kinds, CodeInText::EndTest isBeyondCode)
        : texts(std::move(kinds),
                {.start = TextStart,
                 .text = TextPart,
                 .end = TextEnd,
                 .codeStart = CodeStart,
                 .codeEnd = CodeEnd,
                 .format = Format},
                std::move(isBeyondCode)) {
        auto state = base::Make<text::ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
        texts.AddStates(*this, FirstTextState);
    }

    MergableLexerResult GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const override {
        // States of CodeInText go to it. In any other state ReadToken finds a token whatever
        // comes, and the state stays as it is.
        if (texts.Owns(state)) return texts.GetNextToken(reader, state);
        return {text::MatchType::ExactMatch, {state, ReadToken(reader)}};
    }

private:
    /// Goes on behind the first quote.
    static void ReadString(ITextBufferReader& reader, char16_t quote) {
        // The opening quote has been read, so two more make a long string. An empty "" has only
        // one more and counts as short: its second quote ends it at once.
        bool isLong = reader.Peek(1) == quote && reader.Peek(2) == quote;
        if (isLong) reader.SetOffset(reader.Offset() + 2);
        // Counts quotes in a row, as any other character sets the count back to 0: a long string
        // goes on behind two quotes and ends at three. A short one stops before a line break,
        // which then becomes a LineEnd of its own.
        for (int32_t quotes = 0; quotes < (isLong ? 3 : 1) && !reader.IsAtEnd() && (isLong || reader.Peek() != u'\n');)
            quotes = reader.Read() == quote ? quotes + 1 : 0;
    }
    // Takes at least one character, so the lexer moves on whatever it meets.
    static TokenId ReadToken(ITextBufferReader& reader) {
        char16_t first = reader.Read();
        if (first == u'\n') return LineEnd;
        if (first == u' ') return Blank;
        if (first == u'"' || first == u'\'') {
            ReadString(reader, first);
            return String;
        }
        // A conversion is one word.
        if (!base::IsLetterOrDigit(first) && (first != u'!' || !base::IsLetter(reader.Peek()))) {
            // Joins a sign with the = behind it, so != is one token. A ! before a letter does not
            // get here: in a!r, the !r is read as a word.
            if (reader.Peek() == u'=') reader.Read();
            return Sign;
        }
        while (base::IsLetterOrDigit(reader.Peek())) reader.Read();
        return Word;
    }

    CodeInText texts;
};

base::Ref<SmallLexer> MakeCSharp() {
    std::vector<TextKind> kinds = {{.prefixes = {u"$"}, .isOneLine = true},
                                   {.prefixes = {u"$@", u"@$"}, .escape = Escape::DoubledQuote}};
    // Three prefixes with three to six quotes each make twelve kinds. The number of $ is also the
    // number of braces that open code, so in a text that starts with $$ a single { is text.
    for (std::u16string_view prefix : {u"$", u"$$", u"$$$"})
        for (int32_t quotes = 3; quotes <= 6; ++quotes)
            kinds.push_back({.prefixes = {prefix},
                             .escape = Escape::None,
                             .quoteCount = quotes,
                             .braceCount = static_cast<int32_t>(prefix.size())});
    // The search for the end of code gives up at a semicolon, and the brace becomes text: $"a{b";
    // yields “a” and “{b”.
    return base::Make<SmallLexer>(std::move(kinds),
                                  [](ITextBufferReader& reader, int32_t) { return reader.Peek() == u';'; });
}

/// A text that nobody has closed yet ends with its line.
base::Ref<SmallLexer> MakeVisualBasic() {
    // Expects the reader before the prefix and puts it back there. The two characters skipped are
    // $ and the opening quote; any further quote in the rest of the text counts as a closing one.
    auto isOpen = [](ITextBufferReader& reader) {
        int32_t start = reader.Offset();
        reader.SetOffset(start + 2);
        bool isClosed = reader.ReadThrough(u'"', reader.Length());
        reader.SetOffset(start);
        return !isClosed;
    };
    // Both kinds have the same prefix, and canStart tells them apart. Without a further quote, $"a
    // ends at its line break; with one on the next line, the break belongs to the text.
    std::vector<TextKind> kinds = {
        {.prefixes = {u"$"}, .escape = Escape::DoubledQuote, .isOneLine = true, .canStart = isOpen},
        {.prefixes = {u"$"}, .escape = Escape::DoubledQuote}};
    return base::Make<SmallLexer>(std::move(kinds), nullptr);
}

base::Ref<SmallLexer> MakePython() {
    std::vector<TextKind> kinds;
    for (char16_t quote : {u'"', u'\''}) {
        for (int32_t quotes : {1, 3}) {
            TextKind kind = {.prefixes = {u"f", u"F"},
                             .escape = Escape::BackslashAlsoAtLineEnd,
                             .quote = quote,
                             .quoteCount = quotes,
                             .isOneLine = quotes == 1,
                             .hasNamedCharacters = true};
            // Each kind gets a raw twin that differs in its prefixes and in hasNamedCharacters:
            // \N{DASH} is text behind f', but behind rf' its brace starts code.
            kinds.push_back(kind);
            kind.prefixes = {u"fr", u"rf", u"Rf"};
            kind.hasNamedCharacters = false;
            kinds.push_back(kind);
        }
    }
    // The reader stands before the token in question, and Peek counts from 1. A def that comes
    // first on its line starts a new statement, so an open { is given up there and the lines below
    // keep their usual tokens.
    return base::Make<SmallLexer>(std::move(kinds), [](ITextBufferReader& reader, int32_t id) {
        bool isDefinition = reader.Peek(1) == u'd' && reader.Peek(2) == u'e' && reader.Peek(3) == u'f';
        return id == SmallLexer::Word && isDefinition && reader.IsWhitespaceOnlyBeforeOnLine();
    });
}

/// The tokens of a range, but for blanks, each with marks that tell what it is.
std::string DescribeTokens(text::LexerContextProvider& provider, const base::Ref<SmallLexer>& lexer,
                           const text::TextSnapshotRange& range) {
    // One blank stands between tokens, so $"a{b}" becomes ‹$" “a” ‹{ b }› "›. Two pieces of text
    // in a row remain visible as two pairs of “”.
    std::u16string result;
    for (const text::Token& token : provider.GetTokens(lexer, range, nullptr, true).tokens) {
        std::u16string text = range.Snapshot()->GetSubstring(token.TextRange(), text::LineTerminator::Newline);
        switch (token.Id()) {
            case SmallLexer::Blank:
            case text::TokenIdProviderBase::DocumentEnd:
                continue;
            case SmallLexer::LineEnd:
                text = u"¶";
                break;
            case SmallLexer::TextStart:
            case SmallLexer::CodeStart:
                text = u"‹" + text;
                break;
            case SmallLexer::TextEnd:
            case SmallLexer::CodeEnd:
                text += u"›";
                break;
            case SmallLexer::TextPart:
                text = u"“" + text + u"”";
                break;
            case SmallLexer::Format:
                text = u"<" + text + u">";
                break;
        }
        result += (result.empty() ? u"" : u" ") + text;
    }
    return base::ToUtf8(result);
}

// The tokens must match the result of DescribeTokens exactly, marks and single blanks included.
struct Sample {
    std::u16string_view text;
    std::u16string_view tokens;
};

std::string DescribeTokens(const base::Ref<SmallLexer>& lexer, std::u16string_view text) {
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    return DescribeTokens(*base::Make<text::LexerContextProvider>(document), lexer, {snapshot, 0, snapshot->Length()});
}

/// The tokens of each line, where the last ones may be asked for first.
std::vector<std::string> DescribeLines(const base::Ref<text::CodeDocument>& document, text::LexerContextProvider& provider,
                                       const base::Ref<SmallLexer>& lexer, bool isLastFirst) {
    auto snapshot = document->CurrentSnapshot();
    std::vector<std::string> result(snapshot->Lines().Count());
    for (int32_t count = 0; count < snapshot->Lines().Count(); ++count) {
        // Results are filed by line number, so both orders give lists that can be compared. Asking
        // for the last line first makes the provider start where an earlier line may have opened a
        // text.
        int32_t line = isLastFirst ? snapshot->Lines().Count() - 1 - count : count;
        result[line] = DescribeTokens(provider, lexer, {snapshot, snapshot->Lines().GetLineTextRange(line)});
    }
    return result;
}

/// Deletes each character and types it again. Whoever knew the tokens before must then see the same as somebody who reads
/// the text anew.
void ExpectSameTokensWhileTyping(const base::Ref<SmallLexer>& lexer, const std::u16string& text) {
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    // Even edits delete the character at edit / 2 and odd ones put it back: "ab" passes through
    // "b", "ab", "a" and "ab". Each edit reads the whole text again, so the work grows with the
    // square of its length.
    for (int32_t edit = 0; edit < 2 * static_cast<int32_t>(text.size()); ++edit) {
        // This provider must read the text before the edit, or it would have no former tokens that
        // could mislead it afterwards.
        auto provider = base::Make<text::LexerContextProvider>(document);
        DescribeLines(document, *provider, lexer, false);
        bool isDeletion = edit % 2 == 0;
        // As the length to replace, isDeletion counts as 1 or 0.
        document->ReplaceText(text::TextChangeTypes::Typing, edit / 2, isDeletion,
                              isDeletion ? u"" : text.substr(edit / 2, 1));
        auto newcomer = base::Make<text::LexerContextProvider>(document);
        ASSERT_EQ(DescribeLines(document, *provider, lexer, true), DescribeLines(document, *newcomer, lexer, false))
            << base::ToUtf8(document->CurrentSnapshot()->GetText(text::LineTerminator::Newline));
    }
}

void ExpectTokens(const base::Ref<SmallLexer>& lexer, const std::vector<Sample>& samples) {
    std::u16string text;
    for (const Sample& sample : samples) {
        EXPECT_EQ(DescribeTokens(lexer, sample.text), base::ToUtf8(sample.tokens)) << base::ToUtf8(sample.text);
        // Joined, the samples also meet their neighbours: while a closing quote is deleted, a text
        // can run on into the next sample.
        text.append(sample.text).append(u"\n");
    }
    ExpectSameTokensWhileTyping(lexer, text);
}

TEST(CodeInText, IsReadInCSharp) {
    // With $$, only a pair of braces opens code: {a} is text, and of the }}} behind {{b:{c two
    // close the code, while the third joins the next single { as the text }{. With one $, {{{b}}}
    // is read from the left as {{, {b} and }}. The colon in (b ? c : d) starts no format, as it
    // stands in brackets.
    const std::vector<Sample> samples = {
        {uR"($"a{b,5:N2}c{d:0;(0)}" e)", uR"(‹$" “a” ‹{ b , 5 <:N2> }› “c” ‹{ d <:0;(0)> }› "› e)"},
        {uR"($"{f($"{a}", "}")}{(b ? c : d)}")", uR"(‹$" ‹{ f ( ‹$" ‹{ a }› "› , "}" ) }› ‹{ ( b ? c : d ) }› "›)"},
        {uR"($"{{a}}{{{b}}}\"c\{d}")", uR"(‹$" “{{a}}{{” ‹{ b }› “}}\"c\” ‹{ d }› "›)"},
        {u"@$\"\"\"\\{a:h\\:m}\n\" $\"\"", u"‹@$\" “\"\"\\” ‹{ a <:h\\:m> }› “\n” \"› ‹$\" \"›"},
        {uR"($"""a""{b}""" $""""c"""{d}"""")", uR"(‹$""" “a""” ‹{ b }› """› ‹$"""" “c"""” ‹{ d }› """"›)"},
        {uR"($$"""{a}{{b:{c}}}{{{d}}}""")", uR"(‹$$""" “{a}” ‹{{ b <:{c> }}› “}{” ‹{{ d }}› “}” """›)"},
        {u"$\"a\\\n$\"{b\n+ c\n}d\ne", u"‹$\" “a\\” ¶ ‹$\" ‹{ b ¶ + c ¶ }› “d” ¶ e"},
        // Code ends brackets that are still open.
        {u"$\"{f(a[b.}c{d[e(f]}\";\ng) }", u"‹$\" ‹{ f ( a [ b . }› “c” ‹{ d [ e ( f ] }› \"› ; ¶ g ) }"},
        {uR"($$"""{{f({a(}, b}}""" c)", uR"(‹$$""" ‹{{ f ( { a ( } , b }}› """› c)"},
        // Without their end, braces are text.
        {u"$\"a{b\";\nc; }", u"‹$\" “a” “{b” \"› ; ¶ c ; }"},
        {u"$\"{f(a\";\nb }", u"‹$\" “{f(a” \"› ; ¶ b }"},
        {uR"($"{f({a)}" b)", uR"(‹$" “{f(” “{a)}” "› b)"},
        {uR"($"{f($"{")}";)", uR"(‹$" ‹{ f ( ‹$" “{” "› ) }› "› ;)"},
    };
    ExpectTokens(MakeCSharp(), samples);
}

TEST(CodeInText, IsReadInVisualBasic) {
    // Of the three quotes behind N2}, two are a doubled quote within the text and the third ends
    // it.
    const std::vector<Sample> samples = {
        {uR"($"{If(a, "b"):N2}""" c)", uR"(‹$" ‹{ If ( a , "b" ) <:N2> }› “""” "› c)"},
        {u"$\"a\nb\"\nc", u"‹$\" “a\nb” \"› ¶ c"},
        {u"$\"a\nb", u"‹$\" “a” ¶ b"},
    };
    ExpectTokens(MakeVisualBasic(), samples);
}

TEST(CodeInText, IsReadInPython) {
    // A format can hold code itself: :>{b}.{c:d} falls into :>, {b}, a dot and {c:d}. In {d:=5}
    // the colon starts a format, but in c[1:2] it is a sign.
    const std::vector<Sample> samples = {
        {uR"(f'{a!r:>{b}.{c:d}}' F"{a=}{b!=c}{d:=5}")",
         uR"(‹f' ‹{ a !r <:>> ‹{ b }› <.> ‹{ c <:d> }› }› '› ‹F" ‹{ a = }› ‹{ b != c }› ‹{ d <:=5> }› "›)"},
        {uR"(f'{a['b']}{c[1:2]}{ {1: 2}[1] }')", uR"(‹f' ‹{ a [ 'b' ] }› ‹{ c [ 1 : 2 ] }› ‹{ { 1 : 2 } [ 1 ] }› '›)"},
        {uR"(f'\N{DASH}\'{a}' Rf'\N{b}')", uR"(‹f' “\N{DASH}\'” ‹{ a }› '› ‹Rf' “\N” ‹{ b }› '›)"},
        {u"f\"\"\"\"a'{b}\n\"\"\" f'a\\\nb'", u"‹f\"\"\" “\"a'” ‹{ b }› “\n” \"\"\"› ‹f' “a\\\nb” '›"},
        {u"f'{a'\nb = 1\ndef c(): {}}", u"‹f' “{a” '› ¶ b = 1 ¶ def c ( ) : { } }"},
    };
    ExpectTokens(MakePython(), samples);
}

TEST(CodeInText, EndsNearby) {
    auto lexer = MakePython();
    // The search for the end of code has a limit between these two lengths: behind 1900 blanks the
    // } is found, behind 2000 it is not, and the { becomes text.
    EXPECT_EQ(DescribeTokens(lexer, u"f'{a" + std::u16string(1900, u' ') + u"}'"), base::ToUtf8(u"‹f' ‹{ a }› '›"));
    // Compares only the beginning, since the blanks now belong to the text and are not dropped.
    EXPECT_TRUE(DescribeTokens(lexer, u"f'{a" + std::u16string(2000, u' ') + u"}'").starts_with(base::ToUtf8(u"‹f' “{a")));
}

}  // namespace
}  // namespace veltramond::languages
