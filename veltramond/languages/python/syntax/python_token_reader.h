#pragma once

#include "veltramond/languages/python/syntax/python_lexer.h"
#include "veltramond/text/parsing/llparser/bracketed_token_reader.h"

#include <array>
#include <vector>

namespace veltramond::languages::python {

/// Which tokens of a text are blanks, and which belong together.
const text::TokenKinds& PythonTokenKinds();

/// Gives the parser the tokens of a text by its logical lines: each ends with a LineTerminator, and an Indent and a Dedent
/// stand around each block. These three have no length and follow the last sign of the line before, so that no statement
/// reaches beyond its own text.
class PythonTokenReader final : public text::parsing::BracketedTokenReader {
public:
    enum class Layout {
        Lines,
        /// The text is a piece of a line, however many lines it has.
        None,
    };

    PythonTokenReader(text::ITextBufferReader& reader, base::Ref<PythonLexer> lexer, Layout layout = Layout::Lines);

    /// Goes on to the next logical line.
    void SkipLine();
    bool IsBehindSkippedLine() const { return Place() == placeBehindSkippedLine; }
    /// Ranges of texts whose closing quotes are missing.
    const std::vector<text::TextRange>& OpenStrings() const { return openStrings; }
    /// The first tokens of lines that stand between two blocks.
    const std::vector<text::TextRange>& MisplacedTokens() const { return misplacedTokens; }

    void Initialize() override;

private:
    /// A token in brackets that are still open.
    struct Piece {
        int32_t id;
        int32_t startOffset;
        int32_t length;
        int32_t partner = -1;
        /// Of the line that it begins; otherwise -1.
        int32_t indentAmount = -1;
    };

    void Read(const text::Token& token) override;
    void BeginLine(const Piece& first);
    void Append(const Piece& piece);
    void AppendInBrackets(Piece piece);
    /// The brackets will not be closed. Adds what stands in them, with its lines.
    void GiveUpPieces();
    int32_t MeasureIndent(const text::Token& whitespace) const;
    bool IsClosed(const text::Token& string) const;

    Layout layout;
    int32_t tabSize = 4;
    std::vector<text::TextRange> openStrings;
    std::vector<text::TextRange> misplacedTokens;
    int32_t placeBehindSkippedLine = -1;

    // Where the text is being read

    /// Of the open blocks, outermost first.
    std::vector<int32_t> indentAmounts = {0};
    /// Of the current line; -1 at its start, until it is known.
    int32_t indentAmount = -1;
    bool isLineStart = true;
    /// Whether a logical line has begun that has no LineTerminator yet.
    bool isLineOpen = false;
    int32_t lastOffset = 0;
    /// Of an `async` or a `lazy`, which becomes a part of the word behind it.
    int32_t prefixOffset = -1;
    /// What was read since the outermost open bracket. Nobody knows yet whether its lines are one.
    std::vector<Piece> pieces;
    /// The open brackets among them, and how many there are of each pair.
    std::vector<int32_t> openPieces;
    std::array<int32_t, 5> openCounts{};
};

}  // namespace veltramond::languages::python
