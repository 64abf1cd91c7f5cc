/*
 * Keeps a text as consecutive stretches, grouped in blocks that carry sums over them, and follows
 * edits. Searches use the sums to pass over whole blocks where they can. Edit first marks the
 * stretches whose tokens have looked at the edited text, then merges those it touches and hands
 * the result to Replace, which divides a block that has grown too long. The sums are right only if
 * Summarize runs after each change to a block's stretches.
 */
#include "veltramond/text/lexing/lexers/resume_points.h"

#include <algorithm>

namespace veltramond::text {

void ResumePoints::Block::Summarize() {
    length = unlexed = lookedFrom = lookedThrough = 0;
    for (const Stretch& stretch : stretches) {
        // What was looked at may begin before the block or end behind it. With lengths 10 and 5,
        // where the second looks 12 back and the first 2 ahead, lookedFrom is 10 - 12 = -2 and
        // lookedThrough is 15.
        lookedFrom = std::min(lookedFrom, length - stretch.lookBehind);
        length += stretch.length;
        lookedThrough = std::max(lookedThrough, length + stretch.lookAhead);
        unlexed += stretch.status != Status::Lexed;
    }
}

void ResumePoints::Reset(int32_t textLength) {
    blocks.assign(1, {{{.length = textLength}}});
    blocks.front().Summarize();
}

int32_t ResumePoints::Length() const {
    int32_t length = 0;
    for (const Block& block : blocks) length += block.length;
    return length;
}

ResumePoints::Index ResumePoints::IndexOf(int32_t offset) const {
    Index index;
    // A place between two stretches belongs to the later one, and the last takes what is left:
    // with lengths 4 and 6, offset 3 lies in the first, 4 and 10 in the second.
    while (index.block + 1 < blocks.size() && offset >= index.start + blocks[index.block].length)
        index.start += blocks[index.block++].length;
    const auto& stretches = blocks[index.block].stretches;
    while (index.stretch + 1 < stretches.size() && offset >= index.start + stretches[index.stretch].length)
        index.start += stretches[index.stretch++].length;
    return index;
}

ResumePoints::Place ResumePoints::Find(int32_t offset) const {
    Index index = IndexOf(offset);
    return {blocks[index.block].stretches[index.stretch], index.start};
}

std::optional<ResumePoints::Place> ResumePoints::FindUnlexed() const {
    int32_t start = 0;
    for (const Block& block : blocks) {
        if (block.unlexed == 0) {
            start += block.length;
            continue;
        }
        for (const Stretch& stretch : block.stretches) {
            if (stretch.status != Status::Lexed) return Place{stretch, start};
            start += stretch.length;
        }
    }
    return std::nullopt;
}

int32_t ResumePoints::FindNew() const {
    // The sums do not help here, since unlexed counts changed stretches as well as new ones.
    int32_t start = 0;
    for (const Block& block : blocks) {
        for (const Stretch& stretch : block.stretches) {
            if (stretch.status == Status::New) return start;
            start += stretch.length;
        }
    }
    return start;
}

ResumePoints::Place ResumePoints::FindFirstToLookBeyond(int32_t offset) const {
    int32_t start = 0;
    for (const Block& block : blocks) {
        if (start + block.lookedThrough <= offset) {
            start += block.length;
            continue;
        }
        for (const Stretch& stretch : block.stretches) {
            // A stretch that ends before the offset can be the answer: one from 0 to 10 with a
            // look-ahead of 3 is found for offset 12.
            if (start + stretch.length + stretch.lookAhead > offset) return {stretch, start};
            start += stretch.length;
        }
    }
    return Find(start);
}

std::vector<ResumePoints::Place> ResumePoints::FindFrom(int32_t offset, int32_t through) const {
    std::vector<Place> result;
    Index index = IndexOf(offset);
    for (; index.block < blocks.size(); ++index.block, index.stretch = 0) {
        const auto& stretches = blocks[index.block].stretches;
        for (; index.stretch < stretches.size(); index.start += stretches[index.stretch++].length) {
            result.push_back({stretches[index.stretch], index.start});
            if (result.back().End() > through) return result;
        }
    }
    return result;
}

void ResumePoints::Replace(int32_t start, int32_t end, const std::vector<Stretch>& stretches) {
    Index first = IndexOf(start);
    Index last = first;
    while (last.start < end) {
        const auto& candidates = blocks[last.block].stretches;
        if (last.stretch < candidates.size()) {
            last.start += candidates[last.stretch++].length;
        } else {
            last = {last.block + 1, 0, last.start};
        }
    }
    // What remains of the last block moves into the first.
    std::vector<Stretch> rest(blocks[last.block].stretches.begin() + last.stretch, blocks[last.block].stretches.end());
    // The rest had to be copied before this, because the first and the last block may be the same,
    // and resize cuts it off.
    Block& target = blocks[first.block];
    target.stretches.resize(first.stretch);
    target.stretches.insert(target.stretches.end(), stretches.begin(), stretches.end());
    target.stretches.insert(target.stretches.end(), rest.begin(), rest.end());
    target.Summarize();
    blocks.erase(blocks.begin() + first.block + 1, blocks.begin() + last.block + 1);
    if (target.stretches.size() > MostPerBlock) Divide(first.block);
}

/// The parts are half full, so that they are not divided again soon.
void ResumePoints::Divide(size_t index) {
    std::vector<Stretch> stretches = std::move(blocks[index].stretches);
    std::vector<Block> parts;
    // 130 stretches, for example, become parts of 64, 64 and 2.
    for (size_t start = 0; start < stretches.size(); start += MostPerBlock / 2) {
        size_t end = std::min(stretches.size(), start + MostPerBlock / 2);
        Block& part = parts.emplace_back();
        part.stretches.assign(stretches.begin() + start, stretches.begin() + end);
        part.Summarize();
    }
    blocks.erase(blocks.begin() + index);
    blocks.insert(blocks.begin() + index, parts.begin(), parts.end());
}

void ResumePoints::Edit(int32_t offset, int32_t deletionLength, int32_t insertionLength) {
    // Covers an insertion into an empty text, too. Past this line some of the old text remains, on
    // which the case of an empty result below relies.
    if (deletionLength == Length()) return Reset(insertionLength);
    MarkThoseWhoLookedAt(offset, offset + deletionLength);
    // Text that is inserted between two stretches belongs to the first.
    Place first = Find(std::max(offset - 1, 0));
    Place last = deletionLength > 0 ? Find(offset + deletionLength - 1) : first;
    // All stretches from first to last become one, in the scopes of the first. With ends at 10, 20
    // and 30, deleting 8 to 22 and inserting 3 characters gives 30 - 0 + 3 - 14 = 19.
    Stretch edited{.length = last.End() - first.start + insertionLength - deletionLength,
                   .status = Status::Changed,
                   .scopeState = first.scopeState};
    int32_t end = last.End();
    // Happens only at offset 0, since otherwise the character before the edit is included. With
    // ends at 10 and 25, deleting 0 to 10 leaves nothing of the first, and the second, 15 long,
    // takes its place.
    if (edited.length == 0) {
        // Nothing is left of them: what follows begins in the scopes in which they began.
        last = Find(end);
        end = last.End();
        edited.length = last.length;
    }
    std::vector<Stretch> stretches = {edited};
    if (first.status == Status::New) {
        stretches.front().status = Status::New;
    } else if (last.status == Status::New) {
        // Only what follows the edit was never asked for.
        stretches.front().length = offset + insertionLength - first.start;
        // With a lexed stretch up to 10 and a new one up to 100, replacing 8 to 12 by 5 characters
        // gives 13 changed characters and 88 new ones.
        stretches.push_back({.length = edited.length - stretches.front().length, .scopeState = first.scopeState});
        std::erase_if(stretches, [](const Stretch& stretch) { return stretch.length == 0; });
    }
    Replace(first.start, end, stretches);
}

/// Tokens elsewhere may depend on the text that changes. An insertion changes what those see who have looked at both sides.
void ResumePoints::MarkThoseWhoLookedAt(int32_t start, int32_t end) {
    // Meeting at an end does not count: for tokens that looked at 10 to 20, deleting 19 to 22
    // matters, while deleting 20 to 22 or inserting at 20 does not.
    auto isTouched = [start, end](int32_t from, int32_t through) {
        return (from < end && start < through) || (from < start && end < through);
    };
    int32_t blockStart = 0;
    for (Block& block : blocks) {
        if (isTouched(blockStart + block.lookedFrom, blockStart + block.lookedThrough)) {
            int32_t place = blockStart;
            for (Stretch& stretch : block.stretches) {
                int32_t from = place - stretch.lookBehind;
                place += stretch.length;
                // Only lexed stretches are marked: a new one has to stay new for FindNew.
                if (stretch.status == Status::Lexed && isTouched(from, place + stretch.lookAhead))
                    stretch.status = Status::Changed;
            }
            block.Summarize();
        }
        blockStart += block.length;
    }
}

}  // namespace veltramond::text
