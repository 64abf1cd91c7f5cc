/*
 * Turns the tokens of the lexer into the list that the grammar reads, where a LineTerminator
 * stands only at the end of a statement. ReadCode holds each line end back until the next token
 * shows whether the line goes on; Append and EndLine add to the list and keep `line` and
 * `outerLines` up to date. At the end of the document, EndText looks for blocks without a proper
 * end, and Correct builds the list anew with ends put in, changed or made invalid. Block openings
 * are known only after that.
 */
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/scanner.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/xml_literals.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages::vb {

using Id = VBTokenId;

namespace {

constexpr dotnet::DotNetTokenReader::TokenIds Ids = {
    .lineTerminator = Id::LineTerminator,
    .documentationDelimiter = Id::DocumentationCommentDelimiter,
    .documentationTag = Id::DocumentationCommentTag,
    .documentationText = Id::DocumentationCommentText,
    .regionStart = Id::PreprocessorDirectiveKeywordRegion,
    .regionEnd = Id::PreprocessorDirectiveKeywordEndRegion,
    .conditionStart = Id::PreprocessorDirectiveKeywordIf,
    .otherCondition = Id::PreprocessorDirectiveKeywordElseIf,
    .otherwise = Id::PreprocessorDirectiveKeywordElse,
    .conditionEnd = Id::PreprocessorDirectiveKeywordEndIf,
};

/// Whether only a declaration can begin with the word.
bool BeginsDeclaration(int32_t id) {
    // A contextual modifier can also be a name at the start of a statement, so it proves nothing.
    return Id::IsModifier(id) && !Id::IsContextualKeyword(id);
}

/// Behind these tokens a line goes on below.
bool IsUnfinishedBehind(int32_t id, bool isInQuery) {
    if (Id::IsOperatorClassificationType(id)) return true;
    switch (id) {
        case Id::OpenParenthesis:
        case Id::OpenCurlyBrace:
        case Id::InterpolatedCodeStart:
        case Id::Comma:
        case Id::Dot:
        case Id::DotAt:
        case Id::TripleDot:
        case Id::ColonEquals:
        case Id::KeywordAnd:
        case Id::KeywordAndAlso:
        case Id::KeywordIn:
        case Id::KeywordIs:
        case Id::KeywordIsNot:
        case Id::KeywordLike:
        case Id::KeywordMod:
        case Id::KeywordOf:
        case Id::KeywordOr:
        case Id::KeywordOrElse:
        case Id::KeywordXor:
        case Id::ContextualKeywordAggregate:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordEquals:
        case Id::ContextualKeywordFrom:
        case Id::ContextualKeywordGroup:
        case Id::ContextualKeywordInto:
        case Id::ContextualKeywordJoin:
        case Id::ContextualKeywordSkip:
        case Id::ContextualKeywordTake:
        case Id::ContextualKeywordWhere:
            return true;
        case Id::KeywordLet:
        case Id::KeywordOn:
        case Id::KeywordSelect:
        case Id::KeywordWhile:
            // Outside a query these words can end a line that is complete, as in `End While` or
            // `End Select`.
            return isInQuery;
        default:
            return false;
    }
}

}  // namespace

// Line ends are not listed among the blanks, comments and directives, because they have a meaning
// in VB and ReadCode has to decide about them.
const text::TokenKinds& VBTokenKinds() {
    static const text::TokenKinds kinds(
        {Id::Whitespace, Id::CommentSingleLine, Id::CommentRem, Id::DocumentationCommentDelimiter,
         Id::DocumentationCommentTag, Id::DocumentationCommentText, Id::PreprocessorDirectiveKeywordConst,
         Id::PreprocessorDirectiveKeywordDisableWarning, Id::PreprocessorDirectiveKeywordEnableWarning,
         Id::PreprocessorDirectiveKeywordIf, Id::PreprocessorDirectiveKeywordElseIf, Id::PreprocessorDirectiveKeywordElse,
         Id::PreprocessorDirectiveKeywordEndIf, Id::PreprocessorDirectiveKeywordExternalSource,
         Id::PreprocessorDirectiveKeywordEndExternalSource, Id::PreprocessorDirectiveKeywordRegion,
         Id::PreprocessorDirectiveKeywordEndRegion, Id::PreprocessorDirectiveKeywordExternalChecksum,
         Id::PreprocessorDirectiveText},
        {{Id::OpenCurlyBrace, Id::CloseCurlyBrace},
         {Id::OpenParenthesis, Id::CloseParenthesis},
         {Id::InterpolatedStringStart, Id::InterpolatedStringEnd},
         {Id::InterpolatedCodeStart, Id::InterpolatedCodeEnd}});
    return kinds;
}

VBTokenReader::VBTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer)
    : DotNetTokenReader(reader, std::move(lexer), VBTokenKinds(), Ids) {}

