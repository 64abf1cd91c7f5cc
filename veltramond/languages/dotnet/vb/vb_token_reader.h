#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"
#include "veltramond/languages/dotnet/vb/block_finder.h"

#include <optional>
#include <vector>

namespace veltramond::languages::vb {

/// Which tokens are blanks, and which belong together.
const text::TokenKinds& VBTokenKinds();

/// Gives the parser the tokens of a text. A line ends where its statement does, and colons between statements are such ends,
/// too. Ends of blocks that nobody has typed yet stand among the tokens, without a length.
class VBTokenReader final : public dotnet::DotNetTokenReader {
public:
    VBTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer);

    /// The end of a block that is missing or of another kind.
    struct BlockError {
        text::TextRange range;
        int32_t wordId;
    };
    const std::vector<BlockError>& BlockErrors() const { return blockErrors; }
    /// Texts whose closing quotes are missing, and XML without its last tag.
    const std::vector<text::TextRange>& OpenTexts() const { return openTexts; }

    /// Whether the word at the place begins a block with an end of its own.
    bool OpensBlock(int32_t place) const;
    /// Skips the rest of the line, with functions that it holds.
    void SkipLine();

private:
    /// What the line tells about the tokens to come.
    struct Line {
        int32_t place = 0;
        bool isQuery = false;
        /// The code behind `Then` belongs to the line.
        bool isLineIf = false;
        /// The parenthesis of the last function without a name.
        int32_t lambdaPlace = -1;
    };

    void ReadCode(const text::Token& token) override;
    bool IsBetweenStatements() const override;
    bool CanFollowOtherBranch(int32_t place) const override;

    bool IsOpenXml(int32_t startOffset) const;
    void Append(int32_t id, int32_t startOffset, int32_t length);
    void EndLine(int32_t startOffset, int32_t length);
    void EndText();
    bool IsSeparator() const;
    // Whether a line goes on with a token, which is the first one below it.

    /// Behind "_", only a declaration that cannot belong to the line tells that somebody has not finished it.
    bool CanContinue(int32_t nextId) const;
    bool GoesOn(int32_t nextId) const;
    bool CanBeginValue(int32_t nextId) const;
    /// Whether attributes have ended in brackets that nobody has closed. They must not take what they belong to with them.
    bool IsBehindOpenAttribute() const;
    /// Whether the attribute that begins with the last token belongs to a parameter.
    bool IsBeforeParameter() const;
    /// The letters behind the token that the lexer has read last.
    std::u16string PeekWord() const;
    /// Reads all tokens anew, so that all blocks match.
    void Correct(const std::vector<BlockFinder::Correction>& corrections);
    void AppendEnd(int32_t wordId, int32_t offset);

    Line line;
    /// Those that go on behind the code of a function.
    std::vector<Line> outerLines;
    /// The end of a line, until it is known whether the line goes on.
    std::optional<text::TextRange> waitingLineEnd;
    /// Whether "_" stands before it.
    bool isContinued = false;
    std::vector<int32_t> openings;
    std::vector<BlockError> blockErrors;
    std::vector<text::TextRange> openTexts;
};

}  // namespace veltramond::languages::vb
