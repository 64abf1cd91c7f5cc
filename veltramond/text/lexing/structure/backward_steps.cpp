/*
 * Steps backwards through tokens, skipping blanks and jumping from a closing bracket to its
 * opening one. All reading goes through one helper that charges each token, blanks included, to a
 * shared budget of characters. The reader's cursor is the only record of the position, so whoever
 * moves it between calls also moves the walk.
 */
#include "veltramond/text/lexing/structure/backward_steps.h"

#include "veltramond/text/lexing/structure/token_kinds.h"
#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::text {

std::optional<BackwardSteps::Step> BackwardSteps::Next() {
    auto token = ReadBack();
    if (!token) return std::nullopt;
    Step step{token->Id(), token->StartOffset(), token->EndOffset()};
    TokenKind kind = kinds[step.id];
    if (kind.role != TokenKind::Closing) return step;
    if (GoToOpening(kind.pair)) {
        step.startOffset = reader.Offset();
    } else {
        // The failed search has moved the reader far back, so it returns to the lone bracket. The
        // characters read stay charged.
        reader.SetOffset(step.startOffset);
    }
    return IsBeyondLimit() ? std::nullopt : std::optional(step);
}

std::optional<BackwardSteps::Step> BackwardSteps::Peek() {
    int32_t offset = reader.Offset(), formerRest = rest;
    auto token = ReadBack();
    reader.SetOffset(offset);
    // Peeking is free: without this, repeated peeks would use up the limit.
    rest = formerRest;
    return token ? std::optional(Step{token->Id(), token->StartOffset(), token->EndOffset()}) : std::nullopt;
}

std::optional<Token> BackwardSteps::ReadBack() {
    while (!IsBeyondLimit()) {
        auto token = reader.ReadTokenReverse();
        if (!token) return std::nullopt;
        rest -= token->Length();
        // A rest of exactly 0 is still within the limit.
        if (!IsBeyondLimit() && !kinds.IsBlank(token->Id())) return token;
    }
    return std::nullopt;
}

bool BackwardSteps::GoToOpening(int32_t pair) {
    int32_t depth = 1, blockDepth = 0;
    while (auto token = ReadBack()) {
        TokenKind kind = kinds[token->Id()];
        if (kind.role == TokenKind::Code) continue;
        int32_t change = kind.role == TokenKind::Closing ? 1 : -1;
        if (kind.pair == pair) {
            // Brackets inside a nested block don't count: going back from the last one in "f({ (
            // })", the unclosed one between the braces is ignored.
            if (blockDepth == 0) depth += change;
            if (depth == 0) return true;
        } else if (kinds.IsBlock(kind.pair) && !kinds.IsBlock(pair)) {
            // The pair does not reach out of the block that it stands in.
            blockDepth += change;
            if (blockDepth < 0) return false;
        }
    }
    return false;
}

}  // namespace veltramond::text