// The places have to be sorted for this search, and they fit only the list that EndText left
// behind. Before EndText has run, the answer is no.
bool VBTokenReader::OpensBlock(int32_t place) const {
    return std::ranges::binary_search(openings, place);
}

// Stops at the line end without passing it. Line ends inside a function that is part of the
// statement do not count: behind `Dim f = Function(x)` the depth is 1 until `End Function` brings
// it back to 0.
void VBTokenReader::SkipLine() {
    int32_t depth = 0;
    for (int32_t id = IdAt(Place()); id != Id::DocumentEnd; id = IdAt(Place())) {
        if (id == Id::LineTerminator && depth == 0) return;
        bool isFunction = id == Id::KeywordSub || id == Id::KeywordFunction;
        if (isFunction && IdAt(Place() - 1) == Id::KeywordEnd) {
            // An `End Sub` that closes nothing within this statement must not take the depth below
            // zero, or the next line end would be missed.
            depth = std::max(depth - 1, 0);
        } else if (isFunction && OpensBlock(Place())) {
            ++depth;
        }
        Advance();
    }
}

// Reading

void VBTokenReader::ReadCode(const text::Token& token) {
    // The underscore never reaches the list. It is only remembered until the next token of code
    // arrives.
    int32_t id = token.Id();
    if (id == Id::LineContinuation) {
        isContinued = true;
        return;
    }
    if (id == Id::LineTerminator) {
        // An empty line ends whatever went on before it.
        if (waitingLineEnd) isContinued = false;
        // Only the first of several line ends is kept, so empty lines add nothing and the end of a
        // statement keeps its own position.
        if (!waitingLineEnd) waitingLineEnd = token.TextRange();
        return;
    }
    if (waitingLineEnd) {
        auto range = *waitingLineEnd;
        // Behind an underscore the line goes on unless something speaks against it. Without one,
        // the tokens on both sides have to show that it does.
        bool goesOn = isContinued ? CanContinue(id) : GoesOn(id);
        waitingLineEnd.reset();
        if (id == Id::DocumentEnd || !goesOn) EndLine(range.startOffset, range.Length());
    }
    isContinued = false;
    // This has to come before DocumentEnd is added: Correct can then append missing ends, and
    // DocumentEnd still becomes the last token.
    if (id == Id::DocumentEnd) EndText();
    // In `a = 1 : b = 2` the colon becomes a line end with the range of the colon, so the grammar
    // needs no rule for it.
    if (id == Id::Colon && IsSeparator()) return EndLine(token.StartOffset(), token.Length());
    if (id == Id::LiteralString && !IsClosed(Reader().GetSubstring(token.StartOffset(), token.Length())))
        openTexts.push_back(token.TextRange());
    if (id == Id::LiteralXml && IsOpenXml(token.StartOffset())) openTexts.push_back(token.TextRange());
    Append(id, token.StartOffset(), token.Length());
}

