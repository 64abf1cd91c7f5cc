/*
 * Splits VB text into tokens through a small tree of lexical states. Code is the default state.
 * Imports, documentation comments and directives are its children, each with one function that
 * opens it and one that closes it, and texts with code in them bring states of their own through
 * `texts`. GetNextToken reads one token for the current state, or gives an empty result where the
 * token belongs to the function that closes the state.
 */
#include "veltramond/languages/dotnet/vb/vb_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/contextual_keywords.h"
#include "veltramond/languages/dotnet/vb/open_texts.h"
#include "veltramond/languages/dotnet/vb/scanner.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/xml_literals.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <string>

namespace veltramond::languages::vb {
namespace {

using text::ITextBufferReader;
using text::LexicalScope;
using text::MatchType;
using text::MergableLexerResult;
using StateId = VBLexicalStateId;
using TokenId = VBTokenId;

// A negative count goes back, which callers use to undo a look ahead.
void Skip(ITextBufferReader& reader, int32_t count) {
    reader.SetOffset(reader.Offset() + count);
}

/// Imports, documentation and directives end with their line.
MergableLexerResult EndAtLine(ITextBufferReader& reader, const LexicalScope& scope) {
    if (!IsLineTerminator(reader.Peek())) return {};
    reader.Read();
    return {MatchType::ExactMatch, {scope, TokenId::LineTerminator}};
}

// Opens the state only for the first word of a line. The reader moves behind the word just for the
// question to IsKeywordHere, and goes back if the answer is no.
MergableLexerResult StartImports(ITextBufferReader& reader, const LexicalScope& scope) {
    constexpr std::u16string_view Word = u"Imports";
    // Setting bit 0x20 turns an ASCII capital into a small letter, so this throws out nearly every
    // position before a string is made.
    if ((reader.Peek() | 0x20) != u'i' || !reader.IsWhitespaceOnlyBeforeOnLine()) return {};
    // Near the end of the text fewer than seven characters are left, so the length is cut to what
    // is there.
    std::u16string word =
        reader.GetSubstring(reader.Offset(), std::min(int32_t(Word.size()), reader.Length() - reader.Offset()));
    // Peek counts from 1, so the eighth character is the one behind the seven letters.
    // `ImportsList` fails here because an `L` follows.
    bool isWord =
        base::EqualsIgnoreCase(word, Word) && !dotnet::IsIdentifierPartCharacter(reader.Peek(int32_t(Word.size()) + 1));
    if (!isWord) return {};
    Skip(reader, int32_t(Word.size()));
    if (!IsKeywordHere(reader, reader.Offset() - int32_t(Word.size()), TokenId::KeywordImports)) {
        Skip(reader, -int32_t(Word.size()));
        return {};
    }
    return {word == Word ? MatchType::ExactMatch : MatchType::LooseMatch, {scope, TokenId::KeywordImports}};
}

MergableLexerResult StartNamespaceClause(ITextBufferReader& reader, const LexicalScope& scope) {
    if (reader.Peek() != u'<') return {};
    reader.Read();
    return {MatchType::ExactMatch, {scope, TokenId::OperatorLessThan}};
}

MergableLexerResult EndNamespaceClause(ITextBufferReader& reader, const LexicalScope& scope) {
    if (reader.Peek() != u'>') return {};
    reader.Read();
    return {MatchType::ExactMatch, {scope, TokenId::OperatorGreaterThan}};
}

// Exactly three apostrophes open documentation. A fourth makes the line an ordinary comment, as in
// a ruler of apostrophes.
MergableLexerResult StartDocumentation(ITextBufferReader& reader, const LexicalScope& scope) {
    for (int32_t count = 1; count <= 3; ++count)
        if (reader.Peek(count) != u'\'') return {};
    if (reader.Peek(4) == u'\'' || !reader.IsWhitespaceOnlyBeforeOnLine()) return {};
    Skip(reader, 3);
    return {MatchType::ExactMatch, {scope, TokenId::DocumentationCommentDelimiter}};
}

// Reads `#` and one or two words, puts them together with single blanks and looks for the result
// among the descriptions of the directive ids. `#  end   if` becomes `#end if`, which is a loose
// match for `#End If`.
MergableLexerResult StartDirective(ITextBufferReader& reader, const LexicalScope& scope) {
    if (reader.Peek() != u'#' || !reader.IsWhitespaceOnlyBeforeOnLine()) return {};
    auto skipBlanks = [&reader] {
        while (reader.Peek() == u' ' || reader.Peek() == u'\t') reader.Read();
    };
    auto readWord = [&reader] {
        std::u16string word;
        while (base::IsLetter(reader.Peek())) word += reader.Read();
        return word;
    };
    int32_t start = reader.Offset();
    reader.Read();
    skipBlanks();
    std::u16string text = u"#" + readWord();
    // The end of the first word is kept, because an unknown second word must not become part of
    // the token: `#End Foo` gives back only `#End`.
    int32_t end = reader.Offset();
    bool hasSecondWord = base::EqualsIgnoreCase(text, u"#End") || base::EqualsIgnoreCase(text, u"#Disable") ||
                         base::EqualsIgnoreCase(text, u"#Enable");
    if (hasSecondWord) {
        skipBlanks();
        text += u" " + readWord();
    }
    static const TokenId ids;
    // The loop needs the directive ids to be consecutive, from Const to ExternalChecksum. A new
    // directive has to get an id between these two.
    for (int32_t id = TokenId::PreprocessorDirectiveKeywordConst;
         id <= TokenId::PreprocessorDirectiveKeywordExternalChecksum; ++id) {
        if (!base::EqualsIgnoreCase(ids.GetDescription(id), text)) continue;
        return {ids.GetDescription(id) == text ? MatchType::ExactMatch : MatchType::LooseMatch, {scope, id}};
    }
    // A lone `#` with no letter behind it is no directive. It may begin a date such as
    // `#1/2/2000#`, so it is left for the code.
    if (text.size() < 2) {
        reader.SetOffset(start);
        return {};
    }
    // One that we do not know, or that is not finished.
    reader.SetOffset(end);
    return {MatchType::ExactMatch, {scope, TokenId::PreprocessorDirectiveText}};
}

// Reads either one tag with its `>` or the text up to the next `<`, so `Adds <c>x</c>` gives text,
// tag, text, tag. A tag that nobody closes ends with the line.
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

// A comment behind the directive becomes a token of its own. The rest is one piece of text, which
// crosses a line end only behind an underscore.
int32_t ReadDirectiveText(ITextBufferReader& reader) {
    if (reader.Peek() == u'\'') return ReadToken(reader).id;
    bool isContinued = false;
    while (!reader.IsAtEnd() && reader.Peek() != u'\'' && (isContinued || !IsLineTerminator(reader.Peek()))) {
        char16_t character = reader.Read();
        // Blanks keep the continuation alive and any other character ends it, so `A_B` does not
        // continue, while `A _` does.
        isContinued = character == u'_' || (isContinued && base::IsWhiteSpace(character) && !IsLineTerminator(character));
    }
    return TokenId::PreprocessorDirectiveText;
}

bool IsXmlNamePart(char16_t character) {
    return dotnet::IsIdentifierPartCharacter(character) || character == u':' || character == u'-' || character == u'.';
}

// A quoted value ends at the same kind of quote or with the line. A name takes its colon along, so
// `xmlns:x` is one identifier.
int32_t ReadInNamespaceClause(ITextBufferReader& reader) {
    char16_t first = reader.Peek();
    if (first == u'"' || first == u'\'') {
        reader.Read();
        while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek()))
            if (reader.Read() == first) break;
        return TokenId::LiteralString;
    }
    if (!IsXmlNamePart(first)) return ReadToken(reader).id;
    while (IsXmlNamePart(reader.Peek())) reader.Read();
    return TokenId::Identifier;
}

