#pragma once

#include <cstdint>
#include <optional>

namespace veltramond::text {

class TextSnapshotReader;
class Token;
class TokenKinds;

/// Walks back over the code before a reader's cursor, for whoever asks what a place belongs to: indentation, completion. A
/// part in brackets is one step, and blanks are none. Code may be unfinished: a bracket that closes nothing is a step of its
/// own, and one that nobody closes is met like any other token.
class BackwardSteps {
public:
    struct Step {
        /// Of a part in brackets, that of the closing one.
        int32_t id;
        int32_t startOffset;
        int32_t endOffset;
    };

    /// Reads no more than so many characters, for somebody may wait. The reader and the kinds must outlive this.
    BackwardSteps(TextSnapshotReader& reader, const TokenKinds& kinds, int32_t limit)
        : reader(reader), kinds(kinds), rest(limit) {}

    /// Moves the reader to the step's start. Nothing at the start of the text, and beyond the limit.
    std::optional<Step> Next();
    /// The token in front of the reader, which stays where it is. This one may be just the end of a part in brackets.
    std::optional<Step> Peek();
    bool IsBeyondLimit() const { return rest < 0; }

private:
    std::optional<Token> ReadBack();
    /// Moves the reader to the bracket that opens the pair, if there is one.
    bool GoToOpening(int32_t pair);

    TextSnapshotReader& reader;
    const TokenKinds& kinds;
    int32_t rest;
};

}  // namespace veltramond::text