// Reads the literal once more, as the token does not tell whether it was closed. Behind a dot it
// is a single tag and not a literal. The reader has to go back, since the lexer reads on from
// there.
bool VBTokenReader::IsOpenXml(int32_t startOffset) const {
    auto& reader = Reader();
    int32_t offset = reader.Offset();
    reader.SetOffset(startOffset);
    bool isOpen = reader.PeekReverse() != u'.' && !ReadXml(reader);
    reader.SetOffset(offset);
    return isOpen;
}

void VBTokenReader::Append(int32_t id, int32_t startOffset, int32_t length) {
    int32_t place = Count(), last = LastId();
    bool isFunction = last == Id::KeywordSub || last == Id::KeywordFunction;
    // A bracket directly behind `Sub` or `Function` belongs to a lambda. A declaration has its
    // name in between, as in `Sub Main(`.
    if (isFunction && id == Id::OpenParenthesis) line.lambdaPlace = place;
    if (id == Id::ContextualKeywordFrom || id == Id::ContextualKeywordAggregate) line.isQuery = true;
    // Behind the code of a function, the line around it goes on.
    bool isFunctionEnd = place == line.place + 1 && last == Id::KeywordEnd && !outerLines.empty() &&
                         (id == Id::KeywordSub || id == Id::KeywordFunction);
    if (isFunctionEnd) {
        // A query that was interrupted by a lambda goes on behind `End Function`, so its words
        // have to count as query words again.
        line.isQuery = outerLines.back().isQuery;
        outerLines.pop_back();
    }
    if (id == Id::KeywordThen) {
        int32_t first = IdAt(line.place);
        // What follows `Then` on the same line belongs to the `If`. EndLine resets this, so an
        // `If` with its block below is not affected.
        line.isLineIf = first != Id::KeywordElseIf && first != Id::KeywordElse;
    }
    Add(id, startOffset, length);
    // Behind a label, a statement begins.
    if (id == Id::Colon && place == line.place + 1) line.place = Count();
}

void VBTokenReader::EndLine(int32_t startOffset, int32_t length) {
    // Makes sure that the list neither begins with a line end nor holds two in a row. Callers may
    // therefore end a line that has already ended.
    if (Count() == 0 || LastId() == Id::LineTerminator) return;
    // A modifier such as `Public` cannot stand in the code of a lambda. If lambdas are still open
    // here, their ends are lost, and they are given up.
    if (BeginsDeclaration(IdAt(line.place))) outerLines.clear();
    if (line.lambdaPlace >= line.place) {
        int32_t behind = Behind(line.lambdaPlace);
        // Nothing but a return type behind the parameters means that the code stands below. `Dim f
        // = Function(n)` ends with the bracket, so its line is kept for later; in `Function(n) n *
        // 2` a value follows, and nothing is kept.
        if (behind == Count() || IdAt(behind) == Id::KeywordAs) outerLines.push_back(line);
    }
    // An open bracket cannot outlast its statement. Within a lambda it can, since the call around
    // it, as in `items.ForEach(Sub(x)`, is closed only behind `End Sub`.
    if (outerLines.empty()) GiveUpBrackets();
    Add(Id::LineTerminator, startOffset, length);
    line = {.place = Count()};
}

// Searches for blocks up to three times: as written, then by indentation if something was wrong
// and the indentation has an answer, and once more behind the corrections.
void VBTokenReader::EndText() {
    if (Count() == 0) return;
    int32_t lastEnd = EndOffsetAt(Count() - 1);
    // The last line may lack its line end. An empty one behind the last token lets the rules for
    // statements hold there too.
    EndLine(lastEnd, 0);
    BlockFinder blocks(*this);
    blocks.Find(0, Count());
    openings = blocks.Openings();
    if (blocks.Corrections().empty()) return;
    if (auto indented = blocks.FindIndented(); indented.empty()) {
        Correct(blocks.Corrections());
    } else {
        SetHasGuessedBlocks();
        BlockFinder guessed(*this, std::move(indented));
        guessed.Find(0, Count());
        Correct(guessed.Corrections());
    }
    // Correct has added tokens, so the places found before no longer fit.
    BlockFinder corrected(*this);
    corrected.Find(0, Count());
    openings = corrected.Openings();
}

