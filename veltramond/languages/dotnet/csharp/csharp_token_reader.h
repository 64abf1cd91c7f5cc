#pragma once

#include "veltramond/languages/dotnet/csharp/brace_mending.h"
#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"

#include <vector>

namespace veltramond::languages::csharp {

/// Which tokens are blanks, and which belong together.
const text::TokenKinds& CSharpTokenKinds();

/// Gives the parser the tokens of a text. Braces that nobody has typed yet stand among them, without a length.
class CSharpTokenReader final : public dotnet::DotNetTokenReader {
public:
    CSharpTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer);

    struct Brace {
        int32_t offset;
        bool isOpening;
    };
    /// The braces that are missing in the text.
    const std::vector<Brace>& MissingBraces() const { return missingBraces; }
    /// Texts whose closing quotes are missing.
    const std::vector<text::TextRange>& OpenStrings() const { return openStrings; }

    /// Whether there are blocks all the same whose braces do not match.
    bool HasOpenBlocks() const { return hasOpenBlocks; }

    bool IsFirstOnLine(int32_t place) const;

private:
    void ReadCode(const text::Token& token) override;
    bool IsBetweenStatements() const override;
    bool CanFollowOtherBranch(int32_t place) const override;
    bool HasOpenBraces() const;
    bool HasStrayBraces() const;
    /// Whether the line that begins there belongs to the head of a type, behind its first line.
    bool GoesOnWithHead(int32_t place) const;
    BraceLine BraceLineAt(int32_t place, int32_t lastId) const;
    void MendBraces();
    /// The columns before a token that begins a line; otherwise -1.
    int32_t IndentationOf(int32_t place) const;

    std::vector<Brace> missingBraces;
    bool hasOpenBlocks = false;
    std::vector<text::TextRange> openStrings;
};

}  // namespace veltramond::languages::csharp
