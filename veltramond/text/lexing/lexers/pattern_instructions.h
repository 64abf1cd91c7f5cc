#pragma once

#include "veltramond/text/lexing/lexers/char_partition.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <cstdint>
#include <vector>

namespace veltramond::text {

/// A step of a machine that follows all ways through its patterns at once. Every step but an Accept goes on with `next`.
struct PatternInstruction {
    enum class Kind : uint8_t {
        /// Takes a character of the class.
        Read,
        /// Goes on with `other`, too, but prefers `next`.
        Fork,
        /// Holds when the next (previous) character is of the class. `holdsAtEdge` speaks for the end (start) of the text.
        NextIs,
        PreviousIs,
        /// The pattern has matched. `lookAhead` characters of what was read do not belong to the match.
        Accept,
    };

    Kind kind;
    bool holdsAtEdge = false;
    int32_t next = 0;
    int32_t other = 0;
    int32_t characters = 0;
    int32_t pattern = 0;
    int32_t lookAhead = 0;
};

/// Several patterns that are tried in order, as one list of instructions.
class PatternInstructions {
public:
    /// The classes of all patterns are collected in the table, which must outlive this object.
    explicit PatternInstructions(CharClassTable& classes) : classes(classes) {}

    /// Adds a pattern behind the others. It is refused, and nothing added, when following all ways at once could end
    /// elsewhere than trying them one by one does, or when it has too many steps.
    bool Add(const RegexNode& pattern);

    int PatternCount() const { return static_cast<int>(starts.size()); }
    /// The first instruction of a pattern. Its others follow up to the start of the next one.
    int32_t Start(int pattern) const { return starts[pattern]; }
    /// Whether a match of the pattern can hold a line feed.
    bool MayHoldLineFeed(int pattern) const { return mayHoldLineFeed[pattern]; }
    const std::vector<PatternInstruction>& Instructions() const { return instructions; }

private:
    /// A test of the one character next to a place.
    struct EdgeTest {
        CharClass characters;
        bool holdsAtEdge = false;

        void Add(const CharClass& more);
    };
    enum class Side { Next, Previous };

    bool Emit(const RegexNode& node);
    bool EmitText(const RegexNode& node);
    bool EmitAlternation(const std::vector<RegexNode>& alternatives);
    bool EmitQuantifier(const RegexNode& node);
    bool EmitLookAround(const RegexNode& node);
    bool EmitWithLookAhead(const std::vector<RegexNode>& items, const RegexNode& lookAhead);
    void EmitTest(Side side, const CharClass& characters, bool holdsAtEdge);
    void EmitAccept(int32_t lookAhead);
    /// Adds an instruction that goes on with the one behind it, and answers its index.
    int32_t Append(PatternInstruction instruction);
    int32_t Position() const { return static_cast<int32_t>(instructions.size()); }

    static bool ReadEdgeTest(const RegexNode& node, Side side, EdgeTest& test);

    CharClassTable& classes;
    std::vector<PatternInstruction> instructions;
    std::vector<int32_t> starts;
    std::vector<bool> mayHoldLineFeed;
};

}  // namespace veltramond::text
