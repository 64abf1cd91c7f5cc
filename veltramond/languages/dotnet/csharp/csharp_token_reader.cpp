/*
 * Gathers the tokens of a C# text and repairs its braces before the parser sees them. ReadCode
 * adds tokens as they come and notes strings without a closing quote. At the end of the text, if
 * braces do not match, MendBraces describes the lines through BraceLineAt, lets FindMissingBraces
 * judge them, and builds the token list anew. Several helpers move the underlying reader, so its
 * offset has to be put back before reading goes on.
 */
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"

#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/scanner.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::csharp {

using Id = CSharpTokenId;

namespace {

constexpr dotnet::DotNetTokenReader::TokenIds Ids = {
    .lineTerminator = Id::LineTerminator,
    .documentationDelimiter = Id::DocumentationCommentDelimiter,
    .documentationTag = Id::DocumentationCommentTag,
    .documentationText = Id::DocumentationCommentText,
    .regionStart = Id::PreprocessorDirectiveKeywordRegion,
    .regionEnd = Id::PreprocessorDirectiveKeywordEndRegion,
    .conditionStart = Id::PreprocessorDirectiveKeywordIf,
    .otherCondition = Id::PreprocessorDirectiveKeywordElIf,
    .otherwise = Id::PreprocessorDirectiveKeywordElse,
    .conditionEnd = Id::PreprocessorDirectiveKeywordEndIf,
};

bool BeginsDeclaration(int32_t id) {
    switch (id) {
        case Id::KeywordAbstract:
        case Id::KeywordClass:
        case Id::KeywordConst:
        case Id::KeywordEnum:
        case Id::KeywordEvent:
        case Id::KeywordInterface:
        case Id::KeywordInternal:
        case Id::KeywordNamespace:
        case Id::KeywordOverride:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordReadOnly:
        case Id::KeywordStatic:
        case Id::KeywordStruct:
        case Id::KeywordVirtual:
            return true;
        default:
            return false;
    }
}

}  // namespace

const text::TokenKinds& CSharpTokenKinds() {
    static const text::TokenKinds kinds({Id::Whitespace,
                                         Id::LineTerminator,
                                         Id::CommentSingleLine,
                                         Id::CommentMultiLine,
                                         Id::DocumentationCommentDelimiter,
                                         Id::DocumentationCommentTag,
                                         Id::DocumentationCommentText,
                                         Id::PreprocessorDirectiveKeywordIf,
                                         Id::PreprocessorDirectiveKeywordElse,
                                         Id::PreprocessorDirectiveKeywordElIf,
                                         Id::PreprocessorDirectiveKeywordEndIf,
                                         Id::PreprocessorDirectiveKeywordDefine,
                                         Id::PreprocessorDirectiveKeywordUndef,
                                         Id::PreprocessorDirectiveKeywordWarning,
                                         Id::PreprocessorDirectiveKeywordError,
                                         Id::PreprocessorDirectiveKeywordLine,
                                         Id::PreprocessorDirectiveKeywordRegion,
                                         Id::PreprocessorDirectiveKeywordEndRegion,
                                         Id::PreprocessorDirectiveKeywordPragma,
                                         Id::PreprocessorDirectiveText},
                                        {{Id::OpenCurlyBrace, Id::CloseCurlyBrace, true},
                                         {Id::OpenParenthesis, Id::CloseParenthesis},
                                         {Id::OpenSquareBrace, Id::CloseSquareBrace},
                                         {Id::InterpolatedStringStart, Id::InterpolatedStringEnd},
                                         {Id::InterpolatedCodeStart, Id::InterpolatedCodeEnd}});
    return kinds;
}

CSharpTokenReader::CSharpTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer)
    : DotNetTokenReader(reader, std::move(lexer), CSharpTokenKinds(), Ids) {}

// Only at DocumentEnd can the braces be judged as a whole. Mending runs before that token is
// added, because it rebuilds the list from the tokens gathered so far.
void CSharpTokenReader::ReadCode(const text::Token& token) {
    int32_t id = token.Id();
    if (id == Id::DocumentEnd && (HasOpenBraces() || HasStrayBraces())) {
        MendBraces();
        // Mending may still leave an opening brace without a partner, so the new list is asked
        // again.
        hasOpenBlocks = HasOpenBraces();
    }
    bool isQuoted = id == Id::LiteralString || id == Id::LiteralCharacter;
    if (isQuoted && !IsClosed(Reader().GetSubstring(token.StartOffset(), token.Length())))
        openStrings.push_back(token.TextRange());
    Add(id, token.StartOffset(), token.Length());
}

