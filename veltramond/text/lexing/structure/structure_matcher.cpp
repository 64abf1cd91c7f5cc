/*
 * Finds the bracket next to the caret and its partner by counting nesting depth over the raw
 * characters of the snapshot. Tokens are consulted only for characters that look like the wanted
 * brackets, and only if the language has given token ids or a predicate, because reading tokens
 * costs more than comparing characters. The matcher itself is not changed by a request: reader,
 * remembered token and depth belong to the single call. The first bracket accepted at the caret
 * decides the outcome, even if it has no partner.
 */
#include "veltramond/text/lexing/structure/structure_matcher.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::text {

namespace {

enum class Side { Open, Close };

// The pointers lead into the matcher's own fields, so a Bracket must not outlive the call that
// made it.
struct Bracket {
    char16_t open;
    char16_t close;
    const BracketSettings* settings;
    const std::function<bool(const Token&)>* hasNoBrackets;
};

/// Whether a stretch of text holds one of two characters. A loop without branches, so that the compiler makes it test many
/// characters at once.
bool HoldsEither(std::u16string_view text, char16_t first, char16_t second) {
    bool isFound = false;
    for (char16_t character : text) isFound |= (character == first) | (character == second);
    return isFound;
}

/// Looks for the partner of one bracket. Text without such brackets is passed over in blocks.
class BracketSearch {
public:
    // Keeps references to all three arguments, which therefore have to outlive the search.
    BracketSearch(TextSnapshotReader& reader, const Bracket& bracket, const std::stop_token& cancellation)
        : reader(reader), bracket(bracket), cancellation(cancellation) {}

    // The offset is that of the opening bracket itself, which is already counted in the depth of
    // 1. With it at 10 in a run that covers 0 to 299, the blocks are 11 to 138, 139 to 266 and 267
    // to 299.
    std::optional<int32_t> FindForward(int32_t offset) {
        const StringTree& text = reader.Snapshot()->TextData();
        int32_t depth = 1;
        while (++offset < text.Length()) {
            auto run = text.RunAt(offset);
            auto rest = run.characters.substr(offset - run.start);
            for (size_t length; !rest.empty(); rest.remove_prefix(length)) {
                auto block = rest.substr(0, BlockLength);
                length = block.size();
                if (!HoldsEither(block, bracket.open, bracket.close)) continue;
                // Asked only for blocks that hold a bracket, as the others pass quickly.
                if (cancellation.stop_requested()) return std::nullopt;
                // What remains always reaches to the end of the run, so its size gives the block's
                // place in the text.
                int32_t blockStart = run.End() - static_cast<int32_t>(rest.size());
                for (size_t index = 0; index < length; ++index)
                    if (Closes(block[index], blockStart + static_cast<int32_t>(index), Side::Close, depth))
                        return blockStart + static_cast<int32_t>(index);
            }
            // The loop condition adds one, which leads to the first character of the next run.
            offset = run.End() - 1;
        }
        return std::nullopt;
    }

    // Mirrors FindForward: blocks are cut from the end of the run, and each is read from its last
    // character to its first, so that the nearest partner wins.
    std::optional<int32_t> FindBackward(int32_t offset) {
        const StringTree& text = reader.Snapshot()->TextData();
        int32_t depth = 1;
        while (--offset >= 0) {
            auto run = text.RunAt(offset);
            auto rest = run.characters.substr(0, offset - run.start + 1);
            for (size_t length; !rest.empty(); rest.remove_suffix(length)) {
                length = std::min(rest.size(), BlockLength);
                auto block = rest.substr(rest.size() - length);
                if (!HoldsEither(block, bracket.open, bracket.close)) continue;
                if (cancellation.stop_requested()) return std::nullopt;
                int32_t blockStart = run.start + static_cast<int32_t>(rest.size() - length);
                for (size_t index = length; index-- > 0;)
                    if (Closes(block[index], blockStart + static_cast<int32_t>(index), Side::Open, depth))
                        return blockStart + static_cast<int32_t>(index);
            }
            // The loop condition subtracts one, which leads to the last character of the run
            // before.
            offset = run.start;
        }
        return std::nullopt;
    }

