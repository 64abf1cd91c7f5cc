/*
 * Formats C# and VB text by replacing the white space between pieces of it. `Format` takes the
 * snapshot's text with plain `\n` line breaks, and `PieceReader` cuts it into tokens, comments,
 * directives and left-out code while noting the lines of each token. The language's `findLayout`
 * needs those lines, so it runs only afterwards and answers one `TokenLayout` for each place.
 * `Layout` then walks the pieces in order with a stack of open blocks, from which each line gets
 * its indentation. Both classes carry state from piece to piece, so the order of the text must be
 * kept. The edits are collected on the way and applied at the end.
 */
#include "veltramond/languages/dotnet/editing/text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/csharp_lexer.h"
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/editing/csharp_layout.h"
#include "veltramond/languages/dotnet/editing/vb_layout.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_lexer.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/languages/shared/white_space_edits.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using text::TextRange;
using Start = TokenLayout::Start;
using Line = TokenLayout::Line;
using Gap = TokenLayout::Gap;
using Opens = TokenLayout::Opens;

template <class Lexer>
const base::Ref<text::IMergableLexer>& GetLexer() {
    // Made on the first call and shared by all later ones. The reference stays valid because the
    // static outlives every caller.
    static const base::Ref<text::IMergableLexer> lexer = base::Make<Lexer>();
    return lexer;
}

template <class Reader, class Lexer>
std::unique_ptr<DotNetTokenReader> ReadTokens(text::ITextBufferReader& reader) {
    auto tokens = std::make_unique<Reader>(reader, GetLexer<Lexer>());
    tokens->Initialize();
    return tokens;
}

/// What moves as a whole: a token, or whatever else stands between white space.
struct Piece {
    enum Kind : uint8_t {
        Token,
        Comment,
        Directive,
        LineSign,
        /// No token, since a condition of the preprocessor leaves it out.
        OtherCode,
    };

    Kind kind;
    // Half-open, and counted in the text with `\n` line breaks that `Format` has fetched.
    int32_t startOffset, endOffset;
    int32_t line, endLine;
    /// Of the token; otherwise of the next one.
    int32_t place;
    /// Whether white space behind it may belong to it.
    bool isOpen = false;
    /// Whether it is code that is left out, or a comment on such.
    bool isLeftOut = false;
};

/// Splits a text into its pieces.
class PieceReader {
public:
    // `characters` must read the same text, since offsets found through it are used on `text`.
    // Neither is copied, so both must outlive the reader.
    PieceReader(std::u16string_view text, const LayoutRules& rules, text::ITextBufferReader& characters)
        : text(text), rules(rules), characters(characters) {}

    /// The lines of the tokens, and all that stands between them.
    void Read(TokenLines& tokens) {
        const auto& reader = tokens.reader;
        for (int32_t place = 0;; ++place) {
            int32_t start = reader.StartOffsetAt(place), end = reader.EndOffsetAt(place);
            bool isEnd = reader.IdAt(place) == text::TokenIdProviderBase::DocumentEnd;
            // Placed at the end of the text, so that ReadBetween also covers comments and
            // directives behind the last real token.
            if (isEnd) start = end = static_cast<int32_t>(text.size());
            // Signs that separate statements are tokens for the parser only, and so are those that nobody has typed.
            bool isBlank = !isEnd && (start == end || reader.IdAt(place) == rules.lineTerminatorId);
            if (!isBlank) ReadBetween(start, place);
            int32_t first = line;
            if (!isBlank) Add(Piece::Token, start, end, place);
            // Blank tokens get no piece but do get their lines: the index in `lines` has to equal
            // the place.
            tokens.lines.push_back({first, line});
            if (isEnd) return;
        }
    }

    std::vector<Piece> pieces;

private:
    // Pieces must come in the order of the text, as both `line` and `offset` only move forward
    // here.
    void Add(Piece::Kind kind, int32_t start, int32_t end, int32_t place) {
        int32_t first = line;
        line += static_cast<int32_t>(std::ranges::count(text.substr(size_t(start), size_t(end - start)), u'\n'));
        // Behind quotes that nobody has closed.
        bool isOpen = kind == Piece::Token && end - start > 1 && end == static_cast<int32_t>(text.size()) &&
                      text.substr(size_t(start), size_t(end - start)).find(u'"') != text.npos && text.back() != u'"';
        pieces.push_back({kind, start, end, first, line, place, isOpen});
        offset = end;
    }

