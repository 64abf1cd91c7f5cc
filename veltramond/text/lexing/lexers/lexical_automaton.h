#pragma once

#include "veltramond/text/lexing/lexers/pattern_instructions.h"
#include "veltramond/text/model/text_run_source.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace veltramond::text {

/// All patterns that compete for the next token, as one table: each character of the text costs one look into it, however
/// many patterns there are. The answer is the same as that of trying one pattern after the other. An automaton never changes
/// after it was built.
class LexicalAutomaton {
public:
    struct Match {
        /// The first pattern that matches, or -1.
        int32_t pattern = -1;
        int32_t end = 0;
    };
    /// How far a match looked at the text: from the character at `from` to the one before `through`.
    struct Extent {
        int32_t from = INT32_MAX;
        int32_t through = 0;

        void Add(const Extent& other) {
            from = std::min(from, other.from);
            through = std::max(through, other.through);
        }
    };

    /// Null when the patterns have too many states together.
    static std::unique_ptr<const LexicalAutomaton> Build(const PatternInstructions& patterns,
                                                         const CharPartition& partition);

    /// Tries all patterns at an offset inside the text. A match of no characters is none. `run` holds the character at the
    /// offset; it is exchanged when the match leaves it. What was looked at is added to the extent.
    Match MatchAt(int32_t offset, TextRun& run, TextRunSource& text, Extent& extent) const;

    /// Whether a match can begin with the character.
    bool CanStartWith(char16_t unit) const { return canStart[KindOf(unit)]; }

private:
    class Builder;

    struct Ending {
        int32_t pattern = -1;
        /// How many of the characters read so far lie behind the match.
        int32_t behind = 0;
        bool isFinal = false;
    };

    explicit LexicalAutomaton(const CharPartition& partition) : partition(partition) {}
    int KindOf(char16_t unit) const { return unit < asciiKinds.size() ? asciiKinds[unit] : kinds[partition.KindOf(unit)]; }
    int32_t StartState(int32_t offset, TextRun& run, TextRunSource& text, Extent& extent) const;

    const CharPartition& partition;
    /// The partition's kinds, joined where these patterns treat them alike. The last kind is the end of the text.
    std::vector<uint8_t> kinds;
    std::array<uint8_t, 0x80> asciiKinds{};
    int endKind = 0;

    /// Rows of states; `1 << rowShift` entries each. The first states are those that end a match or fail.
    std::vector<uint16_t> transitions;
    int rowShift = 0;
    std::vector<Ending> endings;

    /// The start state by the kind of the character before, the last one for the start of the text.
    std::vector<uint16_t> starts;
    std::vector<bool> canStart;
    /// Kinds of first characters for which the character before matters.
    std::vector<bool> dependsOnPrevious;
};

}  // namespace veltramond::text