bool CSharpTokenReader::IsBetweenStatements() const {
    int32_t id = LastId();
    // A closing brace that closes nothing has become Invalid, and a statement may begin behind it
    // just as behind a proper one.
    return id == Id::SemiColon || id == Id::OpenCurlyBrace || id == Id::CloseCurlyBrace || id == Id::Invalid;
}

// Tells whether the code at this place can begin something of its own in another branch of a
// condition. Attribute sections and access words are skipped first: `[A] private set;` is judged
// by `set`, which carries on a property, so the answer is false.
bool CSharpTokenReader::CanFollowOtherBranch(int32_t place) const {
    while (IdAt(place) == Id::OpenSquareBrace) place = Behind(place);
    while (IdAt(place) == Id::KeywordPrivate || IdAt(place) == Id::KeywordProtected || IdAt(place) == Id::KeywordInternal)
        ++place;
    switch (IdAt(place)) {
        case Id::KeywordElse:
        case Id::KeywordCatch:
        case Id::KeywordFinally:
        case Id::ContextualKeywordGet:
        case Id::ContextualKeywordSet:
        case Id::ContextualKeywordInit:
        case Id::ContextualKeywordAdd:
        case Id::ContextualKeywordRemove:
            return false;
        default:
            return true;
    }
}

bool CSharpTokenReader::IsFirstOnLine(int32_t place) const {
    auto& reader = Reader();
    // The place asked about usually lies elsewhere than the reader, whose offset is therefore kept
    // and put back.
    int32_t offset = reader.Offset();
    reader.SetOffset(StartOffsetAt(place));
    bool isFirst = reader.IsWhitespaceOnlyBeforeOnLine();
    reader.SetOffset(offset);
    return isFirst;
}

// Braces

bool CSharpTokenReader::HasOpenBraces() const {
    // A negative partner marks a brace that was never closed.
    for (int32_t place = 0; place < Count(); ++place)
        if (IdAt(place) == Id::OpenCurlyBrace && PartnerOf(place) < 0) return true;
    return false;
}

bool CSharpTokenReader::HasStrayBraces() const {
    for (int32_t place = 0; place < Count(); ++place)
        // Whatever closes nothing has lost its id.
        if (IdAt(place) == Id::Invalid && Reader().GetSubstring(StartOffsetAt(place), 1) == u"}") return true;
    return false;
}

// Walks back to the start of the line, then forward again to add up columns. It leaves the reader
// at the token, and MendBraces restores the offset once it has seen all lines.
int32_t CSharpTokenReader::IndentationOf(int32_t place) const {
    constexpr int32_t TabSize = 4;
    if (!IsFirstOnLine(place)) return -1;
    auto& reader = Reader();
    reader.SetOffset(StartOffsetAt(place));
    while (reader.PeekReverse() && !IsLineTerminator(reader.PeekReverse())) reader.ReadReverse();
    int32_t column = 0;
    while (reader.Offset() < StartOffsetAt(place)) column += reader.Read() == u'\t' ? TabSize - column % TabSize : 1;
    return column;
}

BraceLine CSharpTokenReader::BraceLineAt(int32_t place, int32_t lastId) const {
    // Behind these tokens a brace opens a list of values rather than a block, as in `new int[] { 1
    // }` or `x = { 1 }`.
    bool isOfValues = lastId == Id::CloseSquareBrace || lastId == Id::OperatorAssignment || lastId == Id::Comma ||
                      lastId == Id::OpenCurlyBrace || lastId == Id::OpenParenthesis;
    BraceLine line = {place, BraceLine::Other, isOfValues, IndentationOf(place)};
    int32_t id = IdAt(place);
    bool isLabel = id == Id::KeywordCase || id == Id::KeywordDefault || IdAt(place + 1) == Id::Colon;
    // Braces are sorted out first, since they count wherever they stand on a line. Other tokens
    // matter only when they begin one; with an indentation of -1 they stay Other.
    if (id == Id::OpenCurlyBrace) {
        line.kind = BraceLine::Opening;
    } else if (id == Id::CloseCurlyBrace) {
        line.kind = BraceLine::Closing;
    } else if (line.indentation < 0) {
        return line;
    } else if (BeginsDeclaration(IdAt(BehindAttributes(*this, place))) || (!isLabel && lastId == Id::SemiColon) ||
               IsVariable(*this, place) || IsMemberHead(*this, place)) {
        line.kind = BraceLine::Declaration;
    } else if (!isLabel && (lastId == Id::OpenCurlyBrace || lastId == Id::CloseCurlyBrace)) {
        line.kind = BraceLine::Statement;
    }
    return line;
}