    void ReadBetween(int32_t end, int32_t place) {
        while (offset < end) {
            char16_t character = text[size_t(offset)];
            if (base::IsWhiteSpace(character)) {
                // Breaks between pieces are counted here, those within a piece in Add. A comment
                // that ends with its line leaves its `\n` to this loop, so none is counted twice.
                if (character == u'\n') {
                    ++line;
                    isLineStart = true;
                }
                ++offset;
                continue;
            }
            bool isFirst = isLineStart;
            isLineStart = false;
            ReadPiece(end, place, isFirst);
        }
        // A token follows, so its branch counts again, and a "#" behind it on the same line is not
        // the first sign there.
        isLineStart = isLeftOut = false;
    }

    // `rest` ends where the next token starts, so no piece can reach into that token. The order of
    // the checks matters: what fits none of them is taken for left-out code.
    void ReadPiece(int32_t end, int32_t place, bool isFirst) {
        std::u16string_view rest = text.substr(size_t(offset), size_t(end - offset));
        auto addThrough = [&](Piece::Kind kind, size_t length) {
            Add(kind, offset, offset + static_cast<int32_t>(std::min(length, rest.size())), place);
            pieces.back().isLeftOut = isLeftOut;
        };
        auto isWord = [&](std::u16string_view word) {
            return base::EqualsIgnoreCase(rest.substr(0, word.size()), word) &&
                   (rest.size() == word.size() || base::IsWhiteSpace(rest[word.size()]));
        };
        size_t lineLength = rest.find(u'\n');
        if (rules.hasCommentsOverLines && rest.starts_with(u"/*")) {
            size_t closing = rest.find(u"*/", 2);
            // Adding 2 to `npos` would wrap around to 1; unchanged, it is cut to the length of the
            // rest.
            addThrough(Piece::Comment, closing == rest.npos ? closing : closing + 2);
            pieces.back().isOpen = closing == rest.npos;
        } else if (rest[0] == rules.commentStart && (!rules.hasCommentsOverLines || rest.starts_with(u"//"))) {
            addThrough(Piece::Comment, lineLength);
        } else if (rest[0] == u'#' && isFirst) {
            // Each branch is judged anew. Comments behind the directive count as normal until code
            // without a token turns up behind them.
            isLeftOut = false;
            addThrough(Piece::Directive, lineLength);
        } else if (!rules.hasCommentsOverLines && isWord(u"REM")) {
            addThrough(Piece::Comment, lineLength);
        } else if (!rules.hasCommentsOverLines && (isWord(u"_") || rest[0] == u':')) {
            addThrough(Piece::LineSign, 1);
        } else {
            isLeftOut = true;
            // Comments above left-out code were read before anyone could know. With `#if X`, `//
            // a`, `b();`, the comment is marked only when `b();` is reached; the directive stops
            // the walk.
            for (auto last = pieces.rbegin(); last != pieces.rend() && last->kind == Piece::Comment && last->place == place;)
                last++->isLeftOut = true;
            // At least one character is taken, or ReadBetween would stay at the same offset
            // forever.
            addThrough(Piece::OtherCode, size_t(std::max(FindEndOfLine() - offset, 1)));
        }
    }

    /// Texts may go on over several lines.
    int32_t FindEndOfLine() {
        // Lexes from here instead of searching for `\n`, because a break inside a text is part of
        // its token. `end` trails the last token that is not blank, so white space at the end of
        // the line stays outside the piece.
        characters.SetOffset(offset);
        text::MergableLexerCoordinator tokens(characters, rules.lexer());
        int32_t end = offset;
        while (true) {
            auto token = tokens.GetNextToken();
            auto content = text.substr(size_t(token.StartOffset()), size_t(token.Length()));
            if (content.empty() || token.Id() == rules.lineTerminatorId || content.starts_with(u"/*")) return end;
            if (!std::ranges::all_of(content, base::IsWhiteSpace)) end = token.EndOffset();
        }
    }