/// `order.@id`, `order.@<item-id>`: the reader stands behind the sign, if there is one.
bool IsXmlAttribute(ITextBufferReader& reader) {
    if (reader.PeekReverse() != u'@') return false;
    reader.ReadReverse();
    bool isAttribute = reader.PeekReverse() == u'.';
    reader.Read();
    return isAttribute && (IsXmlNamePart(reader.Peek()) || reader.Peek() == u'<');
}

// The order of the tests matters: XML forms come first, since `<` and the name behind `@` would
// otherwise be read as an operator and an identifier.
MergableLexerResult ReadInCode(ITextBufferReader& reader, const text::LexicalState& state) {
    int32_t start = reader.Offset();
    char16_t first = reader.Peek();
    if (IsXmlAttribute(reader)) {
        bool isInBrackets = first == u'<';
        // Only the form in angle brackets may hold a hyphen. In `order.@item-id` the attribute
        // ends behind `item`, and the hyphen is a minus.
        if (isInBrackets) reader.Read();
        while (isInBrackets ? IsXmlNamePart(reader.Peek()) : dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
        if (isInBrackets && reader.Peek() == u'>') reader.Read();
        return {MatchType::ExactMatch, {state, TokenId::XmlAttribute}};
    }
    if (first == u'<') {
        // Behind a dot, `<item>` names child elements and is a single tag. Elsewhere `<` may begin
        // a whole literal, which becomes one token with all its content.
        bool isMember = reader.PeekReverse() == u'.' && IsXmlNamePart(reader.Peek(2));
        if (isMember || BeginsXml(reader)) {
            isMember ? ReadXmlTag(reader) : void(ReadXml(reader));
            return {MatchType::ExactMatch, {state, TokenId::LiteralXml}};
        }
    }
    auto [id, isLoose] = ReadToken(reader);
    if (id == TokenId::Invalid) {
        reader.SetOffset(start);
        return {};
    }
    if (!TokenId::IsKeywordClassificationType(id)) return {MatchType::ExactMatch, {state, id}};
    // A keyword that is only a name at this place is an exact match, whatever its letters, so it
    // does not count as wrongly written.
    if (!IsKeywordHere(reader, start, id)) return {MatchType::ExactMatch, {state, TokenId::Identifier}};
    // This comes behind the question to IsKeywordHere, so that a member called `Rem` does not
    // swallow the rest of its line.
    if (id == TokenId::KeywordREM) {
        while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
        return {MatchType::ExactMatch, {state, TokenId::CommentRem}};
    }
    return {isLoose ? MatchType::LooseMatch : MatchType::ExactMatch, {state, id}};
}

/// Whether nobody has closed a text with code in it yet. Then it ends with its line.
bool BeginsOpenText(ITextBufferReader& reader) {
    // The reader still stands in front of `$"`, which is two characters long. The search for the
    // end has to begin behind it.
    constexpr int32_t StartLength = 2;
    Skip(reader, StartLength);
    bool isOpen = !FindTextEnd(reader, true).isClosed;
    Skip(reader, -StartLength);
    return isOpen;
}

/// Whether code in a text has lost its end before a statement.
bool IsBeyondCode(ITextBufferReader& reader, int32_t tokenId) {
    return TokenId::BeginsLine(tokenId) && reader.IsWhitespaceOnlyBeforeOnLine() && IsCodeLine(reader);
}

}  // namespace

