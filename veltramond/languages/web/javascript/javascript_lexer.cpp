/*
 * Cuts JavaScript into one token per call, knowing only the lexical state and the text around the
 * reader. Scopes lead from code into a template, from there into `${`, and into braces within
 * that. Where a slash or a word has several meanings, the helpers read backwards over blanks and
 * comments, or peek ahead, to decide. Most of them move the reader, so `GetNextToken` notes its
 * offsets first and sets them again before it goes on.
 */
#include "veltramond/languages/web/javascript/javascript_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/javascript/scanner.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>
#include <string>

namespace veltramond::languages::javascript {
namespace {

using TokenId = JavaScriptTokenId;
using text::ITextBufferReader;
using text::LexicalScope;
using text::MergableLexerResult;

using StateId = JavaScriptLexicalStateId;

// Looking back

/// Goes to the start of a comment that reaches up to the reader from the same line.
void SkipLineCommentReverse(ITextBufferReader& reader) {
    // Whether `//` begins a comment depends on the quotes before it, so the line is read again
    // from its start. In `x = "a//b"` the slashes stand in a string, and the reader returns to
    // where it was.
    int32_t end = reader.Offset();
    while (!reader.IsAtStart() && reader.PeekReverse() != u'\n') reader.ReadReverse();
    char16_t quote = u'\0';
    while (reader.Offset() < end) {
        char16_t character = reader.Read();
        // The character behind a backslash is skipped, so that `\"` does not end a string.
        if (character == u'\\') {
            reader.Read();
        } else if (quote) {
            if (character == quote) quote = u'\0';
        } else if (character == u'"' || character == u'\'' || character == u'`') {
            quote = character;
        } else if (character == u'/' && reader.Peek() == u'/') {
            reader.ReadReverse();
            return;
        }
    }
    reader.SetOffset(end);
}

/// Goes back over white space and comments. Answers whether that led to another line.
bool SkipBlanksReverse(ITextBufferReader& reader) {
    // Only line breaks outside block comments count.
    bool hasLeftLine = false;
    while (!reader.IsAtStart()) {
        char16_t last = reader.ReadReverse();
        if (last == u'\n') {
            hasLeftLine = true;
            // A line comment ends at a line break, so one can only lie behind a break just
            // crossed.
            SkipLineCommentReverse(reader);
        } else if (last == u'/' && reader.PeekReverse() == u'*') {
            reader.ReadReverse();
            while (!reader.IsAtStart() && !(reader.Peek() == u'*' && reader.PeekReverse() == u'/')) reader.ReadReverse();
            reader.ReadReverse();
        } else if (!base::IsWhiteSpace(last)) {
            // Steps forward again, so that `PeekReverse` gives the character that ended the
            // search.
            reader.Read();
            break;
        }
    }
    return hasLeftLine;
}

/// The word that ends at the reader, which moves before it. Long ones are cut.
std::u16string ReadWordReverse(ITextBufferReader& reader) {
    // The length of `instanceof`. One character more is kept, so `myinstanceof` becomes
    // `yinstanceof` and is not mistaken for the keyword. The reader still passes the whole word.
    constexpr size_t LongestKeyword = 10;
    std::u16string word;
    while (IsIdentifierPartCharacter(reader.PeekReverse())) {
        char16_t character = reader.ReadReverse();
        if (word.size() <= LongestKeyword) word.insert(word.begin(), character);
    }
    return word;
}

bool IsOneOf(std::u16string_view word, std::initializer_list<std::u16string_view> words) {
    return std::ranges::find(words, word) != words.end();
}

/// Whether the parenthesis that closes at the reader is that of a condition. Long ones are taken for calls.
bool IsAfterCondition(ITextBufferReader& reader) {
    constexpr int32_t LongestCondition = 500;
    int32_t end = reader.Offset();
    // In `if (f(x))` the depth goes 1, 2, then 1 at the parenthesis of `f` and 0 at that of `if`,
    // where the word before it is read.
    int depth = 0;
    while (!reader.IsAtStart() && end - reader.Offset() < LongestCondition) {
        char16_t character = reader.ReadReverse();
        if (character == u')') ++depth;
        if (character != u'(' || --depth > 0) continue;
        SkipBlanksReverse(reader);
        return IsOneOf(ReadWordReverse(reader), {u"if", u"while", u"for", u"with"});
    }
    return false;
}

/// Whether a value must come at the reader. Then a slash begins a regular expression.
bool IsValueExpected(ITextBufferReader& reader) {
    // Leaves the reader somewhere further back; the caller has to restore the offset.
    bool isFirstOnLine = SkipBlanksReverse(reader);
    if (reader.IsAtStart()) return true;
    char16_t last = reader.PeekReverse();
    if (IsIdentifierPartCharacter(last)) {
        auto word = ReadWordReverse(reader);
        // Behind these words a value follows. `break`, `continue` and `debugger` count only at the
        // end of an earlier line, where the statement is over and a new one may begin with a
        // regular expression.
        bool isKeyword = IsOneOf(word, {u"return", u"typeof", u"case", u"in", u"of", u"delete", u"void", u"throw", u"new",
                                        u"do", u"else", u"await", u"yield", u"instanceof", u"extends", u"default"}) ||
                         (isFirstOnLine && IsOneOf(word, {u"break", u"continue", u"debugger"}));
        // As in `a.return / b`, a word behind a dot is a member and can be divided. Other names
        // and numbers end a value too.
        return isKeyword && reader.PeekReverse() != u'.';
    }
    switch (last) {
        case u'+':
        case u'-':
            // `a++ / b` divides, while a single sign, as in `a + /x/`, still waits for its
            // operand.
            reader.ReadReverse();
            return reader.PeekReverse() != last;
        case u'}':
            // A brace on an earlier line is taken for the end of a block, one on the same line for
            // the end of a value.
            return isFirstOnLine;
        case u')':
            return IsAfterCondition(reader);
    }
    // These signs end a value or cannot stand before one; behind others, such as `(`, `,` or `=`,
    // a value is due.
    return std::u16string_view(u"]\"'`./\\#@").find(last) == std::u16string_view::npos;
}

// Words with a meaning in some places only

bool IsKeywordHere(ITextBufferReader& reader, int32_t start, int32_t id) {
    // Expects the reader at the end of the word and leaves it there. Only blanks of the same line
    // are skipped.
    int32_t end = reader.Offset();
    while (reader.Peek() == u' ' || reader.Peek() == u'\t') reader.Read();
    bool isApart = reader.Offset() > end;
    char16_t next = reader.Peek();
    reader.SetOffset(start);
    char16_t last = reader.PeekReverse();
    bool isAfterBlank = !last || base::IsWhiteSpace(last);
    reader.SetOffset(end);

    // Besides names, this admits the other ways to begin a member's name: computed, private or
    // quoted.
    bool isName = IsIdentifierStartCharacter(next) || next == u'[' || next == u'#' || next == u'"' || next == u'\'';
    switch (id) {
        case TokenId::KeywordAwait:
            return isName || next == u'(' || next == u'{' || next == u'`';
        case TokenId::KeywordAsync:
            return next == u'(' || next == u'*' || (isApart && isName);
        case TokenId::KeywordFrom:
            return next == u'"' || next == u'\'';
        case TokenId::KeywordOf:
            return isAfterBlank && isApart && (isName || next == u'(');
        case TokenId::KeywordAs:
            return isAfterBlank && isApart && IsIdentifierStartCharacter(next);
    }
    return isApart && isName;
}

// Scopes

/// Begins or ends where the reader finds a certain sign.
text::ProgrammaticLexicalScope::ScopeMatch At(std::u16string_view sign, int32_t id) {
    // The sign is captured as a view, so its text must outlive the scope. The callers pass
    // literals.
    return [sign, id](ITextBufferReader& reader, const LexicalScope& scope) -> MergableLexerResult {
        int32_t count = 0;
        for (char16_t character : sign)
            if (reader.Peek(++count) != character) return {};
        // Moves only once the whole sign has matched; otherwise the reader stays and the empty
        // result means no match.
        reader.SetOffset(reader.Offset() + count);
        return {text::MatchType::ExactMatch, {scope, id}};
    };
}

}  // namespace

std::u16string_view JavaScriptLexicalStateId::GetKey(int32_t id) const {
    static constexpr std::u16string_view Keys[] = {u"Default", u"Template", u"TemplateCode", u"BracesInTemplate"};
    // The keys stand in the order of the enumeration: 13002 less 13000 gives index 2,
    // `TemplateCode`.
    return id >= MinId() && id <= MaxId() ? Keys[id - MinId()] : std::u16string_view();
}

JavaScriptLexer::JavaScriptLexer() {
    SetKey(u"JavaScript");
    SetTokenIdProvider(base::Make<TokenId>());
    auto stateIds = base::Make<StateId>();
    SetLexicalStateIdProvider(stateIds);
    auto addState = [&](int32_t id) {
        auto state = base::Make<text::ProgrammaticLexicalState>(id, std::u16string(stateIds->GetKey(id)));
        LexicalStates().Add(state);
        return state;
    };
    auto code = addState(StateId::Default);
    auto quoted = addState(StateId::Template);
    auto codeInTemplate = addState(StateId::TemplateCode);
    auto braces = addState(StateId::BracesInTemplate);
    SetDefaultLexicalState(code);

    auto addScope = [](text::LexicalState& state, auto start, auto end) {
        auto scope = base::Make<text::ProgrammaticLexicalScope>(std::move(start), std::move(end));
        scope->SetIsAncestorEndScopeCheckEnabled(false);
        state.LexicalScopes().Add(scope);
    };
    addScope(*quoted, At(u"`", TokenId::LiteralTemplateText), At(u"`", TokenId::LiteralTemplateText));
    // This scope and the next both end at `}`. In `${ {a: 1} }` the inner braces have a state of
    // their own, so the first `}` closes them and only the second ends the code.
    addScope(*codeInTemplate, At(u"${", TokenId::TemplateCodeStart), At(u"}", TokenId::TemplateCodeEnd));
    addScope(*braces, At(u"{", TokenId::OpenCurlyBrace), At(u"}", TokenId::CloseCurlyBrace));
    code->ChildLexicalStates().Add(quoted);
    quoted->ChildLexicalStates().Add(codeInTemplate);
    // Braces are also a child of themselves, and templates of both, which lets them nest to any
    // depth.
    for (const auto& state : {codeInTemplate, braces}) {
        state->ChildLexicalStates().Add(quoted);
        state->ChildLexicalStates().Add(braces);
    }
}

MergableLexerResult JavaScriptLexer::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    int32_t start = reader.Offset();
    auto refuse = [&]() -> MergableLexerResult {
        reader.SetOffset(start);
        return {};
    };
    if (state.Id() == StateId::Template) {
        // Left to the end of the template's scope.
        if (reader.Peek() == u'`') return {};
        return {text::MatchType::ExactMatch, {state, ReadTemplatePart(reader)}};
    }
    int32_t id = ReadToken(reader);
    // Outside the default state a `}` ends a scope, so it is refused here with the reader put
    // back.
    bool isScopeEnd = id == TokenId::CloseCurlyBrace && state.Id() != StateId::Default;
    if (id == TokenId::Invalid || isScopeEnd) return refuse();
    if (id == TokenId::OperatorDivision || id == TokenId::OperatorDivisionAssignment) {
        int32_t end = reader.Offset();
        reader.SetOffset(start);
        bool isDivision = !IsValueExpected(reader);
        // For a regular expression only the first slash is taken, even if `/=` was read, since in
        // `x = /=a/` the equals sign belongs to the pattern.
        reader.SetOffset(isDivision ? end : start + 1);
        if (!isDivision) id = ReadRegularExpression(reader);
    } else if (TokenId::IsKeywordClassificationType(id)) {
        int32_t end = reader.Offset();
        reader.SetOffset(start);
        // `a.new` names a member, but in `...new X` a second dot comes before, and the word stays
        // a keyword.
        bool isMember = reader.PeekReverse() == u'.' && reader.ReadReverse() && reader.PeekReverse() != u'.';
        reader.SetOffset(end);
        if (isMember || (TokenId::IsContextualKeyword(id) && !IsKeywordHere(reader, start, id))) id = TokenId::Identifier;
    }
    return {text::MatchType::ExactMatch, {state, id}};
}

}  // namespace veltramond::languages::javascript