// Lines

/// Whether a colon stands between two statements.
bool VBTokenReader::IsSeparator() const {
    int32_t length = Count() - line.place;
    // `again:` and `10:` are labels, where the colon belongs to the statement and stays a token.
    bool isLabel = length == 1 && (LastId() == Id::Identifier || LastId() == Id::LiteralDecimalInteger);
    bool isAttributeTarget = length >= 2 && IdAt(line.place) == Id::OperatorLessThan &&
                             (IdAt(Count() - 2) == Id::OperatorLessThan || IdAt(Count() - 2) == Id::Comma);
    // The limit keeps the way back short, however long the line is.
    constexpr int32_t LongestXmlName = 20;
    int32_t place = Count() - 1, first = std::max(line.place, place - LongestXmlName);
    while (place > first && IdAt(place) != Id::OpenParenthesis && IdAt(place) != Id::CloseParenthesis) --place;
    bool isXmlName = IdAt(place) == Id::OpenParenthesis && IdAt(place - 1) == Id::KeywordGetXmlNamespace;
    // In `If a Then b = 1 : c = 2` the colon stays, because both statements depend on the
    // condition. Directly behind `Then` it ends the line.
    return !isLabel && !isAttributeTarget && !isXmlName && (!line.isLineIf || LastId() == Id::KeywordThen);
}

// Looks at the word behind the token that is just being read, and puts the reader back. The result
// is empty if no name or keyword follows.
std::u16string VBTokenReader::PeekWord() const {
    auto& reader = Reader();
    int32_t offset = reader.Offset();
    std::u16string word;
    while (base::IsWhiteSpace(reader.Peek())) reader.Read();
    while (dotnet::IsIdentifierPartCharacter(reader.Peek())) word += reader.Read();
    reader.SetOffset(offset);
    return word;
}

bool VBTokenReader::CanContinue(int32_t nextId) const {
    bool isBlockEnd = nextId == Id::KeywordEnd && Id::EndsBlock(FindKeyword(PeekWord()));
    if (isBlockEnd || IsBehindOpenAttribute()) return false;
    // A modifier below an underscore continues the line only if there are nothing but modifiers so
    // far: `Public _` may be followed by `Shared`, but `x = _` may not.
    return !BeginsDeclaration(nextId) || BehindModifiers(*this, line.place, Count()) == Count();
}

bool VBTokenReader::GoesOn(int32_t nextId) const {
    if (Count() == 0) return false;
    int32_t last = LastId(), first = IdAt(line.place);
    // First come tokens that continue a line whatever stands in front of them, then words that do
    // so only in a query.
    switch (nextId) {
        case Id::CloseParenthesis:
        case Id::CloseCurlyBrace:
        case Id::OpenCurlyBrace:
        case Id::InterpolatedCodeEnd:
        case Id::OperatorGreaterThan:
        case Id::KeywordIn:
            return true;
        case Id::ContextualKeywordAggregate:
        case Id::ContextualKeywordAscending:
        case Id::ContextualKeywordDescending:
        case Id::ContextualKeywordDistinct:
        case Id::ContextualKeywordFrom:
        case Id::ContextualKeywordGroup:
        case Id::ContextualKeywordInto:
        case Id::ContextualKeywordJoin:
        case Id::ContextualKeywordOrder:
        case Id::ContextualKeywordSkip:
        case Id::ContextualKeywordTake:
        case Id::ContextualKeywordWhere:
        case Id::KeywordLet:
            if (line.isQuery) return true;
            break;
        case Id::KeywordOn:
            // `On Error` is a statement of its own, even below a query, and so is `Select Case`.
            if (line.isQuery && !base::EqualsIgnoreCase(PeekWord(), u"Error")) return true;
            break;
        case Id::KeywordSelect:
            if (line.isQuery && !base::EqualsIgnoreCase(PeekWord(), u"Case")) return true;
            break;
    }
    if (last == Id::OperatorGreaterThan && first == Id::OperatorLessThan) {
        // Attributes belong to what stands below them, but not those of the whole assembly.
        bool isGlobal = IdAt(line.place + 2) == Id::Colon;
        return !isGlobal && nextId != Id::KeywordEnd && !IsBehindOpenAttribute();
    }
    // This `>` closes a namespace clause. Without the test it would count as a comparison that
    // lacks its right side.
    if (last == Id::OperatorGreaterThan && first == Id::KeywordImports) return false;
    return IsUnfinishedBehind(last, line.isQuery) && CanBeginValue(nextId);
}