    std::u16string_view text;
    const LayoutRules& rules;
    text::ITextBufferReader& characters;
    int32_t offset = 0;
    int32_t line = 0;
    bool isLineStart = true;
    /// Whether what stands there belongs to no branch that counts.
    bool isLeftOut = false;
};

/// Puts the pieces of a text where they belong.
class Layout {
public:
    Layout(std::u16string_view text, int32_t tabSize, WhiteSpaceEdits& edits, bool isWhole, bool canMoveLines)
        : text(text), tabSize(tabSize), edits(edits), isWhole(isWhole), canMoveLines(canMoveLines) {}

    void Run(const std::vector<Piece>& allPieces, const std::vector<TokenLayout>& layout) {
        // The first place whose blocks have not been ended and opened yet. Places without a piece
        // are caught up on before the next token.
        int32_t place = 0;
        for (size_t i = 0; i < allPieces.size() && !edits.IsDone(); ++i) {
            const Piece& piece = allPieces[i];
            // Blocks may end and begin where nobody has typed anything yet.
            for (; piece.kind == Piece::Token && place < piece.place; ++place) {
                End(layout[size_t(place)]);
                Open(layout[size_t(place)]);
            }
            // Only the end of the document has a token piece without length, as Read drops the
            // other empty tokens.
            if (piece.kind == Piece::Token && piece.startOffset == piece.endOffset)
                return PlaceEnd(i > 0 ? &allPieces[i - 1] : nullptr, piece);
            const TokenLayout& token = layout[size_t(piece.place)];
            // Found once for a run of left-out pieces and kept for all of it, so that its lines
            // keep their distances.
            if (piece.isLeftOut && (i == 0 || !allPieces[i - 1].isLeftOut)) leftOutShift = FindLeftOutShift(allPieces, i);
            Place(i > 0 ? &allPieces[i - 1] : nullptr, piece, token);
            if (piece.kind != Piece::Token) continue;
            // With a `lastPlace` of 9 for the token at 5, the pieces before place 10 are skipped
            // untouched, and so are the blocks of their tokens.
            place = token.lastPlace + 1;
            while (i + 1 < allPieces.size() && allPieces[i + 1].place < place) ++i;
        }
    }

private:
    struct Block {
        /// In columns: where its end belongs, and what stands in it.
        int32_t indent = 0;
        int32_t contentIndent = 0;
        bool isStatement = false;
        /// Of the line that began the last statement, and by how much that line has moved.
        int32_t itemIndent = 0;
        int32_t shift = 0;
    };

    /// The columns before the first character of the piece's line, as it is now.
    int32_t GetIndent(const Piece& piece) {
        if (piece.line == knownLine) return knownIndent;
        knownLine = piece.line;
        knownIndent = 0;
        auto start = static_cast<size_t>(piece.startOffset);
        // On the first line `rfind` answers `npos`, and adding 1 makes that 0.
        start = start > 0 ? text.rfind(u'\n', start - 1) + 1 : 0;
        // A tab reaches to the next stop: with a tab size of 4, a blank and a tab make 1 + 3 = 4
        // columns.
        for (; start < text.size() && (text[start] == u' ' || text[start] == u'\t'); ++start)
            knownIndent += text[start] == u'\t' ? tabSize - knownIndent % tabSize : 1;
        return knownIndent;
    }

    /// Some characters that count as white space may mean something.
    bool IsPlain(const TextRange& space) const {
        return text.substr(size_t(space.startOffset), size_t(space.Length())).find_first_not_of(u" \t\n") == text.npos;
    }

    /// Answers the last one.
    Block End(const TokenLayout& token) {
        // The lowest block stays whatever the layout says, so `blocks.back()` is valid everywhere.
        size_t count = std::min(size_t(token.endedBlocks), blocks.size() - 1);
        if (count == 0) return blocks.back();
        // The outermost of those that end: with four blocks and two ending, it is `blocks[2]`. It
        // is copied before `resize` destroys it.
        Block last = blocks[blocks.size() - count];
        blocks.resize(blocks.size() - count);
        return last;
    }

