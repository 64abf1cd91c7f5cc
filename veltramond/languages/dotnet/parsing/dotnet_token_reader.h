#pragma once

#include "veltramond/text/model/text_range.h"
#include "veltramond/text/parsing/llparser/bracketed_token_reader.h"

#include <optional>
#include <vector>

namespace veltramond::languages::dotnet {

/// Reads C# or VB for its parser. Documentation, regions and conditions belong to no rule of a grammar: what they say is
/// known here, beside the tokens. Whatever a grammar asks of the tokens to come, it asks by their places.
class DotNetTokenReader : public text::parsing::BracketedTokenReader {
public:
    /// The tokens of a language that are no code. All of them but the line terminator are blanks.
    struct TokenIds {
        int32_t lineTerminator;
        int32_t documentationDelimiter, documentationTag, documentationText;
        int32_t regionStart, regionEnd;
        int32_t conditionStart, otherCondition, otherwise, conditionEnd;
    };
    /// `#region` with all up to its end, which may be missing.
    struct Region {
        int32_t startOffset;
        std::optional<int32_t> endOffset;
    };

    /// A directive whose end is missing, and the word that would be it.
    struct OpenDirective {
        text::TextRange range;
        int32_t endId;
    };

    /// The comment that documents a declaration whose first token starts at the offset.
    std::optional<text::TextRange> FindDocumentation(int32_t startOffset) const;
    /// In the order of their starts.
    const std::vector<Region>& Regions() const { return regions; }
    std::vector<OpenDirective> OpenDirectives() const;
    /// Whether another branch of a condition begins between two offsets: what stands there follows nothing of the first one.
    bool BeginsOtherBranch(int32_t startOffset, int32_t endOffset) const;
    /// Whether blocks do not match, so that only the indentation has told where they end.
    bool HasGuessedBlocks() const { return hasGuessedBlocks; }

protected:
    DotNetTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer, const text::TokenKinds& kinds,
                      const TokenIds& ids);

    void Read(const text::Token& token) final;
    /// Gets all tokens that are no blanks, the document's end last, and adds them. Languages override it to add others.
    virtual void ReadCode(const text::Token& token) { Add(token.Id(), token.StartOffset(), token.Length()); }
    /// Whether a statement or a declaration may end or begin behind the tokens so far.
    virtual bool IsBetweenStatements() const { return true; }
    /// Of code that stands on conditions, only the first branch counts where another one cannot follow it. That one begins
    /// at the place and ends with the last token.
    virtual bool CanFollowOtherBranch(int32_t) const { return true; }
    void SetHasGuessedBlocks() { hasGuessedBlocks = true; }

private:
    /// A comment, and the start of the code behind it.
    struct Documentation {
        int32_t codeOffset;
        text::TextRange range;
    };
    struct Condition {
        text::TextRange range;
        bool isBetweenStatements;
        /// `#if false`: what stands there need be no code.
        bool isNever;
        int32_t branchPlace;
        bool isInFirstBranch = true;
        /// Whether the brackets of the first branch match by themselves. Then those of the others will, as soon as they are
        /// finished.
        bool isComplete = false;
    };

    void ReadDocumentation(const text::Token& token);
    void ReadDirective(const text::Token& token);
    void EndBranch();

    const text::TokenKinds& kinds;
    const TokenIds ids;
    std::vector<Documentation> documentation;
    std::vector<Region> regions;
    std::vector<int32_t> otherBranches;
    bool hasGuessedBlocks = false;

    // Where the text is being read

    /// The comment that waits for its declaration, and whether there is anything in it.
    std::optional<text::TextRange> waitingComment;
    bool hasWaitingText = false;
    struct OpenRegion {
        text::TextRange range;
        size_t index;
    };
    std::vector<OpenRegion> openRegions;
    std::vector<Condition> conditions;
};

}  // namespace veltramond::languages::dotnet