// Tells whether the next line can supply the value that the line above still needs. If not, that
// line is merely unfinished, and a new statement begins.
bool VBTokenReader::CanBeginValue(int32_t nextId) const {
    if (nextId == Id::KeywordSub || nextId == Id::KeywordFunction) {
        auto& reader = Reader();
        int32_t count = 1;
        while (reader.Peek(count) == u' ') ++count;
        // `Function(` is a lambda and thus a value, while a name behind the blanks makes it a
        // declaration.
        return reader.Peek(count) == u'(';
    }
    if (nextId == Id::OperatorLessThan) return IsBeforeParameter();
    if (nextId != Id::KeywordIf) return !Id::BeginsLine(nextId);
    // A choice between values has commas, and no `Then` of its own.
    auto& reader = Reader();
    int32_t offset = reader.Offset(), depth = 0;
    bool isStatement = false, isChoice = false, isInText = false;
    while (!isStatement && !isChoice && !reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) {
        char16_t next = reader.Read();
        // Commas, brackets and words in a string must not count. A doubled quote switches twice
        // and so changes nothing.
        if (next == u'"') isInText = !isInText;
        if (isInText) continue;
        if (next == u'(' || next == u'{') ++depth;
        if (next == u')' || next == u'}') --depth;
        // In `If(a > 0, 1, 2)` the first comma comes at depth 1, which settles it. In `If (a)
        // Then` the depth is back at 0 when `Then` is found.
        isChoice = next == u',' && depth == 1;
        bool isWordStart = !dotnet::IsIdentifierPartCharacter(next);
        isStatement = isWordStart && (reader.Peek() | 0x20) == u't' && base::EqualsIgnoreCase(PeekWord(), u"Then");
    }
    reader.SetOffset(offset);
    // A rest of the line with neither sign counts as a value.
    return !isStatement;
}

// Tells whether the attribute has a bracket that was never closed. In `<Obsolete("a">` the `<` is
// at 0 and the open bracket at 2, which is greater, so the next line is kept apart.
bool VBTokenReader::IsBehindOpenAttribute() const {
    if (LastId() != Id::OperatorGreaterThan || IdAt(line.place) != Id::OperatorLessThan || OpenId() == Id::Invalid)
        return false;
    // Those of a parameter stand in the brackets of its method.
    int32_t start = Count() - 1;
    while (start > line.place && IdAt(start) != Id::OperatorLessThan) --start;
    return OpeningAround(Count() - 1) > start;
}

// A `<` below an open bracket begins either the attributes of a parameter or those of the next
// declaration. The word behind the first `>` decides: in `<A> x As Integer` it is a name, in `<A>
// Public Sub` it begins a line. The search gives up after 1000 characters.
bool VBTokenReader::IsBeforeParameter() const {
    if (LastId() != Id::OpenParenthesis && LastId() != Id::Comma) return false;
    constexpr int32_t LongestAttribute = 1000;
    auto& reader = Reader();
    int32_t offset = reader.Offset();
    while (!reader.IsAtEnd() && reader.Offset() - offset < LongestAttribute && reader.Read() != u'>') {
    }
    std::u16string word = PeekWord();
    // An underscore counts as a name character, so a continuation behind the attribute looks like
    // a word and has to be passed first.
    if (word == u"_") {
        while (reader.Read() != u'_') {
        }
        word = PeekWord();
    }
    reader.SetOffset(offset);
    return !Id::BeginsLine(FindKeyword(word));
}

