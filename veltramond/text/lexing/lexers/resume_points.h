#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace veltramond::text {

class LexicalScopeStateNode;

/// Where in a text lexing can resume. The text is divided into stretches, each of which begins with a token, in known
/// scopes. An edit in one of them changes the tokens of another only if those have looked so far, or begin in other scopes
/// from then on. So what lies between an edit and a view need not be lexed again.
///
/// Stretches lie in blocks of bounded size: each operation costs a pass over the blocks and one over a block.
class ResumePoints {
public:
    enum class Status : uint8_t {
        /// Its tokens were never asked for, and may hold no more resume points.
        New,
        /// Its text, or the scopes in which it begins, changed since it was lexed.
        Changed,
        /// Lexed from its start, it leads to the start of the next one.
        Lexed,
    };
    struct Stretch {
        int32_t length = 0;
        Status status = Status::New;
        /// How many characters before its start, and behind its end, its tokens have looked at.
        int32_t lookBehind = 0;
        int32_t lookAhead = 0;
        const LexicalScopeStateNode* scopeState = nullptr;
    };
    /// A stretch with its place in the text.
    struct Place : Stretch {
        int32_t start = 0;
        int32_t End() const { return start + length; }
    };

    explicit ResumePoints(int32_t textLength) { Reset(textLength); }
    /// Forgets all that is known.
    void Reset(int32_t textLength);
    int32_t Length() const;

    /// The stretch that holds an offset; the last one for the end of the text.
    Place Find(int32_t offset) const;
    /// The first stretch that has to be lexed, if there is one.
    std::optional<Place> FindUnlexed() const;
    /// The start of the first new stretch, or the end of the text.
    int32_t FindNew() const;
    /// The first stretch that depends on the text behind an offset, or the last of all.
    Place FindFirstToLookBeyond(int32_t offset) const;
    /// The stretches from the one that holds an offset to the one that holds another.
    std::vector<Place> FindFrom(int32_t offset, int32_t through) const;

    /// Puts other stretches in the place of those from one offset to another, where both are ends of stretches.
    void Replace(int32_t start, int32_t end, const std::vector<Stretch>& stretches);
    /// Follows an edit of the text.
    void Edit(int32_t offset, int32_t deletionLength, int32_t insertionLength);

private:
    static constexpr size_t MostPerBlock = 128;
    struct Block {
        std::vector<Stretch> stretches;
        int32_t length = 0;
        int32_t unlexed = 0;
        /// What the tokens of the block have looked at, counted from its start.
        int32_t lookedFrom = 0;
        int32_t lookedThrough = 0;

        void Summarize();
    };
    struct Index {
        size_t block = 0;
        size_t stretch = 0;
        int32_t start = 0;
    };

    Index IndexOf(int32_t offset) const;
    void MarkThoseWhoLookedAt(int32_t start, int32_t end);
    void Divide(size_t block);

    /// There is always a stretch; only that of an empty text has no length.
    std::vector<Block> blocks;
};

}  // namespace veltramond::text