// Inside parentheses a line still belongs to the head, and so does one that starts with a colon or
// `where`. Behind a comma or colon it belongs there unless it begins a declaration, so that `class
// A :` followed by `public int x;` does not swallow the field.
bool CSharpTokenReader::GoesOnWithHead(int32_t place) const {
    int32_t opening = IdAt(OpeningAround(place)), last = IdAt(place - 1), id = IdAt(place);
    // `class A :` may lack both its base and its brace.
    bool isBase = (last == Id::Comma || last == Id::Colon) && !BeginsDeclaration(IdAt(BehindAttributes(*this, place)));
    return opening == Id::OpenParenthesis || isBase || id == Id::Colon || id == Id::ContextualKeywordWhere;
}

// Works in two passes. The first copies the tokens into entries and picks the lines that tell
// something about the blocks. The second clears the list and adds the entries again, with
// zero-length braces where FindMissingBraces wants them. The entries hold their own offsets
// because the old list is gone by then.
void CSharpTokenReader::MendBraces() {
    SetHasGuessedBlocks();
    struct Entry {
        int32_t id, startOffset, endOffset;
    };
    std::vector<Entry> entries;
    std::vector<BraceLine> lines;
    int32_t lastId = Id::SemiColon;
    bool isInHead = false, isInHeadOfEnum = false;
    int32_t offset = Reader().Offset();
    // Whoever looks ahead stops there.
    Add(Id::DocumentEnd, offset, 0);
    // The end token added above is a stop for looking ahead and is not copied; ReadCode adds the
    // real one afterwards.
    for (int32_t place = 0; place < Count() - 1; ++place) {
        Entry entry = {IdAt(place), StartOffsetAt(place), EndOffsetAt(place)};
        // In an enum, no block can begin: of two braces, one is too many.
        if (entry.id == Id::KeywordEnum) isInHeadOfEnum = true;
        if (entry.id != Id::OpenCurlyBrace && lastId == Id::OpenCurlyBrace) isInHeadOfEnum = false;
        if (isInHeadOfEnum && entry.id == Id::OpenCurlyBrace && lastId == Id::OpenCurlyBrace) {
            // In `enum E { {` the second brace is reported as a missing `}` and left out of the
            // entries. As lastId stays an opening brace, a third one in a row is left out as well.
            missingBraces.push_back({entry.startOffset, false});
            continue;
        }
        BraceLine line = BraceLineAt(place, lastId);
        if (entry.id == Id::Invalid) {
            // A stray brace has lost its id in the list, so it is read from the text once more.
            // Without this, FindMissingBraces would not learn of a closing brace there.
            Reader().SetOffset(entry.startOffset);
            entry.id = ReadToken(Reader());
            if (entry.id == Id::CloseCurlyBrace) line.kind = BraceLine::Closing;
        }
        entries.push_back(entry);
        lastId = entry.id;
        // Kinds up to Closing are the braces, so those two must come first in the enum. Other
        // tokens are kept if they begin a line, except where that line only carries on the head of
        // a type.
        if (line.kind <= BraceLine::Closing || (line.indentation >= 0 && !(isInHead && GoesOnWithHead(place))))
            lines.push_back(line);
        if (lastId == Id::KeywordClass || lastId == Id::KeywordStruct || lastId == Id::KeywordInterface) isInHead = true;
        if (line.kind <= BraceLine::Closing || lastId == Id::SemiColon) isInHead = false;
    }
    // Measuring indentation and reading stray tokens again have moved the reader.
    Reader().SetOffset(offset);

    Clear();
    auto missing = FindMissingBraces(lines);
    auto next = missing.begin();
    int32_t lastOffset = 0;
    for (size_t i = 0; i < entries.size(); ++i) {
        for (; next != missing.end() && next->place == static_cast<int32_t>(i); ++next) {
            int32_t id = i == 0 ? int32_t(Id::SemiColon) : entries[i - 1].id;
            bool isBehindNothing = id == Id::SemiColon || id == Id::CloseCurlyBrace;
            // In `class A { } }`, if an opening brace is wanted before the last `}`, it would have
            // no head to belong to. The closing brace is made Invalid instead and nothing is put
            // in.
            if (next->isOpening && entries[i].id == Id::CloseCurlyBrace && isBehindNothing) {
                // Nothing begins there that could have a block.
                entries[i].id = Id::Invalid;
                continue;
            }
            // The brace goes right behind the previous token, not before the next one, so the
            // error appears at the end of the code it belongs to. If the previous token ends at 20
            // and the next begins at 35, both the brace and its error stand at 20.
            missingBraces.push_back({lastOffset, next->isOpening});
            Add(next->isOpening ? Id::OpenCurlyBrace : Id::CloseCurlyBrace, lastOffset, 0);
        }
        Add(entries[i].id, entries[i].startOffset, entries[i].endOffset - entries[i].startOffset);
        lastOffset = entries[i].endOffset;
    }
}

}  // namespace veltramond::languages::csharp
