/*
 * Sorts the lexer's tokens in one pass into code, documentation and directives. Read sends blanks
 * to the waiting comment or to the stacks of open regions and conditions, and passes everything
 * else to ReadCode. Each branch of a condition is bracketed as an alternative, and EndBranch
 * decides how its tokens are used. The lists of offsets grow in the order of the text, which the
 * binary searches of the lookups rely on.
 */
#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

/// Whether a condition cannot come true, from the end of its first word on.
bool IsNever(const text::ITextBufferReader& reader, int32_t offset) {
    constexpr std::u16string_view False = u"false";
    constexpr int32_t LongestBlank = 4;
    // Nine characters at most are looked at. After `#if`, " False Th" is trimmed and lowered to
    // "false th", where a blank follows the word, so it counts; in " falsehoo" a letter follows,
    // so it does not.
    int32_t length = std::min(reader.Length() - offset, int32_t(False.size()) + LongestBlank);
    std::u16string condition = base::ToLower(base::Trim(reader.GetSubstring(offset, length)));
    return condition.starts_with(False) && (condition.size() == False.size() || !base::IsLetter(condition[False.size()]));
}

}  // namespace

// The kinds are kept by reference and must outlive the reader, while the ids are copied.
DotNetTokenReader::DotNetTokenReader(text::ITextBufferReader& reader, base::Ref<text::IMergableLexer> lexer,
                                     const text::TokenKinds& kinds, const TokenIds& ids)
    : BracketedTokenReader(reader, std::move(lexer), kinds), kinds(kinds), ids(ids) {}

std::optional<text::TextRange> DotNetTokenReader::FindDocumentation(int32_t startOffset) const {
    auto found = std::ranges::lower_bound(documentation, startOffset, {}, &Documentation::codeOffset);
    // The search finds the first entry at or behind the offset, so it has to be compared again:
    // with code at 40, a question for 38 finds that entry and must still give nothing.
    if (found == documentation.end() || found->codeOffset != startOffset) return std::nullopt;
    return found->range;
}

bool DotNetTokenReader::BeginsOtherBranch(int32_t startOffset, int32_t endOffset) const {
    auto next = std::ranges::lower_bound(otherBranches, startOffset);
    // The start is included and the end is not: between 10 and 20, a branch at 10 counts and one
    // at 20 does not.
    return next != otherBranches.end() && *next < endOffset;
}

std::vector<DotNetTokenReader::OpenDirective> DotNetTokenReader::OpenDirectives() const {
    std::vector<OpenDirective> open;
    for (const OpenRegion& region : openRegions) open.push_back({region.range, ids.regionEnd});
    for (const Condition& condition : conditions) open.push_back({condition.range, ids.conditionEnd});
    return open;
}

void DotNetTokenReader::Read(const text::Token& token) {
    int32_t id = token.Id();
    if (kinds.IsBlank(id)) {
        if (id == ids.documentationDelimiter || id == ids.documentationTag || id == ids.documentationText) {
            ReadDocumentation(token);
        } else {
            ReadDirective(token);
        }
        return;
    }
    // A line terminator is no blank, yet it must leave the comment waiting, because the
    // declaration stands on a later line. The first other token takes the comment under its own
    // start offset, and a comment without any text is dropped.
    if (waitingComment && id != ids.lineTerminator) {
        if (hasWaitingText) documentation.push_back({token.StartOffset(), *waitingComment});
        waitingComment.reset();
        hasWaitingText = false;
    }
    ReadCode(token);
}

void DotNetTokenReader::ReadDocumentation(const text::Token& token) {
    // The first token sets the start and each later one moves the end, so delimiters, tags and
    // text over several lines become one range.
    if (!waitingComment) waitingComment = token.TextRange();
    waitingComment->endOffset = token.EndOffset();
    if (hasWaitingText || token.Id() == ids.documentationDelimiter) return;
    hasWaitingText = !base::Trim(Reader().GetSubstring(token.StartOffset(), token.Length())).empty();
}

void DotNetTokenReader::ReadDirective(const text::Token& token) {
    int32_t id = token.Id();
    if (id == ids.regionStart) {
        // The index is taken before the region is added, so it is the one that the region is about
        // to get: 2 if there are two already.
        openRegions.push_back({token.TextRange(), regions.size()});
        regions.push_back({token.StartOffset(), std::nullopt});
    } else if (id == ids.regionEnd) {
        waitingComment.reset();
        if (openRegions.empty()) return;
        // The end belongs to the region opened last, so nested regions close from the inside out.
        // An end without an open region has been ignored above.
        regions[openRegions.back().index].endOffset = token.EndOffset();
        openRegions.pop_back();
    } else if (id == ids.conditionStart) {
        conditions.push_back({token.TextRange(), IsBetweenStatements(), IsNever(Reader(), token.EndOffset()), Count()});
        BeginAlternative();
    } else if (conditions.empty()) {
        return;
    } else if (id == ids.otherCondition || id == ids.otherwise) {
        EndBranch();
        // Set only after EndBranch, which still needs the place where the finished branch began.
        conditions.back().branchPlace = Count();
        otherBranches.push_back(token.StartOffset());
        BeginAlternative();
    } else if (id == ids.conditionEnd) {
        EndBranch();
        conditions.pop_back();
    }
}

void DotNetTokenReader::EndBranch() {
    Condition& condition = conditions.back();
    // Clears isNever but leaves isInFirstBranch set, so the next branch is treated as the first:
    // in `#if false A #else B #endif`, A is never used and B always is.
    if (condition.isNever) {
        EndAlternative(AlternativeUse::Never);
        condition.isNever = false;
    } else if (condition.isInFirstBranch) {
        condition.isComplete = EndAlternative(AlternativeUse::Always);
        condition.isInFirstBranch = false;
    } else {
        // A later branch stays only if the condition began between statements, the branch ends
        // between statements, and the language lets it follow. If the first branch was not
        // complete, it must also prove complete itself.
        bool canStay = condition.isBetweenStatements && IsBetweenStatements() && CanFollowOtherBranch(condition.branchPlace);
        EndAlternative(!canStay               ? AlternativeUse::Never
                       : condition.isComplete ? AlternativeUse::Always
                                              : AlternativeUse::IfComplete);
    }
}

}  // namespace veltramond::languages::dotnet
