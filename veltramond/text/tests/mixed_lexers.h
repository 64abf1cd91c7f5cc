/*
 * Provides three small lexers for tests: one written in code, one that hands part of its text over
 * to the first, and one whose scope ends with a word taken from its start. CodeLexer switches
 * between two states by braces and looks past the token at hand before it decides. PageLexer reads
 * plain text by patterns and, between its marks, passes to CodeLexer's first state through a
 * language and its lexer service. MakeLexerThatRemembers builds its states from regex groups
 * alone.
 */
#pragma once

#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::text {

/// A lexer written in code, which looks far ahead and far back: a string is a key when a colon follows it, maybe lines
/// later; a brace opens a scope when a word follows it, and closes it when a word stands before.
class CodeLexer final : public MergableLexerBase {
public:
    enum TokenId { Word = 1, String, Key, Brace, Space, InBrace };

    CodeLexer() {
        SetKey(u"Code");
        auto outside = base::Make<ProgrammaticLexicalState>(1, u"Outside");
        auto inside = base::Make<ProgrammaticLexicalState>(2, u"Inside");
        // What GetNextToken leaves unmatched within braces gets this id.
        inside->SetDefaultTokenId(InBrace);
        auto start = [](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
            if (reader.Peek() != u'{') return {};
            int32_t offset = reader.Offset();
            reader.Read();
            while (base::IsWhiteSpace(reader.Peek())) reader.Read();
            bool isStart = base::IsLetter(reader.Peek());
            // The look ahead may have gone over many blanks and lines, but the token is the brace
            // alone. "{ a" opens a scope, "{ 1" does not.
            reader.SetOffset(offset + 1);
            return {isStart ? MatchType::ExactMatch : MatchType::NoMatch, {scope, Brace}};
        };
        auto end = [](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
            if (reader.Peek() != u'}') return {};
            // Reads backwards from before the brace, so "a }" closes the scope and "1 }" does not.
            // The offset is then set to just behind the brace.
            int32_t offset = reader.Offset();
            while (base::IsWhiteSpace(reader.PeekReverse())) reader.ReadReverse();
            bool isEnd = base::IsLetter(reader.PeekReverse());
            reader.SetOffset(offset + 1);
            return {isEnd ? MatchType::ExactMatch : MatchType::NoMatch, {scope, Brace}};
        };
        inside->LexicalScopes().Add(base::Make<ProgrammaticLexicalScope>(start, end));
        outside->ChildLexicalStates().Add(inside);
        // Being its own child lets the state open again within itself, so braces nest.
        inside->ChildLexicalStates().Add(inside);
        // The order counts: PageLexer enters the code by the state at index 0.
        LexicalStates().Add(outside);
        LexicalStates().Add(inside);
        SetDefaultLexicalState(outside);
    }

    // Tries blanks, then words, then strings. At other characters the result is empty and the
    // reader has not moved, as a failed readAll reads nothing.
    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
        // Reads on while the test holds and tells whether it read anything; the end of the text
        // stops it as well.
        auto readAll = [&reader](auto test) {
            int32_t start = reader.Offset();
            while (!reader.IsAtEnd() && test(reader.Peek())) reader.Read();
            return reader.Offset() > start;
        };
        auto result = [&state](int32_t id) { return MergableLexerResult{MatchType::ExactMatch, {state, id}}; };
        if (readAll(base::IsWhiteSpace)) return result(Space);
        if (readAll(base::IsLetterOrDigit)) return result(Word);
        if (reader.Peek() == u'"') {
            reader.Read();
            // A string without a closing quote ends before the line break, which stays for the
            // next token.
            readAll([](char16_t unit) { return unit != u'"' && unit != u'\n'; });
            if (reader.Peek() == u'"') reader.Read();
            // Remembers where the string ends before looking for a colon across blanks and line
            // breaks, and goes back there. So a string with its colon on the next line is a Key
            // that covers the quoted part alone.
            int32_t end = reader.Offset();
            readAll(base::IsWhiteSpace);
            bool isKey = reader.Peek() == u':';
            reader.SetOffset(end);
            return result(isKey ? Key : String);
        }
        return {};
    }
};

/// Text with code between "<%" and "%>", which a lexer of another kind reads.
class PageLexer final : public DynamicLexer {
public:
    // Starts well above CodeLexer's ids, which run from 1 to 6, so an id tells which lexer made a
    // token.
    enum TokenId { Text = 100, Start, End };

    PageLexer() {
        SetKey(u"Page");
        auto code = base::Make<CodeLexer>();
        auto language = base::Make<SyntaxLanguage>(u"Code");
        // The transition below names the language and a state of this very lexer, so the service
        // has to be the same object.
        language->RegisterService<IMergableLexer>(code);

        auto& page = *DefaultLexicalState();
        page.SetDefaultTokenId(Text);
        auto inside = base::Make<DynamicLexicalState>(2, u"Embedded");
        inside->SetDefaultTokenId(Text);
        inside->SetTransition(base::Make<LexicalStateTransition>(language, code->LexicalStates()[0]));
        auto scope = base::Make<DynamicLexicalScope>();
        scope->SetStartLexicalPatternGroup(MakeGroup(Start, u"<%"));
        scope->SetEndLexicalPatternGroup(MakeGroup(End, u"%>"));
        inside->LexicalScopes().Add(scope);
        LexicalStates().Add(inside);
        // The embedded state can be reached through the page's state, whose child it becomes here.
        page.ChildLexicalStates().Add(inside);
    }

    // Leaves out the key, so tokens of the group are told apart by id.
    static base::Ref<DynamicLexicalPatternGroup> MakeGroup(int32_t id, std::u16string pattern) {
        auto group = base::Make<DynamicLexicalPatternGroup>(DynamicLexicalPatternType::Explicit, std::nullopt, nullptr);
        group->SetTokenId(id);
        group->Patterns().Add(std::move(pattern));
        return group;
    }
};

/// "<<A" begins a text that ends with the line "A".
inline base::Ref<DynamicLexer> MakeLexerThatRemembers() {
    auto lexer = base::Make<DynamicLexer>();
    auto text = base::Make<DynamicLexicalState>(u"Text");
    lexer->LexicalStates().Add(text);
    auto group = [](const char16_t* key, const char16_t* pattern) {
        auto result = base::Make<DynamicLexicalPatternGroup>(DynamicLexicalPatternType::Regex, key, nullptr);
        result->Patterns().Add(pattern);
        return result;
    };
    auto scope = base::Make<DynamicLexicalScope>();
    // The word may be missing, so "<<" alone starts a scope too, with nothing to remember.
    scope->SetStartLexicalPatternGroup(group(u"Start", u"<< {Word}*"));
    // Picks the word out of the text that started the scope: "A" from "<<A". It then stands in for
    // {Remembered} in the end pattern.
    scope->SetRememberedPattern(u"{Word}+");
    // The line start and the look-ahead demand a whole line: "AB" does not end a scope begun with
    // "<<A". The look-ahead leaves the line break to the next token.
    scope->SetEndLexicalPatternGroup(group(u"End", u"^ {Remembered} (?= \\n | \\z)"));
    text->LexicalScopes().Add(scope);
    // As its own child the state allows a scope within a scope.
    text->ChildLexicalStates().Add(text);
    text->LexicalPatternGroups().Add(group(u"Line", u"\\n | x"));
    lexer->DefaultLexicalState()->ChildLexicalStates().Add(text);
    // Stops at "<", so that the start pattern gets its chance there.
    lexer->DefaultLexicalState()->LexicalPatternGroups().Add(group(u"Code", u"[^<]+"));
    return lexer;
}

}  // namespace veltramond::text