    /// Whether the character at the offset is this side of the bracket, and not one in a string or comment.
    bool Is(Side side, char16_t character, int32_t offset) {
        if (character != (side == Side::Open ? bracket.open : bracket.close)) return false;
        const auto& tokenId = side == Side::Open ? bracket.settings->openTokenId : bracket.settings->closeTokenId;
        // Without token ids and predicate the character alone decides, and no token is read.
        if (!tokenId && !*bracket.hasNoBrackets) return true;
        // A comment may hold very many brackets.
        if (!token || !token->Contains(offset)) {
            reader.SetOffset(offset);
            token = reader.Token();
        }
        // Where there is no token, a bracket that needs a token id fails, while one judged by the
        // predicate counts.
        return tokenId ? token && token->Id() == tokenId : !token || !(*bracket.hasNoBrackets)(*token);
    }

private:
    static constexpr size_t BlockLength = 128;

    /// Counts nested brackets; answers whether this is the partner.
    bool Closes(char16_t character, int32_t offset, Side partnerSide, int32_t& depth) {
        // For "(a(b)c)" searched from 0, the depth is 2 at offset 2, 1 at offset 4 and 0 at offset
        // 6, which is the partner.
        if (Is(partnerSide, character, offset)) return --depth == 0;
        if (Is(partnerSide == Side::Open ? Side::Close : Side::Open, character, offset)) ++depth;
        return false;
    }

    TextSnapshotReader& reader;
    const Bracket& bracket;
    const std::stop_token& cancellation;
    /// The one that was looked at last.
    std::optional<Token> token;
};

// Both places for the caret lie outside the pair: brackets at 3 and 8 give 3 and 9. From there the
// next navigation request finds the same pair again, unless another bracket opens at 9.
std::vector<StructureMatchResult> MakeResults(const base::Ref<TextSnapshot>& snapshot, int32_t openOffset,
                                              int32_t closeOffset, Side source) {
    return {{.snapshotRange = {snapshot, openOffset, openOffset + 1},
             .matchEdges = StructureMatchEdges::Start,
             .isSource = source == Side::Open,
             .navigationSnapshotOffset = {snapshot, openOffset}},
            {.snapshotRange = {snapshot, closeOffset, closeOffset + 1},
             .matchEdges = StructureMatchEdges::End,
             .isSource = source == Side::Close,
             .navigationSnapshotOffset = {snapshot, closeOffset + 1}}};
}

}  // namespace

std::vector<StructureMatchResult> StructureMatcher::Match(const TextSnapshotOffset& snapshotOffset, bool isNavigationRequest,
                                                          std::stop_token cancellation) const {
    if (snapshotOffset.IsDeleted()) throw base::ArgumentNullException(u"snapshotOffset");
    const auto& snapshot = snapshotOffset.Snapshot();
    const Bracket brackets[] = {{u'(', u')', &parentheses, &hasNoBrackets},
                                {u'[', u']', &squareBraces, &hasNoBrackets},
                                {u'{', u'}', &curlyBraces, &hasNoBrackets},
                                {u'<', u'>', &angleBraces, &hasNoBrackets}};
    TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options() = {.defaultTokenLoadBufferLength = 1000, .initialTokenLoadBufferLength = 4};

    // A bracket that opens behind the caret wins over one that closes before it.
    const int32_t caret = snapshotOffset.Offset();
    const std::pair<int32_t, Side> places[] = {
        {caret, Side::Open}, {caret - 1, Side::Close}, {caret - 1, Side::Open}, {caret, Side::Close}};
    // Highlighting uses only the first two places, where the caret is outside the bracket.
    // Navigation also accepts the two where it is inside.
    for (const auto& [offset, side] : std::span(places).first(isNavigationRequest ? 4 : 2)) {
        if (offset < 0 || offset >= snapshot->Length()) continue;
        for (const Bracket& bracket : brackets) {
            BracketSearch search(reader, bracket, cancellation);
            if (!bracket.settings->canMatch || !search.Is(side, (*snapshot)[offset], offset)) continue;
            auto partner = side == Side::Open ? search.FindForward(offset) : search.FindBackward(offset);
            // A bracket without a partner ends the request; the remaining places are not tried.
            if (!partner) return {};
            return MakeResults(snapshot, std::min(offset, *partner), std::max(offset, *partner), side);
        }
    }
    return {};
}

}  // namespace veltramond::text
