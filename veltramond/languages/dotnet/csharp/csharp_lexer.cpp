/*
 * Cuts C# text into tokens, with separate lexical states for code, documentation comments,
 * directives and interpolated strings. Code is the default state, and the documentation and
 * directive states are its children, entered by the Start functions and left through EndAtLine.
 * GetNextToken passes the states of interpolated strings on to `texts` and reads the others
 * itself. In code it also decides whether a contextual word is a keyword or a plain identifier.
 */
#include "veltramond/languages/dotnet/csharp/csharp_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/contextual_keywords.h"
#include "veltramond/languages/dotnet/csharp/scanner.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <string>
#include <vector>

namespace veltramond::languages::csharp {
namespace {

using text::ITextBufferReader;
using text::LexicalScope;
using text::MatchType;
using text::MergableLexerResult;
using StateId = CSharpLexicalStateId;
using TokenId = CSharpTokenId;

// Lists 14 kinds of interpolated strings: two with ordinary quotes, and twelve from three prefixes
// with three to six quotes each.
std::vector<TextKind> TextKinds() {
    using Escape = TextKind::Escape;
    std::vector<TextKind> kinds = {{.prefixes = {u"$"}, .isOneLine = true},
                                   {.prefixes = {u"$@", u"@$"}, .escape = Escape::DoubledQuote}};
    // The number of dollar signs is also the number of braces around code: `$$` in front of three
    // quotes gives a braceCount of 2, so that a single brace can stay text.
    for (std::u16string_view prefix : {u"$", u"$$", u"$$$"})
        for (int32_t quotes = 3; quotes <= 6; ++quotes)
            kinds.push_back({.prefixes = {prefix},
                             .escape = Escape::None,
                             .quoteCount = quotes,
                             .braceCount = static_cast<int32_t>(prefix.size())});
    return kinds;
}

/// Documentation and directives end with their line.
MergableLexerResult EndAtLine(ITextBufferReader& reader, const LexicalScope& scope) {
    if (!IsLineTerminator(reader.Peek())) return {};
    reader.Read();
    return {MatchType::ExactMatch, {scope, TokenId::LineTerminator}};
}

MergableLexerResult StartDocumentation(ITextBufferReader& reader, const LexicalScope& scope) {
    // Peek counts from 1, the next character. Nothing is read before all three slashes are found,
    // so a comment with only two leaves the reader where it was.
    for (int32_t count = 1; count <= 3; ++count)
        if (reader.Peek(count) != u'/') return {};
    reader.SetOffset(reader.Offset() + 3);
    return {MatchType::ExactMatch, {scope, TokenId::DocumentationCommentDelimiter}};
}

/// The id of a directive's word; text for those that nothing else depends on.
int32_t FindDirective(std::u16string_view word) {
    constexpr std::u16string_view Prefix = u"PreprocessorDirectiveKeyword";
    static const TokenId ids;
    for (int32_t id = TokenId::PreprocessorDirectiveKeywordIf; id <= TokenId::PreprocessorDirectiveKeywordPragma; ++id)
        if (base::ToLower(ids.GetKey(id).substr(Prefix.size())) == word) return id;
    return TokenId::PreprocessorDirectiveText;
}

MergableLexerResult StartDirective(ITextBufferReader& reader, const LexicalScope& scope) {
    // A `#` starts a directive only as the first thing on its line besides whitespace. From there
    // on the match is certain, and the sign, the blanks behind it and the word form one token, as
    // in `#  if`.
    if (reader.Peek() != u'#' || !reader.IsWhitespaceOnlyBeforeOnLine()) return {};
    reader.Read();
    while (reader.Peek() == u' ' || reader.Peek() == u'\t') reader.Read();
    std::u16string word;
    while (base::IsLetter(reader.Peek())) word += reader.Read();
    return {MatchType::ExactMatch, {scope, FindDirective(word)}};
}

// Reads one tag or the text up to the next one, and never past the end of the line. `Adds
// <b>two</b>` gives the text `Adds `, the tag `<b>`, the text `two` and the tag `</b>`. A tag that
// is not closed ends with its line.
int32_t ReadDocumentation(ITextBufferReader& reader) {
    bool isTag = reader.Peek() == u'<';
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) {
        char16_t character = reader.Read();
        // `<</summary>`: somebody begins a tag in front of another one.
        bool isTagEnd = character == u'>' || (character == u'<' && reader.Peek() == u'<' && reader.Peek(2) != u' ');
        if (isTag ? isTagEnd : reader.Peek() == u'<') break;
    }
    return isTag ? TokenId::DocumentationCommentTag : TokenId::DocumentationCommentText;
}

// Splits a comment from the text before it: behind the keyword of `#if A // note`, the first call
// takes ` A ` and the next one leaves the comment to ReadToken. A single slash remains text.
int32_t ReadDirectiveText(ITextBufferReader& reader) {
    auto isAtComment = [&reader] { return reader.Peek() == u'/' && reader.Peek(2) == u'/'; };
    if (isAtComment()) return ReadToken(reader);
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek()) && !isAtComment()) reader.Read();
    return TokenId::PreprocessorDirectiveText;
}