// Both kinds of text begin with `$`. The first takes only those that lack a closing quote and
// keeps them on one line, so that a quote still to be typed does not turn the code below into
// text.
VBLexer::VBLexer()
    : texts({{.prefixes = {u"$"}, .escape = TextKind::Escape::DoubledQuote, .isOneLine = true, .canStart = BeginsOpenText},
             {.prefixes = {u"$"}, .escape = TextKind::Escape::DoubledQuote}},
            {.start = TokenId::InterpolatedStringStart,
             .text = TokenId::InterpolatedStringText,
             .end = TokenId::InterpolatedStringEnd,
             .codeStart = TokenId::InterpolatedCodeStart,
             .codeEnd = TokenId::InterpolatedCodeEnd,
             .format = TokenId::InterpolatedStringFormat},
            IsBeyondCode) {
    SetKey(u"Visual Basic");
    SetTokenIdProvider(base::Make<TokenId>());
    auto stateIds = base::Make<StateId>();
    SetLexicalStateIdProvider(stateIds);
    // Makes a state, names it after the description of its id and adds it to the lexer.
    auto addState = [&](int32_t id) {
        auto state = base::Make<text::ProgrammaticLexicalState>(id, std::u16string(stateIds->GetDescription(id)));
        LexicalStates().Add(state);
        return state;
    };
    auto code = addState(StateId::Default);
    SetDefaultLexicalState(code);
    // Hangs a state below its parent. It can be entered only from that parent, when `start`
    // matches, and it is left when `end` does.
    auto addChild = [&](int32_t id, const auto& parent, auto start, auto end) {
        auto state = addState(id);
        auto scope = base::Make<text::ProgrammaticLexicalScope>(start, end);
        state->LexicalScopes().Add(scope);
        parent->ChildLexicalStates().Add(state);
        return state;
    };
    auto imports = addChild(StateId::ImportsStatement, code, StartImports, EndAtLine);
    // The end of the line ends both.
    addChild(StateId::XmlNamespaceImportsClause, imports, StartNamespaceClause, EndNamespaceClause);
    addChild(StateId::DocumentationComment, code, StartDocumentation, EndAtLine);
    addChild(StateId::PreprocessorDirective, code, StartDirective, EndAtLine);
    // These states get their ids from AfterLast on, so they cannot collide with those above.
    texts.AddStates(*this, StateId::AfterLast);
}

MergableLexerResult VBLexer::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    // The ids of these states are unknown to the switch below, so they have to be handed on first.
    if (texts.Owns(state)) return texts.GetNextToken(reader, state);
    if (state.Id() == StateId::Default) return ReadInCode(reader, state);
    // In code a line end is a token like any other. In the states below it is left alone, so that
    // EndAtLine can take it and close the state.
    if (IsLineTerminator(reader.Peek())) return {};
    int32_t start = reader.Offset(), id = TokenId::Invalid;
    switch (state.Id()) {
        case StateId::ImportsStatement:
            return ReadInCode(reader, state);
        case StateId::XmlNamespaceImportsClause:
            // The `>` is left for EndNamespaceClause, which closes the clause with it.
            if (reader.Peek() != u'>') id = ReadInNamespaceClause(reader);
            break;
        case StateId::DocumentationComment:
            id = ReadDocumentation(reader);
            break;
        case StateId::PreprocessorDirective:
            id = ReadDirectiveText(reader);
            break;
    }
    if (id != TokenId::Invalid) return {MatchType::ExactMatch, {state, id}};
    reader.SetOffset(start);
    return {};
}

// Contextual keywords such as `From` do not count, as they can be names without brackets.
bool VBLexer::IsKeyword(std::u16string_view name) {
    int32_t id = FindKeyword(name);
    return TokenId::IsKeywordClassificationType(id) && !TokenId::IsContextualKeyword(id);
}

}  // namespace veltramond::languages::vb