    void Open(const TokenLayout& token) {
        if (token.opens == Opens::Nothing) return;
        Block block = blocks.back();
        // Usually measured from the start of the statement, even if that has gone on over several
        // lines; an inner block is measured from the line its opening token stands on.
        block.indent = token.opens == Opens::InnerBlock ? lineIndent : block.itemIndent;
        block.isStatement = token.opens == Opens::Statement;
        block.contentIndent = block.indent + (token.isIndented ? tabSize : 0);
        block.itemIndent = block.indent;
        blocks.push_back(block);
    }

    /// A comment stands like what it speaks of.
    int32_t FindCommentIndent(const Piece& piece, const TokenLayout& next) {
        auto ended = std::min(size_t(next.endedBlocks), blocks.size() - 1);
        // The blocks are still on the stack, since only tokens end them. The comment looks past
        // those that the next token will end.
        if (next.start == Start::Item) return blocks[blocks.size() - 1 - ended].contentIndent;
        if (next.start == Start::BlockEnd) {
            // Where the block ends, all statements in it have.
            size_t index = blocks.size() - 1;
            while (ended > 1 && blocks[index].isStatement) --ended, --index;
            return blocks[index].contentIndent;
        }
        return std::max(0, GetIndent(piece) + blocks.back().shift);
    }

    void Place(const Piece* last, const Piece& piece, const TokenLayout& token) {
        TextRange space(last ? last->endOffset : 0, piece.startOffset);
        int32_t lineCount = piece.line - (last ? last->endLine : 0);
        bool beginsLine = lineCount > 0 || !last;
        // Where lines may not move, blanks within a line still can be changed.
        bool canEdit = edits.CanEditBefore(piece.startOffset) && !(last && last->isOpen) && IsPlain(space) &&
                       (canMoveLines || !beginsLine);
        bool isToken = piece.kind == Piece::Token, isBehindToken = last && last->kind == Piece::Token;
        bool isNext = token.line == Line::Next, hasOwnLine = isNext || token.line == Line::Own;
        // Only at the start of a line, "#" begins a directive.
        bool canBeginLine = canEdit && canMoveLines && isToken && text[size_t(piece.startOffset)] != u'#';
        bool needsLine = canBeginLine && !beginsLine && hasOwnLine;
        // Only directly behind a token: joined behind a comment that ends with its line, the token
        // would become part of it.
        bool isJoined = isToken && isBehindToken && token.line == Line::Shared && lineCount > 0 && canEdit;

        // Comes first, so that `blocks.back()` is from here on the block that the token itself
        // stands in.
        Block ended = isToken ? End(token) : Block();
        if (isJoined) {
            edits.Replace(space, token.gap == Gap::Nothing ? u"" : u" ");
        } else if (beginsLine || needsLine) {
            // Where nothing may be edited, `indent` stays as typed and the shift becomes 0. Later
            // lines then line up with what is really there, such as code outside the selection.
            int32_t former = GetIndent(piece), indent = former;
            if (!canEdit) {
                // It stays.
            } else if (piece.kind == Piece::Directive) {
                indent = 0;
            } else if (piece.isLeftOut) {
                indent += leftOutShift;
            } else if (!isToken) {
                indent = FindCommentIndent(piece, token);
            } else if (token.start == Start::Item) {
                indent = blocks.back().contentIndent;
            } else if (token.start == Start::BlockEnd) {
                indent = ended.indent;
            } else {
                // A statement moved from column 2 to 4 has a shift of 2: its next line goes from 6
                // to 8, while one at 0 would land on 2 and is raised to 4.
                indent = needsLine ? lineIndent : std::max(former + blocks.back().shift, blocks.back().itemIndent);
            }
            if (canEdit && !last && lineCount == 0) {
                indent = 0;
                edits.Replace(space, u"");
            } else if (canEdit) {
                // Three line breaks stand for two empty lines. A token that needs a new line has a
                // count of 0, hence the lower bound.
                edits.Replace(space, edits.NewLineAt(indent, isToken && isNext ? 0 : std::max(0, lineCount - 1)));
            }
            lineShift = indent - former;
            if (isToken) lineIndent = indent;
            if (isToken && token.start == Start::Item) blocks.back().shift = lineShift;
        } else if (canEdit && (isBehindToken || piece.kind == Piece::LineSign) && piece.kind != Piece::Comment) {
            Gap gap = isToken ? token.gap : text[size_t(piece.startOffset)] == u'_' ? Gap::Blank : Gap::Unchanged;
            if (gap != Gap::Unchanged) edits.Replace(space, gap == Gap::Blank ? u" " : u"");
        }
        // The other lines of a comment move as far as the line it begins on. An open one is left
        // alone.
        if (piece.kind == Piece::Comment && !piece.isOpen) edits.MoveLines({piece.startOffset, piece.endOffset}, lineShift);
        if (!isToken) return;
        // Must precede Open, which takes the new block's indentation from it. A second statement
        // on a line gets the indentation of that line.
        if (token.start == Start::Item) blocks.back().itemIndent = lineIndent;
        Open(token);
    }