// Conditions

bool VBTokenReader::IsBetweenStatements() const {
    // A line end that still waits counts too, although the next token may yet cancel it.
    return Count() == 0 || waitingLineEnd || LastId() == Id::LineTerminator;
}

// The tokens from `place` on have to be complete by themselves. `Else`, `Finally`, `Get` and `Set`
// belong to a block that began further up, and so does an end without a beginning, which the
// BlockFinder would want to correct.
bool VBTokenReader::CanFollowOtherBranch(int32_t place) const {
    while (IdAt(place) == Id::LineTerminator && place < Count() - 1) ++place;
    int32_t id = IdAt(BehindModifiers(*this, place, Count()));
    if (id == Id::KeywordElse || id == Id::KeywordFinally || id == Id::KeywordGet || id == Id::KeywordSet) return false;
    BlockFinder finder(*this);
    finder.Find(place, Count());
    return finder.Corrections().empty();
}

// Blocks

void VBTokenReader::AppendEnd(int32_t wordId, int32_t offset) {
    EndLine(offset, 0);
    if (wordId != Id::KeywordNext && wordId != Id::KeywordLoop) Append(Id::KeywordEnd, offset, 0);
    Append(wordId, offset, 0);
    EndLine(offset, 0);
}

void VBTokenReader::Correct(const std::vector<BlockFinder::Correction>& corrections) {
    using Correction = BlockFinder::Correction;
    struct Entry {
        int32_t id, startOffset, endOffset;
    };
    // The tokens are copied because the list is about to be emptied. `openTexts` is left alone:
    // only ReadCode adds to it, so nothing is reported twice.
    std::vector<Entry> entries;
    for (int32_t place = 0; place < Count(); ++place)
        entries.push_back({IdAt(place), StartOffsetAt(place), EndOffsetAt(place)});
    Clear();
    line = {};
    outerLines.clear();

    auto next = corrections.begin();
    int32_t codeEnd = 0;
    // Runs one step beyond the last token, as ends that are missing at the end of the document
    // have that place. The corrections have to be sorted by place, or `next` would get stuck.
    for (size_t place = 0; place <= entries.size(); ++place) {
        for (; next != corrections.end() && size_t(next->place) == place; ++next) {
            // The error stands behind the last code and not at a later line end. A shared end is
            // put in the same way, but without an error.
            if (next->kind == Correction::MissingEnd) blockErrors.push_back({{codeEnd, codeEnd}, next->wordId});
            if (next->kind == Correction::MissingEnd || next->kind == Correction::SharedEnd) {
                AppendEnd(next->wordId, codeEnd);
            } else if (next->kind == Correction::WrongEnd) {
                // The error covers the wrong word. Its token keeps its range and gets the id of
                // the right word, so the tree comes out as if it had been written.
                blockErrors.push_back({{entries[place].startOffset, entries[place].endOffset}, next->wordId});
                entries[place].id = next->wordId;
            } else {
                // An end without a block stays in the list as Invalid. If it begins with `End`,
                // the word behind it goes too; that token exists, as EndText has closed the last
                // line.
                if (entries[place].id == Id::KeywordEnd) entries[place + 1].id = Id::Invalid;
                entries[place].id = Id::Invalid;
            }
        }
        if (place == entries.size()) break;
        auto [id, start, end] = entries[place];
        if (id == Id::LineTerminator) {
            // If an end was just put in here, its own line end is already the last token, and
            // EndLine drops this one.
            EndLine(start, end - start);
        } else {
            Append(id, start, end - start);
            codeEnd = end;
        }
    }
}

}  // namespace veltramond::languages::vb