bool HasMeaningInPlacesOnly(int32_t id) {
    return TokenId::IsContextualKeyword(id) || id == TokenId::KeywordDynamic;
}

}  // namespace

CSharpLexer::CSharpLexer()
    : texts(TextKinds(),
            {.start = TokenId::InterpolatedStringStart,
             .text = TokenId::InterpolatedStringText,
             .end = TokenId::InterpolatedStringEnd,
             .codeStart = TokenId::InterpolatedCodeStart,
             .codeEnd = TokenId::InterpolatedCodeEnd,
             .format = TokenId::InterpolatedStringFormat},
            [](ITextBufferReader&, int32_t id) { return id == TokenId::SemiColon; }) {
    SetKey(u"C#");
    SetTokenIdProvider(base::Make<TokenId>());
    auto stateIds = base::Make<StateId>();
    SetLexicalStateIdProvider(stateIds);
    auto addState = [&](int32_t id) {
        auto state = base::Make<text::ProgrammaticLexicalState>(id, std::u16string(stateIds->GetDescription(id)));
        LexicalStates().Add(state);
        return state;
    };
    auto code = addState(StateId::Default);
    SetDefaultLexicalState(code);
    auto documentation = addState(StateId::DocumentationComment);
    documentation->LexicalScopes().Add(base::Make<text::ProgrammaticLexicalScope>(StartDocumentation, EndAtLine));
    code->ChildLexicalStates().Add(documentation);
    auto directive = addState(StateId::PreprocessorDirective);
    directive->LexicalScopes().Add(base::Make<text::ProgrammaticLexicalScope>(StartDirective, EndAtLine));
    code->ChildLexicalStates().Add(directive);
    // The states for interpolated strings are numbered from AfterLast on, apart from the ids used
    // above.
    texts.AddStates(*this, StateId::AfterLast);
}

MergableLexerResult CSharpLexer::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    if (texts.Owns(state)) return texts.GetNextToken(reader, state);
    int32_t start = reader.Offset(), id = TokenId::Invalid;
    if (state.Id() == StateId::Default) {
        id = ReadToken(reader);
        // The word has to be read first, since IsKeywordHere expects the reader behind it and its
        // start as an offset.
        if (HasMeaningInPlacesOnly(id) && !IsKeywordHere(reader, start, id)) id = TokenId::Identifier;
    } else if (!IsLineTerminator(reader.Peek())) {
        id = state.Id() == StateId::DocumentationComment ? ReadDocumentation(reader) : ReadDirectiveText(reader);
    }
    if (id != TokenId::Invalid) return {MatchType::ExactMatch, {state, id}};
    // At a line terminator, documentation and directives yield no token here, which leaves it to
    // EndAtLine. Going back to the start makes sure that a failed attempt uses up no characters.
    reader.SetOffset(start);
    return {};
}

}  // namespace veltramond::languages::csharp