    /// Code that is left out moves like the line before it, and no line of it against the others.
    int32_t FindLeftOutShift(const std::vector<Piece>& pieces, size_t index) {
        int32_t shift = blocks.back().shift;
        for (; index < pieces.size() && pieces[index].isLeftOut; ++index) {
            bool beginsLine = index == 0 || pieces[index].line > pieces[index - 1].endLine;
            // Keeps every line at column 0 or right of it. With a shift of -4 and lines at 8 and
            // 2, the shift becomes -2 and they move to 6 and 0.
            if (beginsLine) shift = std::max(shift, -GetIndent(pieces[index]));
        }
        return shift;
    }

    /// A whole text ends with a line break.
    void PlaceEnd(const Piece* last, const Piece& end) {
        TextRange space(last ? last->endOffset : 0, end.startOffset);
        // An empty text stays empty, and behind an open comment or text a line break would become
        // part of it.
        if (!isWhole || !last || last->isOpen || !IsPlain(space)) return;
        edits.Replace(space, edits.NewLineAt(0, std::max(0, end.line - last->endLine - 1)));
    }

    std::u16string_view text;
    int32_t tabSize;
    WhiteSpaceEdits& edits;
    bool isWhole;
    bool canMoveLines;
    // The lowest block stands for the text itself, with its statements at column 0.
    std::vector<Block> blocks = {Block()};
    /// Of the line that the last token stands on.
    int32_t lineIndent = 0;
    /// By how much the last line has moved.
    int32_t lineShift = 0;
    int32_t leftOutShift = 0;
    // What GetIndent has found last
    int32_t knownLine = -1;
    int32_t knownIndent = 0;
};

}  // namespace

// Holds only addresses of functions, so no lexer is made until one of them is called.
const LayoutRules CSharpLayoutRules = {
    .lexer = GetLexer<csharp::CSharpLexer>,
    .readTokens = ReadTokens<csharp::CSharpTokenReader, csharp::CSharpLexer>,
    .findLayout = csharp::FindLayout,
    .lineTerminatorId = csharp::CSharpTokenId::LineTerminator,
    .commentStart = u'/',
    .hasCommentsOverLines = true,
};
const LayoutRules VBLayoutRules = {
    .lexer = GetLexer<vb::VBLexer>,
    .readTokens = ReadTokens<vb::VBTokenReader, vb::VBLexer>,
    .findLayout = [](const TokenLines& tokens, bool) { return vb::FindLayout(tokens); },
    .lineTerminatorId = vb::VBTokenId::LineTerminator,
    .commentStart = u'\'',
    .hasCommentsOverLines = false,
};

void DotNetTextFormatter::Format(const base::Ref<text::TextSnapshot>& snapshot,
                                 const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode) const {
    WhiteSpaceEdits edits(snapshot, selection, mode);
    if (!snapshot->Document()) return;
    // Must live until Run is done, as the readers and the pieces refer to it by view or offset.
    std::u16string text = snapshot->GetText(text::LineTerminator::Newline);
    text::StringTextBufferReader reader(text);
    auto tokenReader = rules.readTokens(reader);
    TokenLines tokens = {*tokenReader, {}};
    PieceReader pieces(text, rules, reader);
    // Fills `tokens.lines`, which are empty until then.
    pieces.Read(tokens);
    auto layout = rules.findLayout(tokens, IsOpeningBraceOnNewLine());
    Layout(text, snapshot->TabSize(), edits, mode == text::TextFormatMode::All, !tokenReader->HasGuessedBlocks())
        .Run(pieces.pieces, layout);
    edits.Apply();
}

}  // namespace veltramond::languages::dotnet
